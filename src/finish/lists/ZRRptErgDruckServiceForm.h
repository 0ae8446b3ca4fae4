#pragma once
// "Druck-Service": a runner whose card was read at the finish inserts it here once more, and gets his slip and the
// result of his class. Nothing is stored. A derived window has the slip, in LoadLabels, and the list of the class.

#include "chipdrivers/windows/ChipStation.h"
#include "finish/lists/KatDruck.h"
#include "reports/list/TeilnReportForm.h"
#include "results/Wertung.h"

class TZRRptErgDruckServiceForm : public TTeilnReportForm
{
  Q_OBJECT
public:
  using TTeilnReportForm::TTeilnReportForm;

protected:
  virtual TKatDruck &CreateErgForm(int reportId, TErgUmfang umfang) = 0; // of a new window, not shown yet

  void InitReport() override;
  void BuildCommands(TBuild &menu) override { Station.BuildMenu(menu); }
  void BuildSettings(TBuild &panel) override;
  TReportIds ReportIds() const override;
  QString Titel() const override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void DoBeforeLoad() override { LetzterChip.reset(); }
  void DoBeforeClose() override;

  bool IsErweitert() const { return fld_LabelSplitExt->isChecked(); }
  int aktTeilnIdNr = -1;

private:
  struct TKatErgebnis {
    int ReportId;
    TErgUmfang Umfang = DieseEtappe;
    TVNCheckbox *Option = nullptr; // null where the event has no such result
    QPointer<TKatDruck> Druck;     // while its window is there
  };

  void BuildLetzterChip();
  void AskLabelPrinter();
  void OpenOrCloseErgForm(TKatErgebnis &ergebnis);
  void OpenErgForm(TKatErgebnis &ergebnis);
  static void CloseErgForm(TKatErgebnis &ergebnis);

  void HandleCard(const TControlCard &card);
  bool LocateTeiln(int chipNr);
  MLText PrintForChip(int chipNr);
  void PrintServiceReports(const QString &teiln, int katNr);
  QString AusgabenText() const;
  void ShowChip(int chipNr, const QString &name, const QString &startNr = {}, const QString &kat = {});
  void ShowFarbe(const QColor &color);
  void WriteFehler(const QString &lesezeit, int chipNr, const MLText &text, const QString &grund = {});

  TChipStation Station{this, FormEtappe};
  TVNCheckbox *fld_PrintLabel = nullptr, *fld_LabelSplitExt = nullptr;
  std::array<TKatErgebnis, 3> FErgebnisse{{{5500003}, {5500003, AlleEtappen}, {5500004}}}; // the last has split times
  TVNTextPanel *fld_LesChipNr = nullptr, *fld_LesName = nullptr, *fld_LesStartnr = nullptr, *fld_LesKat = nullptr;
  std::optional<int> LetzterChip; // when everything was printed for it
};
