#pragma once
// What the speaker's windows have in common in their grids and fields: a runner or team in columns, and the classes.

#include "platform/grid/GridColumn.h"
#include "speaker/LiveZeiten.h"

class TVNCombobox;

TGridColumns PersonSpalten();
enum { psStartNr = 0, psName = 2, psClub = 3, psTeam = 4 };  // among the values
QVariantList PersonWerte(TLiveZeiten &live, int nameLayout); // in the same order, of the entry on which TeilnDB stands

// By their short names, with their numbers as data. The class that was chosen stays.
void FillKatCombo(TVNCombobox &combo, TTable &kat);
