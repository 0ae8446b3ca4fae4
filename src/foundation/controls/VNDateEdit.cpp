#include "foundation/controls/VNDateEdit.h"

#include "foundation/controls/VNCalendar.h"
#include "foundation/text/LocaleFormats.h"

#include <QRegularExpression>

namespace {
QList<int> NumbersOf(const QString &text)
{
  static const QRegularExpression separators("[^0-9]+");
  QList<int> numbers;
  for (const QString &part : text.split(separators, Qt::SkipEmptyParts))
    numbers += part.toInt();
  return numbers;
}

int FullYear(int year)
{
  constexpr int YearsAhead = 50;
  const int thisYear = QDate::currentDate().year();
  if (year >= 100)
    return year;
  const int full = thisYear / 100 * 100 + year;
  return full > thisYear + YearsAhead ? full - 100 : full;
}

// Day, month and year in the locale's order. Without a year it is this one; but in December "4.1." is still to come.
QDate ParseDate(const QString &text)
{
  const QList<int> numbers = NumbersOf(text);
  const QString format = LocaleFormats().ShortDate;
  if (numbers.size() < 2 || numbers.size() > 3)
    return {};
  QString order;
  for (const QChar part : format)
    if (QString("dMy").contains(part) && !order.contains(part))
      order += part;
  if (numbers.size() == 2)
    order.remove('y');
  const auto part = [&](QChar name) { return numbers[order.indexOf(name)]; };
  if (numbers.size() == 3)
    return QDate(FullYear(part('y')), part('M'), part('d'));
  const QDate today = QDate::currentDate(), date(today.year(), part('M'), part('d'));
  return date < today.addMonths(-6) ? date.addYears(1) : date;
}
} // namespace

TVNDateEdit::TVNDateEdit(QWidget *parent)
    : TVNCustomEdit(parent)
{
  SetRightButton("Aufklappen", "Kalender");
  connect(this, &TVNCustomEdit::RightButtonClick, this, &TVNDateEdit::ShowCalendar);
}

void TVNDateEdit::SetDate(const QDate &date)
{
  FValue = date.isValid() ? QVariant(date) : QVariant();
  setText(date.isValid() ? date.toString(LocaleFormats().ShortDate) : QString());
}

bool TVNDateEdit::IsValid() const
{
  return ParseDate(text()).isValid();
}

bool TVNDateEdit::IsValidChar(QChar key)
{
  return (key >= '0' && key <= '9') || QString("./- ").contains(key);
}

bool TVNDateEdit::TextToValue()
{
  const QDate date = ParseDate(text());
  if (date.isValid())
    FValue = date;
  return date.isValid();
}

void TVNDateEdit::ShowCalendar()
{
  const QDate typed = ParseDate(text());
  auto *calendar = new TVNCalendar(this, typed.isValid() ? typed : QDate::currentDate());
  connect(calendar, &TVNCalendar::Chosen, this, &TVNDateEdit::SetDate);
}
