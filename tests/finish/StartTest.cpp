// Who has started, and when: the memories of the stations, and a break at the start.
#include "chipdrivers/windows/OLChipSIStationenAuslesenForm.h"
#include "finish/NichtGestartete.h"
#include "finish/ZielTest.h"
#include "finish/lists/ZRRptZielStartBreakForm.h"
#include "finish/windows/ZRZielSIStationenAuswertenForm.h"
#include "foundation/controls/VNListbox.h"
#include "foundation/messages/MessageDlg.h"
#include "simulator/SimStation.h"

#include <csignal>

namespace {

class StartTest : public TZielTest
{
protected:
  using TZielTest::TZielTest;

  QString Starts()
  {
    QStringList starts;
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
      starts += teiln.Str("Name") + ' ' + TWKZeit(ZeitFeld(teiln, "Start1"), MMMSS).RptText() + ' ' +
                TWKZeit(ZeitFeld(teiln, "Zeit1"), MMMSS).RptText();
    return starts.replaceInStrings(QRegularExpression(" +$"), "").join(", ");
  }
};

TEST_F(StartTest, TheMemoriesOfStationsAreReadShownListedAndDeleted)
{
  enum { Pruefstation = 10, Startstation = 3 };
  Laeufer("Anna", {{"ChipNr1", 2000001}});
  Laeufer("Ben", {{"ChipNr1", 2000009}, {"ChipNrBck1", 2000002}});
  TSimStation station;
  const auto form = OpenWindow<TZRZielSIStationenAuswertenForm>();
  const auto read = [&](int code, int mode, const QStringList &cards) {
    station.PutControl(code, cards, mode);
    Click(form->miStempelLesen);
    Click(form->SIStationenLeseForm->btn_ReadStation);
    const QString text = form->SIStationenLeseForm->fld_Stationen->item(0)->text();
    EXPECT_TRUE(CloseWindow(form->SIStationenLeseForm));
    return text;
  };
  EXPECT_TRUE(
      read(11, Pruefstation,
           {"2000001 2026-04-25 11@10:04:00", "2000009 11@7:55:00", "2000001 11@10:04:00", "2000002 11@10:05:00"})
          .endsWith("4 Stempel, davon 2 neu, 2 von frueheren Wettkaempfen ausgelassen"));
  read(12, Startstation, {"2000001 12@10:06:00", "701 12@10:07:00"});

  const auto texte = [&](const QStringList &columns) {
    QStringList zeilen;
    for (int row = 0; row < form->WorkGrid->ActiveView()->RowCount(); ++row) {
      QStringList zellen;
      for (const QString &column : columns)
        zellen += form->WorkGrid->ActiveView()->Text(row, column);
      zeilen += zellen.join(' ').trimmed();
    }
    return zeilen.join(", ");
  };
  EXPECT_EQ(texte({"ChipStempelP", "WKZeit", "Name", "Kat"}),
            "11 10:04:00 Anna HE, 11 10:05:00 Ben HE, 12 10:06:00 Anna HE, 12 10:07:00 --- Chip nicht gefunden");
  WKDaten->EtappeNullZeit[1] += ZeitMinute;
  WKDaten->WriteWKCfg();
  Click(form->miRefresh);
  EXPECT_EQ(texte({"WKZeit"}), "10:04:00, 10:05:00, 10:06:00, 10:07:00");
  EXPECT_EQ(Wert("SIPunch1", 1, "WKZeit"), Zeit("0:03:00"));
  TakePicture(*form, "si-stationen");

  List = OpenList("TZRRptZielSIStationenForm");
  EXPECT_EQ(Zeilen({fidStempelCode, fidAnzahl, fidSIStation}), "11 2 500011, 12 2 500012");
  Picture("stationen");
  EXPECT_TRUE(LogText(List).contains("Anzahl SI-Stationen:  2/2")) << LogText(List);
  List = OpenList("TZRRptZielSIStationenStempelForm");
  EXPECT_EQ(Zeilen({fidStempelCode, fidStempel, fidNachname}), "11 10:04:00 Anna, 11 10:05:00 Ben, 12 10:06:00 Anna");
  Picture("stempel");

  Activate(form);
  Click(form->miStempelLoeschen);
  EXPECT_FALSE(form->miStempelLesen->isEnabled());
  Click(form->btn_StempelLoeschen); // nothing is marked
  EXPECT_EQ(Anzahl("SIPunch1"), 4);
  Click(form->btn_AuswUnbekannt);
  EXPECT_EQ(form->gb_Fkt->Caption(), "Stempel loeschen  1/4");
  TakePicture(*form, "si-stationen-loeschen");
  Click(form->btn_StempelLoeschen);
  form->WorkGrid->ActiveView()->FocusRow(0);
  Click(form->btn_AuswStation);
  Click(form->btn_StempelLoeschen);
  Click(form->btn_Cancel);
  EXPECT_EQ(texte({"ChipStempelP", "Name"}), "12 Anna");
  EXPECT_TRUE(form->miStempelLesen->isEnabled());
}

class StartEtappenTest : public StartTest
{
protected:
  StartEtappenTest()
      : StartTest(2)
  {
  }
};

TEST_F(StartEtappenTest, AStationBelongsToTheStageThatTheWindowShows)
{
  Laeufer("Anna", {{"ChipNr2", 2000001}, {"MldKen2", true}});
  TSimStation station;
  const auto form = OpenWindow<TZRZielSIStationenAuswertenForm>();
  Click(form->miStempelLesen);
  form->fld_Etappe->SetValue(2);
  station.PutControl(11, {"2000001 11@10:04:00", "2000001 2026-05-03 11@10:05:00"}, 10);
  Click(form->SIStationenLeseForm->btn_ReadStation);
  EXPECT_EQ(std::pair(Anzahl("SIPunch1"), Anzahl("SIPunch2")), std::pair(0, 1)); // the other one is of the first day
  WKDaten->LastWorkFormEtappe = 2;
  List = OpenList("TZRRptZielSIStationenStempelForm");
  EXPECT_EQ(Zeilen({fidStempel, fidNachname}), "10:05:00 Anna");

  List = OpenList("TZRRptZielSIStationenNotStartedForm");
  List->fld_Etappe->SetValue(2);
  EXPECT_TRUE(LogText(List).contains("Etappe wurde geaendert Etappe 2")) << LogText(List);
  Click(List->btn_Start);
  EXPECT_TRUE(LogText(List).contains("+++ Es wurden keine fehlenden Teilnehmer gefunden.")) << LogText(List);
}

const TProcessStep Gelesen("Gelesen", [](const QStringList &arguments) {
  struct TZweiter : TChipTest { // with folders of its own
    void TestBody() override {}
    using TChipTest::Auslesen;
  } computer;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  TZweiter::Auslesen(arguments[1].toInt(), "31 32");
  WKDaten.reset();
  return 0;
});

TEST_F(StartTest, WhoseCardIsReadWhileTheQuestionStandsIsNoNonStarter)
{
  const int anna = Laeufer("Anna"), ben = Laeufer("Ben");
  const TStartPruefung pruefung(1, GiltAlsStart, false);
  const QList<int> gefunden = pruefung.Find({anna, ben});
  EXPECT_EQ(gefunden, QList({anna, ben}));
  const auto andere = TProcessStep::Start("Gelesen", {WKDaten->aktWKVerz, QString::number(anna)});
  ASSERT_TRUE(andere->waitForFinished(-1));
  ASSERT_EQ(andere->exitCode(), 0);
  EXPECT_EQ(pruefung.Store(gefunden), 1);
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), int(ncOK));
  EXPECT_EQ(Wert("Teiln", ben, "NCKen1"), int(ncNichtAngetreten));
  EXPECT_EQ(TStartPruefung(1, GiltAlsStart, true).Store({anna, ben}), 1);
  EXPECT_EQ(Wert("Teiln", ben, "NCKen1"), int(ncOK));
}

// As one who did not start he would take away the result of the others.
TEST_F(StartTest, WhoseTeamHasStartedWithoutHimIsNamedAndKeepsHisStatus)
{
  const int da = ImZiel("Da", "31"), krank = Laeufer("Krank", {{"ChipNr1", 2000900}});
  const int nie[] = {Laeufer("Nie", {{"ChipNr1", 2000901}}), Laeufer("Auch nie", {{"ChipNr1", 2000902}})};
  Team("Halb", HE, {krank, da});
  Team("Keiner", HE, {nie[0], nie[1]});
  List = OpenList("TZRRptZielSIStationenNotStartedForm");
  Script.Expect("noch keine Stempel", mrYes);
  Click(List->btn_Start);
  EXPECT_EQ(Zeilen({fidNachname}), "Nie, Auch nie");
  EXPECT_TRUE(LogText(List).contains("\"Chips auswerten\": A Krank\n")) << LogText(List);
  EXPECT_EQ(Wert("Teiln", krank, "NCKen1"), int(ncOK));
  for (const int idNr : nie)
    EXPECT_EQ(Wert("Teiln", idNr, "NCKen1"), int(ncNichtAngetreten));
}

TEST_F(StartTest, AfterABreakLaterStartsMoveAndOnlyThose)
{
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->WriteWKCfg();
  const int de = Kat("DE", {{"Startbox1", 2}, {"BahnNr1", 1}}),
            offen = Kat("Offen", {{"EmitStartpunchKat1", true}, {"BahnNr1", 1}});
  const auto laeufer = [&](const QString &name, int katNr, const QString &start, const QString &ziel = {}) {
    const int idNr = Laeufer(name, {{"KatNr", katNr}, {"Start1", Zeit(start)}, {"OrgStart1", Zeit(start)}});
    if (!ziel.isEmpty()) {
      Aendern("Teiln", idNr, {{"Ziel1", Zeit(ziel)}, {"Zeit1", Zeit(ziel) - Zeit(start)}});
      Auslesen(idNr, "31@1:08:00");
    }
    return idNr;
  };
  laeufer("Vorher", HE, "0:29:00");
  const int ben = laeufer("Ben", HE, "0:30:00");
  laeufer("Dora", de, "0:31:00");
  laeufer("Getippt", HE, "0:40:00", "1:30:00");
  const int gestempelt = laeufer("Gestempelt", offen, "0:41:00", "1:30:00");
  ChangeChip(gestempelt, [](TChipSatz &satz) { satz.StartStempel = {1, 6, Zeit("0:41:00")}; });
  laeufer("Zu frueh", HE, "0:50:00", "1:09:00");
  laeufer("Offen", offen, "0:55:00");
  Auslesen(laeufer("Ausprobiert", HE, "0:56:00"), "");
  const QString vorher = Starts();

  const QPointer form = OpenWindow<TZRRptZielStartBreakForm>();
  const auto run = [&](bool auchImZiel) {
    form->fld_MoveFinishers->setChecked(auchImZiel);
    Script.Expect("Wollen Sie die Startzeiten wirklich aendern?", mrYes);
    Click(form->btn_Start);
  };
  Click(form->btn_Start);
  EXPECT_EQ(Starts(), vorher); // nothing is typed
  form->fld_MoveStartZ1->SetWert(Zeit("0:30:00"));
  form->fld_MoveDiff->SetWert(-Zeit("0:31:00"));
  Click(form->btn_Start);
  EXPECT_EQ(Starts(), vorher); // before the zero time
  form->fld_MoveDiff->SetWert(Zeit("0:20:00"));
  form->Startorte.fld_Startbox->SetChecked(0, false);
  form->Startorte.fld_Startbox->SetChecked(1, true);
  run(true);
  EXPECT_EQ(Starts(), "Vorher 29:00, Ben 50:00, Dora 31:00, Getippt 60:00 30:00, Gestempelt 41:00 49:00, "
                      "Zu frueh 70:00, Offen 75:00, Ausprobiert 76:00");
  EXPECT_EQ(Wert("Teiln", ben, "OrgStart1"), Zeit("0:50:00"));
  List = form;
  EXPECT_EQ(Zeilen({fidNachname, fidText}),
            "Ben OK, Getippt Zeit geaendert, Zu frueh Zeit geaendert   Zeitfehler   Stempelfehler, Offen OK, "
            "Ausprobiert OK");
  EXPECT_TRUE(LogText(List).contains("Startzeiten geaendert 5\nZeiten geaendert 2\nFehler Zeiten 1\nFehler Stempel 1"))
      << LogText(List);
  Picture("start-unterbrechung");
}

// Else a break that is taken back as the handbook says leaves him twenty minutes too fast.
TEST_F(StartTest, ABreakMovesThePlanAndNamesWhoIsBackAndKeepsHisStart)
{
  const int spaeter = Zeit("0:20:00");
  Aendern("Kat", HE, {{"StartZ11", Start}, {"StartInt1", ZeitMinute}});
  const int anna = Laeufer("Anna");
  const QPointer form = OpenWindow<TZRRptZielStartBreakForm>();
  const auto run = [&](int ab, int um, const QString &frage, int antwort) {
    form->fld_MoveStartZ1->SetWert(ab);
    form->fld_MoveDiff->SetWert(um);
    Script.Expect(frage, antwort);
    Click(form->btn_Start);
  };
  run(Start, spaeter, "Wollen Sie die Startzeiten wirklich aendern?", mrYes);
  EXPECT_EQ(Wert("Kat", HE, "StartZ11"), Start + spaeter); // for late entries
  Auslesen(anna, "31", Start + spaeter);
  run(Start + spaeter, -spaeter, "ihre Startzeit behalten: 1", mrNo);
  form->fld_MoveFinishers->setChecked(true);
  run(Start + spaeter, -spaeter, "Wollen Sie die Startzeiten wirklich aendern?", mrYes);
  EXPECT_EQ(std::pair(Wert("Kat", HE, "StartZ11").toInt(), Wert("Teiln", anna, "Start1").toInt()),
            std::pair(Start, Start));
}

TEST_F(StartTest, WhoWasTimedByRadioOrAtTheLineHasStartedAndKeepsHisTimeAfterABreak)
{
  const auto laeufer = [&](const QString &name, const QString &start) {
    return Laeufer(name, {{"Start1", Zeit(start)}, {"OrgStart1", Zeit("0:30:00")}});
  };
  const int funk = laeufer("Funk", "0:41:03"), amStart = laeufer("Am Start", "0:42:03");
  laeufer("Wartet", "0:30:00");
  Neu("SpPunch1", {{"TeilnIdNr", funk}, {"opTyp", int(opStart)}, {"WKZeit", Zeit("0:41:03")}});
  Neu("FinishLog1",
      {{"StartNr", Wert("Teiln", amStart, "StartNr")}, {"ZTyp", int(opStart)}, {"Zeit", Zeit("0:42:03") + 99}});
  VerschiebeStarts({1, Zeit("0:30:00"), Zeit("0:20:00"), true, [](const TTable &, TTable &) { return true; }});
  EXPECT_EQ(Starts(), "Funk 41:03, Am Start 42:03, Wartet 50:00");
}

TEST_F(StartTest, AFullDiskMovesNoStartAndTheLogSaysSo)
{
  for (int i = 0; i < 50; ++i)
    Laeufer("Anna");
  const QString vorher = Starts();
  const QPointer form = OpenWindow<TZRRptZielStartBreakForm>();
  form->fld_MoveStartZ1->SetWert(0);
  form->fld_MoveDiff->SetWert(Zeit("0:20:00"));
  Script.Expect("Wollen Sie die Startzeiten wirklich aendern?", mrYes).Expect("Datenbank");
  {
    const TFullDisk full;
    Click(form->btn_Start);
  }
  EXPECT_EQ(Starts(), vorher);
  EXPECT_TRUE(LogText(form).contains("*** Keine Startzeit wurde geaendert")) << LogText(form);
  EXPECT_TRUE(form->btn_Start->isEnabled());
}

const TProcessStep Verschieben("Verschieben", [](const QStringList &arguments) {
  struct TZweiter : TAppTest { // with folders of its own
    void TestBody() override {}
  } computer;
  const TTolvaAppCfg cfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  int bis = arguments[1].toInt();
  VerschiebeStarts({1, 0, ZeitMinute, false, [&](const TTable &, TTable &) { return --bis || std::raise(SIGKILL); }});
  std::_Exit(0);
  return 0;
});

TEST_F(StartTest, AProgramThatIsKilledHasMovedAllStartsOrNone)
{
  constexpr int Viele = 300;
  for (int i = 0; i < Viele; ++i)
    Laeufer("Anna");
  for (const int bis : {1, Viele / 2, Viele, Viele + 1}) { // the last one lives
    const auto process = TProcessStep::Start("Verschieben", {WKDaten->aktWKVerz, QString::number(bis)});
    ASSERT_TRUE(process->waitForFinished(-1));
    EXPECT_EQ(process->exitStatus() == QProcess::CrashExit, bis <= Viele) << bis;
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    QSet<int> starts;
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
      starts += teiln.Int("Start1");
    EXPECT_EQ(starts, QSet{bis <= Viele ? Start : Start + ZeitMinute}) << bis;
  }
}

} // namespace
