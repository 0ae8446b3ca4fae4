/*
 * Turns C++ source text into a flat list of tokens in one forward pass. Once blank space, comments
 * and preprocessor lines are skipped, a literal is tried first, then a word, and whatever is left
 * becomes a sign. All reading moves on through Take, which keeps position and line number in step.
 * Finished tokens go through Add, which joins adjacent literals and rewrites VN(member).
 */
#include "language/SourceTokens.h"

namespace {
class TTokenReader
{
public:
  explicit TTokenReader(const QString &source)
      : FSource(source)
  {
  }

  QList<TToken> Read()
  {
    while (SkipSpace())
      if (!ReadLiteral() && !ReadWord())
        ReadSign();
    return FTokens;
  }

private:
  bool At(const char *text) const { return QStringView(FSource).sliced(FPos).startsWith(QLatin1StringView(text)); }
  QChar Char(int offset = 0) const { return FPos + offset < FSource.size() ? FSource[FPos + offset] : QChar(); }

  QString Take(int count)
  {
    const QString part = FSource.mid(FPos, count);
    FLine += int(part.count('\n'));
    FPos += int(part.size());
    return part;
  }

  QString TakeUntil(const QString &end)
  {
    const int found = int(FSource.indexOf(end, FPos));
    return Take(found < 0 ? int(FSource.size()) - FPos : found + int(end.size()) - FPos);
  }

  bool SkipSpace()
  {
    for (;;) {
      if (FPos >= FSource.size())
        return false;
      // A "#" starts a preprocessor line only while no token stands before it on its line. A
      // backslash before the line break carries the comment or directive on to the next line.
      if (At("//") || (Char() == '#' && FLineIsEmpty))
        do
          TakeUntil("\n");
        while (FPos >= 2 && FSource[FPos - 2] == '\\');
      else if (At("/*"))
        TakeUntil("*/");
      else if (Char().isSpace())
        FLineIsEmpty = Take(1) == "\n" || FLineIsEmpty;
      else
        return true;
    }
  }

  void Add(TToken::TKind kind, const QString &text, int line)
  {
    FLineIsEmpty = false;
    // VN(Name) becomes the three tokens Name , "Name". The two that are already stored go, and the
    // next token, the bracket, is dropped.
    if (FTokens.size() >= 2 && FTokens.last().Is("(") && FTokens[FTokens.size() - 2].Is("VN")) {
      FTokens.resize(FTokens.size() - 2);
      FTokens += {{kind, text, line}, {TToken::Sign, ",", line}, {TToken::Literal, text, line}};
      FSkipNext = true; // the closing bracket
    } else if (std::exchange(FSkipNext, false)) {
      return;
    } else if (kind == TToken::Literal && !FTokens.isEmpty() && FTokens.last().Kind == TToken::Literal)
      FTokens.last().Text += text;
    else
      FTokens.append({kind, text, line});
  }

  bool ReadLiteral()
  {
    if (!QStringView(u"\"'uULR").contains(Char()))
      return false;
    static const QRegularExpression Start("\\G(?:u8|u|U|L)?(R?)([\"'])");
    const auto match = Start.match(FSource, FPos);
    const int line = FLine;
    if (!match.hasMatch())
      return false;
    Take(int(match.capturedLength()));
    // For R"x(a)x" the part up to the bracket gives x, so the text ends at )x" and escapes in it
    // stay as written.
    if (!match.captured(1).isEmpty()) {
      const QString end = ")" + TakeUntil("(").chopped(1) + "\"";
      Add(TToken::Literal, TakeUntil(end).chopped(end.size()), line);
      return true;
    }
    QString text;
    while (FPos < FSource.size() && Char() != match.captured(2)[0])
      text += Char() == '\\' ? Escaped() : Take(1);
    Take(1);
    Add(match.captured(2) == "\"" ? TToken::Literal : TToken::Number, text, line);
    return true;
  }

  QString Escaped()
  {
    static const QHash<QString, QString> Escapes = {{"n", "\n"}, {"r", "\r"}, {"t", "\t"}, {"0", QString(QChar(0))}};
    Take(1);
    const QString code = Take(1);
    // Two hex digits are taken after x and four after u. Other codes that are not in the table
    // stand for themselves, as \" does for the quote.
    if (code == "x" || code == "u")
      return QChar(Take(code == "x" ? 2 : 4).toUShort(nullptr, 16));
    return Escapes.value(code, code);
  }

  bool ReadWord()
  {
    int length = 0;
    // The apostrophe belongs to a word only behind a leading digit, so 1'000 is one number.
    while (Char(length).isLetterOrNumber() || Char(length) == '_' || (Char().isDigit() && Char(length) == '\''))
      length++;
    if (length > 0)
      Add(Char().isDigit() ? TToken::Number : TToken::Name, Take(length), FLine);
    return length > 0;
  }

  void ReadSign()
  {
    for (const char *sign : {"::", "->", "==", "!="})
      if (At(sign))
        return Add(TToken::Sign, Take(2), FLine);
    Add(TToken::Sign, Take(1), FLine);
  }

  const QString &FSource;
  QList<TToken> FTokens;
  int FPos = 0, FLine = 1;
  bool FLineIsEmpty = true, FSkipNext = false;
};
} // namespace

QList<TToken> ReadTokens(const QString &source)
{
  return TTokenReader(source).Read();
}
