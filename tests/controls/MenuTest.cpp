#include "Showcase.h"
#include "kit/TestKit.h"

namespace {

class MenuTest : public TAppTest
{
public:
  MenuTest()
  {
    QCursor::setPos(2000, 2000);
    Window.resize(900, 560);
    Window.show();
    Window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
    FirstFocus = QApplication::focusWidget();
    Window.fld_Ort->setFocus();
  }

  void Press(int key) { QTest::keyClick(QApplication::focusWidget(), Qt::Key(key)); }
  void Click(QWidget *widget)
  {
    QTest::mouseClick(widget, Qt::LeftButton);
    ProcessMessages();
  }

  TShowcase Window;
  QPointer<QWidget> FirstFocus;
};

TEST_F(MenuTest, IsUsedByKeysAlone)
{
  QTest::keyClick(&Window, Qt::Key_F10);
  EXPECT_EQ(QApplication::focusWidget(), Window.miRefresh);
  Press(Qt::Key_Up);
  EXPECT_EQ(QApplication::focusWidget(), Window.miRefresh);
  for (int i = 0; i < 3; i++) // passes the disabled item
    Press(Qt::Key_Right);
  EXPECT_EQ(QApplication::focusWidget(), Window.miLayout);
  Press(Qt::Key_Down);
  EXPECT_TRUE(Window.smLayout->isVisible());
  EXPECT_EQ(QApplication::focusWidget()->objectName(), "miOptimize");
  Press(Qt::Key_Down);
  EXPECT_EQ(QApplication::focusWidget()->objectName(), "miRestore");
  Press(Qt::Key_Up);
  Press(Qt::Key_Return);
  ProcessMessages();
  EXPECT_FALSE(Window.smLayout->isVisible());
  EXPECT_EQ(Window.Log, QStringList("Optimize"));
  EXPECT_EQ(QApplication::focusWidget(), Window.fld_Ort); // where the user works
  QTest::keyClick(&Window, Qt::Key_F10);
  Press(Qt::Key_Escape);
  EXPECT_EQ(QApplication::focusWidget(), Window.fld_Ort);
  Window.mnWorkMenue->setFocus(); // as in a window without fields
  QTest::keyClick(&Window, Qt::Key_F10);
  EXPECT_EQ(QApplication::focusWidget(), Window.miRefresh);
  Window.fld_Ort->setFocus();

  Click(Window.miLayout);
  Press(Qt::Key_Backtab);
  EXPECT_EQ(QApplication::focusWidget(), Window.fld_Suchen); // stays inside
  Press(Qt::Key_Tab);
  Press(Qt::Key_Escape);
  EXPECT_FALSE(Window.smLayout->isVisible());
  EXPECT_EQ(QApplication::focusWidget(), Window.fld_Ort);
}

TEST_F(MenuTest, TheBarIsOneTabStopAndNotTheFirst)
{
  ASSERT_TRUE(FirstFocus);
  EXPECT_FALSE(Window.mnWorkMenue->isAncestorOf(FirstFocus) || FirstFocus == Window.mnWorkMenue);
  Window.miRefresh->setFocus();
  Press(Qt::Key_Tab);
  QWidget *after = QApplication::focusWidget();
  EXPECT_FALSE(Window.mnWorkMenue->isAncestorOf(after));
  Press(Qt::Key_Backtab);
  EXPECT_EQ(QApplication::focusWidget(), Window.miRefresh);
  Press(Qt::Key_Backtab);
  EXPECT_FALSE(Window.mnWorkMenue->isAncestorOf(QApplication::focusWidget()));
}

TEST_F(MenuTest, ASubMenuStaysOpenForWhatIsOpenedFromIt)
{
  Click(Window.miLayout);
  ASSERT_TRUE(Window.smLayout->isVisible());
  Click(Window.fld_Suchen);
  QTest::keyClicks(Window.fld_Suchen, "abc");
  Click(Window.fld_GroupBy);
  QWidget *list = QApplication::activePopupWidget();
  ASSERT_TRUE(list);
  EXPECT_TRUE(Window.smLayout->isVisible());
  QTest::keyClick(Window.fld_GroupBy->view(), Qt::Key_Down);
  QTest::keyClick(Window.fld_GroupBy->view(), Qt::Key_Return);
  ProcessMessages();
  EXPECT_EQ(Window.fld_GroupBy->currentIndex(), 1);
  EXPECT_TRUE(Window.smLayout->isVisible());

  Click(Window.WorkPanel); // takes no focus
  EXPECT_FALSE(Window.smLayout->isVisible());
  Click(Window.miLayout);
  EXPECT_TRUE(Window.smLayout->isVisible());
  Window.fld_PLZ->setFocus();
  EXPECT_FALSE(Window.smLayout->isVisible());
}

TEST_F(MenuTest, ASubMenuFitsIntoItsWindow)
{
  Window.layout()->setSizeConstraint(QLayout::SetNoConstraint);
  Window.setMinimumSize(1, 1);
  Window.resize(200, 100);
  ProcessMessages();
  Window.smLayout->PopupFromPos({150, 60});
  EXPECT_EQ(Window.smLayout->x(), 0);
  EXPECT_EQ(Window.smLayout->width(), 200);
  EXPECT_GT(Window.height(), 100); // the window grew
  EXPECT_EQ(Window.smLayout->geometry().bottom(), Window.rect().bottom());
}

TEST_F(MenuTest, AWrongTextStopsTheCommand)
{
  Window.fld_Ort->SetMaxLength(3);
  Window.fld_Ort->setText("too long");
  Click(Window.miRefresh);
  Click(Window.btn_Neu);
  Click(Window.miLayout);
  EXPECT_TRUE(Window.Log.isEmpty());
  EXPECT_FALSE(Window.smLayout->isVisible());
  EXPECT_EQ(QApplication::focusWidget(), Window.fld_Ort);
  Window.fld_Ort->setText("ok");
  Click(Window.miRefresh);
  EXPECT_EQ(Window.Log, QStringList("Refresh"));
  EXPECT_EQ(QApplication::focusWidget(), Window.fld_Ort); // the command left the focus where the user works
  TakeBeeps();
}

TEST_F(MenuTest, AWrongTextInASubMenuKeepsItOpen)
{
  Click(Window.btn_Neu);
  Click(Window.miLayout);
  Window.fld_Suchen->setFocus();
  Window.fld_Suchen->SetMaxLength(3);
  QTest::keyClicks(Window.fld_Suchen, "abc");
  Window.fld_Suchen->insert("d");
  for (QWidget *elsewhere : std::initializer_list<QWidget *>{Window.WorkPanel, Window.fld_Ort, Window.gb_Settings}) {
    QTest::mouseClick(Window.windowHandle(), Qt::LeftButton, {}, elsewhere->mapTo(&Window, QPoint(8, 10)));
    ProcessMessages();
    EXPECT_EQ(QApplication::focusWidget(), Window.fld_Suchen);
    EXPECT_TRUE(Window.smLayout->isVisible());
  }
  EXPECT_TRUE(Window.fld_Zoom->isVisible());
  while (Window.fld_Suchen->isUndoAvailable())
    QTest::keyClick(Window.fld_Suchen, Qt::Key_Escape);
  EXPECT_TRUE(Window.smLayout->isVisible());
  QTest::keyClick(Window.fld_Suchen, Qt::Key_Escape);
  EXPECT_FALSE(Window.smLayout->isVisible());
  EXPECT_EQ(QApplication::focusWidget(), Window.btn_Neu);
  TakeBeeps();
}

TEST_F(MenuTest, ATooLongBarScrollsToTheItemInUse)
{
  Window.mnWorkMenue->setFixedWidth(200);
  ProcessMessages();
  const auto isSeen = [](const QWidget *item) { return item->visibleRegion().boundingRect() == item->rect(); };
  EXPECT_FALSE(isSeen(Window.miDetails));
  Window.miDetails->setFocus(Qt::TabFocusReason);
  EXPECT_TRUE(isSeen(Window.miDetails));
  EXPECT_FALSE(isSeen(Window.miRefresh));
  for (int i = 0; i < 30; i++)
    QTest::mouseClick(Window.mnWorkMenue->findChildren<QAbstractButton *>(Qt::FindDirectChildrenOnly).first(),
                      Qt::LeftButton);
  EXPECT_TRUE(isSeen(Window.miRefresh));
}

TEST_F(MenuTest, SettingsScrollInALowWindow)
{
  Window.tbLeft->setFixedHeight(120);
  ProcessMessages();
  EXPECT_TRUE(Window.fld_Farbe->visibleRegion().isEmpty());
  Window.fld_Farbe->setFocus(Qt::TabFocusReason);
  EXPECT_EQ(Window.fld_Farbe->visibleRegion().boundingRect(), Window.fld_Farbe->rect());
}

} // namespace
