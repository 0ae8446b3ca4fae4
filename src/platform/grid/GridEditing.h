#pragma once
// Changing the focused record: the editor in its cell, and what happens when cell and record are left. The source says
// what posting and cancelling mean; whatever it or the window refuses leaves row, column and text as they are.

#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridView.h"

#include <QPointer>

class TGridEditing
{
public:
  TGridEditing(TGridView &view, TGridRows &rows);
  TGridCellEdit *Edit() const { return FEdit; }
  bool CanEdit(const TGridColumn *column) const;
  bool IsUntouchedNew() const; // a new record that waits for its first letter

  void Open();
  void Type(const QString &text); // opens the editor with this text in place of the old one
  void ToggleCheckBox();
  void Store();       // throws the silent abort when the text is refused
  void Close();       // forgets what was not stored
  void LeaveRecord(); // stores the cell and posts the record
  void CancelStep();  // Escape: first the text, then the record
  void Place();       // keeps the editor on its cell
  void CheckRecord(); // closes when its record was deleted, or the program went to another one
  void Reload();      // the value changed elsewhere

private:
  void BeginRecord();
  void EndUntouched();
  void StoreValue(TGridColumn &column, const QVariant &value);
  [[noreturn]] void Refuse(const TGridInput &input);
  void LeftByFocus();

  TGridView &FView;
  TGridRows &FRows;
  QPointer<TGridCellEdit> FEdit;
  qint64 FRecordId = 0;   // whose cell it edits
  bool FHasBegun = false; // the record was not in edit before this cell
  bool FChanged = false;  // the row takes its place in the order when it is left
};
