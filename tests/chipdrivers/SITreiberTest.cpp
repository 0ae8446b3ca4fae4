/*
 * Drives Treiber against the simulated Station and checks what a reader's owner gets to see. A
 * test sets up the station's Unit or its disturbances, calls Start(), puts in cards, then takes
 * finished reads with Next() and answers them with SetSignal(). Failures end up in Errors, and a
 * card that failed must not show up in ControlcardListe. Because the tests share one event loop
 * with the driver, results are waited for with ASSERT_SOON or Next(). The last tests need no
 * station: they decode raw records and check port names.
 */
#include "DriverTest.h"
#include "chipdrivers/Bytes.h"

#include <QSemaphore>
#include <QThread>
#include <cerrno>

namespace {

// The card script: chip number first, then name=, start@, finish@ and code@time parts in any
// number. Ben's has a single punch.
const QString Anna = "8000001 name=Anna_Berger start@10:00:00 31@10:05:00 32@10:09:00 finish@10:40:00";
const QString Ben = "1000002 31@10:06:00";

// Punch i gets code 31 + i at 10:00 plus i minutes, so LongRun(8000002, 2) gives "8000002
// 31@10:00:00 32@10:01:00". The last code is therefore 30 + punches, which the memory test relies
// on.
QString LongRun(int chipNr, int punches)
{
  QString card = QString::number(chipNr);
  for (int i = 0; i < punches; ++i)
    card += QString(" %1@%2").arg(31 + i).arg(QTime(10, 0).addSecs(60 * i).toString("H:mm:ss"));
  return card;
}

class SITreiberTest : public TAppTest, protected TRig<TSITreiber>
{
protected:
  // Asks for the station's data and waits for the answer. The request travels behind earlier
  // signals, so these have arrived when it returns; without it, a check that nothing was
  // acknowledged could pass just by being too early.
  void LetTheStationHear() // all that was sent to it so far
  {
    TPostenDaten station;
    Treiber.ReadPostenDaten(station);
  }
};

TEST_F(SITreiberTest, ADamagedBlockIsAskedForAgainButNotForever)
{
  Start();
  // Three bad answers and one good one make the four equal requests counted below. With 100 bad
  // ones the driver has to give up, report it and queue nothing.
  Station.DamagedAnswers = 3;
  Station.Insert(Anna);
  // Posten[] counts from 1, so Anna's second punch is Posten[2]. The 6 is the weekday, Saturday.
  EXPECT_EQ(Next().SI()->Posten[2], (TStempelRec{32, 6, Clock(10, 9)}));
  EXPECT_EQ(Station.Received.count(SIRequest(siCard8, BytesOf({0}))), 4);
  EXPECT_EQ(Errors, QStringList());

  Station.DamagedAnswers = 100;
  Station.Insert(Ben);
  ASSERT_SOON(!Errors.isEmpty());
  EXPECT_TRUE(Errors.first().contains("Lesefehler"));
  EXPECT_TRUE(Treiber.ControlcardListe.isEmpty());
}

TEST_F(SITreiberTest, APortThatAnotherProgramOnlyLooksAtIsOpened)
{
  QStringList items;
  Treiber.UpdateDeviceList(items);
  QSemaphore isOpen;
  // The other thread holds the port for 50 ms. The semaphore makes sure it is really open there
  // before ConnectStation() tries, so the driver has to outlast the other's visit.
  const std::unique_ptr<QThread> other(QThread::create([&, location = Station.PortLocation()] {
    QSerialPort port(location);
    EXPECT_TRUE(port.open(QIODevice::ReadWrite));
    isOpen.release();
    QThread::msleep(50);
  }));
  other->start();
  isOpen.acquire();
  EXPECT_NO_THROW(Treiber.ConnectStation());
  // The thread uses isOpen by reference and a QThread must not be destroyed while it runs, so it
  // is waited for here.
  other->wait();
}

TEST_F(SITreiberTest, ACardPulledOutEarlyIsReportedAndReadAtTheNextTry)
{
  Start();
  // The card leaves after its first block. Nothing of it may be queued, and the same card must
  // then read normally without a new Start().
  Station.PullOutAfterBlocks = 1;
  EXPECT_FALSE(Station.Read(Anna));
  ASSERT_SOON(!Errors.isEmpty());
  EXPECT_TRUE(Errors.first().contains("zu frueh"));
  EXPECT_TRUE(Treiber.ControlcardListe.isEmpty());

  Station.Insert(Anna);
  const TControlCard card = Next();
  EXPECT_EQ(card.SI()->PostenZeiger, 2);
  Treiber.SetSignal(card);
  ASSERT_SOON(Station.IsAcknowledged());
}

TEST_F(SITreiberTest, ACardThatWasExchangedDuringADisturbanceIsNotMixedWithTheNextOne)
{
  Start();
  // The hook's request lacks the first byte that SIRequest puts in front, hence mid(1).
  const QByteArray punches = SIRequest(siCard8, BytesOf({4})).mid(1);
  bool isExchanged = false;
  Station.OnRequest = [&](const QByteArray &request) {
    // Other requests leave the flag alone because || stops early. The first request for the
    // punches sets it before the exchange, so a repeated request gets its normal answer, now from
    // the other card.
    if (request != punches || std::exchange(isExchanged, true))
      return false;
    Station.IsCut = true; // a bad cable
    // Inserted while the line is cut, so the driver is not told that 8000002 has taken the place
    // of 8000001. It must notice from the data and report an error instead of queueing Anna's
    // number with foreign punches.
    Station.Insert(LongRun(8000002, 2));
    Station.IsCut = false;
    return true;
  };
  Station.Insert(Anna);
  ASSERT_SOON(!Errors.isEmpty());
  EXPECT_TRUE(Treiber.ControlcardListe.isEmpty());
  Station.Insert(Anna);
  EXPECT_EQ(Next().SI()->Posten[2], (TStempelRec{32, 6, Clock(10, 9)}));
}

TEST_F(SITreiberTest, ALateSignalDoesNotAcknowledgeTheNextRunnersCard)
{
  Start();
  Station.Insert(Anna);
  const TControlCard anna = Next();
  Station.Insert(Ben); // while the program is busy: it has not seen the change yet
  // A signal belongs to the card passed with it. Ben lies in the station now, so neither signal
  // for Anna may acknowledge him.
  Treiber.SetSignal(anna);
  const TControlCard ben = Next();
  Treiber.SetSignal(anna); // and when his card is queued
  LetTheStationHear();
  EXPECT_FALSE(Station.IsAcknowledged());
  Treiber.SetSignal(ben);
  ASSERT_SOON(Station.IsAcknowledged());
}

TEST_F(SITreiberTest, TheStationIsNotLostWhenTheNextCardComesJustBeforeTheSignal)
{
  Start();
  for (const int staleError : {0, EAGAIN}) { // Qt names an empty read after it
    Station.Insert(Anna);
    const TControlCard anna = Next();
    Station.Insert(Ben);
    // Sleeping does not run the event loop, so Ben's bytes pile up unread until Next() starts it.
    QThread::msleep(50); // the event loop sees his bytes, but serves the owner first
    QTimer::singleShot(0, this, [&] {
      Treiber.SetSignal(anna);
      // Set last, since the system calls inside SetSignal() could overwrite errno. The read that
      // follows may find nothing, and neither leftover value may be taken for a lost station.
      errno = staleError;
    });
    EXPECT_EQ(Next().ChipNr(), 1000002);
  }
  EXPECT_EQ(Errors, QStringList());
}

TEST_F(SITreiberTest, AStationThatFallsSilentIsReportedAsLost)
{
  Start();
  Station.IsSilent = true;
  Station.Insert(Anna);
  ASSERT_SOON(!Errors.isEmpty());
  EXPECT_EQ(Treiber.LastErrorCode, cfKommunikation);
  EXPECT_FALSE(Treiber.IsPortOpen());
}

TEST_F(SITreiberTest, AStationThatCannotReadCardsIsToldWithWhatItIs)
{
  Station.Unit.Mode = 4;
  EXPECT_TRUE(StartError().contains("Station 10 hat die Funktion 'Ziel'"));
  EXPECT_FALSE(Treiber.IsPortOpen());
  // Assigning a whole new Unit also puts Mode back to its default, so this refusal is due to the
  // protocol alone.
  Station.Unit = {.Protocol = 4};
  EXPECT_TRUE(StartError().contains("erweiterte Protokoll"));

  // These protocols are accepted by Start() and only lead to a warning. The expectation has to
  // stand before CheckAutosend() shows it.
  for (const auto &[protocol, warning] : {std::pair(1, "Handshake"), {3, "Autosend"}}) {
    Station.Unit.Protocol = protocol;
    Start();
    Script.Expect(warning);
    Treiber.CheckAutosend();
  }
}

TEST_F(SITreiberTest, ACardInsertedWhileTheStationIsGreetedIsRead)
{
  // The card is announced in the middle of the greeting. Returning false lets the station answer
  // the request as usual.
  Station.OnRequest = [this](const QByteArray &request) {
    if (request.startsWith("\x02\x83"))
      Station.Insert(Ben);
    return false;
  };
  Start();
  EXPECT_EQ(Next().ChipNr(), 1000002);
}

TEST_F(SITreiberTest, FullCardsComeWholeAlsoFromTheStationsMemory)
{
  const QList<std::pair<int, int>> cards{{204711, 36},  {836417, 192},  {1000001, 50}, {2000001, 30},
                                         {4000001, 20}, {7000001, 128}, {8000001, 70}, {9000001, 0}};
  const auto punches = [](const TControlCard &card) {
    return QList<TStempelRec>(card.SI()->Posten.begin(), card.SI()->Posten.end());
  };
  Start();
  QList<TControlCard> read;
  for (const auto &[chipNr, count] : cards) {
    Station.Insert(LongRun(chipNr, count));
    read += Next();
    // The first empty record must come right after the last punch: for 36 punches that is index
    // 36, and index 35 holds code 66. With no punches value(-1) yields an empty record, so the
    // code is 0.
    EXPECT_EQ(punches(read.last()).indexOf(TStempelRec()), count) << chipNr;
    EXPECT_EQ(punches(read.last()).value(count - 1).CodeNr, count ? 30 + count : 0) << chipNr;
  }
  // This card breaks off after two blocks. The station's memory keeps its fragment, which must be
  // counted as Incomplete and left out of Cards.
  Station.PullOutAfterBlocks = 2;
  Station.Read(LongRun(8000002, 40));

  const TCardMemory memory = Treiber.ReadCardMemory({});
  EXPECT_EQ(memory.Incomplete, 1);
  ASSERT_EQ(memory.Cards.size(), read.size());
  for (int i = 0; i < read.size(); ++i)
    EXPECT_TRUE(memory.Cards[i].ChipNr() == read[i].ChipNr() && punches(memory.Cards[i]) == punches(read[i])) << i;
  EXPECT_TRUE(Treiber.ControlcardListe.isEmpty());
}

TEST_F(SITreiberTest, OfACard6OnlyTheBlocksWantedAreRead)
{
  Start();
  for (const auto &[blocks, name, count] : {std::tuple("", "", 0), {"0", "Berger", 0}, {"8", "Berger", 1}}) {
    Treiber.SICard6BlockListe = blocks;
    Station.Insert("836417 name=Anna_Berger 31@10:05:00");
    // Copied, because the card returned by Next() is gone at the end of the statement.
    const TSIControlCard card = *Next().SI();
    EXPECT_EQ(std::tuple(card.ChipNr, card.Nachname, card.PostenZeiger), std::tuple(836417, QString(name), count));
  }
}

TEST_F(SITreiberTest, TheConnectedStationAnswersAgainAfterAControlWasReadOrNot)
{
  Start();
  EXPECT_THROW(Treiber.ReadPunchMemory({}), EStationError); // none lies on it
  Station.PutControl(300, QStringList(40, "8000001 300@13:05:00"));
  // The callback agrees at 0 and refuses at the first progress, which aborts the reading midway.
  // The next query must reach station 10 again and not the control 300 lying on it.
  EXPECT_THROW(Treiber.ReadPunchMemory([](int done, int) { return done == 0; }), TAbort);
  TPostenDaten connected;
  Treiber.ReadPostenDaten(connected);
  EXPECT_EQ(connected.CodeNr, 10);

  const TPunchMemory memory = Treiber.ReadPunchMemory({});
  EXPECT_EQ(memory.Station.CodeNr, 300);
  EXPECT_EQ(memory.Punches, QList<TSIStationPunch>(40, {8000001, 6, Clock(13, 5), {2026, 5, 2}}));
  Station.Insert(Ben);
  EXPECT_EQ(Next().ChipNr(), 1000002);
}

TEST(SIMemoryTest, RecordsOfAllFirmwaresAndThoseThatFailed)
{
  // In the expected punches -1 means that the weekday is unknown. A record that failed still
  // yields a punch, so that nothing vanishes from the list.
  const struct {
    const char *Version, *Record;
    TSIStationPunch Punch;
  } cases[] = {
      {"657", "6C DF 42 69 9B 23 28 80", {7135042, 6, Clock(14, 30) + 50, {2026, 6, 13}}},
      {"657", "04 66 3D 68 1B 23 28 00", {426173, -1, Clock(14, 30)}},            // month 0
      {"657", "6C DF 42 69 9B FA 00 00", {7135042, 6, 360000109, {2026, 6, 13}}}, // ErrA
      {"554", "DF 42 23 28 0B 6C 80 0F", {7135042, 5, Clock(14, 30) + 50}},
      {"657", "DF 42 23 28 0E 6C", {7135042, -1, Clock(2, 30)}}, // old protocol
  };
  for (const auto &[version, record, punch] : cases) {
    const QByteArray bytes = QByteArray::fromHex(record);
    // The record's length decides the protocol: eight bytes are the extended one, six the old one.
    EXPECT_EQ(DecodePunchMemory({.SoftVersion = version, .CPCExtended = bytes.size() == 8}, bytes), QList{punch})
        << record;
  }
}

TEST_F(SITreiberTest, PunchesAreQueuedAndTravelInTheirRecord)
{
  Station.Unit = {.Mode = 2, .Protocol = 3};
  Treiber.ReceivingPunches = true;
  Start();
  Station.Send(QByteArray::fromHex("02 D3 0D 00 32 0F 6C DF 42 0B 9E CD 80 00 01 08 05 21 03") +
               TSimStation::Frame(siPunch, 50, QByteArray::fromHex("00000000 0B 9ECD 00 000110")));
  ASSERT_SOON(Treiber.PunchListe.GetCount() == 2);
  TOnlineStempelRec rec{"Posten im Wald, ganz weit weg"};
  auto &list = Treiber.PunchListe.LockList();
  list[0]->CopyToRec(rec);
  // Removes the first entry, so the second moves to index 0. The list may only be touched until
  // UnlockList(), which is why the first was copied into rec before.
  TBAseOnlineStempelList::ClearTempList(list, 1);
  EXPECT_EQ(list.at(0)->opTyp, opOhneChip);
  Treiber.PunchListe.UnlockList();

  QByteArray bytes = rec.ToBytes();
  // The name has a fixed place of 20 characters behind its length byte (0x14 = 20), so the longer
  // name is cut.
  EXPECT_EQ(bytes, "\x14Posten im Wald, ganz" + QByteArray::fromHex("00 3200 42DF6C00 05000000 46F37F00"));
  EncodeStempelBytes(bytes);
  EXPECT_FALSE(bytes.contains("Posten"));
  DecodeStempelBytes(bytes);
  rec.ClientName.truncate(20);
  EXPECT_EQ(TOnlineStempelRec::FromBytes(bytes), rec);
  // A length of 200 exceeds the field. The reader must limit it to 20 and so arrive at the same
  // record.
  bytes[0] = char(200);
  EXPECT_EQ(TOnlineStempelRec::FromBytes(bytes), rec) << "a strange name is cut";
}

TEST(SerialDevicesTest, AdaptersAreComPorts)
{
  // The number counts too, not just the prefix: ttyS4 and com10 pass, ttyS0 and COM1 do not.
  for (const char *name : {"ttyUSB0", "/dev/ttyACM12", "ttyS4", "rfcomm0", "com10"})
    EXPECT_TRUE(IsComPort(name)) << name;
  for (const char *name : {"ttyS0", "tty1", "COM1", "sda"})
    EXPECT_FALSE(IsComPort(name)) << name;
}

} // namespace
