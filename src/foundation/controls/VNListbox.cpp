#include "foundation/controls/VNListbox.h"

namespace {
constexpr int CaptionRole = Qt::UserRole;

// Moves the whole item to the right.
class TIndentDelegate : public QStyledItemDelegate
{
public:
  using QStyledItemDelegate::QStyledItemDelegate;
  void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override
  {
    QStyleOptionViewItem indented = option;
    indented.rect.setLeft(option.rect.left() + static_cast<const TVNListbox *>(option.widget)->ItemIndent());
    QStyledItemDelegate::paint(painter, indented, index);
  }
};
} // namespace

TVNListbox::TVNListbox(QWidget *parent)
    : TVNInput<QListWidget>(parent)
{
  setItemDelegate(new TIndentDelegate(this));
  connect(this, &QListWidget::currentRowChanged, this, &TVNListbox::Changed);
}

void TVNListbox::SetItemIndent(int pixels)
{
  FItemIndent = pixels;
  viewport()->update();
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

QListWidgetItem *TVNAdvancedListbox::AddItem(const QString &caption, const QString &detail)
{
  const bool isMarked = detail == "*";
  auto *item = new QListWidgetItem(detail.isEmpty() || isMarked ? caption : caption + "  " + detail, this);
  item->setData(CaptionRole, caption);
  item->setFlags(item->flags() & ~Qt::ItemIsUserCheckable);
  if (isMarked)
    item->setBackground(QColor(0xFF, 0xFF, 0xDD));
  return item;
}

QListWidgetItem *TVNAdvancedListbox::AddCheckItem(const QString &caption, bool checked, const QString &detail)
{
  const QSignalBlocker quiet(this);
  QListWidgetItem *item = AddItem(caption, detail);
  item->setFlags(item->flags() | Qt::ItemIsUserCheckable);
  item->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
  return item;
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

int TVNAdvancedListbox::VNItemAtPos(int x, int y) const
{
  return indexAt({x, y}).row();
}
