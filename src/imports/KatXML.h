#pragma once

#include "imports/IOFReader.h"

// The classes of a class list in IOF XML.
class TKatXML : public TIOFReader
{
public:
  explicit TKatXML(std::vector<TOLKatExport> &saetze)
      : TIOFReader({"ClassList", "ClassData"}),
        FSaetze(saetze)
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override;

private:
  TOLKatExport ReadV3(const TXMLElement &record) const;
  static TOLKatExport ReadV2(const TXMLElement &record);
  void ReadFees(const TXMLElement &record, TOLKatExport &kat) const;

  std::vector<TOLKatExport> &FSaetze;
};
