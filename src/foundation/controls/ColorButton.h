#pragma once

#include <QPushButton>

// Shows a colour; a click opens a grid of 48 colours to choose another one.
class TVNColorButton : public QPushButton
{
  Q_OBJECT
public:
  using TNeedsLabel = void;
  explicit TVNColorButton(QWidget *parent = nullptr);
  QColor ColorValue() const { return FColorValue; }
  void SetColorValue(const QColor &color);
  QSize sizeHint() const override { return {50, 25}; }

signals:
  void Changed(); // with every value that is set, also by code

protected:
  void paintEvent(QPaintEvent *) override;

private:
  void ShowGrid();
  QColor FColorValue = Qt::black;
};
