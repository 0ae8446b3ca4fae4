/*
 * Runs the application settings against real files below the folder of the test. Most tests change
 * one TTolvaAppCfg, write it and read the result through a fresh object, so a value that comes
 * back has been on disk. An object built with false serves to find paths or to set the settings
 * folder before a normal start. Other tests let two objects or two processes write the same files,
 * or make writing fail.
 */
#include "foundation/settings/AppCfg.h"
#include "foundation/messages/ErrorDisplay.h"
#include "foundation/settings/CfgCipher.h"
#include "foundation/text/Cipher.h"
#include "kit/TestKit.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/files/Secrets.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

#include <QDirIterator>

namespace {

class AppCfgTest : public TAppTest
{
protected:
  // CipherCfgFolders is global and would carry over into the next test. The destructor resets it
  // even when an ASSERT leaves the test early.
  ~AppCfgTest() override { CipherCfgFolders = false; }

  // Call this before the object under test is built, because that one reads the file in its
  // constructor.
  static void WriteMainIni(const QByteArray &text)
  {
    const TTolvaAppCfg cfg(false);
    WriteFileAtomic(cfg.GetIniDateiName(), text);
  }
  // Needs a living settings object, since the path comes through the global AppCfg.
  static QString MainIni() { return QString::fromUtf8(ReadFileBytes(AppCfg->GetIniDateiName())); }
};

TEST_F(AppCfgTest, AFirstStartFindsItsFolders)
{
  const QString data = TTolvaAppCfg(false).GetWKDefaultVerz();
  EXPECT_FALSE(QDir(data).exists()) << "made without knowing whether the user has another one";
  {
    const TTolvaAppCfg cfg;
    EXPECT_EQ(AppCfg, &cfg);
    EXPECT_FALSE(cfg.VerzRegKeyFound);
    // The subfolder names are given with and without a slash; the result must end in one either
    // way.
    for (const QString &folder :
         {cfg.GetAppSettingsSubVerz("Cfg"), cfg.GetAppSettingsSubVerz("Logs/"), cfg.GetAppSettingsSubVerz("Report"),
          cfg.GetAutoBackupVerz(), cfg.aktDatenVerz, cfg.aktArchivDatenVerz})
      EXPECT_TRUE(folder.endsWith('/') && QDir(folder).exists()) << folder.toStdString();
    EXPECT_EQ(cfg.maxPruefzeit, KeineZeit);
    // An empty result means that nothing lacks write access; otherwise it names the folder or file
    // concerned.
    EXPECT_EQ(cfg.CHeckAppSettingsRights(), "");
  }
  EXPECT_EQ(AppCfg, nullptr);
}

TEST_F(AppCfgTest, ThePathIniNamesTheSettingsFolder)
{
  const QString own = Folder("Own"), extra = Folder("Extra");
  {
    TTolvaAppCfg cfg(false);
    cfg.AppSettingsVerz = own;
    cfg.WriteAppSettingsVerz();
  }
  // The folder was stored without a slash, and the start adds it.
  EXPECT_EQ(TTolvaAppCfg().AppSettingsVerz, own + "/");
  {
    TTolvaAppCfg cfg(false);
    // With this switch set, WriteAppSettingsVerz stores the folder elsewhere. The next start uses
    // "Extra", while SettingsPath in the path file keeps "Own".
    TIniFile(cfg.GetAppRootIniDateiname()).WriteBool("VN", "VNCfgExtra", true);
    cfg.AppSettingsVerz = extra;
    cfg.WriteAppSettingsVerz();
  }
  const TTolvaAppCfg cfg;
  EXPECT_TRUE(cfg.VerzRegKeyFound);
  EXPECT_EQ(cfg.AppSettingsVerz, extra + "/");
  EXPECT_EQ(TIniFile(cfg.GetAppRootIniDateiname()).ReadString("Paths", "SettingsPath"), own + "/");
}

TEST_F(AppCfgTest, StartsWithoutItsSettingsFolder)
{
  {
    TTolvaAppCfg cfg(false);
    // No folder can be created below /proc, so this acts like a drive that is no longer there, and
    // the start falls back to the default folder.
    cfg.AppSettingsVerz = "/proc/stick/";
    cfg.WriteAppSettingsVerz();
  }
  const TTolvaAppCfg cfg;
  EXPECT_FALSE(cfg.VerzRegKeyFound);
  EXPECT_EQ(cfg.AppSettingsVerz, cfg.GetAppSettingsDefaultVerz());
}

TEST_F(AppCfgTest, AWriteProtectedBackupKeepsNobodyFromStarting)
{
  const TTolvaAppCfg cfg;
  const QString backup = cfg.GetAutoBackupVerz() + "old.vnb", layout = cfg.GetAppSettingsSubVerz("Report") + "L1.vnrpt";
  const auto check = [&](const QString &protectedFile) {
    WriteFileAtomic(protectedFile, "x");
    QFile::setPermissions(protectedFile, QFile::ReadOwner);
    // Folder x plays no part in the check. The object matters for the rights of the process,
    // because root may write a file whatever its permission bits say. It lives until the result
    // has been computed.
    const TReadOnlyFolder withoutRootRights(Folder("x"));
    return cfg.CHeckAppSettingsRights();
  };
  EXPECT_EQ(check(backup), "");
  // The protected backup still exists here, yet only the folder of the layout is reported.
  EXPECT_EQ(check(layout), cfg.GetAppSettingsSubVerz("Report"));
}

TEST_F(AppCfgTest, EverySettingComesBack)
{
  {
    TTolvaAppCfg cfg;
    cfg.Sprache = 2;
    cfg.CSVDelimiter = 4;
    cfg.CSVDelimiterChar = ' ';
    cfg.ReportStdZeitFormat = MMMSSHH;
    cfg.LastImportVerz = "/a b/";
    cfg.WKImportTeilnIdentField = "ChipNr";
    cfg.RptErgAlleEtappen = true;
    cfg.EvUsername[eviAUS] = "me";
    cfg.LastOrisClub = "x";
    // MldSetBezahlt belongs to one event, so the event has to be chosen before the value is set.
    cfg.FollowWK("/events/a=b");
    cfg.MldSetBezahlt = true;
    cfg.WriteAppCfg();
    // The equals sign in the path is deliberate, as it also parts key and value in an ini file.
    // Reading "/events/a" below must give the passed default 1, not the 2 stored for the longer
    // name.
    cfg.WriteAktEtappe(2, "/events/a=b");
  }
  TTolvaAppCfg cfg;
  EXPECT_EQ(cfg.Sprache, 2);
  EXPECT_EQ(GetCSVDelimiter(), ' ');
  EXPECT_EQ(cfg.ReportStdZeitFormat, SSMMSS) << "has a function of its own";
  EXPECT_EQ(cfg.LastImportVerz, "/a b/");
  EXPECT_EQ(cfg.WKImportTeilnIdentField, "ChipNr");
  EXPECT_TRUE(cfg.RptErgAlleEtappen);
  // WriteAppCfg leaves the Eventor logins out; they are stored by WriteAppCfgEventor.
  EXPECT_EQ(cfg.EvUsername[eviAUS], "");
  EXPECT_EQ(cfg.ReadaktEtappe(1, "/events/a=b"), 2);
  EXPECT_EQ(cfg.ReadaktEtappe(1, "/events/a"), 1);
  for (const char *verz : {"/events/a", "/events/a=b"}) {
    cfg.FollowWK(verz);
    EXPECT_EQ(cfg.MldSetBezahlt, QString(verz).endsWith('b')) << verz;
  }
}

TEST_F(AppCfgTest, TwoInstancesKeepTheirOwnChanges)
{
  TTolvaAppCfg a, b; // both have read everything, and both write everything
  a.Sprache = 2;
  a.LastSMTPPassword = "mail";
  b.CSVDelimiter = 2;
  b.LastWebPassword = "web";
  a.WriteAppCfg();
  // b still holds the old Sprache, yet the 2 written by a must survive. A write may therefore
  // store only what its own object has changed. The second write of a checks the same for
  // CSVDelimiter.
  b.WriteAppCfg();
  a.LAstWebUsername = "me";
  a.WriteAppCfg();
  const TTolvaAppCfg cfg;
  EXPECT_EQ(cfg.Sprache, 2);
  EXPECT_EQ(cfg.CSVDelimiter, 2);
  EXPECT_EQ(cfg.LAstWebUsername, "me");
  EXPECT_EQ(cfg.LastSMTPPassword + cfg.LastWebPassword, "mailweb");
}

// Changes one setting again and again and writes all of them, as the program does when it closes.
const TProcessStep ChangeSettings("change settings", [](const QStringList &arguments) {
  // Has to come before the settings object, whose constructor already reads from the user folders.
  SetUserFoldersRoot(arguments[0]);
  TTolvaAppCfg cfg;
  for (int i = 1; i <= 30; ++i) {
    (arguments[1] == "a" ? cfg.ErgAnz : cfg.LastSMTPPort) = i;
    cfg.WriteAppCfg();
    // Each round adds a key of its own, such as a7 with the value 7, so an update lost in the
    // middle shows up and not just a wrong final value.
    cfg.WriteAktEtappe(i, arguments[1] + QString::number(i));
  }
  return 0;
});

TEST_F(AppCfgTest, TwoProcessesLoseNothing)
{
  // Both children work in the same folder at the same time. Each changes a different setting but
  // writes all of them.
  const auto a = TProcessStep::Start("change settings", {Folder(), "a"});
  const auto b = TProcessStep::Start("change settings", {Folder(), "b"});
  ASSERT_TRUE(a->waitForFinished(-1) && b->waitForFinished(-1));
  const TTolvaAppCfg cfg;
  EXPECT_EQ(cfg.ErgAnz, 30);
  EXPECT_EQ(cfg.LastSMTPPort, 30);
  // A missing entry reads as 0 and spoils the sum: for i = 5 both together give 10, with one lost
  // only 5.
  for (int i = 1; i <= 30; ++i)
    EXPECT_EQ(cfg.ReadaktEtappe(0, QString("a%1").arg(i)) + cfg.ReadaktEtappe(0, QString("b%1").arg(i)), 2 * i);
}

TEST_F(AppCfgTest, PasswordsAreInNoIniFile)
{
  // The passwords start out as plain text in the ini file. They must be taken over on reading and
  // be gone from it after writing.
  WriteMainIni("[Web]\nLastPassword=oldweb\nLastUser=me\n[Eventor]\nPassword_Sverige=oldeventor\n");
  {
    TTolvaAppCfg cfg;
    EXPECT_EQ(cfg.LastWebPassword, "oldweb");
    EXPECT_EQ(cfg.EvPassword[eviSWE], "oldeventor");
    cfg.LastSMTPPassword = "newmail";
    cfg.EvPassword[eviIOF] = "neweventor";
    cfg.WriteAppCfg();
    // Eventor passwords need this call of their own; WriteAppCfg alone would not store
    // "neweventor".
    cfg.WriteAppCfgEventor();
  }
  const TTolvaAppCfg cfg;
  EXPECT_EQ(cfg.LAstWebUsername, "me");
  EXPECT_EQ(cfg.LastWebPassword + cfg.LastSMTPPassword, "oldwebnewmail");
  EXPECT_EQ(cfg.EvPassword[eviIOF] + cfg.EvPassword[eviSWE], "neweventoroldeventor");
  // Hidden files are searched too, so a leftover temporary or backup copy with a password would be
  // noticed. The secrets file is the one exception.
  QDirIterator files(Folder(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
  while (files.hasNext()) {
    const QString file = files.next();
    if (IsSamePath(file, SecretsFile(cfg.AppSettingsVerz)))
      continue;
    for (const char *secret : {"oldweb", "oldeventor", "newmail", "neweventor"})
      EXPECT_FALSE(ReadFileBytes(file).contains(secret)) << file.toStdString();
  }
}

TEST_F(AppCfgTest, AFullDiskGivesAMessageAndLosesNothing)
{
  TTolvaAppCfg cfg;
  // Puts a complete file on disk first, so that the failing writes below have something to lose.
  cfg.WriteAppCfg();
  cfg.LastExportVerz = "/export";
  cfg.LastWebPassword = "web";
  ShowErrorsInDialogs();
  // The expected message is registered before the write, which must end in a message and a false
  // result instead of passing as done.
  const auto expectFailure = [&](const QString &reason) {
    Script.Expect(reason);
    EXPECT_FALSE(RunGuarded([&] { cfg.WriteAppCfg(); }));
    EXPECT_TRUE(Script.Shown().last().startsWith("Fehler: " + cfg.AppSettingsVerz)) << "names the file";
  };
  {
    const TFullDisk full;
    expectFailure("Zu gross"); // the limit of the test
  }
  {
    const TReadOnlyFolder folder(cfg.AppSettingsVerz), sub(cfg.GetAppSettingsSubVerz("Cfg"));
    expectFailure("Unzureichende Zugriffsrechte");
    EXPECT_EQ(cfg.CHeckAppSettingsRights(), cfg.GetAppRootIniDateiname());
  }
  EXPECT_EQ(TTolvaAppCfg().LastExportVerz, "");
  // The failed attempts must not count the changes as stored. The same object still knows them and
  // writes both the folder and the password now.
  cfg.WriteAppCfg();
  EXPECT_EQ(TTolvaAppCfg().LastExportVerz, "/export");
  EXPECT_EQ(TTolvaAppCfg().LastWebPassword, "web");
}

TEST_F(AppCfgTest, FoldersAreStoredEnciphered)
{
  // Mixes the three forms an entry can have: plain text, enciphered, and enciphered text that
  // cannot be read.
  WriteMainIni("[Files]\nDataFolder=/events/\nLastLocalEvent=" + EncipherCfgText("/x").toLatin1() +
               "\nArchive=0011223344556677\n");
  // Must be set before the object is built, because the constructor reads the folders.
  CipherCfgFolders = true;
  Script.Expect("Archiv");
  {
    TTolvaAppCfg cfg;
    // Lets the message about the archive folder appear, which Script expects by now.
    ProcessMessages();
    EXPECT_EQ(cfg.aktDatenVerz, "/events/");
    EXPECT_EQ(cfg.LAstWKVerzLokal, "/x");
    EXPECT_EQ(cfg.LAstArchivVerz, "");
    // Nothing has been written explicitly yet: loading alone has replaced the plain folder in the
    // file.
    EXPECT_FALSE(MainIni().contains("/events"));
    cfg.UpdateWKVerz(QString::fromUtf8("/home/Jürgen/Lauf 日"));
    // UpdateWKVerz has rewritten the file, but the unreadable entry must stay as it was.
    EXPECT_TRUE(MainIni().contains("Archive=0011223344556677")) << "may be read with another key";
  }
  Script.Expect("Archiv");
  TTolvaAppCfg cfg;
  EXPECT_EQ(cfg.LAstWKVerz, QString::fromUtf8("/home/Jürgen/Lauf 日"));
  ProcessMessages();

  // Each settings folder has its own key.
  WriteSecret(Folder("Other"), "FoldersKey", "secret");
  cfg.AppSettingsVerz = Folder("Other") + "/";
  cfg.CheckAppSettingsSubFolders();
  cfg.ReadAppCfg();
  cfg.UpdateWKVerz("/x");
  // Going back to the first folder brings back its key. The path is readable again, and the
  // archive entry is reported once more.
  cfg.AppSettingsVerz = cfg.GetAppSettingsDefaultVerz();
  Script.Expect("Archiv");
  cfg.ReadAppCfg();
  ProcessMessages();
  EXPECT_EQ(cfg.LAstWKVerz, QString::fromUtf8("/home/Jürgen/Lauf 日"));
}

TEST_F(AppCfgTest, TheCipherKeepsTheLength)
{
  const QByteArray text = "0123456789abcdef0123456789", key = "Eb9c2dBe6F";
  // The sizes 0 to 26 cover the empty text, part of a 16-byte block, a whole block, and a block
  // with a remainder. Only the empty text may equal its enciphered form.
  for (int size = 0; size <= text.size(); ++size) {
    const QByteArray enciphered = EncipherBytes(text.left(size), key);
    EXPECT_EQ(enciphered.size(), size);
    EXPECT_EQ(DecipherBytes(enciphered, key), text.left(size));
    EXPECT_TRUE(size == 0 || enciphered != text.left(size));
  }
  // as any other program enciphers whole blocks
  EXPECT_EQ(EncipherBytes(text.left(16), "Eb9c2dBe6Fabcdef").toHex(), "59bbe85c0ce1ba931097829909a3b358");
}

TEST_F(AppCfgTest, SettingsMoveToAnotherFolder)
{
  TTolvaAppCfg cfg;
  cfg.LastWebPassword = "web";
  cfg.LastRPFVerz = "/rpf";
  cfg.WriteAppCfg();
  for (const char *file : {"Logs/Lauf/ChipLog1.DAT", "Report/Pictures/logo.png"}) {
    MakeFolder(QFileInfo(cfg.AppSettingsVerz + file).path());
    WriteFileAtomic(cfg.AppSettingsVerz + file, "x");
  }
  // The target lies inside Logs, which is itself copied, so the copy must not descend into its own
  // result.
  const QString other = cfg.GetAppSettingsSubVerz("Logs") + "Other", log = other + "/Logs/Lauf";
  MakeFolder(log);
  // The target already has a log of the same name. The incoming one takes over the name and the
  // older one is kept as Lauf_2, so neither is overwritten.
  WriteFileAtomic(log + "/ChipLog1.DAT", "other cards");
  ASSERT_TRUE(cfg.CopyAppSettings(other));
  EXPECT_EQ(ReadFileBytes(log + "/ChipLog1.DAT"), "x") << "every card that was read";
  EXPECT_EQ(ReadFileBytes(log + "_2/ChipLog1.DAT"), "other cards");
  EXPECT_TRUE(QFile::exists(other + "/Report/Pictures/logo.png"));
  // The copy does not switch folders by itself. The new path is set and stored afterwards, and the
  // next WriteAppCfg goes there.
  cfg.AppSettingsVerz = WithSlash(other);
  cfg.WriteAppSettingsVerz();
  cfg.ErgAnz = 7;
  cfg.WriteAppCfg();
  const TTolvaAppCfg moved;
  EXPECT_EQ(moved.AppSettingsVerz, other + "/");
  EXPECT_EQ(moved.LastRPFVerz + moved.LastWebPassword, "/rpfweb");
  EXPECT_EQ(moved.ErgAnz, 7);
}

} // namespace
