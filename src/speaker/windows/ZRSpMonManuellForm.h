#pragma once
// "Zwischenzeiten manuell eingeben": code, start number and time of a radio control, typed on the numeric keypad.

#include "finish/windows/ZeitEingabeForm.h"

#include <QTimer>

class TZRSpMonManuellForm : public TZeitEingabeForm
{
  Q_OBJECT
public:
  using TZeitEingabeForm::TZeitEingabeForm;

protected:
  void InitReport() override;
  void BuildEingabe(TBuild &row) override;
  void BuildSettings(TBuild &panel) override;
  void DoAfterVisible() override;
  std::function<void()> ActionOfKey(const QObject *field, int key) override;
  void CheckFelder() override;
  void StoreEingabe() override;

private:
  void fld_AutoZeitClick();
  void ShowJetzt();
  void WriteEingabeLog(const struct TAblage &stempel);

  TVNIntegerEdit *fld_CodeNr;
  TVNCheckbox *fld_AutoZeit;
  QTimer ZielzeitTimer;
};
