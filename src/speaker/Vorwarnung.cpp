#include "speaker/Vorwarnung.h"

#include "eventdb/event/TolvaWKDaten.h"

void TVorwarnung::Load(const QDateTime &jetzt)
{
  Zeilen.clear();
  Refresh(jetzt);
  for (TVorwarnZeile &zeile : Zeilen)
    zeile.Neu.Clear();
}

QList<TVorwarnZeile> TVorwarnung::ReadStempel(int ab)
{
  QList<TVorwarnZeile> stempel;
  TTable &punch = Live.SpPunchDB;
  const TFilterScope hier(punch, IsZiel() ? QString("opTyp=%1").arg(int(opFinish)) : QString("CodeNr=%1").arg(CodeNr));
  for (punch.First(); !punch.Eof(); punch.Next())
    if (const int zeit = ZeitFeld(punch, "WKZeit"); zeit < ZeitMarken && zeit >= ab)
      stempel += TVorwarnZeile{.IdNr = punch.Int("IdNr"),
                               .Stand = {.IdNr = punch.Int("TeilnIdNr")},
                               .PNr = punch.Int("PNr"),
                               .Stempel = zeit};
  return stempel;
}

// False: he is not one of those that are watched.
bool TVorwarnung::Lade(TVorwarnZeile &zeile)
{
  if (!Live.TeilnDB.Locate("IdNr", zeile.Stand.IdNr) || !Kategorien.contains(Live.TeilnDB.Int("KatNr")))
    return false;
  Live.MitVorher = MitGesamt;
  const int vorher = MitGesamt ? Live.Stand().Vorher : KeineZeit;
  Live.MitVorher = false;
  zeile.Stand = Live.Stand();
  if (IsZiel() && zeile.Stand.Ziel < ZeitMarken)
    zeile.Stempel = zeile.Stand.Ziel;
  zeile.Zeit = IsZiel() && zeile.Stand.ncKen == ncOK ? zeile.Stand.Zeit : zeile.Stand.LaufZeit(zeile.Stempel);
  zeile.ZeitGes = WKZeitAdd(zeile.Zeit, vorher);
  return true;
}

bool TVorwarnung::Refresh(const QDateTime &jetzt)
{
  Live.Refresh();
  const int ab = Live.Jetzt(jetzt) - Zeitraum;
  if (IsZiel()) {
    FAblage.KopiereZielzeiten(ab, FKopien);
    Live.Refresh();
  }
  QHash<int, TVorwarnZeile> vorher;
  for (const TVorwarnZeile &zeile : std::as_const(Zeilen))
    vorher.insert(zeile.IdNr, zeile);
  Zeilen.clear();
  bool hasNeue = false;
  QSet<std::pair<int, int>> anders; // classes and places on their courses that must be ranked anew
  QSet<int> neue;
  for (TVorwarnZeile zeile : ReadStempel(ab)) {
    if (!Lade(zeile))
      continue;
    const auto alt = vorher.constFind(zeile.IdNr);
    const bool isDa = alt != vorher.cend();
    hasNeue |= !isDa;
    if (isDa && alt->Stempel == zeile.Stempel && alt->Stand == zeile.Stand) {
      Zeilen += *alt;
      Zeilen.last().Neu.Altern(jetzt, Lebensdauer);
      continue;
    }
    anders += std::pair(zeile.Stand.KatNr, IsZiel() ? FunkZiel : zeile.PNr);
    neue += zeile.IdNr;
    Zeilen += zeile;
  }
  std::ranges::stable_sort(Zeilen, {}, &TVorwarnZeile::Stempel);
  for (const auto &[katNr, pNr] : std::as_const(anders)) {
    Rangieren(katNr, pNr, false);
    if (MitGesamt)
      Rangieren(katNr, pNr, true);
  }
  for (TVorwarnZeile &zeile : Zeilen) {
    const auto isGut = [this](int platz) { return platz > 0 && platz <= MaxPlatz; };
    if (const int was = isGut(zeile.Platz) + 2 * isGut(zeile.PlatzGes); neue.contains(zeile.IdNr) && was > 0)
      zeile.Neu.Set(was, jetzt);
  }
  return hasNeue;
}

QList<TLivePlatz> TVorwarnung::Rangliste(const TVorwarnZeile &zeile, bool gesamt)
{
  Live.MitVorher = gesamt;
  QList<TLivePlatz> liste = Live.Rangliste(zeile.Stand.KatNr, PostenOf(zeile));
  Live.MitVorher = false;
  for (qsizetype i = 0; i < liste.size(); ++i)
    if (liste[i].Platz > 0)
      liste[i].Platz = int(i) + 1;
  return liste;
}

void TVorwarnung::Rangieren(int katNr, int pNr, bool gesamt)
{
  QHash<int, TLivePlatz> plaetze;
  if (pNr > 0)
    for (const TLivePlatz &platz : Rangliste({.Stand = {.KatNr = katNr}, .PNr = pNr}, gesamt))
      plaetze.insert(platz.IdNr, platz);
  for (TVorwarnZeile &zeile : Zeilen)
    if (zeile.Stand.KatNr == katNr && (IsZiel() || zeile.PNr == pNr)) {
      const TLivePlatz platz = plaetze.value(zeile.Stand.IdNr);
      (gesamt ? zeile.PlatzGes : zeile.Platz) = platz.Platz;
      (gesamt ? zeile.DiffGes : zeile.Diff) = platz.Diff;
    }
}
