/*
 * Keeps the numbered layouts of one list in a single ini file and adds, deletes, restores and
 * updates them. SetReportId comes first, since the file name is built from its number and an empty
 * name makes Save do nothing. ReadLayoutName chooses the current layout, whose number Section puts
 * in front of the section names. AddNewLayout and DeleteLayout go through Save, which opens the
 * file, lets a callback write to it and shows a file error. ResetToDefault replaces the user's
 * file with the shipped one, while CheckRelDatum and INsertNewDefaults compare dates to find what
 * is newer there.
 */
#include "foundation/report/LayoutFile.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/report/IniGroup.h"
#include "foundation/report/LayoutPictures.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/FileError.h"
#include "platform/files/IniContent.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QFile>

static const char CurrentVersion[] = "V120";

TLayoutFile::TLayoutFile(QWidget *reportForm, const TLayoutKind &kind)
    : ReportForm(reportForm),
      aktLayoutName(MLTranslate("rpt_Standard")),
      aktLayoutDatum(kind.OldestDate),
      Version(CurrentVersion),
      RelDatum(kind.OldestDate),
      Kind(kind)
{
}

TLayoutFile::~TLayoutFile() = default;

void TLayoutFile::SetReportId(int reportId)
{
  // Padding gives 42 the text "000000042"; 0 or a negative number gives an empty text, and with it
  // empty file names.
  ReportId = reportId;
  ReportIdStr = reportId > 0 ? QString::number(reportId).rightJustified(9, '0') : QString();
}

TPrinterInfo TLayoutFile::SelectPrinter() const
{
  return ::SelectPrinter(Drucker, Orientation, DmPaper, DmBin);
}

// --- names

static QString GetFileName(const TLayoutFile &layout, const QString &folder, const char *extension)
{
  // The user's file and the shipped one get the same name and differ only in the folder, so either
  // can be found from the other's number and extension.
  if (layout.ReportIdStr.isEmpty() || !AppCfg)
    return {};
  const QString special = layout.IsSpecialFormat ? AppCfg->GetSpecialIniText() : QString();
  return JoinPath(folder, 'L' + layout.ReportIdStr + special + extension);
}

QString TLayoutFile::GetLayoutFileName() const
{
  return AppCfg ? GetFileName(*this, AppCfg->GetAppSettingsSubVerz("Report"), Kind.Extension) : QString();
}

QString TLayoutFile::GetDefaultLayoutFileName() const
{
  return AppCfg ? GetFileName(*this, AppCfg->GetAppDefaultVerz(), Kind.Extension) : QString();
}

bool TLayoutFile::IsLayoutAvailable() const
{
  return QFile::exists(GetDefaultLayoutFileName());
}

bool TLayoutFile::CheckVersion() const
{
  return Version == CurrentVersion;
}

QString TLayoutFile::Section(const char *name) const
{
  return Section(aktLAyoutId, name);
}

QString TLayoutFile::Section(int layoutId, const QString &name) const
{
  return QString("L%1_%2").arg(layoutId).arg(name);
}

static QString LayoutKey(int layoutId)
{
  return 'L' + QString::number(layoutId);
}

// The number in "L12"; -1 when it is none.
static int GetLayoutId(const QString &key)
{
  bool isNumber = false;
  const int number = key.mid(1).toInt(&isNumber);
  return isNumber && number >= 0 ? number : -1;
}

int TLayoutFile::GetHighestLayout(const TIniFile &ini)
{
  // Starting at 0 keeps the -1 of an unreadable key from winning. Gaps are not filled: with L0 and
  // L3 the result is 3, and a new layout becomes L4.
  int highest = 0;
  for (const QString &key : ini.Keys("LayoutNames"))
    highest = std::max(highest, GetLayoutId(key));
  return highest;
}

QList<TLayoutName> TLayoutFile::ReadLAyoutNamen() const
{
  QList<TLayoutName> names;
  const TIniFile ini(GetLayoutFileName());
  for (const QString &key : ini.Keys("LayoutNames"))
    if (const int id = GetLayoutId(key); id >= 0)
      names.append({id, ini.ReadString("LayoutNames", key)});
  return names;
}

bool TLayoutFile::ReadLayoutName(const TIniFile &ini, int layoutId, bool autoreset)
{
  QString name = ini.ReadString("LayoutNames", LayoutKey(layoutId));
  if (name.isEmpty()) {
    if (!autoreset)
      return false;
    // A number without a name, perhaps of a deleted layout, falls back to the standard one. The
    // members are set only after this point, so a false return leaves the current choice as it
    // was.
    layoutId = 0;
    name = ini.ReadString("LayoutNames", LayoutKey(0), MLTranslate("rpt_Standard"));
  }
  aktLAyoutId = layoutId;
  aktLayoutName = name;
  aktLayoutDatum = ini.ReadString("LayoutDates", LayoutKey(layoutId), "20100101");
  return true;
}

void TLayoutFile::WriteLayoutName(TIniFile &ini) const
{
  ini.WriteString("LayoutNames", LayoutKey(aktLAyoutId), aktLayoutName);
  ini.WriteString("LayoutDates", LayoutKey(aktLAyoutId), aktLayoutDatum);
}

// --- keys that both kinds have

void TLayoutFile::PrinterKeys(TIniGroup &group)
{
  // The group was opened either for reading or for writing, so this one list of keys serves both
  // directions. A key added here is loaded and stored alike.
  group.Font("DefaultFont", DefaultFont);
  group.Text("Name", Drucker);
  group.Number("Orientation", Orientation, poPortrait, poPortrait, poLandscape);
  group.Number("DMPaper", DmPaper, PaperA4);
  group.Number("DMBin", DmBin, BinAutomatic);
}

void TLayoutFile::PdfFileKeys(TIniGroup &group)
{
  group.Flag("PdfToWeb", PdfToWeb);
  group.Flag("PdfUniqueFileNames", PdfUniqueFileNames);
  group.Text("PDF", PdfFileNAme, AppCfg->LastPublishVerz);
  group.Flag("PdfSP", PdfDateienTrennen);
}

void TLayoutFile::PdfPageKeys(TIniGroup &group)
{
  group.Number("Orientation", PdfOrientation, poPortrait, poPortrait, poLandscape);
  // The range ends at psLegal, which leaves psUserDefined outside it.
  group.Number("Size", PdfSize, int(psA4), psA4, psLegal);
  group.Flag("SP", PdfSeitenTrennen);
  group.Number("LR", PdfLRand, 70, 0, 1000);
  group.Number("OR", PdfORand, 70, 0, 1000);
  group.Number("RR", PdfRRand, 70, 0, 1000);
  group.Number("UR", PdfURand, 70, 0, 1000);
}

void TLayoutFile::ReadPictures(const TIniFile &ini)
{
  // Entries that cannot be parsed are left out of the list. A file found beside the ini file
  // replaces the stored name by its full path, and a later save writes that path.
  GrafikListe.clear();
  const QString section = Section("Pictures");
  for (const QString &key : ini.Keys(section))
    if (TGrafikFeld picture; picture.ReadFromIniString(ini.ReadString(section, key))) {
      picture.Dateiname = FindLayoutPicture(picture.Dateiname, ini.FileName());
      GrafikListe.append(picture);
    }
}

void TLayoutFile::WritePictures(TIniFile &ini, const TGrafikFeldListe &pictures) const
{
  // Without erasing, going from three pictures to two would leave the old Pic2 in the file, and it
  // would come back at the next read.
  ini.EraseSection(Section("Pictures"));
  for (int i = 0; i < pictures.size(); ++i)
    ini.WriteString(Section("Pictures"), "Pic" + QString::number(i), pictures[i].WritetoIniString());
}

// --- saving

bool TLayoutFile::Save(const QString &fileName, const std::function<void(TIniFile &)> &write)
{
  const QString name = fileName.isEmpty() ? GetLayoutFileName() : fileName;
  // A list without a file has nothing to save, which is no failure. The callback does not run
  // then, so whatever it would change in the members stays too.
  if (name.isEmpty())
    return true;
  try {
    // The callback works on the content already in the file, so layouts and sections that it does
    // not touch are kept.
    TIniFile ini(name);
    write(ini);
    ini.Save();
    return true;
  } catch (const EFileError &error) {
    FehlerDlg(ReportForm, MLTranslate("Das Layout konnte nicht gespeichert werden:") + '\n' + error.Message);
    return false;
  }
}

bool TLayoutFile::AddNewLayout()
{
  const int oldId = aktLAyoutId;
  const QString oldName = aktLayoutName, oldDatum = aktLayoutDatum;
  const bool isSaved = Save({}, [&](TIniFile &ini) {
    // The number has to change before WriteLayout, because the section names are made from it. All
    // other settings stay in memory as they are, which makes the new layout a copy of the current
    // one. If saving fails, the three members go back, so that they do not name a layout that the
    // file lacks.
    aktLAyoutId = GetHighestLayout(ini) + 1;
    aktLayoutName = MLTranslate(Kind.NewName) + ' ' + QString::number(aktLAyoutId);
    aktLayoutDatum = RelDatum;
    WriteLayout(ini);
  });
  if (!isSaved) {
    aktLAyoutId = oldId;
    aktLayoutName = oldName;
    aktLayoutDatum = oldDatum;
  }
  return isSaved;
}

bool TLayoutFile::DeleteLayout(int delIndex)
{
  const int id = delIndex < 0 ? aktLAyoutId : delIndex;
  if (id == 0)
    return false;
  const bool isSaved = Save({}, [&](TIniFile &ini) {
    ini.DeleteKey("LayoutNames", LayoutKey(id));
    ini.DeleteKey("LayoutDates", LayoutKey(id));
    for (const QString &section : Kind.Sections)
      ini.EraseSection(Section(id, section));
  });
  // Layout 0 is loaded afterwards whichever one was deleted, and settings not yet saved are
  // replaced by those in the file.
  return isSaved && ReadFromFile({}, 0, true);
}

// --- the shipped file

// The user's file is replaced only after a copy of it was kept, beside those of earlier resets.
static void KeepBackup(QWidget *owner, const QString &fileName, const QByteArray &newContent)
{
  if (!QFile::exists(fileName))
    return;
  const QByteArray content = ReadFileBytes(fileName);
  // A file that already equals the shipped content needs no copy, so repeated resets do not pile
  // up backups.
  if (content == newContent)
    return;
  QString backup = fileName + ".bak";
  // Earlier copies are never overwritten: after ".bak" come ".bak2", ".bak3" and so on.
  for (int number = 2; QFile::exists(backup); ++number)
    backup = fileName + ".bak" + QString::number(number);
  WriteFileAtomic(backup, content);
  MeldungDlg(owner, "Layout", MLTranslate("Das bisherige Layout wurde gesichert:") + '\n' + backup);
}

// The shipped file with the names of its layouts in the user's language.
static QByteArray GetShippedContent(const QString &fileName)
{
  TIniContent content = TIniContent::Parse(ReadTextFile(fileName));
  // The names are expected to be numbered without gaps from L0; after the first missing number the
  // remaining ones keep their shipped text.
  for (int id = 0; id <= 100; ++id) {
    const QString *name = content.Find("LayoutNames", LayoutKey(id));
    if (!name)
      break;
    content.Write("LayoutNames", LayoutKey(id), MLTranslate(*name));
  }
  return content.ToText().toUtf8();
}

bool TLayoutFile::ResetToDefault()
{
  if (ReportIdStr.isEmpty())
    return true;
  // FileOK stays false when there is no shipped file, so the caller can tell this from a file that
  // was found but could not be read.
  FileOK = false;
  Version = CurrentVersion;
  if (!IsLayoutAvailable())
    return false;
  FileOK = true;
  try {
    const QByteArray content = GetShippedContent(GetDefaultLayoutFileName());
    // The copy is made before the user's file is replaced. If it cannot be written, the exception
    // skips the replacement and the old file stays.
    KeepBackup(ReportForm, GetLayoutFileName(), content);
    WriteFileAtomic(GetLayoutFileName(), content);
  } catch (const EFileError &error) { // a full disk must not keep the list from opening
    FehlerDlg(ReportForm, error.Message);
    // The list then works directly from the shipped file, with the names of its layouts
    // untranslated.
    return ReadFromFile(GetDefaultLayoutFileName(), -1, true);
  }
  return ReadFromFile({}, -1, true);
}

bool TLayoutFile::CheckRelDatum() const
{
  if (!IsLayoutAvailable())
    return true;
  // Dates are texts of eight digits with the year first, so comparing them as text gives their
  // order in time: "20240301" is greater than "20231231".
  return RelDatum >= TIniFile(GetDefaultLayoutFileName()).ReadString("General", "RelDate", Kind.ShippedDate);
}

void TLayoutFile::CopySection(const TIniFile &source, const QString &from, TIniFile &dest, const QString &to)
{
  // Keys that only the target had must not survive among the copied ones.
  dest.EraseSection(to);
  for (const QString &key : source.Keys(from))
    dest.WriteString(to, key, source.ReadString(from, key));
}

int TLayoutFile::INsertNewDefaults()
{
  if (!IsLayoutAvailable())
    return 0;
  const TIniFile shipped(GetDefaultLayoutFileName());
  TIniFile ini(GetLayoutFileName());
  int count = 0, highest = GetHighestLayout(ini);
  for (const QString &key : shipped.Keys("LayoutDates")) {
    const int id = GetLayoutId(key);
    const QString date = shipped.ReadString("LayoutDates", key, "00000000");
    // A layout without a date counts as "00000000" and so is never newer than RelDatum.
    if (id < 0 || date <= RelDatum)
      continue;
    ++count;
    // New layouts go behind the user's highest number, whatever number they have in the shipped
    // file. With L0 to L2 present, a newer shipped L1 becomes L3. A newer shipped L0 takes the
    // place of L0 instead, after the user's own L0 has moved to L3 with all its sections.
    int target = ++highest;
    if (id == 0) { // the user's own standard layout makes room
      ini.WriteString("LayoutNames", LayoutKey(target), MLTranslate(ini.ReadString("LayoutNames", LayoutKey(0))));
      ini.WriteString("LayoutDates", LayoutKey(target), RelDatum);
      for (const QString &section : Kind.Sections)
        CopySection(ini, Section(0, section), ini, Section(target, section));
      target = 0;
    }
    const QString name = MLTranslate(shipped.ReadString("LayoutNames", key));
    ini.WriteString("LayoutNames", LayoutKey(target), '*' + MLTranslate("Neu") + "* " + name);
    ini.WriteString("LayoutDates", LayoutKey(target), date);
    for (const QString &section : Kind.Sections)
      CopySection(shipped, Section(id, section), ini, Section(target, section));
  }
  // RelDatum may change only after the loop, which compares each date with it and gives it to a
  // standard layout that moves. Storing it even when nothing was added keeps the same shipped
  // layouts from being offered again.
  RelDatum = shipped.ReadString("General", "RelDate", Kind.ShippedDate);
  ini.WriteString("General", "RelDate", RelDatum);
  ini.Save();
  return count;
}
