/*
 * Keeps what the scanner reports about the document's head, and gathers the names of skipped
 * elements for the protocol.
 */
#include "foundation/exchange/XMLImport.h"

TXMLImport::TXMLImport()
{
  // Qualified because a constructor can't reach an override in a derived class anyway.
  TXMLImport::Clear();
}

void TXMLImport::Clear()
{
  TagList.clear();
  Lines.clear();
  XMLDocType = "Unknown";
}

void TXMLImport::DoXmlProlog(const QString &version, const QString &encoding, bool standalone)
{
  XMLVersion = version;
  Encoding = encoding.isEmpty() ? "utf-8" : encoding;
  Standalone = standalone;
}

void TXMLImport::DoDtdRead(const QString &root)
{
  XMLDocType = root;
}

void TXMLImport::ListIgnored(const QString &tag)
{
  // The binary search relies on TagList being sorted by this same comparison. After "Club", a
  // later "club" finds that place taken and is not added.
  const auto place = std::lower_bound(TagList.cbegin(), TagList.cend(), tag, [](const QString &a, const QString &b) {
    return a.compare(b, Qt::CaseInsensitive) < 0;
  });
  if (place == TagList.cend() || !IsTag(*place, tag))
    TagList.insert(place, tag);
}

bool TXMLImport::IsTag(const QString &tag, const QString &name)
{
  return tag.compare(name, Qt::CaseInsensitive) == 0;
}
