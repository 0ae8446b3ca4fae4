#pragma once
// Clubs with their addresses from a file into an event or an archive.

#include "eventdb/export/OLExport.h"
#include "imports/StammImport.h"

class TClubImport : public TStammImport<TOLClubExport>
{
public:
  using TStammImport::TStammImport;
  MLText Name() const override { return "Vereine"; }
  std::unique_ptr<TXMLImport> CreateXMLImport() override;
  void BeforeImport() override;
  void WriteSummary() override { Protokoll.Anzahl("Vereins-Adressen", FAdressen); }
  void WriteWarnings() override;

protected:
  void Columns(TCSVColumns &csv, TOLClubExport &club) const override;
  const TStamm &Stamm() const override;
  QStringList Kuerze(const TTable &tabelle, TOLClubExport &club) const override;
  QString &Nr(TOLClubExport &club) const override { return club.ClubNr; }
  bool LocateName(TWKCursor &tabelle, const TOLClubExport &club) const override
  {
    return LocateGemeinten(tabelle, club);
  }
  bool Heisst(const TTable &tabelle, const TOLClubExport &club) const override
  {
    return IstErsatz(tabelle, "Ort", club.Ort) ||
           (!(club.Ort + club.Abk).isEmpty() && HeisstClub(tabelle, club.Ort, club.Abk));
  }
  int NaechsteNr(TWKCursor &tabelle) const override;
  void PruefeNamen(TWKCursor &tabelle, TOLClubExport &club, bool gefunden) override;
  void Speichere(TWKCursor &tabelle, const TOLClubExport &club) override;
  void BeforeDelete(TWKCursor &tabelle) override; // its addresses go with it

private:
  TImportZahlen FAdressen;
  QStringList FUmbenannt;
};
