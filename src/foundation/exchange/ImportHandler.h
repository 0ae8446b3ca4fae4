#pragma once
// The choices of an import dialog, handed to the import list through the list's settings file.
//
//     TImportHandler handler(GetReportIniName(reportId));
//     handler.ReadFromIni();

#include "foundation/exchange/ExportTyp.h"

#include <QStringList>

struct TImportHandler {
  explicit TImportHandler(const QString &aIniFilename);

  TExportTyp ImportTyp = TExportTyp::CSV;
  QString CSVFilename, XMLFilename;
  const QString IniFilename;
  int ImportAction = 0;      // what happens to records that exist already; the dialog's values
  QString ImportIdentField;  // finds the existing record
  QStringList ImportOptions; // the dialog's own
  bool HasCSVHeader = true;  // not stored

  bool ReadFromIni(); // false when there was no file
  void WriteToIni() const;
};
