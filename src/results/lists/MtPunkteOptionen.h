#pragma once

#include "shell/forms/FieldLinks.h"

class TBuild;
class TReportOptionen;
class TVNCheckbox;
class TVNCombobox;
class TVNGroupbox;
class TVNIntegerEdit;
class TVNLabel;
class TVNRadioButton;
class TVNSpinEdit;
class TVNWKZeitEdit;

// "Punktewertung": whether a list of all stages ranks by points. How they are counted is up to the event: each change
// is stored at once, and the controls show what other computers have changed.
class TMtPunkteOptionen
{
public:
  void Build(TBuild &panel, TReportOptionen &optionen);
  // For a chasing start, whose gaps are points: with the winner's time, which tells how much time a point is. The last
  // two methods tell nothing of it.
  void BuildFuerJagdstart(TBuild &panel, TReportOptionen &optionen);
  void ShowCfg(int etappe); // of the open event, in a list up to this stage
  bool IsAngewendet() const;

  TVNCombobox *fld_MtpCalcMethod = nullptr;
  TVNWKZeitEdit *fld_MtpJsBestzeit = nullptr; // enabled when it is needed

private:
  void StoreCfg();
  void UpdateBestzeit();

  TFieldLinks FLinks;
  TVNGroupbox *gb_MtP = nullptr;
  TVNCheckbox *fld_ShowMtP = nullptr, *fld_MtpWelshBahnen = nullptr;
  TVNSpinEdit *fld_MtpCalcetAnz = nullptr, *fld_MtpCalcDez = nullptr;
  TVNLabel *fld_MtpCalcEtGes = nullptr;
  TVNIntegerEdit *fld_MtpProzentMax = nullptr;
  TVNRadioButton *fld_MtpCalcRounded = nullptr, *fld_MtpCalcTruncated = nullptr;
  TVNRadioButton *fld_MtpJsBestzeitFix = nullptr, *fld_MtpJsBestzeitCalc = nullptr;
  bool FIsFilling = true; // until it has shown them once
};
