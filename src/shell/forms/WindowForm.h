#pragma once
// What data windows and list windows share beyond TFormCore: they stay open beside the main window and stand in its
// window list; they have the row of view menus, formats of times and names, a stage, and a status line.
//
// Shown: RestoreLayout, CheckSliderSizes, ArrangeControls, DoAfterShow; on the screen: AfterVisible; closed:
// DoCloseQuery, DoBeforeClose, SaveLayout, WriteSettings, CloseDatabase, DoDestroy.

#include "foundation/controls/Build.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/SlidePanel.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNSpinEdit.h"
#include "platform/windows/FormMessages.h"
#include "platform/windows/Forms.h"
#include "shell/forms/FormCore.h"

class IFensterListe;
class TGridColumn;

class TWindowForm : public TFormMessageReceiver<QWidget>, public TFormCore
{
  Q_OBJECT
public:
  explicit TWindowForm(QWidget *owner);
  void ShowWindow(); // shows it in front and tells it that it is visible; a list then builds its report
  // At the end of the program: first all windows are asked, then all are closed.
  bool AgreesToClose();
  void CloseWithoutQuery();
  virtual bool IsReportInFensterListe() const { return false; } // among the lists, not among the work windows

  QString FormIniDateiName; // GetIniDateiName from the time when the window was created

  TVNMenuPanel *FormTitle;
  TVNFormIcon *FormIcon;
  TVNMenuItem *miAnsicht, *miFormate, *miHilfe;
  TVNSubMenu *smAnsicht, *smFormate;
  TVNGroupbox *gb_NameLayout, *gb_ZeitFormat;
  TVNNAmeLayoutCombo *fld_NameLayout;
  TVNWKZeitFormatCombo *fld_ZeitFormat;
  TVNWKZeitAbsCombo *fld_ZeitAbs;
  TVNMenuPanel *fld_MT; // holds the stage and is hidden
  TVNSpinEdit *fld_Etappe;
  TVNLabel *stf_Geaendert, *stf_Hint;

protected:
  // --- for the bases: the parts of the frame
  void BuildTitle(TBuild &form);
  virtual void BuildViewMenu(TBuild &parts) = 0;   // the check boxes of "Ansicht"
  virtual void BuildTitleMenus(TBuild &title) = 0; // between "Formate" and "Hilfe"
  void BuildEtappe(TBuild &menu);
  void BuildStatus(TBuild status);
  void ShowWith(TVNCheckbox *box, QWidget *part); // a slide panel also opens
  void ShowCaptionsWith(TVNCheckbox *box, QWidget *menuBar);
  static void LimitSlider(TVNSlidePanel *slider, int room); // at most three quarters of the room are a slider's

  // --- for the windows
  virtual void BuildCommands(TBuild &) {} // its own items in the menu bar, behind those of the base
  virtual void BuildSettings(TBuild &) {} // its own controls in the group box gb_Settings at the left
  virtual void InitStatusLine() {}
  virtual void DoAfterCreate() {}
  virtual void DoAfterShow() {}
  virtual void DoAfterVisible() {}
  virtual void DoCloseQuery(bool &canClose);

  // --- layouts
  virtual void RestoreLayout() = 0; // what the user made of it
  virtual void SaveLayout() = 0;
  virtual void CheckSliderSizes() = 0;
  virtual void AfterFirstShow(); // runs the hooks of showing
  virtual void AfterVisible() { DoAfterVisible(); }

  // --- formats of times and names
  struct TFormate {
    bool ZeitAbs;
    TWKZeitFormat ZeitFormat;
    int NameLayout;
  };
  virtual std::optional<TFormate> StdFormate() const = 0; // when the user wants the same in all windows of this kind
  virtual void ReadSettings();
  virtual void WriteSettings();
  virtual TGridColumn *FindWKZeitSpalte() { return nullptr; } // that shows competition times
  virtual void UpdateWKZeitSpalte();
  void SetWKZeitSpalteFormat(TGridColumn *column);
  void CheckEtappeFeld(); // shows the stage when the event has several
  void FinishEtappe();    // opens its tables when they were out of reach while it was changed; every refresh begins so

  virtual void WriteHint(const MLText &text);
  virtual void WriteGeaendert(const MLText &text);
  virtual void WriteCaption() { setWindowTitle(FormCaption); }
  void UpdateFensterItem(); // the window list follows the title
  virtual void FocusGrid() = 0;
  virtual void FocusForm(); // brings the window to the front

  void showEvent(QShowEvent *event) override;
  void closeEvent(QCloseEvent *event) override;
  void changeEvent(QEvent *event) override;
  void HandleFormMessage(TFormMessage &message) override;

  QString FormCaption; // translated
  bool Closing = false, DoingAfterVisible = false, CanCloseQuery = true;

private:
  void ZeitFormatChange();
  void fld_EtappeChange();
  IFensterListe *FensterListe() const; // null for a window of another owner than the main window

  QHash<TVNMenuItem *, QString> FMenuCaptions; // while they are hidden
  bool FWasShown = false, FWasClosed = false, FIsEtappeHalb = false;
};
