#pragma once

#include <QList>
#include <QString>
#include <QStringList>

struct TMount {
  QString Folder, Type;
  QStringList Options;

  bool IsNetwork() const;
  bool IsSmb() const { return Type == "cifs" || Type == "smb3"; }
  bool HasSharedLocks() const;  // do other computers see the locks and changes of this one?
  QString UnsafeOption() const; // the one that is the reason why they do not, if any
};

QList<TMount> ParseMountTable(const QByteArray &mounts); // the form of /proc/mounts
QList<TMount> ReadMountTable();
TMount MountOf(const QString &path, const QList<TMount> &mounts = ReadMountTable());
QStringList DriveFolders(const QList<TMount> &mounts); // sticks and shares, where desktops and users mount them
