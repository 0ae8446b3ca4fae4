#include "kit/TestKit.h"
#include "language/SourceTokens.h"
#include "platform/files/TextFile.h"

#include <QDirIterator>

namespace {

// The names that a file declares for itself alone: in anonymous namespaces, and static or constant outside of them.
class TLocalNames
{
public:
  explicit TLocalNames(const QList<TToken> &tokens)
      : FTokens(tokens)
  {
    while (FPos < FTokens.size())
      if (FTokens[FPos].Is("namespace"))
        EnterNamespace();
      else if (FTokens[FPos].Is("}"))
        LeaveNamespace();
      else
        ReadDeclaration();
  }

  QSet<QString> Names;
  QSet<QString> Hiding; // those that are no types
  QSet<QString> Known;  // what a header declares for everybody

private:
  void EnterNamespace()
  {
    FIsAnonymous += FTokens.value(FPos + 1).Is("{");
    while (!FTokens.value(FPos++).Is("{") && FPos < FTokens.size()) {
    }
  }

  void LeaveNamespace()
  {
    if (!FIsAnonymous.isEmpty())
      FIsAnonymous.removeLast();
    FPos++;
  }

  // Up to its semicolon or the end of its body. A name stands before the first sign that cannot belong to a type.
  void ReadDeclaration()
  {
    const int start = FPos;
    const bool isLocal = FIsAnonymous.contains(true) || FTokens[start].Is("static") || FTokens[start].Is("constexpr") ||
                         FTokens[start].Is("const");
    const bool isType = IsType(FTokens[start]);
    const bool isOpenEnum = FTokens[start].Is("enum") && !FTokens.value(start + 1).Is("class");
    bool isNamed = false, hasBody = false;
    int depth = 0, angles = 0; // an angle in a body or in brackets may be a comparison
    for (; FPos < FTokens.size(); FPos++) {
      const TToken &token = FTokens[FPos];
      if (isLocal && isOpenEnum && depth == 1 && (FTokens[FPos - 1].Is("{") || FTokens[FPos - 1].Is(",")))
        Names += token.Text;
      if (depth == 0 && angles == 0 && !isNamed && (IsOneOf(token, "({[=:") || (token.Is(";") && !isType))) {
        isNamed = true;
        const bool isHere = isLocal && !(FIsAnonymous.isEmpty() && FTokens[start].Is("const") && token.Is("("));
        if (isHere)
          AddNameBefore(FPos, start, Names);
        if (isHere && !isType)
          AddNameBefore(FPos, start, Hiding);
        if (FIsAnonymous.isEmpty() && (isLocal || isType || token.Is("(") || FTokens[start].Is("inline")))
          AddNameBefore(FPos, start, Known);
      }
      hasBody |= depth == 0 && token.Is("{") && !FTokens[FPos - 1].Is("=");
      depth += IsOneOf(token, "({[") ? 1 : IsOneOf(token, ")}]") ? -1 : 0;
      if (depth == 0 && !FTokens.value(FPos - 1).Is("operator"))
        angles += token.Is("<") ? 1 : token.Is(">") ? -1 : 0;
      if (depth == 0 && angles == 0 && token.Is(","))
        isNamed = false; // constexpr int First = 1, Second = 2;
      if (depth == 0 && (token.Is(";") || (hasBody && token.Is("}") && !FTokens.value(FPos + 1).Is(";") && !isType)))
        break;
    }
    FPos++;
  }

  // Not the members of a class, nor the macros that look like a function without a type.
  void AddNameBefore(int end, int start, QSet<QString> &names) const
  {
    const TToken &name = FTokens[end - 1];
    if (end - start > 1 && name.Kind == TToken::Name && !IsType(name) && !FTokens[end - 2].Is("::"))
      names += name.Text;
  }

  static bool IsType(const TToken &token) { return token.Is("struct") || token.Is("class") || token.Is("enum"); }
  static bool IsOneOf(const TToken &token, const char *signs)
  {
    return token.Kind == TToken::Sign && token.Text.size() == 1 && strchr(signs, token.Text[0].toLatin1());
  }

  const QList<TToken> &FTokens;
  QList<bool> FIsAnonymous; // for each open namespace
  int FPos = 0;
};

TEST(LocalNamesTest, FindsTheNamesOfAFile)
{
  const auto tokens =
      ReadTokens("namespace { constexpr int One = 1, Two[] = {2, 3}; struct Three : Base<int> { int No; };"
                 "const QMap<int, int> Four = {{1, 2}}; enum class Five { No }; class No; enum { Nine, Ten = 3 };"
                 "template <class No> void Six(int no, int) { if (no) { return; } } TEST(No, Never) {} }"
                 "static const Form<No> Seven; static int Eight; int No; void No() {} "
                 "const char *No::No() const { return {}; } namespace Known { int No; }");
  EXPECT_EQ(TLocalNames(tokens).Names,
            (QSet<QString>{"One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight", "Nine", "Ten"}));
}

// ./test compiles many files of a folder as one unit; tools/check does not, so it would not notice.
TEST(LocalNamesTest, NoTwoFilesOfAFolderUseTheSameName)
{
  int checked = 0;
  for (const char *top : {"/src", "/tests"})
    for (QDirIterator lists(SourceFolder() + top, {"CMakeLists.txt"}, QDir::Files, QDirIterator::Subdirectories);
         lists.hasNext();) {
      const QFileInfo list(lists.next());
      if (ReadLines(list.filePath()).filter(QRegularExpression("^program_(library|test)")).isEmpty())
        continue;
      QHash<QString, QString> files = {};
      for (QDirIterator sources(list.path(), {"*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
           sources.hasNext();) {
        const QString source = sources.next();
        for (const QString &name : TLocalNames(ReadTokens(ReadLines(source).join('\n'))).Names) {
          QString &other = files[name];
          EXPECT_TRUE(other.isEmpty() || name == "Registration")
              << "The name " << name << " is local to " << source << " and to " << other
              << ".\nThe files of a folder are compiled together. Share the thing through a header, or rename one.";
          other = source;
          ++checked;
        }
      }
    }
  EXPECT_GT(checked, 0);
}

// Nor do a value and a function have the name of something whose header another file of the unit may include: that file
// would use the local one.
TEST(LocalNamesTest, NothingHidesWhatAHeaderDeclares)
{
  const auto eachFile = [](const char *pattern,
                           const std::function<void(const QFileInfo &, const TLocalNames &)> &use) {
    for (QDirIterator files(SourceFolder() + "/src", {pattern}, QDir::Files, QDirIterator::Subdirectories);
         files.hasNext();) {
      const QFileInfo file(files.next());
      use(file, TLocalNames(ReadTokens(ReadLines(file.filePath()).join('\n'))));
    }
  };
  QHash<QString, QString> headers;
  eachFile("*.h", [&](const QFileInfo &file, const TLocalNames &names) {
    for (const QString &name : names.Known)
      headers.insert(name, file.baseName());
  });
  EXPECT_GT(headers.size(), 1000);
  eachFile("*.cpp", [&](const QFileInfo &file, const TLocalNames &names) {
    for (const QString &name : names.Hiding)
      if (const QString header = headers.value(name, file.baseName()); header != file.baseName())
        ADD_FAILURE() << name << " of " << file.filePath() << " is also in " << header << ".h. Rename it.";
  });
}

} // namespace
