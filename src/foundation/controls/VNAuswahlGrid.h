#pragma once
// The grid in which list windows let the user choose the records of a list. A click or Space adds or removes a row and
// leaves the others, the arrows only move, Shift extends.
//
//     tvReportAuswahl = ReportAuswahlGrid->AddView("tvReportAuswahl");
//     tvReportAuswahl->AddColumns({{"KatNr", "Nr", 60, {}, coNone, 1}, {"KatKurz", "Kategorie", 120}});
//     tvReportAuswahl->SetTable(&AuswahlDB, "KatNr");
//     for (int row : tvReportAuswahl->SelectedRows())
//       LoadRecord(tvReportAuswahl->Value(row, "KatNr").toInt());

#include "platform/grid/Grid.h"

class TVNAuswahlView : public TGridView
{
  Q_OBJECT
public:
  static constexpr int ReactsOnlyTag = 99; // of a column whose cells can be clicked without selecting

  explicit TVNAuswahlView(const QString &name, QWidget *parent = nullptr);

  bool AllSelected = true; // the whole table is chosen, also the records that a refresh brings

protected:
  Qt::KeyboardModifiers SelectionModifiers(Qt::KeyboardModifiers pressed) const override
  {
    return pressed | Qt::ControlModifier;
  }
  bool CanSelectBy(const TGridColumn *column) const override { return !column || column->Tag != ReactsOnlyTag; }
};

class TVNAuswahlGrid : public TGrid
{
  Q_OBJECT
public:
  using TGrid::TGrid;
  TVNAuswahlView *AddView(const QString &name, const MLText &caption = {})
  {
    return TGrid::AddView<TVNAuswahlView>(name, caption);
  }
};
