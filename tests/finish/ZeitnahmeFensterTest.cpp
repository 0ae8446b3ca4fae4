// The windows at the line, with simulated stations.

#include "chipdrivers/net/StempelEmpfaenger.h"
#include "entries/WKCursor.h"
#include "finish/ZielTest.h"
#include "finish/lists/ZRZielZeitnahmeNetzwerkUpdateForm.h"
#include "finish/windows/StartNrListe.h"
#include "finish/windows/ZRZielZeitnahmeForms.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/MLTranslator.h"
#include "kit/GridKit.h"
#include "platform/tables/Folder.h"
#include "simulator/SimStation.h"

#include <QTcpServer>

#define ASSERT_SOON(condition) ASSERT_TRUE(RunUntil([&] { return bool(condition); }))

namespace {

// Another program at the line, which tells each time that it has stored.
const TProcessStep Zeitnahme("Zeitnahme", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  TMessageScript script;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const auto form = OpenWindow<TZRZielZeitnahmeSIForm>();
  for (int nr = 101; nr <= 109; ++nr)
    form->fld_AssignStartnr->Add(nr, false);
  QString told = WKDaten->GetLogsFolder();
  puts(qPrintable(told));
  fflush(stdout);
  RunUntil(
      [&] {
        if (const QString hint = form->stf_Hint->text(); hint.contains(':') && std::exchange(told, hint) != hint) {
          puts(qPrintable(hint));
          fflush(stdout);
        }
        return false;
      },
      60'000);
  return 1;
});

// Tells where it listens, and then each record.
const TProcessStep Empfaenger("Empfaenger", [](const QStringList &) {
  const auto tell = [](const QByteArray &line) {
    puts(line.constData());
    fflush(stdout);
  };
  QTcpServer server;
  server.listen(QHostAddress::LocalHost);
  tell(QByteArray::number(server.serverPort()));
  server.waitForNewConnection(60'000);
  QTcpSocket *socket = server.nextPendingConnection();
  for (QByteArray bytes; socket && socket->waitForReadyRead(60'000);)
    for (bytes += socket->readAll(); bytes.size() >= OnlineStempelRecSize; bytes.remove(0, OnlineStempelRecSize))
      tell(bytes.first(OnlineStempelRecSize).toHex());
  return 0;
});

class ZeitnahmeFensterTest : public TZielTest
{
protected:
  void SetUp() override
  {
    TZielTest::SetUp();
    for (int nr = 1; nr <= 9; ++nr)
      Laeufer("Nr" + QString::number(nr), {{"ChipNr1", 8000000 + nr}});
    Station.Unit.Mode = TSimStation::FinishLine;
    Station.Unit.Protocol = 3;
  }
  void TearDown() override
  {
    if (Form) {
      Script.Expect("wirklich die Zeitnahme beenden", mrYes);
      CloseWindow(Form);
    }
    TZielTest::TearDown();
  }
  template <class TForm = TZRZielZeitnahmeSIForm> void OpenForm()
  {
    const QPointer<TForm> form = OpenWindow<TForm>({}, {1366, 700});
    Form = form;
    Grid = form->template findChild<TGridView *>("tvFinishLog");
  }

  void TypeStartNr(const QString &numbers)
  {
    for (const QString &nr : numbers.split(' ')) {
      QTest::keyClicks(Form->fld_StartNr, nr);
      QTest::keyClick(Form->fld_StartNr, Qt::Key_Return);
    }
  }
  static QDateTime Uhr(int minute, int second, int ms = 0) // of the day
  {
    return {QDate(2026, 5, 2), QTime(10, minute, second, ms)};
  }
  void Press(const char *button) { Click(Control<QWidget>(*Form, button)); }
  static QString LogText(const TBaseReportForm &list) // its last lines
  {
    QStringList texts;
    for (const TReportZeile &line : list.ReportWriter.ZeilenListe)
      texts += line.Zeilentext.join(' ');
    return texts.mid(texts.size() - 4).join('|');
  }
  QString Ziel(int idNr)
  {
    const int ziel = Wert("Teiln", idNr, "Ziel1").toInt();
    return ziel < KeineZeit ? TWKZeit(ziel, MMMSS).RptText() : "-";
  }

  TSimStation Station;
  QPointer<TZRZielZeitnahmeBaseForm> Form;
  TGridView *Grid = nullptr;
};

TEST_F(ZeitnahmeFensterTest, NumbersTypedAheadGetTheTimesOfTheBeam)
{
  OpenForm();
  TypeStartNr("101 103 102");
  EXPECT_FALSE(Form->rb_ZTypStart->isEnabled()); // the station stands at the finish
  for (const int ms : {0, 250, 500})
    Station.Pulse(Uhr(45, 0, ms));
  Station.Pulse(Uhr(45, 2));
  Station.Punch(8000004, Uhr(45, 5));
  ASSERT_SOON(Ziel(4) != "-");
  EXPECT_EQ(ShownTexts(Grid, "StartNr"), "101 103 102 104");
  EXPECT_EQ(ShownTexts(Grid, "Zeit"), "10:45:00 10:45:00 10:45:00 10:45:02");
  EXPECT_EQ(ShownTexts(Grid, "Stempel").trimmed(), "10:45:05");
  EXPECT_TRUE(Form->fld_AssignStartnr->IsEmpty());

  // By hand, while the next ones arrive.
  ClickCell(Grid, 0, "StartNr");
  TypeText("105");
  Station.Pulse(Uhr(46, 0));
  ASSERT_SOON(Grid->RowCount() == 5);
  PressKey(Qt::Key_Return);
  EXPECT_EQ(Ziel(1) + ' ' + Ziel(5), "- 45:00");
  Grid->FocusRow(3);
  Press("btn_ZeitDown");
  EXPECT_EQ(Ziel(4), "46:00");
  Press("btn_ZeitUpTausch");
  EXPECT_EQ(Ziel(4), "45:02"); // that time had nobody
  Press("btn_CancelTime");
  EXPECT_EQ(Ziel(4), "-");

  Press("btn_StopCS");
  Station.Pulse(Uhr(47, 0));
  ASSERT_SOON(Form->fld_AnzZeiten->Value() == 1);
  EXPECT_EQ(Grid->RowCount(), 5);
  Press("btn_StartCS");
  EXPECT_EQ(Grid->RowCount(), 6);
  TypeStartNr("108");
  QTest::keyClicks(Form->fld_StartNr, "106"); // typed beside the time it is meant, not the next one of the list
  QTest::keyClicks(Form->fld_Manuellzeit, "10:48:00");
  QTest::keyClick(Form->fld_Manuellzeit, Qt::Key_Return);
  EXPECT_EQ(Ziel(6), "48:00");
  EXPECT_TRUE(Form->fld_AssignStartnr->Contains(108));
}

// Every fourth one by his card, the others by their numbers. What goes wrong is put right by hand behind the next
// runner.
TEST_F(ZeitnahmeFensterTest, TwoHundredRunnersCrossTheLine)
{
  constexpr int Anz = 200, Zweimal = 50, Vertauscht = 100, Verschrieben = 121, OhneStart = 150;
  for (int nr = 10; nr <= Anz; ++nr)
    Laeufer("Nr" + QString::number(nr), {{"ChipNr1", 8000000 + nr}});
  Aendern("Teiln", OhneStart, {{"Start1", KeineZeit}});
  OpenForm();
  const auto wann = [](int nr) { return Uhr(40, 0).addMSecs(nr * 700); };
  const auto select = [&](int nr, int ms = 0) { // the row of his time
    const int zeit = (wann(nr).time().msecsSinceStartOfDay() + ms) / 10 - WKDaten->EtappeNullZeit[1];
    for (int row = Grid->RowCount() - 1; row >= 0; --row)
      if (qAbs(Grid->Value(row, "Zeit").toInt() - zeit) <= 1)
        return Grid->FocusRow(row);
    ADD_FAILURE() << "no time of " << nr;
  };
  const QHash<int, std::function<void()>> berichtigen{{Zweimal + 1, // his card has found the time too many
                                                       [&] {
                                                         select(Zweimal, 300);
                                                         Press("btn_ZeitDown");
                                                       }},
                                                      {Vertauscht + 1,
                                                       [&] {
                                                         select(Vertauscht);
                                                         QTest::keyClick(Grid, Qt::Key_Down,
                                                                         Qt::ControlModifier | Qt::ShiftModifier);
                                                       }},
                                                      {Verschrieben, [&] {
                                                         select(Verschrieben);
                                                         Grid->FocusColumn("StartNr");
                                                         Grid->setFocus();
                                                         TypeText(QString::number(100 + Verschrieben));
                                                         PressKey(Qt::Key_Return);
                                                       }}};
  int zeiten = 0;
  for (int nr = 1; nr <= Anz; ++nr) {
    const bool isByCard = nr % 4 == 3;
    const int typed = nr == Vertauscht       ? Vertauscht + 1
                      : nr == Vertauscht + 1 ? Vertauscht
                      : nr == Verschrieben   ? Anz
                                             : nr;
    if (!isByCard)
      TypeStartNr(QString::number(100 + typed));
    Station.Pulse(wann(nr));
    if (nr == Zweimal)
      Station.Pulse(wann(nr).addMSecs(300));
    if (isByCard)
      Station.Punch(8000000 + nr, wann(nr).addSecs(4));
    if (const auto fehler = berichtigen.value(nr - 1))
      fehler();
    zeiten += nr == Zweimal ? 2 : 1;
    ASSERT_SOON(Grid->RowCount() == zeiten && Form->fld_AssignStartnr->IsEmpty());
    if (isByCard)
      ASSERT_SOON(!ShownTexts(Grid, "ChipNr").isEmpty() && Ziel(nr) != "-");
  }
  for (int nr = 1; nr <= Anz; ++nr) {
    const int ziel = wann(nr).time().msecsSinceStartOfDay() / 1000 * 100 - WKDaten->EtappeNullZeit[1];
    EXPECT_EQ(Ziel(nr), nr == OhneStart ? "-" : TWKZeit(ziel, MMMSS).RptText()) << nr;
  }
}

TEST_F(ZeitnahmeFensterTest, TheSpaceBarTakesTheTimeOfItsPress)
{
  Station.Unplug();
  Script.Expect("angeschlossen");
  OpenForm<TZRZielZeitnahmePCUhrForm>();
  int &nullzeit = WKDaten->EtappeNullZeit[1];
  const auto uhr = [] { return QTime::currentTime().msecsSinceStartOfDay() / 10; };
  const auto seitNullzeit = [&] { return (uhr() - nullzeit + ZeitTag) % ZeitTag; };
  nullzeit = (uhr() - ZeitStunde + ZeitTag) % ZeitTag;
  WKDaten->WriteWKCfg();
  TypeStartNr("101");
  Form->fld_StartNr->setFocus();
  QKeyEvent key(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier, " ");
  const int vorher = seitNullzeit();
  const qint64 uptime =
      std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch())
          .count();
  const int nachher = seitNullzeit();
  key.setTimestamp(quint64(quint32(uptime - 3000))); // the program was busy for three seconds
  QApplication::sendEvent(Form->fld_StartNr, &key);
  ASSERT_EQ(Anzahl("FinishLog1"), 1);
  const int zeit = Wert("FinishLog1", 1, "Zeit").toInt() + 300;
  EXPECT_TRUE(vorher - 2 <= zeit && zeit <= nachher + 2) << vorher << ' ' << zeit << ' ' << nachher;
  EXPECT_TRUE(Form->fld_StartNr->text().isEmpty());
}

TEST_F(ZeitnahmeFensterTest, APressIsATimeWhateverElseGoesOn)
{
  Station.Unplug();
  Script.Expect("angeschlossen");
  OpenForm<TZRZielZeitnahmePCUhrForm>();
  const auto press = [&](QWidget *focus) { QTest::keyClick(focus, Qt::Key_Space); };
  {
    const TFullDisk full;
    Script.Expect("");
    press(Form);
  }
  press(Form);
  Click(Form->btn_NotfallEnde);
  EXPECT_EQ(Anzahl("FinishLog1"), 2);

  QDialog question(Form);
  auto *answer = new QPushButton(&question);
  Connect(answer, &QPushButton::clicked, &question, [] { ADD_FAILURE() << "answered by a runner"; });
  question.show();
  press(answer);
  EXPECT_EQ(Anzahl("FinishLog1"), 3);
}

TEST_F(ZeitnahmeFensterTest, WhoCorrectsATimeKeepsItsRow)
{
  OpenForm();
  TypeStartNr("101 102");
  Station.Pulse(Uhr(45, 0));
  Station.Pulse(Uhr(45, 1));
  ASSERT_SOON(Ziel(2) != "-");
  EXPECT_EQ(Grid->FocusedRow(), 1);
  ClickCell(Grid, 0, "Zeit");
  Station.Pulse(Uhr(45, 2));
  ASSERT_SOON(Grid->RowCount() == 3);
  QTest::keyClick(Grid, Qt::Key_Down, Qt::ControlModifier | Qt::ShiftModifier);
  EXPECT_EQ(Ziel(1) + ' ' + Ziel(2), "45:01 45:00");
  TypeText("103"); // the next one, whom he sees coming meanwhile
  PressKey(Qt::Key_Return);
  EXPECT_TRUE(Form->fld_AssignStartnr->Contains(103));
}

TEST_F(ZeitnahmeFensterTest, ANumberIsNeverTypedInVain)
{
  OpenForm();
  TypeStartNr("999 101"); // the second one replaces the unknown one
  Press("btn_StopCS");
  TypeText("102"); // the button still has the keys
  PressKey(Qt::Key_Return);
  Press("btn_StartCS");
  EXPECT_TRUE(Form->fld_AssignStartnr->Contains(101) && Form->fld_AssignStartnr->Contains(102));

  // A time waits while its runner is being put in the right place.
  Form->move(QPoint(700, 0) - QPoint(Form->width(), 0)); // a drag ends on the screen
  auto *numbers = Form->findChild<TGridView *>("tvStartNr");
  const auto middle = [&](int row) { return numbers->CellRect(row, numbers->Column("StartNr")).center(); };
  QTest::mousePress(numbers->viewport(), Qt::LeftButton, {}, middle(0));
  for (const int x : {1, 0})
    QTest::mouseMove(numbers->viewport(), middle(1) + QPoint(x, 0));
  Station.Pulse(Uhr(45, 0));
  ASSERT_SOON(Form->fld_AnzZeiten->Value() == 1);
  QTest::mouseRelease(numbers->viewport(), Qt::LeftButton, {}, middle(1));
  EXPECT_EQ(Ziel(1) + ' ' + Ziel(2), "- 45:00");

  QTest::keyClicks(Form->fld_StartNr, "101"); // the beam has missed him
  QTest::keyClicks(Form->fld_Manuellzeit, "10:46:00");
  QTest::keyClick(Form->fld_Manuellzeit, Qt::Key_Return);
  EXPECT_EQ(Ziel(1), "46:00");
  EXPECT_TRUE(Form->fld_AssignStartnr->IsEmpty());
}

TEST_F(ZeitnahmeFensterTest, AnEmitDeviceTakesTheTimesAndAnotherOneHearsTheCards)
{
  Station.Unplug();
  TSimStation karten(TSimStation::Emit250), zeiten(TSimStation::EmitText);
  WKDaten->ChipSystem = 0;
  WKDaten->WriteWKCfg();
  for (int nr = 1; nr <= 3; ++nr)
    Aendern("Teiln", nr, {{"ChipNr1", 207000 + nr}});
  OpenForm<TZRZielZeitnahmeEmitForm>();
  const auto &zeitnehmer = dynamic_cast<TZRZielZeitnahmeEmitForm &>(*Form).Zeitnehmer;
  ASSERT_TRUE(Form->Station.IsReady() && zeitnehmer.IsReady());
  EXPECT_NE(Form->Station.DeviceName(), zeitnehmer.DeviceName());
  zeiten.Pulse(Uhr(45, 0));
  zeiten.Pulse(Uhr(45, 1)); // none of them is taken for a card told again
  ASSERT_SOON(Grid->RowCount() == 2);
  karten.Insert("207001 31@10:20:00");
  ASSERT_SOON(Ziel(1) != "-");
  karten.Insert("207002 31@10:20:00");
  ASSERT_SOON(Ziel(2) != "-");
  EXPECT_EQ(Ziel(1) + ' ' + Ziel(2), "45:00 45:01");

  Press("btn_StopCS");
  zeiten.Pulse(Uhr(46, 0));
  karten.Insert("207003 31@10:20:00");
  ASSERT_SOON(Form->fld_AnzZeiten->Value() == 1 && Form->fld_AnzStempel->Value() == 1);
  EXPECT_EQ(Grid->RowCount(), 2);
  Press("btn_StartCS");
  EXPECT_EQ(Ziel(3), "46:00");
}

TEST_F(ZeitnahmeFensterTest, WithoutTheEventTheTimesGoOnAndAreTakenOverLater)
{
  OpenForm();
  TypeStartNr("101 102 103");
  Station.Pulse(Uhr(45, 0));
  ASSERT_SOON(Ziel(1) != "-");
  const QString here = EventFolder(), away = here + "_away";
  ASSERT_TRUE(QDir().rename(here, away));
  Station.Pulse(Uhr(45, 1));
  ASSERT_SOON(Form->btn_NotfallEnde->isVisible());
  Station.Pulse(Uhr(45, 2));
  ASSERT_SOON(Form->fld_AssignStartnr->IsEmpty());
  ASSERT_TRUE(QDir().rename(away, here));

  // Killed now, another window takes them over, and the first one finds them there.
  const auto update = OpenWindow<TZRZielZeitnahmeNetzwerkUpdateForm>();
  for (const QString ergebnis : {"Eingefuegt: 2", "Eingefuegt: 0"}) {
    Script.Expect("Protokoll");
    Click(update->btn_Start);
    EXPECT_TRUE(LogText(*update).contains(ergebnis));
  }
  CloseWindow(update);
  Click(Form->btn_NotfallEnde);
  EXPECT_EQ(Ziel(1) + ' ' + Ziel(2) + ' ' + Ziel(3), "45:00 45:01 45:02");
  EXPECT_EQ(Anzahl("FinishLog1"), 3);
}

TEST_F(ZeitnahmeFensterTest, KilledWithoutItsEventEveryTimeIsThereOnce)
{
  const QString here = EventFolder(), away = here + "_away";
  const auto process = TProcessStep::Start("Zeitnahme", {here, Folder("Other")});
  ASSERT_SOON(process->canReadLine());
  const QString logs = QString::fromUtf8(process->readLine()).trimmed();
  for (int nr = 1; nr <= 9; ++nr) {
    if (nr == 5)
      ASSERT_TRUE(QDir().rename(here, away));
    Station.Pulse(Uhr(45, nr));
    const QByteArray zeit = "45:0" + QByteArray::number(nr);
    ASSERT_TRUE(RunUntil([&] { return process->canReadLine() && process->readLine().contains(zeit); })) << nr;
  }
  process->kill();
  process->waitForFinished(-1);
  ASSERT_TRUE(QDir().rename(away, here));

  const auto update = OpenWindow<TZRZielZeitnahmeNetzwerkUpdateForm>();
  update->Log.OpenDatei(JoinPath(logs, "FinishLog1_EM.DAT"));
  for (const QString ergebnis : {"Eingefuegt: 5", "Eingefuegt: 0"}) {
    Script.Expect("Protokoll");
    Click(update->btn_Start);
    EXPECT_TRUE(LogText(*update).contains(ergebnis)) << LogText(*update);
    EXPECT_EQ(Anzahl("FinishLog1"), 9);
    for (int nr = 1; nr <= 9; ++nr)
      EXPECT_EQ(Ziel(nr), "45:0" + QString::number(nr));
  }
}

TEST_F(ZeitnahmeFensterTest, AReceiverThatGoesAwayHoldsNothingUp)
{
  const QScopedValueRollback lange(TStempelSender::SafeMs, 3600'000); // nothing counts as sent before
  const auto empfaenger = TProcessStep::Start("Empfaenger", {});
  const auto naechste = [&] {
    return RunUntil([&] { return empfaenger->canReadLine(); }) ? empfaenger->readLine().trimmed() : QByteArray();
  };
  OpenForm();
  Form->Sendung.fld_Servername->setCurrentText("localhost");
  Form->Sendung.fld_Port->SetValue(naechste().toInt());
  Form->Sendung.Start();
  TypeStartNr("101 102 103");
  Station.Pulse(Uhr(45, 0));
  // Behind the name of the computer: finish, code 999, card 8000001, no day, 10:45:00
  const QByteArray zeit = "09e70301127a00ffffffff300d3b00";
  EXPECT_EQ(naechste().mid(42), zeit);
  Press("btn_CancelTime");
  EXPECT_EQ(naechste().mid(42), "09e70301127a0000000000012a7515"); // no time
  ClickCell(Grid, 0, "StartNr");
  TypeText("101");
  PressKey(Qt::Key_Return);
  EXPECT_EQ(naechste().last(8), zeit.last(8)); // he was right at first

  Aendern("Teiln", 2, {{"Start1", KeineZeit}}); // which is on his card
  Station.Pulse(Uhr(45, 1));
  ASSERT_SOON(Anzahl("FinishLog1") == 2);
  TWKCursor teiln("Teiln");
  teiln.Locate("IdNr", 2);
  teiln.Edit();
  teiln.Set("Start1", Start);
  HoleZielNach(teiln, 1);
  teiln.Post();
  QMetaObject::invokeMethod(Control<QTimer>(*Form, "NachholTimer"), "timeout");
  EXPECT_EQ(naechste().mid(42), "09e70302127a00ffffffff940d3b00");

  kill(pid_t(empfaenger->processId()), SIGSTOP);
  Station.Pulse(Uhr(45, 2));
  ASSERT_SOON(Ziel(3) != "-");
  EXPECT_TRUE(Form->Sendung.Sender.IsWaiting());
  empfaenger->kill();
  empfaenger->waitForFinished(-1);
  ASSERT_SOON(ShownTexts(Grid, "SentOK") == "Nein Nein Nein");
}

TEST_F(ZeitnahmeFensterTest, EveryWindowFitsASmallScreenInBothLanguages)
{
  QWidget owner;
  TMLTranslator translator(&owner);
  for (const int language : {2, 3}) {
    translator.SetLanguage(language);
    for (const QString name : {"TZRZielZeitnahmeSIForm", "TZRZielZeitnahmePCUhrForm", "TZRZielZeitnahmeEmitForm",
                               "TZRZielZeitnahmeNetzwerkUpdateForm"}) {
      Station.Unit.Mode = name.contains("PCUhr") ? 4 : TSimStation::FinishLine;
      if (name.contains("EmitForm"))
        Script.Expect("");
      const auto form = OpenWindow(name, {}, {1366, 700});
      TakePicture(*form, name + QString::number(language));
      EXPECT_TRUE(form->width() <= 1366 && form->height() <= 700) << name;
      if (!name.contains("Netzwerk"))
        Script.Expect("", mrYes);
      CloseWindow(form);
    }
  }
}

} // namespace
