// A grid over 25,000 entries: what the user waits for. Each time includes painting the window.
#include "platform/grid/Grid.h"
#include "RunBenchmarks.h"
#include "platform/files/Paths.h"
#include "platform/grid/GridPick.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Table.h"

#include <QApplication>
#include <QScrollBar>
#include <QTemporaryDir>

namespace {

// Measures a grid over a table of 25,000 entries with a looked-up club column: opening, scrolling,
// sorting, searching, storing, filtering and fitting the columns. Event() creates the two tables
// once, in a temporary folder, and each benchmark puts its own TWindow over them. A round does one
// thing to the view and then calls Paint, so that the drawing is part of the time. As the tables
// are shared, a changed record stays changed for the benchmarks that follow.
constexpr int Entries = 25000, Clubs = 500, Classes = 60;

const TTableDef ClubDef{"Club", {{"ClubNr", TFieldType::Int32}, {"Ort", TFieldType::Text, 30}}, {{"", "ClubNr", true}}};
const TTableDef TeilnDef{"Teiln",
                         {{"IdNr", TFieldType::Int32},
                          {"Name", TFieldType::Text, 24},
                          {"Vorname", TFieldType::Text, 16},
                          {"KatNr", TFieldType::Int32},
                          {"ClubNr", TFieldType::Int32},
                          {"ChipNr", TFieldType::Int32},
                          {"Bezahlt", TFieldType::Boolean}},
                         {{"", "IdNr", true}}};

// Joins three syllables, chosen by the digits of the number in base 11. 31 is 9, 2 and 0 from the
// lowest digit up, which gives "ÅkerSöLund". From 1,331 = 11 * 11 * 11 on the words repeat. The
// number must not be negative, as it becomes an index.
QString Word(int number)
{
  static const QStringList syllables{"Lund", "berg", "Sö", "der", "ström", "Ny", "gren", "Ek", "dal", "Åker", "sten"};
  return syllables[number % 11] + syllables[number / 11 % 11] + syllables[number / 121 % 11];
}

// Folder is declared before the tables because they are built from its path, and so it is also
// removed after they are gone. The table objects exist before their files do; they may be opened
// only once the constructor has created these.
struct TEvent {
  TEvent()
  {
    CreateDataFolder(Folder.path());
    CreateTable(Folder.path(), ClubDef);
    CreateTable(Folder.path(), TeilnDef);
    TBatch batch(Folder.path());
    ClubDB.Open();
    for (int nr = 1; nr <= Clubs; ++nr) {
      ClubDB.Append();
      ClubDB.Set(0, nr);
      ClubDB.Set(1, "OK " + Word(nr * 7));
      ClubDB.Post();
    }
    TeilnDB.Open();
    for (int nr = 1; nr <= Entries; ++nr) {
      TeilnDB.Append();
      // The values go in by position, so their order must be that of the fields in TeilnDef. Entry
      // 5 gets class 5, club 6, card 1000005 and is not paid; every third entry is.
      for (int field = 0; const QVariant &value :
                          {QVariant(nr), QVariant(Word(nr * 31)), QVariant(Word(nr * 17)), QVariant(nr % Classes),
                           QVariant(nr % Clubs + 1), QVariant(1000000 + nr), QVariant(nr % 3 == 0)})
        TeilnDB.Set(field++, value);
      TeilnDB.Post();
    }
    batch.Commit();
  }
  QTemporaryDir Folder;
  TTable ClubDB{Folder.path(), "Club"}, TeilnDB{Folder.path(), "Teiln"};
};

TEvent &Event()
{
  static TEvent event;
  return event;
}

// A shown grid over the shared tables, already painted once when the constructor is done. View
// belongs to Grid and is not deleted here.
struct TWindow {
  TWindow()
  {
    View = Grid.AddView("tvTeiln");
    View->AddColumns({
        {"IdNr", "Nr", 60},
        {"Name", {}, 130, {}, coNone, 1},
        {"Vorname", {}, 130, {}, coNone, 2},
        {"KatNr", {}, 60, {}, coFilter},
        {"ClubNr", "Verein", 160, GridLookup(&Event().ClubDB, "ClubNr", "Ort")},
        {"ChipNr", {}, 80},
        {"Bezahlt", {}, 60},
    });
    View->SetTable(&Event().TeilnDB);
    Grid.resize(900, 700);
    Grid.show();
    Paint();
  }
  // First the events that the last action left waiting, then the drawing. grab() always draws the
  // grid, even if no paint event has come.
  void Paint()
  {
    QApplication::processEvents();
    Grid.grab();
  }
  TGrid Grid;
  TGridView *View;
};

void Open(benchmark::State &state)
{
  // Creates the tables before the clock starts, or the first round would pay for them.
  Event();
  for (auto _ : state)
    TWindow window;
}

void Scroll(benchmark::State &state)
{
  TWindow window;
  for (int top = 0; auto _ : state) {
    // Three rows further in each round. After row 24,999 comes 25,002 % 25,000 = 2, so the next
    // pass stops at other rows than the first.
    window.View->verticalScrollBar()->setValue(top = (top + 3) % Entries);
    window.Paint();
  }
}

void SortBy(benchmark::State &state, const char *column)
{
  TWindow window;
  for (bool down = false; auto _ : state) {
    // The direction changes in every round, starting with descending, so that the view is never
    // asked for the order it already has.
    window.View->SortBy(column, (down = !down) ? TGridSort::Descending : TGridSort::Ascending);
    window.Paint();
  }
}

void SearchLast(benchmark::State &state)
{
  TWindow window;
  const QString last = window.View->Text(Entries - 1, "Name");
  for (auto _ : state) {
    window.View->Search(last, true);
    window.Paint();
  }
}

void PostOneRecord(benchmark::State &state) // in a sorted view, as the user leaves a row
{
  TWindow window;
  for (int number = 0; auto _ : state) {
    Event().TeilnDB.Edit();
    // Another number in each round, so that there is a change to store.
    Event().TeilnDB.Set("ChipNr", ++number);
    Event().TeilnDB.Post();
    window.Paint();
  }
}

void FilterList(benchmark::State &state)
{
  TWindow window;
  for (auto _ : state) {
    // Keeps 1,251 of the 25,000 entries: the classes go round in 60 numbers, and three of them are
    // let through.
    window.View->SetColumnFilter(window.View->Column("KatNr"),
                                 TGridFilterTerm{window.View->Column("KatNr"), TGridOperator::InList, {7, 8, 9}});
    window.Paint();
  }
}

void FitColumns(benchmark::State &state)
{
  TWindow window;
  for (auto _ : state) {
    window.View->FitColumns();
    window.Paint();
  }
}

} // namespace

BENCHMARK(Open)->Unit(benchmark::kMillisecond);
BENCHMARK(Scroll)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SortBy, number, "ChipNr")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SortBy, text, "Name")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SortBy, looked_up, "ClubNr")->Unit(benchmark::kMillisecond);
BENCHMARK(SearchLast)->Unit(benchmark::kMillisecond);
BENCHMARK(PostOneRecord)->Unit(benchmark::kMillisecond);
BENCHMARK(FilterList)->Unit(benchmark::kMillisecond);
BENCHMARK(FitColumns)->Unit(benchmark::kMillisecond);

int main(int argc, char **argv)
{
  return RunBenchmarks(argc, argv);
}
