#include "foundation/controls/PageControl.h"

TVNPageControl::TVNPageControl(QWidget *parent)
    : QTabWidget(parent)
{
  setDocumentMode(false);
  connect(this, &QTabWidget::currentChanged, this, &TVNPageControl::Changed);
}

void TVNPageControl::tabInserted(int index)
{
  QWidget *page = widget(index);
  page->installEventFilter(this);
  if (page->windowTitle().isEmpty())
    page->setWindowTitle(tabText(index));
  else
    setTabText(index, page->windowTitle());
}

bool TVNPageControl::eventFilter(QObject *page, QEvent *event)
{
  if (event->type() == QEvent::WindowTitleChange) {
    auto *widget = static_cast<QWidget *>(page);
    setTabText(indexOf(widget), widget->windowTitle());
  }
  return false;
}

TVNWorkTab::TVNWorkTab(QWidget *parent)
    : QTabBar(parent)
{
  setExpanding(false);
  setDrawBase(false);
  connect(this, &QTabBar::currentChanged, this, &TVNWorkTab::Changed);
}
