#pragma once
// Addresses, clubs and classes for CSV files, labels and IOF XML. The tables are those of an event or of an archive.
//
//     line.Add(LoadExportCSVClub(clubNr, ClubDB));
//     xml.Add(LoadExportXMLV3Club(clubNr, ClubDB, AdressDB, "EntryList"));
//
// What does not exist gives empty cells, an empty text, or false. XML texts have no line end at their end.

#include "eventdb/tables/Felder.h"
#include "foundation/exchange/CSVLine.h"
#include "platform/tables/Table.h"

class TVNLabelLayout;
class TVNLabelPrintBase;

struct TOLAdressExport {
  void LoadRecord(const QVariant &adressNr, TTable &adress);
  bool IsEmpty() const;
  bool AdressOK = false;
  QString Strasse, Zus, PLZ, Ort, NachName, Vorname, Tel, Mobil, Fax, EMail;
};

struct TOLClubExport {
  void LoadRecord(const QVariant &clubNr, TTable &club, TTable *adressen = nullptr);
  bool ClubOK = false;
  QString ClubNr, Abk, Ort, Nat, ClubOrt, Region, Num1, Num2, Text1, Text2;
  std::array<TOLAdressExport, 3> Adressen;
};

struct TOLKatExport {
  void LoadRecord(const QVariant &katNr, TTable &kat, TTable *katTyp = nullptr); // without types KatTyp stays empty
  bool KatOK = false;
  QString KatNr, KatKurz, KatLang, KatTx, KatTyp, AlterVon, AlterBis, Startgeld, Startgeld2, StartgeldEt;
  QString Geschlecht;  // M, F, or B for both
  QString KatDoResult; // X when it is ranked, else 0
  TArray1<QString, MaxEtappen> KatAnzTeiln;
};

// --- CSV: the columns of the layouts, which also read what they write; a text is null where nothing was read
void AdressColumns(TCSVColumns &csv, TOLAdressExport &adress, const QString &suffix = {});
void ClubColumns(TCSVColumns &csv, TOLClubExport &club, bool mitAdressen); // with them "0004"
void ArKatColumns(TCSVColumns &csv, TOLKatExport &kat);                    // "0011_V12"
void KatColumns(TCSVColumns &csv, TOLKatExport &kat, bool alleEtappen);    // "0003_V12", "0008_V12"

// Each cell with its delimiter.
QString LoadExportCSVLabelAdress(const QString &suffix = {});
QString LoadExportCSVAdress(const QVariant &adressNr, TTable &adress);
QString LoadExportCSVLabelClub(bool mitAdressen = false);
QString LoadExportCSVClub(const QVariant &clubNr, TTable &club,
                          TTable *adressen = nullptr); // with them its three addresses

// --- labels
void DefineAdressLabelFields(TVNLabelLayout &layout);
void DefineClubLabelFields(TVNLabelLayout &layout);
void DefineKatLabelFields(TVNLabelLayout &layout, bool archiv = false);
bool LoadLabelAdress(TVNLabelPrintBase &label, const QVariant &adressNr, TTable &adress, int nameLayout, int index = 0);
bool LoadLabelClub(TVNLabelPrintBase &label, const QVariant &clubNr, TTable &club);
bool LoadLabelKat(TVNLabelPrintBase &label, const QVariant &katNr, TTable &kat);

// --- IOF XML 3.0. The addresses of a club are in entry lists and competitor lists only.
QString LoadExportXMLV3Adress(const QVariant &adressNr, TTable &adress);  // where to write to
QString LoadExportXMLV3Contact(const QVariant &adressNr, TTable &adress); // telephone and e-mail, behind all addresses
QString LoadExportXMLV3Club(const QVariant &clubNr, TTable &club, TTable &adress, const QString &xmlListenTyp,
                            bool mitId = true);
QString LoadExportXMLV3Kat(const QVariant &katNr, TTable &kat);

// --- IOF XML 2.0.3. Start and result lists name classes only; other lists number them too.
QString LoadExportXMLAdress(const QVariant &adressNr, TTable &adress);     // a person to write to
QString LoadExportXMLAdressTele(const QVariant &adressNr, TTable &adress); // only the address itself
QString LoadExportXMLClub(const QVariant &clubNr, TTable &club, TTable &adress, const QString &xmlListenTyp);
QString LoadExportXMLKat(const QVariant &katNr, TTable &kat, const QString &xmlListenTyp);
QString LoadExportXMLBahn(const QVariant &bahnNr, TTable &bahnen, const QString &xmlListenTyp); // a course as class
