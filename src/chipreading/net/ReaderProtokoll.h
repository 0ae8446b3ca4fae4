#pragma once
// What a reading computer and the server at the finish say to each other, over TLS with a key that both derive from the
// organiser's password. A message is its length in four bytes, the sender's name, "#", the number of its function, "#",
// and its values; numbers have the high byte first.
//
//     1 hello   version and clock, chip system; the first message of both sides, and again when a clock was set
//     2, 3      a SportIdent or an emit card: serial number, time of reading, the card
//     4 answer  serial number, stored or refused, the texts of the line

#include "chipreading/ChipAnzeige.h"
#include "chipreading/Karte.h"

#include <QSslSocket>

inline constexpr int ReaderPort = 10001;

struct TReaderHello {
  QString Version = "CR121AB";
  bool IsEmit = false;
  QDateTime Uhr = QDateTime::currentDateTime(); // of the sender
};
struct TReaderKarte {
  quint32 Serial = 0;
  TKarte Karte;
};
struct TReaderAntwort {
  quint32 Serial = 0;
  bool IsStored = false;
  TChipAnzeige Anzeige;
};
using TReaderMessage = std::variant<TReaderHello, TReaderKarte, TReaderAntwort>;

QByteArray EncodeReaderMessage(const TReaderMessage &message);                    // with its length
std::optional<TReaderMessage> DecodeReaderMessage(const QByteArray &afterLength); // none: a value is out of range

QByteArray ReaderKey(const QString &password);

// One connection, at either end. It greets, checks the greeting and hands on what follows.
class TReaderSocket : public QSslSocket
{
public:
  TReaderSocket(QObject *owner, const QByteArray &key, bool isEmit);

  std::function<void()> OnHello;
  std::function<void(const TReaderMessage &message)> OnMessage;
  std::function<void(const QString &reason)> OnEnd; // once; no reason when the other side has left in good order

  void Send(const TReaderMessage &message);
  void GreetAgain();               // when the clock of this computer was set meanwhile
  void End(const QString &reason); // the socket deletes itself
  bool IsGreeted() const { return FIsGreeted; }
  qint64 Vorsprung() const; // of the clock of this computer, in milliseconds

private:
  void Greet();
  void Receive();
  bool ReceiveOne(); // false when no whole message has come
  void Failed(SocketError error);

  const bool FIsEmit;
  qint64 FEigeneUhr = 0, FFremdeUhr = 0; // as they were told, see UhrSeitStart
  bool FIsGreeted = false, FHasEnded = false, FIsReceiving = false;
  std::optional<QString> FFailure; // ends it when all that came before has been worked off
};
