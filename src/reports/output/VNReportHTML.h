#pragma once
// Publishes a report as HTML: one page, or one for each group with a main page that leads to them.

#include "reports/output/VNReportHTMLWriter.h"

class TVNReportHTML
{
public:
  TVNReportHTML(TVNReportWriter &writer, const QString &wkStr, const QString &leftStr, const QString &rightStr,
                bool printExtraLine);

  bool Print(); // true when all files were written; what went wrong was shown

private:
  TVNReportWriter &ReportWriter;
  TVNReportHTMLWriter HTMLWriter;
  class TFileStatus *FStatus = nullptr; // while Print runs
  struct TPage {
    QString Content; // up to its end
    int IdNr;
  };
  QList<TPage> FPages; // complete ones
  QList<THTMLLink> FLinks;
  QString FMainName;
  bool FIsSplit = false;
  int FTable = 0; // line definition of the open table; 0 = none is open
  TReportZeile FLast{-1};
  int FIdNr = IdNrNone; // of the group on the current page

  void DoPrint();
  QString GetPageName(int index) const; // without its folder
  void CloseTable();
  void PrintCaptionTables();
  void PrintReportLine(const TReportZeile &line);
  void BeginGroup(const TReportZeile &header);
  void EndPage();
  THTMLLink GetLink(const TReportZeile &header) const;
  void Save(const QString &name, const QString &content, int idNr = IdNrNone);
  void SavePages();
};
