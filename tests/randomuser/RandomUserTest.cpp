// A user who presses everything (RandomUser.h), in a process of its own. The test fails when the program crashes or
// hangs, on an internal error (waiting inside a batch is one), and when an event is not sound afterwards.
//
//     USER_SEED=7 USER_RUNS=20   the seeds 7 to 26
//     USER_STEPS=100             after each command
//     USER_COMMANDS=miMld        only the commands that match
//     USER_HASTY=1               he does not wait until the program is idle; such a run cannot be replayed exactly
//     USER_LOG=1                 prints all steps, not only the last ones before a failure

#include "randomuser/RandomUser.h"
#include "eventdb/archive/ArchivDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/MainTest.h"
#include "kit/RennenTest.h"
#include "platform/canvas/Printers.h"
#include "randomuser/Confinement.h"
#include "randomuser/OwnTime.h"

#include <QDirIterator>
#include <QTcpServer>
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
    user->waitForFinished(-1);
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
