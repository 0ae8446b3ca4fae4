#pragma once
// Ranks and ranking points for runners of the event, found by their database id in an IOF XML 2.0.3 ranking list, or by
// their IOF id in that of the federation as CSV.

#include "imports/Import.h"
#include "imports/TeilnSuche.h"

struct TRangSatz {
  QString Id, Vorname, NachName, Rang, Punkte;
};

class TRanglisteImport : public TSatzImport<TRangSatz>
{
public:
  using TSatzImport::TSatzImport;
  MLText Name() const override { return "Teilnehmers"; }
  MLText FehlerTitel() const override { return "Fehler und weitere Informationen"; }
  QString FehlerMarke() const override { return "* "; }
  void ReadText(const QString &text) override;
  std::unique_ptr<TXMLImport> CreateXMLImport() override;
  bool LoeschtDaten() const override { return false; }

protected:
  void Columns(TCSVColumns &csv, TRangSatz &satz) const override;
  void Import(TRangSatz &satz) override;

private:
  std::optional<TTeilnSuche> FSuche;
};
