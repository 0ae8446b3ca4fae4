/*
 * Asks three web services for radio punches, turns their answers into TOnlineStempelRec and keeps
 * the settings for this. Create picks the source: two services answer in lines of text and share
 * the reading in TZeilenQuelle, the third answers in JSON for one device at a time. Abfrage builds
 * the request from the progress so far, Lesen reads the answer and notes how far it went, and
 * Weiter makes that the new progress. So an answer that was read but not followed by Weiter is
 * asked for again. Keys go to the secrets, other settings to an ini file in the event's folder.
 */
#include "speaker/WebStempel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/files/Secrets.h"
#include "shell/transfer/WebHosts.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUrl>

namespace {
constexpr int MostGeraete = 30;
const char EventIdPlatz[] = "<#EventId>", DatumFormat[] = "yyyy-MM-dd", ZeitFormat[] = "H:mm:ss";

// The index is the number in TStempelDienst, so both must keep the same order. Emit has no LastId:
// its progress lies in memory for each device, and a new source begins at the start time again.
const TWebDienstInfo Dienste[WebDienste] = {
    {"ROC olresultat", "ROC_", "RocHost", "/getpunches.php", "CompetitionId", true, false, false},
    {"SportIdent Center", "SICenter_", "SICenterHost", "/api/rest/v1/public/events/<#EventId>/punches", "EventId", true,
     true, false},
    {"Emit Online Service", "Emit_", "EmitHost", "/v1/incidents/", nullptr, false, false, true},
};

QString CfgDatei()
{
  return JoinPath(WKDaten->aktWKVerz, "SpClientIP.ini");
}

// Lower case, so that a host typed in another way still finds its key. An empty url stands for the
// usual host of the service.
QString HostOf(int dienst, const QString &url)
{
  return (url.isEmpty() ? GetWebHost(Dienste[dienst].HostKey) : url).toLower();
}

// The event's folder may come from elsewhere, and names the host. So a key is known only together with the host for
// which it was typed; older versions did not say so and mean the usual one.
QString SecretOf(int dienst, int etappe, const QString &host = {})
{
  // Folder and host go in with one call of arg, so a "%4" in the folder's name stays as it is.
  // Without a host, trimmed takes away the blank at the end.
  return QString("%1%2 %3 %4").arg(Dienste[dienst].Prefix).arg(etappe).arg(WKDaten->aktWKVerz, host).trimmed();
}

QString ReadApiKey(int dienst, int etappe, const QString &host, const TIniFile &ini)
{
  const QString section = Dienste[dienst].Prefix + QString::number(etappe);
  QString key = ReadSecret(AppCfg->AppSettingsVerz, SecretOf(dienst, etappe, host));
  if (key.isEmpty() && host == HostOf(dienst, {}))
    key = ReadSecret(AppCfg->AppSettingsVerz, SecretOf(dienst, etappe));
  // A key in the ini file is given just to the host that its own section names. When stage 1 is
  // asked in place of another stage, that is the URL of stage 1, while host still comes from the
  // stage that is read.
  if (key.isEmpty() && host == HostOf(dienst, ini.ReadString(section, "URL")))
    key = ini.ReadString(section, "ApiKey");
  return key;
}

// Older files have the date as this computer shows dates.
QDate DateOf(const QString &text)
{
  const QDate date = QDate::fromString(text, DatumFormat);
  return date.isValid() ? date : QLocale().toDate(text, QLocale::ShortFormat);
}

QTime TimeOf(const QString &text)
{
  return QTime::fromString(text.trimmed(), ZeitFormat);
}

TOnlineStempelRec StempelOf(int codeNr, int chipNr, const QDateTime &zeit)
{
  // Qt counts Sunday as 7, so % 7 makes it 0. The division comes first to drop parts of a second:
  // 10:00:01.900 is 36001900 ms, then 36001 s, then 3600100 hundredths.
  return {{},
          opControl,
          quint16(codeNr),
          chipNr,
          zeit.date().dayOfWeek() % 7,
          zeit.time().msecsSinceStartOfDay() / 1000 * 100};
}

QString Escape(const QString &text)
{
  return QString::fromLatin1(QUrl::toPercentEncoding(text));
}

// One punch in each line, with a number that grows as the punches reach the service: a control may report late.
class TZeilenQuelle : public TWebQuelle
{
public:
  TZeilenQuelle(const TWebStempelCfg &cfg, int dienst, QChar trennung, bool hasTitel)
      : TWebQuelle(cfg),
        FDienst(dienst),
        FTrennung(trennung),
        FHasTitel(hasTitel)
  {
  }

  QList<TOnlineStempelRec> Lesen(int, const QString &antwort, QStringList &fehler) override
  {
    QList<TOnlineStempelRec> stempel;
    // Begins anew with each answer, so that Weiter after a login page or an empty answer leaves
    // LastId where it was.
    FLastId = Cfg.LastId;
    if (antwort.trimmed().startsWith('<')) { // the page on which a network wants a login
      fehler += MLTranslate("Ungueltige Daten empfangen");
      return {};
    }
    // The bool counts as 0 or 1 here: with a title the first line is left out.
    const QStringList lines = antwort.split('\n').mid(FHasTitel);
    for (const QString &line : lines) {
      if (line.trimmed().isEmpty())
        continue;
      int position = 1;
      const auto next = [&] { return GetCSVField(line.trimmed(), position, FTrennung, '"'); };
      const auto number = [&] { return TextToInt(next()); };
      // Each call takes the next field, so these must stand in the order of the columns, and the
      // time has to be read after them.
      const int id = number(), code = number(), chip = number();
      const QDateTime zeit = ZeitOf(next());
      if (id >= 0 && id <= Cfg.LastId)
        continue;
      const bool isRead = zeit.isValid() && IsInRange(code, 0, SHRT_MAX) && chip >= 0;
      // The address is compared, not the text, as an earlier line may read the same. If the answer
      // ends with a line break, the last piece is empty and was skipped above, so a faulty line
      // before it is reported.
      if (!isRead && &line == &lines.last())
        continue; // it has no end: the connection broke, and it comes again
      if (!zeit.isValid())
        fehler += MLTranslate("Zeitformat fehlerhaft") + ' ' + line.trimmed();
      else if (!isRead)
        fehler += MLTranslate("Ungueltige Daten empfangen") + ": " + line.trimmed();
      else if (!IsGewaehlt(zeit))
        continue; // perhaps on another day
      else
        stempel += StempelOf(code, chip, zeit);
      // A faulty line moves the number on too and is thus reported once. One outside the chosen
      // time does not: with LastId 10, a good 11, a faulty 12 and an unchosen 13 give 12, and 13
      // comes again until a later number is taken.
      FLastId = std::max(FLastId, id);
    }
    return stempel;
  }

  void Weiter(int) override { Cfg.LastId = FLastId; }

protected:
  // An invalid result tells Lesen that the field cannot be read.
  virtual QDateTime ZeitOf(const QString &feld) const = 0;

  THttpCall Call(const QString &path, const QString &query) const
  {
    const MLText name = Dienste[FDienst].Name;
    return {
        .UserAgent = name, .Servername = name, .Title = "Stempel herunterladen", .Host = Cfg.URL, .Path = path + query};
  }

private:
  const int FDienst;
  const QChar FTrennung;
  const bool FHasTitel;
  int FLastId = 0;
};

class TROCQuelle : public TZeilenQuelle
{
public:
  explicit TROCQuelle(const TWebStempelCfg &cfg)
      : TZeilenQuelle(cfg, wdROC, ';', false)
  {
  }

  THttpCall Abfrage(int) const override
  {
    QString query;
    for (const QString &parameter :
         {"unitId=" + QString::number(Cfg.WettkampfId), "lastId=" + QString::number(Cfg.LastId),
          "date=" + Cfg.Datum.toString(DatumFormat), "time=" + Cfg.Zeit.toString(ZeitFormat)})
      query = AddUrlParam(query, parameter);
    THttpCall call = Call(Cfg.Request, query);
    call.UseHttps = false;
    call.User = call.Key = " ";
    return call;
  }

private:
  QDateTime ZeitOf(const QString &feld) const override
  {
    const QDate datum = QDate::fromString(feld.section(' ', 0, 0), DatumFormat);
    const QTime zeit = TimeOf(feld.section(' ', 1));
    // Both must be tested: from a valid date and an invalid time QDateTime makes midnight, and a
    // damaged field would pass for a punch at 0:00:00.
    return datum.isValid() && zeit.isValid() ? QDateTime(datum, zeit) : QDateTime();
  }
};

class TSICenterQuelle : public TZeilenQuelle
{
public:
  explicit TSICenterQuelle(const TWebStempelCfg &cfg)
      : TZeilenQuelle(cfg, wdSICenter, ',', true)
  {
  }

  THttpCall Abfrage(int) const override
  {
    // Works on a copy, so that Cfg.Request keeps its placeholder for the next request and for the
    // settings.
    const QString path = QString(Cfg.Request).replace(EventIdPlatz, QString::number(Cfg.WettkampfId));
    THttpCall call = Call(path, AddUrlParam({}, "afterId=" + QString::number(Cfg.LastId)));
    call.Kind = hkSICenterPunches;
    call.Key = Cfg.ApiKey;
    return call;
  }

private:
  // Milliseconds of the clock on the wall.
  QDateTime ZeitOf(const QString &feld) const override
  {
    bool isNumber;
    const qint64 msecs = feld.toLongLong(&isNumber);
    if (!isNumber || msecs < 0)
      return {};
    // Read as UTC and put together again as local time, so the zone of this computer shifts
    // nothing: 36000000 ms give 10:00:00 everywhere, and compare rightly with Cfg.Beginn().
    const QDateTime utc = QDateTime::fromMSecsSinceEpoch(msecs, Qt::UTC);
    return {utc.date(), utc.time()};
  }
};

// Each device is asked from its latest incident on, so one that is silent holds back no other. That incident comes
// again.
class TEmitQuelle : public TWebQuelle
{
public:
  explicit TEmitQuelle(const TWebStempelCfg &cfg)
      : TWebQuelle(cfg)
  {
    for (const QString &id : cfg.Geraete)
      FGeraete += {id, cfg.Beginn(), cfg.Beginn(), {}, {}};
  }

  int AnzahlAbfragen() const override { return int(FGeraete.size()); }
  QString Geraet(int nr) const override { return FGeraete[nr].Id; }

  THttpCall Abfrage(int nr) const override
  {
    const QString name = "Emit online service";
    const TGeraet &geraet = FGeraete[nr];
    const QString ab = geraet.Bis.toString(QString(DatumFormat) + ' ' + ZeitFormat);
    return {.UserAgent = name,
            .Servername = name,
            .Title = "Stempel herunterladen",
            .Host = Cfg.URL,
            .Path = Cfg.Request + Escape(geraet.Id) + AddUrlParam({}, "MinDate=" + Escape(ab)),
            .User = " ",
            .Key = " "};
  }

  QList<TOnlineStempelRec> Lesen(int nr, const QString &antwort, QStringList &fehler) override
  {
    TGeraet &geraet = FGeraete[nr];
    // Numbers of an answer that Weiter did not confirm must go, or its punches would later count
    // as taken.
    geraet.Neue.clear();
    QList<TOnlineStempelRec> stempel;
    const QJsonValue incidents = QJsonDocument::fromJson(antwort.toUtf8()).object().value("Incidents");
    if (!incidents.isArray())
      fehler += MLTranslate("Ungueltige Daten empfangen") + " (" + geraet.Id + ')';
    for (const QJsonValue &incident : incidents.toArray()) {
      const int nummer = incident["incidentNumber"].toInt(-1);
      if (incident["messageType"].toString().compare("TagPassMessage", Qt::CaseInsensitive) != 0 ||
          geraet.Genommene.contains(nummer))
        continue;
      // The arrival decides whether the punch is chosen and gives the day; from the device comes
      // just the time of day. Fractions of a second are cut off, as TimeOf does not read them.
      const QString server = incident["serverTimeStamp"].toString(),
                    gestempelt = incident["incidentTimeStamp"].toString();
      const QDateTime angekommen(QDate::fromString(server.left(10), DatumFormat),
                                 TimeOf(server.section('T', 1).section('.', 0, 0).section('Z', 0, 0)));
      const QTime zeit = TimeOf(gestempelt.section('.', 0, 0).section('T', -1));
      if (!angekommen.isValid() || !zeit.isValid()) {
        fehler +=
            MLTranslate("Zeitformat fehlerhaft") + " (" + geraet.Id + ") " + (zeit.isValid() ? server : gestempelt);
      } else if (IsGewaehlt(angekommen)) {
        constexpr int Ungenau = 3600;                                    // of two clocks
        // Arrived at 0:05:00 and punched at 23:58:00 gives 85980 s, more than an hour, so it was
        // yesterday. A device whose clock is 20 minutes fast gives 1200 s and stays on the same
        // day.
        const bool isGestern = angekommen.time().secsTo(zeit) > Ungenau; // punched before midnight
        stempel += StempelOf(incident["postCode"].toInt(), incident["transponderNumber"].toInt(),
                             QDateTime(angekommen.date().addDays(isGestern ? -1 : 0), zeit));
        geraet.NeuBis = std::max(geraet.NeuBis, angekommen);
      }
      // Faulty and unchosen incidents are noted too, so that a fault is not reported again in each
      // turn.
      geraet.Neue += nummer;
    }
    return stempel;
  }

  void Weiter(int nr) override
  {
    TGeraet &geraet = FGeraete[nr];
    geraet.Bis = geraet.NeuBis;
    geraet.Genommene += geraet.Neue;
  }

private:
  struct TGeraet {
    QString Id;
    QDateTime Bis, NeuBis; // when the service got its latest incident
    // Genommene is confirmed by Weiter, Neue waits for it, as NeuBis does for Bis.
    QSet<int> Genommene, Neue;
  };
  QList<TGeraet> FGeraete;
};

} // namespace

const TWebDienstInfo &GetWebDienst(int dienst)
{
  return Dienste[dienst];
}

// The caller owns the source. A number other than the first two gives the Emit source.
std::unique_ptr<TWebQuelle> TWebQuelle::Create(int dienst, const TWebStempelCfg &cfg)
{
  switch (dienst) {
  case wdROC:
    return std::make_unique<TROCQuelle>(cfg);
  case wdSICenter:
    return std::make_unique<TSICenterQuelle>(cfg);
  default:
    return std::make_unique<TEmitQuelle>(cfg);
  }
}

// The start itself belongs to it. With NurDiesenTag it ends at midnight, otherwise later days
// count as well.
bool TWebQuelle::IsGewaehlt(const QDateTime &zeit) const
{
  return zeit >= Cfg.Beginn() && (!Cfg.NurDiesenTag || zeit.date() == Cfg.Datum);
}

// --- settings

TWebStempelCfg ReadWebStempelCfg(int dienst, int etappe)
{
  const TWebDienstInfo &info = Dienste[dienst];
  const TIniFile ini(CfgDatei());
  const QString section = info.Prefix + QString::number(etappe), erste = info.Prefix + QString("1");
  TWebStempelCfg cfg;
  cfg.URL = ini.ReadString(section, "URL");
  cfg.Request = ini.ReadString(section, "Request", info.Request);
  cfg.Datum = DateOf(ini.ReadString(section, "StartDate"));
  cfg.Zeit = TimeOf(ini.ReadString(section, "StartTime"));
  if (info.IdKey)
    cfg.WettkampfId = ini.ReadInteger(section, info.IdKey, 0);
  cfg.LastId = ini.ReadInteger(section, "LastId", 0);
  // Stage 1 lends its devices just to a stage that has none: with one found, 1 < 1 ends the second
  // pass at once. Gaps are passed over, so UnitId_1 and UnitId_3 give a list of two.
  for (const QString &name : {section, erste})
    for (int nr = 1; info.HasGeraete && cfg.Geraete.size() < nr && nr <= MostGeraete; ++nr)
      if (const QString id = ini.ReadString(name, "UnitId_" + QString::number(nr)); !id.isEmpty())
        cfg.Geraete += id;
  if (info.HasApiKey)
    for (const int stage : {etappe, 1})
      if (cfg.ApiKey.isEmpty())
        cfg.ApiKey = ReadApiKey(dienst, stage, HostOf(dienst, cfg.URL), ini);
  // NurDiesenTag is not kept in the file and is true after each reading.
  return cfg;
}

void WriteWebStempelCfg(int dienst, int etappe, const TWebStempelCfg &cfg)
{
  const TWebDienstInfo &info = Dienste[dienst];
  const QString section = info.Prefix + QString::number(etappe);
  if (info.HasApiKey) {
    WriteSecret(AppCfg->AppSettingsVerz, SecretOf(dienst, etappe, HostOf(dienst, cfg.URL)), cfg.ApiKey);
    // The name without a host must be emptied, or ReadApiKey would still find the old key there
    // once the new one is cleared.
    WriteSecret(AppCfg->AppSettingsVerz, SecretOf(dienst, etappe), {});
  }
  TIniFile ini(CfgDatei());
  ini.DeleteKey(section, "ApiKey"); // where older versions kept it
  ini.WriteString(section, "URL", cfg.URL);
  ini.WriteString(section, "Request", cfg.Request);
  ini.WriteString(section, "StartDate", cfg.Datum.toString(DatumFormat));
  ini.WriteString(section, "StartTime", cfg.Zeit.toString(ZeitFormat));
  if (info.IdKey)
    ini.WriteInteger(section, info.IdKey, cfg.WettkampfId);
  if (info.HasLastId)
    ini.WriteInteger(section, "LastId", cfg.LastId);
  // Writes all places, with empty text behind the end of the list. Otherwise, after three devices
  // became two, the old UnitId_3 would come back at the next reading.
  for (int nr = 1; info.HasGeraete && nr <= MostGeraete; ++nr)
    ini.WriteString(section, "UnitId_" + QString::number(nr), cfg.Geraete.value(nr - 1));
  ini.Save();
}
