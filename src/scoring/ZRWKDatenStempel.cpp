// Start, finish and run times that must follow from punches, also after the settings were changed.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/messages/Wartebox.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/Funkposten.h"
#include "scoring/VoidedLegs.h"
#include "scoring/ZeitenDerLinie.h"

namespace {

enum { StartStempel = 1, ZielStempel = 9 }; // kinds of radio punches and of entries in the finish log

// By entry and kind; the first one counts. A copy of the official time tells nothing.
using TZeiten = QHash<std::pair<int, int>, int>;

TZeiten ReadFunkzeiten(int etappe)
{
  TZeiten zeiten;
  TTable punch = WKDaten->CreateWKTable(Tabelle::SpPunch[etappe]);
  punch.SetIndexName("TeilnIdNr");
  for (OpenDBTable(punch); !punch.Eof(); punch.Next())
    if (const std::pair key(punch.Int("TeilnIdNr"), punch.Int("opTyp"));
        !zeiten.contains(key) && punch.Int("ChipNr") != FunkKopie)
      if (const int zeit = ZeitFeld(punch, "WKZeit"); zeit < KeineZeit)
        zeiten.insert(key, zeit);
  return zeiten;
}

// As precise as the stage counts.
void SetZeit(TTable &teiln, const QString &field, int wert, TWKZeitFormat format)
{
  const int zeit = TWKZeit(wert, format).RoundValue(wert);
  if (zeit < KeineZeit && zeit != ZeitFeld(teiln, field))
    teiln.Set(field, zeit);
}

// Finds the right times of the entries of one stage.
class TStempelPruefer
{
public:
  explicit TStempelPruefer(int etappe)
      : FEtappe(etappe),
        FTabellen(etappe),
        FSatz(TChipSatzCfg(etappe)),
        FFunk(ReadFunkzeiten(FTabellen.Etappe)),
        FLinie(ZeitenDerLinie(etappe))
  {
    FVoidedLegs.ReadfromDB(etappe);
  }

  // Puts the right times into the entry, which is then in edit. False when they stood there already.
  bool Korrigiere(TTable &teiln, bool mayWriteChip)
  {
    const auto zeiten = [&] {
      return std::array{ZeitFeld(teiln, Feld::Start[FEtappe]), ZeitFeld(teiln, Feld::Ziel[FEtappe]),
                        ZeitFeld(teiln, Feld::Zeit[FEtappe])};
    };
    const auto vorher = zeiten();
    const TChipOptions &options = FSatz.ChipOptions;
    FSatz.IdNr = teiln.Int("IdNr");
    const bool hasChip = FSatz.ReadFromDB(FTabellen.ChipDB);
    teiln.Edit();
    if (!FSatz.ManuellZeit.IsValid()) { // what was set by hand stays
      SetZeit(teiln, Feld::Start[FEtappe],
              FindZeit(teiln, hasChip, StartStempel, options.PunchStartzeit, options.StartpostenTyp),
              FSatz.CalcZeitFormat);
      SetZeit(teiln, Feld::Ziel[FEtappe],
              FindZeit(teiln, hasChip, ZielStempel, options.PunchZielzeit, options.ZielpostenTyp),
              FSatz.CalcZeitFormat);
    }
    if (hasChip) {
      if (WKDaten->ChipSystem == 0 && FSatz.CheckEmitZielStempel() &&
          (!mayWriteChip || !FSatz.WriteToDB(FTabellen.ChipDB, false)))
        return true;
      if (!FSatz.ManuellZeit.IsValid() || !FSatz.IsStartGetippt())
        GibStartZurueck(teiln, true);
      if (FSatz.IsChip5() && !FSatz.ManuellZeit.IsValid() && FSatz.StartStempel.CodeZeit < KeineZeit &&
          options.StartpunchValid(FEtappe, teiln, FTabellen.KatDB))
        teiln.Set(Feld::Start[FEtappe],
                  GetOrgStart(teiln, FEtappe)); // else another zero time tells the half of the day
      TZRWKDaten::SetStartZielOfChip(teiln, FTabellen, FSatz);
    } else
      GibStartZurueck(teiln, false);
    if (!FSatz.ManuellZeit.IsValid() && ZeitFeld(teiln, Feld::Ziel[FEtappe]) >= KeineZeit && HatAbgelehntesZiel(teiln))
      HoleZielNach(teiln, FEtappe, mayWriteChip);
    if (hasChip || zeiten() != vorher)
      TZRWKDaten::CalcLaufZeit(teiln, FTabellen, FSatz, FVoidedLegs);
    return zeiten() != vorher;
  }

private:
  // A punched start that does not count, or no longer, gives way to the one typed or drawn before; but not when he was
  // timed at the line in the same second.
  void GibStartZurueck(TTable &teiln, bool hasChip)
  {
    const TChipOptions &options = FSatz.ChipOptions;
    const int start = ZeitFeld(teiln, Feld::Start[FEtappe]), vorher = GetOrgStart(teiln, FEtappe);
    const bool counts = options.PunchStartzeit &&
                        (options.StartpostenTyp != 0 || options.StartpunchValid(FEtappe, teiln, FTabellen.KatDB));
    if (counts || vorher >= KeineZeit || vorher == start || IsVonDerLinie(teiln, StartStempel, start))
      return;
    const int funk = FFunk.value({teiln.Int("IdNr"), StartStempel}, KeineZeit);
    if ((funk < KeineZeit && Gerundet(funk) == start) || (hasChip && Gerundet(ChipStart(teiln)) == start))
      teiln.Set(Feld::Start[FEtappe], vorher);
  }

  int ChipStart(const TTable &teiln) const
  {
    TChipSatz gestempelt = FSatz;
    gestempelt.ChipOptions.PunchStartzeit = gestempelt.UseStartStempelKat = true;
    gestempelt.ChipOptions.StartpostenTyp = 0;
    gestempelt.SetStartZiel(ZeitFeld(teiln, Feld::Start[FEtappe]), ZeitFeld(teiln, Feld::Ziel[FEtappe]));
    return gestempelt.GetIstStartZiel().Start;
  }

  // From the radio control or, when nothing is punched, from the finish log; else as it stands. One of several times in
  // the log was chosen at the line.
  int FindZeit(const TTable &teiln, bool hasChip, int art, bool isPunched, int postenTyp) const
  {
    const int stored = ZeitFeld(teiln, art == StartStempel ? Feld::Start[FEtappe] : Feld::Ziel[FEtappe]);
    if (isPunched)
      return postenTyp == 1 ? FFunk.value({teiln.Int("IdNr"), art}, stored) : stored;
    const QList<int> zeiten = LinienZeiten(teiln, art);
    const bool stays =
        zeiten.isEmpty() || IsVonDerLinie(teiln, art, stored) || (art == ZielStempel && IsZielVonHand(teiln, hasChip));
    return stays ? stored : zeiten.first();
  }

  // A finish that is neither that of the card nor that of a radio control was corrected, and the log has the old one.
  bool IsZielVonHand(const TTable &teiln, bool hasChip) const
  {
    const int ziel = ZeitFeld(teiln, Feld::Ziel[FEtappe]);
    if (ziel >= KeineZeit)
      return false;
    const int funk = FFunk.value({teiln.Int("IdNr"), ZielStempel}, KeineZeit);
    if (funk < KeineZeit && Gerundet(funk) == ziel)
      return false;
    TChipSatz gestempelt = FSatz;
    gestempelt.ChipOptions.PunchZielzeit = true;
    gestempelt.ChipOptions.ZielpostenTyp = 0;
    gestempelt.SetStartZiel(ZeitFeld(teiln, Feld::Start[FEtappe]), ziel);
    return !hasChip || !gestempelt.HatZiel() || Gerundet(gestempelt.GetIstStartZiel().Ziel) != ziel;
  }

  // Without those that were refused.
  QList<int> LinienZeiten(const TTable &teiln, int art) const
  {
    QList<int> zeiten;
    for (const TLinienZeit &zeit : FLinie.value(teiln.Int("IdNr")))
      if (zeit.ZTyp == art && zeit.Zeit < KeineZeit && zeit.FCode <= zfKeiner)
        zeiten += zeit.Zeit;
    return zeiten;
  }
  bool HatAbgelehntesZiel(const TTable &teiln) const
  {
    return std::ranges::any_of(FLinie.value(teiln.Int("IdNr")),
                               [](const TLinienZeit &zeit) { return zeit.FCode == zfZielVorStart; });
  }
  bool IsVonDerLinie(const TTable &teiln, int art, int stored) const
  {
    return std::ranges::any_of(LinienZeiten(teiln, art), [&](int zeit) { return Gerundet(zeit) == stored; });
  }

  int Gerundet(int zeit) const { return TWKZeit(zeit, FSatz.CalcZeitFormat).RoundValue(zeit); }

  const int FEtappe;
  TEtappenTabellen FTabellen;
  TChipSatz FSatz;
  const TZeiten FFunk;
  const QHash<int, QList<TLinienZeit>> FLinie;
  TVoidedLegsList FVoidedLegs;
};

} // namespace

int TZRWKDaten::CalcLaufZeit(TTable &teiln, TEtappenTabellen &tabellen, TChipSatz &satz,
                             const TVoidedLegsList &voidedLegs)
{
  const int etappe = tabellen.Etappe;
  const int start = ZeitFeld(teiln, Feld::Start[etappe]), ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
  satz.IdNr = teiln.Int("IdNr");
  satz.ReadFromDB(tabellen.ChipDB);
  satz.CalcSollPosten(teiln, tabellen);
  satz.UseStartStempelKat = satz.ChipOptions.StartpunchValid(etappe, teiln, tabellen.KatDB);
  satz.SetStartZiel(start, ziel);
  satz.CheckCode();
  satz.CalcErgStempel();

  const int voidZeit = satz.GetVoidedTime(voidedLegs, teiln.Int("KatNr"));
  const int zeit = MitGutStrafzeit(WKZeitSub(WKZeitSub(ziel, start), voidZeit), teiln, etappe);
  if (teiln.IsEditing())
    teiln.Set(Feld::Zeit[etappe], qMax(0, zeit));
  return zeit;
}

void TZRWKDaten::SetStartZielOfChip(TTable &teiln, TEtappenTabellen &tabellen, TChipSatz &satz)
{
  const int etappe = tabellen.Etappe;
  satz.UseStartStempelKat = satz.ChipOptions.StartpunchValid(etappe, teiln, tabellen.KatDB);
  satz.SetStartZiel(ZeitFeld(teiln, Feld::Start[etappe]), ZeitFeld(teiln, Feld::Ziel[etappe]));
  const TStartZiel chip = satz.GetIstStartZiel();
  SetZeit(teiln, Feld::Start[etappe], chip.Start, satz.CalcZeitFormat);
  SetZeit(teiln, Feld::Ziel[etappe], chip.Ziel, satz.CalcZeitFormat);
}

void TZRWKDaten::CheckEtappeStempelZeiten(int etappe)
{
  TTable teiln = CreateWKTable("Teiln");
  OpenDBTable(teiln);
  const QString title = MLTranslate("Chip-Pruefung") + (IsMTWK() ? " " + EtappeName[etappe] : QString());
  TWartebox box(nullptr, "Ueberpruefe Stempelzeiten ...", title);
  box.Show();
  box.InitBar(1, teiln.RecordCount());
  QList<int> wrong;
  TStempelPruefer pruefer(etappe);
  const auto isWrong = [&] {
    try {
      return pruefer.Korrigiere(teiln, false);
    } catch (const ETableError &error) {
      if (error.Code != ETableError::RecordChanged)
        throw;
      return true; // another computer was faster: the second look tells
    }
  };
  for (; !teiln.Eof(); teiln.Next()) {
    if (isWrong())
      wrong += teiln.Int("IdNr");
    teiln.Cancel();
    box.StepStatus(true);
  }
  if (wrong.isEmpty())
    return;

  box.WriteLabel("Korrigiere Start-/Zielzeiten ...");
  CheckStempelZeiten(etappe, wrong); // cards may have arrived while the box was stepped
}

void TZRWKDaten::CheckStempelZeiten(int etappe, const QList<int> &idNummern) const
{
  TBatch batch(aktWKVerz);
  TTable teiln = CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TStempelPruefer pruefer(etappe);
  for (const int idNr : idNummern)
    if (teiln.Locate("IdNr", idNr)) {
      if (pruefer.Korrigiere(teiln, true))
        teiln.Post();
      else
        teiln.Cancel();
    }
  batch.Commit();
}
