#pragma once

#include "results/lists/RptErgBaseForm.h"

// "Ergebnis - Teilnehmer einzeln": runners or teams picked one by one, with their places in their classes.
class TRptErgTeilnehmerForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void LoadRecord(int idNr) override;
};
