#pragma once

#include "foundation/controls/VNCustomEdit.h"
#include "shell/forms/BaseDlgForm.h"

// Asks for the caption of a column or the fixed text of a label.
class TVNLayoutTextForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNLayoutTextForm(QWidget *owner, const QString &fixedText, const QString &caption);
  QString Fixedtext;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override { CheckFeldEingabe(fld_FixedText); }
  void DoOK() override { Fixedtext = fld_FixedText->text(); }

private:
  const QString FCaption;
  TVNTextEdit *fld_FixedText;
};
