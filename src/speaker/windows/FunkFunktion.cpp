/*
 * Builds the choice of how punches of the low codes are understood and answers it for a code.
 * Feste uses the position in the box as an index into OpTypen, so both must keep the same order.
 */
#include "speaker/windows/FunkFunktion.h"

#include "eventdb/tables/PostenHelpers.h"
#include "foundation/controls/VNCombobox.h"
#include "reports/list/ReportOptionen.h"

static constexpr int ErsterPosten = 31;
static constexpr int OpTypen[] = {opControl, opStart, opClear, opCheck, opFinish};

void TFunkFunktion::Build(TBuild &panel, TReportOptionen &optionen)
{
  panel.Add<TVNLabel>("lbl_Codenummern", "Codenummern unter 31");
  panel.Add(VN(fld_RecModeFunkposten), "Als Funkposten definiert", "Die Spezial-Posten sind als Funkposten definiert");
  panel.Add(VN(fld_RecModeFixed), "Feste Zuordnung als", "Die Spezial-Posten werden genau dieser Funktion zugeordnet");
  panel.Beside(VN(fld_RecModeOpTyp));
  for (const int opTyp : OpTypen)
    fld_RecModeOpTyp->addItem(GetOpTypText(opTyp));
  // Preselects the last of the five entries, opFinish.
  fld_RecModeOpTyp->setCurrentIndex(int(std::size(OpTypen)) - 1);
  fld_RecModeFixed->setChecked(true);
  optionen.Add(fld_RecModeFunkposten, "ReceiveMode", "UseRadio", true);
}

std::optional<int> TFunkFunktion::Feste(int codeNr) const
{
  if (fld_RecModeFunkposten->isChecked())
    return {};
  // Code 31 is an ordinary control, code 10 gets the chosen purpose. Without a current entry the
  // index is -1, and max leads to the first.
  return codeNr >= ErsterPosten ? int(opControl) : OpTypen[std::max(0, fld_RecModeOpTyp->currentIndex())];
}
