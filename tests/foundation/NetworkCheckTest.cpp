/*
 * Gives prepared Samba and mount listings to the parsers and checks the advice built from them.
 * AdviceForShares looks for a writable share that covers the event folder and lacks locking
 * options, AdviceForMount for unsuitable mounts. One test runs the whole path through a substitute
 * testparm program, from AskSambaAhead to the message.
 */
#include "foundation/settings/NetworkCheck.h"
#include "kit/TestKit.h"
#include "platform/files/FileBytes.h"

namespace {
class NetworkCheckTest : public TAppTest
{
};

TEST_F(NetworkCheckTest, NamesTheLineThatASharingLaptopLacks)
{
  // Samba shares are read-only by default, so share alone needs no advice; open adds the line that
  // makes it writable.
  const QString share = "[event]\n\tpath = " + Folder("Shared") + "\n", open = share + "\tread only = No\n";
  const QString user = "[mine]\npath=" + Folder("Shared") + "\ncomment=\nusershare_acl=Everyone:";
  // Advice is text that must occur in the answer; an empty one means that no advice may be given.
  // Options in a share override those in [global]. The path "Share" is only the beginning of
  // "Shared" and must not match. In a user share, F grants full access and R only reading.
  const struct {
    QString Testparm, UserShares, Advice;
  } cases[] = {
      {open, "", "/etc/smb.conf am Ende des Abschnitts [event] ein:\r\noplocks = no\r\nlevel2 oplocks = no\r\n"},
      {share, "", ""},
      {share + "\twrite list = anna\n", "", "oplocks = no"},
      {open + "\tlevel2 oplocks = No\n", "", "\noplocks = no"},
      {open + "\toplocks = No\n", "", ""},
      {"[global]\n\tkernel oplocks = Yes\n" + open, "", ""},
      {"[global]\n\toplocks = No\n" + open + "\toplocks = Yes\n", "", "[event]"},
      {open + "\tveto oplock files = /*.dat/brenvol.vnlc/\n", "", ""},
      {open + "\tveto oplock files = /*.dat/\n", "", "oplocks = no"},
      {open + "\toplocks = No\n\tposix locking = No\n", "", "posix locking = yes"},
      {"[other]\n\tread only = No\n\tpath = " + Folder("Share") + "\n", "", ""},
      {"[global]\n", user + "F,\n", "[global] ein:\r\noplocks = no"},
      {"[global]\n", user + "R,\n", ""},
      {"[global]\n\toplocks = No\n", user + "F,\n", ""},
  };
  // The event folder is reached through a link and lies below the shared folder, so the link has
  // to be resolved before paths are compared.
  QFile::link(Folder("Shared/Event"), Folder() + "/Link");
  for (const auto &[testparm, userShares, expected] : cases) {
    const QString advice = AdviceForShares(Folder() + "/Link", ParseSambaShares("/etc/smb.conf", testparm, userShares));
    EXPECT_TRUE(expected.isEmpty() ? advice.isEmpty() : advice.contains(expected)) << testparm << userShares << advice;
  }
}

TEST_F(NetworkCheckTest, TheStartDoesNotWaitForSambaAndStillWarns)
{
  const QString testparm = Folder("bin") + "/testparm", answer = Folder() + "/answer";
  // The script waits for the answer file for up to 1200 x 0.05 s = 60 s, as long as the test waits
  // for the message.
  WriteFileAtomic(
      testparm, QString("#!/bin/sh\nfor i in $(seq 1200); do cat %1 && break; sleep 0.05; done").arg(answer).toUtf8());
  QFile::setPermissions(testparm, QFile::ReadOwner | QFile::ExeOwner);
  const QByteArray path = qgetenv("PATH");
  // The substitute has to be found first, but the old path stays because the script itself needs
  // seq, cat and sleep.
  qputenv("PATH", Folder("bin").toUtf8() + ':' + path);

  AskSambaAhead();
  // Must return although testparm has no answer yet: the file is written only two statements
  // later.
  CheckSharing(EventFolder());
  Script.Expect("oplocks = no");
  WriteFileAtomic(answer, ("[event]\nread only = No\npath = " + Folder()).toUtf8());
  EXPECT_TRUE(QTest::qWaitFor([this] { return !Script.Shown().isEmpty(); }, 60'000));
  qputenv("PATH", path);
}

TEST_F(NetworkCheckTest, NamesTheOptionThatAMountMustNotHave)
{
  EXPECT_EQ(AdviceForMount({"/mnt/a", "cifs", {"rw", "cache=strict"}}), "");
  // The text must name the option first and then the mount point.
  EXPECT_TRUE(AdviceForMount({"/mnt/a", "cifs", {"rw", "nobrl"}}).contains(QRegularExpression("nobrl.*/mnt/a")));
  // For network folders mounted through FUSE the advice is to mount them with cifs instead.
  for (const char *line : {"gvfsd-fuse /run/gvfs fuse.gvfsd-fuse rw", "kio-fuse /run/kio fuse.kio-fuse rw",
                           "https://club.example/dav /mnt/a fuse rw"})
    EXPECT_TRUE(AdviceForMount(ParseMountTable(line).at(0)).contains("mount -t cifs")) << line;
}
} // namespace
