#pragma once
// What the maker offers, beside what is installed, and how a new version gets onto this computer.

#include "foundation/text/MLTranslate.h"

#include <QDate>
#include <QList>

struct TUpdate {
  int Language; // of the handbook; 0 = it is the program
  QString Name, Version, Size, Address;
  QDate Date;

  bool IsProgram() const { return Language == 0; }
  QString FileName() const;
  QDate InstalledDate(const QString &folder) const; // a handbook is installed in the folder; invalid = it is not there
  bool IsInstalled(const QString &folder) const;    // as new as the one offered, or newer
};

QList<TUpdate> ReadUpdates(const QString &info); // see shell/transfer/UpdateServer.h

// The installer "RUDurezed" runs as root and takes only what the maker has signed. Its file names the package.
QString GetInstallerFile();
QString GetMakerKeyFile(); // missing in a program that installs no updates
QString WriteInstallerIni(const QString &package);

struct TInstallResult {
  enum TCode { OK = 0, NoRights = 1, NotFromMaker = 3 };
  int Code;
  QString Output; // the last lines of it
};
bool CanAskForPassword();                        // the desktop can, for a program that runs as root
TInstallResult RunInstaller(const QString &ini); // events go on meanwhile
QString GetInstallerCommand(const QString &ini); // the same, for a terminal
