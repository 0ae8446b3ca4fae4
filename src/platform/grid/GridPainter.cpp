/*
 * Paints a grid into its viewport in one pass, limited to a damaged rectangle. Paint() clears that
 * rectangle, draws the lines or the text for an empty grid, and goes on to headers, filter row and
 * filter bar only if the damage reaches above the rows. Positions come from the geometry, contents
 * and groups from the rows, and state such as focus and filter from the view. Cells, headers and
 * indicators first fill a look structure, which a handler of the view may change before it is
 * drawn. The methods share one QPainter, so its clip, font and pen carry over from one to the
 * next.
 */
#include "platform/grid/GridPainter.h"

#include "platform/grid/GridMouse.h"
#include "platform/grid/GridRows.h"

#include <QScrollBar>
#include <QStyle>
#include <QStyleOptionButton>

namespace {
constexpr int Padding = 4; // left and right of a text

enum class TPoints { Up, Right, Down };

// The polygon points right, 2 * size across and size deep, and is then turned: in Qt a positive
// angle goes clockwise on the screen, so 90 points down. With size 4, a triangle pointing down is
// 8 pixels wide and 4 high. Saving and restoring keeps the shift, the rotation and the smoothing
// away from later lines and texts.
void DrawTriangle(QPainter &painter, const QPointF &centre, qreal size, TPoints points, const QColor &color)
{
  painter.save();
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(color);
  painter.translate(centre);
  painter.rotate(points == TPoints::Up ? -90 : points == TPoints::Down ? 90 : 0);
  painter.drawPolygon(QPolygonF{{-size / 2, -size}, {-size / 2, size}, {size / 2, 0}});
  painter.restore();
}
} // namespace

// The QPainter starts on the viewport right here, and Qt lets a widget be painted only while it
// handles its paint event. So an object has to be made, used and destroyed within that event.
TGridPainter::TGridPainter(TGridView &view, const TGridGeometry &geometry, const TGridRows &rows, const QRect &damage)
    : FView(view),
      FPlaces(geometry),
      FRows(rows),
      FDamage(damage),
      FPainter(view.viewport())
{
}

// Asks only for the active or the disabled colours, so a window in the background keeps its look.
// What input focus changes is decided in PaintCell.
QColor TGridPainter::Color(QPalette::ColorRole role) const
{
  return FView.palette().color(FView.isEnabled() ? QPalette::Active : QPalette::Disabled, role);
}

// Starts from the font of the view each time, so that nothing of the previous cell's style
// remains. Where the style names a family for bold text, that replaces the family of the view.
void TGridPainter::SetFont(bool bold, bool italic)
{
  QFont font = FView.font();
  if (bold && !TGridView::Style().BoldFamily.isEmpty())
    font.setFamily(TGridView::Style().BoldFamily);
  font.setBold(bold);
  font.setItalic(italic);
  FPainter.setFont(font);
}

// A cell can have thousands of names. Those for which there is no room are not even measured.
QString TGridPainter::Fitting(const QString &text, int width) const
{
  // The width in pixels also serves as the limit in characters: for 100 pixels at most 100
  // characters are measured. Without max() a negative width would make left() return the whole
  // text. The measuring uses the painter's current font, so the font must be set before this is
  // called.
  return FPainter.fontMetrics().elidedText(text.left(std::max(width, 0)), Qt::ElideRight, width);
}

void TGridPainter::Paint()
{
  FPainter.fillRect(FDamage, Color(QPalette::Base));
  const QRect rows(0, FPlaces.RowsTop(), FView.viewport()->width(), FView.viewport()->height() - FPlaces.RowsTop());
  // Keeps a line that is only partly in view from being drawn over the head.
  FPainter.setClipRect(rows & FDamage);
  if (FRows.LineCount() == 0)
    PaintNoData();
  else
    PaintLines();
  // Lifts the limit to the rows, which would otherwise cut off everything drawn in the head.
  FPainter.setClipRect(FDamage);
  if (FDamage.top() >= FPlaces.RowsTop())
    return;
  PaintHeaders();
  PaintFilterRow();
  // PaintFilterRow leaves its clip without the indicator column, but the filter bar starts at the
  // left edge.
  FPainter.setClipRect(FDamage);
  PaintFilterBar();
}

// --- lines

void TGridPainter::PaintLines()
{
  // The scroll bar counts lines, not pixels. With RowsTop 40, RowHeight 20, scroll value 10 and
  // damage from y 65 to 104, first is 10 + 25 / 20 = 11 and last is 10 + 64 / 20 = 13. Damage that
  // begins in the head counts from the first visible line. A line is either the heading of a group
  // or a row, so line and row numbers differ once there are groups.
  const int top = FView.verticalScrollBar()->value();
  const int first = top + std::max(0, FDamage.top() - FPlaces.RowsTop()) / FPlaces.RowHeight();
  const int last = std::min(FRows.LineCount() - 1, top + (FDamage.bottom() - FPlaces.RowsTop()) / FPlaces.RowHeight());
  for (int line = first; line <= last; ++line)
    if (const int group = FRows.GroupAt(line); group >= 0)
      PaintGroup(line, group);
    else
      PaintRow(line, FRows.RowAt(line));
}

void TGridPainter::PaintRow(int line, int row)
{
  const TGridRecord record = FView.Record(row);
  const bool focusedRow = row == FView.FocusedRow(), selected = FView.IsSelected(row);
  for (const TGridGeometry::TPlace &place : FPlaces.Places()) {
    const QRect rect = FPlaces.Cell(line, place);
    // Also spares the handlers OnGetText and OnDrawCell the cells that are not repainted.
    if (!rect.intersects(FDamage))
      continue;
    TGridColumn &column = *place.Column;
    const QVariant value = FRows.Value(FRows.RecordOf(row), column);
    TGridCellLook cell{record, column};
    // OnGetText replaces only the text; the picture still comes from the stored value. OnDrawCell
    // runs last and so sees the finished look and can override it.
    cell.Text = column.OnGetText ? column.OnGetText(record) : column.Editor().DisplayText(value);
    cell.Picture = column.Editor().Picture(value);
    cell.Alignment = column.Alignment();
    cell.Selected = selected;
    cell.Focused = focusedRow && FView.FocusedColumn() == &column;
    if (FView.OnDrawCell)
      FView.OnDrawCell(cell);
    PaintCell(rect, cell);
  }
  if (FPlaces.ColumnLines() > 1) { // else nobody sees which cells belong together
    FPainter.setPen(Color(QPalette::Mid));
    FPainter.drawLine(FPlaces.Line(line).bottomLeft(), FPlaces.Line(line).bottomRight());
  }
  // Comes after the cells and covers whatever they drew in the indicator column.
  PaintIndicator(line, row);
}

void TGridPainter::PaintCell(const QRect &rect, const TGridCellLook &cell)
{
  // Where rows are chosen they stand out; where they are edited the cell in use does.
  const bool active = FView.HasInputFocus(), strong = active && (FView.ReadOnly() || FView.MultiSelect());
  QColor fill = cell.Fill.isValid() ? cell.Fill : Color(QPalette::Base);
  QColor text = cell.TextColor.isValid() ? cell.TextColor : Color(QPalette::Text);
  // A strong selection overrides even the cell's own colours. A weak one tints only cells without
  // a fill of their own, leaves the text colour alone and skips the focused cell while the view
  // has the input focus. In an editable grid with single selection, the used row is thus tinted
  // except for the cell in use; when the focus leaves the view, that cell is tinted too.
  if (cell.Selected && (strong || (!cell.Fill.isValid() && !(cell.Focused && active)))) {
    fill = strong ? Color(QPalette::Highlight) : TGridView::Style().UsedRow;
    if (strong)
      text = Color(QPalette::HighlightedText);
  }
  FPainter.fillRect(rect, fill);
  if (FView.GridLines()) {
    FPainter.setPen(Color(QPalette::Midlight));
    FPainter.drawLine(rect.bottomLeft(), rect.bottomRight());
    FPainter.drawLine(rect.topRight(), rect.bottomRight());
  }
  if (cell.Focused && active) {
    FPainter.setPen(Color(QPalette::Dark));
    // A pen one pixel wide draws the right and bottom edges of a rectangle just outside it, hence
    // one pixel less.
    FPainter.drawRect(rect.adjusted(0, 0, -1, -1));
  }
  // Both lines are two pixels thick and lie inside the cell, over grid lines and focus frame. For
  // a cell from y 40 to 59 the lower one takes 58 and 59.
  for (const auto &[color, top] : {std::pair(cell.LineAbove, rect.top()), std::pair(cell.LineBelow, rect.bottom() - 1)})
    if (color.isValid())
      FPainter.fillRect(QRect(rect.left(), top, rect.width(), 2), color);

  if (cell.Column.Editor().IsCheckBox()) {
    PaintCheckBox(rect, cell);
    return;
  }
  QRect inside = rect.adjusted(Padding, 0, -Padding, 0);
  if (!cell.Picture.isNull()) {
    // Decides how far the text moves to make room for the picture: a row of 20 and a font height
    // of 15 give min(18, 17) + 4 = 21 pixels. Without a text the picture is centred in the whole
    // cell.
    const int size = std::min(rect.height() - 2, FView.fontMetrics().height() + 2);
    const auto align = cell.Text.isEmpty() ? Qt::AlignCenter : Qt::AlignLeft | Qt::AlignVCenter;
    cell.Picture.paint(&FPainter, cell.Text.isEmpty() ? rect : inside, align);
    inside.adjust(size + Padding, 0, 0, 0);
  }
  if (cell.Text.isEmpty())
    return;
  SetFont(cell.Bold, cell.Italic);
  FPainter.setPen(text);
  // Line breaks become spaces, since a cell shows one line. simplified() also shrinks other runs
  // of spaces, so texts without a break are left as they are.
  const QString line = cell.Text.contains('\n') ? cell.Text.simplified() : cell.Text;
  FPainter.drawText(inside, static_cast<int>(cell.Alignment | Qt::AlignVCenter) | Qt::TextSingleLine,
                    Fitting(line, inside.width()));
}

// Reads the value from the record again, so a Text set by OnDrawCell has no effect here. An
// invalid value gives the third state, neither on nor off.
void TGridPainter::PaintCheckBox(const QRect &rect, const TGridCellLook &cell)
{
  QStyleOptionButton option;
  option.initFrom(&FView);
  const QSize size(FView.style()->pixelMetric(QStyle::PM_IndicatorWidth, &option, &FView),
                   FView.style()->pixelMetric(QStyle::PM_IndicatorHeight, &option, &FView));
  option.rect = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, size.boundedTo(rect.size()), rect);
  const QVariant value = cell.Record.Value(&cell.Column);
  // This assignment discards the state that initFrom set, so the enabled flag has to be added
  // afterwards.
  option.state = value.isValid() ? (value.toBool() ? QStyle::State_On : QStyle::State_Off) : QStyle::State_NoChange;
  if (cell.Enabled && FView.isEnabled())
    option.state |= QStyle::State_Enabled;
  FView.style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &option, &FPainter, &FView);
}

void TGridPainter::PaintGroup(int line, int group)
{
  const TGridRows::TGroup &info = FRows.Groups()[group];
  const QRect rect = FPlaces.Line(line);
  FPainter.fillRect(rect, Color(QPalette::AlternateBase));
  FPainter.setPen(Color(QPalette::Midlight));
  FPainter.drawLine(rect.bottomLeft(), rect.bottomRight());
  const int size = rect.height() / 4;
  DrawTriangle(FPainter, {Padding + size * 1.0, rect.center().y() + 0.5}, size,
               info.Open ? TPoints::Down : TPoints::Right, Color(QPalette::Dark));
  SetFont(true, false);
  FPainter.setPen(Color(QPalette::Text));
  FPainter.drawText(rect.adjusted(Padding * 2 + size * 2, 0, 0, 0), Qt::AlignVCenter | Qt::TextSingleLine, info.Text);
}

// --- head

void TGridPainter::FillHead(const QRect &rect, bool pressed)
{
  FPainter.fillRect(rect, pressed ? Color(QPalette::Mid) : Color(QPalette::Button));
  FPainter.setPen(Color(QPalette::Mid));
  FPainter.drawLine(rect.bottomLeft(), rect.bottomRight());
  FPainter.drawLine(rect.topRight(), rect.bottomRight());
}

// A text from OnDrawIndicator takes the place of the mark, even in the focused row. Otherwise the
// focused row gets a triangle, or a red dot while its record has changes. A width of 0 for Left()
// means that there is no indicator column.
void TGridPainter::PaintIndicator(int line, int row)
{
  if (FPlaces.Left() == 0)
    return;
  QRect rect = FPlaces.Line(line);
  rect.setWidth(FPlaces.Left());
  const bool focused = row == FView.FocusedRow();
  TGridIndicatorLook look{row, {}, Color(QPalette::ButtonText), false};
  if (FView.OnDrawIndicator)
    FView.OnDrawIndicator(look);
  FillHead(rect, look.Pressed);
  if (!look.Text.isEmpty()) {
    FPainter.setFont(FView.font());
    FPainter.setPen(look.TextColor);
    FPainter.drawText(rect.adjusted(0, 0, -2, 0), Qt::AlignRight | Qt::AlignVCenter, look.Text);
  } else if (focused) {
    const QRectF mark(rect.center().x() - 2.5, rect.center().y() - 4, 6, 9);
    const bool changed = FView.IsRecordChanged();
    FPainter.save();
    FPainter.setRenderHint(QPainter::Antialiasing);
    FPainter.setPen(Qt::NoPen);
    FPainter.setBrush(changed ? QColor(Qt::red) : Color(QPalette::Dark));
    if (changed)
      FPainter.drawEllipse(mark.center(), 3, 3);
    else
      FPainter.drawPolygon(QPolygonF{mark.topLeft(), mark.bottomLeft(), {mark.right(), mark.center().y()}});
    FPainter.restore();
  }
}

void TGridPainter::PaintHeaders()
{
  if (!FView.ShowHeader() && FView.Bands().isEmpty())
    return;
  const QRect head(0, FPlaces.FilterBar().height(), FView.viewport()->width(), 0);
  // Reaches from below the filter bar down to the rows, so it includes the filter row, which
  // therefore has to be painted later.
  const QRect whole = head.adjusted(0, 0, 0, FPlaces.RowsTop() - head.top());
  FPainter.fillRect(whole, Color(QPalette::Button));
  FPainter.setPen(Color(QPalette::Mid));
  FPainter.drawLine(whole.bottomLeft(), whole.bottomRight());
  // Headers and bands must not run into the corner above the indicators; the corner text is drawn
  // once the clip is widened again.
  FPainter.setClipRect((whole & FDamage).adjusted(FPlaces.Left(), 0, 0, 0));
  PaintBands();
  if (FView.ShowHeader())
    for (const TGridGeometry::TPlace &place : FPlaces.Places())
      PaintHeader(place);
  // After the headers, so that the mark lies on top of them. An empty mark draws nothing.
  FPainter.fillRect(FView.FMouse->DropMark(), QColor(0x00, 0x80, 0x00));
  FPainter.setClipRect(FDamage);
  if (FPlaces.Left() == 0 || !FView.OnDrawIndicator)
    return;
  // Row -1 tells the handler that the corner is meant, not a row.
  TGridIndicatorLook look{-1, {}, Color(QPalette::ButtonText), false};
  FView.OnDrawIndicator(look);
  FPainter.setFont(FView.font());
  FPainter.setPen(look.TextColor);
  FPainter.drawText(QRect(0, whole.top(), FPlaces.Left() - 2, whole.height()), Qt::AlignRight | Qt::AlignVCenter,
                    look.Text);
}

void TGridPainter::PaintBands()
{
  for (int band = 0; band < FView.Bands().size(); ++band) {
    const QRect rect = FPlaces.Band(band);
    FillHead(rect, false);
    FPainter.setFont(FView.font());
    FPainter.setPen(Color(QPalette::ButtonText));
    FPainter.drawText(rect.adjusted(Padding, 0, -Padding, 0), Qt::AlignCenter, FView.Bands()[band]);
  }
}

void TGridPainter::PaintHeader(const TGridGeometry::TPlace &place)
{
  const TGridColumn &column = *place.Column;
  const QRect rect = FPlaces.Header(place);
  if (!rect.intersects(FDamage))
    return;
  TGridHeaderLook look{column, column.Caption(), Color(QPalette::ButtonText), FView.IsPressed(&column)};
  if (FView.OnDrawHeader)
    FView.OnDrawHeader(look);
  FillHead(rect, look.Pressed);

  // Room is given away from the right: first to the filter button, then to the sort triangle, and
  // the text gets the rest. With inside.right() at 95 and no button, the triangle is centred at
  // 91, and the text ends at 95 - 12 = 83.
  QRect inside = rect.adjusted(Padding, 0, -Padding, 0);
  if (const QRect button = FPlaces.FilterButton(place); !button.isEmpty()) {
    const bool filtered = std::ranges::any_of(FView.Filter(), [&](const auto &term) { return term.Column == &column; });
    DrawTriangle(FPainter, QRectF(button).center(), button.height() / 4.0, TPoints::Down,
                 filtered ? Color(QPalette::Highlight).darker() : Color(QPalette::Mid).darker());
    inside.setRight(button.left());
  }
  if (column.Sort() != TGridSort::None) {
    constexpr int Size = 4;
    DrawTriangle(FPainter, {inside.right() - Size * 1.0, rect.center().y() + 0.5}, Size,
                 column.Sort() == TGridSort::Descending ? TPoints::Down : TPoints::Up, Color(QPalette::Dark));
    inside.setRight(inside.right() - Size * 3);
  }
  FPainter.setFont(FView.font());
  FPainter.setPen(look.TextColor);
  QString text = look.Text;
  // A caption with line breaks is drawn on several lines and is not shortened.
  if (!text.contains('\n'))
    text = Fitting(text, inside.width());
  FPainter.drawText(inside, static_cast<int>(column.Alignment() | Qt::AlignVCenter), text);
}

void TGridPainter::PaintFilterRow()
{
  if (!FView.FilterRow())
    return;
  FPainter.setClipRect(FDamage.adjusted(FPlaces.Left(), 0, 0, 0));
  for (const TGridGeometry::TPlace &place : FPlaces.Places()) {
    const QRect rect = FPlaces.FilterCell(place);
    FPainter.fillRect(rect, Color(QPalette::Base));
    FPainter.setPen(Color(QPalette::Mid));
    FPainter.drawLine(rect.bottomLeft(), rect.bottomRight());
    FPainter.drawLine(rect.topRight(), rect.bottomRight());
    // Shows the first term found for the column. Without one there is a pale equals sign, and term
    // must not be dereferenced.
    const auto term = std::ranges::find(FView.Filter(), place.Column, &TGridFilterTerm::Column);
    const bool filtered = term != FView.Filter().end();
    FPainter.setFont(FView.font());
    FPainter.setPen(Color(filtered ? QPalette::Text : QPalette::Mid));
    const QRect button = FPlaces.OperatorButton(place), inside = rect.adjusted(Padding, 0, -button.width(), 0);
    const QString text = filtered ? FilterValueText(*term) : QStringLiteral("=");
    FPainter.drawText(inside, Qt::AlignVCenter | Qt::TextSingleLine, Fitting(text, inside.width()));
    DrawTriangle(FPainter, QRectF(button).center(), button.height() / 5.0, TPoints::Down, Color(QPalette::Mid));
  }
}

void TGridPainter::PaintFilterBar()
{
  const QRect bar = FPlaces.FilterBar();
  if (bar.isEmpty())
    return;
  QStringList terms;
  for (const TGridFilterTerm &term : FView.Filter())
    terms += FilterText(term);
  FPainter.fillRect(bar, TGridView::Style().FilterFill);
  FPainter.setFont(FView.font());
  FPainter.setPen(Color(QPalette::Text));
  const QString text = FView.FilterPrefix() + "   " + terms.join(QStringLiteral("; "));
  // Leaves a square as wide as the bar is high at the right end for the cross.
  const QRect inside = bar.adjusted(Padding, 0, -bar.height(), 0);
  FPainter.drawText(inside, Qt::AlignVCenter | Qt::TextSingleLine, Fitting(text, inside.width()));
  FPainter.drawText(QRect(bar.right() - bar.height(), bar.top(), bar.height(), bar.height()), Qt::AlignCenter,
                    QStringLiteral("\u00D7")); // removes the filter
}

void TGridPainter::PaintNoData()
{
  const TGridNoData &text = FView.NoData();
  SetFont(text.Bold, text.Italic);
  FPainter.setPen(text.Color.isValid() ? text.Color : Color(QPalette::PlaceholderText));
  const QRect rows(0, FPlaces.RowsTop(), FView.viewport()->width(), FView.viewport()->height() - FPlaces.RowsTop());
  FPainter.drawText(rows, Qt::AlignCenter | Qt::TextWordWrap, text.Text);
}
