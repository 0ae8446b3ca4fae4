#pragma once
// What a punch is for, when only its code is known: by the special radio controls of the stage, or one purpose for all
// codes below 31, which organisers keep for them.

#include "foundation/controls/Build.h"

class TReportOptionen;
class TVNCombobox;
class TVNRadioButton;

class TFunkFunktion
{
public:
  void Build(TBuild &panel, TReportOptionen &optionen);
  std::optional<int> Feste(int codeNr) const; // none: the radio controls tell

  TVNRadioButton *fld_RecModeFunkposten = nullptr, *fld_RecModeFixed = nullptr;
  TVNCombobox *fld_RecModeOpTyp = nullptr;
};
