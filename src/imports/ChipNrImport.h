#pragma once
// Card numbers of the current stage for runners of the event, also while cards are read.

#include "imports/Import.h"
#include "imports/TeilnSuche.h"

struct TChipNrSatz {
  QString IOFIdNr, DBIdNr, NachName, Vorname, ChipNr, ChipNrBck;
};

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
  void Columns(TCSVColumns &csv, TChipNrSatz &satz) const override;
  void Import(TChipNrSatz &satz) override;

private:
  void Speichere(TWKCursor &teiln, const QString &feld, const QString &nummer, TImportZahlen &zahlen) const;

  const bool FUeberschreiben;
  std::optional<TTeilnSuche> FSuche;
  TImportZahlen FChips, FZusatzChips; // new, changed, none
};
