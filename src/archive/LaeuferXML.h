#pragma once

#include "eventdb/export/ArchivExport.h"
#include "imports/IOFReader.h"

// The runners of a competitor list in IOF XML, each with his club, class and cards.
class TLaeuferXML : public TIOFReader
{
public:
  explicit TLaeuferXML(std::vector<TArTeilnSatz> &saetze)
      : TIOFReader({"CompetitorList"}),
        FSaetze(saetze)
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override;

private:
  static void ReadV3(const TXMLElement &record, TArTeilnSatz &satz);
  static void ReadV2(const TXMLElement &record, TArTeilnSatz &satz);

  std::vector<TArTeilnSatz> &FSaetze;
};
