/*
 * Keeps a number and its text in step: a typed key passes IsValidChar, textEdited then updates
 * FValue, and TextToValue finally checks the text and hands it to SetValue, which applies the
 * limits and rewrites the text. Subclasses supply the conversion through NumberOf and TextOf.
 */
#include "foundation/controls/VNNumberEdits.h"

#include "foundation/text/LocaleFormats.h"
#include "platform/grid/GridEditor.h"

TVNNumberEdit::TVNNumberEdit(QWidget *parent)
    : TVNCustomEdit(parent)
{
  connect(this, &QLineEdit::textEdited, this, [this] { FValue = NumberOf(text()); });
}

void TVNNumberEdit::SetValue(const QVariant &value)
{
  FValue = value;
  // Null stays Null and is not raised to the minimum. With limits 1 and 99, 120 becomes 99.
  if (!FValue.isNull() && MinValue() != MaxValue()) {
    if (FValue.toDouble() < MinValue().toDouble())
      FValue = MinValue();
    else if (FValue.toDouble() > MaxValue().toDouble())
      FValue = MaxValue();
  }
  setText(FValue.isNull() ? QString() : TextOf(FValue));
}

bool TVNNumberEdit::CheckBereich(double min, double max) const
{
  return !FValue.isNull() && FValue.toDouble() >= min && FValue.toDouble() <= max;
}

bool TVNNumberEdit::IsValidChar(QChar key)
{
  const bool known = key == '+' || (key == '-' && FNegativErlaubt) || IsNumberChar(key);
  // The first character need not be a number yet, or a leading "-" could not be typed. After that
  // the whole text must be readable, so "1-" is refused for whole numbers.
  return known && (TypedWith({}).isEmpty() || !NumberOf(TypedWith(key)).isNull());
}

bool TVNNumberEdit::TextToValue()
{
  const QVariant number = NumberOf(text());
  // On false neither the value nor the text has been changed.
  if (number.isNull() || (number.toDouble() < 0 && !FNegativErlaubt))
    return false;
  SetValue(number);
  return true;
}

QVariant TVNIntegerEdit::NumberOf(const QString &text) const
{
  // toInt also returns 0 when it fails, so the flag separates a typed 0 from an empty text or one
  // beyond the int range, such as 3000000000.
  bool isNumber = false;
  const int number = text.toInt(&isNumber);
  return isNumber ? QVariant(number) : QVariant();
}

QString TVNIntegerEdit::TextOf(const QVariant &number) const
{
  return QString::number(number.toInt());
}

TVNCurrencyEdit::TVNCurrencyEdit(QWidget *parent)
    : TVNNumberEdit(parent)
{
  setAlignment(Qt::AlignRight);
}

void TVNCurrencyEdit::SetShowCurrency(bool on)
{
  FShowCurrency = on;
  update();
}

bool TVNCurrencyEdit::IsNumberChar(QChar key) const
{
  return TVNNumberEdit::IsNumberChar(key) || key == '.' || key == ',';
}

QVariant TVNCurrencyEdit::NumberOf(const QString &text) const
{
  return TGridFloatEditor().TextToValue(text).Value;
}

QString TVNCurrencyEdit::TextOf(const QVariant &number) const
{
  const QString text = FixedText(number.toDouble(), 2);
  return FShowPlus && number.toDouble() > 0 ? '+' + text : text;
}

QString TVNCurrencyEdit::DisplayText() const
{
  if (!FShowCurrency || FValue.isNull())
    return text();
  const TLocaleFormats &formats = LocaleFormats();
  return formats.Locale.toCurrencyString(FValue.toDouble(), formats.CurrencySymbol, 2);
}
