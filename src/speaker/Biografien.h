#pragma once
// The notes on runners that the speaker reads out. Every entry has one; "-----" stands for one that nobody has written
// yet. On one line, as in lists and files, "#" stands for a line break.

#include "foundation/exchange/CSVLine.h"

class TTable;

inline const QString KeineBiografie = QStringLiteral("-----");
inline constexpr int MaxBiografie = 255; // a line break counts as two

QString BiografieZeile(QString text);
QString BiografieText(QString zeile);

// The note of an entry; the table stands on it afterwards. None: an empty text.
QString GetBiografie(const QVariant &idNr, TTable &spMemo);
bool IsBiografieDa(const QVariant &idNr, TTable &spMemo); // somebody has written it, or marked the runner

void CheckBiografien(); // each entry gets its note, and those of deleted ones go; throws EDatabaseError
void StoreBiografie(int idNr, const QString &text, bool isVIP);

// A line of "0017_V12".
struct TBiografieSatz {
  QString StartNr, ChipNr, DBIdNr, IOFIdNr, NachName, Vorname, Text, VIP;
};
inline const QString BiografieCSVId = QStringLiteral("0017_V12");
void BiografieColumns(TCSVColumns &csv, TBiografieSatz &satz);
