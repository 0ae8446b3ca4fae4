#pragma once
// Reads a document whose root element holds records: entries, classes, courses. Each comes as a small tree, so a reader
// is a list of paths.
//
//     class TClubReader : public TXMLRecords
//     {
//     public:
//       TClubReader() : TXMLRecords({"OrganisationList", "ClubList"}) {}
//     protected:
//       bool ReadRecord(const TXMLElement &record) override
//       {
//         if (!IsTag(record.Name, IsIOFV3 ? "Organisation" : "Club"))
//           return false;
//         Lines.append({record.Text("Id"), record.Text("Name")});
//         return true;
//       }
//     };
//
// What no path has named in IOF XML 3.0 is in TagList. The scanner (XMLScanner.h) refuses documents with another root
// element or of a later version.

#include "foundation/exchange/XMLElement.h"
#include "foundation/exchange/XMLImport.h"

class TXMLRecords : public TXMLImport
{
public:
  explicit TXMLRecords(const QStringList &roots)
      : FRoots(roots)
  {
  }

  void Clear() override;
  void DoStartTag(const QString &tag, const TXMLAttributes &attributes) final;
  void DoEmptyTag(const QString &tag, const TXMLAttributes &attributes) final;
  void DoContent(const QString &content) final;
  void DoEndTag(const QString &tag) final;

protected:
  virtual bool ReadRecord(const TXMLElement &record) = 0; // false: none of this reader

private:
  void ReadRoot(const QString &tag, const TXMLAttributes &attributes);

  const QStringList FRoots;
  std::vector<TXMLElement> FOpen; // the root, and within it down to the last element that began
};
