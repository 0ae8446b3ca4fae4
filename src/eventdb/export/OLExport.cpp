/*
 * Looks up addresses, clubs and classes by number and turns them into CSV cells and label fields.
 * Each output starts with a LoadRecord, which moves the cursor of the table it is given and copies
 * the row as texts into a record. The column functions and the label tables then reach those texts
 * through member pointers. One column function serves the header, writing and reading, depending
 * on the mode of its TCSVColumns, so the order of its calls is the layout of the file.
 */
#include "eventdb/export/OLExport.h"

#include "eventdb/event/OLLookups.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

#include <span>

namespace {

struct TAdressCSV {
  MLText Label;
  // A pointer to the member, not its value, so that the same table can write a record, fill it
  // when reading and test it in IsEmpty.
  QString TOLAdressExport::*Wert;
};

// The order here is the order of the cells in the file. AdressColumns and ClubColumns take the
// number of blank cells from the size of this table, so a new entry is counted by itself.
const TAdressCSV AdressCSV[] = {
    {"Adr. Nachname", &TOLAdressExport::NachName},
    {"Adr. Vorname", &TOLAdressExport::Vorname},
    {"Strasse", &TOLAdressExport::Strasse},
    {"Zeile2", &TOLAdressExport::Zus},
    {"PLZ", &TOLAdressExport::PLZ},
    {"Adr. Ort", &TOLAdressExport::Ort},
    {"Tel", &TOLAdressExport::Tel},
    {"Tel_Mobile", &TOLAdressExport::Mobil},
    {"Fax", &TOLAdressExport::Fax},
    {"EMail", &TOLAdressExport::EMail},
};

// What has no member is put together when the label is filled.
struct TAdressLabel {
  MLText Name;
  int FeldId;
  // With nullptr the field gets the name text that the caller hands to WriteFelder.
  QString TOLAdressExport::*Wert;
};
struct TClubLabel {
  MLText Name;
  int FeldId;
  QString TOLClubExport::*Wert;
};
struct TKatLabel {
  MLText Name;
  int FeldId;
  QString TOLKatExport::*Wert;
};

const TAdressLabel AdressLabel[] = {
    {"Adr. Name", fidAdrName, nullptr},
    {"Strasse", fidStrasse, &TOLAdressExport::Strasse},
    {"PLZ", fidPLZ, &TOLAdressExport::PLZ},
    {"Adr. Ort", fidAdrOrt, &TOLAdressExport::Ort},
    {"Adr. Nachname", fidAdrNachname, &TOLAdressExport::NachName},
    {"Adr. Vorname", fidAdrVorname, &TOLAdressExport::Vorname},
    {"Zeile2", fidZeile2, &TOLAdressExport::Zus},
    {"Tel", fidTel, &TOLAdressExport::Tel},
    {"Tel_Mobile", fidMobil, &TOLAdressExport::Mobil},
    {"Fax", fidFax, &TOLAdressExport::Fax},
    {"EMail", fidEMail, &TOLAdressExport::EMail},
};

// "Verein" has no member: LoadLabelClub passes the text that FormatClubAbkOrt makes of place and
// abbreviation.
const TClubLabel ClubLabel[] = {
    {"Club-Nr.", fidClubNr, &TOLClubExport::ClubNr},
    {"Verein", fidVerein, nullptr},
    {"Ort", fidClubName, &TOLClubExport::Ort},
    {"Abk", fidClubAbk, &TOLClubExport::Abk},
    {"Nat", fidNat, &TOLClubExport::Nat},
    {"Club_Location", fidClubOrt, &TOLClubExport::ClubOrt},
    {"Region", fidRegion, &TOLClubExport::Region},
};

// The entry for events must stay the last one, because DefineKatLabelFields drops it for archives
// by cutting the table at its end.
const TKatLabel KatLabel[] = {
    {"Kategorien-Nr.", fidKatNr, &TOLKatExport::KatNr},
    {"Kurz", fidKatKurz, &TOLKatExport::KatKurz},
    {"Lang", fidKatLang, &TOLKatExport::KatLang},
    {"Kategorie Zusatztext", fidKatText, &TOLKatExport::KatTx}, // of events only
};

// A template because the three tables have entries of different types, and the classes come as a
// span of their table.
template <class TFelder> void DefineFelder(TVNLabelLayout &layout, const TFelder &felder)
{
  for (const auto &feld : felder)
    layout.InsertFeldDef(feld.Name, feld.FeldId);
}

// There is one name for the whole call, so all entries of a table without a member would show the
// same text.
template <class TRecord, class TFelder>
void WriteFelder(TVNLabelPrintBase &label, const TRecord &record, const TFelder &felder, const QString &name, int index)
{
  for (const auto &feld : felder)
    label.WriteFeld(feld.Wert ? record.*feld.Wert : name, feld.FeldId, index);
}

// The position is the index in TOLClubExport::Adressen, and LoadRecord reads one name for each
// element there, so there must be at least as many names as addresses.
const QString AdressIdNr[] = {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"};

} // namespace

// --- records

void TOLAdressExport::LoadRecord(const QVariant &adressNr, TTable &adress)
{
  // A Null converts to 0, so neither Null nor 0 starts a search. When the search succeeds, the
  // table is left on the row found.
  AdressOK = adressNr.toInt() > 0 && adress.Locate("IdNr", adressNr);
  // The texts are not cleared here. They are null only because the callers use a fresh record each
  // time.
  if (!AdressOK)
    return;
  Strasse = adress.Str("Strasse");
  Zus = adress.Str("Zus");
  PLZ = adress.Str("PLZ");
  Ort = adress.Str("Ort");
  NachName = adress.Str("Name");
  Vorname = adress.Str("Vorname");
  Tel = adress.Str("Tel");
  Mobil = adress.Str("Mobil");
  Fax = adress.Str("Fax");
  EMail = adress.Str("EMail");
}

bool TOLAdressExport::IsEmpty() const
{
  // Looks at the ten texts of the CSV table and not at AdressOK, so it also works for a record
  // that was filled from a file and never looked up.
  return std::ranges::all_of(AdressCSV, [this](const TAdressCSV &feld) { return (this->*feld.Wert).isEmpty(); });
}

void TOLClubExport::LoadRecord(const QVariant &clubNr, TTable &club, TTable *adressen)
{
  // Unlike with addresses only Null is ruled out, so a club number 0 is searched like any other.
  ClubOK = !clubNr.isNull() && club.Locate("ClubNr", clubNr);
  if (!ClubOK)
    return;
  ClubNr = club.Str("ClubNr");
  Abk = club.Str("Abk");
  Ort = club.Str("Ort");
  Nat = club.Str("Nat");
  ClubOrt = club.Str("ClubOrt");
  Region = club.Str("Region");
  Num1 = club.Str("Num1");
  Num2 = club.Str("Num2");
  Text1 = club.Str("Text1");
  Text2 = club.Str("Text2");
  // Without an address table the loop does not run and the three addresses keep AdressOK false.
  // The numbers are read from the row on which Locate has just put the club table.
  for (size_t i = 0; adressen && i < Adressen.size(); ++i)
    Adressen[i].LoadRecord(club.Value(AdressIdNr[i]), *adressen);
}

void TOLKatExport::LoadRecord(const QVariant &katNr, TTable &kat, TTable *katTyp)
{
  KatOK = !katNr.isNull() && kat.Locate("KatNr", katNr);
  if (!KatOK)
    return;
  KatNr = kat.Str("KatNr");
  KatKurz = kat.Str("KatKurz");
  KatLang = kat.Str("KatLang");
  Startgeld = VarToCurrStrEx(kat.Value("Startgeld"), true, false);
  Startgeld2 = VarToCurrStrEx(kat.Value("Startgeld2"), true, false);
  if (katTyp)
    KatTyp = GetKatTypName(kat.Value("KatTyp1"), *katTyp);
  if (kat.HasField("KatTx")) // of events only
    KatTx = kat.Str("KatTx");
  if (kat.HasField("StartgeldEt"))
    StartgeldEt = VarToCurrStrEx(kat.Value("StartgeldEt"), true, false);
  // Stops at the first stage for which the table has no field. With fields for stages 1 to 3 the
  // texts from stage 4 on stay null.
  for (int etappe = 1; etappe <= MaxEtappen && kat.HasField(Feld::KatAnzTeiln[etappe]); ++etappe)
    KatAnzTeiln[etappe] = VarToIntStrZero(kat.Value(Feld::KatAnzTeiln[etappe]), false);
  Geschlecht = VarToSexLetter(kat.Value("Maennlich"));
  KatDoResult = VarToBoolX0(kat.Value("KatDoResult"));
  AlterVon = kat.Str("AlterVon");
  AlterBis = kat.Str("AlterBis");
}

// --- CSV

// What does not exist has empty cells without text delimiters.

void AdressColumns(TCSVColumns &csv, TOLAdressExport &adress, const QString &suffix)
{
  // Only writing may take the short way. In a header or when reading, AdressOK is false in a fresh
  // record as well, but the columns must still be gone through. The blank cells keep all later
  // columns in their place.
  if (csv.IsWriting() && !adress.AdressOK)
    csv.Line.Empty(std::size(AdressCSV));
  else
    for (const auto &feld : AdressCSV)
      csv.TextColumn(feld.Label, adress.*feld.Wert, suffix);
}

void ClubColumns(TCSVColumns &csv, TOLClubExport &club, bool mitAdressen)
{
  // Must match the calls below: six columns for each club, then four for the numbers and texts and
  // 3 * 10 for the addresses, 40 in all. A column added below without changing this would shift
  // the cells behind a missing club.
  constexpr int cells = 6, cellsMitAdressen = cells + 4 + std::size(AdressIdNr) * std::size(AdressCSV);
  if (csv.IsWriting() && !club.ClubOK) {
    csv.Line.Empty(mitAdressen ? cellsMitAdressen : cells);
    return;
  }
  csv.PlainColumn("Club-Nr.", club.ClubNr)
      .TextColumn("Abk", club.Abk)
      .TextColumn("Ort", club.Ort)
      .TextColumn("Nat", club.Nat);
  csv.TextColumn("Club_Location", club.ClubOrt).TextColumn("Region", club.Region);
  if (!mitAdressen)
    return;
  csv.PlainColumn("Club_Num1", club.Num1).PlainColumn("Club_Num2", club.Num2);
  csv.TextColumn("Club_Text1", club.Text1).TextColumn("Club_Text2", club.Text2);
  // The suffixes 1 to 3 tell the equally named address columns apart. An address missing from an
  // existing club is blanked by AdressColumns itself.
  for (size_t i = 0; i < club.Adressen.size(); ++i)
    AdressColumns(csv, club.Adressen[i], QString::number(i + 1));
}

void ArKatColumns(TCSVColumns &csv, TOLKatExport &kat)
{
  csv.PlainColumn("Katnr", kat.KatNr)
      .TextColumn("Kurz", kat.KatKurz)
      .TextColumn("Lang", kat.KatLang)
      .TextColumn("Startgeld", kat.Startgeld);
  csv.TextColumn("Class_Classified", kat.KatDoResult).TextColumn("G_Sex", kat.Geschlecht);
  csv.PlainColumn("Alter von", kat.AlterVon).PlainColumn("Alter bis", kat.AlterBis);
  csv.TextColumn("Start_fee2", kat.Startgeld2).TextColumn("Cat_type", kat.KatTyp);
}

void KatColumns(TCSVColumns &csv, TOLKatExport &kat, bool alleEtappen)
{
  ArKatColumns(csv, kat);
  csv.TextColumn("Kategorie Zusatztext", kat.KatTx);
  // With a single limit it is that of stage 1, and the fee for each stage is left out.
  if (!alleEtappen) {
    csv.PlainColumn("Max. Teilnehmer", kat.KatAnzTeiln[1]);
    return;
  }
  csv.TextColumn("Startgeld/Etappe", kat.StartgeldEt);
  // Runs over all MaxEtappen stages, even where LoadRecord stopped earlier, so that each line has
  // as many cells as the header. The number and the translated text, "2 Max. Teilnehmer" in
  // German, are put together for the header only.
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    csv.PlainColumn("E_Stage", kat.KatAnzTeiln[etappe],
                    csv.IsHeader() ? QString::number(etappe) + " " + MLTranslate("Max. Teilnehmer") : QString());
}

QString LoadExportCSVLabelAdress(const QString &suffix)
{
  // Without a mode TCSVColumns collects the labels, so an empty record is enough.
  TCSVColumns csv;
  TOLAdressExport adress;
  AdressColumns(csv, adress, suffix);
  return csv.Line;
}

QString LoadExportCSVAdress(const QVariant &adressNr, TTable &adress)
{
  TCSVColumns csv(TCSVColumns::Write);
  TOLAdressExport record;
  record.LoadRecord(adressNr, adress);
  AdressColumns(csv, record);
  return csv.Line;
}

QString LoadExportCSVLabelClub(bool mitAdressen)
{
  TCSVColumns csv;
  TOLClubExport club;
  ClubColumns(csv, club, mitAdressen);
  return csv.Line;
}

QString LoadExportCSVClub(const QVariant &clubNr, TTable &club, TTable *adressen)
{
  TCSVColumns csv(TCSVColumns::Write);
  TOLClubExport record;
  record.LoadRecord(clubNr, club, adressen);
  // The pointer becomes the choice mitAdressen: a line with an address table has 40 cells and fits
  // only the header made with mitAdressen true.
  ClubColumns(csv, record, adressen);
  return csv.Line;
}

// --- labels

void DefineAdressLabelFields(TVNLabelLayout &layout)
{
  DefineFelder(layout, AdressLabel);
}

void DefineClubLabelFields(TVNLabelLayout &layout)
{
  DefineFelder(layout, ClubLabel);
}

void DefineKatLabelFields(TVNLabelLayout &layout, bool archiv)
{
  // The flag counts as 0 or 1: of the four entries an archive gets the first 4 - 1 = 3.
  DefineFelder(layout, std::span(KatLabel).first(std::size(KatLabel) - archiv));
}

bool LoadLabelAdress(TVNLabelPrintBase &label, const QVariant &adressNr, TTable &adress, int nameLayout, int index)
{
  TOLAdressExport record;
  record.LoadRecord(adressNr, adress);
  // A missing address writes nothing to the label, and the caller learns of it by the result.
  if (record.AdressOK)
    WriteFelder(label, record, AdressLabel, GetLayoutName(record.NachName, record.Vorname, nameLayout), index);
  return record.AdressOK;
}

bool LoadLabelClub(TVNLabelPrintBase &label, const QVariant &clubNr, TTable &club)
{
  TOLClubExport record;
  record.LoadRecord(clubNr, club);
  if (record.ClubOK)
    WriteFelder(label, record, ClubLabel, FormatClubAbkOrt(record.Ort, record.Abk), 0);
  return record.ClubOK;
}

bool LoadLabelKat(TVNLabelPrintBase &label, const QVariant &katNr, TTable &kat)
{
  TOLKatExport record;
  record.LoadRecord(katNr, kat);
  // No class field is composed, so the name stays empty.
  if (record.KatOK)
    WriteFelder(label, record, KatLabel, {}, 0);
  return record.KatOK;
}
