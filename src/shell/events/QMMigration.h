#pragma once
// Events of the older team product Ravont V10: a folder with the settings file "WK.Cfg" and tables of its own, whose
// times are tenths of a second.
//
//     TQMEvent alt(folder);
//     if (alt.CopyTables())
//       alt.MigrateTo(*ziel, newFolder, alt.Bez, TeamsOnly);

#include "shell/events/WKCopy.h"
#include "shell/events/WKFolders.h"

#include <QDate>

int ConvertAltZeit(int zeit);

class TQMEvent
{
public:
  explicit TQMEvent(const QString &folder);
  ~TQMEvent();
  Q_DISABLE_COPY(TQMEvent)

  const QString Verz;
  QString Bez; // empty: no such event
  QDate NzDatum;
  int Nullzeit;

  bool HasOtherFormat() const; // its tables are files that this program cannot read
  // The folder may be read-only, or the old program at work in it: all is read from a copy. False when a table is
  // missing or damaged.
  bool CopyTables();
  // Creates the event, also in place of one that is there, and opens it. A failure throws and leaves the folder as it
  // was.
  void MigrateTo(TZRWKDaten &ziel, const QString &folder, const QString &bez, int wkArt,
                 const TCopyProgress &progress = {}) const;

private:
  QString FileName(const QString &name) const; // in the letter case that the folder has
  std::unique_ptr<TCopyFolder> FCopy;
};
