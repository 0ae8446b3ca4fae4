#pragma once
// Runners from a file into an archive, with their addresses. Clubs and classes that the archive lacks come along.

#include "eventdb/export/ArchivExport.h"
#include "imports/Import.h"
#include "imports/StammAnlage.h"
#include "imports/TeilnSuche.h"

class TLaeuferImport : public TSatzImport<TArTeilnSatz>
{
public:
  using TSatzImport::TSatzImport;
  MLText Name() const override { return "Teilnehmers"; }
  std::unique_ptr<TXMLImport> CreateXMLImport() override;
  void DeleteOldData() override;
  void BeforeImport() override;
  void AfterImport() override;
  void WriteSummary() override;
  void WriteWarnings() override;

protected:
  void Columns(TCSVColumns &csv, TArTeilnSatz &satz) const override { ArTeilnColumns(csv, satz); }
  void Import(TArTeilnSatz &satz) override;

private:
  QVariant KatNr(const TArTeilnSatz &satz);
  QVariant ClubNr(const TArTeilnSatz &satz);
  std::optional<int> Finde(const TArTeilnSatz &satz);
  void Speichere(TWKCursor &teiln, const TArTeilnSatz &satz);

  std::optional<TTeilnSuche> FSuche;
  QSet<int> FGelesen;
  TNummernVergleich FVergleich;
  TImportZahlen FClubs, FKats, FAdressen;
  QStringList FUmbenannteClubs, FUmbenannteKats;
  QStringList FDoppelteDBIdNr, FDoppelteChips, FDoppelteChipsEmit, FDoppelteNamen;
};
