#pragma once
// The fields of a table with a quick way from a name to its number. Loops build names like "CodeNr17" and ask for them
// hundreds of thousands of times.

#include "platform/tables/TableDef.h"

#include <vector>

class TLayout
{
public:
  explicit TLayout(const TTableDef &def);
  const TTableDef Def;
  int Count() const { return int(Def.Fields.size()); }
  const TFieldDef &Field(int index) const { return Def.Fields[index]; }
  int IndexOf(QAnyStringView name) const;                  // without regard to case; -1 when there is none
  std::vector<int> IndexesOf(const QString &fields) const; // "A;B"; throws EDatabaseError for an unknown one

private:
  std::vector<int> FFirst, FNext; // chains of the fields with one hash value
};
