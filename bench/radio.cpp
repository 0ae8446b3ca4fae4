// Radio punches in an event of 5,000 runners that has 50,000 of them already: from the last byte on the network until a
// punch is stored, and until its sender knows; then 5,000 that have waited for their server. And how long the window of
// a client stands still while there is no server.

#include "ScoreEvent.h"
#include "chipdrivers/net/StempelSender.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNSpinEdit.h"
#include "platform/windows/Application.h"
#include "simulator/SimStation.h"
#include "speaker/windows/ZRSpMonOnlineClientForm.h"
#include "speaker/windows/ZRSpMonOnlineServerForm.h"

#include <QLineEdit>
#include <QTcpServer>

namespace {

// Runs a server window and a sender in one process over the loopback address, then a client window
// whose server cannot be reached. Single punches go first, one at a time, with the time taken when
// they are stored and when the sender hears of it; the rest follow in one go, and the total on the
// server window is checked. The last part measures how long the client keeps the event loop from
// running. The sections share the clock since, which is started anew for each measurement, so they
// cannot overlap.
constexpr int Runners = 5000, RadioControls = 11, Singles = 200;

double Milliseconds(const QElapsedTimer &since)
{
  return double(since.nsecsElapsed()) / 1e6;
}

// Listening without a port number lets the system pick a free one. The probe closes when the
// function returns, which frees the port for the server window.
int FreePort()
{
  QTcpServer probe;
  probe.listen(QHostAddress::LocalHost);
  return probe.serverPort();
}

// The eleventh control of the runner's class, the one that main leaves without a time when it
// prepares the event, so the first punch sent for a runner is a new one.
TOnlineStempelRec LastControl(int idNr)
{
  const int code = CodeAt(idNr % TScoreEvent::Klassen + 1, RadioControls);
  return {"Bench", opControl, quint16(code), TScoreEvent::ErsteChipNr + idNr, 6, 10 * ZeitStunde + 20 * ZeitMinute};
}

void Print(const char *what, QList<double> times)
{
  // Sorting works on the function's own copy. With 200 times the median is at index 100 and the
  // 95% value at index 190; the list must not be empty.
  std::ranges::sort(times);
  printf("%-44s %7.2f ms, 95%% %7.2f ms, all %7.2f ms\n", what, times[times.size() / 2], times[times.size() * 95 / 100],
         times.last());
}

} // namespace

int main(int argc, char **argv)
{
  const QTemporaryDir runtime;
  // Qt reads the platform when the application is constructed, so the environment has to be set
  // before that.
  qputenv("QT_QPA_PLATFORM", "offscreen");
  qputenv("XDG_RUNTIME_DIR", QFile::encodeName(runtime.path()));
  qputenv("TOLVARO_NO_REAL_PORTS", "1");
  const TApplication application(argc, argv);
  const TScoreEvent event(Runners);
  WKDaten->ChipSystem = 1;
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
  // Controls 1 to 10 get a time and control 11 gets KeineZeit, which makes 5,000 x 10 = 50,000
  // punches.
  AddRadioControls(RadioControls, 0, [](const TTable &, int pNr) { // all have passed ten of them
    return pNr < RadioControls ? pNr * ZeitMinute : KeineZeit;
  });

  const auto server = std::make_unique<TZRSpMonOnlineServerForm>(nullptr);
  server->Init();
  server->ShowWindow();
  const int port = FreePort();
  server->Empfang.fld_Port->SetValue(port);
  server->Empfang.btn_Connect->click();
  QElapsedTimer since;
  QList<double> stored, known;
  auto &onStempel = server->Empfang.Empfaenger.OnStempel;
  // Wraps the window's own handler: store holds a copy of it, taken before the assignment replaces
  // it. The count has to be passed on, as the receiver expects it from its handler.
  onStempel = [&, store = onStempel](const QList<TOnlineStempelRec> &stempel) {
    const qsizetype count = store(stempel);
    stored += Milliseconds(since);
    return count;
  };

  TStempelSender sender(TStempelArt::Chiffriert);
  qsizetype arrived = 0;
  sender.OnOpen = [] {};
  sender.OnStatus = [](TStempelSender::TStatus) {};
  sender.OnFailed = [](const QList<int> &) { qFatal("not sent"); };
  sender.OnSent = [&](const QList<int> &idNrs) { arrived += idNrs.size(); };
  sender.SetZiel({"127.0.0.1", port});
  sender.Open();
  RunUntil([&] { return sender.IsOpen(); });
  for (int idNr = 1; idNr <= Singles; ++idNr) {
    // The condition never holds, so this just lets the event loop run for 5 ms, and work left over
    // from the last punch does not fall into the next time.
    RunUntil([] { return false; }, 5);
    since.start();
    sender.Send(idNr, LastControl(idNr));
    // One punch is under way at a time, so arrived equals idNr as soon as this one is confirmed.
    RunUntil([&] { return arrived == idNr; });
    known += Milliseconds(since);
  }
  Print("a punch is in the event after", stored);
  Print("its sender knows after", known);

  since.start();
  for (int idNr = Singles + 1; idNr <= Runners; ++idNr)
    sender.Send(idNr, LastControl(idNr));
  // The same card and control as in the single round, but with another time, so the server has to
  // change a stored punch.
  for (int idNr = 1; idNr <= Singles; ++idNr) { // corrected by some seconds
    TOnlineStempelRec rec = LastControl(idNr);
    rec.CodeZeit += 500;
    sender.Send(idNr, rec);
  }
  // 200 single ones, 4,800 new ones and 200 corrections make 5,200 confirmations. The last two
  // groups are the 5,000 that the next line reports.
  RunUntil([&] { return arrived == Singles + Runners; }, 120'000);
  printf("%d waiting ones after %.2f s\n", Runners, Milliseconds(since) / 1000);
  // Corrections must not add punches: 5,000 x 11 = 55,000 have to be there, although 5,200 were
  // sent on top of the 50,000.
  if (server->fld_SpPunches->Value().toInt() != Runners * RadioControls)
    qFatal("%d punches are stored", server->fld_SpPunches->Value().toInt());

  // No server: 192.0.2.1 answers nobody.
  TSimStation station;
  station.Unit = {.Code = 31, .Mode = 2, .Protocol = 3};
  const auto client = std::make_unique<TZRSpMonOnlineClientForm>(nullptr);
  client->Init();
  client->ShowWindow();
  client->Sendung.fld_Servername->setCurrentText("192.0.2.1");
  // Setting the text from code does not emit editingFinished as leaving the field would, so it is
  // emitted here to make the window take over the address.
  emit client->Sendung.fld_Servername->lineEdit()->editingFinished();
  QList<double> gaps;
  QTimer heart;
  heart.setTimerType(Qt::PreciseTimer);
  // Each tick notes the time since the one before. While the loop runs freely that is about 1 ms;
  // if the window blocks it for 40 ms, one entry of about 40 appears, and the largest is the
  // longest standstill.
  QObject::connect(&heart, &QTimer::timeout, [&] {
    gaps += Milliseconds(since);
    since.start();
  });
  since.start();
  heart.start(1);
  for (int nr = 1; nr <= 100; ++nr) {
    station.Punch(QString("%1 31@10:20:00").arg(8000000 + nr));
    RunUntil([&] { return client->fld_Punches->Value() == nr; });
    // Time for the client to go on trying to reach its server while the heart beats.
    RunUntil([] { return false; }, 150);
  }
  Print("without a server the window stands still for", gaps);
}
