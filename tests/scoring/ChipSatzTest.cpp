// Read-outs: storing, card clocks, reading cards.
#include "kit/ChipTest.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/VoidedLegs.h"

namespace {

class ChipSatzTest : public TChipTest
{
protected:
  static TChipSatz Satz(int version, int idNr = 7)
  {
    TChipSatz satz(TChipSatzCfg(1), idNr);
    satz.ChipVersion = version;
    satz.ChipNr = 1234;
    satz.LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(13, 0));
    return satz;
  }

  static QList<int> Zeiten(const TTeilnStempelList &list)
  {
    QList<int> times;
    for (const TTeilnStempel &stempel : list)
      times += stempel.CodeZeit;
    return times;
  }

  // A punch as the card's clock has it. The time counts from midnight of the zero date, a Saturday; Sunday begins the
  // week of the cards.
  static TStempelRec Stempeln(int version, int code, int zeit)
  {
    const QDateTime time = QDateTime(QDate(2026, 5, 2), QTime(0, 0)).addMSecs(zeit * 10LL);
    const int uhr = time.time().msecsSinceStartOfDay() / 10;
    return version == 5 ? TStempelRec{code, -1, uhr % (ZeitTag / 2)}
                        : TStempelRec{code, time.date().dayOfWeek() % 7, uhr};
  }
};

TEST_F(ChipSatzTest, StoresUpTo192Punches)
{
  TTable chip = WKDaten->CreateWKTable("Chip1");
  OpenDBTable(chip);
  const struct {
    int Punches, Records, Stored;
  } cases[] = {{64, 1, 64}, {65, 2, 65}, {128, 2, 128}, {200, 3, 192}, {10, 1, 10}, {0, 1, 0}};
  int count = 0;
  EXPECT_FALSE(IsChipDa(7, chip));
  for (const auto &[punches, records, stored] : cases) {
    TChipSatz satz = Satz(8);
    for (int i = 0; i < punches; ++i)
      satz.Stempel.Add(0, 31 + i, i * 100);
    ASSERT_TRUE(satz.WriteToDB(chip, false));
    TChipSatz read(TChipSatzCfg(1), 7);
    ASSERT_TRUE(read.ReadFromDB(chip));
    EXPECT_EQ(read.Stempel, satz.Stempel.mid(0, stored));
    EXPECT_EQ(read.WorkCount, ++count);
    EXPECT_EQ(read.LeseZeit, satz.LeseZeit);
    EXPECT_EQ(chip.RecordCount(), records);
    EXPECT_TRUE(IsChipDa(7, chip));
  }
  TChipSatz other(TChipSatzCfg(1), 8);
  EXPECT_FALSE(other.ReadFromDB(chip));
}

TEST_F(ChipSatzTest, ACardWithoutEntryGoesToTheLogOnly)
{
  TTable chip = WKDaten->CreateWKTable("Chip1"), log;
  WKDaten->CheckChipLogDB(1, log);
  const TOpenDBTables open(chip, log);
  TChipSatz satz = Satz(8, -1);
  satz.Stempel = Stempel("31 32");
  satz.StartStempel = {10000, 6, 100};
  for (TTable *table : {&chip, &log, &log})
    EXPECT_TRUE(satz.WriteToDB(*table, table == &log));
  EXPECT_EQ(chip.RecordCount(), 0);
  EXPECT_EQ(log.RecordCount(), 2);
  TChipSatz read(TChipSatzCfg(1), 2); // the second record of the log
  ASSERT_TRUE(read.ReadFromDB(log));
  EXPECT_EQ(read.Stempel, satz.Stempel);
  EXPECT_EQ(read.StartStempel.CodeNr, 0); // no control has such a code
}

TEST_F(ChipSatzTest, AFailureLeavesTheStoredReadOut)
{
  TTable chip = WKDaten->CreateWKTable("Chip1");
  OpenDBTable(chip);
  TChipSatz satz = Satz(8);
  satz.Stempel = Stempel("31 32");
  ASSERT_TRUE(satz.WriteToDB(chip, false));
  chip.BeforePost = [&] {
    if (chip.Int("TbNr") == 2)
      throw ETableError(ETableError::DiskFull, "Chip1", "full");
  };
  satz.Stempel = TTeilnStempelList(70, TTeilnStempel{0, 40, 100});
  Script.Expect("Platten-Speicher zu klein").Expect("Die Stempel auf dem Chip wurden nicht gespeichert.");
  EXPECT_FALSE(satz.WriteToDB(chip, false));
  TChipSatz read(TChipSatzCfg(1), 7);
  EXPECT_TRUE(read.ReadFromDB(chip));
  EXPECT_EQ(read.Stempel, Stempel("31 32"));
  EXPECT_EQ(read.WorkCount, 1);
}

// The event counts from 10:00 on a Saturday.
TEST_F(ChipSatzTest, TimesComeBackFromTheClockOfTheCard)
{
  const struct {
    int ChipVersion, WKDauerSI;
    QString Zeit, Gelesen;
  } cases[] = {
      {1, 0, "2:10:00", "2:10:00"},
      {5, 0, "2:10:00", "2:10:00"},
      {5, 0, "13:00:00", "1:00:00"},
      {8, 0, "2:10:00", "2:10:00"},
      {8, 0, "25:00:00", "1:00:00"},
      {8, 24, "25:00:00", "25:00:00"},
      {8, 24, "50:00:00", "50:00:00"},
      {8, 0, "-1:00", "-1:00"},
      {8, 0, "", ""},
      {5, 0, "", ""},
      {1, 0, "", ""},
  };
  TTable chip = WKDaten->CreateWKTable("Chip1");
  OpenDBTable(chip);
  for (const auto &[version, dauer, zeit, gelesen] : cases) {
    WKDaten->EtappeChipOptions[1].WKDauerSI = dauer;
    TChipSatz satz = Satz(version);
    satz.LastPostenStempel = {250, -1, Zeit("1:00:00")}; // emit: the card has run for an hour when it is read
    satz.CHeckStempel = {250, -1, Zeit("3:00:00")};      // 13:00
    satz.Stempel.Add(0, 31, Zeit(zeit));
    satz.ZielStempel = {99, -1, Zeit(zeit)};
    for (int i = 0; i < 2; ++i) {
      ASSERT_TRUE(satz.WriteToDB(chip, false));
      ASSERT_TRUE(satz.ReadFromDB(chip));
      EXPECT_EQ(satz.Stempel[0].CodeZeit, Zeit(gelesen)) << version << " " << zeit;
      EXPECT_EQ(satz.ZielStempel.CodeZeit, Zeit(gelesen)) << version << " " << zeit;
    }
  }
  // It was read on a Friday, while the event had the date of the Saturday: that was six days ago.
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  TChipSatz satz = Satz(8);
  satz.Stempel.Add(0, 31, 7 * ZeitTag + Zeit("-21:50:00"));
  ASSERT_TRUE(satz.WriteToDB(chip, false));
  WKDaten->EtappeNzDatum[1] = QDate(2026, 5, 1);
  satz.Clear(TChipSatzCfg(1));
  ASSERT_TRUE(satz.ReadFromDB(chip));
  EXPECT_EQ(satz.Stempel[0].CodeZeit, Zeit("2:10:00"));

  const int sunday = 0, monday = 1, nullzeit = Zeit("10:00:00");
  EXPECT_EQ(TChipSatz::CalcWKZeitsc6(sunday, nullzeit, monday, Zeit("11:00:00"), 24), Zeit("25:00:00"));
  EXPECT_EQ(TChipSatz::CalcWKZeitsc6(sunday, nullzeit, monday, Zeit("11:00:00"), 0), Zeit("1:00:00"));
  EXPECT_EQ(TChipSatz::CalcWKZeitsc6(sunday, nullzeit, sunday, Zeit("9:59:00"), 0), -ZeitMinute);
  EXPECT_EQ(TChipSatz::CalcWKZeitsc6(6, nullzeit, sunday, Zeit("9:00:00"), 24), Zeit("23:00:00")); // the next week
}

// A card is cleared before midnight, and who starts with the zero time punches a moment before it.
TEST_F(ChipSatzTest, PunchesBeforeTheZeroTimeAreKept)
{
  TTable chip = WKDaten->CreateWKTable("Chip1");
  OpenDBTable(chip);
  WKDaten->EtappeNzDatum[1] = QDate(2026, 5, 3); // a Sunday, where the week of the cards begins
  WKDaten->EtappeNullZeit[1] = 0;
  for (const int version : {5, 8}) {
    TChipSatz satz = Satz(version), read = Satz(version);
    satz.StartStempel = {1, 6, Zeit("-0:02")};
    satz.CHeckStempel = {2, 6, Zeit("-10:00")};
    satz.Stempel.Add(0, 31, Zeit("-0:01"));
    ASSERT_TRUE(satz.WriteToDB(chip, false));
    ASSERT_TRUE(read.ReadFromDB(chip));
    EXPECT_EQ(read.StartStempel.CodeZeit, ZeitTag / (version == 5 ? 2 : 1) + Zeit("-0:02")) << version;
    EXPECT_EQ(read.CHeckStempel.CodeZeit, ZeitTag / (version == 5 ? 2 : 1) + Zeit("-10:00")) << version;
    EXPECT_EQ(read.Stempel[0].CodeZeit, ZeitTag / (version == 5 ? 2 : 1) + Zeit("-0:01")) << version;
  }
}

// Card 5 has times for 30 punches and holds 36.
TEST_F(ChipSatzTest, APunchWithoutATimeIsNoMissingControl)
{
  TChipSatz satz = Satz(5);
  satz.Sollposten = {31, 32, 33};
  satz.Stempel = {{0, 31, 100}, {0, 33, KeineZeit}};
  satz.CheckCode();
  satz.IncludeFehlendeCodes();
  EXPECT_EQ(satz.Stempel.size(), 3);
  TTable chip = WKDaten->CreateWKTable("Chip1");
  OpenDBTable(chip);
  ASSERT_TRUE(satz.WriteToDB(chip, false));
  TChipSatz read = Satz(5);
  ASSERT_TRUE(read.ReadFromDB(chip));
  EXPECT_EQ(read.Stempel, TTeilnStempelList({{0, 31, 100}, {0, 33, KeineZeit}}));
  satz.RemoveFehlendeCodes();
  EXPECT_EQ(satz.Stempel, TTeilnStempelList({{1, 31, 100}, {3, 33, KeineZeit}}));
}

TEST_F(ChipSatzTest, TakesMissingTimesFromASecondCard)
{
  TChipSatz satz = Satz(8), backup = Satz(8);
  backup.ChipNr = 99;
  satz.Stempel = {{1, 31, 100}, {2, 32, KeineZeit}, {3, 33, KeineZeit}, {0, 34, KeineZeit}};
  backup.Stempel = {{1, 31, 500}, {2, 32, KeineZeit}, {2, 32, 200}, {4, 33, 300}, {0, 34, 400}};
  EXPECT_EQ(satz.Merge(backup), "Eingefuegt 99: 2(32)");
  EXPECT_EQ(Zeiten(satz.Stempel), QList<int>({100, 200, KeineZeit, KeineZeit}));
  EXPECT_EQ(satz.Merge(backup), "");
}

// --- cards

TEST_F(ChipSatzTest, ReadsSportIdentCards)
{
  const struct {
    int SCVersion, PostenZeiger, Anzahl;
  } cases[] = {{5, 1, 0}, {5, 3, 2}, {5, 0, 0}, {6, 0, 0}, {8, 3, 3}, {8, 255, 200}, {8, -1, 0}};
  for (const auto &[version, zeiger, anzahl] : cases) {
    TSIControlCard karte;
    karte.SCVersion = version;
    karte.SNrKarte = 4711;
    karte.PostenZeiger = zeiger;
    karte.Posten[1] = {31, 6, version == 5 ? Zeit("0:45:00") : Zeit("12:45:00")};
    TChipSatz satz = Satz(1);
    satz.ReadFromSIKarte(karte);
    EXPECT_EQ(satz.Stempel.size(), anzahl) << version << " " << zeiger;
    EXPECT_EQ(satz.Stempel.value(0, {0, 31, Zeit("2:45:00")}).CodeZeit, Zeit("2:45:00")) << version;
    EXPECT_EQ(satz.ChipNr, 4711);
    EXPECT_EQ(satz.IdNr, -1);
  }
}

TEST_F(ChipSatzTest, ReadsEmitCards)
{
  TEmitControlCard karte;
  karte.ChipNr = 99;
  karte.TimeStamp = QDateTime(QDate(2026, 5, 2), QTime(13, 0));
  const TStempelRec punches[] = {{0, -1, 0},           {250, -1, 1000},
                                 {250, -1, 2000},      {31, -1, Zeit("0:10:00")},
                                 {250, -1, KeineZeit}, {250, -1, Zeit("1:00:00")},
                                 {254, -1, 0},         {32, -1, 1}};
  std::copy(std::begin(punches), std::end(punches), karte.Posten.begin());
  TChipSatz satz = Satz(8);
  satz.ReadFromECard(karte);
  EXPECT_EQ(satz.Stempel.size(), 4);
  EXPECT_EQ(satz.LastPostenStempel.CodeZeit, Zeit("1:00:00"));
  for (int i = 0; i < 2; ++i) { // the card's clock is left once: it was read at 13:00, one hour after its start
    satz.SetStartZiel(Zeit("2:00:00"), Zeit("2:30:00"));
    EXPECT_EQ(satz.Stempel[2].CodeZeit, Zeit("2:10:00"));
  }
  for (TStempelRec &stempel : karte.Posten)
    if (stempel.CodeNr == EmitLastCode)
      stempel.CodeNr = 33;
  satz.ReadFromECard(karte);
  satz.SetStartZiel(Zeit("2:00:00"), Zeit("2:30:00"));
  EXPECT_EQ(satz.Stempel[2].CodeZeit, Zeit("0:10:00")); // without a last punch the times stay as they are
}

// Who waits for ten minutes between two readers has not run for longer.
TEST_F(ChipSatzTest, AnEmitCardThatWasReadBeforeHasTheRightTimes)
{
  TEmitControlCard karte;
  karte.TimeStamp = QDateTime(QDate(2026, 5, 2), QTime(13, 10));
  const TStempelRec punches[] = {
      {0, -1, 0}, {31, -1, Zeit("0:30:00")}, {250, -1, Zeit("1:00:00")}, {250, -1, Zeit("1:10:00")}};
  std::copy(std::begin(punches), std::end(punches), karte.Posten.begin());
  TChipSatz satz = Satz(1);
  satz.ReadFromECard(karte);
  satz.SetStartZiel(Zeit("2:00:00"), KeineZeit);
  EXPECT_EQ(satz.Stempel[0].CodeZeit, Zeit("2:30:00"));
  karte.Posten[4] = {250, -1, Zeit("0:20:00")}; // many hours later
  satz.ReadFromECard(karte);
  EXPECT_EQ(satz.LastPostenStempel.CodeZeit, Zeit("1:00:00"));
}

TEST_F(ChipSatzTest, WhereAnEmitReaderIsTheFinishItsFirstReadingCounts)
{
  for (const int letzter : {32, 248}) // a control, or a finish unit beside it
    for (const bool isSetLater : {false, true}) {
      TEmitControlCard karte;
      const TStempelRec punches[] = {{0, -1, 0},
                                     {31, -1, Zeit("0:10:00")},
                                     {250, -1, Zeit("0:11:00")}, // and sent back
                                     {letzter, -1, Zeit("0:30:00")},
                                     {250, -1, Zeit("0:40:00")},
                                     {250, -1, Zeit("0:56:00")}};
      std::copy(std::begin(punches), std::end(punches), karte.Posten.begin());
      TChipSatz satz = Satz(1);
      satz.ChipOptions.PunchZielzeit = !isSetLater;
      satz.ChipOptions.EmitZielCodeNr[1] = 248;
      satz.ChipOptions.EmitZielCodeNr[2] = 250;
      satz.ReadFromECard(karte);
      satz.ChipOptions.PunchZielzeit = true;
      EXPECT_EQ(satz.CheckEmitZielStempel(), isSetLater);
      EXPECT_EQ(satz.ZielStempel.CodeZeit, Zeit(letzter == 248 ? "0:30:00" : "0:40:00"));
    }
}

// In an event of 2 May, from 10:00.
TEST_F(ChipSatzTest, TheDayOfAnEmitCardThatWasStartedLongBeforeTheZeroTime)
{
  const struct {
    int Tag;
    QString Gelesen, Laufzeit, Stempel, Erwartet; // the second and third since it was set to zero
  } cases[] = {
      {2, "10:50:00", "1:55:00", "1:15:00", "0:10:00"},  // when it was handed out
      {2, "15:00:00", "7:00:00", "1:00:00", "-1:00:00"}, // for the run of the morning
      {2, "15:00:00", "7:00:00", "6:00:00", "4:00:00"},   {4, "11:00:00", "49:00:00", "0:50:00", "0:50:00"},
      {3, "11:00:00", "20:00:00", "1:00:00", "6:00:00"},  {3, "9:00:00", "22:00:00", "1:00:00", "2:00:00"},
      {1, "15:00:00", "2:00:00", "1:00:00", "4:00:00"}, // the date of the event is wrong
      {20, "15:00:00", "7:00:00", "1:00:00", "23:00:00"}, {1, "15:00:00", "7:00:00", "1:00:00", "23:00:00"},
  };
  for (const auto &[tag, gelesen, laufzeit, stempel, erwartet] : cases) {
    TEmitControlCard karte;
    karte.TimeStamp = QDateTime(QDate(2026, 5, tag), QTime::fromString(gelesen, "H:mm:ss"));
    karte.Posten[1] = {0, -1, 0};
    karte.Posten[2] = {31, -1, Zeit(stempel)};
    karte.Posten[3] = {EmitLastCode, -1, Zeit(laufzeit)};
    TChipSatz satz = Satz(1);
    satz.ReadFromECard(karte);
    satz.SetStartZiel(0, KeineZeit);
    EXPECT_EQ(satz.Stempel[0].CodeZeit, Zeit(erwartet)) << gelesen << tag;
    EXPECT_EQ(satz.KartenStempel()[0].CodeZeit, Zeit(stempel)) << gelesen << tag;
  }
}

TEST_F(ChipSatzTest, AFullEmitCardHasAFinishOnlyWithItsStart)
{
  TEmitControlCard karte;
  karte.TimeStamp = QDateTime(QDate(2026, 5, 2), QTime(11, 0));
  karte.Posten[1] = {0, -1, 0};
  for (int i = 2; i <= 50; ++i)
    karte.Posten[i] = {29 + i, -1, Zeit("1:00:00") + i * ZeitMinute};
  for (const bool isStartPunched : {false, true}) {
    TChipSatz satz = Satz(1);
    satz.ChipOptions.PunchStartzeit = satz.ChipOptions.PunchZielzeit = true;
    satz.ChipOptions.EmitZielCodeNr[1] = 79;
    satz.ReadFromECard(karte);
    ASSERT_EQ(satz.ZielStempel.CodeZeit, Zeit("1:50:00"));
    satz.UseStartStempelKat = isStartPunched;
    satz.SetStartZiel(0, KeineZeit);
    EXPECT_EQ(satz.GetIstStartZiel().Ziel, isStartPunched ? Zeit("1:50:00") : KeineZeit);
    EXPECT_EQ(satz.Stempel.size(), 49);
  }
}

TEST_F(ChipSatzTest, Code99ConfirmsThePunchBeforeIt)
{
  TChipSatz satz = Satz(1);
  satz.Stempel = {{0, 31, 1000}, {0, 99, 1300}, {0, 32, 2000}, {0, 99, 2301}, {0, 99, 2301}};
  satz.CheckEmit99(false);
  EXPECT_EQ(satz.Stempel99, TTeilnStempelList({{0, 99, 2301}, {0, 31, 1000}}));
  satz.CheckEmit99(true);
  EXPECT_EQ(Zeiten(satz.Stempel), QList<int>({1000, 2000, 2301}));
}

TEST_F(ChipSatzTest, PunchesOfAnotherRunAreToldAndNoOthers)
{
  const struct {
    int Version;
    TWKZeitFormat Format; // in which start and finish are stored
    QString Stempel;
    QList<bool> Ausserhalb;
  } cases[] = {
      {8, SSMMSS, "31@9:59 32@10:00 33@50:00 34@50:01", {true, false, false, true}},
      {8, MMM, "31@9:59 32@10:00 33@50:59 34@51:00", {true, false, false, true}},
      {8, SSMMSS, "31@20:00 32@30:00 33@40:00 34@15:00 31@25:00", {true, true, true, false, false}}, // of last week
      {8, SSMMSS, "31@20:00 32@30:00 33@15:00 34@40:00", {false, false, false, false}}, // a clock that is slow
      {8, SSMMSS, "31@20:00 32@45:00 33@25:00 34@30:00", {false, false, false, false}}, // or fast
      {8, SSMMSS, "31@20:00 32@45:00 32@45:01 33@25:00 34@30:00", {false, false, false, false, false}},
      {8, SSMMSS, "31@20:00 32@30:00 33@15:00 33@15:01 34@40:00", {false, false, false, false, false}},
      {8, SSMMSS, "31@5:00 32@20:00 33@3:25:00 34@30:00", {true, false, false, false}}, // or was never set
      {8, SSMMSS, "31@20:00 32@55:00 33@59:00 34@15:00", {false, true, true, false}},   // today one control only
      {EmitChip, SSMMSS, "31@5:00 99@5:00 248@6:00 32@20:00 250@50:30", {true, false, false, false, false}},
      {EmitChip, SSMMSS, "31@20:00 32@50:00 33@50:00 250@50:00", {false, true, true, false}}, // its clock stands
      {EmitChip, SSMMSS, "31@20:00 32@50:00 250@50:00", {false, false, false}},
  };
  for (const auto &[version, format, stempel, ausserhalb] : cases) {
    WKDaten->ChipSystem = version != EmitChip;
    TChipSatz satz(TChipSatzCfg(1));
    satz.CalcZeitFormat = format;
    satz.ChipVersion = version;
    satz.Stempel = Stempel(stempel);
    EXPECT_EQ(satz.Ausserhalb({Zeit("10:00"), Zeit("50:00")}), ausserhalb) << stempel;
  }
  TChipSatz satz(TChipSatzCfg(1)); // a start before the zero time, in minutes
  satz.CalcZeitFormat = MMM;
  satz.ChipVersion = 8;
  satz.Stempel.Add(0, 31, -Zeit("0:20"));
  EXPECT_EQ(satz.Ausserhalb({0, Zeit("50:00")}), QList{false});
}

TEST_F(ChipSatzTest, RepeatedPunchesOfAFullSiacAreTakenOut)
{
  const struct {
    int ChipNr, Posten, JePosten;
    bool AllowFull, IsFixed;
    int Anzahl;
  } cases[] = {
      {8000001, 30, 3, false, true, 62},  {8000001, 27, 3, false, true, 62},  {8000001, 30, 3, true, false, 90},
      {7999999, 30, 3, false, false, 90}, {8000001, 40, 2, false, false, 80}, {8000001, 21, 3, false, false, 63},
      {8999999, 10, 10, false, true, 62},
  };
  for (const auto &[chipNr, posten, jePosten, allowFull, isFixed, anzahl] : cases) {
    TChipSatz satz = Satz(9);
    satz.ChipNr = chipNr;
    for (int i = 0; i < posten * jePosten; ++i)
      satz.Stempel.Add(0, 31 + i / jePosten, i * 100);
    satz.CheckSIACStatus(allowFull);
    EXPECT_EQ(satz.SIACMultiFixed, isFixed) << chipNr << " " << posten;
    EXPECT_EQ(satz.Stempel.size(), anzahl) << chipNr << " " << posten;
    for (int code = 31; code < 31 + posten; ++code)
      EXPECT_GE(satz.GetCodeNrIndex(code), 0);
  }
}

// Start, finish and punches as the card shows them, and where the start and finish of the entry place them.
TEST_F(ChipSatzTest, PlacesThePunchesBetweenStartAndFinish)
{
  const struct {
    int ChipVersion, WKDauerSI;
    QString Start, Ziel;
    QStringList Stempel, Erwartet;
  } cases[] = {
      {5, 0, "0:30:00", "3:00:00", {"2:45:00"}, {"2:45:00"}},
      {5, 0, "13:00:00", "15:00:00", {"1:10:00", "2:50:00"}, {"13:10:00", "14:50:00"}},
      {5, 0, "11:30:00", "12:30:00", {"11:40:00", "0:20:00"}, {"11:40:00", "12:20:00"}},
      {5,
       12,
       "0:00:00",
       "20:00:00",
       {"5:00:00", "11:00:00", "3:00:00", "7:00:00"},
       {"5:00:00", "11:00:00", "15:00:00", "19:00:00"}},
      {8, 0, "23:30:00", "24:30:00", {"23:40:00", "0:20:00"}, {"23:40:00", "24:20:00"}},
      {8, 0, "1:00:00", "2:00:00", {"0:50:00", "1:10:00"}, {"0:50:00", "1:10:00"}},
      {8, 0, "", "", {"0:50:00", "1:10:00"}, {"0:50:00", "1:10:00"}},
  };
  for (const auto &[version, dauer, start, ziel, stempel, erwartet] : cases) {
    TChipSatz satz = Satz(version);
    satz.ChipOptions.WKDauerSI = dauer;
    QList<int> expected;
    for (const QString &zeit : stempel)
      satz.Stempel.Add(0, 31, Zeit(zeit));
    for (const QString &zeit : erwartet)
      expected += Zeit(zeit);
    satz.SetStartZiel(Zeit(start), Zeit(ziel));
    EXPECT_EQ(Zeiten(satz.Stempel), expected) << version << " " << start;
    const TStartZiel ist = satz.GetIstStartZiel();
    EXPECT_EQ(ist.Start, Zeit(start));
    EXPECT_EQ(ist.Ziel, Zeit(ziel));
  }
}

TEST_F(ChipSatzTest, PunchedStartAndFinish)
{
  const struct {
    int StartpostenTyp, ZielpostenTyp;
    bool UseStartStempelKat;
    QString Start, Ziel, IstStart, IstZiel;
  } cases[] = {
      {0, 0, true, "0:30:00", "1:30:00", "0:31:00", "1:29:00"},
      {0, 0, false, "0:30:00", "1:30:00", "0:30:00", "1:29:00"},
      {1, 1, false, "0:30:00", "1:30:00", "0:30:00", "1:30:00"}, // a radio control only fills a gap
      {1, 1, false, "", "", "0:31:00", "1:29:00"},
  };
  for (const auto &[startTyp, zielTyp, useStart, start, ziel, istStart, istZiel] : cases) {
    TChipSatz satz = Satz(8);
    satz.ChipOptions.PunchStartzeit = satz.ChipOptions.PunchZielzeit = true;
    satz.ChipOptions.StartpostenTyp = startTyp;
    satz.ChipOptions.ZielpostenTyp = zielTyp;
    satz.UseStartStempelKat = useStart;
    satz.StartStempel.CodeZeit = Zeit("0:31:00");
    satz.ZielStempel.CodeZeit = Zeit("1:29:00");
    satz.SetStartZiel(Zeit(start), Zeit(ziel));
    const TStartZiel ist = satz.GetIstStartZiel();
    EXPECT_EQ(ist.Start, Zeit(istStart)) << start << startTyp;
    EXPECT_EQ(ist.Ziel, Zeit(istZiel)) << start << startTyp;
  }
  TChipSatz satz = Satz(8);
  satz.StartStempel.CodeZeit = Zeit("7:30:01");
  satz.SetStartZiel(Zeit("0:30:00"), Zeit("1:30:00"));
  EXPECT_EQ(satz.StartStempel.CodeZeit, Zeit("7:30:01") - ZeitTag); // of the day before
}

// From a typed or a punched start, with controls on the way.
TEST_F(ChipSatzTest, EveryCardTellsTheRunTimeOfLongAndOfNightEvents)
{
  const struct {
    int WKDauerSI;
    QString Nullzeit, Start, Ziel; // after midnight
  } cases[] = {
      {0, "10:00:00", "10:05:00", "11:05:00"},  {0, "10:00:00", "10:00:00", "21:55:00"},
      {0, "20:00:00", "23:30:00", "25:10:00"},  {0, "0:00:00", "20:00:00", "26:00:00"},
      {0, "0:00:00", "23:59:00", "25:10:00"},   {12, "9:00:00", "9:00:00", "32:57:00"},
      {12, "9:00:00", "9:00:00", "33:03:00"},   {24, "9:00:00", "9:00:00", "33:03:00"},
      {24, "12:00:00", "12:00:00", "42:20:00"}, {24, "0:00:00", "12:00:00", "36:05:00"},
      {12, "0:00:00", "-0:10", "13:05:00"},     {24, "0:00:00", "-0:10", "24:05:00"}, // a mass start at midnight
  };
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchZielzeit = options.StPAlleKat = true;
  const int kat = Kat("HE", {{"EmitStartpunchKat1", true}});
  for (const auto &[dauer, nullzeit, von, bis] : cases)
    for (const int version : {5, 8})
      for (const bool isPunched : {false, true}) {
        const QString fall = QString("%1 h from %2, %3 to %4, card %5, punched %6")
                                 .arg(QString::number(dauer), nullzeit, von, bis, QString::number(version))
                                 .arg(isPunched);
        options.WKDauerSI = dauer;
        options.PunchStartzeit = isPunched;
        WKDaten->EtappeNullZeit[1] = Zeit(nullzeit);
        WKDaten->WriteWKCfg();
        const int start = Zeit(von), ziel = Zeit(bis);
        const auto stempel = [&](int code, int zeit) { return Stempeln(version, code, zeit); };
        TSIControlCard card;
        card.SCVersion = version;
        card.SNrKarte = 4711;
        if (isPunched)
          card.StartStempel = stempel(1, start);
        card.ZielStempel = stempel(2, ziel);
        int count = 0;
        for (int zeit = start + 20 * ZeitMinute; zeit < ziel; zeit += 4 * ZeitStunde) {
          ++count;
          card.Posten[count] = stempel(30 + count, zeit);
        }
        card.PostenZeiger = version == 5 ? count + 1 : count;

        const int idNr = Teiln("Anna Berger", kat, {}, {{"Start1", isPunched ? KeineZeit : start - Zeit(nullzeit)}});
        TTable teiln = WKDaten->CreateWKTable("Teiln");
        OpenDBTable(teiln);
        ASSERT_TRUE(teiln.Locate("IdNr", idNr));
        TScoreAuswertung auswertung(1);
        auswertung.Satz.ReadFromSIKarte(card);
        auswertung.StoreSatz(teiln);
        EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), ziel - start) << fall;
        if (version == 8 || !isPunched) { // an old card does not tell the half of the day
          EXPECT_EQ(Wert("Teiln", idNr, "Ziel1"), ziel - Zeit(nullzeit)) << fall;
        }
        WKDaten->CheckEtappeStempelZeiten(1);
        EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), ziel - start) << fall << ", checked again";
      }
}

// A wrong zero time or duration is noticed after the first cards, and all keep their time of day.
TEST_F(ChipSatzTest, RunTimesOutliveWrongSettings)
{
  const struct {
    int ChipVersion, WKDauerSI;
    bool IsPunched;
    QString Falsch, Richtig, Start, Ziel; // after midnight
  } cases[] = {
      {8, 12, false, "19:00:00", "9:00:00", "9:30:00", "10:45:00"}, // before 19:00: a start of the next day
      {8, 12, false, "1:00:00", "20:00:00", "25:21:00", "26:30:00"},
      {8, 12, false, "10:00:00", "9:00:00", "9:30:00", "10:45:00"},
      {5, 12, true, "4:00:00", "14:00:00", "16:05:00", "17:20:00"}, // an old card cannot tell it from 4:05
      {8, 0, true, "9:00:00", "9:00:00", "9:30:00", "36:10:00"},    // the day does not count below 12 hours
  };
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchZielzeit = options.StPAlleKat = true;
  const int kat = Kat("HE", {{"EmitStartpunchKat1", true}});
  for (const auto &[version, dauer, isPunched, falsch, richtig, von, bis] : cases) {
    const int start = Zeit(von), ziel = Zeit(bis), alt = Zeit(falsch), neu = Zeit(richtig);
    options.PunchStartzeit = isPunched;
    options.WKDauerSI = dauer;
    WKDaten->EtappeNullZeit[1] = alt;
    WKDaten->WriteWKCfg();
    TSIControlCard card;
    card.SCVersion = version;
    card.SNrKarte = 4711;
    card.StartStempel = Stempeln(version, 1, start);
    card.Posten[1] = Stempeln(version, 31, start + 20 * ZeitMinute);
    card.PostenZeiger = version == 5 ? 2 : 1;
    card.ZielStempel = Stempeln(version, 2, ziel);
    const int getippt = (start - alt + ZeitTag) % ZeitTag;
    const int idNr = Teiln("Anna Berger", kat, {}, {{"Start1", isPunched ? KeineZeit : getippt}});
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TScoreAuswertung auswertung(1);
    auswertung.Satz.ReadFromSIKarte(card);
    auswertung.StoreSatz(teiln);

    options.WKDauerSI = 24;
    WKDaten->VerschiebeZeiten(1, alt - neu);
    WKDaten->EtappeNullZeit[1] = neu;
    WKDaten->WriteWKCfg();
    WKDaten->CheckEtappeStempelZeiten(1);
    EXPECT_EQ(Wert("Teiln", idNr, "Zeit1").toInt(), ziel - start) << falsch;
    EXPECT_EQ(Wert("Teiln", idNr, "Start1").toInt(), start - neu) << falsch;
  }
}

// Its clock has 12 hours, and nothing else says whether he started at 2:00 or at 14:00.
TEST_F(ChipSatzTest, ATypedFinishTellsTheHalfOfTheDayOfAnOldCard)
{
  WKDaten->EtappeNullZeit[1] = 0;
  WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
  WKDaten->WriteWKCfg();
  const int idNr = Teiln("Anna Berger", Kat("HE", {{"EmitStartpunchKat1", true}}));
  TEtappenTabellen tabellen(1);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TSIControlCard card;
  card.SCVersion = 5;
  card.SNrKarte = 4711;
  card.StartStempel = Stempeln(5, 1, Zeit("14:00:00"));
  card.PostenZeiger = 1;
  TScoreAuswertung auswertung(1);
  auswertung.Satz.ReadFromSIKarte(card);
  auswertung.StoreSatz(teiln);
  teiln.Edit();
  teiln.Set("Ziel1", Zeit("14:50:00"));
  WriteKorrektur(teiln, tabellen);
  teiln.Post();
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), Zeit("14:00:00"));
    EXPECT_EQ(Wert("Teiln", idNr, "Ziel1"), Zeit("14:50:00"));
    EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), Zeit("0:50:00"));
    WKDaten->CheckEtappeStempelZeiten(1);
  }
}

// The start punch of an emit card has no code, as a typed start.
TEST_F(ChipSatzTest, AnEmitCardGivesTheDrawnStartBackAlsoWhenTheFinishWasTyped)
{
  WKDaten->ChipSystem = 0;
  const int gelost = Zeit("1:00:00"), kat = Kat("HE", {{"EmitStartpunchKat1", true}}),
            idNr = Teiln("Anna Berger", kat, {}, {{"Start1", gelost}, {"OrgStart1", gelost}});
  TEtappenTabellen tabellen(1);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TEmitControlCard card; // started half a minute before, and read at 13:00
  card.ChipNr = 99;
  card.TimeStamp = QDateTime(QDate(2026, 5, 2), QTime(13, 0));
  card.Posten[1] = {0, -1, 0};
  card.Posten[2] = {31, -1, Zeit("0:20:00")};
  card.Posten[3] = {EmitLastCode, -1, Zeit("2:00:30")};
  TScoreAuswertung auswertung(1);
  auswertung.Satz.ReadFromECard(card);
  auswertung.StoreSatz(teiln);
  teiln.Edit();
  teiln.Set("Ziel1", Zeit("2:30:00"));
  WriteKorrektur(teiln, tabellen);
  teiln.Post();
  for (const auto &[isPunched, start] : {std::pair(true, gelost - ZeitMinute / 2), {false, gelost}}) {
    WKDaten->EtappeChipOptions[1].PunchStartzeit = isPunched;
    WKDaten->CheckEtappeStempelZeiten(1);
    EXPECT_EQ(Wert("Teiln", idNr, "Start1"), start) << isPunched;
  }
}

// Nor has that of card 5.
TEST_F(ChipSatzTest, AnOldCardTellsATypedStartFromAPunchedOne)
{
  const int gelost = Zeit("1:00:00"), gestempelt = Zeit("0:59:30"), getippt = Zeit("0:45:00"),
            kat = Kat("HE", {{"EmitStartpunchKat1", true}});
  for (const auto &[feld, zeit, ohneStempel, mitStempel] :
       {std::tuple("Ziel1", Zeit("2:30:00"), gelost, gestempelt), {"Start1", getippt, getippt, getippt}}) {
    WKDaten->EtappeChipOptions[1].PunchStartzeit = true;
    const int idNr = Teiln("Anna Berger", kat, {}, {{"Start1", gelost}, {"OrgStart1", gelost}});
    TEtappenTabellen tabellen(1);
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    OpenDBTable(teiln);
    ASSERT_TRUE(teiln.Locate("IdNr", idNr));
    TSIControlCard card;
    card.SCVersion = 5;
    card.SNrKarte = 4711;
    card.StartStempel = Stempeln(5, 0, Zeit("10:59:30"));
    card.ZielStempel = Stempeln(5, 0, Zeit("12:00:00"));
    card.PostenZeiger = 1;
    TScoreAuswertung auswertung(1);
    auswertung.Satz.ReadFromSIKarte(card);
    auswertung.StoreSatz(teiln);
    teiln.Edit();
    teiln.Set(feld, zeit);
    WriteKorrektur(teiln, tabellen);
    teiln.Post();
    for (const bool isPunched : {true, false, true}) {
      WKDaten->EtappeChipOptions[1].PunchStartzeit = isPunched;
      WKDaten->CheckEtappeStempelZeiten(1);
      EXPECT_EQ(Wert("Teiln", idNr, "Start1"), isPunched ? mitStempel : ohneStempel) << feld << isPunched;
    }
  }
}

// A typed clock time has no day, whether the card comes before it or behind it.
TEST_F(ChipSatzTest, ATypedFinishIsThatOfTheDayOfTheRun)
{
  const struct {
    int WKDauerSI;
    QString Nullzeit, Start, LetzterPosten, Getippt, Ziel; // after midnight
  } cases[] = {
      {0, "0:00:00", "23:30:00", "24:30:00", "01:10:00", "25:10:00"},
      {0, "10:00:00", "10:30:00", "11:30:00", "11:40:00", "11:40:00"},
      {24, "9:00:00", "9:10:00", "32:00:00", "08:50:00", "32:50:00"},
      {24, "9:00:00", "9:10:00", "32:00:00", "09:13:00", "33:13:00"}, // three minutes late, not three minutes
      {24, "9:00:00", "9:10:00", "10:00:00", "09:58:00", "9:58:00"},
  };
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchStartzeit = options.PunchZielzeit = true;
  const int kat = Kat("HE", {{"EmitStartpunchKat1", true}});
  for (const auto &[dauer, nullzeit, von, letzter, getippt, bis] : cases)
    for (const int version : {5, 8})
      for (const bool isTypedFirst : {false, true}) {
        options.WKDauerSI = dauer;
        WKDaten->EtappeNullZeit[1] = Zeit(nullzeit);
        WKDaten->WriteWKCfg();
        const int idNr = Teiln("Anna Berger", kat);
        TEtappenTabellen tabellen(1);
        TTable teiln = WKDaten->CreateWKTable("Teiln");
        OpenDBTable(teiln);
        ASSERT_TRUE(teiln.Locate("IdNr", idNr));
        const auto tippe = [&] {
          TWKZeit ziel(KeineZeit, SSMMSS, Zeit(nullzeit), true);
          ASSERT_TRUE(ziel.CheckFormat(getippt));
          teiln.Edit();
          teiln.Set("Ziel1", ziel.Wert);
          WriteKorrektur(teiln, tabellen);
          teiln.Post();
        };
        if (isTypedFirst)
          tippe();
        TSIControlCard card;
        card.SCVersion = version;
        card.SNrKarte = 4711;
        card.StartStempel = Stempeln(version, 1, Zeit(von));
        int count = 0;
        for (int zeit = Zeit(letzter); zeit > Zeit(von); zeit -= 6 * ZeitStunde)
          ++count;
        for (int i = 1; i <= count; ++i)
          card.Posten[i] = Stempeln(version, 30 + i, Zeit(letzter) - (count - i) * 6 * ZeitStunde);
        card.PostenZeiger = version == 5 ? count + 1 : count;
        TScoreAuswertung auswertung(1);
        auswertung.Satz.ReadFromSIKarte(card);
        auswertung.StoreSatz(teiln);
        if (!isTypedFirst)
          tippe();
        EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), Zeit(bis) - Zeit(von))
            << getippt << " card " << version << isTypedFirst;
      }
}

// Near the turn of its clock an old card has started a little before or behind the drawn time, not half a day away.
TEST_F(ChipSatzTest, AnOldCardStartsInTheHalfOfTheDayThatWasDrawn)
{
  const std::array<QString, 3> cases[] = {
      // drawn, punched and, as they are stored, from 10:00
      {"11:58:00", "0:03:00", "12:03:00"}, {"12:03:00", "11:58:00", "11:58:00"}, {"0:00:00", "11:58:00", "-0:02:00"},
      {"", "11:58:00", "-0:02:00"},        {"0:00:00", "8:00:00", "8:00:00"},    {"2:00:00", "0:50:00", "0:50:00"},
  };
  for (const auto &[gezogen, gestempelt, start] : cases) {
    TChipSatz satz = Satz(5);
    satz.ChipOptions.PunchStartzeit = satz.ChipOptions.PunchZielzeit = satz.UseStartStempelKat = true;
    satz.StartStempel.CodeZeit = Zeit(gestempelt);
    satz.ZielStempel.CodeZeit = (Zeit(gestempelt) + ZeitStunde) % (ZeitTag / 2);
    satz.SetStartZiel(Zeit(gezogen), KeineZeit);
    const TStartZiel ist = satz.GetIstStartZiel();
    EXPECT_EQ(ist.Start, Zeit(start)) << gezogen;
    EXPECT_EQ(ist.Ziel, Zeit(start) + ZeitStunde) << gezogen;
  }
}

// Whose punches move the finish of an old card by half a day.
TEST_F(ChipSatzTest, WithoutTheControlsOfAnEarlierRunTheFinishIsRight)
{
  WKDaten->EtappeChipOptions[1].PunchZielzeit = true;
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  WKDaten->WriteWKCfg();
  const int idNr = Teiln("Anna Berger", Kat("HE"), {}, {{"Start1", 0}});
  TEtappenTabellen tabellen(1);
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  TScoreAuswertung auswertung(1);
  auswertung.Satz.ChipNr = 4711;
  auswertung.Satz.Stempel = {{0, 31, Zeit("6:00:00")}, {0, 32, Zeit("1:00:00")}};
  auswertung.Satz.ZielStempel.CodeZeit = Zeit("2:00:00");
  auswertung.StoreSatz(teiln);
  EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), Zeit("14:00:00"));
  const TTeilnStempelList neue = {{0, 32, Zeit("13:00:00")}};
  teiln.Edit();
  WriteKorrektur(teiln, tabellen, &neue);
  teiln.Post();
  EXPECT_EQ(Wert("Teiln", idNr, "Zeit1"), Zeit("2:00:00"));
}

} // namespace
