#include "platform/files/MountTable.h"

#include "platform/files/Paths.h"

#include <QFile>
#include <QSet>

namespace {
// "\040" is a blank in a name.
QString Unescape(const QByteArray &name)
{
  QByteArray result;
  for (int i = 0; i < name.size(); ++i)
    if (name[i] == '\\' && i + 3 < name.size()) {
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

// Their locks hold on this computer only.
bool IsWithoutLocks(const QString &type)
{
  static const QSet<QString> types = {"fuse.sshfs",  "fuse.gvfsd-fuse", "fuse.kio-fuse", "fuse.smbnetfs",
                                      "fuse.rclone", "fuse.davfs2",     "davfs"};
  return types.contains(type);
}
} // namespace

QList<TMount> ParseMountTable(const QByteArray &mounts)
{
  QList<TMount> result;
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
  for (const TMount &mount : mounts)
    if (WithSlash(path).startsWith(WithSlash(mount.Folder)) && mount.Folder.size() >= nearest.Folder.size())
      nearest = mount;
  return nearest;
}

bool TMount::IsNetwork() const
{
  static const QSet<QString> types = {"nfs",   "nfs4", "cifs", "smb3", "smbfs",
                                      "ncpfs", "afs",  "ceph", "9p",   "fuse.glusterfs"};
  return types.contains(Type) || IsWithoutLocks(Type);
}

bool TMount::HasSharedLocks() const
{
  return !IsNetwork() || (!IsWithoutLocks(Type) && UnsafeOption().isEmpty());
}

QString TMount::UnsafeOption() const
{
  static const QSet<QString> unsafe = {"nolock",      "local_lock=all",     "local_lock=posix", "nobrl",
                                       "cache=loose", "cache=singleclient", "cache=ro"};
  for (const QString &option : Options)
    if (unsafe.contains(option))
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
