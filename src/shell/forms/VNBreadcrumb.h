#pragma once

#include <QWidget>

// A folder as the chain of its names; a click on one goes there. Of a long chain the end is shown.
class TVNBreadcrumb : public QWidget
{
  Q_OBJECT
public:
  explicit TVNBreadcrumb(QWidget *parent = nullptr);
  QString Path() const { return FPath; } // with the slash at its end
  void SetPath(const QString &folder);
  QSize sizeHint() const override { return {200, fontMetrics().height() + 10}; }

signals:
  void Changed(); // also when code sets it

protected:
  void paintEvent(QPaintEvent *) override;
  void mousePressEvent(QMouseEvent *event) override;

private:
  struct TCrumb {
    QString Text, Path;
    QRect Place;
  };
  QList<TCrumb> Crumbs() const;

  QString FPath;
};
