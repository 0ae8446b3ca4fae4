/*
 * Reads and checks mailboxes, and turns a mail into the MIME text that goes to the server.
 * EncodeMail writes the headers, then the text and the attachment as two base64 parts, then the
 * closing boundary. Header texts that are not plain ASCII become encoded words, so the result is
 * ASCII throughout. It does not check the addresses itself: they must have passed IsValid before.
 */
#include "platform/net/Mail.h"

#include <QDateTime>
#include <QRegularExpression>
#include <QUrl>
#include <QUuid>
#include <algorithm>

namespace {
// 39 bytes are 13 groups of three, so 52 characters of base64 without padding; with the 12 around
// them a word has 64, and "Subject: " makes it 73.
constexpr int LineLength = 76, WordBytes = 39; // an encoded word fits into a line with the name of its header
constexpr char Boundary[] = "=_part";          // base64 has no "_"

// A long text is not plain either, because only EncodedWords breaks lines. A literal "=?" could be
// taken for the start of an encoded word.
bool IsPlain(const QString &text)
{
  return text.size() <= 60 && !text.contains("=?") &&
         std::ranges::all_of(text, [](QChar letter) { return letter >= ' ' && letter <= '~'; });
}

QByteArray EncodedWords(const QString &text)
{
  QByteArrayList words{QByteArray()};
  // Goes by whole characters, since each word must be decodable alone: after 38 bytes, a letter of
  // two bytes begins a new word. Line breaks in the text have become spaces by then.
  for (const char32_t letter : text.simplified().toStdU32String()) {
    const QByteArray bytes = QString::fromUcs4(&letter, 1).toUtf8();
    if (words.last().size() + bytes.size() > WordBytes)
      words.emplace_back();
    words.last() += bytes;
  }
  for (QByteArray &word : words)
    word = "=?UTF-8?B?" + word.toBase64() + "?=";
  // The space after the break continues the header. Readers drop it between two encoded words, so
  // it does not show up in the text.
  return words.join("\r\n ");
}

QByteArray InQuotes(QString text)
{
  // Backslashes come first; otherwise the ones added before the quotes would be doubled.
  return '"' + text.replace('\\', "\\\\").replace('"', "\\\"").toLatin1() + '"';
}

// International domains get their ASCII form. The result is empty when there is none, which
// IsValid relies on.
QByteArray Domain(const TMailbox &box)
{
  return QUrl::toAce(box.Address.section('@', 1));
}

QByteArray EncodeMailbox(const TMailbox &box)
{
  const QByteArray address = '<' + box.Address.section('@', 0, 0).toLatin1() + '@' + Domain(box) + '>';
  const QString name = box.Name.simplified();
  if (name.isEmpty())
    return address;
  return IsPlain(name) ? InQuotes(name) + ' ' + address : EncodedWords(name) + "\r\n " + address;
}

QByteArray Part(const QByteArray &headers, const QByteArray &content)
{
  QByteArray part = QByteArray("--") + Boundary + "\r\n" + headers + "\r\nContent-Transfer-Encoding: base64\r\n\r\n";
  const QByteArray encoded = content.toBase64();
  // 100 bytes give 136 characters, in lines of 76 and 60.
  for (qsizetype i = 0; i < encoded.size(); i += LineLength)
    part += encoded.mid(i, LineLength) + "\r\n";
  return part + "\r\n";
}

QByteArray AttachmentHeaders(const QString &name)
{
  const QByteArray type = name.endsWith(".pdf", Qt::CaseInsensitive) ? "pdf" : "zip";
  return "Content-Type: application/" + type + "\r\nContent-Disposition: attachment;\r\n " +
         (IsPlain(name) ? "filename=" + InQuotes(name) : "filename*=UTF-8''" + name.toUtf8().toPercentEncoding());
}
} // namespace

TMailbox TMailbox::FromText(const QString &text)
{
  // The name is matched as briefly as possible, so a closing quote and the spaces before "<" stay
  // out of it. Text without angle brackets is taken whole as the address, unchecked.
  static const QRegularExpression named(R"re(^\s*"?(.*?)"?\s*<([^<>]*)>\s*$)re");
  const QRegularExpressionMatch match = named.match(text);
  return match.hasMatch() ? TMailbox{match.captured(1), match.captured(2).trimmed()} : TMailbox{{}, text.trimmed()};
}

bool TMailbox::IsValid() const
{
  // Letters of any script are allowed in the domain only, because the part before the @ is written
  // unencoded. Unlike $, \z does not let a final line break pass.
  static const QRegularExpression form(R"(\A[\w.!#$%&'*+/=?^`{|}~-]+@[\p{L}\d.-]+\z)");
  return form.match(Address).hasMatch() && !Domain(*this).isEmpty();
}

QByteArray EncodeMail(const TMail &mail)
{
  const QByteArrayList headers = {
      "Date: " + QDateTime::currentDateTime().toString(Qt::RFC2822Date).toLatin1(),
      "Message-ID: <" + QUuid::createUuid().toByteArray(QUuid::Id128) + '@' + Domain(mail.From) + '>',
      "From: " + EncodeMailbox(mail.From),
      "To: " + EncodeMailbox(mail.To),
      "Subject: " + (IsPlain(mail.Subject) ? mail.Subject.toLatin1() : EncodedWords(mail.Subject)),
      "MIME-Version: 1.0",
      "Content-Type: multipart/mixed; boundary=" + InQuotes(Boundary),
  };
  return headers.join("\r\n") + "\r\n\r\n" +
         Part("Content-Type: text/plain; charset=UTF-8", mail.Text.toUtf8().replace('\n', "\r\n")) +
         Part(AttachmentHeaders(mail.AttachmentName), mail.Attachment) + "--" + Boundary + "--\r\n";
}
