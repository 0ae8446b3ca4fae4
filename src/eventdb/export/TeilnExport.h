#pragma once
// Entries of the open event for CSV files, IOF XML and labels: one call for each entry of a list.
//
//     const TTeilnQuelle quelle{TeilnDB,    RefTeilnDB, RefTeamDB,  KatDB,       ClubDB, AdressDB,
//                               ZeitFormat, true,       NameLayout, "ResultList"};
//     line = TUrWKDaten::InitCSVLine() + LoadExportCSVTeilnTag(idNr, FormEtappe, quelle);
//     text = LoadExportXMLV3TeilnTag(idNr, FormEtappe, quelle, BahnenDB);
//     SetXMLPlatzhalter(text, XMLPosition, platz > 0 ? QString::number(platz) : "");

#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/export/OLExport.h"

class TVNLabelLayout;
class TVNLabelPrintBase;

// What a receiver of IOF XML 3.0 wants otherwise.
struct TXMLWahl {
  bool NurEigeneStartNr = false; // a bib only where the stage has a text of its own
  bool OhneClubId = false;
  bool AlsErsteEtappe = false; // whatever stage it is
  int NurEtappe = 0;           // of a list for all of them; 0 = all
  int StartMinuten = 0;        // by which his clock differs, in start lists
};

// What an export reads: the open tables of the list, and its choices.
struct TTeilnQuelle {
  TTable &Teiln, &RefTeiln; // RefTeiln is a second cursor, for the members of teams
  TTable &Team, &Kat, &Club, &Adress;
  TWKZeitFormat ZeitFormat = SSMMSS;
  bool NameIsTeam = false; // an entry of a team has the names and the result of the whole team
  int NameLayout = 0;
  QString XMLListenTyp{}; // what becomes of an entry in IOF XML: "EntryList", "StartList" or "ResultList"
  TErgRegeln Regeln = TErgRegeln::DesWettkampfs;
  TXMLWahl XML{};

  // For the members of a team, each of them for itself, while RefTeiln goes through them.
  TTeilnQuelle OfMembers() const
  {
    return {RefTeiln, RefTeiln, Team, Kat, Club, Adress, ZeitFormat, false, NameLayout, XMLListenTyp, Regeln, XML};
  }
};

// The values of an entry as texts.
struct TZRTeilnExport {
  template <class T> using TJeEtappe = TArray1<T, MaxEtappen>;

  bool TeilnOK = false; // it exists
  QString ClubNr, KatNr, StartNr, EntryIdNr, DBIdNr, IOFIdNr, NachName, Vorname, Jgg, Sex, GebDatumText;
  QString Num1, Num2, Num3, Text1, Text2, Text3, MietChip, Bezahlt, IstStartgeld;
  QString KatKurz, KatLang, MldKatNr, MldKatKurz, MldKatLang;
  QString Rang, RangPunkte, RangIOF, RangPunkteIOF, TeamIdNr, TeamName, Nat;
  bool Maennlich = true;
  int XMLJgg = -1;
  QDate GebDatum;
  TJeEtappe<QString> ChipNr, ChipNrBck, StBlock, XStartNr, AKKen, Start, Ziel, Zeit, NCKen, MldKen, GutZeit, StrafZeit,
      ncKommentar;
  TJeEtappe<TErgZeiten> ErgZeiten;
};

struct TTeilnExportZeiten {
  int VonEtappe = 1, BisEtappe = 1;
  bool Absolut = false; // start and finish as times of the clock
  bool Excel = false;   // as spreadsheets expect them
};

// With all that its CSV line holds. A file that says nothing of a value leaves it null.
struct TTeilnSatz : TZRTeilnExport {
  TOLClubExport Club;
  TOLAdressExport Adresse;
};

TZRTeilnExport LoadTeilnExport(int idNr, const TTeilnQuelle &quelle, const TTeilnExportZeiten &zeiten);

// --- CSV: the columns behind those of InitCSVLabel and InitCSVLine, also to read them
void TeilnColumns(TCSVColumns &csv, TTeilnSatz &teiln, int etappe, bool alleEtappen);
QString LoadExportCSVLabelTeilnTag(); // one stage, "0001_V12"
QString LoadExportCSVTeilnTag(int idNr, int etappe, const TTeilnQuelle &quelle);
QString LoadExportCSVLabelTeilnGesamt(); // all stages, "0002_V12"
QString LoadExportCSVTeilnGesamt(int idNr, int etappe, const TTeilnQuelle &quelle);
QString LoadExportCSVLabelKat();  // "0003_V12", "0008_V12"
QString LoadExportCSVLabelBahn(); // "0015_V12"

// --- IOF XML. The text is empty for an entry that does not exist, and has no line end at its end.
//
// In version 3.0 a team's leader stands for the team ("TeamStart" ...).
QString LoadExportXMLV3TeilnTag(int idNr, int etappe, const TTeilnQuelle &quelle, TTable &bahnen);
QString LoadExportXMLV3TeilnGesamt(int idNr, int etappe, const TTeilnQuelle &quelle, TTable *platzMem = nullptr);
// The entries of a list, or of one of its classes, as the standard wants them: in an entry list all teams come before
// the persons, in a start or result list behind them.
QStringList InXMLV3Order(QStringList entries, const QString &xmlListenTyp);
// Version 2.0.3. A result of one stage is left open in its element "Result".
QString LoadExportXMLBahnLaenge(const QVariant &bahnNr, TTable &bahnen); // what it has of his course
QString LoadExportXMLTeilnTag(int idNr, int etappe, const TTeilnQuelle &quelle);
QString LoadExportXMLTeilnGesamt(int idNr, int etappe, const TTeilnQuelle &quelle, TTable *platzMem = nullptr);

// What only the list knows stands as a placeholder in the results of one stage: each is replaced by elements or, with
// an empty text, removed with its line. Both versions have the position. The members of a team may have splits of their
// own; XMLSplitTime stands for all that are still open.
inline const QString XMLPosition = QStringLiteral("$$$$$"); // a number
inline const QString XMLTimeBehind = QStringLiteral("<TimeBehind %%%% /TimeBehind>");
inline const QString XMLScore = QStringLiteral("<Score %%%% /Score>");
inline const QString XMLSplitTime = QStringLiteral("<SplitTime %%%% /SplitTime>");
inline QString XMLSplitTimeOf(int idNr)
{
  return XMLSplitTime + '<' + QString::number(idNr) + '>';
}
void SetXMLPlatzhalter(QString &xml, const QString &platzhalter, const QString &text);

QVariant GetXMLAdressNr(const TTeilnQuelle &quelle); // Null in start and result lists: they get published
QString LoadExportXMLV3Person(const TZRTeilnExport &teiln, const QVariant &adressNr, TTable &adress);
QString LoadExportXMLV3Bahn(int bahnNr, int etappe, TTable &bahnen); // with its stage when that is above 0
QString XMLBahn(const TTable &bahnen, int etappe, const QString &laenge, const QString &steigung, int posten);
QString LoadExportXMLV3BahnAsKat(int bahnNr, TTable &bahnen);
QString LoadExportXMLV3KatExt(int katNr, int etappe, TTable &kat); // with fees and limits; stage 0 = all

// --- labels
void DefineTeilnLabelFields(TVNLabelLayout &layout, bool alleEtappen);
struct TTeilnLabelArt {
  bool Absolut = false;
  bool AlleEtappen = false; // the layout has fields for every stage
  bool FillAlle = false;    // and all of them are wanted, not only those up to this stage
};
bool LoadLabelTeiln(TVNLabelPrintBase &label, int idNr, int etappe, const TTeilnQuelle &quelle,
                    const TTeilnLabelArt &art = {});
bool LoadLabelBahn(TVNLabelPrintBase &label, int bahnNr, TTable &bahnen, int index = 0);
QString GetBahnLaengeStr(const TTable &bahnen);          // "4,5 km  120 Hm" of the current course
QString GetBahnPostenStr(int bahnNr, TTable &refBahnen); // "14/3 P"
