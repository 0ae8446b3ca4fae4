#pragma once
// Takes cards from the reading computers in the network, on the main thread.

#include "chipdrivers/net/Verbindungen.h"
#include "chipreading/net/ReaderProtokoll.h"

#include <QTcpServer>

class TReaderServer : public QTcpServer
{
public:
  ~TReaderServer() override { Stop(); }

  std::function<TReaderAntwort(const TKarte &karte)> OnKarte; // answers when the card is safe; lets no events run
  std::function<void(const QString &text, bool isError)> OnLine;

  QString Start(int port, const QString &password, bool isEmit); // what went wrong; empty = nothing
  void Stop();

protected:
  void incomingConnection(qintptr descriptor) override;

private:
  void Handle(TReaderSocket &socket, const TReaderMessage &message);

  TFremdeVerbindungen FFremde; // have not greeted yet
  QByteArray FKey;
  bool FIsEmit = false;
};
