#pragma once

#include "reports/list/GeaenderteKategorien.h"
#include "results/lists/RptErgBaseForm.h"

// "Ergebnis nach Kategorien": preliminary, official, or with split times.
class TRptErgKategorienForm : public TRptErgBaseForm
{
  Q_OBJECT
public:
  using TRptErgBaseForm::TRptErgBaseForm;

protected:
  void InitReport() override;
  void BuildSettings(TBuild &panel) override;
  void DoBeforeLoad() override;
  void LoadRecord(int katNr) override;
  virtual void LoadKat(int katNr); // KatDB stands on it
  void LoadGruppe(int katNr, const TRangfolge &rang, const QString &suffix = {});
  void DoAfterLoad() override;
  QString LoadExportXMLGroup(int katNr) override;

private:
  TRangfolge OhneWertung(int katNr);
  bool IsAutoGeaendert() const { return IsAutoReport && fld_AutoGeaendert && fld_AutoGeaendert->isChecked(); }
  QString Gezeigt(qsizetype first) const;
  void ReadKatAutoListe();
  void btn_resetDrAutoClick();

  TVNCheckbox *fld_AutoGeaendert = nullptr;
  TGeaenderteKategorien KatAutoListe;
  int AnzRptKat = 0;
};
