#include "platform/tables/Cell.h"

#include "platform/tables/TableError.h"

#include <QDate>
#include <QtEndian>
#include <cmath>

namespace {
constexpr qint64 MSecsPerDay = 86'400'000;
constexpr double CurrencyUnit = 10'000;

TCell IntCell(qint64 value)
{
  TCell cell;
  cell.Int = value;
  return cell;
}

TCell FloatCell(double value)
{
  TCell cell;
  if (!std::isnan(value))
    cell.Float = value + 0.0; // -0 and 0 are one value
  return cell;
}

[[noreturn]] void Unfit(const TFieldDef &field, const QVariant &value)
{
  throw EDatabaseError(QString("Ungueltiger Wert fuer das Feld %1: %2").arg(field.Name, value.toString()));
}

TCell FitText(const TFieldDef &field, QString text, TTextPool &texts)
{
  if (field.Size > 0 && text.size() > field.Size)
    text.truncate(text[field.Size - 1].isHighSurrogate() ? field.Size - 1 : field.Size);
  return texts.Cell(text);
}

TCell FitInteger(const TFieldDef &field, const QVariant &value)
{
  bool ok = true;
  const int type = value.typeId();
  const bool isFraction = type == QMetaType::Double || type == QMetaType::Float;
  const double number = isFraction ? std::nearbyint(value.toDouble()) : double(value.toLongLong(&ok));
  if (!ok || !(std::abs(number) <= std::numeric_limits<int>::max()))
    Unfit(field, value);
  return IntCell(qint64(number));
}

TCell FitBoolean(const TFieldDef &field, const QVariant &value)
{
  if (value.typeId() != QMetaType::QString)
    return IntCell(value.toBool());
  const QString text = value.toString().toLower();
  if (text != "true" && text != "false" && text != "1" && text != "0")
    Unfit(field, value);
  return IntCell(text == "true" || text == "1");
}
} // namespace

TCell TTextPool::Cell(const QString &text)
{
  TCell cell;
  if (text.isEmpty())
    return cell;
  auto found = FTexts.find(text);
  if (found == FTexts.end())
    found = FTexts.emplace(text, FCollation).first;
  cell.Text = &*found;
  return cell;
}

TCell ToCell(const TFieldDef &field, const QVariant &value, TTextPool &texts)
{
  const bool isText = value.typeId() == QMetaType::QString;
  if (!value.isValid() || value.isNull() || (isText && value.toString().isEmpty()))
    return {};
  bool ok = true;
  switch (field.Type) {
  case TFieldType::Text:
    return FitText(field, value.toString(), texts);
  case TFieldType::Int16:
  case TFieldType::Int32:
  case TFieldType::AutoInc:
    return FitInteger(field, value);
  case TFieldType::Boolean:
    return FitBoolean(field, value);
  case TFieldType::Float:
  case TFieldType::Currency: {
    const double number = value.toDouble(&ok);
    if (!ok || std::isinf(number))
      Unfit(field, value);
    return field.Type == TFieldType::Float ? FloatCell(number) : IntCell(std::llrint(number * CurrencyUnit));
  }
  case TFieldType::Date:
    if (const QDate date = value.toDate(); date.isValid())
      return IntCell(date.toJulianDay());
    break;
  case TFieldType::Time:
    if (const QTime time = value.toTime(); time.isValid())
      return IntCell(time.msecsSinceStartOfDay());
    break;
  case TFieldType::DateTime:
    if (value.typeId() == QMetaType::QTime && value.toTime().isValid()) // a time of day alone lies on any day
      return IntCell(QDate(2000, 1, 1).toJulianDay() * MSecsPerDay + value.toTime().msecsSinceStartOfDay());
    if (const QDateTime moment = value.toDateTime(); moment.isValid())
      return IntCell(moment.date().toJulianDay() * MSecsPerDay + moment.time().msecsSinceStartOfDay());
    break;
  }
  if (!isText) // an invalid date is none
    return {};
  Unfit(field, value);
}

std::optional<TCell> ToProbe(const TFieldDef &field, const QVariant &value, TTextPool &texts)
{
  if (field.Type == TFieldType::Text)
    return texts.Cell(value.toString());
  try {
    return ToCell(field, value, texts);
  } catch (const EDatabaseError &) {
    return std::nullopt;
  }
}

TMoment ToMoment(TCell cell)
{
  return {QDate::fromJulianDay(cell.Int / MSecsPerDay), QTime::fromMSecsSinceStartOfDay(int(cell.Int % MSecsPerDay))};
}

QVariant ToVariant(const TFieldDef &field, TCell cell)
{
  if (cell.IsNull())
    return {};
  switch (field.Type) {
  case TFieldType::Text:
    return cell.Text->Text;
  case TFieldType::Boolean:
    return cell.Int != 0;
  case TFieldType::Float:
    return cell.Float;
  case TFieldType::Currency:
    return double(cell.Int) / CurrencyUnit;
  case TFieldType::Date:
    return QDate::fromJulianDay(cell.Int);
  case TFieldType::Time:
    return QTime::fromMSecsSinceStartOfDay(int(cell.Int));
  case TFieldType::DateTime:
    return ToMoment(cell).DateTime();
  default:
    return int(cell.Int);
  }
}

int CompareCells(TFieldType type, TCell a, TCell b)
{
  if (a == b)
    return 0;
  if (a.IsNull() || b.IsNull())
    return a.IsNull() ? -1 : 1;
  if (type == TFieldType::Text)
    return a.Text->Key().compare(b.Text->Key());
  if (type == TFieldType::Float)
    return a.Float < b.Float ? -1 : 1;
  return a.Int < b.Int ? -1 : 1;
}

quint64 SortPrefix(TFieldType type, TCell cell)
{
  constexpr quint64 sign = quint64(1) << 63;
  if (cell.IsNull())
    return 0;
  if (type == TFieldType::Text) {
    const std::string &key = cell.Text->Key();
    char start[8] = {};
    memcpy(start, key.data(), std::min<size_t>(key.size(), 8));
    return qFromBigEndian<quint64>(start);
  }
  if (type == TFieldType::Float)
    return cell.Bits & sign ? ~cell.Bits : cell.Bits | sign;
  return quint64(cell.Int) ^ sign;
}
