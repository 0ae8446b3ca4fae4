#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/PdfKit.h"
#include "kit/WKTest.h"

namespace {

class StammdatenListenTest : public TWKTest
{
protected:
  using TWKTest::TWKTest;
  QStringList CSV(TBaseReportForm *list) { return ReadLines(WriteOutput(list, TOutput::CSV, Folder("Out"))); }
  QString Labels(TBaseReportForm *list)
  {
    return PdfPages(WriteOutput(list, TOutput::LabelPdf, Folder("Out"))).join(' ').simplified();
  }
  int Adresse(const QString &name) { return Neu("Adress", {{"Name", name}, {"Vorname", "Eva"}}); }
};

class KlassenInEtappenTest : public StammdatenListenTest
{
public:
  KlassenInEtappenTest()
      : StammdatenListenTest(3)
  {
  }
};

TEST_F(StammdatenListenTest, Classes)
{
  Kat("HE", {{"AlterVon", 0}, {"KatTyp1", 99}, {"KatAnzTeiln1", 40}, {"KatTx", "Text"}, {"StartPlatz1", 0}});
  Kat("Offen", {{"Maennlich", QVariant()}, {"KatDoResult", false}});
  Kat("Reserve", {{"KatNr", ReserveKatNr}});
  const auto list = OpenList("TZRRptMldKategorienForm");
  EXPECT_EQ(ListText(list, {fidKatNr, fidKatKurz, fidWertung, fidGeschlecht, fidAlterVon, fidKatTyp, fidStartPlatz,
                            fidMaxTeiln}),
            "1 HE J_Yes M_Male 0 ??? 40\n2 Offen N_No X_Mixed");
  const QStringList csv = CSV(list);
  ASSERT_EQ(csv.size(), 3);
  EXPECT_TRUE(csv[0].contains("0003_V12;Katnr;"));
  EXPECT_EQ(csv[1], R"(;1;"HE";"HE";"";"X";"M";0;;"";"???";"Text";40;)");
  EXPECT_EQ(Labels(list), "Testlauf Testlauf HE Offen HE Offen");
}

TEST_F(KlassenInEtappenTest, HaveALimitForEachStage)
{
  Kat("HE", {{"KatAnzTeiln1", 10}, {"KatAnzTeiln3", 30}});
  const auto list = OpenList("TZRRptMldKategorienForm");
  EXPECT_EQ(ListText(list, {fidMaxTeiln}), "10 30");
  EXPECT_TRUE(list->FormIniDateiName.endsWith("Report002010001.ini"));
  const QStringList csv = CSV(list);
  EXPECT_TRUE(csv[0].contains("0008_V12"));
  EXPECT_TRUE(csv[1].endsWith(";10;;30;;;;")) << csv[1];
}

TEST_F(StammdatenListenTest, ClubsWithTheChosenAddresses)
{
  Club("Berg", "OLV", {{"AdressIdNr2", Adresse("Zwei")}, {"AdressIdNr3", Adresse("Drei")}});
  Club("Zusatz", "", {{"ClubNr", BckChipClubNr}});
  auto list = OpenList("TZRRptMldClubsForm");
  Control<TVNCheckbox>(*list, "fld_ShowAdresse2")->setChecked(true);
  CloseWindow(list);
  list = OpenList("TZRRptMldClubsForm");
  EXPECT_EQ(ListText(list, {fidClubNr, fidClubAbk, fidClubName}), "1 OLV Berg");
  EXPECT_EQ(ListText(list, {fidAdressTyp, fidAdrName}, 2), "Club_Address1\nClub_Address2 Eva Zwei");
  EXPECT_TRUE(CSV(list).value(1).contains("Drei"));
  Control<TVNCheckbox>(*list, "fld_ShowAdresse1")->setChecked(false);
  EXPECT_EQ(Labels(list), "OLV Berg Eva Zwei"); // the first chosen one comes first
}

TEST_F(StammdatenListenTest, AnAddressOfTwoClubsIsListedWithEach)
{
  const int beide = Adresse("Beide");
  Club("Tal", "OLG", {{"AdressIdNr1", beide}, {"AdressIdNr2", 77}, {"AdressIdNr3", Adresse("Drei")}});
  Club("Berg", "OLV", {{"AdressIdNr1", beide}});
  const auto list = OpenList("TZRRptMldClubAdressenForm");
  ClickHeader(list->tvReportAuswahl, "Club");
  Click(list->miRefresh);
  EXPECT_EQ(ListText(list, {fidVerein, fidAdrNachname}), "OLV Berg Beide\nOLG Tal Beide\nOLG Tal Drei");
  const QStringList csv = CSV(list);
  EXPECT_TRUE(csv[1].startsWith(R"(;"Club_Address1";"Beide")") && csv[1].contains("Berg") && csv[2].contains("Tal"));

  list->spAuswahl->fld_KatTyp->SetChecked(0, false);
  list->spAuswahl->fld_KatTyp->SetChecked(3, true);
  emit list->spAuswahl->fld_KatTyp->CloseUp();
  Click(list->miRefresh);
  EXPECT_EQ(Labels(list), "OLG Tal Eva Drei");
}

} // namespace
