/*
 * Sends single punches to the test server and checks what arrives, in which order, and what is
 * reported when the network fails. In the window test the punches go from two senders over a local
 * port into the window, and from there by HTTP to the server, whose file "punches" is read back.
 * The later tests feed TLiveStempel directly with Add. It works in the event loop and reports by
 * OnGesendet, so a test has to wait for IstFertig before it compares.
 */
#include "chipdrivers/net/StempelSender.h"
#include "foundation/controls/VNNumberEdits.h"
#include "online/WebTest.h"
#include "online/lists/ZRRptOResultsUploadPunchesForm.h"

namespace {

TOnlineStempelRec NeuerStempel(int opTyp, int code, int chip, int zeit)
{
  TOnlineStempelRec rec;
  rec.opTyp = quint8(opTyp);
  rec.CodeNr = quint16(code);
  rec.ChipNr = chip;
  rec.CodeZeit = zeit;
  return rec;
}

TEST(LiveStempel, APunchIsOfTheDayThatBringsItNearest)
{
  const QDateTime nachMitternacht(QDate(2026, 5, 10), QTime(0, 10)), vorher(QDate(2026, 5, 9), QTime(23, 50));
  const auto json = [](int zeit, const QDateTime &jetzt) {
    return StempelJson("k\"y%2", NeuerStempel(255, 31, 2012345, zeit), SSMMSS, jetzt);
  };
  // At 0:10 on the 10th, 23:00 is 1 h 10 min back on the 9th but 22 h 50 min ahead on the 10th, so
  // the 9th is taken. The 59 hundredths are cut off by SSMMSS. The quote in the key must be
  // escaped and its %2 stay as it is.
  EXPECT_EQ(
      json(23 * ZeitStunde + 59, nachMitternacht),
      R"({"api_key":"k\"y%2","records":[{"code":31,"card":2012345,"time":"2026-05-09T23:00:00.000","punch_type":9}]})");
  EXPECT_TRUE(json(100, nachMitternacht).contains("2026-05-10T00:00:01"));
  EXPECT_TRUE(json(100, vorher).contains("2026-05-10T00:00:01"));
}

class LiveStempelTest : public TWebTest
{
};

// Two monitors send at once. The service gets one punch at a time, over one connection. Their times go round the whole
// clock, so some are on the other side of midnight whenever this test runs.
TEST_F(LiveStempelTest, EachPunchOfTwoSendersArrivesOnceAndInItsOrder)
{
  // The unit is hundredths of a second, so punches are 345 s apart. The last is at 250 * 345 =
  // 86250 s, or 23:57:30, and still fits into one day.
  constexpr int anzahl = 250, abstand = 345 * 100;
  const int port = FreePort();
  Assign(TDienst::OResults);
  Aendern("Teiln", 1, {{"ChipNr1", 7}});
  Run("miOResultsUploadPunches");
  auto *list = qobject_cast<TZRRptOResultsUploadPunchesForm *>(Forms().value(0));
  ASSERT_TRUE(list);
  list->Empfang.fld_Port->SetValue(port);
  list->Empfang.btn_Connect->click();
  TStempelSender sender[] = {TStempelSender(TStempelArt::Offen), TStempelSender(TStempelArt::Offen)};
  for (const int k : {0, 1}) {
    sender[k].OnOpen = [] {};
    sender[k].OnSent = sender[k].OnFailed = [](const QList<int> &) {};
    sender[k].OnStatus = [](TStempelSender::TStatus) {};
    sender[k].SetZiel({"127.0.0.1", port});
    for (int nr = 1; nr <= anzahl; ++nr)
      sender[k].Send(nr, NeuerStempel(0, 31, k * 1000 + nr, nr * abstand));
  }
  // A punch without a time is only noted in the list. If it were sent, card 5000 would appear as a
  // 0 among those of the second sender.
  sender[0].Send(anzahl + 1, NeuerStempel(0, 31, 5000, ZeitOhneWert));
  const auto chips = [this] {
    QList<int> gesendet[2];
    // Cards 1 to 250 are from the first sender and 1001 to 1250 from the second: 1007 goes to
    // index 1 as number 7.
    for (const auto &fund : QRegularExpression("\"card\":(\\d+)").globalMatch(ServerFile("punches")))
      gesendet[fund.captured(1).toInt() > 1000] += fund.captured(1).toInt() % 1000;
    return QList<QList<int>>{gesendet[0], gesendet[1]};
  };
  EXPECT_TRUE(QTest::qWaitFor([&] { return chips()[0].size() + chips()[1].size() >= 2 * anzahl; }, 60'000));
  // A punch that is sent twice may come late; this gives it time to spoil the comparison.
  QTest::qWait(50);
  QList<int> alle(anzahl);
  std::iota(alle.begin(), alle.end(), 1);
  EXPECT_EQ(chips()[0], alle);
  EXPECT_EQ(chips()[1], alle);
  static const QRegularExpression einer(R"x("card":(\d+),"time":"([^"]+)")x");
  for (const auto &fund : einer.globalMatch(ServerFile("punches"))) {
    const QDateTime zeit = QDateTime::fromString(fund.captured(2), Qt::ISODateWithMs);
    EXPECT_EQ(zeit.time().msecsSinceStartOfDay() / 10, fund.captured(1).toInt() % 1000 * abstand);
    // The nearest day is at most 12 hours away; the 120 seconds are for the time the test itself
    // takes.
    EXPECT_LT(qAbs(zeit.secsTo(QDateTime::currentDateTime())), 12 * 3600 + 120) << fund.captured();
  }
  EXPECT_EQ(ListText(list, {fidText}).count("hat keine Zeit"), 1);
  EXPECT_TRUE(ListText(list, {fidName, fidChipNr}).contains(Wert("Teiln", 1, "Name").toString())) << "who has card 7";

  // One that the service keeps waiting is counted, and named before it is lost; closing does not wait for the answer.
  Trouble("silent");
  sender[1].Send(anzahl + 2, NeuerStempel(0, 31, 6000, 100));
  const auto *wartende = Control<TVNIntegerEdit>(*list, "fld_Nottransferred");
  EXPECT_TRUE(QTest::qWaitFor([&] { return wartende->Value() == 1 && IsTroubleTaken(); }, 60'000));
  TakePicture(*list, "LiveStempel");
  Script.Expect("verloren gehen: 1", mrYes);
  QElapsedTimer dauer;
  dauer.start();
  EXPECT_TRUE(CloseWindow(QPointer(list)));
  EXPECT_LT(dauer.elapsed(), 30'000);
}

TEST_F(LiveStempelTest, WhatTheNetworkSwallowsGoesAgainAndWhatIsRefusedDoesNot)
{
  Assign(TDienst::OResults);
  TLiveStempel stempel;
  QStringList gemeldet;
  stempel.OnGesendet = [&](const TOnlineStempelRec &rec, const QString &fehler) {
    gemeldet += QString::number(rec.ChipNr) + (fehler.isEmpty() ? " da" : " fehlt");
    // The first request must have met the trouble before the next one goes out, or the trouble
    // would hit that one instead.
    WaitUntilTroubleIsTaken();
    HttpTimeoutMs = 60'000; // only the first one is given up
  };
  // Without an answer the punch is reported as missing and sent again. A slow answer is simply
  // awaited. Status 500 is an answer, so punch 1 is not repeated and punch 2 follows.
  for (const auto &[stoerung, meldungen] : {std::pair<const char *, QString>{"silent", "1 fehlt, 1 da, 2 da"},
                                            {"slow", "1 da, 2 da"},
                                            {"status 500 full", "1 fehlt, 2 da"}}) {
    gemeldet.clear();
    Trouble(stoerung);
    HttpTimeoutMs = stoerung == QByteArray("silent") ? 500 : 60'000;
    for (const int chip : {1, 2})
      stempel.Add(NeuerStempel(0, 31, chip, 100), SSMMSS);
    EXPECT_TRUE(QTest::qWaitFor([&] { return stempel.IstFertig(); }, 60'000));
    EXPECT_EQ(gemeldet.join(", "), meldungen);
  }
}

// A window that cannot show one punch sends the next, and one that closes leaves nothing behind.
TEST_F(LiveStempelTest, NeitherAFailureNorTheEndOfTheWindowDisturbsARequest)
{
  Assign(TDienst::OResults);
  auto stempel = std::make_unique<TLiveStempel>();
  int gemeldet = 0;
  stempel->OnGesendet = [&](const TOnlineStempelRec &, const QString &) {
    ++gemeldet;
    Abort();
  };
  stempel->Add(NeuerStempel(0, 31, 1, 100), SSMMSS);
  stempel->Add(NeuerStempel(0, 31, 2, 100), SSMMSS);
  EXPECT_TRUE(QTest::qWaitFor([&] { return stempel->IstFertig(); }, 60'000));
  EXPECT_EQ(gemeldet, 2);

  Trouble("silent");
  stempel->Add(NeuerStempel(0, 31, 3, 100), SSMMSS);
  // The object is deleted while its request is still unanswered. The lambda refers to local
  // variables, so the test must not end before it has run.
  QTimer::singleShot(200, qApp, [&] { stempel.reset(); });
  EXPECT_TRUE(QTest::qWaitFor([&] { return !stempel; }, 60'000));
  EXPECT_EQ(gemeldet, 2);
}

} // namespace
