/*
 * Keeps the columns of one report line in a list whose order is the order on paper, and builds a
 * layout line from it again in ToLabelListe. While editing, positions are not stored but added up
 * from the widths of the shown columns before. Hidden columns stay in the list with their width
 * and take no room. FLine holds what belongs to the line as a whole, such as the list of its
 * series.
 */
#include "reports/editors/ReportLineColumns.h"

#include <QRegularExpression>
#include <cmath>

void TLineColumn::SetText(const QString &text)
{
  // Emptied before GetDescription is asked, so that an earlier text plays no part in the
  // comparison, which ignores case.
  LabelText.clear();
  if (text.compare(GetDescription(), Qt::CaseInsensitive))
    LabelText = text;
}

TReportLineColumns::TReportLineColumns(const TRptLabelListe &line, const TRptZeile &demo)
    : FLine(line)
{
  FLine.Clear();
  // The demo texts go by the original index, so they are paired before sorting; a missing one
  // stays empty.
  for (int i = 0; i < line.Count(); ++i)
    Columns.append({line[i], demo.value(i)});
  std::stable_sort(Columns.begin(), Columns.end(), [](const auto &a, const auto &b) { return a.XPos < b.XPos; });
}

// An index equal to the number of columns is allowed and gives the line width. With widths 200,
// 100 (hidden) and 300, index 2 gives 200 and index 3 gives 500.
int TReportLineColumns::XPosOf(int index) const
{
  int position = 0;
  for (int i = 0; i < index; ++i)
    position += Columns[i].ShowField ? Columns[i].Breite : 0;
  return position;
}

int TReportLineColumns::SelectedCount() const
{
  return int(std::count_if(Columns.begin(), Columns.end(), [](const auto &column) { return column.IsSelected; }));
}

// --- changing

void TReportLineColumns::Select(int index, bool toggle)
{
  // With all flags cleared, the flip below can only select; with toggle it also takes a selected
  // column out again.
  if (!toggle)
    for (TLineColumn &column : Columns)
      column.IsSelected = false;
  Columns[index].IsSelected = !Columns[index].IsSelected;
  LastClicked = index;
}

void TReportLineColumns::MoveColumn(int from, int to)
{
  Columns.move(from, to);
  // Makes the moved column the only selected one and lets LastClicked follow it to its new place.
  Select(to);
}

void TReportLineColumns::SetColumnVisible(int index, bool visible)
{
  constexpr int FirstWidth = 125;
  TLineColumn &column = Columns[index];
  column.ShowField = visible;
  column.IsSelected = false;
  // A column without a width would stay invisible, so it starts with 12.5 mm.
  if (visible && column.Breite <= 0)
    column.Breite = FirstWidth;
}

void TReportLineColumns::CloneLastClickedToSerienColumns()
{
  // LastClicked is -1 until the first Select, so one must have come before.
  const TLineColumn model = Columns[LastClicked];
  for (TLineColumn &column : Columns)
    if (column.FeldId == model.FeldId) {
      column.Font = model.Font;
      column.Format = model.Format;
      column.Breite = model.Breite;
    }
}

// The edges are rounded, not the widths, so that the line ends exactly there.
void TReportLineColumns::ScaleLine(int width, const TFont *defaultFont)
{
  if (LineWidth() <= 0 || width <= 0)
    return;
  // Taken once before the loop, because LineWidth changes with each column. Three columns of 100
  // scaled to 200 get edges at 67, 133 and 200, thus widths 67, 66 and 67; rounding the widths
  // would give 201.
  const double factor = double(width) / LineWidth();
  const auto scaled = [factor](int value) { return int(std::lrint(value * factor)); };
  int left = 0;
  for (TLineColumn &column : Columns) {
    if (!column.ShowField)
      continue;
    const int right = left + column.Breite;
    column.Breite = scaled(right) - scaled(left);
    left = right;
    if (defaultFont) {
      // A column without a font of its own gets the scaled default as its own, at least size 1.
      column.Font = column.Font.value_or(*defaultFont);
      column.Font->Size = std::max(1, scaled(column.Font->Size));
    }
  }
}

// --- series

QList<int> TReportLineColumns::Serien() const
{
  QList<int> feldIds;
  const QStringList parts = FLine.SerienSpalten.split(',');
  // Each number ends with a comma, so the piece after the last comma is dropped: "3,7," gives 3
  // and 7, "3,7" only 3.
  for (const QString &part : parts.first(parts.size() - 1)) {
    bool isNumber = false;
    const int feldId = part.toInt(&isNumber);
    if (!isNumber)
      break;
    if (feldId != fidLeereSpalte)
      feldIds += feldId;
  }
  return feldIds;
}

QStringList TReportLineColumns::CheckSerienSpaltenAnzeige() const
{
  QStringList captions;
  for (const int feldId : Serien()) {
    // The highest index shown in the series. With 1 and 3 shown of 1 to 4, column 2 is reported
    // and 4 is not; with none shown, nothing is.
    int lastShown = INT_MIN;
    for (const TLineColumn &column : Columns)
      if (column.FeldId == feldId && column.ShowField)
        lastShown = std::max(lastShown, column.SerienIndex);
    for (const TLineColumn &column : Columns)
      if (column.FeldId == feldId && !column.ShowField && column.SerienIndex < lastShown)
        captions += column.GetDescription();
  }
  return captions;
}

QStringList TReportLineColumns::CheckSerienSpaltenReihenfolge() const
{
  static const QRegularExpression number(R"([\d\s]+$)");
  QStringList captions;
  for (const int feldId : Serien()) {
    int previous = INT_MIN;
    // Hidden columns are skipped and leave previous as it is. The order 1, 3, 2 fails at 2, and an
    // equal index fails too. One caption stands for the whole series, so its trailing number is
    // cut off.
    for (const TLineColumn &column : Columns)
      if (column.FeldId == feldId && column.ShowField &&
          column.SerienIndex <= std::exchange(previous, column.SerienIndex)) {
        captions += column.GetDescription().remove(number);
        break;
      }
  }
  return captions;
}

// --- back into the layout

TRptLabelListe TReportLineColumns::ToLabelListe() const
{
  TRptLabelListe line = FLine;
  // Works on copies without selection and demo text, so Columns stays as it is. XPos is just a
  // running number until CalculateXPos is called for the full line.
  for (TRptLabel column : Columns) {
    column.XPos = line.Count();
    column.Caption = column.GetDisplayText();
    line.Add(column);
  }
  line.CalculateXPos();
  return line;
}
