#include "FolderTest.h"

#include "foundation/text/MLTranslator.h"
#include "shell/events/WKFolders.h"
#include "shell/forms/VNFileForm.h"
#include "shell/transfer/VNWebServerDefForm.h"
#include "shell/transfer/VNWebUploadBox.h"

using PictureTest = TFolderTest;

TEST_F(PictureTest, EveryDialogFitsASmallScreenInBothLanguages)
{
  AppCfg->LastWKBackupFile = Path("Lauf.vnb");
  WriteBackup(AddDemo(Rogaine, "Zweiter"), AppCfg->LastWKBackupFile);
  QWidget owner;
  TMLTranslator translator(&owner);
  for (const int language : {2, 3}) {
    translator.SetLanguage(language);
    const auto lookAtNext = [language](const QString &name) {
      OnNextDialog([=](QWidget &dialog) {
        TakePicture(dialog, name + QString::number(language));
        EXPECT_TRUE(dialog.width() <= 1366 && dialog.height() <= 700) << name;
      });
    };
    for (const QString name :
         {"TTolvaWKAuswaehlenForm", "TTolvaWKLoeschenForm", "TTolvaWKNeuForm", "TTolvaWKBearbeitenForm", "TZRWKNeuForm",
          "TZRWKNeuMTForm", "TZRSelectWKTypForm", "TTolvaWKKopierenForm", "TOLWKSichernForm",
          "TTolvaWKWiederherstellenForm", "TTolvaQMMigrateForm"}) {
      lookAtNext(name);
      CreateDlgByName(name, nullptr)->ShowModal();
    }
    QString path = AppCfg->LastWKBackupFile, folder = EventFolder();
    lookAtNext("Datei");
    SelectFile(nullptr, path, {".vnb"}, true);
    lookAtNext("Ordner");
    SelectVerz(nullptr, folder);
    TWebServer server;
    server.Servername = "ftp.olv.example";
    server.HostDirname = "ergebnisse";
    lookAtNext("Ziel");
    RunDlg<TVNWebServerDefForm>(nullptr, QStringList{path}, server);
    TakePicture(*CreateDlg<TVNWebUploadBox>(nullptr, QStringList{path}, true, server),
                "Hochladen" + QString::number(language));
  }
}
