#pragma once

#include <QWidget>

// Stands on the monitor of the last run until the next window of the program is shown.
class TTolvaSplashForm : public QWidget
{
public:
  explicit TTolvaSplashForm(int monitor);

protected:
  void paintEvent(QPaintEvent *) override;
  bool eventFilter(QObject *watched, QEvent *event) override;
};
