#include "chipreading/net/ReaderServer.h"

namespace {
constexpr int GreetingMs = 10'000;

bool HatAndereUhr(const TReaderSocket &client)
{
  constexpr int UngenauMs = 2000;
  return qAbs(client.Vorsprung()) > UngenauMs;
}
} // namespace

QString TReaderServer::Start(int port, const QString &password, bool isEmit)
{
  Stop();
  if (password.isEmpty())
    return MLTranslate("Ohne Passwort startet der Server nicht");
  FKey = ReaderKey(password);
  FIsEmit = isEmit;
  return listen(QHostAddress::Any, quint16(port)) ? QString() : errorString();
}

void TReaderServer::Stop()
{
  close();
  for (QSslSocket *socket : findChildren<QSslSocket *>())
    DropSocket(socket);
}

void TReaderServer::incomingConnection(qintptr descriptor)
{
  auto *socket = new TReaderSocket(this, FKey, FIsEmit); // owned by the server until it ends
  FFremde.Add(socket);
  socket->setSocketDescriptor(descriptor);
  const QString client = "Client " + PeerText(*socket) + ": ";
  socket->OnHello = [this, client, socket] {
    FFremde.Remove(socket);
    OnLine(client + MLTranslate("Verbunden"), false);
    if (FIsEmit && HatAndereUhr(*socket))
      OnLine(client +
                 MLTranslate("Seine Uhr zeigt %1. Was ein 250-Leser dort liest, bekommt die Zeit dieses Computers")
                     .arg(QDateTime::currentDateTime().addMSecs(-socket->Vorsprung()).toString("dd.MM.yyyy HH:mm:ss")),
             true);
  };
  socket->OnMessage = [this, socket](const TReaderMessage &message) { Handle(*socket, message); };
  socket->OnEnd = [this, client](const QString &reason) {
    OnLine(client + (reason.isEmpty() ? MLTranslate("Verbindung beendet") : reason), !reason.isEmpty());
  };
  QTimer::singleShot(GreetingMs, socket, Guarded([socket] {
                       if (!socket->IsGreeted())
                         socket->End(MLTranslate("Keine Antwort"));
                     }));
  socket->startServerEncryption();
}

void TReaderServer::Handle(TReaderSocket &socket, const TReaderMessage &message)
{
  const auto *karte = std::get_if<TReaderKarte>(&message);
  if (!karte || bool(karte->Karte.Card.Emit()) != FIsEmit)
    return socket.End(MLTranslate("Ungueltige Daten empfangen"));
  TKarte gelesen = karte->Karte;
  if (FIsEmit && !gelesen.HatGeraeteZeit() && HatAndereUhr(socket))
    gelesen.LeseZeit = gelesen.LeseZeit.addMSecs(socket.Vorsprung());
  TReaderAntwort antwort = OnKarte(gelesen);
  antwort.Serial = karte->Serial;
  socket.Send(antwort);
}
