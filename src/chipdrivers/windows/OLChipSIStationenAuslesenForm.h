#pragma once
// Reads the memories of controls into the event. It stays open beside its owner, deletes itself when it is closed, and
// sends TFormMsg::StationDialog to the owner after each station.
//
//     auto *dialog = CreateForm<TOLChipSIStationenAuslesenForm>(this);
//     dialog->SetParametersStempel(SIPunchDB); // else it stores into the current stage
//     dialog->show();

#include "chipdrivers/windows/ChipStation.h"
#include "shell/forms/BaseDlgForm.h"

class TVNListbox;

class TOLChipSIStationenAuslesenForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;
  // The owner's table of punches: what is read belongs to the stage that it has at the time.
  void SetParametersStempel(const TTable &punchDB);

  TChipStation Station{this, FormEtappe};
  TVNButton *btn_ReadStation;
  TVNProgressbar *pb_Status;
  TVNListbox *fld_Stationen;

protected:
  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void DoOK() override {}
  void DoBeforeClose() override { Station.Close(); }
  void reject() override; // while a station is read, only that is cancelled

private:
  void ReadStation();
  void SetReading(bool isReading);
  bool ShowProgress(int done, int total);

  const TTable *FPunchDB = nullptr;
  bool FIsReading = false, FIsCancelled = false;
};
