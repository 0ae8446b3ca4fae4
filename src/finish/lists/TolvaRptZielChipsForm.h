#pragma once

#include "finish/lists/TolvaRptZielChipsBaseForm.h"

// All punches on the cards, and the controls that they lack.
class TTolvaRptZielChipsForm : public TTolvaRptZielChipsBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptZielChipsBaseForm::TTolvaRptZielChipsBaseForm;

protected:
  void InitReport() override;
  void DoBeforeLoad() override;
  void LoadRecord(int idNr) override;
  void DoAfterLoad() override { WriteKeineChips(); }

private:
  struct TZelle {
    QString Code, Zeit;
  };
  QList<TZelle> ZellenOf(TScoreChipSatz &satz);

  TVNCheckbox *fld_NurBearbeitet;
  // The same few texts stand on thousands of cards, so each is made once.
  QHash<std::pair<int, int>, QString> FCodes; // by code and points
  QHash<int, TZelle> FFehlende;               // by code
};
