// The layout of a view: widths that fit, and its place in an ini file, with one line for each column:
//     Ort=2;180;1;-1;0      place, width, visible, sorting, line within its band
#include "platform/files/IniFile.h"
#include "platform/grid/GridGeometry.h"
#include "platform/grid/GridRows.h"
#include "platform/grid/GridView.h"

namespace {

// A column with the place it is to take; RestoreLayout sorts these pairs and fills FColumns from
// them.
struct TStoredColumn {
  TGridColumn *Column;
  int Place;
};

constexpr int StoredParts = 5;
constexpr int WidestFit = 400;    // of a column that fits itself to its texts
constexpr int MeasuredTexts = 50; // the longest ones; measuring all would take seconds in a big table

} // namespace

void TGridView::SaveLayout(TIniFile &ini, const QString &section) const
{
  // Without this, lines of columns that the view no longer has would stay in the section.
  ini.EraseSection(section);
  for (const TGridColumn *column : FColumns) {
    // Counted from 1, so that 0 is left for an unsorted column, whose index is -1. The sign holds
    // the direction: the second sort column, descending, has index 1 and is written as -2.
    const int sort = (column->SortIndex() + 1) * (column->Sort() == TGridSort::Descending ? -1 : 1);
    const int values[StoredParts] = {column->Index(), column->Width(), column->Visible(), sort, column->Line()};
    QStringList parts;
    for (const int value : values)
      parts += QString::number(value);
    ini.WriteString(section, column->Name(), parts.join(';'));
  }
}

bool TGridView::RestoreLayout(const TIniFile &ini, const QString &section)
{
  if (!ini.HasSection(section))
    return false;
  TGridUpdate update(this);
  std::vector<TStoredColumn> places;
  QMultiMap<int, TGridColumn *> sorted;
  for (TGridColumn *column : FColumns) {
    const QStringList parts = ini.ReadString(section, column->Name()).split(';');
    // A line that does not have exactly five parts leaves the column its present place, width and
    // visibility. Its sorting is cleared all the same, so no old sort mixes with the restored one.
    places.push_back({column, parts.size() == StoredParts ? parts[0].toInt() : column->Index()});
    column->FSort = TGridSort::None;
    column->FSortIndex = -1;
    if (parts.size() != StoredParts)
      continue;
    column->SetWidth(parts[1].toInt());
    column->SetVisible(parts[2].toInt() != 0);
    column->SetLine(parts[4].toInt());
    if (const int sort = parts[3].toInt()) {
      column->FSort = sort > 0 ? TGridSort::Ascending : TGridSort::Descending;
      sorted.insert(std::abs(sort), column);
    }
  }
  // Two columns can claim the same place, such as a stored one and one without a line. A stable
  // sort keeps them in their former order.
  std::ranges::stable_sort(places, {}, &TStoredColumn::Place);
  FColumns.clear();
  for (const TStoredColumn &stored : places)
    FColumns += stored.Column;
  // The map runs through the stored numbers in rising order, and the indexes are dealt out anew
  // without gaps: 1 and 3 become 0 and 1.
  for (int index = 0; TGridColumn * column : sorted)
    column->FSortIndex = index++;
  // Comes after FColumns is filled again, because the sorted columns are gathered from that list.
  SortingIsSet();
  return true;
}

void TGridView::FitColumns()
{
  TGridUpdate update(this);
  for (TGridColumn *column : VisibleColumns())
    FitColumn(column);
}

void TGridView::FitColumn(TGridColumn *column)
{
  constexpr int Padding = 12, SortMark = 12;
  int width = SortMark;
  for (const QString &line : column->Caption().split('\n'))
    width = std::max(width, fontMetrics().horizontalAdvance(line) + SortMark);
  std::vector<QString> texts{column->LongestText};
  for (int row = 0; row < RowCount(); ++row)
    texts.push_back(FRows->Text(FRows->RecordOf(row), *column));
  // Only the texts with the most characters are brought to the front; the others stay unordered
  // and are not measured. With fewer than 50 texts, all are.
  const auto measured = std::min<std::size_t>(texts.size(), MeasuredTexts);
  std::ranges::partial_sort(texts, texts.begin() + static_cast<std::ptrdiff_t>(measured), std::greater(),
                            [](const QString &text) { return text.size(); });
  for (std::size_t i = 0; i < measured; ++i)
    width = std::max(width, fontMetrics().horizontalAdvance(texts[i]));
  // The limit applies before the padding: a text of 500 pixels gives 400 + 12 = 412. Measuring is
  // done in screen pixels, while a column keeps its width unscaled.
  column->SetWidth(FGeometry->Unscaled(std::min(width, WidestFit) + Padding));
}
