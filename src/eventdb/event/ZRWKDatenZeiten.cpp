// Start, run and result times of entries and their teams.

#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/Startbox.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"

namespace {

bool IsSet(int zeit)
{
  return zeit < KeineZeit;
}

// What the status, credit and penalty of the entry add to a result.
void ReadWertung(TErgZeiten &erg, const TTable &teiln, int etappe)
{
  erg.ErgZeit.ncKen = teiln.Int(Feld::NCKen[etappe]);
  erg.Gutzeit = ZeitFeld(teiln, Feld::GutZeit[etappe]);
  erg.Strafzeit = ZeitFeld(teiln, Feld::StrafZeit[etappe]);
  erg.ncKommentar = teiln.Str(Feld::NCKommentar[etappe]);
}

int WithGutStrafzeit(int zeit, const TErgZeiten &erg)
{
  if (IsSet(erg.Gutzeit))
    zeit = WKZeitSub(zeit, erg.Gutzeit);
  return IsSet(erg.Strafzeit) ? WKZeitAdd(zeit, erg.Strafzeit) : zeit;
}

// The part of the entry's way that its result does not count; its credit and penalty are no part of it.
int CalcVoidzeit(const TTable &teiln, int etappe)
{
  const int unterwegs = WKZeitSub(ZeitFeld(teiln, Feld::Ziel[etappe]), ZeitFeld(teiln, Feld::Start[etappe]));
  return TZRWKDaten::MitGutStrafzeit(WKZeitSub(unterwegs, ZeitFeld(teiln, Feld::Zeit[etappe])), teiln, etappe);
}

// The result of the entry for itself.
TErgZeiten EinzelZeiten(const TTable &teiln, int etappe)
{
  TErgZeiten erg;
  ReadWertung(erg, teiln, etappe);
  erg.AKKen = teiln.Bool(Feld::AKKen[etappe]);
  erg.Start = ZeitFeld(teiln, Feld::Start[etappe]);
  erg.Ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
  erg.ErgZeit.Wert = ZeitFeld(teiln, Feld::Zeit[etappe]);
  erg.TeamVoidzeit = KeineZeit;
  erg.TeamVoidOK = true;
  return erg;
}

TErgZeiten TeamZeiten(int teamIdNr, TTable &refTeiln, TTable &team, int etappe)
{
  TErgZeiten erg;
  const int leader = team.Locate("IdNr", teamIdNr) ? VarToInt(team.Value("LeaderIdNr")) : -1;
  QList<int> voidZeiten; // of the members who have one
  erg.Ziel = -1;
  const TFilterScope members(refTeiln, "TeamIdNr=" + QString::number(teamIdNr));
  for (refTeiln.First(); !refTeiln.Eof(); refTeiln.Next()) {
    erg.Start = qMin(erg.Start, ZeitFeld(refTeiln, Feld::Start[etappe]));
    if (const int ziel = ZeitFeld(refTeiln, Feld::Ziel[etappe]); IsSet(ziel))
      erg.Ziel = qMax(erg.Ziel, ziel);
    erg.AKKen |= refTeiln.Bool(Feld::AKKen[etappe]);
    if (refTeiln.Int("IdNr") == leader)
      ReadWertung(erg, refTeiln, etappe);
    if (const int voidZeit = CalcVoidzeit(refTeiln, etappe); voidZeit > 0 && IsSet(voidZeit))
      voidZeiten += voidZeit;
  }
  if (erg.Ziel < 0)
    erg.Ziel = KeineZeit;
  erg.ErgZeit.Wert = WithGutStrafzeit(WKZeitSub(erg.Ziel, erg.Start), erg);
  // Whose voided time counts for the team cannot be told when several have one.
  erg.TeamVoidOK = voidZeiten.size() == 1;
  erg.TeamVoidzeit = erg.TeamVoidOK ? voidZeiten[0] : KeineZeit;
  if (erg.TeamVoidOK)
    erg.ErgZeit.Wert = WKZeitSub(erg.ErgZeit.Wert, erg.TeamVoidzeit);
  return erg;
}

struct TStarts {
  QList<int> Reihe; // of all who start by one plan
  QSet<int> Box;    // of all in their box
};

// Those around the class on which the table stands.
TStarts LeseStarts(int etappe, TTable &teiln, TTable &kat, TTable &bahnen)
{
  const int planNr = GetStartplanNr(kat, etappe), box = GetStartbox(kat, bahnen, etappe);
  QSet<int> inReihe, inBox; // classes
  for (kat.First(); !kat.Eof(); kat.Next()) {
    if (GetStartplanNr(kat, etappe) == planNr)
      inReihe += kat.Int("KatNr");
    if (GetStartbox(kat, bahnen, etappe) == box)
      inBox += kat.Int("KatNr");
  }
  TStarts starts;
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (const int start = ZeitFeld(teiln, Feld::Start[etappe]); IsSet(start)) {
      if (inReihe.contains(teiln.Int("KatNr")))
        starts.Reihe += start;
      if (inBox.contains(teiln.Int("KatNr")))
        starts.Box += start;
    }
  return starts;
}

// With which all of a class start; KeineZeit when each has a start of his own.
int GeplanterMassenstart(const TTable &plan, int etappe)
{
  return ZeitFeld(plan, Feld::StartInt[etappe]) == 0 && WKDaten->IsErsterStartUhrzeit(plan, etappe)
             ? ZeitFeld(plan, Feld::StartZ1[etappe])
             : KeineZeit;
}

// In front of a class is only one place; behind it there is always a free one.
int FreierStart(const TStarts &starts, int interval, bool vorn)
{
  const auto [erster, letzter] = std::ranges::minmax(starts.Reihe);
  if (const int davor = WKZeitSub(erster, interval); vorn && !starts.Box.contains(davor))
    return davor;
  int dahinter = WKZeitAdd(letzter, interval);
  while (starts.Box.contains(dahinter))
    dahinter = WKZeitAdd(dahinter, interval);
  return dahinter;
}

} // namespace

int TZRWKDaten::MitGutStrafzeit(int zeit, const TTable &teiln, int etappe)
{
  TErgZeiten wertung;
  ReadWertung(wertung, teiln, etappe);
  return WithGutStrafzeit(zeit, wertung);
}

TErgZeiten TZRWKDaten::CalcErgZeiten(bool nameIsTeam, const TTable &teiln, TTable &refTeiln, TTable &team, int etappe,
                                     TErgRegeln regeln) const
{
  const bool isTeam = nameIsTeam && !teiln.IsNull("TeamIdNr");
  TErgZeiten erg = isTeam ? TeamZeiten(teiln.Int("TeamIdNr"), refTeiln, team, etappe) : EinzelZeiten(teiln, etappe);
  if (regeln == TErgRegeln::DesWettkampfs)
    AnpassenErgZeiten(erg, isTeam, teiln, refTeiln, team, etappe);
  if (erg.ErgZeit.ncKen == ncOK && erg.ErgZeit.Wert <= 0 && !erg.AKKen) // as it ranks, so it is shown
    erg.ErgZeit = RangZeit(erg);
  return erg;
}

int TZRWKDaten::CalcTeamStartzeit(const TTable &teiln, TTable &refTeiln, int etappe)
{
  if (teiln.IsNull("TeamIdNr"))
    return ZeitFeld(teiln, Feld::Start[etappe]);
  int start = KeineZeit;
  const TFilterScope members(refTeiln, "TeamIdNr=" + teiln.Str("TeamIdNr"));
  for (refTeiln.First(); !refTeiln.Eof(); refTeiln.Next())
    start = qMin(start, ZeitFeld(refTeiln, Feld::Start[etappe]));
  return start;
}

int TZRWKDaten::CalcNextFreeStart(int etappe, int katNr, TTable &teiln, TTable &kat, bool vorn)
{
  if (katNr <= 0 || !kat.Locate("KatNr", katNr))
    return KeineZeit;
  TTable bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  bahnen.Open();
  const TTable &plan = GetStartplan(kat, bahnen, etappe);
  const int erster = ZeitFeld(plan, Feld::StartZ1[etappe]), interval = ZeitFeld(plan, Feld::StartInt[etappe]);
  const bool istBelegt = WKDaten->IsErsterStartUhrzeit(plan, etappe);
  if (erster >= ZeitMarken)
    return KeineZeit;
  if (interval == 0 && istBelegt) // all together, whoever came late
    return GetMassenstart(etappe, katNr, teiln, kat);
  TStarts starts = LeseStarts(etappe, teiln, kat, bahnen);
  kat.Locate("KatNr", katNr);
  if (interval == 0) // a gap behind a chasing start makes them the last ones
    return starts.Reihe.isEmpty() ? erster : std::ranges::max(starts.Reihe);
  if (istBelegt || starts.Reihe.isEmpty())
    starts.Reihe += erster;
  return FreierStart(starts, interval, vorn);
}

int TZRWKDaten::CalcMassenstart(int etappe, int katNr, TTable &kat)
{
  TTable bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  bahnen.Open();
  if (!kat.Locate("KatNr", katNr))
    return KeineZeit;
  return GeplanterMassenstart(GetStartplan(kat, bahnen, etappe), etappe);
}

int TZRWKDaten::GetMassenstart(int etappe, int katNr, TTable &teiln, TTable &kat)
{
  TTable bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  bahnen.Open();
  QHash<int, int> geplant; // by class
  for (kat.First(); !kat.Eof(); kat.Next()) {
    const TTable &plan = GetStartplan(kat, bahnen, etappe);
    const bool hatPlan =
        std::max(ZeitFeld(plan, Feld::StartZ1[etappe]), ZeitFeld(plan, Feld::StartInt[etappe])) < ZeitMarken;
    geplant[kat.Int("KatNr")] = hatPlan ? GeplanterMassenstart(plan, etappe) : 0;
  }
  const int start = geplant.value(katNr, KeineZeit);
  QList<int> klasse, alle; // who should have it
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (const int zeit = ZeitFeld(teiln, Feld::Start[etappe]), nr = teiln.Int("KatNr");
        IsSet(zeit) && geplant.value(nr, KeineZeit) == start) {
      alle += zeit;
      if (nr == katNr)
        klasse += zeit;
    }
  constexpr int EineMannschaft = 5; // may just come late
  const QList<int> &starts = klasse.size() > EineMannschaft ? klasse : alle;
  return starts.size() <= EineMannschaft || starts.contains(start) ? start : KeineZeit;
}

bool TZRWKDaten::IsJagdstartEtappe(int etappe) const
{
  return IsMTWK() && MitJagdstart && etappe >= IstEtappenAnz;
}

bool TZRWKDaten::IsJagdstart(const TTable &gruppe, int etappe) const
{
  return IsJagdstartEtappe(etappe) && ZeitFeld(gruppe, "JagdStartZ1") < KeineZeit;
}

bool TZRWKDaten::IsErsterStartUhrzeit(const TTable &gruppe, int etappe) const
{
  return IsJagdstart(gruppe, etappe) ? StlNQStartZ1 > 0 : !StlOrgZeitBlock;
}

void TZRWKDaten::BehalteUhrzeiten(int etappe) const
{
  TBatch batch(aktWKVerz);
  TTable wkCfg = CreateWKTable("WKCfg");
  wkCfg.Open();
  const int bisher = ZeitFeld(wkCfg, "WKNullzeit" + QString::number(etappe));
  if (bisher < ZeitMarken && bisher != EtappeNullZeit[etappe])
    VerschiebeZeiten(etappe, bisher - EtappeNullZeit[etappe]);
  batch.Commit();
}

void TZRWKDaten::VerschiebeZeiten(int etappe, int um) const
{
  const auto verschiebe = [](TTable &table, const QString &feld, int by) {
    if (const int zeit = ZeitFeld(table, feld); IsSet(zeit) && zeit != -1) // -1: none, in older events
      table.Set(feld, zeit + by);
  };
  // What the clock shows before the zero time is a time of the next day, unless it comes only a little earlier.
  const auto verschiebeUhrzeit = [&](TTable &table, const QString &feld) {
    const int zeit = ZeitFeld(table, feld), neu = zeit + um;
    const int by = zeit < ZeitTag && neu >= ZeitTag     ? um - ZeitTag
                   : neu < 0 && !IsKurzVorNullzeit(neu) ? um + ZeitTag
                                                        : um;
    verschiebe(table, feld, by);
    return by;
  };
  QHash<int, int> zielUm;
  const auto verschiebeTeiln = [&](TTable &teiln) {
    const bool istDanach = ZeitFeld(teiln, Feld::Ziel[etappe]) >= ZeitFeld(teiln, Feld::Start[etappe]);
    const int by = verschiebeUhrzeit(teiln, Feld::Start[etappe]);
    verschiebeUhrzeit(teiln, Feld::OrgStart[etappe]);
    const int umZiel = zielUm[teiln.Int("IdNr")] = istDanach ? by : um; // the run time stays
    verschiebe(teiln, Feld::Ziel[etappe], umZiel);
  };
  const auto verschiebeStart = [&](TTable &table) {
    if (IsJagdstart(table, etappe))
      verschiebeUhrzeit(table, "JagdStartZ1");
    if (IsErsterStartUhrzeit(table, etappe))
      verschiebeUhrzeit(table, Feld::StartZ1[etappe]);
  };
  const auto verschiebeStempel = [&](TTable &table) {
    const QString feld = table.HasField("WKZeit") ? "WKZeit" : "Zeit";
    if (EtappeChipOptions[etappe].WKDauerSI == 0)
      verschiebeUhrzeit(table, feld);
    else // it may be one of the next day
      verschiebe(table, feld, um);
  };
  const std::pair<QString, std::function<void(TTable &)>> tabellen[] = {
      {"Teiln", verschiebeTeiln},
      {"Kat", verschiebeStart},
      {Tabelle::Bahnen[etappe], verschiebeStart},
      {Tabelle::SpPunch[etappe], verschiebeStempel},
      {Tabelle::FinishLog[etappe], verschiebeStempel}};
  TBatch batch(aktWKVerz);
  for (const auto &[name, verschiebeSatz] : tabellen)
    EditRecords(aktWKVerz, name, verschiebeSatz);
  if (TableExists(aktWKVerz, MerkTabelle))
    EditRecords(aktWKVerz, MerkTabelle, [&](TTable &merk) {
      if (merk.Int("Art") == mkZiel && merk.Int("Etappe") == etappe)
        verschiebe(merk, "Zeit", zielUm.value(merk.Int("IdNr"), um));
    });
  batch.Commit();
}
