#pragma once
// The classes of one course of a rogaining event. Men, women and mixed teams each have a junior class, an open one and
// classes of seniors, all of the same class types; a team counts in every class of its group that it is old enough for.

#include "foundation/text/MLTranslate.h"
#include "scoring/Rangfolge.h"

#include <QVariant>
#include <array>

struct TRogaineKat {
  int KatNr, KatTyp, AlterVon, AlterBis;
  QString KatKurz, KatLang;
  bool IsJunior() const { return AlterVon == 0 && AlterBis < 99; }
  bool IsOffen() const { return AlterVon == 0 && AlterBis == 99; }
};

struct TRogaineGruppe {
  QVariant Maennlich;         // Null = mixed
  QList<TRogaineKat> Klassen; // by age
  QList<MLText> Fehler() const;
  QList<int> Typen() const;
  QList<TRogaineKat> Spalten() const; // open, the seniors, junior; of a group without faults
};

struct TRogainePlatz {
  int Spalte; // from 1
  QString KatKurz;
  int Platz;
};

class TRogaineKlassen
{
public:
  static constexpr int MaxSpalten = 10;
  std::array<TRogaineGruppe, 3> Gruppen{{{true, {}}, {false, {}}, {QVariant(), {}}}};

  void Add(const QVariant &maennlich, const TRogaineKat &kat);
  bool Contains(int katNr) const;
  const TRogaineGruppe &Maenner() const { return Gruppen[0]; }
  bool HasGleicheTypen() const;
  // By entry number, from the results by the class that a team has entered.
  QHash<int, QList<TRogainePlatz>> Plaetze(const QHash<int, QList<TErgebnis>> &ergebnisse) const;
};
