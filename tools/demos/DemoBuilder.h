#pragma once
// Enters invented records into the open event: the same ones in every build.

#include "eventdb/tables/WKTables.h"
#include "foundation/text/WKZeit.h"

#include <QDate>
#include <random>

inline constexpr int Sekunde = ZeitMinute / 60;

// What a runner did, in times after the zero time.
struct TDemoLauf {
  int Start, Ziel;
  QList<std::pair<int, int>> Stempel; // code and time
};

class TDemoBuilder
{
public:
  TDemoBuilder(const QString &name, int wkArt, QDate datum, int nullzeit);

  int Between(int least, int most) { return least + int(FDice() % unsigned(most - least + 1)); }

  // Each answers the number of the new record.
  static int Neu(const QString &tableName, const TDefaults &werte);
  static int Bahn(const QString &bez, const QList<int> &codes, double km, int hm);
  int Teiln(bool maennlich, int alter, const TDefaults &werte);

  static void Aendern(const QString &tableName, int nr, const TDefaults &werte);
  static void Posten(const QList<int> &codes, int (*punkte)(int code));
  int Clubs(); // with their addresses; answers how many, numbered from 1

  TDemoLauf Lauf(QList<int> codes, int anzahl, int start, int dauer);
  void Auslesen(int idNr, const TDemoLauf &lauf) const; // as at the finish

private:
  QString Vorname(bool maennlich);
  QString Nachname();

  const QDate FDatum;
  const int FNullzeit;
  std::mt19937 FDice;
  int FTeilnehmer = 0, FNamen = 0;
};
