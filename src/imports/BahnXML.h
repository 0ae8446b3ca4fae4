#pragma once

#include "imports/BahnSatz.h"
#include "imports/IOFReader.h"

// The courses of an event in IOF XML, with their classes, runners and reserve controls. Of several races only the
// first.
class TBahnXML : public TIOFReader
{
public:
  explicit TBahnXML(TBahnDaten &daten)
      : TIOFReader({"CourseData"}),
        FDaten(daten)
  {
  }

protected:
  bool ReadRecord(const TXMLElement &record) override;

private:
  void ReadRace(const TXMLElement &race);
  void ReadV3(const TXMLElement &course);
  void ReadV2(const TXMLElement &course);
  void AddErsatz(const QString &code, const QString &ersatz);

  TBahnDaten &FDaten;
  bool FHatRace = false;
};
