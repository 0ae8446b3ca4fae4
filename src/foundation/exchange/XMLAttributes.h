#pragma once

#include <QList>
#include <QString>

// The attributes of an element in their order, "xmlns" among them. Names are found without regard to case.
class TXMLAttributes : public QList<std::pair<QString, QString>>
{
public:
  using QList::QList;
  bool Has(const QString &name) const { return Find(name) != end(); }
  QString Value(const QString &name) const { return Find(name) == end() ? QString() : Find(name)->second; }
  QString FirstValue() const { return isEmpty() ? QString() : first().second; }

private:
  const_iterator Find(const QString &name) const
  {
    return std::find_if(begin(), end(), [&](const auto &a) { return a.first.compare(name, Qt::CaseInsensitive) == 0; });
  }
};
