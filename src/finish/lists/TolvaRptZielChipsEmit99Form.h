#pragma once

#include "finish/lists/TolvaRptZielChipsBaseForm.h"

// The punches that an emit card has recorded again with code 99, by control.
class TTolvaRptZielChipsEmit99Form : public TTolvaRptZielChipsBaseForm
{
  Q_OBJECT
public:
  using TTolvaRptZielChipsBaseForm::TTolvaRptZielChipsBaseForm;

protected:
  void InitReport() override;
  void LoadReport() override;

private:
  void LoadZusammenfassung(const QMap<int, int> &anzahl99, const QHash<int, int> &anzahlAlle);
};
