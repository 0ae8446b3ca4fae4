#include "foundation/AppCfg.h"
#include "foundation/CfgCipher.h"
#include "foundation/Cipher.h"
#include "kit/TestKit.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/files/Secrets.h"
#include "platform/windows/Feedback.h"

namespace {

class AppCfgTest : public TAppTest
{
protected:
  ~AppCfgTest() override { CipherCfgFolders = false; }

  static void WriteMainIni(const QByteArray &text)
  {
    const TTolvaAppCfg cfg(false);
    WriteFileAtomic(cfg.GetIniDateiName(), text);
  }
  static QString MainIni() { return QString::fromUtf8(ReadFileBytes(AppCfg->GetIniDateiName())); }
};

TEST_F(AppCfgTest, AFirstStartFindsItsFolders)
{
  {
    const TTolvaAppCfg cfg;
    EXPECT_EQ(AppCfg, &cfg);
    EXPECT_FALSE(cfg.VerzRegKeyFound);
    for (const QString &folder :
         {cfg.GetAppSettingsSubVerz("Cfg"), cfg.GetAppSettingsSubVerz("Logs/"), cfg.GetAppSettingsSubVerz("Report"),
          cfg.GetAutoBackupVerz(), cfg.aktDatenVerz, cfg.aktArchivDatenVerz})
      EXPECT_TRUE(folder.endsWith('/') && QDir(folder).exists()) << folder.toStdString();
    EXPECT_EQ(cfg.maxPruefzeit, KeineZeit);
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
  EXPECT_EQ(TTolvaAppCfg().AppSettingsVerz, own + "/");
  {
    TTolvaAppCfg cfg(false);
    TIniFile(cfg.GetAppRootIniDateiname()).WriteBool("VN", "VNCfgExtra", true);
    cfg.AppSettingsVerz = extra;
    cfg.WriteAppSettingsVerz();
  }
  const TTolvaAppCfg cfg;
  EXPECT_TRUE(cfg.VerzRegKeyFound);
  EXPECT_EQ(cfg.AppSettingsVerz, extra + "/");
  EXPECT_EQ(TIniFile(cfg.GetAppRootIniDateiname()).ReadString("Paths", "SettingsPath"), own + "/");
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
    cfg.WriteAppCfg();
    cfg.WriteAktEtappe(2, "/events/a=b");
  }
  const TTolvaAppCfg cfg;
  EXPECT_EQ(cfg.Sprache, 2);
  EXPECT_EQ(GetCSVDelimiter(), ' ');
  EXPECT_EQ(cfg.ReportStdZeitFormat, SSMMSS) << "has a function of its own";
  EXPECT_EQ(cfg.LastImportVerz, "/a b/");
  EXPECT_EQ(cfg.WKImportTeilnIdentField, "ChipNr");
  EXPECT_TRUE(cfg.RptErgAlleEtappen);
  EXPECT_EQ(cfg.EvUsername[eviAUS], "");
  EXPECT_EQ(cfg.ReadaktEtappe(1, "/events/a=b"), 2);
  EXPECT_EQ(cfg.ReadaktEtappe(1, "/events/a"), 1);
}

} // namespace
