#pragma once

#include <QList>
#include <QString>
#include <QStringList>

struct TMount {
  QString Folder, Type;
  QStringList Options;

  bool IsNetwork() const;
  bool HasSharedLocks() const; // do other computers see the locks of this one?
};

QList<TMount> ParseMountTable(const QByteArray &mounts); // the form of /proc/mounts
QList<TMount> ReadMountTable();
TMount MountOf(const QString &path, const QList<TMount> &mounts = ReadMountTable());
