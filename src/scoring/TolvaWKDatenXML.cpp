// The courses of a score event in IOF XML.
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/XMLText.h"
#include "scoring/ScoreAuswertung.h"

QString TTolvaWKDaten::LoadExportXMLV3Bahn(int bahnNr, int etappe, TTable &posbes, TTable &bahnen, int zeitlimit) const
{
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  const QString bez = bahnen.Str("Bez");
  const TPostenAnz anzahl = GetPostenAnz(bahnNr, bahnen);
  TXMLAttributes attributes;
  if (etappe > 0)
    attributes += {"raceNumber", QString::number(etappe)};
  TXMLText xml;
  xml.Element("Course", attributes, [&] {
    xml.Tag("Id", QString::number(bahnNr));
    xml.Tag("Name", bez);
    if (zeitlimit < KeineZeit)
      xml.Tag("Length", QString::number(zeitlimit / ZeitMinute));
    xml.Tag("Climb", QString::number(GetBahnScoreMax(bahnNr, bahnen, posbes)));
    xml.Tag("NumberOfControls", QString::number(anzahl.Posten + anzahl.Aufteilung));
  });
  return xml.Text();
}
