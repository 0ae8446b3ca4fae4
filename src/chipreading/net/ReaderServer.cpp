#include "chipreading/net/ReaderServer.h"

namespace {
constexpr int GreetingMs = 10'000, MostStrangers = 32;

// At once, and without a line.
void Drop(QSslSocket *socket)
{
  socket->disconnect(socket);
  const std::unique_ptr<QSslSocket> gone(socket);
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
    Drop(socket);
}

// Who has no password must not use up the files that the program may open: no card could be stored then.
void TReaderServer::MakeRoom()
{
  FStrangers.removeIf([](const QPointer<TReaderSocket> &socket) { return !socket || socket->IsGreeted(); });
  if (FStrangers.size() >= MostStrangers)
    Drop(FStrangers.takeFirst());
}

void TReaderServer::incomingConnection(qintptr descriptor)
{
  MakeRoom();
  auto *socket = new TReaderSocket(this, FKey, FIsEmit); // owned by the server until it ends
  FStrangers += socket;
  socket->setSocketDescriptor(descriptor);
  const QString client = "Client " + socket->peerAddress().toString().remove("::ffff:") + ": ";
  socket->OnHello = [this, client] { OnLine(client + MLTranslate("Verbunden"), false); };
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
  TReaderAntwort antwort = OnKarte(karte->Karte);
  antwort.Serial = karte->Serial;
  socket.Send(antwort);
}
