#pragma once

#include "foundation/controls/PackedLayout.h"

// Parts side by side. When their window is too narrow for a long row, it goes on in further lines, and each field keeps
// its label.
class TFieldRow : public TPacked<QHBoxLayout>
{
public:
  TFieldRow()
      : TPacked(Qt::Horizontal)
  {
  }
  QSize minimumSize() const override;
  bool hasHeightForWidth() const override;
  int heightForWidth(int width) const override;
  int minimumHeightForWidth(int width) const override { return heightForWidth(width); }
  void setGeometry(const QRect &rect) override;

private:
  using TLine = QList<QLayoutItem *>;
  bool CanWrap() const;
  QList<TLine> Fields() const; // what stays together
  QList<TLine> Lines(int width) const;
  int WidthOf(const TLine &items) const;
  static int HeightOf(const TLine &items);
};
