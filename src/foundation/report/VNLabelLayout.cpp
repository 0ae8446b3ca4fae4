/*
 * Reads and writes the layouts of label sheets and computes the size of a label from paper,
 * margins, rows and columns. ReadFromFile checks the file, chooses the layout and leaves the rest
 * to ReadLayout, which CopyFrom uses as well. The key methods list the settings once for both
 * directions, and the Save methods each write a part of them through TLayoutFile::Save. Section
 * names carry aktLAyoutId, so it has to be right before anything is read or written.
 */
#include "foundation/report/VNLabelLayout.h"
#include "foundation/report/IniGroup.h"
#include "foundation/settings/AppCfg.h"

#include <QFile>
#include <cmath>

static const TLayoutKind LabelKind = {".vnlbl",   "L0_FieldList", {"Printer", "PDF", "FieldList", "Pictures"},
                                      "20100000", "20100000",     "Neues Etikett"};

TVNLabelLayout::TVNLabelLayout(QWidget *reportForm)
    : TLayoutFile(reportForm, LabelKind)
{
  // ReportIdStr is still empty here, so until SetReportId gives a number there is no file, and
  // reading just clears the fields.
  ReportId = -1;
}

void TVNLabelLayout::InsertFeldDef(const MLText &name, int feldId)
{
  DefListe.append({name, feldId});
}

void TVNLabelLayout::InsertCommonFeldDef()
{
  InsertFeldDef("Wettkampfbezeichnung", fidWettkampf);
  InsertFeldDef("Text", fidText);
  InsertFeldDef("Linie", fidLinie);
}

// --- the sheet

void TVNLabelLayout::CalcLabelSize()
{
  CalcLabelSize(SelectPrinter(), ORandMM, URandMM, LRandMM, RRandMM);
}

// Margins count from the edge of the paper: only what lies beyond the border that the printer cannot reach remains.
void TVNLabelLayout::CalcLabelSize(const TPrinterInfo &sheet, double oben, double unten, double links, double rechts)
{
  HorzFaktor = VertFaktor = TPrinterInfo::DotsPerMM;
  const auto beyond = [](double mm, int border) {
    // If a margin comes to 50 dots and the printer's border is 30, 20 remain; a margin of 20 gives
    // 0, since the border is already wider.
    return std::max(0, int(std::lrint(mm * TPrinterInfo::DotsPerMM)) - border);
  };
  LRand = beyond(links, sheet.OffsetX());
  ORand = beyond(oben, sheet.OffsetY());
  // The right border is what the sheet has left after the printable width and the left offset; the
  // lower one is found the same way.
  RRand = beyond(rechts, sheet.SheetWidth() - sheet.PrintableWidth() - sheet.OffsetX());
  URand = beyond(unten, sheet.SheetHeight() - sheet.PrintableHeight() - sheet.OffsetY());
  DruckBreite = sheet.PrintableWidth() - LRand - RRand;
  Druckhoehe = sheet.PrintableHeight() - ORand - URand;
  // Neither count may be 0 here; SheetKeys gives both a range from 1 to 99.
  LabelBreite = DruckBreite / AnzSpalten;
  LabelHoehe = Druckhoehe / AnzReihen;
}

// --- the layout file

void TVNLabelLayout::SheetKeys(TIniGroup &group)
{
  group.Number("Rows", AnzReihen, 1, 1, 99);
  group.Number("Cols", AnzSpalten, 1, 1, 99);
}

void TVNLabelLayout::MarginKeys(TIniGroup &group)
{
  group.Number("LR", LRandMM, 0, 0, 999);
  group.Number("OR", ORandMM, 0, 0, 999);
  group.Number("RR", RRandMM, 0, 0, 999);
  group.Number("UR", URandMM, 0, 0, 999);
}

// Each job reads its layout, and at the finish each runner is a job: the same lines are not taken apart again.
static TLabelFeldListe ReadFields(const TIniFile &ini, const QString &section)
{
  static QStringList lastLines;
  static TLabelFeldListe fields;
  QStringList lines;
  for (const QString &key : ini.Keys(section))
    lines += ini.ReadString(section, key);
  // The exchange stores the new lines and hands back the former ones for the comparison, so only
  // the last list read is remembered. Lines that cannot be parsed are missing from the result.
  if (std::exchange(lastLines, lines) == lines)
    return fields;
  fields.clear();
  for (const QString &line : std::as_const(lines))
    if (TLabelFeld feld; feld.ReadFromIniString(line))
      fields.append(feld);
  return fields;
}

bool TVNLabelLayout::ReadFromFile(const QString &fileName, int layoutId, bool autoreset)
{
  const QString name = fileName.isEmpty() ? GetLayoutFileName() : fileName;
  if (name.isEmpty()) {
    FeldListe.clear();
    return true;
  }
  // FileOK tells the two kinds of failure apart: false means there is no file, true together with
  // a false return means that its content did not fit.
  FileOK = QFile::exists(name);
  if (!FileOK)
    return false;
  TIniFile ini(name);
  if (!ini.HasSection("LayoutNames") || !ini.HasSection(Kind.FirstSection))
    return false;
  // A file without a version entry passes as V120.
  Version = ini.ReadString("General", "Ver", "V120");
  RelDatum = ini.ReadString("General", "RelDate", Kind.OldestDate);
  if (!CheckVersion())
    return false;
  // A negative number asks for the layout that SaveGeneralSettings stored last.
  if (layoutId < 0)
    layoutId = std::max(0, ini.ReadInteger("General", "LayoutId", 0));
  // This sets aktLAyoutId, from which ReadLayout makes its section names. A failure up to here
  // leaves the fields and pictures untouched.
  if (!ReadLayoutName(ini, layoutId, autoreset))
    return false;
  ReadLayout(ini);
  return true;
}

void TVNLabelLayout::ReadLayout(TIniFile &ini)
{
  TIniGroup files(ini, "Files", false), pdf(ini, Section("PDF"), false), printer(ini, Section("Printer"), false);
  PdfFileKeys(files);
  PdfPageKeys(pdf);
  // Three key lists share the one printer section, so their key names must differ.
  PrinterKeys(printer);
  SheetKeys(printer);
  MarginKeys(printer);
  PdfHost = ReadWebServer(ini, "Web", "PdfWebServer");
  FeldListe = ReadFields(ini, Section("FieldList"));
  ReadPictures(ini);
}

void TVNLabelLayout::CopyFrom(TVNLabelLayout &layout)
{
  // The copy runs through an ini file in memory, by the same methods that save and load.
  // WriteLayout leaves out the "Files" section, so it is written separately.
  TIniFile ini({});
  TIniGroup files(ini, "Files", true);
  layout.PdfFileKeys(files);
  layout.WriteLayout(ini);
  ini.KeepAsRead(); // there is no file to save
  // The sections were written under the other layout's number and are found only with that number.
  aktLAyoutId = layout.aktLAyoutId;
  ReadLayout(ini);
}

// From top to bottom, then from left to right.
template <class TItem> static QList<TItem> SortedByPlace(QList<TItem> items)
{
  std::stable_sort(items.begin(), items.end(), [](const TItem &a, const TItem &b) {
    // Comparing pairs looks at XPos only when YPos is equal; items at the same place keep their
    // order.
    return std::pair(a.YPos, a.XPos) < std::pair(b.YPos, b.XPos);
  });
  return items;
}

void TVNLabelLayout::WriteFields(TIniFile &ini)
{
  const QString section = Section("FieldList");
  // A field removed since the last save would otherwise stay in the file under its old number.
  ini.EraseSection(section);
  const TLabelFeldListe fields = SortedByPlace(FeldListe);
  for (int i = 0; i < fields.size(); ++i)
    ini.WriteString(section, "Field" + QString::number(i), fields[i].WritetoIniString());
  WritePictures(ini, SortedByPlace(GrafikListe));
  // SaveLAyoutSettings does not call WritePrinter, so the font is stored here. In WriteLayout the
  // section is erased afterwards, but PrinterKeys writes the font again.
  ini.WriteString(Section("Printer"), "DefaultFont", FontToStr(DefaultFont));
}

void TVNLabelLayout::WritePrinter(TIniFile &ini)
{
  ini.EraseSection(Section("Printer"));
  TIniGroup group(ini, Section("Printer"), true);
  SheetKeys(group);
  PrinterKeys(group);
  MarginKeys(group);
}

void TVNLabelLayout::WriteLayout(TIniFile &ini)
{
  WriteLayoutName(ini);
  WriteFields(ini);
  WritePrinter(ini);
  TIniGroup pdf(ini, Section("PDF"), true);
  PdfPageKeys(pdf);
}

static QString GetTitle(const QWidget *form)
{
  return form ? form->windowTitle() : QString();
}

bool TVNLabelLayout::SaveGeneralSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    ini.WriteString("General", "Title", GetTitle(ReportForm));
    ini.WriteString("General", "Ver", Version);
    // ReadFromFile takes this number when it is called without one.
    ini.WriteInteger("General", "LayoutId", aktLAyoutId);
  });
}

bool TVNLabelLayout::SavePrinterSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    ini.WriteString("General", "Title", GetTitle(ReportForm));
    WritePrinter(ini);
  });
}

bool TVNLabelLayout::SaveLAyoutSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    WriteLayoutName(ini);
    WriteFields(ini);
    TIniGroup pdf(ini, Section("PDF"), true);
    PdfPageKeys(pdf);
  });
}

bool TVNLabelLayout::SavePdfSettings(const QString &fileName)
{
  return Save(fileName, [&](TIniFile &ini) {
    TIniGroup files(ini, "Files", true), pdf(ini, Section("PDF"), true), printer(ini, Section("Printer"), true);
    PdfFileKeys(files);
    // Without web output the server entry in the file stays as it is.
    if (PdfToWeb)
      WriteWebServer(ini, "Web", "PdfWebServer", PdfHost);
    PdfPageKeys(pdf);
    // The printer section is not erased here, so the printer and margin keys in it are kept while
    // rows and columns are updated.
    SheetKeys(printer);
  });
}
