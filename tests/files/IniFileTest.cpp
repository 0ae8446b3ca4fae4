/*
 * Checks how an INI file is read, changed and written back, mostly by comparing its whole text.
 * Changes are gathered in the object and reach the file with Save or when the object goes, which
 * is why many tests use inner blocks or read with a second object. Saving merges the changed
 * entries into what the file holds by then, so several objects or processes can share one file. A
 * save that fails leaves the file as it was and the changes pending.
 */
#include "platform/files/IniFile.h"
#include "kit/TestKit.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

namespace {

class IniFileTest : public TAppTest
{
protected:
  const QString File = JoinPath(Folder(), "Test.ini");

  // Read as bytes, so that line ends are compared too.
  QString Text() const { return QString::fromUtf8(ReadFileBytes(File)); }
  void SetText(const QByteArray &text) { WriteFileAtomic(File, text); }
};

TEST_F(IniFileTest, KeepsWhatItDoesNotKnow)
{
  SetText("; by hand\r\n[General]\r\nLanguage=3\r\nOther=\"a\", b=c,\r\nno entry\r\n\r\n[Files]\r\nImport = /x \r\n");
  {
    TIniFile ini(File);
    // Section and key are found in any case. Quotes belong to the value, while blanks around it
    // are dropped on reading, though the untouched line keeps them in the file.
    EXPECT_EQ(ini.ReadString("general", "OTHER"), "\"a\", b=c,");
    EXPECT_EQ(ini.ReadString("Files", "import"), "/x");
    ini.WriteInteger("GENERAL", "language", 2);
    ini.WriteBool("General", "New", true);
    ini.WriteString("Files", "Export", "");
  }
  // A changed entry stays in its place but takes the spelling of the key from the write. New ones
  // go behind the last entry of their section, before the blank line, with the line ends of the
  // file.
  EXPECT_EQ(Text(), "; by hand\r\n[General]\r\nlanguage=2\r\nOther=\"a\", b=c,\r\nno entry\r\nNew=1\r\n\r\n"
                    "[Files]\r\nImport = /x \r\nExport=\r\n");
}

TEST_F(IniFileTest, EveryTextComesBack)
{
  // Each text serves once as a key and once as a value. Unescaped, they would end a key early,
  // begin a comment or a section, or be decoded twice, as "%253D%0A" would.
  const QStringList texts = {"/home/a=b/[1];x",
                             "[x]",
                             ";x",
                             "100 %",
                             "%3D",
                             "%253D%0A",
                             "a\r\nb=c\n[General]",
                             "=",
                             QString::fromUtf8("Straße Dvořák 日本"),
                             "  blanks  ",
                             "\"quoted\"",
                             "http://x/?a=%20%0D"};
  {
    TIniFile ini(File);
    for (int i = 0; i < texts.size(); ++i) {
      ini.WriteString("Texts", texts[i], QString::number(i));
      ini.WriteString("Values", QString::number(i), texts[i]);
    }
  }
  const TIniFile ini(File);
  // The text with line breaks holds "[General]"; were it written as it is, this section would now
  // exist.
  EXPECT_EQ(ini.Keys("General"), QStringList());
  EXPECT_EQ(ini.Keys("Texts").size(), texts.size());
  for (int i = 0; i < texts.size(); ++i) {
    EXPECT_EQ(ini.ReadInteger("Texts", texts[i], -1), i) << texts[i].toStdString();
    EXPECT_EQ(ini.ReadString("Values", QString::number(i)), texts[i]);
  }
}

TEST_F(IniFileTest, BadContentGivesTheDefaults)
{
  SetText("[A]\nn=12x\nb=yes\nf=1,5\n=1\n[A]\nn=3\nm=4\n[\n\x84"
          "broken");
  const TIniFile ini(File);
  // Of two equal keys the first counts, here "12x", which is no number: the result is the default
  // 7 and not the 3 below.
  EXPECT_EQ(ini.ReadInteger("A", "n", 7), 7);
  EXPECT_EQ(ini.ReadInteger("A", "m", 7), 4);
  EXPECT_TRUE(ini.ReadBool("A", "b", true));
  EXPECT_EQ(ini.ReadFloat("A", "f", 0), 1.5);
  EXPECT_EQ(ini.ReadInteger("B", "x", 8), 8);
  // The second [A] continues the first: m is added, n is not listed twice, and the line without a
  // key is left out.
  EXPECT_EQ(ini.Keys("A"), QStringList({"n", "b", "f", "m"}));
}

TEST_F(IniFileTest, ErasesAndLists)
{
  TIniFile ini(File);
  for (const char *key : {"Item0", "Item1", "Item2"})
    ini.WriteString("List", key, "x");
  ini.Save();
  ini.EraseSection("LIST");
  ini.WriteString("List", "Item0", "y");
  ini.WriteString("Other", "a", "b");
  // A key of blanks writes nothing. As "A" then deletes "a", just the heading of this section
  // remains.
  ini.WriteString("Other", " ", "no key");
  ini.DeleteKey("Other", "A");
  ini.Save();
  EXPECT_EQ(Text(), "[List]\nItem0=y\n[Other]\n");
}

TEST_F(IniFileTest, MergesWithWhatAnotherInstanceWrote)
{
  SetText("[S]\na=1\nb=1\nc=1\n");
  TIniFile first(File), second(File);
  first.WriteInteger("S", "a", 2);
  // The second object still knows a as 1, so writing 1 is no change and must not undo the 2 that
  // the first saved in between.
  for (const char *key : {"a", "b", "c"}) // all settings, of which one is new
    second.WriteInteger("S", key, *key == 'b' ? 2 : 1);
  first.Save();
  second.Save();
  EXPECT_EQ(Text(), "[S]\na=2\nb=2\nc=1\n");
  // The first last saw b as 1. Writing 1 again is no change for it, and the 2 of the second stays.
  first.WriteInteger("S", "b", 1);
  first.Save();
  EXPECT_EQ(Text(), "[S]\na=2\nb=2\nc=1\n");
}

const TProcessStep CountUp("ini: own keys", [](const QStringList &arguments) {
  for (int i = 1; i <= 50; ++i) {
    // Each round makes a new object that saves when it goes, so the two processes read and write
    // in turn 50 times each.
    TIniFile ini(arguments[0]);
    ini.WriteInteger("S", arguments[1] + QString::number(i), i);
  }
  return 0;
});

TEST_F(IniFileTest, TwoProcessesLoseNothing)
{
  const auto a = TProcessStep::Start("ini: own keys", {File, "a"}),
             b = TProcessStep::Start("ini: own keys", {File, "b"});
  ASSERT_TRUE(a->waitForFinished(-1) && b->waitForFinished(-1));
  // 50 keys of each process; a save based on an outdated text would have dropped some.
  EXPECT_EQ(TIniFile(File).Keys("S").size(), 100);
}

TEST_F(IniFileTest, AFullDiskLosesNothing)
{
  SetText("[S]\na=1\n");
  TIniFile ini(File);
  ini.WriteInteger("S", "a", 2);
  {
    const TFullDisk full;
    EXPECT_THROW(ini.Save(), EFileError);
  }
  EXPECT_EQ(Text(), "[S]\na=1\n");
  EXPECT_EQ(QDir(Folder()).entryList(QDir::Files | QDir::Hidden).size(), 2) << "the file and its lock";
  {
    const TReadOnlyFolder readOnly(Folder());
    EXPECT_THROW(ini.Save(), EFileError);
  }
  // Nothing is set again: the 2 from before both failures is still waiting to be saved.
  ini.Save();
  EXPECT_EQ(Text(), "[S]\na=2\n");
}

} // namespace
