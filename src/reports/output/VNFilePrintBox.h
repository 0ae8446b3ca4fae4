#pragma once

#include "shell/forms/BaseDlgForm.h"

#include <optional>

// Tells which file an output is writing. Not modal, and nothing to click.
class TVNFilePrintBox : public TBaseDlgForm
{
  Q_OBJECT
public:
  TVNFilePrintBox(QWidget *owner, const QString &title);
  void ShowFile(const QString &fileName); // lets pending events run

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override {}
  void reject() override {}

private:
  const QString FTitle;
  TVNLabel *fld_Titel, *fld_ListDatei;
};

// The box for the time of an output that may have to be quiet.
class TFileStatus
{
public:
  TFileStatus(QWidget *owner, const QString &title, bool showBox = true);
  void ShowFile(const QString &fileName);

private:
  std::optional<TDlg<TVNFilePrintBox>> FBox;
};
