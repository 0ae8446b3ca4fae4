// The second day of a score event, at two computers: here the line, the radio controls and the cards, there the board,
// the screen and the live results of the service. Somebody is deleted, somebody changes his class, the zero time is put
// off, and the service is away for a while. In the end every place that shows a result shows the same, and every punch
// has arrived once.

#include "chipdrivers/net/StempelSender.h"
#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "finish/windows/ZRZielZeitnahmeForms.h"
#include "kit/GridKit.h"
#include "online/WebTest.h"
#include "online/lists/ZRRptOResultsUploadPunchesForm.h"
#include "platform/tables/Folder.h"
#include "scoring/Auswertung.h"
#include "simulator/SimStation.h"
#include "speaker/FunkNetz.h"
#include "speaker/windows/ZRSpSpeakerForm.h"

#include <iostream>
#include <poll.h>

namespace {

// HE and DE are the numbers the two classes get because OpenWettkampf creates HE first and DE
// second in a new event. The card of a runner is ErsteKarte plus his number, so Cleo has 8000003.
constexpr int ZweiterTag = 2, HE = 1, DE = 2, ErsteKarte = 8000000;
// Counts from 1, so one value serves as start number, as IdNr of the entry and, less one, as index
// into Starter. This holds while the names stand in the same order in both.
enum { Ada = 1, Bea, Cleo, Dora, Eva, Fay, Gina };

// Funk holds the times at controls 31 and 32, Karte the codes in the order of punching. Fay has no
// second radio time and no card, so she must not be passed to Funk with 2, or to Lies.
const struct {
  const char *Name;
  int Klasse;
  QString Start, Funk[2], Ziel; // after the zero time of the morning
  QString Karte;
} Starter[] = {{"Ada", HE, "0:00:00", {"0:10:00", "0:25:00"}, "0:40:00", "31 33 32 34"},
               {"Bea", HE, "0:02:00", {"0:14:00", "0:26:00"}, "0:40:30", "32 31 34 33"},
               {"Cleo", HE, "0:04:00", {"0:15:00", "0:30:00"}, "0:46:00", "31 32 34"}, // has not found 33
               {"Dora", HE, "0:06:00", {"0:17:00", "0:33:00"}, "0:50:00", "31 32 33 34"},
               {"Eva", DE, "0:00:00", {"0:12:00", "0:28:00"}, "0:45:00", "31 32 33 34"},
               {"Fay", DE, "0:02:00", {"0:13:00", ""}, "0:32:00", ""}, // leads with the card of a friend
               {"Gina", DE, "0:04:00", {"0:16:00", "0:34:00"}, "0:52:00", "34 33 32 31"}};
// Finish less start: Bea 40:30 - 2:00 = 38:30, Dora 50:00 - 6:00 = 44:00. The places begin again
// at Dora, who has moved to the other class by then. Fay would lead it with 30:00 if she were not
// deleted.
const QString Schlussstand = "1 Bea 38:30, 2 Ada 40:00, 3 Cleo 42:00, 1 Dora 44:00, 2 Eva 45:00, 3 Gina 48:00";

// Brings a list into the form of Schlussstand: place, first name and time, with runners parted by
// a comma. Tafel and BeimDienst build the same form, so the places can be compared as plain
// strings.
QString ErgebnisZeilen(const TBaseReportForm *list)
{
  return ListText(list, {fidPlatz, fidVorname, fidZeit}).remove('\001').split('\n', Qt::SkipEmptyParts).join(", ");
}

// --- the other computer: it does what it is told, a line each, and its windows follow the event by themselves

class TZweiterComputer
{
public:
  // The arguments come in the order in which the test passes them to Start: event folder, host of
  // the service, port for the punches. The settings folder is set before the configuration is
  // created, so this process works with its own temporary settings.
  explicit TZweiterComputer(const QStringList &arguments)
      : Port(arguments[2].toInt())
  {
    SetUserFoldersRoot(FSettings.path());
    FAppCfg.emplace();
    struct THosts : TWebTest {
      using TWebTest::SetHosts;
    };
    THosts::SetHosts(arguments[1]);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
    const TWebDienst &dienst = GetWebDienst(TDienst::OResults);
    // Read, changed and written back, so that the other web settings of the event stay as they
    // are.
    TWebWK wk = ReadWebWK(dienst);
    wk.Key = Key;
    WriteWebWK(dienst, wk);
  }

  int Run()
  {
    Schirm = OpenList("TTolvaRptErgLiveKategorienForm", 5530001);
    SelectAndRefresh(Schirm, "1;2;");
    Control<TVNWKZeitEdit>(*Schirm, "fld_LiveIntervall")->SetWert(100);
    Control<QAbstractButton>(*Schirm, "btn_SaveLiveCfg")->click();
    // The first round runs with "da", which no branch of Tue knows; its "fertig" tells the test
    // that this computer is up. After that there is one answer line per command, and endl flushes
    // it, because the test waits for the line.
    for (QStringList befehl{"da"}; befehl[0] != "ende"; befehl = Naechster())
      std::cout << qUtf8Printable(Tue(befehl)) << std::endl;
    // The windows go before the event data they show. Script failures are printed after the last
    // answer, where the test picks them up with readAll.
    DeleteOpenWindows();
    WKDaten.reset();
    for (const QString &failure : Script.Failures())
      std::cout << qUtf8Printable(failure) << std::endl;
    return int(!Script.Failures().isEmpty() || testing::Test::HasFailure());
  }

private:
  // Waits inside RunUntil with polls of a millisecond, so timers, sockets and windows go on
  // working between commands. poll sees the descriptor and not what cin has already buffered, so
  // the sender must wait for an answer before the next command. Once cin has failed, getline
  // leaves the preset "ende" in place, which ends the loop when the input is closed.
  static QStringList Naechster()
  {
    pollfd in{0, POLLIN, 0};
    RunUntil([&] { return poll(&in, 1, 1) > 0; }, 600'000);
    std::string line = "ende";
    std::getline(std::cin, line);
    return QString::fromStdString(line).split(' ');
  }

  QString Tue(const QStringList &befehl)
  {
    if (befehl[0] == "oeffne") {
      WKDaten->ReadWKCfg(); // the stage is chosen
      for (const QString klasse : {"HE", "DE"}) {
        Tafeln += OpenWindow<TZRSpSpeakerForm>();
        Tafeln.last()->fld_AuswKat->setCurrentText(klasse);
      }
      LiveStempel = OpenWindow<TZRRptOResultsUploadPunchesForm>();
      StartEmpfang(LiveStempel->Empfang, Port);
      const auto upload = OpenList("TZRRptOResultsUploadSpErgForm", 6120001);
      Control<TVNWKZeitEdit>(*upload, "fld_AutoIntervall")->SetWert(100);
      // The short interval makes the program ask back, so the answer has to be ready before the
      // click.
      Script.Expect("kuerzer als 10 Sekunden", mrYes);
      Control<QAbstractButton>(*upload, "btn_AutoStart")->click();
    } else if (befehl[0] == "loesche") {
      TWKCursor teiln("Teiln");
      teiln.Locate("IdNr", befehl[1]);
      // The data of the runner is deleted while the cursor still stands on his record; the record
      // itself follows, and Commit closes both in one batch.
      TBatch batch(WKDaten->aktWKVerz);
      DeleteTeilnDaten(teiln);
      teiln.Delete();
      batch.Commit();
    } else if (befehl[0] == "nullzeit") {
      // Reads the configuration again first, or writing it would put back old values over what the
      // other computer has stored. The shift is in hundredths of a second: minus one hour moves
      // the zero time from 10:00 to 9:00. Running times are differences, so Schlussstand holds
      // before and after.
      WKDaten->ReadWKCfg();
      WKDaten->EtappeNullZeit[ZweiterTag] += befehl[1].toInt();
      WKDaten->BehalteUhrzeiten(ZweiterTag);
      WKDaten->WriteWKCfg();
    } else if (befehl[0] == "wartende")
      return Control<TVNIntegerEdit>(*LiveStempel, "fld_Nottransferred")->text();
    else if (befehl[0] == "stand")
      return "Schirm: " + ErgebnisZeilen(Schirm) + "|Tafeln: " + Tafel(*Tafeln[0]) + ", " + Tafel(*Tafeln[1]);
    return "fertig";
  }

  // Reads the grid row by row and takes off the surname " X" that OpenWettkampf gives all runners,
  // which leaves the form of ErgebnisZeilen.
  static QString Tafel(const QWidget &form)
  {
    const TGridView &grid = *Control<TGridView>(form, "tvKat");
    QStringList zeilen;
    for (int row = 0; row < grid.RowCount(); ++row)
      zeilen += grid.Text(row, "Pl") + ' ' + grid.Text(row, "Name").remove(" X") + ' ' + grid.Text(row, "Zeit");
    return zeilen.join(", ");
  }

  const int Port;
  // Declared before FAppCfg and so destroyed after it: the folder outlives the configuration.
  const QTemporaryDir FSettings;
  std::optional<TTolvaAppCfg> FAppCfg;
  TMessageScript Script;
  QPointer<TBaseReportForm> Schirm;
  QList<QPointer<TZRSpSpeakerForm>> Tafeln;
  QPointer<TZRRptOResultsUploadPunchesForm> LiveStempel;
};

// Registers the process under the name that the test passes to Start. The result of Run becomes
// its exit code.
const TProcessStep Zweiter("Nachmittag",
                           [](const QStringList &arguments) { return TZweiterComputer(arguments).Run(); });

// --- this one

class NachmittagTest : public TWebTest
{
protected:
  void SetUp() override
  {
    TWebTest::SetUp();
    Quit();
    OpenWettkampf();
    Assign(TDienst::OResults);
  }

  // Replaces the event of the base fixture. The data object and the folder are closed before the
  // files are removed, and the new event is created in the same place, so EventFolder stays valid
  // for both computers.
  void OpenWettkampf()
  {
    const QString folder = EventFolder();
    WKDaten.reset();
    CloseDataFolder(folder);
    QDir(folder).removeRecursively();
    TTolvaWKDaten().CreateNeuenWK(folder, 2);
    WKDaten = OpenWKDaten<TTolvaWKDaten>(folder);
    WKDaten->ChipSystem = 1;
    for (const int etappe : {1, 2}) {
      // Gives 2 and 3 May, both with zero time 10:00. Um has the same date and hour written out,
      // so a change here needs one there.
      WKDaten->EtappeNzDatum[etappe] = QDate(2026, 5, 1 + etappe);
      WKDaten->EtappeNullZeit[etappe] = 10 * ZeitStunde;
      WKDaten->EtappeChipOptions[etappe].ChipOptionsOK = true;
    }
    WKDaten->WriteWKCfg();
    Posten(ZweiterTag, {{31, 10}, {32, 10}, {33, 10}, {34, 10}});
    const int bahn = Bahn("Alle", {31, 32, 33, 34}, ZweiterTag);
    for (const QString klasse : {"HE", "DE"}) {
      const int katNr = Kat(klasse, {{"BahnNr2", bahn}});
      for (const int pNr : {1, 2})
        Neu("SpKat2", {{"KatNr", katNr}, {"PNr", pNr}, {"CodeNr", 30 + pNr}});
    }
    for (int nr = 1; const auto &laeufer : Starter) {
      Teiln(QString(laeufer.Name) + " X", laeufer.Klasse, {},
            {{"StartNr", nr}, {"ChipNr2", ErsteKarte + nr}, {"Start2", Zeit(laeufer.Start)}, {"MldKen2", true}});
      ++nr;
    }
  }

  QString Sage(const QString &befehl)
  {
    Andere->write(befehl.toUtf8() + '\n');
    return Antwort();
  }
  // Takes one line from the other computer. The wait also ends when the process has stopped, so a
  // crash gives an empty answer at once and not after the full time.
  QString Antwort()
  {
    EXPECT_TRUE(RunUntil([&] { return Andere->canReadLine() || Andere->state() == QProcess::NotRunning; }));
    return QString::fromUtf8(Andere->readLine()).trimmed();
  }

  // Clock time on the second day: "0:40:00" gives 10:40 on 3 May. It counts from 10:00 even after
  // the zero time was moved, since the clocks in the forest and at the line know nothing of that.
  static QDateTime Um(const QString &zeit)
  {
    return QDateTime(QDate(2026, 5, 1 + ZweiterTag), QTime(10, 0)).addMSecs(10LL * Zeit(zeit));
  }

  // The running number gives each punch its own id. Qt counts Sunday as 7, the punch as 0, hence
  // the modulo; 3 May 2026 is such a Sunday. The time is in hundredths since midnight, so 10:10:00
  // is sent as 3660000.
  void Funk(int wer, int posten)
  {
    const QDateTime um = Um(Starter[wer - 1].Funk[posten - 1]);
    Wald.Send(++AnzFunk, {"Wald", quint8(opControl), quint16(30 + posten), ErsteKarte + wer, um.date().dayOfWeek() % 7,
                          um.time().msecsSinceStartOfDay() / 10});
  }

  // The number is entered before the pulse, so that the time finds its runner. Then it waits until
  // the time is in the database, because Lies and the next finisher build on it.
  void Ziel(int wer)
  {
    QTest::keyClicks(Linie->fld_StartNr, QString::number(wer));
    QTest::keyClick(Linie->fld_StartNr, Qt::Key_Return);
    Station.Pulse(Um(Starter[wer - 1].Ziel));
    ASSERT_TRUE(RunUntil([&] { return Wert("Teiln", wer, "Ziel2").toInt() < KeineZeit; }));
  }

  void Lies(int wer)
  {
    const auto auswertung = AuswertungDesWettkampfs(ZweiterTag);
    TChipSatz satz(TChipSatzCfg(ZweiterTag), wer);
    satz.ChipVersion = 8;
    satz.ChipNr = ErsteKarte + wer;
    satz.LeseZeit = Um("1:00:00");
    // The start comes from the database and not from Starter, because the zero time may have been
    // moved since.
    satz.Stempel = TChipTest::Stempel(Starter[wer - 1].Karte, Wert("Teiln", wer, "Start2").toInt());
    auswertung->ChipSatz().Clone(satz);
    TWKCursor teiln("Teiln");
    ASSERT_TRUE(teiln.Locate("IdNr", wer));
    auswertung->StoreSatz(teiln);
  }

  // What the service shows now, in the order of the classes.
  QString BeimDienst() const
  {
    // The last upload by name counts as the newest. Without any upload the result is an empty
    // string, which simply does not match yet.
    const QStringList uploads = QDir(Folder("Server/uploads")).entryList(QDir::Files, QDir::Name);
    const QString xml = uploads.isEmpty() ? QString() : ServerFile("uploads/" + uploads.last());
    QStringList zeilen;
    // mid(1) drops what stands before the first person. The text is cut at the first split, so
    // that Time is the total: 2310 seconds become 38:30.
    for (const QString &laeufer : xml.split("<PersonResult>").mid(1))
      zeilen += Werte(laeufer, "Position") + ' ' + Werte(laeufer, "Given") + ' ' +
                TWKZeit(100 * Werte(laeufer.section("<SplitTime", 0, 0), "Time").toInt(), MMMSS).RptText();
    return zeilen.join(", ");
  }

  TSimStation Station;
  QPointer<TZRZielZeitnahmeSIForm> Linie;
  TStempelSender Wald{TStempelArt::Chiffriert};
  int AnzFunk = 0;
  std::unique_ptr<QProcess> Andere;
};

TEST_F(NachmittagTest, EveryPlaceShowsTheSameResultAndEveryPunchArrivesOnce)
{
  // Punches from the forest go to port, where the server window passes them on to port2; the
  // finish line sends to port2 directly. There the other computer takes them and uploads them to
  // the service.
  const int port = FreePort(), port2 = FreePort();
  const QString host = GetWebDienst(TDienst::OResults).HostOf({});
  Andere = TProcessStep::Start("Nachmittag", {EventFolder(), host, QString::number(port2)});
  ASSERT_EQ(Antwort(), "fertig");
  // The other computer already has the event open, so this must be written before "oeffne", which
  // reads the configuration again.
  WKDaten->aktEtappe = ZweiterTag; // the first day is over
  WKDaten->WriteWKCfg();
  ASSERT_EQ(Sage("oeffne"), "fertig");

  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  SetZiel(server->Sendung, port2);
  StartEmpfang(server->Empfang, port, "geheim");
  Wald.OnOpen = [] {};
  Wald.OnSent = Wald.OnFailed = [](const QList<int> &) {};
  Wald.OnStatus = [](TStempelSender::TStatus) {};
  Wald.SetZiel({"127.0.0.1", port, "geheim"});
  Station.Unit.Mode = TSimStation::FinishLine;
  Station.Unit.Protocol = 3;
  Linie = OpenWindow<TZRZielZeitnahmeSIForm>();
  SetZiel(Linie->Sendung, port2);

  // The last digit of the card is the runner, so card 8000003 at 32 becomes "3@32"; this works for
  // up to nine runners. Sorting makes the order of arrival irrelevant, while a punch that came
  // twice would still stand there twice.
  const auto stempel = [this] { // at the service: each card at each control
    QStringList texte;
    for (const auto &fund : QRegularExpression(R"x("code":(\d+),"card":(\d+))x").globalMatch(ServerFile("punches")))
      texte += fund.captured(2).last(1) + '@' + fund.captured(1);
    texte.sort();
    return texte.join(' ');
  };
  for (const int wer : {Ada, Eva, Fay, Bea, Cleo, Gina, Dora})
    Funk(wer, 1);
  Ziel(Fay);
  // Seven radio punches and the finish of Fay. They must have arrived before she is deleted,
  // because the final list expects them at the service.
  ASSERT_TRUE(RunUntil([&] { return stempel().count('@') == 8; }));
  ASSERT_EQ(Sage("loesche " + QString::number(Fay)), "fertig");
  Funk(Ada, 2);
  Ziel(Ada);
  ASSERT_TRUE(RunUntil([&] { return stempel().count('@') == 10 && Sage("wartende") == "0"; }));

  // Kept for the restart, which adds the old port taken from host, so that the other computer
  // finds the service at the same address.
  const QStringList dienst = Server.arguments().mid(1);
  StopServer();
  for (const int wer : {Bea, Eva, Cleo})
    Funk(wer, 2);
  Aendern("Teiln", Dora, {{"KatNr", DE}});
  Ziel(Bea);
  Lies(Ada);
  ASSERT_EQ(Sage("nullzeit " + QString::number(-ZeitStunde)), "fertig");
  for (const int wer : {Dora, Gina})
    Funk(wer, 2);
  Ziel(Eva);
  Lies(Bea);
  // Waiting are the second radio punches of Bea, Eva, Cleo, Dora and Gina and the finishes of Bea
  // and Eva: 5 + 2 = 7.
  ASSERT_TRUE(RunUntil([&] { return Sage("wartende") == "7"; }));
  StartServer(dienst + QStringList(host.section(':', -1).remove('/')));
  for (const int wer : {Cleo, Dora, Gina}) {
    Ziel(wer);
    Lies(wer);
  }
  Lies(Eva);

  const QString alle =
      "1@31 1@32 1@999 2@31 2@32 2@999 3@31 3@32 3@999 4@31 4@32 4@999 5@31 5@32 5@999 6@31 6@999 7@31 7@32 "
      "7@999";
  const QString stand = "Schirm: " + Schlussstand + "|Tafeln: " + Schlussstand;
  // The outcome is not checked here: if time runs out, the comparisons below show which place
  // differs and how.
  RunUntil([&] { return stempel() == alle && BeimDienst() == Schlussstand && Sage("stand") == stand; }, 20'000);
  EXPECT_EQ(stempel(), alle);
  EXPECT_EQ(BeimDienst(), Schlussstand);
  EXPECT_EQ(Sage("stand"), stand);
  // Six runners are left with two radio punches each; those of Fay went with her.
  EXPECT_EQ(Anzahl("SpPunch2"), 12);
  for (const auto &[name, id] : {std::pair("TTolvaRptErgKategorienForm", 5500003),
                                 {"TZRRptErgKategorienForm", 5500003},
                                 {"TZRRptErgSpKategorienForm", 6120001}})
    EXPECT_EQ(ErgebnisZeilen(OpenList(name, id)), Schlussstand) << name;

  Andere->write("ende\n");
  EXPECT_TRUE(Andere->waitForFinished(60'000) && Andere->exitCode() == 0) << Andere->readAll().toStdString();
}

} // namespace
