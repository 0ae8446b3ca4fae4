#pragma once
// Puts an XML text together, each element on a line of its own. What is opened is closed, and every value is escaped.
//
//     TXMLText xml;
//     xml.Element("Person", {{"sex", "M"}}, [&] {
//       xml.Tag("Family", name);
//       xml.TagIfSet("Nationality", nat, {{"code", nat}}); // nothing for an empty value
//       xml.Add(LoadExportXMLV3Adress(adressNr, AdressDB)); // a fragment made elsewhere
//     });
//     return xml.Text();

#include "foundation/exchange/XMLAttributes.h"

#include <functional>

class TXMLText
{
public:
  using TContent = std::function<void()>;

  void Element(const QString &name, const TContent &content) { Element(name, {}, content); }
  void Element(const QString &name, const TXMLAttributes &attributes, const TContent &content);
  void Tag(const QString &name, const QString &value, const TXMLAttributes &attributes = {});
  void TagIfSet(const QString &name, const QString &value, const TXMLAttributes &attributes = {});
  void Add(const QString &fragment);                     // nothing for an empty one
  void AddInline(const QString &text) { FText += text; } // without a line end behind it

  QString Text() const; // without a line end at its end

private:
  QString FText;
};
