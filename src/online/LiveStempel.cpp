#include "online/LiveStempel.h"

#include "foundation/exchange/IOFXml.h"
#include "online/WebAbfrage.h"
#include "platform/windows/Abort.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QScopedValueRollback>

static constexpr int NochmalsMs = 2000;

static QDateTime ZeitpunktOf(const TWKZeit &zeit, const QDateTime &jetzt)
{
  constexpr int halberTag = 12 * 3600;
  const QDateTime heute = QDateTime(jetzt.date(), QTime(0, 0), Qt::UTC).addMSecs(zeit.Wert * 10LL);
  const qint64 spaeter = QDateTime(jetzt.date(), jetzt.time(), Qt::UTC).secsTo(heute);
  return heute.addDays(spaeter > halberTag ? -1 : spaeter < -halberTag ? 1 : 0);
}

QString StempelJson(const QString &key, const TOnlineStempelRec &rec, TWKZeitFormat format, const QDateTime &jetzt)
{
  constexpr int zeitGeber = 255, ziel = 9;
  TWKZeit zeit(rec.CodeZeit, format);
  zeit.RoundTime();
  const QString keyText = QJsonDocument(QJsonArray{key}).toJson(QJsonDocument::Compact); // with its brackets
  return QString(R"({"api_key":%5,"records":[{"code":%1,"card":%2,"time":"%3","punch_type":%4}]})")
      .arg(rec.CodeNr)
      .arg(rec.ChipNr)
      .arg(DateTimeToXML(ZeitpunktOf(zeit, jetzt)))
      .arg(rec.opTyp == zeitGeber ? ziel : rec.opTyp)
      .arg(keyText.sliced(1).chopped(1)); // the last one, since it may contain "%1"
}

TLiveStempel::TLiveStempel()
    : FWK(ReadWebWK(GetWebDienst(TDienst::OResults))),
      FVerbindung(std::make_shared<TTransfer>())
{
  FNochmals.setSingleShot(true);
  Connect(&FNochmals, &QTimer::timeout, this, [this] { SendeAlle(); });
}

void TLiveStempel::Add(const TOnlineStempelRec &rec, TWKZeitFormat format)
{
  FWartende += {rec, format};
  if (!FSendet)
    QMetaObject::invokeMethod(
        this, [this] { SendeAlle(); }, Qt::QueuedConnection);
}

// More may come while a request waits, and the window may close.
void TLiveStempel::SendeAlle()
{
  if (FSendet)
    return;
  const QPointer<TLiveStempel> lebt(this);
  const std::shared_ptr<TTransfer> verbindung = FVerbindung;
  FSendet = true;
  for (bool ohneVerbindung = false; lebt && !FWartende.isEmpty() && !ohneVerbindung;) {
    const TWartender stempel = FWartende.first();
    const QString fehler = Sende(stempel, ohneVerbindung);
    if (!lebt)
      return;
    if (ohneVerbindung) {
      FWartende.first().IstGemeldet = true;
      FNochmals.start(NochmalsMs);
    } else
      FWartende.removeFirst();
    if (!ohneVerbindung || !stempel.IstGemeldet)
      RunGuarded([&] { OnGesendet(stempel.Rec, fehler); }); // the others go all the same
  }
  if (lebt)
    FSendet = false;
}

QString TLiveStempel::Sende(const TWartender &stempel, bool &ohneVerbindung)
{
  if (stempel.Rec.CodeZeit >= ZeitMarken)
    return MLTranslate("Der Stempel hat keine Zeit.");
  return TWebAbfrage(nullptr, GetWebDienst(TDienst::OResults), FWK)
      .PostStempel(StempelJson(FWK.Key, stempel.Rec, stempel.Format, QDateTime::currentDateTime()), *FVerbindung,
                   ohneVerbindung);
}
