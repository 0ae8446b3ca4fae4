#include "foundation/controls/VNAuswahlGrid.h"

#include "platform/files/IniFile.h"
#include "platform/tables/Table.h"
#include "platform/windows/Feedback.h"

TVNAuswahlView::TVNAuswahlView(const QString &name, QWidget *parent)
    : TGridView(name, parent)
{
  SetReadOnly(true);
  SetMultiSelect(true);
  SetGridLines(false);
}

void TVNAuswahlView::CHeckSelections()
{
  const int records = Table() ? Table()->RecordCount() : RowCount();
  AllSelected = AllSelected && SelectedCount() >= records;
  if (AllSelected)
    SelectAll();
  else if (SelectedCount() > records)
    SelectNone();
  else
    ForgetGoneRows();
}

void TVNAuswahlView::RestoreFromIni(const QString &iniDateiName, bool customized)
{
  try {
    RestoreLayout(TIniFile(iniDateiName), LayoutName(customized));
  } catch (const std::exception &) { // the designed layout stays
  }
}

void TVNAuswahlView::StoreToIni(const QString &iniDateiName, bool customized) const
{
  ProcessMessages();
  try {
    TIniFile ini(iniDateiName);
    SaveLayout(ini, LayoutName(customized));
    ini.Save();
  } catch (const std::exception &) { // the next start shows the layout stored last
  }
}
