#pragma once
// The user's formats for times, dates and money. They are taken once, when the program first asks for them, and do not
// follow later changes of the locale.

#include <QLocale>
#include <QTime>

struct TLocaleFormats {
  QLocale Locale;
  QString ShortDate; // numbers only, the year with four digits: "dd.MM.yyyy"
  QChar TimeSeparator;
  QChar DecimalSeparator;
  QString CurrencySymbol;
  int CurrencyDecimals;
};

const TLocaleFormats &LocaleFormats();
void SetLocaleFormats(const QLocale &locale); // for tests

QString LongTimeText(const QTime &time = QTime::currentTime()); // with its seconds

// With the locale's decimal separator, without thousands separators.
QString FixedText(double value, int decimals);
