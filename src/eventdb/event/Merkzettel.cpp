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

static void CreateMerkTabelle()
{
  if (!TableExists(WKDaten->aktWKVerz, MerkTabelle))
    WKDaten->CreateDB(WKDaten->aktWKVerz, MerkTabelle);
}

static void AddMerk(TTable &merk, TMerkArt art, int etappe, int idNr, int lNr, const TMerk &wert)
{
  merk.Append();
  for (const auto &[feld, value] : TDefaults{{"IdNr", idNr},
                                             {"Etappe", etappe},
                                             {"Art", int(art)},
                                             {"LNr", lNr},
                                             {"Nr", wert.Nr},
                                             {"Tag", wert.Tag},
                                             {"Zeit", wert.Zeit}})
    merk.Set(feld, value);
  merk.Post();
}

void Merke(TMerkArt art, int etappe, int idNr, const QList<TMerk> &merke)
{
  if (GetGemerkt(art, etappe, idNr) == merke)
    return;
  TBatch batch(WKDaten->aktWKVerz);
  CreateMerkTabelle();
  TTable merk = WKDaten->CreateWKTable(MerkTabelle);
  for (FilterMerke(merk, art, etappe, idNr); !merk.Eof(); merk.First())
    merk.Delete();
  for (int lNr = 0; lNr < merke.size(); ++lNr)
    AddMerk(merk, art, etappe, idNr, lNr, merke[lNr]);
  batch.Commit();
}

QList<int> GetMitMerk(TMerkArt art, int etappe)
{
  QList<int> teiln;
  if (!TableExists(WKDaten->aktWKVerz, MerkTabelle))
    return teiln;
  TTable merk = WKDaten->CreateWKTable(MerkTabelle);
  merk.SetFilterTerms({{"Etappe", "=", etappe}, {"Art", "=", int(art)}, {"LNr", "=", 0}});
  merk.SetFiltered(true);
  for (merk.Open(); !merk.Eof(); merk.Next())
    teiln += merk.Int("IdNr");
  return teiln;
}

QHash<int, int> GetVerlasseneTeams(const QString &folder)
{
  QHash<int, int> teams;
  if (!TableExists(folder, MerkTabelle))
    return teams;
  TTable merk(folder, MerkTabelle);
  merk.SetFilterTerms({{"Art", "=", int(mkTeam)}, {"LNr", "=", 1}});
  merk.SetFiltered(true);
  for (merk.Open(); !merk.Eof(); merk.Next())
    teams[merk.Int("IdNr")] = merk.Int("Nr");
  return teams;
}

// --- what lists of them mean

std::optional<TErsetzterChip> TErsetzterChip::Lies(int etappe, int idNr)
{
  const QList<TMerk> merke = GetGemerkt(mkChipNr, etappe, idNr);
  return merke.size() == 2 ? std::optional(TErsetzterChip{merke[0].Nr, merke[1].Nr}) : std::nullopt;
}

QHash<int, TErsetzterChip> TErsetzterChip::Alle(const QString &folder, int etappe)
{
  QHash<int, TErsetzterChip> alle;
  if (!TableExists(folder, MerkTabelle))
    return alle;
  TTable merk(folder, MerkTabelle);
  merk.SetFilterTerms({{"Etappe", "=", etappe}, {"Art", "=", int(mkChipNr)}});
  merk.SetFiltered(true);
  for (merk.Open(); !merk.Eof(); merk.Next()) {
    TErsetzterChip &ersetzt = alle[merk.Int("IdNr")];
    (merk.Int("LNr") == 0 ? ersetzt.Eigener : ersetzt.Anderer) = merk.Int("Nr");
  }
  return alle;
}

void TErsetzterChip::Merke(int etappe, int idNr) const
{
  ::Merke(mkChipNr, etappe, idNr, Eigener == Anderer ? QList<TMerk>() : QList<TMerk>{{.Nr = Eigener}, {.Nr = Anderer}});
}

std::optional<TGemischterChip> TGemischterChip::Lies(int etappe, int zusatz)
{
  const QList<TMerk> merke = GetGemerkt(mkGemischt, etappe, zusatz);
  if (merke.size() < 2)
    return {};
  TGemischterChip gemischt{merke[0].Nr, merke[1].Nr, {}};
  for (const TMerk &merk : merke.sliced(2))
    gemischt.Codes += merk.Nr;
  return gemischt;
}

void TGemischterChip::Merke(int etappe, int zusatz) const
{
  QList<TMerk> merke{{.Nr = Laeufer}, {.Nr = ZweiteNr}};
  for (const int code : Codes)
    merke += TMerk{.Nr = code};
  ::Merke(mkGemischt, etappe, zusatz, merke);
}

// --- many entries

TMerkReihe::TMerkReihe(TMerkArt art)
    : FArt(art),
      FMerk(WKDaten->CreateWKTable(MerkTabelle))
{
  CreateMerkTabelle();
  FMerk.Open();
}

bool TMerkReihe::Locate(int etappe, int idNr)
{
  return FMerk.Locate("IdNr;Etappe;Art;LNr", QVariantList{idNr, etappe, int(FArt), 0});
}

std::optional<int> TMerkReihe::Nr(int etappe, int idNr)
{
  return Locate(etappe, idNr) ? std::optional(FMerk.Int("Nr")) : std::nullopt;
}

void TMerkReihe::Merke(int etappe, int idNr, int nr)
{
  if (!Locate(etappe, idNr))
    return AddMerk(FMerk, FArt, etappe, idNr, 0, {.Nr = nr});
  if (FMerk.Int("Nr") == nr)
    return;
  FMerk.Edit();
  FMerk.Set("Nr", nr);
  FMerk.Post();
}
