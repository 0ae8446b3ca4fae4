/*
 * Shows small labels with error texts at cells of the focused row. Add creates a label and Clear
 * deletes some or all of them; Place lays them all out again and has to run whenever the cells
 * move.
 */
#include "platform/grid/GridMarks.h"

namespace {
constexpr int Offset = 2; // from the lower left corner of the cell
} // namespace

TGridMarks::TGridMarks(TGridView &view)
    : FView(view)
{
}

TGridMarks::~TGridMarks() = default;

void TGridMarks::Add(TGridColumn *column, const QString &text, bool ofInput)
{
  // The mark owns the label although the viewport is its parent, so it has to go before the
  // viewport, which would delete the label too.
  auto label = std::make_unique<QLabel>(text, FView.viewport());
  label->setAttribute(Qt::WA_TransparentForMouseEvents); // a click goes to the cell below
  QPalette palette = label->palette();
  palette.setColor(QPalette::Window, TGridView::Style().ErrorFill);
  palette.setColor(QPalette::WindowText, TGridView::Style().ErrorText);
  label->setPalette(palette);
  label->setBackgroundRole(QPalette::Window); // not that of the view
  label->setForegroundRole(QPalette::WindowText);
  label->setAutoFillBackground(true);
  label->setMargin(3);
  label->setFont(FView.font());
  // Place needs the final size.
  label->adjustSize();
  FMarks.push_back({column, std::move(label), ofInput});
  Place();
}

void TGridMarks::Clear(bool ofInputOnly)
{
  std::erase_if(FMarks, [&](const TMark &mark) { return mark.OfInput || !ofInputOnly; });
}

void TGridMarks::Place()
{
  QList<QRect> taken; // no mark covers another one
  for (const TMark &mark : FMarks) {
    const QRect cell = FView.CellRect(FView.FocusedRow(), mark.Column);
    mark.Label->setVisible(!cell.isEmpty());
    if (cell.isEmpty())
      continue;
    const QSize size = mark.Label->size(), room = FView.viewport()->size();
    // A cell that ends at 180 with a label 22 high needs 204 pixels; in a viewport of 200 the
    // label goes above the cell.
    const bool below = cell.bottom() + Offset + size.height() <= room.height();
    QRect place(std::clamp(cell.left() + Offset, 0, std::max(0, room.width() - size.width())),
                below ? cell.bottom() + Offset : cell.top() - Offset - size.height(), size.width(), size.height());
    // Moves away from the cell by its own height until the place is free, so marks added earlier
    // stay nearest.
    while (std::ranges::any_of(taken, [&](const QRect &other) { return other.intersects(place); }))
      place.translate(0, below ? size.height() : -size.height());
    taken += place;
    mark.Label->move(place.topLeft());
    mark.Label->raise();
  }
}
