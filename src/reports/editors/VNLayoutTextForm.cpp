/*
 * Offers the old text already selected, so that typing replaces it, and lets Enter click the OK
 * button, so that keyboard and mouse take the same path.
 */
#include "reports/editors/VNLayoutTextForm.h"

TVNLayoutTextForm::TVNLayoutTextForm(QWidget *owner, const QString &fixedText, const QString &caption)
    : TBaseDlgForm(owner),
      Fixedtext(fixedText),
      FCaption(caption)
{
}

void TVNLayoutTextForm::BuildControls(TBuild &page)
{
  page.Add<TVNLabel>("fld_Label", "Geben Sie den Text ein");
  page.Add(VN(fld_FixedText))->setMinimumWidth(320);
  Connect(fld_FixedText, &QLineEdit::returnPressed, this, [this] { btn_OK->click(); });
}

void TVNLayoutTextForm::DoInit()
{
  setWindowTitle(FCaption);
  fld_FixedText->setText(Fixedtext);
  fld_FixedText->selectAll();
}
