// The entries window as its user works in it.
#include "MeldungenTest.h"
#include "chipdrivers/EmitMessages.h"
#include "entries/Meldungen.h"
#include "foundation/controls/VNCheckCombobox.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/settings/FormIni.h"
#include "foundation/text/MLTranslator.h"
#include "platform/files/IniFile.h"
#include "platform/grid/GridPick.h"
#include "platform/tables/Waiting.h"
#include "scoring/ZeitenDerLinie.h"
#include "shell/forms/BaseDlgForm.h"
#include "simulator/SimStation.h"

namespace {

class MeldeFensterTest : public TMeldungenTest
{
protected:
  // H21 (1) and D12 (2), the club 1, Berg (1) with card 11 and Ek (2) with card 12, both with a start.
  void MakeEvent()
  {
    Kat("H21", {{"Startgeld", 20}, {"Startgeld2", 15}, {"KatTyp1", 1}});
    Kat("D12", {{"Startgeld", 8}, {"Maennlich", false}, {"AlterBis", 12}, {"KatTyp1", 3}});
    for (const char *name : {"Normal", "Elite", "Jugend"})
      Neu("KatTyp", {{"Name", name}});
    Club("Lund", "OKL");
    for (int nr = 1; const char *name : {"Bo Berg", "Al Ek"}) {
      Teiln(name, 1, 1, {{"StartNr", nr}, {"ChipNr1", 10 + nr}, {"Start1", nr * ZeitMinute}, {"IstStartgeld", 20}});
      ++nr;
    }
  }
  void ReadOut(int idNr) { Neu("Chip1", {{"IdNr", idNr}, {"TbNr", 1}, {"ChipNr", 10 + idNr}, {"ChipCnt", 1}}); }
  void NeuerVerein(const QString &ort)
  {
    KeyTo(Qt::Key_F6, "btn_ClubNeu");
    Enter();
    TypeText(ort);
  }
};

TEST_F(MeldeFensterTest, AWholeEventIsEnteredByKeysAlone)
{
  MakeArchiv();
  TSimStation station;
  Open();
  TakePicture(*Form, "mld_leer");
  Menu("miChipSystem");
  KeyTo(Qt::Key_Down, "miCSRestart");
  Enter();

  Key(Qt::Key_Tab, Qt::ControlModifier | Qt::ShiftModifier);
  Key(Qt::Key_Insert);
  Enter();
  EXPECT_EQ(Refusal(), "KatKurz: Eingabe fehlt | Eingabe fehlt | Eingabe fehlt");
  Store({{"KatKurz", "H21"}, {"KatLang", "Herren"}, {"Startgeld", "20"}});
  Enter();
  EXPECT_EQ(Refusal(), "KatKurz: Kurzbezeichnung schon vorhanden");
  Store({{"KatNr", "11000"}, {"KatKurz", "D12"}, {"KatLang", "Damen 12"}, {"Startgeld", "8"}});
  EXPECT_EQ(Refusal(), "KatNr: Kategoriennummer unzulaessig"); // the program has it for its own records
  Store({{"KatNr", "2"}, {"Maennlich", "W"}, {"AlterBis", "12"}});
  Fill({{"KatKurz", "Team"}, {"KatLang", "Teams"}, {"Startgeld", "12"}, {"Maennlich", "M_Mi"}});
  KeyTo(Qt::Key_F6, "btn_KatTypNeu");
  Enter();
  TypeText("Paare");
  TakePicture(*Form, "mld_kategorien");
  Enter();
  Escape();
  EXPECT_EQ(Dump("Kat", {"KatKurz", "Maennlich", "AlterBis"}), "H21,true,; D12,false,12; Team,,");
  EXPECT_EQ(Wert("KatTyp", Wert("Kat", 3, "KatTyp1").toInt(), "Name"), "Paare");

  Key(Qt::Key_Tab, Qt::ControlModifier | Qt::ShiftModifier);
  Key(Qt::Key_Insert);
  Store({{"Ort", "Lund"}});
  Store({{"Ort", "lund"}});
  EXPECT_EQ(Refusal(), "Ort: Verein schon vorhanden");
  const QString clubNr = Cell("ClubNr");
  for (const char *reserviert : {"0", "1000000"}) {
    Store({{"ClubNr", reserviert}, {"Ort", "Alm"}});
    EXPECT_EQ(Refusal(), "ClubNr: Club-Nr. unzulaessig") << reserviert;
  }
  Store({{"ClubNr", clubNr}});
  Escape();

  Key(Qt::Key_Tab, Qt::ControlModifier | Qt::ShiftModifier);
  Key(Qt::Key_Insert);
  for (int nr = 1; nr <= 13; ++nr)
    Store({{"Start1", "10:00:00"},
           {"ChipNr1", QString::number(100 + nr)},
           {"Name", QString("Name%1").arg(nr)},
           {"KatNr", "h"},
           {"ClubNr", nr % 2 ? "l" : "a"}});
  Fill({{"Start1", "10:05:00"}, {"Name", "Station"}});
  ASSERT_TRUE(station.Read("8000001"));
  ASSERT_TRUE(
      RunUntil([this, anzahl = Anzahl("Teiln")] { return Anzahl("Teiln") > anzahl; })); // he might have typed on
  Menu("miClubEdit");
  Fill({{"Start1", "10:05:00"}, {"Name", "Neu"}});
  NeuerVerein("Dal");
  Enter();
  Escape();

  KeyTo(Qt::Key_F6, "miOpenArchiv");
  Enter();
  TypeText("Lin");
  Script.Expect("Beginne mit der Neueingabe", mrYes).Expect("ohne Startzeit", mrYes);
  Enter();
  Escape();

  Menu("miMldDetails");
  Key(Qt::Key_Insert);
  for (const QString team : {"Rot", "Blau"}) {
    Fill({{"Start1", "11:00:00"}, {"Name", team + "1"}, {"KatNr", "t"}});
    NeuesTeam(team);
    TakePicture(*Form, "mld_panels");
    Enter();
    Store({{"Start1", "11:00:00"}, {"Name", team + "2"}});
  }
  Escape();

  EXPECT_EQ(Anzahl("Teiln"), 20);
  EXPECT_EQ(Dump("Club", {"ClubNr", "Ort"}), "321,Ravinen; 90001,Lund; 90002,Alm; 90003,Dal");
  EXPECT_EQ(Dump("Team"), "1,Rot,17,3; 2,Blau,19,3");
  const QStringList fields{"StartNr", "Name", "ChipNr1", "KatNr", "MldKatNr", "ClubNr", "IstStartgeld", "TeamIdNr"};
  EXPECT_EQ(Dump("Teiln", fields).section("; ", 11),
            "12,Name12,112,1,1,90002,20,; 13,Name13,113,1,1,90001,20,; 14,Station,8000001,1,1,90001,20,; "
            "15,Neu,,1,1,90003,20,; 16,Lind,555,2,2,321,8,; 17,Rot1,,3,3,321,12,1; 17,Rot2,,3,3,321,12,1; "
            "18,Blau1,,3,3,321,12,2; 18,Blau2,,3,3,321,12,2");
  EXPECT_EQ(Wert("Adress", Wert("Teiln", 16, "AdressIdNr").toInt(), "EMail"), "ida@example.org");
  EXPECT_TRUE(CloseWindow(Form));
}

TEST_F(MeldeFensterTest, EachRefusalStandsAtItsFieldAndEscapeLeavesNothing)
{
  MakeEvent();
  Team("Rot", 2, {Teiln("Ida Rot", 2, 1, {{"StartNr", 3}})});
  Neu("Club", {{"ClubNr", 0}, {"Ort", "Vakant"}});
  Neu("Club", {{"ClubNr", BckChipClubNr}, {"Ort", "Zusatz"}});
  Teiln("Al Zusatz", ReserveKatNr, BckChipClubNr, {{"StartNr", 2}}); // his own, nobody else's
  Open();
  Form->resize(1366, 700); // all columns are in sight
  const QString before = DumpAll();
  const struct {
    TEingaben Eingaben;
    QString Refusal, Question;
  } cases[] = {
      {{{"Name", ""}, {"IstStartgeld", ""}}, "Name: Eingabe fehlt | Eingabe fehlt", ""},
      {{{"StartNr", ""}}, "StartNr: Eingabe fehlt", "ohne Startnummer"},
      {{{"Start1", ""}}, "Start1: Eingabe fehlt", "ohne Startzeit"},
      {{{"StartNr", "2"}}, "StartNr: Startnummer schon vorhanden", ""},
      {{{"Jgg", "1899"}}, "Jgg: Jahrgang unzulaessig, bitte im Format JJJJ eingeben", ""},
      {{{"GebDatum", "31.2.2000"}}, "GebDatum: Datum fehlerhaft", ""},
      {{{"ChipNr1", "0"}}, "ChipNr1: Fehlerhafte Chipnr.", ""},
      {{{"ChipNr1", "12"}}, "ChipNr1: Chip schon vorhanden", "trotzdem fuer diesen"},
      {{{"ClubNr", "Zus"}}, "ClubNr: Club-Nr. unzulaessig", ""},
      {{{"ClubNr", "Vak"}}, "Name: Fuer den Vakantplatz bitte als Namen \"Vakant\" eintragen.", ""},
      {{{"KatNr", "D"}, {"TeamIdNr", "R"}, {"KatNr", "H"}}, "TeamIdNr: Mannschaft passt nicht zur Kategorie", ""},
      {{{"TeamIdNr", "Rot"}},
       "TeamIdNr: Mannschaft unbekannt, eine neue unter Details",
       ""}, // the teams of other classes are not offered
  };
  for (const auto &each : cases) {
    if (!each.Question.isEmpty())
      Script.Expect(each.Question, mrNo);
    Store(each.Eingaben);
    EXPECT_EQ(Refusal(), each.Refusal);
    Escape();
    ASSERT_EQ(DumpAll(), before) << each.Refusal;
  }
}

TEST_F(MeldeFensterTest, QuestionsComeOnlyWhereTheyHelp)
{
  MakeEvent();
  for (const int idNr : {1, 2})
    Aendern("Teiln", idNr, {{"Start1", KeineZeit}});
  Open();
  Key(Qt::Key_Insert);
  Store({{"Name", "Vor"}, {"Vorname", "Der Auslosung"}});
  Store({{"Name", "Mit"}, {"Vorname", "Start"}, {"Start1", "10:05:00"}});
  Script.Expect("ohne Startzeit", mrYes);
  Store({{"Name", "Ohne"}, {"Vorname", "Start"}});
  EXPECT_EQ(Anzahl("Teiln"), 5);

  Script.Expect("ein zweites Mal", mrNo);
  Store({{"Start1", "10:06:00"}, {"Name", "berg"}, {"Vorname", "Bo"}});
  EXPECT_EQ(Refusal(), "Name: Schon gemeldet");
  Store({{"Vorname", "Eva"}});
  EXPECT_EQ(Anzahl("Teiln"), 6);
  Escape();

  Neu("Chip1", {{"IdNr", 4}, {"TbNr", 1}, {"ChipNr", 0}, {"ChipCnt", 1}}); // his controls were ticked by hand
  GoToRow("Mit");
  Store({{"IstStartgeld", "5"}});
  EXPECT_EQ(Wert("Teiln", 4, "IstStartgeld"), 5);
  EXPECT_EQ(Anzahl("Chip1"), 1);

  ReadOut(1);
  GoToRow("Berg");
  Script.Expect("Stempel bleiben bei diesem Teilnehmer", mrYes);
  Store({{"ChipNr1", "21"}, {"Start1", "10:07:00"}});
  EXPECT_EQ(Dump("Chip1", {"IdNr", "ChipNr"}), "1,21; 4,0");
}

TEST_F(MeldeFensterTest, ALateRefusalLeavesNothingOfPanelsArchiveAndReadOut)
{
  MakeEvent();
  MakeArchiv();
  ReadOut(1);
  Aendern("Kat", 1, {{"KatAnzTeiln1", 1}});
  Aendern("Kat", 2, {{"KatAnzTeiln1", 0}});
  Aendern("Teiln", 1, {{"AdressIdNr", Neu("Adress", {{"Tel", "0815"}})}});
  AppCfg->MldAutoArchiv = true;
  Open();
  const QString before = DumpAll();
  Menu("miClubEdit");
  Menu("miMldDetails");
  Fill({{"ChipNr1", ""}});
  NeuerVerein("OKL Lund");
  Script.Expect("Stempeldaten", mrYes);
  Enter();
  EXPECT_EQ(QApplication::focusWidget(), Ctl<QWidget>("fld_ClubOrt")); // there is such a club
  TakePicture(*Form, "mld_verein_doppelt");
  TypeText("a");
  NeuesTeam("Rot");
  KeyTo(Qt::Key_Tab, "fld_EMail");
  TypeText("bo@example.org");
  Script.Expect("Stempeldaten", mrYes)
      .Expect("dieser Kategorie: 2\r\nMaximale Teilnehmerzahl dieser Kategorie: 1", mrNo);
  Enter();
  Escape();
  EXPECT_EQ(DumpAll(), before);
  EXPECT_EQ(Ctl<QLineEdit>("fld_ClubOrt")->text(), "Lund");

  Script.Expect("Beginne", mrNo).Expect("ueberschrieben", mrYes).Expect("Stempeldaten", mrNo);
  NimmAusArchiv("Lind");
  Script.Expect("Beginne", mrNo).Expect("ueberschrieben", mrYes).Expect("Stempeldaten", mrYes);
  NimmAusArchiv("Lind");
  EXPECT_EQ(Cell("ClubNr"), "Ravinen, OK");
  Script.Expect("Trotzdem speichern?", mrNo);
  Enter();
  Escape();
  EXPECT_EQ(DumpAll(), before);

  Script.Expect("Beginne", mrNo).Expect("ueberschrieben", mrYes).Expect("Stempeldaten", mrYes);
  NimmAusArchiv("Lind");
  Script.Expect("Trotzdem speichern?", mrYes);
  Enter();
  EXPECT_EQ(Dump("Adress", {"Name", "EMail", "Tel"}), "Lind,ida@example.org,");
  EXPECT_EQ(Anzahl("Chip1"), 0); // those of the former runner
}

TEST_F(MeldeFensterTest, WhoIsTakenFromTheArchiveInheritsThePlaceAndNothingElse)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  const int partner = Teiln("Bo Ott", 1, 1, {{"StartNr", 9}, {"EntryIdNr", 7}});
  const auto fill = [&](int idNr) {
    Aendern("Teiln", idNr,
            {{"Bezahlt", true},
             {"Jgg", 1950},
             {"GebDatum", QDate(1950, 1, 1)},
             {"AKKen1", true},
             {"ChipNr1", 10 + idNr},
             {"ChipNrBck1", 99},
             {"EntryIdNr", 7},
             {"Ziel1", ZeitStunde},
             {"XtraPunkte1", 30},
             {"AdressIdNr", Neu("Adress", {{"Tel", "0815"}})}});
    ReadOut(idNr);
  };
  fill(1);
  fill(2);
  Team("Rot", 1, {2, partner});
  Aendern("Team", 1, {{"LeaderIdNr", partner}});
  Open();
  const auto take = [&](const QString &bisher, const QString &name) {
    GoToRow(bisher);
    Script.Expect("Beginne", mrNo).Expect("ueberschrieben", mrYes);
    if (bisher != name)
      Script.Expect("Stempeldaten", mrYes);
    NimmAusArchiv(name);
    Enter();
  };
  const QStringList felder{"Name",   "StartNr",    "KatNr", "Start1",      "Bezahlt",    "Jgg",      "GebDatum",
                           "AKKen1", "ChipNrBck1", "Ziel1", "XtraPunkte1", "AdressIdNr", "TeamIdNr", "EntryIdNr"};
  take("Berg", "Holm");
  take("Ek", "Holm");
  EXPECT_EQ(Dump("Teiln", felder).section("; ", 0, 1),
            "Holm,1,1,6000,false,,,false,,360000001,,,,; Holm,2,1,12000,false,,,false,,360000001,,,1,7");
  EXPECT_EQ(Anzahl("Chip1") + Anzahl("Adress"), 0);
  fill(1);
  Key(Qt::Key_F5);
  take("Holm", "Holm"); // the same one is only completed
  EXPECT_EQ(Dump("Teiln", felder).section("; ", 0, 0), "Holm,1,1,6000,true,,1950-01-01,true,99,360000,30,1,,7");
  EXPECT_EQ(Anzahl("Chip1"), 1);
}

TEST_F(MeldeFensterTest, AnAddressKeepsWhatAnotherComputerEntersMeanwhile)
{
  MakeEvent();
  const int adresse = Neu("Adress", {{"EMail", "alt"}, {"Tel", "0815"}});
  Aendern("Teiln", 1, {{"AdressIdNr", adresse}});
  Open();
  GoToRow(Wert("Teiln", 1, "Name").toString());
  Menu("miMldDetails");
  auto *email = Ctl<QLineEdit>("fld_EMail");
  const auto type = [&](const QString &text) {
    email->setFocus();
    email->selectAll();
    TypeText(text);
  };
  type("neu");
  Aendern("Adress", adresse, {{"Tel", "4711"}});
  Enter();
  EXPECT_EQ(Dump("Adress", {"EMail", "Tel"}), "neu,4711");

  type("von hier");
  Aendern("Adress", adresse, {{"EMail", "von dort"}});
  Script.Expect("inzwischen eingetragen:\r\nEMail: von dort\r\nTrotzdem", mrNo);
  Enter();
  EXPECT_EQ(Dump("Adress", {"EMail"}), "von dort");
  Script.Expect("Trotzdem speichern?", mrYes);
  Enter();
  EXPECT_EQ(Dump("Adress", {"EMail"}), "von hier");

  GoToRow(Wert("Teiln", 2, "Name").toString()); // has no address yet
  type("von hier");
  Aendern("Teiln", 2, {{"AdressIdNr", Neu("Adress", {{"EMail", "von dort"}})}});
  Script.Expect("Adresse: von dort, , , , \r\nEMail: von dort\r\nTrotzdem", mrNo);
  Enter();
  Escape();
  EXPECT_EQ(Dump("Adress", {"EMail"}), "von hier; von dort");
  GoToRow(Wert("Teiln", 1, "Name").toString());

  Aendern("Adress", adresse, {{"Tel", {}}});
  Key(Qt::Key_F5);
  email->setFocus();
  email->selectAll();
  Key(Qt::Key_Delete);
  Aendern("Adress", adresse, {{"Tel", "99"}});
  Enter();
  EXPECT_EQ(Dump("Adress", {"EMail", "Tel"}).section("; ", 0, 0), ",99"); // not empty, so not deleted
}

TEST_F(MeldeFensterTest, NobodyIsEnteredForAClassThatAnotherComputerDeletesMeanwhile)
{
  MakeEvent();
  Aendern("Kat", 2, {{"KatAnzTeiln1", 0}});
  Open();
  Script.Expect("Zuviele Teilnehmer", mrYes, [] { TWKCursor("Kat", {{"KatNr", "=", 2}}).DeleteAll(); });
  Store({{"KatNr", "D"}});
  EXPECT_EQ(Refusal(), "KatNr: Kategorie unbekannt");
  EXPECT_EQ(Dump("Teiln", {"KatNr"}), "1; 1");
}

// Enters a runner, and keeps the event busy until it is told to end.
const TProcessStep AndererTisch("Anderer Tisch", [](const QStringList &arguments) {
  TTable teiln(arguments[0], "Teiln");
  teiln.Open();
  TBatch batch(arguments[0]);
  teiln.Append();
  for (const auto &[field, value] : TDefaults{{"IdNr", 9}, {"KatNr", 2}, {"ClubNr", 2}})
    teiln.Set(field, value);
  teiln.Post();
  puts("busy");
  fflush(stdout);
  getchar();
  batch.Commit();
  return 0;
});

TEST_F(MeldeFensterTest, ClassAndClubStayWhenAnotherComputerBringsTheirFirstRunner)
{
  MakeEvent();
  Club("Ost");
  Open();
  for (const char *table : {"Club", "Kat"}) {
    SCOPED_TRACE(table);
    Key(Qt::Key_Tab, Qt::ControlModifier);
    Key(Qt::Key_End, Qt::ControlModifier);
    TWKCursor("Teiln", {{"IdNr", "=", 9}}).DeleteAll();
    const auto other = TProcessStep::Start("Anderer Tisch", {EventFolder()});
    ASSERT_TRUE(other->waitForReadyRead(-1));
    SetWaitNotice([&] {
      other->write("\n");
      other->waitForBytesWritten();
      return [](std::chrono::milliseconds) {};
    });
    Script.Expect("wirklich loeschen?", mrYes).Expect("wird noch verwendet");
    Key(Qt::Key_Delete, Qt::ControlModifier);
    SetWaitNotice({});
    other->waitForFinished(-1); // false when it had ended before
    EXPECT_EQ(other->exitCode(), 0);
    EXPECT_EQ(Anzahl(table), 2);
  }
  TWKCursor("Teiln", {{"IdNr", "=", 9}}).DeleteAll();
  Script.Expect("zahlt kein Startgeld", mrYes, [this] { Teiln("Eva Neu", 2); });
  Store({{"KatNr", "7"}, {"Startgeld", "0"}});
  EXPECT_EQ(Refusal(), "KatNr: Kategorie wird noch verwendet");
}

TEST_F(MeldeFensterTest, WhatNamesAClassFollowsItsNumber)
{
  MakeEvent();
  Aendern("Teiln", 1, {{"MldKatNr", 2}}); // he has changed the class
  Aendern("Kat", 1, {{"Num3", 2}});
  Neu("SpKat1", {{"KatNr", 2}});
  Open();
  Key(Qt::Key_Tab, Qt::ControlModifier);
  Key(Qt::Key_Tab, Qt::ControlModifier);
  Key(Qt::Key_End, Qt::ControlModifier);
  const auto stand = [this] {
    return QStringList{Wert("Teiln", 1, "MldKatNr").toString(), Wert("Kat", 1, "Num3").toString(),
                       Dump("SpKat1", {"KatNr"})}
        .join(' ');
  };
  Store({{"KatNr", "7"}});
  EXPECT_EQ(stand(), "7 7 7");
  Script.Expect("wirklich loeschen?", mrYes);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(stand(), "1  ");
}

TEST_F(MeldeFensterTest, AStartCountsFromTheZeroTimeThatAnotherComputerHasSet)
{
  MakeEvent();
  Open();
  const auto andere = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  andere->EtappeNullZeit[1] = 9 * ZeitStunde;
  andere->WriteWKCfg();
  Script.Expect("im Netzwerk geaendert");
  Store({{"Start1", "10:11:00"}});
  Escape();
  Key(Qt::Key_F5);
  Store({{"Start1", "10:11:00"}});
  EXPECT_EQ(Wert("Teiln", 1, "Start1"), Zeit("1:11:00"));
}

TEST_F(MeldeFensterTest, NobodyIsAskedForAStartThatAnotherComputerHasDrawn)
{
  MakeEvent();
  Aendern("Teiln", 1, {{"Start1", KeineZeit}});
  Open();
  Fill({{"Vorname", "Bert"}});
  Aendern("Teiln", 1, {{"Start1", Zeit("0:07:00")}});
  Script.Expect("An einem anderen Computer wurde inzwischen eingetragen:\r\nStart: 10:07:00");
  Enter();
  EXPECT_EQ(Wert("Teiln", 1, "Vorname"), "Bert");
  EXPECT_EQ(Wert("Teiln", 1, "Start1"), Zeit("0:07:00"));
}

TEST_F(MeldeFensterTest, TheTeamThatIsShownGetsTheNewName)
{
  MakeEvent();
  Team("Rot", 1, {1});
  Team("Blau", 1, {2});
  Open();
  GoToRow(Wert("Teiln", 1, "Name").toString());
  Menu("miMldDetails");
  auto *name = Ctl<QLineEdit>("fld_TeamName");
  name->setFocus();
  name->selectAll();
  TypeText("Lila");
  Aendern("Teiln", 1, {{"TeamIdNr", 2}});
  Script.Expect("inzwischen eingetragen", mrYes);
  Enter();
  EXPECT_EQ(Dump("Team", {"Name"}), "Lila; Blau");
}

TEST_F(MeldeFensterTest, TeamsAndTimesFollowAChangedEntry)
{
  MakeEvent();
  Team("Rot", 1, {1, 2});
  Aendern("Teiln", 1, {{"Zeit1", Zeit("0:40:00")}, {"EntryIdNr", 7}, {"XtraPunkte1", 5}});
  Open();
  Script.Expect("fuer die ganze Mannschaft", mrYes);
  Store({{"Start1", "10:11:00"}, {"KatNr", "D"}});
  EXPECT_EQ(Wert("Teiln", 1, "Zeit1"), Zeit("0:30:00"));
  EXPECT_EQ(Dump("Teiln", {"KatNr", "IstStartgeld"}) + " / " + Dump("Team"), "2,8; 2,8 / 1,Rot,1,2");
  Store({{"TeamIdNr", ""}});
  EXPECT_EQ(Dump("Teiln", {"TeamIdNr", "EntryIdNr"}) + " / " + Dump("Team"),
            ",7; 1, / 1,Rot,2,2");                  // the id was his alone
  EXPECT_EQ(Dump("Teiln", {"XtraPunkte1"}), "; 5"); // those of the team, which its leader held

  GoToRow("Ek");
  ReadOut(2);
  Neu("SpPunch1", {{"TeilnIdNr", 2}});
  Neu("SpMemo", {{"IdNr", 2}});
  WKDaten->CheckMultiMtDB(2); // another computer has just added a stage
  Neu("Chip2", {{"IdNr", 2}, {"TbNr", 1}});
  Aendern("Teiln", 2, {{"AdressIdNr", Neu("Adress")}});
  const QString before = DumpAll();
  Script.Expect("Teilnehmer wirklich loeschen?", mrYes).Expect("Stempeldaten", mrNo);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(DumpAll(), before);
  Script.Expect("Teilnehmer wirklich loeschen?", mrYes)
      .Expect("Stempeldaten", mrYes,
              [this] {
                Aendern("Teiln", 2, {{"Name", "Ost"}});
              })
      .Expect("inzwischen eingetragen:\r\nNachname: Ost\r\nTeilnehmer wirklich loeschen?", mrNo);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(Wert("Teiln", 2, "Name"), "Ost");
  Script.Expect("Teilnehmer wirklich loeschen?", mrYes).Expect("Stempeldaten", mrYes);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  for (const char *table : {"Team", "Adress", "Chip1", "Chip2", "SpPunch1", "SpMemo"})
    EXPECT_EQ(Anzahl(table), 0) << table;
  EXPECT_EQ(Anzahl("Teiln"), 1);

  Teiln("Bo Zusatz", ReserveKatNr, BckChipClubNr, {{"StartNr", 1}});
  Script.Expect("wirklich loeschen?", mrYes).Expect("hat einen Zusatz-Chip").Expect("Startnummer darf nicht");
  Key(Qt::Key_Delete, Qt::ControlModifier);
  Store({{"StartNr", "9"}});
  Escape();
  for (const char *refusal : {"Verein wird noch verwendet", "Kategorie wird noch verwendet"}) {
    Key(Qt::Key_Tab, Qt::ControlModifier); // it stands on that of the runner, then on the first
    Key(Qt::Key_End, Qt::ControlModifier);
    Script.Expect("wirklich loeschen?", mrYes).Expect(refusal);
    Key(Qt::Key_Delete, Qt::ControlModifier);
  }
}

TEST_F(MeldeFensterTest, WhoChangesTheClassNeedNotTakeHisTeamWithHim)
{
  MakeEvent();
  const int eva = Teiln("Eva Ott", 1, 1), uwe = Teiln("Uwe Ried", 1, 1), ida = Teiln("Ida Zorn", 2, 1);
  Team("Rot", 1, {uwe, 1, 2, eva});
  Team("Blau", 2, {ida});
  for (const int idNr : {1, 2, eva, uwe, ida}) // a team shares them
    Aendern("Teiln", idNr, {{"StartNr", idNr == ida ? 5 : 1}, {"Start1", idNr * ZeitMinute}});
  Open();
  GoToRow("Berg");
  Store({{"KatNr", "D"}, {"TeamIdNr", "Blau"}});
  GoToRow("Ek");
  Store({{"KatNr", "D"}, {"TeamIdNr", ""}});
  GoToRow("Ott");
  Script.Expect("fuer die ganze Mannschaft", mrCancel).Expect("fuer die ganze Mannschaft", mrNo);
  Store({{"KatNr", "D"}});
  Enter();
  EXPECT_EQ(Dump("Teiln", {"Name", "KatNr", "TeamIdNr", "StartNr"}),
            "Berg,2,2,5; Ek,2,,6; Ott,2,,7; Ried,1,1,1; Zorn,2,2,5");
  GoToRow("Ried");
  Menu("miMldDetails");
  Fill({{"KatNr", "D"}});
  NeuesTeam("Lila");
  Enter();
  EXPECT_EQ(Dump("Team", {"Name", "KatNr"}), "Blau,2; Lila,2");
}

TEST_F(MeldeFensterTest, WhoChangesTheClassCanGoWithItsMassStart)
{
  MakeEvent();
  for (const int kat : {1, 2})
    Aendern("Kat", kat, {{"StartZ11", kat * ZeitStunde}, {"StartInt1", 0}});
  Team("Rot", 1, {1, 2});
  const TWerte lauf{{"StartNr", 3}, {"Start1", ZeitStunde}, {"Ziel1", 3 * ZeitStunde}};
  const int eva = Teiln("Eva Ott", 1, 1, lauf), uwe = Teiln("Uwe Ried", 1, 1, lauf);
  Team("Blau", 1, {eva, uwe});
  Aendern("Teiln", 1, {{"Start1", ZeitStunde + ZeitMinute}}); // put off for them
  Aendern("Teiln", 2, {{"Start1", ZeitStunde + ZeitMinute}});
  const auto starts = [] { return Dump("Teiln", {"KatNr", "Start1"}); };
  Open();
  GoToRow("Berg");
  const QString frage = "Die neue Kategorie startet um 12:00:00, die bisherige um 11:00:00.";
  Script.Expect("fuer die ganze Mannschaft", mrYes).Expect(frage, mrYes);
  Store({{"KatNr", "D"}});
  EXPECT_EQ(starts(), "2,720000; 2,720000; 1,360000; 1,360000");
  GoToRow("Ott"); // who is back with his team, and was in the wrong class
  Script.Expect("fuer die ganze Mannschaft", mrYes).Expect(frage, mrYes);
  Store({{"KatNr", "D"}});
  for (const int idNr : {eva, uwe})
    EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), ZeitStunde);

  OnNextDialog([](QWidget &dialog) {
    Control<QComboBox>(dialog, "fld_KatVon")->setCurrentIndex(0);
    Control<QComboBox>(dialog, "fld_KatNach")->setCurrentIndex(1);
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Script.Expect("Die ganze Kategorie D12", mrYes)
      .Expect("startet um 11:00:00, die bisherige um 12:00:00", mrYes)
      .Expect("verschoben wurden: 4");
  Menu("miMoveKat");
  EXPECT_EQ(starts(), "1,360000; 1,360000; 1,720000; 1,720000");

  Aendern("Kat", 1, {{"StartInt1", ZeitMinute}}); // each has a start of his own there
  GoToRow("Berg");
  Script.Expect("fuer die ganze Mannschaft", mrYes).Expect("Die neue Kategorie startet um 12:00:00.", mrYes);
  Store({{"KatNr", "D"}});
  EXPECT_EQ(starts(), "2,720000; 2,720000; 1,720000; 1,720000");
}

TEST_F(MeldeFensterTest, WhoDoesNotStartWithHisClassKeepsHisStartWhenTwoBecomeOne)
{
  MakeEvent();
  for (const int kat : {1, 2}) {
    Aendern("Kat", kat, {{"StartZ11", kat * ZeitStunde}, {"StartInt1", 0}});
    Aendern("Teiln", kat, {{"Start1", (2 * kat - 1) * ZeitStunde}});
  }
  MoveKat(1, 2, GetNeueStarts(1, 2, false));
  EXPECT_EQ(Dump("Teiln", {"Start1"}), "720000; 1080000");
  for (int nr = 3; nr <= 6; ++nr)
    Teiln("Eva Ott", 2, 1);
  TWKCursor("Teiln").ChangeAll({{"Start1", 3 * ZeitStunde}}); // put off by hand
  MoveKat(2, 1, GetNeueStarts(2, 1, false));
  EXPECT_EQ(TWKCursor("Teiln", {{"Start1", "=", ZeitStunde}}).RecordCount(), 6);
}

TEST_F(MeldeFensterTest, AChangedClassAddsNoSurcharge)
{
  MakeEvent();
  WKDaten->StgAdd = 5;
  WKDaten->StgAddUnit = 1;
  WKDaten->WriteWKCfg();
  Aendern("Teiln", 2, {{"IstStartgeld", 25}}); // came late
  Open();
  Ctl("fld_MldUseStgAdd")->click();
  for (const char *name : {"Berg", "Ek"}) {
    GoToRow(name);
    Store({{"KatNr", "D"}});
  }
  EXPECT_EQ(Dump("Teiln", {"IstStartgeld"}), "8; 13");
}

TEST_F(MeldeFensterTest, AStartThatIsTypedLateBringsTheFinishThatWasRefusedWithoutIt)
{
  MakeEvent();
  Aendern("Teiln", 1, {{"Start1", KeineZeit}});
  Neu("FinishLog1", {{"StartNr", 1}, {"ZTyp", 1}, {"Zeit", Zeit("0:50:00")}, {"FCode", zfZielVorStart}});
  Open();
  Store({{"Start1", "10:10:00"}});
  EXPECT_EQ(Wert("Teiln", 1, "Ziel1"), Zeit("0:50:00"));
  EXPECT_EQ(Wert("Teiln", 1, "Zeit1"), Zeit("0:40:00"));
  EXPECT_EQ(Wert("FinishLog1", 1, "FCode"), zfKeiner);
}

TEST_F(MeldeFensterTest, WhoGetsAPlaceDoesNotInheritTheTimesOfTheLine)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  WKDaten->EtappeChipOptions[1].PunchZielzeit = false;
  Aendern("Teiln", 2, {{"Start1", KeineZeit}});
  for (const int startNr : {1, 2})
    Neu("FinishLog1", {{"StartNr", startNr},
                       {"ZTyp", 9},
                       {"Zeit", Zeit("0:50:00")},
                       {"FCode", startNr == 1 ? zfKeiner : zfZielVorStart}});
  WKDaten->CheckStempelZeiten(1, {1, 2});
  ASSERT_EQ(Dump("Teiln", {"Ziel1"}), QString("%1; %2").arg(Zeit("0:50:00")).arg(KeineZeit));
  Open();
  Store({{"Name", "Oster"}}); // a wrong name put right
  WKDaten->CheckStempelZeiten(1, {1, 2});
  EXPECT_EQ(Wert("Teiln", 1, "Ziel1"), Zeit("0:50:00"));
  Script.Expect("Neueingabe").Expect("ueberschrieben", mrYes);
  NimmAusArchiv("Lind");
  Enter();
  ASSERT_TRUE(ResetToVakant(2));
  Aendern("Teiln", 2, {{"Start1", Zeit("0:10:00")}});
  WKDaten->CheckStempelZeiten(1, {1, 2});
  EXPECT_EQ(Dump("Teiln", {"Name", "Ziel1"}), QString("Lind,%1; Vakant,%1").arg(KeineZeit));
  EXPECT_EQ(Dump("FinishLog1", {"StartNr", "Zeit"}), QString(",%1; ,%1").arg(Zeit("0:50:00")));
}

TEST_F(MeldeFensterTest, ATeamKeepsItsBibWhenSomebodyLeavesIt)
{
  MakeEvent();
  Aendern("Teiln", 2, {{"StartNr", 1}});
  Team("Rot", 1, {1, 2, Teiln("Bo Ott", 1, 1, {{"StartNr", 1}})});
  Team("Blau", 1, {Teiln("Al Zorn", 1, 1, {{"StartNr", 3}}), Teiln("Ed Zorn", 1, 1, {{"StartNr", 4}})});
  Open();
  GoToRow("Ek");
  Store({{"TeamIdNr", "Blau"}});
  EXPECT_TRUE(ResetToVakant(3));
  EXPECT_EQ(Dump("Teiln", {"StartNr"}), "1; 5; ; 3; 4");
}

TEST_F(MeldeFensterTest, WhoJoinsATeamStartsWithItAndAVacantPlaceKeepsItsName)
{
  MakeEvent();
  Team("Rot", 1, {1});
  Neu("Club", {{"ClubNr", VakantClubNr}, {"Ort", "Vakant"}});
  Teiln(" Vacant", 1, VakantClubNr, {{"StartNr", 3}, {"Start1", Zeit("0:03:00")}}); // made in another language
  Open();
  GoToRow("Vacant");
  Store({{"StartNr", "8"}});
  Key(Qt::Key_Insert);
  Store({{"KatNr", "H"}, {"ClubNr", "L"}, {"TeamIdNr", "Rot"}, {"Name", "Ost"}}); // nobody asks for his start
  EXPECT_EQ(Dump("Teiln", {"Name", "StartNr", "Start1"}).section("; ", 2), "Vacant,8,18000; Ost,1,6000");
}

TEST_F(MeldeFensterTest, WhoLosesHisCardHasNotFinished)
{
  MakeEvent();
  Neu("Chip1", {{"IdNr", 1},
                {"TbNr", 1},
                {"ChipNr", 11},
                {"ChipCnt", 1},
                {"ChipVersion", 8},
                {"ChipZielP", 2},
                {"ChipZiel", 11 * ZeitStunde}});
  Aendern("Teiln", 1, {{"Ziel1", ZeitStunde}, {"Zeit1", Zeit("0:59:00")}});
  Open();
  Script.Expect("Stempeldaten", mrYes);
  Store({{"ChipNr1", ""}});
  EXPECT_EQ(Dump("Teiln", {"ChipNr1", "Start1", "Ziel1", "Zeit1"}).section("; ", 0, 0),
            QString(",%1,%2,%2").arg(ZeitMinute).arg(KeineZeit));
}

TEST_F(MeldeFensterTest, ACardThatWaitsForItsRunnerGivesTheNextEntryNoClass)
{
  MakeEvent();
  Kat("Res", {{"KatNr", ReserveKatNr}});
  Teiln("X Reserve", ReserveKatNr);
  Open();
  GoToRow("Reserve");
  Key(Qt::Key_Insert);
  EXPECT_EQ(Cell("KatNr"), "");
}

TEST_F(MeldeFensterTest, AClubsAddressesAreMadeChangedAndDeleted)
{
  MakeEvent();
  Aendern("Teiln", 2, {{"Bezahlt", true}});
  Aendern("Club", 1, {{"AdressIdNr1", Neu("Adress", {{"Tel", "1"}})}, {"AdressIdNr2", 99}});
  Open();
  Key(Qt::Key_Tab, Qt::ControlModifier);
  EXPECT_TRUE(Cell("BezEinzeln").startsWith("20,00"));
  Menu("miClubAdressen");
  Ctl<QLineEdit>("fld_Tel1")->clear();
  Ctl<QLineEdit>("fld_Name2")->setText("Ek"); // its record is missing
  TakePicture(*Form, "mld_vereine");
  Enter();
  EXPECT_EQ(Dump("Club", {"AdressIdNr1", "AdressIdNr2"}) + " / " + Dump("Adress", {"IdNr", "Name"}), ",1 / 1,Ek");
}

TEST_F(MeldeFensterTest, VacatesFillsMergesAndFindsWhoHasNoCard)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = AppCfg->MldArchivChipNr = true;
  Aendern("Teiln", 1, {{"NCKen6", ncNichtAngetreten}});
  Open();
  Script.Expect("kann nicht mehr auf einen Vakantplatz");
  Menu("miResetToVakant");
  GoToRow("Ek");
  ReadOut(2);
  Script.Expect("wird auf einen Vakantplatz", mrYes).Expect("Stempeldaten", mrNo);
  Menu("miResetToVakant");
  Script.Expect("wird auf einen Vakantplatz", mrYes)
      .Expect("Stempeldaten", mrYes,
              [this] { // another computer has deleted him, and given his number to a new runner
                Aendern("Teiln", 2, {{"Name", "Ost"}});
              })
      .Expect("kann nicht mehr auf einen Vakantplatz");
  Menu("miResetToVakant");
  EXPECT_EQ(Wert("Teiln", 2, "Name"), "Ost");
  EXPECT_EQ(Anzahl("Chip1"), 1);
  GoToRow("Ost");
  Script.Expect("wird auf einen Vakantplatz", mrYes).Expect("Stempeldaten", mrYes);
  Menu("miResetToVakant");
  GoToRow("Berg");
  Key(Qt::Key_F12);
  EXPECT_EQ(Cell("Name") + " " + Refusal(), "Vakant ChipNr1: ");
  Script.Expect("Kein weiterer Teilnehmer");
  Key(Qt::Key_F12);

  TypeText("55");
  Key(Qt::Key_F12);
  TypeText("6"); // is for the next one
  EXPECT_EQ(Cell("ChipNr1"), "55");
  Fill({{"ChipNr1", "556\t"}});
  EXPECT_EQ(Refusal(), "GebDatum: Chip nicht gefunden im Archiv");
  const auto archiv = OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
  const int schwester = TWKCursor(*archiv, "Teiln").Add({{"Name", "Lind"}, {"ChipNr", 555}});
  Fill({{"ChipNr1", "555\t"}});
  EXPECT_EQ(Refusal(), "GebDatum: Mehrere im Archiv haben diesen Chip");
  TWKCursor(*archiv, "Teiln", {{"IdNr", "=", schwester}}).DeleteAll();
  Fill({{"ChipNr1", "555\t"}});
  Enter();
  EXPECT_EQ(Dump("Teiln", {"StartNr", "Name", "KatNr", "ClubNr", "IstStartgeld"}), "1,Berg,1,1,20; 2,Lind,1,321,20");
  Script.Expect("als gemietet markiert", mrYes);
  Store({{"ChipNr1", "777"}});
  EXPECT_EQ(Wert("Teiln", 2, "MietChip"), true);

  Kat("Reserve", {{"KatNr", ReserveKatNr}});
  OnNextDialog([this](QWidget &dialog) {
    EXPECT_EQ(Control<QComboBox>(dialog, "fld_KatVon")->count(), 2);
    ASSERT_TRUE(RunUntil([&] { return Control<QWidget>(dialog, "fld_KatVon")->hasFocus(); }));
    for (const int key : {Qt::Key_End, Qt::Key_Tab, Qt::Key_End})
      Key(key);
    Script.Expect("muessen unterschiedlich sein").Expect("Die ganze Kategorie H21 in die Kategorie D12", mrNo);
    Click(Control<QWidget>(dialog, "btn_OK"));
    Control<QComboBox>(dialog, "fld_KatNach")->setCurrentIndex(0);
    TakePicture(dialog, "mld_zusammenlegen");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Menu("miMoveKat");
  EXPECT_EQ(ShownTexts(View(), "KatNr"), "H21 H21");
  for (const bool hatStart : {false, true}) {
    Aendern("Teiln", 2, {{"Start1", hatStart ? 0 : KeineZeit}});
    OnNextDialog([=](QWidget &dialog) {
      Control<QComboBox>(dialog, "fld_KatVon")->setCurrentIndex(hatStart ? 0 : 1);
      Control<QComboBox>(dialog, "fld_KatNach")->setCurrentIndex(hatStart ? 1 : 0);
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
    Script.Expect("Die ganze Kategorie", mrYes)
        .Expect(hatStart ? "verschoben wurden: 2\r\nPruefen Sie die Startliste" : "verschoben wurden: 2");
    Menu("miMoveKat");
  }
}

TEST_F(MeldeFensterTest, TheStationFillsEntryAfterEntry)
{
  MakeEvent();
  Aendern("Teiln", 2, {{"ChipNr1", {}}});
  TSimStation station;
  Open();
  Click(Ctl("CSLed"));
  Script.Expect("Die Chipnummer wird geaendert.", mrNo);
  ASSERT_TRUE(station.Read("8000001"));
  EXPECT_EQ(Cell("ChipNr1") + " " + Refusal(), "11 ChipNr1: Die Chipnummer wird geaendert.");
  Escape();
  Script.Expect("Die Chipnummer wird geaendert.", mrYes);
  ASSERT_TRUE(station.Read("8000001"));
  ASSERT_TRUE(station.Read("8000002"));
  EXPECT_EQ(Dump("Teiln", {"ChipNr1"}), "8000001; 8000002");

  Key(Qt::Key_Tab, Qt::ControlModifier);
  station.Insert("8000003");
  ASSERT_TRUE(RunUntil([this] { return Form->stf_Hint->text().startsWith("Chip nicht uebernommen"); }));
  EXPECT_FALSE(station.IsAcknowledged());
  EXPECT_EQ(Dump("Teiln", {"ChipNr1"}), "8000001; 8000002");
}

TEST_F(MeldeFensterTest, ACardIsForTheRunnerWhoIsBeingLookedFor)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  Teiln("Cy Eber", 1);
  Teiln("Di Emm", 1);
  TSimStation station;
  Open();
  Click(Ctl("CSLed"));
  Click(Ctl<QWidget>("miSuchen"));
  TypeText("E");
  EXPECT_EQ(Cell("Name"), "Eber");
  for (int i = 0; i < 2; ++i) { // there was no beep
    station.Remove();
    station.Insert("8000001");
    QTest::qWait(300);
  }
  Script.Expect("Die Chipnummer wird geaendert.", mrYes);
  TypeText("k");
  ASSERT_TRUE(RunUntil([&] { return station.IsAcknowledged(); }));
  station.Remove();
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1"}), "Berg,11; Ek,8000001; Eber,; Emm,");

  const auto niemand = [&](const QString &card) {
    station.Insert(card);
    EXPECT_TRUE(RunUntil([this] { return Form->stf_Hint->text().startsWith("Chip nicht uebernommen"); }));
    EXPECT_FALSE(station.IsAcknowledged());
    station.Remove();
    Form->stf_Hint->clear();
  };
  Click(Ctl<QWidget>("miSuchen"));
  for (const QString text : {"", "Ox", "\b\b\b\b"}) { // not yet, not there, and taken back
    TypeText(text);
    niemand("8000002");
  }
  KeyTo(Qt::Key_F6, "miArchivSuchen");
  TypeText("Lin");
  niemand("8000003");
  EXPECT_EQ(Dump("Teiln", {"ChipNr1"}), "11; 8000001; ; ");
}

TEST_F(MeldeFensterTest, CardAfterCardGoesToTheNextRunnerOfASortedOrFilteredList)
{
  MakeEvent();
  Teiln("Cy Fors", 1, 1, {{"StartNr", 3}, {"Start1", 0}, {"IstStartgeld", 20}});
  TSimStation station;
  Open();
  Click(Ctl("CSLed"));
  TGridColumn *chip = View()->Column("ChipNr1");
  ClickHeader(View(), chip); // who has none comes first
  for (const bool gefiltert : {false, true}) {
    for (const int idNr : {1, 2, 3})
      Aendern("Teiln", idNr, {{"ChipNr1", {}}});
    if (gefiltert)
      View()->SetFilter({{chip, TGridOperator::Equal, {QVariant()}}});
    Key(Qt::Key_F5);
    GoToRow("Ek");
    for (const char *card : {"8000001", "8000002"})
      ASSERT_TRUE(station.Read(card));
    EXPECT_EQ(Dump("Teiln", {"ChipNr1"}), "; 8000001; 8000002") << gefiltert;
  }
}

TEST_F(MeldeFensterTest, WithASecondCardTheEntryWaitsForBothAndKeepsThem)
{
  MakeEvent();
  Aendern("Teiln", 1, {{"ChipNr1", {}}});
  TSimStation station;
  Open("TZRMldTeilnehmerForm");
  Click(Ctl("CSLed"));
  ASSERT_TRUE(station.Read("8000001"));
  EXPECT_EQ(Dump("Teiln", {"ChipNr1", "ChipNrBck1"}), ",; 12,");
  for (const char *card : {"8000002", "8000003"})
    ASSERT_TRUE(station.Read(card));
  Script.Expect("koennen nicht von der Lesestation ueberschrieben");
  ASSERT_TRUE(station.Read("8000004"));
  EXPECT_EQ(Dump("Teiln", {"ChipNr1", "ChipNrBck1"}), "8000001,8000002; 12,8000003");
}

TEST_F(MeldeFensterTest, ACardOnAVacantPlaceBringsItsRunnerFromTheArchiveOrItsOwnName)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = AppCfg->MldArchivChipNr = AppCfg->MldSetBezahlt = true;
  ASSERT_TRUE(ResetToVakant(1) && ResetToVakant(2));
  TSimStation station;
  Open();
  Click(Ctl("CSLed"));
  ASSERT_TRUE(station.Read("555"));
  Enter();
  GoToRow("Vakant");
  Ctl("fld_MldNameVomChip")->click();
  ASSERT_TRUE(station.Read("555")); // has no name
  Key(Qt::Key_Tab);
  EXPECT_EQ(Cell("Name"), "Lind");
  Escape();
  ASSERT_TRUE(station.Read("600001 name=Anna_Berger"));
  Store({{"ClubNr", "L"}});
  EXPECT_EQ(Dump("Teiln", {"Vorname", "Name", "ChipNr1", "ClubNr"}), "Ida,Lind,555,321; Anna,Berger,600001,1");
  EXPECT_TRUE(Dump("Teiln", {"Bezahlt"}).startsWith("true"));
}

TEST_F(MeldeFensterTest, ALateEntryIsTypedOverAVacantPlace)
{
  MakeEvent();
  AppCfg->MldSetBezahlt = true;
  ASSERT_TRUE(ResetToVakant(1));
  Open();
  GoToRow("Vakant");
  Store({{"Name", "Ost"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "ClubNr", "StartNr", "Start1", "IstStartgeld", "Bezahlt"}).section("; ", 0, 0),
            "Ost,,1,6000,20,true");
  ASSERT_TRUE(ResetToVakant(2));
  GoToRow("Vakant");
  Fill({{"Name", "West"}});
  GoTo("Bezahlt");
  Key(Qt::Key_Space); // he has no money with him
  Store({{"ClubNr", "L"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "ClubNr", "Bezahlt"}), "Ost,,true; West,1,false");
}

TEST_F(MeldeFensterTest, WhoIsChosenInPlaceOfAnotherKeepsTheCardThatWasReadAndInheritsNothing)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  AppCfg->MldQuickEnter = false;
  ASSERT_TRUE(ResetToVakant(1));
  TSimStation station;
  Open();
  Click(Ctl("CSLed"));
  GoToRow("Vakant");
  NimmAusArchiv("Lind"); // by mistake
  EXPECT_EQ(Cell("ChipNr1"), "555");
  Script.Expect("ueberschrieben", mrYes);
  NimmAusArchiv("Holm");
  Enter();
  Key(Qt::Key_Insert);
  ASSERT_TRUE(station.Read("8000001"));
  for (const char *name : {"Lind", "Holm"})
    NimmAusArchiv(name);
  Script.Expect("ohne Startzeit", mrYes);
  Script.Expect("Schon gemeldet: Per Holm", mrYes);
  Enter();
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1", "KatNr"}), "Holm,,1; Ek,12,1; Holm,8000001,1");
  EXPECT_EQ(Anzahl("Adress"), 0);
}

TEST_F(MeldeFensterTest, LettersThatNobodyInTheArchiveBeginsWithTakeNobody)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  Open();
  const auto nimmt = [this] {
    Script.Expect("Beginne mit der Neueingabe", mrNo).Expect("ueberschrieben", mrNo);
    Enter();
  };
  for (const bool schnell : {false, true}) {
    SCOPED_TRACE(schnell);
    if (schnell)
      Ctl("fld_ArchivQuickLoad")->click();
    NimmAusArchiv("Lix"); // nobody asks where to put Lind
    TakeBeeps();
    Enter();
    EXPECT_EQ(TakeBeeps().size(), 1);
    Key(Qt::Key_Down); // into the list
    Enter();
    Key(Qt::Key_Up);
    nimmt();
    KeyTo(Qt::Key_F6, "miArchivSuchen");
    Key(Qt::Key_A, Qt::ControlModifier);
    TypeText("Lin");
    emit Ctl<TVNTextEdit>("miArchivSuchen")->LeftButtonClick(); // there is no further one
    nimmt();
  }
}

TEST_F(MeldeFensterTest, TheArchiveFillsAPairAndThenSingleRunners)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  Team("Rot", 1, {1});
  Open();
  GoToRow("Berg");
  Key(Qt::Key_Insert);
  NimmAusArchiv("Lind"); // is 12 years old
  EXPECT_EQ(Anzahl("Teiln"), 2);
  Enter();
  Script.Expect("ohne Startzeit", mrYes);
  NimmAusArchiv("Holm");
  EXPECT_EQ(Dump("Teiln", {"Name", "KatNr", "TeamIdNr"}), "Berg,1,1; Ek,1,; Lind,1,1; Holm,1,");
}

TEST_F(MeldeFensterTest, WithoutAgeLimitsTheClassBeforeStaysForRunnersOfItsSex)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  Aendern("Kat", 2, {{"AlterBis", 99}});
  Aendern("Teiln", 1, {{"KatNr", Kat("H21 kurz")}});
  Open();
  GoToRow("Berg");
  Key(Qt::Key_Insert);
  for (const char *name : {"Holm", "Lind"}) {
    Script.Expect("ohne Startzeit", mrYes);
    NimmAusArchiv(name);
  }
  EXPECT_EQ(Dump("Teiln", {"Name", "KatNr"}), "Berg,3; Ek,1; Holm,3; Lind,2");
}

TEST_F(MeldeFensterTest, AQuicklyOpenedArchiveIsSearchedAndGivesAClubOnce)
{
  MakeEvent();
  MakeArchiv();
  AppCfg->MldAutoArchiv = true;
  Open();
  Ctl("fld_ArchivQuickLoad")->click();
  auto *archiv = Ctl<TGridView>("tvArchiv");
  EXPECT_EQ(ShownTexts(archiv, "Name"), "Holm Leihchip Lind");
  KeyTo(Qt::Key_F6, "miArchivSuchen");
  TypeText("li");
  EXPECT_EQ(archiv->Text(archiv->FocusedRow(), "Name"), "Lind");
  Click(Ctl("miInsertClub"));
  Script.Expect("Verein bereits im Wettkampf");
  Click(Ctl("miInsertClub"));
  Aendern("Club", 321, {{"ClubNr", 2}});
  Script.Expect("unterscheidet sich vom Archiv");
  Click(Ctl("miInsertClub"));
  Aendern("Club", 2, {{"ClubNr", 321}, {"Ort", "Ek"}}); // another one has its number
  Click(Ctl("miInsertClub"));
  EXPECT_EQ(Wert("Club", 90001, "Ort"), "Ravinen");
  Key(Qt::Key_Tab, Qt::ControlModifier);
  EXPECT_EQ(ShownTexts(View(), "Ort"), "Ek Lund Ravinen");
}

TEST_F(MeldeFensterTest, ClosingWritesOnlyWhatWasChangedHere)
{
  MakeEvent();
  Open();
  Ctl<QComboBox>("fld_StgAddUnit")->setCurrentIndex(1);
  Ctl("fld_MldUseStgAdd")->click();
  Ctl("miSetPreLayout")->click();
  Key(Qt::Key_Insert);
  EXPECT_EQ(Cell("IstStartgeld") + Cell("StartNr"), "70,00");
  Ctl("fld_MldUseStgAdd")->click();
  EXPECT_EQ(Cell("IstStartgeld"), "20,00");
  Escape();
  const auto other = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  other->StgAdd = 3;
  other->WriteWKCfg(2010);
  Ctl("fld_MldUseStgAdd")->click();
  Key(Qt::Key_Insert); // the next entry owes it
  EXPECT_EQ(Cell("IstStartgeld"), "23,00");
  Escape();
  Key(Qt::Key_F5);
  const auto abk = [this] { return View()->Column("ClubNr")->EditorAs<TGridLookupEditor>()->List()->Column("Abk"); };
  abk()->SetWidth(123);
  ASSERT_TRUE(CloseWindow(Form));
  EXPECT_EQ(Dump("WKCfg", {"WKStgAdd", "WKStgAddUnit"}), "3,1");
  Open();
  EXPECT_EQ(abk()->Width(), 123);
  QStringList spalten;
  for (const TGridColumn *spalte : View()->VisibleColumns())
    spalten += spalte->Name();
  EXPECT_EQ(spalten.join(' '), "IdNr ChipNr1 Name Vorname Jgg Maennlich KatNr IstStartgeld ClubNr GebDatum");
}

TEST_F(MeldeFensterTest, ARogainerNeedsHisBirthdayAndATeamThatFitsItsClass)
{
  MakeEvent();
  WKDaten->WKArt = 2;
  WKDaten->WriteWKCfg();
  Aendern("Kat", 1, {{"AlterVon", 40}, {"AlterBis", 99}});
  Team("Rot", 1, {1});
  Open();
  Store({{"Vorname", "Bert"}});
  EXPECT_EQ(Refusal(), "GebDatum: Eingabe fehlt");
  Script.Expect("scheint nicht korrekt zu sein:\r\nAlter von");
  Store({{"GebDatum", "1.2.2000"}});
  EXPECT_EQ(Wert("Teiln", 1, "GebDatum"), QDate(2000, 2, 1));
  Key(Qt::Key_Insert); // a team that is still being entered is not judged
  Fill({{"Start1", "10:00:00"}, {"GebDatum", "1.2.2000"}, {"Name", "Neu"}});
  View()->Table()->Post();
  EXPECT_EQ(Wert("Teiln", 3, "TeamIdNr"), 1);
}

TEST_F(MeldeFensterTest, WhereOnlyTeamsStartTheDeskAsksForOne)
{
  MakeEvent();
  WKDaten->WKArt = 1;
  WKDaten->WriteWKCfg();
  Open("TTolvaMldDirektForm");
  EXPECT_TRUE(View()->Column("TeamIdNr")->Visible());
  Script.Expect("ohne Mannschaft", mrNo);
  Store({{"KatNr", "H"}, {"Name", "Ek"}, {"Vorname", "Ida"}});
  EXPECT_EQ(Refusal(), "TeamIdNr: Eingabe fehlt");
}

// --- the desk

TEST_F(MeldeFensterTest, TheDeskTakesOneNewEntryAfterTheOther)
{
  MakeEvent();
  Aendern("Kat", 1, {{"KatAnzTeiln1", 4}, {"StartZ11", 0}, {"StartInt1", ZeitMinute}});
  TIniFile ini(GetFormIniName(2120));
  ini.WriteString("Settings", "ClassesAllowed", "1;13;");
  ini.Save();
  Open("TTolvaMldDirektForm");
  EXPECT_EQ(View()->RowCount(), 1);
  Store({{"ChipNr1", "31"}, {"KatNr", "D12"}});
  EXPECT_EQ(Refusal(), "KatNr: Ungueltige Eingabe");
  Fill({{"KatNr", "H"}, {"Name", "Eins"}});
  EXPECT_EQ(Ctl<QLineEdit>("fld_EODAnz")->text(), "3");
  Teiln("Am Nachbartisch", 2, 1, {{"StartNr", 3}, {"IstStartgeld", 8}});
  Ctl("fld_MldCalcStart")->click();
  Ctl("rb_MldCalcStartHinten")->click();
  Enter();
  Fill({{"Name", "Zwei"}});
  Ctl("fld_Stg2")->click();
  TakePicture(*Form, "mld_direkt");
  Enter();
  EXPECT_EQ(TakeBeeps().last(), TBeep::Error); // the next one would be too many
  EXPECT_EQ(Dump("Teiln", {"StartNr", "Name", "Start1", "IstStartgeld", "MldKen2"}).section("; ", 3),
            "4,Eins,18000,20,false; 5,Zwei,24000,15,false");

  Escape();
  Script.Expect("vorhandene Meldung aendern", mrNo);
  Fill({{"Name", "X"}});
  EXPECT_EQ(Cell("Name"), "Zwei");
  Key(Qt::Key_Insert);
  TypeText("99");
  EXPECT_TRUE(CloseWindow(Form));
  EXPECT_EQ(Anzahl("Teiln"), 5);
  EXPECT_TRUE(!AppCfg->MldEOD && AppCfg->MldQuickEnter);
  EXPECT_EQ(TIniFile(GetFormIniName(2120)).ReadString("Settings", "ClassesAllowed"), "1;");
}

TEST_F(MeldeFensterTest, TheDeskShowsWhomItHasEntered)
{
  MakeEvent();
  Open("TTolvaMldDirektForm");
  const int letzter = Anzahl("Teiln");
  TWKCursor("Teiln", {{"IdNr", "=", letzter}}).DeleteAll(); // at another computer
  Store({{"KatNr", "H"}, {"Name", "Eins"}});
  Store({{"KatNr", "H"}, {"Name", "Zwei"}});
  Escape();
  EXPECT_EQ(View()->RowCount(), 2);
  // Corrected when the class is no longer among the allowed ones.
  Ctl<TVNCheckCombobox>("fld_KatTyp")->SetChecked(0, false);
  Ctl<TVNCheckCombobox>("fld_KatTyp")->SetChecked(5, true);
  emit Ctl<TVNCheckCombobox>("fld_KatTyp")->CloseUp();
  Script.Expect("vorhandene Meldung aendern", mrYes);
  Store({{"Name", "Drei"}});
  EXPECT_EQ(Dump("Teiln", {"Name"}).section("; ", -1), "Drei");
}

TEST_F(MeldeFensterTest, AtTheDeskOnlyWhoDoesNotPunchTheStartGetsThatOfHisClass)
{
  MakeEvent();
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->WriteWKCfg();
  Aendern("Kat", 2, {{"EmitStartpunchKat1", false}});
  Open("TTolvaMldDirektForm");
  Store({{"KatNr", "H"}, {"Name", "Eins"}});
  Store({{"KatNr", "D"}, {"Name", "Zwei"}});
  Store({{"KatNr", "H"}, {"Name", "Drei"}});
  Store({{"KatNr", "H"}, {"Start1", "10:30:00"}, {"Name", "Vier"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "Start1"}).section("; ", 2), "Eins,; Zwei,0; Drei,; Vier,180000");

  Aendern("Kat", 1, {{"EmitStartpunchKat1", false}, {"StartZ11", 0}, {"StartInt1", ZeitMinute}}); // drawn
  Aendern("Kat", 2, {{"StartZ11", ZeitStunde}, {"StartInt1", 0}});
  TWKCursor("Teiln").ChangeAll({{"Start1", KeineZeit}});
  Escape();
  Click(Form->miInsert);
  Store({{"KatNr", "D"}, {"Name", "Fuenf"}});
  Fill({{"KatNr", "D"}});
  Aendern("Kat", 2, {{"StartZ11", 2 * ZeitStunde}}); // put off while the next one was awaited
  Store({{"Name", "Sechs"}});
  Script.Expect("ohne Startzeit", mrYes);
  Store({{"KatNr", "D"}, {"KatNr", "H"}, {"Name", "Sieben"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "Start1"}).section("; ", 6), "Fuenf,360000; Sechs,720000; Sieben,");
}

TEST_F(MeldeFensterTest, TheDeskOffersNoMassStartThatWasPutOffByHand)
{
  MakeEvent();
  Aendern("Kat", 2, {{"StartZ11", ZeitStunde}, {"StartInt1", 0}});
  Open("TTolvaMldDirektForm");
  for (int nr = 1; nr <= 6; ++nr) {
    Teiln("Eva Ott", 2, 1, {{"StartNr", 10 + nr}, {"Start1", 2 * ZeitStunde}});
    Fill({{"KatNr", "H"}, {"Name", "Neu"}});
    Fill({{"KatNr", "D"}, {"Name", "Neu"}});
    EXPECT_EQ(Cell("Start1"), nr < 6 ? "11:00:00" : "") << "a few may just be late";
  }
  Aendern("Kat", Kat("Klein"), {{"StartZ11", ZeitStunde}, {"StartInt1", 0}});
  Fill({{"KatNr", "Klein"}, {"Name", "Neu"}});
  EXPECT_EQ(Cell("Start1"), "") << "the other classes tell it";
  Ctl<QCheckBox>("fld_MldCalcStart")->setChecked(true);
  Script.Expect("Es konnte keine Startzeit berechnet werden.");
  Store({{"KatNr", "D"}, {"Name", "Neu"}});
  EXPECT_EQ(Anzahl("Teiln"), 8);
}

TEST_F(MeldeFensterTest, AtTheDeskTheClassTellsTheSexUntilItIsTyped)
{
  MakeEvent();
  Aendern("Kat", 1, {{"Maennlich", true}});
  Aendern("Kat", 2, {{"Maennlich", false}});
  Open("TTolvaMldDirektForm");
  Store({{"KatNr", "D"}, {"Name", "Eins"}});
  Store({{"KatNr", "H"}, {"Name", "Zwei"}});
  Fill({{"Maennlich", "W"}, {"KatNr", "D"}});
  Store({{"KatNr", "H"}, {"Name", "Drei"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "Maennlich"}).section("; ", 2), "Eins,false; Zwei,true; Drei,false");
}

TEST_F(MeldeFensterTest, AnUnknownClubBecomesANewOneAndEscapeTakesOnlyItsNameBack)
{
  MakeEvent();
  Open("TTolvaMldDirektForm");
  Store({{"KatNr", "H"}, {"Name", "Eins"}, {"ClubNr", "Alm"}});
  EXPECT_EQ(Refusal(), "ClubNr: Verein unbekannt");
  Escape();
  EXPECT_EQ(Cell("Name") + Cell("ClubNr"), "Eins");
  Fill({{"ClubNr", "Alm"}});
  Key(Qt::Key_F6);
  TakePicture(*Form, "mld_verein_unbekannt");
  EXPECT_EQ(QApplication::focusWidget(), Ctl<QWidget>("fld_ClubOrt"));
  Enter();
  Fill({{"Name", "Zwei"}, {"ClubNr", "Dal"}});
  Click(Ctl("btn_ClubNeu"));
  Enter();
  EXPECT_EQ(Dump("Club", {"Ort"}), "Lund; Alm; Dal");
  EXPECT_EQ(Dump("Teiln", {"Name", "ClubNr"}).section("; ", 2), "Eins,2; Zwei,3");
}

TEST_F(MeldeFensterTest, AtTheDeskTheCardMayComeFirstAndGiveWayToAnother)
{
  MakeEvent();
  TSimStation station;
  Open("TTolvaMldDirektForm");
  Click(Ctl("CSLed"));
  TakeBeeps();
  for (const char *card : {"8000001", "8000002"})
    ASSERT_TRUE(station.Read(card));
  EXPECT_EQ(TakeBeeps().size(), 0);
  EXPECT_EQ(Refusal(), "KatNr: ");
  Store({{"KatNr", "H"}, {"Name", "Eins"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1"}).section("; ", 2), "Eins,8000002");

  // The next one in the queue cannot wait, and puts his card in before Enter.
  ASSERT_TRUE(station.Read("8000003"));
  Fill({{"Name", "Zwei"}});
  for (int i = 0; i < 2; ++i) {
    Script.Expect("Die Chipnummer wird geaendert.", mrNo);
    ASSERT_TRUE(station.Read("8000004"));
    ASSERT_TRUE(RunUntil([&] { return Script.Failures().isEmpty(); }));
    EXPECT_EQ(Cell("ChipNr1"), "8000003");
  }
  Enter();
  Fill({{"Name", "Drei"}, {"ChipNr1", "8000009"}}); // typed, not read
  ASSERT_TRUE(station.Read("8000004"));
  ASSERT_TRUE(RunUntil([this] { return Anzahl("Teiln") == 5; }));
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1"}).section("; ", 3), "Zwei,8000003; Drei,8000004");
}

TEST_F(MeldeFensterTest, AtTheDeskACardWaitsUntilTheNameIsTyped)
{
  MakeEvent();
  TSimStation station;
  Open("TTolvaMldDirektForm");
  Click(Ctl("CSLed"));
  const auto tippe = [&](const QString &name, const QString &card) {
    Fill({{"Name", name.left(2)}});
    station.Insert(card);
    ASSERT_TRUE(RunUntil([&] {
      Key(Qt::Key_End); // he is still at it
      return station.IsAcknowledged();
    }));
    station.Remove();
    EXPECT_EQ(Cell("ChipNr1"), card);
    TypeText(name.mid(2));
  };
  Fill({{"KatNr", "H"}});
  tippe("Eins", "8000001");
  EXPECT_EQ(Anzahl("Teiln"), 2);
  ASSERT_TRUE(RunUntil([this] { return Anzahl("Teiln") == 3; }));
  tippe("Zwei", "8000002");
  ASSERT_TRUE(station.Read("8000003"));
  Store({{"Name", "Drei"}});
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1"}).section("; ", 2), "Eins,8000001; Zwei,8000002; Drei,8000003");
}

TEST_F(MeldeFensterTest, AtTheDeskACardFindsItsRunnerAndAnEmitCardCountsOnce)
{
  MakeEvent();
  MakeArchiv();
  WKDaten->ChipSystem = 0;
  WKDaten->WriteWKCfg();
  AppCfg->MldAutoArchiv = AppCfg->MldArchivChipNr = AppCfg->MldNAmeVomChip = true;
  AppCfg->emitLeseGeraet = emMTR; // it hands on every reading of a card
  TSimStation station(TSimStation::EmitMTR);
  Open("TTolvaMldDirektForm");
  EXPECT_FALSE(Ctl("fld_MldNameVomChip")->isChecked() || Ctl("fld_MldNameVomChip")->isEnabled());
  Click(Ctl("CSLed"));
  const auto liest = [&] {
    station.Read("214807 31@10:05:00");
    return RunUntil([this] { return Cell("ChipNr1") == "214807"; });
  };
  ASSERT_TRUE(liest());
  Escape(); // and begins again
  Key(Qt::Key_Insert);
  ASSERT_TRUE(liest());
  EXPECT_EQ(Cell("Name") + " " + Cell("KatNr"), "Lind D12");
  EXPECT_TRUE(Refusal().endsWith(": ")) << Refusal();
  Enter();
  Fill({{"Name", "Zwei"}});
  for (const char *card : {"214807 31@10:05:00", "214808 31@10:05:00"}) {
    station.Read(card);
    QTest::qWait(50); // only the last of the cards that wait is taken
  }
  ASSERT_TRUE(RunUntil([this] { return Anzahl("Teiln") == 4; }));
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1"}).section("; ", 2), "Lind,214807; Zwei,214808");

  station.Read("214809 31@10:05:00");
  ASSERT_TRUE(RunUntil([this] { return Cell("ChipNr1") == "214809"; }));
  Fill({{"Name", "Drei"}});
  Script.Expect("Die Chipnummer wird geaendert.", mrNo);
  station.Read("214810 31@10:05:00"); // of the next one, who can put it in again
  ASSERT_TRUE(RunUntil([&] { return Script.Failures().isEmpty(); }));
  Enter();
  station.Read("214810 31@10:05:00");
  EXPECT_TRUE(RunUntil([this] { return Cell("ChipNr1") == "214810"; }));
  EXPECT_EQ(Dump("Teiln", {"Name", "ChipNr1"}).section("; ", 4), "Drei,214809");

  Escape();
  for (const Qt::Key danach : {Qt::Key_Escape, Qt::Key_Return, Qt::Key_Any}) { // neither does it stay with another one
    ClickCell(View(), 0, "Name");
    const bool nimmt = danach == Qt::Key_Any;
    Script.Expect("vorhandene Meldung aendern", mrYes).Expect("Die Chipnummer wird geaendert.", nimmt ? mrYes : mrNo);
    station.Read("214811 31@10:05:00");
    ASSERT_TRUE(RunUntil([&] { return Script.Failures().isEmpty(); }));
    if (!nimmt)
      Key(danach);
  }
  EXPECT_TRUE(Dump("Teiln", {"ChipNr1"}).contains("214811"));
}

TEST_F(MeldeFensterTest, InTheFourthLanguageYouthsPayTheSecondFee)
{
  MakeEvent();
  QFile sprachen(Folder() + "/Vier.MLF");
  ASSERT_TRUE(sprachen.open(QIODevice::WriteOnly));
  sprachen.write("Native¦Deutsch¦English¦Svenska¦\n");
  sprachen.close();
  TMLTranslator translator(nullptr, {}, sprachen.fileName());
  translator.SetLanguage(4);
  Open("TTolvaMldDirektForm");
  const struct {
    QString Kat;
    int Alter;
    QString Startgeld;
  } cases[] = {{"H", 16, "15,00"}, {"H", 17, "20,00"}, {"H", 12, "15,00"}, {"D", 12, "8,00"}};
  for (const auto &each : cases) {
    Fill({{"KatNr", each.Kat}, {"Jgg", QString::number(QDate::currentDate().year() - each.Alter) + "\t"}});
    EXPECT_EQ(Cell("IstStartgeld"), each.Startgeld) << each.Alter;
  }
}

// --- two computers

TEST_F(MeldeFensterTest, ANumberThatIsTakenAfterTheCheckIsStillRefused)
{
  MakeEvent();
  Open();
  TTable &teiln = *View()->Table();
  teiln.BeforePost = [this, pruefen = teiln.BeforePost] {
    pruefen();
    Teiln("Am Nachbartisch", 1, 1, {{"StartNr", 3}});
  };
  Menu("miMldDetails");
  Key(Qt::Key_Insert);
  Fill({{"Start1", "10:00:00"}, {"Name", "Neu"}});
  NeuesTeam("Rot");
  Enter();
  EXPECT_EQ(Refusal(), "StartNr: Startnummer schon vorhanden");
  EXPECT_EQ(Anzahl("Team"), 0);
  Store({{"StartNr", "4"}});
  EXPECT_EQ(Dump("Team"), "1,Rot,5,1");
}

// Enters somebody of a new club.
const TProcessStep Nachbartisch("Nachbartisch", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const int club = TWKCursor("Club").Add({{"ClubNr", arguments[2].size()}, {"Ort", arguments[2]}});
  TWKCursor("Teiln").Add({{"Name", "Ott"}, {"KatNr", 1}, {"ClubNr", club}});
  WKDaten.reset();
  return 0;
});

TEST_F(MeldeFensterTest, ANewClubOfTheNextTableIsKnownHereToo)
{
  MakeEvent();
  Open("TTolvaMldDirektForm");
  const auto meldeNebenan = [&](const QString &club) {
    const auto other = TProcessStep::Start("Nachbartisch", {EventFolder(), Folder("Zweiter"), club});
    return other->waitForFinished(-1);
  };
  ASSERT_TRUE(meldeNebenan("Dal"));
  Store({{"KatNr", "H"}, {"Name", "Eins"}, {"ClubNr", "Dal"}});
  ASSERT_TRUE(meldeNebenan("Almtal"));
  Store({{"Name", "Zwei"}});
  EXPECT_EQ(ShownTexts(View(), "ClubNr").trimmed(), "Dal Dal Almtal Dal Dal"); // with the one that is waiting
}

constexpr int JeComputer = 15;

void MeldeViele(TMeldeKeys &user, const QString &name)
{
  for (int nr = 0; nr < JeComputer; ++nr)
    user.Store({{"KatNr", "H"}, {"Name", name + QString::number(nr)}});
  user.Escape();
}

const TProcessStep ZweiterTisch("Zweiter Tisch", [](const QStringList &arguments) {
  const auto tell = [](const char *what) {
    puts(what);
    fflush(stdout);
    getchar();
  };
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  TMessageScript script;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TMeldeKeys user;
  user.Open("TTolvaMldDirektForm");
  tell("open");
  MeldeViele(user, "B");
  CloseWindow(user.Form);
  user.Open();
  user.GoToRow("Berg");
  user.Fill({{"Vorname", "Bruno"}, {"Jgg", "1990"}});
  tell("editing");
  script.Expect("inzwischen eingetragen:\r\nChipnr: 99\r\nVorname: Bert\r\nTrotzdem", mrYes);
  user.Enter();
  user.Fill({{"Name", "Bergman"}});
  tell("editing again");
  script.Expect("inzwischen eingetragen:\r\nStart: 10:30:00\r\nDas bleibt");
  user.Enter();
  CloseWindow(user.Form);
  WKDaten.reset();
  puts(qPrintable(script.Failures().join('\n')));
  return 0;
});

TEST_F(MeldeFensterTest, TwoComputersEnterAtOnceAndChangeTheSameRunner)
{
  MakeEvent();
  Open("TTolvaMldDirektForm");
  const auto other = TProcessStep::Start("Zweiter Tisch", {EventFolder(), Folder("Zweiter")});
  const auto hear = [&] { // the line may have come while this window's events ran
    RunUntil([&] { return other->canReadLine() || other->state() == QProcess::NotRunning; }, 60'000);
    return QString::fromUtf8(other->readLine());
  };
  ASSERT_EQ(hear(), "open\n");
  other->write("\n");
  other->waitForBytesWritten();
  MeldeViele(*this, "A");
  ASSERT_TRUE(CloseWindow(Form));
  ASSERT_EQ(hear(), "editing\n");
  Open();
  GoToRow("Berg");
  Store({{"ChipNr1", "99"}, {"Vorname", "Bert"}});
  other->write("\n");
  ASSERT_EQ(hear(), "editing again\n");
  Key(Qt::Key_F5);
  Store({{"Start1", "10:30:00"}});
  other->write("\n");
  ASSERT_TRUE(other->waitForFinished(-1));
  EXPECT_EQ(QString::fromUtf8(other->readAll()), "\n");

  for (const QString field : {"IdNr", "StartNr", "Name"}) {
    const QStringList werte = Dump("Teiln", {field}).split("; ");
    EXPECT_EQ(QSet(werte.begin(), werte.end()).size(), 2 + 2 * JeComputer) << field;
  }
  EXPECT_EQ(Dump("Teiln", {"Name", "Vorname", "Jgg", "ChipNr1", "Start1"}).section("; ", 0, 0),
            "Bergman,Bruno,1990,99,180000");
}

// --- several stages

class MeldeFensterMTTest : public TMeldungenTest
{
public:
  MeldeFensterMTTest()
      : TMeldungenTest(3)
  {
  }
};

TEST_F(MeldeFensterMTTest, CardsFollowTheStagesThatARunnerEntered)
{
  Kat("H21", {{"Startgeld", 20}, {"StartgeldEt", 8}});
  Teiln("Bo Berg", 1, {}, {{"StartNr", 1}, {"Start1", 0}, {"MldKen2", false}, {"ChipNr2", 5}, {"IstStartgeld", 16}});
  Open("TZRMldTeilnehmerMTForm");
  Script.Expect("ohne Startzeit", mrYes);
  Store({{"ChipNr1", "123"}});
  EXPECT_EQ(Dump("Teiln", {"ChipNr1", "ChipNr2", "ChipNr3"}), "123,,123");
  TakePicture(*Form, "mld_etappen");

  Key(Qt::Key_Insert);
  GoTo("MldKen3");
  Key(Qt::Key_Space);
  EXPECT_EQ(Cell("IstStartgeld"), "16,00");
  Escape();

  Ctl("fld_MldEOD")->click();
  Form->fld_Etappe->stepUp();
  Key(Qt::Key_Insert);
  Store({{"Start2", "10:00:00"}, {"ChipNr2", "7"}, {"Name", "Ek"}});
  Escape();
  EXPECT_EQ(Dump("Teiln", {"MldKen1", "MldKen2", "IstStartgeld"}), "true,false,16; false,true,8");

  GoToRow("Berg");
  for (const char *chip : {"Chip1", "Chip3"})
    Neu(chip, {{"IdNr", 1}, {"TbNr", 1}});
  Script.Expect("wirklich loeschen?", mrYes).Expect("Stempeldaten", mrYes);
  Key(Qt::Key_Delete, Qt::ControlModifier);
  EXPECT_EQ(Anzahl("Chip1") + Anzahl("Chip3"), 0);
}

// --- the small windows

TEST_F(MeldeFensterTest, EliteClassesNeedALimitAndAnotherClass)
{
  MakeEvent();
  Teiln("Ida Lind", 2, 1, {{"MldKatNr", 1}});
  Teiln("X Vakant", 1, 0);
  const auto form = OpenWindow("TZRMldEliteForm");
  TGridView *view = Control<TGridView>(*form, "tvWorkGridDB");
  view->FocusColumn("Num3");
  TypeText("H\r\r");
  EXPECT_EQ(view->FocusedColumn()->Name(), "KatAnzTeiln1");
  TypeText("1\r");
  EXPECT_EQ(view->FocusedColumn()->Name(), "Num3");
  TypeText("D\r\r");
  EXPECT_EQ(ShownTexts(view, "Anz"), "2/1 1/0");
  TakePicture(*form, "mld_elite");
  auto *typen = Control<TVNCheckCombobox>(*form, "fld_KatTyp");
  typen->SetChecked(0, false);
  typen->SetChecked(3, true);
  ASSERT_TRUE(CloseWindow(form));
  EXPECT_EQ(ShownTexts(Control<TGridView>(*OpenWindow("TZRMldEliteForm"), "tvWorkGridDB"), "KatKurz"), "D12");
}

TEST_F(MeldeFensterTest, FeeSettingsRefuseAnEmptyField)
{
  OnNextDialog([](QWidget &dialog) {
    Control<TVNCurrencyEdit>(dialog, "fld_MietChipPreis")->SetValue(2.5);
    Control<QLineEdit>(dialog, "fld_SGName2")->clear();
    Click(Control<QWidget>(dialog, "btn_OK"));
    TypeText("Essen\t7,5");
    TakePicture(dialog, "mld_gebuehren");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  EXPECT_EQ(CreateDlgByName("TOLMldStgCfgForm", nullptr)->ShowModal(), mrOk);
  EXPECT_EQ(Dump("WKCfg", {"WKMietChipPreis", "WKSondergeldName2", "WKSondergeldPreis2"}), "2.5,Essen,7.5");
}

} // namespace
