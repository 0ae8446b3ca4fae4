/*
 * Tells which printers, papers and bins there are and sends finished PDFs to them. SelectPrinter
 * turns a wish into a complete TPrinterInfo, which SendToPrinter takes. What real printers
 * answered stays in KnownPrinters for a while; options set by the caller stay in ChosenOptions and
 * go along with the jobs. Once UseFilePrinters got a folder, printers are mere names whose jobs
 * become files there, and the system's printers are not asked.
 */
#include "platform/canvas/Printers.h"
#include "platform/canvas/PrintSpool.h"

#include <QDir>
#include <QElapsedTimer>
#include <QPageSize>
#include <QPrinter>
#include <QPrinterInfo>
#include <cmath>

// --- the sheet in dots

static int ToDots(double mm)
{
  return int(std::lrint(mm * TPrinterInfo::DotsPerMM));
}

int TPrinterInfo::SheetWidth() const
{
  return ToDots(SheetMM.width());
}

int TPrinterInfo::SheetHeight() const
{
  return ToDots(SheetMM.height());
}

int TPrinterInfo::OffsetX() const
{
  return ToDots(BorderMM.left());
}

int TPrinterInfo::OffsetY() const
{
  return ToDots(BorderMM.top());
}

int TPrinterInfo::PrintableWidth() const
{
  // The parts are rounded first and then subtracted, so that both borders and the printable width
  // add up exactly to the sheet.
  return SheetWidth() - OffsetX() - ToDots(BorderMM.right());
}

int TPrinterInfo::PrintableHeight() const
{
  return SheetHeight() - OffsetY() - ToDots(BorderMM.bottom());
}

int TPrinterInfo::PrintableWidthMM() const
{
  return int(std::lrint(PrintableWidth() / DotsPerMM));
}

int TPrinterInfo::PrintableHeightMM() const
{
  return int(std::lrint(PrintableHeight() / DotsPerMM));
}

// --- printers that write files

static struct {
  bool Active = false;
  QString Folder;
  QStringList Names;
  int Jobs = 0;
} FilePrinters;

void UseFilePrinters(const QString &folder, const QStringList &names)
{
  // An empty folder turns file printers off. The job numbers start again.
  FilePrinters = {!folder.isEmpty(), folder, names, 0};
}

// --- papers

// Sizes that have no number of their own get one made of their name.
static int GetPaperNumber(const QPageSize &size)
{
  const QByteArray key = size.key().toUtf8();
  // A4 has the Windows number 9; made numbers start at 0x10000, above all of those.
  return size.id() != QPageSize::Custom && size.windowsId() > 0 ? size.windowsId() : 0x10000 + qChecksum(key);
}

static QList<QPageSize> GetPageSizes(const QString &printerName)
{
  if (FilePrinters.Active) {
    if (!FilePrinters.Names.contains(printerName))
      return {};
    return {QPageSize(QPageSize::A4), QPageSize(QPageSize::A5), QPageSize(QPageSize::A3), QPageSize(QPageSize::Letter)};
  }
  return QPrinterInfo::printerInfo(printerName).supportedPageSizes();
}

static QPageSize FindPageSize(const QString &printerName, int paper)
{
  for (const QPageSize &size : GetPageSizes(printerName))
    if (GetPaperNumber(size) == paper)
      return size;
  // The printer does not offer this number: take the standard size that has it on Windows, or A4
  // if there is none.
  const QPageSize::PageSizeId id = QPageSize::id(paper);
  return QPageSize(id == QPageSize::Custom ? QPageSize::A4 : id);
}

QList<TscPaperInfo> GetPaperList(const QString &printerName)
{
  QList<TscPaperInfo> papers;
  for (const QPageSize &size : GetPageSizes(printerName)) {
    const int number = GetPaperNumber(size);
    // Variants such as "borderless" share the number of the paper, which stands before them.
    const bool isKnown = std::any_of(papers.begin(), papers.end(), [&](const auto &p) { return p.FDMPaper == number; });
    // Sizes are in tenths of a millimetre: A4 is 2100 by 2970.
    if (!size.name().isEmpty() && !isKnown)
      papers.append({number, size.name(), (size.size(QPageSize::Millimeter) * 10).toSize()});
  }
  return papers;
}

// --- printers

QStringList PrinterNames()
{
  return FilePrinters.Active ? FilePrinters.Names : QPrinterInfo::availablePrinterNames();
}

// Looks for all printers, also those on the network, only when the named one is not there.
static QString FindPrinter(const QString &name)
{
  if (!FilePrinters.Active && !name.isEmpty() && !QPrinterInfo::printerInfo(name).isNull())
    return name;
  const QStringList names = PrinterNames();
  if (names.contains(name) || names.isEmpty())
    return names.isEmpty() ? QString() : name;
  // A name that is not there gives way to the system's default printer or else to the first one.
  // The result is empty only without any printer.
  const QString standard = FilePrinters.Active ? QString() : QPrinterInfo::defaultPrinterName();
  return standard.isEmpty() ? names.first() : standard;
}

static TPrinterInfo AskPrinter(const QString &name, TPrinterOrientation orientation, int paper, int bin)
{
  TPrinterInfo printer;
  printer.Name = FindPrinter(name);
  printer.Orientation = orientation;
  printer.Bin = bin;
  const bool isReal = !printer.Name.isEmpty() && !FilePrinters.Active;
  // A negative paper asks for the printer's own size, which only a real printer can tell below;
  // otherwise it means A4.
  QPageSize size = FindPageSize(printer.Name, paper < 0 ? PaperA4 : paper);
  if (isReal) {
    QPrinter device(QPrinterInfo::printerInfo(printer.Name), QPrinter::HighResolution);
    if (paper < 0)
      size = device.pageLayout().pageSize();
    // The smallest margins depend on the paper, so it is set before the layout is read.
    device.setPageSize(size);
    QPageLayout layout = device.pageLayout();
    layout.setUnits(QPageLayout::Millimeter);
    printer.BorderMM = layout.minimumMargins();
    printer.Media = size.key().toUtf8();
    // The key of the bin follows that of the size after a comma. A bin that the printer does not
    // offer adds nothing.
    for (const TPrinterBin &entry : SpoolBins(printer.Name))
      if (entry.Number == bin)
        printer.Media += ',' + entry.Key;
  }
  printer.Paper = GetPaperNumber(size);
  printer.SheetMM = size.size(QPageSize::Millimeter);
  if (orientation == poLandscape) { // which way the sheet is turned is up to the printer
    const QMarginsF border = printer.BorderMM;
    // Depending on the turn, the top edge becomes the left or the right one, so the larger of two
    // opposite borders counts for both: with top 5, bottom 12 and 3 at the sides, the turned sheet
    // has 12 left and right, 3 above and below.
    const double across = std::max(border.top(), border.bottom()), down = std::max(border.left(), border.right());
    printer.BorderMM = {across, down, across, down};
    printer.SheetMM.transpose();
  }
  return printer;
}

struct TKnownPrinter {
  TPrinterInfo Printer;
  QElapsedTimer Age;
};
static std::map<std::tuple<QString, int, int, int>, TKnownPrinter> KnownPrinters; // by what was asked for

TPrinterInfo SelectPrinter(const QString &name, TPrinterOrientation orientation, int paper, int bin)
{
  constexpr int Minute = 60'000;
  if (FilePrinters.Active)
    return AskPrinter(name, orientation, paper, bin);
  // A new entry has no name, so it is filled before its age matters. Answers hold for a minute;
  // while no printer is found the name stays empty and each call asks again.
  TKnownPrinter &known = KnownPrinters[{name, orientation, paper, bin}];
  if (known.Printer.Name.isEmpty() || known.Age.hasExpired(Minute)) {
    known.Printer = AskPrinter(name, orientation, paper, bin);
    known.Age.start();
  }
  return known.Printer;
}

QList<TPrinterBin> GetBinList(const QString &printerName)
{
  return FilePrinters.Active ? QList<TPrinterBin>() : SpoolBins(printerName);
}

QString GetPrinterPort(const QString &printerName)
{
  return FilePrinters.Active ? FilePrinters.Folder : SpoolPort(printerName);
}

static QHash<QString, QList<TPrinterOption>> ChosenOptions; // by printer

QList<TPrinterOption> GetPrinterOptions(const QString &printerName)
{
  if (FilePrinters.Active)
    return {};
  const auto chosen = ChosenOptions.constFind(printerName);
  return chosen != ChosenOptions.constEnd() ? *chosen : SpoolOptions(printerName);
}

void SetPrinterOptions(const QString &printerName, const QList<TPrinterOption> &options)
{
  // This replaces the printer's whole list until the program ends, and GetPrinterOptions then
  // returns it without asking the printer. An empty list counts as a choice too.
  ChosenOptions[printerName] = options;
}

void SendToPrinter(const TPrinterInfo &printer, const QString &jobTitle, const QByteArray &pdf)
{
  if (FilePrinters.Active) {
    if (!FilePrinters.Names.contains(printer.Name))
      throw EPrinterError(printer.Name);
    // All file printers share one count: a job for A and then one for B give A_1.pdf and B_2.pdf.
    const QString name = QString("%1_%2.pdf").arg(printer.Name).arg(++FilePrinters.Jobs);
    QFile file(QDir(FilePrinters.Folder).filePath(name));
    if (!file.open(QIODevice::WriteOnly) || file.write(pdf) != pdf.size())
      throw EPrinterError(file.errorString());
    return;
  }
  try {
    // Without a choice the list is empty, and the job names only its media.
    SpoolDocument(printer, ChosenOptions.value(printer.Name), jobTitle, pdf);
  } catch (const EPrinterError &) {
    KnownPrinters.clear(); // it may be gone
    throw;
  }
}
