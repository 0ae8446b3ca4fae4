#include "foundation/text/LocaleFormats.h"

namespace {
QString FindShortDate(const QLocale &locale)
{
  const QString format = locale.dateFormat(QLocale::ShortFormat);
  if (format.contains("MMM") || !format.contains('d'))
    return "dd.MM.yyyy";
  return format.contains("yyyy") ? format : QString(format).replace("yy", "yyyy");
}

// The locale names no time separator of its own, but its times show it.
QChar FindTimeSeparator(const QLocale &locale)
{
  const QString time = locale.toString(QTime(11, 22), QLocale::ShortFormat);
  for (int i = 1; i < time.size(); i++)
    if (time[i - 1].isDigit() && !time[i].isDigit())
      return time[i].isPunct() ? time[i] : u':';
  return u':';
}

int FindCurrencyDecimals(const QLocale &locale)
{
  const QString amount = locale.toCurrencyString(1.0, QStringLiteral(" "));
  const int point = amount.indexOf(locale.decimalPoint());
  if (point < 0)
    return 0;
  const auto end = std::find_if(amount.begin() + point + 1, amount.end(), [](QChar c) { return !c.isDigit(); });
  return int(end - amount.begin()) - point - 1;
}

TLocaleFormats FormatsOf(const QLocale &locale)
{
  return {locale,
          locale,
          FindShortDate(locale),
          FindTimeSeparator(locale),
          locale.decimalPoint().at(0),
          locale.currencySymbol(),
          FindCurrencyDecimals(locale)};
}

TLocaleFormats &Formats()
{
  static TLocaleFormats formats = FormatsOf(QLocale());
  return formats;
}
} // namespace

const TLocaleFormats &LocaleFormats()
{
  return Formats();
}

void SetLocaleFormats(const QLocale &locale)
{
  Formats() = FormatsOf(locale);
}

void SetDateLanguage(QLocale::Language language)
{
  const QLocale &computer = Formats().Locale;
  Formats().Words =
      computer.language() == language
          ? computer // knows the country, too
          : QLocale(language, language == QLocale::English ? QLocale::UnitedKingdom : QLocale::AnyTerritory);
  Formats().ShortDate = FindShortDate(Formats().Words);
}

QString FixedText(double value, int decimals)
{
  QLocale locale = LocaleFormats().Locale;
  locale.setNumberOptions(QLocale::OmitGroupSeparator);
  return locale.toString(value, 'f', decimals);
}

QString LongTimeText(const QTime &time)
{
  return time.toString("HH:mm:ss").replace(':', LocaleFormats().TimeSeparator);
}
