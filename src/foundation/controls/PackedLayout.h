#pragma once

#include <QGridLayout>
#include <QWidget>

// A layout that leaves free room at its end when nothing in it wants to grow, instead of spreading its parts.
template <class TLayout> class TPacked : public TLayout
{
public:
  explicit TPacked(Qt::Orientations directions)
      : FDirections(directions)
  {
  }
  void setGeometry(const QRect &rect) override
  {
    QSize size = rect.size();
    const QSize hint = this->sizeHint();
    const Qt::Orientations growing = this->expandingDirections();
    if (FDirections & Qt::Horizontal && !(growing & Qt::Horizontal))
      size.setWidth(std::min(size.width(), hint.width()));
    if (FDirections & Qt::Vertical && !(growing & Qt::Vertical))
      size.setHeight(
          std::min(size.height(), this->hasHeightForWidth() ? this->heightForWidth(size.width()) : hint.height()));
    TLayout::setGeometry(QRect(rect.topLeft(), size));
  }

private:
  const Qt::Orientations FDirections;
};

// Rows of a caption and its field, or of one part over the full width.
class TRows : public TPacked<QGridLayout>
{
public:
  explicit TRows(QWidget *container)
      : TPacked(Qt::Vertical)
  {
    setColumnStretch(1, 1);
    container->setLayout(this);
  }
};
