#pragma once
// A line of a list on its way into the report: some sets of fields (FeldSaetze.h) and its own cells.
//
//     Zeile(1).Add(KatFelder(KatDB)).Set(fidAnzahl, count).Set(fidMaxTeiln, text, etappe).Write(katNr);

#include "foundation/report/FeldKatalog.h"
#include "foundation/report/VNReportWriter.h"

struct TFeldWert {
  int FeldId;
  QString Text;
  int Index = 0; // in a series, from 1
};
using TFelder = QList<TFeldWert>;

class TZeile
{
public:
  static constexpr int Kopf = 0; // the line definition of group headers
  TZeile(TVNReportWriter &writer, int aznr);

  TZeile &Set(int feldId, const QString &text, int index = 0); // in place of what the cell held
  TZeile &Set(int feldId, int number, int index = 0) { return Set(feldId, QString::number(number), index); }
  TZeile &Add(const TFelder &felder);
  QString Text(int feldId, int index = 0) const;
  bool IsShown(int feldId) const;

  // Exports and labels take the lines that have the number of a record. Names that have no room go on in the next line.
  void Write(int idNr = IdNrNone) const;
  void Replace(qsizetype line, int idNr) const; // in place of that one and of what goes on below it
  void WriteOnline(int idNr = IdNrNone) const;  // into a log as definition 1; the view follows at once

private:
  TRptZeile TakeRests(TRptZeile &cells) const; // what would be cut; empty when all has room

  TVNReportWriter &FWriter;
  int FAZNr;
  TRptZeile FCells;
};
