#pragma once

#include "chipreading/slips/TolvaRptErgExtLib.h"
#include "finish/lists/ZRRptErgDruckServiceForm.h"
#include "results/lists/ZRRptErgKategorienForm.h"

// The print service, for results by points and by time.
class TTolvaRptErgDruckServiceForm : public TZRRptErgDruckServiceForm
{
  Q_OBJECT
public:
  using TZRRptErgDruckServiceForm::TZRRptErgDruckServiceForm;

protected:
  void BuildSettings(TBuild &panel) override;
  TKatDruck &CreateErgForm(int reportId, TErgUmfang umfang) override;
  void DefineLabelFields() override { TTolvaRptErgExtLib::DefineErgLabelFields(LabelLayout, IsErweitert()); }
  void LoadLabels() override;

private:
  std::unique_ptr<TTolvaRptErgExtLib> ScoreErgExtLabel; // of the last slip: its tables stay in memory for the next one
};

// Its result of a class: a list by classes that only the service opens.
template <class TListe> class TKatServiceForm : public TListe
{
public:
  using TListe::TListe;
  TKatDruck Druck{*this};

protected:
  void BuildSettings(TBuild &panel) override
  {
    TListe::TRptErgBaseForm::BuildSettings(panel);
    TListe::AddWieviele(panel, "pro Kategorie");
    TListe::HideLabels();
  }
  void DoAfterCreate() override { Druck.Prepare(); }
  void WriteCaption() override { TListe::setWindowTitle(MLTranslate("Druck-Service") + " - " + TListe::FormCaption); }
  void DoBeforeLoad() override
  {
    TListe::DoBeforeLoad();
    Druck.WriteKopf();
  }
};

class TTolvaRptErgKategorienServiceForm : public TKatServiceForm<TRptErgKategorienForm>
{
  Q_OBJECT
public:
  using TKatServiceForm::TKatServiceForm;
};

class TZRRptErgKategorienServiceForm : public TKatServiceForm<TZRRptErgKategorienForm>
{
  Q_OBJECT
public:
  using TKatServiceForm::TKatServiceForm;

protected:
  void BuildCommands(TBuild &menu) override { TRptErgKategorienForm::BuildCommands(menu); } // nothing to export
  void BuildSettings(TBuild &panel) override
  {
    TKatServiceForm::BuildSettings(panel);
    AddDarstellung(panel);
  }
};
