/*
 * Sends punches over a local TCP connection from a TStempelSender to a TStempelEmpfaenger, for the
 * ciphered and the open kind of link. A punch goes into Unsent and the sender, arrives in
 * OnStempel, is noted in ChipNrn, and leaves Unsent once OnSent names it. Room says how many
 * punches the receiving side can still store, which lets a test stall the storage at an exact
 * count. Record id and chip number are the same, so ChipNrn shows directly which punches came and
 * in which order.
 */
#include "chipdrivers/net/StempelEmpfaenger.h"
#include "chipdrivers/net/StempelSender.h"
#include "kit/ServerKit.h"
#include "simulator/SimStation.h"

#include <QHostInfo>
#include <QRandomGenerator>
#include <numeric>
#include <set>

namespace {

TOnlineStempelRec Stempel(int chipNr)
{
  return {"Wald", opControl, 31, chipNr, 6, 10 * ZeitStunde + chipNr};
}

class StempelNetzTest : public TAppTest, public testing::WithParamInterface<TStempelArt>
{
protected:
  explicit StempelNetzTest(TStempelArt art)
      : Empfaenger(art),
        Sender(art)
  {
    // Tells the receiver how many punches from the front of the list were stored. With Room = 250
    // and 300 offered it takes 250 and returns 250; the other 50 must be offered again later.
    Empfaenger.OnStempel = [this](const QList<TOnlineStempelRec> &stempel) {
      const QList<TOnlineStempelRec> stored = stempel.first(std::min(stempel.size(), Room));
      for (const TOnlineStempelRec &rec : stored)
        ChipNrn += rec.ChipNr;
      Room -= stored.size();
      return stored.size();
    };
    Empfaenger.OnLine = [this](const QString &text, bool) { Lines += text; };
    Sender.OnStatus = [this](TStempelSender::TStatus status) { Status = status; };
    // On each opening all that is unconfirmed is sent again. The set is sorted, so the ids go out
    // in ascending order.
    Sender.OnOpen = [this] {
      for (const int idNr : Unsent)
        Sender.Send(idNr, Stempel(idNr));
    };
    Sender.OnSent = [this](const QList<int> &idNrs) {
      for (const int idNr : idNrs)
        EXPECT_TRUE(Unsent.erase(idNr)) << idNr << " was told twice";
    };
    Sender.OnFailed = [](const QList<int> &) {};
    Sender.SetZiel({"127.0.0.1", Port, "geheim"});
  }
  StempelNetzTest()
      : StempelNetzTest(GetParam())
  {
  }
  // SafeMs is static and shared by all senders, so the value saved at construction is put back for
  // later tests.
  ~StempelNetzTest() override { TStempelSender::SafeMs = SafeMs; }

  void Send(int first, int count)
  {
    for (int idNr = first; idNr < first + count; ++idNr) {
      Unsent.insert(idNr);
      Sender.Send(idNr, Stempel(idNr));
    }
  }
  // Opens a connection of its own for each call and leaves it open: the socket stays in the list,
  // since destroying it would disconnect. A std::list because sockets cannot be moved.
  void Write(const QByteArray &bytes)
  {
    QTcpSocket &socket = Sockets.emplace_back();
    socket.connectToHost(QHostAddress::LocalHost, quint16(Port));
    ASSERT_TRUE(RunUntil([&] { return socket.state() == QTcpSocket::ConnectedState; }));
    socket.write(bytes);
    socket.flush();
  }

  // Stands before Sender so that the shortened time of 500 is already in force when the sender is
  // built; the member keeps the old value.
  const int Port = FreePort(), SafeMs = std::exchange(TStempelSender::SafeMs, 500);
  TStempelEmpfaenger Empfaenger;
  TStempelSender Sender;
  std::list<QTcpSocket> Sockets;
  QList<int> ChipNrn;
  QStringList Lines;
  std::set<int> Unsent;
  qsizetype Room = 1'000'000;
  TStempelSender::TStatus Status = TStempelSender::Unterbrochen;
};

INSTANTIATE_TEST_SUITE_P(Links, StempelNetzTest, testing::Values(TStempelArt::Chiffriert, TStempelArt::Offen));

TEST_P(StempelNetzTest, EachArrivesInItsOrderAlsoWhenTheServerComesLateAndCannotStoreAtFirst)
{
  Send(1, 300);
  ASSERT_TRUE(RunUntil([this] { return Status == TStempelSender::NichtGefunden; }));
  Room = 250;
  ASSERT_EQ(Empfaenger.Start(Port, "geheim"), "");
  ASSERT_TRUE(RunUntil([this] { return Room == 0; }));
  // Only the ciphered link confirms after storing. With 250 of 300 stored, at least 50 must still
  // be open; the open link may have ticked them off already.
  if (GetParam() == TStempelArt::Chiffriert)
    EXPECT_GE(Unsent.size(), 50) << "told before it was stored";
  Room = 1'000'000;
  Send(301, 700);
  ASSERT_TRUE(RunUntil([this] { return Unsent.empty(); }));
  // Waited for separately, because on the open link Unsent can be empty before the last punch is
  // stored.
  ASSERT_TRUE(RunUntil([this] { return ChipNrn.size() >= 1000; }));
  QList<int> all(1000);
  std::iota(all.begin(), all.end(), 1);
  EXPECT_EQ(ChipNrn, all);
  EXPECT_EQ(Lines, QStringList{"Client 127.0.0.1: Verbunden (" + QHostInfo::localHostName().left(20) + ')'});
}

TEST_P(StempelNetzTest, WhatWasOnItsWayWhenTheServerEndedComesAgain)
{
  ASSERT_EQ(Empfaenger.Start(Port, "geheim"), "");
  Room = 5;
  Send(1, 10);
  // Ten sent, five stored: the ciphered link has five confirmed and five open. The open link
  // cannot know, so all ten stay open and come again, even those already stored.
  const size_t unsure = GetParam() == TStempelArt::Chiffriert ? 5 : 10;
  ASSERT_TRUE(RunUntil([&] { return Room == 0 && Unsent.size() == unsure && Status == TStempelSender::Verbunden; }));
  Empfaenger.Stop();
  ASSERT_TRUE(RunUntil([this] { return Status != TStempelSender::Verbunden; }));
  // Taken after the connection is down, when no further confirmation can shrink the set.
  std::set<int> expected = Unsent;
  expected.insert(11);
  Room = 1'000'000;
  ChipNrn.clear();
  ASSERT_EQ(Empfaenger.Start(Port, "geheim"), "");
  Send(11, 1);
  ASSERT_TRUE(RunUntil([this] { return Unsent.empty(); }));
  EXPECT_EQ(std::set(ChipNrn.begin(), ChipNrn.end()), expected);
}

TEST_P(StempelNetzTest, WhatWaitsForTheDiskIsStoredBeforeTheServerEnds)
{
  ASSERT_EQ(Empfaenger.Start(Port, "geheim"), "");
  Room = 1;
  Send(1, 300);
  ASSERT_TRUE(RunUntil([this] { return Room == 0; }));
  // Gives the other 299 punches time to reach the receiver, where they wait for room.
  QTest::qWait(100);
  Room = 1'000'000;
  // No event loop runs between this and the check, so Stop() itself must hand over what is
  // waiting.
  Empfaenger.Stop();
  EXPECT_EQ(ChipNrn.size(), 300);
}

TEST_P(StempelNetzTest, RandomBytesHalfARecordAndSilenceAreNoPunch)
{
  ASSERT_EQ(Empfaenger.Start(Port, "geheim"), "");
  // A fixed seed, so a failure can be repeated with the same bytes.
  QRandomGenerator random(38);
  for (int i = 0; i < 50; ++i) {
    QByteArray bytes(random.bounded(1, 500), 0);
    for (char &byte : bytes)
      byte = char(random.bounded(256));
    Write(bytes);
  }
  // A thousand clients that connect and say nothing. The receiver must keep its connections
  // limited, and the real punch below must still get through.
  for (int i = 0; i < 1000; ++i)
    Write({});
  QByteArray punch = Stempel(1).ToBytes();
  if (GetParam() == TStempelArt::Chiffriert)
    EncodeStempelBytes(punch, "geheim");
  Write(punch.first(20));
  QTest::qWait(150);
  // Completes the record after a pause and adds the first byte of another. Exactly one punch may
  // result.
  Sockets.back().write(punch.mid(20) + punch.first(1));
  ASSERT_TRUE(RunUntil([this] { return !ChipNrn.isEmpty(); }));
  EXPECT_EQ(ChipNrn, QList{1});
  EXPECT_LE(Empfaenger.findChildren<QTcpSocket *>().size(), 33);
}

class PasswortTest : public StempelNetzTest
{
protected:
  // TEST_F supplies no parameter, so the kind is passed to the base directly instead of through
  // GetParam().
  PasswortTest()
      : StempelNetzTest(TStempelArt::Chiffriert)
  {
  }
};

TEST_F(PasswortTest, WithAnotherPasswordOrWithoutTheCipherNothingIsStored)
{
  ASSERT_EQ(Empfaenger.Start(Port, "anders"), "");
  Send(1, 3);
  ASSERT_TRUE(RunUntil([this] { return Status == TStempelSender::Abgewiesen; }));
  // An open record sent to the ciphered receiver. It has to be refused with its own message and
  // must not be stored.
  Write(Stempel(1).ToBytes());
  ASSERT_TRUE(RunUntil([this] { return Lines.size() == 2; }));
  EXPECT_EQ(Lines.join('|'),
            "Client 127.0.0.1: Das Passwort stimmt nicht|Client 127.0.0.1: Dieser Absender gehoert zum "
            "Online-Monitor Client TCP");
  EXPECT_EQ(Unsent.size(), 3);
  EXPECT_TRUE(ChipNrn.isEmpty());
}

TEST(StempelGedaechtnisTest, AControlCountsOnceAndATimeMayBeCorrectedAndCorrectedBack)
{
  TStempelGedaechtnis gedaechtnis;
  const auto merken = [&](int opTyp, int zeit) {
    return gedaechtnis.Merken({"Ziel", quint8(opTyp), 31, 8000001, -1, zeit});
  };
  EXPECT_TRUE(merken(opControl, 100));
  EXPECT_TRUE(merken(opControl, 200));
  EXPECT_FALSE(merken(opControl, 100));
  // A finish time is new whenever it differs from the last one, so 100 counts again after 200, and
  // even KeineZeit counts as a change. A control passage at 100 was refused above after 200, since
  // it had been seen before.
  for (const int zeit : {100, 200, 100, KeineZeit, 100}) {
    EXPECT_TRUE(merken(opFinish, zeit));
    EXPECT_FALSE(merken(opFinish, zeit));
  }
}

} // namespace
