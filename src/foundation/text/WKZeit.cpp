#include "foundation/text/WKZeit.h"

#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslate.h"

#include <QVarLengthArray>
#include <optional>

namespace {
struct TFormat {
  bool Hours;
  bool Seconds;
  int Fraction;      // digits
  qint32 Resolution; // hundredths
};

constexpr TFormat ZeitFormate[] = {
    {false, true, 0, 100}, {true, true, 0, 100}, {false, false, 0, ZeitMinute}, {true, false, 0, ZeitMinute},
    {false, true, 1, 10},  {true, true, 1, 10},  {false, true, 2, 1},           {true, true, 2, 1},
};

const TFormat *FormatOf(TWKZeitFormat zf)
{
  return zf < std::size(ZeitFormate) ? &ZeitFormate[zf] : nullptr;
}

struct TStatus {
  MLText Text;
  int Rank;
};

const TStatus States[] = {{"OK", 0},      {"N Ang", 6},      {"Aufg", 5},     {"Fehlst", 3},   {"Disqu", 4},
                          {"ZeitUeb", 2}, {"Swe_Res_OK", 1}, {"nc_User1", 7}, {"nc_User2", 8}, {"nc_User3", 9},
                          {"", 7}};

const TStatus *StatusOf(int ncKen)
{
  return ncKen >= 0 && ncKen < int(std::size(States)) ? &States[ncKen] : nullptr;
}

QString TwoDigits(int value)
{
  return QStringLiteral("%1").arg(value, 2, 10, QChar('0'));
}

// The number of a part of a typed time; nothing for a part that is none or out of range.
std::optional<int> ReadPart(QStringView text, int max)
{
  if (text.isEmpty() || !std::all_of(text.begin(), text.end(), [](QChar c) { return c >= u'0' && c <= u'9'; }))
    return {};
  bool ok;
  const int value = text.toInt(&ok);
  return ok && value <= max ? std::optional(value) : std::nullopt;
}

int SeparatorIndex(QStringView text)
{
  const auto found = std::find_if(text.begin(), text.end(), IsWKZeitSeparator);
  return found == text.end() ? -1 : int(found - text.begin());
}

// "125:40" and "125"
std::optional<qint32> ReadMinutes(QStringView text)
{
  const int separator = SeparatorIndex(text);
  if (separator < 0 || text.size() - separator != 3)
    return {};
  const auto minutes = ReadPart(text.first(separator), 59999);
  const auto seconds = ReadPart(text.sliced(separator + 1), 59);
  return minutes && seconds ? std::optional(*minutes * ZeitMinute + *seconds * 100) : std::nullopt;
}

// "2:05:40", and "5:40" below one hour
std::optional<qint32> ReadHours(QStringView text, int maxHours)
{
  const int separator = SeparatorIndex(text);
  if (separator < 0)
    return {};
  QStringView first = text.first(separator), rest = text.sliced(separator + 1);
  std::optional<int> hours = 0;
  if (const int next = SeparatorIndex(rest); next >= 0) {
    hours = ReadPart(first, maxHours);
    first = rest.first(next);
    rest = rest.sliced(next + 1);
  }
  const auto minutes = ReadPart(first, 59), seconds = ReadPart(rest, 59);
  if (!hours || !minutes || !seconds)
    return {};
  return *hours * ZeitStunde + *minutes * ZeitMinute + *seconds * 100;
}

qint32 HundredthsOf(QTime time)
{
  return time.msecsSinceStartOfDay() / 10;
}
} // namespace

void TWKZeit::InitAll(qint32 wert, qint32 ncken, bool absolut, qint32 nullzeit, TWKZeitFormat zf)
{
  WKZeitFormat = zf;
  Nullzeit = nullzeit;
  ncKen = ncken;
  Wert = wert;
  WKZeitAbs = absolut;
  ShowSIErrText = false;
}

void TWKZeit::Init(QTime uhrzeit, TWKZeitFormat zf, qint32 nullzeit)
{
  InitAll(KeineZeit, 0, true, nullzeit, zf);
  if (!uhrzeit.isValid())
    return;
  const qint32 time = RoundValue(HundredthsOf(uhrzeit));
  Wert = time - ZeroTime() + (time < ZeroTime() ? ZeitTag : 0);
}

void TWKZeit::Init(const QDateTime &uhrzeit, TWKZeitFormat zf, QDate nullDatum, qint32 nullzeit)
{
  InitAll(KeineZeit, 0, true, nullzeit, zf);
  if (!uhrzeit.isValid() || !nullDatum.isValid())
    return;
  const qint64 time =
      nullDatum.daysTo(uhrzeit.date()) * ZeitTag + HundredthsOf(uhrzeit.time()) - RoundValue(ZeroTime());
  if (qAbs(time) < ZeitMarken)
    Wert = RoundValue(qint32(time));
}

QDateTime TWKZeit::GetDateTime(QDate nullDatum) const
{
  if (Wert >= KeineZeit)
    return {};
  const qint32 time = RoundValue(Wert + ZeroTime());
  const int day = time / ZeitTag - (time % ZeitTag < 0 ? 1 : 0);
  // In local time the hour that summer time skips would be no time at all.
  return QDateTime(nullDatum.addDays(day), QTime::fromMSecsSinceStartOfDay((time - day * ZeitTag) * 10), Qt::UTC);
}

QTime TWKZeit::GetTime() const
{
  return GetDateTime(QDate(2000, 1, 1)).time();
}

qint32 TWKZeit::RoundValue(qint32 wert) const
{
  const TFormat *format = FormatOf(WKZeitFormat);
  return format && wert <= ZeitMarken ? wert - wert % format->Resolution : wert;
}

int TWKZeit::CompareTo(const TWKZeit &zeit2) const
{
  const auto sign = [](auto order) { return order < 0 ? -1 : order > 0 ? 1 : 0; };
  return ncKen == zeit2.ncKen ? sign(Wert <=> zeit2.Wert) : sign(GetRptNCSort() <=> zeit2.GetRptNCSort());
}

int TWKZeit::GetRptNCSort() const
{
  const TStatus *status = StatusOf(ncKen);
  return status ? status->Rank : ncKen;
}

QString TWKZeit::RptNCText() const
{
  const TStatus *status = StatusOf(ncKen);
  return status ? MLTranslate(status->Text) : QString();
}

QString TWKZeit::RptText() const
{
  if (IsNull())
    return {};
  if (ncKen != ncOK && !WKZeitAbs)
    return RptNCText();
  if (Wert == ZeitOhneWert || (ShowSIErrText && Wert > ZeitOhneWert))
    return WKZeitErrText(Wert);
  const TFormat *format = FormatOf(WKZeitFormat);
  if (Wert >= KeineZeit || !format)
    return {};

  qint64 time = Wert;
  if (WKZeitAbs)
    time = ((time + ZeroTime()) % ZeitTag + ZeitTag) % ZeitTag; // a time of the clock lies within one day
  const bool negative = time < 0;
  time = qAbs(time);

  const QChar separator = LocaleFormats().TimeSeparator;
  QVarLengthArray<QChar, 24> text; // a list of punches has 150,000 times: each one asks for memory once
  const auto add = [&text](qint64 number, int digits) {
    const qsizetype start = text.size();
    for (; number > 0 || digits > 0; number /= 10, --digits)
      text.insert(start, QChar('0' + int(number % 10)));
  };
  if (negative)
    text += '-';
  if (format->Hours && (WKZeitAbs || time >= ZeitStunde)) {
    add(time / ZeitStunde, 1);
    text += separator;
    add(time % ZeitStunde / ZeitMinute, 2);
  } else {
    add(time / ZeitMinute, 1);
  }
  if (format->Seconds) {
    text += separator;
    add(time % ZeitMinute / 100, 2);
  }
  if (format->Fraction > 0) {
    text += ',';
    add(format->Fraction == 1 ? time % 100 / 10 : time % 100, format->Fraction);
  }
  return QString(text.data(), text.size());
}

QString TWKZeit::RptDiffText() const
{
  if (Wert == KeineZeit)
    return {};
  QString text = RptText();
  return Wert > 0 ? text.prepend('+') : text;
}

QString TWKZeit::RptExcelText() const
{
  QString text = RptText();
  const TFormat *format = FormatOf(WKZeitFormat);
  if (WKZeitAbs || text.isEmpty() || !format || !format->Hours || qAbs(Wert) >= ZeitStunde)
    return text;
  const bool negative = text.startsWith('-');
  if (negative)
    text.remove(0, 1);
  const QString zeros = qAbs(Wert) < 10 * ZeitMinute ? "0" : "";
  return QLatin1StringView(negative ? "-0" : "0") + LocaleFormats().TimeSeparator + zeros + text;
}

bool TWKZeit::StrToZeit(const QString &zeitStr)
{
  const TFormat *format = FormatOf(WKZeitFormat);
  QString text = zeitStr.trimmed();
  if (!format)
    return false;
  if (text.isEmpty()) {
    Wert = KeineZeit;
    return true;
  }
  const bool negative = text.startsWith('-') && !WKZeitAbs;
  if (negative)
    text.remove(0, 1);

  // Complete the text, so that it always ends with seconds and hundredths.
  if (!format->Seconds)
    text += LocaleFormats().TimeSeparator + QStringLiteral("00");
  text += QStringLiteral(",00").right(format->Fraction == 0 ? 3 : 2 - format->Fraction);
  if (text.size() < 3 || !IsWKZeitSeparator(text[text.size() - 3]))
    return false;
  const auto hundredths = ReadPart(QStringView(text).last(2), 99);
  text.chop(3);
  const auto time = format->Hours ? ReadHours(text, WKZeitAbs ? 23 : 999) : ReadMinutes(text);
  if (!hundredths || !time)
    return false;
  Wert = *time + *hundredths - (WKZeitAbs ? ZeroTime() : 0);
  if (negative)
    Wert = -Wert;
  return true;
}

bool TWKZeit::CheckFormat(const QString &zeitStr)
{
  const bool wasBefore = Wert < 0;
  if (!StrToZeit(zeitStr))
    return false;
  if (Wert == KeineZeit || !WKZeitAbs)
    return true;
  qint32 time = Wert + ZeroTime();
  const TFormat &format = *FormatOf(WKZeitFormat);
  if (format.Hours && format.Fraction == 0 &&
      std::ranges::count_if(zeitStr, IsWKZeitSeparator) == int(format.Seconds)) { // the last part was left out
    if (time >= 24 * ZeitMinute)
      return false;
    time *= 60;
  }
  Wert = time - ZeroTime();
  if (Wert < 0 && !(wasBefore && IsKurzVorNullzeit(Wert)))
    Wert += ZeitTag;
  return true;
}

TWKZeit RangZeit(const TErgZeiten &zeiten)
{
  const int zeit = zeiten.ErgZeit.Wert, ncKen = zeiten.ErgZeit.ncKen;
  const bool isOhneErgebnis = zeit == KeineZeit && (ncKen == ncOK || ncKen == ncNichtAngetreten);
  if (zeiten.AKKen && !isOhneErgebnis)
    return TWKZeit(zeit, ncAusserKonkurrenz);
  if (ncKen == ncOK && zeit <= 0)
    return TWKZeit(KeineZeit, ncZeitUeberschritten);
  return TWKZeit(zeit, ncKen);
}

qint32 WKZeitAdd(qint32 a, qint32 b)
{
  return a >= ZeitMarken || b >= ZeitMarken ? KeineZeit : a + b;
}

qint32 WKZeitSub(qint32 a, qint32 b)
{
  return a >= ZeitMarken || b >= ZeitMarken ? KeineZeit : a - b;
}

QString WKZeitErrText(qint32 wert)
{
  constexpr qint32 LastError = ZeitOhneWert + 14;
  if (wert == ZeitOhneWert)
    return QStringLiteral("0.00");
  if (wert < ZeitOhneWert || wert > LastError)
    return {};
  return "Err" + QString::number(wert - ZeitOhneWert, 16).toUpper();
}

QString WKZeitToSecText(qint32 wert, TWKZeitFormat zf)
{
  if (wert >= ZeitMarken)
    return {};
  const int decimals = zf == SSMMSSHH ? 2 : zf == SSMMSSZ ? 1 : 0;
  const QString seconds = QString::number(qAbs(wert) / 100);
  const QString fraction = decimals ? "." + TwoDigits(qAbs(wert) % 100).first(decimals) : QString();
  return (wert < 0 && (decimals || wert <= -100) ? "-" : "") + seconds + fraction;
}

bool IsWKZeitFormatFraction(TWKZeitFormat zf)
{
  const TFormat *format = FormatOf(zf);
  return format && format->Fraction > 0;
}

bool IsWKZeitSeparator(QChar c)
{
  return c == u',' || c == u'.' || c == LocaleFormats().TimeSeparator;
}

int TWKZeitListe::AddObject(int idNr, qint32 wert, int ncKen)
{
  append({idNr, ncKen, wert});
  return int(size()) - 1;
}

void TWKZeitListe::SortList()
{
  std::stable_sort(begin(), end(), [](const TWKZeitItem &a, const TWKZeitItem &b) {
    return TWKZeit(a.Wert, a.ncKen).CompareTo(TWKZeit(b.Wert, b.ncKen)) < 0;
  });
}
