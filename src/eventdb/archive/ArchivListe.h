#pragma once
// What windows with the list of archive runners share.

#include "platform/tables/Table.h"

class QWidget;
class TGridView;

// Advises to open a large archive fast and a small one completely; false when the user wants to change the option.
bool CheckArchivSchnellOeffnen(QWidget *owner, int teilnAnz, bool schnell);
// The column by which the user sorts chooses the index of the table. A column without an index changes nothing.
void SetArchivTeilnSortIndex(TGridView &view);
// Searches the runners by their current index: a name, the name of a class or club, or a number.
void ArchivTeilnFindNearest(const QString &text, TTable &arTeiln, TTable &arKat, TTable &arClub);
