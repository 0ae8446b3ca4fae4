#pragma once
// Single punches for the live results of OResults: one request at a time and in the order in which they came, over one
// connection that stays open. What the network has kept from the service goes again until it has an answer.
//
//     LiveStempel.OnGesendet = [this](const TOnlineStempelRec &rec, const QString &fehler) { ... };
//     LiveStempel.Add(rec, SSMMSS);

#include "chipdrivers/OnlineStempel.h"
#include "online/WebWK.h"
#include "platform/net/Transfer.h"

#include <QTimer>

// What the service gets. A punch knows only the time of the day: it is of the day that brings it nearest to now.
QString StempelJson(const QString &key, const TOnlineStempelRec &rec, TWKZeitFormat format, const QDateTime &jetzt);

class TLiveStempel : public QObject
{
public:
  TLiveStempel();
  // No text: it has arrived. One that waits for a connection is told twice.
  std::function<void(const TOnlineStempelRec &rec, const QString &fehler)> OnGesendet;

  void Add(const TOnlineStempelRec &rec, TWKZeitFormat format);
  bool IstFertig() const { return FWartende.isEmpty() && !FSendet; }

private:
  struct TWartender {
    TOnlineStempelRec Rec;
    TWKZeitFormat Format;
    bool IstGemeldet = false; // that there is no connection
  };
  void SendeAlle();
  QString Sende(const TWartender &stempel, bool &ohneVerbindung); // why it has not arrived

  const TWebWK FWK; // its folder may be away while punches come
  QList<TWartender> FWartende;
  bool FSendet = false;
  QTimer FNochmals;
  const std::shared_ptr<TTransfer> FVerbindung;
};
