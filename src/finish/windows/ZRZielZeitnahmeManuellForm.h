#pragma once
// "Zielzeiten eingeben": start number, finish time and status, typed on the numeric keypad. Each is stored at once and
// shown in the log.

#include "chipreading/slips/Schnellwertung.h"
#include "finish/lists/ZielReportForm.h"

class TZRZielZeitnahmeManuellForm : public TZielReportForm
{
  Q_OBJECT
public:
  using TZielReportForm::TZielReportForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoEtappeChange() override;
  void UpdateWKZeitSpalte() override;
  void FocusGrid() override;
  void DefineLabelFields() override;
  void PrintLabels() override { Schnellw.PrintLabels(); }
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  std::function<void()> ActionOfKey(const QObject *field, int key);
  void StepWertung(int step);
  void SaveEingabe();
  void LocateStartNr();
  void EingabePruefen();
  int NeueZielzeit();
  void WriteEingabeLog(int idNr, int altZiel, const TWKZeit &altZeit);
  void LoadSchnellwLabel(TVNLabelPrintBase &label, int idNr);

  TVNIntegerEdit *fld_StartNr;
  TVNWKZeitEdit *fld_Ziel;
  TVNCombobox *fld_NcKen;
  TSchnellwertung Schnellw{*this};
};
