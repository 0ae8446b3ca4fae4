// Labels, CSV, press text and IOF XML of the result lists. Points and places are those of the lines.

#include "results/lists/TolvaRptErgBaseForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "foundation/text/LocaleFormats.h"
#include "reports/list/PresseText.h"
#include "results/ScoreLabel.h"
#include "scoring/ScoreAuswertung.h"

namespace {
constexpr int CSVPosten = 64;

QString XMLScores(const TTeilnWertung &wertung)
{
  const std::pair<const char *, int> scores[] = {{"Score", wertung.Ergebnis.Punkte},
                                                 {"Points", wertung.ScorePunkte},
                                                 {"Penalty", wertung.ScoreStrafe},
                                                 {"XtraPoints", wertung.XtraPunkte}};
  TXMLText xml;
  for (const auto &[type, punkte] : scores)
    xml.Tag("Score", QString::number(punkte), {{"type", type}});
  return xml.Text() + "\r\n";
}
} // namespace

TScoreChipSatz &TTolvaRptErgBaseForm::SatzMitLaufzeiten(int idNr)
{
  Auswertung->Satz.Clear();
  if (TeilnDB.Locate("IdNr", idNr))
    Auswertung->Evaluate(TeilnDB, true);
  Auswertung->Satz.CalcErgStempel();
  Auswertung->Satz.ExcelFormat = AppCfg->ExcelFormat;
  return Auswertung->Satz;
}

// --- labels

void TTolvaRptErgBaseForm::DefineLabelFields()
{
  DefineScoreLabelFields(LabelLayout);
}

void TTolvaRptErgBaseForm::LoadLabelPrint(int idNr)
{
  LoadScoreLabel(*LabelPrintout, WertungOf(idNr), ReportMem.value(idNr), Quelle(true), Auswertung->Tabellen,
                 fld_ZeitAbs->WKZeitAbs());
}

// --- the press text

QString TTolvaRptErgBaseForm::GetExportText()
{
  if (!Ist(elPresse))
    return TTeilnReportForm::GetExportText();
  const auto cells = [this](const TReportZeile &line, const QList<int> &feldIds) {
    QStringList texts;
    for (const int feldId : feldIds)
      texts += ReportWriter.GetRptColumnText(line.AZNr(), line.Zeilentext, feldId);
    return texts.join(' ');
  };
  const auto heading = [&](const TReportZeile &line) {
    if (!KatDB.Locate("KatNr", line.IdNr))
      return QString("???");
    return QString(KatDB.Str("KatLang") + PresseAnzahl(cells(line, {fidKatKurz})) + ' ' +
                   cells(line, {fidBahnPosten, fidZeitlimit}));
  };
  const auto runner = [&](const TReportZeile &line) {
    if (!TeilnDB.Locate("IdNr", line.IdNr))
      return QString("???");
    const QString platz = cells(line, {fidPlatz});
    return QString(platz + (platz.isEmpty() ? " " : ") ") +
                   cells(line, {fidName, fidVerein, fidZeit, fidScoreErgebnis}));
  };
  return PresseText(ReportWriter, heading, runner);
}

// --- CSV

QString TTolvaRptErgBaseForm::LoadExportCSVLabel()
{
  TCSVLine line;
  line.Add(WKDaten->InitCSVLabel(Ist(elSplits) ? "0014_V12" : "0012_V12")).Add(LoadExportCSVLabelTeilnTag());
  line.Label("Bahnnummer").Label("Bahn").Label("Bahn Posten").Label("Score_MaxPunkte").Label("Zeitlimit");
  line.Label("Platz").Label("Score Ergebnis").Label("Score_Punkte").Label("Score Strafe");
  line.Label("Score_PunkteManuell").Label("Score_Kommentar");
  if (!Ist(elSplits))
    return line;
  line.Label("Startstempel").Label("Zielstempel");
  for (int i = 1; i <= CSVPosten; ++i) {
    const QString nr = QString::number(i);
    line.Label("Posten", nr).Label("Punkte", nr).Label("Stempel", nr);
  }
  return line;
}

QString TTolvaRptErgBaseForm::LoadExportCSVLine(int idNr)
{
  TCSVLine line;
  line.Add(TUrWKDaten::InitCSVLine()).Add(LoadExportCSVTeilnTag(idNr, FormEtappe, Quelle(true)));
  const TKatInfo kat = KatOf(idNr);
  const int bahnNr = kat.BahnNr.toInt();
  if (BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1})) {
    line.Value(QString::number(bahnNr)).Text(BahnenDB.Str("Bez"));
    line.Value(QString::number(TZRWKDaten::GetPostenAnz(bahnNr, BahnenDB).Posten));
    line.Value(QString::number(GetBahnScoreMax(bahnNr, BahnenDB, PosbesDB)));
  } else {
    line.Empty(4);
  }
  line.Value(ZeitText(kat.ZeitLimit)).Value(PlatzText(idNr, ReportMem.value(idNr)));
  const TTeilnWertung &wertung = WertungOf(idNr);
  for (const int punkte : {wertung.Ergebnis.Punkte, wertung.ScorePunkte, wertung.ScoreStrafe, wertung.XtraPunkte})
    line.Value(QString::number(punkte));
  line.Text(wertung.XtraPunkteText);
  if (Ist(elSplits))
    line.Add(SatzMitLaufzeiten(idNr).LoadExportCSV());
  return line;
}

// --- IOF XML

QString TTolvaRptErgBaseForm::LoadExportXMLLine(int idNr)
{
  QString xml = LoadExportXMLV3TeilnTag(idNr, FormEtappe, Quelle(true), BahnenDB);
  SetXMLPlatzhalter(xml, XMLPosition, VarToIntStrZero(ReportMem.value(idNr), false));
  SetXMLPlatzhalter(xml, XMLTimeBehind, {});
  SetXMLPlatzhalter(xml, XMLScore, XMLScores(WertungOf(idNr)));
  SetXMLPlatzhalter(xml, XMLSplitTime, Ist(elSplits) ? SatzMitLaufzeiten(idNr).LoadExportXMLV3() : QString());
  return xml;
}
