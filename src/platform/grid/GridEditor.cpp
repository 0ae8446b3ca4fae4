/*
 * Turns cell values into text and typed text back into values, for plain text, whole and decimal
 * numbers, check boxes and dates. DisplayText and EditText lead one way. On the way back
 * IsValidChar judges single keys, TextToValue parses the finished text, and TextOver weighs the
 * result against the stored value. A text that cannot be read returns a TGridInput with Valid off
 * and a translated error; nothing is thrown here. The functions at the end return factories that
 * build and set up a new editor at each call.
 */
#include "platform/grid/GridEditor.h"

#include "platform/grid/GridPick.h"
#include "platform/grid/GridView.h"

#include <QDate>
#include <QDateTime>
#include <QLocale>
#include <QTime>
#include <cmath>

namespace {

TGridInput Refused(const MLText &error)
{
  return {false, {}, TGridView::Translated(error)};
}

// Hands the settings that every editor has to the editor of a filter.
template <class TEditor> std::unique_ptr<TGridEditor> CopyForFilter(const TEditor &editor)
{
  // The whole TEditor is copied, so settings such as Decimals or Format go along. What belongs to
  // editing a record is then switched off, or the window's own check could turn down a value that
  // is merely looked for.
  auto copy = std::make_unique<TEditor>(editor);
  copy->ReadOnly = copy->PostAtOnce = copy->RestoreOnError = false;
  copy->OnValidate = {};
  copy->OnButtonClick = {};
  return copy;
}

bool IsDecimalSign(QChar character)
{
  return character == '.' || character == ',';
}

// Reads "12,5" and "12.5" in every language; only a text with both signs has thousands.
std::optional<double> ReadNumber(const QString &text)
{
  bool ok;
  // With two or more signs the computer's language decides: in German "1.234,50" is 1234.5.
  // Otherwise a comma becomes a point and the C locale reads the text, so "1.234" is 1.234 in
  // German too, not 1234.
  const double value = std::ranges::count_if(text, IsDecimalSign) > 1
                           ? QLocale().toDouble(text, &ok)
                           : QLocale::c().toDouble(QString(text).replace(',', '.'), &ok);
  return ok && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

} // namespace

// --- any cell

QString TGridEditor::DisplayText(const QVariant &value) const
{
  return value.toString();
}

bool TGridEditor::IsValidChar(const QString &, int, QChar) const
{
  return true;
}

TGridInput TGridEditor::TextToValue(const QString &text) const
{
  return {true, text.isEmpty() ? QVariant() : text, {}};
}

// With two decimals 12.346 is shown as 12.35; when 12.35 is typed again, the stored 12.346 stays.
// The first comparison ignores case, the second does not: "lund" typed over "Lund" reads back as
// "lund" and so counts as a change.
TGridInput TGridEditor::TextOver(const QVariant &stored, const QString &text) const
{
  TGridInput input = TextToValue(text);
  const QString shown = EditText(stored);
  if (input.Valid && !shown.isEmpty() && shown.compare(text.trimmed(), Qt::CaseInsensitive) == 0 &&
      EditText(input.Value) == shown)
    input.Value = stored;
  return input;
}

std::unique_ptr<TGridEditor> TGridTextEditor::FilterEditor() const
{
  return CopyForFilter(*this);
}

// --- whole numbers

QString TGridIntegerEditor::DisplayText(const QVariant &value) const
{
  if (!value.isValid())
    return Nullable ? NullString : QStringLiteral("0");
  return value.toString();
}

// Null gives an empty text here, so NullString does not stand in the way of typing.
QString TGridIntegerEditor::EditText(const QVariant &value) const
{
  return value.toString();
}

bool TGridIntegerEditor::IsValidChar(const QString &text, int caret, QChar character) const
{
  if (character == '-' ? !NegativErlaubt : character < '0' || character > '9')
    return false;
  // A minus alone is no number yet; toInt below would refuse it.
  if (character == '-' && text.isEmpty())
    return true;
  bool ok;
  // Tries the text as it would stand after the key. This refuses a minus in the middle and
  // anything beyond 32 bits: 214748364 takes a 7 but not an 8. The bounds wait for TextToValue,
  // since the 1 of a 15 may lie below the minimum.
  QString(text).insert(caret, character).toInt(&ok);
  return ok;
}

TGridInput TGridIntegerEditor::TextToValue(const QString &text) const
{
  const QString trimmed = text.trimmed();
  if (trimmed.isEmpty() || trimmed == NullString)
    return {true, Nullable ? QVariant() : 0, {}};
  bool ok;
  const int value = trimmed.toInt(&ok);
  if (!ok || (value < 0 && !NegativErlaubt))
    return Refused("Ungueltige Eingabe");
  if (MinValue != MaxValue && (value < MinValue || value > MaxValue))
    return {false, {}, TGridView::Translated("Erlaubte Werte:") + QString(" %1 - %2").arg(MinValue).arg(MaxValue)};
  return {true, value, {}};
}

std::unique_ptr<TGridEditor> TGridIntegerEditor::FilterEditor() const
{
  return std::make_unique<TGridIntegerEditor>(); // any number may be looked for
}

// --- numbers with decimals

QString TGridFloatEditor::ToText(const QVariant &value, bool thousands) const
{
  if (!value.isValid())
    return {};
  QLocale locale;
  // The edited text must survive ReadNumber, which takes a single sign for the decimal one: 1234
  // written as "1.234" would come back as 1.234.
  if (!thousands)
    locale.setNumberOptions(QLocale::OmitGroupSeparator);
  return Decimals == AsNeeded ? locale.toString(value.toDouble(), 'g', QLocale::FloatingPointShortest)
                              : locale.toString(value.toDouble(), 'f', Decimals);
}

QString TGridFloatEditor::DisplayText(const QVariant &value) const
{
  return ToText(value, Thousands);
}

QString TGridFloatEditor::EditText(const QVariant &value) const
{
  return ToText(value, false);
}

bool TGridFloatEditor::IsValidChar(const QString &text, int caret, QChar character) const
{
  if (character == '-')
    return NegativErlaubt && caret == 0 && !text.contains('-');
  // Either sign may occur once, so "1.234,50" can be typed. AsNeeded is -1 and lets them through;
  // 0 decimals does not.
  if (IsDecimalSign(character))
    return Decimals != 0 && !text.contains(character);
  return character >= '0' && character <= '9';
}

TGridInput TGridFloatEditor::TextToValue(const QString &text) const
{
  const QString trimmed = text.trimmed();
  // A default TGridInput is valid and holds Null, so an emptied cell is accepted.
  if (trimmed.isEmpty())
    return {};
  const std::optional<double> value = ReadNumber(trimmed);
  if (!value || (*value < 0 && !NegativErlaubt))
    return Refused("Ungueltige Eingabe");
  return {true, *value, {}};
}

std::unique_ptr<TGridEditor> TGridFloatEditor::FilterEditor() const
{
  return CopyForFilter(*this);
}

// --- check boxes

QString TGridCheckEditor::DisplayText(const QVariant &value) const
{
  return value.isValid() ? TGridView::Translated(value.toBool() ? "Ja" : "Nein") : QString();
}

TGridInput TGridCheckEditor::TextToValue(const QString &text) const
{
  for (const bool value : {false, true})
    if (text.trimmed().compare(DisplayText(value), Qt::CaseInsensitive) == 0)
      return {true, value, {}};
  return text.trimmed().isEmpty() ? TGridInput() : Refused("Ungueltige Eingabe");
}

std::unique_ptr<TGridEditor> TGridCheckEditor::FilterEditor() const
{
  auto editor = std::make_unique<TGridListEditor>();
  editor->Items = {{true, "Ja"}, {false, "Nein"}};
  return editor;
}

// --- dates and times

namespace {

QString DefaultFormat(TGridDateEditor::TKind kind)
{
  const QString &chosen = TGridView::Style().DateFormat;
  const QString date = chosen.isEmpty() ? QLocale().dateFormat(QLocale::ShortFormat) : chosen;
  switch (kind) {
  case TGridDateEditor::TKind::Date:
    return date;
  case TGridDateEditor::TKind::Time:
    return QStringLiteral("HH:mm");
  default:
    return date + " HH:mm";
  }
}

// A year of two digits lies in the last 80 or the next 20 years.
QDate FullYear(const QDate &date, const QString &format)
{
  if (!date.isValid() || format.contains("yyyy"))
    return date;
  const int limit = QDate::currentDate().year() + 20;
  // Moves the year by whole centuries into the hundred years that end at limit. In 2030 limit is
  // 2050: 1949 leaves a remainder of 1 and becomes 2049, 1951 leaves 99 and stays. The added 100
  // serves years beyond limit: 2099 gives -49, then 51, and becomes 1999.
  const int year = limit - ((limit - date.year()) % 100 + 100) % 100;
  return QDate(year, date.month(), date.day());
}

QDate ReadDate(const QString &text, const QString &format)
{
  // The format handed in is tried first: with M/d/yy, 3/7/30 is 7 March, and d/M/yyyy is not
  // asked. FullYear gets the format that matched, because that one tells whether the century was
  // typed.
  for (const QString &known : {format, QStringLiteral("d.M.yyyy"), QStringLiteral("d.M.yy"), QStringLiteral("d/M/yyyy"),
                               QStringLiteral("yyyy-M-d"), QStringLiteral("ddMMyyyy"), QStringLiteral("ddMMyy")})
    if (const QDate date = QLocale().toDate(text, known); date.isValid() && date.year() > 0)
      return FullYear(date, known);
  return {};
}

QTime ReadTimeOfDay(const QString &text)
{
  // The first pattern that fits wins: "9:30", "9,30" and "0930" are half past nine, a bare "9" is
  // nine o'clock.
  for (const char *known : {"H:m", "H.m", "H,m", "H:m:s", "HHmm", "H"})
    if (const QTime time = QTime::fromString(text, known); time.isValid())
      return time;
  return {};
}

} // namespace

QString TGridDateEditor::DisplayText(const QVariant &value) const
{
  const QString format = Format.isEmpty() ? DefaultFormat(Kind) : Format;
  const QLocale locale;
  if (!value.isValid())
    return {};
  if (Kind == TKind::Time)
    return locale.toString(value.toTime(), format);
  return Kind == TKind::Date ? locale.toString(value.toDate(), format) : locale.toString(value.toDateTime(), format);
}

TGridInput TGridDateEditor::TextToValue(const QString &text) const
{
  const QString trimmed = text.trimmed();
  if (trimmed.isEmpty())
    return {};
  QVariant value;
  // A date with a time is cut at the first blank: "3.7.2030 14:30" gives "3.7.2030" and "14:30".
  // For a date typed alone the time is invalid, and QDateTime then takes midnight.
  if (Kind == TKind::Date)
    value = ReadDate(trimmed, Format.isEmpty() ? DefaultFormat(Kind) : Format);
  else if (Kind == TKind::Time)
    value = ReadTimeOfDay(trimmed);
  else
    value = QDateTime(ReadDate(trimmed.section(' ', 0, 0), DefaultFormat(TKind::Date)),
                      ReadTimeOfDay(trimmed.section(' ', 1, -1, QString::SectionSkipEmpty)));
  // A QVariant holding an invalid QDate is itself valid, so the date or time inside must be asked.
  const bool valid = Kind == TKind::Date   ? value.toDate().isValid()
                     : Kind == TKind::Time ? value.toTime().isValid()
                                           : value.toDateTime().isValid();
  return valid ? TGridInput{true, value, {}} : Refused("Ungueltige Eingabe");
}

TGridButton TGridDateEditor::Button() const
{
  return Kind == TKind::Date ? TGridButton::DropDown : TGridButton::None;
}

std::unique_ptr<TGridEditor> TGridDateEditor::FilterEditor() const
{
  return CopyForFilter(*this);
}

// --- short forms for column tables

TGridEditorFactory GridText(int maxLength)
{
  // The setting is captured by copy, because the setup runs later, when the factory is called.
  return GridCell<TGridTextEditor>([=](auto &editor) { editor.MaxLength = maxLength; });
}

TGridEditorFactory GridInteger(int digits)
{
  return GridCell<TGridIntegerEditor>([=](auto &editor) { editor.MaxLength = digits; });
}

TGridEditorFactory GridInteger(int minimum, int maximum)
{
  return GridCell<TGridIntegerEditor>([=](auto &editor) {
    editor.MinValue = minimum;
    editor.MaxValue = maximum;
    // A minus can be typed only if the range reaches below zero. MaxLength follows the longer
    // bound, sign included: -5 to 120 gives 3.
    editor.NegativErlaubt = minimum < 0;
    editor.MaxLength = static_cast<int>(std::max(QString::number(minimum).size(), QString::number(maximum).size()));
  });
}

TGridEditorFactory GridFloat(int decimals, int maxLength)
{
  return GridCell<TGridFloatEditor>([=](auto &editor) {
    editor.Decimals = decimals;
    editor.MaxLength = maxLength;
  });
}

TGridEditorFactory GridCheck(bool postAtOnce)
{
  return GridCell<TGridCheckEditor>([=](auto &editor) { editor.PostAtOnce = postAtOnce; });
}

TGridEditorFactory GridDate()
{
  return GridCell<TGridDateEditor>([](auto &) {});
}

TGridEditorFactory GridTimeOfDay()
{
  return GridCell<TGridDateEditor>([](auto &editor) { editor.Kind = TGridDateEditor::TKind::Time; });
}
