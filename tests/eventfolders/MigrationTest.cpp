// Events of the older team product.

#include "FolderTest.h"

#include "shell/events/DatenArt.h"
#include "shell/events/QMMigration.h"

#include <QDir>

namespace {
// "#" stands for the numbers up to count.
TFields Ints(const QString &names, int count = 6)
{
  TFields fields;
  for (const QString &name : names.split(' '))
    fields += name.contains('#') ? Repeat(count, {{name}}) : TFields{{name}};
  return fields;
}

const QString StartFields = "StartZ1# StartInt# JagdStartZ1 JagdStartZL";
} // namespace

class MigrationTest : public TFolderTest
{
protected:
  void SetUp() override
  {
    TFolderTest::SetUp();
    WriteFileAtomic(JoinPath(Old(), "wk.cfg"), "[Event]\nName=Team-Cup\nStZTDate1=46150,5\nStZT1=360000\nChipSystem=1\n"
                                               "RentSIPrice=2.5\nEFName2=Zelt\nEFAmount2=10\n");
    using enum TFieldType;
    const TFieldDef name{"Name", Text, 40}, ort{"Ort", Text, 30};
    Table("Kat", Ints("KatNr " + StartFields) + TFields{{"KatKurz", Text, 12}},
          {{{"KatNr", 1}, {"KatKurz", "Damen"}, {"StartZ11", 3000}, {"StartInt1", 36000001}, {"StartInt2", -1}}});
    Table("Club", Ints("ClubNr AdressIdNr") + TFields{ort, {"Abk", Text, 16}},
          {{{"ClubNr", 1}, {"Ort", "Berg"}, {"Abk", "OLV"}, {"AdressIdNr", 7}},
           {{"ClubNr", 2}, {"Ort", "Ein sehr langer Name im Tal"}, {"Abk", "OLG Langental"}}});
    Table("Adress", Ints("IdNr") + TFields{name}, {{{"IdNr", 7}, {"Name", "Präsident"}}});
    TDefaults bahn{{"BahnNr", 3}, {"CodeCheckTypTeam", 2}};
    for (int i = 1; i <= 60; ++i)
      bahn += {"CodeNr" + QString::number(i), 100 + i};
    for (int i = 1; i <= 10; ++i)
      bahn += {"ACodeNr" + QString::number(i), 200 + i};
    Table("Bahnen", Ints("BahnNr CodeCheckTypTeam " + StartFields) + Ints("CodeNr# ACodeNr#", 64), {bahn});
    Table("SITeiln",
          Ints("IdNr SCVersion SIKartenNr SICnt SIStartP SIStartTag SIStart SILastPostenP SILastPostenTag SILastPosten "
               "SIZielP SIZielTag SIZiel SIClearP SIClearTag SIClear SICheckP SICheckTag SICheck") +
              Ints("SIP# SITag# SIZeit#", 64) +
              TFields{{"ProdDatum", DateTime}, {"SILesezeit", DateTime}, {"SIManZeit", DateTime}},
          {{{"IdNr", 1001},
            {"SIKartenNr", 4711},
            {"SIZielP", 10},
            {"SIZiel", 400000},
            {"SIP1", 101},
            {"SITag1", -1},
            {"SIZeit1", 370005},
            {"SIP2", -1}}});
    Table("SIStation", Ints("IdNr CodeNr"), {{{"IdNr", 9}, {"CodeNr", 31}}});
    Table("SIPunch", Ints("IdNr SIP SITag SIZeit SIKartennr"), {{{"IdNr", 9}, {"SIP", 31}, {"SIZeit", 5}}});
    Table("PosBes", Ints("CodeNr"), {{{"CodeNr", 101}}});
    Table("PosReserv", Ints("IdNr CodeNr ReserveCodeNr"), {{{"IdNr", 5}, {"CodeNr", 101}, {"ReserveCodeNr", 131}}});
    MakeTeams();
    Files = QDir(Old()).entryList(QDir::Files | QDir::Hidden);
  }

  // 300 teams of two, each with a time of 10 minutes.
  void MakeTeams()
  {
    using enum TFieldType;
    static const QHash<int, TDefaults> special{{2, {{"Ziel1", 36000100}, {"ClubNr", 2}, {"Name", "Die Unermüdlichen"}}},
                                               {3, {{"Ziel1", 36000101}}},
                                               {4, {{"Ziel1", 36000102}}},
                                               {5, {{"Ziel1", 36000050}}},
                                               {6, {{"Ziel1", 36000001}, {"Zeit1", 36000001}}},
                                               {17, {{"ClubNr", 0}}}};
    QList<TDefaults> teams, members;
    for (int nr = 1; nr <= 300; ++nr) {
      teams += TDefaults{{"IdNr", nr},
                         {"Name", QString::number(nr)},
                         {"ClubNr", 1},
                         {"KatNr", 1},
                         {"StartNr", 100 + nr},
                         {"Start1", 600 * nr},
                         {"Ziel1", 600 * nr + 6000},
                         {"Zeit1", 6000},
                         {"Bezahlt", true},
                         {"IstStartgeld", 30}} +
               special.value(nr);
      for (const int idNr : {1000 + nr, 2000 + nr})
        members += TDefaults{
            {"IdNr", idNr}, {"TeilnIdNr", nr}, {"Name", "Lauf"}, {"Jgg", nr == 1 ? -1 : 85}, {"SIKartenNr", idNr}};
    }
    members += TDefaults{{"IdNr", 5000}, {"TeilnIdNr", 999}, {"Name", "Allein"}};
    Table("Teiln",
          Ints("IdNr ClubNr KatNr StartNr StBlock1 NCKen1 Start1 Ziel1 Zeit1 Num1 Num2 Num3") +
              TFields{{"Name", Text, 40},
                      {"AKKen1", Boolean},
                      {"Text1", Text, 20},
                      {"Text2", Text, 20},
                      {"Text3", Text, 20},
                      {"Bezahlt", Boolean},
                      {"IstStartgeld", Currency}},
          teams);
    Table("TeilnT",
          Ints("IdNr TeilnIdNr Jgg SIKartenNr") + TFields{{"Name", Text, 24},
                                                          {"Vorname", Text, 16},
                                                          {"Maennlich", Boolean},
                                                          {"DBIdNr", Text, 20},
                                                          {"MietSIKarte", Boolean}},
          members);
  }

  void Table(const QString &name, const TFields &fields, const QList<TDefaults> &records) const
  {
    CreateTable(Old(), {name, fields, {{"", fields[0].Name, true}}});
    TBatch batch(Old());
    TTable table(Old(), name);
    table.Open();
    for (const TDefaults &record : records) {
      table.Append();
      for (const auto &[field, value] : record)
        table.Set(field, value);
      table.Post();
    }
    table.Close();
    batch.Commit();
    CloseDataFolder(Old());
  }

  QString Old() const { return Folder("Ravont"); }
  const TInput Source{{"fld_QMVerz", Old()}};
  QStringList Files;
};

TEST_F(MigrationTest, ATeamEventBecomesOneOfThisProgram)
{
  {
    const TReadOnlyFolder stick(Old());
    Script.Expect("Fertig!");
    Run("TTolvaQMMigrateForm", Source + TInput{{"fld_CreateNewEvent", true}});
  }
  EXPECT_EQ(QDir(Old()).entryList(QDir::Files | QDir::Hidden), Files);
  EXPECT_EQ(AppCfg->LAstWKVerz, Path("TeamCup/"));
  EXPECT_EQ(Run("TTolvaWKAuswaehlenForm"), "OK");
  EXPECT_EQ(
      std::tuple(WKDaten->App, WKDaten->Bez, WKDaten->WKArt, WKDaten->EtappeNzDatum[1], WKDaten->EtappeNullZeit[1]),
      std::tuple("Tolva", "Team-Cup", 1, QDate(2026, 5, 8), 10 * ZeitStunde));
  EXPECT_EQ(std::tuple(WKDaten->MIetChipPreis, WKDaten->SondergeldName[1], WKDaten->SondergeldName[2],
                       WKDaten->SondergeldPreis[2]),
            std::tuple(2.5, "Gebuehr Nr. 1", "Zelt", 10.0));

  const struct {
    QString Table;
    int Nr;
    QString Field;
    QVariant Value;
  } byHand[] = {{"Kat", 1, "StartZ11", 30000},
                {"Kat", 1, "StartInt1", KeineZeit},
                {"Kat", 1, "KatDoResult", true},
                {"Club", 1, "AdressIdNr1", 7},
                {"Adress", 7, "Name", "Präsident"},
                {"Bahnen1", 3, "CodeCheckTyp", 12},
                {"Bahnen1", 3, "PNrEnde1", 160},
                {"Bahnen1", 3, "CodeNr64", 204},
                {"Chip1", 1001, "ChipNr", 4711},
                {"Chip1", 1001, "ChipZiel", 4000000},
                {"Chip1", 1001, "ChipStempel1", 3700050},
                {"Chip1", 1001, "ChipStempelTag1", {}},
                {"Chip1", 1001, "ChipStempelP2", {}},
                {"SIStation1", 1, "CodeNr", 31},
                {"SIPunch1", 9, "ChipStempel", 50},
                {"PosReserv1", 1, "ReserveCodeNr", 131},
                {"Teiln", 1001, "Jgg", {}},
                {"Teiln", 1002, "Jgg", 1985},
                {"Teiln", 1002, "Ziel1", 360000099},
                {"Teiln", 1003, "Ziel1", 360000100},
                {"Teiln", 1004, "Ziel1", 360000101},
                {"Teiln", 1005, "Ziel1", 360000050},
                {"Teiln", 1006, "Ziel1", KeineZeit},
                {"Teiln", 1006, "Zeit1", KeineZeit},
                {"Teiln", 2300, "StartNr", 400},
                {"Teiln", 2300, "OrgStart1", 1800000},
                {"Teiln", 2300, "Zeit1", 60000},
                {"Teiln", 2300, "Bezahlt", false},
                {"Teiln", 1300, "Bezahlt", true},
                {"Teiln", 1300, "IstStartgeld", 30},
                {"Teiln", 5000, "StartNr", {}},
                {"Team", 300, "LeaderIdNr", 1300},
                {"Team", 300, "Name", "OLV Berg 300"},
                {"Team", 2, "Name", "OLG Langental Ein sehr Die Unermüdlichen"},
                {"Team", 17, "Name", " 17"}};
  for (const auto &[table, nr, field, value] : byHand)
    EXPECT_EQ(Wert(table, nr, field), value) << table << nr << field;
  EXPECT_EQ(std::tuple(Anzahl("Teiln"), Anzahl("Team"), Anzahl("Bahnen1")), std::tuple(601, 300, 2));
}

TEST_F(MigrationTest, AFailureInAnyStepChangesNothing)
{
  TQMEvent alt(Old());
  ASSERT_TRUE(alt.CopyTables());
  for (int failing = 1; failing <= 11; ++failing)
    for (const QString folder : {"Event", "Neu"}) {
      const auto ziel = TDatenArt(TDatenArt::Score).NewWKDaten();
      EXPECT_THROW(alt.MigrateTo(*ziel, Path(folder), alt.Bez, 1,
                                 [&](const MLText &, int step, int) {
                                   if (step == failing)
                                     throw EDatabaseError("x");
                                 }),
                   EDatabaseError);
    }
  EXPECT_FALSE(QFile::exists(Path("Neu")));
  const auto event = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  EXPECT_EQ(std::tuple(event->Bez, Anzahl("Teiln")), std::tuple(WKDaten->Bez, 60));
}

TEST_F(MigrationTest, WhatCannotBeReadIsToldBeforeAnythingIsCreated)
{
  QFile::remove(JoinPath(Old(), "TeilnT.DAT"));
  EXPECT_EQ(Run("TTolvaQMMigrateForm", Source), "Die Daten von Ravont V10 sind unvollstaendig oder fehlerhaft.");
  WriteFileAtomic(JoinPath(Old(), "TeilnT.DAT"), "the tables of another engine");
  Run("TTolvaQMMigrateForm", Source, [](QWidget &dialog) {
    EXPECT_EQ(Control<QLineEdit>(dialog, "fld_QMWKBez")->text(), "Team-Cup");
    EXPECT_TRUE(Control<QWidget>(dialog, "lbl_QMFormat")->isVisible());
    EXPECT_FALSE(Control<QWidget>(dialog, "btn_OK")->isEnabled());
  });
  EXPECT_FALSE(QFile::exists(Path("TeamCup")));
}
