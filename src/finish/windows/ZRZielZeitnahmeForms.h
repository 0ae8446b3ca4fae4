#pragma once
// Where the times at the line come from.

#include "finish/windows/ZRZielZeitnahmeBaseForm.h"

// From the computer's clock, when the space bar is pressed.
class TZRZielZeitnahmePCUhrForm : public TZRZielZeitnahmeBaseForm
{
  Q_OBJECT
public:
  using TZRZielZeitnahmeBaseForm::TZRZielZeitnahmeBaseForm;
  ~TZRZielZeitnahmePCUhrForm() override;

protected:
  void BuildViews() override;
  void DoAfterVisible() override;
  void DoBeforeClose() override;
  void UpdateWKZeitSpalte() override;
  TErlaubt ErlaubteStation() const override;
  bool eventFilter(QObject *watched, QEvent *event) override;

private:
  void TakePCZeit(const QDateTime &wann);
  void StoreGenommene();
  void ShowUhr();

  TVNWKZeitEdit *fld_Ziel;
  QTimer ZielzeitTimer;
  QList<TNeueZeit> FGenommen; // and not stored yet
  bool FIsStoring = false;
};

// From a SportIdent station with a beam.
class TZRZielZeitnahmeSIForm : public TZRZielZeitnahmeBaseForm
{
  Q_OBJECT
public:
  using TZRZielZeitnahmeBaseForm::TZRZielZeitnahmeBaseForm;

protected:
  void BuildViews() override;
};

// From an emit device of its own, beside the one that hears the cards.
class TZRZielZeitnahmeEmitForm : public TZRZielZeitnahmeBaseForm
{
  Q_OBJECT
public:
  using TZRZielZeitnahmeBaseForm::TZRZielZeitnahmeBaseForm;

  TChipStation Zeitnehmer{this, FormEtappe};
  TVNRadioButton *rbZN_emTypEmitag, *rb_emTypETR;
  TVNCheckbox *fld_UseETSTime1;

protected:
  void BuildViews() override;
  void BuildCommands(TBuild &menu) override;
  void ReadSettings() override;
  void WriteSettings() override;
  void DoAfterCreate() override;
  void DoAfterVisible() override;
  void ConnectStation() override;
  QList<TChipStation *> Stationen() override;

private:
  void ConnectZeitnehmer();
  void CheckGeraete(const TChipStation &andere) const; // throws EStationError
};
