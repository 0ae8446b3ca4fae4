// A whole score event as its organiser runs it, with mouse and keys in the windows of the program: from the new event
// to the result on the wall. VonHand.h has what happened, and what must come out.

#include "chipreading/windows/TolvaZielChipsLesenForm.h"
#include "events/AusgabeTexte.h"
#include "events/Organisator.h"
#include "events/VonHand.h"

namespace {

// Returns a reference into Laeufe, which the test needs to compare runners by address. The name
// must exist there, since the result of find is used unchecked.
const TLauf &Lauf(const QString &name)
{
  return *std::ranges::find(Laeufe, name, &TLauf::Name);
}

// Builds the card as the simulated station takes it: number, finish, then the controls two minutes
// apart. With a start at 11:00:00 and the controls "31 33" it ends in " 31@11:02:00 33@11:04:00".
// The number is a parameter because a runner may carry another card than his own.
QString Karte(const TLauf &lauf, int chipNr)
{
  QString karte = QString("%1 finish@%2").arg(chipNr).arg(lauf.Ziel);
  QTime time = QTime::fromString(lauf.Start);
  for (const QString &code : lauf.Posten.split(' ')) {
    time = time.addSecs(120);
    karte += ' ' + code + '@' + time.toString();
  }
  return karte;
}

QStringList Sortiert(QStringList lines)
{
  lines.sort();
  return lines;
}

// The result without classes and places, which change while cards come in.
QStringList JeLaeufer()
{
  // Lines with a colon are those with a time, so the headings of the classes drop out; then the
  // leading place is cut off. filter returns a new list, and Ergebnis stays as it is.
  return Sortiert(Ergebnis.filter(":").replaceInStrings(QRegularExpression("^\\d+ "), ""));
}

class ScoreEventTest : public TOrganisator
{
public:
  // In another process: the result list is open from before the first card, and is refreshed after the last.
  void ZeigeErgebnis(const QString &folder)
  {
    // No test runner drives this object, so SetUp and TearDown are called by hand. The event
    // folder is set before Start, which then opens the event of the organiser.
    SetUp();
    AppCfg->UpdateWKVerz(folder);
    Start();
    TBaseReportForm *list = Open<TBaseReportForm>("miRptErgKatOffz");
    puts("open");
    // Output into a pipe is buffered; without the flush the test would wait in vain for "open".
    // getchar then blocks without handling events, so the list stays as it was until the key F5.
    fflush(stdout);
    getchar();
    PressKey(Qt::Key_F5);
    puts(qUtf8Printable(ListenZeilen(Drucke(list)).join('\n')));
    TearDown();
  }

protected:
  // --- the evening before

  void LegeWettkampfAn()
  {
    // The input is prepared before the command, because the dialog opens while Choose is still
    // running.
    ConfirmNextDialog({{"fld_WKBez", "Frühlings-Score"},
                       {"fld_nzDatum", "2.5.2026"},
                       {"fld_Nullzeit", "11:00:00"},
                       {"fld_MaxTeamStempelDiff", "0:02:00"}});
    Choose("miWKNeu");
    ASSERT_TRUE(Main->windowTitle().startsWith("Frühlings-Score"));
  }

  void GibMeldungenEin()
  {
    Script.Expect("Einstellungen für das Chip-System");
    ConfirmNextDialog();
    TMeldeKeys user;
    user.Form = Open<TZRMldTeilnehmerForm>("miMldTeilnehmer");
    PreviousTab();
    Keys("+");
    // Classes and clubs are stored before the entries, which refer to them in KatNr and ClubNr.
    for (const TKlasse &klasse : Klassen)
      user.Store({{"KatKurz", klasse.Name}, {"KatLang", klasse.Name}, {"Startgeld", "10"}});
    Keys("\033");
    PreviousTab();
    Keys("+");
    user.Store({{"Abk", "OLV"}, {"Ort", "Berg"}});
    user.Store({{"Abk", "SC"}, {"Ort", "Tal"}});
    Keys("\033");
    PreviousTab();
    user.Menu("miMldDetails");
    Keys("+");
    // team holds the team of the runner before, and NeuesTeam is called just when it changes.
    // Members of a team must therefore stand next to each other in Laeufe, or more teams than the
    // two expected below would arise.
    for (QString team; const TLauf &lauf : Laeufe) {
      // The name is split at the first space: "Max Huber" gives Vorname Max and Name Huber.
      user.Fill({{"Start1", lauf.Start},
                 {"ChipNr1", QString::number(lauf.ChipNr)},
                 {"Name", lauf.Name.section(' ', 1)},
                 {"Vorname", lauf.Name.section(' ', 0, 0)},
                 {"KatNr", lauf.Klasse},
                 {"ClubNr", lauf.Verein}});
      if (std::exchange(team, lauf.Team) != lauf.Team)
        user.NeuesTeam(team);
      user.Enter();
    }
    Keys("\033");
    ASSERT_EQ(Anzahl("Teiln"), std::size(Laeufe));
    ASSERT_EQ(Anzahl("Team"), 2);
    TakePicture(*user.Form, "Event_Meldungen");
  }

  void GibPostenUndBahnenEin()
  {
    auto *form = Open<TBaseWorkForm>("miBahnBahnen");
    NextTab();
    Keys("+");
    for (const int punkte : PostenPunkte) // the codes count up from 31
      Keys(QString("\t\t%1\n").arg(punkte));
    Keys("\033");
    NextTab();
    Keys("+\tLang\n\tKurz");
    // Set before F4 opens the dialog. It fills the course typed last, Kurz, on which the focus
    // still rests; Lang in row 0 gets its controls afterwards from the command for all.
    OnNextDialog([](QWidget &dialog) {
      Click(Control<QWidget>(dialog, "fld_CodeNr"));
      Keys("31\n32\n33\n34\n");
      Click(Control<QWidget>(dialog, "btn_OK"));
    });
    TGridView *bahnen = form->WorkGrid->ActiveView();
    ClickCell(bahnen, bahnen->FocusedRow(), "Posten");
    PressKey(Qt::Key_F4);
    // The keys that follow belong to the window again and not to the closed dialog.
    Activate(form);
    Keys("\n\033");
    ClickCell(bahnen, 0, "Bez");
    Click(Control<QWidget>(*form, "miBahnInsertAlle"));
  }

  void GibRegelnEin()
  {
    Open<TBaseWorkForm>("miBahnRegeln");
    Keys("+\tStreng\t\t\t\t0\t2\n\tBonus\t\t\t\t1\t2\n\033");
    Script.Expect("nicht vollständig");
    TGridView *klassen = Open<TBaseWorkForm>("miBahnKategorien")->WorkGrid->ActiveView();
    // The rows are taken to be in the order of Klassen. Course and rule are typed by name, so both
    // must have been entered before.
    for (int row = 0; const TKlasse &klasse : Klassen) {
      ClickCell(klassen, row++, "BahnNr#");
      Keys(klasse.Bahn + '\t' + klasse.Limit + '\t' + klasse.Regel + '\n');
    }
  }

  // --- the finish

  using TOrganisator::Lies;
  // Without the using declaration above, this overload would hide the one of the base class that
  // takes a card as text.
  QString Lies(const TLauf &lauf) { return Lies(Karte(lauf, lauf.ChipNr)); }

  // The program asks whose card it is.
  void LiesUnbekannte(const QString &karte, const QString &answer)
  {
    // An empty queue alone would not prove that the program has asked, hence the flag. The handler
    // refers to this local variable, so the method waits for the answer before it returns.
    bool isAnswered = false;
    OnNextDialog([&](QWidget &) {
      isAnswered = true;
      Keys(answer);
    });
    Lies(karte);
    ASSERT_TRUE(RunUntil([&] { return isAnswered && Lesen->Schnellw.Anzahl() == 0; }));
  }

  void TrageAufgabeEin(const QString &startNr)
  {
    ConfirmNextDialog(); // printer and paper
    auto *form = Open<TBaseReportForm>("miZielZeitenEingeben");
    Keys(startNr + '\n');
    TypeText("++");
    Keys("\n");
    TakePicture(*form, "Event_Aufgabe");
    // The question comes on closing, so the answer must be prepared before CloseWindow.
    Script.Expect("Abschnitte zu drucken", mrNo); // he has his slip
    EXPECT_TRUE(CloseWindow(QPointer(form)));
  }

  // --- what comes out

  QString DruckeSiegerehrung(const QString &preise)
  {
    // Sets the same number of prizes in the row of each class. The check then opens its list as
    // the newest window, which is the one printed.
    auto *plan = Open<TBaseWorkForm>("miZielPreise");
    for (int row = 0; row < int(std::size(Klassen)); ++row) {
      ClickCell(plan->WorkGrid->ActiveView(), row, "PreisAnz#");
      Keys(preise + '\n');
    }
    Click(Control<QWidget>(*plan, "miPruefen"));
    return Drucke(qobject_cast<TBaseReportForm *>(Forms().last()));
  }
};

// The empty TestBody makes the abstract test class usable outside the test runner. Failures in
// this process reach the other one through the exit code.
const TProcessStep ZweiterComputer("Zweiter Computer", [](const QStringList &arguments) {
  struct TZweiter : ScoreEventTest {
    void TestBody() override {}
  };
  TZweiter().ZeigeErgebnis(arguments[0]);
  return testing::Test::HasFailure() ? 1 : 0;
});

TEST_F(ScoreEventTest, FromTheNewEventToTheResultOnTheWall)
{
  Start();
  ASSERT_NO_FATAL_FAILURE(LegeWettkampfAn());
  ASSERT_NO_FATAL_FAILURE(GibMeldungenEin());
  GibPostenUndBahnenEin();
  GibRegelnEin();
  // Started when entries, courses and rules are complete but no card is read. The test goes on
  // after "open", so the list there really dates from before the first card.
  const auto other = TProcessStep::Start("Zweiter Computer", {WKDaten->aktWKVerz});
  ASSERT_TRUE(RunUntil([&] { return other->canReadLine(); }, 120'000));
  ASSERT_EQ(other->readLine(), "open\n");

  BeginneEinlesen();
  const TLauf &max = Lauf("Max Huber"), &vera = Lauf("Vera Stein"), &kim = Lauf("Kim Wolf");
  // Compares addresses, so Lauf must return the elements themselves. Three runners are held back:
  // two for the unknown cards, and Vera so that somebody is still out.
  for (const TLauf &lauf : Laeufe)
    if (&lauf != &max && &lauf != &vera && &lauf != &kim)
      Lies(lauf);
  LiesUnbekannte(Karte(max, 1400199), "2\n");  // his own stayed dark, so he hired one
  LiesUnbekannte(Karte(kim, 7654321), "\033"); // nobody's
  // Max counts as in, with the hired card. Kim is still out, because Escape gave the foreign card
  // to nobody.
  EXPECT_EQ(Fehlende(), "Stein Wolf");
  EXPECT_EQ(Lies(vera), "Vera Stein 75");
  EXPECT_EQ(Lies(kim), "Kim Wolf 60");
  // Gedruckt removes the jobs it has read. It is called before Otto reads again, so that the next
  // call returns his new slip alone.
  const QStringList abschnitte = Gedruckt();
  EXPECT_EQ(AbschnittZeilen(abschnitte), JeLaeufer().replaceInStrings("Aufg", "10")); // nobody knows it yet
  EXPECT_EQ(AbschnittPlaetze(abschnitte), Sortiert(Zwischenplaetze));

  EXPECT_EQ(Lies(Lauf("Otto Moser")), "Otto Moser 140 Gefunden"); // once more, for another slip
  const QStringList nochEiner = Gedruckt();
  EXPECT_EQ(AbschnittZeilen(nochEiner), JeLaeufer().filter("Otto Moser"));
  EXPECT_EQ(AbschnittPlaetze(nochEiner), QStringList("Otto Moser 1/4"));
  TakePicture(*Lesen, "Event_Lesen");
  TrageAufgabeEin("4");
  EXPECT_EQ(Fehlende(), "");
  // Reading Otto twice adds no record; the one beyond the number of runners is card 7654321.
  EXPECT_EQ(Anzahl("Chip1"), std::size(Laeufe) + 1); // nobody's card is kept, too

  const QString ehrung = DruckeSiegerehrung("3");
  // Keeps the first three places and the headings of the classes. The space after the digit
  // matters: a line with place 10 begins with 1 too, but does not match.
  EXPECT_EQ(ListenZeilen(ehrung).replaceInStrings(QRegularExpression("\\S+: "), ""), // the names of teams
            Ergebnis.filter(QRegularExpression("^([1-3] |\\w+$)")));
  EXPECT_EQ(ehrung.count("Siegerehrung: Bereit"), std::size(Klassen));

  auto *list = Open<TBaseReportForm>("miRptErgKatOffz");
  TakePicture(*list, "Event_Ergebnis");
  EXPECT_EQ(ListenZeilen(Drucke(list)), Ergebnis);
  EXPECT_EQ(ListenZeilen(PdfPages(Schreibe(list->miPdf, "Ergebnis.pdf")).join('\n')), Ergebnis);
  EXPECT_EQ(HTMLZeilen(Schreibe(list->miPublish, "Ergebnis.html")), Ergebnis);
  WriteFileAtomic(JoinPath(Folder("Stick"), "Ergebnis.csv"), "of last week"); // asks nothing
  EXPECT_EQ(CSVZeilen(Schreibe(list->miExport, "Ergebnis.csv", {{"rb_CSV", ""}})),
            QStringList(Ergebnis).replaceInStrings("ř", "r")); // its code page has none
  const QString xml = Schreibe(list->miExport, "Ergebnis.xml", {{"rb_XML3Neu", ""}});
  EXPECT_EQ(XMLZeilen(xml), Ergebnis);
  EXPECT_EQ(IOFSchemaErrors(xml), "");

  // Ends the wait in getchar. "open" has been read already, so readAll returns just the printed
  // list, which must contain the cards read since the window was opened.
  other->write("\n");
  ASSERT_TRUE(other->waitForFinished(120'000));
  EXPECT_EQ(QString::fromUtf8(other->readAll()), Ergebnis.join('\n') + '\n');
  EXPECT_EQ(other->exitCode(), 0);
}

} // namespace
