// Labels, CSV, press text and IOF XML of the result lists. Points and places are those of the lines.

#include "results/lists/TolvaRptErgBaseForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/FieldText.h"
#include "reports/list/PresseText.h"
#include "scoring/ChipSatz.h"

// --- labels

void TTolvaRptErgBaseForm::DefineLabelFields()
{
  Wertung->DefineLabelFields(LabelLayout);
}

void TTolvaRptErgBaseForm::LoadLabelPrint(int idNr)
{
  // The place is taken from ReportMem and not worked out again, so the label agrees with the list.
  // It needs a build to have run before.
  Wertung->LoadLabel(*LabelPrintout, WertungOf(idNr), ReportMem.value(idNr), Quelle(true), fld_ZeitAbs->WKZeitAbs());
}

// --- the press text

QString TTolvaRptErgBaseForm::GetExportText()
{
  if (!Ist(elPresse))
    return TTeilnReportForm::GetExportText();
  const TPresseFelder felder = Wertung->Presse();
  // Reads the texts from the lines already written, so the press text shows what the list shows.
  const auto cells = [this](const TReportZeile &line, const QList<int> &feldIds) {
    QStringList texts;
    for (const int feldId : feldIds)
      texts += ReportWriter.GetRptColumnText(line.AZNr(), line.Zeilentext, feldId);
    return texts.join(' ');
  };
  const auto heading = [&](const TReportZeile &line) {
    // The IdNr of a header line is a class number here, while that of a runner's line is the
    // participant.
    if (!KatDB.Locate("KatNr", line.IdNr))
      return QString("???");
    return QString(KatDB.Str("KatLang") + PresseAnzahl(cells(line, {fidKatKurz})) + ' ' + cells(line, felder.Kopf));
  };
  const auto runner = [&](const TReportZeile &line) {
    if (!TeilnDB.Locate("IdNr", line.IdNr))
      return QString("???");
    // Place 3 gives "3) " before the name, and no place gives a single space.
    const QString platz = cells(line, {fidPlatz});
    return QString(platz + (platz.isEmpty() ? " " : ") ") + cells(line, felder.Teiln));
  };
  return PresseText(ReportWriter, heading, runner);
}

// --- CSV

QString TTolvaRptErgBaseForm::LoadExportCSVLabel()
{
  const bool mitSplits = Ist(elSplits);
  // The parts have to come in the same order as in LoadExportCSVLine, and both ask for elSplits,
  // or headings and values would not match.
  return WKDaten->InitCSVLabel(mitSplits ? "0014_V12" : "0012_V12") + LoadExportCSVLabelTeilnTag() +
         Wertung->CSVLabel(mitSplits);
}

QString TTolvaRptErgBaseForm::LoadExportCSVLine(int idNr)
{
  const QString line = TUrWKDaten::InitCSVLine() + LoadExportCSVTeilnTag(idNr, FormEtappe, Quelle(true)) +
                       Wertung->CSVZeile(WertungOf(idNr), KatOf(idNr), PlatzText(idNr, ReportMem.value(idNr)));
  // The chip data come after all other columns, so the part before them is laid out alike with and
  // without splits.
  return Ist(elSplits) ? line + Wertung->SatzMitLaufzeiten(TeilnDB, idNr).LoadExportCSV() : line;
}

// --- IOF XML

QString TTolvaRptErgBaseForm::LoadExportXMLLine(int idNr)
{
  QString xml = LoadExportXMLV3TeilnTag(idNr, FormEtappe, Quelle(true), BahnenDB);
  // Each placeholder of the participant's XML has to be replaced, even by an empty text as for the
  // time behind, or it would remain in the file.
  SetXMLPlatzhalter(xml, XMLPosition, VarToIntStrZero(ReportMem.value(idNr), false));
  SetXMLPlatzhalter(xml, XMLTimeBehind, {});
  SetXMLPlatzhalter(xml, XMLScore, Wertung->XMLScores(WertungOf(idNr)));
  SetXMLPlatzhalter(xml, XMLSplitTime,
                    Ist(elSplits) ? Wertung->SatzMitLaufzeiten(TeilnDB, idNr).LoadExportXMLV3() : QString());
  return xml;
}
