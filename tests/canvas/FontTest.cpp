/*
 * Checks how fonts are read from and written to text, how style codes are split off, and how wide
 * letters are measured.
 */
#include "platform/canvas/Font.h"
#include "kit/TestKit.h"

#include <QFontInfo>

class FontTest : public TAppTest
{
};

TEST_F(FontTest, TextFormComesBackAndForgivesBadValues)
{
  // Each text is read over the same font, Times 14 underlined in red, so an unusable field shows
  // up as that old value. An empty style field clears the style, but an empty text leaves it:
  // compare the last two cases.
  const struct {
    const char *Text, *Result;
  } cases[] = {
      {"ARIAL,11,,1,clBlack,0", "ARIAL,11,,1,clBlack,0"},
      {"Tahoma, 9 ,sub,2,$00FF0000", "Tahoma,9,BUS,2,clBlue,0"},
      {"Tahoma;9;I;1;$0102FF;0", "Tahoma,9,I,1,$000102FF,0"},
      {"Courier New,big,B,x,clNoColour,0", "Courier New,14,B,1,clRed,0"},
      {",0,,9,$FFFFFFFF", "Times,14,,1,clRed,0"},
      {"", "Times,14,U,1,clRed,0"},
  };
  for (const auto &c : cases) {
    TFont font{"Times", 14, fsUnderline, 1, Qt::red};
    StrToFont(c.Text, font);
    EXPECT_EQ(FontToStr(font), c.Result) << c.Text;
  }
}

TEST_F(FontTest, StyleCodesLeaveTheText)
{
  // Only codes before the first letter count; the one at the end stays.
  QString text = QString("\1\5\3Meier\1");
  EXPECT_EQ(ExtractStyleCodes(text), fsBold | fsUnderline);
  EXPECT_EQ(text, QString("Meier\1"));
}

// The widths of Arial and Tahoma are known; layouts are made for them.
TEST_F(FontTest, MissingFamiliesHaveTwinsOfTheSameWidths)
{
  // At 72 dpi a point is a pixel.
  EXPECT_NEAR(GetTextWidth({"ARIAL", 100}, "Organisation", 72), 566.9, 0.5);
  EXPECT_NEAR(GetTextWidth({"ARIAL", 100, fsBold}, "Organisation", 72), 616.8, 0.5);
  EXPECT_NEAR(GetTextWidth({"tahoma", 100}, "Organisation", 72), 556.9, 1);
  const TTextMetrics arial = GetTextMetricsInfo({}, 254);
  EXPECT_EQ(arial.Height, 43);
  EXPECT_EQ(arial.Descent, 8);
  EXPECT_EQ(arial.AvgCharWidth, 22);
  EXPECT_EQ(arial.PenWidth, 3);
}
