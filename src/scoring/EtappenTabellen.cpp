#include "scoring/EtappenTabellen.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"

TEtappenTabellen::TEtappenTabellen(int etappe)
    : Etappe(etappe)
{
  const std::pair<TTable &, QString> tables[] = {
      {KatDB, "Kat"},
      {BahnenDB, Tabelle::Bahnen[Etappe]},
      {PosReservDB, Tabelle::PosReserv[Etappe]},
      {PosbesDB, Tabelle::PosBes[Etappe]},
      {ScoRegelDB, Tabelle::ScoRegel[Etappe]},
      {ChipDB, Tabelle::Chip[Etappe]},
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
