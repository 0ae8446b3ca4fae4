#include "scoring/EtappenTabellen.h"

#include "eventdb/DBTable.h"
#include "eventdb/TolvaWKDaten.h"

TEtappenTabellen::TEtappenTabellen(int etappe)
    : Etappe(etappe),
      strEt(QString::number(etappe))
{
  const std::pair<TTable &, QString> tables[] = {
      {KatDB, "Kat"},
      {BahnenDB, "Bahnen" + strEt},
      {PosReservDB, "PosReserv" + strEt},
      {PosbesDB, "PosBes" + strEt},
      {ScoRegelDB, "ScoRegel" + strEt},
      {ChipDB, "Chip" + strEt},
      {TeamDB, "Team"},
      {RefTeilnDB, "Teiln"},
  };
  for (const auto &[table, name] : tables) {
    table.SetTableName(name);
    WKDaten->LinkDB(table);
    OpenDBTable(table);
  }
  RefTeilnDB.SetFiltered(true);
}
