/*
 * Uses real widgets to check where CenterFormOnOwner places a window, which window OwnerOrActive
 * picks for a message, and how long a dim layer darkens its window. SetMainForm supplies the
 * fallback owner in the first two tests.
 */
#include "foundation/messages/FormHelpers.h"
#include "kit/TestKit.h"
#include "platform/windows/FormMessages.h"
#include "platform/windows/ScreenRoom.h"

namespace {
class FormHelpersTest : public TAppTest
{
};
} // namespace

TEST_F(FormHelpersTest, CentersWindows)
{
  const QRect screen = QGuiApplication::primaryScreen()->geometry();
  QWidget mainForm, alone;
  mainForm.setGeometry(100, 50, 401, 301);
  alone.resize(100, 100);
  CenterFormOnOwner(&alone);
  EXPECT_EQ(alone.pos(), QPoint((screen.width() - 100) / 2, (screen.height() - 100) / 2));
  SetMainForm(&mainForm);
  CenterFormOnOwner(&alone);
  // 100 + (401 - 100) / 2 = 250 and 50 + (301 - 100) / 2 = 150, both rounded down.
  EXPECT_EQ(alone.pos(), QPoint(250, 150));

  QDialog dialog(&mainForm);
  dialog.resize(800, 600); // larger than its owner
  CenterFormOnOwner(&dialog);
  // Centred, the dialog would start at about -99 both ways. Instead it starts at the left screen
  // edge and level with its owner, or higher if 600 pixels do not fit below.
  EXPECT_EQ(dialog.pos(), QPoint(0, qMin(50, screen.height() - 600)));
  mainForm.move(100, screen.height() - 50);
  dialog.resize(100, 200);
  CenterFormOnOwner(&dialog);
  EXPECT_EQ(dialog.geometry().bottom(), RoomForWindows(*dialog.screen()).bottom());
}

TEST_F(FormHelpersTest, AMessageStaysWithTheWindowThatWasActiveLast)
{
  QWidget mainForm;
  QLineEdit work;
  SetMainForm(&mainForm);
  work.show();
  work.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&work));
  QApplication::setActiveWindow(nullptr); // as when its dialog has just closed
  EXPECT_EQ(OwnerOrActive(nullptr), &work);
  work.hide();
  EXPECT_EQ(OwnerOrActive(nullptr), &mainForm);
}

TEST_F(FormHelpersTest, DimsAWindowAsLongAsAsked)
{
  QWidget window;
  QPalette white(Qt::white);
  white.setColor(QPalette::Window, Qt::white);
  window.setPalette(white);
  window.resize(60, 40);
  // A window that is not shown, or none at all, gets no layer.
  EXPECT_FALSE(ShowDimLayer(&window) || ShowDimLayer(nullptr));
  window.show();
  const auto color = [&] { return window.grab().toImage().pixelColor(55, 35); };
  {
    const auto layer = ShowDimLayer(&window);
    EXPECT_EQ(color(), QColor(207, 207, 207));
    window.resize(120, 80);
    // This point lies outside the former 60 x 40, so the layer must have grown with the window.
    EXPECT_EQ(window.grab().toImage().pixelColor(115, 75), QColor(207, 207, 207));
  }
  EXPECT_EQ(color(), QColor(Qt::white));
  // Declared outside the block so that the layer outlives its window; destroying it afterwards
  // must do no harm.
  std::unique_ptr<TDimLayer> layer;
  {
    QWidget closed;
    closed.show();
    layer = ShowDimLayer(&closed, true);
  }
}
