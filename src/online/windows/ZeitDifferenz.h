#pragma once
// By how much the clock of Eventor differs from that of the event: a sign and up to twelve hours. The settings keep
// hours and minutes, both with the sign.

#include "foundation/controls/Build.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/controls/VNWKZeitEdit.h"

class TZeitDifferenz
{
public:
  TZeitDifferenz(int &stunden, int &minuten)
      : FStunden(stunden),
        FMinuten(minuten)
  {
  }
  void Build(TBuild &row);
  MLText Fehler() const; // what is wrong with the text; empty: nothing
  void Store() const;    // in the settings

  TVNWKZeitEdit *fld_TimeShift = nullptr;

private:
  int &FStunden, &FMinuten;
  TVNCombobox *fld_TimeShiftVorz = nullptr;
};
