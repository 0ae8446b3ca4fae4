#pragma once
// What the scanner (XMLScanner.h) tells in document order. A reader adds a line for each record that it has read, and
// the names of what it skipped, for the protocol. Most derive from TXMLRecords (XMLRecords.h), which takes whole
// records as trees.

#include "foundation/exchange/XMLAttributes.h"

#include <QStringList>

class TXMLImport
{
public:
  TXMLImport();
  virtual ~TXMLImport() = default;
  Q_DISABLE_COPY(TXMLImport)

  virtual void Clear();      // before another document
  virtual void Finalize() {} // the document is at its end

  virtual void DoXmlProlog(const QString &version, const QString &encoding, bool standalone);
  virtual void DoDtdRead(const QString &root); // of the document type declaration
  virtual void DoPI(const QString & /*target*/, const QString & /*content*/) {}
  virtual void DoStartTag(const QString & /*tag*/, const TXMLAttributes &) {}
  virtual void DoEndTag(const QString & /*tag*/) {}
  virtual void DoEmptyTag(const QString & /*tag*/, const TXMLAttributes &) {} // an element that holds nothing
  virtual void DoComment(const QString &) {}
  virtual void DoContent(const QString &) {} // the whole text of an element, never only blanks

  QString XMLDocType, XMLVersion, Encoding, Creator;
  int IOFVersion = 3;
  bool IsIOFV3 = true;
  bool Standalone = false;

  QList<QStringList> Lines; // the records
  QStringList TagList;      // the names of skipped elements, sorted, each once

protected:
  void ListIgnored(const QString &tag);
  static bool IsTag(const QString &tag, const QString &name);
};
