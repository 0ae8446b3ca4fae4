/*
 * Turns an evaluated score into a TTeilnWertung and that into report fields. Werten evaluates the
 * entry, and LetzteWertung then copies what the evaluation has left in its record. ScoreFelder
 * works from that copy alone and builds on ZeitgutFelder, which the lists by time use as well.
 */
#include "results/ScoreFelder.h"

#include "foundation/report/FeldKatalog.h"
#include "foundation/text/FieldText.h"
#include "scoring/ScoreAuswertung.h"

static TSplitBlock SplitsOf(TScoreChipSatz &satz, int ncKen)
{
  // Comes before the emptiness test and the loop, which both read the punches as they stand after
  // this call.
  satz.CalcErgStempel();
  if (ncKen == ncNichtAngetreten && satz.IsErgEmpty())
    return {};
  TSplitZeile codes, zeiten, strecken;
  const int count = satz.Stempel.size();
  for (int i = 0; i < count; ++i) {
    codes += {satz.CodeNrStrScore(i)};
    zeiten += {satz.CodeZeitStr(i)};
    strecken += {satz.TeilZeitStr(i)};
  }
  // The finish gets a column of its own. Its leg has the index count, one past the last punch:
  // after 5 punches with indexes 0 to 4 it is leg 5.
  codes += {MLTranslate("Z_Finishpunch")};
  zeiten += {satz.StempelZeitStr(satz.Ziel)};
  strecken += {satz.TeilZeitStr(count)};
  return {codes, zeiten, strecken};
}

TTeilnWertung LetzteWertung(const TScoreAuswertung &auswertung)
{
  const TScoreChipSatz &satz = auswertung.Satz;
  TTeilnWertung wertung{{},
                        auswertung.ErgZeiten,
                        satz.ScorePunkte,
                        satz.ScoreStrafe,
                        satz.XtraPunkteManuell,
                        satz.XtraPunkteText,
                        satz.IsTeam(),
                        satz.TeamKomplett};
  // Only the points are set here; number, status and the rest of Ergebnis keep their defaults.
  // Werten replaces the whole member.
  wertung.Ergebnis.Punkte = satz.ScoreErgebnis;
  return wertung;
}

TTeilnWertung Werten(TScoreAuswertung &auswertung, const TTable &teiln, bool mitSplits)
{
  // Must run before LetzteWertung, which evaluates nothing itself and would otherwise copy the
  // values of the entry before.
  const TErgebnis ergebnis = auswertung.Ergebnis(teiln);
  TTeilnWertung wertung = LetzteWertung(auswertung);
  wertung.Ergebnis = ergebnis;
  if (mitSplits)
    wertung.Splits = SplitsOf(auswertung.Satz, wertung.Zeiten.ErgZeit.ncKen);
  return wertung;
}

TFelder ZeitgutFelder(const TErgZeiten &zeiten, TWKZeitFormat format)
{
  const auto mitZeichen = [format](QChar sign, int wert) {
    const QString text = TWKZeit(wert, format).RptText();
    // An empty text stays empty, so that no lone sign is printed.
    return text.isEmpty() ? text : sign + text;
  };
  return {{fidGutschrift, mitZeichen('-', zeiten.Gutzeit)},
          {fidZuschlag, mitZeichen('+', zeiten.Strafzeit)},
          {fidKommentar, zeiten.ncKommentar}};
}

TFelder ScoreFelder(const TTeilnWertung &wertung, bool katDoResult, TWKZeitFormat format)
{
  const TErgZeiten &zeiten = wertung.Zeiten;
  const int ncKen = zeiten.ErgZeit.ncKen;
  const QString zeit = TWKZeit(zeiten.ErgZeit.Wert, format).RptText();
  const auto punkte = [](int wert) { return VarToIntStrNullAsZero(wert, false, true, true); };

  TFelder felder = ZeitgutFelder(zeiten, format);
  // A status other than OK goes before points. In a class without a ranking an entry that is OK
  // gets the text for having come back, but only if it has a time; without one the field is left
  // out altogether.
  if (ncKen != ncOK)
    felder += {fidScoreErgebnis, zeiten.ErgZeit.RptNCText()};
  else if (katDoResult)
    felder += {fidScoreErgebnis, QString::number(wertung.Ergebnis.Punkte)};
  else if (!zeit.isEmpty())
    felder += {fidScoreErgebnis, MLTranslate("Beg_Res_OK")};
  if (katDoResult)
    felder += {fidZeit, zeit};
  if (katDoResult && ncKen != ncNichtAngetreten)
    felder += TFelder{{fidPunkte, QString::number(wertung.ScorePunkte)},
                      {fidScoreStrafe, punkte(wertung.ScoreStrafe)},
                      {fidXtraPunkte, punkte(wertung.XtraPunkte)},
                      {fidXtraPunkteText, wertung.XtraPunkteText}};
  return felder;
}
