#pragma once
// Receipts to be filled in by hand: the labels of a fee list with dotted lines in place of their data.

#include "foundation/controls/Build.h"
#include "reports/list/Zeile.h"

class TBaseReportForm;
class TVNLabelPrintBase;

class TLeereQuittungen
{
public:
  void AddMenuItem(TBuild &menu, TBaseReportForm &list); // it asks how many and prints the labels of the list
  bool IsPrinting() const { return FIsPrinting; }
  // Event, stage (0: all of them) and these fields are printed.
  void Load(TVNLabelPrintBase &labels, int etappe, TFelder felder = {}) const;

private:
  void Print(TBaseReportForm &list);

  TVNMenuItem *miQuittungLeer = nullptr;
  int FAnzahl = 0;
  bool FIsPrinting = false;
};
