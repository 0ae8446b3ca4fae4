#pragma once

#include <QHash>
#include <QList>
#include <QStringList>

// What an ini file holds, line by line; a line that is not changed stays as it was written.
class TIniContent
{
public:
  static TIniContent Parse(const QString &text);
  QString ToText() const;

  QStringList Keys(const QString &section) const;
  bool HasSection(const QString &section) const;
  const QString *Find(const QString &section, const QString &key) const; // null when there is none
  void Write(const QString &section, const QString &key, const QString &value);
  void DeleteKey(const QString &section, const QString &key);
  void EraseSection(const QString &section);

private:
  struct TLine {
    QString Raw, Key, Value; // a comment has no key
  };
  struct TSection {
    QString Name;
    QList<TLine> Lines;
    QHash<QString, int> Index; // folded key -> line
    void Append(const TLine &line);
    void Insert(const TLine &line); // after the last entry, before the blank lines that end the section
    void Reindex();
  };
  const TSection *FindSection(const QString &name) const;
  TSection &NeedSection(const QString &name);
  TSection *FindSection(const QString &name);

  QList<TSection> FSections = {{}}; // the first one has no name: what stands above all sections
  QString FLineEnd = "\n";
};
