#pragma once
// Two check lists by which the user chooses start places and start boxes; at first all of them are ticked.

#include "foundation/controls/Build.h"
#include "foundation/controls/VNCheckCombobox.h"

class TTable;

class TStartortWahl
{
public:
  void Build(TBuild &panel);
  void Fill(int etappe); // when the window is created, and for another stage
  // Does the class start there? One without a start place does so only when all places are chosen.
  bool IsGewaehlt(const TTable &kat, TTable &bahnen) const;

  TVNCheckCombobox *fld_Startplatz, *fld_Startbox;

private:
  int FEtappe = 1;
};
