#include "platform/grid/GridGeometry.h"

#include "platform/grid/GridRows.h"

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

int TGridGeometry::Unscaled(int size) const
{
  return qRound(size * 100.0 / FView.Zoom());
}

void TGridGeometry::Update()
{
  FPlaces.clear();
  const int bands = std::max(1, static_cast<int>(FView.Bands().size()));
  int x = 0;
  qsizetype captionLines = 1;
  for (int band = 0; band < bands; ++band)
    for (TGridColumn *column : FView.Columns())
      if (column->Visible() && std::clamp(column->Band(), 0, bands - 1) == band) {
        FPlaces.push_back({column, x, Scaled(column->Width())});
        x += FPlaces.back().Width;
        captionLines = std::max(captionLines, column->Caption().count('\n') + 1);
      }
  FContentWidth = x;
  FLeft = Scaled(FView.IndicatorWidth());

  const int text = FView.fontMetrics().height(), line = text + 2 * Margin;
  FRowHeight = std::max(text, qRound(line * FView.RowHeightFactor()));
  FBandTop = FView.Filter().isEmpty() ? 0 : line;
  FHeaderTop = FBandTop + (FView.Bands().isEmpty() ? 0 : line);
  FFilterTop = FHeaderTop + (FView.ShowHeader() ? static_cast<int>(captionLines) * text + 2 * Margin + 2 : 0);
  FRowsTop = FFilterTop + (FView.FilterRow() ? line : 0);
}

int TGridGeometry::VisibleLines() const
{
  return std::max(1, (FView.viewport()->height() - FRowsTop) / FRowHeight);
}

// --- rectangles

QRect TGridGeometry::Column(const TPlace &place, int top, int height) const
{
  return {FLeft + place.X - FView.horizontalScrollBar()->value(), top, place.Width, height};
}

QRect TGridGeometry::FilterBar() const
{
  return {0, 0, FView.viewport()->width(), FBandTop};
}

QRect TGridGeometry::Band(int band) const
{
  QRect rect;
  for (const TPlace &place : FPlaces)
    if (place.Column->Band() == band)
      rect |= Column(place, FBandTop, FHeaderTop - FBandTop);
  return rect;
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

const TGridGeometry::TPlace *TGridGeometry::PlaceAt(int x) const
{
  const int content = x - FLeft + FView.horizontalScrollBar()->value();
  const auto next = std::ranges::upper_bound(FPlaces, content, {}, &TPlace::X);
  if (x < FLeft || next == FPlaces.begin() || content >= std::prev(next)->X + std::prev(next)->Width)
    return nullptr;
  return &*std::prev(next);
}

TGridView::THit TGridGeometry::HitTest(const QPoint &point) const
{
  TGridView::THit hit;
  const TPlace *place = PlaceAt(point.x());
  hit.Column = place ? place->Column : nullptr;
  if (point.y() < FBandTop) {
    hit.Place = TGridPlace::FilterBar;
  } else if (point.y() < FFilterTop) {
    // The right edge of a column belongs to it, also from the next column's side.
    const TPlace *edge = PlaceAt(point.x() - EdgeGrip);
    const bool inBand = point.y() < FHeaderTop;
    for (const TPlace *candidate : {place, edge}) {
      if (!candidate)
        continue;
      const int right = Header(*candidate).right() + 1;
      const bool last = !inBand || Band(candidate->Column->Band()).right() + 1 == right;
      if (last && std::abs(point.x() - right) <= EdgeGrip) {
        hit.Column = candidate->Column;
        hit.Band = candidate->Column->Band();
        hit.Place = inBand ? TGridPlace::BandEdge : TGridPlace::HeaderEdge;
        return hit;
      }
    }
    if (!place)
      return hit;
    hit.Band = place->Column->Band();
    hit.Place = inBand                                 ? TGridPlace::Band
                : FilterButton(*place).contains(point) ? TGridPlace::FilterButton
                                                       : TGridPlace::Header;
  } else if (point.y() < FRowsTop) {
    hit.Place = !place                                   ? TGridPlace::Nowhere
                : OperatorButton(*place).contains(point) ? TGridPlace::OperatorButton
                                                         : TGridPlace::FilterCell;
  } else {
    const TGridRows &rows = FView.Rows();
    const int line = FView.verticalScrollBar()->value() + (point.y() - FRowsTop) / FRowHeight;
    if (line >= rows.LineCount())
      return hit;
    hit.Group = rows.GroupAt(line);
    if (hit.Group >= 0) {
      hit.Place = TGridPlace::Group;
      return hit;
    }
    hit.Row = rows.RowAt(line);
    hit.Place = point.x() < FLeft ? TGridPlace::Indicator : place ? TGridPlace::Cell : TGridPlace::Nowhere;
  }
  return hit;
}
