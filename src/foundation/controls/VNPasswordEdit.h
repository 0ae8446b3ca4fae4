#pragma once

#include "foundation/controls/VNInput.h"

#include <QLineEdit>

// A hidden text that its button shows. It is kept as typed, blanks included.
class TVNPasswordEdit : public TVNInput<QLineEdit>
{
  Q_OBJECT
public:
  explicit TVNPasswordEdit(QWidget *parent = nullptr);
  bool IsNull() const override { return text().isEmpty(); }

signals:
  void Changed();
};
