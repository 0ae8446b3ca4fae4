// The year of an organiser with mouse and keys: from the list of the federation to what his archive has learned. A
// second computer works in the same event all the time. What must come out was worked out by hand.

#include "chipdrivers/windows/OLChipSIStationenAuslesenForm.h"
#include "events/AusgabeTexte.h"
#include "events/Organisator.h"
#include "finish/lists/ZRRptZielSIStationenNotStartedForm.h"
#include "finish/lists/ZRRptZielStartBreakForm.h"
#include "finish/windows/ZRZielSIStationenAuswertenForm.h"
#include "startlists/windows/StartboxForm.h"

#include <poll.h>
#include <unistd.h>

namespace {

// Serves for the members of the archive as well as for the entries, which are changed copies of
// them. Klasse also decides the sex in PersonXML.
struct TMitglied {
  QString Id, Name, Verein, Klasse;
  int ChipNr;
};
// The order counts: NimmMeldungenAn enters the first seven, so Udo stays out, and it changes Otto
// and Eva by their places 0 and 5.
const QList<TMitglied> Mitglieder = {
    {"P1", "Otto Moser", "Berg", "Herren", 2000101}, {"P2", "Max Huber", "Tal", "Herren", 2000102},
    {"P3", "Ivo Dorn", "Tal", "Herren", 2000103},    {"P4", "Jan Gruber", "Berg", "Herren", 2000104},
    {"P5", "Anna Berger", "Berg", "Damen", 2000105}, {"P6", "Eva Leitner", "Tal", "Damen", 2000106},
    {"P7", "Ida Novak", "Tal", "Damen", 2000107},    {"P8", "Udo Falk", "Berg", "Herren", 2000108},
};

// The controls 31 to 35 are worth 10 to 50 points; Damen have only the first three on their map. Each minute begun
// after 40 minutes for Herren and 30 for Damen costs 2 points. Jan stays at home.
const struct TStarttag {
  QString Name;
  int ChipNr;
  QString Posten, Zeit;
} Starttag[] = {
    {"Otto Moser", 8000101, "31 32 33 34 35", "0:41:30"}, // two minutes late: -4
    {"Max Huber", 2000102, "31 32 33 34", "0:35:00"},     {"Anna Berger", 2000105, "31 32 33", "0:28:00"},
    {"Eva Leitner", 2000106, "33 31 32 34", "0:29:00"}, // 34 is not on her map
    {"Ida Novak", 2000107, "32 33", "0:25:00"},           {"Pia Neuer", 8000109, "31 33", "0:31:00"}, // late: -2
    {"Ivo Dorn", 2000103, "33 34 35", "0:39:59"},
};

// Otto has all five controls, 150 points less 4, which gives 146; Ivo has 30 + 40 + 50 = 120. Pia
// has 10 + 30 less 2, which gives 38. Anna and Eva both have 60, and the shorter time puts Anna
// first.
const QStringList AmAbend = {
    "Damen",
    "1 Anna Berger Berg 28:00 60",
    "2 Eva Leitner Tal 29:00 60",
    "3 Ida Novak Tal 25:00 50",
    "4 Pia Neuer Berg 31:00 38",
    "Herren",
    "1 Otto Moser Berg 41:30 146",
    "2 Ivo Dorn Tal 39:59 120",
    "3 Max Huber Tal 35:00 100",
};

// Jan has no place, so his line falls through here and the test looks for it separately.
const QRegularExpression MitErgebnis("^(\\d|\\w+$)"); // and the classes

// The same for a member and for an entry.
QString PersonXML(const TMitglied &person)
{
  const bool istDame = person.Klasse == "Damen";
  return QString("<Person sex=\"%1\"><Id>%2</Id><Name><Family>%3</Family><Given>%4</Given></Name></Person>")
             .arg(istDame ? "F" : "M", person.Id, person.Name.section(' ', 1), person.Name.section(' ', 0, 0)) +
         QString("<Organisation><Id>%1</Id><Name>%2</Name></Organisation>")
             .arg(person.Verein == "Berg" ? 1 : 2)
             .arg(person.Verein) +
         QString("<ControlCard punchingSystem=\"SI\">%1</ControlCard>").arg(person.ChipNr) +
         QString("<Class><Id>%1</Id><Name>%2</Name></Class>").arg(istDame ? 1 : 2).arg(person.Klasse);
}

QString BahnFuer(const QString &klasse, int letzterPosten)
{
  // Control 31 is worth (31 - 30) * 10 = 10 points and 35 is worth 50, so a course up to 33 has 60
  // to give and one up to 35 has 150.
  QString posten;
  for (int code = 31; code <= letzterPosten; ++code)
    posten += QString("<CourseControl type=\"Control\" randomOrder=\"true\"><Control>%1</Control><Score>%2</Score>"
                      "</CourseControl>")
                  .arg(code)
                  .arg((code - 30) * 10);
  return QString("<Course><Name>Bahn %1</Name>%2</Course>").arg(klasse, posten);
}

QString ZuordnungFuer(const QString &klasse)
{
  return QString("<ClassCourseAssignment><ClassName>%1</ClassName><CourseName>Bahn %1</CourseName>"
                 "</ClassCourseAssignment>")
      .arg(klasse);
}

// Serves two processes. The organiser is the test itself; his colleague is an object of a class
// derived from this one, made by the step "Kollegin", which calls NimmStartgeldEin and no test
// body. They talk over her standard input and output: single letters to her, whole lines back.
class JahrTest : public TOrganisator
{
public:
  // In another process, until the organiser says that it is over: his colleague notes the fee that Otto brings coin by
  // coin.
  void NimmStartgeldEin(const QString &folder)
  {
    // No test runner calls SetUp and TearDown in her process, so this method does it itself.
    SetUp();
    AppCfg->UpdateWKVerz(folder);
    Start();
    int betrag = 0;
    // One round is one opening of the window. She answers "offen", stores coins until a letter
    // arrives, closes the window and tells the sum. After a "p" she waits for a "w" and opens it
    // again; another letter ends it.
    for (bool gehtWeiter = true; gehtWeiter;) {
      TMeldeKeys user;
      user.Form = Open<TZRMldTeilnehmerForm>("miMldTeilnehmer");
      user.Ctl("miSetPreLayout")->click(); // else she is asked for start numbers
      user.GoToRow("Moser");
      Melde("offen");
      // Zero means that nothing has arrived within 20 ms: time for one more coin. A closed input
      // counts as arrived, and getchar then gives EOF, which is not 'p', so she also ends when the
      // organiser is gone.
      for (pollfd stdIn{STDIN_FILENO, POLLIN, 0}; poll(&stdIn, 1, 20) == 0;) {
        user.Store({{"IstStartgeld", QString::number(++betrag)}});
        HoereWasSichGeaendertHat();
      }
      gehtWeiter = getchar() == 'p'; // only a pause
      EXPECT_TRUE(CloseWindow(QPointer(user.Form)));
      Melde(QString::number(betrag));
      // Read after a pause alone: at the end no second letter comes, and she would wait for it.
      gehtWeiter = gehtWeiter && getchar() == 'w';
    }
    TearDown();
  }

protected:
  static void Melde(const QString &text)
  {
    // Into a pipe the text would stay in the buffer without fflush, and the organiser would wait
    // for it; puts adds the line end by which he knows a whole answer.
    puts(qUtf8Printable(text));
    fflush(stdout);
  }
  // She may be told that somebody else has changed him, and nothing else.
  void HoereWasSichGeaendertHat()
  {
    // Whether a change by the organiser falls between two coins cannot be foretold, so the message
    // is not scripted but looked for among the failures. Once cleared, it no longer counts against
    // her.
    for (const QString &text : Script.Failures())
      EXPECT_TRUE(text.contains(MLTranslate("Das bleibt neben Ihrer Aenderung erhalten."))) << text;
    Script.Clear();
  }

  // --- the colleague

  QString Antwort() const
  {
    EXPECT_TRUE(RunUntil([&] { return Kollegin->canReadLine(); }, 120'000));
    return QString::fromUtf8(Kollegin->readLine()).trimmed();
  }
  void HoleKollegin()
  {
    Kollegin = TProcessStep::Start("Kollegin", {WKDaten->aktWKVerz});
    ASSERT_EQ(Antwort(), "offen");
  }
  // Only when she has ended her window, the event has all that she did.
  void VergleicheStartgeld()
  {
    // The answer comes after her window is closed, so the table must hold the last coin. Entry 1
    // is Otto, the first of the list.
    const int genommen = Antwort().toInt();
    EXPECT_EQ(genommen, Wert("Teiln", 1, "IstStartgeld").toInt());
  }
  // For what needs the event alone.
  void OhneKollegin(const std::function<void()> &step)
  {
    // The sum is read and compared before the step begins, and "offen" is awaited after it: on
    // return she is at work again.
    Kollegin->write("p");
    VergleicheStartgeld();
    step();
    Kollegin->write("w");
    EXPECT_EQ(Antwort(), "offen");
  }
  void VerabschiedeKollegin()
  {
    // What matters is that it is not a "p". She returns 1 if one of her own expectations failed,
    // and her output then shows which.
    Kollegin->write("e");
    VergleicheStartgeld();
    EXPECT_TRUE(Kollegin->waitForFinished(120'000));
    EXPECT_EQ(Kollegin->exitCode(), 0) << Kollegin->readAll().toStdString();
  }

  // --- what comes from others

  QString Datei(const QString &name, const QString &element, const QString &inhalt) const
  {
    const QString datei = JoinPath(Folder("Stick"), name);
    WriteFileAtomic(datei,
                    QString("<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<%1 xmlns=\"http://www.orienteering.org/"
                            "datastandard/3.0\" iofVersion=\"3.0\">%2</%1>\n")
                        .arg(element, inhalt)
                        .toUtf8());
    return datei;
  }

  // What its protocol says against it.
  QString Importiere(const QString &command, const QString &datei, const TDialogInput &wahl = {})
  {
    // The command brings up the question and the dialog, so the answers must be laid ready before
    // it. An empty result means that the protocol has no complaint; a *** in its log fails in
    // here.
    Script.Expect("Wissen Sie genau", mrYes);
    ConfirmNextDialog(TDialogInput{{"rb_XML", ""}, {"fld_Dateiname", datei}} + wahl);
    auto *protokoll = Open<TBaseReportForm>(command);
    const QString fehler = ListText(protokoll, {fidMeldung});
    EXPECT_FALSE(LogText(protokoll).contains("***")) << LogText(protokoll);
    EXPECT_TRUE(CloseWindow(QPointer(protokoll)));
    return fehler;
  }

  // --- before the event

  void LegeArchivAn()
  {
    ConfirmNextDialog({{"fld_WKBez", "Verband 2026"}});
    Choose("miArchivNeu");
    QString mitglieder;
    for (const TMitglied &mitglied : Mitglieder)
      mitglieder += "<Competitor>" + PersonXML(mitglied) + "</Competitor>";
    EXPECT_EQ(Importiere("miArchivImportTeilnehmer", Datei("Verband.xml", "CompetitorList", mitglieder)), "");
  }

  void LegeWettkampfAn()
  {
    ConfirmNextDialog({{"fld_WKBez", "Herbst-Score"}, {"fld_nzDatum", "2.5.2026"}, {"fld_Nullzeit", "10:00:00"}});
    Choose("miWKNeu");
    ASSERT_TRUE(Main->windowTitle().startsWith("Herbst-Score"));
    for (const char *kopie : {"miArchivKatKopieren", "miArchivClubKopieren"}) {
      Script.Expect("aktuellen Wettkampf überschreiben?", mrYes);
      EXPECT_TRUE(CloseWindow(QPointer(Open<TBaseReportForm>(kopie))));
    }
    EXPECT_EQ(Anzahl("Kat"), 2);
  }

  QString Meldeliste(const QString &name, const QList<TMitglied> &gemeldet) const
  {
    QString meldungen = "<Event><Name>Herbst-Score</Name></Event>";
    for (const TMitglied &einer : gemeldet)
      meldungen += "<PersonEntry>" + PersonXML(einer) + "</PersonEntry>";
    return Datei(name, "EntryList", meldungen);
  }

  // Eva is in the wrong class; two days later she is in hers, Otto has a new card, and Pia comes from nowhere.
  void NimmMeldungenAn()
  {
    QList<TMitglied> gemeldet = Mitglieder.mid(0, 7);
    gemeldet[5].Klasse = "Herren";
    EXPECT_EQ(Importiere("miMldImport", Meldeliste("Meldungen.xml", gemeldet), {{"rb_ClubUse", ""}}), "");
    EXPECT_EQ(Anzahl("Teiln"), 7);
    // The chip settings come up when the entries window is opened for the first time. That is done
    // here, before HoleKollegin, for her process has no answer to it.
    Script.Expect("Einstellungen für das Chip-System");
    ConfirmNextDialog();
    EXPECT_TRUE(CloseWindow(QPointer(Open<TBaseWorkForm>("miMldTeilnehmer"))));

    HoleKollegin();
    gemeldet[5].Klasse = "Damen";
    gemeldet[0].ChipNr = 8000101;
    gemeldet += {"P9", "Pia Neuer", "Berg", "Damen", 8000109};
    OhneKollegin([&] {
      EXPECT_EQ(Importiere("miMldImport", Meldeliste("Korrigiert.xml", gemeldet), {{"rb_TeilnAddUpdate", ""}}), "");
    });
    EXPECT_EQ(Anzahl("Teiln"), 8);
  }

  void NimmBahnenAn()
  {
    const QString bahnen = "<Event><Name>Herbst-Score</Name></Event><RaceCourseData>" + BahnFuer("Damen", 33) +
                           BahnFuer("Herren", 35) + ZuordnungFuer("Damen") + ZuordnungFuer("Herren") +
                           "</RaceCourseData>";
    OhneKollegin([&] {
      Script.Expect("Alle vorhandenen Zuordnungen", mrYes);
      EXPECT_EQ(Importiere("miBahnImport", Datei("Bahnen.xml", "CourseData", bahnen)), "");
    });
    // The rule comes first, since the classes below refer to it by the name Standard.
    Open<TBaseWorkForm>("miBahnRegeln");
    Keys("+\tStandard\t\t\t\t0\t2\n\033");
    Script.Expect("nicht vollständig");
    TGridView *klassen = Open<TBaseWorkForm>("miBahnKategorien")->WorkGrid->ActiveView();
    for (const auto &[klasse, limit] : {std::pair("Damen", "0:30:00"), {"Herren", "0:40:00"}}) {
      ClickCell(klassen, klassen->FindRow("KatKurz", klasse), "ZeitLimit#");
      Keys(QString(limit) + "\tStandard\n");
    }
    SchliesseFenster();
  }

  void SchliesseFenster() const
  {
    // The newest goes first. ASSERT also ends the loop when a window refuses to close, which would
    // otherwise go on for ever.
    while (!Forms().isEmpty())
      ASSERT_TRUE(CloseWindow(QPointer(Forms().last())));
  }

  // --- the start

  static void Fill(const QWidget &form, const char *field, const QString &text)
  {
    auto *edit = Control<QLineEdit>(form, field);
    edit->setFocus();
    edit->selectAll();
    TypeText(text);
  }

  // Every two minutes, Damen in the odd ones. The first place of each class is left vacant.
  void PlaneStart()
  {
    auto *plan = Open<TStartboxForm>("miStlOrganisationKategorien");
    auto *liste = Control<TGridView>(*plan, "tvKat");
    // Four runners and a vacant place in each class: Herren at 10:00, 10:02 and so on to 10:08,
    // Damen at 10:01 to 10:09. No two start in the same minute.
    for (const auto &[klasse, box, start] : {std::tuple("Herren", "1", "10:00:00"), {"Damen", "2", "10:01:00"}}) {
      ClickCell(liste, liste->FindRow("Name", klasse), "Name");
      Fill(*plan, "fld_Startbox", box);
      Fill(*plan, "fld_StartZ1", start);
      Fill(*plan, "fld_StartInt", "2:00");
      PressKey(Qt::Key_Return);
    }
    TakePicture(*plan, "Jahr_Startplan");
    auto *auslosung = Open<TStartboxForm>("miStlErstellenKategorien");
    const auto menu = [&](const char *name, const char *item) {
      Activate(auslosung);
      Click(Control<QWidget>(*auslosung, name));
      Click(Control<QWidget>(*auslosung, item));
    };
    Script.Expect("Nicht getrennte Paare: 0"); // two of each club in each class
    menu("miStlZeiten", "miStlZeitenAlle");
    ConfirmNextDialog({{"fld_Startnr1", "1"}});
    menu("miStlStartNr", "miStlStartNrAlle");
    TakePicture(*auslosung, "Jahr_Auslosung");
    TakePicture(*Forms().last(), "Jahr_Pruefung");
    SchliesseFenster();
  }

  // What the runners read on it: everybody's start.
  QMap<QString, QString> DruckeStartliste(const QString &plaetze)
  {
    auto *liste = Open<TBaseReportForm>("miRptStlKategorien");
    const QString seite = Drucke(liste);
    EXPECT_TRUE(CloseWindow(QPointer(liste)));
    static const QRegularExpression zeile(R"(^ +(\d+) +(\w+(?: \w+)?) +(Vakant|Berg|Tal)(?: +\d+)? +(\d+:\d\d:\d\d)$)",
                                          QRegularExpression::MultilineOption);
    QMap<QString, QString> starts;
    QStringList gedruckt;
    QString vereine;
    for (auto match = zeile.globalMatch(seite); match.hasNext();) {
      const auto each = match.next();
      starts[each.captured(2)] = each.captured(4);
      // Place 4 at 10:07:00 becomes "4@07"; the cut needs an hour of two digits.
      gedruckt += each.captured(1) + '@' + each.captured(4).mid(3, 2);
      vereine += each.captured(3)[0];
    }
    EXPECT_EQ(gedruckt.join(' '), plaetze) << seite;
    // The initials in printing order make one word, such as VBTBTVTBTB: in either class the
    // vacancy first and then the two clubs in turn. Who gets which place is up to the draw, so no
    // names are compared.
    EXPECT_TRUE(vereine.contains(QRegularExpression("^(V(BTBT|TBTB)){2}$"))) << seite;
    return starts;
  }

  // From 10:06 on everybody starts 20 minutes later.
  void WarteGewitterAb()
  {
    auto *pause = Open<TZRRptZielStartBreakForm>("miZielStartBreak");
    // 10:06 itself is moved as well: 10:05 stays, 10:06 becomes 10:26 and 10:09 becomes 10:29, as
    // the second list in the test has it.
    Fill(*pause, "fld_MoveStartZ1", "10:06:00");
    Fill(*pause, "fld_MoveDiff", "0:20:00");
    Script.Expect("Wollen Sie die Startzeiten wirklich ändern?", mrYes);
    Click(pause->btn_Start);
    EXPECT_TRUE(CloseWindow(QPointer(pause)));
  }

  // --- the finish

  // He starts at the time that stands on the list.
  QString Karte(const TStarttag &lauf, const QMap<QString, QString> &starts) const
  {
    const QTime start = QTime::fromString(starts[lauf.Name], "h:mm:ss");
    QString karte = QString::number(lauf.ChipNr);
    // One punch a minute from the start on, and the finish at the start plus Zeit. Otto starting
    // at 10:02 gives 31@10:03:00 to 35@10:07:00 and finish@10:43:30.
    for (int minute = 0; const QString &code : lauf.Posten.split(' '))
      karte += ' ' + code + '@' + start.addSecs(++minute * 60).toString();
    return karte + " finish@" +
           start.addMSecs(QTime::fromString(lauf.Zeit, "h:mm:ss").msecsSinceStartOfDay()).toString();
  }

  // All have punched at the check before the start; Jan has not.
  void LiesPruefstation()
  {
    QStringList stempel;
    for (const TStarttag &lauf : Starttag)
      stempel += QString("%1 10@9:55:00").arg(lauf.ChipNr);
    auto *stationen = Open<TZRZielSIStationenAuswertenForm>("miZielSIStationenAuswerten");
    Station.PutControl(10, stempel, 10);
    Click(stationen->miStempelLesen);
    Click(stationen->SIStationenLeseForm->btn_ReadStation);
    EXPECT_TRUE(CloseWindow(stationen->SIStationenLeseForm));
    // Seven cards, Ivo's among them: he has been at the check and is still out, so NichtGestartete
    // must not list him.
    EXPECT_EQ(stationen->WorkGrid->ActiveView()->RowCount(), int(std::size(Starttag)));
    EXPECT_TRUE(CloseWindow(QPointer(stationen)));
    Station.Control.reset();
  }
  // Name, club, time and points on each slip.
  QStringList Abschnitte() const
  {
    static const QRegularExpression abschnitt(
        R"(^.*?\.\d{4} (.+?) (?:Damen|Herren) (Berg|Tal) .* bisher von (\S+) (\S+) .*)");
    QStringList zeilen;
    // simplified() makes one line of the slip, without which the dots would stop at the first line
    // end. On the slip the points stand before the time; the replacement turns them round to match
    // AmAbend. A text that does not fit stays whole and shows up in the comparison.
    for (const QString &text : Gedruckt())
      zeilen += text.simplified().replace(abschnitt, R"(\1 \2 \4 \3)");
    zeilen.sort();
    return zeilen;
  }
  static QStringList JeLaeufer()
  {
    // The colon of the time drops the class names, and the place is cut off, which Abschnitte does
    // not give either. Both lists are sorted, so the order of printing does not count.
    QStringList zeilen = AmAbend.filter(":").replaceInStrings(QRegularExpression("^\\d "), "");
    zeilen.sort();
    return zeilen;
  }
  QString NichtGestartete()
  {
    auto *liste = Open<TZRRptZielSIStationenNotStartedForm>("miRptZielSIStationenNotStarted");
    Script.Expect(MLTranslate("Die angezeigten Teilnehmer haben keinen Stempel und werden jetzt als nicht gestartet "
                              "gewertet."),
                  mrYes);
    Click(liste->btn_Start);
    const QString namen = ListText(liste, {fidNachname}).simplified();
    EXPECT_TRUE(CloseWindow(QPointer(liste)));
    return namen;
  }

  // --- afterwards

  // Names that differ from the archive, before and after it has learned.
  void AktualisiereArchiv()
  {
    Script.Expect(MLTranslate("Bitte ueberpruefen Sie die Vereinszuordnungen!"));
    auto *abgleich = Open<TBaseWorkForm>("miArchivWKUpdate");
    PreviousTab();
    auto *laeufer = Control<TGridView>(*abgleich, "tvTeiln");
    Click(Control<QWidget>(*abgleich, "btn_Suchen"));
    // Otto has another card than in the archive, and Pia is not in it at all. After the update
    // nobody may be left here.
    EXPECT_EQ(ShownTexts(laeufer, "Name"), "Moser Neuer");
    Click(Control<QWidget>(*abgleich, "btn_QuickSelect"));
    TakePicture(*abgleich, "Jahr_Archiv");
    Click(Control<QWidget>(*abgleich, "btn_UpdateArchiv"));
    EXPECT_EQ(ShownTexts(laeufer, "Name"), "");
    EXPECT_TRUE(CloseWindow(QPointer(abgleich)));
  }

  std::unique_ptr<QProcess> Kollegin;
};

const TProcessStep KolleginStep("Kollegin", [](const QStringList &arguments) {
  struct TKollegin : JahrTest {
    void TestBody() override {}
  };
  TKollegin().NimmStartgeldEin(arguments[0]);
  return testing::Test::HasFailure() ? 1 : 0;
});

TEST_F(JahrTest, FromTheListOfTheFederationToTheNextYear)
{
  Start();
  LegeArchivAn();
  ASSERT_NO_FATAL_FAILURE(LegeWettkampfAn());
  ASSERT_NO_FATAL_FAILURE(NimmMeldungenAn());
  NimmBahnenAn();

  PlaneStart();
  // Before the @ is the start number, after it the minute past ten. Damen have the numbers 1 to 5
  // and Herren 6 to 10, with the vacant places at 1 and 6.
  DruckeStartliste("1@01 2@03 3@05 4@07 5@09 6@00 7@02 8@04 9@06 10@08");
  WarteGewitterAb();
  const QMap<QString, QString> starts = DruckeStartliste("1@01 2@03 3@05 4@27 5@29 6@00 7@02 8@04 9@26 10@28");

  BeginneEinlesen();
  // Ivo must stay the last in Starttag: he is left out here and taken below as the element before
  // the end.
  for (const TStarttag &lauf : Starttag)
    if (lauf.Name != "Ivo Dorn")
      Lies(Karte(lauf, starts));
  EXPECT_TRUE((QStringList{"Dorn Gruber", "Gruber Dorn"}.contains(Fehlende()))); // in the order of their starts
  SchliesseFenster();
  LiesPruefstation();
  EXPECT_EQ(NichtGestartete(), "Gruber");
  EXPECT_EQ(Fehlende(), "Dorn");
  ConfirmNextDialog(); // slips are still on: printer and paper
  Lesen = Open<TTolvaZielChipsLesenForm>("miZielChipsLesen");
  EXPECT_EQ(Lies(Karte(std::end(Starttag)[-1], starts)), "Ivo Dorn 120");
  EXPECT_EQ(Fehlende(), "");
  EXPECT_EQ(Abschnitte(), JeLaeufer());

  auto *ergebnis = Open<TBaseReportForm>("miRptErgKatOffz");
  TakePicture(*ergebnis, "Jahr_Ergebnis");
  const QString seite = Drucke(ergebnis);
  EXPECT_EQ(ListenZeilen(seite).filter(MitErgebnis), AmAbend);
  EXPECT_TRUE(seite.contains(QRegularExpression("  Jan Gruber +Berg +N Ang"))) << seite;
  const QString xml = Schreibe(ergebnis->miExport, "Ergebnis.xml", {{"rb_XML3Neu", ""}});
  EXPECT_EQ(XMLZeilen(xml).filter(MitErgebnis), AmAbend);
  EXPECT_EQ(ReadTextFile(xml).count("<Status>DidNotStart</Status>"), 1);
  EXPECT_EQ(IOFSchemaErrors(xml), "");

  // The last comparison of the sum, after Otto's card was read while she was storing coins in his
  // entry.
  VerabschiedeKollegin();
  AktualisiereArchiv();
  const QStringList zeilen =
      Drucke(Open<TBaseReportForm>("miRptArchivTeilnClubs")).split('\n').filter(QRegularExpression("\\d{7}"));
  // Otto has the new card and Pia is there, without a class; Udo, who was not entered, is
  // unchanged.
  EXPECT_EQ(zeilen.join('\n').simplified(),
            "1 Otto Moser M Herren 8000101 2 Jan Gruber M Herren 2000104 3 Anna Berger W Damen 2000105 "
            "4 Udo Falk M Herren 2000108 5 Pia Neuer W 8000109 " // Berg
            "1 Max Huber M Herren 2000102 2 Ivo Dorn M Herren 2000103 3 Eva Leitner W Damen 2000106 "
            "4 Ida Novak W Damen 2000107");
}

} // namespace
