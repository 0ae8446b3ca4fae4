#include "foundation/controls/VNCombobox.h"

#include "foundation/controls/VNItemDelegate.h"
#include "foundation/text/MLTranslate.h"
#include "platform/windows/Feedback.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QScrollBar>

// A letter that was put together with a dead key counts as its key.
static QKeyEvent KeyOf(const QInputMethodEvent &event)
{
  return {QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, event.commitString()};
}

TVNCombobox::TVNCombobox(QWidget *parent)
    : TVNInput<QComboBox>(parent)
{
  setMaxVisibleItems(15);
  setAttribute(Qt::WA_InputMethodEnabled); // else a letter from a dead key comes without its accent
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
  if (event->type() == QEvent::InputMethod && watched == view()) {
    QKeyEvent key = KeyOf(*static_cast<QInputMethodEvent *>(event));
    return eventFilter(watched, &key);
  }
  if (event->type() == QEvent::KeyPress && watched == view()) {
    const auto *key = static_cast<QKeyEvent *>(event);
    const int marked = view()->currentIndex().row();
    if (const std::optional<int> row = TypedRow(*key, marked)) {
      view()->setCurrentIndex(model()->index(*row, modelColumn(), rootModelIndex()));
      return true;
    }
    if (key->key() == Qt::Key_Tab) { // takes the marked item and goes on; Qt keeps it in the list
      hidePopup();
      Choose(marked);
      focusNextChild();
      return true;
    }
  }
  return TVNInput::eventFilter(watched, event);
}

void TVNCombobox::keyPressEvent(QKeyEvent *event)
{
  const std::optional<int> row = isEditable() ? std::nullopt : TypedRow(*event, currentIndex());
  if (row)
    Choose(*row);
  else
    TVNInput::keyPressEvent(event);
}

void TVNCombobox::inputMethodEvent(QInputMethodEvent *event)
{
  if (isEditable())
    return TVNInput::inputMethodEvent(event);
  QKeyEvent key = KeyOf(*event);
  keyPressEvent(&key);
}

void TVNCombobox::Choose(int row)
{
  if (row == currentIndex())
    return;
  setCurrentIndex(row);
  if (row >= 0)
    emit activated(row);
}

// Where a letter or Backspace leads; nothing for other keys. Not Qt's search: it begins at the chosen item, and takes
// "H21K" for "H21".
std::optional<int> TVNCombobox::TypedRow(const QKeyEvent &key, int current)
{
  const bool isBack = key.key() == Qt::Key_Backspace,
             isLate = FTyped.isEmpty() || FLastKey.hasExpired(QApplication::keyboardInputInterval());
  if (!isBack && !IsTypedText(key)) {
    if (key.key() < Qt::Key_Shift) // Shift, Caps Lock and AltGr belong to the next letter
      FTyped.clear();
    return {};
  }
  if (key.text() == " " && isLate) { // opens the list, where a name can go on
    if (!FTyped.isEmpty())
      FTyped.last() += key.text();
    return {};
  }
  if (!isBack && isLate)
    FTyped += key.text();
  else if (!isBack)
    FTyped.last() += key.text();
  else if (!FTyped.isEmpty())
    FTyped.last().chop(1);
  FTyped.removeAll(QString());
  FLastKey.start();
  int row = FTyped.isEmpty() ? findText(QString()) : -1;
  // Behind a pause he goes on with the name, or begins anew.
  for (QStringList rest = FTyped; row < 0 && !rest.isEmpty(); rest.removeFirst())
    if (row = FindTyped(rest.join(QString()), current); row >= 0)
      FTyped = rest;
  if (row < 0 && !FTyped.isEmpty())
    Beep(TBeep::Error);
  return row < 0 && !ClearsUnknown ? current : row;
}

int TVNCombobox::FindTyped(const QString &text, int current) const
{
  // The whole name, wherever it stands, also in front of an abbreviation, then its first words, its beginning, and
  // another word: "OLV" is also "Eichenbrueck, OLV".
  for (const QString pattern : {"^%1$", "^%1,", "^%1\\b", "^%1", " %1"}) {
    const QRegularExpression name(pattern.arg(QRegularExpression::escape(text)),
                                  QRegularExpression::CaseInsensitiveOption |
                                      QRegularExpression::UseUnicodePropertiesOption);
    if (const int row = findData(name, Qt::DisplayRole, Qt::MatchRegularExpression); row >= 0)
      return row;
  }
  // The same letter again and again goes through the items with it.
  if (!text[0].isLetter() || text.count(text[0], Qt::CaseInsensitive) < text.size())
    return -1;
  const QModelIndex next = model()->index((current + 1) % std::max(1, count()), modelColumn(), rootModelIndex());
  const QModelIndexList found =
      model()->match(next, Qt::DisplayRole, text.left(1), 1, Qt::MatchStartsWith | Qt::MatchWrap);
  return found.isEmpty() ? -1 : found.first().row();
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
