#pragma once
// The results of a race in which time alone ranks: of one stage, and of all up to one.

#include "results/Wertung.h"
#include "results/Zwischenzeiten.h"
#include "scoring/VoidedLegs.h"
#include "scoring/ZeitAuswertung.h"

class TZeitWertung : public IWertung
{
public:
  TErgEigenheiten Eigenheiten() const override;
  void Open(const TErgAuftrag &auftrag) override;
  void Close() override;

  TTeilnWertung Werten(const TTable &teiln) override;
  TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &platz) override;

  int SplitsAZNr() const override { return 1; }
  TSplitBlock BeginGruppe(const QList<int> &teiln, int katNr, const QVariant &bahnNr) override;
  TSplitBlock Splits(const TTeilnWertung &wertung, const TPlatz &platz) override;
  TSplitBlock SplitsOfMitglied(int idNr) override;
  QStringList TeamFehler(const TTable &teiln) override;

  TKatInfo Kat(const TTable &kat) override { return {kat, Auftrag.Etappe}; }
  TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText) override;
  QString Vermerk(const TKatInfo &kat, const QVariant &bahnNr) override;

  void DefineLabelFields(TVNLabelLayout &layout, bool mitMtPunkten) const override;
  void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, const TPlatz &platz,
                 const TTeilnQuelle &quelle, bool absolut) override;

  TPresseFelder Presse() const override { return {{fidBahnLaenge}, {fidName, fidVerein, fidZeit}}; }
  QString CSVLabel() const override;
  QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz,
                   const TTeilnQuelle &quelle) override;
  QString XMLTeiln(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle,
                   TExportTyp typ) override;
  QString XMLBahn(int bahnNr, int zeitLimit) override;

protected:
  TErgAuftrag Auftrag;
  TEtappenTabellen &Tabellen() { return FAuswertung->Tabellen; }

  // The class table stands on his class.
  bool ZaehltKat();
  void SetRangwert(TErgebnis &ergebnis, const TWKZeit &zeit);
  QString ErgText(const TErgZeiten &zeiten, const TKatInfo &kat) const;
  QString GesamtText(const TTeilnWertung &wertung) const;
  QString RueckstandText(const TPlatz &platz) const;
  QString Sekunden(int zeit) const { return WKZeitToSecText(zeit, Auftrag.ZeitFormat); } // of exports

  void DefineGemeinsameLabelFields(TVNLabelLayout &layout, const QList<int> &zeiten, bool alleEtappen) const;
  // The name of a stage and the course that the entry ran there.
  void LoadLabelEtappe(TVNLabelPrintBase &label, const TTeilnQuelle &quelle, int etappe, int index,
                       TFelder &felder) const;
  TChipSatz XMLSplits(int idNr);

private:
  const TFelder &BahnFelderOf(const QVariant &bahnNr);
  TChipSatz &SatzMitLaufzeiten(int idNr);
  QList<int> Mitglieder(const TTable &teiln);

  std::unique_ptr<TZeitAuswertung> FAuswertung;
  std::unique_ptr<TTable> FTeiln;
  std::unique_ptr<IZwischenzeiten> FZwischenzeiten;
  TVoidedLegsList FVoidedLegs;
  QHash<int, TFelder> FBahnFelder;
};

std::unique_ptr<IWertung> GesamtWertung(); // of all stages
