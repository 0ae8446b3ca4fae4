/*
 * Sends waiting punches to OResults in the background. Add puts a punch at the end of the queue
 * and has Sende called through the event loop; Sende builds the JSON of the first one and sends it
 * in another thread, whose result comes back to Gesendet as a queued call. FSendet bars a second
 * request until Gesendet is done. A punch that got an answer leaves the queue, while one without a
 * connection stays first until the timer calls Sende again.
 */
#include "online/LiveStempel.h"

#include "foundation/exchange/IOFXml.h"
#include "online/WebAbfrage.h"
#include "platform/windows/Abort.h"
#include "shell/transfer/VNHttp.h"

#include <QJsonArray>
#include <QJsonDocument>

static constexpr int NochmalsMs = 2000;

// Wert counts hundredths of a second. At 00:05 a punch of 23:58 would lie almost 24 hours ahead,
// more than half a day, so it goes to the day before; at 23:58 one of 00:05 goes to the next day.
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
  // The array gives the key its JSON quotes and escapes; cutting off the brackets leaves a
  // complete string literal.
  const QString keyText = QJsonDocument(QJsonArray{key}).toJson(QJsonDocument::Compact); // with its brackets
  return QString(R"({"api_key":%5,"records":[{"code":%1,"card":%2,"time":"%3","punch_type":%4}]})")
      .arg(rec.CodeNr)
      .arg(rec.ChipNr)
      .arg(DateTimeToXML(ZeitpunktOf(zeit, jetzt)))
      .arg(rec.opTyp == zeitGeber ? ziel : rec.opTyp)
      .arg(keyText.sliced(1).chopped(1)); // the last one, since it may contain "%1"
}

TLiveStempel::TLiveStempel()
    : FWK(ReadWebWK(GetWebDienst(TDienst::OResults)))
{
  FNochmals.setSingleShot(true);
  Connect(&FNochmals, &QTimer::timeout, this, [this] { Sende(); });
}

void TLiveStempel::Add(const TOnlineStempelRec &rec, TWKZeitFormat format)
{
  FWartende += {rec, format};
  Weiter();
}

// Queued, so that a failure known at once does not reach OnGesendet before Add has returned.
void TLiveStempel::Weiter()
{
  QMetaObject::invokeMethod(
      this, [this] { Sende(); }, Qt::QueuedConnection);
}

void TLiveStempel::Sende()
{
  if (FSendet || FWartende.isEmpty())
    return;
  FSendet = true;
  const TWartender &stempel = FWartende.first();
  const TWebAbfrage abfrage(nullptr, GetWebDienst(TDienst::OResults), FWK);
  // Both reasons are final: the punch leaves the queue and cannot hold up those behind it.
  const QString grund =
      stempel.Rec.CodeZeit >= ZeitMarken ? MLTranslate("Der Stempel hat keine Zeit.") : abfrage.OhneZugang();
  if (!grund.isEmpty())
    return Gesendet(grund);
  const QString json = StempelJson(FWK.Key, stempel.Rec, stempel.Format, QDateTime::currentDateTime());
  // The task works on copies of the query and the call, since the locals here are gone before it
  // ends. Assigning to FSendung waits for the task before it.
  FSendung = std::async(std::launch::async, [=, this, call = abfrage.StempelCall(json, FVerbindung)]() mutable {
    const int result = SendSilently(call, FAbbruch);
    QMetaObject::invokeMethod(
        this, [=, this] { Gesendet(abfrage.StempelFehler(result, call), result == hrFailed); }, Qt::QueuedConnection);
  });
}

// More may come while it is told, and the window may close.
void TLiveStempel::Gesendet(const QString &fehler, bool ohneVerbindung)
{
  const QPointer<TLiveStempel> lebt(this);
  // Copied before IstGemeldet is set, so the test below still sees whether an earlier try was
  // told. It also outlasts removeFirst.
  const TWartender stempel = FWartende.first();
  if (ohneVerbindung)
    FWartende.first().IstGemeldet = true;
  else
    FWartende.removeFirst();
  if (!ohneVerbindung || !stempel.IstGemeldet)
    RunGuarded([&] { OnGesendet(stempel.Rec, fehler); }); // the others go all the same
  if (!lebt)
    return;
  // Reset only after OnGesendet: if that runs an event loop, as a message box does, Sende returns
  // at once meanwhile.
  FSendet = false;
  if (ohneVerbindung)
    FNochmals.start(NochmalsMs);
  else
    Weiter();
}
