#pragma once
// The kinds of data folders. Selecting, deleting, saving, restoring and repairing are the same for all of them; a
// window is told its kind.

#include <QString>
#include <memory>

class TUrWKDaten;
class TZRWKDaten;

// The settings in which the program remembers the folders of a kind.
struct TVerzSettings {
  QString &Root, &RootLokal, &RootRemote;
  QString &Last, &LastLokal, &LastRemote;
  QString &BackupFile, &RestoreFile;
};

class TDatenArt
{
public:
  enum TKind { Family, Score, Archiv };
  constexpr TDatenArt(TKind kind)
      : Kind(kind)
  {
  }
  const TKind Kind;

  bool IsArchiv() const { return Kind == Archiv; }
  QString WKapp() const; // the mark of its folders
  TVerzSettings Settings() const;
  void MakeCurrent(const QString &folder) const; // the one that the main window opens next; stored at once
  QString CurrentBez() const;                    // empty when there is none

  // --- data objects without an open folder
  std::unique_ptr<TUrWKDaten> NewDaten() const;
  std::unique_ptr<TZRWKDaten> NewWKDaten() const;      // not for archives
  std::unique_ptr<TUrWKDaten> NewRestoreDaten() const; // speaks of the backup file when tables are missing
};
