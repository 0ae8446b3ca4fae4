#include "chipreading/ZielTest.h"
#include "chipreading/windows/AuslesungPanel.h"
#include "chipreading/windows/TolvaZielChipsAuswertenForm.h"
#include "foundation/messages/MessageDlg.h"
#include "kit/DemoTest.h"
#include "kit/GridKit.h"
#include "kit/PdfKit.h"
#include "kit/WindowKit.h"
#include "platform/canvas/Printers.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ZeitenDerLinie.h"

namespace {

class AuswertenTest : public TDemoTest
{
protected:
  void SetUp() override
  {
    TDemoTest::SetUp();
    Posten(1, {{201, 10}, {202, 20}, {203, 40}});
    Offen = Kat("Offen", {{"BahnNr1", Bahn("Drei", {201, 202, 203})}, {"EmitStartpunchKat1", true}});
    Anna = Teiln("Anna Aaberg", Offen, 1, {{"ChipNr1", 4711}});
    Otto = Teiln("Otto Aachen", Offen, 1, {{"ChipNr1", 4712}, {"Start1", 0}, {"NCKen1", ncNichtAngetreten}});
    TChipOptions &options = WKDaten->EtappeChipOptions[1];
    options.PunchStartzeit = options.PunchZielzeit = true;
    WKDaten->WriteWKCfg();
    Lesen(Anna, "201@0:10:00 203@0:30:00");
  }

  // From 10:05 to 10:45, both punched.
  static void Lesen(int idNr, const QString &stempel, int chipNr = 4711)
  {
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TScoreAuswertung auswertung(1);
    TChipSatz &satz = auswertung.Satz;
    satz.ChipVersion = 8;
    satz.ChipNr = chipNr;
    satz.LeseZeit = QDateTime(QDate(2026, 5, 9), QTime(10, 46));
    satz.StartStempel.CodeZeit = Zeit("0:05:00");
    satz.ZielStempel.CodeZeit = Zeit("0:45:00");
    satz.Stempel = Stempel(stempel);
    auswertung.StoreSatz(teiln);
  }

  void Open(int idNr)
  {
    Form = OpenWindow<TTolvaZielChipsAuswertenForm>();
    Teilnehmer = Form->WorkGrid->ActiveView();
    Stempels = Control<TGridView>(*Form, "tvStempel");
    ClickCell(Teilnehmer, Row(idNr), "Name");
    QTest::qWait(1);
  }
  int Row(int idNr) const
  {
    const int row = Teilnehmer->FindRow("IdNr", idNr);
    Teilnehmer->CentreRow(row);
    return row;
  }
  void Type(TGridView *view, int row, const char *column, const QString &text)
  {
    view->setFocus();
    view->FocusCell(row, column);
    TypeText(text);
  }
  QString Ergebnis() const { return Control<QLabel>(*Form, "stf_Ergebnis")->text(); }
  static TChipSatz Gespeichert(int idNr)
  {
    TEtappenTabellen tabellen(1);
    TChipSatz satz(TChipSatzCfg(1), idNr);
    satz.ReadFromDB(tabellen.ChipDB);
    return satz;
  }

  int Offen = 0, Anna = 0, Otto = 0;
  QPointer<TTolvaZielChipsAuswertenForm> Form;
  TGridView *Teilnehmer = nullptr, *Stempels = nullptr;
};

// Most are back in the last minutes of the limit, when the clock is a little before their start.
TEST_F(AuswertenTest, ATypedFinishAfterAlmost24HoursIsThatOfTheNextDay)
{
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  WKDaten->WriteWKCfg();
  Lesen(Anna, "201@0:10:00 203@23:30:00");
  Open(Anna);
  Type(Teilnehmer, Row(Anna), "Ziel#", "10:02:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Teiln", Anna, "Ziel1"), Zeit("24:02:00"));
}

TEST_F(AuswertenTest, PunchesAreStoredByEnterAndTakenBackByEscape)
{
  Open(Anna);
  EXPECT_EQ(ShownTexts(Stempels, "CodeNr"), "201 203 202");
  EXPECT_EQ(Ergebnis(), "50");
  Type(Stempels, 0, "ChipStempel", "");
  PressKey(Qt::Key_Delete, Qt::ControlModifier);
  ClickCell(Teilnehmer, Row(Otto), "Name"); // refused
  EXPECT_EQ(Teilnehmer->FocusedRow(), Row(Anna));
  PressKey(Qt::Key_Escape);
  EXPECT_TRUE(Stempels->Value(0, "Gestempelt").toBool());
  EXPECT_FALSE(Gespeichert(Anna).ManuellZeit.IsValid());

  Type(Stempels, 2, "ChipStempel", "10:20:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Ergebnis(), "70");
  EXPECT_EQ(Gespeichert(Anna).Stempel, Stempel("201@0:10:00 202@0:20:00 203@0:30:00"));
  EXPECT_TRUE(Gespeichert(Anna).ManuellZeit.IsValid());
  PressKey(Qt::Key_Delete, Qt::ControlModifier); // still in the last row
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Teilnehmer->Text(Row(Anna), "Ergebnis"), "30");

  ClickCell(Teilnehmer, Row(9), "Name");
  TakePicture(*Form, "auswerten");
}

// Unticks or ticks the first punch of the runner, at another computer.
const TProcessStep Ankreuzen("Ankreuzen", [](const QStringList &arguments) {
  struct TZweiter : AuswertenTest { // with folders of its own
    void TestBody() override {}
    void Run(int idNr)
    {
      Open(idNr);
      ClickCell(Stempels, 0, "Gestempelt");
      PressKey(Qt::Key_Return);
    }
  } computer;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  computer.Run(arguments[1].toInt());
  DeleteOpenWindows();
  WKDaten.reset();
  return 0;
});

TEST_F(AuswertenTest, APunchThatIsTickedAgainIsThatOfTheCard)
{
  const int eva = Teiln("Eva Lang", Offen, 1), udo = Teiln("Udo Kurz", Offen, 1);
  Team("Duo", Offen, {eva, udo});
  WKDaten->MAxTeamStempelDiff = Zeit("2:00");
  WKDaten->WriteWKCfg();
  const QString verkehrt = "202@0:20:00 201@0:10:00 203@0:30:00"; // the clock of a control was wrong
  Lesen(Anna, verkehrt);
  Lesen(eva, verkehrt);
  Lesen(udo, "202@0:28:00 201@0:10:00 203@0:31:00");
  const auto amAnderen = [](int idNr) {
    const auto process = TProcessStep::Start("Ankreuzen", {WKDaten->aktWKVerz, QString::number(idNr)});
    EXPECT_TRUE(process->waitForFinished(-1));
    EXPECT_EQ(process->exitCode(), 0);
  };
  for (const auto &[idNr, punkte, ohne] : {std::tuple(Anna, "70", "50"), {eva, "50", "50"}}) {
    const TTeilnStempelList vorher = Gespeichert(idNr).Stempel;
    Open(idNr);
    EXPECT_EQ(Ergebnis(), punkte);
    ClickCell(Stempels, 0, "Gestempelt");
    PressKey(Qt::Key_Return);
    EXPECT_EQ(Ergebnis(), ohne);
    EXPECT_EQ(Gespeichert(idNr).Stempel, vorher.mid(1));
    EXPECT_EQ(ShownTexts(Stempels, "ChipStempel"), "10:20:00 10:10:00 10:30:00");
    EXPECT_TRUE(CloseWindow(Form));
    amAnderen(idNr);
    EXPECT_EQ(Gespeichert(idNr).Stempel, vorher);
    Open(idNr);
    EXPECT_EQ(Ergebnis(), punkte);
    EXPECT_TRUE(CloseWindow(Form));
  }

  amAnderen(Anna);
  const TLesung nochmal =
      SpeichereKarte(SIKarte("4711 start@10:05:00 202@10:20:00 201@10:10:00 203@10:30:00 finish@10:45:00"), 1);
  EXPECT_EQ(std::pair(nochmal.Ablage, nochmal.IdNr), std::pair(TLesung::Gefunden, Anna)); // it is no other run
  {
    TZuordnung zuordnung(1); // what was taken away follows the read-out and the zero time
    zuordnung.Zuordnen(Anna, Otto);
    zuordnung.Commit();
  }
  WKDaten->EtappeNullZeit[1] -= Zeit("0:10:00");
  WKDaten->WriteWKCfg();
  amAnderen(Otto);
  EXPECT_EQ(Gespeichert(Otto).Stempel, Stempel("202@0:30:00 201@0:20:00 203@0:40:00"));
}

TEST_F(AuswertenTest, TypedTimesReplaceThePunchesOfTheCard)
{
  Open(Anna);
  Type(Teilnehmer, Row(Anna), "Ziel#", "10:04:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(MarkCount(Teilnehmer), 1);
  Type(Teilnehmer, Row(Anna), "Start#", "10:02:00");
  Type(Teilnehmer, Row(Anna), "Ziel#", "10:50:00");
  Type(Teilnehmer, Row(Anna), "StrafZeit#", "0:03:00");
  Type(Teilnehmer, Row(Anna), "XtraPunkte#", "-5");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Teiln", Anna, "Zeit1"), Zeit("0:51:00"));
  EXPECT_EQ(Ergebnis(), "45");
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(Wert("Teiln", Anna, "Start1"), Zeit("0:02:00"));
  EXPECT_EQ(Wert("Teiln", Anna, "Ziel1"), Zeit("0:50:00"));

  Aendern("Teiln", Anna, {{"Start1", Zeit("0:55:00")}, {"Zeit1", 0}}); // no list ranks her now
  EXPECT_EQ(Teilnehmer->Text(Row(Anna), "Ergebnis"), "ZeitUeb");
}

TEST_F(AuswertenTest, ATypedStartBringsTheFinishThatWasRefusedWithoutIt)
{
  Aendern("Teiln", Otto, {{"StartNr", 77}, {"Start1", KeineZeit}, {"Ziel1", KeineZeit}});
  Neu("FinishLog1", {{"StartNr", 77}, {"ZTyp", 1}, {"Zeit", Zeit("0:50:00")}, {"FCode", zfZielVorStart}});
  Open(Otto);
  Type(Teilnehmer, Row(Otto), "Start#", "10:10:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Teiln", Otto, "Zeit1"), Zeit("0:40:00"));
}

TEST_F(AuswertenTest, AReadOutIsTypedInAndDeleted)
{
  Aendern("Teiln", Otto, {{"ChipNr1", {}}});
  Open(Otto);
  EXPECT_FALSE(Form->miDelete->isEnabled());
  OnNextDialog([](QWidget &dialog) {
    TypeText("0");
    PressKey(Qt::Key_Return);
    EXPECT_TRUE(dialog.isVisible());
    Control<QComboBox>(dialog, "fld_CodeNr")->setCurrentText("202");
    TakePicture(dialog, "inscode");
    PressKey(Qt::Key_Return);
  });
  PressKey(Qt::Key_Insert);
  Activate(Form);
  TypeText("10:20:00");
  ClickCell(Stempels, 2, "Gestempelt"); // by the pin, without a time
  Type(Teilnehmer, Row(Otto), "Ziel#", "10:40:00");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Ergebnis(), "60");
  EXPECT_EQ(Gespeichert(Otto).Stempel, (TTeilnStempelList{{0, 202, Zeit("0:20:00")}, {0, 203, KeineZeit}}));
  EXPECT_EQ(Wert("Teiln", Otto, "Zeit1"), Zeit("0:40:00"));
  EXPECT_EQ(WKDaten->InsCodeList, "202");
  TEtappenTabellen tabellen(1);
  EXPECT_TRUE(IsChipDa(Otto, tabellen.ChipDB)); // though he has no chip number

  for (const int answer : {mrNo, mrYes}) {
    Script.Expect("wirklich loeschen", answer);
    PressKey(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(Gespeichert(Otto).Stempel.isEmpty(), answer == mrYes);
  }
  EXPECT_EQ(Wert("Teiln", Otto, "Ziel1"), KeineZeit);
  EXPECT_EQ(Ergebnis(), "");
}

TEST_F(AuswertenTest, ACardThatArrivesIsShownAndNeverOverwritten)
{
  Open(Anna);
  Lesen(Anna, "201 203 77");
  EXPECT_TRUE(QTest::qWaitFor([&] { return Stempels->RowCount() == 4; }, 60'000));
  ClickCell(Stempels, 0, "Gestempelt");
  Lesen(Anna, "201 203 77 202");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Gespeichert(Anna).Stempel.size(), 4);
  PressKey(Qt::Key_Escape);
  EXPECT_EQ(Ergebnis(), "70");
}

TEST_F(AuswertenTest, AReadOutGoesToAnotherRunnerWhoGetsHisSlip)
{
  Open(Anna);
  OnNextDialog([](QWidget &dialog) {
    TypeText("Aachen");
    Click(Control<QWidget>(dialog, "btn_OK"));
  });
  Click(Control<QWidget>(*Form, "miZuordnen"));
  EXPECT_EQ(Teilnehmer->FocusedRow(), Row(Otto));
  EXPECT_EQ(Wert("Teiln", Otto, "Zeit1"), Zeit("0:40:00"));
  EXPECT_EQ(Teilnehmer->Text(Row(Anna), "Ziel#"), "");

  UseFilePrinters(Folder("Jobs"), {"Bon"});
  OnNextDialog([](QWidget &dialog) { Click(Control<QWidget>(dialog, "btn_OK")); });
  Click(Control<QWidget>(*Form, "miSchnellwertung"));
  EXPECT_TRUE(PdfPages(JoinPath(Folder("Jobs"), "Bon_1.pdf")).value(0).contains("Otto Aachen"));
}

// Exchanges the read-outs of two runners, at another computer.
const TProcessStep Tauschen("Tauschen", [](const QStringList &arguments) {
  struct : AuswertenTest { // with folders of its own
    void TestBody() override {}
  } computer;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  {
    TZuordnung zuordnung(1);
    zuordnung.Tauschen(arguments[1].toInt(), arguments[2].toInt());
    zuordnung.Commit();
  }
  WKDaten.reset();
  return 0;
});

TEST_F(AuswertenTest, NobodyGetsACardThatTheWindowHasNotShown)
{
  const int eva = Teiln("Eva Lang", Offen, 1);
  Lesen(Otto, "202@0:20:00", 4712);
  Lesen(eva, "203@0:20:00", 4713);
  Open(Anna);
  const auto gibOtto = [this](const std::function<void()> &inzwischen) {
    OnNextDialog([=, this](QWidget &) {
      inzwischen();
      OnNextDialog([this](QWidget &konflikt) {
        Click(Control<QWidget>(konflikt, "fld_Tauschen"));
        Script.Expect("Daten wurden im Netzwerk geaendert");
        Click(Control<QWidget>(konflikt, "btn_OK"));
      });
      Keys("Aachen\n");
    });
    Click(Control<QWidget>(*Form, "miZuordnen"));
    Click(Form->miRefresh);
  };
  const auto karten = [&] {
    return QList{Gespeichert(Anna).ChipNr, Gespeichert(Otto).ChipNr, Gespeichert(eva).ChipNr};
  };
  const auto tauschen = [&](int von, int an) {
    const auto process =
        TProcessStep::Start("Tauschen", {WKDaten->aktWKVerz, QString::number(von), QString::number(an)});
    EXPECT_TRUE(process->waitForFinished(-1));
    EXPECT_EQ(process->exitCode(), 0);
  };
  tauschen(Anna, Otto); // as he is about to do
  gibOtto([] {});
  EXPECT_EQ(karten(), (QList{4712, 4711, 4713}));
  gibOtto([&] { tauschen(Otto, eva); });
  EXPECT_EQ(karten(), (QList{4712, 4713, 4711}));
  gibOtto([&] { tauschen(Anna, eva); });
  EXPECT_EQ(karten(), (QList{4711, 4713, 4712}));
  gibOtto([&] { Aendern("Teiln", Otto, {{"Name", "Neumann"}}); }); // somebody else has his place
  EXPECT_EQ(karten(), (QList{4711, 4713, 4712}));
}

TEST_F(AuswertenTest, TheTimesOfEveryKindOfCardSurviveACorrection)
{
  for (const int version : {EmitChip, 5, 8}) {
    TEtappenTabellen tabellen(1);
    TChipSatz satz(TChipSatzCfg(1), Anna);
    satz.ChipVersion = version;
    satz.ChipNr = 4711;
    satz.LeseZeit = QDateTime(QDate(2026, 5, 9), QTime(13, 0));
    satz.LastPostenStempel = {EmitLastCode, 0, Zeit("2:55:00")};
    satz.Stempel = Stempel("201@0:10:00 203@2:30:00");
    ASSERT_TRUE(satz.WriteToDB(tabellen.ChipDB, false));
    Open(Anna);
    Type(Stempels, 2, "ChipStempel", "12:20:00");
    Stempels->StoreCell();
    Type(Teilnehmer, Row(Anna), "Ziel#", QString("12:5%1:00").arg(version));
    PressKey(Qt::Key_Return);
    EXPECT_EQ(ShownTexts(Stempels, "ChipStempel"), "10:10:00 12:20:00 12:30:00") << version;
    EXPECT_EQ(Gespeichert(Anna).ZielStempel.CodeZeit, Zeit("2:50:00") + version * ZeitMinute);
    EXPECT_TRUE(CloseWindow(Form));
  }
}

TEST_F(AuswertenTest, ATeamHasTheStatusAndTheExtraPointsOfItsLeader)
{
  OpenDemo(Rogaine);
  Open(1);
  const int vorher = Ergebnis().toInt();
  Type(Teilnehmer, Row(2), "XtraPunkte#", "7");
  EXPECT_FALSE(Form->miPost->isEnabled());
  Type(Teilnehmer, Row(1), "XtraPunkte#", "7");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Teilnehmer->Text(Row(2), "Ergebnis").toInt(), vorher + 7);
  Script.Expect("fuer die ganze Mannschaft", mrYes);
  Type(Teilnehmer, Row(2), "NCKen#", "Disq");
  PressKey(Qt::Key_Return);
  PressKey(Qt::Key_Return); // the first one closed the list
  EXPECT_EQ(Ergebnis(), "Disqu");
  EXPECT_EQ(Wert("Teiln", 1, "NCKen1"), ncOK); // who may still be out
  EXPECT_EQ(Wert("Team", 1, "LeaderIdNr"), 2);
  EXPECT_EQ(Wert("Teiln", 2, "XtraPunkte1"), 7);
  TakePicture(*Form, "auswerten_team");
}

TEST_F(AuswertenTest, ATeamGoesOnWithoutAMemberWhoDidNotCome)
{
  const int eva = Teiln("Eva Lang", Offen, 1, {{"ChipNr1", 4713}}), udo = Teiln("Udo Kurz", Offen, 1);
  const int duo = Team("Duo", Offen, {udo, eva});
  Lesen(eva, "201@0:10:00 203@0:30:00");
  Open(eva);
  EXPECT_EQ(Ergebnis(), "0");
  Script.Expect("fuer die ganze Mannschaft", mrCancel).Expect("fuer die ganze Mannschaft", mrNo);
  Type(Teilnehmer, Row(udo), "NCKen#", "N Ang");
  for (int i = 0; i < 3; ++i)
    PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Teiln", udo, "NCKen1"), ncNichtAngetreten);
  EXPECT_TRUE(Wert("Teiln", udo, "TeamIdNr").isNull());
  EXPECT_EQ(Wert("Team", duo, "LeaderIdNr"), eva);
  ClickCell(Teilnehmer, Row(eva), "Name");
  EXPECT_TRUE(QTest::qWaitFor([&] { return Ergebnis() == "50"; }, 60'000)) << Ergebnis().toStdString();

  Script.Expect("wieder zur Mannschaft Duo", mrYes); // it was the wrong row
  Type(Teilnehmer, Row(udo), "NCKen#", "OK");
  for (int i = 0; i < 2; ++i)
    PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Teiln", udo, "TeamIdNr"), duo);
}

} // namespace
