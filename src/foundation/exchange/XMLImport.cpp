#include "foundation/exchange/XMLImport.h"

#include <QHash>

TXMLImport::TXMLImport()
{
  TXMLImport::Clear();
}

void TXMLImport::Clear()
{
  TagList.clear();
  Lines.clear();
  XMLDocType = "Unknown";
  FDepth = 0;
  ClearRecord();
}

void TXMLImport::ClearRecord()
{
  aktRecTyp = aktFeldTyp = 0;
  IgnoreTag = false;
  ExplicitIgnoredTag.clear();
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

void TXMLImport::SetRecTyp(quint8 recTyp)
{
  aktRecTyp = recTyp;
  aktFeldTyp = 0;
}

void TXMLImport::ExplicitIgnoreTag(const QString &tag)
{
  ExplicitIgnoredTag = tag;
  IgnoreTag = true;
  FIgnoredDepth = FDepth;
}

bool TXMLImport::ExplicitIgnoreEndTag(const QString &tag)
{
  if (!IgnoreTag || FDepth != FIgnoredDepth || !IsTag(tag, ExplicitIgnoredTag))
    return false;
  IgnoreTag = false;
  return true;
}

void TXMLImport::PushIgnoredTag(const QString &tag)
{
  if (!IgnoreTag || !IsTag(tag, ExplicitIgnoredTag))
    return;
  aktFeldTyp = 0;
  ListIgnored(tag);
}

void TXMLImport::ListIgnored(const QString &tag)
{
  const auto place = std::lower_bound(TagList.cbegin(), TagList.cend(), tag, [](const QString &a, const QString &b) {
    return a.compare(b, Qt::CaseInsensitive) < 0;
  });
  if (place == TagList.cend() || !IsTag(*place, tag))
    TagList.insert(place, tag);
}

void TXMLImport::StartTag(const QString &tag, const TXMLAttributes &attributes)
{
  FDepth++;
  DoStartTag(tag, attributes);
}

void TXMLImport::EndTag(const QString &tag)
{
  DoEndTag(tag);
  FDepth--;
}

void TXMLImport::EmptyTag(const QString &tag, const TXMLAttributes &attributes)
{
  const bool wasIgnoring = IgnoreTag;
  DoEmptyTag(tag, attributes);
  IgnoreTag = wasIgnoring; // an empty element holds nothing to skip
}

bool TXMLImport::IsTag(const QString &tag, const QString &name)
{
  return tag.compare(name, Qt::CaseInsensitive) == 0;
}

bool TXMLImport::SetAdresseContact(TXMLAdresse &adresse, const QString &content)
{
  static const QHash<QString, QString TXMLAdresse::*> Fields = {{"FaxNumber", &TXMLAdresse::Fax},
                                                                {"MobilePhoneNumber", &TXMLAdresse::Mobil},
                                                                {"PhoneNumber", &TXMLAdresse::Tel},
                                                                {"EmailAddress", &TXMLAdresse::EMail}};
  const auto field = Fields.value(std::exchange(adresse.ContactType, {}));
  if (!field || !(adresse.*field).isEmpty())
    return false;
  adresse.*field = content;
  return true;
}
