#pragma once

#include "shell/events/OLWKZielForm.h"
#include "shell/events/QMMigration.h"

// Makes an event of one of the older team product.
class TZRQMMigrateForm : public TOLWKZielForm
{
  Q_OBJECT
public:
  TZRQMMigrateForm(QWidget *owner, TDatenArt art);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  QString QuellBez() const override { return Alt->Bez; }
  void EingabePruefen() override;
  void DoOK() override;

private:
  void fld_QMVerzChange();

  std::unique_ptr<TQMEvent> Alt;
  TVNTextEdit *fld_QMVerz, *fld_QMWKBez, *fld_QMnzDatum, *fld_QMNullzeit;
  TVNLabel *lbl_QMFormat;
};
