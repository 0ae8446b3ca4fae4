/*
 * Writes the winners of each course, one line for each of those tied, without headers.
 */
#include "results/lists/TolvaRptErgBahnenSiegerForm.h"

static const TFormRegistration<TTolvaRptErgBahnenSiegerForm> Registration;

void TTolvaRptErgBahnenSiegerForm::InitReport()
{
  TTolvaRptErgBaseForm::InitReport();
  UseErgListen({{5500016, "Liste der Sieger (Bahnen)", "", elMitTeams}});
  UseGruppierung(NachBahnen);
  ReportWriter.TeilnReportTyp = rtPlain; // it has no headers
}

void TTolvaRptErgBahnenSiegerForm::LoadRecord(int)
{
  const QList<int> teiln = TeilnDerGruppe();
  // If two of 12 runners tie, the first line shows the course and the 12, and the second leaves
  // these fields empty.
  if (KatDerBahn(teiln).EtOK)
    LoadSieger(teiln, {fidAnzahl, fidBahnNr, fidBahn, fidBahnPosten, fidBahnLaenge},
               {{fidAnzahl, QString::number(teiln.size())}});
}
