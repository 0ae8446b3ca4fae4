/*
 * Sends punches to a receiver over TCP and reports which ones got there. Send queues a record in
 * FWaiting and opens the connection when there is none; Connected writes what has gathered. On the
 * enciphered link ReceiveAnswers matches answers with the queue, on the plain one CheckArrived
 * watches what TCP has acknowledged, and both pass the finished head to Finish. End hands
 * unfinished punches back through OnFailed, so the owner must send them again.
 */
#include "chipdrivers/net/StempelSender.h"

#include "chipdrivers/net/StempelEmpfaenger.h"
#include "platform/windows/Abort.h"

#include <QHostInfo>
#include <linux/sockios.h>
#include <sys/ioctl.h>

namespace {
constexpr int PatienceMs = 10'000; // a mobile connection stops for seconds
constexpr int RetryMs = 2000, RefusedMs = 10'000, PingMs = 20'000, WatchMs = 200;
constexpr int MostLostConnections = 3; // some receivers may close each connection at once
// Marks greetings in the queue, so no punch may use -1 as its idNr.
constexpr int Gruss = -1;

QByteArray MitAbsender(TOnlineStempelRec rec)
{
  static const QString clientName = QHostInfo::localHostName();
  rec.ClientName = clientName;
  return rec.ToBytes();
}
} // namespace

TStempelSender::TStempelSender(TStempelArt art)
    : FArt(art)
{
  FPatience.setSingleShot(true);
  FRetry.setSingleShot(true);
  // One timer has two meanings: with an open connection and an empty queue it is time for a sign
  // of life, otherwise the other side has been silent too long.
  Connect(&FPatience, &QTimer::timeout, this, [this] { FWaiting.isEmpty() && FIsOpen ? Greet() : Failed(); });
  Connect(&FRetry, &QTimer::timeout, this, [this] { Open(); });
  Connect(&FWatch, &QTimer::timeout, this, [this] { CheckArrived(); });
}

TStempelSender::~TStempelSender()
{
  // The socket is deleted later, as a child; its signals must not reach a sender that is half
  // destroyed.
  if (FSocket)
    FSocket->disconnect();
}

void TStempelSender::SetZiel(const TStempelZiel &ziel)
{
  if (ziel == FZiel)
    return;
  // Closed before the target changes, so punches waiting for the old one are reported as failed
  // and not sent to the new one.
  Close();
  FZiel = ziel;
}

void TStempelSender::Open()
{
  FRetry.stop();
  if (FSocket || FZiel.Host.isEmpty())
    return;
  auto *socket = new QTcpSocket(this); // owned by the sender until it ends
  FSocket = socket;
  Connect(socket, &QTcpSocket::connected, this, [this] { Connected(); });
  Connect(socket, &QTcpSocket::readyRead, this, [this] { ReceiveAnswers(); });
  Connect(socket, &QTcpSocket::errorOccurred, this, [this] { Failed(); });
  FPatience.start(PatienceMs);
  FSocket->connectToHost(FZiel.Host, quint16(FZiel.Port));
}

void TStempelSender::Connected()
{
  FSocket->setSocketOption(QTcpSocket::LowDelayOption, 1);
  FSocket->setSocketOption(QTcpSocket::KeepAliveOption, 1);
  FConnected.start();
  FWritten = FUnacknowledged = 0;
  // The greeting goes to the front, so a wrong password shows at the first answer even when no
  // punch waits.
  if (FArt == TStempelArt::Chiffriert)
    FWaiting.prepend({Gruss, ++FSerial, MitAbsender(TOnlineStempelRec{{}, opOhneChip})});
  for (TPosten &posten : FWaiting)
    Write(posten);
  // Nobody answers on the plain link, so it counts as open at once. The enciphered one opens in
  // Finish, after the first right answer.
  if (FArt == TStempelArt::Offen) {
    FWatch.start(WatchMs);
    FPatience.stop();
    FIsOpen = true;
    OnStatus(Verbunden);
    OnOpen();
  }
}

void TStempelSender::Greet()
{
  FWaiting += {Gruss, ++FSerial, MitAbsender(TOnlineStempelRec{{}, opOhneChip})};
  Write(FWaiting.last());
  FPatience.start(PatienceMs);
}

void TStempelSender::Send(int idNr, const TOnlineStempelRec &rec)
{
  const QByteArray bytes = MitAbsender(rec);
  // The same content already under way is not sent twice. Changed content gets a new serial
  // number, which makes the older record under this idNr count no longer.
  if (FLatest.value(idNr).second == bytes)
    return;
  FLatest[idNr] = {++FSerial, bytes};
  FWaiting += {idNr, FSerial, bytes};
  if (!FSocket)
    return Open();
  // While the connection is being made the record just waits; Connected writes the whole queue.
  if (FSocket->state() != QTcpSocket::ConnectedState)
    return;
  // The timer was set for the pause between greetings and now has to watch for an answer.
  if (FWaiting.size() == 1)
    FPatience.start(PatienceMs);
  Write(FWaiting.last());
}

void TStempelSender::Write(TPosten &posten)
{
  QByteArray bytes = posten.Bytes;
  if (FArt == TStempelArt::Chiffriert)
    EncodeStempelBytes(bytes, FZiel.Passwort);
  FSocket->write(bytes);
  // Remembers the position in the byte stream at which this record ends; CheckArrived compares it
  // with what has been acknowledged.
  posten.End = FWritten += bytes.size();
}

// --- what has arrived

void TStempelSender::ReceiveAnswers()
{
  if (FArt == TStempelArt::Offen) {
    FSocket->readAll(); // nobody answers there
    return;
  }
  qsizetype count = 0;
  bool isRight = true;
  while (isRight && FSocket->bytesAvailable() >= OnlineStempelRecSize) {
    const QByteArray answer = FSocket->read(OnlineStempelRecSize);
    // Answers must come in the order of the queue and match byte for byte, so the number of right
    // ones is also the number of finished records.
    isRight = count < FWaiting.size() && answer == StempelAntwort(FWaiting[count].Bytes, FZiel.Passwort);
    count += isRight;
  }
  // Right answers are counted before a wrong one ends the connection. The callbacks in Finish may
  // close it too, hence the second look at FSocket.
  Finish(count);
  if (!isRight && FSocket)
    End(Abgewiesen);
}

// The plain link: what the other computer has acknowledged.
void TStempelSender::CheckArrived()
{
  int inSocket = 0;
  ioctl(int(FSocket->socketDescriptor()), SIOCOUTQ, &inSocket);
  // Unacknowledged bytes lie in Qt's buffer or in the kernel. With 300 written, 50 in the one and
  // 100 in the other, 150 have arrived: a record ending at 100 is through, one ending at 200 is
  // not.
  const qint64 unacknowledged = FSocket->bytesToWrite() + inSocket, arrived = FWritten - unacknowledged;
  if (unacknowledged == 0)
    FPatience.stop();
  else if (unacknowledged != FUnacknowledged || !FPatience.isActive())
    FPatience.start(PatienceMs);
  FUnacknowledged = unacknowledged;
  const qint64 now = FConnected.elapsed();
  qsizetype safe = 0;
  for (TPosten &posten : FWaiting) {
    if (posten.End > arrived)
      break;
    if (posten.ArrivedAfter < 0)
      posten.ArrivedAfter = now;
    // Acknowledged bytes may still be lost inside the receiver, so a record must have stayed
    // arrived for SafeMs on a living connection. Earlier records arrive no later than the next, so
    // the count is a prefix of the queue.
    safe += now - posten.ArrivedAfter >= SafeMs;
  }
  Finish(safe);
}

void TStempelSender::Finish(qsizetype count)
{
  if (count == 0)
    return;
  const QList<TPosten> done = FWaiting.first(count);
  FWaiting.remove(0, count);
  QList<int> idNrs;
  // If a punch went out with serial 3 and, changed, with serial 4, the end of 3 reports nothing
  // and the end of 4 reports the idNr.
  for (const TPosten &posten : done)
    if (posten.IdNr != Gruss && FLatest.value(posten.IdNr).first == posten.Serial) {
      idNrs += posten.IdNr;
      FLatest.remove(posten.IdNr);
      FLostConnections.remove(posten.IdNr);
    }
  if (FArt == TStempelArt::Chiffriert)
    FPatience.start(FWaiting.isEmpty() ? PingMs : PatienceMs); // a server that works off many punches is alive
  if (!idNrs.isEmpty())
    OnSent(idNrs);
  if (!FIsOpen && FSocket) {
    FIsOpen = true;
    OnStatus(Verbunden);
    OnOpen();
  }
}

int TStempelSender::Angekommen() const
{
  return int(std::ranges::count_if(FWaiting, [](const TPosten &posten) { return posten.ArrivedAfter >= 0; }));
}

// --- the end of a connection

void TStempelSender::Failed()
{
  // Answers that came just before the break are still used, or stored punches would be reported as
  // failed. This may already end the connection.
  ReceiveAnswers();
  if (FSocket)
    End(FIsOpen ? Unterbrochen : FSocket->error() == QTcpSocket::RemoteHostClosedError ? Abgewiesen : NichtGefunden);
}

void TStempelSender::Close()
{
  if (FSocket)
    End(Unterbrochen);
  FRetry.stop();
}

void TStempelSender::End(TStatus status)
{
  // Signals are cut first, because abort() could lead back into this method.
  FSocket->disconnect();
  FSocket->abort();
  FSocket->deleteLater();
  FSocket = nullptr;
  FIsOpen = false;
  FWritten = 0;
  FPatience.stop();
  FWatch.stop();
  QList<int> sent, failed;
  for (const TPosten &posten : std::exchange(FWaiting, {}))
    if (posten.IdNr != Gruss && FLatest.value(posten.IdNr).first == posten.Serial) {
      // Concerns the plain link, where alone ArrivedAfter is set. A punch that had arrived but was
      // not yet safe fails at the first two breaks and counts as sent at the third, so it does not
      // go round for ever.
      const bool isGone = posten.ArrivedAfter >= 0 && ++FLostConnections[posten.IdNr] >= MostLostConnections;
      (isGone ? sent : failed) += posten.IdNr;
    }
  // Without this, Send would take a repeated punch for one still under way and skip it.
  FLatest.clear();
  // Started before the callbacks, so that a Close or Send from one of them can still stop it.
  FRetry.start(status == Abgewiesen ? RefusedMs : RetryMs);
  OnStatus(status);
  if (!sent.isEmpty())
    OnSent(sent);
  if (!failed.isEmpty())
    OnFailed(failed);
}
