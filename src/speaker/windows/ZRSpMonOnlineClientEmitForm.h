#pragma once
// "Online-Monitor Client" with an emit device: it tells neither what a punch is for nor, often, its code.

#include "speaker/windows/ZRSpMonOnlineClientForm.h"

class TVNIntegerEdit;

class TZRSpMonOnlineClientEmitForm : public TZRSpMonOnlineClientForm
{
  Q_OBJECT
public:
  explicit TZRSpMonOnlineClientEmitForm(QWidget *owner);

  TVNRadioButton *rb_EmitFest, *rb_EmitSamlingsbox, *rb_emTyp250, *rb_emTypEmitag, *rb_emTypOnline;
  TVNIntegerEdit *fld_EmitCodeNr;
  TVNButton *btn_ETSMemory;

protected:
  void BuildPosten(TBuild &panel) override;
  void ConnectStation() override;
  void TakePunches(const TStempelListe &list) override;

private:
  int GeraeteTyp() const;
  void GeraetChanged();
  void btn_ETSMemoryClick();

  QHash<int, QDateTime> FLetzte; // by card, where each passing tells itself several times
  QTimer FSpeicher;              // while the memory comes
  int FAnzVonMem = 0;
};
