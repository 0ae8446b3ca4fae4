// The result lists of a score event.

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/settings/AppCfg.h"
#include "reports/list/FeldSaetze.h"
#include "reports/list/ScoreBahnCSV.h"
#include "results/ScoreLabel.h"
#include "scoring/ScoreAuswertung.h"

namespace {
constexpr int CSVPosten = 64;

class TPunkteWertung : public IWertung
{
public:
  void Open(int etappe, TWKZeitFormat zeitFormat) override
  {
    FFormat = zeitFormat;
    FAuswertung = std::make_unique<TScoreAuswertung>(etappe, zeitFormat);
  }
  void Close() override { FAuswertung.reset(); }

  // --- an entry

  TTeilnWertung Werten(const TTable &teiln, bool mitSplits) override
  {
    return ::Werten(*FAuswertung, teiln, mitSplits);
  }
  TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat) const override
  {
    return ScoreFelder(wertung, kat.DoResult, FFormat);
  }
  TChipSatz &SatzMitLaufzeiten(TTable &teiln, int idNr) override
  {
    TScoreChipSatz &satz = FAuswertung->Satz;
    satz.Clear();
    if (teiln.Locate("IdNr", idNr))
      FAuswertung->Evaluate(teiln, true);
    satz.CalcErgStempel();
    satz.ExcelFormat = AppCfg->ExcelFormat;
    return satz;
  }
  TSplitLayout Splits() const override { return {2, {&TSplit::Code, &TSplit::Zeit, &TSplit::TeilZeit}}; }

  // --- classes and courses

  TFelder KatFelder(const TKatInfo &kat) override
  {
    return ScoreBahnFelder(kat.BahnNr, Bahnen(), PosBes()) + TFelder{Limit(kat.ZeitLimit)};
  }
  TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText) override
  {
    TFelder felder = BahnFelder(bahnNr, Bahnen(), anzahlText);
    if (!felder.isEmpty())
      felder += {fidBahnPosten, ScorePostenText(bahnNr.toInt(), Bahnen(), PosBes())};
    return felder += Limit(kat.ZeitLimit);
  }

  // --- labels

  void DefineLabelFields(TVNLabelLayout &layout) const override { DefineScoreLabelFields(layout); }
  void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, int platz, const TTeilnQuelle &quelle,
                 bool absolut) override
  {
    LoadScoreLabel(label, wertung, platz, quelle, FAuswertung->Tabellen, absolut);
  }

  // --- exports

  TPresseFelder Presse() const override
  {
    return {{fidBahnPosten, fidZeitlimit}, {fidName, fidVerein, fidZeit, fidScoreErgebnis}};
  }

  QString CSVLabel(bool mitSplits) const override
  {
    TCSVLine line;
    line.Add(ScoreBahnCSVLabel());
    line.Label("Platz").Label("Score Ergebnis").Label("Score_Punkte").Label("Score Strafe");
    line.Label("Score_PunkteManuell").Label("Score_Kommentar");
    if (!mitSplits)
      return line;
    line.Label("Startstempel").Label("Zielstempel");
    for (int i = 1; i <= CSVPosten; ++i) {
      const QString nr = QString::number(i);
      line.Label("Posten", nr).Label("Punkte", nr).Label("Stempel", nr);
    }
    return line;
  }

  QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz) override
  {
    TCSVLine line;
    line.Add(ScoreBahnCSV(kat.BahnNr, Limit(kat.ZeitLimit).Text, Bahnen(), PosBes())).Value(platz);
    for (const int punkte : {wertung.Ergebnis.Punkte, wertung.ScorePunkte, wertung.ScoreStrafe, wertung.XtraPunkte})
      line.Value(QString::number(punkte));
    return line.Text(wertung.XtraPunkteText);
  }

  QString XMLScores(const TTeilnWertung &wertung) const override
  {
    const std::pair<const char *, int> scores[] = {{"Score", wertung.Ergebnis.Punkte},
                                                   {"Points", wertung.ScorePunkte},
                                                   {"Penalty", wertung.ScoreStrafe},
                                                   {"XtraPoints", wertung.XtraPunkte}};
    TXMLText xml;
    for (const auto &[type, punkte] : scores)
      xml.Tag("Score", QString::number(punkte), {{"type", type}});
    return xml.Text() + "\r\n";
  }

  QString XMLBahn(int bahnNr, int zeitLimit) override
  {
    return WKDaten->LoadExportXMLV3Bahn(bahnNr, -1, PosBes(), Bahnen(), zeitLimit);
  }

private:
  TTable &Bahnen() { return FAuswertung->Tabellen.BahnenDB; }
  TTable &PosBes() { return FAuswertung->Tabellen.PosbesDB; }
  TFeldWert Limit(int zeitLimit) const { return {fidZeitlimit, TWKZeit(zeitLimit, FFormat).RptText()}; }

  std::unique_ptr<TScoreAuswertung> FAuswertung;
  TWKZeitFormat FFormat = SSMMSS;
};
} // namespace

std::unique_ptr<IWertung> NachPunkten()
{
  return std::make_unique<TPunkteWertung>();
}
