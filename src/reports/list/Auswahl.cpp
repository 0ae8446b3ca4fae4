/*
 * Builds ready-made selections and keeps the tables they look things up in. Each function returns
 * a new value, so a list can change its selection without touching others; KatTypAuswahl and
 * ClubAuswahl extend another one in the same way. The functions stored in a selection run later
 * and reach their tables through the TAuswahlDaten they are given.
 */
#include "reports/list/Auswahl.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/text/Allgemein.h"
#include "platform/grid/GridView.h"

// Daten must be set before the first call. The key holds the stage number, so in stage 2 "Bahnen#"
// is kept as "Bahnen2", apart from other stages. The reference stays good until Close, as a
// std::map does not move its entries.
TTable &TAuswahlDaten::Table(const QString &name)
{
  TTable &table = FTables[OfEtappe(name)];
  if (!table.Active()) {
    table.SetTableName(OfEtappe(name));
    Daten->LinkDB(table);
    table.Open();
  }
  return table;
}

// Covers only the tables asked for so far; others are opened when Table first needs them.
void TAuswahlDaten::Refresh()
{
  for (auto &[name, table] : FTables)
    OpenDBTable(table);
}

// Throws for an unknown name. The reference holds only until Columns is changed.
TGridColumnDef &TAuswahl::Column(const QString &name)
{
  const auto column = std::ranges::find(Columns, name, &TGridColumnDef::Name);
  if (column == Columns.end())
    throw std::logic_error("no column " + name.toStdString());
  return *column;
}

// Unlike Column, this accepts a name that is not there and then changes nothing.
void TAuswahl::RemoveColumn(const QString &name)
{
  Columns.removeIf([&](const TGridColumnDef &column) { return column.Name == name; });
}

TAuswahl KatAuswahl()
{
  TAuswahl auswahl{"Kat", "KatNr"};
  auswahl.Columns = {{"KatNr", "Nr", 60, {}, coNone, 1}, {"KatKurz", "Kurz", 110}, {"KatLang", "Lang", 260}};
  auswahl.Filter = "KatNr<>" + QString::number(ReserveKatNr);
  return auswahl;
}

TAuswahl KatTypAuswahl()
{
  TAuswahl auswahl = KatAuswahl();
  auswahl.Columns += TGridColumns{{"KatTyp1", "Cat_type", 140}};
  auswahl.Texte["KatTyp1"] = [](const TGridRecord &kat, TAuswahlDaten &daten) {
    return GetKatTypName(kat.Value("KatTyp1"), daten.Table("KatTyp"));
  };
  // Rows are chosen by the position of a name, so GetKatTypList must give the types in the order
  // of their numbers.
  auswahl.SchnellFeld = "KatTyp1";
  // WKDaten is looked at when the names are wanted, not when the selection is built; without it
  // the list is empty.
  auswahl.SchnellNamen = [] { return WKDaten ? WKDaten->GetKatTypList() : QStringList(); };
  return auswahl;
}

TAuswahl BahnAuswahl()
{
  TAuswahl auswahl{"Bahnen#", "BahnNr"};
  auswahl.Columns = {{"BahnNr", "Nr", 60, {}, coNone, 1}, {"Bez", "Bezeichnung", 260}};
  auswahl.Filter = "TbNr=1"; // a long course has several records
  return auswahl;
}

TAuswahl AlleClubsAuswahl()
{
  TAuswahl auswahl{"Club", "ClubNr"};
  auswahl.Columns = {
      {"ClubNr", "Nr", 60, {}, coNone, 1}, {"Abk", "Abk", 100},       {"Ort", "Ort", 200}, {"Nat", "Nat", 50},
      {"ClubOrt", "Club_Location", 150},   {"Region", "Region", 150},
  };
  auswahl.NameCols = {{"Ort", "Abk"}};
  return auswahl;
}

TAuswahl ClubAuswahl()
{
  TAuswahl auswahl = AlleClubsAuswahl();
  auswahl.Filter = "ClubNr<>" + QString::number(BckChipClubNr);
  return auswahl;
}

// Lists the different texts in one field of the clubs. The column in memory is called "Nat"
// whatever the field, so a chosen region is found under "Nat" too.
static TAuswahl ClubFeldAuswahl(const QString &field, const MLText &caption)
{
  TAuswahl auswahl{{}, "Nat", {{"Nat", caption, 260, {}, coNone, 1}}};
  auswahl.MemDef = {"NatMem", {{"Nat", TFieldType::Text, 30}}};
  // The field name is captured by value because this runs after the function has returned.
  auswahl.Fill = [field](TTable &list, TAuswahlDaten &daten) {
    TTable &club = daten.Table("Club");
    // Texts are trimmed and compared without regard to case: "GER" and then " ger" give one entry,
    // spelt as in the first club.
    for (club.First(); !club.Eof(); club.Next())
      if (const QString text = club.Str(field).trimmed();
          !text.isEmpty() && !list.Locate("Nat", text, loCaseInsensitive)) {
        list.Append();
        list.Set("Nat", text);
        list.Post();
      }
  };
  return auswahl;
}

TAuswahl NationAuswahl()
{
  return ClubFeldAuswahl("Nat", "Nation");
}

TAuswahl RegionAuswahl()
{
  return ClubFeldAuswahl("Region", "Region");
}

TAuswahl TeilnAuswahl()
{
  TAuswahl auswahl{"Teiln", "IdNr"};
  auswahl.Columns = {
      {"IdNr", "Eingabereihenfolge", 120},        {"StartNr", "Startnr", 70}, {"Name", "Nachname", 130, {}, coNone, 1},
      {"Vorname", "Vorname", 110, {}, coNone, 2}, {"ClubNr", "Verein", 180},  {"KatNr", "Kategorie", 90},
      {"Start#", "Start", 75, GridWKZeit()},      {"ChipNr#", "Chipnr", 80},  {"TeamIdNr", "Mannschaft", 140},
  };
  auswahl.Filter = "KatNr<>" + QString::number(ReserveKatNr);
  // This depends on the Team table as well as the record, which the filter cannot look up.
  auswahl.Accept = [](const TTable &teiln, TAuswahlDaten &daten) {
    return IsTeamLeaderOrEinzel(teiln, daten.Table("Team"));
  };
  // ClubNr, KatNr and TeamIdNr hold numbers; these functions show the matching names instead.
  auswahl.Texte["ClubNr"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    return GetClubStr(teiln.Value("ClubNr"), daten.Table("Club"), false);
  };
  auswahl.Texte["KatNr"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    return GetKatKurzStr(teiln.Value("KatNr"), daten.Table("Kat"));
  };
  auswahl.Texte["TeamIdNr"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    return GetTeamName(VarToInt(teiln.Value("TeamIdNr")), daten.Table("Team"));
  };
  auswahl.NameCols = {{"Name", "Vorname"}};
  auswahl.ZeitSpalte = "Start#";
  return auswahl;
}
