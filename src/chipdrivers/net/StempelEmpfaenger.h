#pragma once
// Takes punches from other programs, on the main thread and in their order. Whole records are handed on, however their
// bytes came. What cannot be stored waits here and is offered again.

#include "chipdrivers/OnlineStempel.h"
#include "chipdrivers/net/Verbindungen.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <map>

// What the server answers to a record of the enciphered link, given before its cipher.
QByteArray StempelAntwort(QByteArray bytes, const QString &password);

class TStempelEmpfaenger : public QTcpServer
{
public:
  explicit TStempelEmpfaenger(TStempelArt art);
  ~TStempelEmpfaenger() override;

  // Stores them in their order and tells how many are done, from the first one on; the others come again. It is asked
  // for at most 100 at a time, which belong into one TBatch. Lets no events run.
  std::function<qsizetype(const QList<TOnlineStempelRec> &stempel)> OnStempel;
  std::function<void(const QString &text, bool isError)> OnLine;

  QString Start(int port, const QString &password = {}); // what went wrong; empty = nothing
  void Stop();

protected:
  void incomingConnection(qintptr descriptor) override;

private:
  bool Receive(QTcpSocket &socket, qsizetype most); // false: it has ended
  bool Take(QTcpSocket &socket, const QByteArray &bytes);
  void Answer(QTcpSocket *socket, const QByteArray &bytes);
  void End(QTcpSocket &socket, const QString &reason);
  void Store();
  void Line(const QTcpSocket &socket, const QString &text, bool isError);

  struct TPosten {
    QPointer<QTcpSocket> Von;
    QByteArray Bytes; // after the cipher
  };
  const TStempelArt FArt;
  QString FPasswort;
  TFremdeVerbindungen FFremde;
  QSet<QTcpSocket *> FBekannte;
  QList<TPosten> FWaiting;
  QTimer FNext;                  // when more of them are stored
  QHash<QString, QString> FTold; // by address: who is refused comes again every few seconds
};

// For a receiver without a table of punches by runner: on the plain link the last ones come again after a break.
class TStempelGedaechtnis
{
public:
  explicit TStempelGedaechtnis(bool hasKorrekturen = true) // of start and finish times
      : FHasKorrekturen(hasKorrekturen)
  {
  }
  bool Merken(const TOnlineStempelRec &rec); // false: it has come before

private:
  using TStelle = std::tuple<int, int, int>; // operation, code, card
  const bool FHasKorrekturen;
  std::map<TStelle, QList<int>> FZeiten;
};
