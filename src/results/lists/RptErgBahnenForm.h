#pragma once

#include "results/lists/RptErgBaseForm.h"

// "Ergebnis nach Bahnen": all who run a course are ranked together, whatever their class.
class TRptErgBahnenForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  bool NimmtTeil() override { return NimmtAnBahnTeil(); }
  void LoadRecord(int bahnNr) override;
  QString LoadExportXMLGroup(int bahnNr) override; // each course as a class

private:
  int ErsteKat(int bahnNr);
};
