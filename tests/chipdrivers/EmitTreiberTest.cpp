/*
 * Runs the Emit driver against simulated readers of three kinds: the 250 reader, the MTR and
 * devices that send text. Most tests start a rig, let the station send whole, cut or damaged
 * messages, and then check which cards, errors and beeps come out. The station's OnRequest hook
 * stands between the two: returning true replaces the station's own answer, false leaves the
 * answer to it. One test needs no station and gives bytes straight to the function that cuts them
 * into messages.
 */
#include "DriverTest.h"

#include <numeric>

namespace {

// The simulator's notation is a card number followed by pairs of code and time; "read" is the time
// at which the card was read.
const QString Erste = "214807 start@10:00:00 31@10:05:00 finish@10:40:00 read@10:42:00", Zweite = "214808 31@10:06:00";

// A text message stands between the bytes 2 and 3 and ends with a line break.
QByteArray Framed(const QByteArray &text)
{
  return '\x02' + text + "\x03\r\n";
}

const QByteArray TextStatus =
    Framed("IESCAN2-HW1-SW1-V1.02 BS M1-1 U21.01.2021 W09:40:14.274 C250 X0 Y0 A30-49-100 R88");
// After the P come the place, the code and the time since the start: P1-31-00:02:48.000 is code 31
// after 2 minutes and 48 seconds.
const QByteArray TextCard = Framed("N214807 U13.06.2026 W10:48:40.000214807 X0 V000-000-318 S214807 DEmit EPT V5.00 "
                                   "P0-0-00:00:00.000 P1-31-00:02:48.000 P2-250-00:31:43.000 RD6");
const QByteArray TextPassing = Framed("BM N3712044 Y0 M108 C65 E09:59:27.965 T04:23:00.069 O0 R67");

class EmitTreiberTest : public TAppTest
{
protected:
  // Lets the station play a device that sends text, with this in its memory.
  static void PlayText(TSimStation &station, const QByteArray &memory)
  {
    // The memory is captured by value because the handler outlives this call, while the station is
    // only referred to.
    station.OnRequest = [&station, memory](const QByteArray &request) {
      station.Send(request == "/ST" ? TextStatus : request == "/QD" ? memory : QByteArray());
      return true;
    };
  }
};

TEST_F(EmitTreiberTest, ACardOnThe250ReaderComesOnceAndTheComputerBeeps)
{
  TRig<TEmitTreiber> rig(TSimStation::Emit250);
  rig.Start();
  const QByteArray message = TSimCard(Erste).Emit250Message();
  // A card left on the reader is sent again and again. Two whole messages and the start of a third
  // must give one card.
  rig.Station.Send(message + message + message.left(100));
  const TControlCard anna = rig.Next();
  // Receiving is silent; the beep waits until the program has dealt with the card and calls
  // SetSignal.
  EXPECT_TRUE(TakeBeeps().isEmpty());
  rig.Treiber.SetSignal(anna);
  EXPECT_EQ(TakeBeeps(), QList{TBeep::Plain});

  rig.Station.DamagedAnswers = 1; // it repeats by itself
  rig.Station.Insert(Zweite);
  EXPECT_EQ(rig.Next().ChipNr(), 214808);
  // The second card lies on the reader by now, so a late signal for the first must not sound as if
  // it were meant for the second.
  rig.Treiber.SetSignal(anna);
  EXPECT_TRUE(TakeBeeps().isEmpty());

  rig.Station.Remove();
  rig.Station.Send(message.left(100)); // taken off early
  ASSERT_SOON(!rig.Errors.isEmpty());
  EXPECT_TRUE(rig.Treiber.ControlcardListe.isEmpty());
}

TEST_F(EmitTreiberTest, AnMTRIsAskedForWhatWasDamagedOrMissed)
{
  TRig<TEmitTreiber> rig(TSimStation::EmitMTR);
  rig.Station.Insert("1 31@9:00:00"); // of an earlier day
  rig.Start();
  // The next two answers arrive damaged, so the card comes only if the driver keeps asking.
  rig.Station.DamagedAnswers = 2;
  rig.Station.Insert(Erste);
  EXPECT_EQ(rig.Next().Emit()->TimeStamp, QDateTime(QDate(2026, 5, 2), QTime(10, 42)));

  rig.Station.Unplug();
  ASSERT_SOON(!rig.Treiber.IsPortOpen());
  // This card is read while the cable is out. After the new start the driver has to notice and
  // fetch it.
  rig.Station.Insert(Zweite);
  rig.Station.Plug();
  rig.Start();
  EXPECT_EQ(rig.Next().ChipNr(), 214808);
  EXPECT_EQ(rig.Errors.filter("Die Uhr geht anders").size(), 1) << "not for a card that was read without the computer";
}

TEST_F(EmitTreiberTest, AGapInTheNumbersOfAnMTRIsFilledOrTold)
{
  TRig<TEmitTreiber> rig(TSimStation::EmitMTR);
  rig.Start();
  rig.Station.DamagedAnswers = 2;
  for (const char *card : {"1 31@9:00:00", "2 31@9:00:00", "3 31@9:00:00"})
    rig.Station.Insert(card);
  // The messages of cards 1 and 2 were damaged. The third shows the gap and comes first, and then
  // the two are fetched in their order.
  for (const int chipNr : {3, 1, 2})
    EXPECT_EQ(rig.Next().ChipNr(), chipNr);

  // The number jumps from 3 to 5 at its end. The card that came is delivered at once, and the lost
  // one is reported as an error.
  rig.Station.Send(TSimCard(Erste).MTRMessage(4'000'000'005)); // of the fourth nothing came, nor will
  EXPECT_EQ(rig.Next().ChipNr(), 214807);
  ASSERT_SOON(!rig.Errors.filter("konnte nicht gelesen werden").isEmpty());
}

TEST(EmitMessagesTest, ACardThatWobblesIsNotPiecedTogether)
{
  // The sum is right if all bytes, each combined with 0xDF by exclusive or, add up to a multiple
  // of 256.
  const auto hasRightSum = [](const QByteArray &wire) {
    return quint8(std::accumulate(wire.begin(), wire.end(), 0, [](int sum, char c) { return sum + (c ^ 0xDF); })) == 0;
  };
  int fitting = 0;
  // Tries 218 codes with 190 lengths of a broken-off start. Only those matter where the start and
  // the beginning of the next message happen to have a right sum together, as these could pass for
  // a card.
  for (int code = 32; code < 250; ++code) {
    const QByteArray whole = TSimCard(Erste + QString(" %1@10:41:00").arg(code)).Emit250Message();
    for (int size = 10; size < 200; ++size)
      if (QByteArray bytes = whole.left(size) + whole; hasRightSum(bytes.left(whole.size()))) {
        ++fitting;
        const QList<TEmitMessage> messages = CutEmitMessages(em250, bytes, true);
        ASSERT_EQ(messages.size(), 2);
        ASSERT_TRUE(messages[0].Kind == TEmitMessage::Damaged && messages[1].Kind == TEmitMessage::Card);
      }
  }
  // Without a single such accident the loop would have checked nothing.
  EXPECT_GT(fitting, 0);
}

TEST_F(EmitTreiberTest, TheMemoryOfAnMTRKeepsItsTimesAndIsNeverQueued)
{
  TRig<TEmitTreiber> rig(TSimStation::EmitMTR);
  for (const QString &card : {Zweite, Erste, Zweite})
    rig.Station.Insert(card);
  rig.Start();
  // Spoils one answer after the request for the memory and none after others. The first of the
  // three cards is therefore incomplete, and the first one delivered is Erste, read at 10:42.
  rig.Station.OnRequest = [&](const QByteArray &request) {
    rig.Station.DamagedAnswers = request == "/SA";
    return false;
  };
  const TCardMemory memory = rig.Treiber.ReadCardMemory({});
  EXPECT_EQ(memory.Incomplete, 1);
  ASSERT_EQ(memory.Cards.size(), 2);
  EXPECT_EQ(memory.Cards[0].Emit()->TimeStamp.time(), QTime(10, 42));

  rig.Station.OnRequest = [](const QByteArray &request) { return request == "/SA"; }; // slow: it comes after the cancel
  // A progress function that returns false cancels the reading.
  EXPECT_THROW(rig.Treiber.ReadCardMemory([](int, int) { return false; }), TAbort);
  // A late answer to the cancelled reading must not turn up as a new card, so the next one is
  // 214809.
  rig.Station.Send(TSimCard(Erste).MTRMessage(4'000'000'002));
  rig.Station.Insert("214809 31@11:00:00");
  EXPECT_EQ(rig.Next().ChipNr(), 214809);
}

TEST_F(EmitTreiberTest, ADeviceThatSendsTextGivesCardsAndItsMemory)
{
  TRig<TEmitTreiber> rig(TSimStation::EmitMTR, emText);
  // The second copy has a code changed behind its checksum's back and counts as incomplete. The
  // passing counts neither as a card nor as damaged.
  PlayText(rig.Station, TextCard + QByteArray(TextCard).replace("P1-31", "P1-32") + TextPassing);
  rig.Start();
  EXPECT_FALSE(rig.Treiber.EmitagCheckDeviceTyp());
  // The broken-off start must not spoil the whole message behind it.
  rig.Station.Send(TextCard.left(30) + TextCard);
  const TEmitControlCard card = *rig.Next().Emit();
  EXPECT_EQ(card.ChipNr, 214807);
  EXPECT_EQ(card.TimeStamp, QDateTime(QDate(2026, 6, 13), QTime(10, 48, 40)));
  // The empty fourth entry shows that nothing follows the two punches; -1 means that no weekday is
  // known.
  EXPECT_EQ(QList<TStempelRec>(card.Posten.begin(), card.Posten.begin() + 4),
            (QList<TStempelRec>{{0, -1, 0}, {31, -1, Clock(0, 2, 48)}, {250, -1, Clock(0, 31, 43)}, {}}));

  const TCardMemory memory = rig.Treiber.ReadCardMemory({});
  EXPECT_EQ(std::pair(int(memory.Cards.size()), memory.Incomplete), std::pair(1, 1));
  EXPECT_TRUE(rig.Treiber.ControlcardListe.isEmpty());
}

TEST_F(EmitTreiberTest, PassingsComeAgainFromTheMemory)
{
  TRig<TEmitTreiber> rig(TSimStation::EmitMTR, emText);
  // The same passing is stored twice, and both are expected: nothing is filtered when the memory
  // is read.
  PlayText(rig.Station, TextPassing + TextPassing);
  rig.Treiber.ReceivingPunches = true;
  rig.Start();
  rig.Treiber.ReadEmitagBAckup();
  // ReadEmitagBAckup only begins the reading, so the list is looked at when it has ended.
  ASSERT_SOON(!rig.Treiber.IsReadingEmitagBAckup());
  ASSERT_EQ(rig.Treiber.PunchListe.GetCount(), 2);
  // The reference is good only while the list is locked, so it is compared before UnlockList.
  const auto &punch = dynamic_cast<TEmitOnlineStempel &>(*rig.Treiber.PunchListe.LockList()[1]);
  EXPECT_EQ(std::tuple(punch.ChipNr, punch.CodeNr, punch.Uhrzeit.time()),
            std::tuple(3712044, 65, QTime(9, 59, 27, 965)));
  rig.Treiber.PunchListe.UnlockList();
}

TEST_F(EmitTreiberTest, WhenNothingIsUnderstoodTheChosenTypeIsNamed)
{
  TRig<TEmitTreiber> rig(TSimStation::Emit250);
  rig.Start();
  // Bytes of other devices are a sign that the wrong type was chosen, and the message must name
  // that type.
  for (const QByteArray &bytes : {TextCard, TSimCard(Erste).MTRMessage(1)}) {
    rig.Errors.clear();
    rig.Station.Send(bytes);
    ASSERT_SOON(!rig.Errors.isEmpty());
    EXPECT_TRUE(rig.Errors[0].contains("250-Leser")) << rig.Errors[0];
  }
  // One readable card proves that the choice was right. From then on foreign bytes must pass
  // without an error.
  rig.Station.Send(TSimCard(Erste).Emit250Message());
  rig.Next();
  rig.Errors.clear();
  rig.Station.Send(TextCard); // noise, as it seems now
  // The result is not checked, since running out of time without an error is the good case.
  RunUntil([&] { return !rig.Errors.isEmpty(); }, 1500);
  EXPECT_EQ(rig.Errors.join(""), "");
}

TEST_F(EmitTreiberTest, OnlyA250ReaderIsSaidToHaveNoMemory)
{
  // The driver is set to a 250 reader both times. Only the device that really is one may be said
  // to lack a memory; the other is told apart from it.
  for (const auto &[kind, text] :
       {std::pair(TSimStation::Emit250, "hat keinen Speicher"), {TSimStation::EmitMTR, "ist kein \"250-Leser\""}}) {
    TRig<TEmitTreiber> rig(kind, em250);
    rig.Start();
    try {
      rig.Treiber.ReadCardMemory({});
      ADD_FAILURE();
    } catch (const EStationError &error) {
      EXPECT_TRUE(QString(error.what()).contains(text)) << error.what();
    }
  }
}

TEST_F(EmitTreiberTest, ADeviceWithoutAKnownProtocolSaysSo)
{
  EXPECT_TRUE(TRig<TEmitTreiber>(TSimStation::Emit250, emRTR).StartError().contains("kein Protokoll bekannt"));
}

} // namespace
