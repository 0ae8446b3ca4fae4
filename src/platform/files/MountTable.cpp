/*
 * Turns the text of the system's mount table into records and judges by their type and options
 * whether other computers take part in the locks. ParseMountTable keeps the order of the table,
 * which MountOf relies on when it picks the entry for a path, by comparing names alone. Nothing is
 * kept between calls: ReadMountTable reads the table anew, so whoever has several questions passes
 * one list along.
 */
#include "platform/files/MountTable.h"

#include "platform/files/Paths.h"

#include <QFile>
#include <algorithm>

namespace {
// "\040" is a blank in a name.
QString Unescape(const QByteArray &name)
{
  QByteArray result;
  for (int i = 0; i < name.size(); ++i)
    if (name[i] == '\\' && i + 3 < name.size()) {
      // The three digits are octal: "040" gives 32, the blank. The index then moves past them.
      result += char(name.mid(i + 1, 3).toInt(nullptr, 8));
      i += 3;
    } else {
      result += name[i];
    }
  return QFile::decodeName(result);
}

// WebDAV calls itself only "fuse"; its address tells.
QString TypeOf(const QByteArray &source, const QByteArray &type)
{
  return QString::fromLatin1(type == "fuse" && source.startsWith("http") ? QByteArray("davfs") : type);
}

// The names are constants, for files are closed until the very end of the program.
bool IsOneOf(std::initializer_list<const char *> names, const QString &text)
{
  return std::ranges::any_of(names, [&](const char *name) { return text == name; });
}

// Their locks hold on this computer only.
bool IsWithoutLocks(const QString &type)
{
  return IsOneOf(
      {"fuse.sshfs", "fuse.gvfsd-fuse", "fuse.kio-fuse", "fuse.smbnetfs", "fuse.rclone", "fuse.davfs2", "davfs"}, type);
}
} // namespace

QList<TMount> ParseMountTable(const QByteArray &mounts)
{
  QList<TMount> result;
  // Blanks inside names are escaped, so the split at blanks must come before Unescape. The empty
  // piece after the last line break has too few fields and drops out.
  for (const QByteArray &line : mounts.split('\n'))
    if (const QList<QByteArray> fields = line.split(' '); fields.size() > 3)
      result.append({Unescape(fields[1]), TypeOf(fields[0], fields[2]), QString::fromLatin1(fields[3]).split(',')});
  return result;
}

QList<TMount> ReadMountTable()
{
  QFile file("/proc/self/mounts");
  return file.open(QIODevice::ReadOnly) ? ParseMountTable(file.readAll()) : QList<TMount>();
}

TMount MountOf(const QString &path, const QList<TMount> &mounts)
{
  TMount nearest; // of two at the same place the later one covers the other
  // With the slash on both sides "/mnt/ab" does not count as lying in "/mnt/a". If nothing fits,
  // the result has an empty type and passes for local.
  for (const TMount &mount : mounts)
    if (WithSlash(path).startsWith(WithSlash(mount.Folder)) && mount.Folder.size() >= nearest.Folder.size())
      nearest = mount;
  return nearest;
}

bool TMount::IsNetwork() const
{
  return IsOneOf({"nfs", "nfs4", "cifs", "smb3", "smbfs", "ncpfs", "afs", "ceph", "9p", "fuse.glusterfs"}, Type) ||
         IsWithoutLocks(Type);
}

bool TMount::HasSharedLocks() const
{
  return !IsNetwork() || (!IsWithoutLocks(Type) && UnsafeOption().isEmpty());
}

QString TMount::UnsafeOption() const
{
  for (const QString &option : Options)
    if (IsOneOf(
            {"nolock", "local_lock=all", "local_lock=posix", "nobrl", "cache=loose", "cache=singleclient", "cache=ro"},
            option))
      return option;
  return {};
}

QStringList DriveFolders(const QList<TMount> &mounts)
{
  QStringList folders;
  for (const TMount &mount : mounts)
    for (const char *parent : {"/media/", "/run/media/", "/mnt/"})
      if (mount.Folder.startsWith(parent) && !folders.contains(mount.Folder))
        folders += mount.Folder;
  return folders;
}
