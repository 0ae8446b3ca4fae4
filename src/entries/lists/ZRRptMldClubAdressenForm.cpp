/*
 * Lists the addresses of clubs, with a row for each place that is filled. The selection builds a
 * list in memory whose row number holds both club and place. Report, labels and CSV are given that
 * number, take it apart with TRow and look up club and address again. Numbers made in one place
 * and split in the other must therefore follow the same scheme.
 */
#include "entries/lists/ZRRptMldClubAdressenForm.h"

#include "entries/lists/ClubAdressen.h"
#include "eventdb/event/UrWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/text/Allgemein.h"

static const TFormRegistration<TZRRptMldClubAdressenForm> Registration;

namespace {
// One address can serve several clubs, so a row is known by its club and its place there.
constexpr int RowsPerClub = 10;

// Place 3 of club 12 is row 123: 123 / 10 gives 12 and 123 % 10 gives 3. A place must stay below
// 10, or it would run into the number of the next club.
struct TRow {
  explicit TRow(int rowNr)
      : ClubNr(rowNr / RowsPerClub),
        Slot(rowNr % RowsPerClub)
  {
  }
  // Leaves the table on the club, which LoadRecord relies on. The answer is 0 if the club is not
  // found.
  int AdressNr(TTable &club) const { return club.Locate("ClubNr", ClubNr) ? ClubAdressNr(club, Slot) : 0; }
  const int ClubNr, Slot;
};

void FillAdressListe(TTable &list, TAuswahlDaten &daten)
{
  TTable &club = daten.Table("Club"), &adress = daten.Table("Adress");
  for (club.First(); !club.Eof(); club.Next())
    for (int slot = 1; slot <= ClubAdressen; ++slot) {
      // The search also moves the address table to the record that is copied below. An empty place
      // or a number without an address gives no row.
      if (ClubAdressNr(club, slot) <= 0 || !adress.Locate("IdNr", ClubAdressNr(club, slot)))
        continue;
      list.Append();
      list.Set("RowNr", club.Int("ClubNr") * RowsPerClub + slot);
      list.Set("AdressTyp", slot);
      // The town of the club goes under another name, as Ort is that of the address here.
      list.Set("Club", club.Value("Ort"));
      for (const char *field : {"ClubNr", "Abk", "Nat", "ClubOrt", "Region"})
        list.Set(field, club.Value(field));
      for (const char *field : {"Name", "Vorname", "Strasse", "Ort"})
        list.Set(field, adress.Value(field));
      list.Set("PLZ", PadText(adress.Str("PLZ"), 10, PadLeft)); // short ones sort first
      list.Post();
    }
}

TAuswahl AdressAuswahl()
{
  TAuswahl auswahl{{}, "RowNr"};
  auswahl.Columns = {
      {"ClubNr", "Nr", 45},
      {"Club", "Ort", 130},
      {"Abk", "Abk", 60},
      {"Nat", "Nat", 45},
      {"ClubOrt", "Club_Location", 100},
      {"Region", "Region", 90},
      {"AdressTyp", "Typ", 80},
      {"Name", "Nachname", 100},
      {"Vorname", "Vorname", 90},
      {"PLZ", "PLZ", 75},
      {"Strasse", "Strasse", 130},
      {"Ort", "Adr. Ort", 110},
  };
  auswahl.NoDataText = "Keine Adressen gefunden";
  auswahl.MemDef = {"AdressMem", {{"RowNr"}}, {{"", "RowNr", true}}};
  // The fields of the list in memory follow from the columns, so a new column gets its field here
  // but its value only in FillAdressListe. Numbers have a type of their own, since as text 10
  // would sort before 9.
  for (const TGridColumnDef &column : std::as_const(auswahl.Columns)) {
    const bool isNumber = column.Name == "ClubNr" || column.Name == "AdressTyp";
    auswahl.MemDef.Fields += {column.Name, isNumber ? TFieldType::Int32 : TFieldType::Text};
  }
  auswahl.Fill = FillAdressListe;
  // The row holds the place as a number from 1 to 3; only the display turns it into a name.
  auswahl.Texte["AdressTyp"] = [](const TGridRecord &row, TAuswahlDaten &) {
    return ClubAdresseName(row.Int("AdressTyp"));
  };
  auswahl.NameCols = {{"Name", "Vorname"}, {"Club", "Abk"}};
  auswahl.SchnellFeld = "AdressTyp";
  // Another place would need its name here too, not just a higher ClubAdressen.
  auswahl.SchnellNamen = [] { return QStringList{ClubAdresseName(1), ClubAdresseName(2), ClubAdresseName(3)}; };
  return auswahl;
}
} // namespace

void TZRRptMldClubAdressenForm::InitReport()
{
  HelpContext = 2200;
  UseListen({{2010006, "Adressen Vereine", "", 0, 2010006}});
  UseAuswahl(AdressAuswahl());
  UseTable(ClubDB, "Club");
  UseTable(AdressDB, "Adress");
  UseCSVExport();
}

void TZRRptMldClubAdressenForm::LoadRecord(int rowNr)
{
  const TRow row(rowNr);
  // Besides finding the address, this puts ClubDB on the club that ClubFelder reads below, so the
  // order matters. A row whose address yields no fields is left out.
  const TFelder adresse = AdressFelder(row.AdressNr(ClubDB), AdressDB, NameLayout());
  if (!adresse.isEmpty())
    Zeile(1).Add(ClubFelder(ClubDB)).Add(adresse).Set(fidAdressTyp, ClubAdresseName(row.Slot)).Write(rowNr);
}

void TZRRptMldClubAdressenForm::DefineLabelFields()
{
  OfferLabelFelder({fidAdressTyp});
  DefineClubLabelFields(LabelLayout);
  DefineAdressLabelFields(LabelLayout);
}

void TZRRptMldClubAdressenForm::LoadLabelPrint(int rowNr)
{
  const TRow row(rowNr);
  WriteLabelFelder({{fidAdressTyp, ClubAdresseName(row.Slot)}});
  // Without an address the data of the club are not written either.
  if (LoadLabelAdress(*LabelPrintout, row.AdressNr(ClubDB), AdressDB, NameLayout()))
    LoadLabelClub(*LabelPrintout, row.ClubNr, ClubDB);
}

QString TZRRptMldClubAdressenForm::LoadExportCSVLabel()
{
  // Name of the place, address, club: LoadExportCSVLine adds its values in this same order, and a
  // change to one has to be made in both, or values stand under the wrong headings.
  TCSVLine line;
  line.Add(Daten()->InitCSVLabel("0005")).Label("Adr. Bezeichnung");
  return line.Add(LoadExportCSVLabelAdress()).Add(LoadExportCSVLabelClub());
}

QString TZRRptMldClubAdressenForm::LoadExportCSVLine(int rowNr)
{
  const TRow row(rowNr);
  TCSVLine line;
  line.Add(TUrWKDaten::InitCSVLine()).Text(ClubAdresseName(row.Slot));
  return line.Add(LoadExportCSVAdress(row.AdressNr(ClubDB), AdressDB)).Add(LoadExportCSVClub(row.ClubNr, ClubDB));
}
