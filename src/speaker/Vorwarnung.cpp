#include "speaker/Vorwarnung.h"

#include "eventdb/event/TolvaWKDaten.h"

void TVorwarnung::Load(const QDateTime &jetzt)
{
  Zeilen.clear();
  Refresh(jetzt);
  for (TVorwarnZeile &zeile : Zeilen)
    zeile.Neu.Clear();
}

// At the finish one for each runner: his official time and several stations may each have stored one.
QList<TVorwarnZeile> TVorwarnung::ReadStempel(int ab)
{
  QList<TVorwarnZeile> stempel;
  QHash<int, qsizetype> indexOf;
  TTable &punch = Live.SpPunchDB;
  const TFilterScope hier(punch, IsZiel() ? QString("opTyp=%1").arg(int(opFinish)) : QString("CodeNr=%1").arg(CodeNr));
  for (punch.First(); !punch.Eof(); punch.Next())
    if (const int zeit = ZeitFeld(punch, "WKZeit"); zeit < ZeitMarken && zeit >= ab) {
      const TVorwarnZeile zeile{.IdNr = punch.Int("IdNr"),
                                .Stand = {.IdNr = punch.Int("TeilnIdNr")},
                                .PNr = punch.Int("PNr"),
                                .Stempel = zeit};
      const qsizetype da = IsZiel() ? indexOf.value(zeile.Stand.IdNr, -1) : -1;
      if (da < 0) {
        indexOf[zeile.Stand.IdNr] = stempel.size();
        stempel += zeile;
      } else if (zeile.IdNr < stempel[da].IdNr)
        stempel[da] = zeile;
    }
  return stempel;
}

// False: he is not one of those that are watched. A member of a team comes at his own time, though the team has the
// place.
bool TVorwarnung::Lade(TVorwarnZeile &zeile)
{
  const TTable &teiln = Live.TeilnDB;
  if (!Live.TeilnDB.Locate("IdNr", zeile.Stand.IdNr) || !Kategorien.contains(teiln.Int("KatNr")))
    return false;
  Live.MitVorher = MitGesamt;
  const int vorher = MitGesamt ? Live.Stand().Vorher : KeineZeit;
  Live.MitVorher = false;
  zeile.Stand = Live.Stand();
  const bool isTeam = !teiln.IsNull("TeamIdNr");
  if (const int ziel = isTeam ? ZeitFeld(teiln, Feld::Ziel[Live.Etappe]) : zeile.Stand.Ziel;
      IsZiel() && ziel < ZeitMarken)
    zeile.Stempel = ziel;
  zeile.Zeit = IsZiel() && !isTeam && zeile.Stand.ncKen == ncOK
                   ? zeile.Stand.Zeit
                   : WKZeitSub(zeile.Stempel, ZeitFeld(teiln, Feld::Start[Live.Etappe]));
  zeile.ZeitGes = WKZeitAdd(zeile.Zeit, vorher);
  return true;
}

// At a control only another time is new there, whatever happens to the runner later.
bool TVorwarnung::IsNeu(const TVorwarnZeile &zeile, const TVorwarnZeile &alt) const
{
  const auto stand = [](const TLiveStand &s) { return std::tuple(s.Start, s.ncKen, s.IsOffiziell); };
  return alt.Stempel != zeile.Stempel || (IsZiel() && stand(alt.Stand) != stand(zeile.Stand));
}

bool TVorwarnung::Refresh(const QDateTime &jetzt)
{
  Live.Refresh();
  const int ab = Live.Jetzt(jetzt) - Zeitraum;
  if (IsZiel()) {
    FAblage.KopiereZielzeiten(ab);
    Live.Refresh();
  }
  QHash<int, TVorwarnZeile> vorher;
  for (const TVorwarnZeile &zeile : std::as_const(Zeilen))
    vorher.insert(zeile.IdNr, zeile);
  Zeilen.clear();
  bool hasNeue = false;
  QSet<std::pair<int, int>> anders; // classes and places on their courses that must be ranked anew
  const auto rangiereNeu = [&](const TVorwarnZeile &zeile) {
    anders += std::pair(zeile.Stand.KatNr, IsZiel() ? FunkZiel : zeile.PNr);
  };
  QSet<int> neue;
  for (TVorwarnZeile zeile : ReadStempel(ab)) {
    if (!Lade(zeile))
      continue;
    const TVorwarnZeile alt = vorher.take(zeile.IdNr);
    const bool isDa = alt.IdNr != 0;
    hasNeue |= !isDa;
    if (isDa && alt.Stempel == zeile.Stempel && alt.PNr == zeile.PNr && alt.Stand == zeile.Stand)
      zeile = alt;
    else {
      rangiereNeu(zeile);
      if (isDa) // perhaps he was in another class
        rangiereNeu(alt);
    }
    if (!isDa || IsNeu(zeile, alt))
      neue += zeile.IdNr;
    else
      zeile.Neu = alt.Neu;
    if (!IsZiel() || zeile.Stand.IsOffiziell) // what is new at the finish stays so until it is official
      zeile.Neu.Altern(jetzt, Lebensdauer);
    Zeilen += zeile;
  }
  for (const TVorwarnZeile &weg : std::as_const(vorher))
    if (weg.Stempel >= ab) // a punch that was taken back leaves better places to the others
      rangiereNeu(weg);
  std::ranges::stable_sort(Zeilen, {}, &TVorwarnZeile::Stempel);
  GeaenderteKats.clear();
  for (const auto &[katNr, pNr] : std::as_const(anders)) {
    GeaenderteKats += katNr;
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
