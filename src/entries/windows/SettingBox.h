#pragma once

#include "foundation/controls/Build.h"
#include "foundation/controls/Choice.h"
#include "platform/grid/GridView.h"

#include <QAbstractButton>

// The box shows the setting and changes it with every click.
inline void LinkSetting(QAbstractButton *box, bool &setting)
{
  box->setChecked(setting);
  QObject::connect(box, &QAbstractButton::toggled, box, [&setting](bool on) { setting = on; });
}

// Whether columns that show names of clubs, classes or teams are sorted by them, or faster by their numbers.
inline void AddSortMode(TBuild &box, const char *name, TGridView &view)
{
  auto *modus = box.Add<TVNSortModeCombo>(name, "Sortier-Modus", "Sortier-Modus fuer Kategorien und Vereine");
  modus->SetSortByDisplay(false);
  const auto apply = [modus, &view] {
    for (TGridColumn *spalte : view.Columns())
      if (QStringList{"ClubNr", "KatNr", "MldKatNr", "TeamIdNr"}.contains(spalte->Field()))
        spalte->SetSortsByText(modus->SortByDisplay());
  };
  apply();
  Connect(modus, &TVNSortModeCombo::Changed, modus, apply);
}

// The box is fixed in this window alone; the setting stays as it is.
inline void ForceSetting(QAbstractButton *box, bool on)
{
  const QSignalBlocker forcing(box);
  box->setChecked(on);
  box->setEnabled(false);
}
