#pragma once
// "Zielzeiten eingeben": start number, finish time and status, typed on the numeric keypad. Each is stored at once and
// shown in the log.

#include "chipreading/slips/Schnellwertung.h"
#include "finish/windows/ZeitEingabeForm.h"

class TZRZielZeitnahmeManuellForm : public TZeitEingabeForm
{
  Q_OBJECT
public:
  using TZeitEingabeForm::TZeitEingabeForm;

protected:
  void InitReport() override;
  void BuildEingabe(TBuild &row) override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterVisible() override;
  void DoCloseQuery(bool &canClose) override;
  void DoEtappeChange() override;
  void DefineLabelFields() override;
  void PrintLabels() override { Schnellw.PrintLabels(); }
  std::function<void()> ActionOfKey(const QObject *field, int key) override;
  void StoreEingabe() override;

private:
  void StepWertung(int step);
  void EingabePruefen();
  std::optional<int> NeueZielzeit(); // none: it stays
  void WriteEingabeLog(int idNr, int altZiel, const TWKZeit &altZeit);
  void LoadSchnellwLabel(TVNLabelPrintBase &label, int idNr);

  TVNCombobox *fld_NcKen;
  TSchnellwertung Schnellw{*this};
};
