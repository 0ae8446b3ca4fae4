#pragma once
// Where everything in a view lies. From top to bottom: the text of the filter, the bands, the headers, the filter row,
// the lines; from left to right: the indicator, the columns, which scroll sideways.

#include "platform/grid/GridView.h"

class TGridGeometry
{
public:
  explicit TGridGeometry(TGridView &view);
  void Update(); // columns, font, zoom, bands or filter changed

  struct TPlace {
    TGridColumn *Column;
    int Band, Line; // the line among those in use
    int X, Width;   // X without scrolling
  };
  const std::vector<TPlace> &Places() const { return FPlaces; }
  int ContentWidth() const { return FContentWidth; }
  int Left() const { return FLeft; } // right edge of the indicator
  int HeaderTop() const { return FHeaderTop; }
  int HeaderBottom() const { return FFilterTop; }
  int RowsTop() const { return FRowsTop; }
  int RowHeight() const { return FRowHeight; }
  int VisibleLines() const;                  // whole ones
  int ColumnLines() const { return FLines; } // in which the columns of a band stand
  int Scaled(int size) const;
  int Unscaled(int size) const;

  QRect FilterBar() const;
  QRect Band(int band) const;
  QRect Header(const TPlace &place) const;
  QRect FilterCell(const TPlace &place) const;
  QRect FilterButton(const TPlace &place) const;   // of its header
  QRect OperatorButton(const TPlace &place) const; // of its cell in the filter row
  QRect Line(int line) const;                      // over the whole width
  QRect Cell(int line, const TPlace &place) const;
  const TPlace *PlaceOf(const TGridColumn *column) const; // null when it is hidden

  TGridView::THit HitTest(const QPoint &point) const;

private:
  void PlaceBand(int band, const QList<int> &lines);
  QRect Column(const TPlace &place, int top, int height) const; // its part of what all lines take
  const TPlace *PlaceAt(int x, int line) const;
  int LineAt(int y, int height) const;
  TGridView::THit HitBand(int x) const;
  TGridView::THit HitHeader(const QPoint &point) const;

  TGridView &FView;
  std::vector<TPlace> FPlaces;
  int FContentWidth = 0, FLeft = 0, FRowHeight = 1, FLines = 1;
  int FBandTop = 0, FHeaderTop = 0, FFilterTop = 0, FRowsTop = 0;
};
