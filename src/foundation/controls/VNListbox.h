#pragma once

#include "foundation/controls/VNInput.h"

#include <QListWidget>

class TVNListbox : public TVNInput<QListWidget>
{
  Q_OBJECT
public:
  explicit TVNListbox(QWidget *parent = nullptr);
  QSize sizeHint() const override { return {150, 100}; }

signals:
  void Changed(); // another item, also when code chooses it
};

// A list whose items have a caption, a detail text and, when wanted, a check box.
class TVNAdvancedListbox : public TVNListbox
{
  Q_OBJECT
public:
  explicit TVNAdvancedListbox(QWidget *parent = nullptr);
  QListWidgetItem *AddItem(const QString &caption, const QString &detail = {}) // the detail "*" marks the item
  {
    return Add(caption, detail, std::nullopt);
  }
  QListWidgetItem *AddCheckItem(const QString &caption, bool checked, const QString &detail = {})
  {
    return Add(caption, detail, checked);
  }
  QString Caption(int row) const;
  bool IsChecked(int row) const;
  void SetChecked(int row, bool checked);
  void SetMovable(bool movable); // items can be dragged to another place of the list

signals:
  void ItemChecked(int row); // also when code does it
  void ItemsMoved();

private:
  QListWidgetItem *Add(const QString &caption, const QString &detail, std::optional<bool> checked);
};
