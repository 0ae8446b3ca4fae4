#include "entries/lists/ZRRptMldKategorienForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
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
  ReportWriter.IsSpecialFormat = LabelLayout.IsSpecialFormat = WKDaten->IsMTWK();
}

// What line and label both tell of the current class.
TFelder TZRRptMldKategorienForm::DetailFelder(bool withCurrency)
{
  const auto betrag = [&](const char *field) { return VarToCurrStrEx(KatDB.Value(field), true, withCurrency); };
  TFelder felder{
      {fidStartgeld, betrag("Startgeld")},
      {fidStartgeld2, betrag("Startgeld2")},
      {fidWertung, VarToBoolStrEx(KatDB.Value("KatDoResult"), true)},
      {fidGeschlecht, VarToSexStr(KatDB.Value("Maennlich"))},
      {fidAlterVon, KatDB.Str("AlterVon")},
      {fidAlterBis, KatDB.Str("AlterBis")},
      {fidKatTyp, GetKatTypName(KatDB.Value("KatTyp1"), KatTypDB)},
  };
  if (!ReportWriter.IsSpecialFormat)
    return felder + TFelder{{fidMaxTeiln, MaxTeiln(KatDB, 1)}};
  felder += {fidStartgeldEt, betrag("StartgeldEt")};
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    felder += {fidMaxTeiln, MaxTeiln(KatDB, etappe), etappe};
  return felder;
}

void TZRRptMldKategorienForm::LoadRecord(int katNr)
{
  if (!KatDB.Locate("KatNr", katNr))
    return;
  TZeile zeile = Zeile(1).Add(KatFelder(KatDB)).Add(DetailFelder(true));
  zeile.Set(fidKatNr, VarToIntStrZero(katNr, false)).Set(fidKatText, KatDB.Str("KatTx"));
  zeile.Set(fidStartPlatz, VarToIntStrZero(KatDB.Value(Feld::StartPlatz[1]), false)).Write(katNr);
}

void TZRRptMldKategorienForm::DefineLabelFields()
{
  OfferLabelFelder({fidStartgeld});
  if (LabelLayout.IsSpecialFormat)
    OfferLabelFelder({fidStartgeldEt});
  OfferLabelFelder({fidKatTyp, fidStartgeld2, fidGeschlecht, fidWertung, fidAlterVon, fidAlterBis, fidMaxTeiln});
  DefineKatLabelFields(LabelLayout);
}

void TZRRptMldKategorienForm::LoadLabelPrint(int katNr)
{
  if (LoadLabelKat(*LabelPrintout, katNr, KatDB))
    WriteLabelFelder(DetailFelder(false));
}

QString TZRRptMldKategorienForm::LoadExportCSVLabel()
{
  return WKDaten->InitCSVLabel(WKDaten->IsMTWK() ? "0008_V12" : "0003_V12") + LoadExportCSVLabelKat();
}

QString TZRRptMldKategorienForm::LoadExportCSVLine(int katNr)
{
  TOLKatExport kat;
  kat.LoadRecord(katNr, KatDB, &KatTypDB);
  if (!kat.KatOK)
    return "???";
  TCSVColumns csv(TCSVColumns::Write);
  KatColumns(csv, kat, WKDaten->IsMTWK());
  return TUrWKDaten::InitCSVLine() + csv.Line;
}
