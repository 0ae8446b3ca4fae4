// Several programs work in one folder at the same time.
#include "kit/FileCallsKit.h"
#include "kit/ServerFolder.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Repair.h"
#include "platform/tables/Sqlite.h"
#include "platform/tables/SystemCalls.h"
#include "platform/tables/Table.h"

#include <QDataStream>
#include <numeric>

namespace {
// Starts other processes on the same folder and checks that posts, batches, locks and rebuilds
// from several sides leave a complete table. Each helper is a function wrapped in a TProcessStep;
// those that are steered report on standard output and wait for a line on standard input, which
// the tests handle with Answer, Tell and TFollower. A reported line proves that the helper has
// reached a certain point, so a test reads it before it relies on that state or kills the process.
// The fixture's own cursor starts bound but closed.
const TTableDef PunchDef{
    "SpPunch", {{"IdNr"}, {"Who", TFieldType::Text, 10}, {"Zeit"}}, {{"", "IdNr", true}, {"Who", "Who"}}};

constexpr int PostsPerProcess = 10'000;

// What another program says, and what it is told.
void Say(const QString &word)
{
  // Output to a pipe is buffered, so without the flush the parent would wait for a line that has
  // not left this process.
  printf("%s\n", qPrintable(word));
  fflush(stdout);
}
void WaitForWord()
{
  char line[100];
  // At the end of input nobody is left to give a word, so the helper ends instead of going on.
  if (!fgets(line, sizeof line, stdin))
    exit(1);
}

int PostMany(const QStringList &arguments)
{
  TTable table(arguments[0], "SpPunch");
  table.Open();
  for (int i = 0; i < PostsPerProcess; ++i) {
    table.Append();
    // The id is left to the post: two programs run this loop at once, and a number chosen earlier
    // could be taken by the other in the meantime.
    table.NumberOnPost("IdNr");
    table.Set("Who", arguments[1]);
    table.Post();
  }
  Say("posted");
  WaitForWord();
  table.Refresh();
  Say(QString::number(table.RecordCount()));
  return 0;
}
const TProcessStep PostManyStep("PostMany", PostMany);

// Holds a table lock, 5000 uncommitted posts and a deletion until it gets a word or is killed.
// Commit is never called.
int HoldBatch(const QStringList &arguments)
{
  TTable table(arguments[0], "SpPunch");
  table.Open();
  table.Lock();
  TBatch batch(arguments[0]);
  for (int i = 0; i < 5000; ++i) {
    table.Append();
    table.NumberOnPost("IdNr");
    table.Post();
  }
  table.First();
  table.Delete();
  Say("half way");
  WaitForWord();
  return 0;
}
const TProcessStep HoldBatchStep("HoldBatch", HoldBatch);

// Killed while its changes are half written to the file.
int DieWriting(const QStringList &arguments)
{
  TConnection file(JoinPath(arguments[0], "WKCfg.Dat"), "SpPunch");
  // A cache of one page that may spill makes SQLite write changed pages to the file before the
  // transaction ends. The kill then leaves no chance to roll back, so the journal stays behind
  // with a half-changed file.
  file.Run("PRAGMA cache_size=1; PRAGMA cache_spill=1; BEGIN; UPDATE SpPunch SET Who='dead'");
  return raise(SIGKILL);
}
const TProcessStep DieWritingStep("DieWriting", DieWriting);

constexpr int BatchSize = 50;

int PostBatches(const QStringList &arguments)
{
  TTable table(arguments[0], "SpPunch");
  table.Open();
  // Runs until it is killed. Each round commits 50 records or none, so a count that is no multiple
  // of 50 reveals a torn batch.
  for (bool isFirst = true;; isFirst = false) {
    TBatch batch(arguments[0]);
    for (int i = 0; i < BatchSize; ++i) {
      table.Append();
      table.NumberOnPost("IdNr");
      table.Post();
    }
    batch.Commit();
    if (isFirst) // on a slow computer it would else be killed before it has written anything
      Say("begin");
  }
}
const TProcessStep PostBatchesStep("PostBatches", PostBatches);

// Does what it is told on each line: "open", "exclusive", "lock", "close", "set <id> <value>", "delete <id>",
// "rebuild", or "touch" to change the table Kat.
int Follow(const QStringList &arguments)
{
  TTable table(arguments[0], "SpPunch");
  char line[100];
  while (fgets(line, sizeof line, stdin)) {
    const QStringList words = QString(line).trimmed().split(' ');
    try {
      // Commands of one word set the exclusive flag, to true just for "exclusive". "set" and
      // "delete" have more words and leave the table open as it was.
      if (words.size() == 1) // "close", or to open it anew
        table.SetExclusive(words[0] == "exclusive");
      if (words[0] == "rebuild")
        RebuildTable(arguments[0], PunchDef);
      if (words[0] == "touch") {
        TTable kat(arguments[0], "Kat");
        kat.Open();
        kat.Append();
        kat.Set("KatNr", 1);
        kat.Post();
      }
      if (QStringList{"close", "rebuild", "touch"}.contains(words[0])) {
        Say("ok");
        continue;
      }
      table.Open();
      if (words[0] == "lock")
        table.Lock();
      table.Refresh();
      if (words.size() > 1 && !table.Locate("IdNr", words[1]))
        throw EDatabaseError("not found");
      if (words[0] == "set") {
        table.Edit();
        table.Set("Zeit", words[2]);
        table.Post();
      }
      if (words[0] == "delete")
        table.Delete();
      Say("ok");
    } catch (const ETableError &error) {
      // The code is the answer, and the loop goes on, so a test can provoke an error and still
      // steer this program afterwards.
      Say(QString::number(error.Code));
    }
  }
  return 0;
}
const TProcessStep FollowStep("Follow", Follow);

// Another computer for which each page takes 3 ms: opens all tables, and copies the folder. It tells how many pages it
// has read at most while nobody could write, and waits where it lets the others write for the first time.
int PagesAtOnce = 0, MostPagesAtOnce = 0;

ssize_t ReadSlowly(int file, void *bytes, size_t size, off64_t place)
{
  QThread::msleep(3);
  // Counts the pages since the last release of the whole file; CountUntilUnlocked takes the number
  // and starts again at 0.
  ++PagesAtOnce;
  return pread64(file, bytes, size, place);
}

int (*Control)(int, int, ...);

int CountUntilUnlocked(int file, int command, ...)
{
  va_list arguments;
  va_start(arguments, command);
  auto *range = va_arg(arguments, struct flock *);
  va_end(arguments);
  const int result = Control(file, command, range);
  // A length of 0 reaches to the end of the file, whatever its size. Releases of single ranges and
  // other lock commands do not end the count.
  if (command != F_SETLK || range->l_type != F_UNLCK || range->l_len != 0) // not the whole file
    return result;
  const int pages = std::exchange(PagesAtOnce, 0);
  // The real call above has already given back the lock, so others can write during this wait. It
  // happens once, since MostPagesAtOnce is above 0 from then on.
  if (MostPagesAtOnce == 0 && pages > 0) {
    Say("a part");
    WaitForWord();
  }
  MostPagesAtOnce = std::max(MostPagesAtOnce, pages);
  return result;
}

const TTableDef LongDef{"Teiln", {{"IdNr"}, {"Text", TFieldType::Text, 1000}}, {{"", "IdNr", true}}};

int OpenSlowly(const QStringList &arguments)
{
  InstallSystemCalls(); // before these
  // SQLite reads through one or the other of these two, depending on how it was built, so both are
  // slowed down.
  ReplaceFileCall("pread", &ReadSlowly);
  ReplaceFileCall("pread64", &ReadSlowly);
  // The replaced function is kept because CountUntilUnlocked still needs it to do the real
  // locking.
  Control = ReplaceFileCall("fcntl", &CountUntilUnlocked);
  TTable table(arguments[0], LongDef.Name);
  table.Open();
  Say(QString::number(table.RecordCount()));
  table.Close();
  CloseDataFolder(arguments[0]);
  CopyDataFolder(arguments[0], arguments[1]);
  Say(QString::number(MostPagesAtOnce));
  return getchar();
}
const TProcessStep SlowStep("OpenSlowly", OpenSlowly);

QString Answer(QProcess &process)
{
  // Data can arrive in pieces, so this waits for a whole line. If nothing comes for 120 seconds or
  // the process ends, the answer is a text that no test expects.
  while (!process.canReadLine())
    if (!process.waitForReadyRead(120'000))
      return "no answer";
  return QString(process.readLine()).trimmed();
}

// Ends the other program in good order at the end of a test.
class TFollower
{
public:
  explicit TFollower(const QString &folder)
      : FProcess(TProcessStep::Start("Follow", {folder}))
  {
  }
  ~TFollower()
  {
    // The closed channel makes fgets in Follow return null, so its loop ends and its table is
    // closed in the normal way. Without this the wait below would never end.
    FProcess->closeWriteChannel();
    FProcess->waitForFinished(-1);
  }
  QProcess &operator*() const { return *FProcess; }

private:
  const std::unique_ptr<QProcess> FProcess;
};

QString Tell(QProcess &process, const char *words)
{
  process.write(words);
  process.write("\n");
  return Answer(process);
}
} // namespace

class SharedFolderTest : public TAppTest
{
protected:
  SharedFolderTest()
      : FMemoryDisk("/dev/shm/tables-XXXXXX")
  {
    CreateDataFolder(Path());
    CreateTable(Path(), PunchDef);
    Table.Bind(Path(), "SpPunch");
  }
  ~SharedFolderTest() override
  {
    Table.Close();
    CloseDataFolder({});
  }
  // Uses the memory disk if it could be made, otherwise the event folder.
  QString Path() const { return FMemoryDisk.isValid() ? FMemoryDisk.path() : EventFolder(); }
  void Post(int id)
  {
    Table.Append();
    Table.Set("IdNr", id);
    Table.Post();
  }

  TTable Table;

private:
  QTemporaryDir FMemoryDisk; // thousands of single posts take minutes on a slow disk
};

TEST_F(SharedFolderTest, TwoProgramsPostAtTheSameTime)
{
  auto a = TProcessStep::Start("PostMany", {Path(), "A"}), b = TProcessStep::Start("PostMany", {Path(), "B"});
  EXPECT_EQ(Answer(*a), "posted");
  EXPECT_EQ(Answer(*b), "posted");
  // Both have reported "posted" by now, so each must also see the posts of the other, 20,000 in
  // all. The word itself does not matter; any line ends the wait.
  EXPECT_EQ(Tell(*a, "count"), QString::number(2 * PostsPerProcess));
  EXPECT_EQ(Tell(*b, "count"), QString::number(2 * PostsPerProcess));
  a->waitForFinished(-1);
  b->waitForFinished(-1);

  Table.Open();
  int expected = 0, ofA = 0;
  for (Table.First(); !Table.Eof(); Table.Next()) {
    // Ids from 1 without a gap or a repetition show that no number was given twice and no post was
    // lost.
    ASSERT_EQ(Table.Int("IdNr"), ++expected);
    ofA += Table.Str("Who") == "A";
  }
  EXPECT_EQ(expected, 2 * PostsPerProcess);
  EXPECT_EQ(ofA, PostsPerProcess);
}

TEST_F(SharedFolderTest, WhoReadsSlowlyHoldsUpNobody)
{
  constexpr int Records = 3000, FewPages = 120;
  CreateTable(Path(), LongDef);
  TTable table(Path(), LongDef.Name);
  table.Open();
  int id = 0;
  const auto post = [&] {
    table.Append();
    table.Set("IdNr", ++id);
    table.Set("Text", QString::number(id).repeated(200)); // so that they fill hundreds of pages
    table.Post();
    return id;
  };
  TBatch batch(Path());
  while (post() < Records) {
  }
  batch.Commit();

  auto slow = TProcessStep::Start("OpenSlowly", {Path(), Folder("Copy")});
  ASSERT_EQ(Answer(*slow), "a part");
  // The helper is paused between two stretches of reading, so this post must get through although
  // the other has not finished opening.
  post();
  slow->write("\n");
  // Keeps posting, about every 10 ms, while the helper works. The check of the state ends the loop
  // if the helper dies.
  const auto postUntilAnswer = [&] {
    while (!slow->canReadLine() && slow->state() != QProcess::NotRunning) {
      post();
      slow->waitForReadyRead(10);
    }
    return Answer(*slow).toInt();
  };
  EXPECT_GT(postUntilAnswer(), Records) << "what was posted meanwhile is there";
  // The first answer was the record count, this one is the largest number of pages in one stretch.
  // RecordCount is read first, as the declarations run from left to right and postUntilAnswer adds
  // records.
  const int before = table.RecordCount(), pages = postUntilAnswer();
  EXPECT_GT(pages, 1);
  EXPECT_LT(pages, FewPages) << "at once, while others wait";
  slow->write("\n");
  slow->waitForFinished(-1);

  EXPECT_EQ(RepairDataFolder(Folder("Copy")), QStringList());
  TTable copy(Folder("Copy"), LongDef.Name);
  copy.Open();
  EXPECT_GE(copy.RecordCount(), before);
  // Ids in an unbroken row show that the copy holds one state of the table and no mixture, though
  // posts went on while it was made.
  id = 0;
  for (copy.First(); !copy.Eof(); copy.Next())
    ASSERT_EQ(copy.Int("IdNr"), ++id);
  copy.Append(); // under a number that no record has
  copy.Set("IdNr", ++id);
  copy.Post();
  EXPECT_EQ(copy.RecordCount(), id);
}

TEST_F(SharedFolderTest, KilledProgramLeavesNothingHalfDone)
{
  Table.Open();
  Post(1);
  Post(2);
  auto other = TProcessStep::Start("HoldBatch", {Path()});
  ASSERT_EQ(Answer(*other), "half way");
  Table.Refresh();
  EXPECT_EQ(Table.RecordCount(), 2) << "readers see the state before the batch";
  CopyDataFolder(Path(), Folder("Copy"));
  kill(pid_t(other->processId()), SIGKILL);
  other->waitForFinished(-1);
  // The system frees the locks of a dead process, but whatever its batch has already written must
  // be undone by those who read next.
  Table.Refresh();
  EXPECT_EQ(Table.RecordCount(), 2);
  Post(3); // neither its transaction nor its table lock is in the way
  Table.Close();
  EXPECT_TRUE(CanOpenExclusive(Path(), "SpPunch"));
  TTable copy(Folder("Copy"), "SpPunch");
  copy.Open();
  EXPECT_EQ(copy.RecordCount(), 2) << "a copy taken in the middle of the batch";
}

// Another program rebuilds the table at the moment in which it is being opened here.
TEST_F(SharedFolderTest, TableIsReplacedWhileItOpens)
{
  struct TWatch : TTableLink {
    std::function<void()> Next;
    void RecordsChanged() override
    {
      // Next is taken out before it is called, so a further report during the call does nothing.
      std::exchange(Next, [] {})();
    }
  } watch;
  CreateTable(Path(), {"Kat", {{"KatNr"}}, {}});
  TTable kat(Path(), "Kat");
  kat.Open();
  Table.Open();
  Table.Close(); // its records stay in memory
  const TFollower other(Path());
  ASSERT_EQ(Tell(*other, "touch"), "ok");
  // The change to Kat is still unread here. The opening of Table below notices it and reports to
  // watch, and at that moment the other program rebuilds SpPunch. If it were set before "touch",
  // the rebuild could come too early.
  watch.Next = [&] { EXPECT_EQ(Tell(*other, "rebuild"), "ok"); };
  kat.AddLink(&watch);
  Table.Open();
  Post(1);
  EXPECT_EQ(Table.RecordCount(), 1);
}

TEST_F(SharedFolderTest, ClosedFolderIsCompleteWithoutAJournal)
{
  Table.Open();
  TBatch batch(Path());
  for (int id = 1; id <= 2000; ++id)
    Post(id);
  batch.Commit();
  TProcessStep::Start("DieWriting", {Path()})->waitForFinished(-1);
  const QString file = JoinPath(Path(), "WKCfg.Dat"), packed = Folder("Packed"),
                orphan = JoinPath(Folder("Orphan"), "WKCfg.Dat-journal");
  ASSERT_TRUE(HasUnfinishedChange(file));
  QFile::copy(file + "-journal", orphan);
  CloseDataFolder(Folder("Orphan"));
  EXPECT_FALSE(QFileInfo::exists(orphan)) << "it would spoil a backup that is restored there";

  CloseDataFolder(Path());
  EXPECT_TRUE(QFileInfo::exists(file + "-journal")) << "other computers hold it open";
  // The journal is left behind on purpose: the copied file alone would still contain "dead" if
  // closing the folder had not undone the half-written update.
  for (const QString &name : QDir(Path()).entryList(QDir::Files))
    if (!IsEngineFile(name))
      QFile::copy(JoinPath(Path(), name), JoinPath(packed, name));
  EXPECT_EQ(QDir(packed).entryList(QDir::Files), QStringList("WKCfg.Dat"));
  TTable copy(packed, "SpPunch");
  copy.Open();
  EXPECT_EQ(copy.RecordCount(), 2000);
  EXPECT_FALSE(copy.Locate("Who", "dead"));
}

TEST_F(SharedFolderTest, AJournalFromElsewhereTouchesNoOtherFile)
{
  Table.Open();
  TBatch batch(Path());
  for (int id = 1; id <= 2000; ++id)
    Post(id);
  batch.Commit();
  CloseDataFolder(Path());
  TProcessStep::Start("DieWriting", {Path()})->waitForFinished(-1);
  const QString victim = JoinPath(Folder("Other"), "WKCfg.Dat-journal"), own = JoinPath(Path(), "WKCfg.Dat");
  WriteFileAtomic(victim, "x");
  const QByteArray name = QFile::encodeName(victim);
  QFile journal(own + "-journal");
  ASSERT_TRUE(journal.open(QIODevice::Append));
  QDataStream(&journal) << quint32(name.size()) << quint32(std::accumulate(name.begin(), name.end(), 0));
  const QByteArray numbers = ReadFileBytes(journal.fileName()).right(8);
  journal.resize(journal.size() - 8);
  journal.write(QByteArray(4, 0) + name + numbers + QByteArray::fromHex("d9d505f920a163d7"));
  journal.close();

  const auto code = [&] {
    try {
      Table.Open();
    } catch (const ETableError &error) {
      return error.Code;
    }
    return 0;
  };
  // The opening is refused and the file in the other folder keeps its content. After the repair
  // the table opens with the 2000 committed records and nothing of the unfinished update.
  EXPECT_EQ(code(), ETableError::ForeignJournal);
  EXPECT_EQ(ReadFileBytes(victim), "x");
  EXPECT_EQ(RepairDataFolder(Path()), QStringList());
  EXPECT_EQ(code(), 0);
  EXPECT_EQ(Table.RecordCount(), 2000);
  EXPECT_FALSE(Table.Locate("Who", "dead"));
  EXPECT_EQ(ReadFileBytes(victim), "x");
}

TEST_F(SharedFolderTest, KilledAtAnyMoment)
{
  Table.Open();
  for (int round = 0; round < 20; ++round) {
    auto other = TProcessStep::Start("PostBatches", {Path()});
    ASSERT_EQ(Answer(*other), "begin");
    // The pause grows by 317 microseconds a round, from 1000 to 7023, so that the kills hit
    // different stages of a batch.
    QThread::usleep(1000 + round * 317);
    kill(pid_t(other->processId()), SIGKILL);
    other->waitForFinished(-1);
    Table.Refresh();
    ASSERT_EQ(Table.RecordCount() % BatchSize, 0);
  }
  EXPECT_GT(Table.RecordCount(), 0);
  Table.Last();
  // The last id equals the count, so batches that were undone have used up no numbers.
  EXPECT_EQ(Table.Int("IdNr"), Table.RecordCount());
  EXPECT_TRUE(RepairDataFolder(Path()).isEmpty());
}

// The server has given the lock to another computer in the middle of a change.
TEST_F(SharedFolderTest, WhoHasLostTheLockWritesNothingOverTheOthers)
{
  Server.Mount(Path(), "nfs4", Folder() + "/mounts");
  CloseDataFolder(Path());
  Table.Open();
  Post(1);
  const TFollower other(Path());
  {
    TBatch batch(Path());
    Post(2);
    // POSIX locks belong to the process and the file, so closing any descriptor of the file drops
    // them all, even those taken through another descriptor.
    EXPECT_TRUE(QFile(JoinPath(Path(), "WKCfg.Dat")).open(QFile::ReadOnly)); // its end gives back every lock
    // The other program can now write although the batch here is still open. Commit must notice
    // this and throw; record 2 is then lost, but the value 100 of the other stays.
    EXPECT_EQ(Tell(*other, "set 1 100"), "ok");
    EXPECT_THROW(batch.Commit(), ETableError);
  }
  Server.Mounts.clear();
  Table.Refresh();
  EXPECT_EQ(Table.RecordCount(), 1);
  EXPECT_EQ(Table.Int("Zeit"), 100);
  Table.Close();
  EXPECT_EQ(RepairDataFolder(Path()), QStringList());
}

TEST_F(SharedFolderTest, RecordChangedElsewhere)
{
  Table.Open();
  for (int id = 1; id <= 5; ++id)
    Post(id);
  const TFollower other(Path());
  const auto code = [](const std::function<void()> &step) {
    try {
      step();
    } catch (const ETableError &error) {
      return error.Code;
    }
    return 0;
  };
  // on edit
  Table.Locate("IdNr", 1);
  ASSERT_EQ(Tell(*other, "set 1 100"), "ok");
  EXPECT_EQ(code([&] { Table.Edit(); }), ETableError::RecordChanged);
  // The second try succeeds, because the refused one has brought in the values of the other
  // program.
  Table.Edit();
  EXPECT_EQ(Table.Int("Zeit"), 100);
  // on post, and the usual answer: refresh and try again, which keeps the changes of both
  Table.Set("Who", "me");
  ASSERT_EQ(Tell(*other, "set 1 200"), "ok");
  EXPECT_EQ(code([&] { Table.Post(); }), ETableError::RecordChanged);
  EXPECT_EQ(Table.State(), TTableState::Edit);
  // The refresh fetches Zeit = 200 from the other program and keeps the pending Who, and Retry
  // then repeats the post within the same call.
  Table.OnPostError = [&](const EDatabaseError &, TErrorAction &action) {
    Table.Refresh();
    action = TErrorAction::Retry;
  };
  Table.Post();
  EXPECT_EQ(Table.Int("Zeit"), 200);
  EXPECT_EQ(Table.Str("Who"), "me");
  // on delete
  Table.Locate("IdNr", 2);
  ASSERT_EQ(Tell(*other, "set 2 100"), "ok");
  EXPECT_EQ(code([&] { Table.Delete(); }), ETableError::RecordChanged);
  Table.Delete();
  EXPECT_EQ(Table.Int("IdNr"), 3);
  // a record in edit that another program deletes
  Table.Edit();
  Table.Set("Who", "me");
  ASSERT_EQ(Tell(*other, "delete 3"), "ok");
  EXPECT_EQ(code([&] { Table.Post(); }), ETableError::RecordChanged);
  Table.Cancel();
  EXPECT_EQ(Table.Int("IdNr"), 3) << "the cursor never slips onto another record by itself";
  EXPECT_EQ(code([&] { Table.Edit(); }), ETableError::RecordChanged);
  // Until this refresh the cursor stays on the deleted record. Now it moves to the next one, and
  // 1, 4 and 5 are left.
  Table.Refresh();
  EXPECT_EQ(Table.Int("IdNr"), 4);
  EXPECT_EQ(Table.RecordCount(), 3);
}

TEST_F(SharedFolderTest, LocksAndExclusiveUse)
{
  const TFollower other(Path());
  EXPECT_EQ(Tell(*other, "open"), "ok");
  EXPECT_FALSE(CanOpenExclusive(Path(), "SpPunch"));
  EXPECT_EQ(Tell(*other, "close"), "ok");
  EXPECT_TRUE(CanOpenExclusive(Path(), "SpPunch"));

  const QString locked = QString::number(ETableError::Locked), needed = QString::number(ETableError::ExclusiveNeeded);
  Table.Open();
  EXPECT_FALSE(CanOpenExclusive(Path(), "SpPunch")) << "an own cursor counts too";
  EXPECT_EQ(Tell(*other, "exclusive"), needed);
  Table.Lock();
  Post(1);
  EXPECT_EQ(Tell(*other, "close"), "ok");
  // The lock held here refuses a second lock as well as a plain change. After Unlock the same
  // "set" passes.
  EXPECT_EQ(Tell(*other, "lock"), locked);
  EXPECT_EQ(Tell(*other, "set 1 5"), locked);
  Table.Unlock();
  EXPECT_EQ(Tell(*other, "set 1 5"), "ok");
  Table.Close();
  EXPECT_EQ(Tell(*other, "exclusive"), "ok");
  // Caught by hand so that the code and the table name in the error can both be checked.
  try {
    Table.Open();
    ADD_FAILURE() << "opened a table that another program holds exclusively";
  } catch (const ETableError &error) {
    EXPECT_EQ(error.Code, ETableError::Locked);
    EXPECT_EQ(error.TableName, "SpPunch");
  }
}
