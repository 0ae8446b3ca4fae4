/*
 * Lays parts out side by side and breaks a long row into several lines when the width does not
 * suffice. CanWrap decides whether breaking is possible, Fields ties labels to their fields, and
 * Lines fills the lines from these groups. heightForWidth and setGeometry use the same test and
 * the same Lines, so the height asked for matches the lines laid out.
 */
#include "foundation/controls/FieldRow.h"

#include <QLabel>

// One with a table or list in it shrinks by itself, and a short one has room in every window.
bool TFieldRow::CanWrap() const
{
  constexpr int LongRow = 500;
  // Must call the base class's minimumSize: the one of this class calls CanWrap, which would never
  // end.
  return QHBoxLayout::minimumSize().width() > LongRow && !(expandingDirections() & Qt::Vertical);
}

bool TFieldRow::hasHeightForWidth() const
{
  return CanWrap() || TPacked::hasHeightForWidth();
}

QList<TFieldRow::TLine> TFieldRow::Fields() const
{
  QList<TLine> fields;
  const QLabel *label = nullptr;
  for (int i = 0; i < count(); ++i) {
    QLayoutItem *item = itemAt(i);
    if (item->isEmpty() || item->sizeHint().isEmpty()) // the free room between them
      continue;
    // The label joins only the next filled item, and only if that is its buddy. Skipped items
    // leave label as it is, so free room between the two does not part them.
    if (label && label->buddy() && label->buddy() == item->widget())
      fields.last() += item;
    else
      fields += TLine{item};
    label = qobject_cast<QLabel *>(item->widget());
  }
  return fields;
}

int TFieldRow::WidthOf(const TLine &items) const
{
  // Starts one gap below zero, as n items have n - 1 gaps: 60 and 100 with spacing 8 give -8 + 68
  // + 108 = 168.
  int width = -spacing();
  for (const QLayoutItem *item : items)
    width += spacing() + item->sizeHint().width();
  return width;
}

int TFieldRow::HeightOf(const TLine &items)
{
  int height = 0;
  for (const QLayoutItem *item : items)
    height = std::max(height, item->sizeHint().height());
  return height;
}

QList<TFieldRow::TLine> TFieldRow::Lines(int width) const
{
  const QMargins margins = contentsMargins();
  const int room = width - margins.left() - margins.right();
  QList<TLine> lines;
  for (const TLine &field : Fields())
    if (!lines.isEmpty() && WidthOf(lines.last() + field) <= room)
      lines.last() += field;
    else
      lines += field;
  return lines;
}

QSize TFieldRow::minimumSize() const
{
  QSize least = QHBoxLayout::minimumSize();
  if (!CanWrap())
    return least;
  int widest = 0;
  for (const TLine &field : Fields())
    widest = std::max(widest, WidthOf(field));
  const QMargins margins = contentsMargins();
  // The row may shrink until its widest field just fits; it never asks for more than the unbroken
  // row.
  least.setWidth(std::min(least.width(), widest + margins.left() + margins.right()));
  return least;
}

int TFieldRow::heightForWidth(int width) const
{
  if (!CanWrap() || width >= QHBoxLayout::minimumSize().width())
    return TPacked::hasHeightForWidth() ? TPacked::heightForWidth(width) : sizeHint().height();
  const QMargins margins = contentsMargins();
  int height = margins.top() + margins.bottom() - spacing();
  for (const TLine &line : Lines(width))
    height += spacing() + HeightOf(line);
  return height;
}

void TFieldRow::setGeometry(const QRect &rect)
{
  if (!CanWrap() || rect.width() >= QHBoxLayout::minimumSize().width())
    return TPacked::setGeometry(rect);
  // Only stores the rectangle; QHBoxLayout's version would set all items in one line again.
  QLayout::setGeometry(rect);
  const QRect room = rect.marginsRemoved(contentsMargins());
  int y = room.top();
  for (const TLine &line : Lines(rect.width())) {
    int x = room.left();
    const int height = HeightOf(line);
    for (QLayoutItem *item : line) {
      const QSize size = item->sizeHint();
      // Centred in the height of its line, and cut at the right edge if a single field is wider
      // than the room.
      item->setGeometry(
          {x, y + (height - size.height()) / 2, std::min(size.width(), room.right() + 1 - x), size.height()});
      x += size.width() + spacing();
    }
    y += height + spacing();
  }
}
