#pragma once

#include "finish/Verbleib.h"
#include "finish/lists/ZRRptZielReportsBaseForm.h"

// "Fehlende Teilnehmer": who is still out, and of whom the time or the card is lacking.
class TZRRptZielReportsPruefenForm : public TZRRptZielReportsBaseForm
{
  Q_OBJECT
public:
  using TZRRptZielReportsBaseForm::TZRRptZielReportsBaseForm;

protected:
  void InitReport() override;
  void LoadSelectedRecords() override;

private:
  QList<int> ListedTeiln();
  void LoadZusammenfassung();
  void LoadTeiln(int idNr, TVerbleibArt art);
  void LoadFremdeChips();
  TFelder StempelFelder(int idNr);
  QString GetFunkStempelStr(int idNr) const;

  TStationsStempel FStempel;
  TVerbleib FVerbleib;
};
