/*
 * Builds and refreshes the rows of one class from the live times. A pass first brings the rows in
 * line with the entries, then reads each runner's state and times, fills in the running time of
 * those on the way, and ranks last, because ranking leaves out the cells that are still running.
 * What is new is noted while old values are compared with fresh ones, and ranking can take it
 * back.
 */
#include "speaker/SpeakerTafel.h"

#include "eventdb/event/TolvaWKDaten.h"

#include <set>

void TNeuheit::Altern(const QDateTime &jetzt, int lebensdauer)
{
  // Ten milliseconds are one hundredth: the default of 18000 lasts 180000 ms, which is three
  // minutes.
  if (Was != Keine && Seit.msecsTo(jetzt) > 10LL * lebensdauer)
    Clear();
}

void TSpeakerTafel::Load(int katNr, const QDateTime &jetzt)
{
  FKatNr = katNr;
  Zeilen.clear();
  Live.Refresh();
  // With the rows cleared everyone counts as a newcomer, so nothing is marked as new.
  WechsleTeilnehmer(jetzt);
  for (TTafelZeile &zeile : Zeilen)
    ShowLaufzeit(zeile, Live.Jetzt(jetzt));
  for (int nr = 0; nr <= Posten.size(); ++nr)
    Rangieren(nr);
}

// Who was deleted or moved to another class leaves the board, and who has come appears, with nothing that is new.
void TSpeakerTafel::WechsleTeilnehmer(const QDateTime &jetzt)
{
  std::set<int> kommende;
  {
    const TFilterScope kat(Live.TeilnDB, "KatNr=" + QString::number(FKatNr));
    for (Live.TeilnDB.First(); !Live.TeilnDB.Eof(); Live.TeilnDB.Next())
      if (Live.IsKatTeiln())
        kommende.insert(Live.TeilnDB.Int("IdNr"));
  }
  QList<TTafelZeile> zeilen;
  // erase takes out who has a row already, so that only the newcomers remain in kommende.
  for (const TTafelZeile &zeile : std::as_const(Zeilen))
    if (kommende.erase(zeile.Stand.IdNr) > 0)
      zeilen += zeile;
  if (kommende.empty() && zeilen.size() == Zeilen.size())
    return;
  for (const int idNr : std::as_const(kommende)) {
    zeilen += TTafelZeile{.Stand = {.IdNr = idNr}, .Posten = QList<TTafelZelle>(Posten.size())};
    Live.TeilnDB.Locate("IdNr", idNr);
    RefreshZeile(zeilen.last(), jetzt, true);
    RefreshPosten(zeilen.last(), jetzt, true);
  }
  Zeilen = zeilen;
  HatAndere = true;
}

void TSpeakerTafel::Refresh(const QDateTime &jetzt, bool mitPosten)
{
  Live.Refresh();
  WechsleTeilnehmer(jetzt);
  // Newcomers change the places at the controls too, so each pass includes these until the caller
  // takes HatAndere back.
  mitPosten |= HatAndere;
  for (TTafelZeile &zeile : Zeilen) {
    zeile.Neu.Altern(jetzt, Lebensdauer);
    Live.TeilnDB.Locate("IdNr", zeile.Stand.IdNr);
    RefreshZeile(zeile, jetzt, false);
    if (mitPosten)
      RefreshPosten(zeile, jetzt, false);
    ShowLaufzeit(zeile, Live.Jetzt(jetzt));
  }
  for (int nr = 0; nr <= (mitPosten ? Posten.size() : 0); ++nr)
    Rangieren(nr);
}

static int GezeigteZeit(const TLiveStand &stand)
{
  return stand.ncKen == ncOK ? stand.Zeit : int(KeineZeit);
}

// New is an official time, unless the same was shown already by radio.
void TSpeakerTafel::RefreshZeile(TTafelZeile &zeile, const QDateTime &jetzt, bool isErste)
{
  const int alt = GezeigteZeit(std::exchange(zeile.Stand, Live.Stand())), neu = GezeigteZeit(zeile.Stand);
  if (!isErste && !zeile.Stand.IsPerFunk && neu < ZeitMarken && neu != alt)
    zeile.Neu.Set(TNeuheit::Ziel, jetzt);
}

void TSpeakerTafel::RefreshPosten(TTafelZeile &zeile, const QDateTime &jetzt, bool isErste)
{
  for (int i = 0; i < Posten.size(); ++i) {
    TTafelZelle &zelle = zeile.Posten[i];
    // A running time stands in the same cell and must not pass for a punch; this has to be read
    // before the cell is replaced.
    const bool warDa = zelle.Zeit < ZeitMarken && !zelle.IsLaufend;
    zelle = {.Zeit = Live.ZeitAm(zeile.Stand, Posten[i])};
    if (!isErste && !warDa && zelle.Zeit < ZeitMarken)
      zeile.Neu.Set(i + 1, jetzt);
  }
}

// At the finish, and at the next control that he has still before him.
void TSpeakerTafel::ShowLaufzeit(TTafelZeile &zeile, int jetzt) const
{
  const bool isUnterwegs = zeile.Stand.IsUnterwegs();
  const int laufzeit = isUnterwegs ? zeile.Stand.LaufZeit(jetzt) : KeineZeit;
  zeile.Ziel.IsLaufend = isUnterwegs;
  zeile.Ziel.Zeit = isUnterwegs ? laufzeit : zeile.Stand.Zeit;
  // Controls before the last one passed count as missed: with a time only at the second of three,
  // the first stays empty and the third shows the running time.
  int passiert = 0;
  for (int i = 0; i < Posten.size(); ++i)
    if (zeile.Posten[i].Zeit < ZeitMarken && !zeile.Posten[i].IsLaufend)
      passiert = qMax(passiert, Posten[i].PNr);
  bool isNaechster = isUnterwegs && laufzeit >= 0;
  for (int i = 0; i < Posten.size(); ++i) {
    TTafelZelle &zelle = zeile.Posten[i];
    if (zelle.Zeit < ZeitMarken && !zelle.IsLaufend)
      continue;
    const bool isHier = isNaechster && Posten[i].PNr > passiert;
    zelle = {.Zeit = isHier ? laufzeit : KeineZeit, .IsLaufend = isHier};
    isNaechster &= !isHier;
  }
}

void TSpeakerTafel::Rangieren(int nr)
{
  const auto zelleOf = [nr](TTafelZeile &zeile) -> TTafelZelle & {
    return nr == 0 ? zeile.Ziel : zeile.Posten[nr - 1];
  };
  QList<TErgebnis> ergebnisse;
  // The places come back by IdNr, not by row.
  QHash<int, qsizetype> indexOf;
  for (qsizetype i = 0; i < Zeilen.size(); ++i) {
    TTafelZelle &zelle = zelleOf(Zeilen[i]);
    zelle.Platz = 0;
    zelle.Diff = KeineZeit;
    if (zelle.IsLaufend || zelle.Zeit >= ZeitMarken || Zeilen[i].Stand.ncKen != ncOK)
      continue;
    ergebnisse += TErgebnis{{Zeilen[i].Stand.IdNr, zelle.Zeit}};
    indexOf[Zeilen[i].Stand.IdNr] = i;
  }
  for (const TLivePlatz &platz : LivePlaetze(ergebnisse)) {
    TTafelZeile &zeile = Zeilen[indexOf[platz.IdNr]];
    zelleOf(zeile).Platz = platz.Platz;
    zelleOf(zeile).Diff = platz.Diff;
    // With a MaxPlatz of 10 an eleventh place is no longer new, unless the mark was set by hand.
    if (zeile.Neu.Was == nr && !zeile.Neu.IsVonHand && platz.Platz > MaxPlatz)
      zeile.Neu.Clear();
  }
}
