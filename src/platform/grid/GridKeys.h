#pragma once
// What the keys do in a view, the same with and without an open cell editor.

#include "platform/grid/GridEditing.h"

class TGridKeys
{
public:
  TGridKeys(TGridView &view, TGridRows &rows, TGridEditing &editing);
  bool Handle(QKeyEvent &key); // false = not a key of the grid

  int FocusableRow(int row) const; // this one, else one below it, else above it; -1 = none
  // The next column that can have the focus; false at the end.
  bool MoveColumn(int step, bool overRows = false);

private:
  bool MoveByRow(QKeyEvent &key);
  bool MoveByColumn(QKeyEvent &key);
  bool Edit(QKeyEvent &key);
  void Copy() const;
  bool OpenFilterList();
  void FocusRow(int row, int step, Qt::KeyboardModifiers modifiers);
  int NextFocusableRow(int row, int step) const;

  TGridView &FView;
  TGridRows &FRows;
  TGridEditing &FEditing;
};
