/*
 * Checks two things about the application as a whole: how it ends when no display can be opened,
 * and how it treats the events of a key that is held down.
 */
#include "kit/TestKit.h"

namespace {

TEST(ApplicationTest, TellsThatTheDisplayCannotBeOpened)
{
  auto environment = QProcessEnvironment::systemEnvironment();
  environment.insert("QT_QPA_PLATFORM", "xcb");
  environment.insert("DISPLAY", ":987");
  QProcess program;
  program.setProcessEnvironment(environment);
  // Starts this same test program again. It is only asked to list its tests, so it could not start
  // itself endlessly even if the display did open.
  program.start(QCoreApplication::applicationFilePath(), {"--gtest_list_tests"});
  ASSERT_TRUE(program.waitForFinished(-1));
  EXPECT_EQ(program.exitStatus(), QProcess::NormalExit);
  EXPECT_EQ(program.exitCode(), 1);
  const QString message = program.readAllStandardError();
  EXPECT_TRUE(message.startsWith("No display: ") && message.contains(":987") && message.count('\n') == 1) << message;
}

// Records the keys that begin something new.
class TKeyWindow : public QWidget
{
public:
  QList<quint64> Presses;

protected:
  void keyPressEvent(QKeyEvent *event) override
  {
    if (!event->isAutoRepeat())
      Presses += event->timestamp();
  }
};

TEST(ApplicationTest, AKeyThatIsHeldDownIsPressedOnce)
{
  TKeyWindow window;
  window.show();
  const auto send = [&](QEvent::Type type, quint64 time) {
    constexpr int ScanCode = 65;
    QKeyEvent key(type, Qt::Key_Space, Qt::NoModifier, ScanCode, 0, 0, " ");
    key.setTimestamp(time);
    QCoreApplication::sendEvent(window.windowHandle(), &key);
  };
  send(QEvent::KeyPress, 1000);
  // A held key arrives as pairs of release and press with the same time, and none is marked as a
  // repeat here. The pairs at 1660 and 1700 must therefore be recognised on the way to the window;
  // the press at 1800 comes 80 after its release and is new.
  for (const quint64 repeated : {1660, 1700}) {
    send(QEvent::KeyRelease, repeated);
    send(QEvent::KeyPress, repeated);
  }
  send(QEvent::KeyRelease, 1720);
  send(QEvent::KeyPress, 1800);
  EXPECT_EQ(window.Presses, QList<quint64>({1000, 1800}));
}

} // namespace
