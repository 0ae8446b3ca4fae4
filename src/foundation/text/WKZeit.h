#pragma once
// Every time of the program, be it a start, a run time, a limit or a difference, is one count of hundredths of a second
// (a day is 8640000). A clock time counts from the event's zero time. Values from 360000000 on are markers, not times;
// arithmetic with them gives KeineZeit.
//
//     TWKZeit zeit(754037, SSMMSS);                      // 2 h 5 min 40.37 s
//     zeit.RptText();                                    // "2:05:40"
//     TWKZeit start(KeineZeit, SSMMSS, Nullzeit, true);  // a clock time
//     if (start.CheckFormat(fld_Start->text()))
//       teiln.Set(Feld::Start[etappe], start.Wert);

#include <QDateTime>
#include <QString>

inline constexpr qint32 KeineZeit = 360000001;
inline constexpr qint32 ZeitOhneWert = 360000099; // a punch that carries no time
inline constexpr qint32 ZeitMarken = 360000000;   // from here on no time but a marker
inline constexpr qint32 ZeitMinute = 6000, ZeitStunde = 360000, ZeitTag = 8640000;

// The result status, as the field NCKen holds it. The last two are computed, never stored.
enum TNCKen : qint32 {
  ncOK = 0,
  ncNichtAngetreten = 1,
  ncAufgegeben = 2,
  ncFehlstempel = 3,
  ncDisqualifiziert = 4,
  ncZeitUeberschritten = 5,
  ncSweResOK = 6,
  ncUser1 = 7,
  ncUser2 = 8,
  ncUser3 = 9,
  ncAusserKonkurrenz = 10,
  ncNichtAlleGueltig = 20, // over several stages; plus the number of those without any result
};

// Even formats count whole minutes, odd ones show hours.
enum TWKZeitFormat : quint8 {
  MMMSS,   // 125:40
  SSMMSS,  // 2:05:40
  MMM,     // 125
  SSMM,    // 2:05
  MMMSSZ,  // 125:40,3
  SSMMSSZ, // 2:05:40,3
  MMMSSHH, // 125:40,37
  SSMMSSHH // 2:05:40,37
};

struct TWKZeit {
  TWKZeitFormat WKZeitFormat = SSMMSS;
  qint32 Nullzeit = 0; // of the event, hundredths since midnight; above 360000000 = there is none
  qint32 ncKen = ncOK; // a TNCKen
  qint32 Wert = KeineZeit;
  bool WKZeitAbs = false;     // a clock time
  bool ShowSIErrText = false; // show the errors of a station as "Err1" ...

  TWKZeit() = default;
  template <class TFirst, class... TRest> explicit TWKZeit(TFirst first, TRest... rest) { Init(first, rest...); }

  void Init(qint32 wert) { InitAll(wert, 0, false, 0, SSMMSS); }
  void Init(qint32 wert, qint32 ncKen) { InitAll(wert, ncKen, false, 0, SSMMSS); }
  void Init(qint32 wert, TWKZeitFormat zf) { InitAll(wert, 0, false, 0, zf); }
  void Init(qint32 wert, qint32 ncKen, TWKZeitFormat zf) { InitAll(wert, ncKen, false, 0, zf); }
  void Init(qint32 wert, TWKZeitFormat zf, qint32 nullzeit, bool absolut) { InitAll(wert, 0, absolut, nullzeit, zf); }
  // A time of the clock; before the zero time it is one of the next day. A null QTime is no time.
  void Init(QTime uhrzeit, TWKZeitFormat zf, qint32 nullzeit);
  // Date and time against the zero time of a date.
  void Init(const QDateTime &uhrzeit, TWKZeitFormat zf, QDate nullDatum, qint32 nullzeit);
  void InitAll(qint32 wert, qint32 ncKen, bool absolut, qint32 nullzeit, TWKZeitFormat zf);

  bool IsNull() const { return Wert == KeineZeit && ncKen == ncOK; }
  QTime GetTime() const;                        // the time of the clock; null without a time
  QDateTime GetDateTime(QDate nullDatum) const; // the same, on the day that it falls on; as UTC

  qint32 RoundValue(qint32 wert) const; // cut to what the format shows
  void RoundTime() { Wert = RoundValue(Wert); }
  int CompareTo(const TWKZeit &zeit2) const; // -1, 0, 1 in the order of results
  int GetRptNCSort() const;

  QString RptNCText() const; // the status, translated: "Aufg"
  QString RptText() const;
  QString RptDiffText() const; // with "+" above 0
  QString RptExcelText() const;

  bool StrToZeit(const QString &text); // false leaves the value as it is
  // As typed: "12:34" is a time of the clock, and one before the zero time the next day's; but not when it is typed
  // over one that stands a little before it, since the zero time was put off.
  bool CheckFormat(const QString &text);

private:
  qint32 ZeroTime() const { return Nullzeit > ZeitMarken ? 0 : Nullzeit; }
};

inline bool IsKurzVorNullzeit(qint32 wert)
{
  return wert < 0 && wert >= -ZeitTag / 2;
}

// The result of one entry or team in one stage.
struct TErgZeiten {
  TWKZeit ErgZeit;
  bool AKKen = false; // not competing
  qint32 Start = KeineZeit;
  qint32 Ziel = KeineZeit;
  qint32 Gutzeit = 0;
  qint32 Strafzeit = 0;
  QString ncKommentar;
  qint32 TeamVoidzeit = 0;
  bool TeamVoidOK = false;
  qint32 XtraPunkte = 0;
  QString XtraPunkteText;
};

// Time and status as they rank: who does not compete stands behind all others, and a time of 0 or less is none.
TWKZeit RangZeit(const TErgZeiten &zeiten);

qint32 WKZeitAdd(qint32 a, qint32 b);
qint32 WKZeitSub(qint32 a, qint32 b);
QString WKZeitErrText(qint32 wert);
QString WKZeitToSecText(qint32 wert, TWKZeitFormat zf); // seconds for exports, with a decimal point
bool IsWKZeitFormatFraction(TWKZeitFormat zf);

// What may separate the parts of a typed time: "," "." and the separator of the user's locale.
bool IsWKZeitSeparator(QChar c);

// Results to be sorted.
struct TWKZeitItem {
  int IdNr = 0;
  int ncKen = ncOK;
  qint32 Wert = KeineZeit;
};

class TWKZeitListe : public QList<TWKZeitItem>
{
public:
  int AddObject(int idNr, qint32 wert, int ncKen); // its index
  void SortList();                                 // equal ones keep their order
};
