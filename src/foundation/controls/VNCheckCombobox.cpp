/*
 * Keeps ticks as check states of the model's items and shows the ticked texts in the closed field.
 * An event filter on the list turns clicks and Space into Toggle, which keeps item 0 and the
 * others apart and emits Changed. Adding items or calling SetChecked does neither, so the caller
 * has to keep the ticks consistent.
 */
#include "foundation/controls/VNCheckCombobox.h"

#include "foundation/controls/VNItemDelegate.h"
#include "foundation/text/MLTranslate.h"

#include <QAbstractItemView>
#include <QStandardItem>
#include <QStandardItemModel>

TVNCheckCombobox::TVNCheckCombobox(QWidget *parent)
    : TVNCombobox(parent)
{
  setMinimumContentsLength(16);
  view()->installEventFilter(this);
  view()->viewport()->installEventFilter(this);
}

QStandardItem *TVNCheckCombobox::Item(int index) const
{
  // The cast relies on the standard item model that a QComboBox has by default. An index outside
  // the list gives null, which IsChecked reads as unticked and SetChecked passes over.
  return static_cast<QStandardItemModel *>(model())->item(index);
}

void TVNCheckCombobox::ClearCheckItems()
{
  clear();
  AddCheckItem(MLTranslate("Alle"), true);
  setCurrentIndex(0);
}

void TVNCheckCombobox::AddCheckItemDetail(const QString &text, const QString &detail, bool checked)
{
  // The detail is only for the list; the item data holds the text alone.
  addItem(detail.isEmpty() ? text : text + "  " + detail, text);
  Item(count() - 1)->setCheckable(true);
  SetChecked(count() - 1, checked);
}

bool TVNCheckCombobox::IsChecked(int index) const
{
  const QStandardItem *item = Item(index);
  return item && item->checkState() == Qt::Checked;
}

void TVNCheckCombobox::SetChecked(int index, bool checked)
{
  if (QStandardItem *item = Item(index))
    item->setCheckState(checked ? Qt::Checked : Qt::Unchecked);
  update();
}

void TVNCheckCombobox::CheckAlleIfNone()
{
  if (CheckedTexts().isEmpty())
    SetChecked(0, true);
}

void TVNCheckCombobox::Toggle(int index)
{
  SetChecked(index, !IsChecked(index));
  // Ticking item 3 unticks item 0, and ticking item 0 unticks the rest. Unticking the last one
  // leaves none ticked, which CheckAlleIfNone can mend.
  if (index != 0)
    SetChecked(0, false);
  else if (IsChecked(0))
    for (int i = 1; i < count(); i++)
      SetChecked(i, false);
  emit Changed();
}

QStringList TVNCheckCombobox::CheckedTexts() const
{
  QStringList texts;
  for (int i = 0; i < count(); i++)
    if (const QString text = itemData(i, CaptionRole).toString(); IsChecked(i) && !text.isEmpty())
      texts += text;
  return texts;
}

QString TVNCheckCombobox::GetDisplayText() const
{
  return CheckedTexts().join("; ");
}

void TVNCheckCombobox::initStyleOption(QStyleOptionComboBox *option) const
{
  TVNCombobox::initStyleOption(option);
  QStringList texts = CheckedTexts();
  // Shortens only what is painted; GetDisplayText keeps the whole texts.
  if (ShortText)
    std::transform(texts.begin(), texts.end(), texts.begin(), ShortText);
  const QRect place = style()->subControlRect(QStyle::CC_ComboBox, option, QStyle::SC_ComboBoxEditField, this);
  option->currentText = fontMetrics().elidedText(texts.join("; "), Qt::ElideRight, place.width() - 4);
  option->currentIcon = QIcon();
}

void TVNCheckCombobox::keyPressEvent(QKeyEvent *event)
{
  static constexpr int opening[] = {Qt::Key_Up, Qt::Key_Down, Qt::Key_Space, Qt::Key_F4};
  if (std::find(std::begin(opening), std::end(opening), event->key()) != std::end(opening))
    showPopup();
  else
    event->ignore();
}

// The list stays open while items are ticked.
bool TVNCheckCombobox::eventFilter(QObject *watched, QEvent *event)
{
  QModelIndex index;
  if (watched == view()->viewport() && event->type() == QEvent::MouseButtonPress)
    FIsPressed = true;
  else if (watched == view()->viewport() && event->type() == QEvent::MouseButtonRelease) {
    if (std::exchange(FIsPressed, false)) // else it is the click that has opened the list
      index = view()->indexAt(static_cast<QMouseEvent *>(event)->position().toPoint());
  } else if (watched == view() && event->type() == QEvent::KeyPress &&
             static_cast<QKeyEvent *>(event)->key() == Qt::Key_Space)
    index = view()->currentIndex();
  // Presses, and releases beside the items, take the normal way.
  if (!index.isValid())
    return TVNCombobox::eventFilter(watched, event);
  Toggle(index.row());
  // Swallowing the event keeps the combobox from choosing the item and closing the list.
  return true;
}
