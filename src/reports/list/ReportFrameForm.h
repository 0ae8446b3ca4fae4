#pragma once
// The first half of a list window: its controls, and what it remembers of them. Lists derive from the second half,
// TBaseReportForm, which builds the report and sends it to its outputs.

#include "foundation/controls/VNListbox.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/report/VNReportGrid.h"
#include "foundation/report/VNReportWriter.h"
#include "reports/list/AuswahlPanel.h"
#include "reports/list/LayoutLeiste.h"
#include "reports/list/ReportOptionen.h"
#include "shell/forms/GridLayouts.h"
#include "shell/forms/WindowForm.h"

class TColumnChooser;

struct TSubIndex {
  MLText Name;
  QString IndexName; // "#" stands for the stage
};

class TReportFrameForm : public TWindowForm
{
  Q_OBJECT
public:
  explicit TReportFrameForm(QWidget *owner);
  QString GetIniDateiName() const override; // by the report id with which the window opens

  TVNReportGrid *const ReportGrid;
  TVNReportWriter ReportWriter;
  TVNLabelLayout LabelLayout;

  TVNMenuItem *miAuswahlGridColumns, *miAuswahlGridLayout; // the columns are hidden until a list shows them
  TVNSubMenu *smAuswahlGridColumns, *smAuswahlGridLayout;
  TVNCheckbox *fld_ShowReportMenue, *fld_ShowLeftSlider, *fld_ShowStatusbar, *fld_ShowBottomSlider,
      *fld_ShowReportMenueCaptions, *fld_ShowLayoutMenue, *fld_ShowLayoutMenueCaptions;
  TVNAdvancedListbox *fld_AuswahlGridColumns;

  TVNMenuBar *mnReportMenue, *mnReportLayoutMenue;
  TVNMenuItem *miRefresh, *miDrucker, *miPdf, *miLabel, *miLabelPdf, *miPublish, *miExport, *miSendEMails;
  TVNSubMenu *smSendEMails;
  TVNMenuItem *miSendEMailsHTML, *miSendEMailsPDF, *miSendEMailsLabelsPDF;
  TVNSpinEdit *fld_ZoomFaktor;

  TVNSlidePanel *spReportLeft; // there when it holds something
  TVNToolBar *tbReportLeft;
  TVNMenuPanel *pnSettings; // further group boxes: TBuild(pnSettings).Panel(...)
  TVNGroupbox *gb_Settings, *gb_RptSubIndex;
  TVNCombobox *fld_RptSubIndex;
  TVNMenuPanel *WorkPanel, *TopPanel, *BottomPanel; // above and below the preview; hidden until a list shows them
  TAuswahlPanel *spAuswahl;                         // there after UseAuswahl
  TVNAuswahlView *tvReportAuswahl;
  TVNStatusLine *ReportStatusLine; // hidden until a list shows it

protected:
  // --- for InitReport. The time format is hidden too: gb_ZeitFormat->show().
  void UseAuswahl(const TAuswahl &auswahl);
  void UseEtappe();                                   // begins with the current stage; the user chooses among several
  void UseAufruferEtappe();                           // stays at that of the window which opened the list
  void SetSubIndexes(const QList<TSubIndex> &orders); // the user chooses how runners are sorted
  void HideLabels();                                  // of a list that has a label id all the same

  void SetSubIndex(TTable &table) const; // the chosen order
  int NameLayout() const { return fld_NameLayout->NameLayout(); }
  TWKZeitFormat ZeitFormat() const { return fld_ZeitFormat->WKZeitFormat(); }
  QString ZeitText(int zeit) const;    // a duration in the chosen format
  QString UhrzeitText(int zeit) const; // a start or finish of the stage, absolute or relative as chosen

  TReportOptionen Optionen;
  TGridLayouts GridLayouts;
  QString ReportIniDateiName; // set by a list that uses another settings file

  // --- for TBaseReportForm
  void BuildFrame();
  void BuildListControls(); // those of the list, after InitReport
  void HideMenuCaptions();
  virtual void EnableForm(bool enabled);
  virtual QString GetSelections() const { return spAuswahl->GetSelections(); } // as the settings file keeps them
  virtual void SetSelections(const QString &text);
  bool AreSelectionsOfThisEvent() const; // else what narrows the list does not hold
  void RestoreLayout() override;
  void SaveLayout() override;
  void ReadSettings() override;
  void WriteSettings() override;
  void CheckSliderSizes() override;
  std::optional<TFormate> StdFormate() const override;
  TGridColumn *FindWKZeitSpalte() override { return spAuswahl->ZeitSpalte(); }
  void FocusGrid() override { ReportGrid->setFocus(); }
  void resizeEvent(QResizeEvent *event) override;

  TLayoutLeiste ReportLayouts, LabelLayouts;

private:
  void BuildViewMenu(TBuild &parts) override;
  void BuildTitleMenus(TBuild &title) override;
  void BuildMenu(TBuild &form);
  void BuildLayoutMenu(TBuild &form);
  void BuildLeft(TBuild &middle);
  void BuildWork(TBuild &middle);
  void ConnectViewMenu();
  int WorkHeight() const;
  void miRestoreAuswahlGridClick();

  TColumnChooser *FChooser = nullptr;
  QList<TVNSlidePanel *> FSliders; // that this list has
  QPointer<QWidget> FFocusBefore;  // while the window is disabled
};
