/*
 * Writes the classes of an event as list lines, labels and CSV lines. DetailFelder and MeldeFelder
 * read the row on which KatDB stands, so it has to be placed on the class before they are called.
 * The list asks them for amounts with the currency, the labels for amounts without. MeldeFelder
 * and Columns are virtual, so a derived form can change the fields and the CSV columns and keep
 * the rest.
 */
#include "entries/lists/ZRRptMldKategorienForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/TeilnExport.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TZRRptMldKategorienForm> Registration;

static QString MaxTeiln(const TTable &kat, int etappe)
{
  return VarToIntStrZero(kat.Value(Feld::KatAnzTeiln[etappe]), false);
}

void TZRRptMldKategorienForm::InitReport()
{
  HelpContext = 2200;
  UseListen({{2010001, "Kategorien", "", 0, 2010001}});
  UseAuswahl(KatAuswahl());
  UseTable(KatDB, "Kat");
  UseTable(KatTypDB, "KatTyp");
  UseCSVExport();
  // List and labels get the same flag. It is set when the form shows the data of WKDaten itself
  // and that event is of the IsMTWK kind.
  ReportWriter.IsSpecialFormat = LabelLayout.IsSpecialFormat = Daten() == WKDaten.get() && WKDaten->IsMTWK();
}

// What line and label both tell of the current class.
TFelder TZRRptMldKategorienForm::DetailFelder(bool withCurrency)
{
  const auto betrag = [&](const char *field) { return VarToCurrStrEx(KatDB.Value(field), true, withCurrency); };
  return {
      {fidStartgeld, betrag("Startgeld")},
      {fidStartgeld2, betrag("Startgeld2")},
      {fidWertung, VarToBoolStrEx(KatDB.Value("KatDoResult"), true)},
      {fidGeschlecht, VarToSexStr(KatDB.Value("Maennlich"))},
      {fidAlterVon, KatDB.Str("AlterVon")},
      {fidAlterBis, KatDB.Str("AlterBis")},
      {fidKatTyp, GetKatTypName(KatDB.Value("KatTyp1"), KatTypDB)},
  };
}

// In the plain format there is one limit, that of stage 1. In the special format the fee for a
// stage is added and each stage has its limit under its own index: three stages give fidMaxTeiln
// at 1, 2 and 3.
TFelder TZRRptMldKategorienForm::MeldeFelder(bool withCurrency)
{
  TFelder felder{{fidKatText, KatDB.Str("KatTx")},
                 {fidStartPlatz, VarToIntStrZero(KatDB.Value(Feld::StartPlatz[1]), false)}};
  if (!ReportWriter.IsSpecialFormat)
    return felder + TFelder{{fidMaxTeiln, MaxTeiln(KatDB, 1)}};
  felder += {fidStartgeldEt, VarToCurrStrEx(KatDB.Value("StartgeldEt"), true, withCurrency)};
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    felder += {fidMaxTeiln, MaxTeiln(KatDB, etappe), etappe};
  return felder;
}

void TZRRptMldKategorienForm::LoadRecord(int katNr)
{
  if (!KatDB.Locate("KatNr", katNr))
    return;
  TZeile zeile = Zeile(1).Add(KatFelder(KatDB)).Add(DetailFelder(true)).Add(MeldeFelder(true));
  zeile.Set(fidKatNr, VarToIntStrZero(katNr, false)).Write(katNr);
}

void TZRRptMldKategorienForm::DefineLabelFields()
{
  OfferLabelFelder({fidStartgeld});
  // The same flag value makes MeldeFelder fill this field, so it is offered just when it can have
  // a content.
  if (LabelLayout.IsSpecialFormat)
    OfferLabelFelder({fidStartgeldEt});
  OfferLabelFelder({fidKatTyp, fidStartgeld2, fidGeschlecht, fidWertung, fidAlterVon, fidAlterBis, fidMaxTeiln});
  DefineKatLabelFields(LabelLayout);
}

void TZRRptMldKategorienForm::LoadLabelPrint(int katNr)
{
  if (LoadLabelKat(*LabelPrintout, katNr, KatDB))
    WriteLabelFelder(DetailFelder(false) + MeldeFelder(false));
}

QString TZRRptMldKategorienForm::LoadExportCSVLabel()
{
  // The header id hangs on the same IsMTWK test as the columns of the lines in Columns; change
  // both together.
  return WKDaten->InitCSVLabel(WKDaten->IsMTWK() ? "0008_V12" : "0003_V12") + LoadExportCSVLabelKat();
}

void TZRRptMldKategorienForm::Columns(TCSVColumns &csv, TOLKatExport &kat) const
{
  KatColumns(csv, kat, WKDaten->IsMTWK());
}

QString TZRRptMldKategorienForm::LoadExportCSVLine(int katNr)
{
  TOLKatExport kat;
  kat.LoadRecord(katNr, KatDB, &KatTypDB);
  // A class that cannot be loaded still gives a line, with this mark instead of values.
  if (!kat.KatOK)
    return "???";
  TCSVColumns csv(TCSVColumns::Write);
  Columns(csv, kat);
  return TUrWKDaten::InitCSVLine() + csv.Line;
}
