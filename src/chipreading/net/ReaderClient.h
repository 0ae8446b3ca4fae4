#pragma once
// Sends cards to the server at the finish. Each one comes back exactly once, by OnStored or by OnFailed.

#include "chipreading/net/ReaderProtokoll.h"

class TReaderClient : public QObject
{
public:
  TReaderClient(const QString &server, int port, const QString &password, bool isEmit);
  ~TReaderClient() override;

  std::function<void(const TKarte &karte, const TChipAnzeige &anzeige)> OnStored;
  std::function<void(const TKarte &karte, const QString &reason)> OnFailed; // refused, or no answer in time
  std::function<void(const QString &text, bool isError)> OnLine;
  std::function<void()> OnConnected;

  void Open(); // a card does it too, when the connection was lost
  void Send(const TKarte &karte);
  bool IsConnected() const { return FSocket && FSocket->IsGreeted(); }
  bool IsWaiting() const { return !FWaiting.isEmpty(); }
  void Close(); // the cards that wait for their answer fail

private:
  void Handle(const TReaderMessage &message);
  void Ended(const QString &reason);

  const QString FServer;
  const int FPort;
  const QByteArray FKey;
  const bool FIsEmit;
  QPointer<TReaderSocket> FSocket;
  QMap<quint32, TKarte> FWaiting; // by serial number
  quint32 FSerial = 0;
  QTimer FPatience;
};
