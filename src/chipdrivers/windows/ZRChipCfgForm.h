#pragma once
// The settings of the chip system for one stage, which is the FormArgument. TZRWKDaten::EditChipOptions opens them.

#include "eventdb/event/ChipOptions.h"
#include "shell/forms/BaseDlgForm.h"

class TVNAdvancedListbox;

class TZRChipCfgForm : public TBaseDlgForm
{
  Q_OBJECT
  Q_PROPERTY(bool DoCheckFps MEMBER DoCheckFps)
public:
  using TBaseDlgForm::TBaseDlgForm;
  Q_INVOKABLE void Run(); // from showing to its end, for a caller that does not know the class

  bool DoCheckFps = false; // confirmed, with start or finish from a radio control

  TVNGroupbox *gb_Nullzeit;
  TVNDateEdit *fld_nzDatum;
  TVNWKZeitEdit *fld_Nullzeit;
  TVNWKZeitFormatCombo *fld_CalcZeitFormat;
  TVNCheckbox *fld_PunchStartzeit, *fld_PunchZielzeit, *fld_StPAlleKat;
  TVNCombobox *fld_StartpostenTyp, *fld_ZielpostenTyp;
  TVNAdvancedListbox *fld_StPKat;

protected:
  void BuildControls(TBuild &page) override;
  virtual void BuildSystem(TBuild &column, TBuild &zeiten, TBuild &ziel) = 0; // what only one system has
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;
  virtual void UpdateControls();
  bool IsZielVomChip() const;

  TChipOptions FOptions;
  TTable KatDB;

private:
  void TakeFremdes(); // what others have changed, where nothing was changed here
  void WriteKategorien();
  void WriteOptions(bool behalten); // of stored times

  QDate FNzDatum;
  qint32 FNullzeit = 0;
  TCfgValues FBegun;        // the settings as they were stored when TakeFremdes last looked
  QList<int> FKatNr;        // of the lines of fld_StPKat
  QHash<int, bool> FMarken; // of the classes, as they were when the dialog opened
  bool FIsChanged = false;  // and the times of the cards read so far have not followed yet
};

class TZRSICfgForm : public TZRChipCfgForm
{
  Q_OBJECT
public:
  using TZRChipCfgForm::TZRChipCfgForm;

  TVNCombobox *fld_WKDauer;

protected:
  void BuildSystem(TBuild &column, TBuild &zeiten, TBuild &ziel) override;
  void DoOK() override;
};

class TZREmitCfgForm : public TZRChipCfgForm
{
  Q_OBJECT
public:
  using TZRChipCfgForm::TZRChipCfgForm;

  TVNIntegerEdit *fld_ZielCodeNr1, *fld_ZielCodeNr2, *fld_ZielCodeNr3;
  TVNCombobox *fld_LeseGeraet;

protected:
  void BuildSystem(TBuild &column, TBuild &zeiten, TBuild &ziel) override;
  void EingabePruefen() override;
  void DoOK() override;
  void UpdateControls() override;

private:
  QList<TVNIntegerEdit *> ZielCodeFelder() const { return {fld_ZielCodeNr1, fld_ZielCodeNr2, fld_ZielCodeNr3}; }
};
