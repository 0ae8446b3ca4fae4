// Events of the older team product.

#include "FolderTest.h"
#include "kit/RavontEvent.h"
#include "shell/events/DatenArt.h"
#include "shell/events/QMMigration.h"

#include <QDir>

class MigrationTest : public TFolderTest
{
protected:
  void SetUp() override
  {
    TFolderTest::SetUp();
    TRavontEvent{Old()};
    Files = QDir(Old()).entryList(QDir::Files | QDir::Hidden);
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
  OnNextDialog([this](QWidget &dialog) {
    EXPECT_EQ(WithoutSlash(Control<QLineEdit>(dialog, "fld_QMVerz")->text()), Old()) << "it remembers the folder";
    dialog.close();
  });
  CreateDlgByName("TTolvaQMMigrateForm", nullptr)->ShowModal();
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
                {"Teiln", 5000, "TeamIdNr", {}}, // his team is gone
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
