/*
 * Turns stage results into points and a total for each runner, class by class. MtPunkte hands the
 * results to a TMtRechner, which groups them by class; for mtpWalisisch it first works out
 * reference times across all classes. Rechne then measures each stage of a class into FMassstab,
 * which the point formulas read, so it has to be filled before them. Points come from times or,
 * for mtpBrasilianisch, from places, and Summiere strikes the worst stages and adds up the rest.
 */
#include "scoring/MtPunkte.h"

#include "foundation/text/FieldText.h"
#include "scoring/PostenPlaetze.h"

#include <cmath>

namespace {

constexpr double TotalTeile = 10000; // of a point, in a result that ranks

// Special values start at ZeitMarken and are no times. This check keeps them, and zero, out of the
// means and divisions below.
bool IsMtZeit(const TMtErgebnis::TEtappe &etappe)
{
  return etappe.ncKen == ncOK && etappe.Zeit > 0 && etappe.Zeit < ZeitMarken;
}

double MittelWert(const QList<double> &werte)
{
  return werte.isEmpty() ? 0 : std::accumulate(werte.begin(), werte.end(), 0.0) / double(werte.size());
}

// A stage for one class: what the points of its runners are measured by.
struct TMtMassstab {
  int BestZeit = KeineZeit;
  // Of those who needed no more than 2.5 times as long as the best, in seconds:
  int Anzahl = 0;
  double Mittel = 0, Abweichung = 0;
};

// Times of 1200, 1500 and 1800 s all lie within 2.5 * 1200 = 3000 s. Their mean is 1500, and as
// they are fewer than five the deviation is taken as 1500 / 6 = 250. Without any time BestZeit
// stays KeineZeit and the rest 0.
TMtMassstab MassstabOf(const QList<const TMtErgebnis *> &klasse, int etappe)
{
  constexpr double grenze = 2.5;
  constexpr int genug = 5; // for a deviation
  TMtMassstab massstab;
  QList<double> sekunden;
  for (const TMtErgebnis *ergebnis : klasse)
    if (const auto &e = ergebnis->Etappen[etappe]; e.Zaehlt && IsMtZeit(e)) {
      massstab.BestZeit = qMin(massstab.BestZeit, e.Zeit);
      sekunden += e.Zeit / 100.0;
    }
  // Needs the final best time, hence a second pass after the loop.
  sekunden.removeIf([&](double zeit) { return zeit > massstab.BestZeit / 100.0 * grenze; });
  massstab.Anzahl = int(sekunden.size());
  massstab.Mittel = MittelWert(sekunden);
  if (massstab.Anzahl < genug) {
    massstab.Abweichung = massstab.Mittel / 6;
    return massstab;
  }
  // Overwrites the times with their squared distances from the mean, so nothing below may use them
  // as times.
  for (double &zeit : sekunden)
    zeit = (zeit - massstab.Mittel) * (zeit - massstab.Mittel);
  massstab.Abweichung = std::sqrt(MittelWert(sekunden));
  return massstab;
}

// The mean time of the faster half of those who started, also of a class for which the stage does not count.
int ReferenzZeit(QList<int> zeiten, int gestartet)
{
  if (zeiten.isEmpty())
    return KeineZeit;
  // Half is counted from the starters, rounded up: 7 started, 4 times. When fewer came back than
  // that, nine tenths of those who did are taken: 20 started and 8 times give 7.
  qsizetype anzahl = (gestartet + 1) / 2;
  if (anzahl > zeiten.size())
    anzahl = qMax(1, zeiten.size() * 9 / 10);
  std::ranges::sort(zeiten);
  return int(std::accumulate(zeiten.begin(), zeiten.begin() + anzahl, qint64(0)) / anzahl);
}

// Keeps a reference to the settings and pointers into the list of results, so both must outlive it
// and the list must not change meanwhile.
class TMtRechner
{
public:
  TMtRechner(const TMtpCfg &cfg, const QList<TMtErgebnis> &ergebnisse, int etappen)
      : FCfg(cfg),
        FEtappen(etappen)
  {
    for (const TMtErgebnis &ergebnis : ergebnisse)
      FKlassen[ergebnis.KatNr] += &ergebnis;
    if (cfg.CalcMethod == mtpWalisisch)
      CalcReferenzZeiten(ergebnisse);
  }

  TMtPunkteListe Rechne()
  {
    TMtPunkteListe liste;
    for (const auto &[katNr, klasse] : FKlassen.asKeyValueRange()) {
      FMassstab = {};
      for (int etappe = 1; etappe <= FEtappen; ++etappe)
        FMassstab[etappe] = MassstabOf(klasse, etappe);
      liste.SekundenJePunkt.insert(katNr, SekundenJePunkt());
      for (const TMtPunkte &punkte : FCfg.CalcMethod == mtpBrasilianisch ? NachPlaetzen(klasse) : NachZeiten(klasse))
        if (punkte.GesamtPunkte >= 0)
          liste.Laeufer.insert(punkte.IdNr, punkte);
    }
    return liste;
  }

private:
  using TKlasse = QList<const TMtErgebnis *>;
  using TGruppe = std::pair<int, int>; // stage, and the course or, below 0, the class

  // --- methods that make points of times

  QList<TMtPunkte> NachZeiten(const TKlasse &klasse) const
  {
    // A stage that does not count or was not started keeps -1, as does one with ncOK but no usable
    // time. Other statuses earn 0 points, which still makes a total. Without a single stage in
    // -1's place GesamtPunkte stays below 0 and Rechne leaves the runner out.
    QList<TMtPunkte> liste;
    for (const TMtErgebnis *ergebnis : klasse) {
      TMtPunkte punkte{.IdNr = ergebnis->IdNr};
      bool hatPunkte = false, hatWertung = false;
      punkte.HatGueltige = false;
      for (int etappe = 1; etappe <= FEtappen; ++etappe) {
        const auto &e = ergebnis->Etappen[etappe];
        if (!e.Zaehlt || e.ncKen == ncNichtAngetreten)
          continue;
        const double wert = e.ncKen == ncOK ? PunkteOf(*ergebnis, etappe) : 0;
        punkte.Etappen[etappe].Wert = wert;
        hatPunkte |= wert >= 0;
        punkte.HatGueltige |= wert >= 0 && e.ncKen == ncOK;
        hatWertung |= wert >= 0 && e.ncKen != ncAusserKonkurrenz;
      }
      if (hatPunkte)
        Summiere(punkte);
      if (!hatWertung)
        punkte.ncKen = ncAusserKonkurrenz;
      liste += punkte;
    }
    return liste;
  }

  double PunkteOf(const TMtErgebnis &ergebnis, int etappe) const
  {
    const auto &e = ergebnis.Etappen[etappe];
    // The stage must count for the class. Then a time that passes here was also seen by
    // MassstabOf, so BestZeit is a real time and no longer than this one.
    if (!IsMtZeit(e))
      return -1;
    const TMtMassstab &m = FMassstab[etappe];
    const double zeit = e.Zeit, best = m.BestZeit;
    switch (FCfg.CalcMethod) {
    case mtpStandard:
      if (m.Anzahl == 1)
        return 1200;
      // The mean earns 1000 points, and each deviation 200 more or less: with mean 1500 s and
      // deviation 250 s, 1200 s gives 1240 and 1800 s gives 760.
      return m.Abweichung > 0 ? MtpRunden(FCfg, qMax(0.0, 1000 + (m.Mittel - zeit / 100) * 200 / m.Abweichung)) : 0;
    case mtp1000Punkte:
      return MtpRunden(FCfg, best / zeit * 1000);
    case mtpDaenisch:
      // Whole-number division: a point is lost only with each full minute behind the best.
      return qMax(0, FCfg.ProzentMax - (e.Zeit - m.BestZeit) / ZeitMinute);
    case mtpWalisisch: {
      const double referenz = FReferenz.value(GruppeOf(ergebnis, etappe), KeineZeit);
      // The reference time itself earns 1250; half as long again earns 1250 - 300 = 950, and
      // nobody gets less than 100.
      return MtpRunden(FCfg, qMax(100.0, 1250 + (referenz - zeit) * 600 / referenz));
    }
    default:
      return MtpRunden(FCfg, qMax(0.0, FCfg.ProzentMax - (zeit - best) / best * 100));
    }
  }

  double SekundenJePunkt() const
  {
    QList<double> werte;
    for (int etappe = 1; etappe <= FEtappen; ++etappe)
      if (const TMtMassstab &m = FMassstab[etappe]; m.BestZeit < KeineZeit)
        werte += FCfg.CalcMethod == mtpStandard ? m.Abweichung : m.BestZeit;
    if (FCfg.CalcMethod == mtpStandard)
      return MittelWert(werte) / 200;
    // Best times are in hundredths, deviations in seconds, hence the division by 100 below. A mean
    // best of 360000 at 1000 points makes 3.6 s per point.
    const double best = FCfg.JsBestZeitFix ? FCfg.JsBestZeit : MtpRunden(FCfg, MittelWert(werte), 0);
    return best / 100 / (FCfg.CalcMethod == mtp1000Punkte ? 1000 : FCfg.ProzentMax);
  }

  // Strikes the worst stages, of equal ones the later.
  void Summiere(TMtPunkte &punkte) const
  {
    QList<TMtPunkte::TEtappe *> etappen;
    for (int etappe = 1; etappe <= FEtappen; ++etappe)
      etappen += &punkte.Etappen[etappe];
    // Sorts pointers, so the stages themselves stay in place. Stages without points (-1) come last
    // and are struck first; one that is still needed adds 0.
    std::ranges::stable_sort(etappen, std::greater(), &TMtPunkte::TEtappe::Wert);
    punkte.GesamtPunkte = 0;
    for (qsizetype i = 0; i < etappen.size(); ++i) {
      etappen[i]->IsGestrichen = i >= FCfg.CalcEtAnz;
      if (!etappen[i]->IsGestrichen)
        punkte.GesamtPunkte += qMax(etappen[i]->Wert, 0.0);
    }
  }

  // --- times of reference

  TGruppe GruppeOf(const TMtErgebnis &ergebnis, int etappe) const
  {
    const int bahnNr = ergebnis.Etappen[etappe].BahnNr;
    // The sign keeps class numbers from meeting course numbers in the same key.
    return {etappe, FCfg.CAlcWelshBahnen && bahnNr > 0 ? bahnNr : -ergebnis.KatNr};
  }

  void CalcReferenzZeiten(const QList<TMtErgebnis> &ergebnisse)
  {
    struct TGestartete {
      QList<int> Zeiten;
      int Anzahl = 0;
    };
    QHash<TGruppe, TGestartete> gruppen;
    for (const TMtErgebnis &ergebnis : ergebnisse)
      for (int etappe = 1; etappe <= FEtappen; ++etappe) {
        const auto &e = ergebnis.Etappen[etappe];
        // Whoever has another status did start: he raises the number of starters but brings no
        // time. One with ncOK and no usable time is not counted at all.
        if (e.ncKen == ncNichtAngetreten || e.ncKen == ncAusserKonkurrenz || (e.ncKen == ncOK && !IsMtZeit(e)))
          continue;
        TGestartete &gruppe = gruppen[GruppeOf(ergebnis, etappe)];
        ++gruppe.Anzahl;
        if (e.ncKen == ncOK)
          gruppe.Zeiten += e.Zeit;
      }
    for (const auto &[schluessel, gruppe] : gruppen.asKeyValueRange())
      FReferenz.insert(schluessel, ReferenzZeit(gruppe.Zeiten, gruppe.Anzahl));
  }

  // --- points by places

  // 40 37 35 33 32 31 ... 11, and 10 for everybody else who came back.
  static int PlatzPunkte(int platz)
  {
    constexpr int erste[] = {40, 37, 35, 33}, letzte = 10;
    // The fifth place gets 37 - 5 = 32; from place 27 on the lower limit holds.
    return platz < 1 ? 0 : platz <= 4 ? erste[platz - 1] : qMax(letzte, 37 - platz);
  }

  QList<TMtPunkte> NachPlaetzen(const TKlasse &klasse) const
  {
    QList<TPostenZeiten> zeiten; // ranked in each stage as others are at each control
    for (const TMtErgebnis *ergebnis : klasse) {
      // All stages count here, so a missing one does not end the ranking of the later ones.
      // KeineZeit holds its position.
      TPostenZeiten &laeufer = zeiten.emplaceBack(QList<int>(), FEtappen);
      for (int etappe = 1; etappe <= FEtappen; ++etappe) {
        const auto &e = ergebnis->Etappen[etappe];
        laeufer.Zeiten += e.Zaehlt && IsMtZeit(e) ? e.Zeit : KeineZeit;
      }
    }
    const QList<QList<TPostenPlatz>> plaetze = PostenPlaetze(zeiten);
    QList<TMtPunkte> liste;
    QList<TBrasilFolge> folge;
    for (qsizetype i = 0; i < klasse.size(); ++i) {
      TMtPunkte punkte{.IdNr = klasse[i]->IdNr};
      for (int etappe = 1; etappe <= FEtappen; ++etappe)
        punkte.Etappen[etappe].Wert = PlatzPunkte(plaetze[i][etappe - 1].Platz);
      Summiere(punkte);
      if (punkte.GesamtPunkte <= 0) {
        punkte.ncKen = OhneTotal(*klasse[i]);
        if (punkte.ncKen == ncOK)
          continue;
      }
      // Only after the places are known, since this shifts the stages. What remains is what he
      // ran.
      zeiten[i].Zeiten.removeAll(KeineZeit);
      const QList<int> &gelaufen = zeiten[i].Zeiten;
      // Points and number of stages are negated, so that ascending order puts the higher first.
      // Index is taken before the runner is appended; it can differ from i, as some are skipped.
      folge += {-punkte.GesamtPunkte, -gelaufen.size(), std::accumulate(gelaufen.begin(), gelaufen.end(), qint64(0)),
                liste.size()};
      liste += punkte;
    }
    TrenneGleiche(folge, liste);
    return liste;
  }

  // Why somebody without any points has no place; ncOK = he never ran.
  int OhneTotal(const TMtErgebnis &ergebnis) const
  {
    int ncKen = ncOK;
    for (int etappe = 1; etappe <= FEtappen; ++etappe)
      if (const auto &e = ergebnis.Etappen[etappe]; e.ncKen == ncAusserKonkurrenz)
        return ncAusserKonkurrenz;
      else if (e.ncKen > ncNichtAngetreten)
        ncKen = ncNichtAlleGueltig;
    return ncKen;
  }

  // Of equal totals the one with more stages is better, then that of less time. Who has the same in all shares his
  // place.
  struct TBrasilFolge {
    double Punkte;
    qint64 Etappen, Zeit;
    qsizetype Index; // in the list
    auto Wert() const { return std::tie(Punkte, Etappen, Zeit); }
  };
  static void TrenneGleiche(QList<TBrasilFolge> &folge, QList<TMtPunkte> &liste)
  {
    // Adds a small bonus that decides between equal totals. If three have 72 points and the first
    // two are alike in everything, they get 0.0500 each and the third 0.0498, since bonusVon is 2
    // places behind ersterGleicher. As it stays below one point, nobody passes a higher total.
    constexpr int hoechsterBonus = 500;
    std::ranges::stable_sort(folge, {}, &TBrasilFolge::Wert);
    qsizetype ersterGleicher = 0, bonusVon = 0;
    for (qsizetype i = 0; i < folge.size() && folge[i].Punkte < 0; ++i) {
      if (folge[i].Punkte != folge[ersterGleicher].Punkte)
        ersterGleicher = i;
      if (i == 0 || folge[i].Wert() != folge[i - 1].Wert())
        bonusVon = i;
      liste[folge[i].Index].GesamtPunkte += (hoechsterBonus - double(bonusVon - ersterGleicher)) / TotalTeile;
    }
  }

  const TMtpCfg &FCfg;
  const int FEtappen;
  QMap<int, TKlasse> FKlassen;                // by number
  TArray1<TMtMassstab, MaxEtappen> FMassstab; // of the class in hand
  QHash<TGruppe, int> FReferenz;
};

} // namespace

TErgebnis TMtPunkte::Ergebnis() const
{
  // Rounding to whole numbers lets totals that differ only by tiny errors of addition rank as
  // equal.
  return {{IdNr, 0, ncKen, qRound(GesamtPunkte * TotalTeile)}};
}

TMtPunkteListe MtPunkte(const TMtpCfg &cfg, const QList<TMtErgebnis> &ergebnisse, int etappen)
{
  return TMtRechner(cfg, ergebnisse, etappen).Rechne();
}

double MtpRunden(const TMtpCfg &cfg, double punkte)
{
  return MtpRunden(cfg, punkte, cfg.CAlcDez);
}

double MtpRunden(const TMtpCfg &cfg, double wert, int dez)
{
  // What is a hair below a whole number because of the way in which the computer counts is that number.
  const double faktor = std::pow(10, dez), ganz = wert * faktor + std::copysign(1e-6, wert);
  // With two decimals, 0.29 * 100 comes out just below 29 and would be cut to 28 without the small
  // addition. With CAlcRounded 7.25 becomes 7.3 at one decimal, otherwise 7.2.
  return std::trunc(cfg.CAlcRounded && wert > 0 ? ganz + 0.5 : ganz) / faktor;
}

QString MtpText(const TMtpCfg &cfg, double punkte)
{
  return punkte < 0 ? QString() : VarToFloatStr(punkte, cfg.CAlcDez);
}
