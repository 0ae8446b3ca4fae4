/*
 * Fills a popup with the distinct texts of a column and turns its ticks into a filter on the view.
 * The filter in force sets the first ticks. After that a click, the space key or Toggle leads to
 * ToggleItem; the changed tick emits itemChanged, and that runs Apply. Closing confirms nothing
 * and takes nothing back, Escape included, and the list then deletes itself.
 */
#include "platform/grid/GridFilterList.h"

#include "platform/grid/GridGeometry.h"
#include "platform/grid/GridRows.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Collation.h"
#include "platform/windows/Abort.h"

#include <QEvent>
#include <QKeyEvent>
#include <QScreen>

namespace {

// What the column shows now, in its order, also in rows that it hides itself. "Nord" and "NORD" are one text.
QStringList DistinctTexts(const TGridRows &rows, const TGridColumn &column)
{
  const TCollation &collation = *TCollation::Find(rows.Source().Locale());
  // The collation key sorts the texts and lets equal ones meet; emplace keeps the spelling that
  // came first. Empty texts get no line.
  std::map<std::string, QString> texts; // by their place in the order
  for (int record = 0; record < rows.Source().Count(); ++record)
    if (const QString text = rows.Text(record, column); !text.isEmpty())
      texts.emplace(collation.Key(text), text);
  QStringList sorted;
  for (const auto &[key, text] : texts)
    sorted += text;
  return sorted;
}

} // namespace

TGridFilterList::TGridFilterList(TGridView &view, TGridColumn &column)
    : QListWidget(&view),
      FView(view),
      FColumn(column)
{
  setWindowFlags(Qt::Popup);
  setAttribute(Qt::WA_DeleteOnClose);
  setFont(view.font());
  QStringList ticked;
  for (const TGridFilterTerm &term : view.Filter())
    if (term.Column == &column && term.ByText)
      for (const QVariant &value : term.Values)
        ticked += value.toString();
  for (const QString &text : DistinctTexts(view.Rows(), column)) {
    auto *item = new QListWidgetItem(text, this);
    // Without ItemIsUserCheckable the widget does not flip the box itself. Otherwise a click on
    // the box would flip it twice, there and in ToggleItem.
    item->setFlags(Qt::ItemIsSelectable | Qt::ItemIsEnabled); // a click anywhere in the line ticks it, not only the box
    item->setCheckState(ticked.contains(text, Qt::CaseInsensitive) ? Qt::Checked : Qt::Unchecked);
  }
  setCurrentRow(0);
  Connect(this, &QListWidget::itemClicked, this, &TGridFilterList::ToggleItem);
  // Connected after the lines are filled, or the first ticks would already set the filter.
  Connect(this, &QListWidget::itemChanged, this, [this] { Apply(); });
}

void TGridFilterList::Place()
{
  constexpr int Narrowest = 160, MostRows = 15;
  const TGridGeometry &places = FView.Geometry();
  const TGridGeometry::TPlace *place = places.PlaceOf(&FColumn);
  if (!place)
    return;
  const QRect header = places.Header(*place);
  const int rows = std::clamp(count(), 1, MostRows);
  // With 40 texts, lines of 20 pixels and a frame of 1 the height is 15 * 20 + 2 = 302, and the
  // rest scrolls. For an empty list sizeHintForRow returns -1, hence the inner max.
  resize(std::max(Narrowest, header.width()), rows * std::max(1, sizeHintForRow(0)) + 2 * frameWidth());
  const QPoint below = FView.viewport()->mapToGlobal(header.bottomLeft() + QPoint(0, 1));
  const QRect area = FView.screen()->availableGeometry(); // the last column of a large window has little room
  // min pushes the list back from the right and lower edges. max comes last, so the upper left
  // corner stays visible even when the list is larger than the screen.
  move(std::max(area.left(), std::min(below.x(), area.right() - width())),
       std::max(area.top(), std::min(below.y(), area.bottom() - height())));
}

bool TGridFilterList::event(QEvent *event)
{
  if (event->type() == QEvent::MouseButtonPress && !rect().contains(static_cast<QMouseEvent *>(event)->pos()))
    return close();
  return QListWidget::event(event);
}

void TGridFilterList::keyPressEvent(QKeyEvent *event)
{
  switch (event->key()) {
  case Qt::Key_Escape:
  case Qt::Key_Return:
  case Qt::Key_Enter:
    close();
    break;
  case Qt::Key_Space:
    if (currentItem())
      RunGuarded([this] { ToggleItem(currentItem()); });
    break;
  default:
    QListWidget::keyPressEvent(event);
  }
}

QStringList TGridFilterList::Ticked() const
{
  QStringList texts;
  for (int row = 0; row < count(); ++row)
    if (item(row)->checkState() == Qt::Checked)
      texts += item(row)->text();
  return texts;
}

bool TGridFilterList::Toggle(const QString &text)
{
  const QList<QListWidgetItem *> found = findItems(text, Qt::MatchFixedString);
  if (found.isEmpty())
    return false;
  setCurrentItem(found[0]);
  ToggleItem(found[0]);
  return true;
}

void TGridFilterList::ToggleItem(QListWidgetItem *item)
{
  // The change emits itemChanged and so runs Apply; calling it here as well would filter twice.
  item->setCheckState(item->checkState() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
}

void TGridFilterList::Apply()
{
  QVariantList values;
  // The term is built anew from the ticks, so a text of the old filter without a line here drops
  // out.
  for (const QString &text : Ticked())
    values += text;
  if (values.isEmpty())
    FView.SetColumnFilter(&FColumn, {});
  else
    FView.SetColumnFilter(&FColumn, TGridFilterTerm{&FColumn, TGridOperator::InList, values, true});
}
