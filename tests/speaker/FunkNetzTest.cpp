/*
 * Runs the client and server windows against each other over the loopback address and checks what
 * is stored, listed and forwarded. Punches come in through a simulated station, a raw socket or a
 * TStempelSender, and are looked at in a server window, in a TKarten or in the bytes that reach a
 * plain QTcpServer. Both ends share one event loop, so a test has to wait with RunUntil for a
 * count or a log text before it takes the next step. The order of starting a server, setting a
 * target and punching is what most of these tests are about.
 */
#include "speaker/FunkNetz.h"
#include "kit/DialogKit.h"
#include "platform/tables/Folder.h"
#include "simulator/SimStation.h"
#include "speaker/windows/OLPunchResendForm.h"

namespace {

class FunkNetzTest : public TWKTest
{
protected:
  void SetUp() override
  {
    TWKTest::SetUp();
    const int he = Kat("HE", {{"BahnNr1", Bahn("Lang", {31, 32, 33})}});
    for (const int pNr : {1, 2})
      Neu("SpKat1", {{"KatNr", he}, {"PNr", pNr}, {"CodeNr", 30 + pNr}});
    for (int nr = 1; nr <= 9; ++nr)
      Teiln("Anna Berger" + QString::number(nr), he, {},
            {{"ChipNr1", 8000000 + nr}, {"StartNr", nr}, {"Start1", Zeit("0:00:00")}});
  }

  static QString Stempel(const TBaseReportForm *form)
  {
    return ListText(form, {fidName, fidOpTyp, fidCodeNr, fidStempel, fidChipNr});
  }

  // A server that notes whose punches come, in their order.
  struct TKarten : TStempelEmpfaenger {
    // The kind has to match the sender: Chiffriert for the client windows, Offen for what the
    // server window forwards.
    explicit TKarten(TStempelArt art = TStempelArt::Chiffriert)
        : TStempelEmpfaenger(art)
    {
      OnLine = [](const QString &, bool) {};
      OnStempel = [this](const QList<TOnlineStempelRec> &stempel) {
        for (const TOnlineStempelRec &rec : stempel)
          Chips += rec.ChipNr;
        return stempel.size();
      };
    }
    QList<int> Chips;
  };

  static constexpr QSize Laptop{1366, 700};
  const int Port = FreePort(), Port2 = FreePort();
};

TEST_F(FunkNetzTest, APunchInTheForestStandsOnBothScreensAndInTheEvent)
{
  TSimStation station;
  station.Unit = {.Code = 31, .Mode = 2, .Protocol = 3};
  const auto client = OpenWindow<TZRSpMonOnlineClientForm>({}, Laptop);
  EXPECT_EQ(client->fld_IstCodeNr->text(), "31");
  SetZiel(client->Sendung, Port, "geheim");
  station.Punch("8000001 31@10:20:00");
  // Nobody listens yet, so the punch stays with the client as not transferred until the server
  // below starts.
  ASSERT_TRUE(RunUntil([&] { return client->fld_Nottransferred->Value() == 1; }));

  const auto server = OpenWindow<TZRSpMonOnlineServerForm>({}, Laptop);
  StartEmpfang(server->Empfang, Port, "geheim");
  ASSERT_TRUE(RunUntil([&] { return client->fld_Nottransferred->Value() == 0; }));
  station.Punch("8000002 31@10:21:00");
  ASSERT_TRUE(RunUntil([&] { return server->fld_SpPunches->Value() == 2; }));
  EXPECT_EQ(Stempel(client), "op_Control 31 10:20:00 8000001\nop_Control 31 10:21:00 8000002");
  // The client shows just the code; the server adds the runner and the position on the course, as
  // in 1 (31).
  EXPECT_EQ(Stempel(server),
            "Anna Berger1 op_Control 1 (31) 10:20:00 8000001\nAnna Berger2 op_Control 1 (31) 10:21:00 8000002");
  TakePicture(*client, "client");
  TakePicture(*server, "server");
}

TEST_F(FunkNetzTest, WhatWaitsForAConnectionGoesBeforeWhatComesThen)
{
  TSimStation station;
  station.Unit = {.Code = 31, .Mode = 2, .Protocol = 3};
  const auto client = OpenWindow<TZRSpMonOnlineClientForm>();
  SetZiel(client->Sendung, Port);
  station.Punch("8000001 31@10:20:00");
  // The first attempt must have failed before the server starts, or the punch would not be one
  // that waited.
  ASSERT_TRUE(RunUntil([&] { return LogText(client).contains("Fehler beim Senden"); }));
  TKarten server;
  ASSERT_EQ(server.Start(Port), "");
  station.Punch("8000002 31@10:21:00");
  ASSERT_TRUE(RunUntil([&] { return client->fld_Punches->Value() == 2 && client->fld_Nottransferred->Value() == 0; }));
  EXPECT_EQ(server.Chips, QList({8000001, 8000002}));
}

TEST_F(FunkNetzTest, TheExternalReceiverGetsWhatWaitedBeforeWhatComesThen)
{
  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  StartEmpfang(server->Empfang, Port, "geheim");
  TStempelSender sender(TStempelArt::Chiffriert);
  sender.OnOpen = [] {};
  sender.OnSent = sender.OnFailed = [](const QList<int> &) {};
  sender.OnStatus = [](TStempelSender::TStatus) {};
  sender.SetZiel({"127.0.0.1", Port, "geheim"});
  TKarten receiver(TStempelArt::Offen);
  // Punch 1 comes before there is a target, 2 and 3 fail since nobody listens at Port2, and 4
  // comes right after the receiver has started. It must not overtake 2 and 3, and 1 is not sent
  // later.
  for (const int nr : {1, 2, 3, 4}) {
    if (nr == 2) // what came before stays here
      SetZiel(server->Sendung, Port2);
    if (nr == 4)
      ASSERT_EQ(receiver.Start(Port2), "");
    // Times are in hundredths of a second: punch 1 is at 10:06, which is 3636000.
    sender.Send(nr, {{}, opControl, 31, 8000000 + nr, 6, 10 * ZeitStunde + (5 + nr) * ZeitMinute});
    ASSERT_TRUE(RunUntil([&] { return server->fld_SpPunches->Value() == nr; }));
    // The attempts for 2 and 3 have to fail before the next punch comes, so that they really wait.
    ASSERT_TRUE(RunUntil([&] { return nr == 4 || !server->Sendung.Sender.IsWaiting(); })) << "it has failed";
  }
  ASSERT_TRUE(RunUntil([&] { return receiver.Chips.size() >= 3; }));
  EXPECT_EQ(receiver.Chips, QList({8000002, 8000003, 8000004}));
}

TEST_F(FunkNetzTest, AnotherLogKeepsItsOrderWhenTheServerComesLater)
{
  QList<TOnlineStempelRec> stempel;
  QList<int> chips;
  for (int nr = 1; nr <= 30; ++nr) {
    chips += 8000000 + nr;
    stempel += {"Wald", opControl, 31, chips.last(), 6, 10 * ZeitStunde + nr * ZeitMinute};
  }
  const QString copy = Folder() + "/PunchLog7.DAT";
  TPunchLog log;
  log.Open(1);
  log.Add(stempel);
  ASSERT_TRUE(QFile::copy(log.DateiName(), copy));
  // From here on the copy is the one place that holds the punches, so they can't come from the
  // client's own log.
  log.Clear();
  log.Close();
  const auto client = OpenWindow<TZRSpMonOnlineClientTCPForm>();
  SetZiel(client->Sendung, Port);
  // Has to be set before the call that opens the dialog.
  OnNextDialog([](QWidget &dialog) { Click(Control<QAbstractButton>(dialog, "btn_OK")); });
  client->SendeAndereLogDatei(copy);
  ASSERT_TRUE(RunUntil([&] { return LogText(client).contains("Fehler beim Senden"); }));
  TKarten server;
  ASSERT_EQ(server.Start(Port), "");
  // Not ==, so that a punch sent twice ends the wait and fails the comparison instead of running
  // into the time limit.
  ASSERT_TRUE(RunUntil([&] { return server.Chips.size() >= chips.size(); }));
  EXPECT_EQ(server.Chips, chips);
}

TEST_F(FunkNetzTest, AnotherPasswordStoresNothingAndTheClientSaysSo)
{
  TSimStation station;
  station.Unit = {.Code = 31, .Mode = 2, .Protocol = 3};
  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  StartEmpfang(server->Empfang, Port, "geheim");
  const auto client = OpenWindow<TZRSpMonOnlineClientForm>();
  SetZiel(client->Sendung, Port, "falsch");
  station.Punch("8000001 31@10:20:00");
  ASSERT_TRUE(RunUntil([&] { return client->Sendung.fld_ServerStatus->text().endsWith("Das Passwort stimmt nicht"); }));
  EXPECT_EQ(client->fld_Nottransferred->Value(), 1);
  EXPECT_EQ(server->fld_SpPunches->Value(), 0);
  EXPECT_TRUE(LogText(server).contains("Client 127.0.0.1: Das Passwort stimmt nicht"));
  // The password that was typed must not stand readable in the settings.
  EXPECT_FALSE(ReadTextFile(client->FormIniDateiName).contains("falsch"));
}

// What it is for, the station knows best; without it, the radio controls of the stage.
TEST_F(FunkNetzTest, TheStationTellsWhatAPunchIsForOrTheRadioControlsDo)
{
  Neu("SpKat1", {{"KatNr", -1}, {"PNr", int(opFinish)}, {"CodeNr", 20}});
  const struct {
    int Mode, Protocol;
    bool ListensOnly;
    QString Meldung, OpTyp;
  } cases[] = {
      {4, 3, false, "", "op_Finish"},
      {10, 3, false, "", "op_Check"},
      {4, 3, true, "", "op_Finish"}, // by the radio controls
      {2, 1, false, "Diese Station ist nicht im Autosend-Modus.", "op_Finish"},
      {5, 3, false, "Lesestationen sind hier nicht erlaubt.", ""},
  };
  // Code 20 is a finish by the row above. Mode 10 still gives op_Check, as the station's word
  // comes first. With ListensOnly, or with Protocol 1, the purpose comes from that row, even in
  // mode 2. Mode 5 is refused and the station does not get ready.
  TSimStation station;
  for (const auto &[mode, protocol, listensOnly, meldung, opTyp] : cases) {
    station.Unit = {.Code = 20, .Mode = mode, .Protocol = protocol};
    // Announced before the window opens, because the station is read while it opens.
    if (!meldung.isEmpty())
      Script.Expect(meldung);
    const auto client = OpenWindow<TZRSpMonOnlineClientForm>();
    if (listensOnly)
      Click(client->fld_FixReceiveMode);
    station.Punch("8000001 20@10:20:00");
    station.Punch("8000001 20@10:20:00"); // said twice
    station.Punch("8000002 20@10:20:00");
    if (!opTyp.isEmpty()) {
      ASSERT_TRUE(RunUntil([&] { return Stempel(client).contains("8000002"); })) << mode;
      EXPECT_EQ(Stempel(client).section('\n', -2), opTyp + " 20 10:20:00 8000001\n" + opTyp + " 20 10:20:00 8000002");
    }
    EXPECT_EQ(client->Station.IsReady(), !opTyp.isEmpty());
    Script.Expect("Wollen Sie wirklich den Online-Monitor schliessen?", mrYes);
    EXPECT_TRUE(CloseWindow(client));
  }
}

TEST_F(FunkNetzTest, AnEmitDeviceTellsNeitherCodeNorPurposeAndRepeatsItself)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].PunchZielzeit = true;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  TSimStation station(TSimStation::Emit250);
  const auto client = OpenWindow<TZRSpMonOnlineClientEmitForm>();
  client->fld_EmitCodeNr->SetValue(248);
  const QDateTime vorher = QDateTime::currentDateTime();
  // The first card comes back after another one and must not be listed again.
  for (const int chip : {204711, 204712, 204711}) {
    station.Insert(QString::number(chip) + " start@10:00:00 31@10:05:00");
    ASSERT_TRUE(RunUntil([&] { return Stempel(client).contains(QString::number(chip)); }));
    station.Remove();
    // In the third round the wait above ends at once, since the card is already listed. This pause
    // gives the event loop time to handle it.
    RunUntil([] { return false; }, 100);
  }
  EXPECT_EQ(ListText(client, {fidOpTyp, fidCodeNr, fidChipNr}), "op_Finish 248 204711\nop_Finish 248 204712");
  const QTime zeit = QTime::fromString(ListText(client, {fidStempel}).section('\n', 0, 0), "hh:mm:ss");
  constexpr int Tag = 24 * 3600;
  // A day is added and the rest taken so that midnight does no harm: from 23:59:59 to 00:00:01 is
  // -86398, which becomes 2. The list has whole seconds, hence the one more.
  EXPECT_LE((vorher.time().secsTo(zeit) + Tag) % Tag, vorher.secsTo(QDateTime::currentDateTime()) + 1);

  Script.Expect("ist kein Protokoll bekannt");
  Click(client->rb_emTypOnline);
  EXPECT_FALSE(client->Station.IsReady());
}

TEST_F(FunkNetzTest, ThePunchLogIsSentAgainAsChosenAndSoIsAnotherOne)
{
  const auto client = OpenWindow<TZRSpMonOnlineClientTCPForm>();
  StartEmpfang(client->Empfang, Port2);
  QTcpSocket other;
  other.connectToHost(QHostAddress::LocalHost, quint16(Port2));
  // The minute follows from the last digit, so 8000001 has 10:01 both times and its second punch
  // is a repeat; three are left.
  for (const int chip : {8000001, 8000002, 8000001, 8000003}) // one of them comes twice
    other.write(TOnlineStempelRec{"Funk", 77, 31, chip, 123456, 10 * ZeitStunde + chip % 10 * ZeitMinute}.ToBytes());
  ASSERT_TRUE(RunUntil([&] { return client->fld_Nottransferred->Value() == 3; }));

  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  StartEmpfang(server->Empfang, Port, "geheim");
  SetZiel(client->Sendung, Port, "geheim");
  ASSERT_TRUE(RunUntil([&] { return client->fld_Nottransferred->Value() == 0; }));
  EXPECT_EQ(server->fld_SpPunches->Value(), 3);

  TTable punches = WKDaten->CreateWKTable("SpPunch1");
  // Delete moves on to the following row, so there is no Next.
  for (OpenDBTable(punches); !punches.Eof();) // the event comes from a backup
    punches.Delete();
  // Prepares the answer to the dialog, so it has to be called before the step that opens it.
  // Typing a card number moves the choice from the missing punches to the selected one.
  const auto chooseAndSend = [&](int chip) {
    OnNextDialog([chip](QWidget &dialog) {
      auto &form = dynamic_cast<TOLPunchResendForm &>(dialog);
      EXPECT_TRUE(form.fld_Fehlende->isChecked());
      form.fld_ChipNr->setFocus();
      form.fld_ChipNr->SetValue(chip);
      EXPECT_TRUE(form.fld_Auswahl->isChecked());
      TakePicture(dialog, "resend");
      Click(Control<QAbstractButton>(dialog, "btn_OK"));
    });
  };
  chooseAndSend(8000002);
  client->miPunchLogDBSend->click();
  ASSERT_TRUE(RunUntil([&] { return Anzahl("SpPunch1") == 1 && client->fld_Nottransferred->Value() == 0; }));

  const QString log = JoinPath(WKDaten->GetAktLogVerz(), "PunchLog1.DAT"), copy = Folder() + "/PunchLog7.DAT";
  ASSERT_TRUE(QFile::copy(log, copy));
  Script.Expect("Die Stempel werden jetzt geloescht.", mrYes);
  client->miPunchLogDBClear->click();
  EXPECT_EQ(client->fld_Punches->Value(), 0);
  chooseAndSend(8000003);
  // The client's own log is empty and the event has one punch left, so a second one can come from
  // the copy alone.
  client->SendeAndereLogDatei(copy);
  ASSERT_TRUE(RunUntil([&] { return Anzahl("SpPunch1") == 2; }));
  Script.Expect("Das ist keine passende Log-Datei!");
  // A table of another kind is refused with a message, and RunGuarded gives false for it.
  EXPECT_FALSE(RunGuarded([&] { client->SendeAndereLogDatei(JoinPath(WKDaten->aktWKVerz, "WKCfg.Dat")); }));
}

// The receiver gets a time that was taken back as well.
TEST_F(FunkNetzTest, TheServerForwardsWhatTellsWhereARunnerIs)
{
  Neu("SpKat1", {{"KatNr", -1}, {"PNr", int(opFinish)}, {"CodeNr", 20}});
  QTcpServer receiver;
  ASSERT_TRUE(receiver.listen(QHostAddress::LocalHost));
  QByteArray received;
  QObject::connect(&receiver, &QTcpServer::newConnection, [&] {
    QTcpSocket *socket = receiver.nextPendingConnection();
    QObject::connect(socket, &QTcpSocket::readyRead, [&received, socket] { received += socket->readAll(); });
  });
  const auto server = OpenWindow<TZRSpMonOnlineServerForm>();
  // Lets a finish punch set Ziel1, which is looked at in the end.
  server->fld_CalcZielzeit->setChecked(true);
  StartEmpfang(server->Empfang, Port, "geheim");
  SetZiel(server->Sendung, receiver.serverPort());
  ASSERT_TRUE(RunUntil([&] { return server->Sendung.Sender.IsOpen(); }));

  TStempelSender sender(TStempelArt::Chiffriert);
  sender.OnOpen = [] {};
  sender.OnStatus = [](TStempelSender::TStatus) {};
  int arrived = 0;
  sender.OnSent = [&](const QList<int> &idNrs) { arrived += int(idNrs.size()); };
  sender.SetZiel({"127.0.0.1", Port, "geheim"});
  // Three of the six are forwarded: control 31, the finish, and the finish that is taken back. The
  // clearing, code 99, which is no radio control, and the unknown card 4711 are not.
  const TOnlineStempelRec punches[] = {
      {{}, opControl, 31, 8000007, 6, 10 * ZeitStunde + 5 * ZeitMinute},
      {{}, opClear, 1, 8000007, 6, 9 * ZeitStunde},
      {{}, opControl, 99, 8000007, 6, 10 * ZeitStunde + 6 * ZeitMinute},
      {{}, opFinish, 20, 8000007, 6, 11 * ZeitStunde},
      {{}, opFinish, 20, 8000007, 6, KeineZeit},
      {{}, opControl, 31, 4711, 6, 11 * ZeitStunde},
  };
  // One at a time, so that the order of the forwarded records is fixed.
  for (int i = 0; i < int(std::size(punches)); ++i) {
    sender.Send(i + 1, punches[i]);
    ASSERT_TRUE(RunUntil([&] { return arrived == i + 1; }));
  }
  ASSERT_TRUE(RunUntil([&] { return received.size() >= 3 * OnlineStempelRecSize; }));
  QStringList forwarded;
  for (qsizetype at = 0; at < received.size(); at += OnlineStempelRecSize) {
    const auto rec = TOnlineStempelRec::FromBytes(received.mid(at, OnlineStempelRecSize));
    forwarded += QString("%1 %2 %3 %4 %5")
                     .arg(rec.opTyp)
                     .arg(rec.CodeNr)
                     .arg(rec.ChipNr)
                     .arg(qint16(rec.CodeTag))
                     .arg(rec.CodeZeit);
  }
  // 10:05 is 3630000 hundredths and 11:00 is 3960000; 360000001 is KeineZeit. The day goes in as 6
  // and comes out as 7.
  EXPECT_EQ(forwarded.join('|'), "0 31 8000007 7 3630000|9 20 8000007 7 3960000|9 20 8000007 7 360000001");
  // The second finish punch carries no time and so takes the first one back.
  EXPECT_EQ(Wert("Teiln", 7, "Ziel1"), KeineZeit);
  EXPECT_TRUE(ListText(server, {fidName, fidChipNr}).endsWith("*** Chip nicht gefunden 4711"));
}

} // namespace
