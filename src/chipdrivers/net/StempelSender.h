#pragma once
// Sends punches to another program, in their order. What its owner must not lose stands in a table of his: the sender
// tells him by OnSent what has arrived, and by OnFailed what has not. It tries to connect again by itself; OnOpen is
// the moment to send all that still waits in the table.
//
//     sender.OnOpen = [this] { ForEachUnsent([this](int idNr, const TOnlineStempelRec &rec) { sender.Send(idNr, rec);
//     }); }; sender.OnSent = [this](const QList<int> &idNrs) { SetTransOK(idNrs); };
//
// On the enciphered link each record is answered when it is stored. On the plain one nothing comes back: there a record
// counts as sent when its bytes have arrived and the connection has stood for 10 s since.

#include "chipdrivers/OnlineStempel.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QTcpSocket>
#include <QTimer>

struct TStempelZiel {
  QString Host; // empty = none: nothing is sent
  int Port = StempelPort;
  QString Passwort;
  bool operator==(const TStempelZiel &) const = default;
};

class TStempelSender : public QObject
{
public:
  // What was sent last may be lost with a receiver that is killed, although his computer has acknowledged it.
  static inline int SafeMs = 10'000; // on the plain link; tests wait for less

  enum TStatus { Verbunden, Unterbrochen, NichtGefunden, Abgewiesen };

  explicit TStempelSender(TStempelArt art);
  ~TStempelSender() override;

  std::function<void()> OnOpen;
  // Numbers as given to Send. Of a record that was sent again with other content, only the last one is told.
  std::function<void(const QList<int> &idNrs)> OnSent, OnFailed;
  std::function<void(TStatus status)> OnStatus;

  void SetZiel(const TStempelZiel &ziel); // holds from now on; a connection to another one ends
  const TStempelZiel &Ziel() const { return FZiel; }
  void Open();                                       // a punch does it too
  void Send(int idNr, const TOnlineStempelRec &rec); // one that is on its way already is not sent twice
  void Close();                                      // until the next punch; what waits fails
  bool IsOpen() const { return FIsOpen; }
  bool IsWaiting() const { return !FWaiting.isEmpty(); }
  int Angekommen() const; // of those that wait: their bytes have arrived, and only the time has not passed yet

private:
  struct TPosten {
    int IdNr;
    quint64 Serial;
    QByteArray Bytes;         // before the cipher
    qint64 End = 0;           // of its bytes in the connection
    qint64 ArrivedAfter = -1; // milliseconds after the connection was made
  };

  void Connected();
  void Write(TPosten &posten);
  void Greet(); // its answer tells that the other side is ours and has the same password
  void ReceiveAnswers();
  void CheckArrived();
  void Finish(qsizetype count); // the first ones have arrived
  void Failed();
  void End(TStatus status);

  const TStempelArt FArt;
  TStempelZiel FZiel;
  QPointer<QTcpSocket> FSocket;
  bool FIsOpen = false;
  QList<TPosten> FWaiting;                            // in their order; written when the connection stands
  QHash<int, std::pair<quint64, QByteArray>> FLatest; // what was last sent under a number
  QHash<int, int> FLostConnections;                   // of those that had arrived on the plain link
  quint64 FSerial = 0;
  qint64 FWritten = 0, FUnacknowledged = 0;
  QElapsedTimer FConnected;
  QTimer FPatience, FRetry, FWatch;
};
