/*
 * Checks the house controls in a showcase window, by mouse and keys as a user would work with
 * them. The fixture opens the window and waits until it is active, since key clicks and popups
 * depend on it. Most tests look at two things together: the state of a control and how often it
 * reported a change, as a report too many would run its handler twice. Sizes are read only after
 * pending events are handled, because layouts are applied late. Painting helpers and pictures are
 * tested without the window.
 */
#include "Showcase.h"
#include "foundation/controls/Painting.h"
#include "foundation/controls/Pictures.h"
#include "foundation/text/MLTranslator.h"
#include "kit/TestKit.h"

namespace {

class ControlsTest : public TAppTest
{
public:
  ControlsTest()
  {
    // Moves the pointer far away first, so that the window does not open beneath it and a control
    // is not drawn as hovered.
    QCursor::setPos(2000, 2000);
    Window.resize(900, 560);
    Window.show();
    Window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
  }

  // Without a position the middle of the widget is clicked, as QTest does for a null point. The
  // point (0, 0) can therefore not be clicked with it.
  void Click(QWidget *widget, const QPoint &pos = {}) { QTest::mouseClick(widget, Qt::LeftButton, {}, pos); }

  TShowcase Window;
};

TEST_F(ControlsTest, AreNamedCaptionedAndHandledByOneLine)
{
  EXPECT_EQ(Window.fld_Ort->objectName(), "fld_Ort");
  TVNLabel *label = LabelOf(Window.fld_Ort);
  ASSERT_TRUE(label);
  EXPECT_EQ(label->objectName(), "lbl_Ort");
  EXPECT_EQ(label->text(), "Name");
  // The label follows its field when this is hidden, and the group when that is disabled.
  Window.fld_Ort->hide();
  EXPECT_TRUE(label->isHidden());
  Window.fld_Ort->show();
  Window.gb_Club->setEnabled(false);
  EXPECT_TRUE(label->isVisible());
  EXPECT_FALSE(label->isEnabled());
  // A check box has its text in itself and so needs no label.
  EXPECT_FALSE(LabelOf(Window.fld_Aktiv));
  Window.fld_Aktiv->setChecked(true);
  EXPECT_EQ(Window.Log, QStringList("Aktiv")); // also when code sets it
}

TEST_F(ControlsTest, CheckBoxTakesOnlyTheSpace)
{
  int changes = 0;
  QList<int> keys;
  QObject::connect(Window.fld_Aktiv, &TVNCheckbox::Changed, &Window, [&] { ++changes; });
  QObject::connect(Window.fld_Aktiv, &TVNCheckbox::KeyDown, &Window, [&](QKeyEvent *event) { keys << event->key(); });
  for (int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Return})
    QTest::keyClick(Window.fld_Aktiv, Qt::Key(key));
  // Space changes the box and is not passed on. Down and Return change nothing, but handlers see
  // them, for instance to move on to the next field.
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(keys, QList<int>({Qt::Key_Down, Qt::Key_Return}));

  // Read-only stops keys and mouse, not the program: setChecked below still works and gives the
  // second change.
  Window.fld_Aktiv->SetReadOnly(true);
  QTest::keyClick(Window.fld_Aktiv, Qt::Key_Space);
  Click(Window.fld_Aktiv, {8, 8});
  EXPECT_TRUE(Window.fld_Aktiv->isChecked());
  Window.fld_Aktiv->setChecked(false);
  EXPECT_EQ(changes, 2);
}

TEST_F(ControlsTest, OnlyTheChosenRadioButtonTellsOfTheChange)
{
  QStringList changed;
  for (auto *button : {Window.rb_XML, Window.rb_CSV})
    QObject::connect(button, &TVNRadioButton::Changed, &Window, [&, button] { changed << button->objectName(); });
  Window.rb_XML->setChecked(true);
  // Setting it again is no change. The other button must not report either, so one name is
  // expected and not two or three.
  Window.rb_XML->setChecked(true);
  EXPECT_EQ(changed, QStringList("rb_XML"));
}

TEST_F(ControlsTest, ColourIsChosenFromTheGridByMouseAndKeys)
{
  int changes = 0;
  QObject::connect(Window.fld_Farbe, &TVNColorButton::Changed, &Window, [&] { ++changes; });
  // Asked anew each time, because the popup exists only while the colour is being chosen.
  const auto grid = [] { return QApplication::activePopupWidget(); };
  Window.fld_Farbe->SetColorValue(Qt::black);
  Click(Window.fld_Farbe);
  ASSERT_TRUE(grid());
  // A click on the gap chooses nothing and leaves the popup open. The one change counted so far is
  // that of SetColorValue.
  Click(grid(), {21, 10}); // between two cells
  ASSERT_TRUE(grid());
  EXPECT_EQ(changes, 1);
  Click(grid(), {10, 28});
  EXPECT_FALSE(grid());
  EXPECT_EQ(Window.fld_Farbe->ColorValue(), QColor(0x40, 0, 0));
  EXPECT_EQ(changes, 2);

  QTest::keyClick(Window.fld_Farbe, Qt::Key_Space);
  ASSERT_TRUE(grid());
  for (int key : {Qt::Key_Left, Qt::Key_Right, Qt::Key_Up, Qt::Key_Return})
    QTest::keyClick(grid(), Qt::Key(key));
  EXPECT_EQ(Window.fld_Farbe->ColorValue(), QColor(0x80, 0x80, 0));
}

TEST_F(ControlsTest, GroupClosesByHeaderAndKey)
{
  const QPoint header(20, 10);
  // A group without an open button must ignore the click on its header.
  Click(Window.gb_Club, header); // has no open button
  EXPECT_TRUE(Window.fld_Ort->isVisible());
  Click(Window.gb_Settings, header);
  ProcessMessages();
  EXPECT_FALSE(Window.fld_Zoom->isVisible());
  // Only the header is left, as high as the closed slide panel is wide.
  EXPECT_EQ(Window.gb_Settings->height(), 27);
  Window.gb_Settings->setFocus();
  QTest::keyClick(Window.gb_Settings, Qt::Key_Space);
  EXPECT_TRUE(Window.fld_Zoom->isVisible());

  EXPECT_TRUE(Window.gb_Club->HasVisibleControls());
  for (QWidget *control : std::initializer_list<QWidget *>{Window.fld_Ort, Window.fld_PLZ, Window.fld_AdrOrt})
    control->hide();
  // Its button is still there. Only when that is hidden too has the group nothing left to show.
  EXPECT_TRUE(Window.gb_Club->HasVisibleControls());
  Window.btn_Neu->hide();
  EXPECT_FALSE(Window.gb_Club->HasVisibleControls());
}

TEST_F(ControlsTest, SlidePanelKeepsSizeAndState)
{
  const int width = Window.spLeft->width(), windowWidth = Window.width();
  const auto drag = [&](int distance) {
    // The grip is at the right edge, so it has to be worked out from the present width for each
    // drag.
    const QPoint grip(Window.spLeft->width() - 2, 200);
    QTest::mousePress(Window.spLeft, Qt::LeftButton, {}, grip);
    QTest::mouseMove(Window.spLeft, grip + QPoint(distance, 0));
    QTest::mouseRelease(Window.spLeft, Qt::LeftButton, {}, grip + QPoint(distance, 0));
    ProcessMessages();
  };
  drag(50);
  EXPECT_EQ(Window.spLeft->width(), Window.spLeft->OpenedSize());
  EXPECT_NEAR(Window.spLeft->width(), width + 50, 2);
  // Much further than the window is wide: the panel has to stop and may not push the window out.
  drag(5000);
  EXPECT_EQ(Window.width(), windowWidth); // the window does not grow with it
  // Noted before closing, because the width is then just 27 and no longer tells the size to open
  // to.
  const int opened = Window.spLeft->OpenedSize();

  Click(Window.spLeft, {20, 10});
  ProcessMessages();
  EXPECT_EQ(Window.spLeft->width(), 27);
  const QString file = Folder() + "/Form.ini";
  Window.spLeft->WriteToIni(file);

  TVNSlidePanel other;
  // The settings are found by the object name, so another panel of the same name takes over state
  // and size.
  other.setObjectName("spLeft");
  other.ReadFromIni(file);
  EXPECT_FALSE(other.IsOpened());
  EXPECT_EQ(other.OpenedSize(), opened);
  other.setObjectName("spNew");
  // Nothing is stored under this name. The panel must go back to open and 200 and not keep what it
  // has just read for the other name.
  other.ReadFromIni(file);
  EXPECT_TRUE(other.IsOpened());
  EXPECT_EQ(other.OpenedSize(), 200);
}

TEST_F(ControlsTest, TabShowsTheCaptionOfItsPage)
{
  EXPECT_EQ(Window.pcPages->tabText(0), "Adresse");
  qobject_cast<TVNPage *>(Window.pcPages->widget(1))->SetCaption("Team");
  EXPECT_EQ(Window.pcPages->tabText(1), "Team");
}

TEST(ControlPaintingTest, ShortensPathsInTheMiddle)
{
  const QFontMetrics metrics{QFont()};
  const QString path = "/home/me/events/2026/autumn/WKCfg.Dat";
  const int full = metrics.horizontalAdvance(path);
  EXPECT_EQ(ElidePath(metrics, path, full), path);
  const QString shorter = ElidePath(metrics, path, full * 2 / 3);
  EXPECT_TRUE(shorter.startsWith("/home") && shorter.endsWith("/WKCfg.Dat")) << shorter.toStdString();
  // The limit holds also at 10 pixels, where start and file name no longer fit.
  for (int width : {full * 2 / 3, full / 4, 10})
    EXPECT_LE(metrics.horizontalAdvance(ElidePath(metrics, path, width)), width);
}

TEST(ControlPaintingTest, ColoursChangeByPartsOfThemselves)
{
  // The expected values are worked out from the colours themselves, so a change to Glyph, Normal
  // or Hot needs new ones here.
  EXPECT_EQ(Darker(VNColor::Glyph, 25), VNColor::Rgb(0x344958));
  EXPECT_EQ(Lighter(VNColor::Normal, 25), VNColor::Rgb(0xDFECF6));
  EXPECT_EQ(Lighter(VNColor::Hot, 50), VNColor::Rgb(0xFFF2C1));
}

TEST(PicturesTest, AllAreInstalled)
{
  // Compared as a list, so a failure names the missing pictures.
  EXPECT_EQ(MissingPictures(), QStringList());
}

// Its pictures are to be looked at: TEST_PICTURES=folder QT_SCALE_FACTOR=2 test_controls --gtest_filter=*InEachLanguage
TEST_F(ControlsTest, ShowTheirWholeTextInEachLanguage)
{
  for (const auto &[language, name] : {std::pair{2, "de"}, {3, "en"}}) {
    TMLTranslator translator(nullptr);
    translator.SetLanguage(language);
    // Built anew for each language, after the language is set, so no text of the last round is
    // left in it.
    TShowcase window;
    MLTranslateForm(&window);
    window.resize(900, 560);
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    TakePicture(window, QString("controls-") + name);
    // Opens the menu for the second picture.
    Click(window.miLayout);
    TakePicture(window, QString("controls-menu-") + name);
    for (const QWidget *widget : window.findChildren<QWidget *>()) {
      // Line edits are left out: their content may be longer than the field and can be scrolled,
      // while a cut label or button cannot be read.
      const bool hasText = !widget->property("text").toString().isEmpty() && !qobject_cast<const QLineEdit *>(widget);
      if (widget->isVisible() && hasText) {
        EXPECT_GE(widget->width(), widget->minimumSizeHint().width()) << qPrintable(widget->objectName());
      }
    }
    // This text must not appear in either language.
    EXPECT_NE(window.miDelete->text(), "LoeschenDel");
  }
}

} // namespace
