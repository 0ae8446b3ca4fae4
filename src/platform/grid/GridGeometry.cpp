/*
 * Computes where the bands, headers, filter cells and lines of a view lie, and which of them a
 * point hits. Update places the visible columns band by band and stacks the horizontal zones as
 * running top edges; rectangles are then derived on demand from these numbers and the scroll
 * positions, so scrolling needs no new Update. HitTest goes the other way, from zone to line to
 * column. Pointers to places point into the vector that Update refills and must not be kept across
 * it.
 */
#include "platform/grid/GridGeometry.h"

#include "platform/grid/GridRows.h"

#include <QScrollBar>

namespace {
constexpr int Margin = 3;   // above and below a text
constexpr int EdgeGrip = 4; // pixels beside the edge of a header that take its width
} // namespace

TGridGeometry::TGridGeometry(TGridView &view)
    : FView(view)
{
}

int TGridGeometry::Scaled(int size) const
{
  return qRound(size * FView.Zoom() / 100.0);
}

// Divides by the zoom, which must not be 0. At 200 percent, 30 pixels on the screen are a width of
// 15.
int TGridGeometry::Unscaled(int size) const
{
  return qRound(size * 100.0 / FView.Zoom());
}

void TGridGeometry::Update()
{
  FPlaces.clear();
  FContentWidth = 0;
  qsizetype captionLines = 1;
  QList<int> lines; // one without a visible column takes no room
  for (const TGridColumn *column : FView.Columns())
    if (column->Visible()) {
      captionLines = std::max(captionLines, column->Caption().count('\n') + 1);
      if (!lines.contains(column->Line()))
        lines += column->Line();
    }
  std::ranges::sort(lines);
  // At least 1 even without columns, since heights are divided by it.
  FLines = std::max(1, static_cast<int>(lines.size()));
  // Without bands one pass with band 0 takes all visible columns. The order matters, as a band
  // starts where the content placed so far ends.
  for (int band = 0; band < std::max<int>(1, FView.Bands().size()); ++band)
    PlaceBand(band, lines);
  FLeft = Scaled(FView.IndicatorWidth());

  const int text = FView.fontMetrics().height(), line = text + 2 * Margin;
  // With a text height of 16 a line is 22. Two column lines at factor 1 give 44, at factor 0.5
  // they give 32, since a line does not get lower than its text.
  FRowHeight = FLines * std::max(text, qRound(line * FView.RowHeightFactor()));
  const bool dropsDown = FView.windowType() == Qt::ToolTip; // its filter is the window's, not the user's
  // A zone that is not shown gets no height: its bottom equals its top, so HitTest passes over it.
  FBandTop = FView.Filter().isEmpty() || dropsDown ? 0 : line;
  FHeaderTop = FBandTop + (FView.Bands().isEmpty() ? 0 : line);
  const int header = FView.ShowHeader() ? static_cast<int>(captionLines) * text + 2 * Margin + 2 : 0;
  FFilterTop = FHeaderTop + FLines * header;
  FRowsTop = FFilterTop + (FView.FilterRow() ? FLines * line : 0);
}

// Appends the columns of a band. The last column of a line fills what a longer line leaves free.
void TGridGeometry::PlaceBand(int band, const QList<int> &lines)
{
  const int left = FContentWidth, lastBand = std::max<int>(1, FView.Bands().size()) - 1;
  std::vector<std::size_t> ends;
  for (int line = 0; line < lines.size(); ++line) {
    int x = left;
    // A band number out of range counts as the nearest existing band, so no visible column gets
    // lost.
    for (TGridColumn *column : FView.Columns())
      if (column->Visible() && column->Line() == lines[line] && std::clamp(column->Band(), 0, lastBand) == band) {
        FPlaces.push_back({column, band, line, x, Scaled(column->Width())});
        x += FPlaces.back().Width;
      }
    if (x > left)
      ends.push_back(FPlaces.size() - 1);
    FContentWidth = std::max(FContentWidth, x);
  }
  // With columns of 100 and 50 in one line and a single one of 120 in the next, the band is 150
  // wide and the 120 grows to 150.
  for (const std::size_t end : ends)
    FPlaces[end].Width = FContentWidth - FPlaces[end].X;
}

int TGridGeometry::VisibleLines() const
{
  return std::max(1, (FView.viewport()->height() - FRowsTop) / FRowHeight);
}

// --- rectangles

QRect TGridGeometry::Column(const TPlace &place, int top, int height) const
{
  const int part = height / FLines;
  return {FLeft + place.X - FView.horizontalScrollBar()->value(), top + place.Line * part, place.Width, part};
}

QRect TGridGeometry::FilterBar() const
{
  return {0, 0, FView.viewport()->width(), FBandTop};
}

QRect TGridGeometry::Band(int band) const
{
  QRect rect;
  for (const TPlace &place : FPlaces)
    if (place.Band == band)
      rect |= Column(place, FBandTop, FHeaderTop - FBandTop);
  // Column yields just one line's part of the height, so only the left edge and the width of the
  // union are used.
  return rect.isNull() ? rect : QRect(rect.left(), FBandTop, rect.width(), FHeaderTop - FBandTop);
}

QRect TGridGeometry::Header(const TPlace &place) const
{
  return Column(place, FHeaderTop, FFilterTop - FHeaderTop);
}

QRect TGridGeometry::FilterCell(const TPlace &place) const
{
  return Column(place, FFilterTop, FRowsTop - FFilterTop);
}

QRect TGridGeometry::FilterButton(const TPlace &place) const
{
  if (!place.Column->HasOption(coFilter))
    return {};
  const QRect header = Header(place);
  const int size = std::min(header.height(), FView.fontMetrics().height() + 2);
  return {header.right() - size, header.bottom() - size, size, size};
}

// A square as high as the cell, at its right end: of a cell 80 wide and 22 high, the last 22
// pixels. A cell narrower than it is high is all button.
QRect TGridGeometry::OperatorButton(const TPlace &place) const
{
  const QRect cell = FilterCell(place);
  return cell.adjusted(std::max(0, cell.width() - cell.height()), 0, 0, 0);
}

QRect TGridGeometry::Line(int line) const
{
  const int top = FRowsTop + (line - FView.verticalScrollBar()->value()) * FRowHeight;
  return {0, top, FView.viewport()->width(), FRowHeight};
}

QRect TGridGeometry::Cell(int line, const TPlace &place) const
{
  const QRect whole = Line(line);
  return Column(place, whole.top(), whole.height());
}

const TGridGeometry::TPlace *TGridGeometry::PlaceOf(const TGridColumn *column) const
{
  const auto place = std::ranges::find(FPlaces, column, &TPlace::Column);
  return place == FPlaces.end() ? nullptr : &*place;
}

// --- what lies under a point

const TGridGeometry::TPlace *TGridGeometry::PlaceAt(int x, int line) const
{
  // The right end is exclusive, so neighbours do not both match. Left of FLeft nothing is found,
  // since scrolled columns lie hidden under the indicator.
  const int content = x - FLeft + FView.horizontalScrollBar()->value();
  const auto place = std::ranges::find_if(FPlaces, [&](const TPlace &each) {
    return each.Line == line && content >= each.X && content < each.X + each.Width;
  });
  return x < FLeft || place == FPlaces.end() ? nullptr : &*place;
}

// The height must not be 0. The callers ask for a zone that contains the point, so it has one.
int TGridGeometry::LineAt(int y, int height) const
{
  return std::min(FLines - 1, y * FLines / height);
}

TGridView::THit TGridGeometry::HitBand(int x) const
{
  for (int band = 0; band < FView.Bands().size() && x >= FLeft; ++band) {
    const QRect rect = Band(band);
    // Tested before the inside, so a band also owns the first pixels of the next one: with its
    // last pixel at 99, x from 96 to 104 is its edge.
    const bool edge = !rect.isEmpty() && std::abs(x - rect.right() - 1) <= EdgeGrip;
    if (edge || (x >= rect.left() && x <= rect.right()))
      return {edge ? TGridPlace::BandEdge : TGridPlace::Band, -1, -1, band};
  }
  return {};
}

// The right edge of a column belongs to it, also from the next column's side.
TGridView::THit TGridGeometry::HitHeader(const QPoint &point) const
{
  const int line = LineAt(point.y() - FHeaderTop, FFilterTop - FHeaderTop);
  const TPlace *place = PlaceAt(point.x(), line);
  // The second lookup finds the column whose edge was just passed, also to the right of the last
  // column.
  for (const TPlace *edge : {place, PlaceAt(point.x() - EdgeGrip, line)})
    if (edge && std::abs(point.x() - Header(*edge).right() - 1) <= EdgeGrip)
      return {TGridPlace::HeaderEdge, -1, -1, edge->Band, edge->Column};
  if (!place)
    return {};
  const bool button = FilterButton(*place).contains(point);
  return {button ? TGridPlace::FilterButton : TGridPlace::Header, -1, -1, place->Band, place->Column};
}

TGridView::THit TGridGeometry::HitTest(const QPoint &point) const
{
  if (point.y() < FBandTop)
    return {TGridPlace::FilterBar};
  if (point.y() < FHeaderTop)
    return HitBand(point.x());
  if (point.y() < FFilterTop)
    return HitHeader(point);

  TGridView::THit hit;
  if (point.y() < FRowsTop) {
    if (const TPlace *place = PlaceAt(point.x(), LineAt(point.y() - FFilterTop, FRowsTop - FFilterTop))) {
      hit.Column = place->Column;
      hit.Place = OperatorButton(*place).contains(point) ? TGridPlace::OperatorButton : TGridPlace::FilterCell;
    }
    return hit;
  }
  const TGridRows &rows = FView.Rows();
  const int y = point.y() - FRowsTop, line = FView.verticalScrollBar()->value() + y / FRowHeight;
  // Looked up before the line is checked, so a point below the last line still reports its column.
  if (const TPlace *place = PlaceAt(point.x(), LineAt(y % FRowHeight, FRowHeight)))
    hit.Column = place->Column;
  if (line >= rows.LineCount())
    return hit;
  hit.Group = rows.GroupAt(line);
  if (hit.Group >= 0) {
    hit.Place = TGridPlace::Group;
    return hit;
  }
  hit.Row = rows.RowAt(line);
  hit.Place = point.x() < FLeft ? TGridPlace::Indicator : hit.Column ? TGridPlace::Cell : TGridPlace::Nowhere;
  return hit;
}
