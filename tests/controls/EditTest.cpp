#include "foundation/controls/PageControl.h"
#include "foundation/controls/VNCustomEdit.h"
#include "kit/TestKit.h"

namespace {

class EditTest : public TAppTest
{
public:
  EditTest()
      : Layout(&Window)
  {
    for (QWidget *widget : std::initializer_list<QWidget *>{&Edit, &Next, &Check, &Button, &Cancel})
      Layout.addWidget(widget);
    SetDiscardsInput(&Cancel);
    Window.resize(300, 250);
    Window.show();
    Window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
    Edit.setFocus();
  }

  // As the window system sends it.
  void Click(QWidget &control)
  {
    QTest::mouseClick(Window.windowHandle(), Qt::LeftButton, {},
                      control.mapTo(&Window, QPoint(8, control.height() / 2)));
  }

  QWidget Window;
  QVBoxLayout Layout;
  TVNTextEdit Edit, Next;
  QCheckBox Check{"check"};
  QPushButton Button{"button"}, Cancel{"cancel"};
};

TEST_F(EditTest, AFullEditRefusesEveryFurtherCharacter)
{
  Edit.SetMaxLength(5);
  QTest::keyClicks(&Edit, "abcdef");
  EXPECT_EQ(Edit.text(), "abcde");
  Edit.selectAll();
  QTest::keyClicks(&Edit, "x");
  EXPECT_EQ(Edit.text(), "abcde");
  EXPECT_EQ(TakeBeeps().size(), 2);
  QTest::keyClick(&Edit, Qt::Key_Backspace);
  EXPECT_EQ(Edit.text(), "");
  QTest::keyClicks(&Edit, "y");
  QTest::keyClick(&Edit, Qt::Key_Escape);
  EXPECT_EQ(Edit.text(), "abcde");
  EXPECT_FALSE(Edit.hasSelectedText());
  EXPECT_TRUE(TakeBeeps().isEmpty());
}

TEST_F(EditTest, AWrongTextKeepsTheFocusAndStopsEverythingElse)
{
  Edit.SetMaxLength(3);
  int exits = 0, clicks = 0;
  QObject::connect(&Edit, &TVNCustomEdit::Exited, &Window, [&] { ++exits; });
  for (QAbstractButton *button : std::initializer_list<QAbstractButton *>{&Button, &Cancel})
    QObject::connect(button, &QAbstractButton::clicked, &Window, [&] { ++clicks; });

  Edit.setText("  too long  ");
  Edit.setCursorPosition(4);
  const auto refused = [&] {
    ProcessMessages();
    return Edit.hasFocus() && IsControlFormatFehler(&Edit) && TakeBeeps().size() == 1;
  };
  QTest::keyClick(&Edit, Qt::Key_Tab);
  EXPECT_TRUE(refused());
  EXPECT_EQ(Edit.text(), "too long");
  Click(Check);
  EXPECT_TRUE(refused());
  EXPECT_FALSE(Check.isChecked());
  Click(Button);
  EXPECT_TRUE(refused());
  Next.setFocus();
  EXPECT_TRUE(refused());
  EXPECT_FALSE(CheckActiveInput());
  EXPECT_TRUE(refused());
  EXPECT_EQ(clicks, 0);
  Click(Cancel);
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(TakeBeeps().isEmpty());

  Edit.setFocus();
  Edit.setText("ok");
  Click(Check);
  EXPECT_TRUE(Check.isChecked());
  EXPECT_FALSE(IsControlFormatFehler(&Edit));
  EXPECT_EQ(exits, 1);
}

TEST_F(EditTest, APageThatTurnsTakesOverItsField)
{
  TVNPageControl pages;
  auto *edit = new TVNTextEdit;
  pages.addTab(edit, "1");
  pages.addTab(new QWidget, "2");
  pages.show();
  pages.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&pages));
  edit->setFocus();
  edit->SetMaxLength(2);
  edit->setText(" abc");
  QTest::keyClick(edit, Qt::Key_Tab, Qt::ControlModifier);
  ProcessMessages();
  EXPECT_TRUE(edit->hasFocus());
  EXPECT_EQ(TakeBeeps().size(), 1);
  edit->setText(" ab");
  QTest::keyClick(edit, Qt::Key_Tab, Qt::ControlModifier);
  EXPECT_EQ(pages.currentIndex(), 1);
  EXPECT_EQ(edit->text(), "ab");
}

TEST_F(EditTest, LeavingHidesTheOwnErrorButNotTheWindows)
{
  const auto *bubble = [&] {
    ShowControlFehler(&Edit, "Eingabe fehlt");
    return Window.findChild<TVNFehlerHintPanel *>();
  }();
  Edit.setText("x");
  Next.setFocus();
  EXPECT_TRUE(bubble->isVisible());
  EXPECT_FALSE(ShowControlFehler(&Check, "x"));

  // emptied after a format error
  Edit.SetMaxLength(1);
  Edit.setFocus();
  Edit.setText("xx");
  EXPECT_FALSE(CheckActiveInput());
  ProcessMessages();
  Edit.setText("  ");
  Next.setFocus();
  EXPECT_FALSE(bubble->isVisible());
  EXPECT_TRUE(IsControlNull(&Edit));
}

TEST_F(EditTest, ItsButtonCanChangeAndGo)
{
  int clicks = 0;
  QObject::connect(&Next, &TVNCustomEdit::LeftButtonClick, &Window, [&] { ++clicks; });
  Next.setReadOnly(true);
  Next.SetLeftButton("Ordner", "Ordner auswaehlen");
  Next.SetLeftButton("Favorit");
  const auto buttons = Next.findChildren<QAbstractButton *>();
  ASSERT_EQ(buttons.size(), 1);
  QTest::mouseClick(buttons[0], Qt::LeftButton);
  EXPECT_EQ(clicks, 1);
  Next.SetLeftButton({});
  EXPECT_FALSE(buttons[0]->isVisible());
  Next.SetLeftButton("Ordner");
  EXPECT_TRUE(buttons[0]->isVisible());
}

TEST_F(EditTest, ReadOnlyTakesNoFocus)
{
  Next.setReadOnly(true);
  Click(Next);
  EXPECT_TRUE(Edit.hasFocus());
  QTest::keyClick(&Edit, Qt::Key_Tab);
  EXPECT_TRUE(Check.hasFocus());
}

TEST(FehlerHintPanel, StaysInsideItsParent)
{
  QWidget parent;
  parent.resize(300, 100);
  TVNFehlerHintPanel bubble(&parent);
  const QRect edit(10, 10, 100, 20);
  const auto place = [&](const QRect &rect, const QString &text) {
    bubble.ActivateHintFromRect(rect, text, false, true);
    return bubble.geometry();
  };
  const int height = place(edit, "x").height();
  EXPECT_EQ(bubble.pos(), QPoint(11, 30));
  EXPECT_EQ(place(edit.translated(0, 65), "x").top(), 75 - height);   // above the edit
  EXPECT_EQ(place(QRect(10, 0, 100, 95), "x").bottom(), 100 - 1 - 2); // no room at all
  EXPECT_EQ(place(edit.translated(250, 0), "long text").right(), 300 - 1 - 2);
  const QRect wrapped = place(edit, QString("many words ").repeated(20));
  EXPECT_GT(wrapped.height(), 2 * height);
  EXPECT_TRUE(parent.rect().contains(wrapped));
  bubble.ActivateHintFromRect(QRect(), "x", false, true);
  EXPECT_TRUE(bubble.isHidden());
}

} // namespace
