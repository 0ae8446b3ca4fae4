// The courses of a score event in IOF XML.
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "scoring/ScoreAuswertung.h"

QString TTolvaWKDaten::LoadExportXMLV3Bahn(int bahnNr, int etappe, TTable &posbes, TTable &bahnen, int zeitlimit) const
{
  const QString minuten = zeitlimit < KeineZeit ? QString::number(zeitlimit / ZeitMinute) : QString();
  const QString punkte = QString::number(GetBahnScoreMax(bahnNr, bahnen, posbes));
  const TPostenAnz anzahl = GetPostenAnz(bahnNr, bahnen);
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  return XMLBahn(bahnen, etappe, minuten, punkte, anzahl.Posten + anzahl.Aufteilung);
}
