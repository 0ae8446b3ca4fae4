#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QDirIterator>
#include <QRegularExpression>

namespace {

// The folders of src as the table in docs/architecture.md lists them.
QStringList MappedFolders(const QString &root)
{
  static const QRegularExpression row("^\\| `src/([a-z/]+)` \\|");
  QStringList folders;
  for (const QString &line : ReadLines(JoinPath(root, "docs/architecture.md")))
    if (const auto match = row.match(line); match.hasMatch())
      folders += match.captured(1);
  return folders;
}

// The row of the innermost folder that holds the file; -1 when there is none.
qsizetype RowOf(const QStringList &folders, QString path)
{
  while (path.contains('/')) {
    path.truncate(path.lastIndexOf('/'));
    if (folders.contains(path))
      return folders.indexOf(path);
  }
  return -1;
}

TEST(MapTest, AFolderIncludesOnlyThoseAboveIt)
{
  static const QRegularExpression include("^#include \"(.+/.+)\"");
  const QDir src(JoinPath(SourceFolder(), "src"));
  const QStringList folders = MappedFolders(SourceFolder());
  int checked = 0;
  for (QDirIterator files(src.path(), {"*.h", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
    const QString file = src.relativeFilePath(files.next());
    if (file == "main.cpp")
      continue;
    const qsizetype row = RowOf(folders, file);
    EXPECT_GE(row, 0) << file << " lies in no folder of the map";
    for (const QString &line : ReadLines(src.filePath(file)))
      if (const auto match = include.match(line); match.hasMatch()) {
        EXPECT_LE(RowOf(folders, match.captured(1)), row) << file << " includes " << match.captured(1);
        ++checked;
      }
  }
  EXPECT_GT(checked, 0);
}

TEST(MapTest, TheRulesOfASubjectIncludeNoWindow)
{
  static const QRegularExpression window(
      R"(^#include "(?!platform/).*(/windows/|/lists/|shell/forms/|Form\.h|/Build\.h))");
  const QStringList folders = MappedFolders(SourceFolder());
  ASSERT_TRUE(folders.contains("chipdrivers"));
  for (const QString &subject : folders.mid(folders.indexOf("chipdrivers")))
    for (const QFileInfo &file : QDir(SourceFolder() + "/src/" + subject).entryInfoList({"*.h", "*.cpp"}))
      EXPECT_EQ(ReadLines(file.filePath()).filter(window).join(' '), "") << file.fileName();
}

TEST(MapTest, ALibraryLinksOnlyThoseAboveIt)
{
  static const QRegularExpression call(R"(program_library\(\w+([^)]*)\))");
  QStringList folders, libraries; // "platform/grid" is the library grid, "shell/forms" a part of shell
  for (const QString &folder : MappedFolders(SourceFolder()))
    if (!QDir(SourceFolder() + "/src/" + folder).exists())
      continue; // its place is kept
    else if (const QString own = folder.section('/', 0, folder.startsWith("platform/")); !folders.contains(own)) {
      folders += own;
      libraries += own.section('/', -1);
    }
  for (qsizetype row = 0; row < folders.size(); ++row) {
    const auto match = call.match(ReadLines(SourceFolder() + "/src/" + folders[row] + "/CMakeLists.txt").join(' '));
    EXPECT_TRUE(match.hasMatch()) << folders[row];
    for (const QString &linked : match.captured(1).split(' ', Qt::SkipEmptyParts))
      EXPECT_LT(libraries.indexOf(linked), row) << libraries[row] << " links " << linked;
  }
}

} // namespace
