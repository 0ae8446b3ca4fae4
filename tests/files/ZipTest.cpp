/*
 * Checks backups in ZIP form: packing folders, unpacking them, and refusing archives that would do
 * harm. Archives for the refusals are built directly with libzip, and some are then damaged byte
 * by byte. An archive is unpacked as a whole or not at all, so each refusal must leave the target
 * folder as it was. In the same way a new backup takes its name only once it is finished.
 */
#include "platform/files/Zip.h"
#include "kit/TestKit.h"
#include "platform/files/FileError.h"
#include "platform/files/Paths.h"

#include <sys/stat.h>
#include <zip.h>

namespace {

class ZipTest : public TAppTest
{
protected:
  const QString Zip = JoinPath(Folder(), "a.vnb"), Target = Folder("Target");

  // An archive as a stranger could make it.
  void MakeZip(const char *name, bool link = false, const QByteArray &content = "new")
  {
    // ZIP_CREATE opens an existing archive and adds to it, so the one before has to go.
    QFile::remove(Zip);
    zip_t *zip = zip_open(qPrintable(Zip), ZIP_CREATE, nullptr);
    // A good entry stands before the doubtful one. If unpacking wrote as it went, "first" would be
    // overwritten before the refusal.
    zip_file_add(zip, "first", zip_source_buffer(zip, "new", 3, 0), 0);
    // libzip does not copy the buffer and reads it only in zip_close, so the content must live
    // until then.
    const auto index = zip_file_add(zip, name, zip_source_buffer(zip, content.constData(), content.size(), 0), 0);
    // The upper 16 bits hold the Unix mode, which turns the entry into a symbolic link with its
    // content as the target.
    if (link)
      zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX, (S_IFLNK | 0777U) << 16);
    ASSERT_EQ(zip_close(zip), 0);
  }

  void Damage(const QByteArray &content, const std::function<void(QByteArray &)> &change)
  {
    MakeZip("second", false, content);
    QByteArray zip = ReadFileBytes(Zip);
    change(zip);
    WriteFileAtomic(Zip, zip);
  }

  // Needs a file "first" with "old" in the target and nothing else there. Opening the archive may
  // throw as well as unpacking it.
  void ExpectRefused()
  {
    EXPECT_THROW(TZipFile(Zip, TZipFile::Read).ExtractAll(Target), EFileError);
    EXPECT_EQ(ReadFileBytes(JoinPath(Target, "first")), "old");
    EXPECT_EQ(QDir(Target).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot), QStringList("first"));
  }
};

TEST_F(ZipTest, BringsBackAFolderWithItsLogs)
{
  const QString source = Folder("Event"), logs = Folder("Event_Logs");
  const QByteArray data(300000, 'x');
  WriteFileAtomic(JoinPath(source, "WKCfg.Dat"), data);
  WriteFileAtomic(JoinPath(source, "x.lck"), "");
  WriteFileAtomic(JoinPath(logs, QString::fromUtf8("Lösch.DAT")), "log");
  {
    TZipFile zip(Zip, TZipFile::Create);
    zip.AddFolder(source, "", [](const QString &name) { return !name.endsWith(".lck"); });
    zip.AddFolder(logs, "Logs");
    zip.AddBytes("hello", "read.me");
    // Until Finish nothing stands under the final name.
    EXPECT_FALSE(QFile::exists(Zip));
    zip.Finish();
  }
  ASSERT_TRUE(TZipFile::IsZip(Zip));
  EXPECT_FALSE(TZipFile::IsZip(JoinPath(source, "WKCfg.Dat")));
  const TZipFile zip(Zip, TZipFile::Read);
  // Names come in the order in which they were added, with the given prefix and without the lock
  // file, which the filter left out.
  const QStringList names = {"WKCfg.Dat", QString::fromUtf8("Logs/Lösch.DAT"), "read.me"};
  EXPECT_EQ(zip.Names(), names);
  WriteFileAtomic(JoinPath(Target, "WKCfg.Dat"), "old");
  QStringList told;
  zip.ExtractAll(Target, [&](const QString &name) { told += name; });
  EXPECT_EQ(told, names);
  EXPECT_EQ(ReadFileBytes(JoinPath(Target, "WKCfg.Dat")), data);
  EXPECT_EQ(ReadFileBytes(JoinPath(Target, names[1])), "log");
  EXPECT_EQ(ReadFileBytes(JoinPath(Target, "read.me")), "hello");
}

TEST_F(ZipTest, AcceptsBackslashes)
{
  MakeZip("Logs\\ChipLog1.DAT");
  TZipFile(Zip, TZipFile::Read).ExtractAll(Target);
  EXPECT_EQ(ReadFileBytes(JoinPath(Target, "Logs", "ChipLog1.DAT")), "new");
}

TEST_F(ZipTest, RefusesDangerousArchivesAndKeepsTheFolder)
{
  WriteFileAtomic(JoinPath(Target, "first"), "old");
  // Paths that lead out of the target, with either slash, and two names that mean "first" again,
  // one of them only where case does not matter.
  for (const char *name : {"../evil", "/evil", "a/../../evil", "..\\evil", "\\evil", "./first", "FIRST"}) {
    MakeZip(name);
    ExpectRefused();
  }
  MakeZip("link", true, "/etc");
  ExpectRefused();
  // Byte 24 of an entry in the central directory begins its unpacked size. The last entry is empty
  // but now claims 2147483647 bytes.
  Damage("", [](QByteArray &zip) { zip.replace(zip.lastIndexOf("PK\1\2") + 24, 4, "\xFF\xFF\xFF\x7F"); }); // its size
  ExpectRefused();
  // The text is found because it lies uncompressed in the archive. With one byte changed, its
  // checksum no longer fits.
  Damage("some content", [](QByteArray &zip) { zip[zip.indexOf("some content")] = 'X'; });
  ExpectRefused();
  // This archive is sound, and just the disk is full. It must be made before the guard, as making
  // it writes too.
  MakeZip("second");
  const TFullDisk full;
  ExpectRefused();
}

TEST_F(ZipTest, AFailedBackupKeepsTheOldOne)
{
  WriteFileAtomic(Zip, "old");
  TZipFile zip(Zip, TZipFile::Create);
  zip.AddBytes("new", "x");
  {
    const TFullDisk full;
    EXPECT_THROW(zip.Finish(), EFileError);
  }
  EXPECT_EQ(ReadFileBytes(Zip), "old");
  // "old" is no archive, so opening it must throw.
  EXPECT_THROW(TZipFile(Zip, TZipFile::Read), EFileError);
}

} // namespace
