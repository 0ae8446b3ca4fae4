#pragma once

#include "imports/IOFReader.h"

// The clubs of a club list in IOF XML.
class TClubXML : public TIOFReader
{
public:
  explicit TClubXML(std::vector<TOLClubExport> &saetze)
      : TIOFReader({"OrganisationList", "ClubList"}),
        FSaetze(saetze)
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override
  {
    if (!IsTag(record.Name, IsIOFV3 ? "Organisation" : "Club"))
      return false;
    FSaetze.push_back(ReadClub(record));
    return true;
  }

private:
  std::vector<TOLClubExport> &FSaetze;
};
