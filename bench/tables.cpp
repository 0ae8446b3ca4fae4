// The table engine beside the same work in plain SQLite calls. An event of 5,000 runners with read-outs of 217 fields.
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Sqlite.h"
#include "platform/tables/Table.h"

#include <QTemporaryDir>
#include <benchmark/benchmark.h>
#include <sqlite3.h>

namespace {
// Sets the table engine against SQLite on equal data: an event folder for the one, a copy of it
// with its own connection for the other. The first call of Event() builds both, before the loop of
// the benchmark that needs them, and they stay until the program ends. All benchmarks share them,
// so those that write either empty their table first or change a single record. Reading is timed
// as loading, looking up and walking, writing singly and in a batch, and refreshing with and
// without a change from outside.
constexpr int Runners = 5000, Fields = 217, Classes = 60, BatchPosts = 50'000, SinglePosts = 1000;

TTableDef ChipDef()
{
  TTableDef def{"Chip1", {{"IdNr"}, {"TbNr"}, {"KatNr"}}, {{"", "IdNr;TbNr", true}, {"KatNr", "KatNr"}}};
  // The number in a name counts from one, the index of a field from zero: ChipZeit4 has index 3,
  // ChipZeit217 index 216.
  for (int i = 4; i <= Fields; ++i)
    def.Fields.append({"ChipZeit" + QString::number(i)});
  return def;
}
const TTableDef LogDef{"Log", {{"IdNr"}, {"Name", TFieldType::Text, 24}, {"Zeit"}}, {{"", "IdNr", true}}};

// The event folder, and a second connection as another computer has it.
struct TEvent {
  // Must stay before Folder, whose initializer uses its path. It is also destroyed after the
  // destructor's body has run, so the directory goes when both connections are closed.
  QTemporaryDir Root;
  const QString Folder = JoinPath(Root.path(), "Event");
  sqlite3 *Db = nullptr;

  TEvent()
  {
    CreateDataFolder(Folder);
    CreateTable(Folder, ChipDef());
    CreateTable(Folder, LogDef);
    TTable chip(Folder, "Chip1");
    TBatch batch(Folder);
    chip.Open();
    for (int id = 1; id <= Runners; ++id) {
      chip.Append();
      chip.Set(0, id);
      chip.Set(1, 1);
      // Classes run from 0 to 59, as the loops of the walks expect, with 83 or 84 runners in each.
      chip.Set(2, id % Classes);
      // Fills the indexes 3 to 107 and leaves the rest empty, so about half of a read-out has no
      // value. Runner 2 gets 3,600,006 at index 3.
      for (int i = 3; i < Fields / 2; ++i)
        chip.Set(i, 3'600'000 + id * i);
      chip.Post();
    }
    batch.Commit();
    // Copied after the commit, so that the plain file has all the records, too.
    CopyDataFolder(Folder, Root.filePath("Plain")); // with indexes of its own it is no longer a file of ours
    sqlite3_open(Root.filePath("Plain/WKCfg.Dat").toUtf8().constData(), &Db);
    Run("PRAGMA synchronous=FULL; CREATE INDEX Chip1Key ON Chip1(IdNr, TbNr); CREATE INDEX Chip1Kat ON Chip1(KatNr)");
    CloseDataFolder({});
  }
  ~TEvent()
  {
    CloseDataFolder({});
    sqlite3_close(Db);
  }
  void Run(const char *sql) const { sqlite3_exec(Db, sql, nullptr, nullptr, nullptr); }
};
const TEvent &Event()
{
  static const TEvent event;
  return event;
}

struct TQuery {
  sqlite3_stmt *Statement = nullptr;
  explicit TQuery(const char *sql) { sqlite3_prepare_v2(Event().Db, sql, -1, &Statement, nullptr); }
  // SQLite does not close a connection that still has statements. The queries are local to the
  // benchmarks and so end before the static event does.
  ~TQuery() { sqlite3_finalize(Statement); }
  void Post(int id, const char *name)
  {
    sqlite3_bind_int(Statement, 1, id);
    // SQLITE_STATIC makes no copy: the text must stay valid until the step is done.
    sqlite3_bind_text(Statement, 2, name, -1, SQLITE_STATIC);
    sqlite3_bind_int(Statement, 3, id * 100);
    sqlite3_step(Statement);
    // A statement that has been stepped takes new values only after a reset.
    sqlite3_reset(Statement);
  }
};

void PostLog(TTable &log, int id)
{
  log.Append();
  log.Set(0, id);
  log.Set(1, "Runner");
  log.Set(2, id * 100);
  log.Post();
}

void Load(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  for (auto _ : state) {
    // Part of the time on purpose: this is what sets Load apart from Reopen, where the folder
    // stays open and just the table is closed.
    CloseDataFolder({});
    chip.Open();
  }
}
BENCHMARK(Load)->Unit(benchmark::kMillisecond);

void LoadSql(benchmark::State &state)
{
  TQuery query("SELECT * FROM Chip1");
  std::vector<qint64> cells;
  for (auto _ : state) {
    // Keeps the memory of the vector, so only the first turn pays for its growth.
    cells.clear();
    // The result has one column more than ChipDef has fields, hence 0 to 217; WalkSql skips the
    // first one. A null would be read as 0, so the type is asked first and -1 stored.
    while (sqlite3_step(query.Statement) == SQLITE_ROW)
      for (int i = 0; i <= Fields; ++i)
        cells.push_back(
            sqlite3_column_type(query.Statement, i) == SQLITE_NULL ? -1 : sqlite3_column_int64(query.Statement, i));
    sqlite3_reset(query.Statement);
  }
}
BENCHMARK(LoadSql)->Unit(benchmark::kMillisecond);

void Reopen(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  for (auto _ : state) {
    chip.Open();
    chip.Close();
  }
}
BENCHMARK(Reopen)->Unit(benchmark::kMicrosecond);

void Lookup(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  int id = 0;
  for (auto _ : state) {
    // Jumps through the table instead of reading neighbours: 1238, 2476, 3714, 4952, then 6189 %
    // 5000 + 1 = 1190. The number stays between 1 and 5,000, so a record is always found.
    chip.Locate("IdNr", id = (id + 1237) % Runners + 1);
    benchmark::DoNotOptimize(chip.Int(5));
  }
}
BENCHMARK(Lookup);

void LookupOfTwoFields(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  int id = 0;
  for (auto _ : state) {
    chip.Locate("IdNr;TbNr", QVariantList{id = (id + 1237) % Runners + 1, 1});
    benchmark::DoNotOptimize(chip.Int(5));
  }
}
BENCHMARK(LookupOfTwoFields);

void LookupSql(benchmark::State &state)
{
  TQuery query("SELECT ChipZeit5 FROM Chip1 WHERE IdNr=?");
  int id = 0;
  for (auto _ : state) {
    sqlite3_bind_int(query.Statement, 1, id = (id + 1237) % Runners + 1);
    sqlite3_step(query.Statement);
    benchmark::DoNotOptimize(sqlite3_column_int(query.Statement, 0));
    sqlite3_reset(query.Statement);
  }
}
BENCHMARK(LookupSql);

// All classes one after the other, each through the index and a filter, every field read.
void Walk(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  chip.SetIndexName("KatNr");
  chip.SetFiltered(true);
  qint64 sum = 0;
  for (auto _ : state)
    for (int kat = 0; kat < Classes; ++kat) {
      // Index and filter are on the same field, so the records of a class lie together.
      chip.SetFilter("KatNr=" + QString::number(kat));
      for (chip.First(); !chip.Eof(); chip.Next())
        for (int i = 0; i < Fields; ++i)
          sum += chip.Int(i);
    }
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(Walk)->Unit(benchmark::kMillisecond);

// As nested loops do it: a new filter text, refresh, the few records of one key.
void FilterOne(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  chip.SetFiltered(true);
  int id = 0;
  for (auto _ : state) {
    chip.SetFilter("IdNr=" + QString::number(id = (id + 1237) % Runners + 1));
    chip.Refresh();
    for (chip.First(); !chip.Eof(); chip.Next())
      benchmark::DoNotOptimize(chip.Int(5));
  }
}
BENCHMARK(FilterOne);

void WalkByNames(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  qint64 sum = 0;
  // Unlike Walk, without filter or index, and with the name put together for each value: the time
  // includes making the string and finding the field by it.
  for (auto _ : state)
    for (chip.First(); !chip.Eof(); chip.Next())
      for (int i = 4; i <= Fields; ++i)
        sum += chip.Int("ChipZeit" + QString::number(i));
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(WalkByNames)->Unit(benchmark::kMillisecond);

void WalkSql(benchmark::State &state)
{
  TQuery query("SELECT * FROM Chip1 WHERE KatNr=? ORDER BY KatNr");
  qint64 sum = 0;
  for (auto _ : state)
    for (int kat = 0; kat < Classes; ++kat) {
      sqlite3_bind_int(query.Statement, 1, kat);
      while (sqlite3_step(query.Statement) == SQLITE_ROW)
        for (int i = 1; i <= Fields; ++i)
          sum += sqlite3_column_int(query.Statement, i);
      sqlite3_reset(query.Statement);
    }
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(WalkSql)->Unit(benchmark::kMillisecond);

void Post(benchmark::State &state, int posts, bool inBatch)
{
  TTable log(Event().Folder, "Log");
  for (auto _ : state) {
    state.PauseTiming();
    log.Close();
    // Each turn posts the numbers from 1 again, so it has to begin with an empty log.
    EmptyTable(Event().Folder, "Log");
    log.Open();
    state.ResumeTiming();
    // Null when posting singly; each post then stands for itself. Otherwise the batch begins and
    // ends inside the timed part, as the transaction does in PostSql.
    const auto batch = inBatch ? std::make_unique<TBatch>(Event().Folder) : nullptr;
    for (int id = 1; id <= posts; ++id)
      PostLog(log, id);
    if (batch)
      batch->Commit();
  }
}

void PostSql(benchmark::State &state, int posts, bool inBatch)
{
  TQuery query("INSERT INTO Log(IdNr, Name, Zeit) VALUES(?,?,?)");
  for (auto _ : state) {
    state.PauseTiming();
    Event().Run("DELETE FROM Log");
    state.ResumeTiming();
    // Without a transaction around them SQLite commits each insert by itself, and waits for the
    // disk each time.
    if (inBatch)
      Event().Run("BEGIN IMMEDIATE");
    for (int id = 1; id <= posts; ++id)
      query.Post(id, "Runner");
    if (inBatch)
      Event().Run("COMMIT");
  }
}
// Singly it is 1,000 posts and in a batch 50,000, so compare engine and SQLite within a pair, not
// one pair with the other.
BENCHMARK_CAPTURE(Post, Singly, SinglePosts, false)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(PostSql, Singly, SinglePosts, false)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(Post, Batch, BatchPosts, true)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(PostSql, Batch, BatchPosts, true)->Unit(benchmark::kMillisecond)->Iterations(5);

// One runner's record changed by another computer.
void RefreshOne(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  TConnection other(JoinPath(Event().Folder, "WKCfg.Dat"), "Chip1");
  for (auto _ : state) {
    state.PauseTiming();
    // Changes the record past the engine, and enters table and record in _changes under the next
    // number. Both are in one transaction, so the refresh sees either none or both.
    other.Run("BEGIN IMMEDIATE; UPDATE Chip1 SET ChipZeit5=ChipZeit5+1 WHERE _id=17;"
              "INSERT INTO _changes SELECT max(Number)+1, (SELECT Id FROM _tables WHERE Name='Chip1'), 17"
              " FROM _changes; COMMIT");
    state.ResumeTiming();
    chip.Refresh();
  }
}
BENCHMARK(RefreshOne)->Unit(benchmark::kMicrosecond)->Iterations(200);

void RefreshNothing(benchmark::State &state)
{
  TTable chip(Event().Folder, "Chip1");
  chip.Open();
  // Nothing is written between the turns: this is the base from which to judge RefreshOne.
  for (auto _ : state)
    chip.Refresh();
}
BENCHMARK(RefreshNothing)->Unit(benchmark::kMicrosecond);
} // namespace

int main(int argc, char **argv)
{
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
