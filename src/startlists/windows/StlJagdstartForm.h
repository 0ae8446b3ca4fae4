#pragma once

#include "shell/forms/BaseWorkForm.h"
#include "startlists/lists/JagdArt.h"

// "Jagdstart-Organisation": when the leader of each class or course starts in the last stage, and who starts outside
// the chasing start.
class TStlJagdstartForm : public TBaseWorkForm
{
  Q_OBJECT
public:
  TStlJagdstartForm(QWidget *owner, const TJagdArt *art)
      : TBaseWorkForm(owner),
        FArt(*art)
  {
  }

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  void BuildViews() override;
  void DoAfterCreate() override { UpdateWKZeitSpalte(); }
  void DoAfterVisible() override { CheckBahnen(); }
  void UpdateForm() override;
  void UpdateMenuExtra() override;
  void UpdateWKZeitSpalte() override;
  void EingabePruefen() override;
  void WriteWithPost() override;

private:
  bool IstBahn() const { return FArt.Plan.IstBahn; }
  bool IstLeer(const QString &field) const { return ZeitFeld(WorkDB, field) >= KeineZeit; }
  void ShowNotstart();
  void SetNotstart(bool istFest);
  void CheckBahnen(); // by course everybody needs one

  const TJagdArt &FArt;
  TVNMenuItem *miRptUebersicht, *miStlJsPruefen, *miStlJsBerechnen;
  TVNRadioButton *fld_NQLuecke, *fld_NQFixed;
};
