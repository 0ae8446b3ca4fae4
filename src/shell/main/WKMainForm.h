#pragma once
// The base of the main window: it brings the program from its start to the point where the user can work
// (WKMainForm.cpp), builds the menus from their tables and runs their commands (WKMainFormMenus.cpp), keeps the open
// windows (WKMainFormFenster.cpp) and has the commands for settings and help (WKMainFormCfg.cpp).

#include "foundation/controls/Build.h"
#include "platform/windows/FormMessages.h"
#include "shell/forms/FensterListe.h"
#include "shell/main/MenuCommands.h"

class TMLTranslator;
class TTolvaAppCfg;
class TWindowForm;
class TWKMainFensterForm;

class TWKMainForm : public TFormMessageReceiver<QWidget>, public IFensterListe
{
  Q_OBJECT
public:
  TWKMainForm();
  ~TWKMainForm() override;
  // Called by CreateForm. The window is there at its end; when the program cannot run, a message said why, and it
  // aborts.
  void Init();
  bool OpenReportById(int reportId); // false: there is no such list

signals:
  void Closed(); // for good, and everything is stored

protected:
  // --- what a product says
  virtual void InitApp() = 0;         // its identity and its settings object
  virtual bool IsProduct() const = 0; // has the product's commands and classes, not the family's
  virtual void CreateWKDaten() = 0;   // for the last event of the settings
  virtual void TranslateTexts() {}

  // --- menus
  struct TMenuEntry {
    TCommand Command; // with the rules of its menu and group
    QString Menu, Group;
    TVNMenuItem *Item;
  };
  virtual void InitCommands();                                   // names the handlers
  virtual void BuildGroup(const QString & /*name*/, TBuild &) {} // what a group holds besides commands
  virtual void BuildMenuBar(TBuild &) {}                         // what stands before the menus
  virtual int MetRules() const = 0; // those of Cmd::ShownRules and EnabledRules that hold now
  virtual QString FormClass(const TMenuEntry &entry) const { return FormClassOf(entry.Command, IsProduct()); }
  virtual void CheckCommand(const TMenuEntry &) {} // aborts one that cannot run now
  virtual void UpdateMenu();
  // In place of what the table says; a handler that only does more calls OpenCommand itself.
  void OnCommand(const QString &name, const std::function<void(const TMenuEntry &)> &handler);
  bool OpenCommand(const TMenuEntry &entry); // true: a dialog ended with OK, or a window was created
  const TMenuEntry *FindCommand(const QString &name) const;
  void RunCommand(const QString &name); // as a click does; nothing when it is disabled

  // --- windows
  int OpenDlg(const QString &className, const TVNMenuItem *item, const QVariant &argument = {});
  bool OpenFenster(const QString &className, TVNMenuItem *item, Cmd::THow how, int reportId);
  QList<QPointer<TWindowForm>> OpenForms(const QString &className = {}) const; // opened by this name
  bool CloseAllFenster();                                                      // asks first

  bool IsWKOpen() const;
  virtual bool IsRemote(const QString &folder) const; // tests have no network drive
  void HandleFormMessage(TFormMessage &message) override;
  void closeEvent(QCloseEvent *event) override;
  void changeEvent(QEvent *event) override;

  std::unique_ptr<TTolvaAppCfg> FAppCfg;
  QColor BackgroundColor;
  bool Creating = true;

private:
  // --- start
  void BuildControls();
  void BuildLogo(TBuild page);
  void BuildStatusLine(TBuild status);
  void PlaceMainWindows();
  void ApplyLanguage();
  void CheckProgramFolders();
  void CheckProgramDate();
  [[noreturn]] void AbortStart(const QString &error);
  void FinishStart();

  // --- the open event
  void OpenLastWK();
  bool OpenWK(); // that of the settings, which forget it when it cannot be opened
  void ForgetWK();
  void FollowWK(bool reopen); // after a command that may have changed it
  void UpdateTitle();

  // --- menus
  void BuildMenu(TBuild &bar, const TMenu &menu);
  void BuildCommand(TBuild &group, TMenuEntry entry);
  bool HasRow(int rules) const;
  bool HasWindow(const TMenuEntry &entry) const;
  bool OpenImportDlg(const TMenuEntry &entry);

  // --- windows
  TWindowForm *CreateFenster(const QString &className, const TVNMenuItem *item, const QVariant &argument);
  bool OpenSendEMails(int reportId, QObject *source);
  bool CloseQuery();
  void SaveMainSettings();
  void ReadFavoriten();
  void OpenRecentWindows();
  void WriteFensterListe();
  void ChangeFensterItemCaption(QWidget *form, bool isReport, const QString &caption) override;
  void ChangeFensterItemStatus(QWidget *form, bool isReport, bool isMinimized) override;
  void RemoveFensterFromItems(QWidget *form, bool isReport) override;

  // --- settings and help
  void ChangeLanguage(const TMenuEntry &entry);
  void ChangeSettingsPath(const TMenuEntry &entry);
  void ChangeUI(const TMenuEntry &entry);
  void RestoreDemos(const TMenuEntry &entry);

  std::unique_ptr<TMLTranslator> FTranslator;
  QHash<QString, TMenuEntry> FCommands;
  QHash<QString, std::function<void(const TMenuEntry &)>> FHandlers;
  QList<std::pair<QWidget *, int>> FMenuParts; // menus and groups with their rules
  bool Closing = false;

  TWKMainFensterForm *FensterForm = nullptr;
  TVNMenuPanel *FormTitle, *fld_Logo, *fld_KeinWK;
  TVNMenuBar *mnHauptMenue;
  TVNImage *img_Logo;
  TVNLabel *fld_AppId, *FormTitleText, *fld_WKDatum, *lbl_Init;
  TVNStatusLine *MainStatusLine;
  TVNLabel *stf_ChipSystem, *stf_WKArt, *stf_WKVerz, *stf_IsRemote, *stf_CopyRight, *stf_AppDatum;
  TVNMenuSeparator *sep_ChipSystem, *sep_WKArt;
};
