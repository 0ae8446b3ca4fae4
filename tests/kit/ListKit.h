#pragma once
// Lists as the user sees them:
//
//     const auto list = OpenList("TTolvaRptErgBahnenForm", 5500013); // built, with all rows selected
//     EXPECT_EQ(ListText(list, {fidPlatz, fidName}), "1 Anna Berger\n2 Otto Moser");
//     EXPECT_EQ(ListText(list, {fidBahn}, TZeile::Kopf), "Lang  (2)");
//     const QString csv = ReadTextFile(WriteOutput(list, TOutput::CSV, Folder("Out")));

#include "kit/PdfKit.h"
#include "kit/WindowKit.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "reports/list/BaseReportForm.h"

#include <QDir>
#include <QScopedValueRollback>

inline QPointer<TBaseReportForm> OpenList(const QString &className, int reportId = 0)
{
  return qobject_cast<TBaseReportForm *>(OpenWindow(className, reportId));
}

// The list of an import begins with this question.
inline void ExpectImport(TMessageScript &script, const QString &className, int answer = 6)
{
  static const QRegularExpression imports("^T.*Rpt.*(Import|Download).*Form$");
  if (imports.match(className).hasMatch())
    script.Expect(MLTranslate("Dieser Import koennte durch Fehler in der Import-Datei Ihre Daten beschaedigen.\\\\n"
                              "Wissen Sie genau, was Sie tun?"),
                  answer);
}

// Windows that need another station find the simulated one, which reads cards, and say so.
inline void ExpectLesestation(TMessageScript &script, const QString &className)
{
  if (className == "TZRSpMonOnlineClientForm" || className.startsWith("TZRZielZeitnahmePC") ||
      className.startsWith("TZRZielZeitnahmeSI") || className.startsWith("TZRZielZeitnahmeEmit"))
    script.Expect(MLTranslate("Lesestationen sind hier nicht erlaubt."));
  else if (className == "TZRSpMonOnlineClientEmitForm")
    script.Expect(MLTranslate("Der Wettkampf hat ein anderes Chip-System"));
  if (className.startsWith("TZRZielZeitnahmeEmit"))
    script.Expect(MLTranslate("Fuer Stempel und Zeitnahme muessen unterschiedliche Geraete verwendet werden!"));
}

// An online monitor and the timing ask before they are closed.
inline void ExpectClosing(TMessageScript &script, const QString &className)
{
  if (className.startsWith("TZRSpMonOnline"))
    script.Expect(MLTranslate("Wollen Sie wirklich den Online-Monitor schliessen?"), 6);
  static const QRegularExpression zeitnahme("^TZRZielZeitnahme(PCUhr|SI|Emit)Form$");
  if (className.contains(zeitnahme))
    script.Expect(MLTranslate("Wollen Sie wirklich die Zeitnahme beenden?"), 6);
  if (className == "TZRRptOResultsUploadPunchesForm")
    script.Expect(MLTranslate("Wollen Sie wirklich das Fenster schliessen?"), 6);
}

// These fields, shown or hidden, of all lines of one definition: blanks between the fields that hold a text, a line
// break between the lines. Of a series all members.
inline QString ListText(const TBaseReportForm *list, const QList<int> &feldIds, int aznr = 1)
{
  const TRptLabelListe &columns = list->ReportWriter.RptLabelListe[aznr];
  QStringList lines;
  for (const TReportZeile &line : list->ReportWriter.ZeilenListe) {
    if (line.zTyp != (aznr == TZeile::Kopf ? ztHeader : ztList + aznr))
      continue;
    QStringList cells;
    for (const int feldId : feldIds)
      for (int i = 0; i < columns.Count(); ++i)
        if (columns[i].FeldId == feldId && !line.Zeilentext.value(i).isEmpty())
          cells += line.Zeilentext[i];
    lines += cells.join(' ');
  }
  return lines.join('\n');
}

inline QString LogText(const TBaseReportForm *list)
{
  QStringList lines;
  for (const TReportZeile &line : list->ReportWriter.ZeilenListe)
    if (line.zTyp == ztLog)
      lines += line.Text();
  return lines.join('\n');
}

// One letter for each line: H header, 1 to 5, L log, _ blank, - rule, F page break, ? conditional one.
inline QString ListShape(const TBaseReportForm *list)
{
  QString shape;
  for (const TReportZeile &line : list->ReportWriter.ZeilenListe)
    shape += line.IsList() ? QChar('0' + line.AZNr()) : QChar(" HL_-F?R"[line.zTyp]);
  return shape;
}

// Chooses these keys in the selection and builds the list again.
inline void SelectAndRefresh(TBaseReportForm *list, const QString &keys)
{
  list->spAuswahl->SetSelections(keys); // "1;3"
  Click(list->miRefresh);
}

enum class TOutput { Print, Pdf, Labels, LabelPdf, HTML, Text, CSV, XML };

// The file of an output that runs without its dialog; empty when it failed. Printers write into the folder.
inline QString WriteOutput(TBaseReportForm *list, TOutput output, const QString &folder)
{
  constexpr std::pair<TAusgabeArt, const char *> kinds[] = {
      {agDrucker, "_job.pdf"}, {agPdf, ".pdf"},     {agLabel, "_labeljob.pdf"}, {agLabelPdf, "_labels.pdf"},
      {agPublish, ".html"},    {agPublish, ".txt"}, {agExport, ".csv"},         {agExport, ".xml"}};
  const auto [art, extension] = kinds[int(output)];
  TVNReportWriter &writer = list->ReportWriter;
  const QString name = JoinPath(folder, QFileInfo(writer.GetLayoutFileName()).baseName() + extension);
  writer.PdfFileNAme = writer.HTMLFileNAme = writer.TXTFilename = writer.CSVFilename = writer.XMLFilename = name;
  writer.PresseExportFilename = name; // what a press list exports
  writer.PublishTyp = output == TOutput::Text ? TPublishTyp::TXT : TPublishTyp::HTML;
  writer.ExportTyp = output == TOutput::XML ? TExportTyp::XML3 : TExportTyp::CSV;
  if (output == TOutput::LabelPdf) {
    list->LabelLayout.PdfFileNAme = name;
    list->LabelLayout.SavePdfSettings();
  }
  UseFilePrinters(folder, {"Test"});
  const QScopedValueRollback<bool> noDialog(list->Ausgabe[art].ShowDialog, false);
  if (!list->RunOutput(art))
    return {};
  for (const QFileInfo &job : QDir(folder).entryInfoList({"Test_*.pdf"})) {
    QFile::remove(name);
    QFile::rename(job.filePath(), name);
  }
  return name;
}

// What the schema of IOF XML 3.0 has against the file; empty when it is valid.
inline QString IOFSchemaErrors(const QString &fileName)
{
  QProcess xmllint;
  xmllint.start("xmllint", {"--noout", "--nonet", "--schema", JoinPath(SourceFolder(), "tests/kit/IOF.xsd"), fileName});
  if (!xmllint.waitForFinished(-1))
    return "xmllint did not run";
  return xmllint.exitCode() == 0 ? QString() : QString::fromUtf8(xmllint.readAllStandardError()).left(2000);
}

// Of the window and of its pages; the PDF file goes into the folder.
inline void TakeListPictures(TBaseReportForm *list, const QString &name, const QString &folder)
{
  TakePicture(*list, name);
  TakePdfPictures(WriteOutput(list, TOutput::Pdf, folder), name + "_page");
}
