/*
 * Draws one report line as a strip and turns mouse actions into changes of its columns: dragging a
 * border sets a width, dragging a name moves a column, a click selects. Refresh works out the row
 * tops from which painting and hit tests take their positions, so it has to run before they can
 * give useful results. Geaendert reports a new width or order. While a border is dragged only that
 * signal goes out, and the strip itself calls Refresh when the button is released.
 */
#include "reports/editors/VNReportLineEditor.h"

#include "foundation/controls/Menus.h"
#include "foundation/controls/Painting.h"
#include "foundation/controls/Pictures.h"
#include "foundation/report/ReportCell.h"
#include "platform/windows/Abort.h"

#include <QMouseEvent>
#include <QPainter>
#include <cmath>

namespace {
// All in pixels. Beyond is spare room to the right of the line, Below under its last row.
// GripWidth is how far from a border the mouse still catches it, and also how far a name must
// travel before the move is painted.
constexpr int TitleHeight = 26, NameHeight = 21, Padding = 2, Below = 10, Beyond = 50, GripWidth = 4;
constexpr QColor GridLine = VNColor::Rgb(0xC8DCF4), SelectedCell = VNColor::Rgb(0xBBF5BB),
                 CaptionCell = VNColor::Rgb(0xFFFFC0);
} // namespace

TVNReportLineEditor::TVNReportLineEditor(const TReportLineColumns &line, const QString &title, bool editErlaubt)
    : Line(line),
      Title(title),
      EditErlaubt(editErlaubt),
      btnColumns(new TVNMenuItem(this))
{
  setFocusPolicy(Qt::ClickFocus);
  // Without tracking, move events come only while a button is down, and cursor and hint could not
  // follow a hovering mouse.
  setMouseTracking(true);
  btnColumns->setObjectName("btnColumns");
  btnColumns->setIcon(GetPicture("btnColumns"));
  btnColumns->setText(MLTranslate("Spalten"));
  btnColumns->setToolTip(MLTranslate("Spalten einfuegen/loeschen"));
  btnColumns->setGeometry(0, 1, btnColumns->sizeHint().width(), TitleHeight - 1);
  Connect(btnColumns, &QAbstractButton::clicked, this, [this] {
    emit Activated();
    emit ShowColumnsMenu(mapToGlobal(QPoint(0, FRowTop[RowCount]))); // the line stays in view
  });
}

// --- measures

void TVNReportLineEditor::Refresh(const TFont &defaultFont, int druckBreite, bool isActive)
{
  FDefaultFont = defaultFont;
  FDruckBreite = druckBreite;
  FIsActive = isActive;
  TRptLabelListe printed = Line.ToLabelListe();
  printed.SetPrinterLineHeight(defaultFont);
  // PaintTexts passes this as the descent of the example row, where the caption row uses the
  // descent of the font.
  FLineDist = printed.prLineDist;
  // At 254 dots per inch one unit is a tenth of a millimetre, so a height of 42 goes to MMToPixel
  // as 4.2.
  const int captionHeight = GetTextMetricsInfo(defaultFont, 254).Height;
  // Each top builds on the one before. The entry for RowCount is the bottom edge of DemoRow, which
  // CellRect needs for the height of that row.
  FRowTop[NameRow] = TitleHeight;
  FRowTop[CaptionRow] = FRowTop[NameRow] + NameHeight;
  FRowTop[DemoRow] = FRowTop[CaptionRow] + FZoom.MMToPixel(captionHeight / 10.0) + 2 * Padding;
  FRowTop[RowCount] = FRowTop[DemoRow] + FZoom.MMToPixel(printed.prLineH / 10.0) + 2 * Padding;
  setFixedHeight(FRowTop[RowCount] + Below);
  // While a column shrinks, the view must not scroll away under the mouse.
  const int needed = ToPixel(std::max(Line.LineWidth(), druckBreite)) + Beyond;
  // During Sizing the strip can only grow. The release clears FDrag before it calls Refresh, and
  // then the width may fall to what is needed.
  setMinimumWidth(FDrag == Sizing ? std::max(needed, minimumWidth()) : needed);
  update();
}

// Takes tenths of a millimetre from the start of the line and gives an x in the widget; the first
// RulerSize pixels stay free.
int TVNReportLineEditor::ToPixel(int tenths) const
{
  return RulerSize + FZoom.MMToPixel(tenths / 10.0);
}

// The right edge is the start of the next column, rounded in the same way, so neighbouring cells
// meet without a gap. For the last column XPosOf is asked for the index after it. The row must be
// less than RowCount.
QRect TVNReportLineEditor::CellRect(int index, TRow row) const
{
  const int left = ToPixel(Line.XPosOf(index));
  return {left, FRowTop[row], ToPixel(Line.XPosOf(index + 1)) - left, FRowTop[row + 1] - FRowTop[row]};
}

// Looks at x only; callers exclude the title strip themselves. A cell of width 0 is never hit,
// because its right() is one less than its left().
int TVNReportLineEditor::ColumnAt(int x) const
{
  for (int i = 0; i < Line.Columns.size(); ++i)
    if (const QRect cell = CellRect(i, NameRow); x >= cell.left() && x <= cell.right())
      return i;
  return -1;
}

// Gives -1 if editing is not allowed or no border is within reach. On a tie the later column wins:
// with borders at 100 and 106 and the mouse at 103, both are 3 away and the second is taken. So a
// very narrow column can still be widened when its border lies on that of the column before it.
int TVNReportLineEditor::BorderAt(const QPoint &pos) const
{
  int nearest = -1, distance = GripWidth;
  if (EditErlaubt && pos.y() >= FRowTop[NameRow] && pos.y() < FRowTop[RowCount])
    for (int i = 0; i < Line.Columns.size(); ++i)
      if (const int away = std::abs(ToPixel(Line.XPosOf(i + 1)) - pos.x());
          Line.Columns[i].ShowField && away <= distance) {
        nearest = i;
        distance = away;
      }
  return nearest;
}

// The mouse is first held within the line, so letting go beyond an end still finds a column there:
// if the line ends at pixel 400, a mouse at 900 counts as 399. A line without columns gives -1.
int TVNReportLineEditor::DropColumn() const
{
  return ColumnAt(std::max(RulerSize, std::min(FMouseX, ToPixel(Line.LineWidth()) - 1)));
}

QString TVNReportLineEditor::HintAt(const QPoint &pos) const
{
  // The margin comes first because it can run through a column, whose name would otherwise hide
  // this hint.
  if (std::abs(pos.x() - ToPixel(FDruckBreite)) <= GripWidth)
    return MLTranslate("Rechter Rand fuer den Drucker");
  const int index = ColumnAt(pos.x());
  if (index < 0 || pos.y() < TitleHeight)
    return {};
  const QString name = Line.Columns[index].GetDescription();
  // A name that fits is readable in its cell and needs no hint.
  return fontMetrics().horizontalAdvance(name) > CellRect(index, NameRow).width() - 2 * Padding ? name : QString();
}

// --- painting

void TVNReportLineEditor::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  // Later layers cover earlier ones: background, cells, texts, the dashed margin, and on top the
  // name being dragged.
  painter.fillRect(rect(), Qt::white);
  painter.fillRect(0, 0, width(), TitleHeight, VNColor::Normal);
  painter.fillRect(0, 0, RulerSize, FRowTop[RowCount], VNColor::Normal);
  painter.fillRect(0, 0, width(), 1, VNColor::Frame);
  painter.setFont(GetAppFont(FIsActive));
  painter.drawText(QRect(btnColumns->width() + 6, 0, width(), TitleHeight), Qt::AlignVCenter, Title);
  PaintGrid(painter);
  PaintTexts(painter);
  painter.setPen(QPen(Qt::red, 1, Qt::DashLine));
  painter.drawLine(ToPixel(FDruckBreite), 0, ToPixel(FDruckBreite), height());
  if (FDrag == Moving && std::abs(FMouseX - FPressX) > GripWidth)
    PaintMove(painter);
}

void TVNReportLineEditor::PaintGrid(QPainter &painter) const
{
  // The caption row is painted even if the line prints no header; it then has this paler colour
  // and PaintTexts leaves it empty.
  const QColor caption = Line.HeaderAusgeben() ? CaptionCell : Lighter(VNColor::Normal, 80);
  for (int i = 0; i < Line.Columns.size(); ++i) {
    if (!Line.Columns[i].ShowField)
      continue;
    PaintName(painter, i, CellRect(i, NameRow));
    painter.fillRect(CellRect(i, CaptionRow), FIsActive && Line.Columns[i].IsSelected ? SelectedCell : caption);
    painter.setPen(GridLine);
    // A one-pixel frame reaches one pixel past the width and height of its rectangle. Moved up and
    // left by one, the frames of neighbouring cells share their lines.
    for (const TRow row : {NameRow, CaptionRow, DemoRow})
      painter.drawRect(CellRect(i, row).translated(-1, -1));
  }
}

void TVNReportLineEditor::PaintName(QPainter &painter, int index, const QRect &rect) const
{
  const TLineColumn &column = Line.Columns[index];
  const QRect room = rect.adjusted(Padding, 0, -Padding, 0);
  // A name that is too wide is set to the left, so that its beginning stays readable whatever the
  // format of the column.
  const bool fits = fontMetrics().horizontalAdvance(column.GetDescription()) <= room.width();
  const int alignment = !fits || column.Format == tfLeft ? Qt::AlignLeft
                        : column.Format == tfCenter      ? Qt::AlignHCenter
                                                         : Qt::AlignRight;
  painter.fillRect(rect, Lighter(VNColor::Normal, 50));
  // The width above was measured with the font of the widget, but paintEvent leaves the font of
  // the title in the painter.
  painter.setFont(font());
  painter.setPen(VNColor::Text);
  painter.drawText(room, alignment | Qt::AlignVCenter | Qt::TextSingleLine, column.GetDescription());
}

void TVNReportLineEditor::PaintTexts(QPainter &painter) const
{
  // The canvas works in tenths of a millimetre, so pixel positions are divided by the scale: at
  // 0.4 pixels per tenth, pixel 80 lies at 200.
  const double scale = FZoom.PixelsPerTenth();
  const TTextMetrics metrics = GetTextMetricsInfo(FDefaultFont, 254);
  TFont captionFont = FDefaultFont;
  captionFont.Color = Qt::blue;
  TPageCanvas canvas(&painter, 254, scale);
  for (int i = 0; i < Line.Columns.size(); ++i) {
    const TLineColumn &column = Line.Columns[i];
    if (!column.ShowField)
      continue;
    const auto place = [&](TRow row, int descent) {
      return GetCellPlace(RulerSize / scale, (FRowTop[row + 1] - Padding) / scale, descent, Line.XPosOf(i),
                          column.Breite, metrics.AvgCharWidth);
    };
    if (Line.HeaderAusgeben())
      DrawCell(canvas, place(CaptionRow, metrics.Descent), column.GetDisplayText(), captionFont, column.Format);
    DrawCell(canvas, place(DemoRow, FLineDist), column.DemoText, column.Font.value_or(FDefaultFont), column.Format);
  }
}

// The name follows the mouse, and a marker shows where the column will go.
void TVNReportLineEditor::PaintMove(QPainter &painter) const
{
  QRect name = CellRect(FDragColumn, NameRow);
  name.translate(FMouseX - FPressX, 0);
  painter.setOpacity(0.7);
  PaintName(painter, FDragColumn, name);
  DrawFrameRect(painter, name, TCtrlState::Focused);
  painter.setOpacity(1);
  if (const int target = DropColumn(); target != FDragColumn) {
    const QRect cell = CellRect(target, NameRow);
    // On the way right the marker stands behind the target column, on the way left before it.
    // Dragging column 1 onto column 3 marks the right edge of 3.
    const int x = target > FDragColumn ? cell.right() : cell.left() - 1;
    DrawInsertMarker(painter, {x - 10, cell.bottom() + 1, 21, 11}, {x - 3, cell.top(), 6, cell.height()});
  }
}

// --- mouse

void TVNReportLineEditor::mousePressEvent(QMouseEvent *event)
{
  const QPoint pos = event->pos();
  const int index = pos.y() < TitleHeight ? -1 : ColumnAt(pos.x());
  const bool toggle = event->modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
  FPressX = FMouseX = pos.x();
  FDrag = None;
  emit Activated();
  if (event->button() == Qt::RightButton && index >= 0) {
    // A right click on a selected column leaves the selection as it is.
    if (!Line.Columns[index].IsSelected)
      Line.Select(index);
    Line.LastClicked = index;
    emit ShowLayoutMenu(mapToGlobal(QPoint(pos.x(), FRowTop[RowCount])));
  } else if (event->button() != Qt::LeftButton)
    return;
  else if (const int border = BorderAt(pos); border >= 0) {
    // The border is tested before the cell, since its grip reaches into the cells on both sides.
    FDrag = Sizing;
    FDragColumn = border;
    FPressBreite = Line.Columns[border].Breite;
  } else if (index >= 0) {
    Line.Select(index, toggle);
    // Only a press in the name row can begin a move; one on the caption or the example just
    // selects.
    FDrag = EditErlaubt && pos.y() < FRowTop[CaptionRow] ? Moving : None;
    FDragColumn = index;
  }
  update();
}

void TVNReportLineEditor::mouseMoveEvent(QMouseEvent *event)
{
  FMouseX = event->pos().x();
  if (FDrag == None) {
    setCursor(BorderAt(event->pos()) >= 0 ? Qt::SplitHCursor : Qt::ArrowCursor);
    setToolTip(HintAt(event->pos()));
  } else if (FDrag == Sizing) {
    // Measured from the press and not from the last move, so rounding does not add up. At 0.4
    // pixels per tenth, 10 pixels to the right turn a width of 100 into 125. The signal goes out
    // only if the width really changes.
    const int wider = int(std::lround((FMouseX - FPressX) / FZoom.PixelsPerTenth()));
    const int breite = std::max(TReportLineColumns::LeastWidth, FPressBreite + wider);
    if (std::exchange(Line.Columns[FDragColumn].Breite, breite) != breite)
      emit Geaendert();
  } else
    update();
}

void TVNReportLineEditor::mouseReleaseEvent(QMouseEvent *event)
{
  FMouseX = event->pos().x();
  const int target = DropColumn();
  // Ends either kind of drag, but only Moving with a new target changes the order.
  if (std::exchange(FDrag, None) == Moving && target != FDragColumn) {
    Line.MoveColumn(FDragColumn, target);
    emit Geaendert();
  }
  Refresh(FDefaultFont, FDruckBreite, FIsActive);
}
