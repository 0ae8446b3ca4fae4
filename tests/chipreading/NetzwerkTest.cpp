#include "chipreading/LesenKit.h"
#include "kit/WallClock.h"

#include <QRandomGenerator>

namespace {

class NetzwerkTest : public TLesenTest
{
protected:
  QPointer<TTolvaZielChipReaderServerForm> OpenServer()
  {
    const auto server = OpenWindow<TTolvaZielChipReaderServerForm>({}, {1200, 680});
    server->Station.Stop(); // the station is the client's
    SetNetzwerk(server, Port, "geheim");
    return server;
  }

  QPointer<TTolvaZielChipsLesenForm> OpenClient(const QString &password,
                                                TSimStation::TKind kind = TSimStation::SportIdent)
  {
    Station.emplace(kind);
    const auto client = OpenWindow<TTolvaZielChipsLesenForm>({}, {1200, 680});
    SetNetzwerk(client, Port, password);
    return client;
  }

  const int Port = FreePort();
  std::optional<TSimStation> Station;
};

TEST_F(NetzwerkTest, TheServerStoresAsksAndPrintsForItsClientWhichSendsAgainAfterAnEmergency)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001, {{"MietChip", true}}), otto = Laeufer("Otto Moser", 2, {});
  const int eva = Laeufer("Eva Lang", 3, 8000003);
  const auto server = OpenServer();
  const auto client = OpenClient("geheim");
  ASSERT_TRUE(Station->Read(Lauf(8000001, {31, 32})));
  EXPECT_EQ(Punkte(anna), 3);
  EXPECT_EQ(LastLine(server), "8000001 Anna Berger 3 Leihchip");
  EXPECT_EQ(LastLine(client), LastLine(server));
  EXPECT_EQ(server->Schnellw.Anzahl(), 1);
  EXPECT_EQ(client->Schnellw.Anzahl(), 0);
  TakePicture(*server, "ReaderServer");

  Station->Insert(Lauf(8000002, {33}));
  Answer([&](QWidget &frage) {
    EXPECT_EQ(frage.parentWidget(), server);
    EXPECT_TRUE(RunUntil([this] { return Station->IsAcknowledged(); }));
    EXPECT_EQ(client->pn_LetzterChip->Anzeige.Farbe, TChipAnzeige::Rot);
    TypeStartNr(frage, 2);
  });
  Station->Remove();
  EXPECT_EQ(Punkte(otto), 3);

  SetNetzwerk(server, Port, "");
  EXPECT_FALSE(server->Server.isListening());
  ASSERT_TRUE(Station->Read(Lauf(8000003, {34})));
  EXPECT_EQ(client->lbl_Notfall->text(), "Notfall-Modus aktiv [1]");
  SetNetzwerk(server, Port, "geheim");
  Click(client->btn_NotfallEnde);
  EXPECT_TRUE(RunUntil([&] { return LastLine(client) == "8000003 Eva Lang 4"; }));
  EXPECT_EQ(Punkte(eva), 4);
  EXPECT_FALSE(client->lbl_Notfall->isVisible());
  EXPECT_FALSE(ReadTextFile(client->FormIniDateiName).contains("geheim"));
}

TEST_F(NetzwerkTest, AnEmitCardArrivesWithItsTimesAlsoAfterTheClockWasSet)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  const int anna = Laeufer("Anna Berger", 1, 204711), otto = Laeufer("Otto Moser", 2, 204712);
  const auto server = OpenServer();
  const auto client = OpenClient("geheim", TSimStation::Emit250);
  Station->Insert(Lauf(204711, {31, 32}));
  EXPECT_TRUE(RunUntil([&] { return LastLine(client) == "204711 Anna Berger 3"; })) << LogText(client);
  EXPECT_EQ(Wert("Teiln", anna, "Zeit1"), Zeit("1:00:00"));

  const QDateTime now = QDateTime::currentDateTime().addSecs(-3600);
  SetWallClock(now);
  Station->Insert(Lauf(204712, {31}));
  EXPECT_TRUE(RunUntil([&] { return LastLine(client) == "204712 Otto Moser 1"; })) << LogText(client);
  EXPECT_LT(qAbs(now.secsTo(Wert("Chip1", otto, "ChipLesezeit").toDateTime())), 600);
  EXPECT_FALSE(LogText(server).contains("Seine Uhr")) << LogText(server);
  SetWallClock(QDateTime::currentDateTime().addSecs(3600));
}

// The 250 reader has no clock, so the times of its cards would go by that of the laptop there.
TEST_F(NetzwerkTest, CardsOfALaptopWithAnotherClockGetTheTimeOfTheServer)
{
  WKDaten->ChipSystem = 0;
  WKDaten->WriteWKCfg();
  const QDateTime now = QDateTime::currentDateTime(), there = now.addSecs(-3600);
  QList<TKarte> karten;
  for (const int nr : {1, 2, 3}) {
    Laeufer("Anna Berger", nr, 204710 + nr);
    TEmitControlCard card;
    card.ChipNr = 204710 + nr;
    card.Posten[2] = {31, -1, Zeit("0:30:00")};
    card.Posten[3] = {EmitLastCode, -1, Zeit("1:00:00")};
    if (nr == 3) // an MTR
      card.TimeStamp = there;
    karten += {.Card = {card}, .LeseZeit = there};
  }
  {
    TKartenLeser(1).InNotfallLog(karten[1]);
    TTable log;
    WKDaten->CheckNotfallChipLogDB(1, log);
    log.Open();
    karten[1] = ReadKartenLog(log).first();
  }
  const auto server = OpenServer();
  QObject owner;
  int answers = 0;
  auto *laptop = new TReaderSocket(&owner, ReaderKey("geheim"), true);
  laptop->OnHello = [&] {
    laptop->Send(TReaderHello{.IsEmit = true, .Uhr = there});
    for (const TKarte &karte : std::as_const(karten))
      laptop->Send(TReaderKarte{1, karte});
  };
  laptop->OnMessage = [&](const TReaderMessage &) { ++answers; };
  laptop->OnEnd = [](const QString &grund) { ADD_FAILURE() << grund; };
  laptop->connectToHostEncrypted("127.0.0.1", quint16(Port));
  ASSERT_TRUE(RunUntil([&] { return answers == 3; }));
  for (const int nr : {1, 2, 3})
    EXPECT_LT(qAbs((nr == 3 ? there : now).secsTo(Wert("Chip1", nr, "ChipLesezeit").toDateTime())), 600) << nr;
  EXPECT_TRUE(LogText(server).contains("Seine Uhr zeigt")) << LogText(server);
  laptop->OnEnd = [](const QString &) {};
}

TEST_F(NetzwerkTest, TheClockOfAReadingDeviceRunsFromTheServersZeroTimeAndACardMayBeDaysOld)
{
  WKDaten->ChipSystem = 0;
  WKDaten->EtappeChipOptions[1].EmitZielCodeNr[1] = 248;
  WKDaten->WriteWKCfg();
  const int anna = Laeufer("Anna Berger", 1, 204711);
  OpenServer();
  TEmitControlCard card;
  card.ChipNr = 204711;
  card.emTyp = 2;
  card.TimeStamp = QDateTime(QDate(2026, 5, 2), QTime(1, 5));
  card.Posten[1] = {0, -1, 0};
  card.Posten[2] = {31, -1, 3 * ZeitTag + Zeit("0:30:00")};
  card.Posten[3] = {248, -1, 3 * ZeitTag + Zeit("1:00:00")};
  card.Posten[4] = {EmitLastCode, -1, 3 * ZeitTag + Zeit("1:05:00")};
  TReaderClient client("127.0.0.1", Port, "geheim", true);
  client.OnLine = [](const QString &text, bool isError) { EXPECT_FALSE(isError) << text; };
  client.OnFailed = [](const TKarte &, const QString &grund) { ADD_FAILURE() << grund; };
  client.OnStored = [](const TKarte &, const TChipAnzeige &) {};
  client.Send({.Card = {card}, .LeseZeit = card.TimeStamp.addSecs(9 * 3600)}); // its own event begins at 9:00
  ASSERT_TRUE(RunUntil([&] { return !client.IsWaiting(); }));
  EXPECT_EQ(Wert("Chip1", anna, "ChipLesezeit"), QDateTime(QDate(2026, 5, 2), QTime(11, 5)));
  EXPECT_EQ(Punkte(anna), 1);
}

TEST_F(NetzwerkTest, StrangersCannotUseUpTheServersFiles)
{
  constexpr int Count = 100, Kept = 32;
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  const auto server = OpenServer();
  const auto client = OpenClient("geheim");
  ASSERT_TRUE(RunUntil([&] { return LogText(client).contains("Verbunden"); }));
  QTcpSocket strangers[Count];
  for (QTcpSocket &stranger : strangers) {
    stranger.connectToHost(QHostAddress::LocalHost, Port);
    RunUntil([&] { return stranger.state() == QTcpSocket::ConnectedState; });
  }
  ASSERT_TRUE(Station->Read(Lauf(8000001, {31})));
  EXPECT_EQ(Punkte(anna), 1);
  EXPECT_LE(server->Server.findChildren<QSslSocket *>().size(), Kept + 1);
}

TEST_F(NetzwerkTest, AClientWithAWrongPasswordStoresNothingUntilItHasTheRightOne)
{
  Laeufer("Anna Berger", 1, 8000001);
  const auto server = OpenServer();
  const auto client = OpenClient("falsch");
  ASSERT_TRUE(Station->Read(Lauf(8000001, {31})));
  EXPECT_TRUE(client->lbl_Notfall->isVisible());
  EXPECT_EQ(Anzahl("Chip1"), 0);
  EXPECT_EQ(CountLines(server), 0);
  for (const TBaseReportForm *form : std::initializer_list<TBaseReportForm *>{client, server})
    EXPECT_TRUE(LogText(form).contains("Das Passwort stimmt nicht")) << LogText(form);

  SetNetzwerk(client, Port, ""); // the open event may be any
  Script.Expect("gehoeren auf den Server");
  Click(client->btn_NotfallEnde);
  EXPECT_TRUE(client->lbl_Notfall->isVisible());
  EXPECT_EQ(Anzahl("Chip1"), 0);
  SetNetzwerk(client, Port, "geheim");
  EXPECT_TRUE(RunUntil([&] { return CountLines(server) == 1; }));
  EXPECT_FALSE(client->lbl_Notfall->isVisible());
}

TEST_F(NetzwerkTest, ANewConnectionDoesNotEndTheEmergencyModeOfTheOpenEvent)
{
  Laeufer("Anna Berger", 1, 8000001);
  OpenServer();
  Station.emplace();
  const auto form = OpenWindow<TTolvaZielChipsLesenForm>();
  {
    const auto back = TakeEventAway();
    ASSERT_TRUE(Station->Read(Lauf(8000001, {31})));
  }
  SetNetzwerk(form, Port, "geheim");
  ASSERT_TRUE(RunUntil([&] { return LogText(form).contains("Verbunden"); }));
  EXPECT_TRUE(form->lbl_Notfall->isVisible());
  EXPECT_EQ(Anzahl("Chip1"), 0);
}

TEST_F(NetzwerkTest, ACardThatIsRefusedOrNotAnsweredGoesIntoTheEmergencyLog)
{
  TReaderServer refusing;
  refusing.OnLine = [](const QString &, bool) {};
  refusing.OnKarte = [](const TKarte &) { return TReaderAntwort(); };
  ASSERT_EQ(refusing.Start(Port, "geheim", false), "");
  const auto client = OpenClient("geheim");
  ASSERT_TRUE(Station->Read(Lauf(8000001, {31})));
  EXPECT_TRUE(LogText(client).contains("Notfall-Modus aktiv: Der Server kann nicht speichern")) << LogText(client);

  refusing.Stop();
  QTcpServer silent;
  ASSERT_TRUE(silent.listen(QHostAddress::LocalHost, Port));
  ASSERT_TRUE(RunUntil([&] { return LogText(client).contains("Verbindung beendet"); }));
  Click(client->btn_NotfallEnde);
  ASSERT_TRUE(RunUntil([&] { return client->lbl_Notfall->isVisible(); }));
  EXPECT_TRUE(LogText(client).endsWith("Keine Antwort")) << LogText(client);
  EXPECT_EQ(client->lbl_Notfall->text(), "Notfall-Modus aktiv [1]");

  Click(client->btn_NotfallEnde); // the card is on its way again
  Script.Expect("nur in der Notfall-Log-Datei", mrNo);
  EXPECT_FALSE(CloseWindow(client));
}

TEST_F(NetzwerkTest, WhatAClientLeftInItsEmergencyLogGoesToTheServerOnlyWhenTheUserSaysSo)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001);
  for (const int nr : {2, 3, 4})
    Laeufer("Otto Moser", nr, 8000000 + nr);
  const auto server = OpenServer();
  SetNetzwerk(server, Port, "");
  TKarte alt = SIKarte(Lauf(8000001, {36}));
  alt.LeseZeit = alt.LeseZeit.addDays(-1).addSecs(-60);
  TKartenLeser(1).InNotfallLog(alt);
  auto client = OpenClient("geheim");
  ASSERT_TRUE(Station->Read(Lauf(8000001, {31, 32})));
  EXPECT_TRUE(client->lbl_Notfall->isVisible());
  Script.Expect("innerhalb eines Tages wieder", mrYes);
  ASSERT_TRUE(CloseWindow(client));

  client = OpenClient("geheim"); // to ask makes no sense without a server
  RunUntil([&] { return LogText(client).contains("***"); });
  SetNetzwerk(server, Port, "geheim");
  Script.Expect("an keinen Server gegangen sind: 1 (", mrNo);
  ASSERT_TRUE(Station->Read(Lauf(8000002, {33})));
  ASSERT_TRUE(RunUntil([&] { return Script.Failures().isEmpty(); }));
  SetNetzwerk(client, Port, "falsch");
  SetNetzwerk(client, Port, "geheim"); // does not ask again
  ASSERT_TRUE(Station->Read(Lauf(8000003, {33})));
  EXPECT_EQ(CountLines(server), 2);
  EXPECT_EQ(Punkte(anna), -1);
  ASSERT_TRUE(CloseWindow(client));

  Script.Expect("an keinen Server gegangen sind: 1 (", mrYes);
  client = OpenClient("geheim");
  EXPECT_TRUE(RunUntil([&] { return CountLines(client) == 1; }));
  EXPECT_EQ(Punkte(anna), 3);
  ASSERT_TRUE(CloseWindow(client));
  client = OpenClient("geheim");
  ASSERT_TRUE(Station->Read(Lauf(8000004, {33})));
  EXPECT_EQ(CountLines(server), 4) << "the first one was sent again";
}

TEST_F(NetzwerkTest, ACardOfTheEveningBeforeWaitsForAQuestionAndOneOfBeforeMidnightDoesNot)
{
  const int anna = Laeufer("Anna Berger", 1, 8000001), otto = Laeufer("Otto Moser", 2, 8000002);
  const auto server = OpenServer();
  const auto client = OpenClient("geheim");
  const auto lesen = [&](int chipNr, const char *gelesen, const char *verbunden) {
    SetNetzwerk(server, Port, "");
    SetWallClock(QDateTime::fromString(gelesen, Qt::ISODate));
    ASSERT_TRUE(Station->Read(Lauf(chipNr, {31})));
    EXPECT_TRUE(client->lbl_Notfall->isVisible());
    SetWallClock(QDateTime::fromString(verbunden, Qt::ISODate));
    SetNetzwerk(server, Port, "geheim");
    Click(client->btn_NotfallEnde);
  };
  lesen(8000001, "2026-05-02T23:50:00", "2026-05-03T00:10:00");
  EXPECT_TRUE(RunUntil([&] { return Punkte(anna) == 1; }));
  Script.Expect("an keinen Server gegangen sind: 1 (03.05.", mrNo);
  lesen(8000002, "2026-05-03T20:00:00", "2026-05-04T08:00:00");
  EXPECT_TRUE(RunUntil([&] { return Script.Failures().isEmpty(); }));
  EXPECT_EQ(Punkte(otto), -1);
}

TEST_F(NetzwerkTest, ThousandsOfCardsThatComeAtOnceAreStoredOneAfterTheOther)
{
  constexpr int Count = 2500;
  int stored = 0, answered = 0;
  QSet<void *> frames; // each answer reads on: were the next card stored inside of it, the stack would end some time
  TReaderServer server;
  server.OnLine = [](const QString &, bool) {};
  server.OnKarte = [&](const TKarte &karte) {
    EXPECT_EQ(karte.ChipNr(), 8000001 + stored++);
    frames += __builtin_frame_address(0);
    TReaderAntwort antwort;
    antwort.IsStored = true;
    return antwort;
  };
  ASSERT_EQ(server.Start(Port, "geheim", false), "");
  TReaderClient client("127.0.0.1", Port, "geheim", false);
  client.OnLine = [](const QString &text, bool isError) { EXPECT_FALSE(isError) << text; };
  client.OnFailed = [](const TKarte &, const QString &grund) { ADD_FAILURE() << grund; };
  client.OnStored = [&](const TKarte &, const TChipAnzeige &) { ++answered; };
  for (int i = 0; i < Count; ++i)
    client.Send(SIKarte(Lauf(8000001 + i, {31}))); // they leave together, when the server has greeted
  ASSERT_TRUE(RunUntil([&] { return !client.IsWaiting(); }));
  EXPECT_EQ(stored, Count);
  EXPECT_EQ(answered, Count);
  EXPECT_LT(frames.size(), 10);
}

TEST_F(NetzwerkTest, AWrongHelloOrAValueOutOfRangeEndsTheConnection)
{
  const auto karte = [](const std::function<void(TSIControlCard &)> &change) {
    TKarte karte = SIKarte(Lauf(8000001, {31}));
    change(std::get<TSIControlCard>(karte.Card.Card));
    return EncodeReaderMessage(TReaderKarte{1, karte});
  };
  TKarte emitKarte = SIKarte("1");
  std::get<TEmitControlCard>(emitKarte.Card.Card = TEmitControlCard()).ChipNr = 204711;
  const std::pair<bool, QByteArray> cases[] = {
      {true, {}}, // the hello of the other chip system
      {false, EncodeReaderMessage(TReaderHello{.Version = "CR120AB"})},
      {false, EncodeReaderMessage(TReaderKarte{1, emitKarte})},
      {false, karte([](auto &card) { card.PostenZeiger = MaxPosten + 1; })},
      {false, karte([](auto &card) { card.Posten[1].CodeZeit = INT_MIN; })},
      {false, karte([](auto &card) { card.ChipNr = 0; })},
      {false, QByteArray("\0\0\x20\x01", 4)}, // too long
      {false, QByteArray("\0\0\0\5x#2#\1", 9)},
  };
  // A program of before the clock reads a text and a number, and must still see that the versions differ.
  QDataStream greeting(EncodeReaderMessage(TReaderHello()).mid(4));
  greeting.skipRawData(int(EncodeReaderMessage(TReaderHello()).indexOf("#1#")) - 1);
  QByteArray version;
  qint32 isEmit = -1;
  greeting >> version >> isEmit;
  EXPECT_TRUE(version.startsWith("CR") && isEmit == 0 && greeting.atEnd());

  const auto server = OpenServer();
  const QByteArray key = ReaderKey("geheim");
  for (const auto &[isEmit, bytes] : cases) {
    const qsizetype errors = LogText(server).count("***");
    QObject owner;
    bool hasEnded = false;
    auto *socket = new TReaderSocket(&owner, key, isEmit);
    socket->OnHello = [socket, data = bytes] { socket->write(data); };
    socket->OnMessage = [](const TReaderMessage &) { ADD_FAILURE() << "answered"; };
    socket->OnEnd = [&](const QString &) { hasEnded = true; };
    socket->connectToHostEncrypted("127.0.0.1", Port);
    EXPECT_TRUE(RunUntil([&] { return hasEnded && LogText(server).count("***") == errors + 1; })) << LogText(server);
  }
  EXPECT_EQ(Anzahl("Chip1"), 0);
}

// --- a program that is killed, or loses its event, at any moment

enum TOpfer { Fenster, Client, Server, Ordner };

const TProcessStep Lesen("Chips lesen", [](const QStringList &arguments) {
  SetUserFoldersRoot(arguments[1]);
  const TTolvaAppCfg appCfg;
  WKDaten = OpenWKDaten<TTolvaWKDaten>(arguments[0]);
  const int opfer = arguments[2].toInt();
  if (opfer == Server)
    SeeStationsOf(arguments[1]); // where there is none
  const auto form = OpenWindow(opfer == Server ? "TTolvaZielChipReaderServerForm" : "TTolvaZielChipsLesenForm");
  if (opfer == Client || opfer == Server)
    SetNetzwerk(qobject_cast<TTolvaZielChipsLesenForm *>(form), arguments[3].toInt(), "geheim");
  puts(qPrintable(WKDaten->GetAktLogVerz() + ';' + WKDaten->GetLogsFolder()));
  fflush(stdout);
  RunUntil([] { return false; }, 120'000);
  return 1;
});

class AbsturzTest : public NetzwerkTest, public testing::WithParamInterface<TOpfer>
{
protected:
  static constexpr int Rounds = 5, PerRound = 12;

  // Cards go through until the blow falls, somewhere on the road of one of them.
  void Round(int round, TTolvaZielChipsLesenForm *client)
  {
    const QString event = WKDaten->aktWKVerz, here = QDir::cleanPath(event), away = here + ".away";
    const auto process = TProcessStep::Start(
        "Chips lesen", {event, Folder("Other"), QString::number(GetParam()), QString::number(Port)});
    ASSERT_TRUE(RunUntil([&] { return process->canReadLine(); }, 60'000));
    LogFolders = QString::fromUtf8(process->readLine()).trimmed().split(';');
    QTimer blow;
    blow.setSingleShot(true);
    blow.setTimerType(Qt::PreciseTimer);
    bool hasFallen = false;
    QObject::connect(&blow, &QTimer::timeout, [&] {
      hasFallen = true;
      GetParam() == Ordner ? void(QDir().rename(here, away)) : process->kill();
    });
    if (client && client->btn_NotfallEnde->isVisible())
      client->btn_NotfallEnde->click();
    const bool goesOn = GetParam() == Server || GetParam() == Ordner;
    QElapsedTimer last;
    for (int i = 1; i <= PerRound && (goesOn || !hasFallen); ++i) {
      const int idNr = round * PerRound + i;
      if (i == 4)
        blow.start(QRandomGenerator::global()->bounded(int(last.elapsed()) * 2 + 1));
      last.start();
      Station->Insert(Lauf(8000000 + idNr, {31, 32}));
      ASSERT_TRUE(RunUntil([&] { return Station->IsAcknowledged() || process->state() == QProcess::NotRunning; }));
      if (goesOn ? RunUntil([this] { return Station->IsAcknowledged(); }) : Station->IsAcknowledged())
        Acknowledged += idNr;
      else
        EXPECT_FALSE(goesOn);
      Station->Remove();
    }
    blow.stop();
    process->kill();
    process->waitForFinished(-1);
    QDir().rename(away, here);
  }

  void ReadLogsBack()
  {
    const auto form = OpenWindow<TTolvaZielLogDateienForm>();
    // Only the emergency logs: what was acknowledged must not depend on the read-out log.
    for (const QString &folder : {LogFolders[1], WKDaten->GetLogsFolder()}) {
      if (!TableExists(folder, "ChipLog1_EM"))
        continue;
      form->Log.OpenDatei(JoinPath(folder, "ChipLog1_EM.DAT"));
      if (!form->spAuswahl->SelectedKeys().isEmpty())
        Nachlesen(form);
    }
    CloseWindow(form);
  }

  QList<int> Acknowledged;
  QStringList LogFolders;
};

TEST_P(AbsturzTest, EveryAcknowledgedCardIsThereOnce)
{
  for (int nr = 1; nr <= Rounds * PerRound; ++nr)
    Laeufer("Anna Berger" + QString::number(nr), nr, 8000000 + nr);
  if (GetParam() == Client)
    OpenServer();
  TTolvaZielChipsLesenForm *client = GetParam() == Server ? OpenClient("geheim") : nullptr;
  for (int round = 0; round < Rounds && !HasFatalFailure(); ++round) {
    if (!client) {
      Station.reset();
      Station.emplace();
    }
    Round(round, client);
  }
  ASSERT_GE(Acknowledged.size(), Rounds * 3);
  ReadLogsBack();
  for (const int idNr : std::as_const(Acknowledged))
    EXPECT_EQ(Punkte(idNr), 3) << idNr;

  const auto form = OpenWindow<TTolvaZielLogDateienForm>();
  form->Log.OpenDatei(JoinPath(LogFolders[0], "ChipLog1.DAT"));
  Nachlesen(form);
  EXPECT_EQ(Anzahl("Teiln"), Rounds * PerRound); // no card came twice, as a reserve entry
  const QString vorher = Stand();
  Nachlesen(form);
  CloseWindow(form);
  ReadLogsBack();
  EXPECT_EQ(Stand(), vorher);
}

INSTANTIATE_TEST_SUITE_P(Opfer, AbsturzTest, testing::Values(Fenster, Client, Server, Ordner));

} // namespace
