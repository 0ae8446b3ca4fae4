#include "chipdrivers/EmitMessages.h"
#include "chipreading/ZielTest.h"
#include "chipreading/net/ReaderProtokoll.h"
#include "entries/WKCursor.h"
#include "scoring/Korrektur.h"

#include <QRandomGenerator>

namespace {

class KartenLeserTest : public TZielTest
{
protected:
  int Any(int below) { return Random.bounded(below); }
  int OneOf(const QList<int> &values) { return values[Any(int(values.size()))]; }

  TStempelRec AnyStempel()
  {
    const int zeit = OneOf({10 * ZeitStunde + Any(ZeitStunde), Any(ZeitTag), Any(2 * ZeitTag), 0, KeineZeit});
    return {OneOf({31 + Any(6), 31, 1 + Any(255), 99, 248, 250, 9999}), Any(8) - 1, zeit};
  }

  // Anything that a client may send.
  TKarte AnyKarte(int chipNr, bool isEmit)
  {
    const int count = OneOf({0, 3, 3, 40, 70, 190});
    const auto fill = [&](TBaseControlCard &card) {
      card.ChipNr = chipNr;
      for (int i = 1; i <= count; ++i)
        card.Posten[i] = AnyStempel();
    };
    TKarte karte{.Card = {}, .LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(Any(24), Any(60), Any(60)))};
    if (isEmit) {
      TEmitControlCard card;
      fill(card);
      for (int i = 1, zeit = 0; i <= count + 1; ++i, zeit += 100 * Any(300)) // it counts seconds until it is read
        card.Posten[i] = {i == 1 ? 0 : i > count ? EmitLastCode : card.Posten[i].CodeNr % 251, -1, zeit};
      karte.Card.Card = card;
    } else {
      TSIControlCard card;
      fill(card);
      card.SCVersion = OneOf({5, 6, 8, 10});
      card.PostenZeiger = count;
      card.StartStempel = AnyStempel();
      card.ZielStempel = AnyStempel();
      karte.Card.Card = card;
    }
    return std::get<TReaderKarte>(DecodeReaderMessage(EncodeReaderMessage(TReaderKarte{1, karte}).mid(4)).value())
        .Karte;
  }

  QRandomGenerator Random{17};
};

// Of cards that are read once more.
qsizetype CountNeue(TKartenLeser &leser, QList<TKarte> karten)
{
  qsizetype count = 0;
  while (!karten.isEmpty())
    count += std::ranges::count(leser.Nachlesen(karten), true, &TLesung::IsNeu);
  return count;
}

TEST_F(KartenLeserTest, HoweverOddACardIsItIsStoredOnceAndKnownAgainAlsoFromTheLog)
{
  constexpr int Count = 120;
  TKartenLeser leser(1);
  for (int nr = 1; nr <= Count; ++nr) {
    const bool isEmit = nr % 3 == 0;
    WKDaten->ChipSystem = !isEmit;
    WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = isEmit ? 248 : -1;
    WKDaten->EtappeChipOptions[1].WKDauerSI = OneOf({0, 12, 24});
    WKDaten->WriteWKCfg();
    if (nr % 5 != 0)
      Laeufer("Anna Berger", nr, 8000000 + nr);
    const TKarte karte = AnyKarte(8000000 + nr, isEmit);
    ASSERT_TRUE(leser.Lesen(karte).IsNeu) << nr << leser.NotfallGrund;
    EXPECT_EQ(CountNeue(leser, {karte}), 0) << nr;
  }
  TTable log;
  WKDaten->CheckChipLogDB(1, log);
  OpenDBTable(log);
  EXPECT_EQ(CountNeue(leser, ReadKartenLog(log)), 0); // by the settings of the last card
  EXPECT_EQ(TWKCursor("Chip1", {{"TbNr", "=", 1}}).RecordCount(), Count);
}

TEST_F(KartenLeserTest, ASettingThatAnotherComputerCorrectedHoldsForTheNextCard)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  TKartenLeser leser(1);
  leser.Vorbereiten();
  const auto other = OpenWKDaten<TTolvaWKDaten>(WKDaten->aktWKVerz);
  other->EtappeNullZeit[1] = other->EtappeNullZeit[1] - ZeitStunde;
  other->WriteWKCfg();
  leser.Lesen(SIKarte(Lauf(8000001, {31})));
  EXPECT_EQ(Wert("Teiln", anna, "Ziel1"), Zeit("2:00:00"));
}

// The event begins on a Saturday at 10:00. When nothing tells the day, a run counts.
TEST_F(KartenLeserTest, WhetherARunWasOverBeforeTheEventBegan)
{
  enum { Emit = EmitChip, MTR, SI5 = 5, SI8 = 8 };
  const QString heute = " start@10:05:00 31@10:20:00 finish@10:50:00", gestern = " 2026-05-01" + heute,
                morgens = " start@8:05:00 31@8:20:00 finish@8:50:00",
                sonntags = " start@10:00:00 31@10:30:00 2026-05-03 31@8:20:00 finish@8:50:00";
  const QDateTime mittags(QDate(2026, 5, 2), QTime(11, 30)), verloren(QDate(2020, 1, 1), QTime(3, 0));
  const struct {
    QString Name, Karte;
    QDateTime Gelesen;
    bool WarVorher = false;
    int Version = SI8;
    int Nullzeit = 10 * ZeitStunde, Dauer = 0;
    QDate Datum = QDate(2026, 5, 2);
  } cases[] = {
      {"of the morning", morgens, mittags, true},
      {"of the morning", morgens, mittags, true, SI5},
      {"of yesterday", gestern, mittags, true},
      {"of yesterday, in a long event", gestern, mittags, true, SI8, 10 * ZeitStunde, 24},
      {"tried out before the event", morgens, mittags.addSecs(-9000), true},
      {"tried out before the event", morgens, mittags.addSecs(-9000), true, SI5},
      {"tried out before the event", morgens + " read@8:51:00", mittags.addSecs(-9000), true, Emit},
      {"tried out the evening before", gestern, mittags.addDays(-1), true},
      {"of yesterday, read again", gestern + " 2026-05-02 read@4:05:00", mittags, true, Emit}, // its clock has stopped
      {"of the last week, the evening before", heute, mittags.addDays(-1), true},

      {"of today", heute, mittags},
      {"of today", heute, mittags, false, SI5},
      {"of today", heute, mittags, false, Emit},
      {"yesterday's was not cleared", " 2026-05-01 32@10:30:00 2026-05-02" + heute, mittags},
      {"a control has a wrong date", " start@10:05:00 2026-04-29 31@10:20:00 2026-05-02 finish@10:50:00", mittags},
      {"the finish has a wrong date", " start@10:05:00 31@10:20:00 2026-05-01 finish@10:50:00", mittags},
      {"the stations go by winter time", " start@9:05:00 31@9:10:00 finish@9:20:00", mittags},
      {"the MTR goes by winter time", heute, mittags.addSecs(-7200), false, MTR},
      {"he started early", " start@8:55:00 31@9:01:00 finish@9:20:00", mittags},
      {"the computer goes by UTC", heute, mittags.addSecs(-7200), false, SI5},
      {"the computer goes by the time of New York", heute, mittags.addSecs(-6 * 3600)},
      {"the computer goes by the time of New York", sonntags, mittags.addSecs(15 * 3600), false, SI8, 10 * ZeitStunde,
       24},
      {"the computer goes by the time of Tokyo", heute, mittags.addSecs(7 * 3600), false, SI5},
      {"the computer has lost its date", heute, verloren},
      {"the computer has lost its date", heute, verloren, false, SI5},
      {"the computer has lost its date", heute, verloren, false, Emit},
      {"the MTR has lost its date", heute, verloren, false, MTR},
      {"read days later", heute, mittags.addDays(3)},
      {"read days later", heute, mittags.addDays(3), false, SI5},
      {"read days later", heute + " 2026-05-03 read@4:05:00", mittags.addDays(3), false, Emit},
      {"behind midnight", " start@23:30:00 31@23:40:00 2026-05-03 finish@0:20:00", mittags.addSecs(13 * 3600)},
      {"in a night", " 2026-05-03 start@0:30:00 31@0:40:00", mittags.addSecs(14 * 3600), false, SI8, 22 * ZeitStunde},
      {"on the second day", sonntags, mittags.addSecs(22 * 3600), false, SI8, 10 * ZeitStunde, 24},
      {"in a demo event", heute, mittags.addDays(200)},
      {"without a zero time", morgens, mittags, false, SI8, KeineZeit},
      {"from midnight on", morgens, mittags, false, SI8, 0},
      {"without a date", gestern, mittags, false, SI8, 10 * ZeitStunde, 0, QDate()},
      {"without a punch", "", mittags},
      {"without a punch", "", mittags, false, Emit},
  };
  for (const auto &fall : cases) {
    WKDaten->EtappeNzDatum[1] = fall.Datum;
    WKDaten->EtappeNullZeit[1] = fall.Nullzeit;
    WKDaten->EtappeChipOptions[1].WKDauerSI = fall.Dauer;
    const QString line = "8000001" + fall.Karte;
    TKarte karte = SIKarte(line);
    if (fall.Version <= MTR) {
      const TSimCard sim(line);
      QByteArray bytes = fall.Version == MTR ? sim.MTRMessage(1) : sim.Emit250Message();
      karte.Card = {CutEmitMessages(fall.Version == MTR ? emMTR : em250, bytes, true).value(0).Karte};
    } else {
      std::get<TSIControlCard>(karte.Card.Card).SCVersion = fall.Version;
    }
    karte.LeseZeit = fall.Gelesen;
    EXPECT_EQ(karte.Satz(1).IsVorWettkampf(), fall.WarVorher) << fall.Name << ", " << fall.Version;
  }
}

// It is of another event, or was tried out.
TEST_F(KartenLeserTest, ARunThatWasOverBeforeTheEventBeganIsNobodys)
{
  for (int nr = 1; const QString tag : {"2026-05-01", "2026-05-02"}) {
    const bool zaehlt = nr == 2;
    const int laeufer = Laeufer("Anna Berger", nr, 8000000 + nr);
    TKarte karte = SIKarte(QString("%1 %2 start@10:05:00 31@10:20:00 finish@10:50:00").arg(8000000 + nr).arg(tag));
    karte.LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(11, 30));
    for (const bool isNeu : {true, false}) {
      const TLesung lesung = SpeichereKarte(karte, 1);
      EXPECT_EQ(lesung.Frage, zaehlt ? TLesung::KeineFrage : TLesung::VorWettkampf);
      EXPECT_EQ(lesung.IsNeu, isNeu);
    }
    EXPECT_EQ(Punkte(laeufer), zaehlt ? 1 : -1);
    EXPECT_EQ(SpeichereKarte(SIKarte(Lauf(8000000 + nr++, {32})), 1).Frage,
              zaehlt ? TLesung::Anders : TLesung::KeineFrage);
    EXPECT_EQ(Punkte(laeufer), zaehlt ? 1 : 2);
  }
}

TEST_F(KartenLeserTest, LastWeeksRunIsToldWhenItIsReadBeforeTodays)
{
  enum { SI5 = 5, SI8 = 8 };
  const struct {
    int Version;
    QTime Gelesen; // the finish was at 11:00
    bool IsFrueh = false;
    int Nullzeit = 10 * ZeitStunde;
  } cases[] = {{SI8, {9, 50}, true}, {SI8, {10, 50}},
               {SI5, {9, 50}, true}, {SI5, {10, 50}},
               {SI5, {19, 30}},      {SI5, {11, 10}, false, 10 * ZeitStunde + 10 * ZeitMinute}}; // he started early
  for (int nr = 1; const auto &fall : cases) {
    WKDaten->EtappeNullZeit[1] = fall.Nullzeit;
    WKDaten->WriteWKCfg();
    Laeufer("Anna Berger", nr, 8000000 + nr);
    TKarte karte = SIKarte(Lauf(8000000 + nr++, {32}));
    std::get<TSIControlCard>(karte.Card.Card).SCVersion = fall.Version;
    karte.LeseZeit = QDateTime(QDate(2026, 5, 2), fall.Gelesen);
    const TLesung lesung = SpeichereKarte(karte, 1);
    EXPECT_EQ(lesung.Bemerkung().startsWith("Spaeter gestempelt als eingelesen"), fall.IsFrueh)
        << fall.Version << fall.Gelesen.toString() << lesung.Bemerkung();
    EXPECT_TRUE(lesung.WantsSlip());
  }
}

// With a mass start its clock takes points from everybody. Laptops differ by a minute or two.
TEST_F(KartenLeserTest, AFinishThatIsAheadIsToldWhereTheStartIsNotPunched)
{
  const struct {
    bool IsGestempelt;
    QTime Gelesen; // the finish was at 11:00
    bool IsVoraus;
    int Tag = 0; // of the event, which is a long one
  } cases[] = {{true, {10, 57}, false}, {false, {10, 57}, true}, {false, {10, 58}, false}, {false, {10, 57}, true, 1}};
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  WKDaten->WriteWKCfg();
  for (int nr = 1; const auto &fall : cases) {
    Aendern("Kat", Offen, {{"EmitStartpunchKat1", fall.IsGestempelt}});
    Laeufer("Anna Berger", nr, 8000000 + nr, {{"Start1", 0}});
    const QDate tag = QDate(2026, 5, 2).addDays(fall.Tag);
    TKarte karte = SIKarte(Lauf(8000000 + nr++, {32}).replace(" start", tag.toString(" yyyy-MM-dd 'start'")));
    std::get<TSIControlCard>(karte.Card.Card).StartStempel.CodeNr = 0; // as it has fractions of a second
    karte.LeseZeit = QDateTime(tag, fall.Gelesen);
    EXPECT_EQ(SpeichereKarte(karte, 1).Bemerkung() == "Geht die Uhr im Ziel vor?", fall.IsVoraus) << nr;
  }
}

TEST_F(KartenLeserTest, WhoseRunSeemedToBeOverBeforeGetsItWhenTheDateOrAClockIsKnownToBeWrong)
{
  const auto lies = [](int nr, const QString &lauf) {
    TKarte karte = SIKarte(QString("800000%1 2026-05-01 ").arg(nr) + lauf);
    karte.LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(11, 30));
    return SpeichereKarte(karte, 1).IdNr;
  };
  const QString lauf = "start@10:05:00 31@10:20:00 finish@10:50:00";
  QList<int> laeufer;
  for (int nr = 1; nr <= 4; ++nr)
    laeufer += Laeufer("Anna Berger", nr, 8000000 + nr);
  const auto punkte = [&] {
    QList<int> alle;
    for (const int idNr : laeufer)
      alle += Punkte(idNr);
    return alle;
  };
  const int ersterLauf = lies(1, lauf); // all stations are a day behind
  lies(2, lauf);
  lies(3, "start@8:05:00 31@8:20:00 finish@8:50:00");
  HoleVorWettkampf(1);
  EXPECT_EQ(punkte(), QList({-1, -1, -1, -1}));
  {
    TZuordnung zuordnung(1);
    zuordnung.Zuordnen(ersterLauf, laeufer[0]);
    zuordnung.Commit();
  }
  lies(4, lauf);
  EXPECT_EQ(punkte(), QList({1, -1, -1, 1}));
  HoleVorWettkampf(1);
  EXPECT_EQ(punkte(), QList({1, 1, -1, 1}));
  WKDaten->EtappeNzDatum[1] = QDate(2026, 5, 1);
  WKDaten->EtappeNullZeit[1] = 8 * ZeitStunde;
  WKDaten->WriteWKCfg();
  HoleVorWettkampf(1);
  EXPECT_EQ(punkte(), QList({1, 1, 1, 1}));
  EXPECT_EQ(Anzahl("Teiln"), 4);
}

// A card 5 does not know the half of the day. In the second case the computer goes by UTC.
TEST_F(KartenLeserTest, ACard5OfYesterdayAfternoonIsKnownByTheOtherReadOuts)
{
  for (int nr = 1; const auto &[stunden, lauf, frage] :
                   {std::tuple(0, "start@1:05:00 31@1:20:00 finish@2:10:00", TLesung::VorWettkampf),
                    {-2, "start@10:05:00 31@10:20:00 finish@11:10:00", TLesung::KeineFrage}}) {
    const QDateTime gelesen = QDateTime(QDate(2026, 5, 2), QTime(11, 30)).addSecs(3600 * stunden);
    for (const int gleiche : {1, 2, 3}) {
      TKarte karte = SIKarte(QString("%1 start@10:00:00 32@10:20:00 finish@11:20:00").arg(8000000 + 10 * nr + gleiche));
      karte.LeseZeit = gelesen;
      SpeichereKarte(karte, 1);
    }
    Laeufer("Uwe Fuenf", nr, 12340 + nr);
    TKarte karte = SIKarte(QString::number(12340 + nr++) + ' ' + lauf);
    std::get<TSIControlCard>(karte.Card.Card).SCVersion = 5;
    karte.LeseZeit = gelesen;
    EXPECT_EQ(SpeichereKarte(karte, 1).Frage, frage) << lauf;
    for (TTable chip = WKDaten->CreateWKTable("Chip1"); OpenDBTable(chip), !chip.Eof();)
      chip.Delete();
  }
}

// The event was copied from that of the morning, with its zero time.
TEST_F(KartenLeserTest, ARunThatCountedUntilTheZeroTimeWasCorrectedIsToldAndMakesWay)
{
  const auto lies = [](int nr, const QString &zeiten) {
    TKarte karte = SIKarte(QString("800000%1 ").arg(nr) + zeiten);
    karte.LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(15, 30));
    return SpeichereKarte(karte, 1);
  };
  const QString morgens = "start@10:05:00 31@10:20:00 finish@10:50:00";
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002);
  EXPECT_FALSE(lies(1, morgens).IsRot());
  WKDaten->EtappeNullZeit[1] = 14 * ZeitStunde;
  WKDaten->WriteWKCfg();
  EXPECT_EQ(lies(2, morgens).Frage, TLesung::VorWettkampf);
  EXPECT_EQ(Punkte(otto), -1);
  EXPECT_TRUE(lies(1, morgens).Bemerkung().startsWith("Vor diesem Wettkampf gelaufen: 02.05. 10:50"));
  const TLesung lesung = lies(1, "start@14:05:00 32@14:20:00 finish@14:50:00");
  EXPECT_EQ(lesung.Frage, TLesung::KeineFrage);
  EXPECT_FALSE(lesung.IsRot()) << lesung.Bemerkung();
  EXPECT_EQ(Punkte(anna), 2);
  const TLesung nochmals = lies(1, morgens);
  EXPECT_EQ(nochmals.Ablage, TLesung::Reserve);
  EXPECT_EQ(nochmals.Frage, TLesung::KeineFrage); // she has today's run
  EXPECT_EQ(Anzahl("Chip1"), 3);
}

// His card was not cleared. When that of most others is of another day, too, the finish has a wrong date.
TEST_F(KartenLeserTest, WhoForgetsTheFinishIsToldThoughTheCardHasThatOfYesterday)
{
  const QString gestern = "800000%1 2026-05-01 32@10:30:00 finish@11:00:00 2026-05-02 start@10:00:00 31@10:31:00",
                heute = "800000%1 start@10:00:00 31@10:31:00 finish@11:00:00",
                falschesDatum = "800000%1 start@10:00:00 31@10:31:00 2026-05-01 finish@11:00:00";
  int nr = 0;
  const auto lesen = [&](const QString &karte) {
    ++nr;
    Laeufer("Anna Berger", nr, 8000000 + nr);
    return SpeichereKarte(SIKarte(karte.arg(nr)), 1);
  };
  for (const QString &karte : {falschesDatum, falschesDatum, heute, heute, heute})
    EXPECT_EQ(lesen(karte).Bemerkung(), "") << nr;
  const TLesung lesung = lesen(gestern);
  EXPECT_EQ(lesung.Bemerkung(), "Zielstempel von einem anderen Tag");
  TZuordnung zuordnung(1);
  TTable &teiln = zuordnung.Teiln(lesung.IdNr);
  teiln.Edit();
  teiln.Set("Ziel1", Zeit("1:10:00"));
  WriteKorrektur(teiln, zuordnung.Auswertung.Tabellen);
  teiln.Post();
  TLesung getippt;
  BeurteileLaeufer(getippt, zuordnung, lesung.IdNr);
  EXPECT_EQ(getippt.Bemerkung(), "Stempel vor dem Start oder nach dem Ziel: 1");
}

TEST_F(KartenLeserTest, ARunWithoutControlsIsNotTakenForACorrectedOneOfTheSameCard)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  TKartenLeser leser(1);
  leser.Lesen(SIKarte(Lauf(8000001, {31})));
  Aendern("Chip1", anna, {{"ChipManzeit", QDateTime::currentDateTime()}});
  EXPECT_EQ(leser.Lesen(SIKarte("8000001 start@12:00:00 finish@12:30:00")).Frage, TLesung::Anders);
}

// Who gave up before the first control is back, too.
TEST_F(KartenLeserTest, AnEmptyCardIsThatOfTheRunnerWhoHasItNow)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, {});
  TKartenLeser leser(1);
  for (const int code : {31, 32}) // a second run waits as a reserve entry
    leser.Lesen(SIKarte(Lauf(8000001, {code})));
  Aendern("Teiln", anna, {{"ChipNr1", {}}});
  Aendern("Teiln", otto, {{"ChipNr1", 8000001}});
  for (const bool isNeu : {true, false}) {
    const TLesung lesung = leser.Lesen(SIKarte("8000001"));
    EXPECT_EQ(lesung.IdNr, otto);
    EXPECT_EQ(lesung.IsNeu, isNeu);
  }
  EXPECT_EQ(Punkte(otto), 0);
}

// Of a mass start, so that nobody punches the start.
TEST_F(KartenLeserTest, ACardThatWasHandedOnIsThatOfWhoHasItNowAndInDoubtTheUserIsAsked)
{
  enum TWer { Anna, Otto, Niemand };
  const QString ohneZiel = " 31@10:31:00 32@10:32:00", imZiel = ohneZiel + " finish@11:00:00",
                nichtGeloescht = ohneZiel + " 33@12:33:00 finish@13:00:00", leer;
  const struct {
    QString Name;
    QList<TWer> HabenNummer; // when the card comes again
    QString Vorher, Jetzt;
    TWer Wer; // nobody: it waits, and the user is asked
  } cases[] = {
      {"nobody else has it", {Anna}, imZiel, leer, Anna},
      {"one of two gives up", {Anna, Otto}, imZiel, leer, Niemand},
      {"the next one gives up", {Otto}, imZiel, leer, Otto},
      {"somebody gives up who is not entered with it", {}, imZiel, leer, Niemand},
      {"back for more controls", {Anna}, ohneZiel, nichtGeloescht, Anna},
      {"not cleared, and the next one has no finish", {Anna}, imZiel, imZiel + " 33@12:33:00", Niemand},
      {"not cleared, one of two", {Anna, Otto}, ohneZiel, nichtGeloescht, Niemand},
      {"not cleared, the next one", {Otto}, ohneZiel, nichtGeloescht, Otto},
      {"not cleared, not entered", {}, ohneZiel, nichtGeloescht, Niemand},
      {"back for the finish, one of two", {Anna, Otto}, ohneZiel, imZiel, Anna},
      {"back for the finish, given to the next one", {Otto}, ohneZiel, imZiel, Anna},
      {"back for the finish, not entered", {}, ohneZiel, imZiel, Anna},
  };
  TKartenLeser leser(1);
  for (int chipNr = 8000000; const auto &[name, haben, vorher, jetzt, wer] : cases) {
    const QString karte = QString::number(++chipNr);
    const int idNr[] = {Laeufer("Anna Berger", chipNr, chipNr), Laeufer("Otto Moser", chipNr, {})};
    ASSERT_EQ(leser.Lesen(SIKarte(karte + vorher)).IdNr, idNr[Anna]) << name;
    for (const TWer einer : {Anna, Otto})
      Aendern("Teiln", idNr[einer], {{"ChipNr1", haben.contains(einer) ? QVariant(chipNr) : QVariant()}});
    for (const bool isErneut : {false, true}) {
      const TLesung lesung = leser.Lesen(SIKarte(karte + jetzt));
      if (wer == Niemand) {
        EXPECT_NE(lesung.Frage, TLesung::KeineFrage) << name;
      } else {
        EXPECT_EQ(lesung.IdNr, idNr[wer]) << name;
      }
      EXPECT_EQ(lesung.IsNeu, !isErneut && !(wer == Anna && jetzt == leer)) << name;
    }
    EXPECT_EQ(leser.Lesen(SIKarte(karte + vorher)).IdNr, idNr[Anna]) << name << ": her run stays";
  }
}

// He is not entered with it.
TEST_F(KartenLeserTest, WhoGivesUpWithACardOfTwoOthersIsAskedFor)
{
  Laeufer("Anna Berger", 1, 8000001);
  const int otto = Laeufer("Otto Moser", 2, {});
  TKartenLeser leser(1);
  leser.Lesen(SIKarte(Lauf(8000001, {31})));
  const int reserve = leser.Lesen(SIKarte(Lauf(8000001, {32}))).IdNr;
  TZuordnung zuordnung(1);
  zuordnung.Zuordnen(reserve, otto);
  zuordnung.Commit();
  TKarte leer = SIKarte("8000001");
  leer.LeseZeit = leer.LeseZeit.addSecs(-3600);
  EXPECT_FALSE(leser.Lesen(leer).IsNeu) << "tried out before both";
  EXPECT_EQ(leser.Lesen(SIKarte("8000001")).Frage, TLesung::Mehrdeutig);
}

TEST_F(KartenLeserTest, AnotherFinishOnAnEmitCardIsThatOfTheNextOneWhoHasIt)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  const int anna = Laeufer("Anna Berger", 1, 4711), otto = Laeufer("Otto Moser", 2, {}),
            uwe = Laeufer("Uwe Spaet", 3, {});
  TKartenLeser leser(1);
  const auto lesen = [&](const QString &stempel) {
    QByteArray bytes = TSimCard("4711 start@10:00:00 31@10:31:00 " + stempel).Emit250Message();
    return leser.Lesen(TKarte::JustRead({CutEmitMessages(em250, bytes, true).value(0).Karte}, 1));
  };
  EXPECT_EQ(lesen("248@11:00:00").IdNr, anna);
  Aendern("Teiln", anna, {{"ChipNr1", {}}});
  Aendern("Teiln", otto, {{"ChipNr1", 4711}});
  EXPECT_EQ(lesen("248@11:00:00 248@13:00:00").IdNr, otto);
  Aendern("Teiln", otto, {{"ChipNr1", {}}});
  Aendern("Teiln", uwe, {{"ChipNr1", 4711}});
  const TLesung nichtAufNull = lesen("248@11:00:00 250@11:01:00 33@12:33:00 248@13:00:00");
  EXPECT_EQ(nichtAufNull.IdNr, uwe);
  EXPECT_EQ(nichtAufNull.Bemerkung(), "Startzeit fehlt; Stempel vor dem Start oder nach dem Ziel: 1");
  TZuordnung zuordnung(1);
  TChipSatz satz = *zuordnung.Auslesung(uwe);
  satz.TippeStart(satz.StartStempel.CodeZeit + 2 * ZeitStunde);
  zuordnung.Speichern(satz, uwe);
  TLesung getippt;
  BeurteileLaeufer(getippt, zuordnung, uwe);
  EXPECT_EQ(getippt.Bemerkung(), "Stempel vor dem Start oder nach dem Ziel: 1");
}

// The clock of the card may begin anew until the next day, and that of another laptop counts only from a mass start.
TEST_F(KartenLeserTest, AnEmitCardThatIsReadAgainTellsAClockOnlyWhereItMatters)
{
  const struct {
    bool IsGestempelt;
    int Tage;
    bool IsRot;
  } cases[] = {{false, 0, true}, {false, 1, false}, {true, 0, false}};
  const QDateTime gelesen(QDate(2026, 5, 2), QTime(11, 5));
  for (int nr = 1; const auto &fall : cases) {
    Aendern("Kat", Offen, {{"EmitStartpunchKat1", fall.IsGestempelt}});
    Laeufer("Anna Berger", nr, 204710 + nr, {{"Start1", 0}});
    TEmitControlCard card;
    card.ChipNr = 204710 + nr++;
    card.Posten[1] = {0, -1, 0};
    card.Posten[2] = {31, -1, Zeit("0:20:00")};
    card.Posten[3] = {EmitLastCode, -1, Zeit("1:05:00")};
    SpeichereKarte({.Card = {card}, .LeseZeit = gelesen}, 1);
    card.Posten[4] = {EmitLastCode, -1, Zeit("1:15:00")};
    const TKarte nochmal{.Card = {card}, .LeseZeit = gelesen.addDays(fall.Tage).addSecs(12 * 60)};
    EXPECT_EQ(SpeichereKarte(nochmal, 1).Bemerkung().contains("die Uhr um "), fall.IsRot) << nr;
  }
}

// His second card goes to somebody else.
TEST_F(KartenLeserTest, AnAdditionalCardThatWasHandedOnDoesNotShowItsNextRunnerAsRead)
{
  Laeufer("Anna Berger", 1, 8000001, {{"ChipNrBck1", 8000002}});
  TKartenLeser leser(1);
  leser.Lesen(SIKarte(Lauf(8000001, {31})));
  leser.Lesen(SIKarte(Lauf(8000002, {32})));
  const int otto = Laeufer("Otto Moser", 2, 8000002);
  EXPECT_EQ(leser.Lesen(SIKarte("8000002")).IdNr, otto);
  EXPECT_EQ(Punkte(otto), 0);
}

// Its clock has 12 hours, so they make 17 hours of 5.
TEST_F(KartenLeserTest, ControlsOfAnEarlierRunOnAnOldCardAreToldInALongEvent)
{
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  WKDaten->WriteWKCfg();
  Laeufer("Anna Berger", 1, 4711);
  TSIControlCard card;
  card.ChipNr = card.SNrKarte = 4711;
  card.SCVersion = 5;
  card.StartStempel.CodeZeit = Zeit("10:10:00");
  card.ZielStempel.CodeZeit = Zeit("3:10:00");
  for (const char *zeit : {"9:50:00", "11:30:00", "10:40:00", "2:50:00"})
    card.Posten[++card.PostenZeiger] = {31, -1, Zeit(zeit)};
  ++card.PostenZeiger;
  TKartenLeser leser(1);
  const TKarte karte{.Card = {card}, .LeseZeit = QDateTime(QDate(2026, 5, 2), QTime(15, 15))};
  for (const bool isNeu : {true, false}) {
    const TLesung lesung = leser.Lesen(karte);
    EXPECT_EQ(lesung.IsNeu, isNeu);
    EXPECT_EQ(lesung.Fehler.value(0), "Stempel vor dem Start oder nach dem Ziel: 2");
  }
}

} // namespace
