/*
 * Gives typed access to an ini file and saves only what was changed through this object. The
 * constructor reads the file once; each change is applied to Content at once, for later reads, and
 * also noted in Changes. Save takes the folder lock, reads the file afresh and applies the noted
 * changes in order, so entries that another program has written meanwhile survive. The destructor
 * saves what is left, unless the last Save failed.
 */
#include "platform/files/IniFile.h"

#include "platform/files/FileLock.h"
#include "platform/files/IniContent.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"
#include "platform/windows/Abort.h"

#include <QFileInfo>

namespace {
struct TIniChange {
  enum TKind { Write, WriteMissing, DeleteKey, EraseSection } Kind;
  QString Section, Key, Value;

  void Apply(TIniContent &content) const
  {
    switch (Kind) {
    case Write:
      return content.Write(Section, Key, Value);
    case WriteMissing:
      // Only fills a gap: a value found in the file at the time of saving stays, even if it
      // differs.
      return content.Find(Section, Key) ? void() : content.Write(Section, Key, Value);
    case DeleteKey:
      return content.DeleteKey(Section, Key);
    case EraseSection:
      return content.EraseSection(Section);
    }
  }
};

QString ReadIfThere(const QString &fileName)
{
  return QFileInfo::exists(fileName) && !IsForeignLink(fileName) ? ReadTextFile(fileName) : QString();
}

// The layout of a slip has hundreds of lines, and is read for every runner.
TIniContent ParseLongOnce(const QString &text)
{
  constexpr int Long = 10'000;
  thread_local std::pair<QString, TIniContent> last;
  if (text.size() < Long)
    return TIniContent::Parse(text);
  // The whole text is the key, so an altered file is parsed anew. Each thread remembers one text,
  // and the caller gets its own copy to change.
  if (text != last.first)
    last = {text, TIniContent::Parse(text)};
  return last.second;
}
} // namespace

class TIniFileImpl
{
public:
  void Change(const TIniChange &change)
  {
    change.Apply(Content);
    Changes.append(change);
  }

  QString FileName;
  bool OwnerOnly = false, Told = false; // Told: the caller knows that the last Save failed
  TIniContent Content;                  // as this object sees it
  QList<TIniChange> Changes;
};

TIniFile::TIniFile(const QString &fileName, bool ownerOnly)
    : d(std::make_unique<TIniFileImpl>())
{
  d->FileName = fileName;
  d->OwnerOnly = ownerOnly;
  try {
    d->Content = ParseLongOnce(ReadIfThere(fileName));
  } catch (const std::exception &) { // the defaults hold; Save will tell
  }
}

TIniFile::~TIniFile()
{
  // Told is still set when a Save has thrown; then its caller has had the error, and it is not
  // tried again here.
  if (!d->Told)
    RunGuarded([this] { Save(); });
}

QString TIniFile::FileName() const
{
  return d->FileName;
}

QStringList TIniFile::Keys(const QString &section) const
{
  return d->Content.Keys(section);
}

bool TIniFile::HasSection(const QString &section) const
{
  return d->Content.HasSection(section);
}

bool TIniFile::HasKey(const QString &section, const QString &key) const
{
  return d->Content.Find(section, key) != nullptr;
}

QString TIniFile::ReadString(const QString &section, const QString &key, const QString &fallback) const
{
  const QString *value = d->Content.Find(section, key);
  return value ? *value : fallback;
}

int TIniFile::ReadInteger(const QString &section, const QString &key, int fallback) const
{
  bool ok = false;
  const int value = ReadString(section, key).trimmed().toInt(&ok);
  // Text that is not wholly a number, such as "5x" or "2.5", gives the fallback.
  return ok ? value : fallback;
}

bool TIniFile::ReadBool(const QString &section, const QString &key, bool fallback) const
{
  // Every number but 0 is true. A word such as "true" is no number and gives the fallback.
  return ReadInteger(section, key, fallback) != 0;
}

double TIniFile::ReadFloat(const QString &section, const QString &key, double fallback) const
{
  bool ok = false;
  // A decimal comma is accepted: "2,5" is 2.5. With a thousands point, "1.234,5" becomes
  // "1.234.5", which is no number, and gives the fallback.
  const double value = ReadString(section, key).trimmed().replace(',', '.').toDouble(&ok);
  return ok ? value : fallback;
}

void TIniFile::WriteString(const QString &section, const QString &key, const QString &value)
{
  const QString *known = d->Content.Find(section, key);
  // Writing a value that is already known must not undo another program's change. If 5 was read
  // and the file now says 7, writing 5 leaves the 7, while writing 6 replaces it.
  const bool same = known && *known == value;
  d->Change({same ? TIniChange::WriteMissing : TIniChange::Write, section, key, value});
}

void TIniFile::WriteInteger(const QString &section, const QString &key, int value)
{
  WriteString(section, key, QString::number(value));
}

void TIniFile::WriteBool(const QString &section, const QString &key, bool value)
{
  WriteInteger(section, key, value);
}

void TIniFile::DeleteKey(const QString &section, const QString &key)
{
  d->Change({TIniChange::DeleteKey, section, key, {}});
}

void TIniFile::EraseSection(const QString &section)
{
  d->Change({TIniChange::EraseSection, section, {}, {}});
}

void TIniFile::KeepAsRead()
{
  // Content is left alone, so reads still show the changes that will no longer be saved.
  d->Changes.clear();
}

void TIniFile::Save()
{
  if (d->Changes.isEmpty())
    return;
  // Set before the first step that can throw, and taken back only at the end, so any failure in
  // between leaves it set.
  d->Told = true;
  // Taken before the file is read and held to the end of the function, so no other holder of this
  // lock can write between reading and replacing.
  const TFolderLock lock(QFileInfo(d->FileName).path());
  const QString before = ReadIfThere(d->FileName);
  TIniContent content = TIniContent::Parse(before);
  for (const TIniChange &change : d->Changes)
    change.Apply(content);
  // When the changes make no difference to the text, the file is not touched.
  if (const QString after = content.ToText(); after != before)
    WriteFileAtomic(d->FileName, after.toUtf8(), d->OwnerOnly);
  // Reached only after success; after a failure the changes remain for another call of Save.
  d->Changes.clear();
  d->Told = false;
}
