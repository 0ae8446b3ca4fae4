// The total of all stages, by the sum of times or by points.

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "reports/list/FeldSaetze.h"
#include "results/ErgebnisLabel.h"
#include "results/ZeitWertung.h"
#include "scoring/MtPunkte.h"

namespace {

// Werten gives an entry its rank value, from points when Auftrag.MitMtPunkten is set and from the
// total time otherwise; the methods for fields, labels and exports then read that TTeilnWertung.
// Points and stage places are computed for everyone at once on first use and kept in FPunkte and
// FPlaetze, so results changed afterwards do not show in them until Close has dropped them.
class TGesamtWertung : public TZeitWertung
{
public:
  void Close() override
  {
    // Both caches belong to one Auftrag; left in place, they would give the next one the points
    // and places of this one.
    FPunkte.reset();
    FPlaetze.reset();
    TZeitWertung::Close();
  }

  // --- an entry

  TTeilnWertung Werten(const TTable &teiln) override
  {
    TTeilnWertung wertung = TZeitWertung::Werten(teiln);
    TErgebnis &ergebnis = wertung.Ergebnis;
    // In a preliminary list, who has no result time yet or is not reported counts as still
    // expected and must not be ranked by the stages he has finished.
    const bool istErwartet = Auftrag.Vorlaeufig && (wertung.Zeiten.ErgZeit.IsNull() || !ergebnis.IstGemeldet);
    const TErgebnis keines{{ergebnis.IdNr, KeineZeit}, ergebnis.IstGemeldet};
    // Points take precedence, even over istErwartet. Who has none in an event with points gets
    // keines, that is KeineZeit with his IdNr and IstGemeldet kept, so that no time ranks among
    // points. Otherwise the total time ranks.
    if (const TMtPunkte *punkte = PunkteOf(ergebnis.IdNr)) {
      ergebnis = punkte->Ergebnis();
      wertung.KannSiegen = punkte->HatGueltige;
    } else if (istErwartet || Auftrag.MitMtPunkten)
      ergebnis = keines;
    else
      SetRangwert(ergebnis, wertung.Gesamt);
    return wertung;
  }

  TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &platz) override
  {
    TFelder felder{{fidZeit, ErgText(wertung.Zeiten, kat)}};
    if (!Auftrag.MitMtPunkten) {
      felder += {fidDifferenz, RueckstandText(platz)};
      if (kat.DoResult)
        felder += {fidGesamtzeit, GesamtText(wertung)};
    }
    for (int etappe = 1; etappe <= Auftrag.Etappe; ++etappe) {
      // The list counts from 0 and the stages from 1: stage 3 stands in Etappen[2] and is written
      // with index 3.
      const TErgZeiten &zeiten = wertung.Etappen[etappe - 1];
      felder += {fidEtappeZeit, ErgText(zeiten, kat), etappe};
      if (kat.DoResult)
        felder += {fidEtappePlatz,
                   zeiten.AKKen ? MLTranslate("AK_notclass") : EtappenPlatz(wertung.Ergebnis.IdNr, etappe), etappe};
    }
    return felder;
  }

  TFelder PunkteFelder(const TTeilnWertung &wertung) override
  {
    const TMtPunkte *punkte = PunkteOf(wertung.Ergebnis.IdNr);
    // A negative total is treated as no points. The fields below carry the ids of total and stage
    // times, not ids of their own.
    if (!punkte || punkte->GesamtPunkte < 0)
      return {};
    TFelder felder{{fidGesamtzeit, GesamtPunkte(*punkte)}};
    for (int etappe = 1; etappe <= Auftrag.Etappe; ++etappe)
      felder += {fidEtappeZeit, EtappenPunkte(*punkte, etappe), etappe};
    return felder;
  }

  // --- classes and courses. Places stay when some of the stages are annulled.

  TKatInfo Kat(const TTable &table) override
  {
    TKatInfo kat = TZeitWertung::Kat(table);
    // One annulled stage does not annul the total, so EtOK is set whatever the base has read, and
    // Etappen keeps the state of the single stages, stage 1 first.
    kat.EtOK = true;
    for (int etappe = 1; etappe <= Auftrag.Etappe; ++etappe)
      kat.Etappen += table.Bool(Feld::EtOK[etappe]);
    return kat;
  }
  TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText) override
  {
    return Auftrag.NachBahnen ? TZeitWertung::BahnKopf(bahnNr, kat, anzahlText) : TFelder();
  }
  QString Vermerk(const TKatInfo &kat, const QVariant &) override
  {
    // The reference and Tabellen().KatDB are the same table, so Locate also moves klassen onto the
    // class. With stages 2 and 4 annulled the text is the word for annulled followed by both
    // stages; with none, or without the class, it is empty.
    const TTable &klassen = Tabellen().KatDB;
    QString etappen;
    if (Tabellen().KatDB.Locate("KatNr", kat.KatNr))
      for (int etappe = 1; etappe <= Auftrag.Etappe; ++etappe)
        if (!klassen.Bool(Feld::EtOK[etappe]))
          etappen += ' ' + MLTranslate("E_Stage") + QString::number(etappe);
    return etappen.isEmpty() ? etappen : "  " + MLTranslate("Anulliert") + etappen;
  }

  // --- labels

  void DefineLabelFields(TVNLabelLayout &layout, bool mitMtPunkten) const override
  {
    DefineGemeinsameLabelFields(layout, {fidEtappeZielzeit, fidEtappeZeit, fidEtappePlatz}, true);
    if (!mitMtPunkten)
      return;
    layout.InsertFeldDef("Punkte", fidPunkte);
    layout.InsertFeldDef("Punkte Gesamt", fidScoreErgebnis);
  }

  void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, const TPlatz &platz,
                 const TTeilnQuelle &quelle, bool absolut) override
  {
    const int idNr = wertung.Ergebnis.IdNr;
    if (!LoadLabelTeiln(label, idNr, Auftrag.Etappe, quelle, {.Absolut = absolut, .AlleEtappen = true}))
      return;
    const TMtPunkte *punkte = PunkteOf(idNr);
    TFelder felder = AllgemeineLabelFelder(quelle);
    felder += TFelder{{fidGesamtzeit, GesamtText(wertung)}, {fidPlatz, VarToIntStrZero(platz.Platz, false)}};
    if (!Auftrag.MitMtPunkten)
      felder += {fidDifferenz, RueckstandText(platz)};
    if (punkte)
      felder += {fidScoreErgebnis, GesamtPunkte(*punkte)};
    for (int etappe = 1; etappe <= Auftrag.Etappe; ++etappe) {
      felder += {fidEtappePlatz, EtappenPlatz(idNr, etappe), etappe};
      if (punkte)
        felder += {fidPunkte, EtappenPunkte(*punkte, etappe), etappe};
      LoadLabelEtappe(label, quelle, etappe, etappe, felder);
    }
    LoadLabelClub(label, quelle.Teiln.Value("ClubNr"), quelle.Club);
    // Comes last because it deletes what the Load calls have written under the same ids before it
    // writes the values from felder.
    ReplaceLabelFelder(label, felder);
  }

  // --- exports

  TPresseFelder Presse() const override { return {{}, {fidName, fidVerein, fidGesamtzeit}}; }

  QString CSVLabel() const override
  {
    TCSVLine line;
    // The columns run to MaxEtappen, whatever stage the list is for, so the layout stays the same
    // through the event. CSVZeile must keep this order.
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      line.Label("Platz", QString::number(etappe));
    line.Label("Gesamt").Label("Platz");
    if (!Auftrag.MitMtPunkten)
      return line;
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      line.Label("Punkte", QString::number(etappe)).Label("Punkte_OK", QString::number(etappe));
    return line.Label("Punkte Gesamt");
  }

  QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz,
                   const TTeilnQuelle &) override
  {
    const int idNr = wertung.Ergebnis.IdNr;
    TCSVLine line;
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      line.Value(kat.DoResult ? EtappenPlatz(idNr, etappe) : QString());
    line.Value(AppCfg->ExcelFormat ? ExcelText(wertung) : GesamtText(wertung)).Value(platz);
    const TMtPunkte *punkte = PunkteOf(idNr);
    if (!punkte)
      return line;
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
      // Etappen of the points is indexed by the stage itself, unlike TTeilnWertung::Etappen. A
      // stage with a negative value or one struck from the total is marked 0, one that counts X.
      const TMtPunkte::TEtappe &wert = punkte->Etappen[etappe];
      line.Value(MtpText(WKDaten->MtpCfg, wert.Wert)).Value(wert.Wert < 0 || wert.IsGestrichen ? "0" : "X");
    }
    return line.Value(GesamtPunkte(*punkte));
  }

  QString XMLTeiln(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle,
                   TExportTyp typ) override
  {
    const int idNr = wertung.Ergebnis.IdNr;
    const QString position = VarToIntStrZero(platz.Platz, false);
    // A place is enough for OK, because with points an entry can be placed whatever its total time
    // is.
    const QString status = platz.Platz > 0 || wertung.Gesamt.Wert < ZeitMarken ? "OK" : "DidNotFinish";
    const bool isXML2 = typ == TExportTyp::XML;
    TXMLText gesamt;
    gesamt.Element("OverallResult", [&] {
      // Version 2 gets its elements even when a value is empty; version 3 leaves out time, time
      // behind and position when they are empty. With points no time behind is given.
      if (isXML2) {
        gesamt.Tag("Time", ExcelText(wertung));
        gesamt.Tag("ResultPosition", position);
        gesamt.Add(XMLEmptyTagAttr("CompetitorStatus", "value", status));
        return;
      }
      gesamt.TagIfSet("Time", Sekunden(wertung.Gesamt.Wert));
      gesamt.TagIfSet("TimeBehind", Auftrag.MitMtPunkten ? QString() : Sekunden(platz.Rueckstand));
      gesamt.TagIfSet("Position", position);
      gesamt.Tag("Status", status);
    });
    const auto load = isXML2 ? LoadExportXMLTeilnGesamt : LoadExportXMLV3TeilnGesamt;
    QString xml = load(idNr, Auftrag.Etappe, quelle, &Plaetze());
    // Preliminary lists go without splits, but the placeholder is still replaced, so that its text
    // does not stay in the file.
    if (!isXML2)
      SetXMLPlatzhalter(xml, XMLSplitTime, Auftrag.Vorlaeufig ? QString() : XMLSplits(idNr).LoadExportXMLV3());
    // The loaded text holds an empty OverallResult element as the place for the one built above.
    return xml.replace(XMLTag("OverallResult", {}), gesamt.Text());
  }

private:
  QString ExcelText(const TTeilnWertung &wertung) const
  {
    return TWKZeit(wertung.Gesamt.Wert, wertung.Gesamt.ncKen, Auftrag.ZeitFormat).RptExcelText();
  }

  // --- places of the single stages, computed when they are first asked for

  TTable &Plaetze()
  {
    if (FPlaetze)
      return *FPlaetze;
    FPlaetze = std::make_unique<TTable>();
    FPlaetze->BindList(TZRWKDaten::PlatzMemDef());
    OpenDBTable(*FPlaetze);
    TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln");
    const TOpenDBTables open(kat, teiln);
    // Who does not count in his class is kept out, so he pushes nobody down a place.
    teiln.OnFilterRecord = [this](const TTable &record) { return ZaehltInKat(record, Tabellen().TeamDB); };
    if (Auftrag.NachBahnen)
      WKDaten->RechneTagesErgebnisseBahnen(Tabellen().BahnenDB, kat, teiln, Auftrag.Etappe, *FPlaetze);
    else
      WKDaten->RechneTagesErgebnisse(kat, teiln, Auftrag.Etappe, *FPlaetze);
    return *FPlaetze;
  }
  QString EtappenPlatz(int idNr, int etappe)
  {
    return Plaetze().Locate("IdNr", idNr) ? Plaetze().Str(Feld::Pl[etappe]) : QString();
  }

  // --- points

  const TMtPunkte *PunkteOf(int idNr) // null for who has none
  {
    if (!Auftrag.MitMtPunkten)
      return nullptr;
    if (!FPunkte)
      LoadPunkte();
    // The pointer leads into FPunkte and is good until Close. Null also covers an event that ranks
    // by time, so callers who only want points need not ask Auftrag again.
    const auto punkte = FPunkte->Laeufer.constFind(idNr);
    return punkte == FPunkte->Laeufer.constEnd() ? nullptr : &*punkte;
  }
  // A class without a ranking tells who came back, and how well only when times are asked for.
  void LoadPunkte()
  {
    const QList<TMtErgebnis> ergebnisse = LoadMtErgebnisse(Auftrag.Etappe);
    // The points are computed from everyone's results first and hidden afterwards, so hiding a
    // class cannot change what the others get. With MitLaufzeiten the loop over the classes ends
    // before its first step, and nothing is hidden.
    FPunkte = MtPunkte(WKDaten->MtpCfg, ergebnisse, Auftrag.Etappe);
    QSet<int> geheim;
    TTable &klassen = Tabellen().KatDB;
    for (klassen.First(); !klassen.Eof() && !Auftrag.MitLaufzeiten; klassen.Next())
      if (!klassen.Bool("KatDoResult"))
        geheim += klassen.Int("KatNr");
    // An entry in a hidden class is replaced by one with nothing but its IdNr, so PunkteOf still
    // finds it. The test with contains is needed because operator[] would create an entry for
    // someone without points.
    for (const TMtErgebnis &ergebnis : ergebnisse)
      if (geheim.contains(ergebnis.KatNr) && FPunkte->Laeufer.contains(ergebnis.IdNr))
        FPunkte->Laeufer[ergebnis.IdNr] = {.IdNr = ergebnis.IdNr};
  }
  static QString EtappenPunkte(const TMtPunkte &punkte, int etappe)
  {
    const TMtPunkte::TEtappe &wert = punkte.Etappen[etappe];
    const QString text = MtpText(WKDaten->MtpCfg, wert.Wert);
    // A struck value is marked by the character \4 in front; an empty text gets no mark.
    return wert.IsGestrichen && !text.isEmpty() ? "\4" + text : text;
  }
  static QString GesamtPunkte(const TMtPunkte &punkte) { return MtpText(WKDaten->MtpCfg, punkte.GesamtPunkte); }

  std::optional<TMtPunkteListe> FPunkte;
  std::unique_ptr<TTable> FPlaetze;
};

} // namespace

std::unique_ptr<IWertung> GesamtWertung()
{
  return std::make_unique<TGesamtWertung>();
}
