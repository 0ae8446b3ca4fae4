#include "reports/list/ScoreBahnCSV.h"

#include "eventdb/event/ZRWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "scoring/ScoreChipSatz.h"

QString ScoreBahnCSVLabel()
{
  TCSVLine line;
  return line.Label("Bahnnummer").Label("Bahn").Label("Bahn Posten").Label("Score_MaxPunkte").Label("Zeitlimit");
}

QString ScoreBahnCSV(const QVariant &bahnNr, const QString &zeitLimit, TTable &bahnen, TTable &posbes)
{
  TCSVLine line;
  if (bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1})) {
    line.Value(bahnNr.toString()).Text(bahnen.Str("Bez"));
    line.Value(QString::number(TZRWKDaten::GetPostenAnz(bahnNr.toInt(), bahnen).Posten));
    line.Value(QString::number(GetBahnScoreMax(bahnNr.toInt(), bahnen, posbes)));
  } else {
    line.Empty(4);
  }
  return line.Value(zeitLimit);
}
