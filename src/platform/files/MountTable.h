#pragma once

#include <QList>
#include <QString>

struct TMount {
  QString Folder, Type;
};

QList<TMount> ParseMountTable(const QByteArray &mounts); // the form of /proc/mounts
QList<TMount> ReadMountTable();
bool IsNetworkMount(const QString &path, const QList<TMount> &mounts);
