#pragma once
// The folders that this computer shares through Samba. With its default settings Samba lets the other computers keep a
// file in their caches, and does not notice when a program here writes to the same file by its local path.

#include <QHash>
#include <QStringList>

struct TSambaShare {
  QString Name, Folder, ConfigFile;
  QString Section;                  // of that file, in which its settings belong
  QHash<QString, QString> Settings; // those that differ from Samba's defaults

  bool Holds(const QString &folder) const;
  // What the section lacks before programs here and elsewhere may write these files together.
  QStringList MissingLines(const QStringList &fileNames) const;
};

// The shares that others may write to, from the output of "testparm -s" and of "net usershare info --long".
QList<TSambaShare> ParseSambaShares(const QString &configFile, const QString &testparm, const QString &userShares);
QList<TSambaShare> ReadSambaShares(); // none without Samba
