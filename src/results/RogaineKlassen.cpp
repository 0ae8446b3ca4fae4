/*
 * Sorts the classes of men, women and mixed teams by age, checks them for faults and works out
 * each team's places. Add keeps the order on which Fehler and Spalten rely: junior, open, then
 * seniors by rising age. Plaetze ranks once for each column from Spalten, so one team can get
 * several places.
 */
#include "results/RogaineKlassen.h"

#include <algorithm>

QList<MLText> TRogaineGruppe::Fehler() const
{
  // The list is sorted, so this is the youngest senior class. Testing against end() first also
  // guards Klassen[0] in an empty group. Juniors up to 23 pass with seniors from 40, but not with
  // seniors from 23.
  const auto senior = std::ranges::find_if(Klassen, [](const TRogaineKat &kat) { return kat.AlterVon > 0; });
  const bool isJuniorOK = senior != Klassen.end() && Klassen[0].IsJunior() && Klassen[0].AlterBis < senior->AlterVon;
  const struct {
    bool IsFound;
    MLText Text;
  } checks[] = {
      {std::ranges::adjacent_find(Klassen, {}, &TRogaineKat::KatTyp) != Klassen.end(),
       "Gleicher Kategorientyp mehrfach verwendet"},
      {!isJuniorOK, "Fehler in Junioren-Kategorie"},
      {std::ranges::count_if(Klassen, &TRogaineKat::IsJunior) > 1, "Mehrere Junioren-Kategorien gefunden"},
      {Klassen.size() > 1 && !Klassen[1].IsOffen(), "Fehler in Offener Kategorie"},
      {std::ranges::count_if(Klassen, &TRogaineKat::IsOffen) > 1, "Mehrere Offene Kategorien gefunden"},
  };
  QList<MLText> fehler;
  for (const auto &check : checks)
    if (check.IsFound)
      fehler += check.Text;
  return fehler;
}

QList<int> TRogaineGruppe::Typen() const
{
  QList<int> typen;
  for (const TRogaineKat &kat : Klassen)
    typen += kat.KatTyp;
  return typen;
}

QList<TRogaineKat> TRogaineGruppe::Spalten() const
{
  return Klassen.mid(1) + Klassen.mid(0, 1);
}

void TRogaineKlassen::Add(const QVariant &maennlich, const TRogaineKat &kat)
{
  // Null must be tested first: toBool() of a null value is false and would put mixed teams among
  // the women.
  QList<TRogaineKat> &klassen = Gruppen[maennlich.isNull() ? 2 : maennlich.toBool() ? 0 : 1].Klassen;
  klassen += kat;
  // At equal AlterVon the lower AlterBis goes first, so juniors 0-23 come before the open class
  // 0-99.
  std::ranges::stable_sort(klassen, {}, [](const TRogaineKat &k) { return std::pair(k.AlterVon, k.AlterBis); });
}

bool TRogaineKlassen::Contains(int katNr) const
{
  return std::ranges::any_of(Gruppen, [katNr](const TRogaineGruppe &gruppe) {
    return std::ranges::count(gruppe.Klassen, katNr, &TRogaineKat::KatNr) > 0;
  });
}

// A group without any class has a fault of its own.
bool TRogaineKlassen::HasGleicheTypen() const
{
  // The types must match those of the men in order too, not just as a set.
  return std::ranges::all_of(Gruppen, [this](const TRogaineGruppe &gruppe) {
    return gruppe.Klassen.isEmpty() || gruppe.Typen() == Maenner().Typen();
  });
}

QHash<int, QList<TRogainePlatz>> TRogaineKlassen::Plaetze(const QHash<int, QList<TErgebnis>> &ergebnisse) const
{
  QHash<int, QList<TRogainePlatz>> plaetze;
  for (const TRogaineGruppe &gruppe : Gruppen) {
    int nr = 0;
    for (const TRogaineKat &spalte : gruppe.Spalten()) {
      QList<TErgebnis> mitglieder;
      // A team of class 55-99 counts in the columns from 0, 40 and 55; a junior team counts in its
      // own and in the open one.
      for (const TRogaineKat &kat : gruppe.Klassen)
        if (spalte.IsJunior() ? kat.KatNr == spalte.KatNr : kat.AlterVon >= spalte.AlterVon)
          mitglieder += ergebnisse.value(kat.KatNr);
      ++nr;
      for (const TRangZeile &zeile : Rangieren(mitglieder, {.MitUnplatzierten = false}).Zeilen)
        if (zeile.Platz > 0)
          plaetze[zeile.IdNr] += {nr, spalte.KatKurz, zeile.Platz};
    }
  }
  return plaetze;
}
