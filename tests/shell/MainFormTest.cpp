#include "StandIns.h"
#include "foundation/controls/FensterMenuItem.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslate.h"
#include "kit/MainTest.h"
#include "platform/files/IniFile.h"
#include "shell/main/ProgramStart.h"
#include "shell/main/WebDienst.h"

namespace {

// These are the class names that commands ask for. A command whose window is absent from this list
// is disabled, as the test of miMldElite shows.
const TFormRegistration<TStandInWindow>
    Windows({"TTolvaMldTeilnehmerForm", "TTolvaBahnBahnenForm", "TTolvaRptStlKategorienForm", "TZRRptStlKategorienForm",
             "TZRRptStlKategorienMTForm", "TTolvaRptErgKategorienForm", "TZRRptMldImportForm",
             "TTolvaZielChipsLesenIdForm", "TTolvaRptZielTeamStempelDiffForm", "TZRRptOResultsUploadStlForm",
             "TOLRptSendEMailsForm", "TTolvaRptErgLiveKategorienForm", "TZRRptZielChipsCodeKontrolleForm"});
const TFormRegistration<TStandInDialog> Dialogs({"TZRMldImportForm"});

// The registered function returns this afresh at each query, so a test changes the state of the
// service by assigning to it. The value outlives the test that set it.
TWebDienstStatus OResults;
const TWebDienstRegistration Dienst("mpOResults", [](const QString &) { return OResults; });

void OK(QWidget &dialog)
{
  Click(Control<QWidget>(dialog, "btn_OK"));
}

class MainFormTest : public TMainTest
{
protected:
  QList<TVNFensterMenuItem *> Entries(const QString &group) const
  {
    return Control<QWidget>(*Main, group)->findChildren<TVNFensterMenuItem *>();
  }
  // Asks for isHidden and not isVisible, because a part inside a closed menu is not visible
  // although it has not been hidden itself. A name that does not exist counts as not shown.
  bool IsShown(const QString &name) const
  {
    const auto *part = Main->findChild<QWidget *>(name);
    return part && !part->isHidden();
  }
  TStandInWindow *StandIn(int index) const { return static_cast<TStandInWindow *>(Forms().at(index)); }
  QString Demo(int number) const { return AppCfg->aktDatenVerz + "Demo" + QString::number(number); }
};

TEST_F(MainFormTest, TheTablesAreConsistent)
{
  // Commands and reports refer to each other by name and number, so the tables are checked in both
  // directions: an import needs the report it opens, and a report needs its menu item.
  QSet<QString> names;
  for (const TCommand &command : AllCommands()) {
    EXPECT_FALSE(names.contains(command.Name)) << command.Name;
    names += command.Name;
    EXPECT_TRUE(command.How != Cmd::Import || FindReportDef(command.ReportId)) << command.Name;
  }
  for (const TReportDef &report : ReportDefs())
    EXPECT_TRUE(names.contains(report.Item)) << report.ReportId;
}

TEST_F(MainFormTest, TheMenusFollowTheEvent)
{
  Start();
  EXPECT_EQ(Main->windowTitle(), "Demo Score-OL Eichenbrück  -  Tolvaro");
  EXPECT_TRUE(Item("miZielChipsLesenId")->isEnabled());
  EXPECT_FALSE(Item("miMldElite")->isEnabled()) << "its window is not registered";
  EXPECT_TRUE(IsShown("miZielSIStationenAuswerten"));
  for (const char *name : {"smbErgRogaine", "miMldRptCheckTeams", "miRptZielchipsEmit99", "fld_MT", "miWeb"})
    EXPECT_FALSE(IsShown(name)) << name;
  // The message takes the place of the list, so no window may be open afterwards.
  Script.Expect("Keine maximale Stempel-Differenz");
  Run("miRptZielTeamStempelDiff");
  EXPECT_TRUE(Forms().isEmpty());
  for (const TMenu &menu : MainMenus())
    if (*menu.SubMenu && IsShown(menu.Name)) {
      Run(menu.Name);
      TakePicture(*Main, menu.Name);
      const auto *subMenu = Control<TVNSubMenu>(*Main, menu.SubMenu);
      // The submenu has to be at least as wide as its content, or entries would be cut off at the
      // side.
      EXPECT_GE(subMenu->width(), subMenu->findChild<QScrollArea *>()->widget()->sizeHint().width()) << menu.Name;
    }

  Quit();
  OpenDemo(Rogaine);
  Start();
  EXPECT_TRUE(IsShown("smbErgRogaine") && IsShown("miMldRptCheckTeams"));
  EXPECT_FALSE(Item("miZielChipsLesenId")->isEnabled());
}

TEST_F(MainFormTest, ALastEventThatCannotBeOpenedIsForgotten)
{
  // The event is let go before one of its tables is deleted.
  WKDaten.reset();
  DeleteTable(EventFolder(), "Kat");
  // The first folder does not exist, the second exists but lacks a table. The two bring different
  // messages and the same end: no event is open and the stored path is empty.
  for (const QString &folder : {Folder() + "/gone/", WithSlash(EventFolder())}) {
    AppCfg->LAstWKVerz = folder;
    if (FolderExists(folder))
      Script.Expect("Kat").Expect("sind nicht vollst");
    else
      Script.Expect("Zuletzt bearbeiteter Wettkampf wurde nicht gefunden:\r\n" + folder);
    Start();
    EXPECT_FALSE(WKDaten);
    EXPECT_EQ(TTolvaAppCfg().LAstWKVerz, "");
    EXPECT_FALSE(Item("miMld")->isEnabled() || Item("miMldTeilnehmer")->isEnabled());
    EXPECT_TRUE(Item("miWK")->isEnabled() && IsShown("fld_KeinWK"));
  }
}

TEST_F(MainFormTest, WithoutItsNetworkFolderTheProgramStartsLocally)
{
  class TWithServer : public TTolvaMainForm
  {
    // Makes a made-up path count as a network folder, so the test needs no server.
    bool IsRemote(const QString &folder) const override { return folder.startsWith("/server"); }
  };
  AppCfg->LAstDatenVerzLokal = WithSlash(Folder("Local"));
  // First there is a local event to fall back on, then none. In the second case the lost event on
  // the server is reported too, and the program starts without an event.
  for (const QString &local : {WithSlash(EventFolder()), QString()}) {
    AppCfg->aktDatenVerz = "/server/";
    AppCfg->LAstWKVerz = "/server/Lauf/";
    AppCfg->LAstWKVerzLokal = local;
    Script.Expect("auf den lokalen Betrieb");
    if (local.isEmpty())
      Script.Expect("nicht gefunden:\r\n/server/Lauf/");
    Start<TWithServer>();
    EXPECT_EQ(AppCfg->aktDatenVerz, AppCfg->LAstDatenVerzLokal);
    EXPECT_EQ(AppCfg->LAstWKVerz, local);
    EXPECT_EQ(Item("miMld")->isEnabled(), !local.isEmpty());
  }
}

TEST_F(MainFormTest, WorkWindowsOpenOnceAndListsEachTime)
{
  Start();
  Run("miMldTeilnehmer");
  Forms()[0]->showMinimized();
  EXPECT_TRUE(Entries("fld_OpenWorks")[0]->btnForm->IsHighlightLink());
  // The second miMldTeilnehmer brings back the minimised window instead of opening another. The
  // start list opens twice, which with the split list makes three reports.
  for (const char *command : {"miMldTeilnehmer", "miRptStlKategorien", "miRptStlKategorien", "miRptErgKatSplit"})
    Run(command);
  EXPECT_FALSE(Forms()[0]->isMinimized());
  EXPECT_EQ(Entries("fld_OpenWorks").size(), 1);
  EXPECT_EQ(Entries("fld_OpenReports").size(), 3);
  EXPECT_EQ(Forms().last()->FormArgument, 5500004);

  // Index 0 is the work window, 1 and 2 are the start lists and 3 is the split list. One list
  // refuses to close, so one report and two windows remain.
  StandIn(2)->Refuses = true;
  Item("miCloseReportForms")->click();
  EXPECT_EQ(Entries("fld_OpenReports").size(), 1);
  EXPECT_EQ(Forms().size(), 2);
  // The list that refused has moved from index 2 to 1, since the one before it is closed. It must
  // agree now, so that the main window can close later.
  StandIn(1)->Refuses = false;
}

TEST_F(MainFormTest, AnImportClosesAllWindowsAndOpensItsReport)
{
  Start();
  Run("miMldTeilnehmer");
  // A QPointer becomes null when its window is deleted, so it can be asked safely after the
  // windows are closed.
  const QPointer work = StandIn(0);
  // The first answer cancels. The second agrees, but then the work window refuses, and the import
  // must not begin.
  Script.Expect("alle Fenster geschlossen", mrCancel).Expect("alle Fenster geschlossen");
  Run("miMldImport");
  work->Refuses = true;
  Run("miMldImport");
  ASSERT_TRUE(work && work->isVisible());

  work->Refuses = false;
  Script.Expect("alle Fenster geschlossen");
  OnNextDialog([&](QWidget &dialog) {
    // The work window is already gone when the import dialog appears. The dialog gets the report
    // number as text with leading zeros, the report gets it as a number.
    EXPECT_FALSE(work);
    EXPECT_EQ(static_cast<TStandInDialog &>(dialog).FormArgument, "002010015");
    OK(dialog);
  });
  Run("miMldImport");
  ASSERT_EQ(Forms().size(), 1);
  EXPECT_EQ(Forms()[0]->FormArgument, 2010015);
}

TEST_F(MainFormTest, WindowsAskForLists)
{
  Start();
  // Sends the request as another window would. It returns the last window, which is an older one
  // if the request opened none.
  const auto ask = [this](int reportId) {
    SendFormMessage(Main.get(), TFormMsg::OpenReport, reportId);
    return QPointer(Forms().last());
  };
  const auto import = ask(2010015), check = ask(5070005);
  EXPECT_NE(ask(5070005), check) << "a check list is built anew";
  ask(2010015);
  // The import report was reused and the new check list took the place of the old one, so four
  // requests leave two windows.
  EXPECT_EQ(Forms().size(), 2);
  Script.Expect("Bericht: 1234567").Expect("E-Mails verschicken: 2010015");
  ask(1234567);
  SendFormMessage(Main.get(), TFormMsg::EMailReport, 2010015, import);
  // This number can be mailed, and the mail window receives the asking window as its argument. It
  // does not count among the lists.
  SendFormMessage(Main.get(), TFormMsg::EMailReport, 2010203, import);
  EXPECT_EQ(Forms().last()->FormArgument.value<QObject *>(), import);
  EXPECT_EQ(Entries("fld_OpenReports").size(), 2);
}

TEST_F(MainFormTest, FavouritesAndWorkWindowsComeBack)
{
  Start();
  for (const char *command : {"miBahnBahnen", "miMldTeilnehmer", "miRptStlKategorien"})
    Run(command);
  // A second click on the mark of an open window neither adds the favourite again nor removes it:
  // two are expected after the restart.
  for (int twice = 0; twice < 2; ++twice)
    for (const TVNFensterMenuItem *entry : {Entries("fld_OpenReports")[0], Entries("fld_OpenWorks")[1]})
      entry->btnFav->click();
  StandIn(0)->Refuses = true;
  EXPECT_FALSE(Main->close());
  EXPECT_EQ(Forms().size(), 3) << "none closes unless all agree";
  StandIn(0)->Refuses = false;

  AppCfg->Sprache = English;
  Start();
  // The two work windows come back, the list does not.
  ASSERT_EQ(Forms().size(), 2);
  EXPECT_EQ(Entries("fld_OpenWorks")[0]->OrgMenuItem, Item("miBahnBahnen"));
  const QList<TVNFensterMenuItem *> favourites = Entries("fld_Favoriten");
  ASSERT_EQ(favourites.size(), 2);
  EXPECT_EQ(favourites[0]->Caption(), MLTranslate("Startliste nach Kategorien")); // there are many "Classes"
  EXPECT_EQ(favourites[1]->Caption(), "Edit entries");
  EXPECT_TRUE(favourites[0]->btnClose->isHidden() && !favourites[1]->btnClose->isHidden()) << "the marks of open ones";
  favourites[0]->btnForm->click();
  EXPECT_EQ(Entries("fld_OpenReports").size(), 1);
  // On an entry of the favourites themselves the same button removes it, so one is left below.
  favourites[0]->btnFav->click();

  Quit();
  AppCfg->LAstWKVerz.clear();
  Start();
  EXPECT_TRUE(Forms().isEmpty());
  ASSERT_EQ(Entries("fld_Favoriten").size(), 1);
  // Favourites survive a start without an event, but they cannot be used.
  EXPECT_FALSE(Entries("fld_Favoriten")[0]->btnForm->isEnabled());
}

TEST_F(MainFormTest, DatesFollowTheLanguageOfTheProgram)
{
  struct TCase {
    const char *Computer;
    int Language;
    QString Date, Weekday;
  };
  // The date format of the computer applies only if its language is that of the program, as with
  // en_US and English. Otherwise the program's language decides: de_DE with English gives
  // dd/MM/yyyy, fi_FI with German gives dd.MM.yyyy.
  for (const TCase &c : {TCase{"de_DE", English, "dd/MM/yyyy", "Sat"}, TCase{"en_US", English, "M/d/yyyy", "Sat"},
                         TCase{"en_US", Deutsch, "dd.MM.yyyy", "Sa"}, TCase{"fi_FI", Deutsch, "dd.MM.yyyy", "Sa"}}) {
    SetLocaleFormats(QLocale(c.Computer));
    AppCfg->Sprache = c.Language;
    Start();
    const QString date = WKDaten->EtappeNzDatum[1].toString(c.Date);
    EXPECT_TRUE(Control<QLabel>(*Main, "fld_WKDatum")->text().startsWith(date + ',')) << c.Computer;
    EXPECT_EQ(TGridDateEditor().DisplayText(WKDaten->EtappeNzDatum[1]), date);
    // Day 6 is Saturday. The full stop is removed, because the German short name may carry one.
    EXPECT_EQ(TGridView::Style().Calendar.dayName(6, QLocale::ShortFormat).remove('.'), c.Weekday);
    const QLocale words(c.Language == English ? "en" : "de");
    EXPECT_TRUE(GetNowText().startsWith(words.dayName(QDate::currentDate().dayOfWeek(), QLocale::ShortFormat)));
  }
  // Restores the default formats, so the last case does not reach into other tests.
  SetLocaleFormats(QLocale());
}

TEST_F(MainFormTest, TenFavouritesAreTheMost)
{
  TIniFile ini(AppCfg->GetIniDateiName());
  // A favourite whose command no longer exists is dropped at the start and takes up no place among
  // the ten.
  ini.WriteString("Favourites", "gone", "miNoMore;;");
  for (int i = 0; i < 10; ++i)
    ini.WriteString("Favourites", QString::number(i), AllCommands()[i].Name);
  ini.Save();
  Start();
  // This command has to be one that is not among the first ten, or its click would not ask for an
  // eleventh favourite.
  Run("miBahnBahnen");
  Script.Expect("maximal 10");
  Entries("fld_OpenWorks")[0]->btnFav->click();
  EXPECT_EQ(Entries("fld_Favoriten").size(), 10);
}

TEST_F(MainFormTest, LiveWindowsAreClosedAndShownTogether)
{
  Start();
  // Three live windows and one work window are opened, then the live ones are closed together.
  // Their number is stored, so miErgLiveShow can bring three back, which makes four windows again.
  for (const char *command : {"miErgLiveAdd", "miErgLiveAdd", "miErgLiveAdd", "miMldTeilnehmer", "miErgLiveClose"})
    Run(command);
  EXPECT_EQ(Forms().size(), 1);
  EXPECT_EQ(TTolvaAppCfg().ErgLiveAnzFenster, 3);
  EXPECT_FALSE(IsShown("miErgLiveClose"));
  Run("miErgLiveShow");
  EXPECT_EQ(Forms().size(), 4);
  EXPECT_FALSE(IsShown("miErgLiveShow"));
}

TEST_F(MainFormTest, TheFamilyHasStagesAndOnlineServices)
{
  // The object name of a window is its class name without the T, so this gives the name under
  // which it was registered.
  const auto opened = [this](const QString &command) {
    Run(command);
    return 'T' + Forms().last()->objectName();
  };
  // All stages are asked for, but the event has just one, so the plain list is opened.
  AppCfg->RptStlAlleEtappen = true;
  OResults = {.HasSettings = true};
  Start<TZRMainForm>();
  EXPECT_EQ(opened("miRptStlKategorien"), "TZRRptStlKategorienForm");
  // The service has settings but no event assigned to it yet, so the command ends with a message.
  Script.Expect("Wettkampf aus OResults zu");
  Run("miOResultsUploadStl");
  OResults.IsAssigned = true;
  EXPECT_EQ(opened("miOResultsUploadStl"), "TZRRptOResultsUploadStlForm");
  Run("miWeb");
  EXPECT_TRUE(Item("miOResultsCfg")->isVisible() && !Item("miOrisCfg")->isVisible());

  WKDaten->CheckMultiMtDB(2);
  WKDaten->IstEtappenAnz = 2;
  // The number of stages has to be written before the next start, which reads the event again.
  WKDaten->WriteWKCfg();
  Start<TZRMainForm>();
  EXPECT_EQ(opened("miRptStlKategorien"), "TZRRptStlKategorienMTForm");
  Item("fld_StlRptDieseEtappe")->click();
  EXPECT_EQ(opened("miRptStlKategorien"), "TZRRptStlKategorienForm");
  // Five steps up end at 2, the last stage. Opening the event anew shows that the choice was
  // stored in it.
  Control<TVNSpinEdit>(*Main, "fld_Etappe")->stepBy(5);
  EXPECT_EQ(OpenWKDaten<TTolvaWKDaten>(EventFolder())->aktEtappe, 2);
  TakePicture(*Main, "Familie");
}

TEST_F(MainFormTest, DemosAreOverwrittenOnlyOnCommand)
{
  Start();
  AppCfg->LAstWKVerz = Demo(1);
  Start();
  WKDaten->Bez = "Mein Lauf";
  WKDaten->WriteWKCfg();
  QDir(Demo(2)).removeRecursively();
  TIniFile ini(AppCfg->GetIniDateiName());
  // An old program date makes this start look like the first one after an update. It restores the
  // missing second demo but leaves the changed first one alone.
  ini.WriteString("General", "ProgramDate", "1.1.2020");
  ini.Save();
  Start();
  EXPECT_EQ(WKDaten->Bez, "Mein Lauf");
  EXPECT_TRUE(IsDataFolder(Demo(2)));
  {
    // While this table is open, the demo's files cannot all be replaced. The event then has to
    // stay as it was, and the inner block closes the table before the next attempt.
    TTable inUse(Demo(1), "Teiln");
    inUse.Open();
    Script.Expect("entpackt", mrYes).Expect("nicht alle Dateien");
    Run("miHilfeDemos");
    EXPECT_EQ(WKDaten->Bez, "Mein Lauf");
  }
  Script.Expect("entpackt", mrYes);
  Run("miHilfeDemos");
  EXPECT_EQ(Main->windowTitle(), "Demo Score-OL Eichenbrück  -  Tolvaro");
}

TEST_F(MainFormTest, ExtraFieldsGetTheUsersNames)
{
  Start();
  const QString standard = MLTranslate("Num1");
  // The second pass clears the name and gets the standard text back. The label in the dialog shows
  // the standard text in both passes, even while the user's name is in force.
  for (const QString name : {"Zeltplatz", ""}) {
    OnNextDialog([&](QWidget &dialog) {
      EXPECT_EQ(Control<QLabel>(dialog, "lbl_Num1")->text(), standard);
      Control<QLineEdit>(dialog, "fld_Num1")->setText(name);
      OK(dialog);
    });
    Run("miCfgMLOverride");
    EXPECT_EQ(MLTranslate("Num1"), name.isEmpty() ? standard : name);
  }
}

TEST_F(MainFormTest, AnotherFontEndsTheProgram)
{
  Start();
  // Confirming without a change must not end the program; this is the control for the second half.
  OnNextDialog(&OK);
  Run("miCfgUI");
  ASSERT_TRUE(Main->isVisible());
  OnNextDialog([](QWidget &dialog) {
    Control<QAbstractButton>(dialog, "fld_UseWindowsFont")->click();
    OK(dialog);
  });
  Script.Expect("wird das Programm beendet");
  Run("miCfgUI");
  EXPECT_FALSE(Main->isVisible());
  EXPECT_TRUE(TTolvaAppCfg().UseWindowsFont);
}

TEST_F(MainFormTest, TheProgramEndsWithItsMainWindow)
{
  // Each case is something that happens right after the main window closes and might keep the
  // event loop alive or end it too early.
  const std::pair<const char *, std::function<void()>> cases[] = {
      {"nothing", [] {}},
      {"a tooltip", [] { QLabel("hint", nullptr, Qt::ToolTip).show(); }},
      {"an event loop",
       [] {
         QEventLoop loop;
         QTimer::singleShot(1, &loop, &QEventLoop::quit);
         loop.exec();
       }},
      {"another command", [this] { Run("miMldTeilnehmer"); }},
      {"a window of its own", [] { (new QLabel("still here"))->show(); }},
  };
  for (const auto &[name, whatComesThen] : cases) {
    Start();
    // The timer fires inside RunUntilClosed, so the window closes while the loop is running. The
    // function is copied under its own name, since a structured binding cannot be captured
    // everywhere as it is.
    QTimer::singleShot(0, Main.get(), [&, whatComesThen = whatComesThen] {
      Main->close();
      whatComesThen();
    });
    // If the loop does not end, this leaves it after a minute with 1, and the comparison with 0
    // fails instead of hanging.
    QTimer::singleShot(60'000, Main.get(), [] { QCoreApplication::exit(1); });
    EXPECT_EQ(RunUntilClosed(*Main), 0) << "it went on after " << name;
    EXPECT_TRUE(Forms().isEmpty());
  }
  // The last case leaves a window without a parent, which nobody else would delete.
  for (QWidget *window : QApplication::topLevelWidgets())
    if (qobject_cast<QLabel *>(window))
      window->deleteLater();
}

// Else the command would go on without its window.
TEST_F(MainFormTest, TheProgramDoesNotEndInTheMiddleOfACommand)
{
  Start();
  // The close is tried while the settings dialog is open, so the command behind it has not
  // returned yet.
  OnNextDialog([this](QWidget &) { EXPECT_FALSE(Main->close()); });
  QTest::mouseClick(Item("miCfgUI"), Qt::LeftButton);
  EXPECT_TRUE(Main->isVisible());
}

TEST_F(MainFormTest, ALostFolderIsToldBeforeAWindowOpens)
{
  Start();
  // The folder disappears while the program has its event open, as when a network drive is lost.
  ASSERT_TRUE(QDir().rename(EventFolder(), Folder() + "/away"));
  OnNextDialog([](QWidget &dialog) {
    EXPECT_TRUE(dialog.inherits("TVNNetzwerkFehlerForm"));
    TakePicture(dialog, "Netzwerk");
    QStringList texte;
    for (const QLabel *label : dialog.findChildren<QLabel *>())
      texte += label->text();
    EXPECT_TRUE(texte.contains("Im Programm bleiben (empfohlen)")); // else there is no event to read cards into
    QTest::keyClick(&dialog, Qt::Key_Escape);                       // does not end the program
  });
  Run("miMldTeilnehmer");
  // Escape stays in the program and the command goes on, so its window opens after all.
  EXPECT_EQ(Forms().size(), 1);
}

} // namespace
