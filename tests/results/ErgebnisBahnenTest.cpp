#include "kit/ChipTest.h"
#include "kit/ListKit.h"

namespace {

class ErgebnisBahnenTest : public TChipTest
{
protected:
  void SetUp() override
  {
    TChipTest::SetUp();
    Posten(1, {{31, 10}, {32, 20}, {33, 30}});
    const TWerte bahn{{"BahnNr1", Bahn("Lang", {31, 32, 33})}, {"ZeitLimit1", ZeitStunde}};
    HE = Kat("HE", bahn);
    DE = Kat("DE", bahn);
    Kat("Leer", {{"BahnNr1", Bahn("Ohne Laeufer", {31})}});
    Club("Berg");
    Laeufer("Otto Moser", HE, "31 32", "0:30:00");
    Laeufer("Anna Berger", DE, "31 32 33", "0:40:00");
    Laeufer("Eva Gleich", DE, "33", "0:30:00");
    Laeufer("Karl Gast", HE, "31", "0:20:00", {{"AKKen1", true}});
    Teiln("Nie Da", HE, 1, {{"NCKen1", ncNichtAngetreten}});
    Teiln("Noch Draussen", DE, 1);
  }
  int Laeufer(const QString &name, int katNr, const QString &stempel, const QString &ziel, const TWerte &werte = {})
  {
    const int idNr = Teiln(name, katNr, 1, TWerte{{"Start1", 0}, {"Ziel1", Zeit(ziel)}, {"Zeit1", Zeit(ziel)}} + werte);
    Auslesen(idNr, stempel);
    return idNr;
  }
  void Open(int reportId) { List = OpenList("TTolvaRptErgBahnenForm", reportId); }
  void Choose(const char *name)
  {
    Control<QAbstractButton>(*List, name)->setChecked(true);
    Click(List->miRefresh);
  }
  QString Plaetze() const { return ListText(List, {fidPlatz, fidNachname, fidScoreErgebnis}).replace('\n', ", "); }
  QString Kopf() const { return ListText(List, {fidBahn}, TZeile::Kopf); }

  int HE = 0, DE = 0;
  QPointer<TBaseReportForm> List;
};

TEST_F(ErgebnisBahnenTest, RanksAllClassesOfACourseAsFarAsTheUserWants)
{
  Open(5500011);
  EXPECT_EQ(Plaetze(), "1 Berger 60, 2 Moser 30, 2 Gleich 30, Da N Ang, AK_notclass Gast 10");
  EXPECT_EQ(ListText(List, {fidBahn, fidBahnPosten, fidZeitlimit}, TZeile::Kopf),
            "Lang  (5/6) 3 P_Controls  60 Score_Punkte_Short 1:00:00");
  EXPECT_EQ(ListShape(List), "_?H_111_11____");
  EXPECT_EQ(ListText(List, {fidKatKurz, fidAnzahl, fidZeit, fidPunkte, fidBahnPosten}).section('\n', 0, 0),
            "DE 3 40:00 60 3 P_Controls (60)");
  Choose("fld_keineNAng");
  EXPECT_EQ(Kopf(), "Lang  (4/5)");
  Choose("fld_AnzTypkeinOW");
  EXPECT_EQ(Plaetze(), "1 Berger 60, 2 Moser 30, 2 Gleich 30");
  EXPECT_EQ(Kopf(), "Lang  (5/6)");
  Control<TVNIntegerEdit>(*List, "fld_ErgAnz")->SetValue({}); // 3, as in a new window
  Choose("fld_AnzTypZahl");
  EXPECT_EQ(Plaetze(), "1 Berger 60, 2 Moser 30, 2 Gleich 30");
  Control<TVNIntegerEdit>(*List, "fld_ErgAnz")->SetValue(1);
  Choose("fld_AnzTypZahl");
  CloseWindow(List);
  Open(5500011);
  EXPECT_EQ(Plaetze(), "1 Berger 60");
  Choose("fld_VorlergGross");
  EXPECT_EQ(ListShape(List), "_?H_?12____");
}

TEST_F(ErgebnisBahnenTest, AVacantPlaceWithAReadOutIsRankedNowhere)
{
  Laeufer("Vakant", HE, "31 32 33", "0:20:00", {{"ClubNr", 0}});
  Open(5500013);
  EXPECT_TRUE(Plaetze().startsWith("1 Berger 60, 2 Moser 30")) << Plaetze();
  List = OpenList("TTolvaRptErgBahnenSiegerForm", 5500016);
  EXPECT_EQ(Plaetze(), "1 Berger 60");
}

TEST_F(ErgebnisBahnenTest, WhoIsNotRankedTakesNoPlaceFromTheOthers)
{
  Aendern("Kat", DE, {{"KatDoResult", false}});
  Laeufer("Max Zweiter", HE, "31", "0:30:00");
  Open(5500013);
  EXPECT_EQ(Plaetze(), "Berger Beg_Res_OK, 1 Moser 30, Gleich Beg_Res_OK, 2 Zweiter 10, Da N Ang, AK_notclass Gast 10");
  Laeufer("Eva Auf", DE, "31 32", "0:20:00", {{"NCKen1", int(ncAufgegeben)}});
  Laeufer("Ida Gast", DE, "31 32", "0:20:00", {{"AKKen1", true}});
  Choose("fld_AnzTypkeinOW");
  EXPECT_EQ(Plaetze(), "Berger Beg_Res_OK, 1 Moser 30, Gleich Beg_Res_OK, 2 Zweiter 10");
  Choose("fld_AnzTypAlle");
  List = OpenList("TTolvaRptErgBahnenSiegerForm", 5500016);
  EXPECT_EQ(Plaetze(), "1 Moser 30");
}

TEST_F(ErgebnisBahnenTest, AnAnnulledClassTakesNoPlaceFromTheOthers)
{
  Aendern("Kat", DE, {{"EtOK1", false}});
  Open(5500013);
  EXPECT_EQ(Kopf(), "Lang  (5)");
  EXPECT_EQ(Plaetze(), "Berger 60, 1 Moser 30, Gleich 30, Da N Ang, AK_notclass Gast 10");
  Aendern("Kat", HE, {{"EtOK1", false}});
  Click(List->miRefresh);
  EXPECT_EQ(Kopf(), "Lang  (5)  Anulliert");
  EXPECT_EQ(Plaetze(), "Berger 60, Moser 30, Gleich 30, Da N Ang, AK_notclass Gast 10");
}

TEST_F(ErgebnisBahnenTest, SplitsRunOnInFurtherRowsAndNeedNoColumns)
{
  Open(5500014);
  TRptLabelListe &columns = List->ReportWriter.RptLabelListe[2];
  const auto showColumns = [&](int count) {
    for (int i = 0; i < columns.Count(); ++i)
      columns.Edit(i).ShowField = columns[i].IsSerie() && columns[i].SerienIndex <= count;
    Click(List->miRefresh);
  };
  showColumns(3);
  EXPECT_EQ(ListText(List, {fidStempel}, 2).section('\n', 0, 5),
            "31(10) 32(20) 33(30)\n1:00 2:00 3:00\n1:00 1:00 1:00\nZ_Finishpunch\n40:00\n37:00");
  EXPECT_EQ(ListShape(List), "_?H_?1222222?1222?1222_?1?1222____");
  showColumns(0);
  EXPECT_EQ(ListText(List, {fidStempel}, 2), "");
}

class ErgebnisInEtappenTest : public TChipTest
{
public:
  ErgebnisInEtappenTest()
      : TChipTest(2)
  {
  }
};

TEST_F(ErgebnisInEtappenTest, SelectionAndLinesFollowTheStage)
{
  Bahn("Erster Tag", {31});
  Bahn("Leer", {31}, 2);
  const int kat = Kat("HE", {{"BahnNr1", 1}, {"BahnNr2", Bahn("Zweiter Tag", {31}, 2)}});
  Teiln("Otto Moser", kat, {}, {{"NCKen1", ncAufgegeben}, {"NCKen2", ncDisqualifiziert}});
  const auto list = OpenList("TTolvaRptErgBahnenForm", 5500013);
  list->fld_Etappe->SetValue(2);
  EXPECT_EQ(ListText(list, {fidBahn, fidScoreErgebnis}), "Zweiter Tag Disqu");
  EXPECT_EQ(list->spAuswahl->fld_Anz->text(), "2/2");
}

TEST_F(ErgebnisBahnenTest, ATeamEventListsTeamsWithTheirMembers)
{
  WKDaten->WKArt = 1;
  WKDaten->WriteWKCfg();
  Team("Duo", DE, {2, 3});
  Open(5500013);
  EXPECT_EQ(List->ReportWriter.ReportId, 5500113);
  EXPECT_TRUE(ListText(List, {fidMannschaft, fidName}).contains("Duo Anna Berger / Eva Gleich"));
  EXPECT_EQ(ListText(List, {fidName}, 4), "Anna Berger\nEva Gleich");
  EXPECT_TRUE(List->ReportWriter.RptLabelListe[4].HeaderAusgeben);
  Control<TVNCheckbox>(*List, "fld_MitNamen")->setChecked(false);
  Click(List->miRefresh);
  EXPECT_EQ(ListText(List, {fidName}, 4), "");
  EXPECT_FALSE(List->ReportWriter.RptLabelListe[4].HeaderAusgeben);
}

TEST_F(ErgebnisBahnenTest, MembersWithoutRoomInTheColumnOfNamesStandBelow)
{
  WKDaten->WKArt = 1;
  WKDaten->WriteWKCfg();
  const int max = Laeufer("Maximilian Oberhollenzer", DE, "31", "0:50:00"), vier = Team("Vier", DE, {2, 3, max});
  Laeufer("Bernadette Niedermayr", DE, "31", "0:50:00", {{"TeamIdNr", vier}});
  Open(5500011);
  EXPECT_TRUE(
      ListText(List, {fidPlatz, fidName})
          .contains("\n2 Vier: Anna Berger / Eva Gleich /\nMaximilian Oberhollenzer /\nBernadette Niedermayr\n"))
      << ListText(List, {fidPlatz, fidName});

  Team("Die schnellen Schwarzenbacher", DE, {Laeufer("Sebastian Zimmermann-Kohlhaase", DE, "31 32", "0:50:00")});
  Open(5500013);
  const QString teams = ListText(List, {fidMannschaft, fidName});
  EXPECT_TRUE(teams.contains("Die schnellen Sebastian\nSchwarzenbacher Zimmermann-Kohlhaase\n")) << teams;
}

} // namespace
