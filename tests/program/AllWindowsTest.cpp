// Every registered window and dialog opens on a demo event without a message, fits a small screen and closes again: by
// its menu command where it has one, else by its report id, else by its name. A new window is covered as soon as it is
// registered. Closed again, none of them takes back what another computer has changed meanwhile. With
// TEST_PICTURES=folder the pictures are left there; WINDOWS=pattern opens only classes that match it.

#include "Kollege.h"
#include "kit/DemoArchiv.h"
#include "kit/ListKit.h"
#include "kit/MainTest.h"
#include "kit/RennenTest.h"
#include "online/WebTest.h"
#include "platform/windows/QuietMessages.h"
#include "platform/windows/ScreenRoom.h"
#include "shell/forms/BaseDlgForm.h"
#include "simulator/SimStation.h"

namespace {

// What a window rightly says or asks when it is opened here, by class: a part of the native text, and the answer.
const QMultiHash<QString, std::pair<QString, int>> Messages = {
    {"TTolvaMldDirektForm", {"Soll das Archiv gleich mit geoeffnet werden?", mrNo}},
    {"TTolvaZielChipsLesenIdForm", {"Chips einlesen - Registration", mrNo}}, // offers to use start punches
    {"TZRZielChipsLesenIdForm", {"Chips einlesen - Registration", mrNo}},
    {"TZRStlOrganisationBahnForm", {"Fuer einige Kategorien wurden keine Vakantplaetze definiert.", mrOk}},
    {"TTolvaStlOrganisationBahnForm", {"Fuer einige Kategorien wurden keine Vakantplaetze definiert.", mrOk}},
    {"TZRStlErstellenKatForm", {"Einige Teilnehmer haben bereits Zielzeiten.", mrOk}},
    {"TZRStlErstellenBahnForm", {"Einige Teilnehmer haben bereits Zielzeiten.", mrOk}},
    {"TZRStlOrganisationClubForm",
     {"Diese Funktion ist nur sinnvoll, falls Sie fuer die Startlisten-Organisation Zeitbloecke verwenden.", mrOk}},
    {"TZRArchivWKUpdateForm", {"Bitte ueberpruefen Sie die Vereinszuordnungen!", mrOk}},
    {"TZRSpDisplayForm", {"Datei nicht gefunden", mrOk}}, // the library of the scoreboard
    {"TZRRptArchivKatKopierenForm", {"Die Kategorien im aktuellen Wettkampf werden jetzt ueberschrieben.", mrYes}},
    {"TZRRptArchivClubKopierenForm", {"Die Vereine im aktuellen Wettkampf werden jetzt ueberschrieben.", mrYes}},
};

// Windows that cannot be without what their caller hands them; their own tests open them.
const QStringList NeedACaller = {"TOLRptSendEMailsForm", "TVNLabelEditorForm", "TVNReportEditorForm"};

// The parameter is the language. Windows are opened through Try, which inspects and closes them; a
// modal dialog blocks Try, so the timer inspects and cancels it meanwhile. The sets gather over
// all events of a test what was tried, so that the rest can be opened by name at the end.
class AllWindowsTest : public TRennen<TMainTest>, public testing::WithParamInterface<int>
{
protected:
  // Stored in the event as 0 and 1, so the order matters.
  enum { Emit, SportIdent }; // chip systems

  void SetUp() override
  {
    TMainTest::SetUp();
    AppCfg->Sprache = GetParam();
    OpenDemo(Score);
    ChooseDemoArchiv(Folder("Archiv"));
    // Runs during the whole test. Without it the first modal dialog would wait for a user and Try
    // would never get back.
    QObject::connect(&FWatch, &QTimer::timeout, [this] { CancelDialog(); });
    FWatch.start(1);
  }

  template <class TForm> void StartWith(const std::function<void()> &openEvent)
  {
    // The main window is closed before the event is changed and is started anew on it, so that its
    // commands are enabled or grey according to this event.
    Quit();
    openEvent();
    Start<TForm>();
    for (const TCommand &command : AllCommands()) {
      const auto *item = Main->findChild<QAbstractButton *>(command.Name);
      if (!item || FormClassOf(command, std::is_same_v<TForm, TTolvaMainForm>).isEmpty() || command.How == Cmd::Own)
        continue;
      // The class of the main window belongs to the name, because the same command may be grey in
      // one program and enabled in the other.
      const QString name = Main->metaObject()->className() + QString(".") + command.Name;
      // A disabled command counts as grey only if its menu would show it; one that is hidden for
      // this event is not held against it.
      if (item->isEnabled())
        FEnabled += name;
      else if (IsShown(item))
        FGrey += name;
    }
  }

  template <class TForm> void OpenByMenus(const std::function<void()> &openEvent)
  {
    constexpr bool isProduct = std::is_same_v<TForm, TTolvaMainForm>;
    StartWith<TForm>(openEvent);
    // These switches are pressed before the commands are run, so that the lists of an event with
    // stages open for all stages.
    if (WKDaten->IsMTWK())
      for (auto *alle : Main->findChildren<QAbstractButton *>(QRegularExpression("RptAlleEtappen$")))
        alle->click();
    for (const TCommand &command : AllCommands()) {
      const auto *item = Main->findChild<QAbstractButton *>(command.Name);
      const QString className = FormClassOf(command, isProduct);
      // This command can be enabled in an event without teams too, and is then not opened.
      const bool needsTeams = command.Name == QString("miRptZielTeamStempelDiff") && !WKDaten->IsTeamWK();
      if (!item || className.isEmpty() || command.How == Cmd::Own)
        continue;
      if (item->isEnabled() && !needsTeams)
        Try(className, command.ReportId, [&] { Run(command.Name); });
    }
    // Reports are opened by id if their item exists in this main window. Those that a command has
    // opened above are not repeated, since Try knows class and report id together.
    for (const TReportDef &report : ReportDefs())
      if (Main->findChild<QAbstractButton *>(report.Item))
        Try(FormClassOf(report, isProduct), report.ReportId, [&] { Main->OpenReportById(report.ReportId); });
  }

  void OpenStages()
  {
    OpenRennen();
    WKDaten->MitJagdstart = true;
    WKDaten->WriteWKCfg();
    AssignToAll();
  }

  bool LosesDrive = false; // while the stage of a window is changed

  void OpenTheMenus()
  {
    Start();
    // Inspect names its picture by FName, which otherwise only Try sets.
    FName = "Main";
    Inspect(*Main);
    for (const TMenu &menu : MainMenus()) {
      auto *item = Main->findChild<QAbstractButton *>(menu.Name);
      if (menu.Groups.isEmpty() || !item || !item->isVisible())
        continue;
      Click(item);
      QWidget *subMenu = Control<QWidget>(*Main, menu.SubMenu);
      TakePicture(*subMenu, Prefix() + menu.SubMenu);
      // The menu keeps its size under boundedTo only if it is neither wider nor higher than the
      // free part of the screen.
      EXPECT_EQ(subMenu->size(), subMenu->size().boundedTo(subMenu->screen()->availableSize())) << menu.SubMenu;
      // Closes the menu again before the next one is clicked.
      QTest::keyClick(subMenu, Qt::Key_Escape);
    }
  }

  void OpenTheRest()
  {
    // Must come after all events: a command that is grey in one and enabled in another drops out
    // of the difference, and only those that were grey wherever they were shown remain.
    EXPECT_EQ((FGrey - FEnabled).values().join(' '), "") << "no event enables these commands";
    Quit();
    OpenDemo(Score);
    Start();
    // FClasses also holds the windows that came up under another class than the command names, so
    // these are not opened a second time.
    for (const QString &className : RegisteredForms())
      if (!FClasses.contains(className) && !NeedACaller.contains(className))
        Try(className, 0, [&] { OpenByName(className); });
  }

private:
  // In its menu, when that is open.
  static bool IsShown(const QWidget *item)
  {
    // Walks up from the button to its submenu and stops at a hidden widget on the way. isVisible
    // would not do, as it is false for everything in a menu that is closed.
    return qobject_cast<const TVNSubMenu *>(item) || (!item->isHidden() && IsShown(item->parentWidget()));
  }
  static QString Prefix() { return GetParam() == Deutsch ? "de_" : "en_"; }

  void OpenByName(const QString &className)
  {
    // The report id is taken from a list command of the same class, where MT in the name is left
    // out: TZRWKBearbeitenMTForm would be compared as TZRWKBearbeitenForm. Without a match the
    // argument stays an invalid QVariant.
    QVariant reportId;
    for (const TCommand &command : AllCommands())
      if (command.How == Cmd::List && command.ReportId &&
          QString(className).remove("MT") == FormClassOf(command, className.startsWith("TTolva")))
        reportId = command.ReportId;
    QWidget *form = CreateFormByName(className, Main.get(), reportId);
    // A window is shown and inspected by Try afterwards. A dialog is run modally and inspected by
    // the timer. Whatever is neither is inspected here and deleted at once.
    if (auto *window = qobject_cast<TWindowForm *>(form))
      window->ShowWindow();
    else if (auto *dialog = qobject_cast<TBaseDlgForm *>(form))
      TDlg(dialog)->ShowModal();
    else
      Inspect(*std::unique_ptr<QWidget>(form));
  }

  void Try(const QString &className, int reportId, const std::function<void()> &open)
  {
    // The name is the key of what has been tried: class, report id and, in an event with stages, a
    // suffix, as in TZRRptMldMeldungenKategorienForm_2010004_stages. So a list is opened once for
    // each of its reports, and again with stages.
    QString name = reportId ? className + "_" + QString::number(reportId) : className;
    if (WKDaten && WKDaten->IsMTWK())
      name += "_stages";
    // Without the variable the pattern is empty and matches each class.
    if (!IsFormRegistered(className) || FTried.contains(name) ||
        !className.contains(QRegularExpression(qEnvironmentVariable("WINDOWS"))))
      return;
    SCOPED_TRACE(name.toStdString());
    // FName is set first and then added to the set; the pictures taken while the window opens
    // already need it.
    FTried += FName = name;
    FClasses += className;
    FShown = 0;
    // What a window says comes while it opens, so the answers have to be in the script before
    // that. A class may have several.
    for (const auto &[text, answer] : Messages.values(className))
      Script.Expect(MLTranslate(text), answer);
    if (LosesDrive && className == "TZRMldDirektForm") // the first one to ask
      Script.Expect(MLTranslate("Soll das Archiv gleich mit geoeffnet werden?"), mrNo);
    ExpectImport(Script, className);
    ExpectLesestation(Script, className);
    EXPECT_TRUE(RunGuarded(open));
    for (TWindowForm *form : Forms()) {
      // Both the class asked for and the one that really came up are noted as opened.
      FClasses += 'T' + form->objectName(); // of all stages it is another one than the command names
      Inspect(*form);
      if (LosesDrive)
        ChangeStageWithoutDrive(*form);
      ExpectClosing(Script, form->metaObject()->className());
      // With the drive taken away, the check against another computer's changes is left out; the
      // window is only closed.
      if (LosesDrive) {
        EXPECT_TRUE(CloseWindow(QPointer(form)));
        continue;
      }
      // The settings are changed while the window is open and compared after it has closed. If it
      // stored what it read on opening, the values of the other computer would be lost and the
      // comparison would fail. The change is then undone for the next window.
      const auto fremd = FKollege.AendereAlles();
      EXPECT_TRUE(CloseWindow(QPointer(form)));
      EXPECT_EQ(TKollege::Einstellungen(), fremd);
      FKollege.NimmZurueck();
    }
    // Inspect does the counting, so a dialog that the timer has already cancelled counts as opened
    // too.
    EXPECT_GT(FShown, 0) << "nothing was opened";
    EXPECT_EQ(Script.Failures().join("\n"), "");
    // What one window leaves in the script must not count for the next.
    Script.Clear();
  }

  // The event is out of reach while the user changes the stage: the window stays on the old one and can be used.
  static void ChangeStageWithoutDrive(const TWindowForm &form)
  {
    const TVNSpinEdit &field = *form.fld_Etappe;
    // Only a window whose stage the user could change now is tested.
    if (!field.isVisible() || !field.isEnabled())
      return;
    const int etappe = field.Value();
    // Runs a step without showing its messages and answers their texts in one string.
    const auto messages = [](const std::function<void()> &step) {
      const TQuietMessages quiet;
      step();
      return quiet.Texts.join(' ');
    };
    // Goes from stage 1 to 2 and from any other to 1. The number is the one from before the first
    // attempt, so both attempts aim at the same stage.
    const auto change = [&] { form.fld_Etappe->SetValue(etappe == 1 ? 2 : 1); };
    const QString event = WKDaten->aktWKVerz, away = event + "_away", closed = "ist nicht geoeffnet";
    // Renaming the folder of the event has the effect of a drive that is gone. It is renamed back
    // below, before the same change is tried again and has to succeed.
    ASSERT_TRUE(QDir().rename(event, away));
    EXPECT_TRUE(messages(change).contains(MLTranslate("Laufwerk nicht bereit")));
    EXPECT_EQ(field.Value(), etappe);
    // Without the folder these buttons may complain, but not that a table is closed: the failed
    // change must leave the window with its old stage in use.
    for (const char *name : {"miInsert", "miCancel", "miRefresh"})
      if (auto *item = form.findChild<QAbstractButton *>(name); item && item->isVisible())
        EXPECT_FALSE(messages([&] { item->click(); }).contains(closed)) << name;
    ASSERT_TRUE(QDir().rename(away, event));
    const QString notes = messages(change); // of the new stage
    for (const QString &fault : {closed, MLTranslate("Laufwerk nicht bereit")})
      EXPECT_FALSE(notes.contains(fault)) << notes;
    EXPECT_NE(field.Value(), etappe);
  }

  void Inspect(QWidget &form)
  {
    // The first picture of a name has no number. The counter is raised before it is read again, so
    // the second one ends in _2.
    const QString more = FShown++ ? "_" + QString::number(FShown) : "";
    TakePicture(form, Prefix() + FName + more);
    // Takes the larger of the actual and the least size, at the place where the window stands. It
    // must lie wholly in the room, so a small window too far to the right fails as well.
    const QRect place(form.pos(), form.minimumSizeHint().expandedTo(form.size()));
    EXPECT_TRUE(RoomForWindows(*form.screen()).contains(place))
        << "needs " << place.width() << " x " << place.height() << " at " << place.x() << ", " << place.y();
    EXPECT_FALSE(form.windowTitle().isEmpty());
    EXPECT_TRUE(QTest::qWaitFor([&] { return CutCaptions(form).isEmpty(); }, 20'000)) // a new text gets its room later
        << CutCaptions(form).join(", ").toStdString();
    ExpectHelp(form);
  }

  // The captions that have less room than they need.
  static QStringList CutCaptions(const QWidget &form)
  {
    constexpr int HeaderPadding = 10, SortMark = 12;
    QStringList cut;
    for (const auto *button : form.findChildren<QAbstractButton *>())
      if (button->isVisible() && button->width() < button->minimumSizeHint().width())
        cut += button->text();
    // A label that wraps its words can grow in height instead, so its width is not checked.
    for (const auto *label : form.findChildren<QLabel *>())
      if (label->isVisible() && !label->wordWrap() && label->width() < label->minimumSizeHint().width())
        cut += label->text();
    // A grid that is not visible yields no columns. Each line of a caption is measured by itself,
    // as the longest one decides.
    for (const auto *view : form.findChildren<TGridView *>())
      for (const TGridColumn *column : view->isVisible() ? view->VisibleColumns() : QList<TGridColumn *>())
        for (const QString &line : column->Caption().split('\n'))
          if (column->Width() < view->fontMetrics().horizontalAdvance(line) + HeaderPadding +
                                    (column->Sort() == TGridSort::None ? 0 : SortMark))
            cut += view->objectName() + ": " + line;
    cut.removeAll(QString()); // only a picture
    return cut;
  }

  // Only a dialog may be without help; it then has no button for it.
  static void ExpectHelp(QWidget &form)
  {
    const auto *core = dynamic_cast<TFormCore *>(&form);
    // A window that is no dialog is not excused by a help context of 0; the handbook would need a
    // page for it.
    if (!core || (core->HelpContext == 0 && qobject_cast<QDialog *>(&form)))
      return;
    EXPECT_TRUE(QFileInfo(AppCfg->HelpFile).dir().exists(QString::number(core->HelpContext) + ".html"))
        << "the handbook has no anchor " << core->HelpContext;
  }

  void CancelDialog()
  {
    // Inspect waits for captions and lets events run meanwhile, so the dialog may be gone when it
    // returns; the QPointer is then null and done is not called.
    const QPointer dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    if (!dialog || dialog->inherits("TWartebox"))
      return;
    Inspect(*dialog);
    if (dialog)
      dialog->done(mrCancel);
  }

  TKollege FKollege;
  TSimStation FStation; // for the windows that start one
  QTimer FWatch;
  // FTried holds the names that Try builds, FClasses plain class names, FEnabled and FGrey the
  // commands with the class of their main window.
  QSet<QString> FTried, FClasses, FEnabled, FGrey;
  QString FName;
  // Set back by Try for each window.
  int FShown = 0;
};

TEST_P(AllWindowsTest, OpenWithoutAMessage)
{
  OpenTheMenus();
  const auto open = [this](TDemo demo, int chipSystem) {
    // The event is opened later, from StartWith, when the main window is closed. Demo and chip
    // system are therefore captured by value.
    return [=, this] {
      OpenDemo(demo);
      WKDaten->ChipSystem = chipSystem;
      WKDaten->WriteWKCfg();
      AssignToAll();
    };
  };
  OpenByMenus<TTolvaMainForm>(open(Score, SportIdent));
  OpenByMenus<TTolvaMainForm>(open(Rogaine, Emit));
  OpenByMenus<TZRMainForm>(open(Score, SportIdent));
  OpenByMenus<TZRMainForm>([this] { OpenStages(); }); // with the lists of all stages
  // Opens no windows, but notes which commands this event enables, for the check in OpenTheRest.
  StartWith<TZRMainForm>(open(Rogaine, Emit));
  OpenTheRest();
}

// The same for those that store when they are confirmed.
TEST_F(TDemoTest, AConfirmedDialogTakesBackNothing)
{
  TKollege kollege;
  WKDaten->EtappeName[1] = "Samstag";
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 99;
  WKDaten->WriteWKCfg();
  const QString datei = JoinPath(Folder("Import"), "m.csv");
  WriteFileAtomic(datei, "Tolva0001_V12;\n");
  for (const QString name : {"TZRSICfgForm", "TZREmitCfgForm", "TOLMldStgCfgForm", "TTolvaWKBearbeitenForm",
                             "TZRWKBearbeitenForm", "TZRWKBearbeitenMTForm", "TZRMldImportForm"}) {
    SCOPED_TRACE(name.toStdString());
    // Has to be set before ShowModal, which returns only when the dialog is closed. The foreign
    // change falls between opening and OK, the time in which what the dialog has read grows old.
    OnNextDialog([&](QWidget &dialog) {
      // Only a dialog with a field for a file name gets one.
      if (auto *feld = dialog.findChild<QLineEdit *>("fld_Dateiname"))
        feld->setText(datei);
      const auto fremd = kollege.AendereAlles();
      Click(Control<QWidget>(dialog, "btn_OK"));
      EXPECT_EQ(TKollege::Einstellungen(), fremd);
    });
    const QVariant argument = name == "TZRMldImportForm" ? QVariant("002010015") : QVariant();
    // mrOk shows that the dialog was really confirmed; one that refused its input would prove
    // nothing about storing.
    EXPECT_EQ(CreateDlgByName(name, nullptr, argument)->ShowModal(), mrOk);
    kollege.NimmZurueck();
  }
}

TEST_P(AllWindowsTest, AWindowKeepsItsStageWhileTheDriveIsAway)
{
  if (GetParam() != Deutsch)
    GTEST_SKIP() << "it is the same in each language";
  // Try reads this flag, so it is set before the first window opens. The event has stages because
  // the test needs a second one to change to.
  LosesDrive = true;
  OpenByMenus<TZRMainForm>([this] { OpenStages(); });
}

// The values are those of the language setting; the second argument only turns them into readable
// test names.
INSTANTIATE_TEST_SUITE_P(Language, AllWindowsTest, testing::Values(2, 3),
                         [](const auto &info) { return info.param == 2 ? "Deutsch" : "English"; });

} // namespace
