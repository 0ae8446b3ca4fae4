#pragma once
// The two dialogs that list the events below a root folder: to select one, and to delete some.

#include "shell/events/DatenArt.h"
#include "shell/forms/BaseDlgForm.h"

class TWKListeGrid;

class TOLWKAuswLoeBaseForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLWKAuswLoeBaseForm(QWidget *owner, TDatenArt art);

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void EingabePruefen() override;
  void DoDestroy() override;
  void RefreshWKListe();

  const TDatenArt Art;
  QString NeuaktDatenVerz, NeuWKVerz;
  TWKListeGrid *fld_WKListe;

private:
  void RootChanged();
  void SelectRoot();
  void btn_SwitchClick();
  void ShowDrive(bool isRemote);

  TVNTextEdit *fld_AktDatenVerz;
  TVNLabel *fld_IsRemote;
  TVNButton *btn_Switch;
};

// After OK the settings name the event that the main window is to open.
class TOLWKAuswaehlenForm : public TOLWKAuswLoeBaseForm
{
  Q_OBJECT
public:
  using TOLWKAuswLoeBaseForm::TOLWKAuswLoeBaseForm;

protected:
  void DoBeforeInit() override;
  void BuildControls(TBuild &page) override;
  void EingabePruefen() override;
  void DoOK() override;

private:
  bool OfferRepair();
  bool Repariere(const std::function<QStringList()> &repair); // false: the user does not want it
};

class TOLWKLoeschenForm : public TOLWKAuswLoeBaseForm
{
  Q_OBJECT
public:
  using TOLWKAuswLoeBaseForm::TOLWKAuswLoeBaseForm;

protected:
  void DoBeforeInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  void SetOKResult() override {}
};
