#pragma once
// An e-mail with one attachment, and the form in which it travels.

#include <QByteArray>
#include <QString>

struct TMailbox {
  QString Name, Address;

  static TMailbox FromText(const QString &text); // "ol@example.org" or "OLV Wien <ol@example.org>"
  bool IsValid() const;                          // exactly one address, and nothing that a server could misread
};

struct TMail {
  TMailbox From, To;
  QString Subject, Text;
  QString AttachmentName; // of a PDF file or a ZIP archive
  QByteArray Attachment;
};

QByteArray EncodeMail(const TMail &mail); // MIME in short lines of ASCII; both addresses are valid
