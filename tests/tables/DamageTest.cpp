// Files that are damaged or come from elsewhere: they are refused, and the repair saves what can be read.
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Sqlite.h"
#include "platform/tables/Table.h"

#include <random>

namespace {
constexpr int Records = 500, PageSize = 4096;

// Another program has the table open.
const TProcessStep HoldOpenStep("HoldOpen", [](const QStringList &arguments) {
  TTable table(arguments[0], arguments[1]);
  table.Open();
  puts("open");
  fflush(stdout);
  getchar();
  return 0;
});

const TProcessStep RepairStep("Repair", [](const QStringList &arguments) {
  puts("ready");
  fflush(stdout);
  getchar();
  try {
    RepairIfDamaged(arguments[0], arguments[1]);
  } catch (const ETableError &) { // the other one is at it
  }
  return 0;
});

class DamageTest : public TAppTest
{
protected:
  DamageTest()
  {
    CreateDataFolder(EventFolder());
    TBatch batch(EventFolder());
    for (const char *name : {"Chip1", "Chip2"}) {
      CreateTable(EventFolder(), {name, {{"IdNr"}, {"Text", TFieldType::Text}, {"Km", TFieldType::Float}}, {}});
      for (int id = 1; id <= Records; ++id)
        Post(name, id);
    }
    batch.Commit();
    CloseDataFolder({});
    Sound = ReadFileBytes(FileName);
  }
  ~DamageTest() override { CloseDataFolder({}); }

  static QString TextOf(const QString &table, int id) { return table.repeated(id == 7 ? 3000 : 20); }
  void Post(const QString &name, int id)
  {
    TTable table(EventFolder(), name);
    table.Open();
    table.Append();
    table.Set("IdNr", -1000 * id);
    table.Set("Text", TextOf(name, id));
    table.Set("Km", id / 4.0);
    table.Post();
  }
  int Intact(const QString &name)
  {
    TTable table(EventFolder(), name);
    int count = 0;
    for (table.Open(); !table.Eof(); table.Next()) {
      const int id = table.Int("IdNr") / -1000;
      count += table.Str("Text") == TextOf(name, id) && table.Float("Km") == id / 4.0;
    }
    return count;
  }
  void Replace(const QByteArray &content)
  {
    CloseDataFolder({});
    WriteFileAtomic(FileName, content);
  }

  const QString FileName = JoinPath(EventFolder(), "WKCfg.Dat");
  QByteArray Sound;
};

TEST_F(DamageTest, RepairSavesWhatCanBeReadAndKeepsEveryDamagedFile)
{
  const auto wiped = [this](int page, int size) {
    return QByteArray(Sound).replace(page * PageSize, size, QByteArray(size, 'z'));
  };
  const struct {
    const char *Name;
    QByteArray Content;
    int MostLost;
  } cases[] = {
      {"cut off", Sound.chopped(PageSize), 40},
      {"header", wiped(0, 100), 0},
      {"list of the tables' pages", wiped(0, PageSize), 0},
      {"first page of Chip1", wiped(5, PageSize), 0},
  };
  int repairs = 0;
  for (const auto &[name, content, mostLost] : cases) {
    SCOPED_TRACE(name);
    Replace(content);
    EXPECT_THROW(Intact("Chip1"), ETableError);
    EXPECT_FALSE(RepairDataFolder(EventFolder()).isEmpty());
    EXPECT_NEAR(Intact("Chip1") + Intact("Chip2"), 2 * Records, mostLost);
    Post("Chip2", 1000);
    EXPECT_EQ(RepairDataFolder(EventFolder()), QStringList());
    EXPECT_EQ(QDir(EventFolder()).entryList({"*.defekt"}).size(), ++repairs);
  }
  EXPECT_EQ(ReadFileBytes(FileName + ".defekt"), cases[0].Content);

  Replace(QByteArray(Sound.size(), 'z'));
  EXPECT_THROW(RepairDataFolder(EventFolder()), ETableError);
  EXPECT_EQ(QFileInfo(FileName).size(), Sound.size());
}

TEST_F(DamageTest, AFileOfItsOwnIsPutAsideOnlyWhenItIsDamagedAndNobodyHasItOpen)
{
  const QString logs = Folder("Logs"), name = JoinPath(logs, "Chip1.DAT");
  const auto aside = [&] { return QDir(logs).entryList({"*.defekt"}).size(); };
  CopyTable(EventFolder(), "Chip1", logs, "Chip1");
  RepairIfDamaged(logs, "Chip1");
  EXPECT_EQ(aside(), 0);

  const auto other = TProcessStep::Start("HoldOpen", {logs, "Chip1"});
  other->waitForReadyRead(-1);
  CloseDataFolder({});
  const auto write = [&](const QByteArray &content) {
    QFile file(name);
    EXPECT_TRUE(file.open(QFile::ReadWrite) && file.write(content) == content.size());
  };
  const QByteArray sound = ReadFileBytes(name);
  write(sound.first(sound.size() - 2 * PageSize) + QByteArray(PageSize, 0));
  EXPECT_THROW(RepairIfDamaged(logs, "Chip1"), ETableError);
  other->write("\n");
  other->waitForFinished(-1);
  {
    const TFullDisk full;
    EXPECT_THROW(RepairIfDamaged(logs, "Chip1"), ETableError);
  }
  EXPECT_EQ(aside(), 0);
  CopyTable(EventFolder(), "Chip2", logs, "Chip2");
  TTable another(logs, "Chip2"), table(logs, "Chip1");
  another.Open();
  RepairIfDamaged(logs, "Chip1");
  EXPECT_TRUE(another.Active());
  table.Open();
  EXPECT_NEAR(table.RecordCount(), Records, 100);
  EXPECT_EQ(aside(), 1);

  CloseDataFolder({});
  write(QByteArray(sound.size(), 'z'));
  RepairIfDamaged(logs, "Chip1");
  EXPECT_FALSE(TableExists(logs, "Chip1"));
  EXPECT_EQ(aside(), 2);
}

TEST_F(DamageTest, TwoProgramsThatFindTheSameDamageLoseNothing)
{
  const QString logs = Folder("Logs"), name = JoinPath(logs, "Chip1.DAT");
  CopyTable(EventFolder(), "Chip1", logs, "Chip1");
  CloseDataFolder({});
  QByteArray damaged = ReadFileBytes(name);
  damaged.replace(damaged.size() - 2 * PageSize, PageSize, QByteArray(PageSize, 0));
  for (int round = 1; round <= 10; ++round) {
    WriteFileAtomic(name, damaged);
    const std::unique_ptr<QProcess> programs[] = {TProcessStep::Start("Repair", {logs, "Chip1"}),
                                                  TProcessStep::Start("Repair", {logs, "Chip1"})};
    for (const auto &program : programs)
      program->waitForReadyRead(-1);
    for (const auto &program : programs) {
      program->write("\n");
      program->waitForBytesWritten(-1);
    }
    for (const auto &program : programs)
      program->waitForFinished(-1);
    ASSERT_TRUE(TableExists(logs, "Chip1")) << round;
    TTable table(logs, "Chip1");
    table.Open();
    EXPECT_NEAR(table.RecordCount(), Records, 100) << round;
    table.Close();
    CloseDataFolder({});
  }
}

TEST_F(DamageTest, RepairAlwaysEndsWithASoundFile)
{
  QList<QByteArray> files{qUncompress(ReadFileBytes(JoinPath(SourceFolder(), "tests/tables/OutOfOrder.Dat.z")))};
  std::mt19937 dice(1);
  for (int i = qEnvironmentVariableIntValue("DAMAGED_FILES"); i > -100; --i) {
    QByteArray &file = files.emplace_back(Sound);
    for (int bytes = 0; bytes < 10; ++bytes) // every second one where a page keeps its structure
      file[dice() % (file.size() / PageSize) * PageSize + dice() % (bytes % 2 ? 32 : PageSize)] = char(dice());
  }
  int hopeless = 0;
  for (const QByteArray &file : files) {
    Replace(file);
    try {
      RepairDataFolder(EventFolder());
    } catch (const EDatabaseError &) {
      EXPECT_NE(&file, &files.first());
      ++hopeless;
      continue;
    }
    QFile::remove(FileName + ".defekt");
    ASSERT_EQ(RepairDataFolder(EventFolder()), QStringList()) << &file - files.data();
  }
  EXPECT_LT(hopeless, files.size() / 10); // where the list of tables itself was hit
}

TEST_F(DamageTest, NothingInAForeignFileIsRun)
{
  for (const char *sql : {
           "CREATE TRIGGER Swallow BEFORE INSERT ON Chip1 BEGIN SELECT RAISE(IGNORE); END",
           "UPDATE _tables SET Locale=4711",
           "CREATE UNIQUE INDEX Push ON Chip1(IdNr)",
           "DROP TABLE Chip1; CREATE VIEW Chip1 AS WITH RECURSIVE n(_id) AS (SELECT 1 UNION ALL SELECT _id+1 FROM n)"
           " SELECT _id, 1, 2, 3 FROM n",
           "DROP TABLE Chip1; CREATE TABLE Chip1(_id INTEGER PRIMARY KEY, IdNr, Text UNIQUE ON CONFLICT IGNORE, Km)",
       }) {
    SCOPED_TRACE(sql);
    Replace(Sound);
    TConnection(FileName, "WKCfg").Run(sql);
    EXPECT_THROW(Post("Chip1", 1000), ETableError);
    EXPECT_FALSE(RepairDataFolder(EventFolder()).isEmpty());
    const int before = Intact("Chip1");
    Post("Chip1", 1000);
    Post("Chip1", 1000);
    CloseDataFolder({});
    EXPECT_EQ(Intact("Chip1"), before + 2);
    EXPECT_EQ(Intact("Chip2"), Records);
  }
}

TEST_F(DamageTest, AbsurdRequestsAreRefused)
{
  TTable table(EventFolder(), "Chip1");
  table.Open();
  table.Append();
  EXPECT_THROW(table.NumberOnPost("Text"), EDatabaseError);
  table.Cancel();
  table.SetFiltered(true);
  const auto filter = [&](int brackets) {
    table.SetFilter(QString(brackets, '(') + "Km=1" + QString(brackets, ')'));
    return table.RecordCount();
  };
  EXPECT_EQ(filter(20), 1);
  EXPECT_THROW(filter(200'000), EDatabaseError);
}
} // namespace
