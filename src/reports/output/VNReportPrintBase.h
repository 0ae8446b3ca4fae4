#pragma once
// Draws a built report page by page; printer and PDF output derive from it. One object serves one output.
//
//     TVNReportPrintPDF output(writer, "Stadt-OL 2026", {}, {}, false);
//     output.DoPrintHeader = true;
//     if (output.Print()) ... // the files are in writer.UploadFiles

#include "platform/canvas/PageDocument.h"
#include "reports/output/ReportPaging.h"

// The paper of an output with the margins that count on it, in tenths of a millimetre.
struct TReportSheet {
  QSizeF SheetMM;
  int ORand = 0, URand = 0, LRand = 0, RRand = 0;
  int DruckBreite() const;
  int DruckHoehe() const;
};

class TVNReportPrintBase
{
public:
  TVNReportPrintBase(TVNReportWriter &writer, const QString &wkStr, const QString &leftStr, const QString &rightStr,
                     bool printExtraLine);
  virtual ~TVNReportPrintBase();
  Q_DISABLE_COPY(TVNReportPrintBase)

  bool DoPrintHeader = true; // page headers and captions
  bool ShowBox = true;       // progress boxes and questions

  bool Print(); // true when everything was printed or written; what went wrong was shown

protected:
  virtual void DoPrint() = 0; // a failure is shown and ends in the silent abort
  TVNReportWriter &ReportWriter;
  const QString WKStr, L2LeftStr, L2RightStr, DatumStr, FktStr;
  const bool PrintExtraLine2;

  // Measures, asks about a list that is too wide (a "no" ends in the silent abort) and makes the pages.
  QList<TReportPage> InitPrintout(const TReportSheet &sheet, bool seitenTrennen);
  void DrawPage(TPageCanvas &canvas, const TReportPage &page);
  void Measure(const TReportSheet &sheet); // enough for the head of a page
  void DrawHead(TPageCanvas &canvas, int number) const;

private:
  QList<TReportZeile> FLines; // as they were paged: a timer may build the list anew while pages are drawn
  TReportSheet FSheet;
  int FColW = 0, FWeight = 1, FDefLineH = 0, FDefLineDist = 0;
  int FLeft = 0, FRight = 0; // of the line, on the paper
  void CheckWidth();
  int GetHeadHeight() const;
  void DrawRule(TPageCanvas &canvas, int y) const;
  void DrawTitleLine(TPageCanvas &canvas, int bottom, int number) const;
  void DrawCaptions(TPageCanvas &canvas, const TRptLabelListe &columns, int bottom) const;
  void DrawCells(TPageCanvas &canvas, const TReportZeile &line, int bottom, TFontStyles style, bool ignoreCodes) const;
  void DrawContinued(TPageCanvas &canvas, const TReportZeile &line, int bottom) const;
  void DrawReportLine(TPageCanvas &canvas, const TReportZeile &line, int top, int bottom) const;
};
