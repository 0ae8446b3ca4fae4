/*
 * Ties one label layout to the item editing form: the overrides build the menus and the area and
 * carry the layout in and out, while the private handlers answer the menu items and the list box.
 * Everything reaches the layout through Layout().
 */
#pragma once

#include "foundation/controls/Choice.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/report/VNLabelLayout.h"
#include "reports/editors/ItemEditorForm.h"

// Edits the current label layout of a list; its FormArgument is the TVNLabelLayout *.
class TVNLabelEditorForm : public TItemEditorForm
{
  Q_OBJECT
public:
  using TItemEditorForm::TItemEditorForm;

protected:
  // FormArgument must already hold a pointer that is not null, since it is dereferenced without a
  // check.
  TVNLabelLayout &Layout() const override { return *FormArgument.value<TVNLabelLayout *>(); }
  std::optional<TPdfPage> ShownPage() const override { return GetPrinterPage(Layout()); }
  void BuildMenus(TBuild &page) override;
  void BuildArea() override;
  void TranslateTexts() override;
  void LoadLayout() override;
  void SaveLayout() override;
  void ShowFieldMenu() override;

private:
  void TakeLabelSize();
  void EnableFieldMenu();
  template <class TChange> void ChangeSelected(const TChange &change);

  void miLayoutDefClick();
  void miSelectDefaultFontClick();
  void miDruckerClick();
  void miInsertClick();
  void miRecallClick();
  void fld_DefListeChange();
  void miTextClick();
  void miFontClick();

  TVNMenuItem *miLayoutDef, *miRecall, *miText, *miFont;
  TVNSubMenu *smLabelField;
  TVNCombobox *fld_DefListe;
  TVNSwitch *miswXAll;
};
