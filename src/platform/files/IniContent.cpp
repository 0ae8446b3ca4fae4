/*
 * Parses ini text into sections of lines, changes single entries and turns it back into text. Each
 * line keeps its raw form beside the decoded key and value, and ToText writes the raw form. The
 * index of a section leads from a folded key to the line that counts, and has to be kept in step
 * with the list of lines. FSections[0] exists at all times and takes what stands before the first
 * header.
 */
#include "platform/files/IniContent.h"

#include "platform/files/TextFile.h"

#include <QRegularExpression>

namespace {
// What would end a line, or a key, is written as in a URL: "=" as %3D. A text that holds such a code already gets "25"
// between: "%3D" as %253D.
class TEscape
{
public:
  explicit TEscape(const char *codes)
      : FEscaped(QString("%((?:25)*)(%1)").arg(codes))
  {
  }

  QString Encode(QString text, const QRegularExpression &special) const
  {
    // Codes already in the text are guarded before new ones are made; the other way round the new
    // ones would be guarded too. The key "a=%3D" first becomes "a=%253D" and then "a%3D%253D".
    text.replace(FEscaped, "%25\\1\\2");
    for (auto match = special.match(text); match.hasMatch(); match = special.match(text))
      text.replace(match.capturedStart(), 1,
                   QString("%%1").arg(match.captured()[0].unicode(), 2, 16, QChar('0')).toUpper());
    return text;
  }

  QString Decode(const QString &text) const
  {
    if (!text.contains('%'))
      return text;
    QString result;
    qsizetype done = 0;
    for (auto matches = FEscaped.globalMatch(text); matches.hasNext();) {
      const auto match = matches.next();
      result += text.mid(done, match.capturedStart() - done);
      // With a "25" in between, one of them is dropped and the rest stays text: "%253D" gives
      // "%3D", and "%25253D" gives "%253D". Without it the code becomes its character.
      result += match.capturedLength(1) ? '%' + match.captured(1).mid(2) + match.captured(2)
                                        : QString(QChar(match.captured(2).toUShort(nullptr, 16)));
      done = match.capturedEnd();
    }
    return result + text.mid(done);
  }

private:
  const QRegularExpression FEscaped;
};

const TEscape &KeyEscape()
{
  static const TEscape escape("0A|0D|3D|5B|3B");
  return escape;
}

const TEscape &ValueEscape()
{
  static const TEscape escape("0A|0D");
  return escape;
}

QString EntryLine(const QString &key, const QString &value)
{
  // "[" and ";" matter only at the start of a key, where the line could be read as a header or a
  // comment.
  static const QRegularExpression inKey("[\\r\\n=]|^[\\[;]"), inValue("[\\r\\n]");
  return KeyEscape().Encode(key, inKey) + '=' + ValueEscape().Encode(value, inValue);
}

QString Folded(const QString &name)
{
  return name.trimmed().toCaseFolded();
}
} // namespace

// The first line with a key is the one that counts. Later duplicates stay in the list, and so in
// the file, but are not in the index.
void TIniContent::TSection::Append(const TLine &line)
{
  if (!line.Key.isEmpty() && !Index.contains(Folded(line.Key)))
    Index.insert(Folded(line.Key), Lines.size());
  Lines.append(line);
}

// For a key that is not in the index yet. Only blank lines move down, and these have no key, so
// the other index entries stay right.
void TIniContent::TSection::Insert(const TLine &line)
{
  qsizetype at = Lines.size();
  while (at > 0 && Lines[at - 1].Raw.trimmed().isEmpty())
    --at;
  Lines.insert(at, line);
  Index.insert(Folded(line.Key), at);
}

void TIniContent::TSection::Reindex()
{
  const QList<TLine> lines = std::exchange(Lines, {});
  Index.clear();
  for (const TLine &line : lines)
    Append(line);
}

TIniContent TIniContent::Parse(const QString &text)
{
  TIniContent content;
  // One CRLF anywhere makes ToText end all lines that way.
  if (text.contains("\r\n"))
    content.FLineEnd = "\r\n";
  TSection *section = &content.FSections[0];
  for (const QString &line : SplitLines(text)) {
    const QString trimmed = line.trimmed();
    if (trimmed.startsWith('[') && trimmed.contains(']')) {
      // A repeated header leads back to the section already there, so its lines are joined to the
      // earlier ones. The name reaches to the last bracket: "[a]b]" names "a]b". NeedSection may
      // move the sections in memory, so the pointer is set anew here.
      section = &content.NeedSection(trimmed.mid(1, trimmed.lastIndexOf(']') - 1));
      continue;
    }
    const qsizetype equals = trimmed.startsWith(';') ? -1 : line.indexOf('=');
    if (equals < 0) {
      // Comments, blank lines and lines without "=" are kept without a key, for ToText alone.
      section->Append({line});
      continue;
    }
    // "Key = value" was typed by a person; "Key=value" is meant to the letter.
    const bool typed = equals > 0 && line[equals - 1].isSpace();
    // "Size = 5" gives "5", while "Size= 5" keeps the blank and gives " 5".
    const QString value = line.mid(equals + 1);
    section->Append(
        {line, KeyEscape().Decode(line.left(equals).trimmed()), ValueEscape().Decode(typed ? value.trimmed() : value)});
  }
  return content;
}

// Headers are rebuilt from the names and not kept as raw lines; the first section gets none.
QString TIniContent::ToText() const
{
  QString text;
  for (const TSection &section : FSections) {
    if (&section != &FSections[0])
      text += '[' + section.Name + ']' + FLineEnd;
    for (const TLine &line : section.Lines)
      text += line.Raw + FLineEnd;
  }
  return text;
}

QStringList TIniContent::Keys(const QString &section) const
{
  QStringList keys;
  // Comparing with the index leaves out comments and lists a duplicate key once, in the spelling
  // of its first line.
  if (const TSection *found = FindSection(section))
    for (qsizetype i = 0; i < found->Lines.size(); ++i)
      if (const QString &key = found->Lines[i].Key; !key.isEmpty() && found->Index.value(Folded(key)) == i)
        keys += key;
  return keys;
}

const TIniContent::TSection *TIniContent::FindSection(const QString &name) const
{
  const QStringView wanted = QStringView(name).trimmed();
  for (const TSection &section : FSections)
    if (section.Name.size() == wanted.size() && section.Name.compare(wanted, Qt::CaseInsensitive) == 0)
      return &section;
  return nullptr;
}

TIniContent::TSection *TIniContent::FindSection(const QString &name)
{
  return const_cast<TSection *>(std::as_const(*this).FindSection(name));
}

TIniContent::TSection &TIniContent::NeedSection(const QString &name)
{
  if (TSection *section = FindSection(name))
    return *section;
  // A header has to fit on one line, so line breaks in the name become blanks. The reference
  // returned holds until another section is added or removed.
  return FSections.emplaceBack(TSection{QString(name).replace('\r', ' ').replace('\n', ' ').trimmed(), {}, {}});
}

bool TIniContent::HasSection(const QString &section) const
{
  return FindSection(section) != nullptr;
}

// The pointer leads into the content itself and must not be used after a change to it.
const QString *TIniContent::Find(const QString &section, const QString &key) const
{
  const TSection *found = FindSection(section);
  const int line = found ? found->Index.value(Folded(key), -1) : -1;
  return line < 0 ? nullptr : &found->Lines[line].Value;
}

void TIniContent::Write(const QString &section, const QString &key, const QString &value)
{
  // A blank key could not be found again, so nothing is written for it.
  if (key.trimmed().isEmpty())
    return;
  TSection &target = NeedSection(section);
  const int line = target.Index.value(Folded(key), -1);
  const TLine entry{EntryLine(key.trimmed(), value), key.trimmed(), value};
  // With "Size = 5" in the file, writing "5" leaves the line as typed, and writing "6" turns it
  // into "Size=6".
  if (line < 0)
    target.Insert(entry);
  else if (target.Lines[line].Value != value)
    target.Lines[line] = entry;
}

void TIniContent::DeleteKey(const QString &section, const QString &key)
{
  TSection *target = FindSection(section);
  if (!target || !target->Index.contains(Folded(key)))
    return;
  // Duplicates go as well; otherwise the next one would count after Reindex and the key would seem
  // to come back.
  target->Lines.removeIf([name = Folded(key)](const TLine &line) { return Folded(line.Key) == name; });
  target->Reindex();
}

void TIniContent::EraseSection(const QString &section)
{
  if (Folded(section).isEmpty())
    FSections[0] = {};
  else
    FSections.removeIf([name = Folded(section)](const TSection &s) { return Folded(s.Name) == name; });
}
