#pragma once
// The user's formats for times, dates and money. They are taken once, when the program first asks for them, and do not
// follow later changes of the locale.

#include <QLocale>
#include <QTime>

struct TLocaleFormats {
  QLocale Locale;    // of the computer: numbers, money and the time of day
  QLocale Words;     // of the program's language: names of days and months
  QString ShortDate; // as that language has it; numbers only, the year with four digits: "dd.MM.yyyy"
  QChar TimeSeparator;
  QChar DecimalSeparator;
  QString CurrencySymbol;
  int CurrencyDecimals;
};

const TLocaleFormats &LocaleFormats();
void SetLocaleFormats(const QLocale &locale);     // for tests
void SetDateLanguage(QLocale::Language language); // the one that the user has chosen

QString LongTimeText(const QTime &time = QTime::currentTime()); // with its seconds

// With the locale's decimal separator, without thousands separators.
QString FixedText(double value, int decimals);
