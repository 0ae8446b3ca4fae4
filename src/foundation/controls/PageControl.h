#pragma once

#include <QTabBar>
#include <QTabWidget>

// Pages with tabs. The tab shows the page's window title, which is translated like any other caption.
class TVNPageControl : public QTabWidget
{
  Q_OBJECT
public:
  explicit TVNPageControl(QWidget *parent = nullptr);

signals:
  void Changed();

protected:
  void tabInserted(int index) override;
  bool eventFilter(QObject *page, QEvent *event) override;
};

// Tabs alone; the window shows what belongs to the chosen one.
class TVNWorkTab : public QTabBar
{
  Q_OBJECT
public:
  explicit TVNWorkTab(QWidget *parent = nullptr);

signals:
  void Changed();
};
