#pragma once
// The markup of published lists: one page after the other, each taken as a whole when it is complete.

#include "foundation/report/VNReportWriter.h"

struct THTMLLink {
  QString Target, Caption;
  TRptZeile Header; // the group's header line
};

class TVNReportHTMLWriter
{
public:
  TVNReportHTMLWriter(const TVNReportWriter &writer, const QString &wkStr, const QString &leftStr,
                      const QString &rightStr, bool printExtraLine);

  QString CSSName; // of a style sheet beside the pages; empty: each page has its own
  QString StyleSheet() const;

  void PrintDateiAnfang();
  QString PrintDateiEnde();                         // the whole page
  QString PrintAutoLink(const QString &file) const; // a page that leads on at once

  void PrintBlankLine();
  void PrintLine();
  void PrintAnchor(const QString &name);
  void PrintHeader(const TRptZeile &line);
  void PrintCaptions(int aznr); // the captions of a line definition as a table of their own
  void PrintLog(const QString &text);
  void PrintTableStart(int aznr);
  void PrintTableEnd();
  void PrintRecord(int aznr, const TReportZeile &line);
  void PrintBlankRecord(int aznr);

  static QString GetLinkLeiste(const MLText &caption, const QList<THTMLLink> &links); // shown in the corner of a page
  void PrintLinkTable(const QList<THTMLLink> &links); // the groups with their header cells
  void PrintBackLink(const QString &mainFile);

private:
  struct TColumn {
    int Index; // in the definition
    int Breite;
    QString Id, Style; // in the style sheet
    QString Align;
  };
  const TVNReportWriter &FWriter;
  const QString FWKStr, FLeftStr, FRightStr, FDatumStr, FTitel;
  const bool FExtraLine;
  const double FPixels; // in a page for one of the layout, so that a text of 10 points fits its column
  std::array<QList<TColumn>, 6> FColumns; // the shown ones from left to right, by line definition
  int FWidth = 0;                         // of the widest definition
  int FRows = 0;                          // of the current table
  QString FRowId;                         // of the last one: its colour
  QString FPage;

  void AddColumns(int aznr);
  int GetWidth(int tenths) const;
  int GetTableWidth(int aznr) const;
  void Write(const QString &line);
  void WriteColumns(int aznr);
  void WriteCaptionRow(int aznr, const QString &style = {});
  QString GetCell(int aznr, const TColumn &column, const TRptZeile &line, const QString &attributes = {}) const;
  QString GetHead(const QString &extra) const;
};
