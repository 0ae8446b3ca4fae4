#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/archive/ArchivListe.h"
#include "eventdb/export/ArchivExport.h"
#include "eventdb/export/OLExport.h"
#include "foundation/text/Allgemein.h"
#include "kit/WKTest.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Folder.h"

namespace {

class ArchivTest : public TWKTest
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    TArchivDaten().CreateNeuesArchiv(Folder("Archiv"));
    Archiv = OpenWKDaten<TArchivDaten>(Folder("Archiv"));
  }
  void Neu(const QString &tableName, const TWerte &werte)
  {
    TTable table = Archiv->CreateWKTable(tableName);
    OpenDBTable(table);
    table.Append();
    Archiv->InitRec(table);
    for (const auto &[field, value] : werte)
      table.Set(field, value);
    table.Post();
  }
  std::unique_ptr<TArchivDaten> Archiv;
};

TEST_F(ArchivTest, AClubComesWithItsAddresses)
{
  TWKTest::Neu("Adress", {{"IdNr", 3}, {"Name", "Jemand"}});
  Neu("ArClub", {{"ClubNr", 5}, {"Ort", "Berg"}, {"AdressIdNr1", 3}, {"AdressIdNr2", 4}, {"Num1", 11}});
  Neu("ArAdress", {{"IdNr", 3}, {"Name", "Präsident"}});
  TTable arClub = Archiv->CreateWKTable("ArClub"), arAdress = Archiv->CreateWKTable("ArAdress"),
         club = WKDaten->CreateWKTable("Club"), adress = WKDaten->CreateWKTable("Adress");
  const TOpenDBTables open(arClub, arAdress, club, adress);
  ASSERT_TRUE(WKDaten->InsertClubFromArchiv(true, club, false, arAdress, arClub, adress));
  EXPECT_EQ(Wert("Club", 5, "Num1"), 11);
  EXPECT_EQ(Wert("Club", 5, "SGAnz5"), 0);
  EXPECT_EQ(Wert("Club", 5, "AdressIdNr1"), 4);
  EXPECT_TRUE(Wert("Club", 5, "AdressIdNr2").isNull()); // the archive has no such address
  EXPECT_EQ(Wert("Adress", 4, "Name"), "Präsident");
  EXPECT_EQ(Wert("Adress", 3, "Name"), "Jemand");

  Script.Expect("Verein kann nicht eingefuegt werden:\r\nBerg");
  EXPECT_FALSE(WKDaten->InsertClubFromArchiv(true, club, false, arAdress, arClub, adress));
  EXPECT_EQ(Anzahl("Club"), 1);
  EXPECT_EQ(Anzahl("Adress"), 2);
}

TEST_F(ArchivTest, RunnersAreSortedAndSearchedByTheirIndexes)
{
  Neu("ArClub", {{"ClubNr", 1}, {"Ort", "Tal"}});
  Neu("ArClub", {{"ClubNr", 2}, {"Ort", "Berg"}});
  Neu("ArTeiln", {{"IdNr", 1}, {"Name", "Zwahlen"}, {"Vorname", "Eva"}, {"ClubNr", 1}, {"ChipNr", 30}});
  Neu("ArTeiln", {{"IdNr", 2}, {"Name", "Aebi"}, {"Vorname", "Urs"}, {"ClubNr", 2}, {"ChipNr", 20}});
  Neu("ArTeiln", {{"IdNr", 3}, {"Name", "Aebi"}, {"Vorname", "Ida"}, {"ClubNr", 1}, {"ChipNr", 10}});
  TTable teiln = Archiv->CreateWKTable("ArTeiln"), kat = Archiv->CreateWKTable("ArKat"),
         club = Archiv->CreateWKTable("ArClub");
  const TOpenDBTables open(teiln, kat, club);
  TGridView view("tvArTeiln");
  view.AddColumns({{"IdNr"}, {"Name"}, {"Vorname"}, {"ClubNr"}, {"ChipNr"}, {"Rang"}});
  view.SetTable(&teiln);
  view.SetTableOrder(true);

  const struct {
    QString Column, Index, Text;
    int Found;
  } cases[] = {{"Vorname", "Name", "aeb", 3}, {"Rang", "Name", "z", 1}, {"ClubNr", "ClubNr", "berg", 2},
               {"ChipNr", "ChipNr", "15", 2}, {"IdNr", "", "x", 2},     {"IdNr", "", "3", 3}};
  for (const auto &[column, index, text, found] : cases) {
    view.SortBy(column);
    SetArchivTeilnSortIndex(view);
    EXPECT_EQ(teiln.IndexName(), index) << column;
    ArchivTeilnFindNearest(text, teiln, kat, club);
    EXPECT_EQ(teiln.Int("IdNr"), found) << column << text;
  }
  view.ClearSorting();
  TakeBeeps();
  EXPECT_FALSE(SearchInGrid(view, "a", true));
  EXPECT_EQ(TakeBeeps().size(), 1);
}

TEST_F(ArchivTest, WritesItsRunners)
{
  Neu("ArAdress", {{"IdNr", 7}, {"Ort", "Bern"}, {"EMail", "a&b@c.ch"}});
  Neu("ArClub", {{"ClubNr", 5}, {"Ort", "Berg"}, {"Abk", "OLV"}, {"Nat", "SUI"}});
  Neu("ArKat", {{"KatNr", 3}, {"KatKurz", "HE"}, {"KatLang", "Elite"}, {"AlterVon", 20}, {"Startgeld", 12.5}});
  Neu("ArTeiln", {{"IdNr", 1},
                  {"Name", "O\"Neill; <Jr>"},
                  {"Vorname", "Zoë"},
                  {"Jgg", 1985},
                  {"ClubNr", 5},
                  {"KatNr", 3},
                  {"AdressIdNr", 7},
                  {"ChipNr", 4711},
                  {"IOFIdNr", "99"},
                  {"Rang", 2},
                  {"RangPunkte", 1.5}});
  Neu("ArTeiln", {{"IdNr", 2}, {"Name", "Alt"}, {"Jgg", 1850}, {"Maennlich", QVariant()}});
  Neu("ArTeiln", {{"IdNr", 3}, {"Name", "Ohne"}, {"Jgg", 0}});
  TTable arTeiln = Archiv->CreateWKTable("ArTeiln"), arAdress = Archiv->CreateWKTable("ArAdress"),
         arClub = Archiv->CreateWKTable("ArClub"), arKat = Archiv->CreateWKTable("ArKat");
  const TOpenDBTables open(arTeiln, arAdress, arClub, arKat);
  const TArchivTabellen archiv{arTeiln, arAdress, arClub, arKat};

  const auto cells = [](const QString &line) {
    QStringList fields;
    for (int position = 1; position <= line.size();)
      fields += GetCSVField(line, position, ';', '"');
    return fields;
  };
  const QStringList header = cells(LoadExportCSVLabelArTeiln()), first = cells(LoadExportCSVArTeiln(1, archiv));
  EXPECT_EQ(header.size(), 36);
  EXPECT_EQ(cells(LoadExportCSVArTeiln(2, archiv)).size(), header.size());
  EXPECT_EQ(first.value(header.indexOf("Nachname")), "O\"Neill; <Jr>");
  EXPECT_EQ(first.value(header.indexOf("EMail")), "a&b@c.ch");
  EXPECT_EQ(first.last(), "99");
  EXPECT_EQ(LoadExportCSVArTeiln(9, archiv), "???");

  for (int idNr = 1; idNr <= 3; ++idNr) {
    QXmlStreamReader xml(LoadExportXMLV3ArTeiln(idNr, archiv)), xml2(LoadExportXMLArTeiln(idNr, archiv));
    while (!xml.atEnd())
      xml.readNext();
    while (!xml2.atEnd())
      xml2.readNext();
    EXPECT_FALSE(xml.hasError()) << xml.errorString();
    EXPECT_FALSE(xml2.hasError()) << xml2.errorString();
    EXPECT_EQ(LoadExportXMLV3ArTeiln(idNr, archiv).contains("BirthDate"), idNr == 1);
  }
  EXPECT_TRUE(LoadExportXMLV3ArTeiln(1, archiv).contains("<BirthDate>1985-01-01</BirthDate>"));
  EXPECT_TRUE(LoadExportXMLV3ArTeiln(2, archiv).contains("<Person>"));
  EXPECT_TRUE(LoadExportXMLArTeiln(2, archiv).contains("<Person>"));
  EXPECT_TRUE(LoadExportXMLArTeiln(2, archiv).contains(">1850</Date>"));
  EXPECT_FALSE(LoadExportXMLArTeiln(2, archiv).contains("CCard"));
  EXPECT_EQ(LoadExportXMLV3ArTeiln(9, archiv), "");

  TOLKatExport kat;
  kat.LoadRecord(3, arKat);
  EXPECT_EQ(kat.AlterVon, "20");
  EXPECT_EQ(kat.KatTx, ""); // which only events have
}

TEST_F(ArchivTest, UpgradesFromEveryOlderVersion)
{
  using enum TFieldType;
  for (const QString version : {"V110BE", "V120AA", "V120AB"}) {
    const bool withTypes = version == "V120AB";
    CreateTable(Archiv->aktWKVerz, {"ArTeiln", {{"IdNr", Int32}, {"Name", Text, 24}}, {{"", "IdNr", true}}});
    TTable teiln = Archiv->CreateWKTable("ArTeiln");
    OpenDBTable(teiln);
    teiln.Append();
    teiln.Set("IdNr", 1);
    teiln.Post();
    CloseDBTable(teiln);
    TTable kat = Archiv->CreateWKTable("ArKat");
    OpenDBTable(kat);
    EmptyTableExclusive(kat);
    CloseDBTable(kat);
    for (const QVariant &typ : {QVariant(0), QVariant(2), QVariant()})
      Neu("ArKat", {{"KatNr", typ.toInt() + typ.isNull() * 9}, {"KatKurz", typ}, {"KatTyp1", typ}});
    Archiv->DBVersion = version;
    Archiv->WriteWKCfg();

    Script.Expect("Sie werden jetzt in das aktuelle Format konvertiert.");
    Archiv = OpenWKDaten<TArchivDaten>(Archiv->aktWKVerz);
    EXPECT_EQ(Archiv->DBVersion, "V120AC");
    OpenDBTable(teiln);
    EXPECT_EQ(teiln.RecordCount(), 1);
    EXPECT_EQ(teiln.Value("MietChip"), false);
    QVariantList types;
    for (OpenDBTable(kat); !kat.Eof(); kat.Next())
      types += kat.Value("KatTyp1");
    EXPECT_EQ(types, withTypes ? QVariantList({0, 2, QVariant()}) : QVariantList({1, 3, 1})) << version;
  }
}

} // namespace
