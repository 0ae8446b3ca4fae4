#pragma once
// The settings of an event: those of a new one, which OK creates, or those of the open one.

#include "eventdb/event/UrWKDaten.h"
#include "shell/events/DatenArt.h"
#include "shell/forms/BaseDlgForm.h"

enum TWKFormMode { wkNeu, wkBearbeiten };

class TOLWKNeuBearbeitenBaseForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  TOLWKNeuBearbeitenBaseForm(QWidget *owner, TDatenArt art, TWKFormMode mode);

protected:
  virtual void BuildWKFelder(TBuild &page, TBuild &general) = 0;
  virtual void LoadWKFelder(const TZRWKDaten &wk);
  virtual void StoreWKFelder(TZRWKDaten &wk) const;
  virtual int EtappenAnz() const { return 1; }

  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoAfterShow() override;
  void EingabePruefen() override;
  void DoOK() override;
  void SetOKResult() override;
  void done(int result) override;

  struct TEtappeFelder {
    TVNTextEdit *Name = nullptr; // only where there are several
    TVNDateEdit *Datum = nullptr;
    TVNWKZeitEdit *Nullzeit = nullptr;
  };
  QList<TEtappeFelder> Etappen;
  const TDatenArt Art;
  const bool IsNeu;
  TVNButton *btn_CSCfg;

private:
  void CheckEtappe(const TEtappeFelder &etappe);
  void CheckNeuWKVerz();
  void CreateWK();
  TCfgValues Values() const; // as they stand in the dialog
  void UpdateWK();
  void btn_CSCfgClick();

  TCfgValues FBegun; // as they were shown
  QString NeuWKVerz;
  bool IsVerzEdited = false, IsStored = false, StaysOpen = false;

  TVNTextEdit *fld_aktDatenVerz, *fld_aktWKVerz, *fld_WKBez, *fld_RptZus1, *fld_RptZus2;
  TVNCombobox *fld_ChipSystem;
  TVNCheckbox *fld_RptPrintExtraLine;
};

// An event of one stage.
class TZRWKForm : public TOLWKNeuBearbeitenBaseForm
{
  Q_OBJECT
public:
  using TOLWKNeuBearbeitenBaseForm::TOLWKNeuBearbeitenBaseForm;

protected:
  void BuildWKFelder(TBuild &page, TBuild &general) override;
  void LoadWKFelder(const TZRWKDaten &wk) override;
  void StoreWKFelder(TZRWKDaten &wk) const override;

  TVNCombobox *fld_WKArt;
  TVNCheckbox *fld_WKNoCodeChecking;
};

class TTolvaWKForm : public TZRWKForm
{
  Q_OBJECT
public:
  using TZRWKForm::TZRWKForm;

protected:
  void BuildWKFelder(TBuild &page, TBuild &general) override;
  void LoadWKFelder(const TZRWKDaten &wk) override;
  void StoreWKFelder(TZRWKDaten &wk) const override;

private:
  TVNWKZeitEdit *fld_MaxTeamStempelDiff;
  TVNCheckbox *fld_HiddenCodeMode, *fld_TeamEinzelStempel;
};

// An event of up to six stages.
class TZRWKMTForm : public TOLWKNeuBearbeitenBaseForm
{
  Q_OBJECT
public:
  using TOLWKNeuBearbeitenBaseForm::TOLWKNeuBearbeitenBaseForm;

protected:
  void BuildWKFelder(TBuild &page, TBuild &general) override;
  void LoadWKFelder(const TZRWKDaten &wk) override;
  void StoreWKFelder(TZRWKDaten &wk) const override;
  int EtappenAnz() const override { return fld_IstEtappenAnz->Value(); }

private:
  void EnableEtappen();
  void ProposeDates();
  void ProposeNullzeiten();

  TVNSpinEdit *fld_IstEtappenAnz;
  TVNCheckbox *fld_MitJagdStart;
};
