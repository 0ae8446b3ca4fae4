#include "chipdrivers/OnlineStempel.h"
#include "finish/NichtGestartete.h"
#include "finish/ZielTest.h"
#include "foundation/messages/MessageDlg.h"

namespace {

class FehlendeTest : public TZielTest
{
protected:
  // By surname or card: under which of the four headers behind the summary a line stands, from 1.
  QMap<QString, int> Teillisten() const
  {
    QStringList namen = ListText(List, {fidNachname}).split('\n'), chips = ListText(List, {fidChipNr}).split('\n');
    QMap<QString, int> listen;
    int liste = -1, zeile = 0;
    for (const QChar art : ListShape(List)) {
      liste += art == 'H';
      if (art != '1')
        continue;
      const QString name = liste == 4 ? chips[zeile] : namen[zeile];
      EXPECT_FALSE(listen.contains(name)) << name << " stands twice";
      listen[name] = liste;
      ++zeile;
    }
    return listen;
  }
};

TEST_F(FehlendeTest, NobodyWhoMayBeInTheForestIsLeftOut)
{
  enum { Nicht, Fehlt, OhneZeit, OhneChip, Fremd, Nie }; // the last one is missing until he is called a non-starter
  enum { Gelesen = 1, Startstation = 2, Pruefstation = 4, Funk = 8, ImTeam = 16, KeinChip = 32, AmStart = 64 };
  const TWerte zeit{{"Ziel1", Zeit("0:45:00")}, {"Zeit1", Zeit("0:40:00")}};
  const struct {
    QString Name;
    int Liste, Zeichen = 0;
    TWerte Werte = {};
  } faelle[] = {
      {"back", Nicht, Gelesen | Startstation, zeit},
      {"out", Nie},
      {"out without a start time or card", Nie, KeinChip, {{"Start1", KeineZeit}}},
      {"read without a finish", OhneZeit, Gelesen},
      {"timed by hand", OhneChip, 0, zeit},
      {"gave up, says a friend", OhneChip, 0, {{"NCKen1", ncAufgegeben}}},
      {"gave up and was read", Nicht, Gelesen, {{"NCKen1", ncAufgegeben}}},
      {"did not start", Nicht, 0, {{"NCKen1", ncNichtAngetreten}}},
      {"did not start, but punched the start", Fehlt, Startstation, {{"NCKen1", ncNichtAngetreten}}},
      {"did not start, but was on the radio", Fehlt, Funk, {{"NCKen1", ncNichtAngetreten}}},
      {"did not start, but punched the start with his second card", Fehlt, 0, {{"NCKen1", 1}, {"ChipNrBck1", 704}}},
      {"has started", Fehlt, Startstation},
      {"has checked", Fehlt, Pruefstation},
      {"punched a control", Fehlt, Funk},
      {"timed at the start", Fehlt, AmStart},
      {"did not start, his card came back with another", Nicht, Startstation, {{"NCKen1", 1}, {"ChipNr1", 2000001}}},
      {"leader, back", Nicht, ImTeam | Gelesen, zeit},
      {"member, out, whose team has started", Fehlt, ImTeam},
      {"member without a card, out", Fehlt, ImTeam | KeinChip},
      {"member without a card, timed", Nicht, ImTeam | KeinChip, zeit},
      {"member without a card, status of his team", OhneChip, ImTeam | KeinChip, {{"NCKen1", ncAufgegeben}}},
      {"on the day, without a club", Nie, 0, {{"ClubNr", {}}}},
      {"on the day, without a class", Nie, 0, {{"KatNr", {}}}},
      {"on the day, on a vacant place", Nie, KeinChip, {{"ClubNr", 0}}},
      {"vacant", Nicht, KeinChip, {{"ClubNr", 0}, {"Vorname", ""}, {"Name", "Vakant"}}},
      {"not entered", Nicht, 0, {{"MldKen1", false}}},
      {"not entered, but checked", Fehlt, Pruefstation, {{"MldKen1", false}}},
      {"reserve", Nicht, 0, {{"KatNr", ReserveKatNr}}},
      {"reserve that has started", Fehlt, Startstation, {{"KatNr", ReserveKatNr}}},
  };
  QList<int> team;
  for (const auto &fall : faelle) {
    const int chipNr = 2000001 + Anzahl("Teiln");
    const int idNr = Laeufer(QString::number(chipNr),
                             TWerte{{"ChipNr1", fall.Zeichen & KeinChip ? QVariant() : QVariant(chipNr)}} + fall.Werte);
    if (fall.Zeichen & Gelesen)
      Auslesen(idNr, "31");
    if (fall.Zeichen & (Startstation | Pruefstation))
      Station(Wert("Teiln", idNr, "ChipNr1").toInt(), fall.Zeichen & Startstation ? 3 : 10, "0:05:00");
    if (fall.Zeichen & Funk)
      Neu("SpPunch1", {{"TeilnIdNr", idNr}, {"opTyp", 0}, {"CodeNr", 32}, {"WKZeit", Zeit("0:20:00")}});
    if (fall.Zeichen & AmStart)
      Neu("FinishLog1", {{"StartNr", Wert("Teiln", idNr, "StartNr")}, {"ZTyp", int(opStart)}, {"Zeit", Start}});
    if (fall.Zeichen & ImTeam)
      team += idNr;
  }
  Team("Fuechse", HE, team);
  for (const auto &[chipNr, modeId] : {std::pair{701, 3}, {701, 3}, {702, 10}, {703, 7}, {704, 3}})
    Station(chipNr, modeId, "0:09:00");

  Open("TZRRptZielReportsPruefenForm");
  const QMap<QString, int> listen = Teillisten();
  for (int idNr = 0; const auto &fall : faelle)
    EXPECT_EQ(listen.value(Wert("Teiln", ++idNr, "Name").toString()), fall.Liste == Nie ? Fehlt : fall.Liste)
        << fall.Name;
  EXPECT_EQ(listen.keys(Fremd), QStringList({"701", "702"})); // a card that was only cleared has not started
  EXPECT_EQ(Zeilen({fidKatLang, fidAnzahl}, 2).section(", ", 1), "HE 24 14, Gesamt 26 16");
  EXPECT_TRUE(LogText(List).contains("### Funkstempels: 32 10:20:00"));
  EXPECT_FALSE(LogText(List).contains("keine Fehler"));

  Laeufer("entered meanwhile");
  Click(List->miRefresh);
  EXPECT_EQ(Teillisten().value("entered meanwhile"), Fehlt);

  List = OpenList("TZRRptZielSIStationenNotStartedForm");
  Script.Expect("gehoeren aber niemandem: 701 (10:09:00), 702 (10:09:00)", mrYes);
  Click(List->btn_Start);
  Picture("nicht-gestartete");
  Open("TZRRptZielReportsPruefenForm");
  const QMap<QString, int> danach = Teillisten();
  for (int idNr = 0; const auto &fall : faelle)
    EXPECT_EQ(danach.value(Wert("Teiln", ++idNr, "Name").toString()), fall.Liste == Nie ? Nicht : fall.Liste)
        << fall.Name;
}

TEST_F(FehlendeTest, AMemberWithoutACardIsWhereHisTeamIs)
{
  const int anna = Laeufer("Anna", {{"ChipNr1", 2000001}}),
            ben = Laeufer("Ben", {{"ChipNr1", {}}, {"NCKen1", int(ncNichtAngetreten)}});
  Team("Fuechse", HE, {anna, ben});
  Open("TZRRptZielReportsPruefenForm");
  EXPECT_EQ(Teillisten(), (QMap<QString, int>{{"Anna", 1}}));
  Station(2000001, 3, "0:05:00");
  Click(List->miRefresh);
  EXPECT_EQ(Teillisten(), (QMap<QString, int>{{"Anna", 1}, {"Ben", 1}}));

  List = OpenList("TZRRptZielSIStationenNotStartedForm");
  Click(List->btn_Start);
  EXPECT_TRUE(LogText(List).contains("+++ Es wurden keine fehlenden Teilnehmer gefunden.")) << LogText(List);
  EXPECT_EQ(Wert("Teiln", ben, "NCKen1"), int(ncOK));
}

TEST_F(FehlendeTest, WithoutAnyPunchNobodyIsCalledANonStarterByMistake)
{
  const int anna = Laeufer("Anna");
  Laeufer("Ben", {{"StartNr", 7}, {"NCKen1", int(ncAufgegeben)}});
  List = OpenList("TZRRptZielSIStationenNotStartedForm");
  Control<QLineEdit>(*List, "miSuchen")->setText("7");
  EXPECT_EQ(List->tvReportAuswahl->Text(List->tvReportAuswahl->FocusedRow(), "Name"), "Ben");
  Script.Expect("noch keine Stempel der gewaehlten Arten", mrNo);
  Click(List->btn_Start);
  EXPECT_TRUE(LogText(List).endsWith("+++ Aktion abgebrochen\n ")) << LogText(List);
  Script.Expect("noch keine Stempel der gewaehlten Arten", mrYes);
  Click(List->btn_Start);
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), int(ncNichtAngetreten));
  Script.Expect("werden wieder auf OK zurueckgesetzt", mrYes);
  Click(Control<QWidget>(*List, "btn_Undo"));
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), int(ncOK));
  for (const char *art : {"fld_CheckStempel", "fld_StartStempel"})
    Control<TVNCheckbox>(*List, art)->setChecked(false);
  Script.Expect("Keine Stempel ausgewaehlt");
  Click(List->btn_Start);
}

TEST_F(FehlendeTest, ACardIsOutWhenAStationHasSeenItSinceItWasBack)
{
  enum { Posten = 2, Startstation = 3 };
  ImZiel("Einmal", "31", {{"ChipNr1", 2000001}});
  ImZiel("Weitergegeben", "31", {{"ChipNr1", 2000002}});
  Laeufer("Wollte", {{"ChipNr1", 2000002}, {"NCKen1", ncNichtAngetreten}});
  Auslesen(Laeufer("Ausprobiert", {{"ChipNr1", 2000004}, {"KatNr", ReserveKatNr}}), "");
  Laeufer("Doch", {{"ChipNr1", 2000005}, {"NCKen1", ncNichtAngetreten}});
  Auslesen(Laeufer("Vorher gelesen"), "");
  ImZiel("Nichts gefunden", "");
  ImZiel("Voriger Lauf", "31", {{"Ziel1", Start - ZeitMinute}, {"Zeit1", -ZeitMinute}}); // not cleared, read too early
  for (const int chipNr : {2000001, 2000002, 2000004})
    Station(chipNr, Startstation, "0:05:00");
  Station(2000002, Startstation, "1:00:00");
  for (const int chipNr : {2000005, 701})
    Station(chipNr, Posten, "0:20:00");
  const int geloescht = Laeufer("Nur geloescht", {{"ChipNr1", 2000006}, {"NCKen1", ncNichtAngetreten}});
  Neu("SpPunch1", {{"TeilnIdNr", geloescht}, {"opTyp", int(opClear)}, {"WKZeit", Zeit("0:01:00")}});
  Station(702, Posten, -ZeitStunde); // who set the control
  const int pruefstation = ImZiel("Die Uhr ging vor", "31", {{"ChipNr1", 2000008}});
  Station(2000008, 10, "1:04:00"); // as his card has it
  ChangeChip(pruefstation, [](TChipSatz &satz) { satz.CHeckStempel = {1, -1, Zeit("1:04:00")}; });
  const int ohneNummer = ImZiel("Chip abgegeben", "31", {{"ChipNr1", {}}});
  Station(2000000 + ohneNummer, Startstation, "0:05:00");
  Open("TZRRptZielReportsPruefenForm");
  EXPECT_EQ(
      Teillisten(),
      (QMap<QString, int>{
          {"Ausprobiert", 1}, {"Doch", 1}, {"Vorher gelesen", 1}, {"Voriger Lauf", 2}, {"701", 4}, {"2000002", 4}}));
}

// A list has given their cards to others.
TEST_F(FehlendeTest, TheRunOfTheHeatBeforeMakesNoStarterOfWhoHasTheCardNow)
{
  const auto nachfolger = [this](const QString &name) {
    const int idNr = ImZiel("Voriger", "31"), chipNr = 2000000 + idNr;
    ChangeChip(idNr, [](TChipSatz &satz) { satz.StartStempel = {1, -1, Start}; });
    Station(chipNr, 3, Start);
    return Laeufer(name, {{"ChipNr1", chipNr}});
  };
  const int kamNicht = nachfolger("Kam nicht"), unterwegs = nachfolger("Unterwegs"),
            verliehen = nachfolger("Hat ihn verliehen");
  Station(Wert("Teiln", unterwegs, "ChipNr1").toInt(), 3, "1:00:00");
  Aendern("Teiln", verliehen - 1, {{"ChipNr1", Wert("Teiln", verliehen, "ChipNr1")}});
  EXPECT_EQ(TStartPruefung(1, GiltAlsStart, false).Find({kamNicht, unterwegs, verliehen}), QList{kamNicht});
}

TEST_F(FehlendeTest, StartAndFinishComeFromPunchesAndTheClockRunsForWhoIsOut)
{
  WKDaten->EtappeNullZeit[1] = (QTime::currentTime().addSecs(-2 * 3600).hour()) * ZeitStunde;
  WKDaten->WriteWKCfg();
  Laeufer("Start", {{"ChipNr1", 1}});
  Laeufer("Check", {{"ChipNr1", 2}});
  Laeufer("Clear", {{"ChipNr1", 3}, {"Start1", KeineZeit}});
  Laeufer("Ziel", {{"ChipNr1", 4}});
  Laeufer("Spaeter", {{"Start1", 9 * ZeitStunde}});
  Station(1, 3, "0:06:00");
  Station(2, 10, "0:03:00");
  Station(3, 7, "0:02:00");
  Station(4, 4, "0:50:00");
  Open("TZRRptZielReportsPruefenForm");
  List->fld_ZeitAbs->SetWKZeitAbs(false);
  Click(List->miRefresh);
  EXPECT_EQ(Zeilen({fidStartzeit, fidZielzeit}), "6:00#, 5:00, 2:00#, 5:00 50:00#, 9:00:00");
  EXPECT_EQ(Zeilen({fidZeit}).replace(QRegularExpression("[123]:\\d\\d:\\d\\d"), "out"), "out, out, out, , ");

  const QDateTime gestern = QDateTime::currentDateTime().addSecs(-26 * 3600);
  WKDaten->EtappeNzDatum[1] = gestern.date();
  WKDaten->EtappeNullZeit[1] = gestern.time().hour() * ZeitStunde;
  WKDaten->WriteWKCfg();
  Click(List->miRefresh);
  EXPECT_TRUE(Zeilen({fidZeit}).contains(QRegularExpression("^2[4-7]:\\d\\d:\\d\\d"))) << Zeilen({fidZeit});
}

TEST_F(FehlendeTest, AChoiceOfStartPlacesIsNamedAndNeverRemembered)
{
  Aendern("Kat", HE, {{"StartPlatz1", 2}});
  Laeufer("Zwei");
  Laeufer("Ohne", {{"KatNr", Kat("DE")}});
  Open("TZRRptZielReportsPruefenForm");
  auto *plaetze = Control<TVNCheckCombobox>(*List, "fld_KatStartplatz");
  ASSERT_EQ(plaetze->count(), 2);
  plaetze->SetChecked(0, false);
  plaetze->SetChecked(1, true);
  emit plaetze->CloseUp();
  Click(List->miRefresh);
  EXPECT_EQ(Zeilen({fidNachname, fidStartPlatz}), "Zwei 2");
  EXPECT_TRUE(LogText(List).endsWith("Startplaetze:  2\nAnzahl ausgewaehlte Teilnehmer:  1/2")) << LogText(List);
  EXPECT_TRUE(Zeilen({fidAnzahl}, 2).endsWith("2 2"));
  Laeufer("Neu");
  Click(List->miRefresh);
  EXPECT_EQ(Zeilen({fidNachname}), "Zwei, Neu");

  CloseWindow(List);
  Open("TZRRptZielReportsPruefenForm");
  EXPECT_EQ(Zeilen({fidNachname}), "Zwei, Ohne, Neu");
}

TEST_F(FehlendeTest, TheProtocolHasWhoIsAccountedForAndItsSisterWhoHasNoResult)
{
  ImZiel("Da", "31");
  Open("TZRRptZielReportsPruefenForm");
  EXPECT_TRUE(LogText(List).startsWith("+++ keine Fehler"));
  Open("TZRRptZielReportsNCForm");
  EXPECT_TRUE(LogText(List).startsWith("+++ keine Teilnehmer ohne Wertung"));
  Laeufer("Draussen");
  Laeufer("Nie", {{"NCKen1", ncNichtAngetreten}});
  Click(List->miRefresh);
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Nie N Ang");
  Team("Duo", HE, {Laeufer("Gab auf", {{"NCKen1", ncAufgegeben}}), Laeufer("Mit ihm")});
  Click(List->miRefresh);
  EXPECT_EQ(Zeilen({fidNachname, fidZeit}), "Nie N Ang, Gab auf Aufg, Mit ihm Aufg");
  Open("TZRRptZielReportsProtokollForm");
  EXPECT_EQ(Zeilen({fidNachname, fidZielzeit, fidZeit, fidLesezeit, fidBahn}),
            "Da 10:45:00 40:00 12:00:00 Lang, Nie N Ang Lang, Gab auf Aufg Lang");
}

} // namespace
