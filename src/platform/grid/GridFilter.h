#pragma once
// By what a view is filtered.

#include <QList>
#include <QString>
#include <QVariant>
#include <set>

class TGridColumn;
class TGridRows;

enum class TGridOperator {
  Equal,
  NotEqual,
  Less,
  LessEqual,
  Greater,
  GreaterEqual,
  Blank,
  NotBlank,
  Between, // both ends included
  NotBetween,
  InList,
  NotInList,
};

struct TGridFilterTerm {
  TGridColumn *Column = nullptr;
  TGridOperator Operator = TGridOperator::Equal;
  QVariantList Values;
  bool ByText = false; // the values are texts as shown
};

QString FilterText(const TGridFilterTerm &term);      // "Kategorie = H21"
QString FilterValueText(const TGridFilterTerm &term); // "= H21"
QString OperatorText(TGridOperator operation);        // "=", "zwischen"
int ValuesNeeded(TGridOperator operation);            // 0, 1 or 2; -1 = any number

// Asks many records whether a term holds for them.
class TGridFilterTest
{
public:
  TGridFilterTest(const TGridRows &rows, const TGridFilterTerm &term);
  bool operator()(int record) const;

private:
  bool Holds(int record) const;
  int Compare(const QVariant &a, const QVariant &b) const;

  const TGridRows &FRows;
  TGridFilterTerm FTerm;
  TGridOperator FOperator; // without its "not"
  bool FNegated;
  int FLocale;
  std::set<std::string> FTextKeys; // "Nord" and "NORD" have the same
};
