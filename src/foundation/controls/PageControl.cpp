/*
 * Pages with tabs and a bare row of tabs, thin additions to Qt's own that pass currentChanged on
 * as Changed.
 */
#include "foundation/controls/PageControl.h"

#include "foundation/controls/InputControl.h"

#include <QKeyEvent>

TVNPageControl::TVNPageControl(QWidget *parent)
    : QTabWidget(parent)
{
  connect(this, &QTabWidget::currentChanged, this, &TVNPageControl::Changed);
}

// Ctrl+Tab turns the page, which hides the field in use.
void TVNPageControl::keyPressEvent(QKeyEvent *event)
{
  const bool turns = event->key() == Qt::Key_Tab || event->key() == Qt::Key_Backtab;
  // Other keys skip the check. When it fails, Qt never sees the key and the page stays.
  if (!turns || CheckActiveInput(this))
    QTabWidget::keyPressEvent(event);
}

void TVNPage::CaptionChanged()
{
  // The tab widget holds its pages in an inner stack, so it is found further up, not as the direct
  // parent.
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
