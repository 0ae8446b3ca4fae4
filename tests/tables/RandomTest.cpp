// Thousands of random changes through two cursors, inside and outside of batches, against a plain list.
#include "kit/TestKit.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Table.h"

#include <random>

namespace {
// Makes the same random changes in a table and in a map and compares the two, once with a file and
// once in memory. Each step picks one of two cursors on the table and deletes, edits, appends,
// ends the batch, compares a sorted and filtered view or tries a taken key. A batch is open during
// all steps; model follows each change at once, while before keeps the state to return to when a
// batch is dropped. The same SEED repeats the same run.
struct TRecord {
  QVariant KatNr;
  QString Name;
  bool operator==(const TRecord &) const = default;
};
using TModel = std::map<int, TRecord>; // by IdNr

const TTableDef ListDef{"List",
                        {{"IdNr"}, {"KatNr"}, {"Name", TFieldType::Text, 20}},
                        {{"", "IdNr", true}, {"KatNr", "KatNr"}, {"Name", "Name", false, true}}};

// The map yields ascending ids and the stable sort keeps that order among equal keys: of two
// records with KatNr 3 the lower IdNr comes first, as the table must show them. An invalid kat
// means no filter.
QList<int> Expected(const TModel &model, const QString &index, const QVariant &kat)
{
  QList<int> ids;
  for (const auto &[id, record] : model)
    if (!kat.isValid() || record.KatNr == kat)
      ids.append(id);
  const auto before = [&](int a, int b) {
    const TRecord &x = model.at(a), &y = model.at(b);
    // An empty KatNr counts as 0 here and so sorts before the numbers 1 to 5.
    return index == "KatNr" ? x.KatNr.toInt() < y.KatNr.toInt() : CompareTexts(x.Name, y.Name) < 0;
  };
  if (!index.isEmpty())
    std::stable_sort(ids.begin(), ids.end(), before);
  return ids;
}

// Both directions return the ids in forward order, so one expected list serves for either.
QList<int> Walked(TTable &table, bool backwards)
{
  QList<int> ids;
  if (backwards)
    for (table.Last(); !table.Bof(); table.Prior())
      ids.prepend(table.Int("IdNr"));
  else
    for (table.First(); !table.Eof(); table.Next())
      ids.append(table.Int("IdNr"));
  return ids;
}
} // namespace

class RandomTest : public TAppTest, public testing::WithParamInterface<bool>
{
};
INSTANTIATE_TEST_SUITE_P(, RandomTest, testing::Bool(),
                         [](const auto &info) { return info.param ? "Memory" : "File"; });

TEST_P(RandomTest, AgreesWithAPlainList)
{
  const QString folder = GetParam() ? MemoryFolder : EventFolder();
  std::mt19937 random(qEnvironmentVariableIntValue("SEED"));
  const auto any = [&](int below) { return int(random() % below); };
  const QStringList names{"", "a", "Ä", "ä", "abcdefghij", "abcdefghik", "ABCDEFGHIJ", "ß", "ss", "z"};
  CreateTable(folder, ListDef);
  TTable tables[2]{{folder, "List"}, {folder, "List"}};
  for (TTable &table : tables)
    table.Open();
  TModel model, before;
  std::unique_ptr<TBatch> batch = std::make_unique<TBatch>(folder);
  for (int step = 0; step < 20'000; ++step) {
    TTable &table = tables[any(2)];
    const int id = any(60);
    const TRecord record{any(4) ? QVariant(any(5) + 1) : QVariant(), names[any(int(names.size()))]};
    const QString index = QStringList{"", "KatNr", "Name"}[any(3)];
    // Not tried under a filter, which could hide the record. If found is false, the model decides
    // below whether the id is free.
    const bool found = any(2) && !table.Filtered() && table.Locate("IdNr", id);
    if (found && any(3) == 0) {
      table.Delete();
      model.erase(id);
    } else if (found || !model.contains(id)) {
      if (found)
        table.Edit();
      else
        table.Append();
      table.Set("IdNr", id);
      table.Set("KatNr", record.KatNr);
      table.Set("Name", record.Name);
      table.Post();
      model[id] = record;
    } else if (any(20) == 0) {
      // Without Commit the end of the batch undoes its changes, so the model goes back as well.
      // The reset comes first because assigning the new batch directly would create it before the
      // old one has ended.
      if (any(2))
        batch->Commit();
      else
        model = before;
      batch.reset();
      before = model;
      batch = std::make_unique<TBatch>(folder);
    } else if (any(3) == 0) {
      // The filter value runs from 0 to 5 but records hold 1 to 5 or nothing, so 0 yields an empty
      // view.
      const QVariant kat = any(2) ? QVariant(any(6)) : QVariant();
      table.SetIndexName(index);
      table.SetFilter(kat.isValid() ? "KatNr=" + kat.toString() : QString());
      table.SetFiltered(any(2));
      const QList<int> expected = Expected(model, index, table.Filtered() ? kat : QVariant());
      ASSERT_EQ(Walked(table, any(2)), expected) << "step " << step;
      ASSERT_EQ(table.RecordCount(), expected.size());
      if (!expected.isEmpty()) {
        const int place = any(int(expected.size()));
        ASSERT_EQ(table.ValueAt(place, "IdNr"), expected[place]);
        ASSERT_TRUE(table.Locate("IdNr", expected[place]));
        ASSERT_EQ(table.Position(), place);
      }
    } else {
      // The id exists but was not looked up. After the refused post, Cancel frees the cursor for
      // the next step.
      table.Append();
      table.Set("IdNr", id);
      ASSERT_THROW(table.Post(), ETableError) << "this key is taken";
      table.Cancel();
    }
  }
  batch->Commit();
  for (TTable &table : tables)
    table.Close();
  CloseDataFolder({});
  // The random steps may have left an index or a filter, which would spoil the comparison with the
  // whole model.
  tables[0].SetIndexName("");
  tables[0].SetFiltered(false);
  tables[0].Open();
  EXPECT_EQ(Walked(tables[0], false), Expected(model, "", {}));
  for (tables[0].First(); !tables[0].Eof(); tables[0].Next())
    EXPECT_EQ((TRecord{tables[0].Value("KatNr"), tables[0].Str("Name")}), model[tables[0].Int("IdNr")]);
  tables[0].Close();
  DeleteTable(folder, "List");
  CloseDataFolder({});
}
