#include "entries/windows/ArchivAnsicht.h"

#include "eventdb/archive/ArchivListe.h"
#include "eventdb/tables/DBTable.h"
#include "platform/grid/GridView.h"
#include "platform/windows/Feedback.h"

TArchivAnsicht::TArchivAnsicht(TGridView &view, TTable &arKat, TTable &arClub)
    : QObject(&view),
      View(view),
      ArKat(arKat),
      ArClub(arClub)
{
  Connect(&view, &TGridView::SortingChanged, this, [this] {
    if (IsOffen() && fld_ArchivQuickLoad->isChecked())
      SetArchivTeilnSortIndex(View);
  });
}

void TArchivAnsicht::BuildSettings(TBuild &box)
{
  box.Add(VN(fld_ArchivQuickLoad), "Schnell oeffnen",
          "Nur fuer sehr grosse Archive aktivieren. Sortieren und Suchen eingeschraenkt!", [this] {
            if (IsOffen())
              emit ModusChanged();
          });
}

bool TArchivAnsicht::IsOffen() const
{
  return View.Table()->Active();
}

void TArchivAnsicht::BeforeOpen()
{
  View.SetTableOrder(fld_ArchivQuickLoad->isChecked());
}

void TArchivAnsicht::AfterOpen()
{
  SetArchivTeilnSortIndex(View);
  View.Table()->First();
}

void TArchivAnsicht::Empfehlen()
{
  if (!CheckArchivSchnellOeffnen(&View, View.Table()->RecordCount(), fld_ArchivQuickLoad->isChecked()))
    fld_ArchivQuickLoad->toggle();
}

bool TArchivAnsicht::Suchen(const QString &text, bool fromStart)
{
  if (!fld_ArchivQuickLoad->isChecked())
    return SearchInGrid(View, text, fromStart);
  ArchivTeilnFindNearest(text, *View.Table(), ArKat, ArClub);
  const TGridColumn *spalte = View.SortedColumns().value(0);
  return spalte && View.FocusedRow() >= 0 && View.Text(View.FocusedRow(), spalte).startsWith(text, Qt::CaseInsensitive);
}
