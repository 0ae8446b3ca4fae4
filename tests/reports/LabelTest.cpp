/*
 * Prints address labels to PDF from a small layout and checks where words land, how labels are
 * split into files and what becomes of temporary pictures. The fixture writes the layout file,
 * reads it back and completes it; each test then hands the shared Layout to a TVNLabelPrintPDF,
 * fills that with Fill and calls Print. Print lists its files in Layout.UploadFiles, so Layout
 * must outlive the outputs. Positions are checked in tenths of a millimetre.
 */
#include "foundation/settings/AppCfg.h"
#include "kit/PdfKit.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "reports/labels/VNLabelPrintPDF.h"

class LabelTest : public TAppTest
{
protected:
  LabelTest()
  {
    QImage logo(60, 30, QImage::Format_RGB32);
    logo.fill(Qt::darkGreen);
    logo.save(Folder() + "/logo.png");
    Layout.SetReportId(2010002);
    WriteFileAtomic(Layout.GetLayoutFileName(), R"([LayoutNames]
L0=Adressen
[L0_Printer]
Rows=8
Cols=3
[L0_FieldList]
Field0=Name,"",1,4,10,1000,0,ARIAL,12,B,1,clBlack,0
Field1=Verein,"",2,4,18,1000,2,
Field2=Text,"Nr.",0,4,26,10,0,
Field3=Stnr,"",5,16,26,200,0,
Field4=Posten,"",23,4,30,20,0,
Field5=Posten,"",23,30,30,20,0,
Field6=Linie,"",11,4,32,50,0,
[L0_Pictures]
Pic0=LOGO,50,28,12,0,
)");
    Layout.ReadFromFile();
    // ReadFromFile has to come first, as it fills GrafikListe from Pic0; without an entry this
    // index would be out of range.
    Layout.GrafikListe[0].Dateiname = Folder() + "/logo.png";
    Layout.SaveLAyoutSettings();
    Layout.PdfFileNAme = Folder() + "/labels.pdf";
    Layout.SavePdfSettings();
  }
  // WriteNewLabel has to precede the WriteFeld calls, which go to the newest label. The group
  // number comes back as the IdNr of a file.
  void Fill(TVNLabelPrintBase &output, int groups, int labelsPerGroup)
  {
    for (int group = 1; group <= groups; ++group) {
      output.WriteNewHeader(group);
      for (int i = 1; i <= labelsPerGroup; ++i) {
        output.WriteNewLabel();
        output.WriteFeld(QString("Laeufer%1_%2").arg(group).arg(i), 1);
        output.WriteFeld("OLG", 2);
        output.WriteFeld("1", 5);
        output.WriteFeld("12:03", 23, 2);
      }
    }
  }
  QStringList Files() { return QDir(Folder()).entryList({"*.pdf"}); }

  const TTolvaAppCfg Cfg;
  TVNLabelLayout Layout;
};

TEST_F(LabelTest, ASheetOfThreeByEight)
{
  Script.Expect("Einige Felder passen nicht"); // once, though every label has the field
  TVNLabelPrintPDF output("Adressen", Layout);
  Fill(output, 1, 25);
  ASSERT_TRUE(output.Print());
  const QString file = Layout.UploadFiles.value(0).FileName;
  TakePdfPictures(file, "Labels");
  EXPECT_EQ(PdfPages(file).size(), 2);
  // Labels measure 653.3 by 353.75. Number 6 is the third in row two, so its text starts at 70 +
  // 1306.7 + 40 = 1416.7; number 25 follows a full sheet of 24 and opens page 2.
  const double width = (2100 - 140) / 3.0, height = (2970 - 140) / 8.0;
  EXPECT_NEAR(PdfWord(file, "Laeufer1_6").left(), 70 + 2 * width + 40, 3);
  EXPECT_NEAR(PdfWord(file, "Laeufer1_25", 2).left(), 70 + 40, 3);
  // The field is wider than the label, so its right-aligned text has to end at the label's edge,
  // 723.3.
  EXPECT_NEAR(PdfWord(file, "OLG").right(), 70 + width, 3);
  EXPECT_NEAR(PdfWord(file, "12:03").left(), 70 + 300, 3); // the second of the two fields only
  // The baseline of a line of 12 points lies 9 below the middle of its height.
  EXPECT_NEAR(PdfWord(file, "Laeufer1_4").bottom(), 70 + height + 100 + 9, 4);
}

TEST_F(LabelTest, OneFileForEachLabelOrGroup)
{
  Layout.PdfDateienTrennen = true;
  Layout.SavePdfSettings();
  // One message for single and one for mail; four files do not multiply it.
  Script.Expect("Einige Felder passen nicht").Expect("Einige Felder passen nicht");
  TVNLabelPrintPDF single("Adressen", Layout);
  Fill(single, 2, 2);
  ASSERT_TRUE(single.Print());
  EXPECT_EQ(Files(), QStringList({"labels_0001.pdf", "labels_0002.pdf", "labels_0003.pdf", "labels_0004.pdf"}));

  Layout.PdfDateienTrennen = false; // no club gets the labels of another one
  Layout.SavePdfSettings();
  TVNLabelPrintPDF mail("Adressen", Layout);
  mail.IsSendEMail = true;
  Fill(mail, 2, 30);
  ASSERT_TRUE(mail.Print());
  // The exact list also demands that labels_0003 and labels_0004 of the run before are gone.
  EXPECT_EQ(Files(), QStringList({"labels_0001.pdf", "labels_0002.pdf"}));
  EXPECT_EQ(Layout.UploadFiles.value(1).IdNr, 2);
  EXPECT_EQ(PdfPages(Layout.UploadFiles.value(1).FileName).size(), 2);

  Script.Expect("Einige Felder passen nicht");
  TVNLabelPrintPDF together("Adressen", Layout);
  Fill(together, 2, 2);
  ASSERT_TRUE(together.Print());
  EXPECT_EQ(Files(), QStringList("labels.pdf"));
}

TEST_F(LabelTest, ALayoutThatAnotherWindowDeletedStillPrints)
{
  Layout.AddNewLayout();
  TVNLabelLayout other;
  other.SetReportId(Layout.ReportId);
  ASSERT_TRUE(other.ReadFromFile());
  // The current layout now exists only in Layout's memory, and the print must not come out empty.
  ASSERT_TRUE(other.DeleteLayout(Layout.aktLAyoutId));
  Script.Expect("Einige Felder passen nicht");
  TVNLabelPrintPDF output("Adressen", Layout);
  Fill(output, 1, 1);
  ASSERT_TRUE(output.Print());
  EXPECT_TRUE(PdfPages(Folder() + "/labels.pdf").value(0).contains("Laeufer1_1"));
}

TEST_F(LabelTest, WhatWasWrittenCanBeChanged)
{
  Script.Expect("Einige Felder passen nicht");
  TVNLabelPrintPDF output("Adressen", Layout);
  EXPECT_EQ(output.GetSerienFeldCount(23), 2);
  Fill(output, 1, 2);
  output.DeleteFields(2); // on the last label only
  const QString picture = Folder() + "/readout.png";
  // The output deletes the file it is given, hence a copy: the layout still needs logo.png.
  QFile::copy(Folder() + "/logo.png", picture);
  output.WriteEmit(picture);
  ASSERT_TRUE(output.Print());
  const QString text = PdfPages(Layout.UploadFiles.value(0).FileName).join("");
  EXPECT_EQ(text.count("OLG"), 1);
  EXPECT_FALSE(QFile::exists(picture));

  // QFile::copy does not overwrite, so this works only because Print removed the picture. The
  // temporary output below dies at the end of its statement, and its destructor has to delete the
  // file.
  QFile::copy(Folder() + "/logo.png", picture);
  std::make_unique<TVNLabelPrintPDF>("Adressen", Layout)->WriteEmit(picture); // and is never printed
  EXPECT_FALSE(QFile::exists(picture));
}
