// Times at the line: whose they are, and what puts a mistake right.

#include "finish/Zeitnahme.h"
#include "chipdrivers/OnlineStempel.h"
#include "finish/ZielTest.h"
#include "platform/tables/Folder.h"
#include "scoring/Auswertung.h"

#include <QThread>
#include <random>

namespace {

// The fixture has five runners and one log. Log is an optional, so that a test can build it anew
// with emplace(1) in mid-event, as when another window takes over the stage, while the event data
// stay as they are.
class ZeitnahmeTest : public TZielTest
{
protected:
  // The runners 101, 102 ... have started at 10:05, with the cards 7001, 7002 ...
  void SetUp() override
  {
    TZielTest::SetUp();
    for (int nr = 1; nr <= 5; ++nr)
      Laeufer("Nr" + QString::number(nr), {{"ChipNr1", 7000 + nr}});
    Log.emplace(1);
  }
  void TearDown() override
  {
    // The log goes first, while the event it was built on still stands; this is the reverse of
    // SetUp.
    Log.reset();
    TZielTest::TearDown();
  }

  // Feeds a time to the log and returns the record's IdNr, by which the corrections find it. With
  // startNr -1 no number was typed, and the time is left for a card. The name hides the parser of
  // the base class, so that one is called as TWKTest::Zeit.
  int Zeit(const QString &text, int startNr = -1, int zTyp = opFinish)
  {
    return Log->AddZeit({.Zeit = TWKTest::Zeit(text), .ZTyp = zTyp, .StartNr = startNr}).IdNr;
  }
  // Every punch bears the same 11:00, so the tests tell punches apart only by card, type and order
  // of the calls.
  int Stempel(int chipNr, int zTyp = opFinish)
  {
    TSIOnlineStempel stempel;
    stempel.ChipNr = chipNr;
    stempel.CodeNr = 20;
    // Qt counts Monday as 1 and Sunday as 7; the remainder turns Sunday into 0.
    stempel.CodeTag = WKDaten->EtappeNzDatum[1].dayOfWeek() % 7;
    stempel.CodeZeit = 11 * ZeitStunde;
    return Log->AddStempel(stempel, zTyp).IdNr;
  }
  // "101 45:00" for everybody who has a finish
  QString ImZiel()
  {
    QStringList texte;
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    // The table is opened afresh on each call, so what is compared is the stored state and not a
    // copy held by the log.
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
      if (const int ziel = ZeitFeld(teiln, "Ziel1"); ziel < KeineZeit) {
        texte += teiln.Str("StartNr") + ' ' + TWKZeit(ziel, MMMSS).RptText();
        // Each look at the finishes also checks that the running time has followed: a finish at
        // 45:00 with a start at 5:00 must have 40:00 in Zeit1.
        EXPECT_EQ(teiln.Int("Zeit1"), ziel - teiln.Int("Start1"));
      }
    return texte.join(", ");
  }
  QString Fehler() // of all records, in their order
  {
    QStringList codes;
    TTable &log = Log->Log();
    for (log.First(); !log.Eof(); log.Next())
      codes += log.Str("FCode");
    return codes.join(' ');
  }

  std::optional<TZeitLog> Log;
};

TEST_F(ZeitnahmeTest, ATimeGoesToTheNumberTypedAheadOrToTheNextCard)
{
  Zeit("0:45:00,99", 101);
  Zeit("0:45:01");
  Zeit("0:45:02");
  // 45:00,99 already belongs to 101, so the card of 103 takes 45:01 and the later one of 102 takes
  // 45:02, whatever their numbers.
  Stempel(7003); // behind 101 the next one
  Stempel(7002);
  EXPECT_EQ(ImZiel(), "101 45:00, 102 45:02, 103 45:01"); // the stage counts seconds
  Stempel(7003);                                          // twice
  Stempel(4711);
  Stempel(7005); // before the beam
  Zeit("0:46:00", 999);
  Zeit("0:04:00", 104);
  // A card that finds its time joins that record, so the ten calls leave seven. The last three are
  // 7005, still waiting with -1, the unknown number 999 with 1, and 104 with 2, whose 4:00 lies
  // before his start at 5:00.
  EXPECT_EQ(Fehler(), "0 0 0 4 -1 1 2");
  EXPECT_EQ(ImZiel(), "101 45:00, 102 45:02, 103 45:01");
}

TEST_F(ZeitnahmeTest, ATimeIsThatOfTheClockWhateverZeroTimeAnotherComputerHasSet)
{
  // A second set of event data on the same folder plays the other computer: it writes a new zero
  // time that the WKDaten of this one has not been told of.
  const auto andere = OpenWKDaten<TTolvaWKDaten>(EventFolder());
  const auto verschiebe = [&](int um) {
    andere->EtappeNullZeit[1] += um;
    andere->BehalteUhrzeiten(1);
    andere->WriteWKCfg();
  };
  verschiebe(-ZeitStunde);
  // Typed against the zero time 10:00, this is 10:45 on the clock. The other computer has moved
  // zero to 9:00, so 105 minutes are stored.
  Zeit("0:45:00", 101);
  EXPECT_EQ(ImZiel(), "101 105:00");
  // By now this computer counts from 9:00 too, so 1:46:00 is 106 minutes and is not moved a second
  // time.
  Zeit("1:46:00", 102);
  EXPECT_EQ(ImZiel(), "101 105:00, 102 106:00");

  Log->StartNotfall();
  Zeit("1:47:00", 103);
  Zeit("1:48:00", 104);
  // Zero goes back to 10:00 while two times are still in the emergency log. Taken over, 1:47:00
  // after 9:00 must become 47:00, in step with the times already stored.
  verschiebe(ZeitStunde);
  Log->EndeNotfall();
  EXPECT_EQ(ImZiel(), "101 45:00, 102 46:00, 103 47:00, 104 48:00");

  Log->StartNotfall();
  Zeit("0:49:00", 105);
  verschiebe(-ZeitStunde);
  Log.emplace(1); // another window takes it over
  TTable notfall;
  WKDaten->CheckNotfallFinishLogDB(1, notfall);
  int neue = 0;
  for (OpenDBTable(notfall); !notfall.Eof(); notfall.Next())
    neue += Log->Uebernehmen(notfall).IsNeu;
  // Only the time of 105 is new; 103 and 104 came in when the first emergency ended and must not
  // be counted again.
  EXPECT_EQ(neue, 1);
  EXPECT_EQ(ImZiel(), "101 105:00, 102 106:00, 103 107:00, 104 108:00, 105 109:00");
}

TEST_F(ZeitnahmeTest, TheEmergencyModeBeginsAlsoWhenTheTableOfTheEventIsGone)
{
  // Closing the log's table stands for its loss; the time typed next must then be found in the
  // emergency log.
  Log->Log().Close();
  Log->StartNotfall();
  Zeit("0:45:00", 101);
  EXPECT_EQ(Log->AnzNotfall(), 1);
}

TEST_F(ZeitnahmeTest, AStartGoesToTheCardThatHasPunchedBefore)
{
  // Runner 4 gets a drawn start in OrgStart1 and runner 5 has none, which makes the difference
  // when both times are released below.
  Aendern("Teiln", 4, {{"OrgStart1", Start}});
  Stempel(7004, opStart);
  Stempel(7005, opStart);
  EXPECT_EQ(Wert("Teiln", 4, "Start1"), Start); // a punch alone brings no time
  // At the start the cards come first and wait; the times then go to them in the order of the
  // punches, 6:00 to 7004 and 7:00 to 7005. Each time joins the waiting record, hence two records
  // and not four.
  const int vierter = Zeit("0:06:00", -1, opStart), fuenfter = Zeit("0:07:00", -1, opStart);
  EXPECT_EQ(std::pair(Wert("Teiln", 4, "Start1"), Wert("Teiln", 5, "Start1")),
            std::pair(QVariant(6 * ZeitMinute), QVariant(7 * ZeitMinute)));
  EXPECT_EQ(Anzahl("FinishLog1"), 2);
  Log->Loesen(vierter);
  Log->Loesen(fuenfter);
  EXPECT_EQ(Wert("Teiln", 4, "Start1"), Start); // the drawn one holds again
  EXPECT_EQ(Wert("Teiln", 5, "Start1"), KeineZeit);

  Aendern("Teiln", 5, {{"Start1", KeineZeit}});
  Zeit("0:50:00", 105);
  // The released records are back at -1, and the finish of 105 has 2 because he has no start. It
  // stays in the log and counts as soon as a start is typed.
  EXPECT_EQ(Fehler(), "-1 -1 2");
  Zeit("0:08:00", 105, opStart); // typed afterwards: his finish is not lost
  EXPECT_EQ(ImZiel(), "105 50:00");
  EXPECT_EQ(Fehler(), "-1 -1 0 0");
}

TEST_F(ZeitnahmeTest, EachCorrectionLeavesNobodyWithATimeThatIsNotHis)
{
  const int erste = Zeit("0:45:00", 101), zweite = Zeit("0:45:01", 102), freie = Zeit("0:45:02");
  // The steps build on each other, so their order matters. 101 goes from 45:00 to 45:01 by the
  // swap, to 45:02 by the move and to 47:00 by a later crossing, then back to 45:02 and out. The
  // record erste passes from 102 to 103, to nobody, and at last becomes the start of 104.
  const std::pair<std::function<TZeitFolge()>, QString> schritte[] = {
      {[&] { return Log->Tauschen(erste, zweite); }, "101 45:01, 102 45:00"},
      {[&] { return Log->Verschieben(zweite, freie); }, "101 45:02, 102 45:00"},
      {[&] { return Log->Aendern(erste, 103, opFinish); }, "101 45:02, 103 45:00"},
      {[&] { return Log->AddZeit({.Zeit = TWKTest::Zeit("0:47:00"), .StartNr = 101}); }, "101 47:00, 103 45:00"},
      {[&] { return Log->Loesen(freie + 1); }, "101 45:02, 103 45:00"}, // the second crossing did not count
      {[&] { return Log->Loesen(freie); }, "103 45:00"},
      {[&] { return Log->Aendern(erste, {}, opFinish); }, ""},
      {[&] { return Log->Aendern(erste, 104, opStart); }, ""},
  };
  for (const auto &[schritt, danach] : schritte) {
    schritt();
    EXPECT_EQ(ImZiel(), danach);
  }
  EXPECT_EQ(Wert("Teiln", 4, "Start1"), 45 * ZeitMinute);
  // A record that gives somebody his time cannot be deleted: erste is now the start of 104. Nobody
  // has held zweite since the move, so it may go.
  EXPECT_FALSE(Log->Loeschen(erste));
  EXPECT_TRUE(Log->Loeschen(zweite));
}

TEST_F(ZeitnahmeTest, AmongThoseWhoShareANumberTheCardDecides)
{
  // Runners 1 and 2 now both have 101, so the number alone no longer tells whose time it is.
  Aendern("Teiln", 2, {{"StartNr", 101}});
  const int zeit = Zeit("0:45:00");
  Stempel(7002);
  EXPECT_EQ(Wert("Teiln", 2, "Ziel1"), 45 * ZeitMinute);
  // Typing 101 does not hand the record to runner 1: the card 7002 on it still points to runner 2,
  // also when the finish becomes a start.
  Log->Aendern(zeit, 101, opStart);
  EXPECT_EQ(Wert("Teiln", 2, "Start1"), 45 * ZeitMinute);
  Log->Loesen(zeit);
  EXPECT_EQ(ImZiel(), "");
}

TEST_F(ZeitnahmeTest, AWrongNumberPutRightGivesTheOtherRunnerHisFinishBack)
{
  WKDaten->EtappeChipOptions[1].PunchZielzeit = true;
  WKDaten->WriteWKCfg();
  // The base class's ImZiel is named in full because the one without parameters hides it. Five
  // entries exist already, so Nr6 gets the number 106.
  const int gelesen = TZielTest::ImZiel("Nr6", "31 32 33", {{"ChipNr1", 7006}});
  // Called without a time it only reads, since KeineZeit is not less than itself.
  const auto zielAufKarte = [&](int neu = KeineZeit) {
    int ziel = 0;
    ChangeChip(gelesen, [&](TChipSatz &satz) {
      if (neu < KeineZeit)
        satz.ZielStempel.CodeZeit = neu;
      ziel = satz.ZielStempel.CodeZeit;
    });
    return ziel;
  };
  zielAufKarte(45 * ZeitMinute);
  const int falsch = Zeit("0:50:00", 106);
  EXPECT_EQ(ImZiel(), "106 50:00");
  const TZeitFolge folge = Log->Aendern(falsch, 101, opFinish);
  EXPECT_EQ(ImZiel(), "101 50:00, 106 45:00");
  // The wrong 50:00 was never written to the card, so the 45:00 there could be given back to 106.
  // Verloren names that time too, not just the runner.
  EXPECT_EQ(zielAufKarte(), 45 * ZeitMinute);
  ASSERT_EQ(folge.Verloren.size(), 1);
  EXPECT_EQ(folge.Verloren[0].Zeit, 45 * ZeitMinute); // so do others who have heard of the wrong one
}

TEST_F(ZeitnahmeTest, WhoseStartIsOnHisCardHasHisFinishWhenItIsRead)
{
  TChipOptions &options = WKDaten->EtappeChipOptions[1];
  options.PunchStartzeit = options.StPAlleKat = true;
  WKDaten->WriteWKCfg();
  const auto karte = [](int idNr) {
    TChipSatz satz(TChipSatzCfg(1), idNr);
    satz.ChipVersion = 8;
    satz.ChipNr = 7000 + idNr;
    satz.Stempel = TChipTest::Stempel("31 32 33", Start);
    satz.StartStempel.CodeZeit = Start;
    return satz;
  };
  // Without a start the finishes are kept with code 2 and count for nobody until a card brings the
  // start.
  for (const int idNr : {1, 2}) {
    Aendern("Teiln", idNr, {{"Start1", KeineZeit}});
    Zeit("0:45:00", 100 + idNr);
  }
  EXPECT_EQ(Fehler(), "2 2");
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  const auto auswertung = AuswertungDesWettkampfs(1);
  // The first way to the start: the card is evaluated and stored, and the waiting finish of 101
  // counts at once.
  auswertung->ChipSatz().Clone(karte(1));
  ASSERT_TRUE(teiln.Locate("IdNr", 1));
  auswertung->StoreSatz(teiln);
  EXPECT_EQ(ImZiel(), "101 45:00");
  // The second way: the card is put into the table without any evaluation, so only the check of
  // the stage can find its start.
  EXPECT_TRUE(karte(2).WriteToDB(auswertung->Tabellen.ChipDB, false)); // as an older version has left it
  WKDaten->CheckEtappeStempelZeiten(1);
  EXPECT_EQ(ImZiel(), "101 45:00, 102 45:00");
  // The codes were changed by the evaluation and the check, not through this log, so its table is
  // opened anew before they are read.
  OpenDBTable(Log->Log());
  EXPECT_EQ(Fehler(), "0 0");
}

TEST_F(ZeitnahmeTest, WhatTheEmergencyLogHoldsIsTakenOverOnce)
{
  Zeit("0:45:00", 101);
  Log->StartNotfall();
  const int zweite = Zeit("0:45:01", 102);
  Zeit("0:45:02", 103);
  Stempel(7004);
  // Corrections work in the emergency too, on the records of its own log. The swap adds none: two
  // times and one waiting punch make three.
  Log->Tauschen(zweite, zweite + 1);
  EXPECT_EQ(ImZiel(), "101 45:00");
  EXPECT_EQ(Log->AnzNotfall(), 3);

  EXPECT_EQ(Log->EndeNotfall().size(), 3);
  EXPECT_FALSE(Log->IsNotfall());
  EXPECT_EQ(ImZiel(), "101 45:00, 102 45:02, 103 45:01");
  // One record from before and three taken over. A second pass over the same emergency table must
  // add nothing.
  EXPECT_EQ(Anzahl("FinishLog1"), 4);

  TTable notfall;
  WKDaten->CheckNotfallFinishLogDB(1, notfall);
  for (OpenDBTable(notfall); !notfall.Eof(); notfall.Next())
    EXPECT_FALSE(Log->Uebernehmen(notfall).IsNeu);
  EXPECT_EQ(Anzahl("FinishLog1"), 4);
}

TEST_F(ZeitnahmeTest, WhoWaitsAtTheLineWhenTheEmergencyBeginsGetsHisOwnTime)
{
  Log->StartNotfall(); // an earlier one, which nobody has taken over
  Zeit("0:10:00");
  Stempel(7003);
  Zeit("0:11:00");
  Log.emplace(1);
  Stempel(7004, opStart);
  // Changed to 105 and released again, 45:00 is free when the emergency begins, and the start card
  // 7004 still waits. Both must be known in the emergency, though neither counts as one of its
  // records.
  const int erste = Zeit("0:45:00");
  Log->Loesen(Log->Aendern(erste, 105, opFinish).IdNr);
  QThread::msleep(2); // what is done last holds, and a fast computer does all of it at once
  Log->StartNotfall();
  EXPECT_EQ(Log->AnzNotfall(), 0);
  Zeit("0:45:01");
  // 7003 takes the 45:00 from before the emergency, which leaves 45:01 for 7002; the start time
  // finds 7004. Had the old free time been forgotten, both runners would have the wrong finish.
  Stempel(7003);
  Zeit("0:06:00", -1, opStart); // at another computer
  Stempel(7002);
  Log->EndeNotfall();
  EXPECT_EQ(ImZiel(), "102 45:01, 103 45:00");
  EXPECT_EQ(Wert("Teiln", 4, "Start1"), 6 * ZeitMinute);
  // The two finishes and the start: the records begun before the emergency were completed, not
  // doubled.
  EXPECT_EQ(Anzahl("FinishLog1"), 3);

  Log->Loesen(erste);
  TTable notfall;
  WKDaten->CheckNotfallFinishLogDB(1, notfall);
  for (OpenDBTable(notfall), notfall.MoveBy(3); !notfall.Eof(); notfall.Next()) // behind the earlier one
    Log->Uebernehmen(notfall);
  EXPECT_EQ(ImZiel(), "102 45:01"); // the later correction holds
}

TEST_F(ZeitnahmeTest, ASecondCardIsThatOfItsRunner)
{
  // The extra entry shares number 101 and holds the card 9001, so a punch of that card gives the
  // finish to runner 101 himself.
  Teiln("Zusatz", ReserveKatNr, BckChipClubNr, {{"StartNr", 101}, {"ChipNr1", 9001}});
  const int erste = Zeit("0:45:00");
  Zeit("0:45:01");
  Stempel(9001);
  Stempel(9001); // told twice: the next time is not his
  Stempel(7002);
  EXPECT_EQ(ImZiel(), "101 45:00, 102 45:01");
  EXPECT_EQ(Log->Aendern(erste, 0, opFinish).Verloren.size(), 1); // no number
  EXPECT_EQ(ImZiel(), "102 45:01");
  EXPECT_TRUE(Log->Loeschen(erste));
}

// Mistakes of the operator, each put right while the next runners arrive.
TEST_F(ZeitnahmeTest, TwoHundredRunnersHaveTheTimesWorkedOutBefore)
{
  constexpr int Anz = 200;
  for (int nr = 6; nr <= Anz; ++nr)
    Laeufer("Nr" + QString::number(nr), {{"ChipNr1", 7000 + nr}});
  // The fixed seed gives the same mistakes in every run.
  std::mt19937 zufall(1);
  QStringList richtig;
  std::function<void()> berichtigen;
  for (int nr = 1; nr <= Anz; ++nr) {
    // 37 hundredths apart: runner 1 has 40:00,37 and runner 3 has 40:01,11. The expected list
    // drops the hundredths, as the stage does.
    const int startNr = 100 + nr, zeit = 40 * ZeitMinute + nr * 37; // several in a second
    richtig += QString("%1 %2").arg(startNr).arg(TWKZeit(zeit - zeit % 100, MMMSS).RptText());
    const auto add = [&](int typed) { return Log->AddZeit({.Zeit = zeit, .StartNr = typed}).IdNr; };
    std::function<void()> danach;
    // The cases 0 to 3 are special; 4 and 5 fall to the default, a plain entry with the right
    // number.
    switch (zufall() % 6) {
    case 0: { // another number was typed
      // The wrong number belongs to a runner who has a finish of his own or is just getting it, so
      // the correction must also give that one back.
      const int idNr = add(startNr == 101 ? 102 : 101);
      // Copies are captured because the correction runs one turn later, when the locals of this
      // turn are gone.
      danach = [=, this] { Log->Aendern(idNr, startNr, opFinish); };
      break;
    }
    case 1: { // the beam saw him twice
      add(startNr);
      // Until it is released the later crossing counts, three seconds too late.
      const int idNr = Log->AddZeit({.Zeit = zeit + 300, .StartNr = startNr}).IdNr;
      danach = [=, this] { Log->Loesen(idNr); };
      break;
    }
    case 2: { // by his card
      // His card must find this time and not one that an earlier correction has left free.
      add(-1);
      Stempel(7000 + nr);
      break;
    }
    case 3: { // a time too many, and he on it
      const int frei = add(-1), idNr = Log->AddZeit({.Zeit = zeit + 10, .StartNr = startNr}).IdNr;
      danach = [=, this] { Log->Verschieben(idNr, frei); };
      break;
    }
    default:
      add(startNr);
    }
    // The mistake of the runner before is put right only after this one has been entered. Most
    // turns may leave no correction, and calling an empty std::function would throw.
    if (berichtigen)
      berichtigen();
    berichtigen = danach;
  }
  if (berichtigen)
    berichtigen();
  EXPECT_EQ(ImZiel(), richtig.join(", "));
}

TEST_F(ZeitnahmeTest, ATimeShortlyBeforeTheZeroTimeIsOfTheSameDay)
{
  const int nullzeit = 10 * ZeitStunde;
  // One second before zero stays at -100 and does not become nearly 24 hours. 2:00 against 10:00
  // is the next morning: 2 - 10 + 24 = 16 hours.
  EXPECT_EQ(ZeitNachNullzeit(nullzeit - 100, nullzeit), -100);
  EXPECT_EQ(ZeitNachNullzeit(2 * ZeitStunde, nullzeit), 16 * ZeitStunde);
}

TEST_F(ZeitnahmeTest, WhoRunsForADayHasAllOfItsHours)
{
  WKDaten->EtappeChipOptions[1].WKDauerSI = 24;
  const QDateTime nullzeit(WKDaten->EtappeNzDatum[1], QTime(10, 0));
  // 9:59 gives -1 minute, and 10:05 on the next day gives 24:05 and not 5 minutes; the date in the
  // argument tells the two apart.
  for (const int minute : {-1, 23 * 60 + 30, 24 * 60 + 5})
    EXPECT_EQ(UhrzeitDerEtappe(1, nullzeit.addSecs(minute * 60)), minute * ZeitMinute);
}

TEST_F(ZeitnahmeTest, TheReceiverGetsTheTimeOfDay)
{
  WKDaten->EtappeNullZeit[1] = 10 * ZeitStunde;
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  OpenDBTable(teiln);
  Zeit("0:45:00", 101);
  const TOnlineStempelRec rec = Log->SendeRec(Log->Log());
  // Only the number 101 was typed, so the card 7001 comes from the runner's entry. The time is
  // turned back from 45 minutes after zero to 10:45 on the clock.
  EXPECT_EQ(std::tuple(rec.opTyp, rec.CodeNr, rec.ChipNr, rec.CodeZeit),
            std::tuple(opFinish, 999, 7001, 10 * ZeitStunde + 45 * ZeitMinute));
  EXPECT_TRUE(Log->IsSendbar(Log->Log(), teiln));
  Zeit("14:01:00");
  // 10:00 and 14:01 make 24:01, which is sent as 0:01. With neither number nor card the record is
  // not fit for sending.
  EXPECT_EQ(Log->SendeRec(Log->Log()).CodeZeit, ZeitMinute); // after midnight
  EXPECT_FALSE(Log->IsSendbar(Log->Log(), teiln));
}

} // namespace
