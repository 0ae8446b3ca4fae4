#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// "Liste der Sieger (Bahnen)": the winner of each course, and who is tied with him.
class TTolvaRptErgBahnenSiegerForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  bool NimmtTeil() override { return NimmtAnBahnTeil(); }
  void LoadRecord(int bahnNr) override;
};
