/*
 * Sets up a read-only grid view without grid lines, in which several rows can be selected.
 */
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
