#pragma once
// The main window: it brings the program from its start to the point where the user can work, holds the settings and
// the translation, and opens the windows of its menu commands.
//
// A product derives from it and says in InitApp what it is.

#include "platform/windows/FormMessages.h"
#include "shell/forms/BaseDlgForm.h"

class TMLTranslator;
class TTolvaAppCfg;

class TWKMainForm : public TFormMessageReceiver<QWidget>
{
  Q_OBJECT
public:
  TWKMainForm();
  ~TWKMainForm() override;
  // Called by CreateForm. The window is there at its end; when the program cannot run, a message said why, and it
  // aborts.
  void Init();

protected:
  virtual void InitApp() = 0; // the product's identity and its settings object
  virtual void UpdateTitle();
  virtual void SaveMainSettings();

  // Runs a dialog, which gets the picture of its menu item.
  template <class TForm> int OpenDlg(const TVNMenuItem *item)
  {
    const auto dialog = CreateDlg<TForm>(this);
    CopyFormIcon(item, &*dialog);
    return dialog->ShowModal();
  }

  void closeEvent(QCloseEvent *event) override;

  std::unique_ptr<TTolvaAppCfg> FAppCfg;
  QColor BackgroundColor;
  bool Creating = true;

private:
  void BuildControls();
  void BuildLogo(TBuild logo);
  void BuildCfgMenu(TBuild menu);
  void ApplyLanguage();
  void CheckProgramFolders();
  [[noreturn]] void AbortStart(const QString &error);

  void miCfgSettingsPathClick();
  void miCfgLanguageClick();
  void miCfgStdFormatClick();

  std::unique_ptr<TMLTranslator> FTranslator;

  TVNMenuBar *mnHauptMenue;
  TVNMenuItem *miCfg, *miCfgSettingsPath, *miCfgLanguage, *miCfgStdFormat, *miExit;
  TVNSubMenu *smCfg;
  TVNMenuPanel *fld_Logo;
  TVNLabel *fld_AppId;
  TVNStatusLine *MainStatusLine;
  TVNLabel *stf_WKVerz, *stf_IsRemote, *stf_CopyRight;
};
