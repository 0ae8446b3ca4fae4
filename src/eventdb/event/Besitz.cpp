#include "eventdb/event/Besitz.h"

#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"

namespace {

// "#" stands for each stage.
const std::pair<TBesitz, QStringList> FelderNachBesitz[] = {
    {bsPerson, {"ClubNr",  "Name",       "Vorname",    "Jgg",     "GebDatum",      "DBIdNr", "IOFIdNr",
                "Nat",     "ArchivIdNr", "AdressIdNr", "RangIOF", "RangPunkteIOF", "Rang",   "RangPunkte",
                "ChipNr#", "ChipNrBck#", "AKKen#",     "Num1",    "Num2",          "Num3",   "Text1",
                "Text2",   "Text3",      "MietChip",   "Bezahlt", "IstStartgeld"}},
    {bsLauf, {"Ziel#", "Zeit#"}},
    {bsKarte, {"MergeText#"}},
    {bsWertung, {"NCKen#", "NCKommentar#", "GutZeit#", "StrafZeit#", "XtraPunkte#", "XtraPunkteText#"}},
    {bsKat, {"KatNr", "MldKatNr", "Maennlich", "BahnNr#", "MldKen#"}},
    {bsStart, {"StBlock#", "OrgStart#", "Start#"}},
    {bsNummer, {"StartNr", "NLText#", "NLStartNr#"}},
    {bsTeam, {"TeamIdNr", "EntryIdNr"}},
};

} // namespace

QStringList GetTeilnFelder(int besitz)
{
  QStringList felder;
  for (const auto &[wessen, namen] : FelderNachBesitz)
    if (besitz & wessen)
      for (const QString &name : namen)
        for (int etappe = 1; etappe <= (name.endsWith('#') ? MaxEtappen : 1); ++etappe)
          felder += QString(name).replace('#', QString::number(etappe));
  return felder;
}

TDefaults GetLeer(int besitz)
{
  static const QHash<QString, QVariant> neu = [] {
    QHash<QString, QVariant> werte;
    for (const TWKTable &table : WKTables())
      if (table.Name == "Teiln")
        for (const auto &[feld, wert] : table.Defaults)
          werte[feld] = wert;
    return werte;
  }();
  TDefaults leer;
  for (const QString &feld : GetTeilnFelder(besitz))
    leer += {feld, neu.value(feld)};
  return leer;
}

QList<TTeilnTabelle> GetTeilnTabellen(const QString &folder)
{
  QList<TTeilnTabelle> tabellen{{"SpMemo", "IdNr", bsPerson}};
  for (const int etappe : GetEtappenMitTabellen(folder))
    tabellen += {{Tabelle::Chip[etappe], "IdNr", bsKarte}, {Tabelle::SpPunch[etappe], "TeilnIdNr", bsLauf}};
  if (TableExists(folder, MerkTabelle))
    tabellen += {MerkTabelle, "IdNr", bsLauf};
  return tabellen;
}

QString GetClubSchluessel(const TTable &club)
{
  return club.Str("ClubNr") + ' ' + club.Str("Ort").toLower();
}

TClubKonten GetClubKonten(TTable &club)
{
  const TDefaults felder =
      RepeatDefaults(5, {{"SG#", {}}, {"SGAnz#", {}}}) + RepeatDefaults(MaxEtappen, {{"StBlock#", {}}});
  TClubKonten konten;
  for (club.First(); !club.Eof(); club.Next()) {
    TDefaults &konto = konten[GetClubSchluessel(club)] = felder;
    for (auto &[feld, wert] : konto)
      wert = club.Value(feld);
  }
  return konten;
}

QSet<int> GetNummern(TTable &table, const QStringList &felder)
{
  QSet<int> nummern;
  for (table.First(); !table.Eof(); table.Next())
    for (const QString &feld : felder)
      if (table.HasField(feld) && !table.IsNull(feld))
        nummern += table.Int(feld);
  return nummern;
}

QSet<int> GetNummern(const QString &folder, const QString &tabelle, const QStringList &felder)
{
  TTable table(folder, tabelle);
  table.Open();
  return GetNummern(table, felder);
}

TVerweise::TVerweise(const QString &folder, const QString &tabelle)
    : FFolder(folder),
      FTabelle(tabelle),
      FVorher(Lies())
{
}

TVerweise::TNamen TVerweise::Lies() const
{
  const bool istBahn = FTabelle.startsWith("Bahnen");
  const QString nr = istBahn ? "BahnNr" : FTabelle + "Nr", feld = istBahn ? nr + FTabelle.right(1) : nr;
  TNamen namen;
  for (const int nummer :
       GetNummern(FFolder, "Teiln", {feld}) + (istBahn ? GetNummern(FFolder, "Kat", {feld}) : QSet<int>()))
    namen[nummer];
  TTable table(FFolder, FTabelle);
  table.Open();
  for (auto name = namen.begin(); name != namen.end(); ++name)
    if (table.Locate(nr, name.key()))
      *name = FTabelle == "Club" ? FormatClubOrtAbk(table.Str("Ort"), table.Str("Abk"))
                                 : table.Str(istBahn ? "Bez" : "KatKurz");
  return namen;
}

QStringList TVerweise::Verlorene() const
{
  QStringList nummern;
  const TNamen jetzt = Lies();
  for (auto name = jetzt.cbegin(); name != jetzt.cend(); ++name)
    if (!*name && name.key() >= 0)
      nummern += QString::number(name.key());
  return nummern;
}

QStringList TVerweise::Andere() const
{
  QStringList texte;
  const TNamen jetzt = Lies();
  for (auto name = jetzt.cbegin(); name != jetzt.cend(); ++name)
    if (const auto vorher = FVorher.value(name.key()); vorher && *name && vorher->compare(**name, Qt::CaseInsensitive))
      texte += QString::number(name.key()) + ' ' + *vorher + " -> " + **name;
  return texte;
}

QList<int> GetEtappenMitTabellen(const QString &folder)
{
  QList<int> etappen;
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    if (TableExists(folder, Tabelle::Chip[etappe]))
      etappen += etappe;
  return etappen;
}
