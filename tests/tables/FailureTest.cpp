// What goes wrong on a disk: each fault has its own error, nothing is lost and the program goes on.
#include "kit/FileCallsKit.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/tables/FileLocks.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Table.h"
#include "platform/tables/Waiting.h"

#include <csignal>
#include <fcntl.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <unistd.h>

namespace {
// Breaks the real file system below an open table, then checks the error code, the records that
// remain and that work can go on. The fixture opens the cursor Log on a fresh event folder with
// record 1; a test fills, locks, damages, moves or replaces the file, runs the failing step
// through CodeOf and then posts or opens again. Two steps run in processes of their own, as one
// gives up its user rights and the other is meant to die while it writes.
const TTableDef LogDef{"Log", {{"IdNr"}, {"Text", TFieldType::Text, 250}}, {{"", "IdNr", true}}};

// Gives 0 when nothing is thrown, -1 for EReadOnlyError and otherwise the code of the table error.
// Other exceptions pass through.
int CodeOf(const std::function<void()> &step)
{
  try {
    step();
  } catch (const ETableError &error) {
    return error.Code;
  } catch (const EReadOnlyError &) {
    return -1;
  }
  return 0;
}

int PostWithoutRights(const QStringList &arguments)
{
  // The group goes first: after setuid the process is no longer root and setgid would fail.
  if (geteuid() == 0 && (setgid(65534) != 0 || setuid(65534) != 0)) // rights do not hold for root
    return 2;
  TTable table(arguments[0], "Log");
  table.Open();
  const bool isReadOnly = !table.CanModify() && table.Int("IdNr") == 1;
  if (!isReadOnly || CodeOf([&] { table.Edit(); }) != -1 || CodeOf([&] { table.Append(); }) != -1)
    return 1;
  // Tells the parent that the read-only part has passed; getchar then waits until the rights are
  // changed. Without the flush the line would stay in the buffer and both programs would wait
  // forever.
  puts("give me the rights");
  fflush(stdout);
  getchar();
  table.Refresh();
  table.Append();
  table.Set("IdNr", 2);
  table.Post();
  return 0;
}
const TProcessStep PostWithoutRightsStep("PostWithoutRights", PostWithoutRights);

const TProcessStep DieCreating("DieCreating", [](const QStringList &arguments) {
  DieAtWrite(arguments[1].toInt());
  CreateDataFolder(arguments[0]);
  return 0;
});
} // namespace

class FailureTest : public TAppTest
{
protected:
  FailureTest()
  {
    CreateDataFolder(EventFolder());
    CreateTable(EventFolder(), LogDef);
    Log.Bind(EventFolder(), "Log");
    Log.Open();
    Post(1, 1);
  }
  ~FailureTest() override
  {
    Log.Close();
    CloseDataFolder({});
  }
  // Stops at the first record that fails and leaves it pending, so whoever expects an error calls
  // Cancel afterwards. Post(2, 1000) uses the ids 2 to 1001.
  void Post(int first, int count)
  {
    for (int id = first; id < first + count; ++id) {
      Log.Append();
      Log.Set("IdNr", id);
      Log.Set("Text", QString(250, 'x'));
      Log.Post();
    }
  }
  QString FileName() const { return JoinPath(EventFolder(), "WKCfg.Dat"); }

  TTable Log;
};

TEST_F(FailureTest, FullDisk)
{
  struct rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  // Leaves 20,000 bytes to grow, room for about 80 texts of 250 letters, so 1000 posts must fail.
  // Only the soft limit is lowered, as a process without root could not raise the hard one again.
  const struct rlimit full = {rlim_t(QFileInfo(FileName()).size() + 20'000), before.rlim_max};
  // With the signal ignored, a write past the limit returns an error; by default the signal would
  // end the program.
  const auto ignored = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  const int single = CodeOf([&] { Post(2, 1000); });
  const int posted = Log.RecordCount();
  Log.Cancel();
  // The exception ends the block without a finished Commit, so the deletion of the first record
  // has to be undone together with the posts.
  const int batch = CodeOf([&] {
    TBatch all(EventFolder());
    Log.First();
    Log.Delete();
    Post(5000, 1000);
    all.Commit();
  });
  Log.Cancel();
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, ignored);

  EXPECT_EQ(single, ETableError::DiskFull);
  EXPECT_EQ(batch, ETableError::DiskFull);
  EXPECT_GT(posted, 10);
  EXPECT_EQ(Log.RecordCount(), posted) << "the batch left nothing";
  Post(5000, 1); // there is room again
  Log.Close();
  CloseDataFolder({});
  Log.Open();
  EXPECT_EQ(Log.RecordCount(), posted + 1);
}

TEST_F(FailureTest, FolderWithoutWriteAccess)
{
  Log.Close();
  CloseDataFolder({});
  const auto rights = QFile::permissions(EventFolder());
  const auto open = QFile::ReadOther | QFile::ExeOther;
  // The helper runs as another user, who must be able to pass through each folder between the
  // temporary one and the event folder.
  for (QString folder = QFileInfo(EventFolder()).path(); folder.startsWith(QDir::tempPath() + '/');
       folder = QFileInfo(folder).path())
    QFile::setPermissions(folder, QFile::permissions(folder) | open);
  QFile::setPermissions(EventFolder(), QFile::ReadUser | QFile::ExeUser | open);
  auto other = TProcessStep::Start("PostWithoutRights", {EventFolder()});
  other->waitForReadyRead(-1);
  QFile::setPermissions(EventFolder(), rights | open | QFile::WriteOther);
  for (const QString &name : {FileName(), FileName() + "-journal"})
    QFile::setPermissions(name, QFile::permissions(name) | QFile::ReadOther | QFile::WriteOther);
  other->write("\n");
  other->waitForFinished(-1);
  EXPECT_EQ(other->exitCode(), 0);
  Log.Open();
  EXPECT_EQ(Log.RecordCount(), 2);
}

TEST_F(FailureTest, DamagedFile)
{
  TBatch batch(EventFolder());
  Post(2, 2000);
  batch.Commit();
  Log.Close();
  CloseDataFolder({});
  QFile file(FileName());
  ASSERT_TRUE(file.open(QFile::ReadWrite));
  // Integer division rounds the middle down to the start of a page, so that just one page is
  // overwritten: of 600,000 bytes, 300,000 / 4096 gives 73, and the damage starts at 299,008.
  file.seek(file.size() / 2 / 4096 * 4096);
  file.write(QByteArray(4096, 'z'));
  file.close();
  EXPECT_EQ(CodeOf([&] { Log.Open(); }), ETableError::Corrupt);
  EXPECT_FALSE(Log.Active());

  EXPECT_FALSE(RepairDataFolder(EventFolder()).isEmpty());
  Log.Open();
  // A page of 4096 bytes holds at most 16 texts of 250 letters, so of 2001 records more than 1980
  // must be left.
  EXPECT_GT(Log.RecordCount(), 1980) << "one page of records is lost, not more";
  Post(5000, 1);

  Log.Close();
  CloseDataFolder({});
  WriteFileAtomic(FileName(), QByteArray(5000, 'z'));
  EXPECT_EQ(CodeOf([&] { Log.Open(); }), ETableError::Corrupt);
}

TEST_F(FailureTest, MissingTableFolderAndLocale)
{
  const QString no = JoinPath(EventFolder(), "No");
  EXPECT_EQ(CodeOf([&] { TTable(EventFolder(), "Nix").Open(); }), ETableError::NoTable);
  EXPECT_EQ(CodeOf([&] { TTable(no, "Nix").Open(); }), ETableError::NoFolder);
  EXPECT_EQ(CodeOf([&] { CreateTable(EventFolder(), {"A", {{"IdNr"}}, {}}, 4711); }), ETableError::UnknownLocale);
  EXPECT_FALSE(TableExists(EventFolder(), "A"));
  EXPECT_FALSE(QFileInfo::exists(no)) << "asking creates nothing";

  // A folder that is deleted and made anew while a cursor is open.
  QDir(EventFolder()).removeRecursively();
  CreateDataFolder(EventFolder());
  CreateTable(EventFolder(), LogDef);
  // The test has not closed Log; the cursor must notice by itself that its folder is gone.
  EXPECT_FALSE(Log.Active());
  Log.Open();
  EXPECT_EQ(Log.RecordCount(), 0);
}

// A stick that is pulled out while its tables are open, and put in again as another device.
TEST_F(FailureTest, DriveGoesAndComesBack)
{
  const QString away = Folder() + "/Away";
  // Copies instead of renaming back, so that the path leads to a new file while handles still open
  // belong to the old one. Removing the old folder frees its name for the next rename.
  const auto back = [&] {
    QDir().mkdir(EventFolder());
    QFile::copy(JoinPath(away, "WKCfg.Dat"), FileName());
    QDir(away).removeRecursively();
  };
  Log.Edit();
  Log.Set("Text", "typed");
  QDir().rename(EventFolder(), away);
  EXPECT_EQ(CodeOf([&] { Log.Post(); }), ETableError::NoFolder);
  EXPECT_EQ(CodeOf([&] { Log.Refresh(); }), ETableError::NoFolder);
  back();
  // No second Edit is needed: the failed Post has kept the typed text.
  Log.Post();
  Log.Refresh();
  EXPECT_EQ(Log.Str("Text"), "typed");

  const int batch = CodeOf([&] {
    TBatch all(EventFolder());
    Post(2, 10);
    QDir().rename(EventFolder(), away);
    all.Commit();
  });
  EXPECT_EQ(batch, ETableError::NoFolder);
  EXPECT_EQ(Log.RecordCount(), 1);
  back();
  Post(2, 1);
  CloseDataFolder({});
  Log.Open();
  EXPECT_EQ(Log.RecordCount(), 2);
  EXPECT_EQ(Log.Str("Text"), "typed");
}

// The network goes at each of the lock calls of a post in turn, and comes back.
TEST_F(FailureTest, LocksCannotBeGivenBack)
{
  using TControl = int (*)(int, int, ...);
  sqlite3_vfs *system = sqlite3_vfs_find(nullptr);
  // Static, because a lambda that becomes a plain function pointer cannot capture anything.
  static const auto control = reinterpret_cast<TControl>(system->xGetSystemCall(system, "fcntl"));
  static int callsLeft;
  // With callsLeft = 3 three calls pass; from the fourth on they get the file number -1 and fail,
  // until the real function is put back.
  const auto failing =
      +[](int file, int command, void *range) { return control(--callsLeft < 0 ? -1 : file, command, range); };
  const TWaitLimit limit(std::chrono::milliseconds(100));
  for (int calls = 0; calls < 12; ++calls) {
    callsLeft = calls;
    system->xSetSystemCall(system, "fcntl", reinterpret_cast<sqlite3_syscall_ptr>(failing));
    const bool isStored = CodeOf([&] { Post(100 + calls, 1); }) == 0;
    system->xSetSystemCall(system, "fcntl", reinterpret_cast<sqlite3_syscall_ptr>(control));
    Log.Cancel();
    ASSERT_EQ(CodeOf([&] { Post(200 + calls, 1); }), 0) << calls;
    // A post that reported success must be found. After an error the test accepts either outcome
    // for that record.
    EXPECT_TRUE(!isStored || Log.Locate("IdNr", 100 + calls)) << calls;
  }
}

TEST_F(FailureTest, TheLockFileIsOpenedAnewWhenItsHandleHasDied)
{
  const QString folder = Folder("Locks"), name = QFileInfo(folder).canonicalFilePath() + '/' + TFileLocks::FileName;
  TFileLocks mine(folder);
  ASSERT_TRUE(mine.Take("Kat", TFileLocks::Open, TFileLocks::Shared));
  // A descriptor opened with O_PATH can neither read nor lock. The loop puts it under the numbers
  // of the real handles, so the lock object still holds a number that looks open.
  const int dead = open(qPrintable(name), O_PATH);
  for (const QFileInfo &handle : QDir("/proc/self/fd").entryInfoList(QDir::Files))
    if (handle.symLinkTarget() == name)
      dup2(dead, handle.fileName().toInt());
  close(dead);
  TFileLocks other(folder);
  ASSERT_TRUE(other.IsAlone());
  EXPECT_TRUE(mine.Take("Log", TFileLocks::Write, TFileLocks::Exclusive));
  EXPECT_FALSE(other.IsFree("Log", TFileLocks::Write));
  // The lock on Kat was taken before the handle died and must be in force again, not just the new
  // one on Log.
  EXPECT_FALSE(other.Take("Kat", TFileLocks::Open, TFileLocks::Exclusive));
}

// Another computer puts another event into the folder. Nothing of the old one may get into it.
TEST_F(FailureTest, AnotherEventInThisFolder)
{
  const QString other = Folder("Other");
  CreateDataFolder(other);
  CreateTable(other, LogDef);
  CloseDataFolder(other);
  Log.Edit();
  Log.Set("Text", "typed");
  // This replaces the file at one stroke, while a handle that is still open leads to the old one.
  // QFile::rename would refuse an existing target.
  ASSERT_EQ(std::rename(qPrintable(JoinPath(other, "WKCfg.Dat")), qPrintable(FileName())), 0);
  EXPECT_EQ(CodeOf([&] { Log.Post(); }), ETableError::RecordChanged);
  Log.Cancel();
  Log.Refresh();
  EXPECT_EQ(Log.RecordCount(), 0);
  Post(7, 1);
  EXPECT_EQ(Log.RecordCount(), 1);
}

TEST_F(FailureTest, ACopyThatIsWrittenOverTheOpenFileIsReadAnew)
{
  // Overwrites the same file in place, so the path still leads to the file that is open; the
  // resize cuts off what a longer file had beyond the copy.
  const auto copyBack = [this](const QByteArray &copy) {
    QFile file(FileName());
    EXPECT_TRUE(file.open(QFile::ReadWrite) && file.write(copy) == copy.size() && file.resize(copy.size()));
  };
  const auto ids = [this] {
    QStringList all;
    for (Log.Refresh(), Log.First(); !Log.Eof(); Log.Next())
      all += Log.Str("IdNr");
    return all.join(' ');
  };
  const QByteArray early = ReadFileBytes(FileName());
  Post(2, 2);
  const QByteArray other = ReadFileBytes(FileName()); // which goes on from the early one as that does below
  copyBack(early);
  EXPECT_EQ(ids(), "1");
  Post(4, 1);
  copyBack(other);
  EXPECT_EQ(ids(), "1 2 3");
  Post(4, 1);
  CloseDataFolder({});
  Log.Open();
  EXPECT_EQ(ids(), "1 2 3 4");
}

TEST_F(FailureTest, BatchUnderAnotherNameOfTheFolder)
{
  const QString link = Folder() + "/Link";
  ASSERT_TRUE(QFile::link(EventFolder(), link));
  {
    // The batch is opened through the link and the cursor through the real path. Without Commit,
    // the end of the batch has to undo the post all the same.
    TBatch batch(link);
    Post(2, 1);
  }
  EXPECT_EQ(Log.RecordCount(), 1);
  Post(2, 1);
  CloseDataFolder(link);
  Log.Open();
  EXPECT_EQ(Log.RecordCount(), 2);
}

TEST_F(FailureTest, ANewFileWhoseProgramWasKilledIsMadeAgain)
{
  int kills = 0;
  // The first run is to die at write 1, the next at write 2, each in a new folder, until one gets
  // through. CreateTable must then succeed on whatever that run has left.
  for (bool wasKilled = true; wasKilled; kills += wasKilled) {
    const QString folder = Folder("New" + QString::number(kills));
    const auto creating = TProcessStep::Start("DieCreating", {folder, QString::number(kills + 1)});
    creating->waitForFinished(-1);
    wasKilled = creating->exitStatus() == QProcess::CrashExit;
    EXPECT_EQ(CodeOf([&] { CreateTable(folder, LogDef); }), 0) << kills;
  }
  EXPECT_GT(kills, 3);
  WriteFileAtomic(Folder("Foreign") + "/WKCfg.Dat", "not ours");
  EXPECT_EQ(CodeOf([&] { CreateDataFolder(Folder("Foreign")); }), ETableError::Corrupt);
  EXPECT_EQ(ReadFileBytes(Folder("Foreign") + "/WKCfg.Dat"), "not ours");
}
