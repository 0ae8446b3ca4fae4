#pragma once
// What a file of courses holds, whatever its format. Lengths, climbs and points are numbers here.

#include "eventdb/tables/WKTables.h"
#include "foundation/text/MLTranslate.h"

struct TBahnSatz {
  struct TPosten {
    int CodeNr = 0;
    std::optional<int> Punkte;
  };

  QString Zeile;    // for the protocol
  MLText Fehler;    // why it cannot be a whole course
  int BahnNr = -1;  // -1 = the file has none
  int StartNr = -1; // of the runner whose own course it is
  QString Bez;
  TDefaults Kopf; // fields of its record; the file says nothing of the others
  int CodeCheckTyp = 0;
  QVariant Teiler;
  QList<TPosten> Posten; // also those that have no room in a course

  QList<int> Codes() const;
  void AddPosten(const QString &code, const QString &punkte = {}); // a code that is no number is a fault
};

// A course is named, since courses of the file may get other numbers here.
struct TBahnZuordnung {
  QString Bahn, KatNr, Kat, StartNr; // of a class, or of the runner with the number
  QString Zeile() const;
};

struct TErsatzPosten {
  int CodeNr, ReserveCodeNr;
  bool operator==(const TErsatzPosten &) const = default;
};

struct TBahnDaten {
  std::vector<TBahnSatz> Bahnen;
  QList<TBahnZuordnung> Kategorien, Teilnehmer;
  QList<TErsatzPosten> Ersatz;
};

// Null for a text that is no number. Decimals are rounded.
QVariant KommaZahl(const QString &text);
QVariant GanzeZahl(const QString &text);
QVariant MeterAlsKm(const QString &text);
QVariant Ziffern(const QString &text); // "S1" gives 1
