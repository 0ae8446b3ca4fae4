// The organiser draws the starts and gives out the numbers by mouse and keys.
#include "eventdb/event/Startbox.h"
#include "finish/StartVerschiebung.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/DialogKit.h"
#include "kit/FileCallsKit.h"
#include "kit/MeldeKeys.h"
#include "platform/tables/Folder.h"
#include "startlists/Planung.h"
#include "startlists/StartboxTest.h"
#include "startlists/Startfeld.h"

#include <QRandomGenerator>

namespace {

class ErstellenTest : public TStartboxTest
{
protected:
  using TStartboxTest::TStartboxTest;

  // One minute between its runners, each of another club; box and first start in minutes.
  int Klasse(const QString &name, int anz, int box = 1, int start = 0, int interval = 1, const TWerte &mehr = {})
  {
    const int kat = Kat(name, TWerte{{"Startbox1", box},
                                     {"StartZ11", start * ZeitMinute},
                                     {"StartInt1", interval * ZeitMinute},
                                     {"Vakant", 0}} +
                                  mehr);
    for (int i = 0; i < anz; ++i)
      Teiln(QString("%1 %2").arg(QChar('A' + i)).arg(name), kat, 1 + i);
    return kat;
  }
  void Open(const QString &className = "TZRStlErstellenKatForm")
  {
    OpenForm(className);
    Starter = Control<TGridView>(*Form, "tvKat");
    Liste = Control<TGridView>(*Form, "tvAuswKat");
  }
  void Menu(const char *menu, const char *item)
  {
    Click(Ctl(menu));
    ASSERT_TRUE(Ctl(item)->isEnabled()) << item;
    Click(Ctl(item));
  }
  void ShowStarter(bool on = true) { Ctl<QTabBar>("WorkTabs")->setCurrentIndex(on); }
  // "0 1 2": the starts of the entries of a class in minutes
  QString Starts(int katNr) const
  {
    QStringList texte;
    for (TWKCursor teiln("Teiln", {{"KatNr", "=", katNr}}); !teiln.Eof(); teiln.Next())
      texte += teiln.Int("Start1") == KeineZeit ? "-" : QString::number(teiln.Int("Start1") / ZeitMinute);
    return texte.join(' ');
  }
  static QString Sortiert(const QString &text)
  {
    QStringList texte = text.split(' ');
    texte.sort();
    return texte.join(' ');
  }

  TGridView *Starter = nullptr, *Liste = nullptr;
};

TEST_F(ErstellenTest, FromAPlanToANumberedList)
{
  const int a = Klasse("H21", 5), b = Klasse("D21", 3, 2);
  Open();
  Script.Expect("Paare wurden getrennt. 0");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(Sortiert(Starts(a)), "0 1 2 3 4");
  EXPECT_EQ(Sortiert(Starts(b)), "0 1 2");
  EXPECT_EQ(Org->Text(0, "Box1").left(4), "H21 ");
  TakePicture(*Form, "stl_erstellen");

  // the runner of the first cell goes to another time of his box, not into another one
  const QString erster = Org->Text(0, "Box1");
  ClickCell(Org, 0, "Box1");
  Drag(Org, Mitte(Org, 0, "Box1"), Org, Mitte(Org, 2, "Box2"));
  EXPECT_EQ(Org->Text(0, "Box1"), erster);
  Drag(Org, Mitte(Org, 0, "Box1"), Org, Mitte(Org, 2, "Box1"));
  EXPECT_EQ(Org->Text(0, "Box1"), "");
  EXPECT_EQ(Org->Text(2, "Box1").count('|'), 1);
  EXPECT_TRUE(Ctl("btn_PrevTeiln")->isVisible() && Ctl("btn_NextTeiln")->isVisible());
  TakePicture(*Form, "stl_ueberschneidung");

  // back by a typed start
  Fill("fld_Start", "10:07:00");
  EXPECT_FALSE(Ctl("miStlZeiten")->isEnabled());
  EXPECT_FALSE(CloseWindow(Form));
  PressKey(Qt::Key_Escape); // wherever the focus is now
  EXPECT_TRUE(Ctl("miStlZeiten")->isEnabled());
  Fill("fld_Start", "25:00:00"); // nor does a wrong text keep it
  PressKey(Qt::Key_Escape);
  QTest::qWait(1);
  EXPECT_TRUE(Org->hasFocus());
  Fill("fld_Start", "10:00:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Org->Text(0, "Box1"), erster);

  // in the grid of the class he makes room for himself
  ShowStarter();
  const QStringList vorher = ShownTexts(Starter, "Name").split(' ');
  ASSERT_EQ(vorher.size(), 10);
  Ctl<QComboBox>("fld_NameLayout")->setCurrentIndex(1);
  EXPECT_EQ(Starter->Text(0, "Name").split(' ').first(), vorher[1]);
  Ctl<QComboBox>("fld_NameLayout")->setCurrentIndex(0);
  ClickCell(Starter, 4, "Name");
  Drag(Starter, Mitte(Starter, 4, "Name"), Starter, Mitte(Starter, 1, "Name"));
  EXPECT_EQ(Starter->Text(1, "Name"), vorher[8] + ' ' + vorher[9]);
  EXPECT_EQ(Starter->Text(2, "Name"), vorher[2] + ' ' + vorher[3]);
  EXPECT_EQ(Sortiert(Starts(a)), "0 1 2 3 4");

  Script.Expect("Paare konnten nicht getrennt werden. 0");
  Menu("miStlClubTrennen", "miStlClubTrennenKat");
  OnNextDialog([](QWidget &dialog) {
    for (const char *nr : {"0", "101"}) {
      EXPECT_TRUE(dialog.isVisible()); // 0 is none
      Control<QLineEdit>(dialog, "fld_Startnr1")->setFocus();
      PressKey(Qt::Key_A, Qt::ControlModifier);
      TypeText(nr);
      Click(Control<QWidget>(dialog, "btn_OK"));
    }
  });
  Menu("miStlStartNr", "miStlStartNrKat");
  EXPECT_EQ(ShownTexts(Starter, "StartNr"), "101 102 103 104 105");
  ConfirmNextDialog({{"fld_NlText", "AB"}, {"fld_Startnr1", "7"}, {"cb_TopN", ""}, {"fld_TopN", "2"}});
  Menu("miStlStartNr", "miStlXStartNr");
  EXPECT_EQ(ShownTexts(Starter, "XStartNr"), "AB 7 AB 8   ");
  TakePicture(*Form, "stl_starter");
  ShowStarter(false);
  ConfirmNextDialog({{"fld_Startnr1", "1"}});
  Menu("miStlStartNr", "miStlStartNrAlle");
  EXPECT_EQ(Wert("Kat", b, "StartNr1"), 6);

  // who changed a single class is asked to look at the check
  ShowStarter();
  Menu("miStlStartNr", "miStlXStartNrDel");
  EXPECT_EQ(ShownTexts(Starter, "XStartNr").trimmed(), "");
  Script.Expect("Zur Sicherheit", mrCancel);
  EXPECT_TRUE(CloseWindow(Form));
}

TEST_F(ErstellenTest, WhoseStartWasTypedStaysInThePanelAndInSight)
{
  const int a = Klasse("H21", 1), b = Klasse("D21", 1); // at the same time in one box
  TWKCursor("Teiln").ChangeAll({{"Start1", 0}});
  Script.Expect("Die Startlisten-Organisation ist fehlerhaft.");
  Open();
  ClickCell(Liste, 1, "Name");
  for (const QString zeit : {"11:30:00", "10:05:00"}) {
    Fill("fld_Start", zeit);
    PressKey(Qt::Key_Return);
    EXPECT_EQ(Ctl<QLineEdit>("fld_KatKurz")->text() + " / " + FocusedText(), "D21 / D21 A D21") << zeit;
  }
  EXPECT_EQ(Starts(a) + ' ' + Starts(b), "0 5");
}

TEST_F(ErstellenTest, LateEntriesOnVacantPlacesLeaveThePlanAsItIs)
{
  const int berg = Club("Berg"), a = Klasse("H21", 3, 1, 0, 1, {{"Vakant", 2}}), b = Klasse("D21", 2, 1, 5);
  TWKCursor("Teiln").ChangeAll({{"ClubNr", berg}, {"IstStartgeld", 0}});
  QRandomGenerator zufall(1);
  LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
  NummeriereStarter({PlanKategorien, 1}, 1, true);
  TMeldeKeys meldung;
  meldung.Open();
  for (const char *name : {"Neu", "Spaet"}) {
    meldung.GoToRow("Vakant");
    meldung.Store({{"Name", name}, {"ClubNr", "B"}});
  }
  EXPECT_TRUE(CloseWindow(meldung.Form));
  EXPECT_EQ(Wert("Kat", a, "Vakant"), 0);

  const auto stand = [&] {
    const TStartfeld feld(PlanKategorien, 1);
    const auto istOK = [&](const TPlanGruppe &kat) { return feld.Reihe(kat).Status == StlKatOK; };
    return Sortiert(Starts(a)) + " / " + Sortiert(Starts(b)) +
           (feld.Plan.IstInOrdnung() && std::ranges::all_of(feld.Plan.Gruppen, istOK) ? "" : " !");
  };
  EXPECT_EQ(stand(), "0 1 2 3 4 / 5 6");
  PackeBoxen(PlanKategorien, 1);
  EXPECT_EQ(stand(), "0 1 2 3 4 / 5 6");
  SetzePlan(PlanKategorien, 1, b, {{"StartZ1#", 8 * ZeitMinute}});
  VerschiebeStartzeiten({PlanKategorien, 1, b});
  EXPECT_EQ(stand(), "0 1 2 3 4 / 8 9");
  EXPECT_EQ(GleicheVakantplaetzeAb().Neu, 0);
  EXPECT_EQ(ListText(OpenList("TTolvaRptStlKategorienForm"), {fidStartzeit}),
            "10:00:00\n10:01:00\n10:02:00\n10:03:00\n10:04:00\n10:08:00\n10:09:00");
}

TEST_F(ErstellenTest, InAMassStartTheDraggedOrderGetsTheNumbers)
{
  const int kat = Klasse("Alle", 4, 1, 0, 0);
  Klasse("Kinder", 3, 1, 0, 0);
  Open();
  Script.Expect("Paare");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(Starts(kat), "0 0 0 0");
  EXPECT_EQ(Org->Text(0, "Box1"), "Alle *** | Kinder ***");
  ShowStarter();
  ClickCell(Starter, 3, "Name");
  Drag(Starter, Mitte(Starter, 3, "Name"), Starter, Mitte(Starter, 0, "Name"));
  Teiln("Neu", kat, 1); // at another computer
  ConfirmNextDialog({{"fld_Nummer", "21"}});
  Menu("miStlStartNr", "miStlStartNrKat");
  EXPECT_EQ(Wert("Teiln", 8, "StartNr"), 25);
  EXPECT_EQ(Wert("Teiln", 4, "StartNr"), 21);
  EXPECT_EQ(Wert("Teiln", 1, "StartNr"), 22);
}

TEST_F(ErstellenTest, RunnersCanBeDraggedToAMassStartThatWasMoved)
{
  const int kat = Klasse("Alle", 3, 1, 30, 0);
  for (const int idNr : {1, 2, 3})
    Aendern("Teiln", idNr, {{"Start1", 10 * ZeitMinute}});
  Open();
  ShowStarter();
  ASSERT_EQ(Starter->RowCount(), 4); // nobody has the new start yet
  ClickCell(Starter, 1, "Name");
  Drag(Starter, Mitte(Starter, 1, "Name"), Starter, Mitte(Starter, 3, "Name"));
  EXPECT_EQ(Starts(kat), "10 30 10");
  EXPECT_EQ(Starter->RowCount(), 3);
}

TEST_F(ErstellenTest, WhatCannotBeDrawnSaysWhyAndChangesNothing)
{
  const int ohne = Klasse("Ohne", 2, 1, 0, 1, {{"StartZ11", KeineZeit}, {"Vakant", 3}});
  const int mit = Klasse("Mit", 2);
  Script.Expect("Die Startlisten-Organisation ist fehlerhaft.");
  Open();
  Script.Expect("Es konnte keine Startzeit berechnet werden.\r\nOhne").Expect("Paare");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(Starts(ohne), "- -"); // and no vacant places
  EXPECT_EQ(Sortiert(Starts(mit)), "0 1");

  Ctl<QComboBox>("fld_StlSortItem")->setCurrentIndex(TLosRegeln::Rang);
  Ctl<QComboBox>("fld_StlVakant")->setCurrentIndex(TLosRegeln::Auslosen);
  Script.Expect("Losen von Vakantplaetzen");
  Menu("miStlZeiten", "miStlZeitenAlle");

  WKDaten->StlOrgZeitBlock = true; // then the order of before does not count
  WKDaten->StlOrgZeitBlockAnz = 2;
  WKDaten->StlOrgZeitBlockLaenge = 20 * ZeitMinute;
  WKDaten->WriteWKCfg();
  Aendern("Kat", ohne, {{"StartZ11", 41 * ZeitMinute}});
  Click(Form->miRefresh);
  Script.Expect("bereits ausgelost", mrYes).Expect("Startzeit berechnet werden.\r\nOhne").Expect("Paare");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(Starts(ohne), "- -");

  Aendern("Kat", mit, {{"StartZ11", 41 * ZeitMinute}}); // nor can a drawn class move there
  ShowStarter();
  ClickCell(Liste, 1, "Name");
  Script.Expect("Startzeit berechnet werden.\r\nMit");
  Menu("miStlZeiten", "miStlVerschiebenKat");
  EXPECT_EQ(Sortiert(Starts(mit)), "0 1");
}

TEST_F(ErstellenTest, ThePresortIsThereAgainWhenTheWindowIsOpenedAnew)
{
  Open();
  Ctl<QComboBox>("fld_StlSortItem")->setCurrentIndex(TLosRegeln::Rang);
  Ctl<QComboBox>("fld_StlSortOrder")->setCurrentIndex(1);
  EXPECT_TRUE(CloseWindow(Form));
  WKDaten->ReadWKCfg();
  EXPECT_EQ(WKDaten->StlSortItem, TLosRegeln::Rang);
  EXPECT_EQ(WKDaten->StlSortOrder, 1);
}

// Another computer reads the card of a runner.
const TProcessStep Zielzeit("ErstellenZielzeit", [](const QStringList &arguments) {
  TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TWKCursor("Teiln", {{"IdNr", "=", 1}}).ChangeAll({{"Ziel1", arguments[1].toInt()}});
  WKDaten.reset();
  return 0;
});

TEST_F(ErstellenTest, WhoHasFinishedMeanwhileKeepsHisStart)
{
  const int kat = Klasse("H21", 4);
  for (int idNr = 1; idNr <= 4; ++idNr) // club mates at first
    Aendern("Teiln", idNr, {{"Start1", (idNr - 1) * ZeitMinute}, {"OrgStart1", 0}, {"ClubNr", idNr < 3 ? 1 : idNr}});
  const auto liest = [&](int ziel) {
    const auto other = TProcessStep::Start("ErstellenZielzeit", {EventFolder(), QString::number(ziel)});
    ASSERT_TRUE(other->waitForFinished(-1));
    ASSERT_EQ(other->exitCode(), 0);
  };
  Open();
  const auto tippe = [&] {
    Fill("fld_Start", "10:09:00");
    PressKey(Qt::Key_Return);
    EXPECT_EQ(Ctl<QLineEdit>("fld_Start")->text(), "10:09:00"); // it stays in its field
    PressKey(Qt::Key_Escape);
  };
  const QList<std::pair<bool, std::function<void()>>> befehle{
      {false, [&] { Menu("miStlZeiten", "miStlZeitenAlle"); }},
      {true, [&] { Menu("miStlZeiten", "miStlZeitenKat"); }},
      {true, [&] { Menu("miStlZeiten", "miStlVerschiebenKat"); }},
      {false, [&] { Menu("miStlClubTrennen", "miStlClubTrennenAlle"); }},
      {true, [&] { Menu("miStlClubTrennen", "miStlClubTrennenKat"); }},
      {false, [&] { ClickCell(Org, 0, "Box1"), tippe(); }},
      {true, [&] { ClickCell(Starter, 0, "Name"), tippe(); }},
      {false, [&] { ClickCell(Org, 0, "Box1"), Drag(Org, Mitte(Org, 0, "Box1"), Org, Mitte(Org, 3, "Box1")); }},
      {true,
       [&] {
         ClickCell(Starter, 3, "Name");
         Drag(Starter, Mitte(Starter, 3, "Name"), Starter, Mitte(Starter, 0, "Name"));
       }},
  };
  for (int i = 0; i < befehle.size(); ++i) {
    ShowStarter(befehle[i].first);
    Click(Form->miRefresh);
    liest(40 * ZeitMinute);
    if (i < 2)
      Script.Expect("bereits ausgelost", mrYes);
    Script.Expect("Einige Teilnehmer haben bereits Zielzeiten.");
    befehle[i].second();
    EXPECT_EQ(Starts(kat), "0 1 2 3") << i;
    liest(KeineZeit);
  }
}

// Draws, until it writes for the n-th time.
const TProcessStep Losen("ErstellenLosen", [](const QStringList &arguments) {
  TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  QRandomGenerator zufall(1);
  DieAtWrite(arguments[1].toInt());
  LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
  std::_Exit(0);
  return 0;
});

TEST_F(ErstellenTest, ADrawThatIsKilledLeavesAllOldOrAllNewTimes)
{
  constexpr int Klassen = 50, Je = 100;
  {
    TBatch batch(WKDaten->aktWKVerz);
    TWKCursor teiln("Teiln");
    for (int kat = 1; kat <= Klassen; ++kat) {
      TWKCursor("Kat").Add({{"KatNr", kat}, {"Startbox1", kat}, {"StartZ11", 0}, {"StartInt1", ZeitMinute}});
      for (int i = 0; i < Je; ++i)
        teiln.Add({{"KatNr", kat}, {"ClubNr", 1 + i % 30}, {"Start1", i * ZeitMinute}});
    }
    batch.Commit();
  }
  bool isGelost = false;
  for (int nr = 100; !isGelost; nr += nr) {
    const auto other = TProcessStep::Start("ErstellenLosen", {EventFolder(), QString::number(nr)});
    ASSERT_TRUE(other->waitForFinished(-1));
    isGelost = other->exitStatus() == QProcess::NormalExit;
    const TStartfeld feld(PlanKategorien, 1);
    int geaendert = 0;
    for (const TPlanGruppe &gruppe : feld.Plan.Gruppen) {
      ASSERT_EQ(feld.Reihe(gruppe).Status, StlKatOK) << nr; // each start of the plan once
      geaendert += feld.Starter[gruppe.Nr][0].Start != 0;
    }
    EXPECT_EQ(geaendert > 0, isGelost) << nr;
  }
}

TEST_F(ErstellenTest, EachSectionOfTheCheckFindsItsFault)
{
  const int bahn = Bahn("Lang", {31}, 1, {{"Startbox1", 1}, {"StartZ11", 0}, {"StartInt1", ZeitMinute}});
  Klasse("H21", 4, 1, 0, 1, {{"BahnNr1", bahn}});
  QRandomGenerator zufall(1);
  for (const auto &[art, name, id] : {std::tuple{&PlanKategorien, "TZRRptStlErstellenKatPruefenForm", 4070001},
                                      {&PlanBahnen, "TZRRptStlErstellenBahnPruefenForm", 4080001}}) {
    const auto gut = [&] { return ListText(OpenList(name, id), {fidText}, TZeile::Kopf).count("+++"); };
    const auto neu = [&] {
      LoseStartzeiten({*art, 1}, {}, {}, zufall);
      NummeriereStarter({*art, 1}, 1, true);
      TWKCursor("Teiln").ChangeAll({{"NLStartNr1", {}}});
    };
    TWKCursor("Teiln").ChangeAll({{"StartNr", {}}});
    EXPECT_TRUE(ListText(OpenList(name, id), {fidText}, TZeile::Kopf).contains("+++ noch keine Startnummern"));
    neu();
    EXPECT_EQ(gut(), 7) << name;
    const auto werOf = [&](int minute) {
      TWKCursor teiln("Teiln", {{"Start1", "=", minute * ZeitMinute}});
      return teiln.Int("IdNr");
    };
    const auto fehler = [&](int minute, const TWerte &werte, const char *texte) {
      const int idNr = werOf(minute);
      Aendern("Teiln", idNr, werte);
      const auto liste = OpenList(name, id);
      const QString text = ListText(liste, {fidText}, TZeile::Kopf);
      for (const QString &titel : QString(texte).split('|')) {
        const qsizetype stelle = text.indexOf(titel);
        ASSERT_GE(stelle, 0) << titel;
        EXPECT_FALSE(text.mid(stelle).section('\n', 1, 1).startsWith("+++")) << titel;
      }
      TWKCursor("Teiln", {{"IdNr", "=", idNr}}).ChangeAll({{"ClubNr", idNr}});
      neu();
    };
    fehler(3, {{"Start1", KeineZeit}}, "ohne Startnummer oder Startzeit");
    fehler(3, {{"Start1", 2 * ZeitMinute}}, "Ueberschneidung");
    fehler(3, {{"Start1", 2 * ZeitMinute + 100}}, "nicht in die Startlisten-Organisation");
    fehler(3, {{"StartNr", 9}}, "Doppelte oder fehlende");
    fehler(3, {{"StartNr", 2}}, "Doppelte oder fehlende|mit fehlerhaften Startnummern");
    fehler(3, {{"ClubNr", TWKCursor("Teiln", {{"Start1", "=", 2 * ZeitMinute}}).Value("ClubNr")}}, "Hintereinander");
    Aendern("Teiln", werOf(0), {{"NLStartNr1", 2}});
    Aendern("Teiln", werOf(1), {{"NLStartNr1", 3}});
    fehler(2, {{"NLStartNr1", 1}}, "mit fehlerhaften X-Startnummern");
  }
}

TEST_F(ErstellenTest, TheWindowTellsWhatHasBecomeOfEachClass)
{
  for (int box = 1; box <= 10; ++box)
    Klasse("K" + QString::number(box), 5, box);
  for (int i = 0; i < 20; ++i)
    Klasse("M" + QString::number(i), 3, 1, 0, 0);
  QRandomGenerator zufall(1);
  LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
  const auto erster = [](int kat) { return TWKCursor("Teiln", {{"KatNr", "=", kat}}).Int("IdNr"); };
  Aendern("Teiln", erster(2), {{"Start1", KeineZeit}});
  Aendern("Teiln", erster(3), {{"Start1", 30 * ZeitMinute}});
  Aendern("Teiln", erster(4), {{"Ziel1", 40 * ZeitMinute}});
  Aendern("Kat", 5, {{"StartZ11", KeineZeit}});
  TWKCursor("Teiln", {{"KatNr", "=", 6}}).DeleteAll();
  Script.Expect("Einige Teilnehmer haben bereits Zielzeiten.");
  Open();
  EXPECT_EQ(Org->Text(0, "Box1").count("***"), 20);
  EXPECT_EQ(Org->Columns().size(), 11);
  TakePicture(*Form, "stl_zehn_boxen");
  Org->Column("Box1")->SetWidth(900);
  TakePicture(*Form, "stl_zwanzig_massenstarts");
  ShowStarter();
  const QList<std::pair<QString, bool>> erwartet{{"", true},
                                                 {"nicht vollstaendig ausgelost", true},
                                                 {"entsprechen nicht der Startlisten-Organisation", true},
                                                 {"haben bereits Zielzeiten", false},
                                                 {"keine 1. Startzeit", false},
                                                 {"Kein Teilnehmer", false}};
  for (int i = 0; i < erwartet.size(); ++i) {
    ClickCell(Liste, i, "Name");
    EXPECT_FALSE(Ctl("btn_NextTeiln")->isVisible());
    const auto *status = Ctl<QLabel>("fld_StlStatus");
    EXPECT_EQ(status->isVisible(), !erwartet[i].first.isEmpty());
    EXPECT_TRUE(status->isHidden() || status->text().contains(erwartet[i].first)) << status->text();
    EXPECT_EQ(Ctl("miStlZeitenKat")->isEnabled(), erwartet[i].second) << i;
    TakePicture(*Form, "stl_status_" + QString::number(i));
  }
}

TEST_F(ErstellenTest, WithTimeBlocksEachClubStartsInItsOwn)
{
  WKDaten->StlOrgZeitBlock = true;
  WKDaten->StlOrgZeitBlockAnz = 3;
  WKDaten->StlOrgZeitBlockLaenge = 10 * ZeitMinute;
  WKDaten->WriteWKCfg();
  for (int club = 1; club <= 3; ++club)
    Club("Club " + QString::number(club), {}, {{"StBlock1", club}});
  const int kat = Klasse("H21", 3), alle = Klasse("Alle", 3, 2, 0, 0);
  Open();
  EXPECT_FALSE(Ctl<QWidget>("gb_StlVakant")->isVisible());
  Script.Expect("Paare");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(Starts(kat), "0 10 20");
  EXPECT_EQ(Starts(alle), "0 10 20");
  ShowStarter();
  EXPECT_EQ(Starter->RowCount(), 31); // each start up to the end of the last block
  TakePicture(*Form, "stl_zeitbloecke");
  EXPECT_EQ(ListText(OpenList("TZRRptStlErstellenKatPruefenForm", 4070001), {fidName}, 2).count("H21"), 0);
}

TEST_F(ErstellenTest, WithoutABlockOfHisOwnARunnerIsDrawnWithHisClub)
{
  WKDaten->StlOrgZeitBlock = true;
  WKDaten->StlOrgZeitBlockAnz = 3;
  WKDaten->StlOrgZeitBlockLaenge = 10 * ZeitMinute;
  WKDaten->WriteWKCfg();
  const int kat = Klasse("H21", 3);
  for (int nr = 1; nr <= 3; ++nr) {
    Club("Club " + QString::number(nr), {}, {{"StBlock1", 2}});
    Aendern("Teiln", nr, {{"StBlock1", nr == 1 ? QVariant() : QVariant(nr == 2 ? 0 : 3)}});
  }
  QRandomGenerator zufall(1);
  LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
  EXPECT_EQ(Sortiert(Starts(kat)), "10 11 20");
  const auto status = [&] {
    const TStartfeld feld(PlanKategorien, 1);
    return feld.Reihe(*feld.Plan.Find(kat)).Status;
  };
  Aendern("Teiln", 2, {{"Start1", 0}}); // by hand a 0 allows any start
  EXPECT_EQ(status(), StlKatOK);
  Aendern("Teiln", 1, {{"Start1", ZeitMinute}});
  EXPECT_EQ(status(), StlZeitblockFalsch);
  Open();
  ShowStarter();
  TakePicture(*Form, "stl_status_6");
}

class JagdstartTest : public ErstellenTest
{
protected:
  JagdstartTest()
      : ErstellenTest(2)
  {
  }
};

TEST_F(JagdstartTest, AChasingStartIsNotDrawn)
{
  WKDaten->MitJagdstart = true;
  WKDaten->aktEtappe = 2;
  WKDaten->WriteWKCfg();
  Klasse("H21", 3, 1, 0, 1, {{"JagdStartZ1", 0}, {"StartZ12", 0}, {"StartInt2", ZeitMinute}});
  Script.Expect("fuer den Jagdstart vorgesehen");
  Open();
  ShowStarter();
  EXPECT_TRUE(Ctl<QLabel>("fld_StlStatus")->text().contains("Jagdstart"));
  TakePicture(*Form, "stl_status_7");
}

TEST_F(ErstellenTest, WhatIsNoLongerPlannedDoesNotCount)
{
  Club("Club 1", {}, {{"StBlock1", 2}});
  const int kat = Klasse("H21", 1), leer = Klasse("Leer", 0, 2);
  QRandomGenerator zufall(1);
  for (const int vakante : {2, 0}) {
    Aendern("Kat", leer, {{"Vakant", vakante}});
    LoseStartzeiten({PlanKategorien, 1}, {}, {}, zufall);
    EXPECT_EQ(TStartfeld(PlanKategorien, 1).Starter.value(leer).size(), vakante);
  }
  EXPECT_EQ(TStartfeld(PlanKategorien, 1).Starter[kat][0].Zeitblock, 0); // without time blocks those of clubs are none
}

TEST_F(ErstellenTest, ByCourseClassesShareOneSequence)
{
  const int bahn = Bahn("Lang", {31}, 1, {{"Startbox1", 1}, {"StartZ11", 0}, {"StartInt1", 2 * ZeitMinute}});
  const int a = Klasse("H21", 3, 1, 50, 1, {{"BahnNr1", bahn}, {"Vakant", 1}}),
            b = Klasse("D21", 2, 1, 0, 1, {{"BahnNr1", bahn}});
  Script.Expect("fehlen Vakantplaetze", mrYes).Expect("einfuegte Vakantplaetze: 1");
  Open("TZRStlErstellenBahnForm");
  Script.Expect("verlieren ihren eigenen", mrYes).Expect("Paare");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(Sortiert(Starts(a) + ' ' + Starts(b)), "0 10 2 4 6 8");
  ShowStarter();
  TakePicture(*Form, "stl_erstellen_bahnen");
  EXPECT_EQ(Starter->RowCount(), 6);

  Aendern("Kat", b, {{"Vakant", 1}}); // one more was planned since
  Click(Form->miRefresh);
  EXPECT_TRUE(Ctl<QLabel>("fld_StlStatus")->text().contains("Anzahl Vakantplaetze"));
  EXPECT_TRUE(Ctl("miStlZeitenKat")->isEnabled());
  TakePicture(*Form, "stl_status_11");
}

TEST_F(ErstellenTest, WhoIsDrawnByCourseAfterAPlanByClassStartsByThatOfHisCourseAlone)
{
  const auto plan = [](int box, int start) {
    return TWerte{{"Startbox1", box}, {"StartZ11", start * ZeitMinute}, {"StartInt1", ZeitMinute}};
  };
  const int lang = Bahn("Lang", {31}, 1, plan(1, 0)), kurz = Bahn("Kurz", {31}, 1, plan(2, 0));
  const int a = Klasse("H21", 2, 3, 72, 1, {{"BahnNr1", lang}, {"StartPlatz1", 4}}),
            b = Klasse("H45", 1, 1, 10, 1, {{"BahnNr1", lang}}), c = Klasse("D21", 2, 1, 0, 1, {{"BahnNr1", kurz}});
  const auto starts = [&] { return Sortiert(Starts(a) + ' ' + Starts(b)) + " / " + Sortiert(Starts(c)); };
  Open("TZRStlErstellenBahnForm");
  Script.Expect("verlieren ihren eigenen:\\\\nH21, H45, D21\\\\n", mrNo);
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(starts(), "- - - / - -");
  Script.Expect("verlieren ihren eigenen", mrYes).Expect("Paare");
  Menu("miStlZeiten", "miStlZeitenAlle");
  EXPECT_EQ(starts(), "0 1 2 / 0 1");
  EXPECT_EQ(Wert("Kat", a, "StartPlatz1"), 4);
  EXPECT_EQ(ListText(OpenList("TTolvaRptStlKategorienForm"), {fidKatKurz, fidStartbox, fidStartzeit}, 0),
            "H21  (2) 1\nH45  (1) 1\nD21  (2) 2"); // without the first starts of before
  EXPECT_EQ(ListText(OpenList("TTolvaRptStlStartzeitenForm"), {fidStartzeit, fidStartbox}),
            "10:00:00 1\n2\n10:01:00 1\n2\n10:02:00 1");
  const auto inBox1 = [](const TTable &kat, TTable &bahnen) { return GetStartbox(kat, bahnen, 1) == 1; };
  EXPECT_EQ(VerschiebeStarts({1, ZeitMinute, ZeitStunde, false, inBox1}).size(), 2);
  EXPECT_EQ(starts(), "0 61 62 / 0 1");

  Aendern("Kat", c, plan(3, 30)); // planned by class once more
  Aendern("Bahnen1", kurz, {{"StartZ11", 5 * ZeitMinute}});
  Form->activateWindow();
  Click(Form->miRefresh);
  ShowStarter();
  ClickCell(Liste, 1, "Name");
  Script.Expect("verlieren ihren eigenen:\\\\nD21\\\\n", mrYes);
  Menu("miStlZeiten", "miStlVerschiebenKat");
  EXPECT_EQ(Sortiert(Starts(c)) + ' ' + Wert("Kat", c, "Startbox1").toString(), "5 6 ");
  Aendern("Kat", c, plan(3, 30));
  Script.Expect("verlieren ihren eigenen:\\\\nD21\\\\n", mrYes).Expect("Paare");
  Menu("miStlClubTrennen", "miStlClubTrennenKat");
  EXPECT_EQ(Wert("Kat", c, "Startbox1"), QVariant());
}

TEST_F(ErstellenTest, NumbersOfClubsTeamsAndAdditionalCards)
{
  const int kat = Klasse("H21", 4),
            zusatz = Neu("Teiln", {{"KatNr", ReserveKatNr}, {"ClubNr", BckChipClubNr}, {"StartNr", 50}});
  const int unbekannt = Neu("Teiln", {{"KatNr", ReserveKatNr}, {"Name", "Chip"}, {"Ziel1", 5}});
  Team("Rot", kat, {2, 3});
  Aendern("Teiln", 4, {{"StartNr", 50}});
  Aendern("Teiln", 1, {{"ClubNr", {}}});
  EXPECT_EQ(NummeriereVereine(11), 14); // 2 with 3, 4, and 1 without a club
  const auto nummern = [&] {
    QString text;
    for (const int idNr : {1, 2, 3, 4, zusatz, unbekannt})
      text += Wert("Teiln", idNr, "StartNr").toString() + ' ';
    return text;
  };
  EXPECT_EQ(nummern(), "13 11 11 12 12  ");
  EXPECT_TRUE(SindNummernEindeutig(11, 14));
  EXPECT_TRUE(SetzeStartzeiten(1, {{2, 600}})); // the card that nobody knows stops nothing
  EXPECT_EQ(Wert("Teiln", 3, "Start1"), 600);
}

} // namespace
