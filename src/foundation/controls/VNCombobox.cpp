#include "foundation/controls/VNCombobox.h"

#include "foundation/controls/VNItemDelegate.h"
#include "foundation/text/MLTranslate.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QScrollBar>

TVNCombobox::TVNCombobox(QWidget *parent)
    : TVNInput<QComboBox>(parent)
{
  setMaxVisibleItems(15);
  setItemDelegate(new TVNItemDelegate(this));
  connect(this, &QComboBox::currentIndexChanged, this, [this] {
    if (!isEditable()) // else the text tells it
      emit Changed();
  });
  connect(this, &QComboBox::editTextChanged, this, &TVNCombobox::Changed);
}

// Qt would complete "10.0.0.1" to the "10.0.0.12" of the list.
void TVNCombobox::setEditable(bool editable)
{
  TVNInput::setEditable(editable);
  if (editable)
    setCompleter(nullptr);
  setInsertPolicy(NoInsert);
}

void TVNCombobox::showPopup()
{
  emit DropDown();
  const int scrollBar = count() > maxVisibleItems() ? view()->verticalScrollBar()->sizeHint().width() : 0;
  view()->setMinimumWidth(view()->sizeHintForColumn(0) + scrollBar + 2 * view()->frameWidth());
  view()->parentWidget()->installEventFilter(this);
  view()->installEventFilter(this);
  TVNInput::showPopup();
}

bool TVNCombobox::eventFilter(QObject *watched, QEvent *event)
{
  if (event->type() == QEvent::Hide && watched == view()->parentWidget())
    emit CloseUp();
  // Qt would close the list already now, and then give the key to the dialog, which closes too.
  const bool isKey = event->type() == QEvent::ShortcutOverride || event->type() == QEvent::KeyPress;
  if (isKey && watched == view() && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape) {
    if (event->type() == QEvent::KeyPress)
      hidePopup();
    event->accept();
    return true;
  }
  // Tab takes the marked item and goes on; Qt keeps it in the list.
  if (event->type() == QEvent::KeyPress && watched == view() && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Tab) {
    const int row = view()->currentIndex().row();
    hidePopup();
    if (row >= 0)
      setCurrentIndex(row);
    focusNextChild();
    return true;
  }
  return TVNInput::eventFilter(watched, event);
}

// Qt opens the list at a blank, also within a typed name.
void TVNCombobox::keyPressEvent(QKeyEvent *event)
{
  const QString text = event->text();
  const bool isLetter = text.size() == 1 && text[0].isPrint() &&
                        !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
  const bool goesOn =
      !FTyped.isEmpty() && FLastKey.isValid() && FLastKey.elapsed() <= QApplication::keyboardInputInterval();
  if (isEditable() || !isLetter || (text == " " && !goesOn)) {
    FTyped.clear();
    return TVNInput::keyPressEvent(event);
  }
  FTyped = goesOn ? FTyped + text : text;
  FLastKey.start();
  // Not the search of the view: it would add these letters to those before an arrow or Backspace.
  const bool isRepeated = FTyped.count(FTyped[0]) == FTyped.size(); // goes through the items with this letter
  const int start = isRepeated ? (currentIndex() + 1) % std::max(1, count()) : std::max(0, currentIndex());
  const QModelIndexList found =
      model()->match(model()->index(start, modelColumn(), rootModelIndex()), Qt::DisplayRole,
                     isRepeated ? FTyped.left(1) : FTyped, 1, Qt::MatchStartsWith | Qt::MatchWrap);
  if (!found.isEmpty())
    setCurrentIndex(found.first().row());
  else if (ClearsUnknown && (currentText().isEmpty() || !FTyped.startsWith(currentText(), Qt::CaseInsensitive)))
    setCurrentIndex(findText(' ' + FTyped, Qt::MatchContains)); // "OLV" is also "Eichenbrueck, OLV"
}

TVNChoiceCombo::TVNChoiceCombo(QWidget *parent, const QList<MLText> &nativeTexts)
    : TVNCombobox(parent)
{
  for (const QString &text : nativeTexts)
    addItem(MLTranslate(text));
}

TVNWKZeitFormatCombo::TVNWKZeitFormatCombo(QWidget *parent)
    : TVNChoiceCombo(parent,
                     {"MMM:SS", "SS:MM:SS", "MMM", "SS:MM", "MMM:SS,Z", "SS:MM:SS,Z", "MMM:SS,HH", "SS:MM:SS,HH"})
{
  SetWKZeitFormat(SSMMSS);
}

bool TVNWKZeitFormatCombo::CheckAbsolutFormat()
{
  const bool hasHours = WKZeitFormat() % 2;
  if (!hasHours)
    SetWKZeitFormat(TWKZeitFormat(WKZeitFormat() + 1));
  return hasHours;
}

TVNWKZeitAbsCombo::TVNWKZeitAbsCombo(QWidget *parent)
    : TVNChoiceCombo(parent, {"Relativ zur Nullzeit", "Absolute Uhrzeit"})
{
  SetWKZeitAbs(true);
}

TVNNAmeLayoutCombo::TVNNAmeLayoutCombo(QWidget *parent)
    : TVNChoiceCombo(parent, {"Vorname Nachname", "Nachname Vorname", "Nachname, Vorname"})
{
}

TVNSortModeCombo::TVNSortModeCombo(QWidget *parent)
    : TVNChoiceCombo(parent, {"Alphabetisch (manchmal langsam)", "Nach Id-Nr. (schnell)"})
{
}

TVNFontCombobox::TVNFontCombobox(QWidget *parent)
    : TVNInput<QFontComboBox>(parent)
{
  setEditable(false);
  connect(this, &QComboBox::currentIndexChanged, this, &TVNFontCombobox::Changed);
}

TVNFontSizeCombobox::TVNFontSizeCombobox(QWidget *parent)
    : TVNCombobox(parent)
{
  for (const int size : QFontDatabase::standardSizes())
    addItem(QString::number(size));
}

void TVNFontSizeCombobox::SetFontSize(int size)
{
  if (const QString text = QString::number(size); findText(text) < 0)
    addItem(text);
  setCurrentText(QString::number(size));
}
