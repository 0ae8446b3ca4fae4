#pragma once
// The selected rows of a view, kept by their keys, so that sorting and refreshing leave them selected.

#include "platform/grid/GridView.h"

class TGridSelection
{
public:
  TGridSelection(TGridView &view, TGridRows &rows);

  bool Multi = false;
  QString KeyField; // empty = the record itself
  bool Contains(int row) const;
  void Set(int row, bool on);
  void Clear();
  void SetWhere(const std::function<bool(const TGridRecord &record)> &test);
  void KeepShown(); // forgets rows that are gone
  int Count() const;
  QList<int> Rows() const;
  // What a click or a key does, in the row that now has the focus.
  void Apply(Qt::KeyboardModifiers modifiers, bool byArrow);

private:
  QString KeyOf(int row) const;

  TGridView &FView;
  TGridRows &FRows;
  QSet<QString> FKeys;
  qint64 FAnchorId = 0; // of the row where a selection with Shift begins
};
