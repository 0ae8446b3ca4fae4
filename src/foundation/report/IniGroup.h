#pragma once

#include "platform/canvas/Font.h"
#include "platform/files/IniFile.h"

// One section of an ini file whose keys are told once, for reading and for writing. A value that cannot be read leaves
// the fallback.
class TIniGroup
{
public:
  TIniGroup(TIniFile &ini, const QString &section, bool isWriting)
      : FIni(ini),
        FSection(section),
        FIsWriting(isWriting)
  {
  }

  void Text(const QString &key, QString &value, const QString &fallback = {})
  {
    if (FIsWriting)
      FIni.WriteString(FSection, key, value);
    else
      value = FIni.ReadString(FSection, key, fallback);
  }
  void Flag(const QString &key, bool &value, bool fallback = false)
  {
    if (FIsWriting)
      FIni.WriteBool(FSection, key, value);
    else
      value = FIni.ReadBool(FSection, key, fallback);
  }
  // Whole numbers and enumerations; one out of its range counts as the fallback.
  template <class T> void Number(const QString &key, T &value, T fallback, int min = INT_MIN, int max = INT_MAX)
  {
    if (FIsWriting) {
      FIni.WriteInteger(FSection, key, int(value));
      return;
    }
    const int number = FIni.ReadInteger(FSection, key, int(fallback));
    value = number >= min && number <= max ? T(number) : fallback;
  }
  void Font(const QString &key, TFont &font)
  {
    if (FIsWriting) {
      FIni.WriteString(FSection, key, FontToStr(font));
      return;
    }
    font = CreateDefaultFont();
    StrToFont(FIni.ReadString(FSection, key), font);
  }

private:
  TIniFile &FIni;
  const QString FSection;
  const bool FIsWriting;
};
