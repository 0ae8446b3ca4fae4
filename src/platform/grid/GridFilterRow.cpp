/*
 * Lets the user filter a column by typing a value into its filter cell or by choosing a
 * comparison. Edit opens the column's filter editor, Store makes a term of the text and hands it
 * to the view, and Close removes the editor. FOperators holds the comparison for values typed in a
 * column. Comparisons without a value filter at once, while ranges and lists go through
 * TGridFilterDialog, whose term is fetched after it was accepted.
 */
#include "platform/grid/GridFilterRow.h"

#include "platform/grid/GridGeometry.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QKeyEvent>
#include <QMenu>
#include <QPushButton>
#include <QVBoxLayout>

namespace {
// SetOperator compares by number, so operators for the dialog must be declared after this one.
constexpr auto LastSimpleOperator = TGridOperator::NotBlank; // the others need the dialog
constexpr int ListValues = 3;                                // fields that a list begins with
} // namespace

TGridFilterRow::TGridFilterRow(TGridView &view)
    : FView(view)
{
}

TGridOperator TGridFilterRow::Operator(TGridColumn *column) const
{
  return FOperators.value(column, TGridOperator::Equal);
}

// --- typing a value

void TGridFilterRow::Edit(TGridColumn *column)
{
  // A refused text keeps the old editor open, and the new column is not entered.
  if (!Store())
    return;
  Close();
  FView.LeaveRecord();
  FColumn = column;
  FEditor = column->Editor().FilterEditor();
  const auto term = std::ranges::find(FView.Filter(), column, &TGridFilterTerm::Column);
  // Only a single value fits into the cell. For a range, a longer list or a term by text, which
  // holds shown texts instead of values, the editor starts empty.
  const bool known = term != FView.Filter().end() && term->Values.size() == 1 && !term->ByText;
  FEdit = new TGridCellEdit(*FEditor, known ? term->Values[0] : QVariant(), FView.viewport());
  FEdit->setFont(FView.font());
  FEdit->OnKey = [this](QKeyEvent &key) { return HandleKey(key); };
  // Leaving closes the editor even if Store refuses; the text is then lost and the old filter
  // stays.
  FEdit->OnLeave = [this] {
    Store();
    Close();
  };
  Connect(FEdit.data(), &TGridCellEdit::Picked, &FView, [this] { Store(); });
  Place();
  FEdit->show();
  FEdit->setFocus();
}

void TGridFilterRow::Place()
{
  const TGridGeometry::TPlace *place = FEdit ? FView.Geometry().PlaceOf(FColumn) : nullptr;
  if (place)
    FEdit->setGeometry(FView.Geometry().FilterCell(*place).adjusted(1, 1, -1, -1));
}

bool TGridFilterRow::Store()
{
  // An untouched editor stores nothing, so passing through the cell does not wipe out a range or
  // list that it cannot show.
  if (!FEdit || !FEdit->isModified())
    return true;
  const TGridInput input = FEdit->Input();
  if (!input.Valid) {
    Beep();
    return false;
  }
  // Cleared before the view is told, so a further Store, such as the one on leaving, finds nothing
  // to do.
  FEdit->setModified(false);
  if (FEdit->text().trimmed().isEmpty())
    FView.SetColumnFilter(FColumn, {});
  else
    FView.SetColumnFilter(FColumn, TGridFilterTerm{FColumn, Operator(FColumn), {input.Value}});
  return true;
}

void TGridFilterRow::Close()
{
  // FEdit is emptied first, so an OnLeave during Dismiss finds nothing to store or close.
  if (FEdit)
    std::exchange(FEdit, nullptr)->Dismiss(&FView);
}

bool TGridFilterRow::HandleKey(QKeyEvent &key)
{
  switch (key.key()) {
  case Qt::Key_F4:
    FView.ChooseOperator(FColumn);
    return true;
  case Qt::Key_Return:
  case Qt::Key_Enter:
  case Qt::Key_Down:
    if (Store())
      Close();
    return true;
  case Qt::Key_Escape:
    Close();
    return true;
  default:
    return false;
  }
}

// --- the comparison

void TGridFilterRow::ChooseOperator(TGridColumn *column, const QPoint &global)
{
  QMenu menu(&FView);
  // Each action carries its operator's number, from which the choice is read back. NotInList ends
  // the loop; an operator declared behind it would not appear.
  for (int operation = 0; operation <= static_cast<int>(TGridOperator::NotInList); ++operation) {
    QAction *action = menu.addAction(OperatorText(static_cast<TGridOperator>(operation)));
    action->setData(operation);
    action->setCheckable(true);
    action->setChecked(operation == static_cast<int>(Operator(column)));
  }
  if (const QAction *chosen = menu.exec(global))
    SetOperator(column, static_cast<TGridOperator>(chosen->data().toInt()));
}

void TGridFilterRow::SetOperator(TGridColumn *column, TGridOperator operation)
{
  if (ValuesNeeded(operation) == 0) {
    FView.SetColumnFilter(column, TGridFilterTerm{column, operation, {}});
  } else if (operation > LastSimpleOperator) {
    TGridFilterDialog dialog(&FView, *column, operation);
    if (dialog.exec() == QDialog::Accepted)
      FView.SetColumnFilter(column, dialog.Term());
  } else {
    // Set before Edit, which first stores a text still pending, and Store asks for the comparison.
    FOperators[column] = operation;
    const auto term = std::ranges::find(FView.Filter(), column, &TGridFilterTerm::Column);
    // A single value is kept: "= 5" becomes "< 5" at once. Without one the editor opens to ask for
    // it.
    if (term != FView.Filter().end() && term->Values.size() == 1)
      FView.SetColumnFilter(column, TGridFilterTerm{column, operation, term->Values});
    else
      Edit(column);
  }
}

// --- the dialog

TGridFilterDialog::TGridFilterDialog(QWidget *owner, TGridColumn &column, TGridOperator operation)
    : QDialog(owner),
      FColumn(column),
      FEditor(column.Editor().FilterEditor()),
      FOperator(new QComboBox(this)),
      FValues(new QVBoxLayout),
      FMore(new QPushButton(QStringLiteral("+"), this)),
      FError(new QLabel(this))
{
  setWindowTitle(column.ChooserCaption());
  for (int each = 0; each <= static_cast<int>(TGridOperator::NotInList); ++each)
    FOperator->addItem(OperatorText(static_cast<TGridOperator>(each)));
  // The entries stand in enum order, so ShowEdits and TakeTerm can cast the index back to an
  // operator.
  FOperator->setCurrentIndex(static_cast<int>(operation));
  auto *buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
  buttons->button(QDialogButtonBox::Cancel)->setText(TGridView::Translated("Abbrechen"));
  auto *layout = new QVBoxLayout(this);
  layout->addWidget(FOperator);
  layout->addLayout(FValues);
  layout->addWidget(FMore, 0, Qt::AlignLeft);
  layout->addWidget(FError);
  layout->addWidget(buttons);
  Connect(FOperator, &QComboBox::currentIndexChanged, this, [this] { ShowEdits(); });
  Connect(FMore, &QPushButton::clicked, this, [this] { AddEdit(); });
  Connect(buttons, &QDialogButtonBox::accepted, this, [this] { TakeTerm(); });
  connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
  ShowEdits();
}

void TGridFilterDialog::AddEdit()
{
  auto *edit = new TGridCellEdit(*FEditor, {}, this);
  edit->setFrame(true);
  edit->setMinimumHeight(fontMetrics().height() + 8);
  FValues->addWidget(edit);
  FEdits += edit;
}

void TGridFilterDialog::ShowEdits()
{
  const int needed = ValuesNeeded(static_cast<TGridOperator>(FOperator->currentIndex()));
  // Changing from a range to a list turns two fields into three; five made with "+" stay five.
  // Going back hides the surplus fields but keeps their texts.
  const int shown = needed < 0 ? std::max<int>(ListValues, static_cast<int>(FEdits.size())) : needed;
  while (FEdits.size() < shown)
    AddEdit();
  for (int i = 0; i < FEdits.size(); ++i)
    FEdits[i]->setVisible(i < shown);
  FMore->setVisible(needed < 0);
}

void TGridFilterDialog::TakeTerm()
{
  TGridFilterTerm term{&FColumn, static_cast<TGridOperator>(FOperator->currentIndex()), {}};
  const int needed = ValuesNeeded(term.Operator);
  const auto count = needed < 0 ? FEdits.size() : needed;
  for (int i = 0; i < count; ++i) {
    const TGridInput input = FEdits[i]->Input();
    const bool empty = FEdits[i]->text().trimmed().isEmpty();
    // Where the number of values is fixed, an empty field is an error. A list skips it: "H21", ""
    // and "H35" give two values.
    if (!input.Valid || (needed > 0 && empty)) {
      Beep();
      FError->setText(input.Error.isEmpty() ? TGridView::Translated("Eingabe fehlt") : input.Error);
      FEdits[i]->setFocus();
      return;
    }
    if (!empty)
      term.Values += input.Value;
  }
  // FTerm is set only after the fields read have passed; a refusal returns earlier and leaves the
  // dialog open.
  FTerm = term;
  accept();
}
