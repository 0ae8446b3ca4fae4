#include "chipdrivers/EmitMessages.h"
#include "chipdrivers/windows/ZRChipCfgForm.h"
#include "chipreading/LesenKit.h"
#include "chipreading/windows/TolvaZielChipsAuswertenForm.h"
#include "entries/WKCursor.h"
#include "foundation/text/MLTranslator.h"
#include "kit/DialogKit.h"
#include "kit/FileCallsKit.h"

namespace {

class ChipsLesenTest : public TLesenTest
{
protected:
  template <class TForm = TTolvaZielChipsLesenForm> void Open() { Form = OpenWindow<TForm>({}, {1200, 680}); }

  // What the runner and the operator notice: the line, its colour, and whether a slip was queued.
  QString Lesen(const QString &karte)
  {
    const int lines = CountLines(Form), slips = Form->Schnellw.Anzahl();
    TakeBeeps();
    EXPECT_TRUE(Station->Read(karte));
    EXPECT_TRUE(RunUntil([&] { return CountLines(Form) > lines; }));
    const auto farbe = Form->pn_LetzterChip->Anzeige.Farbe;
    EXPECT_EQ(TakeBeeps().contains(TBeep::Error), farbe == TChipAnzeige::Rot) << karte;
    return QStringList{"green", "red", "orange"}[farbe] + ' ' + LastLine(Form) +
           (Form->Schnellw.Anzahl() > slips ? " [slip]" : "");
  }

  // The same for a card that brings a question.
  QString Lesen(const QString &karte, const std::function<void(QWidget &)> &answer)
  {
    bool isAnswered = false;
    OnNextDialog([&](QWidget &dialog) {
      Gefragt = dialog.windowTitle() + " after " + LastLine(Form);
      isAnswered = true;
      answer(dialog);
    });
    EXPECT_TRUE(Station->Read(karte));
    EXPECT_TRUE(RunUntil([&] { return isAnswered; }));
    return LastLine(Form);
  }

  static void Cancel(QWidget &) {}
  static auto StartNr(int startNr)
  {
    return [startNr](QWidget &dialog) { TypeStartNr(dialog, startNr); };
  }
  static auto Choose(const char *choice)
  {
    return [choice](QWidget &dialog) {
      TakePicture(dialog, QString("ChipKonflikt_") + choice);
      auto *button = Control<QAbstractButton>(dialog, choice);
      QKeyEvent held(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true); // since the dialog before
      QCoreApplication::sendEvent(button, &held);
      EXPECT_TRUE(dialog.isVisible());
      button->click();
      QTest::keyClick(button, Qt::Key_Return);
    };
  }

  std::unique_ptr<TSimStation> Station = std::make_unique<TSimStation>();
  QPointer<TTolvaZielChipsLesenForm> Form;
  QString Gefragt;
};

TEST_F(ChipsLesenTest, CardsThatNeedNoQuestion)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001, {{"NCKen1", ncNichtAngetreten}});
  const int otto = Laeufer("Otto Moser", 2, 8000002, {{"ChipNrBck1", 8000012}});
  Team("Duo", Offen, {Laeufer("Eva Lang", 3, 8000003), Laeufer("Udo Kurz", 3, 8000004)});
  Laeufer("Ida Frei", 5, 8000005, {{"MietChip", true}});
  Laeufer("Max Roth", 6, 8000006, {{"ChipNrBck1", 8000001}});
  Laeufer("Lea Wolf", 7, 8000007);
  Laeufer("Tim Alt", 8, 8000008);
  Laeufer("Kai Disq", 9, 8000009, {{"NCKen1", ncDisqualifiziert}});
  Laeufer("Uwe Fuenf", 10, 12345);
  const std::pair<QString, QString> rows[] = {
      {Lauf(8000001, {31, 32}), "green 8000001 Anna Berger 3 [slip]"},
      {Lauf(8000001, {31, 32}), "green 8000001 Anna Berger 3 Gefunden"}, // her slip still waits
      {Lauf(8000001, {31, 32, 33}), "green 8000001 Anna Berger 6"},
      {Lauf(8000001, {31, 32}), "green 8000001 Anna Berger 6 Gefunden"},
      {"8000012 start@10:00:00 31@10:31:00", "red 8000012 Otto Moser 0 *** Zielstempel fehlt"},
      {Lauf(8000002, {31, 34}), "green 8000002 Otto Moser 5 Vom zweiten Chip ergaenzt: 34, Ziel [slip]"},
      {Lauf(8000002, {31, 34}), "green 8000002 Otto Moser 5 Gefunden"},
      {Lauf(8000002, {31, 34, 35}), "green 8000002 Otto Moser 10 Vom zweiten Chip ergaenzt: 35"},
      {Lauf(8000003, {31, 32}), "green 8000003 Eva Lang Noch unterwegs: Udo Kurz"},
      {Lauf(8000004, {32, 33}), "green 8000004 Udo Kurz 2 [slip]"},
      {Lauf(8000005, {36}), "green 8000005 Ida Frei 6 Leihchip [slip]"},
      {"8000006 start@10:00:00 31@10:31:00", "red 8000006 Max Roth 0 *** Zielstempel fehlt"},
      {Lauf(8000006, {31}), "green 8000006 Max Roth 1 [slip]"},
      {"8000007 31@10:31:00 finish@11:00:00", "red 8000007 Lea Wolf 1 *** Startzeit fehlt"},
      {"8000008 2026-04-30 33@10:20:00 34@14:00:00 2026-05-02 35@9:30:00 start@10:00:00 31@10:31:00 finish@11:00:00",
       "red 8000008 Tim Alt 13 *** Stempel vor dem Start oder nach dem Ziel: 3"},
      {"8000008 2026-04-30 33@10:20:00 34@14:00:00 2026-05-02 35@9:30:00 start@10:00:00 31@10:31:00 finish@11:00:00",
       "red 8000008 Tim Alt 13 *** Stempel vor dem Start oder nach dem Ziel: 3; Gefunden [slip]"},
      {Lauf(8000009, {31}), "green 8000009 Kai Disq Disqu [slip]"},
      {Lauf(12345, {31, 32}), "green 12345 Uwe Fuenf 3 [slip]"},
      {Lauf(12345, {31, 32}), "green 12345 Uwe Fuenf 3 Gefunden"},
  };
  Open();
  for (int row = 0; const auto &[karte, expected] : rows) {
    EXPECT_EQ(Lesen(karte), expected);
    EXPECT_EQ(Form->pn_LetzterChip->fld_LesLeihchip->isVisible(), expected.contains("Leihchip"));
    if (++row == 11 || row == 15)
      TakePicture(*Form, "ChipsLesen" + QString::number(row));
  }
  EXPECT_EQ(Wert("Teiln", anna, "NCKen1"), ncOK);
  EXPECT_EQ(Wert("Teiln", otto, "ChipNr1"), 8000012);
  EXPECT_EQ(Wert("Teiln", otto, "ChipNrBck1"), 8000002);
  for (const TRptLabelListe &columns : Form->ReportWriter.RptLabelListe)
    EXPECT_TRUE(columns.FehlendeFelder().isEmpty());

  // The log has every reading with its days, and tells the event nothing new.
  TTable log;
  WKDaten->CheckChipLogDB(1, log);
  OpenDBTable(log);
  EXPECT_EQ(log.Int("IdNr"), -1);
  const QList<TKarte> karten = ReadKartenLog(log);
  ASSERT_EQ(karten.size(), qsizetype(std::size(rows)));
  EXPECT_EQ(karten[14].Card.SI()->Posten[1].CodeTag, 4);
  const QString vorher = Stand();
  EXPECT_EQ(Nachlesen(OpenWindow<TTolvaZielLogDateienForm>()), "0 19 0");
  EXPECT_EQ(Stand(), vorher);
  EXPECT_EQ(log.RecordCount(), 19);
}

TEST_F(ChipsLesenTest, WhatOneOfATeamLacksIsToldWithEveryCardOfIt)
{
  WKDaten->WKArt = 1;
  WKDaten->WriteWKCfg();
  Team("Duo", Offen, {Laeufer("Eva Lang", 3, 8000003), Laeufer("Udo Kurz", 3, 8000004)});
  Laeufer("Max Roth", 6, 8000006);
  Open();
  EXPECT_EQ(Lesen("8000003 start@10:00:00 31@10:31:00"),
            "red 8000003 Eva Lang *** Zielstempel fehlt; Noch unterwegs: Udo Kurz");
  EXPECT_EQ(Lesen(Lauf(8000004, {31})), "red 8000004 Udo Kurz 1 *** Zielstempel fehlt: Eva Lang");
  EXPECT_EQ(Lesen(Lauf(8000003, {31})), "green 8000003 Eva Lang 1 [slip]");
  EXPECT_EQ(Lesen(Lauf(8000006, {31})), "red 8000006 Max Roth 1 *** ohne Mannschaft");
  Team("Paar", Offen,
       {Laeufer("Kai Da", 7, 8000007), Laeufer("Ute Krank", 7, 8000008, {{"NCKen1", ncNichtAngetreten}})});
  EXPECT_EQ(Lesen(Lauf(8000007, {31})), "red 8000007 Kai Da *** Nicht angetreten: Ute Krank");
  Team("Trio", Offen,
       {Laeufer("Ida Frei", 5, 8000005), Laeufer("Uwe Fuenf", 5, {}, {{"NCKen1", ncAufgegeben}}),
        Laeufer("Lea Wolf", 5, {}, {{"Ziel1", Zeit("1:00:00")}})});
  EXPECT_EQ(Lesen(Lauf(8000005, {31})), "green 8000005 Ida Frei"); // both are back, but not their punches
}

TEST_F(ChipsLesenTest, WhoIsNotEnteredIsSentToRegistrationOnlyWhereTheStartIsPunched)
{
  Open();
  for (const bool gestempelt : {true, false}) {
    WKDaten->EtappeChipOptions[1].PunchStartzeit = gestempelt;
    WKDaten->WriteWKCfg();
    Lesen(Lauf(8000050 + gestempelt, {31}), [&](QWidget &dialog) {
      const QString hinweis = Control<QLabel>(dialog, "lbl_Hinweis")->text();
      EXPECT_TRUE(hinweis.contains(gestempelt ? "\"Chips einlesen - Registration\"" : "\"Tagesmeldungen\"")) << hinweis;
    });
  }
}

TEST_F(ChipsLesenTest, AnUnknownCardWaitsWithAReserveEntryUntilItHasItsRunner)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, {});
  Open();
  Lesen(Lauf(8000050, {31}), Cancel);
  EXPECT_EQ(Gefragt, "Chip nicht gefunden: 8000050 after 8000050 Reserve *** Chip nicht gefunden");
  EXPECT_EQ(Anzahl("Teiln"), 3);
  EXPECT_EQ(Lesen(Lauf(8000050, {31}), StartNr(1)), "8000050 Anna Berger 1");
  EXPECT_EQ(Wert("Teiln", anna, "ChipNr1"), 8000050);
  EXPECT_EQ(Form->Schnellw.Anzahl(), 1);

  Lesen(Lauf(8000051, {32}), Cancel);
  Aendern("Teiln", otto, {{"ChipNr1", 8000051}});
  EXPECT_EQ(Lesen(Lauf(8000051, {32})), "green 8000051 Otto Moser 2 [slip]");
  EXPECT_EQ(Anzahl("Teiln"), 2);

  Script.Expect("inzwischen an anderer Stelle zugeordnet oder geloescht");
  Lesen(Lauf(8000054, {34}), [](QWidget &dialog) {
    TZuordnung zuordnung(1); // at another computer
    zuordnung.Loeschen(3);
    zuordnung.Commit();
    TypeStartNr(dialog, 1);
  });

  const auto gibAnna = [](const char *choice) {
    return [choice](QWidget &dialog) {
      OnNextDialog([choice](QWidget &konflikt) {
        EXPECT_TRUE(Control<QLabel>(konflikt, "lbl_Frage")->text().contains("Anna Berger"));
        Choose(choice)(konflikt);
      });
      TypeStartNr(dialog, 1);
    };
  };
  Lesen(Lauf(8000052, {33}), gibAnna("fld_Lassen"));
  EXPECT_EQ(Punkte(anna), 1);
  EXPECT_EQ(Lesen(Lauf(8000052, {33}), gibAnna("fld_Mischen")), "8000052 Anna Berger 4 Vom zweiten Chip ergaenzt: 33");
  EXPECT_EQ(Lesen(Lauf(8000053, {36}), gibAnna("fld_Tauschen")), "8000053 Anna Berger 6");
  EXPECT_EQ(CountLines(Form), 8); // one for each card that was put in: an answer takes the line of its question
}

TEST_F(ChipsLesenTest, ANumberOfSeveralEntriesAndAStartNumberOfSeveral)
{
  Laeufer("Eva Lang", 3, 8000003, {{"MietChip", true}});
  const int udo = Laeufer("Udo Kurz", 3, 8000003);
  Open();
  Laeufer("Adam Arndt", 4, 8000004);
  const int h45 = Kat("H45", {}), steinwald = Club("Steinwald", "SC");
  Laeufer("Felix Meyer-Øst", 145, 8000145, {{"KatNr", h45}, {"ClubNr", steinwald}});
  Laeufer("Ida Meyer", 46, 8000046);
  Lesen(Lauf(8000003, {31}), [&](QWidget &wahl) {
    const auto *liste = Control<QListWidget>(wahl, "fld_Teiln");
    EXPECT_TRUE(liste->item(1)->text().startsWith("Lang Eva")) << liste->item(1)->text();
    EXPECT_EQ(liste->selectedItems().size(), 0);
    for (const int startNr : {77, 3}) { // of nobody, and of two
      TypeStartNr(wahl, startNr);
      EXPECT_TRUE(wahl.isVisible());
    }
    TakePicture(wahl, "ChipTeilnWahl");
    const std::pair<QString, QString> rows[] = {
        {"45", "Startnummer unbekannt"}, {"steinw", "Bitte waehlen"}, {"ida m", "Meyer Ida"},
        {"Meyer M", "Bitte waehlen"},    {"meyer", "Bitte waehlen"},  {"meyer-ø", "Meyer-Øst Felix"},
        {"fe me", "Meyer-Øst Felix"},    {"145", "Meyer-Øst Felix"},  {"145 ida", "Keine Teilnehmer gefunden"}};
    auto *suchen = Control<QLineEdit>(wahl, "fld_Suchen");
    for (const auto &[typed, expected] : rows) {
      suchen->clear();
      TypeText(typed);
      const QList<QListWidgetItem *> gewaehlt = liste->selectedItems();
      if (gewaehlt.isEmpty())
        PressKey(Qt::Key_Return);
      const auto *fehler = wahl.findChild<TVNFehlerHintPanel *>();
      EXPECT_EQ(gewaehlt.isEmpty() ? fehler->text() : gewaehlt[0]->text().section(',', 0, 0), expected) << typed;
    }
    suchen->clear();
    TypeText("meyer");
    PressKey(Qt::Key_Tab);
    TypeText("fe"); // also in the list
    EXPECT_EQ(liste->selectedItems().size(), 1);
    suchen->clear();
    TypeText("neumann");
    Laeufer("Eva Neumann", 47, 8000047); // at the desk
    TypeText(" e");
    EXPECT_EQ(liste->selectedItems().size(), 1);
    suchen->clear();
    Keys("3 udo\n");
  });
  EXPECT_TRUE(Gefragt.startsWith("Chipnummer nicht eindeutig: 8000003")) << Gefragt;
  EXPECT_TRUE(Gefragt.endsWith("Leihchip")) << Gefragt;
  EXPECT_EQ(Punkte(udo), 1);
}

TEST_F(ChipsLesenTest, AQuestionWaitsForWhoTypesInAnotherWindow)
{
  const int anna = Laeufer("Anna Berger", 1, {}), udo = Laeufer("Udo Frei", 2, {});
  Open();
  const auto andere = OpenWindow<TTolvaZielChipsAuswertenForm>();
  ClickCell(andere->WorkGrid->ActiveView(), 0, "NCKommentar#");
  TypeText("Arm ");
  EXPECT_EQ(Lesen(Lauf(8000050, {31})), "red 8000050 Reserve *** Chip nicht gefunden");
  const auto isAsked = [] { return QApplication::activeModalWidget() != nullptr; };
  EXPECT_FALSE(RunUntil(isAsked, 3200)) << "while his text is not stored";
  TypeText("verletzt");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Wert("Teiln", anna, "NCKommentar1"), "Arm verletzt");
  EXPECT_FALSE(RunUntil(isAsked, 1000)) << "while he may go on";
  Answer([&](QWidget &dialog) {
    Keys("2\n"); // he was just beginning with the next one there
    PressKey(Qt::Key_Escape);
    QTest::qWait(1100);
    EXPECT_TRUE(dialog.isVisible());
    StartNr(1)(dialog);
  });
  EXPECT_EQ(Punkte(anna), 1);

  Activate(andere);
  PressKey(Qt::Key_Down);
  Lesen(Lauf(8000051, {31}));
  TZuordnung zuordnung(1); // at another computer
  zuordnung.Zuordnen(TWKCursor("Teiln", {{"KatNr", "=", ReserveKatNr}}).Int("IdNr"), udo);
  zuordnung.Commit();
  QTest::qWait(3100);
  TakeBeeps();
  TypeText("Bein");
  EXPECT_EQ(TakeBeeps().size(), 0) << "no question is open";
}

TEST_F(ChipsLesenTest, NobodyIsGreenWhenHisClassCannotGivePoints)
{
  const int leer = Bahn("Leer", {}), andere = Bahn("Andere", {36});
  const struct {
    TWerte Kat;
    QString Text;
  } cases[] = {
      {{{"BahnNr1", {}}, {"ScoRegel1", {}}}, "Der Kategorie fehlt: Bahn, Regel"},
      {{{"ScoRegel1", 99}}, "Der Kategorie fehlt: Regel"},
      {{{"BahnNr1", leer}}, "Der Kategorie fehlt: Posten mit Punkten"},
      {{{"ZeitLimit1", {}}}, "Der Kategorie fehlt: Zeitlimit"},
      {{{"ZeitLimit1", ZeitMinute}}, "Keine Punkte uebrig: 60 min gelaufen, Zeitlimit 1 min [slip]"},
      {{{"BahnNr1", andere}}, "Keine Punkte: seine Posten stehen nicht auf der Bahn [slip]"},
      {{{"BahnNr1", {}}, {"KatDoResult", false}}, ""},
  };
  Aendern("ScoRegel1", 1, {{"Strafe1", 1}});
  Open();
  int chipNr = 8000100;
  for (const auto &[werte, text] : cases) {
    const int kat = Kat(QString::number(++chipNr), {{"BahnNr1", Wert("Kat", Offen, "BahnNr1")},
                                                    {"ZeitLimit1", ZeitStunde},
                                                    {"ScoRegel1", 1},
                                                    {"EmitStartpunchKat1", true}});
    Aendern("Kat", kat, werte);
    Teiln("Anna Berger", kat, {}, {{"ChipNr1", chipNr}});
    const QString line = Lesen(Lauf(chipNr, {31, 32}));
    EXPECT_TRUE(text.isEmpty() ? line.startsWith("green") : line.startsWith("red") && line.endsWith(text)) << line;
  }
  Team("Duo", Offen, {Laeufer("Eva Lang", 3, 8000003), Laeufer("Udo Kurz", 3, 8000004)});
  Lesen(Lauf(8000003, {31}));
  EXPECT_TRUE(Lesen(Lauf(8000004, {32})).contains("kein Posten zaehlt fuer die ganze Mannschaft"));
}

// 45 was added when the course was made already, 46 is worth nothing, and 47 was never entered.
TEST_F(ChipsLesenTest, AControlThatIsOnNoCourseIsTold)
{
  Posten(1, {{45, 30}, {46, 0}});
  Laeufer("Anna Berger", 1, 8000001);
  Laeufer("Udo Kurz", 2, 8000002);
  Laeufer("Eva Lang", 3, 8000003); // who has not cleared her card
  Open();
  const QString line = Lesen(Lauf(8000001, {31, 45, 46, 47}));
  EXPECT_TRUE(line.startsWith("green") && line.endsWith("keiner Bahn, zaehlen nicht: 45, 47 [slip]")) << line;
  const TVNLabel *urteil = Form->pn_LetzterChip->fld_LesUrteil;
  EXPECT_LE(urteil->heightForWidth(urteil->width()), urteil->height()) << "nor does it hide the points";
  EXPECT_FALSE(Lesen("8000003 start@10:00:00 48@9:00:00 31@10:31:00 finish@11:00:00").contains("keiner Bahn"));
  Bahn("Andere", {45, 47});
  EXPECT_FALSE(Lesen(Lauf(8000002, {31, 45, 47})).contains("keiner Bahn")) << "they count for others";
}

// As the settings, the station and the result list have them. An old card, which does not know the half of the day,
// needs a start within 12 hours of the zero time.
TEST_F(ChipsLesenTest, LongAndNightEventsHaveTheRightTimes)
{
  const struct {
    int Dauer, Nullzeit, Limit, AndereKarte;
    QString Karte, Ergebnis;
  } events[] = {
      {0, 20, 2, 12340, "start@23:30:00 31@23:40:00 2026-05-03 32@0:20:00 finish@1:10:00", "1:40:00 3"},
      {0, 0, 8, 8000010, "start@20:00:00 31@21:00:00 2026-05-03 32@0:30:00 finish@2:00:00", "6:00:00 3"},
      {1, 9, 12, 12340, "start@9:00:00 31@15:00:00 32@20:00:00 33@20:30:00 finish@21:03:00", "12:03:00 3"},
      {2, 9, 24, 12340, "start@9:00:00 31@15:00:00 32@22:00:00 2026-05-03 33@6:00:00 finish@9:03:00", "24:03:00 3"},
      {2, 12, 48, 12340, "start@12:00:00 31@22:00:00 2026-05-03 32@8:00:00 33@19:00:00 2026-05-04 finish@6:20:00",
       "42:20:00 6"},
  };
  Aendern("ScoRegel1", 1, {{"Strafe1", 1}}); // for each minute
  Open();
  for (int nr = 1; const auto &[dauer, nullzeit, limit, andere, karte, ergebnis] : events) {
    const int kat = Kat("K" + QString::number(nr), {{"BahnNr1", Wert("Kat", Offen, "BahnNr1")},
                                                    {"ZeitLimit1", limit * ZeitStunde},
                                                    {"ScoRegel1", 1},
                                                    {"EmitStartpunchKat1", true}});
    Team("Duo", kat,
         {Teiln("Eva Alt", kat, {}, {{"ChipNr1", andere + nr}}),
          Teiln("Udo Neu", kat, {}, {{"ChipNr1", 8000000 + nr}})});
    if (nr > 1 && nullzeit * ZeitStunde != WKDaten->EtappeNullZeit[1])
      Script.Expect("ihre Uhrzeit behalten", mrYes);
    OnNextDialog([=](QWidget &dialog) {
      auto &form = dynamic_cast<TZRSICfgForm &>(dialog);
      form.fld_WKDauer->setCurrentIndex(dauer);
      form.fld_Nullzeit->SetWert(nullzeit * ZeitStunde);
      PressOK(dialog);
    });
    Control<QAbstractButton>(*Form, "miCSCfg")->click();
    for (const int chipNr : {andere + nr, 8000000 + nr}) {
      const QString line = Lesen(QString::number(chipNr) + ' ' + karte);
      EXPECT_TRUE(line.startsWith("green")) << line;
    }
    const auto liste = OpenList("TTolvaRptErgKategorienForm", 5500004);
    EXPECT_EQ(ListText(liste, {fidZeit, fidScoreErgebnis}).section('\n', -1), ergebnis) << nr;
    CloseWindow(liste);
    ++nr;
  }
}

TEST_F(ChipsLesenTest, OpenedAgainItShowsTheStoredCardsAndRefreshedWhatHoldsNow)
{
  Laeufer("Anna Berger", 1, 8000001);
  const int otto = Laeufer("Otto Moser", 2, {}), eva = Laeufer("Eva Lang", 3, 8000003);
  Open();
  Lesen(Lauf(8000050, {31}), Cancel);
  Lesen("8000003 32@10:32:00 finish@11:00:00");
  Lesen(Lauf(8000001, {31, 32}));
  const auto lines = [this] { return ListText(Form, {fidChipNr, fidName, fidScoreErgebnis, fidText}); };
  Script.Expect("noch Schnellwertungs-Abschnitte", mrNo);
  ASSERT_TRUE(CloseWindow(Form));
  Open();
  EXPECT_EQ(lines().remove('\001'), "8000050 Reserve *** Chip noch nicht zugeordnet\n"
                                    "8000003 Eva Lang 2 *** Startzeit fehlt\n8000001 Anna Berger 3");
  EXPECT_EQ(Form->pn_LetzterChip->Anzeige.ChipNr, 0);
  Lesen(Lauf(8000001, {31, 32}));
  {
    TZuordnung zuordnung(1);
    zuordnung.Zuordnen(4, otto);
    zuordnung.Commit();
  }
  Aendern("Teiln", eva, {{"Start1", 0}});
  Aendern("PosBes1", 32, {{"Score", 20}});
  Click(Form->miRefresh);
  QStringList zeilen = lines().remove('\001').split('\n');
  zeilen.removeDuplicates(); // her card was read twice, perhaps within a second
  EXPECT_EQ(zeilen.join('\n'), "8000050 Otto Moser 1\n8000003 Eva Lang 20\n8000001 Anna Berger 21");
  const QString shape = ListShape(Form);
  Click(Form->miRefresh);
  EXPECT_EQ(ListShape(Form), shape);
  for (const char *name : {"Moser-Oberhuber von der Wolkensteinalm zu Hohenaschau", "Moser"}) { // and back again
    EXPECT_EQ(CountLines(Form), 4 + (shape != ListShape(Form)));
    Aendern("Teiln", otto, {{"Name", name}});
    Click(Form->miRefresh);
  }
  EXPECT_EQ(ListShape(Form), shape);
  TWKCursor("Chip1", {{"IdNr", "=", otto}}).Delete(); // at another computer
  Click(Form->miRefresh);
  EXPECT_EQ(lines().section('\n', 0, 0), "8000050 Die Auslesung wurde geloescht");
}

TEST_F(ChipsLesenTest, ACardThatRanTwiceHasALineForEachRun)
{
  Laeufer("Anna Berger", 1, 8000001);
  const int otto = Laeufer("Otto Moser", 2, {});
  for (const int stunde : {11, 13}) {
    TKarte karte = SIKarte(Lauf(8000001, {stunde == 11 ? 31 : 32}));
    karte.LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(stunde, 5));
    SpeichereKarte(karte, 1);
  }
  Open();
  const auto refresh = [this](const std::function<void(TZuordnung &)> &anderswo) {
    TZuordnung zuordnung(1);
    anderswo(zuordnung);
    zuordnung.Commit();
    Click(Form->miRefresh);
    return ListText(Form, {fidName, fidScoreErgebnis, fidText}).remove('\001').replace('\n', ", ");
  };
  EXPECT_EQ(refresh([](TZuordnung &) {}), "Anna Berger 1, Reserve *** Chip noch nicht zugeordnet");
  EXPECT_EQ(refresh([&](TZuordnung &z) { z.Zuordnen(otto + 1, otto); }), "Anna Berger 1, Otto Moser 2");
  EXPECT_EQ(refresh([&](TZuordnung &z) { z.Loeschen(otto); }), "Anna Berger 1, Die Auslesung wurde geloescht");
}

TEST_F(ChipsLesenTest, WhileTheCableIsOutNobodyGoesByTheLastGreen)
{
  Laeufer("Anna Berger", 1, 8000001);
  Open();
  Lesen(Lauf(8000001, {31}));
  const auto text = [this] { return Form->pn_LetzterChip->fld_LesUrteil->text(); };
  EXPECT_EQ(text(), "OK, 1 Punkte");
  Station.reset();
  EXPECT_TRUE(RunUntil([&] { return text().contains("Kabel"); })) << text();
  TakePicture(*Form, "ChipsLesenKabel");
  Station = std::make_unique<TSimStation>();
  EXPECT_TRUE(RunUntil([&] { return text().isEmpty(); })) << text();
}

TEST_F(ChipsLesenTest, TheSameCardWithOtherPunchesNeverOverwritesARunOrACorrection)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  Open();
  Lesen(Lauf(8000001, {31}));
  Lesen(Lauf(8000001, {32}), PressOK); // the default keeps the first
  EXPECT_TRUE(Gefragt.endsWith("Reserve *** Chip wurde schon mit anderen Stempeln gelesen")) << Gefragt;
  EXPECT_EQ(Punkte(anna), 1);
  EXPECT_EQ(Lesen(Lauf(8000001, {32}), Choose("fld_Tauschen")), "8000001 Anna Berger 2");
  EXPECT_EQ(Anzahl("Chip1"), 2);
  {
    TZuordnung zuordnung(1);
    TChipSatz satz = *zuordnung.Auslesung(anna);
    satz.Stempel.Add(0, 36, Zeit("0:40:00"));
    satz.ZielStempel.CodeZeit = Zeit("0:59:00");
    satz.ManuellZeit = QDateTime::currentDateTime();
    zuordnung.Speichern(satz, anna);
    zuordnung.Commit();
  }
  EXPECT_EQ(Lesen(Lauf(8000001, {32})), "green 8000001 Anna Berger 8 Gefunden");
  Lesen("8000001 start@10:00:00 32@10:32:00 36@10:40:00 33@10:41:00 finish@10:59:00", Cancel); // only added
  EXPECT_EQ(Punkte(anna), 8);
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit("0:59:00"));
}

TEST_F(ChipsLesenTest, EmitCardsOfAMassStartThatWereSetToZeroBeforeOrNever)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  Aendern("Kat", Offen, {{"EmitStartpunchKat1", false}});
  Laeufer("Anna Berger", 1, 204711, {{"Start1", 0}});
  Laeufer("Otto Moser", 2, 204712, {{"Start1", 0}});
  Laeufer("Uwe Spaet", 4, 204714, {{"Start1", 0}});
  AppCfg->emitLeseGeraet = emMTR; // which tells when it has read them
  Station.reset();
  Station = std::make_unique<TSimStation>(TSimStation::EmitMTR);
  Open();
  ASSERT_TRUE(Station->Read("204714 start@10:00:00 31@10:10:00 finish@10:50:00"));
  EXPECT_TRUE(RunUntil([&] { return CountLines(Form) == 1 && LogText(Form).contains("Die Uhr geht anders"); }));
  EXPECT_EQ(Lesen("204711 start@8:55:00 31@10:10:00 finish@10:50:00 read@10:51:00"),
            "green 204711 Anna Berger 1 [slip]");
  EXPECT_TRUE(Lesen("204711 start@8:52:00 31@10:07:00 finish@10:47:00 read@10:50:00") // after the clock was set
                  .startsWith("red 204711 Anna Berger 1 *** Beim ersten Einlesen ging die Uhr um 180 s anders"));
  EXPECT_EQ(Lesen("204712 start@7:00:00 31@8:10:00 32@10:20:00 finish@10:50:00 read@10:51:00"),
            "red 204712 Otto Moser 3 *** Stempel vor dem Start oder nach dem Ziel: 1");

  // Its clock stands still 18 hours after it was set to zero.
  Laeufer("Eva Lang", 3, 204713, {{"Start1", 0}});
  const QString stehend = "204713 Eva Lang 7 *** Stempel vor dem Start oder nach dem Ziel: 2";
  EXPECT_EQ(Lesen("204713 2026-05-01 start@16:00:00 2026-05-02 33@10:51:00 34@10:51:00 finish@10:51:00 read@10:51:00"),
            "red " + stehend);
  Click(Form->miRefresh);
  EXPECT_EQ(LastLine(Form), stehend);

  // Full of other runs: nothing of today's is on it.
  Laeufer("Ida Voll", 5, 204715, {{"Start1", 0}});
  EXPECT_EQ(Lesen("204715 start@10:00:00 " + QString("31@10:10:00 ").repeated(47) +
                  "248@10:49:00 250@10:50:00 32@10:52:00 finish@10:54:00"),
            "red 204715 Ida Voll 1 *** Der Chip war voll: Stempel koennen fehlen");

  // Now the start is punched, which they have not done.
  Aendern("Kat", Offen, {{"EmitStartpunchKat1", true}});
  Laeufer("Udo Frueh", 6, 204716);
  const QString frueh = "204716 start@8:30:00 31@10:10:00 finish@10:50:00 read@10:51:00";
  EXPECT_EQ(Lesen(frueh), "red 204716 Udo Frueh 1 *** Startzeit fehlt");
  for (int idNr = 1; idNr <= 5; ++idNr)
    Aendern("Teiln", idNr, {{"Start1", -2 * ZeitStunde}}); // the zero time is wrong
  Click(Form->miRefresh);
  EXPECT_EQ(LastLine(Form), "204716 Udo Frueh 1");
}

TEST_F(ChipsLesenTest, AnEmitCardIsKnownAgainByItsOwnSeconds)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  const int anna = Laeufer("Anna Berger", 1, 204711);
  Laeufer("Otto Moser", 2, 204712);
  Station.reset();
  Station = std::make_unique<TSimStation>(TSimStation::Emit250);
  Open();
  EXPECT_EQ(Lesen(Lauf(204711, {31, 32})), "green 204711 Anna Berger 3 [slip]");
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("1:00:00"));
  Lesen(Lauf(204712, {31})); // the reader reports a card once as long as no other comes
  const QString vorher = Stand();
  EXPECT_EQ(Lesen(Lauf(204711, {31, 32}) + " read@11:01:40"), "green 204711 Anna Berger 3 Gefunden");
  EXPECT_EQ(Nachlesen(OpenWindow<TTolvaZielLogDateienForm>()), "0 3 0");
  EXPECT_EQ(Stand(), vorher);

  // Somebody has run with it, too, and it was not set to zero between them.
  Lesen(Lauf(204712, {31}));
  const QString danach = Lauf(204711, {31, 32}).replace("finish", "248") + " 250@11:01:00 33@12:33:00 finish@13:00:00";
  Lesen(danach, Cancel);
  EXPECT_TRUE(Gefragt.endsWith("Chip wurde schon mit anderen Stempeln gelesen")) << Gefragt;
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("1:00:00"));
  Lesen(Lauf(204712, {31}));
  EXPECT_EQ(Lesen(danach, Choose("fld_Tauschen")), "204711 Anna Berger 6") << "she had gone back for it herself";
}

TEST_F(ChipsLesenTest, ThreeHundredCardsAreStoredWhileAQuestionStaysOpen)
{
  constexpr int Count = 300;
  for (int nr = 1; nr <= Count + 2; ++nr)
    Laeufer("Anna Berger" + QString::number(nr), nr, nr <= Count ? 8000000 + nr : 0);
  Open();
  Lesen(Lauf(8000900, {36}), [&](QWidget &frage) {
    for (int nr = 1; nr <= Count; ++nr)
      ASSERT_TRUE(Station->Read(Lauf(8000000 + nr, {31})));
    ASSERT_TRUE(Station->Read(Lauf(8000901, {35}))); // its question waits its turn
    ASSERT_TRUE(Station->Read(Lauf(8000900, {36}))); // its runner wonders
    EXPECT_EQ(Anzahl("Chip1"), Count + 2);
    EXPECT_EQ(QApplication::activeModalWidget(), &frage);
    OnNextDialog(StartNr(Count + 2));
    TypeStartNr(frage, Count + 1);
  });
  EXPECT_TRUE(RunUntil([] { return Punkte(Count + 2) == 5; }));
  EXPECT_EQ(Punkte(Count + 1), 6);
  EXPECT_FALSE(ListText(Form, {fidName}).contains("Reserve"));
}

TEST_F(ChipsLesenTest, WithoutTheEventCardsGoIntoTheEmergencyLogUntilItsButtonIsPressed)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002);
  Open();
  {
    const auto back = TakeEventAway();
    EXPECT_EQ(Lesen(Lauf(8000001, {31})), "orange 8000001 In der Notfall-Log-Datei gespeichert");
    Click(Form->btn_NotfallEnde); // too early
    EXPECT_TRUE(Form->lbl_Notfall->isVisible());
    EXPECT_TRUE(LogText(Form).contains("Notfall-Modus aktiv: Laufwerk nicht bereit")) << LogText(Form);
  }
  EXPECT_EQ(Lesen(Lauf(8000002, {32})), "orange 8000002 In der Notfall-Log-Datei gespeichert");
  EXPECT_EQ(Form->lbl_Notfall->text(), "Notfall-Modus aktiv [2]");
  EXPECT_EQ(Anzahl("Chip1"), 0);
  TakePicture(*Form, "ChipsLesenNotfall");
  Script.Expect("nur in der Notfall-Log-Datei", mrNo);
  EXPECT_FALSE(CloseWindow(Form));

  Click(Form->btn_NotfallEnde);
  EXPECT_FALSE(Form->lbl_Notfall->isVisible());
  EXPECT_EQ(Punkte(anna), 1);
  EXPECT_EQ(Punkte(otto), 2);
  EXPECT_EQ(Form->Schnellw.Anzahl(), 0);
  TTable notfall;
  WKDaten->CheckNotfallChipLogDB(1, notfall);
  notfall.Open();
  EXPECT_EQ(notfall.RecordCount(), 0) << "another event of this computer would take them, too";
}

TEST_F(ChipsLesenTest, WhetherARunFromBeforeTheEventCountsIsAskedOnce)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002);
  const int eva = Laeufer("Eva Lang", 3, 8000003);
  WKDaten->EtappeNzDatum[1] = QDate::currentDate().addDays(2); // a mistake
  WKDaten->WriteWKCfg();
  for (const auto &[karte, antwort] : {std::pair(Lauf(8000001, {31}), mrNo), {Lauf(8000003, {33}), mrYes}}) {
    Open();
    if (antwort == mrNo) { // nobody has this card, so the next one asks again
      Script.Expect("Zaehlt der Lauf trotzdem", mrYes);
      Lesen(Lauf(8000050, {35}), Cancel);
    }
    Script.Expect("Zaehlt der Lauf trotzdem", antwort);
    EXPECT_TRUE(Lesen(karte).contains("*** Vor diesem Wettkampf gelaufen: ")) << LogText(Form);
    EXPECT_TRUE(RunUntil([&] { return Script.Failures().isEmpty(); }));
    TakePicture(*Form, "ChipsLesenVorWettkampf");
    if (antwort == mrNo)
      EXPECT_TRUE(Lesen(Lauf(8000002, {32})).contains("*** Vor diesem Wettkampf gelaufen: "));
    EXPECT_EQ(Punkte(anna), antwort == mrNo ? -1 : 1); // who waited follows
    EXPECT_EQ(Punkte(otto), antwort == mrNo ? -1 : 2);
    EXPECT_EQ(Punkte(eva), antwort == mrNo ? -1 : 3);
    if (antwort == mrYes)
      Script.Expect("Schnellwertungs-Abschnitte zu drucken", mrNo);
    EXPECT_TRUE(CloseWindow(Form));
  }
}

TEST_F(ChipsLesenTest, TheWindowNamesItsEventAndSaysWhenThatWasTheLastOne)
{
  for (const int chipNr : {8000050, 8000051, 8000052}) {
    TKarte karte = SIKarte(Lauf(chipNr, {31}));
    karte.LeseZeit = karte.LeseZeit.addDays(chipNr == 8000052 ? 0 : -2); // the last one by mistake
    SpeichereKarte(karte, 1);
  }
  for (const auto &[tageHer, istVorbei] : {std::pair(0, false), {2, true}, {100, false}, {365, true}}) {
    if (tageHer == 365) // a copy that has the date of last year; that of 100 days ago is like a demo event
      TWKCursor("Chip1").DeleteAll();
    WKDaten->EtappeNzDatum[1] = QDate::currentDate().addDays(-tageHer);
    WKDaten->WriteWKCfg();
    Open();
    EXPECT_TRUE(Form->windowTitle().contains(WKDaten->Bez));
    EXPECT_EQ(LogText(Form).contains("Dieser Wettkampf war am "), istVorbei) << tageHer;
    EXPECT_TRUE(CloseWindow(Form));
  }
}

TEST_F(ChipsLesenTest, ACrashInTheEmergencyModeIsRemembered)
{
  Laeufer("Anna Berger", 1, 8000001);
  SpeichereKarte(SIKarte(Lauf(8000001, {35})), 1); // the card was used before
  {
    const QString morgens = "8000001 start@8:00:00 32@8:32:00 finish@9:00:00", // of another event
        spaeter = "8000001 2026-05-03 start@10:00:00 36@10:36:00 finish@11:00:00";
    const std::pair<QDateTime, QString> gelesen[] = {
        {QDateTime(QDate(2026, 5, 1), QTime(11, 5)), Lauf(8000001, {31})},
        {QDateTime(QDate(2026, 5, 2), QTime(9, 5)), morgens},
        {QDateTime(QDate(2026, 5, 2), QTime(10, 5)), Lauf(8000001, {33})}, // the computer is an hour behind
        {QDateTime(QDate(2026, 5, 2), QTime(12, 5)), Lauf(8000001, {34})},
        {QDateTime(QDate(2026, 5, 2), QTime(12, 6)), Lauf(8000001, {35})},
        {QDateTime(QDate(2026, 5, 3), QTime(11, 5)), spaeter}};
    TKartenLeser leser(1);
    for (const auto &[zeit, line] : gelesen) {
      TKarte karte = SIKarte(line);
      karte.LeseZeit = zeit;
      leser.InNotfallLog(karte);
    }
  }
  Open();
  EXPECT_TRUE(LogText(Form).contains("Log-Dateien einlesen holen: 2")) << LogText(Form);
  EXPECT_EQ(Nachlesen(OpenWindow<TTolvaZielLogDateienForm>()), "0 1 2");
  Form->close();
  Open();
  EXPECT_FALSE(LogText(Form).contains("Log-Dateien einlesen holen")) << LogText(Form);
}

TEST_F(ChipsLesenTest, QuestionsWaitUntilTheEventIsBack)
{
  const int anna = Laeufer("Anna Berger", 1, {}), otto = Laeufer("Otto Moser", 2, {});
  Laeufer("Eva Lang", 3, 8000003);
  Open();
  {
    std::shared_ptr<void> back;
    Script.Expect("Laufwerk nicht bereit"); // once
    Lesen(Lauf(8000050, {31}), [&](QWidget &frage) {
      ASSERT_TRUE(Station->Read(Lauf(8000051, {32})));
      back.reset(new auto(TakeEventAway()));
      TypeStartNr(frage, 1);
    });
    EXPECT_TRUE(Lesen(Lauf(8000003, {33})).startsWith("orange"));
    RunUntil([] { return false; }, 100);
  }
  Click(Form->btn_NotfallEnde);
  Answer(StartNr(2));
  Answer(StartNr(1));
  EXPECT_EQ(Punkte(anna), 1);
  EXPECT_EQ(Punkte(otto), 2);
}

const TProcessStep Busy("Busy folder", [](const QStringList &arguments) {
  TTable teiln(arguments[0], "Teiln");
  teiln.Open();
  const TBatch batch(arguments[0]);
  teiln.Edit();
  teiln.Set("Num1", 1);
  teiln.Post();
  puts("busy");
  fflush(stdout);
  return getchar();
});

TEST_F(ChipsLesenTest, ABusyFolderHoldsUpOneCardOnly)
{
  Laeufer("Anna Berger", 1, 8000001);
  Open();
  const auto other = TProcessStep::Start("Busy folder", {WKDaten->aktWKVerz});
  ASSERT_TRUE(other->waitForReadyRead(-1));
  const TLocksRefused looks;
  int first = 0;
  for (int nr = 1; nr <= 5; ++nr) {
    EXPECT_TRUE(Lesen(Lauf(8000000 + nr, {31})).startsWith("orange"));
    first = first > 0 ? first : looks.Count();
  }
  EXPECT_GT(first, 1);
  EXPECT_LE(looks.Count(), first + 4) << "the others do not wait again";
  other->kill();
  other->waitForFinished(-1);
}

TEST_F(ChipsLesenTest, ACardThatCannotBeWrittenAnywhereGetsNoSignal)
{
  Laeufer("Anna Berger", 1, 8000001);
  Open();
  {
    const TFullDisk full;
    Station->Insert(Lauf(8000001, {31}));
    RunUntil([this] { return CountLines(Form) == 1; });
    RunUntil([this] { return Station->IsAcknowledged(); }, 200);
  }
  EXPECT_FALSE(Station->IsAcknowledged());
  EXPECT_TRUE(LastLine(Form).contains("*** Nicht gespeichert!")) << LastLine(Form);
  EXPECT_EQ(Form->pn_LetzterChip->Anzeige.Farbe, TChipAnzeige::Rot);
  Station->Remove();
  EXPECT_EQ(Lesen(Lauf(8000001, {31})), "orange 8000001 In der Notfall-Log-Datei gespeichert");
}

TEST_F(ChipsLesenTest, ACardGoesOnWhenOnlyItsLogFails)
{
  Laeufer("Anna Berger", 1, 8000001);
  const TReadOnlyFolder logs(WKDaten->GetAktLogVerz());
  Open();
  EXPECT_EQ(Lesen(Lauf(8000001, {31})), "green 8000001 Anna Berger 1 Log-Datei konnte nicht geschrieben werden [slip]");
}

TEST_F(ChipsLesenTest, RegistrationMakesARunnerOfTheReserveEntry)
{
  const int club = Club("Berg", "OLV");
  WKDaten->EtappeChipOptions[1].PunchStartzeit = false;
  WKDaten->WriteWKCfg();
  Aendern("Kat", Offen, {{"EmitStartpunchKat1", false}});
  Script.Expect("falls Startstempel verwendet werden", mrYes);
  Open<TTolvaZielChipsLesenIdForm>();
  EXPECT_EQ(Lesen(Lauf(8000001, {31}) + " name=Anna_Berger",
                  [](QWidget &dialog) {
                    PressOK(dialog); // the class is missing
                    Control<QComboBox>(dialog, "fld_Club")->setCurrentIndex(1);
                    Control<QComboBox>(dialog, "fld_Kat")->setCurrentText("Offen");
                    TakePicture(dialog, "ChipAnmeldung");
                    QTest::keyClick(Control<QWidget>(dialog, "fld_Name"), Qt::Key_Return);
                  }),
            "8000001 Anna Berger 1");
  EXPECT_EQ(Wert("Teiln", 1, "ClubNr"), club);
  EXPECT_EQ(Wert("Teiln", 1, "IstStartgeld").toDouble(), 12);
  EXPECT_EQ(Wert("Teiln", 1, "Zeit1"), Zeit("1:00:00"));
  EXPECT_EQ(Lesen(Lauf(8000002, {32}) + " name=Otto_Moser", PressOK), "8000002 Otto Moser 2"); // in the last class
}

// 25 people, of whom ten are entered: five with their cards, three without one, and two who share one.
class TrainingTest : public ChipsLesenTest, public testing::WithParamInterface<int>
{
protected:
  void SetUp() override
  {
    ChipsLesenTest::SetUp();
    Translator.SetLanguage(GetParam());
  }

private:
  QWidget Owner;
  TMLTranslator Translator{&Owner};
};

INSTANTIATE_TEST_SUITE_P(DeutschAndEnglish, TrainingTest, testing::Values(2, 3));

TEST_P(TrainingTest, ATrainingEvening)
{
  const int damen =
                Kat("Damen", {{"Maennlich", false}, {"BahnNr1", 1}, {"ZeitLimit1", 2 * ZeitStunde}, {"ScoRegel1", 1}}),
            verein = Club("Berg", "OLV");
  for (int nr = 1; nr <= 10; ++nr)
    Laeufer(QString("Gast Nr%1").arg(nr), nr,
            nr <= 5   ? 8000000 + nr
            : nr <= 8 ? 0
                      : 8000009,
            {{"KatNr", nr % 2 ? damen : Offen}, {"ClubNr", verein}, {"Maennlich", nr % 2 == 0}});
  for (int idNr = 6; idNr <= 8; ++idNr)
    Aendern("Teiln", idNr, {{"ChipNr1", {}}});
  Open<TTolvaZielChipsLesenIdForm>();
  for (int nr = 1; nr <= 25; ++nr) {
    SCOPED_TRACE(nr);
    const int chip = nr == 10 ? 8000010 : 8000000 + nr; // the tenth has borrowed another card in the end
    const QString karte = Lauf(chip, {31, 32});
    if (nr <= 5) {
      Lesen(karte);
      continue;
    }
    Lesen(karte, [&](QWidget &dialog) {
      Control<QLineEdit>(dialog, "fld_Vorname")->setText("Gast");
      Control<QLineEdit>(dialog, "fld_Name")->setText(QString("Nr%1").arg(nr));
      EXPECT_EQ(Control<QListWidget>(dialog, "fld_Gemeldet")->isVisible(), nr <= 10);
      Control<QComboBox>(dialog, "fld_Kat")->setCurrentText(nr % 2 ? "Damen" : "Offen");
      Control<QComboBox>(dialog, "fld_Club")->setCurrentIndex(1);
      PressOK(dialog);
    });
  }
  EXPECT_EQ(Anzahl("Teiln"), 25) << "each is there once";
  EXPECT_EQ(Anzahl("Chip1"), 25) << "and nobody is missing who is back";
  for (int idNr = 1; idNr <= 25; ++idNr) {
    SCOPED_TRACE(idNr);
    EXPECT_EQ(Wert("Teiln", idNr, "Name"), QString("Nr%1").arg(idNr));
    EXPECT_EQ(Wert("Teiln", idNr, "KatNr"), idNr % 2 ? damen : Offen);
    EXPECT_EQ(Wert("Teiln", idNr, "Maennlich").toBool(), idNr % 2 == 0);
    EXPECT_EQ(Wert("Teiln", idNr, "ClubNr"), verein);
  }
}

TEST_F(ChipsLesenTest, WhoComesWithoutAnEntryIsRegisteredOnceAsHimself)
{
  const int damen = Kat("Damen", {{"Maennlich", false}, {"BahnNr1", 1}, {"ZeitLimit1", 2 * ZeitStunde}}),
            eva = Laeufer("Eva Lang", 5, 0, {{"ChipNr1", {}}});
  Laeufer("Ida Frei", 6, 8000009);
  Laeufer("Max Frei", 7, 8000009); // they share a card
  Aendern("Kat", Offen, {{"Maennlich", {}}});
  Open<TTolvaZielChipsLesenIdForm>();
  const auto gemeldet = [](QWidget &dialog, int row) {
    auto *liste = Control<QListWidget>(dialog, "fld_Gemeldet");
    EXPECT_TRUE(liste->isVisible());
    TakePicture(dialog, "ChipAnmeldungGemeldet");
    if (row >= 0)
      liste->setCurrentRow(row);
    PressOK(dialog);
  };
  Lesen(Lauf(8000001, {31}) + " name=Eva_Lang", [&](QWidget &dialog) { gemeldet(dialog, -1); });
  EXPECT_EQ(Wert("Teiln", eva, "ChipNr1"), 8000001) << "chosen by her name, and not entered a second time";
  Lesen(Lauf(8000009, {32}), [&](QWidget &dialog) {
    PressOK(dialog);
    EXPECT_TRUE(dialog.isVisible()) << "which of the two";
    gemeldet(dialog, 1);
  });
  EXPECT_EQ(Wert("Teiln", eva + 2, "Ziel1"), Wert("Teiln", eva, "Ziel1"));
  EXPECT_EQ(Anzahl("Teiln"), 3);

  const auto neu = [&](const QString &kat, int sex) {
    return [=](QWidget &dialog) {
      auto *liste = Control<QComboBox>(dialog, "fld_Kat");
      QTest::keyClicks(liste, "Q");
      EXPECT_EQ(liste->currentIndex(), -1) << "the class of the one before does not hold";
      QTest::keyClick(liste, Qt::Key_Backspace);
      QTest::keyClicks(liste, kat.left(2));
      QTest::qWait(500); // he types slowly
      QTest::keyClicks(liste, kat.mid(2));
      EXPECT_EQ(liste->currentText(), kat);
      if (sex >= 0) {
        PressOK(dialog);
        EXPECT_TRUE(dialog.isVisible()) << "a class for both does not tell";
        Control<QComboBox>(dialog, "fld_Sex")->setCurrentIndex(sex);
      }
      auto *verein = Control<QComboBox>(dialog, "fld_Club");
      QTest::keyClicks(verein, "X");
      PressOK(dialog);
      EXPECT_TRUE(dialog.isVisible()) << "there is no such club";
      QTest::keyClick(verein, Qt::Key_Backspace);
      PressOK(dialog);
    };
  };
  Lesen(Lauf(8000011, {31}) + " name=Ute_Neu", neu("Damen", -1));
  Lesen(Lauf(8000012, {31}) + " name=Eva_Neu", neu("Offen", 1));
  EXPECT_FALSE(Wert("Teiln", 4, "Maennlich").toBool());
  EXPECT_FALSE(Wert("Teiln", 5, "Maennlich").toBool());
  EXPECT_EQ(Wert("Teiln", 4, "KatNr"), damen);

  // The same card again, now with her brother.
  Lesen(Lauf(8000012, {33}), [](QWidget &konflikt) {
    OnNextDialog([](QWidget &dialog) {
      Control<QLineEdit>(dialog, "fld_Vorname")->setText("Udo");
      Control<QLineEdit>(dialog, "fld_Name")->setText("Neu");
      Control<QComboBox>(dialog, "fld_Sex")->setCurrentIndex(0);
      PressOK(dialog);
    });
    Choose("fld_Anderer")(konflikt);
  });
  EXPECT_EQ(Wert("Teiln", 6, "Vorname"), "Udo");
  EXPECT_EQ(Wert("Teiln", 5, "Vorname"), "Eva");

  Lesen(Lauf(8000013, {31}) + " name=Ida_Frei", [&](QWidget &dialog) {
    auto *liste = Control<QListWidget>(dialog, "fld_Gemeldet");
    QTest::mouseClick(liste->viewport(), Qt::LeftButton, {}, liste->visualItemRect(liste->item(1)).center());
    EXPECT_TRUE(Control<QWidget>(dialog, "fld_Club")->isEnabled()) << "another one of that name";
    neu("Damen", -1)(dialog);
  });
  EXPECT_EQ(Wert("Teiln", 7, "KatNr"), damen);
}

} // namespace
