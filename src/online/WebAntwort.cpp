/*
 * Turns the answer files of the online services into lists of events or clubs, and into the
 * numbers of the user's own clubs. For events, ReadWettkaempfe picks the reader by service: three
 * XML readers gather TWebWK rows in the list of their common base class, while two functions take
 * JSON apart. XML goes through ReadXMLDatei and JSON through ReadJson; both throw EWebAntwort when
 * the file cannot be parsed. A reader lives for one file only, so nothing is carried over between
 * calls.
 */
#include "online/WebAntwort.h"

#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLRecords.h"
#include "foundation/exchange/XMLScanner.h"
#include "foundation/text/Allgemein.h"
#include "imports/ClubXML.h"
#include "platform/files/TextFile.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {

void ReadXMLDatei(TXMLImport &reader, const QString &datei)
{
  TVNXmlScanner scanner;
  scanner.LoadFromFile(datei);
  if (!scanner.Execute(reader))
    throw EWebAntwort{"Fehlerhafte oder falsche XML-Datei"};
}

class TWettkaempfeXML : public TXMLRecords
{
public:
  explicit TWettkaempfeXML(const QString &root)
      : TXMLRecords({root})
  {
  }
  QList<TWebWK> Liste;

protected:
  static QTime Zeit(const TXMLElement &record, const char *pfad) { return XMLToTime(record.Text(pfad)); }
  // Completes wk and appends a copy of it, so a later change to wk no longer reaches Liste. An
  // unreadable date leaves NzDatum null, but the event is listed all the same.
  void Neu(TWebWK &wk, const QString &datum, const QString &zeit)
  {
    if (const QDate tag = XMLToDate(datum); tag.isValid())
      wk.NzDatum = QDateTime(tag, QTime(0, 0));
    const QTime beginn = XMLToTime(zeit);
    // In hundredths of a second: 10:00 is 36000000 ms and becomes 3600000. A missing or unreadable
    // time gives 0, which is midnight and not KeineZeit.
    wk.Nullzeit = beginn.isValid() ? beginn.msecsSinceStartOfDay() / 10 : 0;
    Liste += wk;
  }
};

class TEventorXML : public TWettkaempfeXML
{
public:
  TEventorXML()
      : TWettkaempfeXML("EventList")
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override
  {
    if (!IsTag(record.Name, "Event"))
      return false;
    TWebWK wk{.IdNr = TextToInt(record.Text("EventId")), .Bez = record.Text("Name")};
    const QString form = record.Text("@eventForm"), key = "hbType_" + form, name = MLTranslate(key);
    // A key that comes back unchanged has no translation, and the form is then shown as the
    // service sent it. "X" is looked up as "hbType_X" and stays "X" if that is unknown.
    wk.Typ = form.isEmpty() ? "Undefined" : name == key ? form : name;
    int etappe = 0;
    // Stages count from 1 in the order of the file, so RaceIdNr[0] stays unused. Races beyond
    // MaxEtappen are passed over, as the array ends there.
    for (const TXMLElement *race : record.All("EventRace"))
      if (const QString id = race->Text("EventRaceId"); ++etappe <= MaxEtappen)
        wk.RaceIdNr[etappe] = TextToInt(id);
    Neu(wk, record.Text("StartDate/Date"), record.Text("StartDate/Clock"));
    return true;
  }
};

class TOlEventsXML : public TWettkaempfeXML
{
public:
  TOlEventsXML()
      : TWettkaempfeXML("EventList")
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override
  {
    if (!IsTag(record.Name, "Event"))
      return false;
    TWebWK wk{.IdNr = TextToInt(record.Text("Id")),
              .Bez = record.Text("Name"),
              .Typ = record.Text("Form"),
              .Club = record.Text("Organiser/Name")};
    Neu(wk, record.Text("StartTime/Date"), record.Text("StartTime/Time"));
    return true;
  }
};

// First it says what it answers, and whether it could. Each event has an element of its own name: "Event_1234".
class TOrisXML : public TWettkaempfeXML
{
public:
  TOrisXML()
      : TWettkaempfeXML("ORIS")
  {
  }
  // A header element that is absent reads as an empty string, and so is refused like a wrong one.
  void Finalize() override // a refusal may have no data
  {
    if (FKopf.value("method") != "getEventList" || FKopf.value("format") != "xml" ||
        !IsTag(FKopf.value("status"), "OK"))
      throw EWebAntwort{"Fehlerhafte oder falsche XML-Datei"};
  }

protected:
  bool ReadRecord(const TXMLElement &record) override
  {
    if (!IsTag(record.Name, "Data")) {
      // The names are stored in lower case because Finalize looks them up that way.
      FKopf.insert(record.Name.toLower(), record.Content);
      return true;
    }
    for (const TXMLElement &event : record.Children)
      if (event.Name.startsWith("Event", Qt::CaseInsensitive)) {
        TWebWK wk{.IdNr = TextToInt(event.Text("Id")),
                  .Bez = event.Text("Name"),
                  .Typ = event.Text("Discipline/NameCZ"),
                  .SportId = TextToInt(event.Text("Sport/Id")),
                  .Sport = event.Text("Sport/NameCZ")};
        if (wk.SportId < 0)
          wk.SportId = 1;
        Neu(wk, event.Text("Date"), {});
        // ORIS gives only the date here. Neu has made the empty time a 0, which would pass for
        // midnight, so the copy in the list is set back to KeineZeit.
        Liste.last().Nullzeit = KeineZeit;
      }
    return true;
  }

private:
  QHash<QString, QString> FKopf;
};

class TRollenXML : public TXMLRecords
{
public:
  TRollenXML()
      : TXMLRecords({"Person"})
  {
  }
  QSet<int> Vereine;

protected:
  bool ReadRecord(const TXMLElement &record) override
  {
    // A club in which the user has several roles is kept once, as Vereine is a set. Negative
    // numbers are left out.
    if (const int nr = TextToInt(record.Text("OrganisationId")); IsTag(record.Name, "Role") && nr >= 0)
      Vereine += nr;
    return true;
  }
};

QJsonDocument ReadJson(const QString &datei)
{
  QJsonParseError fehler;
  QJsonDocument json = QJsonDocument::fromJson(ReadTextFile(datei).toUtf8(), &fehler);
  if (fehler.error != QJsonParseError::NoError)
    throw EWebAntwort{"Die Antwort des Dienstes ist nicht lesbar."};
  return json;
}

QList<TWebWK> ReadSICenter(const QString &datei)
{
  const QJsonDocument json = ReadJson(datei);
  if (!json.isArray())
    throw EWebAntwort{"Die Antwort des Dienstes ist nicht lesbar."};
  QList<TWebWK> liste;
  for (const QJsonValue &wert : json.array()) {
    // An id that is missing or not a number becomes -1, which IstZugeordnet takes for no event.
    // Nullzeit keeps its default KeineZeit, as only the date is read.
    TWebWK wk{.IdNr = wert["id"].toInt(-1),
              .Bez = wert["name"].toString(),
              .Typ = wert["eventType"].toString(),
              .Ort = wert["location"]["name"].toString()};
    if (const QDate tag = XMLToDate(wert["startDate"].toString()); tag.isValid())
      wk.NzDatum = QDateTime(tag, QTime(0, 0));
    liste += wk;
  }
  return liste;
}

// The one event of the key. Its date tells the zero time, too.
QList<TWebWK> ReadOResults(const QString &datei)
{
  // An answer that is valid JSON but no object, such as an array, gives an empty object here and
  // is refused below.
  const QJsonObject event = ReadJson(datei).object();
  if (event.isEmpty())
    throw EWebAntwort{"Die Antwort des Dienstes ist nicht lesbar."};
  TWebWK wk{.IdNr = event["id"].toInt(-1),
            .Bez = event["name"].toString(),
            .Typ = MLTranslate(event["isRelay"].toBool() ? MLText("wk_Staffel") : MLText("wk_Einzel")),
            .Club = event["organizer"].toString(),
            .Ort = event["place"].toString()};
  if (const QDateTime beginn = XMLToDateTime(event["date"].toString()); beginn.isValid()) {
    wk.NzDatum = QDateTime(beginn.date(), QTime(0, 0));
    wk.Nullzeit = beginn.time().msecsSinceStartOfDay() / 10;
  }
  return {wk};
}

template <class TReader> QList<TWebWK> ReadListe(const QString &datei)
{
  TReader reader;
  ReadXMLDatei(reader, datei);
  return reader.Liste;
}

} // namespace

QList<TWebWK> ReadWettkaempfe(TDienst dienst, const QString &datei)
{
  switch (dienst) {
  case TDienst::Eventor:
    return ReadListe<TEventorXML>(datei);
  case TDienst::Oris:
    return ReadListe<TOrisXML>(datei);
  case TDienst::OlEvents:
    return ReadListe<TOlEventsXML>(datei);
  case TDienst::SICenter:
    return ReadSICenter(datei);
  case TDienst::OResults:
    return ReadOResults(datei);
  }
  // Reached only by a value outside the enumeration, as each service has its case above.
  return {};
}

QSet<int> ReadEigeneVereine(const QString &datei)
{
  TRollenXML reader;
  ReadXMLDatei(reader, datei);
  return reader.Vereine;
}

std::vector<TOLClubExport> ReadVereine(const QString &datei)
{
  // The reader is given this vector to fill, so it has to be declared before the reader.
  std::vector<TOLClubExport> vereine;
  TClubXML reader(vereine);
  ReadXMLDatei(reader, datei);
  return vereine;
}
