/*
 * Appends finished lines to one growing string, leaving tags and escaping to the functions of
 * IOFXml.h.
 */
#include "foundation/exchange/XMLText.h"

#include "foundation/exchange/IOFXml.h"

constexpr QLatin1StringView NewLine("\r\n");

void TXMLText::Element(const QString &name, const TXMLAttributes &attributes, const TContent &content)
{
  FText += XMLStartTagAttr(name, attributes) + NewLine;
  // The callback writes to this same object, so its lines land between the two tags, and calls can
  // be nested.
  content();
  FText += XMLEndTag(name) + NewLine;
}

void TXMLText::Tag(const QString &name, const QString &value, const TXMLAttributes &attributes)
{
  FText += XMLStartTagAttr(name, attributes) + XMLEscape(value) + XMLEndTag(name) + NewLine;
}

void TXMLText::TagIfSet(const QString &name, const QString &value, const TXMLAttributes &attributes)
{
  if (!value.isEmpty())
    Tag(name, value, attributes);
}

void TXMLText::Add(const QString &fragment)
{
  if (!fragment.isEmpty())
    FText += fragment + NewLine;
}

QString TXMLText::Text() const
{
  // Takes off one line end at most, which Add puts back when the text is used as a fragment.
  return FText.endsWith(NewLine) ? FText.chopped(NewLine.size()) : FText;
}
