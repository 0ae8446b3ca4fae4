#include "foundation/report/VNReportGrid.h"
#include "foundation/settings/AppCfg.h"
#include "kit/PdfKit.h"
#include "kit/WindowKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "reports/SampleReport.h"
#include "reports/list/Zeile.h"
#include "reports/output/VNReportHTML.h"
#include "reports/output/VNReportPrint.h"
#include "reports/output/VNReportPrintPDF.h"
#include "reports/output/VNReportTxt.h"

class OutputTest : public TAppTest
{
protected:
  OutputTest()
  {
    BannerText = "Tolvaro 2026";
    DefineSampleLayout(Writer);
    FillSampleReport(Writer, 5, 80);
    Writer.PdfFileNAme = Folder() + "/list.pdf";
    Writer.HTMLFileNAme = Folder() + "/list.html";
    Writer.TXTFilename = Folder() + "/list.txt";
  }
  const TTolvaAppCfg Cfg;
  TVNReportGrid Grid;
  TVNReportWriter Writer{nullptr, &Grid};
};

TEST_F(OutputTest, ColumnsEndWhereThePreviewEndsThem)
{
  Writer.ZoomFaktor = 100;
  Writer.CalcSizes();
  Grid.resize(800, 500);
  TakePicture(Grid, "Preview");
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  const TRptLabelListe &columns = Writer.RptLabelListe[1];
  const TRptLabel &time = columns[columns.GetRptColumnIndex(fidZeit)];
  const double previewEnd = (time.rgXPos + time.rgBreite - Writer.ColW) * 254 / 96.0;
  EXPECT_NEAR(PdfWord(Writer.PdfFileNAme, "1:01:07").right() - Writer.PdfLRand, previewEnd, 5);
}

TEST_F(OutputTest, OneFileOrOneForEachGroup)
{
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  ASSERT_EQ(Writer.UploadFiles.size(), 1);
  TakePdfPictures(Writer.PdfFileNAme, "List");
  const QStringList pages = PdfPages(Writer.PdfFileNAme);
  ASSERT_EQ(pages.size(), 6);
  EXPECT_TRUE(pages[1].contains("Seite 2") && pages[1].contains("Żółkiewski, Łukasz"));
  EXPECT_TRUE(pages[1].contains(QRegularExpression(R"(Herren 10 \(80\) +\(Forts\.\))")));

  for (int i = 1; i < 9; ++i)
    QFile(Folder() + QString("/list_000%1.pdf").arg(i)).open(QIODevice::WriteOnly);
  QFile::remove(Folder() + "/list_0007.pdf");
  Writer.PdfSeitenTrennen = Writer.PdfDateienTrennen = true;
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_EQ(QDir(Folder()).entryList({"list_*"}),
            QStringList({"list_0001.pdf", "list_0002.pdf", "list_0003.pdf", "list_0004.pdf", "list_0005.pdf",
                         "list_0008.pdf"})); // the last one lies behind a gap and belongs to somebody else
  ASSERT_EQ(Writer.UploadFiles.size(), 5);
  EXPECT_EQ(Writer.UploadFiles[2].IdNr, 3);
  const QString group = PdfPages(Writer.UploadFiles[2].FileName).value(0);
  EXPECT_TRUE(group.contains("Herren 30 (80)") && group.contains("Seite 1")) << group;

  Writer.PdfDateienTrennen = false;
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_EQ(QDir(Folder()).entryList({"list_*"}), QStringList("list_0008.pdf")); // nobody takes old groups for new ones
}

TEST_F(OutputTest, ALongNameLeavesRoomForTheCountBehindIt)
{
  const auto header = std::ranges::find(Writer.ZeilenListe, int(ztHeader), &TReportZeile::zTyp);
  header->Zeilentext[0] = QString(60, 'W') + "  (5/6)";
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_TRUE(PdfPages(Writer.PdfFileNAme).first().contains(QRegularExpression("WWW\\.\\.\\. +\\(5/6\\)")));
}

TEST_F(OutputTest, AFileThatCannotBeWrittenIsToldAndNotUploaded)
{
  Script.Expect("Datei konnte nicht gespeichert werden:");
  Writer.PdfFileNAme = Folder() + "/missing/list.pdf";
  EXPECT_FALSE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_TRUE(Writer.UploadFiles.isEmpty());
}

TEST_F(OutputTest, PrinterAndPdfHaveTheSamePages)
{
  UseFilePrinters(Folder("Printed"), {"Laser"});
  Writer.ORand = Writer.URand = Writer.LRand = Writer.RRand = 70;
  Writer.Kopien = 2;
  ASSERT_TRUE(TVNReportPrint(Writer, "Stadt-OL", {}, {}, false).Print());
  ASSERT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  const auto pages = [](const QString &file) { // but for the time of printing
    static const QRegularExpression clock("\\d\\d:\\d\\d(:\\d\\d)?");
    return PdfPages(file).replaceInStrings(clock, "hh:mm");
  };
  EXPECT_EQ(pages(Folder("Printed") + "/Laser_2.pdf"), pages(Writer.PdfFileNAme)); // each copy is a job

  {
    const TReadOnlyFolder refused(Folder("Printed"));
    Script.Expect("Fehler beim Zugriff auf den Drucker\n");
    EXPECT_FALSE(TVNReportPrint(Writer, "Stadt-OL", {}, {}, false).Print());
  }
  UseFilePrinters(Folder("Printed"));
  Script.Expect("Bitte installieren Sie mindestens einen Drucker!");
  EXPECT_FALSE(TVNReportPrint(Writer, "Stadt-OL", {}, {}, false).Print());
  UseFilePrinters({});
}

TEST_F(OutputTest, ATooWideListAsksBeforeAnythingIsTouched)
{
  Writer.RptLabelListe[1].Edit(0).Breite = 3000;
  Script.Expect("Trotzdem drucken?", 7);
  EXPECT_FALSE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_FALSE(QFile::exists(Writer.PdfFileNAme));
}

TEST_F(OutputTest, ALogThatGrowsDuringTheQuestionIsPrintedWhole)
{
  Writer.RptLabelListe[1].Edit(0).Breite = 3000;
  std::destroy_at(&Script); // a real box, in which time passes
  OnNextDialog([this](QWidget &box) {
    FillSampleReport(Writer, 6, 80);
    Click(Control<QWidget>(box, "btn_Yes"));
  });
  EXPECT_TRUE(TVNReportPrintPDF(Writer, "Stadt-OL", {}, {}, false).Print());
  std::construct_at(&Script);
  EXPECT_TRUE(PdfPages(Writer.PdfFileNAme).join(' ').contains("Herren 60"));
}

TEST_F(OutputTest, OneHtmlPageWithItsNavigation)
{
  Writer.TeilnReportTyp = rtKat;
  TRptZeile bad = Writer.InitRptZeile(1);
  Writer.WriteRptColumn(1, bad, "\1<script>&", fidName);
  Writer.WriteList(1, bad, 1);
  ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
  const QByteArray bytes = ReadFileBytes(Writer.HTMLFileNAme);
  const QString page = QString::fromUtf8(bytes);
  EXPECT_TRUE(bytes.startsWith("\xEF\xBB\xBF<!DOCTYPE"));
  EXPECT_EQ(page.count("<a id="), 5);
  EXPECT_TRUE(page.contains("<a href=\"#H10\">Herren 10</a>"));
  EXPECT_TRUE(page.contains("font-weight: bold;\"><nobr>&lt;script&gt;&amp;</nobr>"));
  EXPECT_EQ(page.count("<table"), page.count("</table>"));
  EXPECT_TRUE(page.contains("Żółkiewski"));
  EXPECT_TRUE(page.contains("<meta name=\"viewport\" content=\"width=")); // or a phone shows tiny letters
  KeepFile(Writer.HTMLFileNAme);

  Writer.HTMLExportUTF8 = false;
  ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
  const QByteArray ansi = ReadFileBytes(Writer.HTMLFileNAme);
  EXPECT_TRUE(ansi.contains("M\xFCller"));
  EXPECT_TRUE(ansi.contains("&#379;\xF3&#322;kiewski"));
}

TEST_F(OutputTest, HtmlGroupsAndTheirCaptions)
{
  const TRptZeile h21 = {"H21", "H21"}, h35 = {"H35", "H35"};
  const struct {
    QList<TRptZeile> Headers; // an empty one is a blank line
    int Groups;
  } cases[] = {{{h21, h21}, 1}, {{h21, h35}, 2}, {{h21, {}, h21}, 2}, {{}, 0}};
  for (const auto &c : cases) {
    Writer.ClearReport();
    for (const TRptZeile &header : c.Headers)
      header.isEmpty() ? Writer.WriteLeer() : Writer.WriteHeader(header, 1);
    Writer.WriteList(1, Writer.InitRptZeile(1), 1);
    ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
    const QString page = ReadTextFile(Writer.HTMLFileNAme);
    EXPECT_EQ(page.count("<td id=\"header\""), c.Groups);
    EXPECT_EQ(page.count(">Stnr</th>"), std::max(1, c.Groups)); // a list without groups has its captions too
  }
  Writer.HTMLSeitentrennen = true; // and nothing to separate
  Writer.TeilnReportTyp = rtKat;
  ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_EQ(Writer.UploadFiles.size(), 1);
}

TEST_F(OutputTest, NamesWithoutRoomGoOnInTheNextLine)
{
  const struct {
    int FeldId;
    QString Text, Lines;
  } cases[] = {
      {fidVerein, "OLG Bern", "OLG Bern"},
      {fidVerein, "OLG Sankt Georgen im Schwarzwald", "OLG Sankt Georgen im|Schwarzwald"},
      {fidVerein, "\1OLG Sankt Georgen im Schwarzwald", "\1OLG Sankt Georgen im|\1Schwarzwald"},
      {fidVerein, "Baar-Orientierungslaufgemeinschaften", "Baar-|Orientierungslaufgemeinschaf|ten"},
      {fidName, "Eulen: Anna Berger / Otto Moser / Eva Lang", "Eulen: Anna Berger /|Otto Moser / Eva Lang"},
      {fidName, "Sebastian Baumayer-Kohlhaase / Eva Lang", "Sebastian|Baumayer-Kohlhaase /|Eva Lang"},
      {fidName, "Die schnellen Schwarzenbacher: Eva Lang", "Die schnellen|Schwarzenbacher: Eva Lang"},
  };
  TRptLabelListe &columns = Writer.RptLabelListe[1];
  for (const auto &[feldId, text, lines] : cases) {
    Writer.ZeilenListe.clear();
    TZeile(Writer, 1).Set(feldId, text).Write(7);
    QStringList written;
    for (const TReportZeile &line : std::as_const(Writer.ZeilenListe))
      written += columns.GetRptColumnText(line.Zeilentext, feldId);
    EXPECT_EQ(written.join('|'), lines);
    EXPECT_EQ(Writer.CountzTypRecords(ztList + 1), 1);
  }

  Writer.ZeilenListe.clear();
  for (const char *verein : {"Berg", "OLG Sankt Georgen im Schwarzwald", "Tal"})
    TZeile(Writer, 1).Set(fidVerein, verein).Write(7);
  for (const auto &[withColour, rows] : {std::pair(false, "<tr> <tr id=ev> <tr id=ev> <tr>"),
                                         {true, "<tr id=fix> <tr id=fix> <tr id=fix> <tr id=fix>"}}) {
    Writer.HTMLColorZeile[1] = withColour;
    ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
    const QString body = ReadTextFile(Writer.HTMLFileNAme).section("<tbody>", 1).section("</tbody>", 0, 0);
    QStringList found;
    for (const QRegularExpressionMatch &row : QRegularExpression("<tr[^>]*>").globalMatch(body))
      found += row.captured();
    EXPECT_EQ(found.join(' '), rows);
  }

  columns.Edit(columns.GetRptColumnIndex(fidVerein)).Font = TFont{"ARIAL", 7}; // has more room on a page, too
  ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_TRUE(ReadTextFile(Writer.HTMLFileNAme).contains("#c12 { font-size: 7.8pt; }"));

  Writer.ZeilenListe.clear();
  columns.Edit(columns.GetRptColumnIndex(fidVerein)).Breite = 100; // the user wants to see the beginning
  TZeile(Writer, 1).Set(fidVerein, "OLG Sankt Georgen").Write(7);
  EXPECT_EQ(Writer.ZeilenListe.size(), 1);
}

TEST_F(OutputTest, AHtmlPageForAnEMailStandsAlone)
{
  Writer.TeilnReportTyp = rtClub;
  Writer.HTMLSeitentrennen = Writer.HTMLCSSinSeiten = true;
  ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_FALSE(ReadTextFile(Writer.UploadFiles[0].FileName).contains("href"));
}

TEST_F(OutputTest, AHtmlPageForEachGroup)
{
  Writer.HTMLSeitentrennen = true;
  for (const int kind : {int(rtPlain), int(rtKat)}) {
    Writer.TeilnReportTyp = kind;
    ASSERT_TRUE(TVNReportHTML(Writer, "Stadt-OL", {}, {}, false).Print());
    for (const TUploadFile &file : Writer.UploadFiles)
      KeepFile(file.FileName);
    ASSERT_EQ(Writer.UploadFiles.size(), 7); // five groups, the main page, the style sheet
    EXPECT_EQ(Writer.UploadFiles[1].IdNr, 2);
    const QString group = ReadTextFile(Writer.UploadFiles[1].FileName), main = ReadTextFile(Writer.HTMLFileNAme);
    EXPECT_TRUE(group.contains("Herren 20 (80)") && !group.contains("Herren 30 (80)"));
    EXPECT_TRUE((kind == rtPlain ? main : group).contains("<a href=\"list_0003.html\">Herren 30"));
    EXPECT_TRUE(
        (kind == rtPlain ? group : main).contains(kind == rtPlain ? "Zurueck zur Hauptseite" : "URL=list_0001.html"));
    EXPECT_TRUE(ReadTextFile(Folder() + "/list.css").contains("#c13 { font-weight: bold; text-align: right; }"));
  }
}

TEST_F(OutputTest, Text)
{
  Writer.RptLabelListe[1].Edit(2).ShowField = false;
  Writer.WriteLog("\2Summe");
  ASSERT_TRUE(TVNReportTxt(Writer, "Stadt-OL", {}, {}, false).Print());
  KeepFile(Writer.TXTFilename);
  const QStringList lines = ReadTextFile(Writer.TXTFilename).split("\r\n");
  EXPECT_EQ(lines[2], "Startliste nach Kategorien");
  EXPECT_EQ(lines[5], "  Stnr Name                             Zeit         P1         P2         P3 ");
  EXPECT_EQ(lines[10], "     1 Zólkiewski, Lukasz            1:01:07       3:01       6:01       9:01 ");
  EXPECT_EQ(lines.value(lines.size() - 2), "Summe ");

  Writer.TxtInsertTabs = true;
  Writer.PublishUniqueFileNames = true;
  for (TReportZeile &line : Writer.ZeilenListe)
    line.Zeilentext.replaceInStrings(", ", ",\r\n"); // came with an import
  ASSERT_TRUE(TVNReportTxt(Writer, "Stadt-OL", {}, {}, false).Print());
  EXPECT_NE(Writer.UploadFiles[0].FileName, Writer.TXTFilename);
  EXPECT_TRUE(ReadTextFile(Writer.TXTFilename).contains("Stnr Name")); // the file of before is left alone
  EXPECT_EQ(ReadTextFile(Writer.UploadFiles[0].FileName).split("\r\n")[10],
            "\t1 \tZólkiewski, Lukasz \t1:01:07 \t3:01 \t6:01 \t9:01 ");
}
