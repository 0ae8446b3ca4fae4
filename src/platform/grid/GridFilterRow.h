#pragma once
// The line below the headers in which values are typed to filter by. Its cells use the editors of their columns; the
// sign at the left of a cell opens the list of comparisons.

#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridView.h"

#include <QComboBox>
#include <QDialog>
#include <QLabel>
#include <QPointer>
#include <QPushButton>
#include <QVBoxLayout>

class TGridFilterRow
{
public:
  explicit TGridFilterRow(TGridView &view);
  void Edit(TGridColumn *column);
  void ChooseOperator(TGridColumn *column, const QPoint &global);
  void SetOperator(TGridColumn *column, TGridOperator operation); // asks for the values where it needs more than one
  TGridOperator Operator(TGridColumn *column) const;
  void Place();
  bool Store(); // false = the text is refused
  void Close();

private:
  bool HandleKey(QKeyEvent &key);

  TGridView &FView;
  QHash<TGridColumn *, TGridOperator> FOperators;
  std::unique_ptr<TGridEditor> FEditor;
  QPointer<TGridCellEdit> FEdit;
  TGridColumn *FColumn = nullptr;
};

// Asks for the comparison and for as many values as it needs; none when the user gave up.
class TGridFilterDialog : public QDialog
{
public:
  TGridFilterDialog(QWidget *owner, TGridColumn &column, TGridOperator operation);
  std::optional<TGridFilterTerm> Term() const { return FTerm; }

private:
  void ShowEdits();
  void AddEdit();
  void TakeTerm();

  TGridColumn &FColumn;
  std::unique_ptr<TGridEditor> FEditor;
  QComboBox *FOperator;
  QVBoxLayout *FValues;
  QPushButton *FMore;
  QLabel *FError;
  QList<TGridCellEdit *> FEdits;
  std::optional<TGridFilterTerm> FTerm;
};
