/*
 * Drives the table layer through its public cursor: typed fields, Null, filters, index order,
 * batches, unique keys, change notices and events. The fixture makes the Teiln table anew for each
 * case and opens one cursor on it; cases that need a second view open another TTable on the same
 * folder and name. Records mostly go in through Fill and are read back with Ids, so one expected
 * string shows which records pass the filter and in which order they come.
 */
#include "platform/tables/Table.h"
#include "kit/TestKit.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"

namespace {
// The order of the fields counts, as FieldChanged reports a field by its position: a change of
// KatNr is noted as "f1". The index without a name makes IdNr unique, and the Name index ignores
// case.
const TTableDef TeilnDef{"Teiln",
                         {{"IdNr"},
                          {"KatNr"},
                          {"Name", TFieldType::Text, 24},
                          {"Vorname", TFieldType::Text, 16},
                          {"MldKen1", TFieldType::Boolean},
                          {"TeamIdNr"},
                          {"ClubNr"},
                          {"Startgeld", TFieldType::Currency},
                          {"GebDatum", TFieldType::Date},
                          {"DBIdNr", TFieldType::Text, 10}},
                         {{"", "IdNr", true}, {"KatNr", "KatNr"}, {"Name", "Name;Vorname", false, true}}};

// Values belong to the names by position, so a record needs at least as many values as there are
// names. When Post throws, the new record stays pending and the rest is not written; the caller
// then has to call Cancel.
void Fill(TTable &table, const char *fields, const QList<QVariantList> &records)
{
  const QStringList names = QString(fields).split(';');
  for (const QVariantList &record : records) {
    table.Append();
    for (int i = 0; i < names.size(); ++i)
      table.Set(names[i], record[i]);
    table.Post();
  }
}

// Moves the cursor: afterwards it stands on the last record that passed, and CopyAndRebuild reads
// its fields from there. A case that wants another record has to locate it again.
QString Ids(TTable &table)
{
  QStringList ids;
  for (table.First(); !table.Eof(); table.Next())
    ids.append(table.Str("IdNr"));
  return ids.join(' ');
}
} // namespace

// The same for an event folder, a file of its own and the memory folder.
class TableTest : public TAppTest, public testing::WithParamInterface<const char *>
{
protected:
  TableTest()
  {
    // GetParam() is a plain char pointer; the std::string makes this compare the text and not two
    // addresses.
    if (GetParam() == std::string("Event"))
      CreateDataFolder(EventFolder());
    CreateTable(FolderName(), TeilnDef);
    Teiln.Bind(FolderName(), "Teiln");
    Teiln.Open();
  }
  ~TableTest() override
  {
    // The cursor closes first, as an open table refuses such work. The next Memory case creates
    // Teiln in the same MemoryFolder again, so that run has to delete its table here.
    Teiln.Close();
    CloseDataFolder({});
    if (FolderName() == MemoryFolder)
      DeleteTable(MemoryFolder, "Teiln");
  }
  QString FolderName() const { return GetParam() == std::string("Memory") ? MemoryFolder : Folder(GetParam()); }

  TTable Teiln;
};
// With the empty prefix and the parameter as suffix, a case is listed as TableTest.Filters/Event.
// Googletest takes only letters, digits and underscores in such a name, and each name once.
INSTANTIATE_TEST_SUITE_P(, TableTest, testing::Values("Event", "Own", "Memory"),
                         [](const auto &info) { return info.param; });

TEST_P(TableTest, KeepsEachTypeAndNull)
{
  Teiln.Append();
  Teiln.Set("idnr", 7);
  Teiln.Set("Name", "Ångström-Müller der Dritte");
  Teiln.Set("MldKen1", false);
  Teiln.Set("Startgeld", 12.3456);
  Teiln.Set("GebDatum", QDate(1999, 2, 28));
  Teiln.Set("Vorname", "");
  Teiln.Post();
  Teiln.Close();
  // Closing the folder as well as the cursor makes the checks below read what was stored, not what
  // the cursor still held.
  CloseDataFolder(FolderName());
  Teiln.Open();
  EXPECT_EQ(Teiln.Int("IdNr"), 7);
  // Text is cut to the length of the field in characters, not bytes: the 24 of Name end after
  // "Drit", although three of them are not ASCII.
  EXPECT_EQ(Teiln.Str("Name"), "Ångström-Müller der Drit");
  EXPECT_EQ(Teiln.Value("MldKen1"), QVariant(false));
  EXPECT_EQ(Teiln.Float("Startgeld"), 12.3456);
  EXPECT_EQ(Teiln.Date("GebDatum"), QDate(1999, 2, 28));
  // Vorname was set to an empty text and the other two were never set; both ways give Null. The
  // false in MldKen1 above stays a value of its own.
  for (const char *field : {"Vorname", "KatNr", "TeamIdNr"})
    EXPECT_TRUE(Teiln.IsNull(field)) << field;
  EXPECT_THROW(Teiln.Int("Nix"), EDatabaseError);
  // The cursor is only browsing here; a field can be set after Edit or Append.
  EXPECT_THROW(Teiln.Set("IdNr", 1), EDatabaseError);
}

TEST_P(TableTest, Filters)
{
  Fill(Teiln, "IdNr;KatNr;MldKen1;TeamIdNr;ClubNr;DBIdNr",
       {{1, 5, true, 7, {}, "A"},
        {2, 5, false, {}, 0, "O'B"},
        {3, 6, {}, 7, 3, "a"},
        {4, {}, true, -5, 3, {}},
        {5, 5, true, 12, 4, "AB"}});
  // AND binds tighter than OR: "KatNr=6 or KatNr=5 and MldKen1=true" takes 3 for the first part
  // and 1 and 5 for the second, while reading from left to right would lose 3. Null differs from
  // 0, so ClubNr<>0 lets record 1 pass, but it is not less than 5, so KatNr<=5 drops record 4. A
  // comparison without a value matches nothing, not even Null, whereas DBIdNr='' finds the Null of
  // record 4. A number too great for the field is no error and matches nothing.
  const std::pair<const char *, const char *> cases[] = {
      {"", "1 2 3 4 5"},
      {"KatNr=5", "1 2 5"},
      {"TeamIdNr= -5", "4"},
      {"(KatNr=5) and (MldKen1=true)", "1 5"},
      {"(KatNr=5) AND (MldKen1=true) and (ClubNr<>0)", "1 5"},
      {"ClubNr=3 AND (katnr=6)", "3"},
      {"(KatNr=6) OR (ClubNr=0) or (KatNr=Null)", "2 3 4"},
      {"KatNr=6 or KatNr=5 and MldKen1=true", "1 3 5"},
      {"(TeamIdNr=7) and (IdNr<>Null)", "1 3"},
      {"TeamIdNr is not NULL", "1 3 4 5"},
      {"TeamIdNr is null", "2"},
      {"(KatNr<=5) and (IdNr>=2)", "2 5"},
      {"KatNr=", ""},
      {"(KatNr=) or (IdNr=1)", "1"},
      {"KatNr=99999999999", ""},
      {"DBIdNr='A'", "1"},
      {"DBIdNr='O''B'", "2"},
      {"DBIdNr=''", "4"},
  };
  Teiln.SetFiltered(true);
  for (const auto &[filter, ids] : cases) {
    Teiln.SetFilter(filter);
    EXPECT_EQ(Ids(Teiln), ids) << filter;
    // The count follows the filter. "1 2 5" has two blanks and so three records; the empty string
    // needs its own branch, as it would count as one.
    EXPECT_EQ(Teiln.RecordCount(), *ids ? QString(ids).count(' ') + 1 : 0) << filter;
  }
  for (const char *faulty : {"KatNr", "KatNr=5 and", "(KatNr=5", "KatNr=5)", "Nix=1", "KatNr=x", "Name='a' 'b'"}) {
    // A faulty text is accepted here and only reported by the next move.
    Teiln.SetFilter(faulty);
    EXPECT_THROW(Teiln.First(), EDatabaseError) << faulty;
  }
  Teiln.SetFilter("KatNr=5");
  // A term takes its value as it is, so the quote in O'B is not doubled as it is in a filter text.
  Teiln.SetFilterTerms({{"DBIdNr", "=", "O'B"}});
  EXPECT_EQ(Ids(Teiln), "2");
  Teiln.SetFilterTerms({});
  // The filter text still holds beside the function: KatNr=5 leaves 1, 2 and 5, and the function
  // drops 1. Locate sees only what passes both, until SetFiltered(false) switches both off.
  Teiln.OnFilterRecord = [](TTable &table) { return table.Int("IdNr") > 1; };
  EXPECT_EQ(Ids(Teiln), "2 5");
  EXPECT_FALSE(Teiln.Locate("IdNr", 1));
  Teiln.SetFiltered(false);
  EXPECT_TRUE(Teiln.Locate("IdNr", 1));
}

TEST_P(TableTest, ARecordThatIsDeletedElsewhereWhileItIsEditedPassesNoFilter)
{
  Fill(Teiln, "IdNr;KatNr", {{1, 5}, {2, 5}, {3, 5}});
  Teiln.SetFilter("KatNr=5");
  Teiln.SetFiltered(true);
  ASSERT_TRUE(Teiln.Locate("IdNr", 2));
  Teiln.Edit();
  TTable other(FolderName(), "Teiln");
  other.Open();
  ASSERT_TRUE(other.Locate("IdNr", 2));
  other.Delete();
  // The post neither fails nor brings the record back; the cursor goes on to 3, the next one that
  // passes.
  Teiln.Post(); // with nothing changed
  EXPECT_EQ(Teiln.Int("IdNr"), 3);
  EXPECT_EQ(Ids(Teiln), "1 3");
}

TEST_P(TableTest, WalksEachRecordOnceWhilePostingAndDeleting)
{
  for (int id = 1; id <= 9; ++id)
    Fill(Teiln, "IdNr;KatNr", {{id, id % 3}});
  // The remainders put 3, 6 and 9 first, then 1, 4 and 7, then 2, 5 and 8; records with an equal
  // KatNr follow by IdNr.
  Teiln.SetIndexName("KatNr");
  QString met;
  for (Teiln.First(); !Teiln.Eof(); Teiln.Next()) { // moves each record behind all others of the index
    met += Teiln.Str("IdNr");
    Teiln.Edit();
    Teiln.Set("KatNr", Teiln.Int("KatNr") + 10);
    // The walk has to go on from the place the record left. Once 3 has KatNr 10 it is the last of
    // the index, and a Next from there would end the loop with "3".
    Teiln.Post();
    Teiln.Append();
    Teiln.Set("IdNr", 1);
    EXPECT_THROW(Teiln.Post(), ETableError) << "this key is taken";
    // Cancel must bring the cursor back to the record of the walk, or Next would go on from the
    // wrong place.
    Teiln.Cancel();
  }
  EXPECT_EQ(met, "369147258");

  Teiln.SetFilter("KatNr=10");
  Teiln.SetFiltered(true);
  met.clear();
  // The loop needs no Next: a post that takes the record out of the filter leaves the cursor on
  // the following one, 3, then 6, then 9.
  for (Teiln.First(); !Teiln.Eof();) { // each post takes the record out of the filter
    met += Teiln.Str("IdNr");
    Teiln.Edit();
    Teiln.Set("KatNr", 11);
    Teiln.Post();
  }
  EXPECT_EQ(met, "369");
  Teiln.SetFilter("KatNr=11");
  met.clear();
  for (Teiln.First(); !Teiln.Eof(); Teiln.Next()) {
    met += Teiln.Str("IdNr");
    // After Delete the cursor shows the following record, yet the Next of the loop does not skip
    // it: 3 goes and 4 is still met. The loop further down deletes without Next and misses nothing
    // either, so both styles have to keep working.
    if (Teiln.Int("IdNr") % 3 == 0)
      Teiln.Delete();
  }
  EXPECT_EQ(met, "134679");
  EXPECT_EQ(Ids(Teiln), "1 4 7");
  met.clear();
  for (Teiln.First(); !Teiln.Eof();) {
    met += Teiln.Str("IdNr");
    if (Teiln.Int("IdNr") != 4)
      Teiln.Delete();
    else
      Teiln.Next();
  }
  EXPECT_EQ(met, "147");
  Teiln.SetFiltered(false);
  // What is left is 2, 5 and 8, which the filter hid, and 4.
  EXPECT_EQ(Teiln.RecordCount(), 4);
}

TEST_P(TableTest, BatchGoesBackAsAWhole)
{
  Fill(Teiln, "IdNr;KatNr", {{1, 5}, {2, 5}});
  TTable other(FolderName(), "Teiln");
  other.Open();
  other.Locate("IdNr", 2);
  {
    // A batch that ends without Commit takes back what was done in it. The inner one takes back
    // only record 4, so 3 is still there; the end of the outer one undoes 3, the new KatNr of 1
    // and the deletion of 2 together.
    TBatch batch(FolderName());
    Fill(Teiln, "IdNr;KatNr", {{3, 5}});
    {
      TBatch line(FolderName());
      Fill(Teiln, "IdNr;KatNr", {{4, 5}});
    }
    EXPECT_EQ(Ids(Teiln), "1 2 3");
    Teiln.Locate("IdNr", 1);
    Teiln.Edit();
    Teiln.Set("KatNr", 6);
    Teiln.Post();
    Teiln.Locate("IdNr", 2);
    Teiln.Delete();
    // A refused post does not end the batch, but leaves the cursor in its new record, which Cancel
    // drops before the batch goes back.
    EXPECT_THROW(Fill(Teiln, "IdNr", {{1}}), ETableError);
    Teiln.Cancel();
  }
  EXPECT_EQ(Ids(Teiln), "1 2");
  EXPECT_EQ(Ids(other), "1 2");
  EXPECT_TRUE(Teiln.Locate("IdNr;KatNr", QVariantList{1, 5}));
  {
    TBatch batch(FolderName());
    Fill(Teiln, "IdNr;KatNr", {{3, 5}});
    batch.Commit();
  }
  // Both cursors and the folder are closed, so that the last check shows what Commit stored.
  Teiln.Close();
  other.Close();
  CloseDataFolder(FolderName());
  Teiln.Open();
  EXPECT_EQ(Ids(Teiln), "1 2 3");
}

TEST_P(TableTest, LocatesInTheCurrentOrder)
{
  Fill(Teiln, "IdNr;KatNr;Name;Vorname",
       {{1, 6, "Müller", "Zoé"},
        {2, 5, "MÜLLER", "Anna"},
        {3, 5, "Muller", {}},
        {4, 5, "Dvořák", "Jan"},
        {5, {}, {}, {}}});
  // In the order of IdNr the first match is 1. In the order of Name the same search meets 2 first,
  // because the names are equal without case and Anna comes before Zoé.
  EXPECT_TRUE(Teiln.Locate("Name", "müller", loCaseInsensitive));
  EXPECT_EQ(Teiln.Int("IdNr"), 1);
  Teiln.SetIndexName("Name");
  EXPECT_EQ(Teiln.Int("IdNr"), 1) << "another order keeps the record";
  // Null comes first, and Muller before both forms of Müller, as the umlaut counts even where case
  // does not.
  EXPECT_EQ(Ids(Teiln), "5 4 3 2 1");
  EXPECT_TRUE(Teiln.Locate("Name", "müller", loCaseInsensitive));
  EXPECT_EQ(Teiln.Int("IdNr"), 2);
  Teiln.Next();
  EXPECT_EQ(Teiln.Int("IdNr"), 1) << "equal ones follow";
  EXPECT_FALSE(Teiln.Locate("Name", "müller"));
  EXPECT_TRUE(Teiln.Locate("Name", QVariantList{"Müller"}));
  EXPECT_FALSE(Teiln.Locate("Name;Vorname", QVariantList{"Müller", "Anna"}));
  EXPECT_EQ(Teiln.Int("IdNr"), 1) << "not found: the cursor stays";
  EXPECT_TRUE(Teiln.Locate("KatNr;Vorname", QVariantList{5, {}})) << "Null equals Null";
  EXPECT_EQ(Teiln.Int("IdNr"), 3);
  for (int i = 0; i < 6; ++i) { // a field without index, which gets one on the way
    EXPECT_TRUE(Teiln.Locate("Vorname", "Jan"));
    EXPECT_EQ(Teiln.Int("IdNr"), 4);
    Teiln.Edit();
    Teiln.Set("Vorname", "Jana");
    Teiln.Post();
    // The search must see each change at once, whether or not the field has its index by now. The
    // failed search leaves the cursor on 4, which the next Edit relies on.
    EXPECT_FALSE(Teiln.Locate("Vorname", "Jan"));
    Teiln.Edit();
    Teiln.Set("Vorname", "Jan");
    Teiln.Post();
  }
  // Finds the first record at or after the value in the current index: "e" lies behind Dvořák and
  // so gives Muller. No name follows "x", hence false.
  EXPECT_TRUE(Teiln.FindNearest("e"));
  EXPECT_EQ(Teiln.Str("Name"), "Muller");
  EXPECT_FALSE(Teiln.FindNearest("x"));
  Teiln.SetIndexName("KatNr");
  EXPECT_TRUE(Teiln.FindNearest(6));
  EXPECT_EQ(Teiln.Int("IdNr"), 1);
  EXPECT_THROW(Teiln.SetIndexName("Nix"), EDatabaseError);
}

TEST_P(TableTest, UniqueKeys)
{
  CreateTable(FolderName(), {"Club",
                             {{"ClubNr"}, {"Ort", TFieldType::Text, 4}, {"Abk", TFieldType::Text, 10}},
                             {{"", "ClubNr", true}, {"OrtAbk", "Ort;Abk", true, true}}});
  TTable club(FolderName(), "Club");
  club.Open();
  Fill(club, "ClubNr;Ort;Abk", {{1, "Bern", {}}, {2, "Bern", "OL"}, {3, {}, {}}, {4, {}, {}}, {5, "Börn", {}}});
  // Each record meets a key that is taken. The first repeats ClubNr 1. {"BERN", Null} equals
  // record 1, since case is ignored and Null equals Null while another part of the key is set;
  // "bern" and "ol" equal record 2. "BÖRNX" is cut to four characters and "" becomes Null, which
  // equals record 5. Records 3 and 4 show that a key of nothing but Null may repeat.
  for (const QVariantList &record : {QVariantList{1, "X", "X"}, {6, "BERN", {}}, {6, "bern", "ol"}, {6, "BÖRNX", ""}}) {
    try {
      Fill(club, "ClubNr;Ort;Abk", {record});
      ADD_FAILURE() << qPrintable(record[1].toString());
    } catch (const ETableError &error) {
      EXPECT_EQ(error.Code, ETableError::KeyExists);
    }
    EXPECT_EQ(club.State(), TTableState::Insert);
    club.Cancel();
  }
  club.Locate("ClubNr", 2);
  club.Edit();
  club.Set("Ort", "BERN"); // itself is no other record
  club.Post();
  EXPECT_EQ(club.RecordCount(), 5);
  club.Close();
  DeleteTable(FolderName(), "Club");
  EXPECT_FALSE(TableExists(FolderName(), "Club"));
  EXPECT_FALSE(QFileInfo::exists(FolderName() + "/Club.DAT"));
}

TEST_P(TableTest, CopyAndRebuild)
{
  Fill(Teiln, "IdNr;Name;KatNr", {{1, "Ä", 5}, {2, "b", 6}});
  EXPECT_THROW(EmptyTable(FolderName(), "Teiln"), ETableError) << "it is open";
  Teiln.Close();
  CopyTable(FolderName(), "Teiln", MemoryFolder, "Copy");
  // Emptied in between, so that the records found later can only come from the copy.
  EmptyTable(FolderName(), "Teiln");
  CopyTable(MemoryFolder, "Copy", FolderName(), "Teiln");
  DeleteTable(MemoryFolder, "Copy");

  const TTableDef other{"Teiln", {{"IdNr"}, {"Num"}, {"KatNr", TFieldType::Text, 5}}, {{"", "IdNr", true}}};
  // The function is called while the records are taken over into the new form. Leaving it by an
  // exception must keep the old table with its old fields.
  EXPECT_THROW(RebuildTable(FolderName(), other, 0, [](TTable &) { Abort(); }), TAbort);
  Teiln.Open();
  EXPECT_EQ(Teiln.Str("Name"), "Ä") << "a failure leaves the table as it was";
  Teiln.Close();
  RebuildTable(FolderName(), other, 1053, [](TTable &table) { table.Set("Num", 7); });
  Teiln.Open();
  EXPECT_EQ(Ids(Teiln), "1 2");
  EXPECT_EQ(Teiln.Int("Num"), 7);
  // Ids left the cursor on record 2, whose number 6 has become the text "6".
  EXPECT_EQ(Teiln.Value("KatNr"), QVariant("6"));
  EXPECT_FALSE(Teiln.HasField("Name"));
  EXPECT_EQ(ReadTableLocale(FolderName(), "Teiln"), 1053);
}

// Writes down what a window that shows the table is told.
class TNotes : public TTableLink
{
public:
  // Keeps a reference and registers itself, so the notes must be gone before the table is.
  explicit TNotes(TTable &table)
      : FTable(table)
  {
    FTable.AddLink(this);
  }
  ~TNotes() override { FTable.RemoveLink(this); }
  void StateChanged() override { FText += "s" + QString::number(int(FTable.State())) + ' '; }
  void RecordMoved() override { FText += "m" + FTable.Str("IdNr") + ' '; }
  void FieldChanged(int field) override { FText += "f" + QString::number(field) + ' '; }
  void RecordsChanged() override { FText += "r" + QString::number(FTable.RecordCount()) + ' '; }
  void UpdateRecord() override { FText += "u "; }
  // Empties the notes, so each check covers only what happened since the one before.
  QString Take() { return std::exchange(FText, {}).trimmed(); }

private:
  TTable &FTable;
  QString FText;
};

TEST_P(TableTest, TellsThoseWhoShowIt)
{
  Fill(Teiln, "IdNr;KatNr", {{1, 5}, {2, 5}});
  TTable other(FolderName(), "Teiln");
  other.Open();
  Teiln.First();
  TNotes notes(Teiln);
  Teiln.Next();
  EXPECT_EQ(notes.Take(), "m2");
  Teiln.Edit();
  Teiln.Set("KatNr", 6);
  EXPECT_EQ(notes.Take(), "s2 f1");
  Teiln.First(); // posts first
  // The pending edit is posted before the move: the link is asked for its input, the state returns
  // to 1, two records are reported, and only then the cursor moves to 1.
  EXPECT_EQ(notes.Take(), "u u s1 r2 m1");
  Fill(other, "IdNr", {{3}});
  EXPECT_EQ(notes.Take(), "r3") << "another cursor posted";
  other.First();
  other.Delete();
  EXPECT_EQ(notes.Take(), "r2") << "it deleted the record that is shown";
  // The cursor stays without a position, and sends no move, until Refresh puts it on the next
  // record, 2.
  EXPECT_EQ(Teiln.Position(), -1);
  Teiln.Refresh();
  EXPECT_EQ(notes.Take(), "m2 r2");
  {
    TBatch batch(FolderName());
    Fill(other, "IdNr", {{4}, {5}, {6}});
    EXPECT_EQ(notes.Take(), "");
    batch.Commit();
  }
  // Records 2 and 3 and the three of the batch make five; nothing is told before the commit.
  EXPECT_EQ(notes.Take(), "r5") << "once for the whole batch";
}

TEST_P(TableTest, NumbersDoNotRunOver)
{
  constexpr int Greatest = std::numeric_limits<int>::max();
  Fill(Teiln, "IdNr", {{Greatest}});
  Teiln.Append();
  // The proposed number stops at the greatest int, which the first record already holds, so Post
  // fails instead of storing a number that has wrapped round to a negative one.
  Teiln.NumberOnPost("IdNr");
  EXPECT_EQ(Teiln.Int("IdNr"), Greatest);
  EXPECT_THROW(Teiln.Post(), EDatabaseError);
}

TEST_P(TableTest, EventsMayStopOrRepeat)
{
  Fill(Teiln, "IdNr;KatNr", {{1, 5}, {2, 5}});
  Teiln.BeforePost = [] { Abort(); };
  Teiln.Edit();
  Teiln.Set("KatNr", 6);
  // An abort before the post leaves the edit open with its change; only Cancel brings back the 5.
  EXPECT_THROW(Teiln.Post(), TAbort);
  EXPECT_EQ(Teiln.State(), TTableState::Edit);
  Teiln.Cancel();
  EXPECT_EQ(Teiln.Int("KatNr"), 5);
  Teiln.BeforePost = {};
  Teiln.BeforeDelete = [] { Abort(); };
  EXPECT_THROW(Teiln.Delete(), TAbort);
  EXPECT_EQ(Teiln.RecordCount(), 2);

  // Retry posts the changed record again, and the function runs for each refusal: 1 is taken, then
  // 2, and 3 is stored.
  Teiln.OnPostError = [&](const EDatabaseError &, TErrorAction &action) {
    Teiln.Set("IdNr", Teiln.Int("IdNr") + 1);
    action = TErrorAction::Retry;
  };
  Fill(Teiln, "IdNr", {{1}});
  EXPECT_EQ(Ids(Teiln), "1 2 3");
  Teiln.OnPostError = [&](const EDatabaseError &, TErrorAction &action) { action = TErrorAction::Abort; };
  EXPECT_THROW(Fill(Teiln, "IdNr", {{1}}), TAbort);
  Teiln.Cancel();

  // The second argument is the least number to give: 3 is the highest so far, yet the record gets
  // 100. This number does not count as input, so First drops the record instead of posting it.
  Teiln.OnNewRecord = [&] { Teiln.NumberOnPost("IdNr", 100); };
  Teiln.Append();
  EXPECT_EQ(Teiln.Int("IdNr"), 100);
  Teiln.First();
  EXPECT_EQ(Teiln.RecordCount(), 3) << "a new record in which nothing was set is no record";
}

TEST_P(TableTest, AutoIncRises)
{
  CreateTable(FolderName(), {"Log", {{"Nr", TFieldType::AutoInc}, {"Zeit"}}, {{"", "Nr", true}}});
  TTable log(FolderName(), "Log");
  log.Open();
  Fill(log, "Zeit", {{1}, {2}});
  log.Last();
  log.Delete();
  Fill(log, "Zeit", {{3}});
  // Counting on from the highest stored number would give 2 again, as only 1 is left. A number set
  // by hand raises the counter too: after 10 comes 11.
  EXPECT_EQ(log.Int("Nr"), 3) << "a number is never given twice";
  Fill(log, "Nr;Zeit", {{10, 4}});
  Fill(log, "Zeit", {{5}});
  EXPECT_EQ(log.Int("Nr"), 11);
  log.Close();
  DeleteTable(FolderName(), "Log");
}

TEST(MemoryList, LivesWhileItIsOpenAndKeepsItsOrder)
{
  TTable list, cursor;
  list.BindList({"List", {{"Code"}}, {}});
  list.Open();
  // Without an index the records stay in the order in which they were added, so 32 comes last, and
  // 33 may occur twice.
  Fill(list, "Code", {{31}, {33}, {33}});
  Fill(list, "Code", {{32}});
  EXPECT_EQ(list.ValueAt(0, "Code"), 31);
  EXPECT_EQ(list.ValueAt(3, "Code"), 32);
  // A second cursor reaches the list by the folder and name that the list reports. The content
  // ends when the list is closed, so opening it again gives an empty one.
  cursor.Bind(list.Folder(), list.TableName());
  cursor.Open();
  EXPECT_EQ(cursor.RecordCount(), 4);
  cursor.Close();
  list.Close();
  list.Open();
  EXPECT_EQ(list.RecordCount(), 0);
}
