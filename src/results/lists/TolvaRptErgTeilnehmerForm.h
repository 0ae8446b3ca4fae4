#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// "Ergebnis - Teilnehmer einzeln": runners or teams picked one by one, with their places in their classes.
class TTolvaRptErgTeilnehmerForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override;
};
