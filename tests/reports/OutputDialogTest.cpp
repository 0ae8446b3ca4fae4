#include "foundation/report/VNLabelLayout.h"
#include "foundation/settings/AppCfg.h"
#include "kit/PdfKit.h"
#include "kit/TestKit.h"
#include "platform/files/Paths.h"
#include "reports/SampleReport.h"
#include "reports/labels/VNLabelPrintPdfForm.h"
#include "reports/output/VNExportForm.h"
#include "reports/output/VNFilePrintBox.h"
#include "reports/output/VNPrintBox.h"
#include "reports/output/VNPrintDlgForm.h"
#include "reports/output/VNPrintPdfForm.h"
#include "reports/output/VNReportPrint.h"

class OutputDialogTest : public TAppTest
{
protected:
  OutputDialogTest()
  {
    Owner.resize(900, 700);
    Owner.show();
    Writer.PdfFileNAme = Folder() + "/list";
  }
  ~OutputDialogTest() override { UseFilePrinters({}); }

  template <class TControl> static TControl *Find(QWidget &dialog, const char *name)
  {
    TControl *control = dialog.findChild<TControl *>(name);
    EXPECT_TRUE(control) << name;
    return control;
  }
  // Opens the dialog, takes its picture, runs the steps and presses the button.
  template <class TForm> int Run(TForm &dialog, const char *button, const std::function<void()> &steps = {})
  {
    QTimer::singleShot(0, &dialog, [&] {
      TakePicture(dialog, dialog.metaObject()->className());
      if (steps)
        steps();
      Find<QAbstractButton>(dialog, button)->click();
      if (dialog.isVisible())
        static_cast<QDialog &>(dialog).done(0);
    });
    return dialog.ShowModal();
  }

  const TTolvaAppCfg Cfg;
  QWidget Owner;
  TVNReportWriter Writer;
};

TEST_F(OutputDialogTest, PrintDialogStoresPrinterAndPage)
{
  UseFilePrinters(Folder("Printed"), {"Laser", "Etiketten"});
  Writer.Drucker = "Etiketten";
  Writer.DmPaper = 4711; // the printer does not have it
  Writer.ORand = 104;
  const auto dialog = CreateDlg<TVNPrintDlgForm>(&Owner, Writer);
  EXPECT_EQ(Run(*dialog, "btn_OK",
                [&] {
                  EXPECT_EQ(Find<QComboBox>(*dialog, "fld_DruckerName")->currentText(), "Etiketten");
                  EXPECT_EQ(Find<QComboBox>(*dialog, "fld_DmPaper")->currentText(), "A4");
                  EXPECT_FALSE(Find<QComboBox>(*dialog, "fld_DmBin")->isEnabled());
                  Find<QComboBox>(*dialog, "fld_Orientation")->setCurrentIndex(1);
                  EXPECT_TRUE(Find<QLabel>(*dialog, "fld_Size")->text().startsWith("289 x 202"));
                  Find<QComboBox>(*dialog, "fld_DruckerName")->setCurrentIndex(0);
                  Find<TVNSpinEdit>(*dialog, "fld_DrKopien")->SetValue(3);
                }),
            mrOk);
  EXPECT_EQ(Writer.Drucker, "Laser");
  EXPECT_EQ(Writer.Orientation, poLandscape);
  EXPECT_EQ(Writer.DmPaper, PaperA4);
  EXPECT_EQ(Writer.DmBin, -1);
  EXPECT_EQ(Writer.Kopien, 3);
  EXPECT_EQ(Writer.ORand, 100);

  UseFilePrinters(Folder("Printed")); // a laptop away from its printer
  EXPECT_EQ(Run(*CreateDlg<TVNPrintDlgForm>(&Owner, Writer), "btn_OK"), mrOk);
  EXPECT_EQ(Writer.Drucker, "Laser");
  EXPECT_EQ(Writer.DmPaper, PaperA4);
}

TEST_F(OutputDialogTest, PdfDialogChecksNameAndMargins)
{
  const struct {
    QString Name;
    int Margin;
    const char *Question; // and the answer is no
    bool IsOk;
  } cases[] = {
      {Folder(), 7, nullptr, false},
      {"/no/such/folder/a.pdf", 7, nullptr, false},
      {'"' + Folder() + "/a.pdf.txt\"", 7, nullptr, true},
      {Folder() + "/a.PDF", 7, nullptr, true},
      {Folder() + "/a", 6, "Raender von mind. 7mm", false},
      {"", 7, nullptr, false},
  };
  for (const auto &c : cases) {
    Writer.PdfToWeb = true;
    if (c.Question)
      Script.Expect(c.Question, mrNo);
    const auto dialog = CreateDlg<TVNPrintPdfForm>(&Owner, Writer);
    const int result = Run(*dialog, "btn_OK", [&] {
      Find<QLineEdit>(*dialog, "fld_Dateiname")->setText(c.Name);
      Find<TVNSpinEdit>(*dialog, "fld_PdfLRand")->SetValue(c.Margin);
    });
    EXPECT_EQ(result == mrOk, c.IsOk) << c.Name.toStdString();
  }
  EXPECT_EQ(Writer.PdfFileNAme, Folder() + "/a.PDF");
}

TEST_F(OutputDialogTest, ATypedNameStaysWhenTheFormatIsChosenAfterIt)
{
  Writer.AllowXML3 = true;
  for (const char *name : {"new", "new.CSV"}) {
    Writer.ExportTyp = TExportTyp::CSV;
    Writer.CSVFilename = Folder() + "/old.csv";
    Writer.XMLFilename = Folder() + "/old.xml";
    const auto dialog = CreateDlg<TVNExportForm>(&Owner, Writer);
    const int result = Run(*dialog, "btn_OK", [&] {
      auto *datei = Find<QLineEdit>(*dialog, "fld_Dateiname");
      Find<QAbstractButton>(*dialog, "rb_XML3Neu")->click();
      EXPECT_EQ(datei->text(), Writer.XMLFilename);
      Find<QAbstractButton>(*dialog, "rb_CSV")->click();
      datei->setText(name);
      Find<QAbstractButton>(*dialog, "rb_XML3Neu")->click();
    });
    EXPECT_EQ(result, mrOk);
    EXPECT_EQ(Writer.XMLFilename, JoinPath(Folder(), "new.xml"));
  }
}

TEST_F(OutputDialogTest, PdfPaperAndSeparation)
{
  Writer.PdfSize = psLetter;
  const auto dialog = CreateDlg<TVNPrintPdfForm>(&Owner, Writer);
  Run(*dialog, "btn_OK", [&] {
    EXPECT_EQ(Find<QComboBox>(*dialog, "fld_Size")->currentIndex(), 3);
    Find<QComboBox>(*dialog, "fld_Size")->setCurrentIndex(4);
    auto *files = Find<QCheckBox>(*dialog, "fld_DateienTrennen"),
         *pages = Find<QCheckBox>(*dialog, "fld_SeitenTrennen");
    files->setChecked(true);
    EXPECT_TRUE(pages->isChecked());
    pages->setChecked(false);
    EXPECT_FALSE(files->isChecked());
    files->setChecked(true);
  });
  EXPECT_EQ(Writer.PdfSize, psLegal);
  EXPECT_TRUE(Writer.PdfSeitenTrennen && Writer.PdfDateienTrennen);
}

TEST_F(OutputDialogTest, LabelPdfDialogForMail)
{
  TVNLabelLayout layout;
  layout.PdfFileNAme = Folder() + '/' + QString(95, 'x');
  layout.AnzReihen = 8;
  const auto dialog = CreateDlg<TVNLabelPrintPdfForm>(&Owner, layout);
  dialog->SetSendEMail();
  EXPECT_EQ(Run(*dialog, "btn_OK"), mrCancel); // too long for an attachment
  const auto again = CreateDlg<TVNLabelPrintPdfForm>(&Owner, layout);
  EXPECT_EQ(Run(*again, "btn_OK", [&] { Find<TVNSpinEdit>(*again, "fld_AnzSpalten")->SetValue(0); }), mrOk);
  EXPECT_EQ(layout.AnzSpalten, 1);
  EXPECT_EQ(layout.AnzReihen, 8);
}

TEST_F(OutputDialogTest, ACancelledPrintSendsNothing)
{
  UseFilePrinters(Folder("Printed"), {"Laser"});
  DefineSampleLayout(Writer);
  FillSampleReport(Writer, 5, 80);
  Script.Expect("Ausdruck abgebrochen");
  QTimer::singleShot(0, [&] {
    for (QWidget *window : QApplication::topLevelWidgets())
      if (auto *box = qobject_cast<TVNPrintBox *>(window)) {
        TakePicture(*box, "TVNPrintBox");
        EXPECT_TRUE(box->isModal()); // the list stays as it is meanwhile
        Find<QAbstractButton>(*box, "btn_Cancel")->click();
      }
  });
  EXPECT_FALSE(TVNReportPrint(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_TRUE(QDir(Folder("Printed")).isEmpty());
}

TEST_F(OutputDialogTest, AListThatATimerBuildsAnewIsPrintedAsItWas)
{
  UseFilePrinters(Folder("Printed"), {"Laser"});
  DefineSampleLayout(Writer);
  FillSampleReport(Writer, 5, 80);
  QTimer::singleShot(0, [&] { Writer.ClearReport(); });
  EXPECT_TRUE(TVNReportPrint(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_TRUE(PdfPages(Folder("Printed") + "/Laser_1.pdf").value(5).contains("Herren 50 (80)"));
}
