// Nothing waits inside a batch, and nothing comes in between.
#include "foundation/messages/MessageDlg.h"
#include "foundation/messages/Wartebox.h"
#include "kit/FileCallsKit.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Sqlite.h"
#include "platform/tables/Table.h"
#include "platform/tables/Waiting.h"
#include "platform/windows/Abort.h"
#include "platform/windows/FormMessages.h"
#include "platform/windows/Undisturbed.h"

#include <QPushButton>
#include <QSocketNotifier>
#include <QTimer>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {

class BatchTest : public TAppTest
{
public:
  BatchTest()
  {
    // Folder and table have to exist before Chip is opened. As a member it is built earlier, but
    // it is only opened here.
    CreateDataFolder(EventFolder());
    CreateTable(EventFolder(), {"Chip", {{"IdNr"}}, {}});
    Chip.Open();
    // Faults are collected instead of shown, so a test can check which came, or that none did.
    SetErrorDisplay([this](const QString &message) { Faults += message; });
  }
  void Store()
  {
    Chip.Append();
    Chip.Set("IdNr", 1);
    // Ends the edit also when Post throws. Otherwise the next Store would begin with a record
    // still being edited, and some tests call it again right after a failure.
    const auto endEdit = qScopeGuard([this] { Chip.Cancel(); });
    Chip.Post();
  }
  TTable Chip{EventFolder(), "Chip"};
  QStringList Faults;
};

class TReader : public TFormMessageReceiver<QPushButton>
{
public:
  // Has to be set before a message arrives, as calling an empty function throws.
  std::function<void()> OnCard;
  void HandleFormMessage(TFormMessage &) override { OnCard(); }
};

TEST_F(BatchTest, ErrorsAreShownAfterItsEnd)
{
  Script.Expect("first").Expect("second");
  // There is no Commit, so the stored row must be gone at the end. The messages are only kept back
  // and still appear, in their order.
  RunGuarded([&] {
    TBatch batch(EventFolder());
    Store();
    {
      TBatch inner(EventFolder());
      MeldungDlg(nullptr, {}, QString("first"));
    }
    // The inner batch has ended here, but the outer one has not, so nothing may be shown yet.
    EXPECT_TRUE(Script.Shown().isEmpty());
    FehlerDlgAbort(nullptr, QString("second"));
  });
  EXPECT_EQ(Chip.RecordCount(), 0);
  EXPECT_TRUE(Faults.isEmpty());
}

TEST_F(BatchTest, WaitingInsideIsAFault)
{
  QDialog dialog;
  // Four ways to wait: a question, a dialog, a wait for a timer and plain event processing. Each
  // must end in one fault.
  const std::function<void()> waits[] = {
      [] { FrageDlg(nullptr, {}, {}); },
      [&] {
        // Would close the dialog at once if it did open, so the test cannot hang.
        QTimer::singleShot(0, &dialog, &QDialog::accept);
        dialog.exec();
      },
      [&] {
        QTimer timer;
        timer.setSingleShot(true);
        timer.start(1);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !timer.isActive(); }, 60'000));
      },
      [&] {
        // Should this run inside the batch, its Store has to be refused.
        QTimer::singleShot(0, &dialog, [&] { EXPECT_THROW(Store(), ETableError); });
        ProcessMessages();
      },
  };
  for (const auto &wait : waits) {
    RunGuarded([&] {
      TBatch batch(EventFolder());
      wait();
    });
    // Takes the faults out, so each way starts with an empty list. The number shown on failure is
    // its place in the array.
    EXPECT_EQ(std::exchange(Faults, {}).filter("inside a batch").size(), 1) << &wait - waits;
  }
}

TEST_F(BatchTest, CardsWaitWhileTheProgressBoxIsCancelled)
{
  TReader reader;
  // Three sources each store a card: the timer, the form message and the station's line. None may
  // get into the batch, and none may be lost.
  reader.OnCard = [this] { Store(); };
  Connect(&reader, &QPushButton::clicked, &reader, [] { ADD_FAILURE() << "another window took a key"; });
  reader.show();
  // The keys are posted and not sent, so they wait in the queue until something inside the batch
  // handles events.
  const auto press = [](QWidget *button) {
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
      QCoreApplication::postEvent(button, new QKeyEvent(type, Qt::Key_Space, {}));
  };
  QTimer timer;
  timer.setSingleShot(true);
  Connect(&timer, &QTimer::timeout, &reader, reader.OnCard);
  int line[2]; // of a station
  ASSERT_EQ(pipe(line), 0);
  QSocketNotifier notifier(line[0], QSocketNotifier::Read);
  Connect(&notifier, &QSocketNotifier::activated, &reader, [&] {
    // The data is never read from the pipe, so the notifier would fire again and again.
    notifier.setEnabled(false);
    Store();
  });
  ASSERT_EQ(write(line[1], "card", 4), 4);

  EXPECT_FALSE(RunGuarded([&] {
    TBatch batch(EventFolder());
    timer.start(0);
    PostFormMessage(&reader, TFormMsg::CardsQueued);
    // Unlike a card, this key is to be dropped: it must not press the button later either.
    press(&reader);
    TWartebox box(nullptr, "Importiere neue Daten ...");
    box.OfferCancel();
    box.Show();
    box.InitBar(1, 10);
    Store();
    // Only the row stored inside the batch; the cards are still waiting.
    EXPECT_EQ(Chip.RecordCount(), 1);
    press(box.findChild<QPushButton *>("btn_Cancel"));
    // The press on the cancel button takes effect here. The block ends without its row, and
    // RunGuarded returns false.
    box.StepStatus(true);
    batch.Commit();
  }));
  EXPECT_EQ(Chip.RecordCount(), 0);
  // After the batch all three cards come in, one row from each source.
  EXPECT_TRUE(QTest::qWaitFor([&] { return Chip.RecordCount() == 3; }, 60'000));
  EXPECT_TRUE(Faults.isEmpty());
  close(line[0]);
  close(line[1]);
}

// Runs in a second process: it takes the write lock and holds it until it is killed or its input
// ends. The text tells the test that the lock is taken, and without the flush it would stay in the
// buffer of the pipe.
const TProcessStep Stuck("Stuck computer", [](const QStringList &arguments) {
  TConnection file(JoinPath(arguments[0], "WKCfg.Dat"), "Chip");
  file.Run("BEGIN IMMEDIATE");
  puts("stuck");
  fflush(stdout);
  return getchar();
});

TEST_F(BatchTest, TheCallerChoosesHowLongToWaitForAStuckComputer)
{
  const auto other = TProcessStep::Start("Stuck computer", {EventFolder()});
  ASSERT_TRUE(other->waitForReadyRead(-1));
  const TLocksRefused looks;
  QElapsedTimer time;
  time.start();
  // The first Store uses up the 300 ms and tries several times. After that each call looks just
  // once, so 40 more calls add exactly 40 refusals.
  const TWaitLimit limit(300ms);
  EXPECT_THROW(Store(), ETableError);
  EXPECT_GE(time.elapsed(), 300);
  const int first = looks.Count();
  EXPECT_GT(first, 1);
  for (int i = 0; i < 40; ++i) // the limit is for all of them
    EXPECT_THROW(Store(), ETableError);
  EXPECT_EQ(looks.Count(), first + 40);
  other->kill();
  // The lock is free only when the process has ended, so this has to come before the last Store.
  other->waitForFinished(-1);
  Store();
}

TEST_F(BatchTest, ALongWaitIsShownAndNothingRunsMeanwhile)
{
  TConnection stuck(JoinPath(EventFolder(), "WKCfg.Dat"), "Chip");
  stuck.Run("BEGIN IMMEDIATE");
  // Sees each paint of the wait box, which proves that it is shown, and uses it to release the
  // lock. It returns false so that the box is painted as usual.
  struct TWatch : QObject {
    std::function<void(TWartebox &)> Painted;
    bool eventFilter(QObject *watched, QEvent *event) override
    {
      if (auto *box = qobject_cast<TWartebox *>(watched); box && event->type() == QEvent::Paint)
        Painted(*box);
      return false;
    }
  } watch;
  QPointer<TWartebox> shown;
  watch.Painted = [&](TWartebox &box) {
    shown = &box;
    Chip.Refresh(); // as a grid might
    // Called directly and its result ignored, because the box may be painted twice and a second
    // ROLLBACK finds no transaction.
    sqlite3_exec(stuck.Handle(), "ROLLBACK", nullptr, nullptr, nullptr);
  };
  qApp->installEventFilter(&watch);
  QTimer timer;
  // Due all the time, but it must not run while the box is painted.
  Connect(&timer, &QTimer::timeout, &timer, [] { ADD_FAILURE() << "a timer ran"; });
  timer.start(1);
  ShowWaitsForOtherComputers();
  EXPECT_NO_THROW(Store());
  // Takes the notice away again, as it would otherwise stay set for the tests that follow.
  SetWaitNotice({});
  EXPECT_FALSE(shown) << "the box is gone with the wait";
  EXPECT_TRUE(Faults.isEmpty());
}

} // namespace
