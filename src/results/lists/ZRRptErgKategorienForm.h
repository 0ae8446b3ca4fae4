#pragma once

#include "results/lists/RptErgKategorienForm.h"

// "Ergebnis nach Kategorien" where time alone ranks. The uploads of the online services derive from it.
class TZRRptErgKategorienForm : public TRptErgKategorienForm
{
  Q_OBJECT
public:
  explicit TZRRptErgKategorienForm(QWidget *owner, TErgUmfang umfang = DieseEtappe)
      : TRptErgKategorienForm(owner, NachZeit, umfang)
  {
  }

protected:
  void BuildCommands(TBuild &menu) override;
  void BuildSettings(TBuild &panel) override;
  TErgAuftrag ErgAuftrag() const override;
  void LoadKat(int katNr) override;
  void AddDarstellung(TBuild &panel); // of classes with individual courses, and of who is not competing

private:
  void miExportFinClick();
  QString FinnlandText();

  TVNMenuItem *miExportSpecial = nullptr, *miExportFin = nullptr;
  TVNSubMenu *smExportSpecial = nullptr;
  TVNCheckbox *fld_AKAmEnde = nullptr, *fld_BahnTrennen = nullptr;
  TVNCombobox *fld_BahnIndex = nullptr;
  QString FinFilename;
};
