/*
 * Builds the Event element of an IOF XML 3.0 export, either for the whole event or with a Race for
 * one stage.
 */
#include "eventdb/event/ZRWKDaten.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"

QString TZRWKDaten::LoadExportXMLV3WK(int etappe, const QString &id) const
{
  TXMLText xml;
  const auto addStart = [&](int stage) {
    // Without a valid date the whole StartTime is left out.
    if (const QDate datum = EtappeNzDatum[stage]; datum.isValid())
      xml.Element("StartTime", [&] {
        xml.Tag("Date", DateToXML(datum));
        xml.Tag("Time", TimeToXML(TWKZeit(0, SSMMSS, EtappeNullZeit[stage], true).GetTime()));
      });
  };
  xml.Element("Event", [&] {
    xml.TagIfSet("Id", id);
    xml.Tag("Name", Bez);
    // The whole event starts with stage 1.
    if (etappe <= 0)
      addStart(1);
    else
      xml.Element("Race", [&] {
        xml.Tag("RaceNumber", QString::number(etappe));
        xml.Tag("Name", EtappeName[etappe]);
        addStart(etappe);
      });
  });
  return xml.Text();
}
