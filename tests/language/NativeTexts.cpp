#include "language/NativeTexts.h"

namespace {
constexpr char Native[] = "MLText";

bool IsOneOf(const TToken &token, std::initializer_list<const char *> texts)
{
  return std::any_of(texts.begin(), texts.end(), [&](const char *text) { return token.Is(text); });
}

// Behind the ">" of a template argument list that begins at the "<"; the start itself for a comparison.
int SkipTemplate(const QList<TToken> &tokens, int start)
{
  int depth = 0;
  for (int i = start; i < tokens.size(); i++) {
    if (tokens[i].Is("<"))
      depth++;
    else if (tokens[i].Is(">") && --depth == 0)
      return i + 1;
    else if (tokens[i].Kind == TToken::Sign && !IsOneOf(tokens[i], {">", "::", ",", "*", "&"}))
      break;
  }
  return start;
}

int SkipBraces(const QList<TToken> &tokens, int start)
{
  int depth = 0, i = start;
  do {
    depth += tokens[i].Is("{") ? 1 : tokens[i].Is("}") ? -1 : 0;
    i++;
  } while (depth > 0 && i < tokens.size());
  return i;
}

// The tokens of each argument of the brackets that open at the start.
QList<QList<TToken>> ReadArguments(const QList<TToken> &tokens, int start)
{
  QList<QList<TToken>> arguments;
  int depth = 0;
  for (int i = start; i < tokens.size(); i++) {
    const TToken &token = tokens[i];
    depth += IsOneOf(token, {"(", "{", "["}) ? 1 : IsOneOf(token, {")", "}", "]"}) ? -1 : 0;
    if (depth == 0)
      break;
    if (i == start || (depth == 1 && token.Is(","))) {
      arguments += QList<TToken>();
      continue;
    }
    arguments.last() += token;
    if (token.Is("<"))
      for (const int last = SkipTemplate(tokens, i) - 1; i < last;)
        arguments.last() += tokens[++i];
  }
  return arguments;
}

// The name before the brackets that open here; with lambdas, that of one: refuse = [this](...).
QString NameOfFunction(const QList<TToken> &tokens, int brackets, bool lambdas)
{
  int i = brackets - 1;
  if (lambdas) {
    while (i > 2 && tokens[brackets - 1].Is("]") && !tokens[i].Is("["))
      i--;
    if (i < 2 || !tokens[i].Is("[") || !tokens[i - 1].Is("="))
      return {};
    i -= 2;
  }
  return tokens[i].Kind == TToken::Name ? tokens[i].Text : QString();
}

// Of a template that no argument tells its type, so that each call does: Add<TItem>(...).
bool IsCalledWithType(const QList<TToken> &tokens, int brackets, const QList<QList<TToken>> &parameters)
{
  int i = brackets;
  while (i > 0 && !IsOneOf(tokens[i], {"template", ";", "{", "}"}))
    i--;
  const QString type = tokens.value(i + 3).Text; // template <class T>
  return tokens[i].Is("template") && std::none_of(parameters.begin(), parameters.end(), [&](const auto &parameter) {
           return std::any_of(parameter.begin(), parameter.end(), [&](const TToken &t) { return t.Text == type; });
         });
}
} // namespace

void TNativeTexts::Learn(const QList<TToken> &tokens)
{
  for (int i = 0; i + 1 < tokens.size(); i++) {
    if (tokens[i].Is("using") && tokens.value(i + 2).Is("=") && tokens.value(i + 3).Is("QList"))
      FListAliases.insert(tokens[i + 1].Text, tokens.mid(i + 3, SkipTemplate(tokens, i + 4) - i - 3));
    if (!IsOneOf(tokens[i], {"struct", "class"}) || (i > 0 && IsOneOf(tokens[i - 1], {"enum", "<", ",", "friend"})))
      continue;
    int body = i + 1;
    while (body < tokens.size() && !IsOneOf(tokens[body], {"{", ";", "(", ")"}))
      body++;
    if (body < tokens.size() && tokens[body].Is("{"))
      LearnStruct(tokens, body + 1, tokens[i + 1].Text);
  }
  LearnFunctions(tokens);
}

void TNativeTexts::LearnStruct(const QList<TToken> &tokens, int start, const QString &name)
{
  QList<TMember> members;
  QList<TToken> type, statement;
  bool isMember = true;
  const auto endName = [&] {
    if (isMember && statement.size() > 1 && statement.last().Kind == TToken::Name) {
      type = statement.first(statement.size() - 1);
      members.append({statement.last().Text, type});
      FFields.insert(statement.last().Text, type);
    }
  };
  bool inValue = false;
  const auto endStatement = [&] {
    statement.clear();
    isMember = true;
    inValue = false;
  };
  for (int i = start; i < tokens.size() && !tokens[i].Is("}");) {
    const TToken &token = tokens[i];
    if (token.Is("{")) {
      if (!inValue)
        endName();
      inValue = true;
      i = SkipBraces(tokens, i);
      if (!isMember && !tokens.value(i).Is(";"))
        endStatement();
      continue;
    }
    if (token.Is(";")) {
      if (!inValue)
        endName();
      endStatement();
    } else if (token.Is(":")) {
      endStatement(); // behind an access label
    } else if (token.Is(",") && isMember) {
      if (!inValue)
        endName();
      statement = type;
      inValue = false;
    } else if (token.Is("=") || token.Is("[")) {
      if (!inValue)
        endName();
      inValue = true;
    } else if (IsOneOf(token, {"(", "using", "typedef", "friend", "static", "enum", "struct", "class", "template"})) {
      isMember = isMember && inValue;
    } else if (!inValue) {
      const int end = qMax(i + 1, token.Is("<") ? SkipTemplate(tokens, i) : 0);
      for (; i < end; i++)
        statement += tokens[i];
      i--;
    }
    i++;
  }
  if (!members.isEmpty())
    FStructs.insert(name, members);
}

void TNativeTexts::LearnFunctions(const QList<TToken> &tokens, bool lambdas)
{
  QHash<QString, QList<QList<QList<TToken>>>> found;
  for (int i = 1; i < tokens.size(); i++) {
    const QString name = tokens[i].Is("(") ? NameOfFunction(tokens, i, lambdas) : QString();
    if (name.isEmpty())
      continue;
    const auto parameters = ReadArguments(tokens, i);
    const bool isDeclaration = std::any_of(parameters.begin(), parameters.end(), [](const QList<TToken> &parameter) {
      return parameter.size() > 1 && parameter[0].Kind == TToken::Name && parameter[1].Kind != TToken::Literal &&
             (IsOneOf(parameter[0], {"const", Native}) ||
              (parameter[1].Kind == TToken::Name && !parameter[0].Is("new"))); // TWarnung warnung
    });
    if (isDeclaration)
      found[name] += parameters;
    if (isDeclaration && IsCalledWithType(tokens, i, parameters))
      found[name + '<'] += parameters;
  }
  for (const auto &[name, overloads] : found.asKeyValueRange())
    FFunctions[name] = lambdas ? overloads : FFunctions.value(name) + overloads;
}

TNativeTexts::TUse TNativeTexts::UseOf(const QList<TToken> &type) const
{
  TUse use;
  for (const TToken &token : type) {
    if (const auto alias = FListAliases.constFind(token.Text); alias != FListAliases.constEnd())
      use = UseOf(*alias);
    use.Native = use.Native || token.Is(Native);
    use.IsList = use.IsList || token.Is("<");
    if (token.Kind == TToken::Name && FStructs.contains(token.Text))
      use.Struct = token.Text;
  }
  return use;
}

TNativeTexts::TUse TNativeTexts::MemberUse(const QString &structName, int index) const
{
  return UseOf(FStructs.value(structName).value(index).Type);
}

QList<TNativeTexts::TUse> TNativeTexts::ParameterUses(const QString &function, const QList<TToken> &arguments) const
{
  // Qt's own setters, whose texts are translated together with the window.
  static const QSet<QString> QtSetters = {"setText",      "setTitle",           "setWindowTitle", "setToolTip",
                                          "setStatusTip", "setPlaceholderText", "setPrefix",      "setSuffix"};
  if (QtSetters.contains(function))
    return {{true}};
  int best = -1;
  QList<TUse> uses;
  for (const auto &parameters : FFunctions.value(function)) {
    int fit = parameters.size() < arguments.size() ? 0 : parameters.size() == arguments.size() ? 2 : 1;
    for (int i = 0; i < qMin(parameters.size(), arguments.size()); i++) {
      const auto has = [&](const char *name) {
        return std::any_of(parameters[i].begin(), parameters[i].end(), [&](const TToken &t) { return t.Is(name); });
      };
      // A name is given as a literal; a literal is a name or a text, and a lambda neither.
      const bool isLiteral = arguments[i].Kind == TToken::Literal, isText = has("QString") || has(Native);
      fit += (isLiteral == has("char") || (isLiteral && isText)) && !(arguments[i].Is("[") && isText) ? 2 : 0;
    }
    if (fit < best)
      continue;
    if (fit > best)
      uses.clear();
    best = fit;
    for (int i = 0; i < parameters.size(); i++) { // a definition may say QString where the declaration says MLText
      const TUse use = UseOf(parameters[i]);
      if (i == uses.size())
        uses += use;
      else if (use.IsKnown())
        uses[i] = use;
    }
  }
  return uses;
}

TNativeTexts::TUse TNativeTexts::FieldUse(const QString &name) const
{
  return UseOf(FFields.value(name));
}

// Goes through the brackets of one file and knows at each literal what is declared there.
class TSourceWalk
{
public:
  TSourceWalk(const TNativeTexts &known, const QList<TToken> &tokens, const QString &fileName)
      : FKnown(known),
        FTokens(tokens),
        FFileName(fileName)
  {
  }

  QList<TNativeText> Run()
  {
    TGroup file;
    while (FPos < FTokens.size()) { // a closing bracket too many ends the group only
      Walk(file);
      FPos++;
    }
    return FFound;
  }

private:
  using TUse = TNativeTexts::TUse;
  enum TKind { Block, Call, Value };

  struct TGroup {
    TKind Kind = Block;
    QList<TUse> Parameters; // of a call
    TUse Declared;          // of a value
    TUse Returned;          // of a block
    int Index = 0;          // of the argument or member
    TUse Pending = {};      // types seen since the statement began
    TUse Result = {};       // of the function that the statement may define
    QString Target = {};
    bool InReturn = false, IsAssigned = false, IsScope = false;

    void EndStatement()
    {
      Pending = Result = {};
      Target.clear();
      InReturn = IsAssigned = IsScope = false;
    }
  };

  const TToken &Prev(int distance = 1) const
  {
    static const TToken none;
    return FPos >= distance ? FTokens[FPos - distance] : none;
  }

  // What is declared for a value that stands here.
  TUse UseHere(const TGroup &group) const
  {
    if (group.IsAssigned && !group.Pending.IsKnown())
      return FKnown.FieldUse(group.Target);
    switch (group.Kind) {
    case Block:
      return group.InReturn ? group.Returned : group.IsAssigned ? group.Pending : TUse();
    case Call:
      return group.Parameters.value(group.Index);
    case Value:
      if (group.Declared.IsList || group.Declared.Native)
        return {group.Declared.Native, group.Declared.Struct, false};
      return FKnown.MemberUse(group.Declared.Struct, group.Index);
    }
    return {};
  }

  void NotePending(TGroup &group, int end)
  {
    const TUse use = FKnown.UseOf(FTokens.mid(FPos, end - FPos));
    group.Pending.Native = group.Pending.Native || use.Native;
    group.Pending.IsList = group.Pending.IsList || (use.IsList && use.IsKnown());
    if (!use.Struct.isEmpty())
      group.Pending.Struct = use.Struct;
  }

  TGroup OpenCall(const QString &function) const
  {
    QList<TToken> arguments;
    for (const auto &argument : ReadArguments(FTokens, FPos))
      arguments += argument.value(0);
    const bool isTemplate = Prev().Is(">") && FKnown.FFunctions.contains(function + '<');
    return {Call, FKnown.ParameterUses(isTemplate ? function + '<' : function, arguments)};
  }

  // The name before the bracket, behind which template arguments may stand.
  int NameIndex() const
  {
    int i = FPos - 1;
    if (i > 0 && FTokens[i].Is(">"))
      for (int depth = 0; i > 0 && (depth += FTokens[i].Is(">") - FTokens[i].Is("<")) > 0;)
        i--;
    return FTokens.value(i).Is("<") ? i - 1 : i;
  }

  TGroup OpenParenthesis(TGroup &group)
  {
    const int index = NameIndex();
    const TToken before = FTokens.value(index), type = FTokens.value(index - 1);
    if (before.Kind != TToken::Name || IsOneOf(before, {"return", "QString", "QStringLiteral", "QStringList"}))
      return {Value, {}, Transparent(UseHere(group))};
    if (before.Is(Native))
      return {Value, {}, {true}};
    if (type.Kind == TToken::Name && !IsOneOf(type, {"return", "new"}) && FKnown.FFunctions.contains(type.Text))
      return OpenCall(type.Text); // TVNLabel label("Text", this)
    if (group.Kind == Block && !group.IsAssigned && !group.InReturn) {
      if (group.Pending.Native && type.Kind == TToken::Name)
        return {Value, {}, group.Pending}; // MLText title("Text"), or the parameters of a function
      group.Result = group.Pending;
    }
    if (!FKnown.FFunctions.contains(before.Text) && FKnown.FieldUse(before.Text).IsKnown())
      return {Value, {}, FKnown.FieldUse(before.Text)}; // FTitle("Text") of a constructor
    return OpenCall(before.Text);
  }

  // A value inside further brackets is still the same value.
  static TUse Transparent(TUse use)
  {
    use.IsList = true;
    return use;
  }

  TGroup OpenBrace(const TGroup &group)
  {
    const TToken &before = Prev();
    const bool isArray = before.Is("]") && group.Pending.IsKnown() && group.Kind == Block;
    if (IsOneOf(before, {"=", "(", ",", "{", "return"}) && (group.Kind != Block || !before.Is("{")))
      return {Value, {}, UseHere(group)};
    if (isArray || (before.Is(">") && group.Pending.IsKnown()))
      return {Value, {}, group.Pending};
    if (before.Kind == TToken::Name && !group.IsScope) {
      if (FKnown.FStructs.contains(before.Text))
        return {Value, {}, {false, before.Text}};
      if (FKnown.FFunctions.contains(before.Text))
        return OpenCall(before.Text);
      if (group.Pending.IsKnown() && !IsOneOf(before, {"const", "override", "final", "noexcept"}))
        return {Value, {}, group.Pending};
    }
    TGroup block;
    block.Returned = group.Result.IsKnown() ? group.Result : group.Pending.Native ? group.Pending : group.Returned;
    return block;
  }

  void Walk(TGroup &group)
  {
    for (; FPos < FTokens.size(); FPos++) {
      const TToken &token = FTokens[FPos];
      if (token.Kind == TToken::Literal) {
        Take(group, token);
      } else if (token.Kind == TToken::Name) {
        group.InReturn = group.InReturn || token.Is("return");
        group.IsScope = group.IsScope || IsOneOf(token, {"namespace", "struct", "class", "enum", "extern"});
        if (!FTokens.value(FPos + 1).Is("::"))
          NotePending(group, FPos + 1);
      } else if (token.Is("<")) {
        if (const int end = SkipTemplate(FTokens, FPos); end > FPos) {
          NotePending(group, end);
          FPos = end - 1;
        }
      } else if (token.Is("=")) {
        group.IsAssigned = true;
        if (Prev(2).Kind != TToken::Name && !IsOneOf(Prev(2), {">", "&", "*"})) // "QString name = ..." is no field
          group.Target = Prev().Text;
      } else if (token.Is("(") || token.Is("{") || token.Is("[")) {
        TGroup inner = token.Is("(") ? OpenParenthesis(group) : token.Is("{") ? OpenBrace(group) : TGroup{Call};
        if (token.Is("[") && group.Pending.IsKnown())
          group.Pending.IsList = true;
        const bool endsStatement = inner.Kind == Block && group.Kind == Block;
        FPos++;
        Walk(inner);
        if (endsStatement)
          group.EndStatement();
      } else if (IsOneOf(token, {")", "}", "]"})) {
        return;
      } else if (token.Is(";")) {
        group.EndStatement();
      } else if (token.Is(",") && group.Kind != Block) {
        group.Index++;
        group.EndStatement();
      }
    }
  }

  void Take(const TGroup &group, const TToken &token)
  {
    static const QRegularExpression Word("^(?!\\.\\w+$).*[A-Za-z]{2}"); // ".pdf" is none
    const TToken next = FTokens.value(FPos + 1);
    if (!UseHere(group).Native || !token.Text.contains(Word) || IsOneOf(Prev(), {"==", "!="}))
      return;
    FFound.append({token.Text, FFileName, token.Line, Prev().Is("+") || next.Is("+")});
  }

  const TNativeTexts &FKnown;
  const QList<TToken> &FTokens;
  const QString FFileName;
  QList<TNativeText> FFound;
  int FPos = 0;
};

QList<TNativeText> TNativeTexts::Find(const QList<TToken> &tokens, const QString &fileName) const
{
  TNativeTexts known = *this;
  known.LearnFunctions(tokens, true); // nobody else can call the lambdas of a file
  return TSourceWalk(known, tokens, fileName).Run();
}
