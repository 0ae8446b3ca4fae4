#pragma once

#include <QString>

class QWidget;
class TGrid;
class TGridView;

// What a window's settings file keeps of its grids: the layout that the user made, and the designed one to go back to.
// A window whose designed columns changed sets a later NewGridRelDate: then layouts stored before are forgotten.
class TGridLayouts
{
public:
  void SaveOrg(const TGrid &grid, const QString &iniName) const; // the design, before anything is restored
  void RestoreOrg(TGridView &view, const QString &iniName) const;
  void Save(const TGrid &grid, const QString &iniName, const QWidget &form) const;
  void Restore(const TGrid &grid, const QString &iniName, const QWidget &form);

  QString NewGridRelDate = "20160101", OldGridRelDate = "20160101"; // year, month, day
};
