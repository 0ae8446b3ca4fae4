/*
 * Dialog for choosing a font: it leaves the font it was given unchanged and builds the result from
 * its controls at each call of GetFont.
 */
#pragma once

#include "foundation/controls/Choice.h"
#include "foundation/controls/ColorButton.h"
#include "foundation/controls/VNCombobox.h"
#include "platform/canvas/Font.h"
#include "shell/forms/BaseDlgForm.h"

class TVNFontForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNFontForm(QWidget *owner, const TFont &font);
  TFont GetFont() const;

protected:
  void BuildControls(TBuild &page) override;
  // Nothing to store, as the caller fetches the result with GetFont.
  void DoOK() override {}

private:
  void ShowExample();

  const TFont FOrgFont;
  QString FOrgFamily; // what stands for its name on this computer
  TVNFontCombobox *fld_Name;
  TVNFontSizeCombobox *fld_Size;
  TVNColorButton *fld_Color;
  QList<std::pair<TFontStyle, TVNCheckbox *>> FStyles;
  TVNLabel *fld_Example;
};
