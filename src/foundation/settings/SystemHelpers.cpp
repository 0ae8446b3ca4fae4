/*
 * Finds, copies, checks and deletes folders and files, keeps lists in ini sections and repairs
 * texts that were encoded as UTF-8 twice. FilesOf supplies the files for copying, deleting and
 * checking. CopyFolderFiles and DeleteFiles throw at the first failure and leave done what was
 * done before, while DeleteFolder carries on and answers with its result. IsUTF8File looks at the
 * start of a file to decide whether its lines need DecodeUTF8Again.
 */
#include "foundation/settings/SystemHelpers.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/text/MLTranslate.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/SingleInstance.h"
#include "platform/files/TextFile.h"
#include "platform/windows/Abort.h"

#include <QCoreApplication>
#include <QDir>
#include <QNetworkInterface>

QString AktWKApp;

namespace {
// Hidden and system entries, on Unix also broken links, are included. If they were passed over,
// DeleteFolder would leave them behind and its rmdir would fail.
QFileInfoList FilesOf(const QString &folder, const QString &mask = "*")
{
  return QDir(folder).entryInfoList({mask}, QDir::Files | QDir::Hidden | QDir::System);
}

void CopyFile(const QString &source, const QString &destination)
{
  // One megabyte at a time, so that a large file is never in memory as a whole.
  constexpr qint64 Part = 1 << 20;
  QFile from(source);
  if (!from.open(QFile::ReadOnly))
    throw EFileError(source, errno);
  TNewFile to(destination);
  while (!from.atEnd()) {
    const QByteArray part = from.read(Part);
    // Nothing read before the end means a failure; without this check the loop would never finish.
    if (part.isEmpty())
      throw EFileError(source, errno);
    to.Write(part);
  }
  // Reached only when all parts were written, since each failure above throws.
  to.Finish();
}

bool IsUtf8Beyond7Bit(const QByteArray &bytes)
{
  // Plain ASCII is valid UTF-8 too and proves nothing, so at least one byte from 128 up is
  // required. The cast matters where char is signed and such bytes are negative.
  return DetectEncoding(bytes) == TEncoding::Utf8 &&
         std::any_of(bytes.begin(), bytes.end(), [](char c) { return uchar(c) >= 128; });
}
} // namespace

bool IsAppAlreadyRunning()
{
  // Asking also makes the claim, so this is no mere query.
  return !ClaimSingleInstance(QCoreApplication::applicationFilePath());
}

QString GetHelpFileName(int language)
{
  constexpr int Deutsch = 2;
  return QFileInfo(ProgramDataFolder()).path() + (language == Deutsch ? "/Help/de" : "/Help/en") + "/first-event.html";
}

QString GetSamplesFolder()
{
  return QFileInfo(ProgramDataFolder()).path() + "/Samples/";
}

bool FolderExists(const QString &folder)
{
  return !folder.isEmpty() && IsReachable(folder) && QFileInfo(folder).isDir();
}

QString GetExistingFolder(const QString &path)
{
  if (path.isEmpty())
    return QDir::homePath();
  QString folder = QDir::cleanPath(path);
  // Climbs one folder at a time: of "/home/a/x/y" with only "/home/a" present, two steps are left
  // off. A path that is its own parent, such as "/", ends the search with an empty result.
  while (!FolderExists(folder)) {
    const QString parent = QFileInfo(folder).path();
    if (parent == folder)
      return {};
    folder = parent;
  }
  return folder;
}

void CopyFolderFiles(const QString &source, const QString &destination)
{
  for (const QFileInfo &file : FilesOf(source))
    CopyFile(file.filePath(), JoinPath(destination, file.fileName()));
}

void DeleteFiles(const QString &folder, const QString &mask)
{
  // The C function is used because it leaves its reason in errno for the exception.
  for (const QFileInfo &file : FilesOf(folder, mask))
    if (::remove(QFile::encodeName(file.filePath()).constData()) != 0)
      throw EFileError(file.filePath(), errno);
}

bool DeleteFolder(const QString &folder)
{
  if (!FolderExists(folder))
    return true;
  bool done = true;
  // The removal stands before "&& done", so the remaining files are still tried after one has
  // failed.
  for (const QFileInfo &file : FilesOf(folder))
    done = QFile::remove(file.filePath()) && done;
  return QDir().rmdir(folder) && done;
}

bool IsFileFree(const QString &fileName)
{
  static const QStringList Skipped = {"lck", "exe", "dll", "dat", "idx"};
  const QFileInfo info(fileName);
  // Existence is tested before opening, because opening a missing file with ReadWrite would create
  // it.
  return Skipped.contains(info.suffix().toLower()) || !info.exists() || QFile(fileName).open(QFile::ReadWrite);
}

bool IsFolderFree(const QString &folder)
{
  const auto files = FilesOf(folder);
  // Links to folders are left out, so a link back to a parent cannot make the recursion endless.
  const auto folders = QDir(folder).entryInfoList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot | QDir::NoSymLinks);
  return std::all_of(files.begin(), files.end(), [](const QFileInfo &file) { return IsFileFree(file.filePath()); }) &&
         std::all_of(folders.begin(), folders.end(), [](const QFileInfo &sub) { return IsFolderFree(sub.filePath()); });
}

QStringList ReadIniList(const TIniFile &ini, const QString &section)
{
  QStringList list;
  const int count = ini.ReadInteger(section, "Count", 0);
  // Ends at the first gap: a Count of 5 with Item0, Item1 and Item3 gives two entries.
  for (int i = 0; i < count && ini.HasKey(section, "Item" + QString::number(i)); ++i)
    list.append(ini.ReadString(section, "Item" + QString::number(i)));
  return list;
}

void WriteIniList(TIniFile &ini, const QString &section, const QStringList &list)
{
  // A shorter list would otherwise leave the higher items of the old one in the section.
  ini.EraseSection(section);
  ini.WriteInteger(section, "Count", list.size());
  for (int i = 0; i < list.size(); ++i)
    ini.WriteString(section, "Item" + QString::number(i), list[i]);
}

bool IsUTF8File(const QString &fileName)
{
  constexpr int Looked = 20;
  QStringList lines;
  try {
    lines = ReadLines(fileName).mid(0, Looked);
  } catch (const EFileError &) {
    return false;
  }
  // The lines are already decoded once. If their ANSI bytes are again valid UTF-8 with bytes
  // beyond 7 bits, a second layer is there.
  const auto twice =
      std::count_if(lines.begin(), lines.end(), [](const QString &line) { return IsUtf8Beyond7Bit(EncodeAnsi(line)); });
  // A full sample of 20 lines needs at least three such lines, a shorter one two, so a single
  // chance match does not decide.
  return twice > (lines.size() < Looked ? 1 : 2);
}

QString DecodeUTF8Again(const QString &line)
{
  const QByteArray bytes = EncodeAnsi(line);
  // Checked line by line, so a line without the second layer comes back unchanged.
  return IsUtf8Beyond7Bit(bytes) ? QString::fromUtf8(bytes) : line;
}
