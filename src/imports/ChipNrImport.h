#pragma once
// Card numbers of the current stage for runners of the event, also while cards are read.

#include "eventdb/export/ChipNrExport.h"
#include "imports/Import.h"
#include "imports/TeilnSuche.h"

class TChipNrImport : public TSatzImport<TChipNrSatz>
{
public:
  TChipNrImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll);
  MLText Name() const override { return "Teilnehmers"; }
  MLText FehlerTitel() const override { return "Fehler und weitere Informationen"; }
  QString FehlerMarke() const override { return "* "; }
  bool LoeschtDaten() const override { return false; }
  void WriteSummary() override;

protected:
  void Columns(TCSVColumns &csv, TChipNrSatz &satz) const override { ChipNrColumns(csv, satz); }
  void Import(TChipNrSatz &satz) override;

private:
  void Speichere(TWKCursor &teiln, const QString &feld, const QString &nummer, TImportZahlen &zahlen) const;

  const bool FUeberschreiben;
  std::optional<TTeilnSuche> FSuche;
  TImportZahlen FChips, FZusatzChips; // new, changed, none
};
