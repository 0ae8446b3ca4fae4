#pragma once
// An element of an XML document with all it holds. A path names elements inside it, and at its end maybe an attribute;
// letter case does not count.
//
//     const QString family = entry.Text("Person/Name/Family"), card = entry.Text("ControlCard/@punchingSystem");
//     for (const TXMLElement *part : club.All("Address|Contact")) // of either name, in their order
//       ...
//
// The element remembers what was asked for, so that a reader can tell which elements it does not know.

#include "foundation/exchange/XMLAttributes.h"

#include <QStringList>
#include <string_view>
#include <vector>

class TXMLElement
{
public:
  QString Name, Content; // the text beside the elements
  TXMLAttributes Attributes;
  std::vector<TXMLElement> Children;

  // The first that is not empty. Null when the document says nothing of it, empty when it has only empty ones.
  QString Text(std::string_view path) const;
  QString Joined(std::string_view path) const; // all texts with a blank between them

  const TXMLElement *First(std::string_view path) const; // null when there is none
  QList<const TXMLElement *> All(std::string_view path) const;

  void CollectUnread(QStringList &names) const; // of elements inside that no path has named, without what they hold

private:
  mutable bool FIsKnown = false;
};
