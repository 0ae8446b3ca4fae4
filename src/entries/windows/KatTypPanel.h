#pragma once
// The type of the focused class, or a new type for it.

#include "entries/windows/DetailPanel.h"
#include "foundation/controls/VNNumberEdits.h"

class TKatTypPanel : public TDetailPanel
{
  Q_OBJECT
public:
  explicit TKatTypPanel(QWidget *parent);
  void BeginNeu();
  QList<TFeldFehler> Pruefen() const override;
  void Write() override;

  TVNButton *btn_KatTypNeu;

private:
  void Fill() override;

  TVNIntegerEdit *fld_KatTypIdNr;
  TVNTextEdit *fld_KatTypName;
  TFeldGruppe FTyp;
  bool FNeu = false;
};
