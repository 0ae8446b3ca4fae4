// The finish of an event of 5,000 runners: the first and the last hundred cards go through the simulated station into
// the real window, with automatic slips. The times run from the moment when the station is asked for the card's last
// block: until the window has given the signal and written the line, and until it is painted and the printer has the
// slip. Then come cards with a run of the day before, which are nobody's and have no slip.

#include "ScoreEvent.h"
#include "chipreading/windows/TolvaZielChipsLesenForm.h"
#include "platform/canvas/Printers.h"
#include "platform/windows/Application.h"
#include "simulator/SimStation.h"

#include <QDialog>
#include <QDir>

namespace {

// Feeds simulated cards into the real reading window and takes two times for each. The clock
// starts in station.OnRequest, the signal is timed by TWatchingApplication once the window has
// handled the queued card, and main takes the time of the slip. ReadTheOthers writes the cards
// between the first and the last group straight into the tables, so the last group meets a full
// event. TTimes gets the groups one after the other, and Print finds them by position, so each
// card must add one entry to both lists.
constexpr int Runners = 5000, Group = 100;

struct TTimes {
  QList<double> Signal, Slip;
};

class TWatchingApplication : public TApplication
{
public:
  using TApplication::TApplication;
  // Has to be set before the first card comes, since calling an empty std::function throws.
  std::function<void()> AfterCard;

  bool notify(QObject *receiver, QEvent *event) override
  {
    // The type is checked first, because the cast is valid for form messages alone. AfterCard runs
    // after the base class has delivered the event, so the time covers all that the window does
    // with it.
    const bool isCard =
        event->type() == FormMessageType() && static_cast<TFormMessage *>(event)->Msg == TFormMsg::CardsQueued;
    const bool result = TApplication::notify(receiver, event);
    if (isCard)
      AfterCard();
    return result;
  }
};

// Those in between have the read-out of the first runner.
void ReadTheOthers()
{
  TTable chip = WKDaten->CreateWKTable("Chip1"), log;
  WKDaten->CheckChipLogDB(1, log);
  const TOpenDBTables open(chip, log);
  TChipSatz satz(TChipSatzCfg(1), 1);
  satz.ReadFromDB(chip);
  TBatch event(chip.Folder()), logs(log.Folder());
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  // Covers the runners 101 to 4,900. satz keeps its punches from turn to turn, and just the two
  // numbers change.
  for (satz.IdNr = Group + 1; satz.IdNr <= Runners - Group; ++satz.IdNr) {
    satz.ChipNr = 8000000 + satz.IdNr;
    satz.WriteToDBOrThrow(chip, false);
    satz.WriteToDBOrThrow(log, true);
    teiln.Locate("IdNr", satz.IdNr);
    teiln.Edit();
    // The same 50 minutes that a card from Card() has between its start at 10:00 and its finish at
    // 10:50.
    teiln.Set("Ziel1", 50 * ZeitMinute);
    teiln.Set("Zeit1", 50 * ZeitMinute);
    teiln.Post();
  }
  logs.Commit();
  event.Commit();
}

// Builds the line that the station takes for a card. Runner 1 has the card 8000001 and punches at
// 10:10, 10:11 and so on, moving two controls further each time, modulo Posten. With daysAgo = 1
// the date is yesterday's and each punch is a minute later, so the run differs from the one
// already read.
QString Card(int idNr, int daysAgo = 0)
{
  const QString date = QDate::currentDate().addDays(-daysAgo).toString(Qt::ISODate);
  QString line = QString("%1 %2 start@10:00:00 finish@10:50:00").arg(8000000 + idNr).arg(date);
  for (int i = 0; i < TScoreEvent::JeLaeufer; ++i)
    line += QString(" %1@10:%2:00").arg(31 + (idNr + 2 * i) % TScoreEvent::Posten).arg(10 + i + daysAgo);
  return line;
}

// Turns the finished event back into one where all are still out: no read-outs and no times. The
// card numbers follow the same rule as in Card(), 8000000 + IdNr; otherwise the cards would belong
// to nobody.
void NobodyIsBack()
{
  EmptyTable(WKDaten->aktWKVerz, "Chip1");
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  TBatch batch(teiln.Folder());
  for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next()) {
    teiln.Edit();
    teiln.Set("ChipNr1", 8000000 + teiln.Int("IdNr"));
    teiln.Set("Ziel1", KeineZeit);
    teiln.Set("Zeit1", KeineZeit);
    teiln.Post();
  }
  batch.Commit();
  // Card() dates its runs from today, so the stage has to be today as well for the first two
  // groups to count.
  WKDaten->EtappeNzDatum[1] = QDate::currentDate();
  WKDaten->ChipSystem = 1;
  WKDaten->EtappeChipOptions[1].ChipOptionsOK = true;
  WKDaten->WriteWKCfg();
}

std::unique_ptr<TTolvaZielChipsLesenForm> OpenWithAutomaticSlips()
{
  AppCfg->SchnellwModus = swAutomatisch;
  // A modal dialog holds up this function in an event loop of its own, but the timer still fires
  // there and presses OK. It ends with the function, so it cannot touch later dialogs.
  QTimer confirm; // the printer
  QObject::connect(&confirm, &QTimer::timeout, [] {
    if (const QWidget *dialog = QApplication::activeModalWidget())
      dialog->findChild<QAbstractButton *>("btn_OK")->click();
  });
  confirm.start(10);
  auto form = std::make_unique<TTolvaZielChipsLesenForm>(nullptr);
  form->Init();
  form->ShowWindow();
  // Gives the window a second to settle, and the timer the chance to confirm a dialog that comes
  // late.
  RunUntil([] { return false; }, 1000);
  return form;
}

void Print(const char *cards, const TTimes &times, int first, int count)
{
  printf("%-14s", cards);
  for (QList<double> part : {times.Signal.mid(first, count), times.Slip.mid(first, count)}) {
    // part is a copy, so times keeps its order for the next call. With 100 cards the indices are
    // 50 and 95; with a single card both are 0 and show the same value.
    std::sort(part.begin(), part.end());
    printf("%10.1f %6.1f", part[count / 2], part[count * 95 / 100]);
  }
  puts("");
}

} // namespace

int main(int argc, char **argv)
{
  const QTemporaryDir runtime, jobs;
  qputenv("QT_QPA_PLATFORM", "offscreen");
  qputenv("XDG_RUNTIME_DIR", QFile::encodeName(runtime.path()));
  qputenv("TOLVARO_NO_REAL_PORTS", "1");
  TWatchingApplication application(argc, argv);
  const TScoreEvent event(Runners);
  NobodyIsBack();
  // Print jobs become files in this folder, which is how main sees that a slip has come out.
  UseFilePrinters(jobs.path(), {"Bench"});
  TSimStation station;
  const auto form = OpenWithAutomaticSlips();

  QElapsedTimer sinceLastBlock;
  station.OnRequest = [&](const QByteArray &request) {
    // This byte marks the request for the last block; the clock starts anew with each such
    // request.
    if (request.contains('\xEF'))
      sinceLastBlock.start();
    return false;
  };
  TTimes times;
  application.AfterCard = [&] { times.Signal += double(sinceLastBlock.nsecsElapsed()) / 1e6; };
  for (int idNr = 1; idNr <= Runners; ++idNr) {
    // After card 100 the event is filled up and the loop goes on with 4,901 in the same turn.
    if (idNr == Group + 1) {
      ReadTheOthers();
      idNr = Runners - Group + 1;
    }
    station.Insert(Card(idNr));
    const bool isSignalled = RunUntil([&] { return station.IsAcknowledged(); });
    RunUntil([&] { return form->Schnellw.Anzahl() == 0; });
    // Taken as soon as no slip is waiting, before the folder is read, so the check costs no
    // measured time.
    times.Slip += double(sinceLastBlock.nsecsElapsed()) / 1e6;
    const QFileInfoList slips = QDir(jobs.path()).entryInfoList(QDir::Files);
    if (!isSignalled || slips.size() != 1)
      qFatal("card %d has no signal or no slip", idNr);
    // The folder must be empty again before the next card, as the check counts on exactly one
    // file.
    QFile::remove(slips[0].filePath());
    station.Remove();
  }
  QTimer no; // the first one asks whether it counts
  QObject::connect(&no, &QTimer::timeout, [] {
    if (QWidget *dialog = QApplication::activeModalWidget())
      dialog->close();
  });
  no.start(10);
  for (int idNr = 1; idNr <= Group; ++idNr) {
    station.Insert(Card(idNr, 1));
    if (!RunUntil([&] { return station.IsAcknowledged(); }))
      qFatal("card %d of the day before has no signal", idNr);
    // There is no slip to wait for, so this is the time of the signal as main sees it. The entry
    // keeps Slip as long as Signal.
    times.Slip += double(sinceLastBlock.nsecsElapsed()) / 1e6;
    station.Remove();
  }
  puts("cards (ms)        signal    95%      slip    95%");
  Print("the first", times, 0, 1);
  Print("1 to 100", times, 0, Group);
  Print("4901 to 5000", times, Group, Group);
  Print("the day before", times, 2 * Group, Group);
}
