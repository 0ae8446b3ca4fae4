/*
 * Shows a colour on a button and lets the user pick another from a popup grid. A click runs
 * ShowGrid, which creates a TVNColorGrid that starts at the button's present colour. Mouse and
 * keys move FIndex there, and Choose closes the grid and hands the colour to SetColorValue, which
 * repaints and emits Changed.
 */
#include "foundation/controls/ColorButton.h"

#include "foundation/controls/Painting.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPointer>
#include <QStyle>
#include <QStyleOptionButton>
#include <QStylePainter>

namespace {
constexpr int Columns = 8, Rows = 6, Cell = 12, Gap = 6;
// Column by column
constexpr int Palette[Columns * Rows] = {
    0x000000, 0x400000, 0x800000, 0x804040, 0xFF0000, 0xFF8080, 0x808000, 0x804000, 0xFF8000, 0xFF8040,
    0xFFFF00, 0xFFFF80, 0x808040, 0x004000, 0x008000, 0x00FF00, 0x80FF00, 0x80FF80, 0x808080, 0x004040,
    0x008040, 0x008080, 0x00FF40, 0x00FF80, 0x408080, 0x000080, 0x0000FF, 0x004080, 0x00FFFF, 0x80FFFF,
    0xC0C0C0, 0x000040, 0x0000A0, 0x8080FF, 0x0080C0, 0x0080FF, 0x400040, 0x80424F, 0x800080, 0x800040,
    0x8080C0, 0xFF80C0, 0xFFFFFF, 0x400080, 0x8000FF, 0xFF0080, 0xFF00FF, 0xFF80FF,
};

QRect CellRect(int index)
{
  // The palette runs down each column first. Index 7 is column 7 / 6 = 1 and row 7 % 6 = 1, so its
  // cell starts at 6 + 18 = 24 both ways.
  return QRect(Gap + (Cell + Gap) * (index / Rows), Gap + (Cell + Gap) * (index % Rows), Cell, Cell);
}

int IndexOf(const QColor &color)
{
  for (int i = 0; i < Columns * Rows; i++)
    if (VNColor::Rgb(Palette[i]) == color)
      return i;
  // The button may hold a colour that is not in the palette; then no cell is marked at first.
  return -1;
}

// The colours to choose from, below their button.
class TVNColorGrid : public QWidget
{
public:
  explicit TVNColorGrid(TVNColorButton *button)
      : QWidget(button, Qt::Popup),
        FButton(button),
        FIndex(IndexOf(button->ColorValue()))
  {
    setObjectName("ColorGrid");
    setAttribute(Qt::WA_DeleteOnClose);
    // One more gap closes the right and lower edge: 6 + 18 * 8 = 150 by 6 + 18 * 6 = 114.
    setFixedSize(Gap + (Cell + Gap) * Columns, Gap + (Cell + Gap) * Rows);
  }

protected:
  void paintEvent(QPaintEvent *) override
  {
    QPainter painter(this);
    painter.fillRect(rect(), VNColor::Normal);
    for (int i = 0; i < Columns * Rows; i++) {
      if (i == FIndex)
        painter.fillRect(CellRect(i).adjusted(-Gap / 2, -Gap / 2, Gap / 2, Gap / 2), VNColor::FocusFrame);
      painter.fillRect(CellRect(i), VNColor::Rgb(Palette[i]));
    }
    DrawFrameRect(painter, rect());
  }

  void mousePressEvent(QMouseEvent *event) override
  {
    // Cleared first, so that a release chooses only after a press that hit a cell. A press outside
    // goes to QWidget, which closes a popup then.
    FPressed = false;
    if (!rect().contains(event->position().toPoint()))
      return QWidget::mousePressEvent(event);
    for (int i = 0; i < Columns * Rows; i++)
      if (CellRect(i).contains(event->position().toPoint())) {
        FIndex = i;
        FPressed = true;
        update();
      }
  }

  void mouseReleaseEvent(QMouseEvent *) override
  {
    if (FPressed)
      Choose();
  }

  void keyPressEvent(QKeyEvent *event) override
  {
    static const QHash<int, int> steps = {
        {Qt::Key_Left, -Rows}, {Qt::Key_Right, Rows}, {Qt::Key_Up, -1}, {Qt::Key_Down, 1}};
    const int key = event->key();
    if (steps.contains(key)) {
      // With nothing marked, an arrow key starts at the first cell. Left and right move by a whole
      // column of 6; a step that would leave the palette is dropped, as from 3 to -3. Down from 5
      // goes to 6, the top of the next column.
      const int index = FIndex < 0 ? 0 : FIndex + steps[key];
      FIndex = index >= 0 && index < Columns * Rows ? index : FIndex;
      update();
    } else if ((key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space) && FIndex >= 0)
      Choose();
    else
      QWidget::keyPressEvent(event);
  }

private:
  void Choose()
  {
    // Button and colour are copied before close(), because the grid deletes itself once closed.
    // The QPointer turns null if the button goes away meanwhile. FIndex must be 0 or more here,
    // which both callers ensure.
    const QPointer<TVNColorButton> button = FButton;
    const QColor color = VNColor::Rgb(Palette[FIndex]);
    close();
    if (button)
      button->SetColorValue(color);
  }

  const QPointer<TVNColorButton> FButton;
  int FIndex;
  bool FPressed = false;
};
} // namespace

TVNColorButton::TVNColorButton(QWidget *parent)
    : QPushButton(parent)
{
  setAutoDefault(false);
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
  connect(this, &QPushButton::clicked, this, &TVNColorButton::ShowGrid);
}

void TVNColorButton::SetColorValue(const QColor &color)
{
  FColorValue = color;
  update();
  emit Changed();
}

void TVNColorButton::ShowGrid()
{
  auto *grid = new TVNColorGrid(this); // deletes itself when it closes
  // A popup is a window of its own, so move() needs screen coordinates although the button is its
  // parent.
  grid->move(mapToGlobal(QPoint(0, height())));
  grid->show();
}

void TVNColorButton::paintEvent(QPaintEvent *)
{
  QStylePainter painter(this);
  QStyleOptionButton option;
  initStyleOption(&option);
  // Only the bevel is drawn by the style, since the colour field takes the place of a label.
  painter.drawControl(QStyle::CE_PushButtonBevel, option);
  const QRect inner = rect().adjusted(5, 5, -5, -5);
  painter.fillRect(inner, isEnabled() ? FColorValue : VNColor::Disabled);
  DrawFrameRect(painter, inner);
}
