#pragma once
// Competitors with their times and status, as the entry lists of an event write them. Classes and clubs that the event
// does not have come along.

#include "imports/TeilnImport.h"

class TTeilnehmerImport : public TTeilnImport
{
public:
  TTeilnehmerImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll);
  void AfterImport() override;
  void WriteSummary() override;

protected:
  TKlassen FindeKat(const TMeldeSatz &satz) override;
  QVariant FindeClub(const TMeldeSatz &satz) override;
  void Pruefe(const TMeldeSatz &satz) override;
  void SpeichereWeitere(TWKCursor &teiln, const TMeldeSatz &satz) override;
  bool LoeschtKats() const override { return Option("ClassNew", true); }

private:
  int KatNr(const QString &nr, const QString &kurz, const QString &lang, const TIstUmbenannt &istUmbenannt);
  std::optional<int> Zeit(const QString &text) const; // nothing for a text that is no time
  bool IstNurHierGelesen(const TWKCursor &teiln, const TMeldeSatz &satz, int etappe);

  const TWKZeitFormat FZeitFormat;
  TImportZahlen FClubs;
  int FZeitFehler = 0;
  std::map<int, QList<int>> FNurHier; // whose card was read only here, by stage
};
