#pragma once
// What all layout editors share: the menu with name, saving and resetting, the area with its rulers, the mark of
// unsaved changes and the question before they are lost.

#include "foundation/controls/VNCustomEdit.h"
#include "platform/canvas/Font.h"
#include "reports/editors/VNLayoutControls.h"
#include "reports/output/PdfPage.h"
#include "shell/forms/BaseDlgForm.h"

#include <array>
#include <optional>

class TPrinterSettingsForm;

class TLayoutEditorForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  bool Geaendert() const { return FGeaendert; }

protected:
  virtual TLayoutFile &Layout() const = 0;
  virtual std::optional<TPdfPage> ShownPage() const = 0;
  virtual void BuildMenus(TBuild &page) = 0; // above the area
  virtual void BuildArea() = 0;              // what scrolls, and its popups
  virtual void LoadLayout() = 0;             // shows what Layout() holds
  virtual void SaveLayout() = 0;             // aborts when nothing was saved
  virtual void ResetLayout();                // Layout() becomes what it was
  virtual void CheckLayout() {}              // warns, once it is shown, reset or saved
  virtual void UpdateMenu();
  virtual bool CanClose() { return AskForSaving(); }

  void BuildLayoutItems(TBuild &menu); // save, reset and the name
  void BuildClose(TBuild &menu);
  TBuild BuildPopup(TVNSubMenu *&popup, const char *name);
  void BuildFormatItems(TBuild &popup, const std::function<void(TTextFormat)> &set);
  void ShowFormat(int format, bool enabled = true);
  void ShowPopup(TVNSubMenu *popup, const QPoint &globalPos);

  void SetGeaendert(bool geaendert = true);
  bool AskForSaving(); // false: the user wanted to save, and it failed
  void ShowHint(const MLText &hint);
  bool EditPrinter(TPrinterSettingsForm &dialog, const TVNMenuItem *item);
  std::optional<TFont> AskForFont(const TFont &font);
  std::optional<QString> AskForText(const QString &text, const QString &caption);

  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void DoOK() override {}
  void reject() override;

  TVNLAyoutScroller *LayoutScroller;
  TVNMenuItem *miPost, *miCancel;
  TVNTextEdit *fld_LayoutName;

private:
  void Load();
  void miPostClick();
  void miCancelClick();

  bool FGeaendert = false;
  bool FPdfFollows = false; // the user chose no page for the PDF, so it gets the one that is shown
  TVNLabel *stf_Geaendert, *stf_Hint;
  TVNGroupbox *gb_Format = nullptr;
  std::array<TVNMenuItem *, 3> FFormatItems{}; // by TTextFormat
};
