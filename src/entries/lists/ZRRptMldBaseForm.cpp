#include "entries/lists/ZRRptMldBaseForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"

void TZRRptMldBaseForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 2200;
  if (IsSpecialFormat)
    fld_MT->hide();
}

void TZRRptMldBaseForm::WriteCaption()
{
  if (IsSpecialFormat)
    setWindowTitle(Titel() + " - " + MLTranslate("Alle Etappen"));
  else
    setWindowTitle(fld_MT->isHidden() ? Titel() : Titel() + " - " + WKDaten->EtappeName[FormEtappe]);
}

bool TZRRptMldBaseForm::NimmtTeil()
{
  return IsSpecialFormat || TeilnDB.Bool(Feld::MldKen[FormEtappe]);
}

// Columns of stages that are not held stay blank, so a layout that shows all six fits every event.
void TZRRptMldBaseForm::UpdateColumnHeaders()
{
  if (!IsSpecialFormat)
    return;
  for (const TEtappenSpalte &spalte : std::as_const(EtappenSpalten))
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
      const QString caption = MLTranslate(spalte.Caption) + ' ' + QString::number(etappe);
      ReportWriter.UpdateRptColumnHeader(1, etappe <= WKDaten->IstEtappenAnz ? caption : QString(), spalte.FeldId,
                                         etappe);
    }
}

void TZRRptMldBaseForm::DoAfterReport()
{
  if (!IsSpecialFormat)
    return;
  QList<int> layout{ReportWriter.ReportId, ReportWriter.aktLAyoutId};
  bool fits = true;
  for (const TEtappenSpalte &spalte : std::as_const(EtappenSpalten)) {
    const int shown = ReportWriter.GetAnzReihenFelder(1, spalte.FeldId);
    fits &= shown == WKDaten->IstEtappenAnz || shown == MaxEtappen || (shown == 0 && !spalte.IsRequired);
    layout += shown;
  }
  if (std::exchange(FCheckedLayout, layout) != layout && !fits)
    MeldungDlg(this, "Ueberpruefen Sie die Spaltenanzahl",
               "Eine oder mehrere Felder entsprechen nicht der Anzahl Etappen.\\\\n"
               "Sie sollten ggf. ein neues Berichtslayout erzeugen und dieses anpassen.");
}
