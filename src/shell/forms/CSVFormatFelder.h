#pragma once
// The delimiters of CSV files in a dialog: those of the settings at first, stored by Store.

#include "foundation/controls/Build.h"
#include "foundation/controls/VNCombobox.h"

class TVNTextEdit;

class TCSVFormatFelder
{
public:
  void Build(TBuild &group);
  void SetEnabled(bool enabled);
  void Store() const;
  QChar Delimiter() const;
  QString Text() const; // "Semikolon / \"", for a protocol

  TVNTextEdit *fld_CSVDelimiterChar; // must not be empty while it is enabled

private:
  void UpdateChar();

  TVNCombobox *fld_CSVDelimiter, *fld_CSVStringDelimiter;
};
