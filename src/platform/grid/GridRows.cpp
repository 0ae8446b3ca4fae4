/*
 * Turns the records of a source into the rows and lines that a view shows. Build puts the record
 * numbers that pass the filter into FOrder, sorts them by keys read beforehand and cuts the result
 * into groups. RecordOf and RowOf translate between records and rows, LineOf and RowAt between
 * rows and lines. Insert and Remove patch FOrder after the source itself was changed and sort
 * nothing, so the row finds its sorted place in the next Build.
 */
#include "platform/grid/GridRows.h"

#include "platform/grid/GridView.h"
#include "platform/tables/Collation.h"
#include "platform/tables/Folder.h"

#include <QDate>
#include <QDateTime>
#include <QRegularExpression>
#include <QTime>
#include <cmath>
#include <numeric>

int TGridSource::Locale() const
{
  return SystemTableLocale();
}

// --- rows of its own

int TOwnRows::IndexOf(qint64 id) const
{
  if (FIndexOf.isEmpty())
    for (int i = 0; i < Count(); ++i)
      FIndexOf.insert(FRows[i].Id, i);
  return FIndexOf.value(id, -1);
}

QVariant TOwnRows::Value(int index, const TGridColumn &column) const
{
  // A row may hold fewer values than there are slots; a missing one reads as an invalid QVariant.
  return FRows[index].Values.value(column.Slot());
}

void TOwnRows::SetValue(int index, const TGridColumn &column, const QVariant &value)
{
  QVariantList &values = FRows[index].Values;
  if (values.size() <= column.Slot())
    values.resize(column.Slot() + 1);
  values[column.Slot()] = value;
}

void TOwnRows::Insert(int index, const QVariantList &values)
{
  // Ids begin at 1 and are not used again, even after Clear, so an id kept elsewhere cannot come
  // to mean another row. 0 stays free for "no record".
  FRows.insert(FRows.begin() + index, {++FLastId, values});
  // Count() includes the new row here. Appending moves no other row, so a map that exists is
  // extended; an empty one must stay empty, as one entry would pass for the complete map.
  if (index < Count() - 1)
    FIndexOf.clear();
  else if (!FIndexOf.isEmpty())
    FIndexOf.insert(FLastId, index);
}

void TOwnRows::Remove(int index)
{
  FRows.erase(FRows.begin() + index);
  FIndexOf.clear();
}

void TOwnRows::Clear()
{
  FRows.clear();
  FIndexOf.clear();
}

// --- comparing

namespace {

// Results compare only within one kind: a date counts days, a time or a date with time counts
// milliseconds.
double AsNumber(const QVariant &value)
{
  switch (value.typeId()) {
  case QMetaType::QDate:
    return static_cast<double>(value.toDate().toJulianDay());
  case QMetaType::QTime:
    return value.toTime().msecsSinceStartOfDay();
  case QMetaType::QDateTime:
    return static_cast<double>(value.toDateTime().toMSecsSinceEpoch());
  default:
    return value.toDouble();
  }
}

bool IsText(const QVariant &value)
{
  return value.typeId() == QMetaType::QString;
}

// Numbers, times and amounts in a text that was worked out: "9:05" comes before "10:05" and 900.00 before 1,250.00.
QString WithEqualNumbers(QString text)
{
  constexpr int Digits = 12;
  // The first pattern finds a separator between a digit and exactly three digits, but no colon.
  // "1,250.00" becomes "1250.00" and then "000000001250.000000000000", which as text follows
  // "000000000900.000000000000".
  static const QRegularExpression thousands(R"((?<=\d)[^\w:](?=\d{3}(?!\d)))"), number(R"(\d+)");
  text.remove(thousands);
  QRegularExpressionMatch match;
  for (qsizetype at = 0; (at = text.indexOf(number, at, &match)) >= 0;) {
    const QString padded = match.captured().rightJustified(Digits, '0');
    text.replace(at, match.capturedLength(), padded);
    // Goes on behind the padded digits; otherwise the same number would be found again without
    // end.
    at += padded.size();
  }
  return text;
}

} // namespace

// The values of one sorted column, each read only once and only for the records that are shown. Most texts are still
// the same when the rows are sorted again, and keep their keys.
class TGridRows::TSortKeys
{
public:
  // Needs FOrder filtered but not yet sorted. Entries are indexed by record number, and those of
  // hidden records may be out of date, as Compare is not asked about them.
  void Read(const TGridRows &rows, const TGridColumn &column)
  {
    const TCollation *collation = TCollation::Find(rows.Source().Locale());
    // Keys made by different collations cannot be compared with each other.
    if (std::exchange(FCollation, collation) != collation)
      FTexts.clear();
    FSign = column.Sort() == TGridSort::Descending ? -1 : 1;
    const bool showsText = column.SortsByText(), isWorkedOut = column.OnGetText && !HasValues(rows, column);
    FByText = isWorkedOut || showsText || !ReadNumbers(rows, column);
    if (!FByText)
      return;
    FTexts.resize(rows.Source().Count());
    for (const int record : rows.FOrder) {
      const QString text = isWorkedOut ? WithEqualNumbers(rows.Text(record, column))
                           : showsText ? rows.Text(record, column)
                                       : rows.Value(record, column).toString();
      // The text alone decides whether a key still fits. That holds even when record numbers have
      // shifted or this object now serves another sorted column.
      if (text != FTexts[record].Text)
        FTexts[record] = {text, collation->Key(text)};
    }
  }

  int Compare(int a, int b) const
  {
    if (FByText)
      return FSign * FTexts[a].Key.compare(FTexts[b].Key);
    return FNumbers[a] < FNumbers[b] ? -FSign : FNumbers[a] > FNumbers[b] ? FSign : 0;
  }

private:
  static bool HasValues(const TGridRows &rows, const TGridColumn &column)
  {
    return std::ranges::any_of(rows.FOrder, [&](int record) { return rows.Value(record, column).isValid(); });
  }

  bool ReadNumbers(const TGridRows &rows, const TGridColumn &column) // false at the first text
  {
    FNumbers.resize(rows.Source().Count());
    for (const int record : rows.FOrder) {
      const QVariant value = rows.Value(record, column);
      // One text makes the whole column compare as text; the numbers read so far are then not
      // used.
      if (IsText(value))
        return false;
      // Empty values come before every number, or after them when descending.
      FNumbers[record] = value.isValid() ? AsNumber(value) : -HUGE_VAL;
    }
    return true;
  }

  struct TText {
    QString Text;
    std::string Key;
  };
  const TCollation *FCollation = nullptr;
  int FSign = 1;
  bool FByText = false;
  std::vector<double> FNumbers;
  std::vector<TText> FTexts;
};

// One text is enough to compare both as texts: 10 and "9" are compared as "10" and "9".
int CompareGridValues(const QVariant &a, const QVariant &b, int locale)
{
  if (IsText(a) || IsText(b))
    return CompareTexts(a.toString(), b.toString(), locale);
  const double x = AsNumber(a), y = AsNumber(b);
  return x < y ? -1 : x > y;
}

// --- order

TGridRows::TGridRows(const QList<TGridColumn *> &columns)
    : FColumns(columns),
      FSource(std::make_unique<TOwnRows>())
{
}

// Defined here because the header only declares TSortKeys, and destroying FKeys needs the complete
// class.
TGridRows::~TGridRows() = default;

// A column given by pointer wins over the name; among equal names the first one is found, whatever
// the case.
TGridColumn *TGridRows::FindColumn(const TColumnRef &column) const
{
  if (column.Column)
    return const_cast<TGridColumn *>(column.Column);
  for (TGridColumn *each : FColumns)
    if (QAnyStringView::compare(each->Name(), column.Name, Qt::CaseInsensitive) == 0)
      return each;
  return nullptr;
}

void TGridRows::SetSource(std::unique_ptr<TGridSource> source)
{
  FSource = std::move(source);
  Build();
}

QString TGridRows::Text(int record, const TGridColumn &column) const
{
  if (record < 0)
    return {};
  return column.OnGetText ? column.OnGetText(TGridRecord(*this, record))
                          : column.Editor().DisplayText(FSource->Value(record, column));
}

void TGridRows::Build()
{
  const int count = FSource->Count();
  FOrder.clear();
  FRowOf.clear();
  std::vector<TGridFilterTest> tests;
  for (const TGridFilterTerm &term : Filter)
    tests.emplace_back(*this, term);
  // While a record is being inserted, Current() is Count(), which the loop below does not reach;
  // Count() of the rows adds that row at the end.
  const int inUse = FSource->IsEditing() ? FSource->Current() : -1; // stays until it is posted
  for (int record = 0; record < count; ++record)
    if (record == inUse || std::ranges::all_of(tests, [record](const TGridFilterTest &test) { return test(record); }))
      FOrder.push_back(record);

  QList<TGridColumn *> sorted = Sorted;
  if (Group) {
    // The group column has to be the first key, and only once, so that rows of one group become
    // neighbours. Sorted by A and B and grouped by B, the keys are B, A.
    sorted.removeAll(Group);
    sorted.prepend(Group);
  }
  FKeys.resize(sorted.size());
  for (int i = 0; i < sorted.size(); ++i)
    FKeys[i].Read(*this, *sorted[i]);
  // Rows equal in all keys keep the order of the source, also when descending, because the sort is
  // stable.
  if (!FKeys.empty())
    std::stable_sort(FOrder.begin(), FOrder.end(), [&](int a, int b) {
      for (const TSortKeys &key : FKeys)
        if (const int order = key.Compare(a, b))
          return order < 0;
      return false;
    });
  BuildGroups();
}

int TGridRows::RecordOf(int row) const
{
  if (row < 0 || row >= Count())
    return -1;
  // The row behind the last sorted one is the record being inserted. With 100 records of which 3
  // are shown, row 3 is record 100.
  return row < static_cast<int>(FOrder.size()) ? FOrder[row] : FSource->Count();
}

int TGridRows::RowOf(int record) const
{
  const int count = FSource->Count();
  if (record < 0 || record > count)
    return -1;
  if (record == count)
    return FSource->IsInserting() ? static_cast<int>(FOrder.size()) : -1;
  // Built at the first question after a change. An order of {2, 0} among three records gives {1,
  // -1, 0}.
  if (FRowOf.empty()) {
    FRowOf.resize(count, -1);
    for (int row = 0; row < static_cast<int>(FOrder.size()); ++row)
      FRowOf[FOrder[row]] = row;
  }
  return FRowOf[record];
}

void TGridRows::Insert(int row, int record)
{
  if (record < static_cast<int>(FOrder.size()))
    for (int &other : FOrder)
      other += other >= record;
  // Comes after the renumbering above, which would otherwise raise the new record's own number
  // too.
  FOrder.insert(FOrder.begin() + row, record);
  FRowOf.clear();
  if (Group)
    BuildGroups();
}

void TGridRows::Remove(int row, int record)
{
  // The row goes first, then the higher numbers close the gap: {2, 0, 1} without row 1, record 0,
  // becomes {1, 0}.
  FOrder.erase(FOrder.begin() + row);
  for (int &other : FOrder)
    other -= other > record;
  FRowOf.clear();
  if (Group)
    BuildGroups();
}

// --- groups

void TGridRows::BuildGroups()
{
  FGroups.clear();
  if (!Group)
    return;
  for (int row = 0; row < static_cast<int>(FOrder.size()); ++row) {
    const QString text = Text(FOrder[row], *Group);
    // Compares with the previous group only, so it relies on the sorting by Group. The first row's
    // text names the group.
    if (FGroups.empty() || FGroups.back().Text.compare(text, Qt::CaseInsensitive) != 0)
      FGroups.push_back({text, row, 0, 0, FAllOpen || FOpenGroups.contains(text)});
    ++FGroups.back().Count;
  }
  PlaceGroups();
}

void TGridRows::PlaceGroups()
{
  int line = 0;
  for (TGroup &group : FGroups) {
    group.Line = line;
    line += 1 + (group.Open ? group.Count : 0);
  }
}

void TGridRows::SetGroupOpen(int group, bool open)
{
  FGroups[group].Open = open;
  FAllOpen = false;
  // Open groups are remembered by text, so they stay open when the next Build makes new groups.
  FOpenGroups.clear();
  for (const TGroup &each : FGroups)
    if (each.Open)
      FOpenGroups.insert(each.Text);
  PlaceGroups();
}

int TGridRows::LineCount() const
{
  if (FGroups.empty())
    return Count();
  const TGroup &last = FGroups.back();
  return last.Line + 1 + (last.Open ? last.Count : 0) + FSource->IsInserting();
}

int TGridRows::LineOf(int row) const
{
  if (FGroups.empty() || row < 0)
    return row;
  if (row >= static_cast<int>(FOrder.size())) // being inserted
    return LineCount() - 1;
  const auto next = std::ranges::upper_bound(FGroups, row, {}, &TGroup::FirstRow);
  const TGroup &group = *std::prev(next);
  return group.Open ? group.Line + 1 + row - group.FirstRow : -1;
}

int TGridRows::GroupAt(int line) const
{
  const auto next = std::ranges::upper_bound(FGroups, line, {}, &TGroup::Line);
  return next != FGroups.begin() && std::prev(next)->Line == line ? static_cast<int>(next - FGroups.begin()) - 1 : -1;
}

int TGridRows::RowAt(int line) const
{
  if (FGroups.empty())
    return line;
  if (FSource->IsInserting() && line == LineCount() - 1)
    return Count() - 1;
  const TGroup &group = *std::prev(std::ranges::upper_bound(FGroups, line, {}, &TGroup::Line));
  const int row = line - group.Line - 1;
  return row < 0 ? -1 : group.FirstRow + row;
}
