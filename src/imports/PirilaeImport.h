#pragma once
// Entries from the file of the Finnish entry service: lines of commas between two lines that begin with "=".

#include "imports/MeldungenImport.h"

class TPirilaeImport : public TMeldungenImport
{
public:
  TPirilaeImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
      : TMeldungenImport(daten, wahl, protokoll, true)
  {
  }
  void ReadText(const QString &text) override;
};
