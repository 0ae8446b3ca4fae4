/*
 * Draws label items at the current zoom and turns mouse and keys into changes of the shared item
 * list. A press picks an item, records its state and chooses a drag style; moves work out the new
 * position or width from that record, and the release ends the drag or selects what the dotted
 * frame encloses. Items are kept in millimetres and converted to pixels just for painting and hit
 * testing. Signals tell the owner about changes, and after changing items or zoom itself the owner
 * has to call Refresh.
 */
#include "reports/editors/VNLabelFieldsEditor.h"

#include "foundation/controls/Style.h"
#include "platform/canvas/PageCanvas.h"

#include <QMouseEvent>
#include <QPainter>
#include <cmath>

namespace {
// Both are pixels: Grip is the depth of the strip at a side edge where a drag resizes, Handle the
// side of the black squares.
constexpr int Grip = 4, Handle = 5;
constexpr QColor Silver = VNColor::Rgb(0xC0C0C0), Lime = VNColor::Rgb(0x00D000), Blue = VNColor::Rgb(0x0000FF),
                 Purple = VNColor::Rgb(0x800080);
} // namespace

// Items and zoom are held by reference, so both must outlive the widget. Mouse tracking delivers
// moves without a pressed button, which the cursor over a side edge depends on.
TVNLabelFieldsEditor::TVNLabelFieldsEditor(TLabelItems &items, const TLayoutZoom &zoom)
    : FItems(items),
      FZoom(zoom)
{
  setObjectName("LabelFieldsEditor");
  setFocusPolicy(Qt::StrongFocus);
  setMouseTracking(true);
}

void TVNLabelFieldsEditor::Refresh()
{
  // The extra pixel makes room for the closing frame line: 100 mm at 4 pixels each end at pixel
  // 400, which needs a width of 401.
  setFixedSize(FZoom.MMToPixel(FItems.SizeMM.width()) + 1, FZoom.MMToPixel(FItems.SizeMM.height()) + 1);
  update();
}

QRect TVNLabelFieldsEditor::RectOf(const TLabelItem &item) const
{
  const QRectF mm = FItems.RectOf(item);
  // Built from two corners, a QRect includes both: 10 to 30 mm at 4 pixels each gives pixels 40 to
  // 120, a width of 81. The painting code therefore takes one off before drawRect, which draws one
  // pixel further.
  return {QPoint(FZoom.MMToPixel(mm.left()), FZoom.MMToPixel(mm.top())),
          QPoint(FZoom.MMToPixel(mm.right()), FZoom.MMToPixel(mm.bottom()))};
}

// --- painting

void TVNLabelFieldsEditor::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  const QRect frame = rect().adjusted(0, 0, -1, -1);
  painter.fillRect(rect(), Qt::white);
  for (const TLabelItem &item : FItems.Items)
    if (!item.IsLinie() && item.PictureSize.isEmpty())
      painter.fillRect(RectOf(item), VNColor::Slide);
  painter.setPen(VNColor::Frame);
  painter.drawRect(frame);
  if (!MarginsMM.isNull()) {
    const QRect inner = frame.marginsRemoved((MarginsMM * FZoom.PixelsPerMM()).toMargins());
    painter.setPen(Purple);
    // QRect::bottom() and right() name the last pixel inside, so one is added to reach the margin
    // itself. With a frame 400 wide and a margin of 40, right() is 359 and the line stands at 360.
    for (const int y : {inner.top(), inner.bottom() + 1})
      painter.drawLine(0, y, width(), y);
    for (const int x : {inner.left(), inner.right() + 1})
      painter.drawLine(x, 0, x, height());
  }
  // Pictures are painted in a first pass so that texts and lines lie over them, whatever their
  // order in the list.
  for (const bool pictures : {true, false})
    for (const TLabelItem &item : FItems.Items)
      if (item.IsGrafik == pictures)
        PaintItem(painter, item);
  if (OnPaintPage) {
    // An inch has 254 tenths of a millimetre, so the callback draws in tenths; PaintItem passes
    // 25.4 and draws in millimetres.
    TPageCanvas canvas(&painter, 254, FZoom.PixelsPerTenth());
    OnPaintPage(canvas);
  }
  PaintSelection(painter);
  if (FDragStyle == dsSelect) {
    painter.setPen(QPen(Qt::black, 1, Qt::DotLine));
    painter.drawRect(QRect::span(FPress, FMouse));
  }
}

void TVNLabelFieldsEditor::PaintItem(QPainter &painter, const TLabelItem &item) const
{
  const QRect box = RectOf(item);
  painter.setPen(Silver);
  painter.drawRect(box.adjusted(0, 0, -1, -1));
  if (item.IsGrafik && item.PictureSize.isEmpty()) {
    painter.setFont(font());
    painter.setPen(VNColor::Text);
    // The name is centred in the part of the box that lies on the label, so it stays readable when
    // the picture hangs over the edge.
    painter.drawText((box & rect()).adjusted(Grip, Grip, -Grip, -Grip), item.DisplayText(),
                     QTextOption(Qt::AlignCenter));
    return;
  }
  const QRectF mm = FItems.RectOf(item);
  TPageCanvas canvas(&painter, 25.4, FZoom.PixelsPerMM());
  // Dividing 2 pixels by the scale keeps a line equally thick on screen at each zoom.
  if (item.IsGrafik)
    canvas.DrawPicture(item.Dateiname, mm.left(), mm.bottom(), mm.width());
  else if (item.IsLinie())
    canvas.DrawLine(mm.bottomLeft(), mm.bottomRight(), 2.0 / FZoom.PixelsPerMM());
  else {
    canvas.SetFont(FItems.FontOf(item));
    canvas.DrawText(mm.left(), mm.right(), mm.bottom(), item.DisplayText(), item.Format);
  }
}

// Two guide lines cross where the lead item is anchored.
void TVNLabelFieldsEditor::PaintSelection(QPainter &painter) const
{
  const TLabelItem *lead = FItems.Lead;
  if (!lead)
    return;
  const bool isSingle = FItems.Selected.size() == 1;
  for (const TLabelItem *item : FItems.Selected) {
    // Blue marks the lead only among several items. The outline gets thinner during a drag.
    painter.setPen(QPen(item == lead && !isSingle ? Blue : Lime, FDragStyle == dsNone ? 2 : 1));
    painter.drawRect(RectOf(*item).adjusted(0, 0, -1, -1));
  }
  const QRect box = RectOf(*lead);
  const int anchor = lead->Format == tfRight ? box.right() : lead->Format == tfCenter ? box.center().x() : box.left();
  painter.setPen(isSingle ? Lime : Blue);
  painter.drawLine(0, box.bottom(), width(), box.bottom());
  painter.drawLine(anchor, 0, anchor, height());
  // Handles appear only where a resize can start: one selected item, no drag in progress and not
  // IsGanz, the same conditions as in DragStyleAt.
  if (isSingle && FDragStyle == dsNone && !lead->IsGanz())
    for (const int x : {box.left(), box.right()})
      for (const int y : {box.top(), box.center().y(), box.bottom()})
        painter.fillRect(x - Handle / 2, y - Handle / 2, Handle, Handle, Qt::black);
}

// --- mouse and keys

bool TVNLabelFieldsEditor::IsOnLetters(const TLabelItem &item, int x) const
{
  const QRect box = RectOf(item);
  const double width = GetTextWidth(FItems.FontOf(item), item.DisplayText(), 25.4 * FZoom.PixelsPerMM());
  // With a box of 100 pixels and a text of 40 there are 60 to spare: Format 0 starts at 0, 1 at 30
  // and 2 at 60.
  const double left = box.left() + (box.width() - width) * item.Format / 2; // none, half or all of the room
  return !item.IsGrafik && (item.IsLinie() || (x >= left && x <= left + width));
}

// Texts lie over pictures, but their empty part does not keep the mouse from what is selected. Else the newest.
TLabelItem *TVNLabelFieldsEditor::ItemAt(const QPoint &pos) const
{
  // Tuples compare from left to right, with false below true. Over the empty part of an unselected
  // text, a selected picture beneath wins by its third value; over the letters the text wins by
  // the second.
  const auto rank = [&](const TLabelItem &item) {
    const bool isSelected = FItems.IsSelected(item), isPlaceholder = item.IsGrafik && item.PictureSize.isEmpty();
    const bool isOnTop = isSelected && (!item.IsGrafik || isPlaceholder);
    return std::tuple(isOnTop, IsOnLetters(item, pos.x()), isSelected, !item.IsGrafik);
  };
  TLabelItem *found = nullptr;
  for (TLabelItem &item : FItems.Items) {
    // Lines are thin, and the handles of a selected item stick out by 2 pixels, so both can be
    // caught slightly outside their box.
    const int reach = item.IsLinie() || FItems.IsSelected(item) ? Handle / 2 : 0;
    if (RectOf(item).adjusted(-reach, -reach, reach, reach).contains(pos) && (!found || rank(item) >= rank(*found)))
      found = &item;
  }
  return found;
}

TVNLabelFieldsEditor::TDragStyle TVNLabelFieldsEditor::DragStyleAt(const QPoint &pos) const
{
  const TLabelItem *item = ItemAt(pos);
  // Only the lead can be dragged, so the press must update the selection before it asks for the
  // style. An item just toggled out of the selection gives dsNone.
  if (!item || item != FItems.Lead)
    return dsNone;
  if (FItems.Selected.size() > 1 || item->IsGanz())
    return dsMove;
  const QRect box = RectOf(*item);
  // The right edge is tested first, so an item narrower than the two strips can still be widened.
  return pos.x() >= box.right() - Grip ? dsSizeRight : pos.x() <= box.left() + Grip ? dsSizeLeft : dsMove;
}

void TVNLabelFieldsEditor::mousePressEvent(QMouseEvent *event)
{
  const bool toggle = event->modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
  const bool isLeft = event->button() == Qt::LeftButton;
  FPress = FMouse = event->pos();
  FDragStyle = dsNone;
  TLabelItem *item = ItemAt(FPress);
  if (item) {
    // A right click with Ctrl or Shift on an already selected item does not toggle it, as the menu
    // is about to open for it.
    FItems.SelectField(*item, toggle && (isLeft || !FItems.IsSelected(*item)));
    // DragTo measures from these copies, so rounding errors do not add up over many small moves.
    FAtPress = *item;
    FRectAtPress = FItems.RectOf(*item);
    FKeepsTop = item->IsGrafik && FPress.y() > RectOf(*item).center().y() + Grip;
  } else if (!toggle)
    FItems.ClearSelectedFields();
  if (isLeft)
    FDragStyle = item ? DragStyleAt(FPress) : dsSelect;
  else if (item && event->button() == Qt::RightButton)
    emit ShowLayoutMenu();
  emit SelectionChanged();
  update();
}

void TVNLabelFieldsEditor::mouseMoveEvent(QMouseEvent *event)
{
  FMouse = event->pos();
  const TDragStyle style = FDragStyle == dsNone ? DragStyleAt(FMouse) : FDragStyle;
  // Outside the widget a move is suspended and the items stay at their last place; resizing goes
  // on.
  const bool isRefused = FDragStyle == dsMove && !rect().contains(FMouse);
  setCursor(isRefused                                     ? Qt::ForbiddenCursor
            : style == dsSizeLeft || style == dsSizeRight ? Qt::SizeHorCursor
            : FDragStyle == dsMove                        ? Qt::SizeAllCursor
                                                          : Qt::ArrowCursor);
  if (FDragStyle == dsNone || isRefused)
    return;
  if (FDragStyle != dsSelect && FItems.Lead)
    DragTo(FMouse);
  update();
}

void TVNLabelFieldsEditor::DragTo(const QPoint &pos)
{
  TLabelItem &lead = *FItems.Lead;
  const QRectF before = FItems.RectOf(lead);
  // Distances are rounded to whole millimetres: at 4 pixels each, 5 pixels count as 1 mm and 6 as
  // 2.
  const int dx = FZoom.PixelToMM(pos.x() - FPress.x()), dy = FZoom.PixelToMM(pos.y() - FPress.y());
  // Only the difference to the present position is applied. An item pressed at 10 and now at 13,
  // with dx 5, moves by 2, and a second call with the same mouse position moves nothing.
  if (FDragStyle == dsMove)
    FItems.MoveSelectedFields({FAtPress.XPos + dx - lead.XPos, FAtPress.YPos + dy - lead.YPos});
  else if (FDragStyle == dsSizeRight) {
    // Sideways movement decides; the vertical one counts only while dx is 0. A picture of 40 by 20
    // mm pulled down by 3 gets 6 mm wider.
    const int byHeight = FKeepsTop ? int(dy * FRectAtPress.width() / FRectAtPress.height()) : 0;
    lead.Breite = std::max(TLabelItems::LeastWidth, FAtPress.Breite + (dx == 0 ? byHeight : dx));
  } else {
    // The right edge stays put: from position 10 and width 40 it is 50, so dx of -15 stops at
    // position 0 with width 50.
    const int right = FAtPress.XPos + FAtPress.Breite;
    lead.XPos = std::max(0, std::min(FAtPress.XPos + dx, right - TLabelItems::LeastWidth));
    lead.Breite = right - lead.XPos;
  }
  if (FKeepsTop && FDragStyle != dsMove) // the corner follows the mouse, and the upper edge stays
    lead.YPos = FAtPress.YPos + int(std::lrint(FItems.RectOf(lead).height() - FRectAtPress.height()));
  // Movement too small to change the rounded rectangle does not mark the layout as changed.
  if (FItems.RectOf(lead) != before)
    emit Geaendert();
}

void TVNLabelFieldsEditor::mouseReleaseEvent(QMouseEvent *event)
{
  if (std::exchange(FDragStyle, dsNone) == dsSelect) {
    const double scale = FZoom.PixelsPerMM();
    // The frame may have been pulled in any direction, hence normalized(). These millimetres are
    // not rounded.
    FItems.SelectWithin(QRectF(QPointF(FPress) / scale, event->position() / scale).normalized());
    emit SelectionChanged();
  }
  unsetCursor();
  update();
}

void TVNLabelFieldsEditor::keyPressEvent(QKeyEvent *event)
{
  static const QHash<int, QPoint> arrows = {
      {Qt::Key_Left, {-1, 0}}, {Qt::Key_Right, {1, 0}}, {Qt::Key_Up, {0, -1}}, {Qt::Key_Down, {0, 1}}};
  // Keys are passed on during a drag, because deleting or moving the lead would no longer agree
  // with the state recorded at the press.
  if (!FItems.Lead || FDragStyle != dsNone)
    return QWidget::keyPressEvent(event);
  if (event->key() == Qt::Key_Delete)
    FItems.DeleteSelectedFields();
  else if (arrows.contains(event->key()))
    FItems.MoveSelectedFields(arrows[event->key()]);
  else
    return QWidget::keyPressEvent(event);
  emit Geaendert();
  update();
}
