#pragma once

#include "finish/lists/ZielChipsForm.h"

// The punches that an emit card has recorded again with code 99, by control.
class TRptZielChipsEmit99Form : public TZielChipsForm
{
  Q_OBJECT
public:
  using TZielChipsForm::TZielChipsForm;

protected:
  void InitReport() override;
  void LoadReport() override;

private:
  void LoadZusammenfassung(const QMap<int, int> &anzahl99, const QHash<int, int> &anzahlAlle);
};
