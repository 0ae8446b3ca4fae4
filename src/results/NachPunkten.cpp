// The result lists of a score event.

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "reports/list/FeldSaetze.h"
#include "reports/list/ScoreBahnCSV.h"
#include "results/ScoreLabel.h"
#include "scoring/ScoreAuswertung.h"

namespace {
// With splits the heading has 64 groups of three columns, 192 in all, however many controls the
// course has.
constexpr int CSVPosten = 64;

// Open makes the TScoreAuswertung for one stage, and its tables and its one record Satz serve the
// methods below until Close. Methods that reach for them need an Open before; those that just name
// columns or press fields do not touch them. Werten produces the numbers, and lists, CSV and XML
// take them from TTeilnWertung without computing them again.
class TPunkteWertung : public IWertung
{
public:
  void Open(const TErgAuftrag &auftrag) override
  {
    FAuftrag = auftrag;
    FAuswertung = std::make_unique<TScoreAuswertung>(auftrag.Etappe, auftrag.ZeitFormat);
  }
  void Close() override { FAuswertung.reset(); }

  // --- an entry

  // Among all who run a course, who belongs to an annulled class or one without a ranking takes no place from the
  // others.
  TTeilnWertung Werten(const TTable &teiln) override
  {
    // The leading :: is needed, since the member of the same name hides the free function.
    TTeilnWertung wertung = ::Werten(*FAuswertung, teiln, FAuftrag.MitSplits);
    TTable &kat = FAuswertung->Tabellen.KatDB;
    // The order of the conditions matters: Locate puts the table on the class of the entry, and
    // TKatInfo then reads that record. In a list by classes, or for a result that is not valid,
    // AusserWertung becomes false.
    wertung.Ergebnis.AusserWertung = FAuftrag.NachBahnen && wertung.Ergebnis.IstGueltig() &&
                                     kat.Locate("KatNr", teiln.Value("KatNr")) &&
                                     !TKatInfo(kat, FAuftrag.Etappe).HatPlaetze();
    return wertung;
  }
  TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &) override
  {
    return ScoreFelder(wertung, kat.DoResult, FAuftrag.ZeitFormat);
  }
  int SplitsAZNr() const override { return 2; }

  // --- classes and courses

  TKatInfo Kat(const TTable &table) override
  {
    TKatInfo kat(table, FAuftrag.Etappe);
    kat.Felder = ScoreBahnFelder(kat.BahnNr, Bahnen(), PosBes()) + TFelder{Limit(kat.ZeitLimit)};
    return kat;
  }
  TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText) override
  {
    // The limit is added even when the course gives no fields; the text of the controls is left
    // out then.
    TFelder felder = BahnFelder(bahnNr, Bahnen(), anzahlText);
    if (!felder.isEmpty())
      felder += {fidBahnPosten, ScorePostenText(bahnNr.toInt(), Bahnen(), PosBes())};
    return felder += Limit(kat.ZeitLimit);
  }
  QString Vermerk(const TKatInfo &kat, const QVariant &) override
  {
    return kat.EtOK ? QString() : "  " + MLTranslate("Anulliert");
  }

  // --- labels

  void DefineLabelFields(TVNLabelLayout &layout, bool) const override { DefineScoreLabelFields(layout); }
  void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, const TPlatz &platz,
                 const TTeilnQuelle &quelle, bool absolut) override
  {
    LoadScoreLabel(label, wertung, platz.Platz, quelle, FAuswertung->Tabellen, absolut);
  }

  // --- exports

  TPresseFelder Presse() const override
  {
    return {{fidBahnPosten, fidZeitlimit}, {fidName, fidVerein, fidZeit, fidScoreErgebnis}};
  }

  QString CSVLabel() const override
  {
    TCSVLine line;
    line.Add(ScoreBahnCSVLabel());
    line.Label("Platz").Label("Score Ergebnis").Label("Score_Punkte").Label("Score Strafe");
    line.Label("Score_PunkteManuell").Label("Score_Kommentar");
    if (!FAuftrag.MitSplits)
      return line;
    line.Label("Startstempel").Label("Zielstempel");
    for (int i = 1; i <= CSVPosten; ++i) {
      const QString nr = QString::number(i);
      line.Label("Posten", nr).Label("Punkte", nr).Label("Stempel", nr);
    }
    return line;
  }

  QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz,
                   const TTeilnQuelle &quelle) override
  {
    TCSVLine line;
    line.Add(ScoreBahnCSV(kat.BahnNr, TWKZeit(kat.ZeitLimit, FAuftrag.ZeitFormat).RptText(), Bahnen(), PosBes()))
        .Value(platz);
    // Same order as the four headings in CSVLabel: result, points, penalty, points given by hand.
    for (const int punkte : {wertung.Ergebnis.Punkte, wertung.ScorePunkte, wertung.ScoreStrafe, wertung.XtraPunkte})
      line.Value(QString::number(punkte));
    line.Text(wertung.XtraPunkteText);
    // The test must match the one in CSVLabel, or the values no longer fit the heading.
    if (FAuftrag.MitSplits)
      line.Add(SatzMitLaufzeiten(wertung.Ergebnis.IdNr, quelle.Teiln).LoadExportCSV());
    return line;
  }

  QString XMLTeiln(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle, TExportTyp) override
  {
    const int idNr = wertung.Ergebnis.IdNr;
    QString xml = LoadExportXMLV3TeilnTag(idNr, FAuftrag.Etappe, quelle, Bahnen());
    // Each placeholder is replaced, by an empty text where there is nothing to tell, so that none
    // of the four is left in the file.
    SetXMLPlatzhalter(xml, XMLPosition, VarToIntStrZero(platz.Platz, false));
    SetXMLPlatzhalter(xml, XMLTimeBehind, {});
    SetXMLPlatzhalter(xml, XMLScore, XMLScores(wertung));
    SetXMLPlatzhalter(xml, XMLSplitTime,
                      FAuftrag.MitSplits ? SatzMitLaufzeiten(idNr, quelle.Teiln).LoadExportXMLV3() : QString());
    return xml;
  }

  QString XMLBahn(int bahnNr, int zeitLimit) override
  {
    return WKDaten->LoadExportXMLV3Bahn(bahnNr, -1, PosBes(), Bahnen(), zeitLimit);
  }

private:
  TScoreChipSatz &SatzMitLaufzeiten(int idNr, TTable &teiln) // empty without a read-out
  {
    // The record belongs to FAuswertung and is used again for the next entry, so a caller must
    // take its text at once. Clear comes first, or an entry that is not found would show the
    // stamps of the one before. The search also moves the caller's teiln.
    TScoreChipSatz &satz = FAuswertung->Satz;
    satz.Clear();
    if (teiln.Locate("IdNr", idNr))
      FAuswertung->Evaluate(teiln, true);
    satz.CalcErgStempel();
    satz.ExcelFormat = AppCfg->ExcelFormat;
    return satz;
  }

  static QString XMLScores(const TTeilnWertung &wertung)
  {
    const std::pair<const char *, int> scores[] = {{"Score", wertung.Ergebnis.Punkte},
                                                   {"Points", wertung.ScorePunkte},
                                                   {"Penalty", wertung.ScoreStrafe},
                                                   {"XtraPoints", wertung.XtraPunkte}};
    TXMLText xml;
    // Writes four elements named Score, told apart by their type; a value of 0 is written too.
    for (const auto &[type, punkte] : scores)
      xml.Tag("Score", QString::number(punkte), {{"type", type}});
    return xml.Text() + "\r\n";
  }

  TTable &Bahnen() { return FAuswertung->Tabellen.BahnenDB; }
  TTable &PosBes() { return FAuswertung->Tabellen.PosbesDB; }
  TFeldWert Limit(int zeitLimit) const
  {
    return {fidZeitlimit, TWKZeit(zeitLimit, FAuftrag.ZeitFormat).RptExcelText()};
  }

  std::unique_ptr<TScoreAuswertung> FAuswertung;
  TErgAuftrag FAuftrag;
};
} // namespace

// The scope is ignored: a score list is for the one stage in TErgAuftrag.
std::unique_ptr<IWertung> NachPunkten(TErgUmfang)
{
  return std::make_unique<TPunkteWertung>();
}
