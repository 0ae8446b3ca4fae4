#pragma once
// What report layouts and label layouts have in common. Each list keeps several named layouts in one file in the user's
// settings; a shipped file of the same name is its source: copied at the first use, brought back on request, and asked
// for newer layouts after an update. Layout 0 is the standard one.

#include "foundation/report/GrafikFeld.h"
#include "foundation/settings/WebServer.h"
#include "foundation/text/MLTranslate.h"
#include "platform/canvas/Font.h"
#include "platform/canvas/Printers.h"

#include <QPointer>
#include <QStringList>
#include <QWidget>

class TIniFile;
class TIniGroup;

const int IdNrNone = -1; // a line or file that belongs to no record

// A file that an output wrote, with the record of its group, so that it reaches the right club.
struct TUploadFile {
  QString FileName;
  int IdNr = IdNrNone;
};

enum TPdfSize { psA4, psA5, psA3, psA2, psA1, psA0, psLetter, psLegal, psUserDefined };

struct TLayoutName {
  int Id;
  QString Name;
};

// What differs between the files of reports and labels.
struct TLayoutKind {
  const char *Extension;
  const char *FirstSection; // without it the file is incomplete
  QStringList Sections;     // of each layout
  const char *OldestDate;   // of a user's file that does not tell its date
  const char *ShippedDate;  // of a shipped one
  MLText NewName;
};

class TLayoutFile
{
public:
  virtual ~TLayoutFile();
  Q_DISABLE_COPY(TLayoutFile)

  const QPointer<QWidget> ReportForm; // the list window
  int ReportId = 0;
  QString ReportIdStr; // 9 digits; empty: the list has no such file
  bool IsSpecialFormat = false;
  void SetReportId(int reportId);

  int aktLAyoutId = 0;
  QString aktLayoutName, aktLayoutDatum;
  QString Version, RelDatum;
  bool FileOK = false; // the file was found

  // --- printer
  QString Drucker;
  TPrinterOrientation Orientation = poPortrait;
  int DmPaper = PaperA4, DmBin = BinAutomatic;
  TFont DefaultFont; // of everything that has none of its own
  TPrinterInfo SelectPrinter() const;

  // --- PDF; margins in tenths of a millimetre
  QString PdfFileNAme;
  TPrinterOrientation PdfOrientation = poPortrait;
  int PdfSize = psA4;
  bool PdfSeitenTrennen = false, PdfDateienTrennen = false; // every group on a new page, in a file of its own
  bool PdfToWeb = false, PdfUniqueFileNames = false;
  TWebServer PdfHost;
  int PdfORand = 70, PdfURand = 70, PdfLRand = 70, PdfRRand = 70;
  QList<TUploadFile> UploadFiles; // written by the last output

  TGrafikFeldListe GrafikListe;

  // --- the file. An empty name means the user's own; a layout number below 0 the one used last.
  QString GetLayoutFileName() const;
  virtual QString GetDefaultLayoutFileName() const;
  bool IsLayoutAvailable() const; // there is a shipped file
  bool CheckVersion() const;
  virtual bool ReadFromFile(const QString &fileName = {}, int layoutId = -1, bool autoreset = false) = 0;
  QList<TLayoutName> ReadLAyoutNamen() const;

  // A failure to save is shown and gives false.
  virtual bool SaveGeneralSettings(const QString &fileName = {}) = 0;
  virtual bool SavePrinterSettings(const QString &fileName = {}) = 0;
  virtual bool SavePdfSettings(const QString &fileName = {}) = 0;
  bool AddNewLayout();                  // a copy of the current one, which becomes current
  bool DeleteLayout(int delIndex = -1); // layout 0 stays

  // --- the shipped file
  bool ResetToDefault();      // the user's file stays as ".bak", and the user is told
  bool CheckRelDatum() const; // false: the shipped file is newer
  int INsertNewDefaults();    // adds the newer layouts, returns how many; throws EFileError

protected:
  TLayoutFile(QWidget *reportForm, const TLayoutKind &kind);
  const TLayoutKind &Kind;

  QString Section(const char *name) const; // of the current layout: "L2_Printer"
  QString Section(int layoutId, const QString &name) const;
  bool Save(const QString &fileName, const std::function<void(TIniFile &)> &write);
  // Chooses the layout; false when the file has none of that number.
  bool ReadLayoutName(const TIniFile &ini, int layoutId, bool autoreset);
  void WriteLayoutName(TIniFile &ini) const;
  void PrinterKeys(TIniGroup &group);
  void PdfFileKeys(TIniGroup &group); // section "Files"
  void PdfPageKeys(TIniGroup &group);
  void ReadPictures(const TIniFile &ini);
  void WritePictures(TIniFile &ini, const TGrafikFeldListe &pictures) const;
  virtual void WriteLayout(TIniFile &ini) = 0; // the current layout as a whole, under its number

private:
  static int GetHighestLayout(const TIniFile &ini);
  static void CopySection(const TIniFile &source, const QString &from, TIniFile &dest, const QString &to);
};
