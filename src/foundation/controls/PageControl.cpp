#include "foundation/controls/PageControl.h"

TVNPageControl::TVNPageControl(QWidget *parent)
    : QTabWidget(parent)
{
  connect(this, &QTabWidget::currentChanged, this, &TVNPageControl::Changed);
}

void TVNPage::CaptionChanged()
{
  for (QWidget *parent = parentWidget(); parent; parent = parent->parentWidget())
    if (auto *pages = qobject_cast<QTabWidget *>(parent))
      return pages->setTabText(pages->indexOf(this), Caption());
}

TVNWorkTab::TVNWorkTab(QWidget *parent)
    : QTabBar(parent)
{
  setExpanding(false);
  setDrawBase(false);
  connect(this, &QTabBar::currentChanged, this, &TVNWorkTab::Changed);
}
