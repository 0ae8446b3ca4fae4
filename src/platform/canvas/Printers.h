#pragma once
// Printers, papers and bins, and sending pages to them. A program without any printer works as if one with A4 paper,
// borders of 4 mm and 600 dpi were there; only printing itself needs a real one.

#include <QList>
#include <QMarginsF>
#include <QSizeF>
#include <QStringList>
#include <exception>

enum TPrinterOrientation { poPortrait = 0, poLandscape = 1 };

// The reason why a printer refused.
class EPrinterError : public std::exception
{
public:
  explicit EPrinterError(const QString &reason)
      : Message(reason),
        FWhat(reason.toUtf8())
  {
  }
  const char *what() const noexcept override { return FWhat.constData(); }
  const QString Message;

private:
  QByteArray FWhat;
};

const int PaperA4 = 9, BinAutomatic = 7; // papers and bins carry the numbers that layouts store

struct TscPaperInfo {
  int FDMPaper = PaperA4;
  QString FName;
  QSize FSize; // upright, in tenths of a millimetre
  bool operator==(const TscPaperInfo &) const = default;
};

struct TPrinterBin {
  int Number = BinAutomatic;
  QString Name;
  QByteArray Key; // for the print service
};

// What else a printer can do: both sides, colour, quality, kind of paper. Names are in the user's language.
struct TPrinterOption {
  struct TChoice {
    QByteArray Key;
    QString Name;
  };
  QByteArray Key;
  QString Name;
  QList<TChoice> Choices;
  QByteArray Value;
};

// A printer with a sheet in it, turned as it will be printed.
struct TPrinterInfo {
  static constexpr int Dpi = 600;
  QString Name; // empty: there is no printer, and this is the stand-in
  TPrinterOrientation Orientation = poPortrait;
  int Paper = PaperA4, Bin = -1;
  QSizeF SheetMM = {210, 297};
  QMarginsF BorderMM = {4, 4, 4, 4}; // what the printer cannot reach
  QByteArray Media;                  // paper and bin for the print service

  static constexpr double DotsPerMM = Dpi / 25.4;
  int SheetWidth() const; // in dots
  int SheetHeight() const;
  int OffsetX() const; // left and upper border
  int OffsetY() const;
  int PrintableWidth() const;
  int PrintableHeight() const;
  int PrintableWidthMM() const; // the size that a dialog shows
  int PrintableHeightMM() const;
};

QStringList PrinterNames();

// The named printer, or the default one when there is none of that name. A negative paper or bin leaves the printer's.
// What it says holds for a minute: a slip for each runner must not wait for it.
TPrinterInfo SelectPrinter(const QString &name, TPrinterOrientation orientation, int paper = -1, int bin = -1);
QList<TscPaperInfo> GetPaperList(const QString &printerName); // empty when the printer names none
QList<TPrinterBin> GetBinList(const QString &printerName);
QString GetPrinterPort(const QString &printerName);
QList<TPrinterOption> GetPrinterOptions(const QString &printerName);
void SetPrinterOptions(const QString &printerName, const QList<TPrinterOption> &options); // until the program ends

// Prints a PDF document as one job. Throws EPrinterError.
void SendToPrinter(const TPrinterInfo &printer, const QString &jobTitle, const QByteArray &pdf);

// For tests and for trying out: printers that write each job into the folder as "<printer>_<number>.pdf". An empty
// list means a computer without printers, an empty folder the real printers again.
void UseFilePrinters(const QString &folder, const QStringList &names = {});
