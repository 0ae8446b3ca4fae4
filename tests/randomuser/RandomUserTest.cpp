// A user who presses everything (RandomUser.h), in a process of its own. The test fails when the program crashes or
// hangs, on an internal error (waiting inside a batch is one), and when an event is not sound afterwards.
//
//     USER_SEED=7 USER_RUNS=20   the seeds 7 to 26
//     USER_STEPS=100             after each command
//     USER_COMMANDS=miMld        only the commands that match
//     USER_HASTY=1               he does not wait until the program is idle, and a colleague works in the same event at
//                                another computer; such a run cannot be replayed exactly
//     USER_LOG=1                 prints all steps, not only the last ones before a failure

#include "randomuser/RandomUser.h"
#include "eventdb/archive/ArchivDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/FormIni.h"
#include "kit/RavontEvent.h"
#include "kit/RennenTest.h"
#include "online/WebTest.h"
#include "platform/canvas/Printers.h"
#include "randomuser/Confinement.h"
#include "randomuser/OwnTime.h"

#include <QDirIterator>
#include <QRandomGenerator>
#include <QTcpServer>
#include <QThread>
#include <csignal>
#include <sys/prctl.h>

namespace {

int Setting(const char *name, int usual)
{
  return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : usual;
}

const TProcessStep PressEverything("PressEverything", [](const QStringList &arguments) {
  const QString root = arguments[0];
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  std::signal(SIGALRM, [](int) { TRandomUser::Fail("the program hangs"); });
  ConfineTo(root);
  SetUserFoldersRoot(root);
  UseFilePrinters(JoinPath(root, "Printed"), {"Laser", "Slips"});
  SetErrorDisplay([](const QString &message) { TRandomUser::Fail("internal error: " + message); },
                  [](const QString &message) { FehlerDlg(nullptr, message); });
  const bool isHasty = Setting("USER_HASTY", 0);
  if (!isHasty)
    StopTheClocks(QDateTime({2026, 5, 9}, {11, 0}));
  TRandomUser user(arguments[1].toUInt(), QRegularExpression(arguments[2]), TSimStation::TKind(arguments[3].toInt()),
                   Setting("USER_STEPS", 8), isHasty);
  user.IsFamily = arguments[4] == "family";
  user.Cards = arguments.mid(5);
  user.Run();
  return 0;
});

// Changes, adds and deletes entries, until she is ended. The event may be in use, be gone, or be another one.
const TProcessStep WorkBeside("WorkBeside", [](const QStringList &arguments) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  QRandomGenerator random(arguments[1].toUInt());
  for (int note = 0;; ++note) {
    QThread::msleep(random.bounded(1, 40));
    try {
      if (!TableExists(arguments[0], "Teiln"))
        continue;
      TTable teiln(arguments[0], "Teiln");
      teiln.Open();
      const int count = teiln.RecordCount();
      for (int steps = count > 0 ? random.bounded(count) : 0; steps > 0; --steps)
        teiln.Next();
      if (teiln.Str("Text1") == "Beside" && random.bounded(2) == 0) {
        teiln.Delete();
        continue;
      }
      const bool isNew = count == 0 || random.bounded(10) == 0;
      isNew ? teiln.Append() : teiln.Edit();
      if (isNew) {
        SetNewIdNr(teiln);
        teiln.Set("Name", "Neu " + QString::number(note));
        teiln.Set("Text1", "Beside");
      }
      teiln.Set("Text2", QString::number(note));
      teiln.Post();
    } catch (const EDatabaseError &) {
      CloseDataFolder(arguments[0]);
    }
  }
  return 0;
});

const TProcessStep BreakOut("BreakOut", [](const QStringList &folders) {
  ConfineTo(folders[0]);
  const auto canWrite = [](const QString &folder) { return QFile(JoinPath(folder, "new")).open(QIODevice::WriteOnly); };
  return int(!canWrite(folders[0]) || canWrite(folders[1]) || QDir().rmdir(folders[1]) ||
             QTcpServer().listen(QHostAddress::LocalHost));
});

class RandomUserTest : public TRennen<TMainTest>, public testing::WithParamInterface<int>
{
protected:
  void SetUp() override
  {
    TMainTest::SetUp();
    if (!CanConfine())
      GTEST_SKIP() << "this kernel cannot keep the user in his folder (Landlock)";
  }

  void UseEmptyEvent()
  {
    WKDaten.reset();
    CloseDataFolder(EventFolder());
    QDir(EventFolder()).removeRecursively();
    TWKTest::SetUp();
  }

  // Radio controls, a chasing start, links to all online services, and an older event that can be migrated.
  void AddWhatTheFamilyHas()
  {
    for (int etappe = 1; etappe <= Etappen; ++etappe)
      for (int katNr = 1; katNr <= Anzahl("Kat"); ++katNr)
        Neu("SpKat" + QString::number(etappe), {{"KatNr", katNr}, {"PNr", 1}, {"CodeNr", 31}});
    WKDaten->MitJagdstart = true;
    WKDaten->WriteWKCfg();
    AssignToAll();
    constexpr int Migration = 7100;
    TRavontEvent{Folder("Ravont")};
    TIniFile ini(GetFormIniName(Migration));
    ini.WriteString("ZRQMMigrateForm", "QMFolder", Folder("Ravont"));
    ini.Save();
  }

  template <class TForm = TTolvaMainForm> void LetHimPress()
  {
    Folder("Printed");
    AppCfg->LAstArchivVerz = WithSlash(Folder("Archiv"));
    TArchivDaten().CreateNeuesArchiv(AppCfg->LAstArchivVerz);
    const int kind = WKDaten->ChipSystem == 0 ? TSimStation::Emit250 : TSimStation::SportIdent;
    const QString main = std::is_same_v<TForm, TTolvaMainForm> ? "product" : "family";
    const QStringList station = QStringList{QString::number(kind), main} + CardNumbers();
    Start<TForm>();
    Quit();
    CloseDataFolder({});

    // He may bar his own way to a command, say by deleting the event. For those he begins again with a fresh copy.
    const QTemporaryDir fresh;
    const QString root = Folder();
    CopyAll(root, fresh.path());
    QSet<QString> reached;
    for (QString commands = qEnvironmentVariable("USER_COMMANDS");;) {
      const QStringList missed = Press(commands, station, reached);
      if (missed.isEmpty() || HasFailure())
        break;
      commands = "^(" + missed.join('|') + ")$";
      CloseDataFolder({});
      ASSERT_TRUE(QDir(root).removeRecursively());
      CopyAll(fresh.path(), root);
    }
    std::cout << reached.size() << " commands with USER_SEED=" << GetParam() << std::endl;
    EXPECT_FALSE(reached.isEmpty());
  }

private:
  // Answers the commands that he has missed.
  QStringList Press(const QString &commands, const QStringList &station, QSet<QString> &reached)
  {
    qputenv("QT_HASH_SEED", "0"); // hashes have the same order in each run
    const auto user =
        TProcessStep::Start("PressEverything", QStringList{Folder(), QString::number(GetParam()), commands} + station);
    std::unique_ptr<QProcess> colleague;
    if (Setting("USER_HASTY", 0)) {
      colleague = TProcessStep::Start("WorkBeside", {EventFolder(), QString::number(GetParam())});
      colleague->waitForStarted(-1);
    }
    user->waitForFinished(-1);
    if (colleague) {
      EXPECT_FALSE(colleague->waitForFinished(1)) << "his colleague's program has crashed";
      colleague->kill();
      colleague->waitForFinished(-1);
    }
    EXPECT_EQ(user->exitStatus(), QProcess::NormalExit) << "signal " << user->exitCode();
    const QStringList steps = QString::fromUtf8(user->readAll()).trimmed().split('\n');
    const bool hasEnded = user->exitStatus() == QProcess::NormalExit && user->exitCode() == 0;
    if (hasEnded)
      CheckEvents();
    EXPECT_TRUE(hasEnded && steps.last().contains(" done, but for"));
    const qsizetype shown = Setting("USER_LOG", 0) ? steps.size() : HasFailure() ? 40 : 1;
    std::cout << steps.last(qMin(shown, steps.size())).join('\n') << std::endl;
    for (const QString &step : steps.filter(QRegularExpression("^\\d+ command ")))
      reached += step.section('.', -1);
    return steps.last().section("but for", 1).split(' ', Qt::SkipEmptyParts);
  }

  static void CopyAll(const QString &from, const QString &to)
  {
    EXPECT_EQ(QProcess::execute("cp", {"-aT", from, to}), 0);
  }

  static QStringList CardNumbers()
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    QStringList numbers;
    for (teiln.First(); !teiln.Eof(); teiln.Next())
      if (teiln.Int("ChipNr1") > 0)
        numbers += teiln.Str("ChipNr1");
    return numbers;
  }

  void CheckEvents()
  {
    for (QDirIterator files(Folder(), {"WKCfg.Dat"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
      const QString folder = files.nextFileInfo().path();
      SCOPED_TRACE(folder.toStdString());
      EXPECT_EQ(RepairDataFolder(folder).join('\n'), "");
      if (TableExists(folder, "Teiln") && TUrWKDaten::CHeckWKApp(folder, AktWKApp))
        CheckEvent(folder);
    }
  }

  void CheckEvent(const QString &folder)
  {
    TTolvaAppCfg settings;
    ASSERT_TRUE(RunGuarded([&] { WKDaten = OpenWKDaten<TTolvaWKDaten>(folder); }));
    CheckReferences("Teiln", "KatNr", "Kat");
    CheckReferences("Teiln", "ClubNr", "Club");
    CheckReferences("Teiln", "TeamIdNr", "Team");
    CheckReferences("Team", "KatNr", "Kat");
    CheckReferences("Team", "LeaderIdNr", "Teiln");
    WKDaten.reset();
  }

  static void CheckReferences(const QString &tableName, const QString &field, const QString &targetName)
  {
    TTable table = WKDaten->CreateWKTable(tableName), target = WKDaten->CreateWKTable(targetName);
    const TOpenDBTables open(table, target);
    for (table.First(); !table.Eof(); table.Next())
      EXPECT_TRUE(table.Int(field) <= 0 || target.Locate(target.Def().Fields[0].Name, table.Int(field)))
          << tableName << ' ' << table.Int(0) << " has the " << field << ' ' << table.Int(field) << ", which is gone";
  }
};

TEST_P(RandomUserTest, Score)
{
  LetHimPress();
}

TEST_P(RandomUserTest, Rogaine)
{
  OpenDemo(Rogaine);
  LetHimPress();
}

TEST_P(RandomUserTest, RaceOfThreeDays)
{
  OpenRennen();
  AddWhatTheFamilyHas();
  LetHimPress<TZRMainForm>();
}

TEST_P(RandomUserTest, EmptyWithEmit)
{
  UseEmptyEvent();
  WKDaten->ChipSystem = 0;
  WKDaten->WriteWKCfg();
  LetHimPress();
}

TEST_P(RandomUserTest, Empty)
{
  UseEmptyEvent();
  LetHimPress();
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomUserTest,
                         testing::Range(Setting("USER_SEED", 1), Setting("USER_SEED", 1) + Setting("USER_RUNS", 1)),
                         testing::PrintToStringParamName());

using ConfinementTest = TAppTest;

TEST_F(ConfinementTest, LeavesOneFolderAndNoNetwork)
{
  if (!CanConfine())
    GTEST_SKIP();
  const auto process = TProcessStep::Start("BreakOut", {Folder("inside"), Folder("outside")});
  EXPECT_TRUE(process->waitForFinished(-1));
  EXPECT_EQ(process->exitStatus(), QProcess::NormalExit);
  EXPECT_EQ(process->exitCode(), 0);
}

} // namespace
