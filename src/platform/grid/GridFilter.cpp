/*
 * Tests records against a filter term and puts such terms into words. A TGridFilterTest is built
 * once for a term and then called with one record after another. It takes the "not" off the
 * operator, lets Holds answer the positive question and turns the answer round at the end. Terms
 * marked ByText are compared by the collation keys of the shown texts, the others by value.
 */
#include "platform/grid/GridFilter.h"

#include "platform/grid/GridRows.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Collation.h"

namespace {

struct TOperatorInfo {
  MLText Text;
  int Values;
};

// Info uses the operator's number as index, so these lines must keep the order of TGridOperator.
const TOperatorInfo Operators[] = {{"=", 1},
                                   {"<>", 1},
                                   {"<", 1},
                                   {"<=", 1},
                                   {">", 1},
                                   {">=", 1},
                                   {"leer", 0},
                                   {"nicht leer", 0},
                                   {"zwischen", 2},
                                   {"nicht zwischen", 2},
                                   {"in der Liste", -1},
                                   {"nicht in der Liste", -1}};

const TOperatorInfo &Info(TGridOperator operation)
{
  return Operators[static_cast<int>(operation)];
}

// Less and GreaterEqual are no such pair, because a Null fails both.
TGridOperator WithoutNot(TGridOperator operation)
{
  switch (operation) {
  case TGridOperator::NotEqual:
    return TGridOperator::Equal;
  case TGridOperator::NotBlank:
    return TGridOperator::Blank;
  case TGridOperator::NotBetween:
    return TGridOperator::Between;
  case TGridOperator::NotInList:
    return TGridOperator::InList;
  default:
    return operation;
  }
}

} // namespace

QString OperatorText(TGridOperator operation)
{
  const QString &text = Info(operation).Text;
  return text[0].isLetter() ? TGridView::Translated(text) : text;
}

int ValuesNeeded(TGridOperator operation)
{
  return Info(operation).Values;
}

QString FilterValueText(const TGridFilterTerm &term)
{
  QStringList values;
  for (const QVariant &value : term.Values)
    values += term.ByText ? value.toString() : term.Column->Editor().DisplayText(value);
  if (term.Operator == TGridOperator::InList)
    return "= " + values.join(", ");
  const QString joint = ValuesNeeded(term.Operator) == 2 ? " - " : ", ";
  // Trimming removes the blank that an operator without values leaves at the end.
  return (OperatorText(term.Operator) + ' ' + values.join(joint)).trimmed();
}

QString FilterText(const TGridFilterTerm &term)
{
  return term.Column->ChooserCaption() + ' ' + FilterValueText(term);
}

// FNegated is worked out from FOperator, which must therefore stay declared before it. The term is
// copied, but the rows and the column must outlive the test.
TGridFilterTest::TGridFilterTest(const TGridRows &rows, const TGridFilterTerm &term)
    : FRows(rows),
      FTerm(term),
      FOperator(WithoutNot(term.Operator)),
      FNegated(FOperator != term.Operator),
      FLocale(rows.Source().Locale())
{
  if (term.ByText)
    for (const QVariant &value : term.Values)
      FTextKeys.insert(TCollation::Find(FLocale)->Key(value.toString()));
}

int TGridFilterTest::Compare(const QVariant &a, const QVariant &b) const
{
  return CompareGridValues(a, b, FLocale);
}

bool TGridFilterTest::operator()(int record) const
{
  // What Holds denies passes a negated term: a Null is not between 10 and 20, so "nicht zwischen"
  // lets it through.
  return Holds(record) != FNegated;
}

bool TGridFilterTest::Holds(int record) const
{
  // The shown text decides: a value that the cell shows as nothing is blank too.
  if (FOperator == TGridOperator::Blank)
    return FRows.Text(record, *FTerm.Column).isEmpty();
  if (FTerm.ByText)
    return FTextKeys.contains(TCollation::Find(FLocale)->Key(FRows.Text(record, *FTerm.Column)));
  const QVariant value = FRows.Value(record, *FTerm.Column);
  if (FOperator == TGridOperator::Equal || FOperator == TGridOperator::InList)
    return std::ranges::any_of(FTerm.Values, [&](const QVariant &other) {
      // A Null does not match a real value, whatever Compare makes of the two.
      return value.isValid() == other.isValid() && Compare(value, other) == 0;
    });
  if (!value.isValid() || FTerm.Values.isEmpty() || FRows.Text(record, *FTerm.Column).isEmpty()) // "no time" is none
    return false;
  const int order = Compare(value, FTerm.Values[0]);
  switch (FOperator) {
  case TGridOperator::Less:
    return order < 0;
  case TGridOperator::LessEqual:
    return order <= 0;
  case TGridOperator::Greater:
    return order > 0;
  case TGridOperator::GreaterEqual:
    return order >= 0;
  default: // Between
    // With 10 and 20, a 20 passes and a 21 does not. If the second value is missing, value(1)
    // gives Null instead of reading past the end.
    return order >= 0 && Compare(value, FTerm.Values.value(1)) <= 0;
  }
}
