/*
 * Writes lines with TCSVLine, reads them back with SplitCSVLines and GetCSVField and compares cell
 * by cell, for all 15 combinations of separator and text delimiter. Writer and reader both depend
 * on the settings in the global AppCfg. Two further tests give SplitCSVLines stray quotes and
 * explicit characters.
 */
#include "foundation/exchange/CSVLine.h"

#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

namespace {

class CSVLineTest : public TAppTest
{
protected:
  // Sets the global AppCfg for the length of a test. As a member it is built after the TAppTest
  // base.
  TTolvaAppCfg FAppCfg;
};

TEST_F(CSVLineTest, EveryCellIsReadBackAsItWas)
{
  const QStringList texts = {"Berger", "O'Neil", "Anna \"Ani\"", "\"Ani\" Anna", "A;B,C\tD", "Bad\r\nIschl", "x\n\"\ny",
                             "\"",     "",       "'s Gravenhage"};
  const QStringList values = {"17", "1:05:40,3", "A 12", "12,500", "", "\"A 5"};
  for (int delimiter = 0; delimiter <= 4; ++delimiter)
    for (int quote = 0; quote <= 2; ++quote) {
      AppCfg->CSVDelimiter = quint8(delimiter);
      AppCfg->CSVDelimiterChar = '|';
      AppCfg->CSVStringDelimiter = quint8(quote);
      TCSVLine line;
      for (const QString &text : texts)
        line.Text(text);
      for (const QString &value : values)
        line.Value(value);

      const QString fileName = JoinPath(Folder(), "Export.csv");
      // The lines around it show that line breaks inside cells do not split the record: exactly
      // three lines must come back.
      WriteTextFile(fileName, "first\r\n" + line + "\r\nlast\r\n", TEncoding::Ansi);
      const QStringList lines = SplitCSVLines(ReadTextFile(fileName));
      ASSERT_EQ(lines.size(), 3);
      int position = 1;
      const QChar mark = quote == 1 ? '\'' : '"', separator = GetCSVDelimiter();
      for (const QString &text : texts + values) {
        QString expected = text;
        // With a comma as separator, "12,500" becomes "12.500", while other commas turn into
        // blanks. "\r\n" has to be replaced before "\n", or a "\r" would remain. With a blank as
        // separator, a leading quote gets an underscore in front, so that it does not open a
        // quoted field.
        if (quote == 2) { // without text delimiters the separators are replaced
          const QChar substitute = separator == ' ' ? '_' : ' ';
          if (separator == ',')
            expected.replace(QRegularExpression("(\\d),(\\d)"), "\\1.\\2");
          expected = expected.replace("\r\n", substitute).replace('\n', substitute).replace(separator, substitute);
          if (separator == ' ' && text.startsWith('"'))
            expected = '_' + expected;
        }
        EXPECT_EQ(GetCSVField(lines[1], position, separator, mark), expected.trimmed()) << delimiter << quote;
      }
    }
}

TEST_F(CSVLineTest, AStrayQuoteDoesNotSwallowTheFile)
{
  const QString fileName = JoinPath(Folder(), "Import.csv");
  const QString filler = QString("Zeile;mit Text\n").repeated(100);
  WriteTextFile(fileName, "1;\"Berger\n2;12\" Zoll;\"a\n\"\"b\"\n\r\n" + filler, TEncoding::Utf8);
  const QStringList lines = SplitCSVLines(ReadTextFile(fileName));
  // The 100 filler lines must each come out alone, which leaves three for the start of the file.
  ASSERT_EQ(lines.size(), 103);
}

TEST_F(CSVLineTest, AFormatHasItsOwnCharacters)
{
  // With the apostrophe as mark, a double quote is an ordinary character and the break behind it
  // splits the line. "\r\n", "\n" and a lone "\r" all end one.
  EXPECT_EQ(SplitCSVLines("1,'a\nb;c'\r\n2,\"x\ny\"\r3", ',', '\''), QStringList({"1,'a\nb;c'", "2,\"x", "y\"", "3"}));
}

} // namespace
