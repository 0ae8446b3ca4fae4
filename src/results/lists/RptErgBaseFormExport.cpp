// Labels, CSV, press text and IOF XML of the result lists. Points and places are those of the lines.

#include "results/lists/RptErgBaseForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/FieldText.h"
#include "reports/list/PresseText.h"

// --- labels

void TRptErgBaseForm::DefineLabelFields()
{
  Wertung->DefineLabelFields(LabelLayout, HatMtPunkte());
}

void TRptErgBaseForm::LoadLabelPrint(int idNr)
{
  Wertung->LoadLabel(*LabelPrintout, WertungOf(idNr), ReportMem.value(idNr), Quelle(true), fld_ZeitAbs->WKZeitAbs());
}

// --- the press text

QString TRptErgBaseForm::GetExportText()
{
  if (!Ist(elPresse))
    return TTeilnReportForm::GetExportText();
  const TPresseFelder felder = Wertung->Presse();
  const auto cells = [this](const TReportZeile &line, const QList<int> &feldIds) {
    QStringList texts;
    for (const int feldId : feldIds)
      texts += ReportWriter.GetRptColumnText(line.AZNr(), line.Zeilentext, feldId);
    return texts.join(' ');
  };
  const auto heading = [&](const TReportZeile &line) {
    if (!KatDB.Locate("KatNr", line.IdNr))
      return QString("???");
    return QString(KatDB.Str("KatLang") + PresseAnzahl(cells(line, {fidKatKurz})) + ' ' + cells(line, felder.Kopf));
  };
  const auto runner = [&](const TReportZeile &line) {
    WertungOf(line.IdNr); // may move the table
    if (!TeilnDB.Locate("IdNr", line.IdNr))
      return QString("???");
    const TZeile zeile =
        TeilnZeile(azTeiln, line.IdNr, ReportMem.value(line.IdNr)); // whole: names go on below the line
    QStringList texts;
    for (const int feldId : felder.Teiln)
      texts += zeile.Text(feldId);
    const QString platz = zeile.Text(fidPlatz);
    QString text = platz + (platz.isEmpty() ? " " : ") ") + texts.join(' ');
    for (const TFeldWert &punkte : Wertung->PunkteFelder(WertungOf(line.IdNr))) // in place of the time
      if (punkte.FeldId == fidGesamtzeit)
        text += punkte.Text;
    return text;
  };
  return PresseText(ReportWriter, heading, runner);
}

// --- CSV

QString TRptErgBaseForm::LoadExportCSVLabel()
{
  if (IsSpecialFormat)
    return WKDaten->InitCSVLabel(MtPunkte.IsAngewendet() ? "0013a_V12" : "0013_V12") + LoadExportCSVLabelTeilnGesamt() +
           Wertung->CSVLabel();
  return WKDaten->InitCSVLabel(Ist(elSplits) ? "0014_V12" : "0012_V12") + LoadExportCSVLabelTeilnTag() +
         Wertung->CSVLabel();
}

QString TRptErgBaseForm::LoadExportCSVLine(int idNr)
{
  const auto load = IsSpecialFormat ? LoadExportCSVTeilnGesamt : LoadExportCSVTeilnTag;
  return TUrWKDaten::InitCSVLine() + load(idNr, FormEtappe, Quelle(true)) +
         Wertung->CSVZeile(WertungOf(idNr), KatOf(idNr), PlatzText(idNr, ReportMem.value(idNr).Platz), Quelle(true));
}

// --- IOF XML

void TRptErgBaseForm::UseXMLResultList()
{
  if (!Ist(elFunkzeiten))
    UseXMLExport("ResultList", "ClassResult");
  ReportWriter.AllowXML = Wertung->Eigenheiten().MitXML2;
}

QString TRptErgBaseForm::LoadExportXMLLine(int idNr)
{
  return Wertung->XMLTeiln(WertungOf(idNr), ReportMem.value(idNr), Quelle(true), ReportWriter.ExportTyp);
}
