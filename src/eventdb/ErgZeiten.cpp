// Start, run and result times of entries and their teams.

#include "eventdb/TeilnFelder.h"
#include "eventdb/TeilnHelpers.h"
#include "eventdb/ZRWKDaten.h"
#include "foundation/Allgemein.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"

namespace {

const TEtappeFeld AKKen("AKKen"), NCKen("NCKen"), Start("Start"), Ziel("Ziel"), Zeit("Zeit"), GutZeit("GutZeit"),
    StrafZeit("StrafZeit"), NCKommentar("NCKommentar"), StartZ1("StartZ1"), StartInt("StartInt");

bool IsSet(int zeit)
{
  return zeit < KeineZeit;
}

// What the status, credit and penalty of the entry add to a result.
void ReadWertung(TErgZeiten &erg, const TTable &teiln, int etappe)
{
  erg.ErgZeit.ncKen = teiln.Int(NCKen[etappe]);
  erg.Gutzeit = ZeitFeld(teiln, GutZeit[etappe]);
  erg.Strafzeit = ZeitFeld(teiln, StrafZeit[etappe]);
  erg.ncKommentar = teiln.Str(NCKommentar[etappe]);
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
  TErgZeiten wertung;
  ReadWertung(wertung, teiln, etappe);
  const int unterwegs = WKZeitSub(ZeitFeld(teiln, Ziel[etappe]), ZeitFeld(teiln, Start[etappe]));
  return WithGutStrafzeit(WKZeitSub(unterwegs, ZeitFeld(teiln, Zeit[etappe])), wertung);
}

} // namespace

TErgZeiten TZRWKDaten::CalcErgZeiten(bool nameIsTeam, const TTable &teiln, TTable &refTeiln, TTable &team,
                                     int etappe) const
{
  TErgZeiten erg;
  if (!nameIsTeam || teiln.IsNull("TeamIdNr")) {
    ReadWertung(erg, teiln, etappe);
    erg.AKKen = teiln.Bool(AKKen[etappe]);
    erg.Start = ZeitFeld(teiln, Start[etappe]);
    erg.Ziel = ZeitFeld(teiln, Ziel[etappe]);
    erg.ErgZeit.Wert = ZeitFeld(teiln, Zeit[etappe]);
    erg.TeamVoidzeit = KeineZeit;
    erg.TeamVoidOK = true;
    return erg;
  }

  const int leader = team.Locate("IdNr", teiln.Value("TeamIdNr")) ? VarToInt(team.Value("LeaderIdNr")) : -1;
  QList<int> voidZeiten; // of the members who have one
  erg.Ziel = -1;
  const TFilterScope members(refTeiln, "TeamIdNr=" + teiln.Str("TeamIdNr"));
  for (refTeiln.First(); !refTeiln.Eof(); refTeiln.Next()) {
    erg.Start = qMin(erg.Start, ZeitFeld(refTeiln, Start[etappe]));
    if (const int ziel = ZeitFeld(refTeiln, Ziel[etappe]); IsSet(ziel))
      erg.Ziel = qMax(erg.Ziel, ziel);
    erg.AKKen |= refTeiln.Bool(AKKen[etappe]);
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

int TZRWKDaten::CalcTeamStartzeit(const TTable &teiln, TTable &refTeiln, int etappe)
{
  if (teiln.IsNull("TeamIdNr"))
    return ZeitFeld(teiln, Start[etappe]);
  int start = KeineZeit;
  const TFilterScope members(refTeiln, "TeamIdNr=" + teiln.Str("TeamIdNr"));
  for (refTeiln.First(); !refTeiln.Eof(); refTeiln.Next())
    start = qMin(start, ZeitFeld(refTeiln, Start[etappe]));
  return start;
}

int TZRWKDaten::CalcNextFreeStart(int etappe, int katNr, TTable &teiln, TTable &kat, bool vorn)
{
  if (katNr <= 0 || !kat.Locate("KatNr", katNr))
    return KeineZeit;
  int start = ZeitFeld(kat, StartZ1[etappe]);
  const int interval = ZeitFeld(kat, StartInt[etappe]);
  if (start >= ZeitMarken)
    return KeineZeit;
  const TFilterScope klasse(teiln, "KatNr=" + QString::number(katNr));
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (const int belegt = ZeitFeld(teiln, Start[etappe]); IsSet(belegt))
      start = vorn ? qMin(start, belegt) : qMax(start, belegt);
  return vorn ? WKZeitSub(start, interval) : WKZeitAdd(start, interval);
}

int TZRWKDaten::CalcLaufZeit(TTable &teiln, TEtappenTabellen &tabellen, TChipSatz &satz,
                             const TVoidedLegsList &voidedLegs)
{
  const int etappe = tabellen.Etappe;
  const int start = ZeitFeld(teiln, Start[etappe]), ziel = ZeitFeld(teiln, Ziel[etappe]);
  satz.IdNr = teiln.Int("IdNr");
  satz.ReadFromDB(tabellen.ChipDB);
  satz.CalcSollPosten(teiln, tabellen);
  satz.UseStartStempelKat = satz.ChipOptions.StartpunchValid(etappe, teiln, tabellen.KatDB);
  satz.SetStartZiel(start, ziel);
  satz.CheckCode();
  satz.CalcErgStempel();

  TErgZeiten erg;
  ReadWertung(erg, teiln, etappe);
  const int voidZeit = satz.GetVoidedTime(voidedLegs, teiln.Int("KatNr"));
  const int zeit = WithGutStrafzeit(WKZeitSub(WKZeitSub(ziel, start), voidZeit), erg);
  if (teiln.IsEditing())
    teiln.Set(Zeit[etappe], qMax(0, zeit));
  return zeit;
}
