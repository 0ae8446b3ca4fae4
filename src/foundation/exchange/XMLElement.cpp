/*
 * Resolves paths against a tree of elements, one level for each recursion. All does the walk and
 * marks every element that it matches; the other queries go through it, except for an attribute of
 * the element itself. CollectUnread then reports what stayed unmarked, so it belongs after all the
 * queries.
 */
#include "foundation/exchange/XMLElement.h"

static QLatin1StringView Latin1(std::string_view text)
{
  return QLatin1StringView(text.data(), qsizetype(text.size()));
}

// Null is reserved for "not in the document", so a value that was found must come back as empty
// instead.
static QString NotNull(const QString &text)
{
  return text.isNull() ? "" : text;
}

// Tries the names one by one: "Address|Contact" compares "Address", then calls itself with
// "Contact".
static bool IsNamed(const TXMLElement &element, std::string_view names)
{
  const size_t bar = names.find('|');
  return element.Name.compare(Latin1(names.substr(0, bar)), Qt::CaseInsensitive) == 0 ||
         (bar != names.npos && IsNamed(element, names.substr(bar + 1)));
}

QList<const TXMLElement *> TXMLElement::All(std::string_view path) const
{
  const size_t slash = path.find('/');
  QList<const TXMLElement *> found;
  for (const TXMLElement &child : Children) {
    if (!IsNamed(child, path.substr(0, slash)))
      continue;
    // Marked before the rest of the path is tried, so "Person/Name" makes a Person known even if
    // it has no Name.
    child.FIsKnown = true;
    if (slash == path.npos)
      found += &child;
    else
      found += child.All(path.substr(slash + 1));
  }
  return found;
}

const TXMLElement *TXMLElement::First(std::string_view path) const
{
  return All(path).value(0);
}

QString TXMLElement::Text(std::string_view path) const
{
  const size_t at = path.find('@');
  const QString attribute = at == path.npos ? QString() : Latin1(path.substr(at + 1));
  if (at == 0)
    return Attributes.Has(attribute) ? NotNull(Attributes.Value(attribute)) : QString();
  QString text;
  // In "ControlCard/@punchingSystem" the "@" is at 12; cutting at 11 drops the slash too and
  // leaves "ControlCard".
  for (const TXMLElement *element : All(path.substr(0, at == path.npos ? at : at - 1)))
    if (text.isEmpty() && (at == path.npos || element->Attributes.Has(attribute)))
      text = NotNull(at == path.npos ? element->Content : element->Attributes.Value(attribute));
  return text;
}

QString TXMLElement::Joined(std::string_view path) const
{
  QStringList texts;
  const auto elements = All(path);
  for (const TXMLElement *element : elements)
    texts += element->Content;
  // Empty texts would otherwise leave double blanks in the result.
  texts.removeAll("");
  return elements.isEmpty() ? QString() : texts.isEmpty() ? "" : texts.join(' ');
}

void TXMLElement::CollectUnread(QStringList &names) const
{
  for (const TXMLElement &child : Children)
    if (child.FIsKnown)
      child.CollectUnread(names);
    else
      names += child.Name;
}
