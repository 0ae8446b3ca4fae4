/*
 * Moves values between an ini file and the fields of a settings struct. ReadCfgFields and
 * WriteCfgFields walk a table, and std::visit picks the overload that fits the type of the field.
 * A new field type needs a place in the variant, a ReadCfgValue and a form that WriteCfgValue can
 * store.
 */
#pragma once
// The keys of an ini file as a table: each names the field that holds its value. One table serves reading and writing,
// and a new object of the fields' own type gives the defaults.

#include "foundation/text/WKZeit.h"
#include "platform/files/IniFile.h"

#include <span>
#include <variant>

template <class T> struct TCfgField {
  const char *Section, *Key;
  std::variant<bool T::*, int T::*, quint8 T::*, QString T::*, QChar T::*, TWKZeitFormat T::*> Field;
};

inline void ReadCfgValue(const TIniFile &ini, const QString &section, const QString &key, bool &value)
{
  value = ini.ReadBool(section, key, value);
}

inline void ReadCfgValue(const TIniFile &ini, const QString &section, const QString &key, int &value)
{
  value = ini.ReadInteger(section, key, value);
}

inline void ReadCfgValue(const TIniFile &ini, const QString &section, const QString &key, quint8 &value)
{
  value = quint8(ini.ReadInteger(section, key, value));
}

inline void ReadCfgValue(const TIniFile &ini, const QString &section, const QString &key, QString &value)
{
  value = ini.ReadString(section, key, value);
}

inline void ReadCfgValue(const TIniFile &ini, const QString &section, const QString &key, QChar &value)
{
  // Only the first character counts; an empty or missing entry keeps the default.
  if (const QString text = ini.ReadString(section, key); !text.isEmpty())
    value = text[0];
}

inline void ReadCfgValue(const TIniFile &ini, const QString &section, const QString &key, TWKZeitFormat &value)
{
  // A number outside the enum leaves the value as it was, so no invalid format gets in.
  if (const int number = ini.ReadInteger(section, key, value); number >= MMMSS && number <= SSMMSSHH)
    value = TWKZeitFormat(number);
}

template <class T> void WriteCfgValue(TIniFile &ini, const QString &section, const QString &key, const T &value)
{
  // Numbers, enums and bools share the integer form, a bool as 1 or 0.
  if constexpr (std::is_same_v<T, QString> || std::is_same_v<T, QChar>)
    ini.WriteString(section, key, value);
  else
    ini.WriteInteger(section, key, value);
}

template <class T, std::size_t N> void ReadCfgFields(const TIniFile &ini, T &target, const TCfgField<T> (&fields)[N])
{
  const T defaults;
  // The field is first set back to its default and then passed as both fallback and target.
  // Reading again therefore resets a field whose key has gone from the file.
  for (const TCfgField<T> &f : fields)
    std::visit([&](auto field) { ReadCfgValue(ini, f.Section, f.Key, target.*field = defaults.*field); }, f.Field);
}

template <class T, std::size_t N> void WriteCfgFields(TIniFile &ini, const T &source, const TCfgField<T> (&fields)[N])
{
  for (const TCfgField<T> &f : fields)
    std::visit([&](auto field) { WriteCfgValue(ini, f.Section, f.Key, source.*field); }, f.Field);
}
