#pragma once

#include "foundation/controls/Panels.h"

#include <QTabBar>
#include <QTabWidget>

// Pages with tabs:
//     TBuild pages = page.Panel(VN(pcPages));
//     TBuild address = pages.Panel(VN(tsAdresse), "Adresse");
class TVNPageControl : public QTabWidget
{
  Q_OBJECT
public:
  explicit TVNPageControl(QWidget *parent = nullptr);

signals:
  void Changed();

protected:
  void keyPressEvent(QKeyEvent *event) override;
};

// Its caption stands on the tab.
class TVNPage : public TVNPanel
{
  Q_OBJECT
public:
  using TVNPanel::TVNPanel;

protected:
  void CaptionChanged() override;
};

// Tabs alone; the window shows what belongs to the chosen one. Their texts are given translated.
class TVNWorkTab : public QTabBar
{
  Q_OBJECT
public:
  explicit TVNWorkTab(QWidget *parent = nullptr);

signals:
  void Changed();
};
