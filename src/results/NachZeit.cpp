// The result lists of a race in which time alone ranks, for one stage and for all.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/exchange/IOFXml.h"
#include "foundation/exchange/XMLText.h"
#include "foundation/report/VNLabelLayout.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/FieldText.h"
#include "reports/list/FeldSaetze.h"
#include "reports/list/ReportIds.h"
#include "reports/list/ScoreBahnCSV.h"
#include "results/ErgebnisLabel.h"
#include "results/ScoreFelder.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/VoidedLegs.h"

namespace {

// IstGesamt chooses between two lists: one stage, or the total up to FAuftrag.Etappe. Werten
// computes the times of stages 1 to Etappe, the total, and from one of them the rank value; the
// methods for fields, labels and exports read its TTeilnWertung together with the place. The
// tables they use are made by Open. Course fields and stage places are looked up when needed and
// kept, the former until the next Open, the latter until Close.
class TZeitWertung : public IWertung
{
public:
  explicit TZeitWertung(TErgUmfang umfang)
      : IstGesamt(umfang == AlleEtappen)
  {
  }

  TErgEigenheiten Eigenheiten() const override
  {
    return {.Regeln = TErgRegeln::NachZeit,
            .LayoutOffset = ZeitIdOffset,
            .Bahnen = &NachEigenenBahnen,
            .Clubs = ClubAuswahl,
            .MitNichtAngetretenen = true,
            .MitLaufzeiten = true,
            .NurNachname = true,
            .MitXML2 = true,
            .RollTakt = 600};
  }

  void Open(const TErgAuftrag &auftrag) override
  {
    FAuftrag = auftrag;
    FTabellen = std::make_unique<TEtappenTabellen>(auftrag.Etappe);
    FVoidedLegs.ReadfromDB(auftrag.Etappe);
    // Course fields of another stage must not survive here, since FBahnFelder knows courses by
    // number alone, and the same number can be another course in another stage.
    FBahnFelder.clear();
  }
  void Close() override
  {
    FTabellen.reset();
    // Open leaves FPlaetze alone, so Close has to come before the next Open, or the places of the
    // former list would be shown.
    FPlaetze.reset();
  }

  // --- an entry

  TTeilnWertung Werten(const TTable &teiln) override
  {
    TTeilnWertung wertung;
    // Adds one item for each stage from 1, so stage 3 stands at position 2; last() below relies on
    // Etappe being at least 1.
    for (int etappe = 1; etappe <= FAuftrag.Etappe; ++etappe)
      wertung.Etappen +=
          WKDaten->CalcErgZeiten(true, teiln, FTabellen->RefTeilnDB, FTabellen->TeamDB, etappe, TErgRegeln::NachZeit);
    wertung.Zeiten = wertung.Etappen.last();
    wertung.BahnNr = GetTeilnBahnNr(teiln, FTabellen->KatDB, FAuftrag.Etappe); // leaves the table on his class
    // Eof means that no class was found, and Gesamt stays as constructed. No other search in KatDB
    // may come between the call above and this use.
    if (!FTabellen->KatDB.Eof())
      wertung.Gesamt = TZRWKDaten::GesamtErgZeit(wertung.Etappen, FTabellen->KatDB);
    const bool istGemeldet = teiln.Bool(Feld::MldKen[FAuftrag.Etappe]);
    TWKZeit zeit = IstGesamt ? wertung.Gesamt : RangZeit(wertung.Zeiten);
    // In a preliminary total, who is not back from the current stage must not be ranked by the
    // earlier ones. Just the rank time is cleared; wertung.Gesamt stays for printing.
    if (IstGesamt && FAuftrag.Vorlaeufig && (wertung.Zeiten.ErgZeit.IsNull() || !istGemeldet))
      zeit = TWKZeit();
    // The mark changes in the copy that ranks; Gesamt and Zeiten keep ncNichtAngetreten for what
    // is printed.
    if (zeit.ncKen == ncNichtAngetreten)
      zeit.ncKen = ncNichtAngetretenZuletzt;
    wertung.Ergebnis = {{.IdNr = teiln.Int("IdNr"), .Zeit = zeit.Wert, .ncKen = zeit.ncKen}, istGemeldet};
    return wertung;
  }

  TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &platz) override
  {
    TFelder felder{{fidZeit, ErgText(wertung.Zeiten, kat)}, {fidDifferenz, Zeit(platz.Rueckstand).RptDiffText()}};
    if (kat.DoResult)
      felder += {fidGesamtzeit, GesamtText(wertung)};
    if (IstGesamt)
      return felder + EtappenFelder(wertung, kat);
    // ZeitgutFelder and the course describe a single stage, so the total has returned before, with
    // indexed fields for each stage instead.
    return felder + ZeitgutFelder(wertung.Zeiten, FAuftrag.ZeitFormat) + BahnFelderOf(wertung.BahnNr);
  }

  TSplitLayout Splits() const override { return {1, {}}; }

  // --- classes and courses

  TKatInfo Kat(const TTable &table) override
  {
    TKatInfo kat(table, FAuftrag.Etappe);
    // A total stands even when the current stage is annulled; Vermerk names such stages instead.
    kat.EtOK |= IstGesamt;
    return kat;
  }

  TFelder BahnKopf(const QVariant &bahnNr, const TKatInfo &, const QString &anzahlText) override
  {
    // In a total by classes one heading cannot name the course, as each stage has its own table of
    // courses.
    if (IstGesamt && !FAuftrag.NachBahnen)
      return {};
    return BahnFelder(bahnNr, FTabellen->BahnenDB, anzahlText);
  }

  QString Vermerk(const TKatInfo &kat, const QVariant &bahnNr) override
  {
    if (IstGesamt)
      return AnnullierteEtappen(kat.KatNr);
    // Both remarks can stand together, the annulled stage first. The controls of the course are
    // read only when there are voided legs at all.
    QString text = kat.EtOK ? QString() : "  " + MLTranslate("Anulliert");
    const QString teilstrecken =
        FVoidedLegs.isEmpty()
            ? QString()
            : FVoidedLegs.GetVoidedKatStr(kat.KatNr, TZRWKDaten::ReadBahnPosten(bahnNr.toInt(), FTabellen->BahnenDB));
    return teilstrecken.isEmpty() ? text : text + "  " + teilstrecken;
  }

  // --- labels

  void DefineLabelFields(TVNLabelLayout &layout) const override
  {
    layout.AllowEmitLabel = WKDaten->ChipSystem == 0;
    const QList<int> zeiten = IstGesamt ? QList<int>{fidEtappeZielzeit, fidEtappeZeit, fidEtappePlatz}
                                        : QList<int>{fidZielzeit, fidZeit, fidGutschrift, fidZuschlag, fidKommentar};
    layout.InsertFeldDef("Wohnort", fidAdrOrt);
    layout.InsertFeldDef("Time_Behind", fidDifferenz);
    // Each id in these lists must be known to FindFeldInfo, whose result is used at once for the
    // caption.
    for (const int feldId : QList<int>{fidDatum, fidUhrzeit, fidPlatz, fidGesamtzeit} + zeiten)
      layout.InsertFeldDef(FindFeldInfo(feldId)->Caption, feldId);
    DefineTeilnLabelFields(layout, IstGesamt);
    // The qualified name calls the version of TZRWKDaten itself, even if the class of WKDaten
    // overrides it; Plaetze computes the stage places in the same way.
    WKDaten->TZRWKDaten::DefineBahnLabelFields(layout);
    DefineClubLabelFields(layout);
  }

  void LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, const TPlatz &platz,
                 const TTeilnQuelle &quelle, bool absolut) override
  {
    const int idNr = wertung.Ergebnis.IdNr;
    if (!LoadLabelTeiln(label, idNr, FAuftrag.Etappe, quelle, {.Absolut = absolut, .AlleEtappen = IstGesamt}))
      return;
    LoadLabelClub(label, quelle.Teiln.Value("ClubNr"), quelle.Club);
    // Stands in for the place in the list of one stage. A place above 0 goes before it, and in a
    // total the field stays empty without a place.
    const QString ak = !IstGesamt && wertung.Zeiten.AKKen ? MLTranslate("AK_notclass") : QString();
    TFelder felder = AllgemeineLabelFelder(quelle);
    felder += TFelder{{fidDifferenz, Zeit(platz.Rueckstand).RptDiffText()},
                      {fidGesamtzeit, GesamtText(wertung)},
                      {fidPlatz, platz.Platz > 0 ? QString::number(platz.Platz) : ak}};
    // For one stage the loop runs once, with index 0; for the total it runs from 1 with the stage
    // as index. With Etappe 3 that is stage 3 at index 0, or stages 1, 2 and 3 at indexes 1, 2 and
    // 3.
    for (int etappe = IstGesamt ? 1 : FAuftrag.Etappe; etappe <= FAuftrag.Etappe; ++etappe) {
      const int index = IstGesamt ? etappe : 0;
      if (WKDaten->IsMTWK())
        felder += {fidEtappe, WKDaten->EtappeName[etappe], index};
      if (IstGesamt)
        felder += {fidEtappePlatz, EtappenPlatz(idNr, etappe), index};
      // A total needs the courses of each stage, so the table is opened anew for each instead of
      // using FTabellen->BahnenDB. Without a course number above 0 no course goes on the label.
      TTable bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
      OpenDBTable(bahnen);
      if (const int bahnNr = NachEigenenBahnen.GruppeOf(quelle, etappe).toInt(); bahnNr > 0)
        LoadLabelBahn(label, bahnNr, bahnen, index);
    }
    ReplaceLabelFelder(label, felder);
  }

  // --- exports

  TPresseFelder Presse() const override
  {
    if (IstGesamt)
      return {{}, {fidName, fidVerein, fidGesamtzeit}};
    return {{fidBahnLaenge}, {fidName, fidVerein, fidZeit}};
  }

  QString CSVLabel() const override
  {
    TCSVLine line;
    if (!IstGesamt)
      return line.Add(BahnCSVLabel()).Label("Platz");
    // Runs to MaxEtappen and not to the current stage, so columns do not shift as the event goes
    // on; CSVZeile writes as many values.
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      line.Label("Platz", QString::number(etappe));
    return line.Label("Gesamt").Label("Platz");
  }

  QString CSVZeile(const TTeilnWertung &wertung, const TKatInfo &kat, const QString &platz,
                   const TTeilnQuelle &) override
  {
    TCSVLine line;
    if (!IstGesamt)
      return line.Add(BahnCSV(wertung.BahnNr, FTabellen->BahnenDB)).Value(platz);
    for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
      line.Value(kat.DoResult ? EtappenPlatz(wertung.Ergebnis.IdNr, etappe) : QString());
    // A copy, because the format of the list has to be set and wertung is const.
    TWKZeit gesamt = wertung.Gesamt;
    gesamt.WKZeitFormat = FAuftrag.ZeitFormat;
    return line.Value(AppCfg->ExcelFormat ? gesamt.RptExcelText() : gesamt.RptText()).Value(platz);
  }

  QString XMLTeiln(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle,
                   TExportTyp typ) override
  {
    const bool isXML2 = typ == TExportTyp::XML;
    if (IstGesamt)
      return isXML2 ? XML2Gesamt(wertung, platz, quelle) : XML3Gesamt(wertung, platz, quelle);
    return isXML2 ? XML2Etappe(wertung, platz, quelle) : XML3Etappe(wertung, platz, quelle);
  }

  QString XMLBahn(int bahnNr, int) override { return LoadExportXMLV3Bahn(bahnNr, 0, FTabellen->BahnenDB); }

private:
  TWKZeit Zeit(int wert) const { return TWKZeit(wert, FAuftrag.ZeitFormat); }

  // A class without a ranking tells who came back, and the times only when they are asked for.
  QString ErgText(const TErgZeiten &zeiten, const TKatInfo &kat) const
  {
    // A mark such as ncAufgegeben is shown in any case, and an empty text stays empty. Beg_Res_OK
    // replaces just a good time, in a class without a ranking and with MitLaufzeiten off.
    const TWKZeit &zeit = zeiten.ErgZeit;
    const QString text = TWKZeit(zeit.Wert, zeit.ncKen, FAuftrag.ZeitFormat).RptText();
    return kat.DoResult || FAuftrag.MitLaufzeiten || text.isEmpty() || zeit.ncKen != ncOK ? text
                                                                                          : MLTranslate("Beg_Res_OK");
  }
  QString GesamtText(const TTeilnWertung &wertung) const
  {
    return TWKZeit(wertung.Gesamt.Wert, wertung.Gesamt.ncKen, FAuftrag.ZeitFormat).RptText();
  }

  // --- the course of an entry

  const TFelder &BahnFelderOf(const QVariant &bahnNr)
  {
    // Entries on one course share the fields read for the first of them. The reference leads into
    // FBahnFelder and may break at the next insert, so callers must copy from it at once.
    auto felder = FBahnFelder.find(bahnNr.toInt());
    if (felder == FBahnFelder.end())
      felder = FBahnFelder.insert(bahnNr.toInt(), BahnFelder(bahnNr, FTabellen->BahnenDB));
    return *felder;
  }

  // --- single stages in a list of all

  TTable &Plaetze() // computed when they are first asked for
  {
    if (FPlaetze)
      return *FPlaetze;
    FPlaetze = std::make_unique<TTable>();
    FPlaetze->BindList(TZRWKDaten::PlatzMemDef());
    OpenDBTable(*FPlaetze);
    TTable kat = WKDaten->CreateWKTable("Kat"), teiln = WKDaten->CreateWKTable("Teiln");
    const TOpenDBTables open(kat, teiln);
    // The filter is in place before the places are computed, so who does not count in his class
    // takes none from the others.
    teiln.OnFilterRecord = [this](const TTable &record) { return ZaehltInKat(record, FTabellen->TeamDB); };
    if (FAuftrag.NachBahnen)
      WKDaten->TZRWKDaten::RechneTagesErgebnisseBahnen(FTabellen->BahnenDB, kat, teiln, FAuftrag.Etappe, *FPlaetze);
    else
      WKDaten->TZRWKDaten::RechneTagesErgebnisse(kat, teiln, FAuftrag.Etappe, *FPlaetze);
    return *FPlaetze;
  }
  QString EtappenPlatz(int idNr, int etappe)
  {
    return Plaetze().Locate("IdNr", idNr) ? Plaetze().Str(Feld::Pl[etappe]) : QString();
  }
  TFelder EtappenFelder(const TTeilnWertung &wertung, const TKatInfo &kat)
  {
    TFelder felder;
    for (int etappe = 1; etappe <= wertung.Etappen.size(); ++etappe) {
      const TErgZeiten &zeiten = wertung.Etappen[etappe - 1];
      felder += {fidEtappeZeit, ErgText(zeiten, kat), etappe};
      if (kat.DoResult)
        felder += {fidEtappePlatz,
                   zeiten.AKKen ? MLTranslate("AK_notclass") : EtappenPlatz(wertung.Ergebnis.IdNr, etappe), etappe};
    }
    return felder;
  }
  QString AnnullierteEtappen(int katNr)
  {
    QString text;
    // KatDB stands on the class while the loop reads one flag for each stage. With stages 1 and 3
    // annulled both are named after the word for annulled; with none the remark is empty.
    if (FTabellen->KatDB.Locate("KatNr", katNr))
      for (int etappe = 1; etappe <= FAuftrag.Etappe; ++etappe)
        if (!FTabellen->KatDB.Bool(Feld::EtOK[etappe]))
          text += ' ' + MLTranslate("E_Stage") + QString::number(etappe);
    return text.isEmpty() ? text : "  " + MLTranslate("Anulliert") + text;
  }

  // --- IOF XML

  QString Sekunden(int zeit) const { return WKZeitToSecText(zeit, FAuftrag.ZeitFormat); }

  QString XML3Etappe(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle)
  {
    QString xml = LoadExportXMLV3TeilnTag(wertung.Ergebnis.IdNr, FAuftrag.Etappe, quelle, FTabellen->BahnenDB);
    const QString rueckstand = Sekunden(platz.Rueckstand);
    SetXMLPlatzhalter(xml, XMLPosition, VarToIntStrZero(platz.Platz, false));
    // An empty time behind gives no element at all; its placeholder is then replaced by nothing,
    // as are those for score and splits.
    SetXMLPlatzhalter(xml, XMLTimeBehind, rueckstand.isEmpty() ? rueckstand : XMLTag("TimeBehind", rueckstand));
    SetXMLPlatzhalter(xml, XMLScore, {});
    SetXMLPlatzhalter(xml, XMLSplitTime, {});
    return xml;
  }

  QString XML3Gesamt(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle)
  {
    QString xml = LoadExportXMLV3TeilnGesamt(wertung.Ergebnis.IdNr, FAuftrag.Etappe, quelle, &Plaetze());
    // TagIfSet leaves out what is empty, whereas Status is written for everyone. A total from
    // ZeitMarken upwards is no time but a mark, hence DidNotFinish.
    TXMLText gesamt;
    gesamt.Element("OverallResult", [&] {
      gesamt.TagIfSet("Time", Sekunden(wertung.Gesamt.Wert));
      gesamt.TagIfSet("TimeBehind", Sekunden(platz.Rueckstand));
      gesamt.TagIfSet("Position", VarToIntStrZero(platz.Platz, false));
      gesamt.Tag("Status", wertung.Gesamt.Wert < ZeitMarken ? "OK" : "DidNotFinish");
    });
    SetXMLPlatzhalter(xml, XMLSplitTime, {});
    return xml.replace(XMLTag("OverallResult", {}), gesamt.Text());
  }

  QString XML2Etappe(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle)
  {
    TXMLText xml;
    // The text loaded here leaves Result and PersonResult open, so that the length of the course
    // can follow; both are closed below, the inner one first.
    xml.Add(LoadExportXMLTeilnTag(wertung.Ergebnis.IdNr, FAuftrag.Etappe, quelle)
                .replace(XMLPosition, VarToIntStrZero(platz.Platz, false)));
    xml.Add(LoadExportXMLBahnLaenge(wertung.BahnNr, FTabellen->BahnenDB));
    xml.Add(XMLEndTag("Result"));
    xml.Add(XMLEndTag("PersonResult"));
    return xml.Text();
  }

  QString XML2Gesamt(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle)
  {
    TXMLText gesamt;
    gesamt.Element("OverallResult", [&] {
      // Unlike in XML3Gesamt, time and position are written even when they are empty.
      gesamt.Tag("Time", TWKZeit(wertung.Gesamt.Wert, FAuftrag.ZeitFormat).RptExcelText());
      gesamt.Tag("ResultPosition", VarToIntStrZero(platz.Platz, false));
      gesamt.Add(
          XMLEmptyTagAttr("CompetitorStatus", "value", wertung.Gesamt.Wert < ZeitMarken ? "OK" : "DidNotFinish"));
    });
    return LoadExportXMLTeilnGesamt(wertung.Ergebnis.IdNr, FAuftrag.Etappe, quelle, &Plaetze())
        .replace(XMLTag("OverallResult", {}), gesamt.Text());
  }

  const bool IstGesamt;
  TErgAuftrag FAuftrag;
  // Null before Open and after Close.
  std::unique_ptr<TEtappenTabellen> FTabellen;
  std::unique_ptr<TTable> FPlaetze;
  TVoidedLegsList FVoidedLegs;
  QHash<int, TFelder> FBahnFelder;
};

} // namespace

std::unique_ptr<IWertung> NachZeit(TErgUmfang umfang)
{
  return std::make_unique<TZeitWertung>(umfang);
}
