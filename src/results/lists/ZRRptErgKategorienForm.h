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
};
