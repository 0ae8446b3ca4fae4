#pragma once
// A test of the running program: a user who has started it before, and whose last event is a demo.
//
//     Start();                    // or Start<TZRMainForm>() for the commands that the product hides
//     Run("miMldTeilnehmer");     // a menu command
//     Forms().first()->...        // the open work windows and lists, the oldest first

#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/CfgCipher.h"
#include "kit/DemoTest.h"
#include "kit/DialogKit.h"
#include "shell/main/TolvaMainForm.h"

class TMainTest : public TDemoTest
{
protected:
  using TDemoTest::TDemoTest;
  enum { Deutsch = 2, English };

  void SetUp() override
  {
    TDemoTest::SetUp();
    AppCfg->Sprache = Deutsch;
    AppCfg->WriteAppSettingsVerz();
  }
  void TearDown() override
  {
    Main.reset();
    CipherCfgFolders = false;
    TDemoTest::TearDown();
  }

  // A running program is ended first. The event is marked as one of the window's program.
  template <class TForm = TTolvaMainForm> void Start()
  {
    Quit();
    if (IsDataFolder(EventFolder())) {
      TTable wkCfg(EventFolder(), "WKCfg");
      wkCfg.Open();
      wkCfg.Edit();
      wkCfg.Set("WKApp", std::is_base_of_v<TTolvaMainForm, TForm> ? "Tolva" : "ZR");
      wkCfg.Post();
    }
    Main.reset(CreateForm<TForm>());
    QCoreApplication::processEvents(); // the windows of the last run
  }
  void Quit()
  {
    EXPECT_TRUE(!Main || Main->close());
    Main.reset();
  }

  QAbstractButton *Item(const QString &name) const { return Control<QAbstractButton>(*Main, name); }
  void Run(const QString &command) const
  {
    EXPECT_TRUE(Item(command)->isEnabled()) << command;
    Item(command)->click();
  }
  // Runs the command, types into its dialog and presses OK.
  void RunDialog(const QString &command, const TDialogInput &input = {}) const
  {
    ConfirmNextDialog(input);
    Run(command);
  }
  QList<TWindowForm *> Forms() const
  {
    QList<TWindowForm *> forms = Main->findChildren<TWindowForm *>();
    forms.removeIf([](const TWindowForm *form) { return form->isHidden(); });
    return forms;
  }

  std::unique_ptr<TWKMainForm> Main;
};
