#pragma once
// What the groups of a list of entries are: classes, courses, clubs, nations or regions.

#include "reports/list/Auswahl.h"
#include "reports/list/Zeile.h"

struct TTeilnQuelle;

struct TGruppierung {
  TTeilnReportTyp Typ;
  TAuswahl (*Auswahl)();
  // The key, as the selection has it, of the group of the entry on which the table stands; Null for none.
  QVariant (*GruppeOf)(const TTeilnQuelle &quelle, int etappe);
  // The fields of its header, with the suffix behind its name; none when there is no such group.
  TFelder (*Kopf)(const QVariant &key, const TTeilnQuelle &quelle, TTable &bahnen, const QString &suffix);
};

extern const TGruppierung NachKategorien, NachVereinen;
extern const TGruppierung NachBahnen;                 // the course of the entry's class
extern const TGruppierung NachEigenenBahnen;          // his own where the class says so
extern const TGruppierung NachNationen, NachRegionen; // of the entry's club

// Entry numbers by group; texts are the same whatever their case.
class TGruppen
{
public:
  void Add(const QVariant &key, int idNr) { FTeiln[key.toString().toUpper()] += idNr; }
  QList<int> operator[](const QVariant &key) const { return FTeiln.value(key.toString().toUpper()); }

private:
  QHash<QString, QList<int>> FTeiln;
};
