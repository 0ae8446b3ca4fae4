// A user who presses everything (RandomUser.h), in a process of its own. The test fails when the program crashes or
// hangs, on an internal error (waiting inside a batch is one), and when an event is not sound afterwards.
//
//     USER_SEED=7 USER_RUNS=20   the seeds 7 to 26
//     USER_STEPS=100             after each command
//     USER_COMMANDS=miMld        only the commands that match
//     USER_HASTY=1               he does not wait until the program is idle, and a colleague works in the same event at
//                                another computer; such a run cannot be replayed exactly
//     USER_MATES=2              so many others like him press everything in the same event, and are killed now and then
//     USER_LOG=1                 prints all steps, not only the last ones before a failure

#include "randomuser/RandomUser.h"
#include "chipreading/Lesung.h"
#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/archive/ArchivDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/FormIni.h"
#include "kit/RavontEvent.h"
#include "kit/RennenTest.h"
#include "online/WebTest.h"
#include "platform/canvas/Printers.h"
#include "randomuser/Confinement.h"
#include "randomuser/OwnTime.h"
#include "randomuser/SoundEvent.h"

#include <QDirIterator>
#include <QRandomGenerator>
#include <QTcpServer>
#include <QThread>
#include <csignal>
#include <sys/prctl.h>

namespace {

// A variable that is set but holds no number counts as 0, not as the usual value. USER_RUNS=x
// therefore makes an empty range of seeds, not one run.
int Setting(const char *name, int usual)
{
  return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : usual;
}

// The arguments come from Press: the folder, the seed, the pattern of commands, the kind of
// station, "product" or "family", and after these the card numbers. Only a return from Run gives
// the exit code 0 that Press asks for.
const TProcessStep PressEverything("PressEverything", [](const QStringList &arguments) {
  const QString root = arguments[0];
  // The kernel kills this process when its parent ends. Without it an aborted test would leave a
  // user who goes on pressing.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  // Unhandled, this signal would end the process without a word. The handler turns it into a
  // failure with a reason.
  std::signal(SIGALRM, [](int) { TRandomUser::Fail("the program hangs"); });
  ConfineTo(root);
  SetUserFoldersRoot(root);
  UseFilePrinters(JoinPath(root, "Printed"), {"Laser", "Slips"});
  // An internal error ends the run at once. An ordinary message becomes a dialog, which he has to
  // press away like other windows.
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

// Enters, moves and deletes runners, reads cards and changes the settings of the event.
class TColleague
{
public:
  explicit TColleague(quint32 seed)
      : FRandom(seed)
  {
  }

  void Work()
  {
    // Enter stands twice among the seven, so on average two rounds in seven try to add a runner
    // and one tries to delete one.
    static constexpr void (TColleague::*works[])() = {&TColleague::Enter,   &TColleague::Enter, &TColleague::Delete,
                                                      &TColleague::Change,  &TColleague::Move,  &TColleague::Read,
                                                      &TColleague::Organise};
    // The work runs inside the batch. An exception from it skips the Commit and goes up to the
    // loop in WorkBeside.
    TBatch batch(WKDaten->aktWKVerz);
    (this->*works[FRandom.bounded(int(std::size(works)))])();
    batch.Commit();
  }

private:
  // The number of steps is below the number of records: with three records it is 0, 1 or 2, so the
  // cursor does not run off the end. An empty table is allowed, so callers ask IsEmpty before they
  // use a value.
  struct TAny : TWKCursor // on one of the records
  {
    TAny(QRandomGenerator &random, const QString &table, const QList<TFilterTerm> &terms = {})
        : TWKCursor(table, terms)
    {
      for (int steps = IsEmpty() ? 0 : random.bounded(RecordCount()); steps > 0; --steps)
        Next();
    }
  };
  void Enter()
  {
    // "Beside" in Text1 marks the runner as the colleague's own, and Delete looks for that mark.
    // The card numbers run from 8000001 to 8000050, the same range as in Read, so the cards read
    // there can belong to these runners.
    const TAny kat(FRandom, "Kat");
    if (!kat.IsEmpty() && kat.Int("KatNr") != ReserveKatNr)
      TWKCursor("Teiln").Add({{"Name", "Neu"},
                              {"Text1", "Beside"},
                              {"KatNr", kat.Value("KatNr")},
                              {"MldKatNr", kat.Value("KatNr")},
                              {"ChipNr1", 8000001 + FRandom.bounded(50)}});
  }
  void Delete()
  {
    TAny teiln(FRandom, "Teiln", {{"Text1", "=", "Beside"}});
    if (teiln.IsEmpty() || HatZusatzChip(teiln.Value("StartNr")))
      return;
    // What hangs on the runner goes first and the record last. The other way round, a crash or an
    // error in between could leave records that point at nobody, which UnsoundIn reports.
    DeleteTeilnDaten(teiln);
    teiln.Delete();
  }
  void Change()
  {
    // Here there is no filter, so he also changes runners whom the user may have open at that
    // moment.
    if (TAny teiln(FRandom, "Teiln"); !teiln.IsEmpty())
      teiln.Change({{"Text2", QString::number(FRandom.bounded(1000))}});
  }
  void Move()
  {
    // The two classes are drawn separately, so they can be the same one. The reserve class is
    // refused on both sides.
    const TAny von(FRandom, "Kat"), nach(FRandom, "Kat");
    if (!von.IsEmpty() && von.Int("KatNr") != ReserveKatNr && nach.Int("KatNr") != ReserveKatNr)
      MoveKat(von.Int("KatNr"), nach.Int("KatNr"));
  }
  void Read()
  {
    TSIControlCard card;
    card.ChipNr = 8000001 + FRandom.bounded(50);
    card.SCVersion = 8;
    // The card has 0 to 69 punches, stored from index 1. Their times rise by a minute each: with
    // three punches they are 10:01, 10:02 and 10:03, at controls between 31 and 50.
    card.PostenZeiger = FRandom.bounded(70);
    for (int i = 1; i <= card.PostenZeiger; ++i)
      card.Posten[i] = {31 + FRandom.bounded(20), 6, 10 * ZeitStunde + i * ZeitMinute};
    SpeichereKarte({.Card = {card}, .LeseZeit = QDateTime({2026, 5, 9}, {12, 0})}, 1);
  }
  void Organise()
  {
    // The settings are read again first. Written back from an old copy, they would undo what the
    // user has changed since.
    WKDaten->ReadWKCfg();
    WKDaten->WKArt = FRandom.bounded(3);
    WKDaten->ChipSystem = FRandom.bounded(2);
    WKDaten->MitJagdstart = FRandom.bounded(2);
    WKDaten->EtappeChipOptions[1].PunchStartzeit = FRandom.bounded(2);
    // The upper bound of bounded is excluded, so this gives 2 or 3 stages, and the start time
    // below is 8, 9 or 10 o'clock.
    if (WKDaten->IsMTWK())
      WKDaten->IstEtappenAnz = FRandom.bounded(2, 4);
    WKDaten->EtappeNullZeit[1] = FRandom.bounded(8, 11) * ZeitStunde;
    WKDaten->BehalteUhrzeiten(1);
    WKDaten->WriteWKCfg();
  }

  QRandomGenerator FRandom;
};

// Until she is ended. The event may be in use, be gone, or be another one.
const TProcessStep WorkBeside("WorkBeside", [](const QStringList &arguments) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  SetUserFoldersRoot(arguments[2]);
  const TTolvaAppCfg appCfg;
  const TMessageScript nobody;
  const TThrowDBErrors throwing;
  TColleague colleague(arguments[1].toUInt());
  for (;;) {
    QThread::msleep(20);
    // After TAbort the event stays open and the next round tries something else. After a database
    // error both the event and its folder are closed, so a later round opens whatever lies there
    // by then.
    try {
      // While the folder has no runners' table, because the event is deleted or just being
      // replaced, he only waits for the next round.
      if (!WKDaten && TableExists(arguments[0], "Teiln"))
        WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
      if (WKDaten)
        colleague.Work();
    } catch (const TAbort &) {
    } catch (const EDatabaseError &) {
      WKDaten.reset();
      CloseDataFolder(arguments[0]);
    }
  }
  // The loop does not end, but this line gives the lambda its return type int. Without it the type
  // would be void.
  return 0;
});

// Answers 0 when the confinement holds both ways: a file can be made in the first folder, while
// writing to the second, removing it and listening on a port all fail. One wrong outcome makes it
// 1.
const TProcessStep BreakOut("BreakOut", [](const QStringList &folders) {
  ConfineTo(folders[0]);
  const auto canWrite = [](const QString &folder) { return QFile(JoinPath(folder, "new")).open(QIODevice::WriteOnly); };
  return int(!canWrite(folders[0]) || canWrite(folders[1]) || QDir().rmdir(folders[1]) ||
             QTcpServer().listen(QHostAddress::LocalHost));
});

// The parameter is the seed. Each test prepares an event in this process, and LetHimPress then
// hands the folder to processes of their own and judges the files they leave.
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
    // The event and its folder are closed before the files are removed, and only then is the
    // set-up run again on the empty place.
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
    for (const auto &[name, idNr] : {std::pair("Teiln", 17), std::pair("TeilnT", 5000)}) { // faults that would stay
      TTable alt(Folder("Ravont"), name);
      alt.Open();
      EXPECT_TRUE(alt.Locate("IdNr", idNr));
      alt.Edit();
      // One loop serves both tables: the one with a ClubNr gets club 1, the other one gets runner
      // 1.
      alt.HasField("ClubNr") ? alt.Set("ClubNr", 1) : alt.Set("TeilnIdNr", 1);
      alt.Post();
    }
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
    // The order has to match the arguments from the fourth on in PressEverything: the kind, the
    // main window, then the cards.
    const QStringList station = QStringList{QString::number(kind), main} + CardNumbers();
    Start<TForm>();
    Quit();
    // This process lets go of the files here, before they are copied and before others work on
    // them.
    CloseDataFolder({});

    // He may bar his own way to a command, say by deleting the event. For those he begins again with a fresh copy.
    const QTemporaryDir fresh;
    const QString root = Folder();
    CopyAll(root, fresh.path());
    QSet<QString> reached;
    // Without USER_COMMANDS the pattern is empty and matches every command. If miA and miB are
    // missed, the next round gets "^(miA|miB)$", while the reached ones add up over the rounds.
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
    // Catches a USER_COMMANDS that matches nothing, where nothing is missed either.
    EXPECT_FALSE(reached.isEmpty());
  }

private:
  // Answers the commands that he has missed.
  QStringList Press(const QString &commands, const QStringList &station, QSet<QString> &reached)
  {
    qputenv("QT_HASH_SEED", "0"); // hashes have the same order in each run
    const auto start = [&](quint32 seed, const QString &names) {
      return TProcessStep::Start("PressEverything", QStringList{Folder(), QString::number(seed), names} + station);
    };
    const auto user = start(GetParam(), commands);
    std::unique_ptr<QProcess> colleague;
    if (Setting("USER_HASTY", 0)) {
      // The colleague has the same event but a settings folder of her own, as at another computer.
      colleague = TProcessStep::Start("WorkBeside", {EventFolder(), QString::number(GetParam()), Folder("Beside")});
      colleague->waitForStarted();
    }
    std::vector<std::unique_ptr<QProcess>> mates(Setting("USER_MATES", 0));
    // The wait is both the end condition and the clock: a round lasts about 300 ms while the user
    // still works. Seeds of mates start after a thousand times his own, so beside seed 7 they are
    // 7001, 7002 and so on.
    for (quint32 seed = GetParam() * 1000; !user->waitForFinished(300);) {
      for (auto &mate : mates) {
        constexpr int Life = 50; // of these rounds, on average
        // A mate stays while he still runs and the draw is not 0. Fifty rounds of 300 ms give him
        // some 15 seconds on average.
        if (mate && !mate->waitForFinished(1) && QRandomGenerator::global()->bounded(Life) > 0)
          continue;
        if (mate)
          EndMate(*mate);
        mate = start(++seed, {});
      }
      // The event is also checked while others are writing to it. After the first failure this
      // stops, so that one fault is not told again in each round.
      if (colleague && !HasFailure() && TableExists(EventFolder(), "Teiln")) {
        EXPECT_EQ(UnsoundIn(EventFolder()).join('\n'), "") << LastSteps(*user);
      }
    }
    for (const auto &mate : mates)
      if (mate) // he may be done before they have begun
        EndMate(*mate);
    if (colleague) {
      // Her loop has no end, so a process that has finished by itself must have crashed.
      EXPECT_FALSE(colleague->waitForFinished(1)) << "his colleague's program has crashed";
      colleague->kill();
      colleague->waitForFinished();
    }
    EXPECT_EQ(user->exitStatus(), QProcess::NormalExit) << "signal " << user->exitCode();
    const QStringList steps = QString::fromUtf8(user->readAll()).trimmed().split('\n');
    const bool hasEnded = user->exitStatus() == QProcess::NormalExit && user->exitCode() == 0;
    if (hasEnded)
      CheckEvents();
    // The exit code alone does not tell that he came through his commands, so his closing line is
    // asked for as well.
    EXPECT_TRUE(hasEnded && steps.last().contains(" done, but for"));
    // USER_LOG shows all lines, a failure the last 40, and a good run only the closing one. The
    // minimum is needed because last() must not be asked for more than there is.
    const qsizetype shown = Setting("USER_LOG", 0) ? steps.size() : HasFailure() ? 40 : 1;
    std::cout << steps.last(qMin(shown, steps.size())).join('\n') << std::endl;
    // Of a line such as "12 command Form.miA" the part after the last dot is kept, here miA.
    for (const QString &step : steps.filter(QRegularExpression("^\\d+ command ")))
      reached += step.section('.', -1);
    // "but for miA miB" gives miA and miB. A last line without these words gives an empty list,
    // which ends the loop in LetHimPress.
    return steps.last().section("but for", 1).split(' ', Qt::SkipEmptyParts);
  }

  // Peeking leaves the output in the buffer, so Press can still read all of it at the end.
  static QString LastSteps(QProcess &user) { return QString::fromUtf8(user.peek(user.bytesAvailable()).right(2000)); }

  // In the middle of his work, unless he has come to the end of it.
  static void EndMate(QProcess &mate)
  {
    // Asked before the kill, because a killed process also counts as crashed. Only a mate who had
    // ended by himself is judged.
    const bool hasEnded = mate.waitForFinished(1);
    mate.kill();
    mate.waitForFinished();
    EXPECT_TRUE(!hasEnded || mate.exitStatus() == QProcess::NormalExit) << LastSteps(mate);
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
    // The search goes through all folders below the test's own, so events that he has copied or
    // archived there are checked too.
    for (QDirIterator files(Folder(), {"WKCfg.Dat"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
      const QString folder = files.nextFileInfo().path();
      SCOPED_TRACE(folder.toStdString());
      EXPECT_EQ(RepairDataFolder(folder).join('\n'), "");
      if (TableExists(folder, "Teiln")) {
        EXPECT_EQ(UnsoundIn(folder).join('\n'), "");
      }
    }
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

class SoundEventTest : public TWKTest
{
};

TEST_F(SoundEventTest, TellsWhatIsWrong)
{
  const int he = Kat("HE", {{"BahnNr1", Bahn("Lang", {31})}}), de = Kat("DE");
  const int anna = Teiln("Anna Berger", he, Club("Berg")), otto = Teiln("Otto Moser", he);
  const int team = Team("Rot", he, {anna, otto});
  Neu("Chip1", {{"IdNr", anna}, {"TbNr", 1}});
  EXPECT_EQ(UnsoundIn(EventFolder()).join('\n'), "");
  // The five changes make seven faults. Taking Anna out of the team leaves it without its leader.
  // Otto, still a member, is in another class than the team. The read-out of 9 has no runner and
  // also starts at TbNr 2. The broken references come first, then the rules, in the order of their
  // tables.
  Aendern("Kat", he, {{"BahnNr1", 7}});
  Aendern("Teiln", anna, {{"ClubNr", 8}, {"TeamIdNr", {}}});
  Aendern("Team", team, {{"KatNr", de}});
  Neu("Chip1", {{"IdNr", 9}, {"TbNr", 2}});
  Neu("Adress");
  EXPECT_EQ(UnsoundIn(EventFolder()).join('\n'), "Teiln whose ClubNr is gone: 8\n"
                                                 "Kat whose BahnNr1 is gone: 7\n"
                                                 "Chip1 whose IdNr is gone: 9\n"
                                                 "a team whose leader is not in it: 1\n"
                                                 "a team in another class than its runner: 1\n"
                                                 "an address of nobody or of two: 1\n"
                                                 "a read-out that is not whole: 9");
}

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
