// The chasing start of the last stage: the rule, worked out by hand, and the way from the plan to the start list.
#include "startlists/Jagdstart.h"
#include "foundation/controls/Choice.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "kit/RennenTest.h"
#include "platform/tables/Folder.h"
#include "scoring/MtPunkte.h"

#include <QFile>
#include <QPushButton>
#include <QSet>

namespace {

TEST(Jagdstart, WhoIsTooFarBehindStartsOutside)
{
  constexpr int keine = KeineZeit;
  const TJagdplan luecke{.StartZ1 = 360000, .Laenge = 30000};
  TJagdplan fest = luecke, massenstart = luecke;
  fest.IstFest = true;
  fest.Notstart = 420000;
  massenstart.Intervall = 0;
  const struct {
    TJagdplan Plan;
    QList<std::pair<int, bool>> Laeufer; // behind the leader, a vacant place
    QString Starts;                      // "!" outside
  } cases[] = {
      {luecke,
       {{0, false}, {1500, false}, {30000, false}, {40000, false}, {keine, false}, {keine, true}},
       "360000 361500 390000 402000! 408000! 414000!"},
      {fest,
       {{keine, true}, {keine, false}, {40000, false}, {30000, false}, {1500, false}, {0, false}},
       "360000 361500 390000 420000! 426000! 432000!"},
      {massenstart, {{0, false}, {40000, false}, {50000, false}}, "360000 372000! 372000!"},
      {luecke, {{0, false}, {0, false}, {30001, false}}, "360000 360000 372000!"},
      {luecke, {{keine, false}, {keine, false}}, "372000! 378000!"}, // nobody has a total
      {luecke, {}, ""},
  };
  for (const auto &c : cases) {
    QList<TJaeger> laeufer;
    for (const auto &[rueckstand, istVakant] : c.Laeufer)
      laeufer += {int(laeufer.size()), rueckstand, istVakant};
    QStringList starts;
    for (const TJagdstart &start : BerechneJagdstart(c.Plan, laeufer))
      starts += QString::number(start.Start) + (start.IstNotstart ? "!" : "");
    EXPECT_EQ(starts.join(' '), c.Starts);
  }
}

class VerfolgungTest : public TWKTest
{
protected:
  VerfolgungTest()
      : TWKTest(3)
  {
  }

  void SetUp() override
  {
    TWKTest::SetUp();
    Lang = Bahn("Lang", {31, 32}, 3);
    HE = Klasse("HE");
  }
  int Klasse(const QString &name)
  {
    return Kat(name, {{"JagdStartZ1", Zeit("1:00:00")}, {"JagdStartZL", Zeit("0:10:00")}, {"BahnNr3", Lang}});
  }
  // The times of the first two stages; none = he did not start there.
  int Laeufer(const QString &name, int katNr, const QString &zeit1, const QString &zeit2, const TWerte &werte = {})
  {
    TWerte alle;
    int etappe = 0;
    for (const QString &zeit : {zeit1, zeit2}) {
      const QString et = QString::number(++etappe);
      if (zeit.isEmpty())
        alle += {"NCKen" + et, 1};
      else
        alle += TWerte{{"Start" + et, 0}, {"Ziel" + et, Zeit(zeit)}, {"Zeit" + et, Zeit(zeit)}};
    }
    return Teiln("A " + name, katNr, 1, alle + werte);
  }
  // "Anna 1:00:00": of all who have a start, by entry; "!" outside the chasing start.
  static QString Starts()
  {
    QStringList texte;
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
      if (teiln.Int("Start3") != KeineZeit)
        texte += teiln.Str("Name") + ' ' + TWKZeit(teiln.Int("Start3"), SSMMSS).RptText() +
                 (teiln.Int("OrgStart3") == -1 ? "!" : "");
    return texte.join(", ");
  }
  void Berechne(const QString &className = "TZRRptStlJagdstartBerechnenForm")
  {
    if (!List)
      List = OpenList(className);
    Click(Control<QPushButton>(*List, "btn_Start"));
  }

  int HE = 0, Lang = 0;
  QPointer<TBaseReportForm> List;
};

TEST_F(VerfolgungTest, EveryRunnerFindsHisStartAndNobodyElseHasOne)
{
  Club("Berg");
  const int de = Klasse("DE"), ohne = Kat("Ohne Plan");
  Laeufer("Erste", HE, "0:40:00", "0:30:00");
  Laeufer("Zweiter", HE, "0:30:00", "0:42:30");
  Laeufer("Aufgegeben", HE, "0:30:00", "");
  Laeufer("Abgemeldet", HE, "0:30:00", "0:30:00", {{"MldKen3", false}, {"Start3", 5}});
  const int leiter = Laeufer("Leiter", HE, "0:41:00", "0:30:00"), mitglied = Laeufer("Mitglied", HE, "", "");
  Team("T", HE, {leiter, mitglied});
  Laeufer("Frau", de, "0:50:00", "0:50:00");
  Laeufer("Ohne", ohne, "0:30:00", "0:30:00", {{"Start3", 7}});
  Berechne();
  const QString soll = "Erste 1:00:00, Zweiter 1:02:30, Aufgegeben 1:04:00!, Leiter 1:01:00, Mitglied 1:01:00, "
                       "Frau 1:00:00, Ohne 0:00";
  EXPECT_EQ(Starts(), soll);
  EXPECT_EQ(ListText(List, {fidKatLang, fidText}), "HE OK\nDE OK\nOhne Plan +++ Fehler: keine Angaben zum Jagdstart");

  // Nobody starts before the leaders, whatever "fixed time" makes of the gap that was planned.
  WKDaten->StlNQStartZ1 = 1;
  WKDaten->WriteWKCfg();
  Aendern("Kat", de, {{"StartZ13", Zeit("1:30:00")}});
  Aendern("Kat", HE, {{"StartZ13", ZeitMinute}});
  Berechne();
  EXPECT_EQ(Starts(), soll);
  EXPECT_TRUE(ListText(List, {fidKatLang, fidText}).contains("HE +++ Fehler: der Notstart"));
  EXPECT_EQ(ListText(OpenList("TZRRptStlJagdstartPruefenForm"), {fidKatLang}),
            "HE: der Notstart fehlt oder ist vor dem Jagdstart\nOhne Plan");
  WKDaten->StlNQStartZ1 = 0;
  WKDaten->WriteWKCfg();
  Aendern("Kat", HE, {{"StartZ13", KeineZeit}});

  // A finish time arrives from another computer while the question stands.
  Aendern("Teiln", 1, {{"Start3", 9}});
  Aendern("Teiln", 7, {{"Start3", 9}, {"Ziel3", Zeit("2:00:00")}});
  Script.Expect("Einige Teilnehmer haben bereits Zielzeiten", mrNo);
  Berechne();
  EXPECT_EQ(Wert("Teiln", 1, "Start3"), 9);
  EXPECT_TRUE(LogText(List).endsWith("+++ Aktion abgebrochen\n ")) << LogText(List);
  Script.Expect("Einige Teilnehmer haben bereits Zielzeiten", mrYes);
  Berechne();
  EXPECT_EQ(Wert("Teiln", 1, "Start3"), Zeit("1:00:00"));
  EXPECT_EQ(Wert("Teiln", 7, "Start3"), 9);
  EXPECT_TRUE(ListText(List, {fidKatLang, fidText}).contains("DE +++ Fehler: Teilnehmer dieser Kategorie"));
  TakeListPictures(List, "berechnen", Folder("Out"));
}

TEST_F(VerfolgungTest, ByCourseTheClassesStartTogether)
{
  Aendern("Bahnen3", Lang, {{"JagdStartZ1", Zeit("0:30:00")}, {"JagdStartZL", Zeit("0:10:00")}});
  const int kurz = Bahn("Kurz", {31}, 3, {{"JagdStartZ1", Zeit("0:30:00")}, {"JagdStartZL", Zeit("0:10:00")}});
  const int de = Klasse("DE");
  Aendern("Kat", de, {{"BahnIndividuell3", true}});
  Laeufer("Mann", HE, "0:41:00", "0:30:00");
  Laeufer("Frau", de, "0:40:00", "0:30:00", {{"BahnNr3", Lang}});
  Laeufer("Kurze", de, "0:50:00", "0:50:00", {{"BahnNr3", kurz}});
  Berechne("TZRRptStlJagdstartBahnenBerechnenForm");
  EXPECT_EQ(Starts(), "Mann 31:00, Frau 30:00, Kurze 30:00");
}

TEST_F(VerfolgungTest, TheStartListIsHeadedByItsFirstStart)
{
  Aendern("Kat", HE, {{"StartZ13", Zeit("0:02:00")}}); // the gap in front of those outside
  Laeufer("Erste", HE, "0:40:00", "0:30:00");
  Berechne();
  WKDaten->aktEtappe = 3;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(ListText(OpenList("TZRRptStlKategorienForm", 4090001), {fidStartzeit}, TZeile::Kopf), "Start: 11:00:00");

  // The plan of the other starts has nothing of it.
  Kat("DE", {{"StartZ13", Zeit("0:02:00")}, {"StartInt3", ZeitMinute}, {"Startbox3", 1}, {"BahnNr3", Lang}});
  WKDaten->LastWorkFormEtappe = 3;
  EXPECT_EQ(ListText(OpenList("TZRRptStlOrganisationKatForm", 4010001), {fidKatKurz, fidStartzeit}), "DE 10:02:00");
}

TEST_F(VerfolgungTest, ByPointsAGapIsWhatThePointsAreWorth)
{
  const TWerte fehlstempel{{"NCKen1", int(ncFehlstempel)}, {"NCKen2", int(ncFehlstempel)}};
  const int de = Klasse("DE");
  Laeufer("Erste", HE, "0:50:00", "0:50:00");
  Laeufer("Zweiter", HE, "0:55:00", "0:50:00");
  Laeufer("Ohne", HE, "", "");
  List = OpenList("TZRRptStlJagdstartBerechnenForm");
  Control<QAbstractButton>(*List, "fld_ShowMtP")->setChecked(true);
  WKDaten->MtpCfg = {.CalcMethod = mtpBrasilianisch, .CalcEtAnz = 2, .CAlcDez = 0}; // in a result list meanwhile
  WKDaten->WriteWKCfg();
  Berechne(); // a method that no chasing start knows
  EXPECT_EQ(Starts(), "");
  EXPECT_EQ(WKDaten->MtpCfg.CalcMethod, mtpBrasilianisch);
  const struct {
    int Methode;
    QString Starts;
  } cases[] = {
      {mtp1000Punkte, "1:04:33"}, // 1909 of 2000 points, 3 s each
      {mtpProzent, "1:05:00"},    // 190 of 200
      {mtpDaenisch, "1:02:30"},   // 195
      {mtpStandard, "1:04:52"},   // 1943 of 2057, 2.56 s each: the mean deviation is 512.5 s
  };
  auto *methode = Control<QComboBox>(*List, "fld_MtpCalcMethod");
  EXPECT_EQ(Control<QDoubleSpinBox>(*List, "fld_MtpCalcetAnz")->maximum(), 2); // the third is the chasing start
  for (const auto &c : cases) {
    methode->setCurrentIndex(c.Methode);
    EXPECT_EQ(WKDaten->MtpCfg.CalcMethod, c.Methode);
    Berechne();
    EXPECT_TRUE(Starts().startsWith("Erste 1:00:00, Zweiter " + c.Starts)) << Starts();
  }
  Laeufer("Fehlstempel", de, "0:50:00", "0:50:00", fehlstempel);
  Berechne();
  EXPECT_TRUE(Starts().contains(QRegularExpression("Fehlstempel [0-9:]+!"))) << Starts(); // nobody leads there
}

TEST_F(VerfolgungTest, OpeningAWindowChangesNothing)
{
  const auto gespeichert = [this] {
    QFile file(JoinPath(EventFolder(), "WKCfg.Dat"));
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    return file.readAll();
  };
  WKDaten->MtpCfg = {.CalcMethod = mtpWalisisch, .CalcEtAnz = 3};
  WKDaten->WriteWKCfg();
  const QByteArray vorher = gespeichert();
  for (const char *name : {"TZRStlJagdstartForm", "TZRStlJagdstartBahnenForm", "TZRRptStlJagdstartForm",
                           "TZRRptStlJagdstartBerechnenForm", "TZRRptStlJagdstartBahnenBerechnenForm"})
    EXPECT_TRUE(CloseWindow(OpenWindow(name)));
  EXPECT_EQ(gespeichert(), vorher);
}

TEST_F(VerfolgungTest, ThePlanIsTypedAndChecked)
{
  Kat("DE", {{"Startbox3", 4}, {"StartPlatz3", 2}});
  const auto form = OpenWindow("TZRStlJagdstartForm", {}, QSize(1366, 700));
  auto *grid = Control<TGridView>(*form, "tvWorkGridDB");
  TakePicture(*form, "organisation");
  ClickCell(grid, 1, "JagdStartZ1");
  Keys("11:00:00\t0:10:00\n"); // half a plan is none
  EXPECT_EQ(Wert("Kat", 2, "JagdStartZ1"), KeineZeit);
  Keys("0:02:00\t0:01:00\t3\n"); // from the first cell that is missing
  EXPECT_EQ(Wert("Kat", 2, "JagdStartZL"), Zeit("0:10:00"));
  EXPECT_EQ(Wert("Kat", 2, "Startbox3"), 3);
  Click(Control<QWidget>(*form, "fld_NQFixed"));
  EXPECT_EQ(WKDaten->StlNQStartZ1, 1);

  List = OpenList("TZRRptStlJagdstartForm");
  EXPECT_EQ(ListText(List, {fidKatKurz, fidErsteStartzeit, fidLaenge, fidStartzeit, fidStartbox}),
            "HE 11:00:00 10:00\nDE 11:00:00 10:00 10:02:00 3");
  TakeListPictures(List, "uebersicht", Folder("Out"));
  EXPECT_EQ(ListText(OpenList("TZRRptStlJagdstartBahnenPruefenForm"), {fidBahn}), "Lang");

  TWKCursor("WKCfg").ChangeAll({{"WKStlNQStartZ1", 0}}); // on another computer
  Click(Control<QWidget>(*form, "miRefresh"));
  EXPECT_TRUE(Control<QAbstractButton>(*form, "fld_NQLuecke")->isChecked());
  EXPECT_TRUE(CloseWindow(form));
}

// Computes the starts again and again, an hour earlier or later, until it is killed.
const TProcessStep Berechnen("JagdstartBerechnen", [](const QStringList &arguments) {
  TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  QList<int> laeufer;
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
    laeufer += teiln.Int("IdNr");
  for (int stunde = 1;; stunde = 3 - stunde) {
    TWKCursor("Kat").ChangeAll({{"JagdStartZ1", stunde * ZeitStunde}});
    SetzeJagdstart(PlanKategorien, 1, laeufer);
  }
  return 0;
});

TEST_F(VerfolgungTest, KilledMeanwhileAClassHasAllOldOrAllNewStarts)
{
  {
    TBatch batch(WKDaten->aktWKVerz);
    TWKCursor teiln("Teiln");
    for (int i = 0; i < 500; ++i)
      teiln.Add({{"KatNr", HE}, {"Zeit1", ZeitStunde + i}, {"Zeit2", ZeitStunde}});
    batch.Commit();
  }
  for (int lauf = 0; lauf < 3; ++lauf) {
    const auto other = TProcessStep::Start("JagdstartBerechnen", {EventFolder()});
    ASSERT_TRUE(QTest::qWaitFor([&] { return TWKCursor("Teiln").Int("Start3") != KeineZeit; }, 60000));
    QTest::qWait(100 + lauf * 130);
    other->kill();
    other->waitForFinished(-1);
    QSet<int> erste;
    for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
      erste += teiln.Int("Start3") - teiln.Int("Zeit1");
    EXPECT_EQ(erste.size(), 1) << lauf;
  }
}

// The race of three days, whose last stage becomes a chasing start.
class JagdrennenTest : public TRennen<>
{
protected:
  // Everybody needs as long as he did, from his new start on.
  void Laufe(int idNr)
  {
    const int start = Wert("Teiln", idNr, "Start3").toInt(), zeit = Wert("Teiln", idNr, "Zeit3").toInt();
    if (start < KeineZeit && zeit < KeineZeit)
      Aendern("Teiln", idNr, {{"Ziel3", start + zeit}});
  }
};

TEST_F(JagdrennenTest, WhoCrossesTheLineFirstHasTheBestTotal)
{
  const QList<TLaeufer> rennen = OpenRennen();
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
    Aendern("Teiln", teiln.Int("IdNr"), {{"Ziel3", KeineZeit}});
  for (int katNr = 1; katNr <= 5; ++katNr)
    Aendern("Kat", katNr, {{"JagdStartZ1", ZeitStunde}, {"JagdStartZL", 30 * ZeitMinute}});
  const auto berechnen = OpenList("TZRRptStlJagdstartBerechnenForm");
  Click(Control<QPushButton>(*berechnen, "btn_Start"));
  EXPECT_EQ(ListText(berechnen, {fidText}), "OK\nOK\nOK\nOK\nOK");
  WKDaten->aktEtappe = 3;
  WKDaten->WriteWKCfg();
  WKDaten->WriteWKCfg();
  const QString startliste = ListText(OpenList("TZRRptStlKategorienForm"), {fidVorname, fidStartzeit});
  EXPECT_TRUE(startliste.startsWith("Otto 11:00:00\nAnna 11:02:00\nEva 11:03:00")) << startliste;
  for (const TLaeufer &laeufer : rennen)
    Laufe(laeufer.IdNr);

  const auto ergebnis = OpenList("TZRRptErgKatJagdstartForm");
  const QString platziert = ListText(ergebnis, {fidPlatz, fidVorname, fidGesamtzeit});
  for (const TLaeufer &laeufer : rennen)
    if (!laeufer.Gesamt.Platz.isEmpty())
      EXPECT_TRUE(platziert.contains(laeufer.Gesamt.Platz + ' ' + laeufer.Vorname() + ' ')) << laeufer.Name << "\n"
                                                                                            << platziert;
  SelectAndRefresh(ergebnis, "1"); // the stages before, the last one alone, and the chasing start
  EXPECT_EQ(
      ListText(ergebnis, {fidPlatz, fidVorname, fidEtappeStartzeit, fidEtappeZeit, fidEtappePlatz, fidGesamtzeit}),
      "1 Otto 0:00 31:00 1 4 31:00\n2 Anna +2:00 30:00 2 3 32:00\n2 Eva +3:00 29:00 3 2 32:00\n"
      "Ivan +5:00 28:00 4 1 ZeitUeb\nLena +6:00 33:00 5 5 ZeitUeb\nJana +7:00 35:00 6 6 ZeitUeb\n"
      "Paul +8:00 N Ang 7");
  TakeListPictures(ergebnis, "jagdergebnis", Folder("Out"));

  Aendern("Teiln", 2, {{"Ziel3", KeineZeit}, {"Zeit3", KeineZeit}}); // the leader is still out
  Click(ergebnis->miRefresh);
  EXPECT_TRUE(ListText(ergebnis, {fidPlatz, fidVorname, fidEtappeStartzeit, fidGesamtzeit})
                  .startsWith("1 Anna +2:00 32:00\n1 Eva +3:00 32:00"));
  Aendern("Teiln", 3, {{"Start3", KeineZeit}});                      // whose start is unknown cannot have won
  Aendern("Teiln", 4, {{"Ziel3", KeineZeit}, {"Zeit3", KeineZeit}}); // started outside, and is still out as well
  Click(ergebnis->miRefresh);
  EXPECT_EQ(ListText(ergebnis, {fidPlatz, fidVorname, fidGesamtzeit}),
            "1 Anna 32:00\nEva ZeitUeb\nLena ZeitUeb\nJana ZeitUeb\nPaul");
}

} // namespace
