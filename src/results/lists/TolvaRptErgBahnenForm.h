#pragma once

#include "results/lists/TolvaRptErgBaseForm.h"

// "Ergebnis nach Bahnen": all who run a course are ranked together, whatever their class.
class TTolvaRptErgBahnenForm : public TTolvaRptErgBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptErgBaseForm::TTolvaRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  bool NimmtTeil() override { return NimmtAnBahnTeil(); }
  void LoadRecord(int bahnNr) override;
  QString LoadExportXMLGroup(int bahnNr) override; // each course as a class
};
