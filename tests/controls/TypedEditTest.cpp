#include "foundation/controls/Style.h"
#include "foundation/controls/VNDateEdit.h"
#include "foundation/controls/VNMemoEdit.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNPasswordEdit.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/text/LocaleFormats.h"
#include "kit/TestKit.h"
#include "kit/WallClock.h"

namespace {

// Types into an edit as a user does and leaves it with the Tab key.
class TypedEditTest : public TAppTest
{
public:
  TypedEditTest() { SetLocaleFormats(QLocale(QLocale::German, QLocale::Germany)); }
  ~TypedEditTest() override { SetLocaleFormats(QLocale()); }

  template <class TEdit> std::unique_ptr<TEdit> Show()
  {
    auto edit = std::make_unique<TEdit>(&Window);
    Layout.insertWidget(0, edit.get());
    Window.show();
    Window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&Window));
    return edit;
  }
  // Does the edit let go of the focus?
  bool Leave(QWidget &edit)
  {
    QTest::keyClick(&edit, Qt::Key_Tab);
    ProcessMessages();
    return !edit.hasFocus();
  }
  bool Type(QLineEdit &edit, const QString &keys)
  {
    edit.setFocus();
    edit.selectAll();
    QTest::keyClick(&edit, Qt::Key_Delete);
    QTest::keyClicks(&edit, keys);
    return Leave(edit);
  }

  QWidget Window;
  QVBoxLayout Layout{&Window};
  QLineEdit Next{&Window};
};

struct TZeitCase {
  TWKZeitFormat Format;
  const char *Keys, *Shown; // Shown null = refused
  qint32 Wert;
};

TEST_F(TypedEditTest, TimesInAllFormats)
{
  const auto edit = Show<TVNWKZeitEdit>();
  const TZeitCase relative[] = {
      {SSMMSS, "1:05:40", "1:05:40", 394000},
      {SSMMSS, "5.40", "5:40", 34000},
      {SSMMSS, "1,5,4", "1:05:04", 390400},
      {SSMMSS, "61:00", nullptr, 0},
      {SSMMSSZ, "5:40,3", "5:40,3", 34030},
      {SSMMSSHH, "1:05:40,37", "1:05:40,37", 394037},
      {MMMSS, "125:40", "125:40", 754000},
      {MMMSS, "125:4", nullptr, 0},
      {MMM, "125", "125", 750000},
      {SSMM, "2:05", "2:05", 750000},
      {SSMM, "5", "5", 30000},
      {MMMSSZ, "125:40.3", "125:40,3", 754030},
      {MMMSSHH, "125:40,37", "125:40,37", 754037},
      {SSMMSS, "-5:40", "5:40", 34000}, // the sign is not accepted
  };
  for (const TZeitCase &c : relative) {
    SCOPED_TRACE(c.Keys);
    edit->SetWKZeitFormat(c.Format);
    ASSERT_EQ(Type(*edit, c.Keys), c.Shown != nullptr);
    if (c.Shown) {
      EXPECT_EQ(edit->text(), c.Shown);
      EXPECT_EQ(edit->Wert(), c.Wert);
    }
  }

  edit->SetWKZeitAbs(true);
  edit->SetWKNullzeit(10 * ZeitStunde);
  const TZeitCase clock[] = {
      {SSMMSS, "12:34", "12:34:00", 924000},
      {SSMMSS, "9:30:00", "9:30:00", 24 * ZeitStunde - ZeitStunde / 2}, // of the next day
      {SSMM, "10.05", "10:05", 30000},
      {SSMMSS, "24:00", nullptr, 0},
  };
  for (const TZeitCase &c : clock) {
    SCOPED_TRACE(c.Keys);
    edit->SetWKZeitFormat(c.Format);
    ASSERT_EQ(Type(*edit, c.Keys), c.Shown != nullptr);
    if (c.Shown) {
      EXPECT_EQ(edit->text(), c.Shown);
      EXPECT_EQ(edit->Wert(), c.Wert);
    }
  }
  EXPECT_TRUE(Type(*edit, ""));
  EXPECT_EQ(edit->Wert(), KeineZeit);
  EXPECT_TRUE(edit->IsNull());
}

TEST_F(TypedEditTest, ATimeFollowsItsFormat)
{
  const auto edit = Show<TVNWKZeitEdit>();
  int changes = 0;
  QObject::connect(edit.get(), &TVNCustomEdit::Changed, edit.get(), [&] { ++changes; });
  edit->SetWert(390000);
  EXPECT_EQ(edit->text(), "1:05:00");
  edit->SetWKZeitFormat(MMMSS);
  EXPECT_EQ(edit->text(), "65:00");
  edit->SetWert(390000);
  EXPECT_EQ(changes, 2);
}

TEST_F(TypedEditTest, ATimeKeepsWhatItsFormatDoesNotShow)
{
  struct TCase {
    TWKZeitFormat Format;
    bool Absolut;
    int Wert;
    const char *Shown;
  };
  const TCase cases[] = {
      {SSMM, false, 9000, "1"},                        // an interval of 1:30
      {SSMMSS, true, 26 * ZeitStunde, "12:00:00"},     // of the second day
      {SSMMSS, true, -ZeitStunde / 2, "9:30:00"},      // before the zero time
      {SSMMSS, true, 14 * ZeitStunde + 75, "0:00:00"}, // with hundredths
  };
  const auto edit = Show<TVNWKZeitEdit>();
  edit->SetWKNullzeit(10 * ZeitStunde);
  for (const TCase &c : cases) {
    edit->SetWKZeitFormat(c.Format);
    edit->SetWKZeitAbs(c.Absolut);
    edit->SetWert(c.Wert);
    EXPECT_EQ(edit->text(), c.Shown);
    EXPECT_TRUE(edit->CheckInput()) << c.Shown;
    EXPECT_EQ(edit->Wert(), c.Wert) << c.Shown;
  }
  EXPECT_TRUE(Type(*edit, "12:00:00"));
  EXPECT_EQ(edit->Wert(), 2 * ZeitStunde); // typed anew it is that of the first day
}

TEST_F(TypedEditTest, WholeNumbers)
{
  const auto edit = Show<TVNIntegerEdit>();
  struct TCase {
    const char *Keys, *Shown;
    QVariant Value;
    int Beeps;
  };
  const TCase cases[] = {
      {"+007", "7", 7, 0},
      {"-5", "5", 5, 1},
      {"1+2", "12", 12, 1},
      {"", "", {}, 0},
      {"2147483648", "214748364", 214748364, 1},
  };
  for (const TCase &c : cases) {
    SCOPED_TRACE(c.Keys);
    EXPECT_TRUE(Type(*edit, c.Keys));
    EXPECT_EQ(edit->text(), c.Shown);
    EXPECT_EQ(edit->Value(), c.Value);
    EXPECT_EQ(TakeBeeps().size(), c.Beeps);
  }
  edit->SetMinValue(1);
  edit->SetMaxValue(99);
  Type(*edit, "250");
  EXPECT_EQ(edit->Value(), 99);
  Type(*edit, "0");
  EXPECT_EQ(edit->text(), "1");

  edit->setFocus();
  edit->setText("-3"); // pasted
  EXPECT_FALSE(Leave(*edit));
  edit->SetNegativErlaubt(true);
  edit->SetMinValue(-5);
  EXPECT_TRUE(Leave(*edit));
  EXPECT_EQ(edit->Value(), -3);

  edit->setFocus();
  QTest::keyClick(edit.get(), Qt::Key_End);
  QTest::keyClick(edit.get(), Qt::Key_Backspace);
  EXPECT_TRUE(edit->IsNull()); // only the sign is left
  QTest::keyClicks(edit.get(), "4");
  EXPECT_EQ(edit->Value(), -4);
}

TEST_F(TypedEditTest, WhatTheProgramHasPutThereIsReplaced)
{
  const auto edit = Show<TVNTextEdit>();
  edit->setText("Verein 3");
  edit->setFocus();
  QTest::keyClicks(edit.get(), "Lu");
  Next.setFocus(Qt::PopupFocusReason); // as for a message that comes in between
  edit->setFocus();
  QTest::keyClicks(edit.get(), "nd");
  EXPECT_EQ(edit->text(), "Lund");
  edit->SetLeftButton("Suchen", "Weiter suchen");
  Next.setFocus();
  QTest::mouseClick(edit.get(), Qt::LeftButton);
  QTest::qWait(1);
  QTest::keyClicks(edit.get(), "Alm"); // the next name
  EXPECT_EQ(edit->text(), "Alm");
}

TEST_F(TypedEditTest, AmountsWithPointAndComma)
{
  const auto edit = Show<TVNCurrencyEdit>();
  EXPECT_TRUE(Type(*edit, "12,,5"));
  EXPECT_EQ(TakeBeeps().size(), 1);
  EXPECT_EQ(edit->text(), "12,50");
  EXPECT_EQ(edit->Value(), 12.5);
  EXPECT_TRUE(Type(*edit, "1.5")); // as on the number pad
  EXPECT_EQ(edit->text(), "1,50");
  edit->SetShowPlus(true);
  Type(*edit, ",5");
  EXPECT_EQ(edit->text(), "+0,50");
  Type(*edit, "1.000,50");
  EXPECT_EQ(edit->text(), "+1000,50");

  SetLocaleFormats(QLocale(QLocale::English, QLocale::UnitedKingdom));
  EXPECT_TRUE(Type(*edit, "1234.567"));
  EXPECT_EQ(edit->text(), "+1234.57");
  edit->SetMaxValue(100);
  Type(*edit, "100.01");
  EXPECT_EQ(edit->Value(), 100);
}

TEST_F(TypedEditTest, Dates)
{
  const auto edit = Show<TVNDateEdit>();
  EXPECT_TRUE(Type(*edit, "5.3.26"));
  EXPECT_EQ(edit->Date(), QDate(2026, 3, 5));
  EXPECT_EQ(edit->text(), "05.03.2026");
  for (const auto &[heute, getippt, datum] : {std::tuple(QDate(2026, 12, 28), "4.1.", QDate(2027, 1, 4)),
                                              {QDate(2026, 12, 28), "31.12.", QDate(2026, 12, 31)},
                                              {QDate(2026, 12, 28), "12.9.", QDate(2026, 9, 12)},
                                              {QDate(2027, 1, 4), "1.1.", QDate(2027, 1, 1)},
                                              {QDate(2027, 1, 4), "31.12.", QDate(2027, 12, 31)}}) {
    SetWallClock(QDateTime(heute, QTime(12, 0)));
    EXPECT_TRUE(Type(*edit, getippt));
    EXPECT_EQ(edit->Date(), datum);
  }
  EXPECT_FALSE(Type(*edit, "30.2.2026"));
  EXPECT_FALSE(edit->IsValid());
  EXPECT_TRUE(Type(*edit, ""));
  EXPECT_TRUE(edit->IsNull());
  SetLocaleFormats(QLocale(QLocale::English, QLocale::UnitedStates));
  EXPECT_TRUE(Type(*edit, "3/5/2026"));
  EXPECT_EQ(edit->Date(), QDate(2026, 3, 5));

  // a wrong text is no hindrance to choosing the right day
  edit->setFocus();
  edit->setText("31/31");
  TakeBeeps();
  QTest::keyClick(edit.get(), Qt::Key_F4);
  ProcessMessages();
  EXPECT_FALSE(edit->hasFocus());
  EXPECT_TRUE(TakeBeeps().isEmpty());
  QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);

  edit->SetDate(QDate(2026, 3, 5));
  QTest::keyClick(edit.get(), Qt::Key_F4);
  QPointer<QWidget> calendar = QApplication::activePopupWidget();
  ASSERT_TRUE(calendar);
  TakePicture(*calendar, "Kalender");
  QTest::mouseClick(calendar->findChild<QAbstractButton *>("JahrVor"), Qt::LeftButton);
  QTest::mouseClick(calendar->findChild<QAbstractButton *>("MonatZurueck"), Qt::LeftButton);
  QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
  EXPECT_FALSE(QApplication::activePopupWidget());
  EXPECT_EQ(edit->Date(), QDate(2027, 2, 5));
}

TEST_F(TypedEditTest, SpinPasswordAndMemo)
{
  const auto spin = Show<TVNSpinEdit>();
  spin->SetPrefix("Nr.");
  spin->SetValue(12);
  EXPECT_EQ(spin->text(), "Nr. 12");
  spin->SetPrefix("Nr.", true);
  EXPECT_EQ(spin->text(), "12 Nr.");
  QTest::keyClick(spin.get(), Qt::Key_Up);
  EXPECT_EQ(spin->Value(), 13);
  EXPECT_FALSE(IsControlNull(spin.get()));
  EnsureHouseStyle();
  spin->SetButtonsBeside(true);
  QTest::mouseClick(spin.get(), Qt::LeftButton, {}, QPoint(spin->width() - 8, spin->height() / 2));
  EXPECT_EQ(spin->Value(), 14);
  QTest::mouseClick(spin.get(), Qt::LeftButton, {}, QPoint(8, spin->height() / 2));
  EXPECT_EQ(spin->Value(), 13);

  spin->SetTyping(false);
  QTest::keyClicks(spin.get(), "5");
  QTest::keyClick(spin.get(), Qt::Key_Up);
  EXPECT_EQ(spin->Value(), 14);

  const auto password = Show<TVNPasswordEdit>();
  Type(*password, " a b ");
  EXPECT_EQ(password->text(), " a b ");

  const auto memo = Show<TVNMemoEdit>();
  memo->setFocus();
  memo->SetMaxLength(3);
  QTest::keyClicks(memo.get(), "abcd");
  EXPECT_EQ(TakeBeeps().size(), 1);
  QTest::keyClick(memo.get(), Qt::Key_Backspace);
  EXPECT_EQ(memo->Text(), "ab");
}

} // namespace
