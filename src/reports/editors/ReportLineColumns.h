#pragma once
// The columns of a report line while they are edited, from left to right, and which of them are selected. Shown
// columns stand edge to edge; lengths are tenths of a millimetre.

#include "foundation/report/RptLabelListe.h"

struct TLineColumn : TRptLabel {
  QString DemoText;
  bool IsSelected = false;

  void SetText(const QString &text); // its own description gives it the list's caption back
};

class TReportLineColumns
{
public:
  static constexpr int LeastWidth = 10;

  TReportLineColumns(const TRptLabelListe &line, const TRptZeile &demo);

  QList<TLineColumn> Columns;
  int LastClicked = -1;
  bool HeaderAusgeben() const { return FLine.HeaderAusgeben; }
  int XPosOf(int index) const;
  int LineWidth() const { return XPosOf(Columns.size()); }
  int SelectedCount() const;

  void Select(int index, bool toggle = false);
  void MoveColumn(int from, int to);
  void SetColumnVisible(int index, bool visible);
  void CloneLastClickedToSerienColumns();
  void ScaleLine(int width, const TFont *defaultFont); // with a default font the fonts are scaled too

  // What is wrong with the series, as captions.
  QStringList CheckSerienSpaltenAnzeige() const;     // hidden before a shown one
  QStringList CheckSerienSpaltenReihenfolge() const; // not in their order

  TRptLabelListe ToLabelListe() const;

private:
  QList<int> Serien() const;
  TRptLabelListe FLine; // without its columns
};
