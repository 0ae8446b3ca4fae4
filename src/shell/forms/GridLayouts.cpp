#include "shell/forms/GridLayouts.h"

#include "platform/files/IniFile.h"
#include "platform/grid/Grid.h"

namespace {
const QString Designed = "_Org", DateKey = "RelDate", FirstDate = "20160101";

// A layout that cannot be stored is no reason to refuse the window, nor to keep the user from closing it.
void SaveQuietly(TIniFile &ini)
{
  try {
    ini.Save();
  } catch (const std::exception &e) {
    qWarning("%s", e.what());
  }
}
} // namespace

void TGridLayouts::SaveOrg(const TGrid &grid, const QString &iniName) const
{
  TIniFile ini(iniName);
  for (const TGridView *view : grid.Views())
    view->SaveLayout(ini, view->objectName() + Designed);
  SaveQuietly(ini);
}

void TGridLayouts::RestoreOrg(TGridView &view, const QString &iniName) const
{
  view.RestoreLayout(TIniFile(iniName), view.objectName() + Designed);
}

void TGridLayouts::Save(const TGrid &grid, const QString &iniName, const QWidget &form) const
{
  TIniFile ini(iniName);
  ini.WriteString(form.objectName(), DateKey, OldGridRelDate);
  for (const TGridView *view : grid.Views())
    view->SaveLayout(ini, view->objectName());
  SaveQuietly(ini);
}

void TGridLayouts::Restore(const TGrid &grid, const QString &iniName, const QWidget &form)
{
  const TIniFile ini(iniName);
  OldGridRelDate = ini.ReadString(form.objectName(), DateKey, FirstDate);
  if (OldGridRelDate == NewGridRelDate)
    for (TGridView *view : grid.Views())
      view->RestoreLayout(ini, view->objectName());
  OldGridRelDate = NewGridRelDate; // the next save stamps it
}
