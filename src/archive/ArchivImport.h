#pragma once
// The imports of classes and clubs, told that their tables are those of an archive. There "delete and create anew"
// means all of them, whoever uses them.

#include "imports/ClubImport.h"
#include "imports/KatImport.h"

class TArchivKatImport : public TKatImport
{
public:
  using TKatImport::TKatImport;

protected:
  void Columns(TCSVColumns &csv, TOLKatExport &kat) const override { ArKatColumns(csv, kat); }
  bool SchontVerwendete() const override { return false; }
};

inline const QString WettkampfClubs = "Tolva0004"; // the clubs of an event have the same columns

class TArchivClubImport : public TClubImport
{
public:
  TArchivClubImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll);
  void ReadHeader(const QString &line) override;
  void WriteWarnings() override;

protected:
  bool AcceptLine(const TOLClubExport &club) override; // the user may keep high numbers out
  bool SchontVerwendete() const override { return false; }

private:
  int FGrenze; // 0: none
  int FZuHoch = 0;
};
