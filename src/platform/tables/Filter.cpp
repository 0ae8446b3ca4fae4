/*
 * Turns a filter text and separate terms into a tree of tests and runs the cells of a record
 * through it. The parser descends from "or" lists over "and" lists to single comparisons, and
 * Compare resolves field names and values against the store once, so that Passes meets only field
 * numbers and cells. The root is an All node, which joins the text and the terms by "and" and
 * passes every record while it has no parts.
 */
#include "platform/tables/Filter.h"

#include "platform/tables/TableError.h"

#include <QRegularExpression>

// Reads a filter text from left to right; "and" binds closer than "or".
class TFilterParser
{
public:
  // FToken is one token ahead from here on: each reading method finds its first token there and
  // leaves the one after its part.
  TFilterParser(TStore &store, const QString &text)
      : FStore(store),
        FText(text)
  {
    Take();
  }

  TFilter::TNode Read()
  {
    TFilter::TNode node = ReadAny();
    if (!FToken.isEmpty())
      Fail();
    return node;
  }

private:
  using TKind = TFilter::TKind;

  [[noreturn]] void Fail() const { throw EDatabaseError("Fehlerhafter Filter: " + FText.left(500)); }

  void Take()
  {
    // A sign belongs to its number, even with blanks between, and the longer operators stand
    // before the shorter, or "<=" would come out as "<" and "=". Quotes stay on the token, so
    // 'and' in quotes is a value, and '' is not taken for the end, which is an empty token.
    static const QRegularExpression token(R"(\s*([+-]?\s*\d+(?:\.\d+)?|'(?:[^']|'')*'|<>|<=|>=|[=<>()]|[\w.]+))",
                                          QRegularExpression::UseUnicodePropertiesOption);
    // Anchored, because an unknown character would otherwise be skipped without an error.
    const auto match =
        token.match(FText, FEnd, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
    if (!match.hasMatch() && !QStringView(FText).mid(FEnd).trimmed().isEmpty())
      Fail();
    FToken = match.captured(1);
    FEnd = match.hasMatch() ? match.capturedEnd() : FText.size();
  }
  bool TakeIf(const char *token)
  {
    const bool found = FToken.compare(QLatin1StringView(token), Qt::CaseInsensitive) == 0;
    if (found)
      Take();
    return found;
  }

  TFilter::TNode ReadAny() { return ReadList(TKind::Any, "or", &TFilterParser::ReadAll); }
  TFilter::TNode ReadAll() { return ReadList(TKind::All, "and", &TFilterParser::ReadTest); }
  // A single part comes back without a list around it: "A=1 or B=2 and C=3" gives Any of A=1 and
  // an All of B=2 and C=3.
  TFilter::TNode ReadList(TKind kind, const char *word, TFilter::TNode (TFilterParser::*part)())
  {
    TFilter::TNode first = (this->*part)();
    if (FToken.compare(QLatin1StringView(word), Qt::CaseInsensitive) != 0)
      return first;
    TFilter::TNode list{kind, {std::move(first)}};
    while (TakeIf(word))
      list.Parts.push_back((this->*part)());
    return list;
  }

  TFilter::TNode ReadTest()
  {
    if (TakeIf("(")) {
      constexpr int Deepest = 100; // each bracket takes room on the stack
      if (++FDepth > Deepest)
        Fail();
      TFilter::TNode node = ReadAny();
      if (!TakeIf(")"))
        Fail();
      // Counts open brackets, not all brackets, so many groups side by side are no error.
      --FDepth;
      return node;
    }
    const QString field = std::exchange(FToken, {});
    if (field.isEmpty() || !field[0].isLetter())
      Fail();
    Take();
    if (TakeIf("is")) {
      const bool isNot = TakeIf("not");
      if (!TakeIf("null"))
        Fail();
      return TFilter::Compare(FStore, field, isNot ? "<>" : "=", {});
    }
    const QString op = FToken;
    if (!QStringList{"=", "<>", "<", "<=", ">", ">="}.contains(op))
      Fail();
    Take();
    return ReadValue(field, op);
  }

  TFilter::TNode ReadValue(const QString &field, const QString &op)
  {
    // The bracket or word stays in FToken for the caller: in "(A=) or B=1" the ")" ends the test
    // and still closes the group.
    const bool isMissing = FToken.isEmpty() || FToken == ")" || FToken.compare("and", Qt::CaseInsensitive) == 0 ||
                           FToken.compare("or", Qt::CaseInsensitive) == 0;
    if (isMissing) {
      TFilter::Compare(FStore, field, op, {}); // the field must exist all the same
      return {TKind::Never};
    }
    if (TakeIf("null"))
      return TFilter::Compare(FStore, field, op, {});
    // A doubled quote stands for one, so 'A''B' becomes A'B, and "- 5" becomes "-5". Of the words
    // only true and false may stand without quotes; a bare A17 is a fault.
    QString value = FToken;
    if (value[0] == '\'')
      value = value.mid(1, value.size() - 2).replace("''", "'");
    else if (value[0].isLetter() && value.compare("true", Qt::CaseInsensitive) != 0 &&
             value.compare("false", Qt::CaseInsensitive) != 0)
      Fail();
    else
      value.remove(' ');
    Take();
    return TFilter::Compare(FStore, field, op, value);
  }

  TStore &FStore;
  const QString FText;
  QString FToken;
  qsizetype FEnd = 0;
  int FDepth = 0;
};

TFilter::TFilter(TStore &store, const QString &text, const QList<TFilterTerm> &terms)
{
  if (!text.trimmed().isEmpty())
    FRoot.Parts.push_back(TFilterParser(store, text).Read());
  for (const TFilterTerm &term : terms)
    FRoot.Parts.push_back(Compare(store, term.Field, term.Operator, term.Value));
  FindEqualities(FRoot);
}

TFilter::TNode TFilter::Compare(TStore &store, const QString &field, const QString &op, const QVariant &value)
{
  static const std::map<QString, TKind> kinds = {{"=", TKind::Equal},   {"<>", TKind::Differs}, {"<", TKind::Below},
                                                 {"<=", TKind::AtMost}, {">", TKind::Above},    {">=", TKind::AtLeast}};
  const auto kind = kinds.find(op);
  if (kind == kinds.end())
    throw EDatabaseError("Fehlerhafter Filter: " + field + op);
  const int index = store.Layout.IndexesOf(field)[0];
  const TFieldDef &def = store.Layout.Field(index);
  const std::optional<TCell> cell = ToProbe(def, value, store.Texts);
  // An All without parts is true for each record, null cells included, so "<>" passes everything
  // here.
  if (!cell) // no record has such a value
    return {kind->second == TKind::Differs ? TKind::All : TKind::Never};
  return {kind->second, {}, index, def.Type, *cell};
}

// Stops at Any, whose equalities hold for some of the passing records only: "A=5 and (B=3 or B=0)"
// yields just A=5.
void TFilter::FindEqualities(const TNode &node)
{
  if (node.Kind == TKind::Equal)
    FEqualities.push_back({node.Field, node.Value});
  if (node.Kind == TKind::All)
    for (const TNode &part : node.Parts)
      FindEqualities(part);
}

bool TFilter::Passes(const TNode &node, const TCell *cells)
{
  const auto passes = [cells](const TNode &part) { return Passes(part, cells); };
  switch (node.Kind) {
  case TKind::All:
    return std::all_of(node.Parts.begin(), node.Parts.end(), passes);
  case TKind::Any:
    return std::any_of(node.Parts.begin(), node.Parts.end(), passes);
  case TKind::Equal:
    return cells[node.Field] == node.Value;
  case TKind::Differs:
    return !(cells[node.Field] == node.Value);
  case TKind::Never:
    return false;
  default:
    break;
  }
  // Null has no order, so even "<=" Null fails for a null cell, unlike "=".
  if (cells[node.Field].IsNull() || node.Value.IsNull())
    return false;
  const int order = CompareCells(node.Type, cells[node.Field], node.Value);
  return node.Kind == TKind::Below    ? order < 0
         : node.Kind == TKind::AtMost ? order <= 0
         : node.Kind == TKind::Above  ? order > 0
                                      : order >= 0;
}
