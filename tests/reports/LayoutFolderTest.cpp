#include "reports/editors/LayoutFolder.h"
#include "foundation/settings/AppCfg.h"
#include "kit/GridKit.h"
#include "kit/ListKit.h"
#include "platform/files/IniFile.h"
#include "reports/editors/OLExtrasReportsForm.h"
#include "reports/output/VNPrintDlgForm.h"
#include "reports/output/VNPrintPdfForm.h"

namespace {

class LayoutFolderTest : public TAppTest
{
protected:
  void SetUp() override
  {
    for (const int reportId : {2010001, 2010002}) {
      TVNReportWriter writer;
      writer.SetReportId(reportId);
      ASSERT_TRUE(writer.ResetToDefault() && writer.AddNewLayout());
    }
    Form = OpenWindow<TOLExtrasReportsForm>();
  }
  QString Own(const QString &name) const { return JoinPath(Cfg.GetAppSettingsSubVerz("Report"), name); }
  QStringList OnStick() const { return QDir(Folder("Stick")).entryList(QDir::Files | QDir::Hidden); }
  QString Bands() const { return Form->tvLayouts->Bands().mid(1).join(", "); }

  const QString Clubs = "L002010002.vnrpt";
  TTolvaAppCfg Cfg;
  QPointer<TOLExtrasReportsForm> Form;
};

TEST_F(LayoutFolderTest, ALayoutWorksInAnotherSettingsFolderAndCarriesNoPassword)
{
  {
    TIniFile ini(Own(Clubs));
    ini.WriteString("LayoutNames", "L1", "Für den Aushang");
    ini.WriteString("Web", "PublishWebServer", R"("ol.example";"/erg";"olv";"geheim";"1";)"); // of an older version
  }
  const QString other = Folder("Other/Report");
  Form->fld_ZielVerz->setText(other);
  EXPECT_EQ(Bands(), "Quelle (2), Ziel_Dest (0/0)");
  ClickCell(Form->tvLayouts, 1, "DoUpdate");
  EXPECT_EQ(Form->stf_Hint->text(), "Ausgewaehlt:  1");
  Click(Form->btn_Start);
  TakePicture(*Form, "LayoutFolders");
  EXPECT_EQ(Bands(), "Quelle (2), Ziel_Dest (1/1)");
  EXPECT_EQ(Form->tvLayouts->Value(1, "ZielDatum"), Form->tvLayouts->Value(1, "QuellDatum"));
  EXPECT_FALSE(ReadFileBytes(JoinPath(other, Clubs)).contains("geheim"));

  Click(Form->btn_SwitchVerz);
  EXPECT_EQ(Bands(), "Quelle (1), Ziel_Dest (1/2)");
  ASSERT_TRUE(CloseWindow(Form));
  Cfg.AppSettingsVerz = WithSlash(Folder("Other"));
  TVNReportWriter there;
  there.SetReportId(2010002);
  ASSERT_TRUE(there.ReadFromFile({}, 1));
  EXPECT_EQ(there.aktLayoutName, "Für den Aushang");
  EXPECT_GT(there.RptLabelListe[1].Count(), 5);
  EXPECT_EQ(there.PublishHost.Servername + there.PublishHost.HostDirname + there.PublishHost.PAssword,
            "ol.example/erg");
}

TEST_F(LayoutFolderTest, PicturesTravelOverAStickAndMissingOnesAreNamed)
{
  TVNReportWriter writer;
  writer.SetReportId(2010002);
  ASSERT_TRUE(writer.ReadFromFile({}, 1));
  for (const int width : {20, 30}) { // two of one name
    const QString name = Folder("Home/" + QString::number(width)) + "/logo.png";
    QImage(width, 10, QImage::Format_Mono).save(name);
    writer.GrafikListe.append({name, 5, 25, width});
  }
  const QString noPicture = Folder("Home") + "/private.txt";
  WriteFileAtomic(noPicture, "geheim");
  writer.GrafikListe.append({noPicture, 5, 60, 12});
  ASSERT_TRUE(writer.SaveLAyoutSettings());

  Form->fld_ZielVerz->setText(Folder("Stick"));
  Click(Form->btn_SelectAll);
  Script.Expect("Bilddatei nicht gefunden:\n" + noPicture);
  Click(Form->btn_Start);
  QDir(Folder("Home")).removeRecursively();
  CopyLayoutFile(JoinPath(Folder("Stick"), Clubs), Folder("Other/Report"));
  QDir(Folder("Stick")).removeRecursively();

  ASSERT_TRUE(writer.ReadFromFile(JoinPath(Folder("Other/Report"), Clubs), 1));
  QStringList pictures;
  for (const TGrafikFeld &picture : writer.GrafikListe)
    pictures += QString("%1 px, %2 mm").arg(QImage(picture.Dateiname).width()).arg(picture.Breite);
  EXPECT_EQ(pictures.join("; "), "20 px, 20 mm; 30 px, 30 mm; 0 px, 12 mm");
  const auto notice = [](const auto &dialog) { return Control<QLabel>(*dialog, "lbl_MissingPictures")->text(); };
  EXPECT_EQ(notice(CreateDlg<TVNPrintDlgForm>(nullptr, writer)), "Bilddatei nicht gefunden:\n" + noPicture);
  EXPECT_EQ(notice(CreateDlg<TVNPrintPdfForm>(nullptr, writer)), "Bilddatei nicht gefunden:\n" + noPicture);
}

TEST_F(LayoutFolderTest, CopiesNothingWithWrongFoldersOrForeignFiles)
{
  for (const QString &folder : {QString(), Folder() + "/weg", Own("../Report")}) {
    Form->fld_ZielVerz->setText(folder);
    Click(Form->btn_SelectAll);
    Click(Form->btn_Start);
    EXPECT_TRUE(Form->fld_ZielVerz->hasFocus()) << folder;
  }
  Form->fld_ZielVerz->setText(Folder("Stick"));
  Click(Form->btn_SelectAll);
  {
    const TReadOnlyFolder locked(Folder("Stick"));
    Script.Expect("Stick");
    Click(Form->btn_Start);
  }
  EXPECT_EQ(OnStick(), QStringList());

  for (const char *general : {"Ver=V110\nAppId=3", "Ver=V120"}) {
    WriteFileAtomic(JoinPath(Folder("Stick"), Clubs), QByteArray("[General]\n") + general);
    Click(Form->rb_Labels);
    EXPECT_TRUE(Form->btn_Start->isEnabled());
    Click(Form->rb_Reports);
    EXPECT_FALSE(Form->btn_Start->isEnabled()) << general;
  }
  EXPECT_EQ(Form->tvLayouts->Text(0, "ZielTitel") + Form->tvLayouts->Text(1, "ZielTitel"), "--- Titel fehlt");
  TakePicture(*Form, "LayoutFoldersForeign");

  ASSERT_TRUE(CloseWindow(Form));
  QDir(Folder("Stick")).removeRecursively();
  Script.Expect("Ordner nicht gefunden");
  EXPECT_EQ(OpenWindow<TOLExtrasReportsForm>()->fld_ZielVerz->text(), "");
}

} // namespace
