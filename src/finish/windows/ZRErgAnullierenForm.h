#pragma once

#include "platform/tables/Table.h"
#include "shell/forms/BaseDlgForm.h"

class TVNAdvancedListbox;

// "Kategorien annullieren": the classes whose result of one stage does not count. FormArgument is the stage.
class TZRErgAnullierenForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override;

private:
  TTable KatDB;
  TVNTextPanel *fld_EtappeName = nullptr;
  TVNAdvancedListbox *fld_KatKurz = nullptr;
  QList<std::pair<int, bool>> FKlassen; // number of each item, and whether its result counted when the dialog opened
};
