#pragma once
// The base of every list window; docs/recipes/lists.md tells how a list is written. A list declares what it is in
// InitReport and writes its lines in LoadRecord:
//
//     void TKatListForm::InitReport()
//     {
//       UseListen({{2010001, "Kategorien"}});
//       UseAuswahl(KatAuswahl());
//       UseTable(KatDB, "Kat");
//     }
//     void TKatListForm::LoadRecord(int katNr)
//     {
//       if (KatDB.Locate("KatNr", katNr))
//         Zeile(1).Add(KatFelder(KatDB)).Write(katNr);
//     }
//
// Created: InitReport, BuildCommands, BuildSettings, ReadSettings, LinkDatabase, OpenDatabaseAusw, DoAfterCreate.
// A build: SetListTitel, UpdateColumnHeaders, OpenDatabase, DoBeforeLoad, LoadRecord for each selected row or
// LoadReport, DoAfterLoad, CloseDatabase, DoAfterReport. Prints and pages use the lines as they are, labels and exports
// those of a new build.

#include "reports/list/FeldSaetze.h"
#include "reports/list/ReportFrameForm.h"
#include "reports/list/ReportIds.h"

#include <QElapsedTimer>

class TBaseDlgForm;
class TVNLabelPrintBase;
class TWartebox;

// One of the lists that a window can show.
struct TListe {
  int ReportId = 0;
  MLText Caption;
  MLText Titel;    // above its pages; empty: the caption
  int Art = 0;     // flags of the window's own
  int LabelId = 0; // 0: no labels
};
using TListen = QList<TListe>;

enum TAusgabeArt { agDrucker, agPdf, agLabel, agLabelPdf, agPublish, agExport, AusgabeArten };
struct TAusgabe {
  bool ShowDialog = true; // else the stored settings hold
  bool LastOK = false;    // the last one came to its end, with its upload
};

enum TEMailTyp { emHTML = 1, emPdf = 2, emLabelPdf = 3 };

class TBaseReportForm : public TReportFrameForm
{
  Q_OBJECT
  friend class TAutoBericht;
  friend class TAutoTakt;
  friend class TLiveAnzeige;

public:
  explicit TBaseReportForm(QWidget *owner);
  ~TBaseReportForm() override;
  void Init(); // FormArgument is the report id; without one the first of the window's lists
  bool IsReportInFensterListe() const override { return !IsWorkReport; }

  // All of these answer false after a failure, which was shown, or when the user cancelled.
  bool DoRefresh();                                     // with what other computers changed
  bool RunOutput(TAusgabeArt art, bool byHand = false); // by hand it speaks also during an automatic report
  std::array<TAusgabe, AusgabeArten> Ausgabe;
  void ApplyReportIds(); // takes the layouts that ReportIds names now; every build does so

  // Nobody is there to answer: an output shows its dialog once more at most, and from then on neither it nor a build
  // shows any box. What they would have said is in LastMessage.
  bool IsAutoReport = false;
  QString LastMessage;

  // The e-mail window is asked for by TFormMsg::EMailReport, with this window as the sender. The attachments are the
  // UploadFiles of ReportWriter or of LabelLayout, each with the number of its club; the other list is empty.
  bool CreateEMailFiles(TEMailTyp typ);

  TVNButton *btn_Start = nullptr; // of a list that changes data
  bool PrintDoPrintHeader = true;
  QString LastExportDateiName;

protected:
  // --- what the list is
  virtual void InitReport() = 0;
  void UseListen(const TListen &listen);
  void UseLogWindow(); // builds append and the view follows the end; beyond 50,000 lines the oldest go
  // A list that changes data, and is built only by the user's click on btn_Start. Answers the strip below the preview
  // for that button and its companions; until the first click the preview shows the instruction.
  TBuild UseStartLeiste(const MLText &anleitung);
  void UseCSVExport() { miExport->show(); }
  void UseXMLExport(const QString &listenTyp, const QString &gruppe = {}); // IOF XML 3.0; CSV is offered too
  void UsePresseExport();                                                  // its only export; GetExportText gives it
  void UseEMails(int emailReportId);
  bool IsWorkReport = false;         // it changes data: a change of the layout does not run it again
  bool IsAppendingReport = false;    // a build keeps the lines of those before it
  bool BuildAtOpening = true;        // else the preview tells the user to choose and refresh
  bool KeepTablesOpen = false;       // from creation to closing, for a window that works between its builds
  TTable *ReportMainTable = nullptr; // when it is very large, the first build asks

  // --- its variants
  const TListe &Liste() const { return FListe; } // that the lines were built for
  bool Ist(int art) const { return FListe.Art & art; }
  void SwitchListe(int reportId); // takes effect with the next build
  struct TReportIds {
    int ReportId, LabelId;
  };
  // Whose layouts the list uses now, such as those of teams; asked before every build.
  virtual TReportIds ReportIds() const { return {FListe.ReportId, FListe.LabelId}; }

  // --- stages. The title names that of the list, or says that it is for all of them (IsSpecialFormat).
  virtual QString Titel() const { return FormCaption; } // without the stage
  void WriteCaption() override;
  // The fields of line 1 that have a column for each stage in a list for all of them. Those of stages not held stay
  // blank, so a layout that shows all six fits every event; the user is told once when his layout does not fit.
  struct TEtappenSpalte {
    int FeldId;
    MLText Caption;
    bool IsRequired = false;
  };
  QList<TEtappenSpalte> EtappenSpalten;

  // --- building
  virtual void miRefreshClick();
  virtual bool CreateReport();
  virtual void SetListTitel();
  virtual void UpdateColumnHeaders();
  virtual void DoBeforeLoad() {}
  virtual void LoadRecord(int /*key*/) {} // of a selected row
  virtual void LoadSelectedRecords();
  virtual void LoadReport() {} // of a list without a selection
  virtual void DoAfterLoad() {}
  virtual void DoAfterReport() {} // also after a failure
  virtual void RecalcReport();    // the same lines in another layout or zoom
  virtual bool CanRebuildReport() const { return !IsWorkReport && !IsAppendingReport && !IsAutoReport; }
  void OpenDatabaseAusw();

  TZeile Zeile(int aznr) { return {ReportWriter, aznr}; }
  TZeile Kopf() { return {ReportWriter, TZeile::Kopf}; }
  void WriteLeer(int count = 1);
  QVariant AuswahlKey; // during LoadRecord, for keys that are texts
  // For a long loop; that over the selection calls it. After a moment a box shows the progress, and aborts the build
  // when the user cancels. Not for lists that cannot be rebuilt.
  void ShowProgress(int done, int total);
  void ShowGridInfo(bool refreshing);

  // --- outputs; each aborts when it does not come to its end
  virtual void PrintReport();
  virtual void PrintReportPdf();
  virtual void PublishReport();
  virtual void PrintLabels();
  virtual void PrintLabelsPdf();
  virtual void ExportReport();
  // Else a turn of the automatic report has nothing for a printer, and a file of labels keeps those it has.
  virtual bool HatNeues() const { return true; }

  // --- labels: one for each line of the type that has a record. The event's name is on them already.
  virtual void DefineLabelFields() {}               // what the editor offers beside event, text and line
  void OfferLabelFelder(const QList<int> &feldIds); // under their names in the catalogue
  virtual void LoadLabels();
  virtual void LoadLabelPrint(int idNr);
  void WriteLabelFelder(const TFelder &felder);
  TVNLabelPrintBase *LabelPrintout = nullptr; // while labels are made
  int rpt_ztLabel = ztList + 1;

  // --- export: one line or element for each line of the type that has a record
  virtual QString GetExportText(); // the whole file; the tables are open
  virtual QString LoadExportCSVLabel();
  virtual QString LoadExportCSVLine(int idNr);
  virtual void DoBeforeExportXML() {}
  virtual QString LoadExportXMLStart();
  virtual QString LoadExportXMLGroup(int /*idNr*/) { return {}; } // of a header line, at the start of its element
  virtual QString LoadExportXMLLine(int idNr);
  void StoreFile(const QString &fileName, const QByteArray &content); // as a whole, or it aborts
  int rpt_ztExport = ztList + 1;
  QString xmlListenTyp, xmlxtHeader; // the root, and the element of a group
  bool xml3IncludeEvent = true;
  QString xml3EventId; // by which the receiver knows it

  // Runs the steps with the window disabled and kept from closing; quietly, their messages go to LastMessage.
  bool RunBusy(const std::function<void()> &steps, bool quietly = false);
  bool IsBusy() const { return FBusy > 0; }
  void RunWithTables(const std::function<void()> &steps);
  // For labels and exports, which read each entry anew: its place must be as new, so the list is built again first, and
  // the steps run on the same open tables. Nothing runs when that fails. A log, or a list that changes data, stays.
  void RunWithNewLines(const std::function<void()> &steps);

  void AfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoEtappeChange() override;
  void EnableForm(bool enabled) override;

private:
  void ConnectMenu();
  void DefineAllLabelFields();
  void LayoutChanged();
  void fld_ZoomFaktorChange();
  bool CheckReportSize();
  void RefreshAuswahl();
  void BuildReport(const std::function<void()> &withLines = {});
  bool BuildLines(const std::function<void()> &withLines);
  void LoadLines();
  void CheckEtappenSpalten();

  // BaseReportFormOutput.cpp
  void AskUser(TAusgabeArt art, TBaseDlgForm &dialog);
  template <class TOutput> void WriteReport();
  void FollowChoice(TAusgabeArt art);
  void WriteLabels(TVNLabelPrintBase &output);
  void Upload(TAusgabeArt art, const TLayoutFile &layout, TWebServer &host, const std::function<void()> &save);
  void WriteEMailFiles(TEMailTyp typ);
  TVNMenuItem *MenuItemOf(TAusgabeArt art) const;
  std::unique_ptr<TWartebox> ShowBar(const MLText &label, int steps);

  // BaseReportFormExport.cpp
  void WriteExportFile();
  QString GetCSVText();
  QString GetXMLText();
  bool IsIdleTurn() const { return FIsTurn && !HatNeues(); }
  bool IsExported(const TReportZeile &line) const { return line.zTyp == rpt_ztExport && line.IdNr >= 0; }

  TListen FListen;
  TListe FListe;
  int FNextListe = 0;
  MLText FAnleitung = "Treffen Sie Ihre Auswahl.\\\\nKlicken Sie dann auf Aktualisieren!";
  bool FHasStartLeiste = false;
  QList<int> FCheckedLayout; // its number, and how many of each of the columns for stages it shows
  int FBusy = 0;
  bool FIsPresseExport = false;
  bool FIsTurn = false;     // of the automatic report: it runs the output, not the user
  bool FLinesInUse = false; // by a build or an output; a timer must not start another meanwhile
  QElapsedTimer FBuildTime;
  std::unique_ptr<TWartebox> FProgress;
};
