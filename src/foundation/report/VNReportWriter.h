#pragma once
// Every list is built here, as typed lines of cells. The layout, which the user can edit, decides which columns exist
// and where they stand; a list writes every field it knows, by number, and what the layout lacks is dropped. The
// preview and all outputs read the same lines.
//
//     writer.BeginUpdate();
//     writer.ClearReport();
//     TRptZeile header = writer.InitRptZeile(0);
//     writer.WriteRptColumn(0, header, "H21", 3);
//     writer.WriteHeader(header, katNr);
//     writer.WriteLeer();
//     for (...) {
//       TRptZeile line = writer.InitRptZeile(1);
//       writer.WriteRptColumn(1, line, name, 1);
//       writer.WriteRptColumn(1, line, splitTime, 23, legNr); // member of a series
//       writer.WriteList(1, line, idNr);
//     }
//     writer.EndUpdate();
//
// A cell may begin with \1 bold, \2 italic, \3 underline, \4 strike-out. A writer without a preview works as well.

#include "foundation/exchange/ExportTyp.h"
#include "foundation/report/LayoutFile.h"
#include "foundation/report/RptLabelListe.h"

#include <QElapsedTimer>
#include <array>

class QPainter;
class TVNReportGrid;

enum TZeilenTyp {
  ztHeader = 1,      // of a group, for instance a class
  ztLog = 2,         // one text across the line
  ztLeer = 3,        // half a line
  ztStrich = 4,      // a rule
  ztFF = 5,          // page break
  ztCondFF = 6,      // page break unless the next lines still fit; their number is the text
  ztResetPageNo = 7, // the next page is page 1
  ztList = 100,      // + number of the line definition
};

const int IdNrSample = -100; // a line without a record that still is a good example for the layout editor
const int IdNrRest = -101;   // the line before goes on: names that had no room there

struct TReportZeile {
  int zTyp = ztLeer;
  int IdNr = IdNrNone; // the record that the line shows
  TRptZeile Zeilentext;

  QString Text() const { return Zeilentext.value(0); } // of a log line
  bool IsBlank() const;                                // a header without text ends the group before it
  bool IsList() const { return zTyp > ztList; }
  // Its line definition; log lines follow the first one.
  int AZNr() const { return zTyp == ztHeader ? 0 : IsList() && zTyp <= ztList + 5 ? zTyp - ztList : 1; }
};

enum class TPublishTyp { TXT, HTML, PDF };
enum TTeilnReportTyp { rtPlain, rtKat, rtClub, rtBahn, rtNation, rtRegion }; // what the groups of the list are

extern MLText BannerText; // product, maker and year, as in every page header; set at the start of the program

class TVNReportWriter : public TLayoutFile
{
public:
  explicit TVNReportWriter(QWidget *reportForm = nullptr, TVNReportGrid *reportGrid = nullptr);
  ~TVNReportWriter() override;

  // --- the list
  const QPointer<TVNReportGrid> ReportGrid;
  MLText ListTitel;
  QString Fenstername;     // class name of the list window
  bool EditErlaubt = true; // the layout editor may change the columns
  bool IsLogWindow = false;
  int LogLinesLimit = 1000;
  bool AllowXML3 = false, AllowXML = false, AllowHTML = true;
  bool WirdAusgefuellt = true; // its table may be filled in and come back by an import
  int TeilnReportTyp = rtPlain;

  // --- the report
  QList<TReportZeile> ZeilenListe;
  void BeginUpdate();
  void EndUpdate();
  void ClearReport();
  void RefreshReport();

  TRptZeile InitRptZeile(int aznr) const;
  bool WriteRptColumn(int aznr, TRptZeile &line, const QString &text, int feldId, int index = 0) const;
  QString GetRptColumnText(int aznr, const TRptZeile &line, int feldId, int index = 0) const;
  QString GetHeaderColumnText(const TRptZeile &line, int feldId, int index = 0) const;

  void WriteList(int aznr, const TRptZeile &line, int idNr);
  void WriteHeader(const TRptZeile &line, int idNr); // an empty one with -1 ends the group
  void WriteLeer();
  void WriteStrich();
  void WriteFF();
  void WriteCondFF(int lines);
  void ResetPageNo();
  // In a log window the oldest lines go when there are too many; online, the view follows the end.
  void WriteLog(const QString &text, bool online = false, int idNr = IdNrNone);         // nothing for an empty text
  void WriteLogFormat(const TRptZeile &line, bool online = false, int idNr = IdNrNone); // as definition 1

  int CountzTypRecords(int zTyp) const;        // lines with a record, of headers and data lines
  TRptZeile FindFirstzTypLine(int zTyp) const; // an example of such a line
  bool RptLineisVisible(int aznr) const;
  int GetAnzReihenFelder(int aznr, int feldId) const; // shown members of a series

  // --- captions for one report
  bool UpdateRptColumnHeader(int aznr, const QString &text, int feldId, int index = 0);
  bool IsDefaultHeader(int aznr, int feldId, int index = 0) const;

  // --- the layout
  std::array<TRptLabelListe, 6> RptLabelListe; // line definitions 1 to 5; 0 is that of the group headers
  TRptLabelListe &HeaderLabelListe = RptLabelListe[0];
  const TRptLabelListe &LabelListeOf(const TReportZeile &line) const { return RptLabelListe[line.AZNr()]; }
  bool SubHeaderAktiv = false; // the lines of this definition below a group header are repeated on each of its pages
  int SubHeaderLabelNr = 1;
  void ClearReportLayout();
  void FollowColumns(const std::array<TRptLabelListe, 6> &before); // the lines that are there, after a change of layout

  // --- printer; margins in tenths of a millimetre from the edge of the paper
  bool SeitenTrennen = false; // every group on a new page
  int Kopien = 1;
  int ORand = 0, URand = 0, LRand = 0, RRand = 0;

  // --- publishing and export
  TPublishTyp PublishTyp = TPublishTyp::HTML;
  QString HTMLFileNAme, TXTFilename;
  bool PublishToWeb = false, PublishUniqueFileNames = false;
  bool HTMLExportUTF8 = true, HTMLCSSinSeiten = false, HTMLSeitentrennen = false, HTMLColorEven = true;
  std::array<bool, 6> HTMLColorZeile{}; // by line definition: its lines have a colour of their own
  bool TxtInsertTabs = false;
  TExportTyp ExportTyp = TExportTyp::CSV;
  QString CSVFilename, XMLFilename, PresseExportFilename;
  bool ExportToDLL = false, ExportToWeb = false, ExportUniqueFileNames = false, XMLExportUtf8 = true;
  QString GetExportDateiname() const;
  TWebServer ExportHost, PublishHost;
  QString EMailBetreff;
  QStringList EMailtext;

  // --- the layout file
  bool ReadFromFile(const QString &fileName = {}, int layoutId = -1, bool autoreset = false) override;
  bool SaveGeneralSettings(const QString &fileName = {}) override;
  bool SavePrinterSettings(const QString &fileName = {}) override;
  bool SavePdfSettings(const QString &fileName = {}) override;
  bool SaveLAyoutSettings(const QString &fileName = {}, bool doOverrideName = true);
  bool SaveExportSettings(const QString &fileName = {});
  bool SavePublishSettings(const QString &fileName = {});
  bool SaveEMailSettings(const QString &fileName = {});

  // --- the preview
  int ZoomFaktor = 75;                                      // percent
  int maxZeilenBreite = 0, ColW = 0, DefaultRowHeight = 19; // in its pixels
  void CalcSizes();                                         // after a change of layout or zoom
  int CalcRowHeight(int index) const;

private:
  bool HasColumns(int zTyp) const;
  void WriteLayout(TIniFile &ini) override;
  void WriteAllColumns(TIniFile &ini);
  void WritePrinter(TIniFile &ini);
  void WritePdfPage(TIniFile &ini);
  void PrinterPageKeys(TIniGroup &group);
  void ExportKeys(TIniGroup &files, bool all);
  void PublishKeys(TIniGroup &files, bool all);
  void AddRptZeile(int zTyp, const TRptZeile &line, int idNr);
  void LimitLog();
  void ShowEndOfLog();
  QElapsedTimer FLastShown;
  // ReportPreview.cpp
  void ConnectPreview();
  int ScaleToScreen(double value) const;
  void EnsureLineWidth(int width);
  void DrawReportLine(QPainter &painter, int index, const QRect &rect) const;
  void PaintHeader(QPainter &painter, const QRect &rect) const;
};
