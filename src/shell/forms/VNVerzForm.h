#pragma once
// The folder chooser:
//
//     if (SelectVerz(this, folder)) ...

#include "shell/forms/BaseDlgForm.h"

class QFileSystemModel;
class QTreeView;
class TVNBreadcrumb;

class TVNVerzForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  bool SelectVerz(QString &folder); // the chosen one ends with a slash

protected:
  void BuildControls(TBuild &page) override;
  void DoAfterShow() override;
  void DoOK() override {}
  void GoTo(const QString &folder); // for a missing one, after a warning, to its nearest parent

  TVNBreadcrumb *fld_AktVerz;
  TVNButton *btn_NeuVerz;
  TVNSplitter *VerzSplitter;
  QTreeView *fld_Verz;
  TVNMenuItem *miNeuVerz;

private:
  void BuildPlaces(TBuild &page);
  void BuildTree();
  void ShowAktVerz();
  void ShowContextMenu(const QPoint &pos);
  void NeuVerz();
  void RenameVerz();

  QFileSystemModel *FFolders;
  bool FKeepsInView = false;
  bool FIsDropping = false;
  TVNSubMenu *smContext;
};

bool SelectVerz(QWidget *owner, QString &folder);
// The folder itself or, after a warning, its nearest parent that exists.
QString ExistingFolderOrWarn(QWidget *owner, const QString &folder);
