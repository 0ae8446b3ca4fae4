/*
 * Turns field values into the texts of lists. QVariant converts Null to 0 or false, so functions
 * in which Null must look different test for it first. VarToIntStrZero leads to VarToIntStrEx,
 * which sorts out Null and passes the remaining values to VarToIntStrNullAsZero. Amounts and dates
 * follow LocaleFormats, and words go through MLTranslate.
 */
#include "foundation/text/FieldText.h"

#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslate.h"

QString VarToIntStrZero(const QVariant &value, bool showZero)
{
  return VarToIntStrEx(value, showZero, false, true);
}

QString VarToIntStrEx(const QVariant &value, bool showZero, bool withPlus, bool showNegative)
{
  // Without showZero negative numbers are dropped even if showNegative is set: -3 is empty here,
  // while VarToIntStrNullAsZero would show it.
  if (value.isNull() || (!showZero && value.toInt() <= 0))
    return {};
  return VarToIntStrNullAsZero(value, showZero, withPlus, showNegative);
}

QString VarToIntStrNullAsZero(const QVariant &value, bool showZero, bool withPlus, bool showNegative)
{
  const int number = value.toInt();
  if ((!showZero && number == 0) || (!showNegative && number < 0))
    return {};
  // Only the plus needs adding, as a negative number brings its own sign: 5 becomes "+5", 0 stays
  // "0".
  return (withPlus && number > 0 ? "+" : "") + QString::number(number);
}

QString VarToJgStr(const QVariant &value)
{
  return VarToJgStrEx(value, true);
}

QString VarToJgStrEx(const QVariant &value, bool lastTwoDigits)
{
  const int year = value.toInt();
  if (value.isNull() || year < 0)
    return {};
  // Filled with zeros to two places, so 2005 becomes "05" and not "5".
  return QStringLiteral("%1").arg(lastTwoDigits ? year % 100 : year, 2, 10, QChar('0'));
}

QString VarToCurrStrEx(const QVariant &value, bool showZero, bool asCurrency)
{
  const double amount = value.toDouble();
  // Null stays empty even with showZero, which concerns a real 0 only.
  if (value.isNull() || (!showZero && amount == 0))
    return {};
  return asCurrency ? LocaleFormats().Locale.toCurrencyString(amount)
                    : FixedText(amount, LocaleFormats().CurrencyDecimals);
}

QString VarToFloatStr(const QVariant &value, int decimals)
{
  return value.isNull() ? QString() : FixedText(value.toDouble(), decimals);
}

QString VarToSexStr(const QVariant &value)
{
  // Null is a third case and must be tested first, as toBool would make it female.
  return MLTranslate(value.isNull() ? "X_Mixed" : value.toBool() ? "M_Male" : "W_Female");
}

QString VarToSexLongStr(const QVariant &value)
{
  return MLTranslate(value.isNull() ? "Gemischt" : value.toBool() ? "Maennlich" : "Weiblich");
}

QString VarToSexLetter(const QVariant &value)
{
  // These letters are fixed and do not change with the language.
  return value.isNull() ? "B" : value.toBool() ? "M" : "F";
}

QString VarToBoolStrEx(const QVariant &value, bool asWords)
{
  if (value.isNull())
    return {};
  // Without words, false and Null look the same, both empty.
  return asWords ? MLTranslate(value.toBool() ? "J_Yes" : "N_No") : VarToBoolX(value);
}

QString VarToBoolX(const QVariant &value)
{
  return value.toBool() ? "X" : "";
}

QString VarToBoolX0(const QVariant &value)
{
  // Null gives "0" here, just like false.
  return value.toBool() ? "X" : "0";
}

QString VarToDateStr(const QVariant &value)
{
  // Null becomes an invalid QDate, whose text is empty.
  return value.toDate().toString(LocaleFormats().ShortDate);
}
