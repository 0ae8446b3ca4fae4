#include "eventdb/event/Merkzettel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "platform/tables/Folder.h"

static void FilterMerke(TTable &merk, TMerkArt art, int etappe, int idNr)
{
  merk.SetFilterTerms({{"IdNr", "=", idNr}, {"Etappe", "=", etappe}, {"Art", "=", int(art)}});
  merk.SetFiltered(true);
  merk.Open();
}

QList<TMerk> GetGemerkt(TMerkArt art, int etappe, int idNr)
{
  QList<TMerk> merke;
  if (!TableExists(WKDaten->aktWKVerz, MerkTabelle))
    return merke;
  TTable merk = WKDaten->CreateWKTable(MerkTabelle);
  for (FilterMerke(merk, art, etappe, idNr); !merk.Eof(); merk.Next())
    merke += {merk.Int("Nr"), merk.Int("Tag"), merk.Int("Zeit")};
  return merke;
}

void Merke(TMerkArt art, int etappe, int idNr, const QList<TMerk> &merke)
{
  if (GetGemerkt(art, etappe, idNr) == merke)
    return;
  TBatch batch(WKDaten->aktWKVerz);
  if (!TableExists(WKDaten->aktWKVerz, MerkTabelle))
    WKDaten->CreateDB(WKDaten->aktWKVerz, MerkTabelle);
  TTable merk = WKDaten->CreateWKTable(MerkTabelle);
  for (FilterMerke(merk, art, etappe, idNr); !merk.Eof(); merk.First())
    merk.Delete();
  for (int lNr = 0; lNr < merke.size(); ++lNr) {
    merk.Append();
    for (const auto &[feld, wert] : TDefaults{{"IdNr", idNr},
                                              {"Etappe", etappe},
                                              {"Art", int(art)},
                                              {"LNr", lNr},
                                              {"Nr", merke[lNr].Nr},
                                              {"Tag", merke[lNr].Tag},
                                              {"Zeit", merke[lNr].Zeit}})
      merk.Set(feld, wert);
    merk.Post();
  }
  batch.Commit();
}
