// A weekend: a rehearsal in an event of its own, two events on the next day and one more on Sunday, all with the same
// hired cards. Two laptops read them and send them to a server, which is off at times. Each card must get into the
// event in which it was run with, though nobody looks which ones the laptops still have.

#include "chipreading/LesenKit.h"
#include "finish/Verbleib.h"
#include "kit/WallClock.h"
#include "platform/tables/Folder.h"

#include <iostream>
#include <poll.h>

namespace {

// An event day and a time are enough, as the test stays within May 2026: Uhr(2, "14:00") is 2 May
// 2026 at 14:00.
QDateTime Uhr(int tag, const QString &zeit)
{
  return QDateTime(QDate(2026, 5, tag), QTime::fromString(zeit, "H:mm"));
}

// --- a laptop: it does what it is told, a line each

class TLeseLaptop
{
public:
  // Runs in a process of its own. The folders for user data and stations are pointed to this
  // laptop's temporary folder first; the configuration and the station are optionals so that they
  // can be built after that, in the body.
  explicit TLeseLaptop(int port)
      : FPort(port)
  {
    SetUserFoldersRoot(FFolder.path());
    SeeStationsOf(FFolder.path());
    FAppCfg.emplace();
    // The laptop's own event is none of the four the server opens, so it cannot tell into which of
    // them a card belongs.
    const QString event = FFolder.filePath("Irgendeiner");
    QDir().mkpath(event);
    TTolvaWKDaten().CreateNeuenWK(event, 1);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(event);
    WKDaten->ChipSystem = 1;
    WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
    WKDaten->WriteWKCfg();
    FStation.emplace();
  }

  int Run()
  {
    // As the condition of RunUntil, poll() lets the laptop go on working between commands. It
    // looks at the descriptor and not at what std::cin has buffered, therefore the other side has
    // to wait for the answer before it sends the next line.
    pollfd in{0, POLLIN, 0};
    // The first "da" is no command: Tue answers it with "fertig", and that is the greeting the
    // test waits for after the start.
    for (std::string line = "da"; line != "ende";) {
      std::cout << qUtf8Printable(Tue(QString::fromStdString(line))) << std::endl;
      RunUntil([&] { return poll(&in, 1, 1) > 0; }, 600'000);
      // A stream that has already failed leaves the string alone, so without this preset the loop
      // would go on when the other side is gone.
      line = "ende";
      std::getline(std::cin, line);
    }
    DeleteOpenWindows();
    WKDaten.reset();
    for (const QString &failure : FScript.Failures())
      std::cout << qUtf8Printable(failure) << std::endl;
    return int(!FScript.Failures().isEmpty() || testing::Test::HasFailure());
  }

private:
  QString Tue(const QString &befehl)
  {
    const QString was = befehl.section(' ', 0, 0), womit = befehl.section(' ', 1);
    if (was == "uhr") {
      SetWallClock(QDateTime::fromString(womit, Qt::ISODate));
    } else if (was == "oeffne") {
      return MitAntworten(womit, [this] {
        FForm = OpenWindow<TTolvaZielChipsLesenForm>();
        SetNetzwerk(FForm, FPort, "geheim");
      });
    } else if (was == "lies") {
      return FStation->Read(womit) ? "fertig" : "kein Signal";
    } else if (was == "beende") {
      return MitAntworten(womit, [this] { Click(FForm->btn_NotfallEnde); });
    } else if (was == "schliesse") {
      if (FForm->lbl_Notfall->isVisible())
        FScript.Expect("Trotzdem schliessen", mrYes);
      return CloseWindow(FForm) ? "fertig" : "offen";
    }
    return "fertig";
  }

  // To what is asked about the cards from before, for each day.
  QString MitAntworten(const QString &antworten, const std::function<void()> &step)
  {
    // A "ja" is a yes, another word a no. SkipEmptyParts matters for a bare "oeffne": splitting
    // the empty rest would otherwise give one empty word, and with it the wait for a question that
    // does not come.
    for (const QString &antwort : antworten.split(' ', Qt::SkipEmptyParts))
      FScript.Expect("an keinen Server gegangen sind: 1 (", antwort == "ja" ? mrYes : mrNo);
    step();
    // An expected question that has not come yet counts as a failure, so an empty list means that
    // the questions have been asked and answered.
    return RunUntil([this] { return FScript.Failures().isEmpty(); }) ? "fertig" : "keine Frage";
  }

  const int FPort;
  const QTemporaryDir FFolder;
  std::optional<TTolvaAppCfg> FAppCfg;
  TMessageScript FScript;
  std::optional<TSimStation> FStation;
  QPointer<TTolvaZielChipsLesenForm> FForm;
};

const TProcessStep LeseLaptop("Leselaptop",
                              [](const QStringList &arguments) { return TLeseLaptop(arguments[0].toInt()).Run(); });

// --- the server

class GeliehenTest : public TLesenTest
{
protected:
  static constexpr int Karten = 8;

  // LegeAn calls the SetUp of the base class once for each event; here it would make one too many.
  void SetUp() override {}

  // An event in which everybody starts at the zero time, with the card of his number.
  void LegeAn(const QString &name, const QDateTime &nullzeit)
  {
    TLesenTest::SetUp();
    WKDaten->EtappeNzDatum[1] = nullzeit.date();
    // Hundredths of a second since midnight: 18:00 gives 64,800,000 ms and so 6,480,000.
    WKDaten->EtappeNullZeit[1] = nullzeit.time().msecsSinceStartOfDay() / 10;
    WKDaten->WriteWKCfg();
    for (int nr = 1; nr <= Karten; ++nr)
      Laeufer(name + " Laeufer" + QString::number(nr), nr, 8000000 + nr);
    // The event is let go before its folder is renamed; the old path is then free for the next
    // SetUp.
    WKDaten.reset();
    CloseDataFolder(EventFolder());
    ASSERT_TRUE(QDir().rename(EventFolder(), Folder() + '/' + name));
  }

  void StelleUhren(const QDateTime &uhr) const
  {
    SetWallClock(uhr);
    for (const auto &laptop : Laptops)
      Sage(laptop, "uhr " + uhr.toString(Qt::ISODate));
  }
  void Oeffne(const QString &name, const QDateTime &uhr)
  {
    StelleUhren(uhr);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(Folder(name));
    Server = OpenWindow<TTolvaZielChipReaderServerForm>();
    EXPECT_FALSE(LogText(Server).contains("Log-Dateien einlesen holen")) << LogText(Server);
    SetNetzwerk(Server, Port, "geheim");
  }
  void Sage(const std::unique_ptr<QProcess> &laptop, const QString &befehl) const
  {
    laptop->write(befehl.toUtf8() + '\n');
    EXPECT_EQ(Antwort(laptop), "fertig") << befehl;
  }
  static QString Antwort(const std::unique_ptr<QProcess> &laptop)
  {
    // A laptop that has ended stops the wait too. If it left no line, the answer is empty, which
    // is not "fertig", and the time limit need not be sat out.
    EXPECT_TRUE(RunUntil([&] { return laptop->canReadLine() || laptop->state() == QProcess::NotRunning; }));
    return QString::fromUtf8(laptop->readLine()).trimmed();
  }

  // Each with another control, and after another time than in the other events.
  static QString Karte(int nr, const QDateTime &start)
  {
    // Card 3 of an event that starts on 2 May at 10:00 gives "lies 8000003 2026-05-02
    // start@10:00:00 34@10:03:00 finish@10:23:00". The control is 31 + nr % 6, from which
    // JedeKarteIstDaEinmal works out the points.
    const auto nach = [&](int minuten) { return start.addSecs(60 * minuten).toString("@HH:mm:ss"); };
    return QString("lies %1 %2 start%3 %4%5 finish%6")
        .arg(8000000 + nr)
        .arg(start.toString("yyyy-MM-dd"), nach(0))
        .arg(31 + nr % 6)
        .arg(nach(nr), nach(20 + nr));
  }

  void AllesFehlt(int vonVorher)
  {
    // The cards from the event before arrive on their own, so the wait is for their number and for
    // the scripted question; the exact comparison afterwards catches one too many.
    EXPECT_TRUE(RunUntil([&] { return Anzahl("Chip1") >= vonVorher && Script.Failures().isEmpty(); }));
    EXPECT_EQ(Anzahl("Chip1"), vonVorher);
    const TVerbleib verbleib = FindVerbleib(1, TStationsStempel(1));
    EXPECT_EQ(std::ranges::count(verbleib.Teiln.values(), vbFehlt, &TTeilnVerbleib::Art), Karten);
    const auto logs = OpenWindow<TTolvaZielLogDateienForm>();
    EXPECT_EQ(logs->spAuswahl->SelectedKeys().size(), 0);
    EXPECT_TRUE(CloseWindow(logs));
  }
  void JedeKarteIstDaEinmal(int vonVorher)
  {
    EXPECT_TRUE(RunUntil([&] { return Anzahl("Chip1") >= Karten + vonVorher; }, 10'000));
    EXPECT_EQ(Anzahl("Chip1"), Karten + vonVorher);
    EXPECT_EQ(Anzahl("Teiln"), Karten + vonVorher);
    for (int nr = 1; nr <= Karten; ++nr)
      EXPECT_EQ(Punkte(nr), 1 + nr % 6) << nr;
  }

  // The server is off while some of the cards are read, and at the end loses its event for a moment. One laptop is
  // closed meanwhile.
  void Lauf(const QDateTime &start)
  {
    StelleUhren(start.addSecs(3600));
    // Cards 1 and 2 are read with the server on. It is off for 3, 4 and 5: odd numbers go to
    // laptop 1, so laptop 0 holds card 4 alone, the one card that the question at "oeffne ja"
    // speaks of. From 6 on the server is back.
    for (int nr = 1; nr <= Karten; ++nr) {
      if (nr == 3)
        SetNetzwerk(Server, Port, "");
      if (nr == 6) {
        Sage(Laptops[0], "schliesse");
        SetNetzwerk(Server, Port, "geheim");
        Sage(Laptops[0], "oeffne ja");
        Sage(Laptops[1], "beende");
      }
      // Lives until the end of this round, so the last card is read and answered while the event's
      // folder is gone, and the folder returns before the click below.
      std::shared_ptr<void> back;
      if (nr == Karten)
        back = WirdGetrennt();
      Sage(Laptops[nr % 2], Karte(nr, start));
    }
    Click(Server->btn_NotfallEnde);
  }
  std::shared_ptr<void> WirdGetrennt() const
  {
    const QString here = QDir::cleanPath(WKDaten->aktWKVerz), away = here + ".away";
    EXPECT_TRUE(QDir().rename(here, away));
    // A shared_ptr calls its deleter even for a null pointer; a unique_ptr would not.
    return {nullptr, [=](void *) { EXPECT_TRUE(QDir().rename(away, here)); }};
  }

  const int Port = FreePort();
  std::unique_ptr<QProcess> Laptops[2];
  QPointer<TTolvaZielChipReaderServerForm> Server;
};

TEST_F(GeliehenTest, EachCardGetsIntoTheEventInWhichItWasRunWith)
{
  const std::pair<QString, QDateTime> wettkaempfe[] = {{"Probe", Uhr(1, "18:00")},
                                                       {"Vormittag", Uhr(2, "10:00")},
                                                       {"Nachmittag", Uhr(2, "14:00")},
                                                       {"Sonntag", Uhr(3, "10:00")}};
  for (const auto &[name, start] : wettkaempfe)
    LegeAn(name, start);
  for (auto &laptop : Laptops) {
    laptop = TProcessStep::Start("Leselaptop", {QString::number(Port)});
    ASSERT_EQ(Antwort(laptop), "fertig");
  }

  QDate gestern;
  for (const auto &[name, start] : wettkaempfe) {
    SCOPED_TRACE(qPrintable(name));
    const int vonVorher = gestern.isValid() ? 2 : 0;
    Oeffne(name, start.addSecs(-1800));
    if (vonVorher > 0)
      Script.Expect("Zaehlt der Lauf trotzdem", mrNo);
    Sage(Laptops[0], vonVorher > 0 ? "oeffne ja" : "oeffne");
    // Laptop 0 was closed and asks at each later opening. Laptop 1 stayed open and asks only when
    // the date has changed: "beende ja" for Vormittag and Sonntag, a bare "beende" for Nachmittag.
    Sage(Laptops[1], vonVorher == 0 ? "oeffne" : gestern < start.date() ? "beende ja" : "beende");
    gestern = start.date();
    AllesFehlt(vonVorher);
    Lauf(start);
    JedeKarteIstDaEinmal(vonVorher);

    // With the server off, card 2 stays on laptop 0 and card 3 on laptop 1; they are the two of
    // vonVorher in the next round.
    SetNetzwerk(Server, Port, "");
    for (const int nr : {0, 1}) // once more, while everybody is packing up
      Sage(Laptops[nr], Karte(2 + nr, start.addSecs(3600)));
    Sage(Laptops[0], "schliesse"); // the other one only goes to sleep
    Script.Expect("Schnellwertungs-Abschnitte zu drucken", mrNo);
    ASSERT_TRUE(CloseWindow(Server));
    WKDaten.reset();
  }
  Sage(Laptops[1], "schliesse");
  for (const auto &laptop : Laptops) {
    laptop->write("ende\n");
    EXPECT_TRUE(laptop->waitForFinished(60'000) && laptop->exitCode() == 0) << laptop->readAll().toStdString();
  }
}

} // namespace
