// One laptop at the finish, for the script "try":
//   finish_laptop create FOLDER [CARDS]                an event in which so many runners are back
//   finish_laptop open FOLDER                          prints the messages of opening the event
//   finish_laptop store FOLDER FIRST LAST ALL [KILL]   prints "ack CHIP" for each card, then waits until it sees ALL;
//                                                      with KILL it dies in the middle of its KILLth commit
//   finish_laptop reopen FOLDER TIMES PAGE             opens and copies the whole event; each page takes PAGE ms
//   finish_laptop verify FOLDER LOG...                 is every card that was acknowledged there, whole?

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Waiting.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Application.h"
#include "platform/windows/MessageScript.h"
#include "scoring/ScoreAuswertung.h"

#include <QDeadlineTimer>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QThread>
#include <csignal>
#include <sqlite3.h>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {
constexpr int Punches = 30;
int PagesToLive = -1;

void Say(const QString &line)
{
  puts(qPrintable(line));
  fflush(stdout);
}

// Dies when some pages of a commit have reached the data file and others have not.
ssize_t WriteOrDie(int file, const void *data, size_t size, off_t place)
{
  const ssize_t written = pwrite(file, data, size, place);
  if (PagesToLive > 0 && QFile::symLinkTarget("/proc/self/fd/" + QString::number(file)).endsWith(".Dat") &&
      --PagesToLive == 0) {
    fsync(file);
    Say("killed");
    raise(SIGKILL);
  }
  return written;
}

int PageMs = 0;

ssize_t ReadSlowly(int file, void *data, size_t size, off_t place)
{
  QThread::msleep(PageMs);
  return pread(file, data, size, place);
}

template <class TCall> void ReplaceCalls(std::initializer_list<const char *> names, TCall *call)
{
  sqlite3_vfs *system = sqlite3_vfs_find(nullptr);
  for (const char *name : names)
    system->xSetSystemCall(system, name, reinterpret_cast<sqlite3_syscall_ptr>(call));
}

// As a volunteer would: again and again, until it works.
void Persist(const std::function<void()> &step)
{
  for (const QDeadlineTimer patience(5min);; QThread::msleep(200))
    try {
      const TThrowDBErrors throwing;
      const TWaitLimit limit(2s);
      return step();
    } catch (const EDatabaseError &error) {
      const auto *known = dynamic_cast<const ETableError *>(&error);
      Say(QString("refused %1 %2").arg(known ? known->Code : 0).arg(error.Message));
      if (patience.hasExpired())
        throw;
    }
}

void StoreCard(int chipNr, TTable &teiln, TScoreAuswertung &auswertung)
{
  TSIControlCard karte;
  karte.SNrKarte = chipNr;
  karte.SCVersion = 8;
  for (int i = 1; i <= Punches; ++i)
    karte.Posten[++karte.PostenZeiger] = {30 + i, 0, 10 * ZeitStunde + i * ZeitMinute};
  auswertung.Satz.ReadFromSIKarte(karte);
  teiln.Cancel();
  TBatch batch(teiln.Folder());
  if (teiln.Locate("ChipNr1", chipNr)) // the answer to its commit was lost
    return;
  WKDaten->CreateReserveTeiln(teiln, 1);
  teiln.Edit();
  teiln.Set("ChipNr1", chipNr);
  teiln.Post();
  auswertung.StoreSatz(teiln);
  batch.Commit();
}

void Fill(int cards)
{
  constexpr int FirstChip = 1'000'000;
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(teiln);
  TScoreAuswertung auswertung(1);
  TBatch batch(teiln.Folder());
  for (int i = 0; i < cards; ++i)
    StoreCard(FirstChip + i, teiln, auswertung);
  batch.Commit();
}

bool Store(int first, int last, int all, int kill)
{
  ReplaceCalls({"pwrite", "pwrite64"}, &WriteOrDie);
  TTable teiln = WKDaten->CreateWKTable("Teiln"), chip = WKDaten->CreateWKTable("Chip1");
  const TOpenDBTables open(teiln, chip);
  TScoreAuswertung auswertung(1);
  Say("ready");
  qint64 longest = 0;
  for (int chipNr = first; chipNr <= last; ++chipNr) {
    QElapsedTimer time;
    time.start();
    if (chipNr - first + 1 == kill)
      PagesToLive = 1 + chipNr % 3;
    Persist([&] { StoreCard(chipNr, teiln, auswertung); });
    longest = std::max(longest, time.elapsed());
    Say("ack " + QString::number(chipNr));
    // Both take turns to the end, however different their speeds are.
    for (const QDeadlineTimer next(3s); chip.RecordCount() < 2 * (chipNr % 1000) - 4 && !next.hasExpired();
         QThread::msleep(20))
      Persist([&] { chip.Refresh(); });
  }
  Say(QString("the longest took %1 ms").arg(longest));
  for (const QDeadlineTimer patience(5min); chip.RecordCount() < all && !patience.hasExpired(); QThread::msleep(200))
    Persist([&] { chip.Refresh(); });
  Say("sees " + QString::number(chip.RecordCount()));
  return chip.RecordCount() == all;
}

// Another laptop opens the event anew, as after a start of its program, and saves it.
bool Reopen(const QString &folder, int times)
{
  for (int round = 1; round <= times; ++round) {
    WKDaten.reset();
    CloseDataFolder({});
    WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    for (const QString &name : TableNames(folder)) {
      TTable table(folder, name);
      table.Open();
    }
    const QTemporaryDir copy;
    CopyDataFolder(folder, copy.path());
    Say(QString("opened %1").arg(round));
  }
  return true;
}

bool Verify(const QStringList &logs)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln"), chip = WKDaten->CreateWKTable("Chip1");
  const TOpenDBTables open(teiln, chip);
  TScoreAuswertung auswertung(1);
  QSet<int> whole;
  for (; !teiln.Eof(); teiln.Next()) {
    TChipSatz &satz = auswertung.Satz;
    satz.IdNr = teiln.Int("IdNr");
    if (satz.ReadFromDB(chip) && satz.ChipNr == teiln.Int("ChipNr1") && satz.Stempel.size() == Punches)
      whole += satz.ChipNr;
  }
  int acknowledged = 0, lost = 0;
  for (const QString &log : logs)
    for (const QByteArray &line : ReadFileBytes(log).split('\n'))
      if (line.startsWith("ack ")) {
        ++acknowledged;
        lost += !whole.contains(line.mid(4).toInt());
      }
  const qsizetype half = teiln.RecordCount() + chip.RecordCount() - 2 * whole.size();
  const qsizetype faults = RepairDataFolder(WKDaten->aktWKVerz).size();
  Say(QString("acknowledged %1, lost %2, half stored %3, faults in the file %4")
          .arg(acknowledged)
          .arg(lost)
          .arg(half)
          .arg(faults));
  return lost + half + faults == 0;
}

bool Run(const QString &verb, const QString &folder, const QStringList &more)
{
  const auto number = [&](int index) { return more.value(index).toInt(); };
  if (verb == "create") {
    TTolvaWKDaten().CreateNeuenWK(folder, 1);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    Fill(number(0));
    return true;
  }
  if (verb == "reopen") {
    PageMs = number(1);
    ReplaceCalls({"pread", "pread64"}, &ReadSlowly);
    return Reopen(folder, number(0));
  }
  Persist([&] { WKDaten = OpenWKDaten<TTolvaWKDaten>(folder); });
  return verb == "store"    ? Store(number(0), number(1), number(2), number(3))
         : verb == "verify" ? Verify(more)
                            : verb == "open";
}
} // namespace

int main(int argc, char **argv)
{
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QTemporaryDir user;
  qputenv("XDG_RUNTIME_DIR", QFile::encodeName(user.path()));
  const TApplication application(argc, argv);
  SetUserFoldersRoot(user.path());
  const TMessageScript messages;
  bool isGood = false;
  RunGuarded([&, arguments = application.arguments()] {
    const TTolvaAppCfg settings;
    isGood = Run(arguments.value(1), arguments.value(2), arguments.mid(3));
    WKDaten.reset();
  });
  for (const QString &message : messages.Shown())
    Say("message " + message.simplified());
  return isGood ? 0 : 1;
}
