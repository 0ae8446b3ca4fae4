#pragma once
// One value of a record in eight bytes. Texts are kept once per table, so that cells are plain numbers: records are
// copied and compared as memory.

#include "platform/tables/Collation.h"
#include "platform/tables/Moment.h"
#include "platform/tables/TableDef.h"

#include <QVariant>
#include <optional>
#include <unordered_set>
#include <vector>

// A text of a table with its sort key.
class TText
{
public:
  TText(const QString &text, const TCollation *collation)
      : Text(text),
        FCollation(collation)
  {
  }
  const QString Text;
  const std::string &Key() const
  {
    if (FKey.empty())
      FKey = FCollation->Key(Text);
    return FKey;
  }

private:
  const TCollation *FCollation;
  mutable std::string FKey;
};

union TCell {
  static constexpr quint64 NullBits = 0x7ff8'dead'0000'beef; // no number, no address and no valid float
  quint64 Bits = NullBits;
  qint64 Int;
  double Float;
  const TText *Text;

  bool IsNull() const { return Bits == NullBits; }
  bool operator==(const TCell &other) const { return Bits == other.Bits; }
};
using TCells = std::vector<TCell>;

class TTextPool
{
public:
  explicit TTextPool(const TCollation *collation)
      : FCollation(collation)
  {
  }
  TCell Cell(const QString &text); // an empty text is Null

private:
  struct THash {
    using is_transparent = void;
    size_t operator()(const QString &text) const { return qHash(text); }
    size_t operator()(const TText &text) const { return qHash(text.Text); }
  };
  struct TEqual {
    using is_transparent = void;
    static const QString &Str(const TText &text) { return text.Text; }
    static const QString &Str(const QString &text) { return text; }
    bool operator()(const auto &a, const auto &b) const { return Str(a) == Str(b); }
  };
  const TCollation *FCollation;
  std::unordered_set<TText, THash, TEqual> FTexts;
};

// Money is kept in ten-thousandths, dates in days, times and date-times in milliseconds.
TCell ToCell(const TFieldDef &field, const QVariant &value, TTextPool &texts); // EDatabaseError for an unfit value
// A value to compare with: never cut, and none when no record can hold it.
std::optional<TCell> ToProbe(const TFieldDef &field, const QVariant &value, TTextPool &texts);
QVariant ToVariant(const TFieldDef &field, TCell cell);
TMoment ToMoment(TCell cell); // of a date-time that is not Null

// Below 0, 0 or above 0 in the order of the type; Null comes first.
int CompareCells(TFieldType type, TCell a, TCell b);
// A number that sorts as the cells do, as far as eight bytes can tell them apart.
quint64 SortPrefix(TFieldType type, TCell cell);
