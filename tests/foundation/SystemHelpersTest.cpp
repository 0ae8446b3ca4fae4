#include "foundation/settings/SystemHelpers.h"
#include "kit/TestKit.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/TextFile.h"
#include "platform/windows/Abort.h"

namespace {
class SystemHelpersTest : public TAppTest
{
protected:
  static qsizetype FileCount(const QString &folder) { return QDir(folder).entryList(QDir::Files).size(); }
  QString Write(const QString &name, const QByteArray &content = "x") const
  {
    const QString fileName = JoinPath(Folder(), name);
    WriteFileAtomic(fileName, content);
    return fileName;
  }
};
} // namespace

TEST_F(SystemHelpersTest, CopiesAndDeletesFilesButNoSubfolders)
{
  const QString source = Folder("Von/Unter").chopped(6), target = Folder("Nach");
  Write("Von/a.txt", "neu");
  Write("Von/b.csv");
  Write("Von/Unter/c.txt");
  Write("Nach/a.txt", "alt");
  CopyFolderFiles(source, target);
  EXPECT_EQ(ReadFileBytes(target + "/a.txt"), "neu");
  EXPECT_EQ(FileCount(target), 2);

  DeleteFiles(target, "*.txt");
  EXPECT_EQ(FileCount(target), 1);
  EXPECT_TRUE(DeleteFolder(target));
  EXPECT_FALSE(FolderExists(target));
  EXPECT_TRUE(DeleteFolder(target));

  QFile::setPermissions(source + "/a.txt", QFile::ReadOwner);
  EXPECT_FALSE(DeleteFolder(source)); // it has a subfolder
  EXPECT_EQ(FileCount(source), 0);
  EXPECT_EQ(FileCount(source + "/Unter"), 1);
}

TEST_F(SystemHelpersTest, StopsAtAFileThatCannotBeCopiedOrDeleted)
{
  const QString target = Folder("Nach");
  Folder("Von");
  Write("Von/a.txt", QByteArray(100'000, 'n'));
  Write("Nach/a.txt", "alt");
  {
    const TFullDisk full;
    EXPECT_THROW(CopyFolderFiles(Folder("Von"), target), EFileError);
  }
  EXPECT_EQ(ReadFileBytes(target + "/a.txt"), "alt");
  EXPECT_EQ(FileCount(target), 1);

  const TReadOnlyFolder readOnly(target);
  EXPECT_THROW(DeleteFiles(target, "*"), EFileError);
  EXPECT_FALSE(DeleteFolder(target));
  EXPECT_EQ(FileCount(target), 1);
}

TEST_F(SystemHelpersTest, FindsFoldersAndFreeFiles)
{
  const QString folder = Folder("Daten");
  EXPECT_EQ(GetExistingFolder(folder + "/x/y"), folder);
  EXPECT_EQ(GetExistingFolder(""), QDir::homePath());
  EXPECT_TRUE(FolderExists(folder));
  QFile::link(folder, JoinPath(Folder(), "Link"));
  EXPECT_TRUE(FolderExists(JoinPath(Folder(), "Link")));
  EXPECT_FALSE(FolderExists(Write("Datei")));

  Folder("Daten/Zweiter");
  const QString file = Write("Daten/Zweiter/a.txt"), table = Write("Daten/Zweiter/WKCfg.Dat");
  EXPECT_TRUE(IsFolderFree(folder) && IsFolderFree(folder + "/gibtsnicht"));
  const TReadOnlyFolder readOnly(folder + "/Zweiter");
  QFile::setPermissions(file, QFile::ReadOwner);
  if (IsFileFree(file))
    GTEST_SKIP() << "this user may write everything";
  EXPECT_FALSE(IsFolderFree(folder)); // the second subfolder counts too
  EXPECT_TRUE(IsFileFree(table));
}

TEST_F(SystemHelpersTest, TellsTextThatWasEncodedTwice)
{
  const QString names = "Nr;Name\r\n1;Müller\r\n2;Dvořák, Číž\r\n3;Meier\r\n";
  const QByteArray once = names.toUtf8(), twice = DecodeAnsi(once).toUtf8();
  EXPECT_FALSE(IsUTF8File(Write("a", once)) || IsUTF8File(Write("b", EncodeAnsi(names))) || IsUTF8File("gibtsnicht"));
  const QString fileName = Write("c", twice);
  EXPECT_TRUE(IsUTF8File(fileName));
  QString read;
  for (const QString &line : ReadLines(fileName))
    read += DecodeUTF8Again(line) + "\r\n";
  EXPECT_EQ(read, names);
}

TEST_F(SystemHelpersTest, KeepsListsInIniFiles)
{
  TIniFile ini(JoinPath(Folder(), "a.ini"));
  WriteIniList(ini, "Texte", {"a", "", "c=d;"});
  WriteIniList(ini, "Texte", {"x", "", "y=z;"});
  EXPECT_EQ(ReadIniList(ini, "Texte"), QStringList({"x", "", "y=z;"}));
  EXPECT_EQ(ReadIniList(ini, "Andere"), QStringList());
}
