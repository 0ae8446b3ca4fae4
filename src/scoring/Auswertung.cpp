#include "scoring/Auswertung.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ZeitAuswertung.h"
#include "scoring/ZeitenDerLinie.h"

#include <QScopeGuard>

namespace {

// Until when another runner had this emit card: then it was read for him.
int FindAndererBis(const TChipSatz &satz, TEtappenTabellen &tabellen)
{
  const QList<int> lesungen = satz.Zwischenlesungen();
  if (lesungen.isEmpty())
    return 0;
  int bis = 0;
  TTable &chip = tabellen.ChipDB, &teiln = tabellen.RefTeilnDB;
  const QString andere = QString("(TbNr=1) and (ChipNr=%1) and (IdNr<>%2)").arg(satz.ChipNr).arg(satz.IdNr);
  const TFilterScope filter(chip, andere);
  for (chip.First(); !chip.Eof(); chip.Next()) {
    const int gelesen = chip.Int("ChipLastPosten");
    if (lesungen.contains(gelesen) && teiln.Locate("IdNr", chip.Int("IdNr")) && teiln.Int("KatNr") != ReserveKatNr)
      bis = qMax(bis, gelesen);
  }
  return bis;
}

} // namespace

bool ZaehltInKat(const TTable &teiln, TTable &team)
{
  return !IsVakant(teiln) && teiln.Int("KatNr") != ReserveKatNr && IsTeamLeaderOrEinzel(teiln, team);
}

bool TAuswertung::Evaluate(const TTable &teiln, bool withMember)
{
  FSatz.IdNr = teiln.Int("IdNr");
  const bool isRead = FSatz.ReadFromDB(Tabellen.ChipDB) ||
                      (withMember && !teiln.IsNull("TeamIdNr") && ReadMember(teiln.Int("TeamIdNr")));
  FSatz.AndererBis = FindAndererBis(FSatz, Tabellen);
  FSatz.CheckEmit99(false);
  Auswerten(teiln);
  return isRead;
}

void TAuswertung::CalcErgZeiten(const TTable &teiln)
{
  ErgZeiten = WKDaten->CalcErgZeiten(true, teiln, Tabellen.RefTeilnDB, Tabellen.TeamDB, Tabellen.Etappe, FRegeln);
}

TErgebnis TAuswertung::Rangwert(const TTable &teiln, int punkte, bool istKomplett) const
{
  const TWKZeit zeit = RangZeit(ErgZeiten);
  return {{teiln.Int("IdNr"), zeit.Wert, zeit.ncKen, punkte, istKomplett},
          teiln.Bool(Feld::MldKen[Tabellen.Etappe]) && !IsVakant(teiln)};
}

TStartZiel TAuswertung::Lauf(const TTable &teiln) const
{
  return {ErgZeiten.Start, ZeitFeld(teiln, Feld::Ziel[Tabellen.Etappe])};
}

void TAuswertung::StoreSatz(TTable &teiln)
{
  FSatz.IdNr = teiln.Int("IdNr");
  FSatz.WriteToDBOrThrow(Tabellen.ChipDB, false, [&] {
    WriteZeiten(teiln);
    Evaluate(teiln); // inside, so that no error is thrown for a read-out that was stored
  });
}

void TAuswertung::WriteZeiten(TTable &teiln)
{
  TVoidedLegsList voidedLegs;
  voidedLegs.ReadfromDB(Tabellen.Etappe);
  TChipSatz satz(FSatz);
  const auto endEdit = qScopeGuard([&] { teiln.Cancel(); });
  teiln.Edit();
  TZRWKDaten::SetStartZielOfChip(teiln, Tabellen, satz);
  HoleZielNach(teiln, Tabellen.Etappe);
  TZRWKDaten::CalcLaufZeit(teiln, Tabellen, satz, voidedLegs);
  teiln.Post();
}

bool TAuswertung::ReadMember(int teamIdNr)
{
  TTable &members = Tabellen.RefTeilnDB;
  const TFilterScope team(members, "TeamIdNr=" + QString::number(teamIdNr));
  for (members.First(); !members.Eof(); members.Next()) {
    FSatz.IdNr = members.Int("IdNr");
    if (FSatz.ReadFromDB(Tabellen.ChipDB))
      return true;
  }
  return false;
}

void TAuswertung::Auswerten(const TTable &teiln)
{
  const int etappe = Tabellen.Etappe;
  FSatz.RemoveFehlendeCodes(); // of an evaluation before
  CalcErgZeiten(teiln);
  CalcSoll(teiln);
  FSatz.UseStartStempelKat = FSatz.ChipOptions.StartpunchValid(etappe, teiln, Tabellen.KatDB);
  FSatz.SetStartZiel(ErgZeiten.Start, ErgZeiten.Ziel);
  FSatz.CheckCodeNachTyp();
  Werten(teiln);
}

std::unique_ptr<TAuswertung> AuswertungDesWettkampfs(int etappe, TWKZeitFormat rptZeitFormat)
{
  if (WKDaten->IsScoreWK())
    return std::make_unique<TScoreAuswertung>(etappe, rptZeitFormat);
  return std::make_unique<TZeitAuswertung>(etappe, rptZeitFormat);
}
