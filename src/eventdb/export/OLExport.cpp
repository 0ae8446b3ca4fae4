#include "eventdb/export/OLExport.h"

#include "eventdb/event/OLLookups.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"

#include <span>

namespace {

struct TAdressCSV {
  MLText Label;
  QString TOLAdressExport::*Wert;
};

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
    {"Adr. Name", 145, nullptr},
    {"Strasse", 7, &TOLAdressExport::Strasse},
    {"PLZ", 19, &TOLAdressExport::PLZ},
    {"Adr. Ort", 8, &TOLAdressExport::Ort},
    {"Adr. Nachname", 144, &TOLAdressExport::NachName},
    {"Adr. Vorname", 146, &TOLAdressExport::Vorname},
    {"Zeile2", 20, &TOLAdressExport::Zus},
    {"Tel", 32, &TOLAdressExport::Tel},
    {"Tel_Mobile", 143, &TOLAdressExport::Mobil},
    {"Fax", 33, &TOLAdressExport::Fax},
    {"EMail", 34, &TOLAdressExport::EMail},
};

const TClubLabel ClubLabel[] = {
    {"Club-Nr.", 6, &TOLClubExport::ClubNr}, {"Verein", 2, nullptr},
    {"Ort", 57, &TOLClubExport::Ort},        {"Abk", 58, &TOLClubExport::Abk},
    {"Nat", 46, &TOLClubExport::Nat},        {"Club_Location", 141, &TOLClubExport::ClubOrt},
    {"Region", 142, &TOLClubExport::Region},
};

const TKatLabel KatLabel[] = {
    {"Kategorien-Nr.", 9, &TOLKatExport::KatNr},
    {"Kurz", 15, &TOLKatExport::KatKurz},
    {"Lang", 3, &TOLKatExport::KatLang},
    {"Kategorie Zusatztext", 35, &TOLKatExport::KatTx}, // of events only
};

template <class TFelder> void DefineFelder(TVNLabelLayout &layout, const TFelder &felder)
{
  for (const auto &feld : felder)
    layout.InsertFeldDef(feld.Name, feld.FeldId);
}

template <class TRecord, class TFelder>
void WriteFelder(TVNLabelPrintBase &label, const TRecord &record, const TFelder &felder, const QString &name, int index)
{
  for (const auto &feld : felder)
    label.WriteFeld(feld.Wert ? record.*feld.Wert : name, feld.FeldId, index);
}

const QString AdressIdNr[] = {"AdressIdNr1", "AdressIdNr2", "AdressIdNr3"};

} // namespace

// --- records

void TOLAdressExport::LoadRecord(const QVariant &adressNr, TTable &adress)
{
  AdressOK = adressNr.toInt() > 0 && adress.Locate("IdNr", adressNr);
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

void TOLClubExport::LoadRecord(const QVariant &clubNr, TTable &club)
{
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
  Geschlecht = kat.Value("Maennlich");
  KatDoResult = kat.Bool("KatDoResult");
  AlterVon = kat.Str("AlterVon");
  AlterBis = kat.Str("AlterBis");
}

// --- CSV

QString LoadExportCSVLabelAdress(const QString &suffix)
{
  TCSVLine line;
  for (const auto &feld : AdressCSV)
    line.Label(feld.Label, suffix);
  return line;
}

QString LoadExportCSVAdress(const QVariant &adressNr, TTable &adress)
{
  TOLAdressExport record;
  record.LoadRecord(adressNr, adress);
  TCSVLine line;
  if (!record.AdressOK)
    return line.Empty(std::size(AdressCSV));
  for (const auto &feld : AdressCSV)
    line.Text(record.*feld.Wert);
  return line;
}

QString LoadExportCSVLabelClub(bool mitAdressen)
{
  TCSVLine line;
  line.Label("Club-Nr.").Label("Abk").Label("Ort").Label("Nat").Label("Club_Location").Label("Region");
  if (mitAdressen) {
    line.Label("Club_Num1").Label("Club_Num2").Label("Club_Text1").Label("Club_Text2");
    for (const QString suffix : {"1", "2", "3"})
      line.Add(LoadExportCSVLabelAdress(suffix));
  }
  return line;
}

QString LoadExportCSVClub(const QVariant &clubNr, TTable &club, TTable *adressen)
{
  constexpr int cells = 6, cellsMitAdressen = cells + 4 + std::size(AdressIdNr) * std::size(AdressCSV);
  TOLClubExport record;
  record.LoadRecord(clubNr, club);
  TCSVLine line;
  if (!record.ClubOK)
    return line.Empty(adressen ? cellsMitAdressen : cells);
  line.Value(record.ClubNr).Text(record.Abk).Text(record.Ort).Text(record.Nat).Text(record.ClubOrt).Text(record.Region);
  if (adressen) {
    line.Value(record.Num1).Value(record.Num2).Text(record.Text1).Text(record.Text2);
    for (const QString &field : AdressIdNr)
      line.Add(LoadExportCSVAdress(club.Value(field), *adressen));
  }
  return line;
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
  DefineFelder(layout, std::span(KatLabel).first(std::size(KatLabel) - archiv));
}

bool LoadLabelAdress(TVNLabelPrintBase &label, const QVariant &adressNr, TTable &adress, int nameLayout, int index)
{
  TOLAdressExport record;
  record.LoadRecord(adressNr, adress);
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
  if (record.KatOK)
    WriteFelder(label, record, KatLabel, {}, 0);
  return record.KatOK;
}
