#pragma once

#include "results/lists/RptErgBaseForm.h"

// "Liste der Sieger (Bahnen)": the winner of each course, and who is tied with him.
class TRptErgBahnenSiegerForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  bool NimmtTeil() override { return NimmtAnBahnTeil(); }
  void LoadRecord(int bahnNr) override;
};
