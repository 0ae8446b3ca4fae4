#pragma once
// The time steps of bonus or of penalty, counted from the time limit. A rule has its points for each of them.

#include "foundation/text/MLTranslate.h"
#include "platform/tables/Table.h"

#include <optional>

struct TZeitstufen {
  QString Name;     // of a rule's fields, before the number of the step
  QList<int> Enden; // of step 1, 2 ...; the first step without an end is the last one in use

  static TZeitstufen Gut(); // of the open event
  static TZeitstufen Strafe();

  int Max() const { return static_cast<int>(Enden.size()); }
  int Anzahl() const; // in use
  QString Feld(int stufe) const { return Name + QString::number(stufe); }
  QString Text(int stufe) const; // "10:00 - 20:00"

  // --- what is wrong with the ends; each answers steps, from 1
  QList<int> Luecken() const; // without an end before one that has one
  std::optional<int> NichtAufsteigend() const;
  std::optional<int> KeinVielfaches(int einheit) const;

  // --- the points of the rule on which the table stands
  QList<int> FehlendePunkte(const TTable &regel) const; // the first step, and an empty one before a filled one
  bool HatLeereStufen(const TTable &regel) const;
  void FuelleStufen(TTable &regel) const; // in edit: an empty step gets the points of the one before

private:
  bool HatEnde(int stufe) const;
};

void FillRegelStufen(TTable &regeln); // of all rules, after steps were added; errors are thrown
// For the whole event. A failure shows its message and aborts, and nothing has changed.
void SaveZeitraster(const TZeitstufen &gut, const TZeitstufen &strafe, int einheit, int etappe);
