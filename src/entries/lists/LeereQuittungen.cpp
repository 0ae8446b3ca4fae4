/*
 * Prints the labels of a list as blank receipts with dotted lines. Print asks for the number,
 * keeps it and starts the label output of the list while a flag is up. By that flag the list can
 * tell this run from an ordinary one, and Load then writes as many labels as were asked for.
 */
#include "entries/lists/LeereQuittungen.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "reports/list/BaseReportForm.h"
#include "shell/forms/VNNummernForm.h"

#include <QScopedValueRollback>

void TLeereQuittungen::AddMenuItem(TBuild &menu, TBaseReportForm &list)
{
  menu.Item(VN(miQuittungLeer), "Leere Quittungen", "Leere Quittungen drucken", "", [this, &list] { Print(list); });
}

void TLeereQuittungen::Print(TBaseReportForm &list)
{
  const auto dialog = CreateDlg<TVNNummernForm>(&list, FAnzahl, MLText("Geben Sie die gewuenschte Anzahl an:"),
                                                MLText("Drucke leere Quittungen"));
  dialog->maxWert = 9;
  CopyFormIcon(miQuittungLeer, &*dialog);
  if (dialog->ShowModal() != mrOk || dialog->Nummer() <= 0)
    return;
  FAnzahl = dialog->Nummer();
  // Flag and title go back when RunOutput returns, also after an exception, so the labels have to
  // be written by then.
  const QScopedValueRollback<bool> printing(FIsPrinting, true);
  const QScopedValueRollback<QString> titel(list.ReportWriter.ListTitel, MLTranslate("Leere Quittungen"));
  list.RunOutput(agLabel);
}

void TLeereQuittungen::Load(TVNLabelPrintBase &labels, int etappe, TFelder felder) const
{
  felder += {fidWettkampf, WKDaten->Bez};
  if (etappe > 0 && WKDaten->IsMTWK())
    felder += {fidEtappe, WKDaten->EtappeName[etappe]};
  // With stage 0 an event of three stages gives its names the indexes 1 to 3.
  for (int nr = 1; etappe == 0 && nr <= WKDaten->IstEtappenAnz; ++nr)
    felder += {fidEtappe, WKDaten->EtappeName[nr], nr};

  for (int i = 0; i < FAnzahl; ++i) {
    labels.WriteNewLabel();
    // Dots go into all fields first, then the known ones are emptied and filled. Emptying is a
    // loop of its own because the stage name can occur several times under one id.
    labels.WriteFeldtextAll(QString(". ").repeated(50));
    for (const TFeldWert &feld : std::as_const(felder))
      labels.DeleteFields(feld.FeldId);
    for (const TFeldWert &feld : std::as_const(felder))
      labels.WriteFeld(feld.Text, feld.FeldId, feld.Index);
  }
}
