#include "finish/Preise.h"

#include <algorithm>

namespace {
constexpr int Knapp = 5 * ZeitMinute; // who has just missed the last prize may be on his way to the read-out

QList<TPreisZeile> Gewinner(const QList<TErgebnis> &imZiel, int preise)
{
  QList<TPreisZeile> zeilen;
  for (const TRangZeile &zeile : Rangieren(imZiel, {.Wieviele = preise, .MitUnplatzierten = false}).Zeilen)
    zeilen += TPreisZeile{imZiel[zeile.Index], zeile.Platz};
  return zeilen;
}

QList<TErgebnis> Sortiert(QList<TErgebnis> ergebnisse)
{
  std::stable_sort(ergebnisse.begin(), ergebnisse.end(), CompareScoreZeit);
  return ergebnisse;
}

int UeberfaelligAb(const QList<TErgebnis> &imZiel)
{
  if (imZiel.isEmpty())
    return KeineZeit;
  const int bestzeit = std::ranges::min(imZiel, {}, &TErgebnis::Zeit).Zeit;
  return bestzeit + std::max<int>(bestzeit, ZeitStunde);
}
} // namespace

TPreisListe PreiseNachPunkten(const TBewerber &bewerber, int preise)
{
  TPreisListe liste{Gewinner(bewerber.ImZiel, preise), {}, bewerber.Unterwegs.isEmpty()};
  const int letzterPreis = liste.Gewinner.isEmpty() ? 0 : liste.Gewinner.last().Ergebnis.Punkte;
  for (const TErgebnis &laeufer : Sortiert(bewerber.Unterwegs))
    liste.Unterwegs += TPreisZeile{laeufer, 0, laeufer.Punkte >= letzterPreis};
  return liste;
}

TPreisListe PreiseNachZeit(const TBewerber &bewerber, int preise)
{
  TPreisListe liste{Gewinner(bewerber.ImZiel, preise), {}};
  const int letzterPreis = liste.Gewinner.isEmpty() ? 0 : liste.Gewinner.last().Ergebnis.Zeit;
  const int knapp = letzterPreis > 0 ? letzterPreis + Knapp : 0;
  const int ueberfaellig = UeberfaelligAb(bewerber.ImZiel);
  const bool waitsForAll = letzterPreis == 0 || liste.Gewinner.size() < preise;
  for (const TErgebnis &laeufer : Sortiert(bewerber.Unterwegs)) {
    const bool isOffen = waitsForAll || laeufer.Zeit <= letzterPreis || laeufer.Zeit >= ueberfaellig;
    liste.Bereit &= !isOffen;
    if (isOffen || laeufer.Zeit <= knapp)
      liste.Unterwegs += TPreisZeile{laeufer, 0, laeufer.Zeit <= knapp};
  }
  return liste;
}
