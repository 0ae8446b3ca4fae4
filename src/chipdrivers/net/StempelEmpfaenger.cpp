/*
 * Receives punch records over TCP and hands them to OnStempel in the order in which they came.
 * Receive cuts each connection's bytes into records, Take checks them and puts them into the one
 * queue FWaiting, and Store offers the queue's head in batches. What OnStempel reports as done
 * leaves the queue and, on the enciphered link, is answered, so an answer means that the punch is
 * stored. TStempelGedaechtnis stands apart and recognises repeated punches.
 */
#include "chipdrivers/net/StempelEmpfaenger.h"

#include "foundation/text/Allgemein.h"
#include "foundation/text/MLTranslate.h"
#include "platform/windows/Abort.h"

namespace {
constexpr int RecordMs = 30'000; // a mobile connection may stop in the middle of one
constexpr int StoreAgainMs = 2000;
constexpr qsizetype AtOnce = 100, MostWaiting = 5000;
constexpr int OpTypAt = 21;
constexpr char Answered = char(0x80);
} // namespace

QByteArray StempelAntwort(QByteArray bytes, const QString &password)
{
  // Flips the top bit of the operation byte, so 0x03 becomes 0x83. The bytes must be deciphered
  // and longer than OpTypAt. TStempelSender builds the same answer to compare with.
  bytes[OpTypAt] = char(bytes[OpTypAt] ^ Answered);
  EncodeStempelBytes(bytes, password);
  return bytes;
}

TStempelEmpfaenger::TStempelEmpfaenger(TStempelArt art)
    : FArt(art)
{
  FNext.setSingleShot(true);
  Connect(&FNext, &QTimer::timeout, this, [this] { Store(); });
}

TStempelEmpfaenger::~TStempelEmpfaenger()
{
  // With the queue empty, Stop does not call OnStempel, whose owner may already be partly
  // destroyed.
  FWaiting.clear();
  Stop();
}

QString TStempelEmpfaenger::Start(int port, const QString &password)
{
  Stop();
  FPasswort = password;
  return listen(QHostAddress::Any, quint16(port)) ? QString() : errorString();
}

void TStempelEmpfaenger::Stop()
{
  // New connections are shut out first, then the old ones dropped, so nothing joins the queue
  // while it is worked off.
  close();
  for (QTcpSocket *socket : findChildren<QTcpSocket *>(Qt::FindDirectChildrenOnly)) {
    socket->flush(); // the last answers
    DropSocket(socket);
  }
  FBekannte.clear();
  FTold.clear();
  // Repeats while the queue shrinks: 250 waiting records go down to 150, 50 and 0. When OnStempel
  // takes nothing, the loop ends and the rest is discarded.
  for (qsizetype before = 0; FWaiting.size() != before;) { // on the plain link they do not come again
    before = FWaiting.size();
    Store();
  }
  FNext.stop();
  FWaiting.clear();
}

void TStempelEmpfaenger::incomingConnection(qintptr descriptor)
{
  auto *socket = new QTcpSocket(this); // owned by the server until it ends
  FFremde.Add(socket);
  socket->setSocketDescriptor(descriptor);
  socket->setSocketOption(QTcpSocket::LowDelayOption, 1);
  socket->setSocketOption(QTcpSocket::KeepAliveOption, 1);
  // A full buffer makes TCP hold the sender back, so a receiver that cannot store does not grow
  // without limit.
  socket->setReadBufferSize(MostWaiting * OnlineStempelRecSize);
  auto *patience = new QTimer(socket); // for the rest of a record
  patience->setSingleShot(true);
  patience->setInterval(RecordMs);
  Connect(patience, &QTimer::timeout, this, [this, socket] { End(*socket, MLTranslate("Fehler beim Empfangen")); });
  Connect(socket, &QTcpSocket::readyRead, this, [this, socket] { Receive(*socket, MostWaiting); });
  // The socket is about to go and can keep nothing back, so the limit of the queue is lifted here.
  // Bytes left over are a broken record.
  Connect(socket, &QTcpSocket::disconnected, this, [this, socket] {
    if (Receive(*socket, std::numeric_limits<qsizetype>::max()))
      End(*socket, socket->bytesAvailable() > 0 ? MLTranslate("Fehler beim Empfangen") : QString());
  });
}

// When thousands wait for a disk, the rest stays in the connections.
bool TStempelEmpfaenger::Receive(QTcpSocket &socket, qsizetype most)
{
  while (socket.bytesAvailable() >= OnlineStempelRecSize && FWaiting.size() < most)
    if (!Take(socket, socket.read(OnlineStempelRecSize)))
      return false;
  auto *patience = socket.findChild<QTimer *>();
  // The timer is not restarted by further bytes, so a record has 30 seconds in all from its first
  // piece. Whole records left behind by a full queue do not count as late.
  if (!IsInRange(int(socket.bytesAvailable()), 1, OnlineStempelRecSize - 1))
    patience->stop();
  else if (!patience->isActive())
    patience->start();
  // A running FNext means that Store will come anyway, perhaps after a failure; calling it here
  // would undo that pause.
  if (!FNext.isActive() && !FWaiting.isEmpty())
    Store();
  return true;
}

bool TStempelEmpfaenger::Take(QTcpSocket &socket, const QByteArray &bytes)
{
  QByteArray plain = bytes;
  if (FArt == TStempelArt::Chiffriert)
    DecodeStempelBytes(plain, FPasswort);
  const TOnlineStempelRec rec = TOnlineStempelRec::FromBytes(plain);
  if (!rec.IsValid(FArt)) {
    // If the undeciphered bytes form a valid plain record, the sender uses the wrong kind of link,
    // which is a better hint than a wrong password.
    const bool isPlain =
        FArt == TStempelArt::Chiffriert && TOnlineStempelRec::FromBytes(bytes).IsValid(TStempelArt::Offen);
    End(socket, isPlain                           ? MLTranslate("Dieser Absender gehoert zum Online-Monitor Client TCP")
                : FArt == TStempelArt::Chiffriert ? MLTranslate("Das Passwort stimmt nicht")
                                                  : MLTranslate("Ungueltige Daten empfangen"));
    return false;
  }
  if (!FBekannte.contains(&socket)) {
    FBekannte += &socket;
    FFremde.Remove(&socket);
    Line(socket, MLTranslate("Verbunden") + (rec.ClientName.isEmpty() ? QString() : " (" + rec.ClientName + ')'),
         false);
  }
  // Answered at once, past the queue. TStempelSender greets first on a connection or when nothing
  // else waits, so its answers still come in the expected order.
  if (FArt == TStempelArt::Chiffriert && rec.opTyp == opOhneChip) // a greeting
    Answer(&socket, plain);
  else
    FWaiting += {&socket, plain};
  return true;
}

void TStempelEmpfaenger::Answer(QTcpSocket *socket, const QByteArray &bytes)
{
  // The sender may have gone while its punch waited; the punch is stored all the same.
  if (FArt == TStempelArt::Chiffriert && socket)
    socket->write(StempelAntwort(bytes, FPasswort));
}

void TStempelEmpfaenger::Store()
{
  const QList<TPosten> posten = FWaiting.first(std::min(AtOnce, FWaiting.size()));
  QList<TOnlineStempelRec> stempel;
  for (const TPosten &one : posten)
    stempel += TOnlineStempelRec::FromBytes(one.Bytes);
  FNext.start(StoreAgainMs); // also when it ends by an exception
  // The result must lie between 0 and the size of the batch. If 30 of 100 are done, those 30 are
  // answered and the other 70 are offered again after two seconds.
  const qsizetype done = stempel.isEmpty() ? 0 : OnStempel(stempel);
  FWaiting.remove(0, done);
  for (const TPosten &one : posten.first(done))
    Answer(one.Von, one.Bytes);
  if (done < posten.size())
    return;
  FNext.stop();
  if (!FWaiting.isEmpty())
    return FNext.start(1); // other events get their turn
  // The sockets do not signal again for bytes they already hold, so connections that were held
  // back by a full queue are read from here.
  for (QTcpSocket *socket : findChildren<QTcpSocket *>(Qt::FindDirectChildrenOnly))
    if (socket->bytesAvailable() >= OnlineStempelRecSize)
      QTimer::singleShot(1, socket, Guarded([this, socket] { Receive(*socket, MostWaiting); }));
}

void TStempelEmpfaenger::End(QTcpSocket &socket, const QString &reason)
{
  // Cut off first, since abort() would otherwise call the disconnected handler and end the
  // connection twice. Deletion is put off because the call may come from the socket's own signal.
  socket.disconnect(this);
  socket.findChild<QTimer *>()->stop();
  if (!reason.isEmpty())
    Line(socket, reason, true);
  else if (FBekannte.contains(&socket))
    Line(socket, MLTranslate("Verbindung beendet"), false);
  FBekannte.remove(&socket);
  socket.abort();
  socket.deleteLater();
}

void TStempelEmpfaenger::Line(const QTcpSocket &socket, const QString &text, bool isError)
{
  const QString address = PeerText(socket);
  // An error is told once per address until another text comes between; other lines are told each
  // time.
  if (std::exchange(FTold[address], text) != text || !isError)
    OnLine("Client " + address + ": " + text, isError);
}

// A punch of a control is a fact. A start or finish time may be corrected, and corrected back: there the last one
// counts.
bool TStempelGedaechtnis::Merken(const TOnlineStempelRec &rec)
{
  QList<int> &zeiten = FZeiten[{rec.opTyp, rec.CodeNr, rec.ChipNr}];
  // With corrections, start times 10:00, 10:05 and 10:00 again are all new, and a further 10:00 is
  // not. At a control the second 10:00 would already be refused.
  if (FHasKorrekturen && (rec.opTyp == opStart || rec.opTyp == opFinish)) {
    if (!zeiten.isEmpty() && zeiten.last() == rec.CodeZeit)
      return false;
    zeiten.clear();
  } else if (zeiten.contains(rec.CodeZeit))
    return false;
  zeiten += rec.CodeZeit;
  return true;
}
