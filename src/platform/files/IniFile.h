#pragma once
// An ini file. Sections and keys are found without regard to case; order, comments and unknown keys are kept; values
// stay as they are, with quotes, commas and "=". Keys may be whole texts or paths.
//
//     TIniFile ini(GetFormIniName(42));
//     ini.WriteInteger("TClubForm", "Left", x());
//     ini.Save();
//
// Save takes the file as it is now on the disk, puts in what was changed here, and replaces it as a whole: two program
// instances that change different keys both keep theirs. The destructor saves what was not saved yet and shows a
// failure.

#include <QString>
#include <QStringList>
#include <memory>

class TIniFile
{
public:
  explicit TIniFile(const QString &fileName, bool ownerOnly = false); // a missing file is an empty one
  ~TIniFile();
  Q_DISABLE_COPY(TIniFile)

  QString FileName() const;
  QStringList Keys(const QString &section) const; // in file order
  bool HasSection(const QString &section) const;
  bool HasKey(const QString &section, const QString &key) const;

  QString ReadString(const QString &section, const QString &key, const QString &fallback = {}) const;
  int ReadInteger(const QString &section, const QString &key, int fallback) const; // fallback also for a bad number
  bool ReadBool(const QString &section, const QString &key, bool fallback) const;
  double ReadFloat(const QString &section, const QString &key, double fallback) const; // decimal point or comma

  void WriteString(const QString &section, const QString &key, const QString &value);
  void WriteInteger(const QString &section, const QString &key, int value);
  void WriteBool(const QString &section, const QString &key, bool value); // 1 or 0
  void DeleteKey(const QString &section, const QString &key);
  void EraseSection(const QString &section);

  // Throws EFileError and keeps the changes for the next time. What was written here with the value that this object
  // knew already changes nothing that another instance wrote meanwhile.
  void Save();
  // For an object that lives long: what was written until now counts as read from the file.
  void KeepAsRead();

private:
  std::unique_ptr<class TIniFileImpl> d;
};
