#include "foundation/exchange/XMLScanner.h"

#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLImport.h"
#include "platform/files/Paths.h"
#include "platform/files/TextFile.h"

#include <QRegularExpression>
#include <QStringDecoder>
#include <QTextDocumentFragment>
#include <QXmlStreamReader>

namespace {
QString DeclaredEncoding(const QByteArray &document)
{
  static const QRegularExpression Encoding("^<\\?xml[^>]*encoding\\s*=\\s*[\"']([^\"']+)");
  return Encoding.match(DecodeText(document.left(200)).trimmed()).captured(1);
}

// A byte order mark counts more than the declaration. UTF-8 and ANSI are told by the text itself: some programs declare
// the one and write the other.
QString Decode(const QByteArray &document, const QString &encoding)
{
  static const QStringList Detected = {"", "utf-8", "utf8", "us-ascii", "windows-1252", "iso-8859-1", "latin1"};
  const TEncoding found = DetectEncoding(document);
  const bool hasMark = found != TEncoding::Utf8 && found != TEncoding::Ansi;
  if (hasMark || Detected.contains(encoding, Qt::CaseInsensitive))
    return DecodeText(document);
  QStringDecoder decoder(encoding.toLatin1().constData());
  return decoder.isValid() ? decoder(document) : DecodeText(document);
}

// Many programs write a plain "&" in a name, control characters that came along with a copied text, or a blank line
// above the document. An import must not fail for that.
QString Mend(const QString &document)
{
  static const QRegularExpression ControlCharacter("&#(0*([0-8]|1[124-9]|2\\d|3[01])|x0*([0-8bcef]|1[0-9a-f]));",
                                                   QRegularExpression::CaseInsensitiveOption),
      PlainAmpersand("<!\\[CDATA\\[.*?\\]\\]>(*SKIP)(*FAIL)|&(?!([a-z_]\\w*|#\\d+|#x[0-9a-f]+);)",
                     QRegularExpression::DotMatchesEverythingOption | QRegularExpression::CaseInsensitiveOption);
  QString text = document.trimmed();
  text.removeIf([](QChar c) { return !IsXMLChar(c); });
  return text.remove(ControlCharacter).replace(PlainAmpersand, "&amp;");
}

// Names of characters that only HTML knows, such as "&uuml;"; an unknown one stays as it is written.
class THtmlEntities : public QXmlStreamEntityResolver
{
  QString resolveUndeclaredEntity(const QString &name) override
  {
    QString &text = FKnown[name];
    if (text.isNull())
      text = QTextDocumentFragment::fromHtml('&' + name + ';').toPlainText().toHtmlEscaped();
    return text;
  }
  QHash<QString, QString> FKnown;
};

TXMLAttributes AttributesOf(const QXmlStreamReader &xml)
{
  TXMLAttributes result;
  for (const QXmlStreamAttribute &attribute : xml.attributes())
    result.append({attribute.qualifiedName().toString(), attribute.value().toString()});
  return result;
}
} // namespace

void TVNXmlScanner::LoadFromFile(const QString &fileName)
{
  LoadFromBytes(ReadFileBytes(fileName));
}

void TVNXmlScanner::LoadFromBytes(const QByteArray &document)
{
  FEncoding = DeclaredEncoding(document);
  FText = Mend(Decode(document, FEncoding));
}

bool TVNXmlScanner::Execute(TXMLImport &reader)
{
  StopParser = false;
  QXmlStreamReader xml(FText);
  xml.setNamespaceProcessing(false); // "xmlns" is an attribute like others
  THtmlEntities entities;
  xml.setEntityResolver(&entities);

  // A refusal ends the run without a further message: the caller tells of it.
  const auto guarded = [this](const auto &event) {
    try {
      event();
    } catch (...) {
      StopParser = true;
    }
  };
  std::optional<std::pair<QString, TXMLAttributes>> opened; // not yet told: it may turn out to be empty
  QString content;
  const auto tellOpened = [&] {
    if (const auto element = std::exchange(opened, {}))
      guarded([&] { reader.DoStartTag(element->first, element->second); });
  };
  const auto tellContent = [&] {
    const QString text = std::exchange(content, {}).simplified();
    if (!text.isEmpty() && !StopParser)
      reader.DoContent(text);
  };

  while (!StopParser && !xml.atEnd()) {
    switch (xml.readNext()) {
    case QXmlStreamReader::StartDocument:
      if (!xml.documentVersion().isEmpty())
        reader.DoXmlProlog(xml.documentVersion().toString(), FEncoding, xml.isStandaloneDocument());
      break;
    case QXmlStreamReader::DTD:
      guarded([&] { reader.DoDtdRead(xml.dtdName().toString()); });
      break;
    case QXmlStreamReader::StartElement:
      tellOpened();
      tellContent();
      opened.emplace(xml.qualifiedName().toString(), AttributesOf(xml));
      break;
    case QXmlStreamReader::EndElement:
      if (opened && content.trimmed().isEmpty()) {
        const auto element = std::exchange(opened, {});
        content.clear();
        guarded([&] { reader.DoEmptyTag(element->first, element->second); });
        break;
      }
      tellOpened();
      tellContent();
      if (!StopParser)
        reader.DoEndTag(xml.qualifiedName().toString());
      break;
    case QXmlStreamReader::Characters:
    case QXmlStreamReader::EntityReference:
      content += xml.text();
      break;
    case QXmlStreamReader::Comment:
      tellOpened();
      reader.DoComment(xml.text().toString());
      break;
    case QXmlStreamReader::ProcessingInstruction:
      tellOpened();
      reader.DoPI(xml.processingInstructionTarget().toString(), xml.processingInstructionData().toString());
      break;
    default:
      break;
    }
  }
  reader.Finalize();
  return !StopParser && !xml.hasError();
}
