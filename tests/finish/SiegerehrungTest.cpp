#include "finish/Preise.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/MainTest.h"
#include "shell/forms/BaseDlgForm.h"

namespace {

TEST(PreiseTest, ByTimeAClassWaitsForWhoCanStillWinOrIsOverdue)
{
  const struct {
    QList<int> ImZiel, Unterwegs; // minutes
    int Preise;
    QString Liste;
    bool Bereit;
  } cases[] = {
      {{10, 12, 12, 13}, {}, 2, "1:10 2:12 2:12", true},
      {{30, 32, 35, 40}, {95, 70, 28}, 3, "1:30 2:32 3:35 +:28 ***:95", false},
      {{30, 32}, {32}, 2, "1:30 2:32 +:32", false}, // he may share the last prize
      {{30, 32}, {37, 38, 89}, 2, "1:30 2:32 +:37", true},
      {{70}, {139}, 1, "1:70", true},
      {{70}, {140}, 1, "1:70 ***:140", false},
      {{}, {20}, 3, "***:20", false},
      {{30}, {50}, 2, "1:30 ***:50", false}, // a prize is left for him
  };
  for (const auto &test : cases) {
    TBewerber bewerber;
    int idNr = 0;
    for (const int minuten : test.ImZiel)
      bewerber.ImZiel += TErgebnis{{++idNr, minuten * ZeitMinute}};
    for (const int minuten : test.Unterwegs)
      bewerber.Unterwegs += TErgebnis{{++idNr, minuten * ZeitMinute}};
    const TPreisListe liste = PreiseNachZeit(bewerber, test.Preise);
    QStringList zeilen;
    for (const TPreisZeile &zeile : liste.Gewinner + liste.Unterwegs) {
      const QString mark = zeile.HatChance ? "+" : "***";
      zeilen +=
          (zeile.Platz ? QString::number(zeile.Platz) : mark) + ':' + QString::number(zeile.Ergebnis.Zeit / ZeitMinute);
    }
    EXPECT_EQ(zeilen.join(' '), test.Liste);
    EXPECT_EQ(liste.Bereit, test.Bereit) << test.Liste;
  }
}

// A class with two prizes on a course worth 60 points.
class SiegerehrungTest : public TChipTest
{
protected:
  using TChipTest::TChipTest;

  void SetUp() override
  {
    TChipTest::SetUp();
    Posten(1, {{31, 10}, {32, 20}, {33, 30}});
    Offen = Kat("Offen", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}, {"PreisAnz1", 2}});
    Verein = Club("Berg");
  }

  int Laeufer(const QString &name, const TWerte &werte = {})
  {
    return Teiln(name + " X", Offen, Verein, TWerte{{"Start1", 0}, {"ChipNr1", ++FChipNr}} + werte);
  }

  int ImZiel(int idNr, const QString &stempel, int minuten)
  {
    Aendern("Teiln", idNr, {{"Ziel1", minuten * ZeitMinute}, {"Zeit1", minuten * ZeitMinute}});
    Auslesen(idNr, stempel);
    return idNr;
  }

  static QString Preise(const QString &className = "TTolvaRptZielPreiseForm")
  {
    const auto list = OpenList(className, 5160001);
    const QString text = ListText(list, {fidKatKurz, fidText}, TZeile::Kopf) + '\n' +
                         ListText(list, {fidPlatz, fidVorname, fidScoreErgebnis, fidZeit});
    CloseWindow(list);
    return QString(text).replace('\n', '|');
  }

  static void Annullieren(
      int row, const std::function<void()> &meanwhile = [] {})
  {
    OnNextDialog([&](QWidget &dialog) {
      meanwhile();
      Control<TVNAdvancedListbox>(dialog, "fld_KatKurz")->SetChecked(row, true);
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
    EXPECT_EQ(CreateDlgByName("TZRErgAnullierenForm", nullptr, 1)->ShowModal(), mrOk);
  }

  int Offen = 0, Verein = 0;

private:
  int FChipNr = 100;
};

TEST_F(SiegerehrungTest, AClassIsReadyOnlyWhenNobodyOfItIsOut)
{
  const int anna = ImZiel(Laeufer("Anna"), "31 32 33", 50);
  const int bea = ImZiel(Laeufer("Bea"), "32 33", 45);
  ImZiel(Laeufer("Cleo"), "33", 40);
  ImZiel(Laeufer("Vakant", {{"ClubNr", 0}}), "31 32 33", 10);
  ImZiel(Laeufer("Gast", {{"AKKen1", true}}), "31 32 33", 10);
  Laeufer("Abgemeldet", {{"MldKen1", false}});
  Laeufer("Leer", {{"ClubNr", 0}, {"ChipNr1", {}}, {"Name", "Vakant"}, {"Vorname", {}}}); // nobody is waited for
  const int dora = Laeufer("Dora");
  const QString gewinner = "|1 Anna 60 50:00|2 Bea 50 45:00";
  EXPECT_EQ(Preise(), "Offen  (5/6) *** Siegerehrung: Nicht bereit" + gewinner + "|+ Dora");
  Aendern("Teiln", bea, {{"XtraPunkte1", 10}});
  EXPECT_EQ(Preise(), "Offen  (5/6) *** Siegerehrung: Nicht bereit|1 Bea 60 45:00|2 Anna 60 50:00|+ Dora");

  for (const int idNr : {anna, bea}) // out of her reach, and still she is waited for
    Aendern("Teiln", idNr, {{"XtraPunkte1", 20}});
  EXPECT_EQ(Preise(), "Offen  (5/6) *** Siegerehrung: Nicht bereit|1 Anna 80 50:00|2 Bea 70 45:00|*** Dora");

  Aendern("Teiln", dora, {{"Start1", KeineZeit}});
  EXPECT_TRUE(Preise().contains("Siegerehrung: Bereit"));
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->WriteWKCfg();
  Aendern("Kat", Offen, {{"EmitStartpunchKat1", true}});
  EXPECT_TRUE(Preise().contains("Nicht bereit")) << "her start is on her card";

  Aendern("Teiln", dora, {{"NCKen1", int(ncAufgegeben)}});
  EXPECT_EQ(Preise(), "Offen  (6/6) Siegerehrung: Bereit|1 Anna 80 50:00|2 Bea 70 45:00");
}

TEST_F(SiegerehrungTest, ATeamIsOutUntilItsLastMemberIsIn)
{
  const int bea = Laeufer("Bea");
  Team("Duo", Offen, {ImZiel(Laeufer("Anna"), "31 32", 50), bea});
  EXPECT_EQ(Preise(), "Offen  (0/1) *** Siegerehrung: Nicht bereit|+ Anna");
  ImZiel(bea, "31 32", 51);
  EXPECT_EQ(Preise(), "Offen  (1/1) Siegerehrung: Bereit|1 Anna 30 51:00");
}

TEST_F(SiegerehrungTest, WhoeverIsMissingAndHasStartedHoldsTheClassBack)
{
  const struct {
    QString Name;
    TWerte Werte;
    bool HatGestempelt = false;
    TWerte Leader = {}; // of his team, who is back
  } faelle[] = {
      {"out of competition", {{"AKKen1", true}}},
      {"on a vacant place", {{"ClubNr", 0}}},
      {"did not start, but punched the start", {{"NCKen1", int(ncNichtAngetreten)}}, true},
      {"not entered, but punched the start", {{"MldKen1", false}}, true},
      {"no start time, but punched the start", {{"Start1", KeineZeit}}, true},
      {"back, and waits for his start time", {{"Start1", KeineZeit}, {"Ziel1", ZeitStunde}}},
      {"member without a card number", {{"ChipNr1", {}}}, false, {{"NCKen1", int(ncOK)}}},
      {"his leader gave up", {}, false, {{"NCKen1", int(ncAufgegeben)}}},
      {"his leader is not entered", {}, false, {{"MldKen1", false}}},
  };
  ImZiel(Laeufer("Anna"), "31", 50);
  for (const auto &fall : faelle) {
    const int idNr = Laeufer("Bea", fall.Werte);
    if (fall.HatGestempelt)
      Neu("SIPunch1", {{"ChipNr", Wert("Teiln", idNr, "ChipNr1")}, {"ModeId", 3}});
    if (!fall.Leader.isEmpty())
      Team(fall.Name, Offen, {ImZiel(Laeufer("Cleo", fall.Leader), "31", 40), idNr});
    EXPECT_TRUE(Preise().contains("Nicht bereit")) << fall.Name;
    Aendern("Teiln", idNr, {{"Start1", 0}});
    ImZiel(idNr, "31", 55);
    EXPECT_TRUE(Preise().contains("Siegerehrung: Bereit")) << fall.Name;
  }
}

TEST_F(SiegerehrungTest, TiesShareAPrizeAndAClassWithoutRankingHasOneForAll)
{
  ImZiel(Laeufer("Anna"), "33", 40);
  ImZiel(Laeufer("Bea"), "31 32", 45);
  ImZiel(Laeufer("Cleo"), "33", 45);
  ImZiel(Laeufer("Dora"), "31", 30);
  EXPECT_EQ(Preise(), "Offen  (4/4) Siegerehrung: Bereit|1 Anna 30 40:00|2 Bea 30 45:00|2 Cleo 30 45:00");
  EXPECT_EQ(Preise("TZRRptZielPreiseForm"), "Offen  (4/4) Siegerehrung: Bereit|1 Dora 30:00|2 Anna 40:00");
  Aendern("Kat", Offen, {{"KatDoResult", false}});
  EXPECT_EQ(Preise().count(" Beg_Res_OK"), 4);
  EXPECT_FALSE(Preise().contains("|1 "));
}

TEST_F(SiegerehrungTest, AnAnnulledClassIsPrintedWithoutPlaces)
{
  const int erste = Kat("Anfaenger"), letzte = Kat("Zwerge");
  ImZiel(Laeufer("Anna"), "33", 40);
  Annullieren(1, [&] { Aendern("Kat", letzte, {{"EtOK1", false}}); }); // by another computer
  EXPECT_EQ(Wert("Kat", erste, "EtOK1"), true);
  EXPECT_EQ(Wert("Kat", letzte, "EtOK1"), false);
  EXPECT_EQ(Preise(), "Offen  (1/1)  Anulliert Siegerehrung: Bereit|Anna 30 40:00");
  const auto ergebnis = OpenList("TTolvaRptErgKategorienForm", 5500003);
  EXPECT_EQ(ListText(ergebnis, {fidKatKurz}, TZeile::Kopf), "Offen  (1)  Anulliert");
  EXPECT_EQ(ListText(ergebnis, {fidPlatz, fidVorname}), "Anna");
}

class ZweiEtappenTest : public SiegerehrungTest
{
public:
  ZweiEtappenTest()
      : SiegerehrungTest(2)
  {
  }
};

TEST_F(ZweiEtappenTest, StatisticsCountRunnersByWhatBecameOfThem)
{
  for (int ncKen = ncNichtAngetreten; ncKen <= ncZeitUeberschritten; ++ncKen)
    for (int i = 0; i < ncKen; ++i)
      Laeufer("Status", {{"NCKen1", ncKen}, {"MldKen2", false}});
  // A team that gave up, and somebody of it.
  Team("Duo", Offen,
       {Laeufer("Status", {{"NCKen1", ncAufgegeben}, {"MldKen2", false}}), Laeufer("Mit ihm", {{"MldKen2", false}})});
  Laeufer("Beide", {{"Ziel1", 100}, {"MldKen2", true}, {"Ziel2", 100}});
  Laeufer("Zweite", {{"MldKen1", false}, {"MldKen2", true}, {"Ziel2", 100}});
  Laeufer("Unterwegs", {{"MldKen2", true}});
  Auslesen(Laeufer("Ohne Zielstempel", {{"MldKen2", false}}), "31");
  Laeufer("Vakant", {{"ClubNr", 0}});
  Laeufer("Zusatzchip", {{"ClubNr", BckChipClubNr}, {"KatNr", ReserveKatNr}});
  EXPECT_EQ(
      ListText(OpenList("TZRRptErgStatistikForm"), {fidText, fidAnzahl}),
      "Gemeldet 20\nNicht erfasst 1\nNicht angetreten 1\nAm Start 18\nAufgegeben 4\nIm Ziel 14\nFehlstempel_Anzahl 3\n"
      "Disqualifiziert 4\nZeitueberschreitung 5");

  Script.Expect("entsprechen nicht der Anzahl Etappen"); // once
  const auto alle = OpenList("TZRRptErgStatistikMTForm");
  alle->fld_Etappe->SetValue(2);
  EXPECT_EQ(ListText(alle, {fidAnzahl, fidSumme}).replace('\n', '|'), "20 3 21|2 1|1 0|17 2 18|4 0|13 2 1|3 0|4 0|5 0");
}

TEST_F(ZweiEtappenTest, PrizesByTimeCanCountTheStageBefore)
{
  Aendern("Kat", Offen, {{"PreisAnz2", 2}});
  for (const auto &[name, erste, zweite] :
       {std::tuple{"Anna", 30, 25}, {"Bea", 40, 20}, {"Cleo", 0, 10}, {"Dora", 0, 0}}) {
    const int idNr = Laeufer(
        name, {{"MldKen2", true}, {"Start2", 0}, {"Ziel2", zweite * ZeitMinute}, {"Zeit2", zweite * ZeitMinute}});
    if (erste > 0)
      ImZiel(idNr, "31", erste);
  }
  WKDaten->aktEtappe = 2;
  WKDaten->WriteWKCfg();
  const auto list = OpenList("TZRRptZielPreiseForm", 5160001);
  EXPECT_EQ(ListText(list, {fidPlatz, fidVorname, fidZeit}), "1 Cleo 10:00\n2 Bea 20:00");
  Control<TVNCheckbox>(*list, "fld_ShowGesamtzeit")->setChecked(true);
  list->DoRefresh();
  EXPECT_EQ(ListText(list, {fidPlatz, fidVorname, fidZeit}), "1 Anna 55:00\n2 Bea 1:00:00");
  Aendern("Kat", Offen, {{"EtOK1", false}});
  list->DoRefresh();
  EXPECT_EQ(ListText(list, {fidPlatz, fidVorname, fidZeit}), "1 Cleo 10:00\n2 Bea 20:00");
  Aendern("Kat", Offen, {{"EtOK1", true}, {"EtOK2", false}});
  list->DoRefresh();
  EXPECT_EQ(ListText(list, {fidPlatz, fidVorname, fidZeit}), "1 Anna 30:00\n2 Bea 40:00");
}

class EhrungZeitTest : public TMainTest
{
};

TEST_F(EhrungZeitTest, IsTypedForAClassThatHasPrizes)
{
  Aendern("Kat", 1, {{"PreisAnz1", QVariant()}});
  const auto plan = OpenWindow("TZRZielPreiseForm");
  auto *grid = Control<TGridView>(*plan, "tvWorkGridDB");
  ClickCell(grid, 0, "EhrungZeit#");
  TypeText("14:30");
  PressKey(Qt::Key_Return);
  EXPECT_TRUE(Wert("Kat", 1, "EhrungZeit1").isNull());
  EXPECT_FALSE(Control<QWidget>(*plan, "miPruefen")->isEnabled());
  TypeText("5"); // the fault has the focus
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Kat", 1, "PreisAnz1"), 5);
  EXPECT_EQ(Wert("Kat", 1, "EhrungZeit1").toTime(), QTime(14, 30));
}

TEST_F(EhrungZeitTest, IsSetForTheClassesThatAreReadyAndShownInThePlan)
{
  for (int idNr = 11; idNr <= 15; ++idNr) // the rest of H19
    Aendern("Teiln", idNr, {{"NCKen1", int(ncNichtAngetreten)}});
  Start();
  Run("miZielPreise");
  TWindowForm *plan = Forms().first();
  const TGridView *grid = Control<TGridView>(*plan, "tvWorkGridDB");
  EXPECT_EQ(grid->Text(0, "Anz"), "15");
  Click(Control<QWidget>(*plan, "miPruefen"));
  auto *list = qobject_cast<TBaseReportForm *>(Forms().last());
  ASSERT_TRUE(list);
  EXPECT_EQ(list->spAuswahl->SelectedKeys().size(), 6);

  Control<TVNCheckbox>(*list, "fld_FinishedOnly")->setChecked(true);
  list->DoRefresh();
  EXPECT_EQ(ListText(list, {fidKatNr}, TZeile::Kopf), "1");
  Control<TVNWKZeitEdit>(*list, "fld_SetEhrungzeit")->SetWert(0);
  Click(Control<QWidget>(*list, "btn_SetEhrungzeit"));
  EXPECT_EQ(grid->Text(0, "EhrungZeit#"), "00:00");
  EXPECT_EQ(grid->Text(1, "EhrungZeit#"), "");
  EXPECT_NE(ListText(list, {fidEhrungZeit}, TZeile::Kopf), "");

  Click(Control<QWidget>(*list, "rb_KatEhrungzeit")); // midnight is past
  EXPECT_EQ(list->spAuswahl->GetSelections(), "2;3;4;5;6;");
  Click(Control<QWidget>(*list, "rb_KatTyp"));
  EXPECT_EQ(list->spAuswahl->SelectedKeys().size(), 6);
}

} // namespace
