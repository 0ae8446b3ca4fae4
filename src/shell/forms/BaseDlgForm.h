#pragma once
// The base of every dialog. A settings dialog is its controls, the settings they stand for, and what OK does:
//
//     void TOLCfgFormatForm::BuildControls(TBuild &page)
//     {
//       setWindowTitle("Anzeige-Formate");
//       HelpContext = 9030;
//       TBuild report = page.Panel("gb_Report", "Berichte");
//       report.Add(VN(fld_ReportStdNameLayout), "Namen");
//       Link(fld_ReportStdNameLayout, AppCfg->ReportStdNameLayout); // shown now, stored by OK
//     }
//     void TOLCfgFormatForm::DoOK() { AppCfg->WriteAppCfgStdFormat(); }
//
// and a window runs it with one line:
//
//     if (RunDlg<TOLCfgFormatForm>(this) == mrOk)
//       UpdateForm();
//
// or, when it sets or reads more:
//
//     const auto dialog = CreateDlg<TVNNummernForm>(this, 5, MLText("Anzahl:"), MLText("Belege"));
//     if (dialog->ShowModal() == mrOk)
//       Print(dialog->Nummer());
//
// Tables named by UseTable are open from DoInit to DoDestroy.
// The hooks in their order: BuildControls, DoBeforeInit, TranslateTexts, DoInit; shown: ArrangeControls, DoAfterShow;
// OK: EingabePruefen, DoOK, SetOKResult; closed: DoBeforeClose; gone: DoDestroy. An abort in a check or in DoOK leaves
// the dialog open.

#include "foundation/controls/Build.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/FormMessages.h"
#include "platform/windows/Forms.h"
#include "shell/forms/FormCore.h"
#include "shell/forms/GridLayouts.h"

#include <QDialog>

class TBaseDlgForm : public TFormMessageReceiver<QDialog>, public TFormCore
{
  Q_OBJECT
public:
  explicit TBaseDlgForm(QWidget *owner);
  void Init();        // called by CreateForm
  int ShowModal();    // mrOk or mrCancel
  void AlignWindow(); // beside its owner instead of over it; before it is shown
  void Destroy();     // called by TDlg

protected:
  virtual void BuildControls(TBuild &page) = 0; // and what DoBeforeInit could set
  virtual void DoInit() {}                      // fills the controls
  virtual void DoAfterShow() { ArrangeControls(); }
  virtual void EingabePruefen() {}
  virtual void DoOK() = 0;
  virtual void SetOKResult(); // closes the dialog; without it, it stays open

  void btn_OKClick();
  void ConfirmByRow(TGridView &view);          // Enter and a double click on a row are OK
  void ShowCancelAsClose(bool asClose = true); // where there is nothing to cancel

  // For a dialog with a grid: in DoInit, in DoAfterShow and in DoDestroy.
  void SaveOrgGridLayout(const TGrid &grid) const { GridLayouts.SaveOrg(grid, GetIniDateiName()); }
  void RestoreGridLayout(const TGrid &grid) { GridLayouts.Restore(grid, GetIniDateiName(), *this); }
  void SaveGridLayout(const TGrid &grid) const { GridLayouts.Save(grid, GetIniDateiName(), *this); }
  TGridLayouts GridLayouts;

  void done(int result) override;
  void reject() override;
  void showEvent(QShowEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  void HandleFormMessage(TFormMessage &message) override;

  TVNMenuPanel *FormTitle, *BottomPanel;
  TVNFormIcon *FormIcon;
  TVNMenuItem *miHilfe, *miCfg, *miView;
  TVNButton *btn_OK, *btn_Cancel;

  bool AllowResize = false, AllowResizeVerticalOnly = false; // by the user; the size is kept
  bool IsDarkLayer = true;                                   // over the owner while the dialog is open

private:
  void BuildFrame();
  void SetSizing();

  bool AlignedOK = false, IsIconLocked = false, IsAtWork = false;
};

// Holds a dialog from its creation to its end, which is also there when the owner closed meanwhile.
template <class TForm> class TDlg
{
public:
  explicit TDlg(TForm *form)
      : FForm(form)
  {
  }
  TDlg(TDlg &&other) noexcept
      : FForm(std::exchange(other.FForm, nullptr))
  {
  }
  ~TDlg()
  {
    if (FForm)
      FForm->Destroy();
    const std::unique_ptr<TForm> gone(FForm.data());
  }
  explicit operator bool() const { return FForm; }
  TForm *operator->() const { return FForm; }
  TForm &operator*() const { return *FForm; }

private:
  QPointer<TForm> FForm;
};

// When the dialog cannot be created, a message says so and the operation is aborted.
template <class TForm, class... TArgs> TDlg<TForm> CreateDlg(TArgs &&...args)
{
  return TDlg<TForm>(CreateForm<TForm>(std::forward<TArgs>(args)...));
}
template <class TForm, class... TArgs> int RunDlg(TArgs &&...args)
{
  return CreateDlg<TForm>(std::forward<TArgs>(args)...)->ShowModal();
}
// A dialog of a library further down the map, by its registered name; holds nothing when there is none of that name.
TDlg<TBaseDlgForm> CreateDlgByName(const QString &className, QWidget *owner, const QVariant &argument = {});
