#include "foundation/controls/VNFehlerHintPanel.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/CfgCipher.h"
#include "foundation/text/MLTranslator.h"
#include "kit/TestKit.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/windows/Abort.h"
#include "shell/main/TolvaMainForm.h"
#include "shell/settings/OLCfgSettingsPathForm.h"

namespace {

class StartTest : public TAppTest
{
public:
  StartTest() { LookForDialog(); }
  ~StartTest() override { CipherCfgFolders = false; }

  // What the user does in the dialogs, one step for each, in the order in which they open.
  using TStep = std::function<void(QDialog &)>;
  void WhenAsked(const QList<TStep> &steps) { FSteps = steps; }
  void TearDown() override
  {
    EXPECT_TRUE(FSteps.isEmpty()) << "a dialog did not come";
    TAppTest::TearDown();
  }

  static std::unique_ptr<QWidget> Start() { return std::unique_ptr<QWidget>(CreateForm<TTolvaMainForm>()); }
  static void Click(QDialog &dialog, const char *button)
  {
    QTest::mouseClick(dialog.findChild<QAbstractButton *>(button), Qt::LeftButton);
  }
  static void OK(QDialog &dialog) { Click(dialog, "btn_OK"); }
  static void SetVerz(QDialog &dialog, const char *field, const QString &folder)
  {
    dialog.findChild<QLineEdit *>(field)->setText(folder);
  }
  // The text at the faulty field after OK.
  static QString Fault(QDialog &dialog)
  {
    OK(dialog);
    for (const auto *hint : dialog.findChildren<TVNFehlerHintPanel *>())
      if (hint->IsFehler)
        return hint->text();
    return {};
  }

private:
  void LookForDialog()
  {
    auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    const bool isNew = dialog && !dialog->inherits("TWartebox") && dialog != FDone && dialog->isActiveWindow();
    if (isNew)
      FDone = dialog;
    QTimer::singleShot(1, &FLife, [this] { LookForDialog(); }); // also for a dialog that the step opens
    if (!isNew)
      return;
    if (FSteps.isEmpty())
      ADD_FAILURE() << "unexpected dialog: " << dialog->windowTitle().toStdString();
    else
      FSteps.takeFirst()(*dialog);
    if (FDone == dialog && dialog->isVisible()) {
      ADD_FAILURE() << "still open: " << dialog->windowTitle().toStdString();
      dialog->done(mrCancel);
    }
  }

  QList<TStep> FSteps;
  QPointer<QDialog> FDone;
  QObject FLife;
};

TEST_F(StartTest, TheFirstStartAsksForLanguageAndFolders)
{
  const QString events = Folder("Läufe");
  WhenAsked({[](QDialog &dialog) {
               dialog.findChild<TVNListbox *>("fld_Language")->setCurrentRow(0);
               OK(dialog);
             },
             [&](QDialog &dialog) {
               EXPECT_EQ(dialog.windowTitle(), "Bitte überprüfen Sie die Programm-Ordner!");
               QTest::keyClick(&dialog, Qt::Key_Escape);
               dialog.close();
               EXPECT_TRUE(dialog.isVisible()) << "only OK ends it";
               SetVerz(dialog, "fld_aktDatenVerz", events);
               OK(dialog);
             }});
  {
    const auto mainForm = Start();
    EXPECT_TRUE(mainForm->findChild<QWidget *>("mnHauptMenue")->isEnabled());
    EXPECT_EQ(mainForm->findChild<QAbstractButton *>("miExit")->text(), "Beenden");
    EXPECT_EQ(mainForm->windowTitle(), "Tolvaro  - kein Wettkampf ausgewählt -");
    EXPECT_EQ(QDir(events).entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList({"Demo1", "Demo2"}));
    TakePicture(*mainForm, "Hauptfenster");
    mainForm->close();
  }
  const auto again = Start(); // asks no more
  EXPECT_EQ(AppCfg->aktDatenVerz, events + "/");
  EXPECT_EQ(TMLTranslator::Current()->Language(), 2);
}

TEST_F(StartTest, LockedSettingsEndTheStart)
{
  {
    TTolvaAppCfg cfg;
    cfg.WriteAppSettingsVerz();
  }
  const QString settings = UserSettingsFolder();
  Script.Expect("Cfg");
  Script.Expect("Tolvaro V.12.1");
  {
    const TReadOnlyFolder locked(JoinPath(settings, "Cfg"));
    EXPECT_THROW(Start(), TAbort);
  }
  Start();
}

TEST_F(StartTest, FaultyFoldersAreMarked)
{
  TTolvaAppCfg cfg;
  const QString locked = Folder("Locked");
  const TReadOnlyFolder readOnly(locked);
  const struct {
    const char *Field;
    QString Folder, Fault;
  } cases[] = {
      {"fld_AppSettingsVerz", "", "Bitte waehlen Sie den Ordner fuer die Programm-Einstellungen aus!"},
      {"fld_aktDatenVerz", "", "Bitte waehlen Sie den Stamm-Ordner aus!"},
      {"fld_aktArchivDatenVerz", Folder() + "/none", "Ordner nicht gefunden"},
      {"fld_aktDatenVerz", ".", "Ordner nicht gefunden"},
      {"fld_AppSettingsVerz", locked, "Unzureichende Zugriffsrechte auf Programmeinstellungen:\r\n" + locked + "/"}};
  for (const auto &[field, folder, fault] : cases) {
    WhenAsked({[&](QDialog &dialog) {
      SetVerz(dialog, field, folder);
      EXPECT_EQ(Fault(dialog), fault);
      Click(dialog, "rb_VN");
      Click(dialog, "btn_Preset");
      OK(dialog);
    }});
    EXPECT_EQ(RunDlg<TOLCfgSettingsPathForm>(nullptr), mrOk);
  }
}

TEST_F(StartTest, SettingsOfANewFolderAreUsedOrReplaced)
{
  TTolvaAppCfg cfg;
  cfg.WriteAppSettingsVerz();
  cfg.ErgAnz = 1;
  cfg.WriteAppCfg();
  const auto change = [&](const QString &folder, const QList<TStep> &questions) {
    WhenAsked(QList<TStep>{[&](QDialog &dialog) {
                SetVerz(dialog, "fld_AppSettingsVerz", folder);
                OK(dialog);
                if (dialog.isVisible())
                  Click(dialog, "btn_Cancel");
              }} +
              questions);
    return RunDlg<TOLCfgSettingsPathForm>(nullptr);
  };
  const QString other = Folder("Other"), third = Folder("Third");
  Folder("Other/Cfg");
  TIniFile(JoinPath(other, "Cfg", QFileInfo(cfg.GetIniDateiName()).fileName())).WriteInteger("General", "ResultNum", 7);

  EXPECT_EQ(change(other, {[](QDialog &dialog) { Click(dialog, "btn_Cancel"); }}), mrCancel);
  EXPECT_EQ(cfg.ErgAnz, 1);
  EXPECT_EQ(change(other, {&OK}), mrOk);
  EXPECT_EQ(cfg.ErgAnz, 7);
  EXPECT_EQ(change(third, {}), mrOk); // an empty folder gets the current ones
  EXPECT_EQ(TTolvaAppCfg().ErgAnz, 7);
  cfg.ErgAnz = 8;
  EXPECT_EQ(change(other, {[](QDialog &dialog) {
                     Click(dialog, "fld_CopyCfg");
                     OK(dialog);
                   }}),
            mrOk);
  const TTolvaAppCfg moved;
  EXPECT_EQ(moved.AppSettingsVerz, other + "/");
  EXPECT_EQ(moved.ErgAnz, 8);
}

} // namespace
