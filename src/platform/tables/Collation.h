#pragma once
// The order of texts, the same on every computer: letters first, their accents only between otherwise equal texts, case
// never. A locale moves a few letters to the place where its readers look for them.

#include <QString>
#include <string>

class TCollation
{
public:
  static const TCollation *Find(int localeId); // nullptr for an unknown locale
  virtual ~TCollation() = default;
  virtual std::string Key(QStringView text) const = 0; // keys compare byte by byte; equal for texts equal without case
};
