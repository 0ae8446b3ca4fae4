#pragma once
// Publishes a report as plain text, in columns of characters or with tabs for a spreadsheet.

#include "foundation/report/VNReportWriter.h"

class TVNReportTxt
{
public:
  TVNReportTxt(TVNReportWriter &writer, const QString &wkStr, const QString &leftStr, const QString &rightStr,
               bool printExtraLine);

  bool Print(); // true when the file was written; what went wrong was shown

private:
  TVNReportWriter &ReportWriter;
  const QString WKStr, L2LeftStr, L2RightStr;
  const bool PrintExtraLine2;
  int ZeilenBreite = 60; // in characters

  QString GetContent() const;
  QStringList GetTitleBlock() const;
  QString GetCaptions(int aznr) const;
  QString GetLine(const TReportZeile &line) const;
  QString GetCell(const TReportZeile &line, const TRptLabel &column, const QString &text) const;
};
