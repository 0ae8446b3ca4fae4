#include "foundation/exchange/ImportHandler.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "foundation/settings/WebServer.h"
#include "kit/TestKit.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/windows/ScreenRoom.h"

namespace {

class SettingsFilesTest : public TAppTest
{
protected:
  const TTolvaAppCfg Cfg;
  const QString File = GetFormIniName(42);
};

TEST_F(SettingsFilesTest, NamesOfWindowsAndLists)
{
  EXPECT_EQ(File, Cfg.AppSettingsVerz + "Cfg/Form000000042.ini");
  EXPECT_TRUE(GetFormIniName(1234567890).endsWith("/Form1234567890.ini"));
  EXPECT_TRUE(GetReportIniName("005010100").endsWith("/Report005010100.ini"));
  EXPECT_EQ(InsertIniNameSuffix("/my.ini.d/Form1.ini", "M"), "/my.ini.d/Form1M.ini");
  EXPECT_EQ(InsertIniNameSuffix("/my.ini.d/x", "M"), "/my.ini.d/x");
}

TEST_F(SettingsFilesTest, AWindowComesBackWhereItWas)
{
  QWidget form;
  form.setObjectName("TClubForm");
  form.setGeometry(100, 120, 300, 200);
  WriteFormPosition(&form, File);
  form.setGeometry(0, 0, 50, 60);
  ReadFormPosition(&form, File);
  EXPECT_EQ(form.geometry(), QRect(100, 120, 300, 200));
}

TEST_F(SettingsFilesTest, AWindowOutOfSightIsMovedIntoView)
{
  const QRect screen = QGuiApplication::primaryScreen()->availableGeometry(); // 800 x 800
  const struct {
    int Left, Width, ExpectedLeft, ExpectedWidth;
  } cases[] = {{screen.right() + 1 - 40, 200, screen.right() + 1 - 200, 200},
               {screen.right() + 1 - 39, 200, 10, 200},
               {-9000, 5000, 10, screen.width() - 20},
               {-150, 180, 10, 180},
               {20, screen.width() + 1, 0, screen.width()}, // its buttons would be out of reach
               {20, 0, 20, 333}};
  for (const auto &c : cases) {
    QWidget form;
    form.setObjectName("F");
    form.resize(333, 100);
    TIniFile ini(File);
    ini.WriteInteger("F", "Left", c.Left);
    ini.WriteInteger("F", "Width", c.Width);
    ini.Save();
    ReadFormPosition(&form, File);
    EXPECT_EQ(form.geometry(), QRect(c.ExpectedLeft, 0, c.ExpectedWidth, 100)) << c.Left;
  }
}

TEST_F(SettingsFilesTest, AWindowLiesBesideThePanelOfTheDesktop)
{
  const QRect screen(0, 0, 1366, 768), below = screen.adjusted(0, 0, 0, -36), left = screen.adjusted(60, 0, 0, 0);
  const struct {
    QRect Form, Room, Expected;
  } cases[] = {{{100, 200, 900, 560}, below, {100, 172, 900, 560}},
               {{100, 10, 900, 768}, below, {100, 0, 900, 732}},
               {{0, 50, 500, 400}, left, {60, 50, 500, 400}},
               {{1000, 50, 500, 400}, left, {866, 50, 500, 400}},
               {{100, 100, 900, 600}, screen, {100, 100, 900, 600}}};
  for (const auto &c : cases)
    EXPECT_EQ(MovedInto(c.Form, c.Room), c.Expected) << c.Form.y();
}

TEST_F(SettingsFilesTest, AnImportKeepsItsChoices)
{
  TImportHandler written(File), read(File);
  EXPECT_FALSE(read.ReadFromIni());
  written.ImportTyp = TExportTyp::XML3;
  written.ImportIdentField = "Bez";
  written.ImportOptions = {"a=b", "", "c"};
  written.WriteToIni();
  EXPECT_TRUE(read.ReadFromIni());
  EXPECT_EQ(read.ImportTyp, TExportTyp::XML3);
  EXPECT_EQ(read.ImportIdentField, "Bez");
  EXPECT_EQ(read.ImportOptions, QStringList({"a=b", "c"}));
  written.ImportOptions = {"d"};
  written.WriteToIni();
  TIniFile(File).WriteInteger("Import", "ImportType", 7);
  read.ReadFromIni();
  EXPECT_EQ(read.ImportOptions, QStringList("d"));
  EXPECT_EQ(read.ImportTyp, TExportTyp::CSV);
}

TEST_F(SettingsFilesTest, AnUploadTargetKeepsItsPasswordOutOfTheFile)
{
  {
    TIniFile ini(File);
    ini.WriteString("Publish", "Old", "S;/lists;U;secret;1;");
    const TWebServer old = ReadWebServer(ini, "Publish", "Old");
    EXPECT_EQ(old.HostDirname + old.PAssword, "/listssecret");
    EXPECT_TRUE(old.UseSSL);
    TWebServer server = old;
    server.HostDirname = "a;\"b\"";
    server.Username = "other";
    server.PAssword = "hid;den";
    WriteWebServer(ini, "Publish", "New", server);
  }
  const QByteArray text = ReadFileBytes(File);
  EXPECT_FALSE(text.contains("secret") || text.contains("hid")) << text.toStdString();
  TIniFile ini(File);
  EXPECT_EQ(ReadWebServer(ini, "Publish", "Old").PAssword, "secret");
  const TWebServer server = ReadWebServer(ini, "Publish", "New");
  EXPECT_EQ(server.HostDirname, "a;\"b\"");
  EXPECT_EQ(server.PAssword, "hid;den");
  EXPECT_EQ(ReadWebServer(ini, "Publish", "None").Servername, "");
}

} // namespace
