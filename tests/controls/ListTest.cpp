#include "foundation/controls/Choice.h"
#include "foundation/controls/PageControl.h"
#include "foundation/controls/VNCheckCombobox.h"
#include "foundation/controls/VNListbox.h"
#include "kit/TestKit.h"

namespace {

class ListTest : public TAppTest
{
};

TEST_F(ListTest, ChoicesFollowTheirItems)
{
  TVNWKZeitFormatCombo format;
  EXPECT_EQ(format.WKZeitFormat(), SSMMSS);
  int changes = 0;
  QObject::connect(&format, &TVNCombobox::Changed, &format, [&] { ++changes; });
  format.SetWKZeitFormat(MMMSSHH);
  EXPECT_FALSE(format.CheckAbsolutFormat());
  EXPECT_EQ(format.WKZeitFormat(), SSMMSSHH);
  EXPECT_TRUE(format.CheckAbsolutFormat());
  EXPECT_EQ(changes, 2);

  TVNSortModeCombo sort;
  sort.SetSortByDisplay(false);
  EXPECT_EQ(sort.currentText(), "Nach Id-Nr. (schnell)");

  TVNCombobox combo;
  EXPECT_TRUE(IsControlNull(&combo));
  combo.addItem("10.0.0.12");
  combo.setEditable(true);
  QLineEdit *edit = combo.lineEdit();
  edit->clear();
  EXPECT_TRUE(IsControlNull(&combo));
  QTest::keyClicks(edit, "10.0.0.1");
  QTest::keyClick(edit, Qt::Key_Return);
  EXPECT_EQ(combo.currentText(), "10.0.0.1");
  EXPECT_EQ(combo.count(), 1);
  EXPECT_FALSE(IsControlNull(&combo));
}

// As on a keyboard: capitals by Shift, accents by a dead key; '<' is Backspace.
void TypeIn(QWidget *widget, const QString &text)
{
  for (const QChar letter : text)
    if (letter == '<') {
      QTest::keyClick(widget, Qt::Key_Backspace);
    } else if (letter.unicode() > 127) {
      EXPECT_TRUE(widget->testAttribute(Qt::WA_InputMethodEnabled)) << "else the accent is lost";
      QInputMethodEvent event;
      event.setCommitString(letter);
      QApplication::sendEvent(widget, &event);
    } else {
      if (letter.isUpper())
        QTest::keyPress(widget, Qt::Key_Shift);
      QTest::keyClick(widget, letter.toLatin1());
    }
}

TEST_F(ListTest, WhatIsTypedIsChosenWhateverWasChosenBefore)
{
  TVNCombobox list;
  list.addItems({"", "Eichenbrueck, OLV", "H21K", "H21", "Kurz D", "Lang Team", "Lang D", "Langau", "Lang", "Pre",
                 "Pr\u00E9s", "Tannegg-Au, SV", "Tannegg, OLG"});
  list.ClearsUnknown = true;
  struct TCase {
    QString Typed, Chosen;
    int Beeps = 0;
  };
  for (const TCase &each : QList<TCase>{{"H21", "H21"},
                                        {"H21", "H21"},
                                        {"h21k", "H21K"},
                                        {"Lang D", "Lang D"},
                                        {"Lang", "Lang"},
                                        {"Lax<nga", "Langau", 1},
                                        {"olg", "Tannegg, OLG"},
                                        {"Tannegg", "Tannegg, OLG"},
                                        {"Pr\u00E9", "Pr\u00E9s"},
                                        {"lll", "Langau"}, // the third one with this letter
                                        {"g21", "", 3},
                                        {"Lang<<<<", ""}}) {
    QFocusEvent comes(QEvent::FocusIn);
    QApplication::sendEvent(&list, &comes);
    TakeBeeps();
    TypeIn(&list, each.Typed);
    EXPECT_EQ(list.currentText(), each.Chosen) << each.Typed;
    EXPECT_EQ(TakeBeeps().size(), each.Beeps) << each.Typed;
  }
}

TEST_F(ListTest, ANameTypedSlowlyGoesOnAlsoInTheOpenList)
{
  TVNCombobox list;
  list.addItems({"Damen", "Kurz D", "Lang H", "Lang D\u00E9"});
  QList<int> activated;
  QObject::connect(&list, &QComboBox::activated, &list, [&](int row) { activated += row; });
  list.show();
  list.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&list));
  const int interval = QApplication::keyboardInputInterval();
  QApplication::setKeyboardInputInterval(1);
  const auto restore = qScopeGuard([&] { QApplication::setKeyboardInputInterval(interval); });
  for (const QChar letter : QString("Lang D\u00E9")) {
    TypeIn(QApplication::activePopupWidget() ? list.view() : static_cast<QWidget *>(&list), letter);
    QTest::qWait(5);
  }
  ASSERT_TRUE(list.view()->isVisible()) << "the blank opens it";
  QTest::keyClick(list.view(), Qt::Key_Tab);
  EXPECT_EQ(list.currentText(), "Lang D\u00E9");
  EXPECT_EQ(activated, QList({2, 3})) << "what is shown is told";
}

TEST_F(ListTest, BehindAPauseTheNameGoesOnOrBeginsAnew)
{
  TVNCombobox list;
  list.addItems({"D10", "D12", "D21", "Hof, SV", "Otto", "SSV Ulm"});
  list.ClearsUnknown = true;
  const int interval = QApplication::keyboardInputInterval();
  QApplication::setKeyboardInputInterval(50);
  const auto restore = qScopeGuard([&] { QApplication::setKeyboardInputInterval(interval); });
  for (const auto &[typed, chosen] : {std::pair("D|D", "D12"), // the next one with this letter
                                      {"D|D21", "D21"},
                                      {"D|2", "D21"},
                                      {"D|x|<|2", "D21"},
                                      {"Ot|Otto", "Otto"},
                                      {"S|SSV", "SSV Ulm"},
                                      {"Dx|S", "SSV Ulm"}}) {
    QFocusEvent comes(QEvent::FocusIn);
    QApplication::sendEvent(&list, &comes);
    for (const QString &letters : QString(typed).split('|')) {
      TypeIn(&list, letters);
      QTest::qWait(60);
    }
    EXPECT_EQ(list.currentText(), chosen) << typed;
  }
}

TEST_F(ListTest, AlleExcludesTheOthers)
{
  TVNCheckCombobox combo;
  combo.ClearCheckItems();
  for (const char *club : {"Ansbach", "Bremen", "Celle"})
    combo.AddCheckItemDetail(club, "a rather long detail text", false);
  combo.resize(80, combo.height());
  combo.show();
  combo.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&combo));
  EXPECT_EQ(combo.GetDisplayText(), "Alle");
  int closed = 0;
  QObject::connect(&combo, &TVNCombobox::CloseUp, &combo, [&] { ++closed; });

  QTest::mouseClick(&combo, Qt::LeftButton);
  QTest::qWait(2 * QApplication::doubleClickInterval()); // a coarse timer makes the list ignore the opening click
  ASSERT_TRUE(combo.view()->isVisible());
  EXPECT_GE(combo.view()->width(), combo.view()->sizeHintForColumn(0));
  const auto click = [&](int row) {
    const QRect place = combo.view()->visualRect(combo.model()->index(row, 0));
    QTest::mouseClick(combo.view()->viewport(), Qt::LeftButton, {}, place.center());
  };
  click(1);
  click(3);
  EXPECT_EQ(combo.GetDisplayText(), "Ansbach; Celle");
  QTest::keyClick(combo.view(), Qt::Key_Up);
  QTest::keyClick(combo.view(), Qt::Key_Space);
  EXPECT_EQ(combo.GetDisplayText(), "Ansbach; Bremen; Celle");
  click(0);
  EXPECT_EQ(combo.GetDisplayText(), "Alle");
  click(0);
  EXPECT_EQ(combo.GetDisplayText(), "");
  EXPECT_TRUE(combo.view()->isVisible());
  QTest::keyClick(combo.view(), Qt::Key_Escape);
  EXPECT_EQ(closed, 1);
  combo.CheckAlleIfNone();
  EXPECT_TRUE(combo.IsChecked(0));
}

TEST_F(ListTest, TheWheelChangesNothingThatIsNotInUse)
{
  EnsureHouseStyle();
  QWidget window;
  TVNWorkTab tabs(&window);
  tabs.addTab("1");
  tabs.addTab("2");
  TVNTrackBar zoom(&window);
  TVNCombobox combo(&window);
  combo.addItems({"1", "2"});
  TVNCheckCombobox clubs(&window);
  clubs.ClearCheckItems();
  clubs.AddCheckItem("Ansbach", false);
  window.show();
  window.activateWindow();
  ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
  const auto turn = [](QWidget &widget, int angle) {
    QWheelEvent event({5, 5}, widget.mapToGlobal(QPointF(5, 5)), {}, {0, angle}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&widget, &event);
  };
  clubs.setFocus();
  turn(clubs, -120);
  turn(tabs, -120);
  turn(zoom, 120);
  turn(combo, -120);
  EXPECT_EQ(clubs.currentIndex(), 0); // all of its items are in use, none is the current one
  EXPECT_EQ(tabs.currentIndex(), 0);
  EXPECT_EQ(zoom.value(), 0);
  EXPECT_EQ(combo.currentIndex(), 0);
  zoom.setFocus();
  turn(zoom, 120);
  EXPECT_GT(zoom.value(), 0);
}

TEST_F(ListTest, AListWithDetailsAndTicks)
{
  TVNAdvancedListbox list;
  QList<int> ticked;
  QObject::connect(&list, &TVNAdvancedListbox::ItemChecked, &list, [&](int row) { ticked += row; });
  list.AddItem("Name", "*");
  list.AddCheckItem("Verein", true, "Ort");
  EXPECT_TRUE(ticked.isEmpty());
  EXPECT_EQ(list.item(1)->text(), "Verein  Ort");
  EXPECT_EQ(list.Caption(1), "Verein");
  list.SetChecked(1, false);
  EXPECT_EQ(ticked, QList{1});
}

} // namespace
