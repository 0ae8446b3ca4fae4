#include "chipdrivers/SIStationTables.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"

namespace {

QVariant DateValue(QDate date)
{
  return date.isValid() ? QVariant(date.startOfDay()) : QVariant();
}

void AppendStation(TTable &stations, const TPostenDaten &station)
{
  stations.Append();
  SetNewIdNr(stations);
  stations.Set("Boardnumber", station.Boardnumber);
  stations.Set("SILesezeit", QDateTime::currentDateTime());
  stations.Set("BoardVersion", station.BoardVersion);
  stations.Set("SoftVersion", station.SoftVersion);
  stations.Set("ProdDate", DateValue(station.ProdDate));
  stations.Set("BattDatum", DateValue(station.BattDatum));
  stations.Set("CfgValid", true);
  stations.Set("ModeId", station.ModeId);
  stations.Set("CodeNr", station.CodeNr);
  stations.Set("CPCAutosend", station.CPCAutoSend);
  stations.Post();
}

bool StorePunch(TTable &punches, const TPostenDaten &station, const TSIStationPunch &punch)
{
  const bool isNew = !punches.Locate("ChipNr;ChipStempel;Boardnumber;ChipStempelP",
                                     QVariantList{punch.ChipNr, punch.CodeZeit, station.Boardnumber, station.CodeNr});
  if (isNew) {
    punches.Append();
    SetNewIdNr(punches);
  } else {
    punches.Edit();
  }
  punches.Set("Boardnumber", station.Boardnumber);
  punches.Set("ChipStempelP", station.CodeNr);
  punches.Set("ModeId", station.ModeId);
  punches.Set("ChipStempelTag", punch.CodeTag);
  punches.Set("ChipStempel", punch.CodeZeit);
  punches.Set("ChipNr", punch.ChipNr);
  punches.Set("WKZeit", KeineZeit);
  punches.Post();
  return isNew;
}

} // namespace

TGespeicherteStempel StorePunchMemory(const TPunchMemory &memory, int etappe)
{
  TTable punches = WKDaten->CreateWKTable(Tabelle::SIPunch[etappe]),
         stations = WKDaten->CreateWKTable(Tabelle::SIStation[etappe]);
  punches.SetIndexName("ChipNr");
  const TOpenDBTables open(punches, stations);
  constexpr int Vorher = 2 * ZeitStunde; // some check their card long before they start
  const QDateTime beginn =
      TWKZeit(-Vorher, SSMMSS, WKDaten->EtappeNullZeit[etappe], true).GetDateTime(WKDaten->EtappeNzDatum[etappe]);
  const auto isFrueher = [&](const TSIStationPunch &punch) {
    return punch.Datum.isValid() && beginn.isValid() &&
           punch.Datum.startOfDay(Qt::UTC).addMSecs(10 * qint64(punch.CodeZeit)) < beginn;
  };
  TGespeicherteStempel gespeichert;
  RunDBStep(
      [&] {
        TBatch batch(WKDaten->aktWKVerz);
        AppendStation(stations, memory.Station);
        for (const TSIStationPunch &punch : memory.Punches)
          if (isFrueher(punch))
            ++gespeichert.Frueher;
          else
            gespeichert.Neu += StorePunch(punches, memory.Station, punch);
        batch.Commit();
      },
      punches.TableName());
  return gespeichert;
}
