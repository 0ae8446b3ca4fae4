#include "chipreading/net/ReaderClient.h"

namespace {
constexpr int AnswerMs = 3000;
}

TReaderClient::TReaderClient(const QString &server, int port, const QString &password, bool isEmit)
    : FServer(server),
      FPort(port),
      FKey(ReaderKey(password)),
      FIsEmit(isEmit)
{
  FPatience.setSingleShot(true);
  FPatience.setInterval(AnswerMs);
  Connect(&FPatience, &QTimer::timeout, this, [this] {
    if (FSocket)
      FSocket->End(MLTranslate("Keine Antwort"));
  });
}

TReaderClient::~TReaderClient()
{
  if (FSocket)
    FSocket->disconnect(FSocket);
}

void TReaderClient::Open()
{
  if (FSocket)
    return;
  FSocket = new TReaderSocket(this, FKey, FIsEmit); // owned by the client until it ends
  FSocket->OnHello = [this] {
    OnLine("Server " + FServer + ": " + MLTranslate("Verbunden"), false);
    FWaiting.isEmpty() ? FPatience.stop() : FPatience.start();
    for (const quint32 serial : FWaiting.keys())
      if (FSocket)
        FSocket->Send(TReaderKarte{serial, FWaiting.value(serial)});
    if (OnConnected)
      OnConnected();
  };
  FSocket->OnMessage = [this](const TReaderMessage &message) { Handle(message); };
  FSocket->OnEnd = [this](const QString &reason) { Ended(reason); };
  FPatience.start();
  FSocket->connectToHostEncrypted(FServer, quint16(FPort));
}

void TReaderClient::Send(const TKarte &karte)
{
  FWaiting.insert(++FSerial, karte);
  if (!FPatience.isActive())
    FPatience.start();
  if (!IsConnected())
    return Open();
  FSocket->GreetAgain();
  FSocket->Send(TReaderKarte{FSerial, karte});
}

void TReaderClient::Close()
{
  if (FSocket)
    FSocket->End({});
}

void TReaderClient::Handle(const TReaderMessage &message)
{
  const auto *antwort = std::get_if<TReaderAntwort>(&message);
  if (!antwort || !FWaiting.contains(antwort->Serial))
    return FSocket->End(MLTranslate("Ungueltige Daten empfangen"));
  const TKarte karte = FWaiting.take(antwort->Serial);
  FWaiting.isEmpty() ? FPatience.stop() : FPatience.start(); // a server that works off many cards is alive
  TChipAnzeige anzeige = antwort->Anzeige;
  anzeige.ChipNr = karte.ChipNr();
  if (antwort->IsStored)
    OnStored(karte, anzeige);
  else
    OnFailed(karte, MLTranslate("Der Server kann nicht speichern"));
}

void TReaderClient::Ended(const QString &reason)
{
  const QString text = "Server " + FServer + ": " + (reason.isEmpty() ? MLTranslate("Verbindung beendet") : reason);
  FSocket = nullptr;
  FPatience.stop();
  OnLine(text, !reason.isEmpty());
  for (const TKarte &karte : std::exchange(FWaiting, {}))
    OnFailed(karte, text);
}
