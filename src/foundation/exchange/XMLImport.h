#pragma once
// The base of every XML reader; one of records takes them as trees instead (XMLRecords.h). The scanner (XMLScanner.h)
// calls its events in document order; the reader keeps which kind of record and field it is in, collects the values of
// one record, and adds each finished record to Lines. Elements that it does not know are skipped with all they hold,
// and their names are kept for the protocol.
//
//     void TXMLImportClub::DoStartTag(const QString &tag, const TXMLAttributes &attributes)
//     {
//       if (!IgnoreTag) {
//         if (aktRecTyp == 0 && IsTag(tag, "Club")) { ClearRecord(); SetRecTyp(1); }
//         else if (aktRecTyp == 1 && IsTag(tag, "Name")) SetFeldTyp(2);
//         else ExplicitIgnoreTag(tag);
//       }
//       PushIgnoredTag(tag);
//     }
//     void TXMLImportClub::DoContent(const QString &content) { if (aktFeldTyp == 2) FName = content; }
//     void TXMLImportClub::DoEndTag(const QString &tag)
//     {
//       if (!ExplicitIgnoreEndTag(tag) && !IgnoreTag && aktRecTyp == 1 && IsTag(tag, "Club")) {
//         Lines.append({FNr, FName});
//         EndRecTyp(0);
//       }
//     }

#include "foundation/exchange/XMLAttributes.h"

#include <QStringList>

struct TXMLAdresse {
  QString ContactType, NAchname, Vorname, PLZ, Ort, Strasse, EMail, Tel, Mobil, Fax;
};

class TXMLImport
{
public:
  TXMLImport();
  virtual ~TXMLImport() = default;
  Q_DISABLE_COPY(TXMLImport)

  virtual void Clear(); // before another document
  virtual void ClearRecord();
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
  void SetRecTyp(quint8 recTyp);
  void EndRecTyp(quint8 outerRecTyp) { SetRecTyp(outerRecTyp); }
  void SetFeldTyp(quint8 feldTyp) { aktFeldTyp = feldTyp; }

  void ExplicitIgnoreTag(const QString &tag);    // skip this element
  bool ExplicitIgnoreEndTag(const QString &tag); // true when the skipped element ends with this tag
  void PushIgnoredTag(const QString &tag);       // at the end of every DoStartTag and DoEmptyTag
  void ListIgnored(const QString &tag);

  static bool IsTag(const QString &tag, const QString &name);
  static bool TagStartsWith(const QString &tag, const QString &prefix) { return tag.startsWith(prefix); }

  // Stores a phone number or the like by the address's ContactType; the first of each kind stays.
  static bool SetAdresseContact(TXMLAdresse &adresse, const QString &content);

  quint8 aktRecTyp = 0, aktFeldTyp = 0; // 0 = none
  bool IgnoreTag = false;               // an element is being skipped
  QString ExplicitIgnoredTag;

private:
  friend class TVNXmlScanner;
  void StartTag(const QString &tag, const TXMLAttributes &attributes);
  void EndTag(const QString &tag);
  void EmptyTag(const QString &tag, const TXMLAttributes &attributes);

  int FDepth = 0, FIgnoredDepth = 0; // of the open element, and of the one being skipped
};
