// The handbook in docs/handbook stays true to the program.

#include "foundation/text/MLTranslator.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QDirIterator>

namespace {

QStringList Matches(const QString &text, const QString &pattern)
{
  QStringList found;
  for (auto it = QRegularExpression(pattern).globalMatch(text); it.hasNext();)
    found += it.next().captured(1);
  return found;
}

class HandbookTest : public testing::TestWithParam<const char *>
{
protected:
  HandbookTest()
  {
    for (const QFileInfo &page : Folder.entryInfoList({"*.md"}))
      Pages[page.fileName()] = ReadTextFile(page.filePath());
  }

  const QString Root = QFileInfo(ProgramDataFolder()).canonicalPath();
  const QDir Folder{JoinPath(Root, "docs/handbook", GetParam())};
  QMap<QString, QString> Pages;
};

// Those that a window works out while it runs are checked when all windows are opened.
TEST_P(HandbookTest, EachHelpContextHasOneAnchor)
{
  const QStringList anchors = Matches(Pages.values().join('\n'), R"re(<a id="(\d+)">)re");
  int count = 0;
  for (QDirIterator source(JoinPath(Root, "src"), {"*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
       source.hasNext();)
    for (const QString &value : Matches(ReadTextFile(source.next()), R"(HelpContext = ([^;,}/]*)[;,}])"))
      for (const QString &context : Matches(value, R"(\b([1-9]\d*))")) {
        ++count;
        EXPECT_EQ(anchors.count(context), 1) << qPrintable(source.fileName() + ": help context " + context);
      }
  EXPECT_GT(count, 50);
}

TEST_P(HandbookTest, WhatIsBoldIsATextOfTheProgram)
{
  QSet<QString> texts;
  for (const QString &line : ReadTextFile(GetMLFileName()).split('\n'))
    texts += GetMLField(Folder.dirName() == "de" ? 2 : 3, line).trimmed();
  ASSERT_GT(Pages.size(), 10);
  for (const auto &[name, page] : Pages.asKeyValueRange())
    for (const QString &bold : Matches(page, R"(\*\*(.+?)\*\*)"))
      for (const QString &text : bold.split(" › "))
        if (!texts.contains(text))
          ADD_FAILURE() << qPrintable(Folder.filePath(name) + ": the program no longer says \"" + text + '"');
}

TEST_P(HandbookTest, LinksLeadSomewhereAndToEveryPage)
{
  for (const auto &[name, page] : Pages.asKeyValueRange()) {
    EXPECT_TRUE(name == "contents.md" || Pages.value("contents.md").contains('(' + name + ')')) << qPrintable(name);
    for (const QString &link : Matches(page, R"(\]\((.+?)\))")) {
      const QString file = link.section('#', 0, 0), anchor = link.section('#', 1);
      EXPECT_TRUE(Folder.exists(file) && (anchor.isEmpty() || Pages.value(file).contains("<a id=\"" + anchor + '"')))
          << qPrintable(name + ": " + link);
    }
  }
}

// What a line has in every language: its place in a list, anchors, links and names of the program.
QStringList Outline(const QString &page)
{
  QStringList lines;
  for (const QString &line : page.split('\n')) {
    QStringList marks = Matches(line, R"re((^#+|^\d+\.|^[-|]|<a id="\w+"|\]\(\w.*?\)|\*\*))re");
    marks.sort();
    lines += marks.join(' ');
  }
  return lines;
}

TEST_P(HandbookTest, EachLineIsThereInBothLanguages)
{
  const QString other = Folder.dirName() == "de" ? "../en" : "../de";
  for (const auto &[name, page] : Pages.asKeyValueRange()) {
    const QStringList here = Outline(page), there = Outline(ReadTextFile(Folder.filePath(JoinPath(other, name))));
    EXPECT_EQ(here.size(), there.size()) << qPrintable(name);
    for (int i = 0; i < qMin(here.size(), there.size()); ++i)
      EXPECT_EQ(here[i], there[i]) << qPrintable(QString("%1, line %2").arg(name).arg(i + 1));
  }
}

INSTANTIATE_TEST_SUITE_P(Language, HandbookTest, testing::Values("de", "en"),
                         [](const auto &info) { return info.param; });

} // namespace
