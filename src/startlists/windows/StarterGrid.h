#pragma once
// The runners of one class or course in the order of their starts, with the slots that nobody has. What does not fit
// the plan is light red.

#include "platform/grid/GridView.h"
#include "startlists/Auslosung.h"

class TStarterGrid : public QObject
{
  Q_OBJECT
public:
  TStarterGrid(TGridView *view, bool mitKategorie);

  // What stands in the row of an entry: the values of its columns from "StartNr" on.
  using TZeile = std::function<QVariantList(int idNr)>;
  void Show(const TStartreihe &reihe, const TStarterListe &starter, bool mitZeitbloecken, const TZeile &zeile);
  std::function<QString(int zeit)> OnGetZeit; // the text left of a row
  QString Name;                               // above these texts

  int IdNr(int row) const { return View->Value(row, "IdNr").toInt(); } // 0 = nobody
  int Zeit(int row) const { return View->Value(row, "Zeit").toInt(); }
  int RowOf(int idNr) const { return View->FindRow("IdNr", idNr); }
  bool PasstInPlan(int row) const { return View->Value(row, "StartOK").toBool(); }
  QList<int> IdNrs() const; // of all rows, 0 = nobody
  void FocusZeit(int zeit);
  void Verschiebe(int von, int nach); // only what is shown: the order of a mass start

  TGridView *const View;

private:
  void DrawCell(TGridCellLook &cell) const;
  void DrawIndicator(TGridIndicatorLook &indicator) const;

  bool FMitZeitbloecken = false;
};
