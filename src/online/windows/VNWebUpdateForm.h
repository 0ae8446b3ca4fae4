#pragma once
// "Verfuegbare Updates": what the maker offers, to be downloaded and installed. FormArgument is the text of
// LoadUpdateInfo; without it the list is empty.

#include "online/Updates.h"
#include "platform/grid/Grid.h"
#include "shell/forms/BaseDlgForm.h"

class TVNWebUpdateForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void DoDestroy() override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  void FillList();
  void ShowInstalled(); // which handbooks are in the folder
  void SelectFolder();
  QList<TUpdate> Selected() const;
  void CheckInstaller();
  bool Download(const TUpdate &update);
  void Install(const QString &package);
  void ShowCommand(const QString &ini);

  QList<TUpdate> FUpdates;
  QString SetupVerz;
  TGrid *fld_WU;
  TGridView *tvWU;
  TVNTextEdit *fld_SetupVerz;
};
