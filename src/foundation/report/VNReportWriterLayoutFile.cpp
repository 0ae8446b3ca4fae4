// How the report writer reads and saves its layouts.

#include "foundation/report/IniGroup.h"
#include "foundation/report/VNReportWriter.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "platform/files/Paths.h"

#include <QFile>

// --- reading

static void ReadColumns(const TIniFile &ini, const QString &section, TRptLabelListe &columns)
{
  // Name and SerCol are read before the columns; a missing entry leaves them empty, since no
  // default is given.
  columns.Name = ini.ReadString(section, "Name");
  columns.SerienSpalten = ini.ReadString(section, "SerCol");
  // The order of the keys in the section decides the order of the columns; the number behind
  // "Column" is not evaluated. An entry that is empty or cannot be parsed is passed over, and the
  // ones after it move up by one place.
  for (const QString &key : ini.Keys(section)) {
    if (!key.startsWith("Column", Qt::CaseInsensitive))
      continue;
    const QString value = ini.ReadString(section, key);
    if (TRptLabel column; !value.isEmpty() && column.ReadFromIniString(value))
      columns.Add(column);
  }
  // Has to come after the loop, when the series text and the whole list of columns are there.
  columns.ApplySerienSpalten();
}

// Returns false as long as file, version or layout name do not fit, and up to that point the
// columns of the report are untouched. Fenstername, Version, RelDatum and the zoom may have
// changed by then, so a false result does not mean that nothing happened.
bool TVNReportWriter::ReadFromFile(const QString &fileName, int layoutId, bool autoreset)
{
  const QString name = fileName.isEmpty() ? GetLayoutFileName() : fileName;
  // Says only that the file exists; it is set before the content has been looked at.
  FileOK = QFile::exists(name);
  if (!FileOK)
    return false;
  TIniFile ini(name);
  if (!ini.HasSection("LayoutNames"))
    return false;
  Fenstername = ReportForm ? ReportForm->objectName() : QString();
  Version = ini.ReadString("General", "Ver", "V120");
  if (!CheckVersion())
    return false;
  // Compared as texts, "00000000" sorts before and "99999999" after the other eight-digit values.
  // The first stands for a missing date, the second for a file without the section of this kind.
  RelDatum = ini.HasSection(Kind.FirstSection) ? ini.ReadString("General", "RelDate", "00000000") : "99999999";
  TIniGroup general(ini, "General", false);
  // A negative number asks for the layout that SaveGeneralSettings noted as LayoutId. Only then is
  // the zoom taken from the file too; a caller that names a layout keeps the zoom it has.
  if (layoutId < 0) {
    general.Number("Zoom", ZoomFaktor, 75, 10, 500);
    general.Number("LayoutId", layoutId, 0, 0);
  }
  if (!ReadLayoutName(ini, layoutId, autoreset))
    return false;

  // The last argument gives the direction: false reads, true writes. The same key functions serve
  // both ways, so a new key is added in one place and cannot differ between loading and saving.
  TIniGroup files(ini, "Files", false), pdf(ini, Section("PDF"), false), printer(ini, Section("Printer"), false);
  PdfFileKeys(files);
  ExportKeys(files, true);
  PublishKeys(files, true);
  PdfPageKeys(pdf);
  PrinterKeys(printer);
  PrinterPageKeys(printer);
  PdfHost = ReadWebServer(ini, "Web", "PdfWebServer");
  ExportHost = ReadWebServer(ini, "Web", "ExportWebServer");
  PublishHost = ReadWebServer(ini, "Web", "PublishWebServer");
  EMailBetreff = ini.ReadString("Web", "EMailSubject");
  EMailtext = ReadIniList(ini, "EMailText");

  // The lines already in the report hold their cells in the order of the old columns. The copy
  // must be taken before the layout is cleared, because FollowColumns needs old and new columns
  // together.
  const auto before = RptLabelListe;
  ClearReportLayout();
  ReadColumns(ini, Section("Header"), HeaderLabelListe);
  // The sections are called Line1 to Line5 within the layout. One that is missing leaves its
  // definition empty and without captions, which is how WriteAllColumns stores an empty
  // definition.
  for (int aznr = 1; aznr <= 5; ++aznr) {
    const QString section = Section("Line") + QString::number(aznr);
    RptLabelListe[aznr].HeaderAusgeben = ini.ReadBool(section, "ShowHeader", false);
    ReadColumns(ini, section, RptLabelListe[aznr]);
  }
  ReadPictures(ini);
  FollowColumns(before);
  // Comes last, as the pixel positions and widths are worked out from the new columns and the zoom
  // just read.
  CalcSizes();
  return true;
}

void TVNReportWriter::PrinterPageKeys(TIniGroup &group)
{
  group.Flag("SP", SeitenTrennen);
  group.Number("Copies", Kopien, 1, 1);
  group.Number("LR", LRand, 0);
  group.Number("OR", ORand, 0);
  group.Number("RR", RRand, 0);
  group.Number("UR", URand, 0);
}

// All file names are read, but only the one in use is written: the others go on following the last folder used.
void TVNReportWriter::ExportKeys(TIniGroup &files, bool all)
{
  // The type is handled first, so that on reading, the conditions below already see the value from
  // the file. XML and XML3 share one file name: saving with XML3 writes the XML key and leaves CSV
  // and PressExport alone.
  const QString &folder = AppCfg->LastExportVerz;
  files.Number("ExportType", ExportTyp, TExportTyp::CSV, 0, 3);
  files.Flag("ExportToWeb", ExportToWeb);
  files.Flag("ExportUniqueFileNames", ExportUniqueFileNames);
  files.Flag("ExportToDLL", ExportToDLL);
  if (all || ExportTyp == TExportTyp::CSV)
    files.Text("CSV", CSVFilename, folder);
  if (all || ExportTyp == TExportTyp::XML || ExportTyp == TExportTyp::XML3)
    files.Text("XML", XMLFilename, folder);
  if (all || ExportTyp == TExportTyp::prtxt)
    files.Text("PressExport", PresseExportFilename, folder);
}

void TVNReportWriter::PublishKeys(TIniGroup &files, bool all)
{
  // Type first, as in ExportKeys. HTML and PDF go through the same branch and share the file name
  // under "HTML"; the tab option belongs to text output alone.
  const QString &folder = AppCfg->LastPublishVerz;
  files.Number("PublishType", PublishTyp, TPublishTyp::HTML, 0, 2);
  files.Flag("PublishToWeb", PublishToWeb);
  files.Flag("PublishUniqueFileNames", PublishUniqueFileNames);
  if (all || PublishTyp == TPublishTyp::TXT) {
    files.Flag("TxtTab", TxtInsertTabs);
    files.Text("TXT", TXTFilename, folder);
  }
  if (all || PublishTyp != TPublishTyp::TXT) {
    files.Flag("HTMLSepP", HTMLSeitentrennen);
    files.Text("HTML", HTMLFileNAme, folder);
  }
}

// --- saving

bool TVNReportWriter::SaveGeneralSettings(const QString &fileName)
{
  Fenstername = ReportForm ? ReportForm->objectName() : QString();
  return Save(fileName, [&](TIniFile &ini) {
    ini.WriteString("General", "Name", Fenstername);
    ini.WriteString("General", "Title", ReportForm ? ReportForm->windowTitle() : QString());
    ini.WriteString("General", "Ver", Version);
    ini.WriteInteger("General", "Zoom", ZoomFaktor);
    ini.WriteInteger("General", "LayoutId", aktLAyoutId);
  });
}

void TVNReportWriter::WritePrinter(TIniFile &ini)
{
  // Erased first, so that keys which are no longer written do not survive from an earlier save.
  ini.EraseSection(Section("Printer"));
  TIniGroup group(ini, Section("Printer"), true);
  PrinterKeys(group);
  PrinterPageKeys(group);
}

void TVNReportWriter::WritePdfPage(TIniFile &ini)
{
  TIniGroup group(ini, Section("PDF"), true);
  PdfPageKeys(group);
}

static void WriteColumns(TIniFile &ini, const QString &section, const TRptLabelListe &columns)
{
  ini.WriteString(section, "Name", columns.Name);
  ini.WriteString(section, "SerCol", columns.SerienSpalten);
  // Numbers run from 0 without gaps. The caller must have erased the section: after a change from
  // 8 to 5 columns, Column5 to Column7 would otherwise remain and ReadColumns would add them
  // again.
  for (int i = 0; i < columns.Count(); ++i)
    ini.WriteString(section, "Column" + QString::number(i), columns[i].WritetoIniString());
}

void TVNReportWriter::WriteAllColumns(TIniFile &ini)
{
  ini.EraseSection(Section("Header"));
  WriteColumns(ini, Section("Header"), HeaderLabelListe);
  for (int aznr = 1; aznr <= 5; ++aznr) {
    const QString section = Section("Line") + QString::number(aznr);
    ini.EraseSection(section);
    // The section is already gone here, so an emptied definition also disappears from the file.
    // The header section, in contrast, is written even without columns.
    if (RptLabelListe[aznr].IsEmpty())
      continue;
    ini.WriteBool(section, "ShowHeader", RptLabelListe[aznr].HeaderAusgeben);
    WriteColumns(ini, section, RptLabelListe[aznr]);
  }
  WritePictures(ini, GrafikListe);
}

void TVNReportWriter::WriteLayout(TIniFile &ini)
{
  WriteLayoutName(ini);
  WriteAllColumns(ini);
  WritePrinter(ini);
  WritePdfPage(ini);
}

bool TVNReportWriter::SavePrinterSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) { WritePrinter(ini); });
}

// With doOverrideName false the name stored for the layout stays as it is. The printer section is
// not written here, unlike in WriteLayout, so changed margins or copies need SavePrinterSettings.
bool TVNReportWriter::SaveLAyoutSettings(const QString &fileName, bool doOverrideName)
{
  return Save(fileName, [&](TIniFile &ini) {
    if (doOverrideName)
      WriteLayoutName(ini);
    WriteAllColumns(ini);
    WritePdfPage(ini);
  });
}

bool TVNReportWriter::SavePdfSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    TIniGroup files(ini, "Files", true);
    PdfFileKeys(files);
    // Without an upload the server is not written, and an entry made earlier is left alone. Export
    // and publishing do the same with their own servers.
    if (PdfToWeb)
      WriteWebServer(ini, "Web", "PdfWebServer", PdfHost);
    WritePdfPage(ini);
  });
}

bool TVNReportWriter::SaveExportSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    TIniGroup files(ini, "Files", true);
    ExportKeys(files, false);
    if (ExportToWeb)
      WriteWebServer(ini, "Web", "ExportWebServer", ExportHost);
  });
}

bool TVNReportWriter::SavePublishSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    TIniGroup files(ini, "Files", true);
    PublishKeys(files, false);
    if (PublishToWeb)
      WriteWebServer(ini, "Web", "PublishWebServer", PublishHost);
  });
}

bool TVNReportWriter::SaveEMailSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    ini.WriteString("Web", "EMailSubject", EMailBetreff);
    WriteIniList(ini, "EMailText", EMailtext);
  });
}
