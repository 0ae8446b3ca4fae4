// Radio controls on a bad day: three laptops in the forest, a server that forwards to a second event, and each of these
// programs killed now and then. A longer day, with the cable out as well:
//
//     export FUNK_PUNCHES=334 FUNK_PAUSE=120 FUNK_CABLE=30 FUNK_KILLS=12 GTEST_FILTER='FunkAusfall*'
//     unshare -rn sh -c 'ip link set lo up; exec build-debug/tests/speaker/test_speaker'

#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "simulator/SimStation.h"
#include "speaker/FunkNetz.h"

#include <QDeadlineTimer>
#include <QRandomGenerator>
#include <filesystem>

namespace {

constexpr int Laptops = 3;
const char Passwort[] = "geheim";

int Number(const char *name, int fallback)
{
  return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : fallback;
}

// Runs until it is killed. Tells where its logs are, and after each punch how many it has stored.
const TProcessStep Programm("Funk", [](const QStringList &arguments) {
  const QString role = arguments[0], folder = arguments[1], settings = arguments[2];
  // The ports come in a fixed order: where to receive, where to send, where to take in forwarded
  // punches. 0 stands for one that the role does not use. A Posten gets its code and the number of
  // punches as well.
  const int empfang = arguments[3].toInt(), ziel = arguments[4].toInt(), weiter = arguments[5].toInt();
  const TMessageScript quiet;
  SetUserFoldersRoot(settings);
  SeeStationsOf(settings);
  const TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
  puts(qPrintable(WKDaten->GetAktLogVerz()));
  // stdout is a pipe here and fully buffered, so without the flush Start would wait for this line
  // until its time is up.
  fflush(stdout);
  if (role == "Posten") {
    const int code = arguments[6].toInt(), count = arguments[7].toInt();
    TSimStation station;
    station.Unit = {.Code = code, .Mode = 2, .Protocol = 3};
    const auto client = OpenWindow<TZRSpMonOnlineClientForm>();
    SetZiel(client->Sendung, ziel, Passwort);
    // What was punched while the program was dead is punched again.
    for (int nr = client->fld_Punches->Value().toInt() + 1; nr <= count; ++nr) {
      // Card and time follow from nr: the first is 8000001 at 10:05:01. The loop begins after the
      // count the window shows when it opens, so a restart goes on where the log ends.
      station.Punch(QString("%1 %2@%3").arg(8000000 + nr).arg(code).arg(QTime(10, 5).addSecs(nr).toString("HH:mm:ss")));
      if (!RunUntil([&] { return client->fld_Punches->Value().toInt() == nr; }, 60'000))
        return 1;
      RunUntil([] { return false; }, Number("FUNK_PAUSE", 20));
    }
    // Punches may still be on their way after the last one is stored, so the program stays until
    // the test kills it.
    return int(RunUntil([] { return false; }, 600'000));
  }
  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  StartEmpfang(server->Empfang, empfang, Passwort);
  if (role == "Server") {
    SetZiel(server->Sendung, ziel);
    return int(RunUntil([] { return false; }, 600'000));
  }
  const auto client = OpenWindow<TZRSpMonOnlineClientTCPForm>();
  // The second event takes the forwarded punches with a client and hands them to its own server in
  // the same process.
  StartEmpfang(client->Empfang, weiter);
  SetZiel(client->Sendung, empfang, Passwort);
  return int(RunUntil([] { return false; }, 600'000));
});

class FunkAusfallTest : public TWKTest
{
protected:
  ~FunkAusfallTest() override
  {
    // A failed ASSERT leaves the test early, so the children are ended here and not at the end of
    // the test.
    for (const TProgramm &programm : Programme)
      if (programm.Prozess) {
        programm.Prozess->kill();
        programm.Prozess->waitForFinished(-1);
      }
  }

  struct TProgramm {
    QStringList Arguments;
    std::unique_ptr<QProcess> Prozess;
    QString Logs;
  };

  void SetUp() override
  {
    TWKTest::SetUp();
    const int he = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}});
    for (int pNr = 1; pNr <= Laptops; ++pNr)
      Neu("SpKat1", {{"KatNr", he}, {"PNr", pNr}, {"CodeNr", 30 + pNr}});
    TBatch batch(WKDaten->aktWKVerz);
    for (int nr = 1; nr <= Count; ++nr)
      Teiln("Anna Berger" + QString::number(nr), he, {}, {{"ChipNr1", 8000000 + nr}, {"Start1", 0}});
    batch.Commit();

    // Chosen once for the whole test, so that a restarted program is found at its old port.
    const int server = FreePort(), weiter = FreePort(), zweiter = FreePort();
    // Stand relies on this order: 0 is the first event, 1 the second, and then come the laptops.
    Add("Server", {server, weiter, 0});
    Add("Zweiter", {zweiter, 0, weiter});
    for (int code = 31; code <= 30 + Laptops; ++code)
      Add("Posten", {0, server, 0, code, Count});
  }

  void Add(const QString &role, const QList<int> &numbers)
  {
    const QString name = role + QString::number(Programme.size()), folder = Folder(name);
    // Each program works on its own copy, made after the runners are committed, so that they meet
    // over the network alone.
    std::filesystem::copy(EventFolder().toStdString(), folder.toStdString(),
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    QStringList arguments{role, folder, Folder(name + "Settings")};
    for (const int number : numbers)
      arguments += QString::number(number);
    Programme.push_back({arguments, nullptr, {}});
    Start(Programme.back());
  }

  static void Start(TProgramm &programm)
  {
    programm.Prozess = TProcessStep::Start("Funk", programm.Arguments);
    ASSERT_TRUE(RunUntil([&] { return programm.Prozess->canReadLine(); }, 60'000));
    programm.Logs = QString::fromUtf8(programm.Prozess->readLine()).trimmed();
  }

  void KillSome(int count)
  {
    for (int i = 0; i < count; ++i) {
      RunUntil([] { return false; }, Random.bounded(1500));
      TProgramm &victim = Programme[size_t(Random.bounded(int(Programme.size())))];
      victim.Prozess->kill();
      // The next program needs the port and the files of this one, so it has to be gone first.
      victim.Prozess->waitForFinished(-1);
      // An ASSERT inside Start leaves just Start; this passes the failure on.
      ASSERT_NO_FATAL_FAILURE(Start(victim));
    }
  }

  // Of both events, and of the punch logs: how many punches there are, how many of them differ, how many have arrived.
  QString Stand() const
  {
    const QStringList funk{"TeilnIdNr", "CodeNr"}, log{"ChipNr", "ChipStempelP"};
    QStringList stand{Stand(Programme[0].Arguments[1], "SpPunch1", funk),
                      Stand(Programme[1].Arguments[1], "SpPunch1", funk)};
    // Starts at 1, so the log of the first server is not looked at.
    for (size_t i = 1; i < Programme.size(); ++i)
      stand += Stand(Programme[i].Logs, "PunchLog1", log);
    return stand.join(", ");
  }

  static QString Stand(const QString &folder, const QString &table, const QStringList &key)
  {
    // A program may not have made its table yet. This text can't match what is expected, so the
    // test goes on waiting.
    if (!TableExists(folder, table))
      return "none";
    TTable punches(folder, table);
    QSet<QStringList> found;
    int arrived = 0, all = 0;
    // A punch stored twice raises the first number but not the second: 41 40 instead of 40 40.
    for (punches.Open(); !punches.Eof(); punches.Next(), ++all) {
      QStringList values;
      for (const QString &field : key)
        values += punches.Str(field);
      found += values;
      arrived += punches.Bool("TransOK");
    }
    return QString("%1 %2 %3").arg(all).arg(found.size()).arg(arrived);
  }

  const int Count = Number("FUNK_PUNCHES", 40), Cable = Number("FUNK_CABLE", 0), Kills = Number("FUNK_KILLS", 5);
  std::vector<TProgramm> Programme;
  // With a fixed seed the same victims and pauses are drawn in each run.
  QRandomGenerator Random{quint32(Number("FUNK_SEED", 38))};
};

TEST_F(FunkAusfallTest, EveryPunchIsInBothEventsOnceWhateverFails)
{
  // Halved so that none is lost to rounding: five kills are two here and three later.
  KillSome(Kills / 2);
  if (Cable > 0) {
    EXPECT_EQ(QProcess::execute("ip", {"link", "set", "lo", "down"}), 0);
    // Set before the kills, so that they count as part of the outage and just the rest of it is
    // waited for.
    const QDeadlineTimer isBack(Cable * 1000);
    KillSome(Kills - Kills / 2);
    RunUntil([&] { return isBack.hasExpired(); }, Cable * 1000);
    EXPECT_EQ(QProcess::execute("ip", {"link", "set", "lo", "up"}), 0);
  } else
    KillSome(Kills - Kills / 2);
  const QString all = QString::number(Laptops * Count), own = QString::number(Count);
  // With 40 punches this is 120 120 120 three times, for both events and the log of the second,
  // and then 40 40 40 for each laptop.
  const QString expected =
      QString("%1 %1 %1, %1 %1 %1, %1 %1 %1").arg(all) + QString(", %1 %1 %1").arg(own).repeated(Laptops);
  QString stand;
  for (int second = 0; second < 600 && stand != expected; ++second) {
    RunUntil([] { return false; }, 1000);
    stand = Stand();
  }
  EXPECT_EQ(stand, expected);
}

} // namespace
