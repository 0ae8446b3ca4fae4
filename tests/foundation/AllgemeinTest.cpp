/*
 * Checks the text helpers with fixed pairs of input and expected output: CSV fields, cutting and
 * padding, numbers and dates, name layouts, and the display text of QVariant field values.
 * ReadLine runs GetCSVField over a whole line, so both the reading cases and the
 * write-and-read-back case go through the same loop. An invalid QVariant serves as the missing
 * value throughout.
 */
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "kit/TestKit.h"

namespace {
// Positions count from 1. GetCSVField moves position past the field and its separator, and that
// alone ends the loop. A separator at the very end yields no further empty field: after "a;"
// position is 3, beyond the size of 2.
QStringList ReadLine(const QString &line, QChar quote = '"')
{
  QStringList fields;
  for (int position = 1; position <= line.size();)
    fields += GetCSVField(line, position, ';', quote);
  return fields;
}
const QVariant Null;
} // namespace

TEST(AllgemeinTest, ReadsCSVFields)
{
  EXPECT_EQ(ReadLine("\"ab\"c;d"), QStringList({"ab", "c", "d"}));
  EXPECT_EQ(ReadLine(";a; b ;\"c;d\";e"), QStringList({"", "a", "b", "c;d", "e"}));
  EXPECT_EQ(ReadLine("\"der \"\"Hase\"\"\";x"), QStringList({"der \"Hase\"", "x"}));
  // A quote that is never closed runs to the end of the line, so the separator inside it is kept.
  EXPECT_EQ(ReadLine("\"\";\"offen;x"), QStringList({"", "offen;x"}));
  // A null quote character switches quoting off, and the marks stay in the field.
  EXPECT_EQ(ReadLine("\"a\";b", QChar()), QStringList({"\"a\"", "b"}));
  // Position 4 is one past the three characters: the result is empty and the position stays put.
  int behind = 4;
  EXPECT_EQ(ReadCSVField(behind, "a;b", ';', '"'), "");
  EXPECT_EQ(behind, 4);

  // The empty field must not come last, because ReadLine would not return it.
  QStringList fields = {"a;b", "\"x\" y", "O'Neil", "", "\"", "c\"d"}, written;
  for (const QString &field : fields)
    written += WriteCSVField(field, ';', '"');
  EXPECT_EQ(ReadLine(written.join(';')), fields);
}

TEST(AllgemeinTest, CutsAndBuildsTexts)
{
  // SubStr also counts from 1. A length beyond the end is cut, and a start beyond the end gives an
  // empty text.
  EXPECT_EQ(SubStr("Posten", 2, 3), "ost");
  EXPECT_EQ(SubStr("Posten", 5, 9), "en");
  EXPECT_EQ(SubStr("Posten", 7, 1) + SubStr("Posten", 1, 0), "");

  EXPECT_EQ(DequoteStr("\"a\"\"b\"", '"'), "a\"b");
  EXPECT_EQ(DequoteStr("\"", '"'), "");
  EXPECT_EQ(DequoteStr("\"a", '"'), "\"a");

  // SplitQuoted leaves the marks on, unlike GetCSVField, and the last separator closes a field
  // instead of opening another.
  EXPECT_EQ(SplitQuoted("a;\"b;c\";;", ';'), QStringList({"a", "\"b;c\"", ""}));
  EXPECT_EQ(SplitQuoted("a;\"b;c", ';', QChar()), QStringList({"a", "\"b", "c"}));

  // Of the three blanks one goes to the left and two to the right.
  EXPECT_EQ(PadText("ab", 5, PadCenter), " ab  ");
  EXPECT_EQ(PadText("ab", 4, PadRight) + PadText("ab", 4, PadLeft), "ab    ab");
  // The width is a limit too: PadRight keeps "ab" and PadLeft keeps "cd", which join to "abcd".
  EXPECT_EQ(PadText("abcd", 2, PadRight) + PadText("abcd", 2, PadLeft), "abcd");

  EXPECT_EQ(MakeShortFileName(" Score-OL: Wien/Prater 2026, \"Etappe 1\" am Abend"), "ScoreOLWienPrater2026Etappe1am");
  EXPECT_EQ(InsertFileNamePrefix("HB", "/a.b/Liste.csv"), "/a.b/HB_Liste.csv");
  EXPECT_EQ(GetRangeText(1, 99), "Erlaubte Werte: 1 - 99");
}

TEST(AllgemeinTest, ReadsNumbersAndDates)
{
  EXPECT_TRUE(IsHexText("0AF") && IsHexText("") && !IsHexText("af"));
  EXPECT_EQ(TextToInt("12"), 12);
  EXPECT_EQ(TextToInt("12a"), -1);
  EXPECT_EQ(TextToInt("", true), 0);

  // The century depends on today's date, so the expected years are computed. In 2026, 25 becomes
  // 2025 but 26 becomes 1926. Values outside 0 to 99 come back unchanged: -1 + 100 = 99.
  const int thisYear = QDate::currentDate().year() - 2000;
  EXPECT_EQ(ExpandYear(thisYear - 1), 2000 + thisYear - 1);
  EXPECT_EQ(ExpandYear(thisYear), 1900 + thisYear);
  EXPECT_EQ(ExpandYear(-1) + ExpandYear(100), 99);

  EXPECT_EQ(DotStrToDate("5.3.2026"), QDate(2026, 3, 5));
  EXPECT_EQ(DotStrToDate("5.3.98"), QDate(1998, 3, 5));
  EXPECT_EQ(DateToDotStr(QDate(2026, 3, 5)), "05.03.2026");
  EXPECT_FALSE(DotStrToDate("31.2.2026").isValid() || DotStrToDate("5.3").isValid() || DotStrToDate("").isValid());
  EXPECT_TRUE(QRegularExpression("^\\d{8}_\\d{9}$").match(GetTimeStamp()).hasMatch());
}

TEST(AllgemeinTest, WritesNamesInTheirLayout)
{
  EXPECT_EQ(GetLayoutName("Muster", "Anna ", 0), "Anna Muster");
  EXPECT_EQ(GetLayoutName("Muster", "Anna", 1), "Muster Anna");
  EXPECT_EQ(GetLayoutName("Muster", "Anna", 2), "Muster, Anna");
  EXPECT_EQ(GetLayoutName("Muster", "", 2) + GetLayoutName("", "Anna", 2), "MusterAnna");
  EXPECT_EQ(GetLayoutName("", "Anna", 0), "Anna ");
  EXPECT_EQ(GetLayoutName("Muster", "", 9), "Muster");
}

TEST(AllgemeinTest, ConvertsFieldValues)
{
  EXPECT_FALSE(IntToVar(0).isValid() || IntToVar(-3).isValid());
  EXPECT_EQ(IntToVar(1), QVariant(1));
  EXPECT_EQ(VarToInt(Null), -1);
  EXPECT_EQ(VarToInt("x"), -1);
  EXPECT_EQ(VarToIntEx(Null, true), 0);
}

TEST(FieldTextTest, ShowsFieldValues)
{
  const struct {
    QString Text;
    const char *Expected;
  } cases[] = {
      {VarToIntStrEx(-3, false, false, true), ""},
      {VarToIntStrEx(3, true, true, true), "+3"},
      {VarToIntStrEx(-3, true, true, false), ""},
      {VarToIntStrNullAsZero(-3, false, false, true), "-3"},
      {VarToIntStrNullAsZero(Null, true, true, true), "0"},
      {VarToIntStrNullAsZero(Null, false, true, true), ""},
      {VarToJgStr(1985), "85"},
      {VarToJgStr(2005), "05"},
      {VarToJgStrEx(7, false), "07"},
      {VarToJgStrEx(100, true), "00"},
      {VarToJgStr(-1), ""},
      {VarToCurrStrEx(1234.5, true, true), "1.234,50 €"},
      {VarToCurrStrEx(1234.5, true, false), "1234,50"},
      {VarToCurrStrEx(0, false, true), ""},
      {VarToFloatStr(2.25, 3), "2,250"},
      {VarToSexStr(Null) + VarToSexStr(true) + VarToSexStr(false), "X_MixedM_MaleW_Female"},
      {VarToSexLetter(Null) + VarToSexLetter(true) + VarToSexLetter(false), "BMF"},
      {VarToBoolStrEx(false, true) + VarToBoolStrEx(Null, true), "N_No"},
      {VarToBoolX(true) + VarToBoolX(false) + VarToBoolX(Null), "X"},
      {VarToBoolX0(true) + VarToBoolX0(false) + VarToBoolX0(Null), "X00"},
      {VarToDateStr(QDate(2026, 3, 5)), "05.03.2026"},
      {VarToDateStr(Null), ""},
  };
  // Formatted amounts may hold a no-break space, which is replaced so that the table can be
  // written with plain blanks.
  for (const auto &c : cases)
    EXPECT_EQ(QString(c.Text).replace(QChar::Nbsp, ' '), c.Expected);
}
