#include "courses/Startorte.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"

int GetStartbox(const TTable &kat, TTable &bahnen, int etappe)
{
  int box = kat.Int(Feld::Startbox[etappe]);
  if (box <= 0 && !kat.IsNull(Feld::BahnNr[etappe]) &&
      bahnen.Locate("BahnNr;TbNr", QVariantList{kat.Value(Feld::BahnNr[etappe]), 1}))
    box = bahnen.Int(Feld::Startbox[etappe]);
  return box > 0 ? box : 1;
}

QStringList Startplaetze(int etappe)
{
  QStringList plaetze;
  TTable kat = WKDaten->CreateWKTable("Kat");
  for (OpenDBTable(kat); !kat.Eof(); kat.Next())
    if (!kat.IsNull(Feld::StartPlatz[etappe]))
      plaetze += kat.Str(Feld::StartPlatz[etappe]);
  plaetze.removeDuplicates();
  plaetze.sort();
  return plaetze;
}

QMap<int, QStringList> Startboxen(int etappe)
{
  QMap<int, QStringList> boxen;
  TTable kat = WKDaten->CreateWKTable("Kat"), bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  kat.SetIndexName("KatKurz");
  OpenDBTable(bahnen);
  for (OpenDBTable(kat); !kat.Eof(); kat.Next())
    if (kat.Int("KatNr") != ReserveKatNr)
      boxen[GetStartbox(kat, bahnen, etappe)] += kat.Str("KatKurz");
  return boxen;
}
