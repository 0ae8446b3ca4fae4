#pragma once
// Courses and controls of a score event: controls have points, courses have neither length nor an order to check.

#include "courses/windows/ZRBahnBahnenForm.h"

class TTolvaBahnBahnenForm : public TZRBahnBahnenForm
{
  Q_OBJECT
public:
  using TZRBahnBahnenForm::TZRBahnBahnenForm;

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildViews() override;
  void OpenDatabase() override;
  void UpdateMenuExtra() override;
  void ShowCodeCheckColumns() override;
  void DoBeforeInsert() override { neuScore = PosbesDB.Value("Score"); }
  void DoNewRecord() override;
  void EingabePruefen() override;

private:
  int InsertAlle(int bahnNr);

  TVNMenuItem *miBahnInsertAlle;
  QVariant neuScore; // a new control is worth as much as the one before
};
