/*
 * Checks how layouts pass between the shipped ini file, the user's own copy and memory. The
 * fixture writes a shipped file into a test folder and points Writer to it, but creates no user
 * file; tests that need one either call ResetToDefault to copy the defaults or write it directly.
 * Edits then go through the Save methods and are checked with a second reader or straight from the
 * file. Messages have to be announced to Script before the call that raises them.
 */
#include "foundation/report/VNLabelLayout.h"
#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"
#include "kit/TestKit.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"

namespace {

// Ids 1 and 2 are free here, yet a new layout gets 4, one above the highest. L0 has no PDF section
// and so shows the default margin of 70, while L3 sets 200.
const char Shipped[] = R"([General]
Ver=V120
RelDate=20240301
[LayoutNames]
L0=rpt_Standard
L3=Urkunden
[LayoutDates]
L0=20230101
L3=20240301
[L0_Header]
Column0="Kategorie","",3,1,0,900,0,
[L0_Line1]
ShowHeader=1
SerCol=23,
Column0="Name","",1,1,0,480,0,
Column1="P1","",23,1,480,180,2,
Column2="P2","",23,0,481,180,2,
[L0_Pictures]
Pic0=/logo.png,10,20,30,0,
[L3_Line1]
Column0="Name","",1,1,0,1900,1,
[L3_PDF]
LR=200
)";

class TWriter : public TVNReportWriter
{
public:
  QString DefaultFile;
  QString GetDefaultLayoutFileName() const override { return DefaultFile; }
};

class LayoutFileTest : public TAppTest
{
protected:
  LayoutFileTest()
  {
    Writer.SetReportId(5010001);
    Writer.DefaultFile = Folder("Default") + "/L005010001.vnrpt";
    WriteFileAtomic(Writer.DefaultFile, Shipped);
  }
  // Starts from the unchanged Shipped text each time, so replacements do not add up. Every
  // occurrence of from is replaced; if there is none, the file is written unaltered, so from has
  // to match exactly.
  void Ship(const QByteArray &from, const QByteArray &to)
  {
    WriteFileAtomic(Writer.DefaultFile, QByteArray(Shipped).replace(from, to));
  }
  // Opens the user's file anew, so it shows what was stored rather than what Writer holds in
  // memory.
  QString User(const char *section, const char *key)
  {
    return TIniFile(Writer.GetLayoutFileName()).ReadString(section, key);
  }

  const TTolvaAppCfg Cfg;
  TWriter Writer;
};

TEST_F(LayoutFileTest, TheFirstUseCopiesTheShippedFile)
{
  EXPECT_TRUE(Writer.GetLayoutFileName().endsWith("/Report/L005010001.vnrpt"));
  // A missing file leaves FileOK false; an outdated one also makes the read fail, but with FileOK
  // true.
  EXPECT_FALSE(Writer.ReadFromFile());
  EXPECT_FALSE(Writer.FileOK);
  ASSERT_TRUE(Writer.ResetToDefault());
  EXPECT_EQ(Writer.RptLabelListe[1].Count(), 3);
  // Occurrences count from 1 and columns from 0: the second column of number 23 is P2 at index 2.
  EXPECT_EQ(Writer.RptLabelListe[1].GetRptColumnIndex(23, 2), 2);
  EXPECT_TRUE(Writer.RptLabelListe[1].HeaderAusgeben);
  EXPECT_EQ(Writer.GrafikListe.value(0).Breite, 30);
  EXPECT_EQ(Writer.PdfLRand, 70);
  ASSERT_TRUE(Writer.ReadFromFile({}, 3));
  EXPECT_EQ(Writer.PdfLRand, 200);
  EXPECT_FALSE(Writer.ReadFromFile({}, 7));
  EXPECT_EQ(Writer.aktLAyoutId, 3); // nothing is stored under a layout that there is not
  // With the third argument true, an unknown id falls back to layout 0 instead of failing.
  ASSERT_TRUE(Writer.ReadFromFile({}, 7, true));
  EXPECT_EQ(Writer.aktLAyoutId, 0);
}

TEST_F(LayoutFileTest, BadValuesAreSkippedAndTheRestIsKept)
{
  // Zoom=0 goes in front of [LayoutNames] and so still belongs to [General]. Each bad setting
  // falls back on its own, such as zoom 0 to 75 and 0 copies to 1, while the column with oops is
  // dropped, leaving 2 of 3.
  const QByteArray bad = QByteArray(Shipped)
                             .replace("\"P1\",\"\",23", "\"P1\",\"\",oops")
                             .replace("[LayoutNames]", "Zoom=0\n[Files]\nExportType=9\nPublishType=5\n[L0_Printer]\n"
                                                       "Copies=0\nOrientation=7\nDefaultFont=,x\n[LayoutNames]");
  WriteFileAtomic(Writer.GetLayoutFileName(), bad);
  ASSERT_TRUE(Writer.ReadFromFile());
  EXPECT_EQ(Writer.RptLabelListe[1].Count(), 2);
  EXPECT_EQ(Writer.ZoomFaktor, 75);
  EXPECT_EQ(Writer.ExportTyp, TExportTyp::CSV);
  EXPECT_EQ(Writer.PublishTyp, TPublishTyp::HTML);
  EXPECT_EQ(Writer.Kopien, 1);
  EXPECT_EQ(Writer.Orientation, poPortrait);
  EXPECT_EQ(Writer.DefaultFont, TFont());
}

TEST_F(LayoutFileTest, AResetKeepsTheUsersFile)
{
  // As text V90 would sort after V120, yet it has to be rejected as a version.
  const QByteArray own = QByteArray(Shipped).replace("V120", "V90");
  WriteFileAtomic(Writer.GetLayoutFileName(), own);
  EXPECT_FALSE(Writer.ReadFromFile());
  EXPECT_TRUE(Writer.FileOK);
  EXPECT_FALSE(Writer.CheckVersion());
  Script.Expect(".vnrpt.bak");
  EXPECT_TRUE(Writer.ResetToDefault());
  EXPECT_EQ(ReadFileBytes(Writer.GetLayoutFileName() + ".bak"), own);
  EXPECT_TRUE(Writer.ResetToDefault()); // nothing was changed since
  // The save makes the file count as changed, so the next reset needs a backup again. It goes to
  // .bak2, because .bak holds the user's first file and must not be overwritten.
  Writer.SaveGeneralSettings();
  Script.Expect(".vnrpt.bak2");
  EXPECT_TRUE(Writer.ResetToDefault());
  EXPECT_EQ(ReadFileBytes(Writer.GetLayoutFileName() + ".bak"), own);
}

TEST_F(LayoutFileTest, AFullDiskDoesNotKeepAListFromOpening)
{
  // The disk stays full until the test ends; the fixture wrote the shipped file before. The user's
  // copy fails with a message, but the layout must still be loaded.
  const TFullDisk full;
  Script.Expect("L005010001.vnrpt");
  EXPECT_TRUE(Writer.ResetToDefault());
  EXPECT_EQ(Writer.RptLabelListe[1].Count(), 3);
}

TEST_F(LayoutFileTest, WhatIsSavedComesBack)
{
  Writer.ResetToDefault();
  // Comma and quotes also delimit the values of a column, so they have to survive being stored
  // inside one.
  Writer.RptLabelListe[1].Edit(0).LabelText = "Läufer, Łukasz \"L\"";
  // The shipped layout 0 has no second line, so this one can come back only through the save.
  Writer.RptLabelListe[2] = Writer.RptLabelListe[1];
  Writer.DefaultFont = {"Tahoma", 8, fsItalic};
  Writer.ORand = 123;
  Writer.PdfURand = 99;
  Writer.PublishTyp = TPublishTyp::TXT;
  Writer.TXTFilename = "/tmp/list.txt";
  Writer.PdfToWeb = true;
  Writer.PdfHost.Servername = "ftp.example.org";
  Writer.PdfHost.PAssword = "geheim";
  Writer.EMailtext = {"Liebe", "", "Grüße"};
  // The chain stops at the first failure, which would leave the later parts unsaved.
  EXPECT_TRUE(Writer.SaveLAyoutSettings() && Writer.SavePrinterSettings() && Writer.SavePdfSettings() &&
              Writer.SavePublishSettings() && Writer.SaveEMailSettings() && Writer.SaveGeneralSettings());
  // A fresh object with the same report id opens the same file, so nothing can come from Writer's
  // memory.
  TVNReportWriter again;
  again.SetReportId(5010001);
  ASSERT_TRUE(again.ReadFromFile());
  EXPECT_EQ(again.RptLabelListe[1][0].Caption, "Läufer, Łukasz \"L\"");
  EXPECT_EQ(again.RptLabelListe[2].Count(), 3);
  EXPECT_EQ(again.DefaultFont, Writer.DefaultFont);
  EXPECT_EQ(again.ORand, 123);
  EXPECT_EQ(again.PdfURand, 99);
  EXPECT_EQ(again.TXTFilename, "/tmp/list.txt");
  EXPECT_EQ(again.EMailtext, Writer.EMailtext);
  EXPECT_EQ(again.PdfHost.PAssword, "geheim");
  EXPECT_FALSE(ReadFileBytes(Writer.GetLayoutFileName()).contains("geheim"));
}

TEST_F(LayoutFileTest, AFailureToSaveIsTold)
{
  Script.Expect("Das Layout konnte nicht gespeichert werden:");
  EXPECT_FALSE(Writer.SaveLAyoutSettings(Folder() + "/missing/x.vnrpt"));
}

TEST_F(LayoutFileTest, LayoutsAreAddedAndDeletedWhole)
{
  Writer.ResetToDefault();
  ASSERT_TRUE(Writer.AddNewLayout());
  EXPECT_EQ(Writer.aktLAyoutId, 4);
  EXPECT_EQ(Writer.ReadLAyoutNamen().last().Name, "Neues Layout 4");
  // The new layout is a copy of the current one, L0, including its pictures.
  EXPECT_EQ(User("L4_Pictures", "Pic0"), R"("/logo.png",10,20,30,0,)");
  EXPECT_TRUE(Writer.DeleteLayout());
  EXPECT_EQ(Writer.aktLAyoutId, 0);
  EXPECT_EQ(Writer.ReadLAyoutNamen().size(), 2);
  const TIniFile ini(Writer.GetLayoutFileName());
  // A section left behind could turn up in the next layout that gets id 4.
  for (const char *section : {"L4_Pictures", "L4_PDF", "L4_Printer", "L4_Line1"})
    EXPECT_FALSE(ini.HasSection(section)) << section;
  EXPECT_FALSE(Writer.DeleteLayout(0));
}

TEST_F(LayoutFileTest, NewerShippedLayoutsAreAdded)
{
  // This sets back both the release date and the date of L3, so the user's copy starts as an older
  // release.
  Ship("20240301", "20230101");
  Writer.ResetToDefault();
  EXPECT_TRUE(Writer.CheckRelDatum());
  WriteFileAtomic(Writer.DefaultFile, Shipped);
  EXPECT_FALSE(Writer.CheckRelDatum());
  // Only L3 is newer, 20240301 against 20230101; L0 has the same date on both sides. The user's L3
  // stays, and the shipped one is added as 4.
  EXPECT_EQ(Writer.INsertNewDefaults(), 1);
  EXPECT_EQ(User("LayoutNames", "L4"), "*Neu* Urkunden");
  EXPECT_EQ(User("L4_PDF", "LR"), "200");
  EXPECT_TRUE(Writer.CheckRelDatum());

  // A newer standard layout takes the place of the user's, which survives with its pictures.
  Writer.ReadFromFile({}, 0);
  Writer.RptLabelListe[1].Edit(0).LabelText = "Mein";
  Writer.SaveLAyoutSettings();
  Ship("RelDate=20240301\n[LayoutNames]\nL0=rpt_Standard\nL3=Urkunden\n[LayoutDates]\nL0=20230101",
       "RelDate=20250101\n[LayoutNames]\nL0=rpt_Standard\nL3=Urkunden\n[LayoutDates]\nL0=20250101");
  // L3 was taken over before with the same date, so only L0 counts. The user's version moves to 5,
  // and id 0 gets the shipped one.
  EXPECT_EQ(Writer.INsertNewDefaults(), 1);
  EXPECT_TRUE(User("L5_Line1", "Column0").contains("Mein"));
  EXPECT_EQ(User("L5_Pictures", "Pic0"), R"("/logo.png",10,20,30,0,)");
  EXPECT_EQ(User("L0_Line1", "Column0"), R"("Name","",1,1,0,480,0,)");
}

TEST_F(LayoutFileTest, LabelLayouts)
{
  TVNLabelLayout layout;
  EXPECT_TRUE(layout.ReadFromFile()); // a list without labels has no file
  layout.SetReportId(5010001);
  WriteFileAtomic(layout.GetLayoutFileName(), R"([LayoutNames]
L0=Adressen
[L0_Printer]
Rows=0
Cols=-3
LR=5
OR=2
[L0_FieldList]
Field0=Name,"",1,0,20,1000,0,
Field1=Text,"Nr.",0,10,5,30,0,
Field2=Zeit,"",x,0,0,0,0,
)");
  UseFilePrinters(Folder("Printed")); // no printer: the stand-in has borders of 4 mm
  ASSERT_TRUE(layout.ReadFromFile());
  layout.CalcLabelSize();
  UseFilePrinters({});
  EXPECT_EQ(layout.FeldListe.size(), 2);
  // Rows=0 and Cols=-3 are both raised to 1.
  EXPECT_EQ(layout.AnzReihen * layout.AnzSpalten, 1);
  // Margins count from the printable area: 2 - 4 mm is negative and becomes 0, while 5 - 4 = 1 mm
  // becomes 24 dots. The label keeps 210 - 5 - 4 = 201 mm, the last 4 being the right border.
  EXPECT_EQ(layout.ORand, 0);
  EXPECT_EQ(layout.LRand, 24);
  EXPECT_NEAR(layout.LabelBreite / layout.HorzFaktor, 210 - 5 - 4, 0.1);
  EXPECT_TRUE(layout.SaveLAyoutSettings());
  // Fields are numbered anew on saving: Text was read as Field1 and now stands before Name.
  EXPECT_EQ(TIniFile(layout.GetLayoutFileName()).ReadString("L0_FieldList", "Field0"), R"(Text,"Nr.",0,10,5,30,0,)");
}

} // namespace
