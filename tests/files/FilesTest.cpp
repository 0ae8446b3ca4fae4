/*
 * Checks the file layer on real files: joined paths, mounts read from a table, replaced files,
 * encodings, secrets and the claim to be the single instance. The tests work below the fixture's
 * folder and compare bytes, permissions and folder contents, so that leftovers of a failed write
 * show up too. Disk failures last as long as a guard object lives, hence the inner blocks. The
 * claim is tried from child processes, because it has to end with the process that holds it.
 */
#include "kit/TestKit.h"
#include "platform/files/FileError.h"
#include "platform/files/MountTable.h"
#include "platform/files/Paths.h"
#include "platform/files/Secrets.h"
#include "platform/files/SingleInstance.h"
#include "platform/files/TextFile.h"

namespace {

class FilesTest : public TAppTest
{
};

TEST_F(FilesTest, JoinsPaths)
{
  EXPECT_EQ(JoinPath("/a", "b"), "/a/b");
  EXPECT_EQ(JoinPath("/a/", "/b"), "/a/b");
  // An empty first part adds no slash, so the path stays relative; a slash that the next part
  // brings along is kept.
  EXPECT_EQ(JoinPath("", "b", "c"), "b/c");
  EXPECT_EQ(JoinPath("", "/b"), "/b");
  EXPECT_EQ(JoinPath("/", "b"), "/b");
  EXPECT_EQ(FolderNameOf("/a/Event 1/"), "Event 1");
  EXPECT_TRUE(IsSamePath(Folder("x") + "/", Folder("y") + "/../x"));
  EXPECT_FALSE(IsSamePath(Folder("x"), Folder("X")));
}

TEST_F(FilesTest, TellsNetworkFoldersByTheirMount)
{
  // The table writes a blank as \040, so "event\0401" is "event 1": the escape ends after three
  // digits.
  const auto mounts = ParseMountTable("/dev/sda1 / ext4 rw 0 0\n"
                                      "//server/event /mnt/event\\0401 cifs rw,vers=3.0,nobrl 0 0\n"
                                      "server:/home /home nfs4 rw,local_lock=none 0 0\n"
                                      "me@server: /home/ssh fuse.sshfs rw 0 0\n"
                                      "/dev/sdb1 /home/local ext4 rw 0 0\n");
  const struct {
    const char *Path;
    // With nobrl, cifs keeps byte range locks on the own machine, so others do not see them;
    // local_lock=none makes NFS pass them to the server. A local disk needs no server for this.
    bool IsNetwork, HasSharedLocks;
  } cases[] = {{"/mnt/event 1/Data", true, false},
               {"/mnt/event 12", false, true},
               {"/home", true, true},
               {"/home/ssh/x", true, false},
               {"/home/local/x", false, true}};
  // The longest mount that holds the path decides, by whole folder names: "/mnt/event 12" is not
  // below "/mnt/event 1" and falls to "/", while /home/local/x is local although /home is on a
  // server.
  for (const auto &c : cases) {
    EXPECT_EQ(MountOf(c.Path, mounts).IsNetwork(), c.IsNetwork) << c.Path;
    EXPECT_EQ(MountOf(c.Path, mounts).HasSharedLocks(), c.HasSharedLocks) << c.Path;
  }
  // Of the six mounts just the share below /mnt and the stick below /media are offered, neither
  // the root nor those at or below /home.
  EXPECT_EQ(DriveFolders(mounts + ParseMountTable("/dev/sdc1 /media/anna/STICK vfat rw 0 0\n")).join('|'),
            "/mnt/event 1|/media/anna/STICK");
  // A path that does not exist yet must give an answer too, not an error.
  EXPECT_FALSE(IsNetworkFolder(JoinPath(Folder(), "not", "there")));
  EXPECT_TRUE(HasSharedLocks(Folder()));
}

TEST_F(FilesTest, AFileIsReplacedAsAWholeOrNotAtAll)
{
  const QString file = JoinPath(Folder(), "f"), link = JoinPath(Folder(), "link");
  WriteFileAtomic(file, "old");
  QFile::setPermissions(file, QFile::ReadOwner | QFile::WriteOwner | QFile::ReadGroup);
  QFile::link(file, link);
  // Written through the link, the text must arrive in the file behind it. If the link itself were
  // replaced, the file would still hold "old".
  WriteFileAtomic(link, "new");
  EXPECT_EQ(ReadFileBytes(file), "new");
  // The new content keeps the permissions of the old file: the group may read it, others may not.
  EXPECT_TRUE(QFileInfo(file).permission(QFile::ReadGroup) && !QFileInfo(file).permission(QFile::ReadOther));
  {
    const TFullDisk full;
    EXPECT_THROW(WriteFileAtomic(file, "lost"), EFileError);
  }
  {
    const TReadOnlyFolder readOnly(Folder());
    EXPECT_THROW(WriteFileAtomic(file, "lost"), EFileError);
  }
  EXPECT_EQ(ReadFileBytes(file), "new");
  // Hidden files are listed as well, so a temporary file left by one of the two failed writes
  // would be found.
  EXPECT_EQ(QDir(Folder()).entryList(QDir::Files | QDir::Hidden), QStringList({"f", "link"}));
  EXPECT_THROW(ReadFileBytes(Folder()), EFileError);
  EXPECT_THROW(MakeFolder(JoinPath(file, "x")), EFileError);
}

TEST_F(FilesTest, DetectsEncodings)
{
  const QString text = QString::fromUtf8("Märchen, 5 €\r\nzwei");
  const struct {
    TEncoding Encoding;
    // The UTF-16 beginnings hold a zero byte and so need their length of 4; as plain literals they
    // would end before it.
    QByteArray Begin;
  } cases[] = {{TEncoding::Utf8, "M\xC3\xA4r"},
               {TEncoding::Utf8Bom, "\xEF\xBB\xBFM"},
               {TEncoding::Ansi, "M\xE4rchen, 5 \x80"},
               {TEncoding::Utf16LE, QByteArray("\xFF\xFEM\0", 4)},
               {TEncoding::Utf16BE, QByteArray("\xFE\xFF\0M", 4)}};
  for (const auto &c : cases) {
    const QString file = JoinPath(Folder(), "text");
    WriteTextFile(file, text, c.Encoding);
    EXPECT_TRUE(ReadFileBytes(file).startsWith(c.Begin));
    // Dos850 is none of the cases, so a reader that leaves the encoding unset fails.
    TEncoding found = TEncoding::Dos850;
    EXPECT_EQ(ReadTextFile(file, &found), text);
    EXPECT_EQ(found, c.Encoding);
  }
  // \r\n, \n and a lone \r each end a line. Empty lines stay, but the last line end does not begin
  // another one.
  EXPECT_EQ(SplitLines("a\r\n\r\nb\nc\rd\n"), QStringList({"a", "", "b", "c", "d"}));
}

TEST_F(FilesTest, AnsiIsWindows1252)
{
  QByteArray all(256, 0);
  std::iota(all.begin(), all.end(), 0);
  // Bytes without a character in Windows-1252, such as 0x81, have to survive the way there and
  // back as well.
  EXPECT_EQ(EncodeAnsi(DecodeAnsi(all)), all);
  EXPECT_EQ(DecodeAnsi("\x80\x8A\x9F\xE4"), QString::fromUtf8("€ŠŸä"));
  // What the code page lacks becomes its base letters, as ř becomes r and the ligature fi; a with
  // a combining diaeresis becomes the single ä. The last two characters give one ? each, although
  // the second takes two UTF-16 units. The literal is split because the d would otherwise belong
  // to \xF3.
  EXPECT_EQ(EncodeAnsi(QString::fromUtf8("Dvořák Łódź ﬁ a\u0308 日𝄞")), "Dvor\xE1k L\xF3"
                                                                        "dz fi \xE4 ??");
  EXPECT_EQ(EncodeText(QString::fromUtf8("Järvi Ø"), TEncoding::Dos850), "J\x84rvi \x9D");
}

TEST_F(FilesTest, SecretsAreForTheirOwnerOnly)
{
  // Blanks at both ends, separators, a quote and a percent sequence must come back unchanged.
  WriteSecret(Folder(), "Web/LastPassword", " a=b;\"%0A ");
  WriteSecret(Folder(), "Other", "x");
  WriteSecret(Folder(), "Other", "");
  EXPECT_EQ(ReadSecret(Folder(), "Web/LastPassword"), " a=b;\"%0A ");
  EXPECT_EQ(ReadSecret(Folder(), "Other"), "");
  const QFile::Permissions others = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
  EXPECT_EQ(QFile::permissions(SecretsFile(Folder())) & others, QFile::Permissions());
}

// Runs in a child process: prints 1 or 0 and then waits for input, so that a claim is held until
// the process is killed. Without the flush the answer would stay in the buffer of the pipe and the
// parent would wait forever.
const TProcessStep Claim("claim the instance", [](const QStringList &arguments) {
  std::printf("%d\n", ClaimSingleInstance(arguments[0]));
  std::fflush(stdout);
  return std::getchar(), 0;
});

TEST_F(FilesTest, OneInstancePerProgram)
{
  std::vector<std::unique_ptr<QProcess>> running;
  const auto claim = [&](const QString &path) {
    // The processes are kept, since destroying a QProcess kills it and would give up the claim.
    running.push_back(TProcessStep::Start("claim the instance", {path}));
    EXPECT_TRUE(running.back()->waitForReadyRead(-1));
    return running.back()->readLine().trimmed() == "1";
  };
  const auto kill = [](QProcess &process) {
    process.kill();
    process.waitForFinished(-1);
  };
  EXPECT_TRUE(claim(Folder("a")));
  EXPECT_FALSE(claim(Folder("a")));
  EXPECT_TRUE(claim(Folder("b")));
  // The holder dies without a chance to clean up, and its claim must be free at once. Waiting for
  // its end keeps the next claim from coming too early.
  kill(*running.front());
  EXPECT_TRUE(claim(Folder("a")));
  for (const auto &process : running)
    kill(*process);
}

} // namespace
