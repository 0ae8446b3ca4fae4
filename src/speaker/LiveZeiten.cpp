/*
 * Works out how runners stand during a race, from the entries, the cards and the radio punches of
 * one stage. Stand describes the runner on whom TeilnDB stands, ZeitAm takes his time at one point
 * from that, and Rangliste does both for a whole class and has LivePlaetze rank the result. All of
 * them share the tables opened by Refresh and move their positions, so TeilnDB has to be put on
 * the right runner before Stand is called.
 */
#include "speaker/LiveZeiten.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "scoring/ChipSatz.h"

TLiveZeiten::TLiveZeiten(int etappe)
    : Etappe(etappe)
{
  // Teiln is opened twice, so that other entries can be looked up in RefTeilnDB while TeilnDB
  // stays on the runner.
  const std::pair<TTable &, QString> tables[] = {{TeilnDB, "Teiln"},
                                                 {RefTeilnDB, "Teiln"},
                                                 {TeamDB, "Team"},
                                                 {KatDB, "Kat"},
                                                 {ClubDB, "Club"},
                                                 {BahnenDB, Tabelle::Bahnen[etappe]},
                                                 {ChipDB, Tabelle::Chip[etappe]},
                                                 {SpKatDB, Tabelle::SpKat[etappe]},
                                                 {SpPunchDB, Tabelle::SpPunch[etappe]},
                                                 {SpMemoDB, "SpMemo"}};
  for (const auto &[table, name] : tables) {
    table.SetTableName(name);
    WKDaten->LinkDB(table);
  }
  Refresh();
}

QList<TTable *> TLiveZeiten::Tabellen()
{
  return {&TeilnDB, &RefTeilnDB, &TeamDB, &KatDB, &ClubDB, &BahnenDB, &ChipDB, &SpKatDB, &SpPunchDB, &SpMemoDB};
}

// Used by the constructor for the first opening, and fit to open the tables again after Close.
void TLiveZeiten::Refresh()
{
  for (TTable *table : Tabellen())
    OpenDBTable(*table);
}

void TLiveZeiten::Close()
{
  for (TTable *table : Tabellen())
    CloseDBTable(*table);
}

// Gives the time of day as a value counted from the zero time and date of the stage, like the
// stored times, so that it can be set against a start time.
int TLiveZeiten::Jetzt(const QDateTime &uhrzeit) const
{
  return TWKZeit(uhrzeit, SSMMSS, WKDaten->EtappeNzDatum[Etappe], WKDaten->EtappeNullZeit[Etappe]).Wert;
}

// Of a team only the leader passes, so that it appears once in a ranking.
bool TLiveZeiten::IsKatTeiln()
{
  return TeilnDB.Bool(Feld::MldKen[Etappe]) && IsTeamLeaderOrEinzel(TeilnDB, TeamDB);
}

// 0 without any; KeineZeit when one that counts is not valid.
int TLiveZeiten::VorherigeEtappen()
{
  if (!MitVorher || Etappe == 1)
    return 0;
  if (!KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return KeineZeit;
  QList<TErgZeiten> etappen;
  // In stage 3 these are stages 1 and 2; the rules of the class in KatDB decide how they add up.
  for (int etappe = 1; etappe < Etappe; ++etappe)
    etappen += WKDaten->CalcErgZeiten(true, TeilnDB, RefTeilnDB, TeamDB, etappe, TErgRegeln::NachZeit);
  const TWKZeit gesamt = TZRWKDaten::GesamtErgZeit(etappen, KatDB);
  return gesamt.ncKen == ncOK ? gesamt.Wert : int(KeineZeit);
}

// Needs TeilnDB on the runner. A regular result has priority; the finish time by radio is used
// only while there is none and he is still in good standing.
TLiveStand TLiveZeiten::Stand()
{
  const TErgZeiten erg = WKDaten->CalcErgZeiten(true, TeilnDB, RefTeilnDB, TeamDB, Etappe, TErgRegeln::NachZeit);
  TLiveStand stand{.IdNr = TeilnDB.Int("IdNr"), .KatNr = TeilnDB.Int("KatNr"), .Start = erg.Start, .Ziel = erg.Ziel};
  stand.Vorher = VorherigeEtappen();
  const TWKZeit zeit = RangZeit(erg);
  stand.ncKen = erg.AKKen ? int(ncAusserKonkurrenz) : zeit.ncKen;
  const int funk = GetFunkZielzeit(stand.IdNr, SpPunchDB, ZeitFeld(TeilnDB, Feld::Ziel[Etappe]));
  if (zeit.Wert < ZeitMarken || stand.ncKen != ncOK) {
    // With 1:10:00 from earlier stages and 35:00 today this is 1:45:00.
    stand.Zeit = WKZeitAdd(zeit.Wert, stand.Vorher);
    // Where cards are checked, a time that came by radio stands for good only when his card was read.
    stand.IsOffiziell =
        stand.ncKen != ncOK || funk >= ZeitMarken || WKDaten->NoCodeChecking || IsChipDa(stand.IdNr, ChipDB);
  } else if (funk < ZeitMarken) {
    // Finish and time are provisional here, until a regular result replaces them.
    stand.Ziel = funk;
    stand.Zeit = stand.LaufZeit(funk);
    stand.IsPerFunk = true;
    stand.IsOffiziell = stand.Zeit >= ZeitMarken; // without a time there is nothing to doubt
  }
  return stand;
}

int TLiveZeiten::ZeitAm(const TLiveStand &stand, const TFunkposten &posten)
{
  if (posten.IsZiel())
    return stand.Zeit;
  const int zeit = stand.LaufZeit(GetFunkzeit(stand.IdNr, posten, SpPunchDB));
  // A punch two minutes before the start gives a negative time and counts as none. This test
  // applies only without a time from earlier stages.
  return zeit >= 0 || stand.Vorher != 0 ? zeit : KeineZeit;
}

QList<TLivePlatz> TLiveZeiten::Rangliste(int katNr, const TFunkposten &posten)
{
  QList<TErgebnis> ergebnisse;
  const TFilterScope kat(TeilnDB, "KatNr=" + QString::number(katNr));
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (IsKatTeiln()) {
      const TLiveStand stand = Stand();
      const int zeit = ZeitAm(stand, posten);
      // At the finish those out of the race are listed even without a time. A runner outside the
      // competition is not one of them and needs a time to appear.
      const bool isRaus = stand.ncKen != ncOK && stand.ncKen != ncAusserKonkurrenz;
      if (zeit < ZeitMarken || (posten.IsZiel() && isRaus))
        ergebnisse += TErgebnis{{stand.IdNr, zeit, stand.ncKen}};
    }
  return LivePlaetze(ergebnisse);
}

// Ranks the results and adds how far each is behind the first. With 30:00 and 32:00, Diff is 0 and
// 2:00; a line without a place gets KeineZeit.
QList<TLivePlatz> LivePlaetze(const QList<TErgebnis> &ergebnisse)
{
  QList<TLivePlatz> plaetze;
  int erste = KeineZeit;
  for (const TRangZeile &zeile : Rangieren(ergebnisse, {.MitNichtAngetretenen = true}).Zeilen) {
    // Index refers to the list that was passed in, not to the order of the ranking.
    const TErgebnis &ergebnis = ergebnisse[zeile.Index];
    if (zeile.Platz == 1)
      erste = ergebnis.Zeit;
    plaetze += TLivePlatz{ergebnis, zeile.Platz, zeile.Platz > 0 ? WKZeitSub(ergebnis.Zeit, erste) : KeineZeit};
  }
  return plaetze;
}
