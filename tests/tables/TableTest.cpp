#include "platform/tables/Table.h"
#include "kit/TestKit.h"
#include "platform/tables/Folder.h"

namespace {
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
    if (GetParam() == std::string("Event"))
      CreateDataFolder(EventFolder());
    CreateTable(FolderName(), TeilnDef);
    Teiln.Bind(FolderName(), "Teiln");
    Teiln.Open();
  }
  ~TableTest() override
  {
    Teiln.Close();
    CloseDataFolder({});
    if (FolderName() == MemoryFolder)
      DeleteTable(MemoryFolder, "Teiln");
  }
  QString FolderName() const { return GetParam() == std::string("Memory") ? MemoryFolder : Folder(GetParam()); }

  TTable Teiln;
};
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
  CloseDataFolder(FolderName());
  Teiln.Open();
  EXPECT_EQ(Teiln.Int("IdNr"), 7);
  EXPECT_EQ(Teiln.Str("Name"), "Ångström-Müller der Drit");
  EXPECT_EQ(Teiln.Value("MldKen1"), QVariant(false));
  EXPECT_EQ(Teiln.Float("Startgeld"), 12.3456);
  EXPECT_EQ(Teiln.Date("GebDatum"), QDate(1999, 2, 28));
  for (const char *field : {"Vorname", "KatNr", "TeamIdNr"})
    EXPECT_TRUE(Teiln.IsNull(field)) << field;
  EXPECT_THROW(Teiln.Int("Nix"), EDatabaseError);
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
    EXPECT_EQ(Teiln.RecordCount(), *ids ? QString(ids).count(' ') + 1 : 0) << filter;
  }
  for (const char *faulty : {"KatNr", "KatNr=5 and", "(KatNr=5", "KatNr=5)", "Nix=1", "KatNr=x", "Name='a' 'b'"}) {
    Teiln.SetFilter(faulty);
    EXPECT_THROW(Teiln.First(), EDatabaseError) << faulty;
  }
  Teiln.SetFilter("KatNr=5");
  Teiln.SetFilterTerms({{"DBIdNr", "=", "O'B"}});
  EXPECT_EQ(Ids(Teiln), "2");
  Teiln.SetFilterTerms({});
  Teiln.OnFilterRecord = [](TTable &table) { return table.Int("IdNr") > 1; };
  EXPECT_EQ(Ids(Teiln), "2 5");
  EXPECT_FALSE(Teiln.Locate("IdNr", 1));
  Teiln.SetFiltered(false);
  EXPECT_TRUE(Teiln.Locate("IdNr", 1));
}

TEST_P(TableTest, WalksEachRecordOnceWhilePostingAndDeleting)
{
  for (int id = 1; id <= 9; ++id)
    Fill(Teiln, "IdNr;KatNr", {{id, id % 3}});
  Teiln.SetIndexName("KatNr");
  QString met;
  for (Teiln.First(); !Teiln.Eof(); Teiln.Next()) { // moves each record behind all others of the index
    met += Teiln.Str("IdNr");
    Teiln.Edit();
    Teiln.Set("KatNr", Teiln.Int("KatNr") + 10);
    Teiln.Post();
  }
  EXPECT_EQ(met, "369147258");

  Teiln.SetFilter("KatNr=10");
  Teiln.SetFiltered(true);
  met.clear();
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
    if (Teiln.Int("IdNr") % 3 == 0)
      Teiln.Delete();
  }
  EXPECT_EQ(met, "134679");
  EXPECT_EQ(Ids(Teiln), "1 4 7");
  Teiln.SetFiltered(false);
  EXPECT_EQ(Teiln.RecordCount(), 6);
}

TEST_P(TableTest, BatchGoesBackAsAWhole)
{
  Fill(Teiln, "IdNr;KatNr", {{1, 5}, {2, 5}});
  TTable other(FolderName(), "Teiln");
  other.Open();
  other.Locate("IdNr", 2);
  {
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
  Teiln.Close();
  other.Close();
  CloseDataFolder(FolderName());
  Teiln.Open();
  EXPECT_EQ(Ids(Teiln), "1 2 3");
}
