#pragma once
// Single punches for the live results of OResults: one request at a time and in the order in which they came, over one
// connection that stays open. They go in the background; what the network has kept from the service goes again until it
// has an answer, or the window closes.
//
//     LiveStempel.OnGesendet = [this](const TOnlineStempelRec &rec, const QString &fehler) { ... };
//     LiveStempel.Add(rec, SSMMSS);

#include "chipdrivers/OnlineStempel.h"
#include "online/WebWK.h"
#include "platform/net/Transfer.h"

#include <QTimer>
#include <future>

// What the service gets. A punch knows only the time of the day: it is of the day that brings it nearest to now.
QString StempelJson(const QString &key, const TOnlineStempelRec &rec, TWKZeitFormat format, const QDateTime &jetzt);

class TLiveStempel : public QObject
{
public:
  TLiveStempel();
  ~TLiveStempel() override { FAbbruch = true; }
  // No text: it has arrived. One that waits for a connection is told twice.
  std::function<void(const TOnlineStempelRec &rec, const QString &fehler)> OnGesendet;

  void Add(const TOnlineStempelRec &rec, TWKZeitFormat format);
  qsizetype Wartende() const { return FWartende.size(); }
  bool IstFertig() const { return FWartende.isEmpty() && !FSendet; }

private:
  struct TWartender {
    TOnlineStempelRec Rec;
    TWKZeitFormat Format;
    bool IstGemeldet = false; // that there is no connection
  };
  void Weiter();
  void Sende();
  void Gesendet(const QString &fehler, bool ohneVerbindung = false);

  const TWebWK FWK; // its folder may be away while punches come
  QList<TWartender> FWartende;
  bool FSendet = false;
  QTimer FNochmals;
  TTransfer FVerbindung;
  std::atomic<bool> FAbbruch = false;
  std::future<void> FSendung; // the last member: its end is awaited before the others go
};
