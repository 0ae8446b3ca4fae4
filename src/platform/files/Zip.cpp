/*
 * Writes and unpacks zip archives with libzip and reports failures as EFileError. A new archive
 * grows under a temporary name: the Add methods only register sources, and libzip reads them when
 * Finish closes the archive, so an archive without Finish is discarded. ExtractAll first checks
 * the whole list of entries, then unpacks into a temporary folder inside the target, and moves the
 * files to their places only after all of them were unpacked.
 */
#include "platform/files/Zip.h"

#include "platform/files/FileError.h"
#include "platform/files/Paths.h"

#include <QDir>
#include <QSet>
#include <QStorageInfo>
#include <QTemporaryDir>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

namespace {
// zip_discard drops changes that were not written yet, which is what an archive left without
// Finish needs.
struct TCloser {
  void operator()(zip_t *zip) const { zip_discard(zip); }
  void operator()(zip_file_t *file) const { zip_fclose(file); }
};
using TZipHandle = std::unique_ptr<zip_t, TCloser>;

struct TEntry {
  QString Name;
  quint64 Size;
  time_t Time;
  bool IsLink;
};

constexpr quint64 MB = 1024 * 1024;

// A failure of the system keeps its own code, such as EIO; whatever is wrong with the archive
// itself becomes EBADMSG.
int SystemError(zip_error_t *error)
{
  const bool system = zip_error_system_type(error) == ZIP_ET_SYS && zip_error_code_system(error) != 0;
  return system ? zip_error_code_system(error) : EBADMSG;
}

TZipHandle Open(const QString &fileName, int flags, int *systemError = nullptr)
{
  int code = 0;
  // libzip takes the system's part of the error from errno when the code is turned into a
  // zip_error_t below, so an old value must not be left in it.
  errno = 0;
  TZipHandle zip(zip_open(QFile::encodeName(fileName).constData(), flags, &code));
  if (!zip && systemError) {
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    *systemError = code == ZIP_ER_NOENT ? ENOENT : SystemError(&error);
    zip_error_fini(&error);
  }
  return zip;
}

// Only a whole part ".." counts: "a/../b" is refused, "a..b/c" is not. "C:/x" is refused for its
// first part.
bool IsInside(const QString &name)
{
  const QStringList parts = name.split('/');
  return !name.isEmpty() && !name.startsWith('/') && !name.contains(QChar(0)) && !parts.contains("..") &&
         !parts[0].endsWith(':');
}

void SyncDisk(const QString &path)
{
  const int fd = open(QFile::encodeName(path).constData(), O_RDONLY | O_CLOEXEC);
  // The error is fetched before close can change errno. Errors other than the three below are
  // ignored, as is a path that cannot be opened.
  const int error = fd >= 0 && syncfs(fd) != 0 ? errno : 0;
  close(fd);
  if (error == EIO || error == ENOSPC || error == EDQUOT)
    throw EFileError(path, error);
}
} // namespace

class TZipFileImpl
{
public:
  [[noreturn]] void Fail() const { throw EFileError(FileName, SystemError(zip_get_error(Zip.get()))); }
  [[noreturn]] void Refuse(const TEntry &entry, int systemError = EBADMSG) const
  {
    throw EFileError(JoinPath(FileName, entry.Name), systemError);
  }

  TEntry Entry(quint64 index) const
  {
    zip_stat_t state;
    if (zip_stat_index(Zip.get(), index, 0, &state) != 0)
      Fail();
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(Zip.get(), index, 0, &system, &attributes);
    // Backslashes are turned here, so that the later checks for "/" and ".." see one form. The
    // Unix file mode lies in the upper 16 bits, and only when the entry was made on Unix.
    return {QString::fromUtf8(state.name).replace('\\', '/'), state.size, state.mtime,
            system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16)};
  }

  QList<TEntry> Entries() const
  {
    QList<TEntry> entries;
    for (zip_int64_t i = 0; i < zip_get_num_entries(Zip.get(), 0); ++i)
      entries += Entry(i);
    return entries;
  }

  // Throws before anything is unpacked. It goes by the sizes that the archive states; Extract
  // holds each entry to them.
  void CheckSafe(const QList<TEntry> &entries, const QString &folder) const
  {
    constexpr quint64 AlwaysFine = 512 * MB, MostPacked = 200; // empty tables pack well, but not endlessly
    quint64 size = 0;
    QSet<QString> files;
    for (const TEntry &entry : entries) {
      if (entry.IsLink || !IsInside(entry.Name))
        Refuse(entry);
      const QString name = QDir::cleanPath(entry.Name).toLower(); // sticks and shares do not tell cases apart
      if (!entry.Name.endsWith('/')) {
        // A name that comes twice is refused, also as "A.dbf" and "a.dbf", and so is a file whose
        // place a folder has already taken.
        if (files.contains(name) || QFileInfo(JoinPath(folder, entry.Name)).isDir())
          Refuse(entry);
        files.insert(name);
      }
      // ~size is the room left up to the largest number, so the sum stops there and does not wrap
      // around to a small one.
      size += std::min(entry.Size, ~size);
    }
    // An archive of 1 MB may unpack to 512 MB, one of 10 MB to 2000 MB.
    if (size > std::max<quint64>(AlwaysFine, QFileInfo(FileName).size() * MostPacked))
      throw EFileError(FileName, EFBIG);
    if (const QStorageInfo disk(folder); disk.isValid() && quint64(disk.bytesAvailable()) < size)
      throw EFileError(folder, ENOSPC);
  }

  void Extract(quint64 index, const TEntry &entry, const QString &fileName) const
  {
    MakeFolder(QFileInfo(fileName).path());
    QFile file(fileName);
    const auto check = [&](bool ok) {
      if (!ok)
        throw EFileError(fileName, errno);
    };
    // Without a buffer a full disk shows at the write itself, where errno still tells the reason.
    check(file.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
    const std::unique_ptr<zip_file_t, TCloser> packed(zip_fopen_index(Zip.get(), index, 0));
    if (!packed)
      Fail();
    QByteArray piece(MB, Qt::Uninitialized);
    quint64 done = 0;
    for (zip_int64_t read; (read = zip_fread(packed.get(), piece.data(), piece.size())) != 0; done += read) {
      // Stops at the first piece that goes beyond the stated size, before it is written.
      if (read < 0 || done + read > entry.Size)
        Refuse(entry);
      check(file.write(piece.constData(), read) == read);
    }
    if (done != entry.Size)
      Refuse(entry);
    file.setFileTime(QDateTime::fromSecsSinceEpoch(entry.Time), QFileDevice::FileModificationTime);
  }

  // libzip owns the source once it was added; after a failure it still belongs to the caller and
  // is freed here. An entry of the same name is replaced.
  void Add(zip_source_t *source, const QString &nameInside)
  {
    if (source &&
        zip_file_add(Zip.get(), nameInside.toUtf8().constData(), source, ZIP_FL_OVERWRITE | ZIP_FL_ENC_UTF_8) >= 0)
      return;
    zip_source_free(source);
    Fail();
  }

  QString FileName;
  std::unique_ptr<TNewFile> NewFile; // outlives the handle that writes to it
  // libzip does not copy these bytes and reads them only when the archive is closed. They stand
  // before the handle, so that they are destroyed after it.
  QList<QByteArray> Contents;
  TZipHandle Zip;
};

TZipFile::TZipFile(const QString &fileName, TMode mode)
    : d(std::make_unique<TZipFileImpl>())
{
  d->FileName = fileName;
  if (mode == Create)
    d->NewFile = std::make_unique<TNewFile>(fileName);
  int error = 0;
  d->Zip = mode == Create ? Open(d->NewFile->TempName(), ZIP_CREATE | ZIP_TRUNCATE, &error)
                          : Open(fileName, ZIP_RDONLY, &error);
  if (!d->Zip)
    throw EFileError(fileName, error);
}

TZipFile::~TZipFile() = default;

bool TZipFile::IsZip(const QString &fileName)
{
  return QFileInfo(fileName).size() > 0 && Open(fileName, ZIP_RDONLY);
}

QStringList TZipFile::Names() const
{
  QStringList names;
  for (const TEntry &entry : d->Entries())
    if (!entry.Name.endsWith('/'))
      names += entry.Name;
  return names;
}

void TZipFile::AddFile(const QString &fileName, const QString &nameInside)
{
  // Opened only to report a missing or locked file now and by its name. It must stay in place
  // until Finish, when its content is read.
  if (!QFile(fileName).open(QIODevice::ReadOnly))
    throw EFileError(fileName, errno);
  d->Add(zip_source_file(d->Zip.get(), QFile::encodeName(fileName).constData(), 0, -1), nameInside);
}

void TZipFile::AddBytes(const QByteArray &content, const QString &nameInside)
{
  d->Contents += content;
  d->Add(zip_source_buffer(d->Zip.get(), d->Contents.last().constData(), content.size(), 0), nameInside);
}

// Takes the files of this one folder without its subfolders; accept gets the bare name.
void TZipFile::AddFolder(const QString &folder, const QString &prefixInside,
                         const std::function<bool(const QString &)> &accept)
{
  for (const QString &name : QDir(folder).entryList(QDir::Files | QDir::Hidden))
    if (!accept || accept(name))
      AddFile(JoinPath(folder, name), JoinPath(prefixInside, name));
}

void TZipFile::Finish()
{
  if (zip_close(d->Zip.get()) != 0)
    d->Fail();
  // A successful zip_close has freed the handle, so it must not be discarded again. After a
  // failure it is still valid, and the destructor discards it.
  d->Zip.release(); // closed
  // The content must be on the disk before the new file takes its final name.
  SyncDisk(d->NewFile->TempName());
  d->NewFile->Finish();
}

void TZipFile::ExtractAll(const QString &folder, const std::function<void(const QString &)> &progress,
                          const std::function<bool(const QString &)> &accept) const
{
  const QList<TEntry> entries = d->Entries();
  MakeFolder(folder);
  d->CheckSafe(entries, folder);
  const auto isWanted = [&](const TEntry &entry) { return !accept || accept(entry.Name); };
  // Inside the target, so that the moves below stay on one file system, where rename works. The
  // destructor removes it with whatever is left in it.
  const QTemporaryDir unpacked(JoinPath(folder, ".unzip-XXXXXX"));
  if (!unpacked.isValid())
    throw EFileError(folder, errno);
  for (qsizetype i = 0; i < entries.size(); ++i)
    if (const TEntry &entry = entries[i]; entry.Name.endsWith('/')) {
      MakeFolder(unpacked.filePath(entry.Name));
    } else if (isWanted(entry)) {
      if (progress)
        progress(entry.Name);
      // The list holds all entries in the order of the archive, so its index is also libzip's.
      d->Extract(i, entry, unpacked.filePath(entry.Name));
    }
  SyncDisk(folder);
  // accept is asked again here and must answer as before, or rename looks for a file that was not
  // unpacked. If a move fails, the files moved before it stay in place.
  for (const TEntry &entry : entries) {
    if (!isWanted(entry))
      continue;
    const QString target = JoinPath(folder, entry.Name);
    MakeFolder(entry.Name.endsWith('/') ? target : QFileInfo(target).path());
    if (!entry.Name.endsWith('/') && rename(QFile::encodeName(unpacked.filePath(entry.Name)).constData(),
                                            QFile::encodeName(target).constData()) != 0)
      throw EFileError(target, errno);
  }
}
