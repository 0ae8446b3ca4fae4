#include "foundation/text/WKZeit.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/text/LocaleFormats.h"
#include "kit/TestKit.h"

namespace {
constexpr qint32 Zehn = 10 * ZeitStunde, Zweiundzwanzig = 22 * ZeitStunde;
constexpr qint32 Refused = -1, NoTime = KeineZeit;

struct TShown {
  qint32 Wert;
  QStringList Texts; // by format, 0 to 7
};
} // namespace

TEST(WKZeitTest, ShowsAndReadsEveryFormat)
{
  const TShown relative[] = {
      {754037, {"125:40", "2:05:40", "125", "2:05", "125:40,3", "2:05:40,3", "125:40,37", "2:05:40,37"}},
      {34005, {"5:40", "5:40", "5", "5", "5:40,0", "5:40,0", "5:40,05", "5:40,05"}},
      {-34005, {"-5:40", "-5:40", "-5", "-5", "-5:40,0", "-5:40,0", "-5:40,05", "-5:40,05"}},
      {5, {"0:00", "0:00", "0", "0", "0:00,0", "0:00,0", "0:00,05", "0:00,05"}},
  };
  // An event with the zero time 22:00. A time is read as the next one after that.
  const TShown night[] = {
      {540000, {"1410:00", "23:30:00", "1410", "23:30", "1410:00,0", "23:30:00,0", "1410:00,00", "23:30:00,00"}},
      {795425, {"12:34", "0:12:34", "12", "0:12", "12:34,2", "0:12:34,2", "12:34,25", "0:12:34,25"}},
      {888025, {"28:00", "0:28:00", "28", "0:28", "28:00,2", "0:28:00,2", "28:00,25", "0:28:00,25"}},
      {1173025, {"75:30", "1:15:30", "75", "1:15", "75:30,2", "1:15:30,2", "75:30,25", "1:15:30,25"}},
      {8280000, {"1260:00", "21:00:00", "1260", "21:00", "1260:00,0", "21:00:00,0", "1260:00,00", "21:00:00,00"}},
  };
  for (int format = 0; format < 8; format++) {
    const auto check = [&](TWKZeit zeit, const QString &text) {
      const qint32 expected = zeit.RoundValue(zeit.Wert);
      EXPECT_EQ(zeit.RptText(), text) << "format " << format;
      EXPECT_TRUE(zeit.CheckFormat(text)) << text.toStdString() << " in format " << format;
      EXPECT_EQ(zeit.Wert, expected) << text.toStdString() << " in format " << format;
    };
    for (const auto &[wert, texts] : relative)
      check(TWKZeit(wert, TWKZeitFormat(format)), texts[format]);
    for (const auto &[wert, texts] : night)
      check(TWKZeit(wert, TWKZeitFormat(format), Zweiundzwanzig, true), texts[format]);
  }
}

TEST(WKZeitTest, ReadsWhatIsTyped)
{
  const struct {
    TWKZeitFormat Format;
    const char *Text;
    qint32 Wert;
    bool Absolute = false;
  } cases[] = {
      {SSMMSS, "1:05:40", 394000},
      {SSMMSS, " 5.40 ", 34000},
      {SSMMSS, "5,40", 34000},
      {SSMMSS, "1:5:4", 390400},
      {SSMMSS, "-5:40", -34000},
      {SSMMSS, "5-40", Refused},
      {SSMMSS, "999:59:59", 359999900},
      {SSMMSS, "1000:00:00", Refused},
      {SSMMSS, "1:60:00", Refused},
      {SSMMSS, "540", Refused},
      {SSMMSS, "1:2:3:4", Refused},
      {SSMMSS, "", NoTime},
      {SSMMSSZ, "5:40,3", 34030},
      {SSMMSSZ, "5:40", Refused},
      {SSMMSSHH, "1:05:40,37", 394037},
      {SSMMSSHH, "1:05:40", 6540}, // the last two digits are always the fraction
      {MMMSS, "125:40", 754000},
      {MMMSS, "125:4", Refused},
      {MMMSS, "60000:00", Refused},
      {MMM, "125", 750000},
      {MMM, "125:30", Refused},
      {SSMM, "2:05", 750000},
      {SSMM, "5", 30000},
      {TWKZeitFormat(8), "5:40", Refused},
      // times of the clock, zero time 10:00
      {SSMMSS, "12:34", 924000, true},
      {SSMMSS, "0:12:34", 5115400, true},
      {SSMMSS, "0:28", 5208000, true}, // half past midnight
      {SSMMSS, "09:30", 8460000, true},
      {SSMMSS, "9:30:00", 8460000, true},
      {SSMMSS, "24:00", Refused, true},
      {SSMMSS, "24:00:00", Refused, true},
      {SSMM, "12:34", 924000, true},
      {SSMM, "09", 8280000, true},
      {SSMM, "-9:30", Refused, true},
      {SSMMSSZ, "9:30:00,5", 8460050, true},
  };
  for (const auto &c : cases) {
    TWKZeit zeit(77, c.Format, Zehn, c.Absolute);
    EXPECT_EQ(zeit.CheckFormat(c.Text), c.Wert != Refused) << c.Text << " in format " << int(c.Format);
    EXPECT_TRUE(c.Wert == Refused || c.Wert == zeit.Wert)
        << c.Text << " in format " << int(c.Format) << ": " << zeit.Wert;
  }
  // Typed over a start that stands before the zero time, since that was put off.
  for (const auto &[text, wert] :
       {std::pair("9:56", -4 * ZeitMinute), std::pair("10:02", 2 * ZeitMinute), std::pair("21:00", 11 * ZeitStunde)}) {
    TWKZeit frueher(-5 * ZeitMinute, SSMM, Zehn, true);
    EXPECT_TRUE(frueher.CheckFormat(text));
    EXPECT_EQ(frueher.Wert, wert) << text;
  }
  TWKZeit zeit(77);
  EXPECT_FALSE(zeit.StrToZeit("5-40"));
  EXPECT_EQ(zeit.Wert, 77);
}

TEST(WKZeitTest, UsesTheSeparatorOfTheLocale)
{
  SetLocaleFormats(QLocale("fi_FI"));
  TWKZeit zeit(394000, SSMMSS);
  EXPECT_EQ(zeit.RptText(), "1.05.40");
  EXPECT_TRUE(zeit.StrToZeit("2.05.40"));
  TWKZeit minuten(0, MMM);
  EXPECT_TRUE(minuten.StrToZeit("125"));
  SetLocaleFormats(QLocale());
}

TEST(WKZeitTest, ShowsStatusMarkersAndSpreadsheetTexts)
{
  EXPECT_TRUE(TWKZeit().IsNull());
  TWKZeit fehlst(KeineZeit, 3);
  EXPECT_FALSE(fehlst.IsNull());
  EXPECT_EQ(fehlst.RptText(), "Fehlst");
  fehlst.WKZeitAbs = true;
  EXPECT_EQ(fehlst.RptText(), "");

  TWKZeit marker(ZeitOhneWert + 6);
  EXPECT_EQ(marker.RptText(), "");
  marker.ShowSIErrText = true;
  EXPECT_EQ(marker.RptText(), "Err6");
  marker.Wert = ZeitOhneWert + 14;
  EXPECT_EQ(marker.RptText(), "ErrE");
  marker.Wert++;
  EXPECT_EQ(marker.RptText(), "");
  EXPECT_EQ(TWKZeit(ZeitOhneWert).RptText(), "0.00");

  EXPECT_EQ(TWKZeit(34000).RptDiffText(), "+5:40");
  EXPECT_EQ(TWKZeit(-34000).RptDiffText(), "-5:40");
  EXPECT_EQ(TWKZeit(0).RptDiffText(), "0:00");

  const struct {
    qint32 Wert;
    TWKZeitFormat Format;
    const char *Text;
  } excel[] = {{34000, SSMMSS, "0:05:40"},  {271000, SSMMSS, "0:45:10"},   {-34000, SSMMSS, "-0:05:40"},
               {394000, SSMMSS, "1:05:40"}, {-394000, SSMMSS, "-1:05:40"}, {30000, SSMM, "0:05"},
               {34000, MMMSS, "5:40"},      {34050, SSMMSSZ, "0:05:40,5"}, {KeineZeit, SSMMSS, ""}};
  for (const auto &c : excel)
    EXPECT_EQ(TWKZeit(c.Wert, c.Format).RptExcelText(), c.Text);

  EXPECT_EQ(WKZeitToSecText(754037, SSMMSSHH), "7540.37");
  EXPECT_EQ(WKZeitToSecText(754037, SSMMSSZ), "7540.3");
  EXPECT_EQ(WKZeitToSecText(754037, SSMMSS), "7540");
  EXPECT_EQ(WKZeitToSecText(-5, SSMMSSHH), "-0.05");
  EXPECT_EQ(WKZeitToSecText(KeineZeit, SSMMSS), "");
  EXPECT_EQ(WKZeitToSecText(ZeitOhneWert + 2, SSMMSS), "");
}

TEST(WKZeitTest, ComputesAndSorts)
{
  EXPECT_EQ(WKZeitAdd(120000, KeineZeit), KeineZeit);
  EXPECT_EQ(WKZeitSub(ZeitMarken, 0), KeineZeit);
  EXPECT_EQ(WKZeitSub(100, 300), -200);
  EXPECT_EQ(TWKZeit(0, SSMMSS).RoundValue(-34099), -34000);
  EXPECT_EQ(TWKZeit(0, SSMMSSHH).RoundValue(34099), 34099);
  EXPECT_EQ(TWKZeit(0, MMM).RoundValue(KeineZeit), KeineZeit);

  TWKZeitListe liste;
  for (const auto &[status, wert] : {std::pair(0, 500), {0, 400}, {5, 1}, {3, 1}, {1, 1}, {10, 2}, {7, 1}, {6, 1}})
    liste.AddObject(int(liste.size()), wert, status);
  liste.SortList();
  QList<int> order;
  for (const TWKZeitItem &item : liste)
    order += item.IdNr;
  EXPECT_EQ(order, QList<int>({1, 0, 7, 2, 3, 4, 5, 6}));
}

TEST(WKZeitTest, ConvertsTimesOfTheClock)
{
  const QDate day(2026, 6, 20);
  TWKZeit zeit(QTime(0, 15, 30, 250), SSMMSS, Zweiundzwanzig);
  EXPECT_TRUE(zeit.WKZeitAbs);
  EXPECT_EQ(zeit.Wert, 813000);
  EXPECT_EQ(zeit.GetTime(), QTime(0, 15, 30));
  EXPECT_EQ(zeit.GetDateTime(day), QDateTime(day.addDays(1), QTime(0, 15, 30), Qt::UTC));
  EXPECT_EQ(TWKZeit(QTime(0, 0), SSMMSS, Zweiundzwanzig).Wert, 720000); // midnight is a time
  EXPECT_TRUE(TWKZeit(QTime(), SSMMSS, Zehn).IsNull());

  TWKZeit ohneNullzeit(QTime(9, 30), SSMMSS, KeineZeit);
  EXPECT_EQ(ohneNullzeit.RptText(), "9:30:00");
  EXPECT_TRUE(ohneNullzeit.CheckFormat("12:34"));
  EXPECT_EQ(ohneNullzeit.Wert, 12 * ZeitStunde + 34 * ZeitMinute);

  EXPECT_EQ(TWKZeit(QDateTime(day.addDays(1), QTime(9, 0)), SSMMSS, day, Zehn).Wert, 23 * ZeitStunde);
  EXPECT_EQ(TWKZeit(QDateTime(day, QTime(9, 30)), SSMMSS, day, Zehn).Wert, -ZeitStunde / 2);
  EXPECT_TRUE(TWKZeit(QDateTime(day.addDays(60), QTime(9, 30)), SSMMSS, day, Zehn).IsNull());
  EXPECT_TRUE(TWKZeit(QDateTime(), SSMMSS, day, Zehn).IsNull());

  EXPECT_EQ(TWKZeit(-11 * ZeitStunde, SSMMSS, Zehn, true).GetDateTime(day),
            QDateTime(day.addDays(-1), QTime(23, 0), Qt::UTC));
  EXPECT_FALSE(TWKZeit(KeineZeit, SSMMSS, Zehn, true).GetTime().isValid());
}

TEST(WKZeitTest, ANightEventLosesNoHourToSummerTime)
{
  const QByteArray timeZone = qgetenv("TZ");
  qputenv("TZ", "Europe/Vienna");
  tzset();
  const QDate day(2026, 3, 28);
  const TWKZeit zeit(QTime(2, 30), SSMMSS, Zweiundzwanzig);
  const QString xml = DateTimeToXML(zeit.GetDateTime(day));
  EXPECT_EQ(xml, "2026-03-29T02:30:00.000");
  EXPECT_EQ(TWKZeit(XMLToDateTime(xml), SSMMSS, day, Zweiundzwanzig).Wert, zeit.Wert);
  timeZone.isNull() ? qunsetenv("TZ") : qputenv("TZ", timeZone);
  tzset();
}
