/*
 * Finds the number of a field by its name through hash chains made of field numbers. FFirst holds
 * the head of each chain and FNext the following field, with -1 as the end. The constructor fills
 * both from Def, and nothing changes them later.
 */
#include "platform/tables/Layout.h"

#include "platform/tables/TableError.h"

namespace {
constexpr char16_t Fold(char16_t c)
{
  return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c;
}
constexpr char16_t Code(QChar c)
{
  return c.unicode();
}
constexpr char16_t Code(char c)
{
  return uchar(c);
}

// Every value of a list is asked for by name. Names of one length differ at their ends, so those are enough.
size_t HashOf(auto name)
{
  size_t hash = name.size();
  // The added bit makes "NR17" and "nr17" hash alike, as names that IndexOf holds equal must.
  for (auto c : name.last(std::min<qsizetype>(name.size(), 4)))
    hash = hash * 31 + (Code(c) | ('a' - 'A'));
  return hash;
}
} // namespace

// The number of chains is a power of two, so that a mask can pick one: 10 fields give 21, rounded
// up to 32.
TLayout::TLayout(const TTableDef &def)
    : Def(def),
      FFirst(std::bit_ceil(size_t(2 * def.Fields.size() + 1)), -1),
      FNext(def.Fields.size(), -1)
{
  // Backwards, so each chain runs upwards and the first of two equal names is found.
  for (int i = Count() - 1; i >= 0; --i) {
    int &first = FFirst[HashOf(QStringView(Def.Fields[i].Name)) & (FFirst.size() - 1)];
    FNext[i] = first;
    first = i;
  }
}

int TLayout::IndexOf(QAnyStringView name) const
{
  return name.visit([this](auto text) {
    for (int i = FFirst[HashOf(text) & (FFirst.size() - 1)]; i >= 0; i = FNext[i]) {
      const QString &known = Def.Fields[i].Name;
      if (known.size() == qsizetype(text.size()) &&
          std::equal(text.begin(), text.end(), known.begin(),
                     [](auto a, QChar b) { return Code(a) == b.unicode() || Fold(Code(a)) == Fold(b.unicode()); }))
        return i;
    }
    return -1;
  });
}

// Even an empty text splits into one part, so a result has at least one entry and callers may take
// [0].
std::vector<int> TLayout::IndexesOf(const QString &fields) const
{
  std::vector<int> indexes;
  for (QStringView name : QStringView(fields).split(u';')) {
    indexes.push_back(IndexOf(name.trimmed()));
    if (indexes.back() < 0)
      throw EDatabaseError(QString("Das Feld %1 fehlt in der Tabelle %2").arg(name).arg(Def.Name));
  }
  return indexes;
}
