#include "foundation/exchange/XMLRecords.h"

#include <stdexcept>

void TXMLRecords::Clear()
{
  TXMLImport::Clear();
  FOpen.clear();
}

// Other attributes, such as the place of a schema, stand in documents of every version.
void TXMLRecords::ReadRoot(const QString &tag, const TXMLAttributes &attributes)
{
  if (!FRoots.contains(tag.section(':', -1), Qt::CaseInsensitive))
    throw std::runtime_error("a document of another kind");
  const QString version = attributes.Value("iofVersion");
  IsIOFV3 = !version.isEmpty() || std::any_of(attributes.begin(), attributes.end(), [](const auto &attribute) {
    return attribute.first.startsWith("xmlns") && attribute.second.contains("datastandard/3");
  });
  IOFVersion = IsIOFV3 ? 3 : 2;
  if (!version.isEmpty() && !version.startsWith("3."))
    throw std::runtime_error("an unknown version");
  XMLDocType = tag.section(':', -1);
  Creator = attributes.Value("creator");
}

void TXMLRecords::DoStartTag(const QString &tag, const TXMLAttributes &attributes)
{
  constexpr size_t deepest = 100; // the standard has a dozen; a tree without a limit would exhaust the stack
  if (FOpen.size() >= deepest)
    throw std::runtime_error("nested too deeply");
  if (FOpen.empty())
    ReadRoot(tag, attributes);
  FOpen.push_back({});
  FOpen.back().Name = tag.section(':', -1); // without the prefix of its namespace
  FOpen.back().Attributes = attributes;
}

void TXMLRecords::DoEmptyTag(const QString &tag, const TXMLAttributes &attributes)
{
  DoStartTag(tag, attributes);
  DoEndTag(tag);
}

void TXMLRecords::DoContent(const QString &content)
{
  if (QString &text = FOpen.back().Content; text.isEmpty())
    text = content;
  else
    text += ' ' + content;
}

void TXMLRecords::DoEndTag(const QString &)
{
  TXMLElement element = std::move(FOpen.back());
  FOpen.pop_back();
  if (FOpen.size() != 1) { // the root ends, or one inside a record
    if (!FOpen.empty())
      FOpen.back().Children.push_back(std::move(element));
    return;
  }
  QStringList unread;
  if (ReadRecord(element))
    element.CollectUnread(unread);
  else
    unread = {element.Name};
  if (IsIOFV3)
    for (const QString &name : unread)
      ListIgnored(name);
}
