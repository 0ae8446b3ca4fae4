#pragma once

#include <QStyledItemDelegate>

inline constexpr int CaptionRole = Qt::UserRole; // the native text of an item

// Items of lists and drop-down lists, with room between their lines.
class TVNItemDelegate : public QStyledItemDelegate
{
public:
  using QStyledItemDelegate::QStyledItemDelegate;
  QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override
  {
    return QStyledItemDelegate::sizeHint(option, index) + QSize(0, 4);
  }
};
