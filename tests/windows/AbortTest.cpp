/*
 * Checks what becomes of an exception thrown in code that Qt calls. Abort ends its operation
 * silently, while another exception is also shown to the user and written to stderr with the
 * widget it came from. In both cases the event loop, later slots and open dialogs go on. Only a
 * message that is sent, not posted, carries the abort back to its caller.
 */
#include "platform/windows/Abort.h"
#include "kit/TestKit.h"
#include "platform/windows/FormMessages.h"

// For the leak sanitizer: Qt does not release its guards when an exception passes through it, as it does here.
extern "C" const char *__lsan_default_suppressions()
{
  return "leak:libQt6Core.so"; // by its library: a function is only found where a symbolizer is installed
}

namespace {

// Fails in every way in which Qt can call a program.
class TFailingEdit : public QLineEdit
{
public:
  void keyPressEvent(QKeyEvent *) override { Abort(); }
  void focusOutEvent(QFocusEvent *) override { throw std::runtime_error("focus"); }
};

class AbortTest : public TAppTest
{
public:
  AbortTest()
  {
    // Collects the messages instead of showing them, so an abort that is reported by mistake shows
    // up in Errors.
    SetErrorDisplay([this](const QString &message) { Errors += message; });
  }
  QStringList Errors;
};

TEST_F(AbortTest, EndsOnlyTheOperationThatFailed)
{
  QWidget window;
  window.setWindowTitle("Probe");
  QVBoxLayout layout(&window);
  TFailingEdit edit;
  QPushButton button("x"), next("y");
  layout.addWidget(&edit);
  layout.addWidget(&button);
  layout.addWidget(&next);
  int clicks = 0, timers = 0;
  Connect(&button, &QPushButton::clicked, &window, [&] {
    ++clicks;
    Abort();
  });
  Connect(&button, &QPushButton::clicked, &window, [&](bool) {
    ++clicks;
    throw std::runtime_error("click");
  });
  QTimer timer;
  Connect(&timer, &QTimer::timeout, &window, [&] {
    ++timers;
    Abort();
  });
  window.show();
  window.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
  testing::internal::CaptureStderr();
  edit.setFocus();
  QTest::keyClick(&edit, Qt::Key_A);
  next.setFocus();
  // Both slots run although the first one aborts, hence two clicks. Only the second adds to
  // Errors, after the "focus" thrown when the edit lost the focus; the key press before it aborted
  // silently.
  QTest::mouseClick(&button, Qt::LeftButton);
  timer.start(1);
  // A second tick shows that the abort in the first did not stop the timer.
  QTRY_VERIFY_WITH_TIMEOUT(timers > 1, 60'000);
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(Errors, QStringList({"focus", "click"}));
  const std::string trace = testing::internal::GetCapturedStderr();
  EXPECT_NE(trace.find("Internal error in QWidget \"Probe\": std::runtime_error: click\n"), std::string::npos) << trace;
}

TEST_F(AbortTest, LeavesANestedDialogOpen)
{
  QDialog dialog;
  QPushButton button("x", &dialog);
  int steps = 0;
  Connect(&button, &QPushButton::clicked, &dialog, [&] {
    ++steps;
    Abort();
  });
  // Queued before exec, which blocks, and run by the loop of the dialog.
  QTimer::singleShot(0, &dialog, [&] {
    QTest::mouseClick(&button, Qt::LeftButton);
    EXPECT_TRUE(dialog.isVisible());
    dialog.accept();
  });
  EXPECT_EQ(dialog.exec(), QDialog::Accepted);
  EXPECT_EQ(steps, 1);
}

TEST_F(AbortTest, ASentMessageBringsTheAbortToItsSender)
{
  class TWindow : public TFormMessageReceiver<QWidget>
  {
    void HandleFormMessage(TFormMessage &message) override
    {
      if (message.WParam == 0)
        Abort();
      message.Result = message.WParam + 1;
    }
  } window;
  EXPECT_EQ(SendFormMessage(&window, TFormMsg::OpenReport, 41), 42);
  EXPECT_THROW(SendFormMessage(&window, TFormMsg::OpenReport), TAbort);
  // Nobody waits for a posted message, so its abort ends in ProcessMessages without a throw or an
  // error.
  PostFormMessage(&window, TFormMsg::OpenReport);
  ProcessMessages();
  EXPECT_EQ(Errors, QStringList());
}

} // namespace
