#pragma once
// Runners and classes of an archive for CSV files, IOF XML and labels. Clubs and addresses of an archive are written by
// the functions of OLExport.h.
//
//     const TArchivTabellen archiv{ArTeilnDB, ArAdressDB, ArClubDB, ArKatDB};
//     line.Add(LoadExportCSVArTeiln(idNr, archiv));
//
// A runner who does not exist gives "???", an empty text, or false.

#include "eventdb/export/OLExport.h"
#include "platform/tables/Table.h"

class TVNLabelLayout;
class TVNLabelPrintBase;

struct TArchivTabellen { // open
  TTable &ArTeiln, &ArAdress, &ArClub, &ArKat;
};

struct TArchivTeilnExport {
  void LoadRecord(const QVariant &idNr, TTable &arTeiln, TTable &arKat);
  bool TeilnOK = false;
  QString ClubNr, KatNr, DBIdNr, IOFIdNr, NachName, Vorname, Jgg, Num1, Num2, Num3, Text1, Text2, Text3, MietChip,
      KatKurz, KatLang, ChipNr, ChipNrEmit, Rang, RangPunkte;
  QVariant Maennlich;
  int XMLJgg = -1; // -1 = no year that a date can have
};

// With all that its CSV line holds. A file that says nothing of a value leaves it null.
struct TArTeilnSatz : TArchivTeilnExport {
  QString Sex; // M or F
  TOLClubExport Club;
  TOLAdressExport Adresse;
};
void ArTeilnColumns(TCSVColumns &csv, TArTeilnSatz &teiln); // "0009a"

QString LoadExportCSVLabelArTeiln();
QString LoadExportCSVArTeiln(const QVariant &idNr, const TArchivTabellen &archiv);
QString LoadExportCSVLabelArKat();

QString LoadExportXMLV3ArTeiln(const QVariant &idNr, const TArchivTabellen &archiv); // a competitor of IOF XML 3.0
QString LoadExportXMLV3ArKatExt(const QVariant &katNr, TTable &arKat);
QString LoadExportXMLArTeiln(const QVariant &idNr, const TArchivTabellen &archiv); // of version 2.0.3

void DefineArTeilnLabelFields(TVNLabelLayout &layout);
bool LoadLabelArTeiln(TVNLabelPrintBase &label, const QVariant &idNr, TTable &arTeiln, TTable &arKat, int nameLayout);
