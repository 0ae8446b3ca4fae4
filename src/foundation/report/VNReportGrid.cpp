#include "foundation/report/VNReportGrid.h"
#include "platform/windows/Feedback.h"

#include <QAbstractScrollArea>
#include <QKeyEvent>
#include <QLabel>
#include <QPaintEvent>
#include <QPainter>
#include <QScrollBar>
#include <QVBoxLayout>

// --- the captions

class TVNReportHeader : public QWidget
{
public:
  explicit TVNReportHeader(TVNReportGrid *grid)
      : QWidget(grid),
        FGrid(grid)
  {
    setFixedHeight(20);
    setFocusPolicy(Qt::ClickFocus);
  }
  int ScrollX = 0;

protected:
  void paintEvent(QPaintEvent *) override
  {
    QPainter painter(this);
    painter.fillRect(rect(), QColor(0xFFFFC0));
    painter.fillRect(0, height() - 1, width(), 1, Qt::black);
    if (FGrid->OnPanelPaint)
      FGrid->OnPanelPaint(painter, rect().translated(-ScrollX, 0));
  }

private:
  TVNReportGrid *const FGrid;
};

// --- the lines

class TVNReportViewGrid : public QAbstractScrollArea
{
public:
  explicit TVNReportViewGrid(TVNReportGrid *grid)
      : QAbstractScrollArea(grid),
        FGrid(grid)
  {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::ClickFocus);
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
  }

  QList<int> Tops = {0}; // of each row, and the end of the last
  int LineWidth = 0;

  int RowCount() const { return Tops.size() - 1; }
  int RowAt(int y) const { return int(std::upper_bound(Tops.begin(), Tops.end(), y) - Tops.begin()) - 1; }
  void AddRow() { Tops.append(Tops.last() + FGrid->OnGetCellHeight(RowCount())); }
  void UpdateBars()
  {
    horizontalScrollBar()->setPageStep(viewport()->width());
    horizontalScrollBar()->setRange(0, std::max(0, LineWidth - viewport()->width()));
    horizontalScrollBar()->setSingleStep(20);
    verticalScrollBar()->setPageStep(viewport()->height());
    verticalScrollBar()->setRange(0, std::max(0, Tops.last() - viewport()->height()));
    verticalScrollBar()->setSingleStep(20);
    viewport()->update();
  }

protected:
  void resizeEvent(QResizeEvent *) override { UpdateBars(); }
  void keyPressEvent(QKeyEvent *event) override
  {
    if (event->key() == Qt::Key_Home)
      verticalScrollBar()->setValue(0);
    else if (event->key() == Qt::Key_End)
      verticalScrollBar()->setValue(verticalScrollBar()->maximum());
    else
      QAbstractScrollArea::keyPressEvent(event);
  }
  void paintEvent(QPaintEvent *event) override
  {
    QPainter painter(viewport());
    const int x = -horizontalScrollBar()->value(), y = verticalScrollBar()->value();
    const int width = std::max(LineWidth, viewport()->width());
    const int first = event->rect().top() + y, last = event->rect().bottom() + y;
    for (int row = RowAt(first); row < RowCount() && Tops[row] <= last; ++row)
      if (Tops[row + 1] > Tops[row])
        FGrid->OnCustomDrawCell(painter, row, QRect(x, Tops[row] - y, width, Tops[row + 1] - Tops[row]));
    painter.fillRect(QRect(0, Tops.last() - y, width, std::max(0, viewport()->height() - Tops.last() + y)), Qt::white);
  }

private:
  TVNReportGrid *const FGrid;
};

// --- the panel

TVNReportGrid::TVNReportGrid(QWidget *parent)
    : QFrame(parent),
      Header(new TVNReportHeader(this)),
      ViewGrid(new TVNReportViewGrid(this)),
      fld_Text(new QLabel(this))
{
  Disconnect();
  resize(500, 300);
  setAutoFillBackground(true);
  QPalette colors = palette();
  colors.setColor(QPalette::Window, Qt::white);
  setPalette(colors);
  fld_Text->setObjectName("fld_Text");
  fld_Text->setAlignment(Qt::AlignCenter);
  fld_Text->setWordWrap(true);
  fld_Text->setMargin(10);
  auto *layout = new QVBoxLayout(this);
  layout->setContentsMargins(0, 0, 0, 0);
  layout->setSpacing(0);
  layout->addWidget(Header);
  layout->addWidget(ViewGrid, 1);
  layout->addWidget(fld_Text, 1);
  ViewGrid->hide();
  setFocusProxy(ViewGrid);
  connect(ViewGrid->horizontalScrollBar(), &QScrollBar::valueChanged, this, [this](int value) {
    Header->ScrollX = value;
    Header->update();
  });
}

void TVNReportGrid::Disconnect()
{
  OnGetCellHeight = [](int) { return 0; };
  OnCustomDrawCell = [](QPainter &painter, int, const QRect &rect) { painter.fillRect(rect, Qt::white); };
  OnPanelPaint = nullptr;
}

void TVNReportGrid::SetText(const QString &text, TFontStyles style, const QColor &color)
{
  constexpr int Points = 12;
  fld_Text->setText(text);
  fld_Text->setFont(ToQFont({"ARIAL", Points, style}));
  QPalette colors = fld_Text->palette();
  colors.setColor(QPalette::WindowText, color);
  fld_Text->setPalette(colors);
}

void TVNReportGrid::ShowInFront(QWidget *child)
{
  fld_Text->setVisible(child == fld_Text);
  ViewGrid->setVisible(child == ViewGrid);
  ProcessMessages();
}

void TVNReportGrid::BeginUpdate(bool isLogWindow)
{
  if (KeepsView && ViewGrid->isVisible()) {
    FKeptPos = ScrollPos();
    setUpdatesEnabled(false);
    return;
  }
  ShowInFront(isLogWindow ? static_cast<QWidget *>(ViewGrid) : fld_Text);
}

void TVNReportGrid::EndUpdate(bool)
{
  ViewGrid->UpdateBars();
  if (FKeptPos < 0)
    return ShowInFront(ViewGrid);
  SetScrollPos(std::exchange(FKeptPos, -1));
  setUpdatesEnabled(true);
}

void TVNReportGrid::Refresh()
{
  Header->update();
  ViewGrid->viewport()->update();
}

void TVNReportGrid::SetRowCount(int count)
{
  ViewGrid->Tops = {0};
  ViewGrid->Tops.reserve(count + 1);
  while (RowCount() < count)
    ViewGrid->AddRow();
  ViewGrid->UpdateBars();
}

void TVNReportGrid::AddRow()
{
  ViewGrid->AddRow();
  ViewGrid->UpdateBars();
}

void TVNReportGrid::RemoveFirstRows(int count)
{
  QList<int> &tops = ViewGrid->Tops;
  count = std::min(count, RowCount());
  const int height = tops[count];
  tops.remove(0, count);
  for (int &top : tops)
    top -= height;
  ViewGrid->UpdateBars();
}

int TVNReportGrid::RowCount() const
{
  return ViewGrid->RowCount();
}

int TVNReportGrid::RowTop(int row) const
{
  return ViewGrid->Tops.value(row);
}

void TVNReportGrid::SetLineWidth(int width)
{
  ViewGrid->LineWidth = width;
  ViewGrid->UpdateBars();
}

int TVNReportGrid::LineWidth() const
{
  return ViewGrid->LineWidth;
}

void TVNReportGrid::SetHeaderHeight(int height)
{
  Header->setFixedHeight(height);
}

void TVNReportGrid::ScrollToEnd()
{
  SetScrollPos(MaxScrollPos());
}

int TVNReportGrid::ScrollPos() const
{
  return ViewGrid->verticalScrollBar()->value();
}

int TVNReportGrid::MaxScrollPos() const
{
  return ViewGrid->verticalScrollBar()->maximum();
}

void TVNReportGrid::SetScrollPos(int pos)
{
  ViewGrid->verticalScrollBar()->setValue(pos);
}

int TVNReportGrid::RowAt(int pos) const
{
  return ViewGrid->RowAt(pos);
}

int TVNReportGrid::ViewWidth() const
{
  return contentsRect().width() - ViewGrid->verticalScrollBar()->sizeHint().width();
}
