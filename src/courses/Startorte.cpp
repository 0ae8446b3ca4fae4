#include "courses/Startorte.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"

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
