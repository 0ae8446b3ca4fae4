// Entries of cards that have none of their own: reserve runners and additional cards.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"

namespace {

bool HasReadOut(const QVariant &chipNr, TTable &chip)
{
  return !chipNr.isNull() && chip.Locate("ChipNr;TbNr", QVariantList{chipNr, 1});
}

} // namespace

void TZRWKDaten::CreateReserveTeiln(TTable &teiln, int etappe) const
{
  TTable kat = CreateWKTable("Kat");
  OpenDBTable(kat);
  CheckReserveKat(kat);
  teiln.Append();
  InitTeilnRec(teiln);
  teiln.Set("KatNr", ReserveKatNr);
  teiln.Set("Name", MLTranslate("Reserve"));
  for (int i = 1; i <= MaxEtappen; ++i)
    teiln.Set(Feld::MldKen[i], i == etappe);
  SetNewIdNr(teiln);
  teiln.Post();
}

void TZRWKDaten::InitBckChipTeiln(TTable &teiln, const QVariant &startNr, const QString &name, const QString &vorname,
                                  int etappe)
{
  teiln.Set("ClubNr", BckChipClubNr);
  teiln.Set("StartNr", startNr);
  teiln.Set("Name", name);
  teiln.Set("Vorname", vorname);
  teiln.Clear(Feld::ChipNrBck[etappe]);
}

bool TZRWKDaten::DoMergeChips(bool mustStore, TChipSatz &satz, const TChipSatz &bckSatz, int etappe, TTable &teiln,
                              TTable &chip, TTable &club)
{
  const QString merged = satz.Merge(bckSatz);
  if (merged.isEmpty() && !mustStore)
    return false;

  TBatch batch(teiln.Folder());
  satz.RemoveFehlendeCodes();
  satz.WriteToDBOrThrow(chip, false);
  satz.CheckCode();
  QVariant startNr;
  QString name, vorname;
  if (teiln.Locate("IdNr", satz.IdNr)) {
    startNr = teiln.Value("StartNr");
    name = teiln.Str("Name");
    vorname = teiln.Str("Vorname");
    const QString former = teiln.Str(Feld::MergeText[etappe]);
    teiln.Edit();
    if (!HasReadOut(teiln.Value(Feld::ChipNrBck[etappe]), chip))
      teiln.Set(Feld::ChipNrBck[etappe], bckSatz.ChipNr);
    if (!former.contains(merged))
      teiln.Set(Feld::MergeText[etappe], former.isEmpty() ? merged : former + "\r\n" + merged);
    const int status = teiln.Int(Feld::NCKen[etappe]);
    if (status == ncOK || status == ncNichtAngetreten || status == ncFehlstempel) // any other is the organiser's
      teiln.Set(Feld::NCKen[etappe], satz.StatusNachCheck());
    teiln.Post();
  }
  if (teiln.Locate("IdNr", bckSatz.IdNr)) {
    try {
      WKDaten->CheckBckClub(club);
    } catch (const EDatabaseError &) { // the read-out matters more than the name of its club
      club.Cancel();
    }
    teiln.Edit();
    InitBckChipTeiln(teiln, startNr, name, vorname, etappe);
    if (!merged.isEmpty())
      teiln.Set(Feld::MergeText[etappe], MLTranslate("Gemischt mit Chipnr") + " " + QString::number(satz.ChipNr));
    teiln.Set(Feld::NCKen[etappe], ncOK);
    teiln.Post();
  }
  batch.Commit();
  return !merged.isEmpty();
}
