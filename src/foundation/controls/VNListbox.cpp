/*
 * Fills lists whose items show caption and detail as one text while the bare caption stays under
 * CaptionRole, and turns Qt's own notifications into the signals of the control. A row that does
 * not exist does no harm: Caption gives an empty text, IsChecked false, and SetChecked does
 * nothing.
 */
#include "foundation/controls/VNListbox.h"

#include "foundation/controls/VNItemDelegate.h"

TVNListbox::TVNListbox(QWidget *parent)
    : TVNInput<QListWidget>(parent)
{
  setItemDelegate(new TVNItemDelegate(this));
  connect(this, &QListWidget::itemSelectionChanged, this, &TVNListbox::Changed); // a click moves the current row first
}

TVNAdvancedListbox::TVNAdvancedListbox(QWidget *parent)
    : TVNListbox(parent)
{
  connect(this, &QListWidget::itemChanged, this, [this](QListWidgetItem *item) {
    if (item->flags() & Qt::ItemIsUserCheckable)
      emit ItemChecked(row(item));
  });
  connect(model(), &QAbstractItemModel::rowsMoved, this, &TVNAdvancedListbox::ItemsMoved);
}

// Complete before the list has it, so that filling a list tells nothing.
QListWidgetItem *TVNAdvancedListbox::Add(const QString &caption, const QString &detail, std::optional<bool> checked)
{
  const bool isMarked = detail == "*";
  // "Graz" with the detail "12" shows as "Graz  12", while Caption still returns "Graz"; the
  // detail "*" appears as a background colour only.
  auto item = std::make_unique<QListWidgetItem>(detail.isEmpty() || isMarked ? caption : caption + "  " + detail);
  item->setData(CaptionRole, caption);
  // Qt makes new items checkable, so the flag has to be taken away from items without a check
  // state; otherwise the itemChanged handler would report them too.
  item->setFlags(item->flags().setFlag(Qt::ItemIsUserCheckable, checked.has_value()));
  if (checked)
    item->setCheckState(*checked ? Qt::Checked : Qt::Unchecked);
  if (isMarked)
    item->setBackground(QColor(0xFF, 0xFF, 0xDD));
  addItem(item.get());
  return item.release(); // owned by the list
}

QString TVNAdvancedListbox::Caption(int row) const
{
  return item(row) ? item(row)->data(CaptionRole).toString() : QString();
}

bool TVNAdvancedListbox::IsChecked(int row) const
{
  return item(row) && item(row)->checkState() == Qt::Checked;
}

void TVNAdvancedListbox::SetChecked(int row, bool checked)
{
  if (item(row))
    item(row)->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
}

void TVNAdvancedListbox::SetMovable(bool movable)
{
  setDragDropMode(movable ? InternalMove : NoDragDrop);
}
