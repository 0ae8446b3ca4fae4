#include "reports/list/ScoreBahnCSV.h"

#include "eventdb/event/ZRWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/text/FieldText.h"
#include "scoring/ScoreChipSatz.h"

QString BahnCSVLabel()
{
  TCSVLine line;
  return line.Label("Bahnnummer").Label("Bahn").Label("km_Kilometer").Label("Hm_Climbmeter").Label("Bahn Posten");
}

QString BahnCSV(const QVariant &bahnNr, TTable &bahnen)
{
  TCSVLine line;
  const TZRWKDaten::TPostenAnz posten = TZRWKDaten::GetPostenAnz(bahnNr.toInt(), bahnen);
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return line.Empty(5);
  line.Value(bahnNr.toString()).Value(bahnen.Str("Bez")).Text(VarToFloatStr(bahnen.Value("BahnKm"), 1));
  line.Value(bahnen.Str("BahnHm"));
  return line.Value(QString::number(posten.Posten) +
                    (posten.Aufteilung > 0 ? '/' + QString::number(posten.Aufteilung) : QString()));
}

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
