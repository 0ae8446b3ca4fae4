/*
 * Ranks by time and supplies all that lists, labels and exports tell of it. Open creates the
 * evaluation, a table of entries and, if asked for, the source of split times; the other methods
 * work on these until Close. Werten computes the times of an entry, from which the field and label
 * methods make their texts. Several methods move the shared class table or refill the one chip
 * record of the evaluation, so the order of calls matters within them.
 */
#include "results/ZeitWertung.h"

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
#include "scoring/ChipTeamSatz.h"

std::unique_ptr<IWertung> NachZeit(TErgUmfang umfang)
{
  return umfang == AlleEtappen ? GesamtWertung() : std::make_unique<TZeitWertung>();
}

TErgEigenheiten TZeitWertung::Eigenheiten() const
{
  return {.Regeln = TErgRegeln::NachZeit,
          .LayoutOffset = ZeitIdOffset,
          .Bahnen = &NachEigenenBahnen,
          .Clubs = ClubAuswahl,
          .MitNichtAngetretenen = true,
          .MitLaufzeiten = true,
          .MitPostenPlaetzen = true,
          .NurNachname = true,
          .MitXML2 = true,
          .RollTakt = 600};
}

void TZeitWertung::Open(const TErgAuftrag &auftrag)
{
  Auftrag = auftrag;
  // Must exist before the split times, which are built upon it below.
  FAuswertung = std::make_unique<TZeitAuswertung>(auftrag.Etappe, auftrag.ZeitFormat);
  FTeiln = std::make_unique<TTable>(WKDaten->aktWKVerz, "Teiln");
  OpenDBTable(*FTeiln);
  // Without MitSplits there is no such object, and BeginGruppe, Splits and SplitsOfMitglied, which
  // use it unchecked, must not be called.
  if (auftrag.MitSplits)
    FZwischenzeiten =
        auftrag.NachFunk ? Funkzeiten(*FAuswertung) : Postenzeiten(*FAuswertung, auftrag.MitPostenPlaetzen);
  FVoidedLegs.ReadfromDB(auftrag.Etappe);
  // The cached course fields may come from another stage or event, so a new list starts without
  // them.
  FBahnFelder.clear();
}

void TZeitWertung::Close()
{
  // Goes first, because it was built on the evaluation that is released last.
  FZwischenzeiten.reset();
  FTeiln.reset();
  FAuswertung.reset();
}

// --- an entry

TTeilnWertung TZeitWertung::Werten(const TTable &teiln)
{
  TTeilnWertung wertung;
  // Stage n ends up at index n - 1. For a list of stage 3 the loop adds stages 1, 2 and 3, and
  // last() is the third. Auftrag.Etappe must be at least 1, or last() would be called on an empty
  // list.
  for (int etappe = 1; etappe <= Auftrag.Etappe; ++etappe)
    wertung.Etappen +=
        WKDaten->CalcErgZeiten(true, teiln, Tabellen().RefTeilnDB, Tabellen().TeamDB, etappe, TErgRegeln::NachZeit);
  wertung.Zeiten = wertung.Etappen.last();
  wertung.BahnNr = GetTeilnBahnNr(teiln, Tabellen().KatDB, Auftrag.Etappe);
  // Also leaves the class table on the class of this entry. The total needs that, and so does
  // ZaehltKat, which SetRangwert calls further down. Without a class Gesamt keeps its default.
  if (Tabellen().KatDB.Locate("KatNr", teiln.Value("KatNr")))
    wertung.Gesamt = TZRWKDaten::GesamtErgZeit(wertung.Etappen, Tabellen().KatDB);

  const bool istDazwischen = Auftrag.AKDazwischen && wertung.Zeiten.AKKen;
  // For someone who is to stand among the others, RangZeit gets a copy with nothing but the time,
  // so that it does not see AKKen. All others are passed on with everything they have.
  const TWKZeit zeit = RangZeit(istDazwischen ? TErgZeiten{.ErgZeit = wertung.Zeiten.ErgZeit} : wertung.Zeiten);
  TErgebnis &ergebnis = wertung.Ergebnis;
  ergebnis.IdNr = teiln.Int("IdNr");
  ergebnis.IstGemeldet = teiln.Bool(Feld::MldKen[Auftrag.Etappe]);
  SetRangwert(ergebnis, zeit);
  // Reads the status that SetRangwert has just stored, so it has to follow that call. Only a valid
  // result is marked.
  ergebnis.AusserWertung = istDazwischen && ergebnis.IstGueltig();
  // The chip table is searched only where it matters: with split times at all controls, for an
  // entry without a result.
  if (Auftrag.MitSplits && !Auftrag.NachFunk && !ergebnis.HatErgebnis())
    ergebnis.HatChip = IsChipDa(ergebnis.IdNr, Tabellen().ChipDB);
  return wertung;
}

// Among all who run a course nobody has a place whose class is annulled or not ranked.
bool TZeitWertung::ZaehltKat()
{
  // In a list by class this is always true, and the class table is not read. In a list by course
  // it must already stand on the class of the entry.
  return !Auftrag.NachBahnen || Kat(Tabellen().KatDB).HatPlaetze();
}

// Non-starters stand last.
void TZeitWertung::SetRangwert(TErgebnis &ergebnis, const TWKZeit &zeit)
{
  ergebnis.Zeit = zeit.Wert;
  // The first match wins: a non-starter goes last, then a valid time of a class that does not
  // count becomes ncAusserKonkurrenz, and any other status stays. Values from ZeitMarken upwards
  // are left out of the second case. The time itself is kept in each case.
  ergebnis.ncKen = zeit.ncKen == ncNichtAngetreten                                ? ncNichtAngetretenZuletzt
                   : zeit.ncKen == ncOK && zeit.Wert < ZeitMarken && !ZaehltKat() ? ncAusserKonkurrenz
                                                                                  : zeit.ncKen;
}

TFelder TZeitWertung::ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &platz)
{
  // At the radio controls those who do not compete are listed without a time.
  const bool ohneZeit = Auftrag.NachFunk && wertung.Zeiten.AKKen;
  TFelder felder{{fidZeit, ohneZeit ? QString() : ErgText(wertung.Zeiten, kat)}, {fidDifferenz, RueckstandText(platz)}};
  // A class without a ranking gets no field for the total at all, not an empty one.
  if (kat.DoResult)
    felder += {fidGesamtzeit, GesamtText(wertung)};
  return felder + ZeitgutFelder(wertung.Zeiten, Auftrag.ZeitFormat) + BahnFelderOf(wertung.BahnNr);
}

const TFelder &TZeitWertung::BahnFelderOf(const QVariant &bahnNr)
{
  // Many entries share a course, so its fields are built once for each number. A null course
  // becomes 0, and all entries without a course share that place. The reference points into the
  // cache and ends when Open clears it.
  auto felder = FBahnFelder.find(bahnNr.toInt());
  if (felder == FBahnFelder.end())
    felder = FBahnFelder.insert(bahnNr.toInt(), BahnFelder(bahnNr, Tabellen().BahnenDB));
  return *felder;
}

// A class without a ranking tells who came back, and the times only when they are asked for.
QString TZeitWertung::ErgText(const TErgZeiten &zeiten, const TKatInfo &kat) const
{
  const TWKZeit &zeit = zeiten.ErgZeit;
  const QString text = TWKZeit(zeit.Wert, zeit.ncKen, Auftrag.ZeitFormat).RptText();
  const bool mitZeit = kat.DoResult || Auftrag.MitLaufzeiten;
  // Only a plain OK with a time is replaced. An empty text stays empty, and another status is told
  // even in a class without a ranking.
  return mitZeit || text.isEmpty() || zeit.ncKen != ncOK ? text : MLTranslate("Beg_Res_OK");
}

QString TZeitWertung::GesamtText(const TTeilnWertung &wertung) const
{
  return TWKZeit(wertung.Gesamt.Wert, wertung.Gesamt.ncKen, Auftrag.ZeitFormat).RptText();
}

QString TZeitWertung::RueckstandText(const TPlatz &platz) const
{
  // Without a place TPlatz holds KeineZeit here, whatever was passed to its constructor.
  return TWKZeit(platz.Rueckstand, Auftrag.ZeitFormat).RptDiffText();
}

// --- split times

TSplitBlock TZeitWertung::BeginGruppe(const QList<int> &teiln, int katNr, const QVariant &bahnNr)
{
  // Works on a copy, from which those are taken whose class does not count. In a list by class
  // nobody drops out, as ZaehltKat is then always true.
  QList<int> gewertet = teiln;
  gewertet.removeIf([this](int idNr) {
    // Both searches must succeed before ZaehltKat may judge, since it reads the class on which the
    // table stands. An entry that is not found, or has no class, stays in the group. Afterwards
    // both tables stand elsewhere than before.
    return FTeiln->Locate("IdNr", idNr) && Tabellen().KatDB.Locate("KatNr", FTeiln->Value("KatNr")) && !ZaehltKat();
  });
  return FZwischenzeiten->BeginGruppe(gewertet, katNr, bahnNr);
}

TSplitBlock TZeitWertung::Splits(const TTeilnWertung &wertung, const TPlatz &platz)
{
  return FZwischenzeiten->Of(wertung.Ergebnis.IdNr, platz);
}

TSplitBlock TZeitWertung::SplitsOfMitglied(int idNr)
{
  return IsChipDa(idNr, Tabellen().ChipDB) ? FZwischenzeiten->Of(idNr, {}) : TSplitBlock(); // not those of another one
}

QStringList TZeitWertung::TeamFehler(const TTable &teiln)
{
  if (!WKDaten->IsTeamAuftWK())
    return {};
  // Works on the chip record of the evaluation, not on one of its own. The two flags are read only
  // after ReadTeam and then CheckCodeTeam have run.
  TChipTeamSatz team(FAuswertung->Satz);
  team.ReadTeam(teiln, Tabellen());
  team.CheckCodeTeam();
  QStringList fehler;
  if (team.PflichtFehler)
    fehler += team.PflichtFehlerStr();
  if (team.AufteilFehler)
    fehler += team.AufteilFehlerStr();
  return fehler;
}

// --- classes and courses

TFelder TZeitWertung::BahnKopf(const QVariant &bahnNr, const TKatInfo &kat, const QString &anzahlText)
{
  TFelder felder = BahnFelder(bahnNr, Tabellen().BahnenDB, anzahlText);
  // In a list by class the controls of one course would not hold for everybody. In a list by
  // course they do, so there the text remains.
  if (!Auftrag.NachBahnen && kat.BahnIndividuell) // they visit other controls
    felder += TFeldWert{fidBahnPosten, {}};
  return felder;
}

QString TZeitWertung::Vermerk(const TKatInfo &kat, const QVariant &bahnNr)
{
  const QString annulliert = kat.EtOK ? QString() : "  " + MLTranslate("Anulliert");
  // Without voided legs the controls of the course need not be read.
  if (FVoidedLegs.isEmpty())
    return annulliert;
  const QString teilstrecken =
      FVoidedLegs.GetVoidedKatStr(kat.KatNr, TZRWKDaten::ReadBahnPosten(bahnNr.toInt(), Tabellen().BahnenDB));
  // Each part brings its own two leading spaces, so the result can be put straight behind the
  // count, and is empty if neither applies.
  return teilstrecken.isEmpty() ? annulliert : annulliert + "  " + teilstrecken;
}

// --- labels

void TZeitWertung::DefineLabelFields(TVNLabelLayout &layout, bool) const
{
  DefineGemeinsameLabelFields(layout, {fidZielzeit, fidZeit, fidGutschrift, fidZuschlag, fidKommentar}, false);
}

void TZeitWertung::DefineGemeinsameLabelFields(TVNLabelLayout &layout, const QList<int> &zeiten, bool alleEtappen) const
{
  layout.InsertFeldDef("Wohnort", fidAdrOrt);
  layout.InsertFeldDef("Time_Behind", fidDifferenz);
  // The first four ids are common to the lists by time; the caller adds those of its own times.
  for (const int feldId : QList<int>{fidDatum, fidUhrzeit, fidPlatz, fidGesamtzeit} + zeiten)
    layout.InsertFeldDef(FindFeldInfo(feldId)->Caption, feldId);
  DefineTeilnLabelFields(layout, alleEtappen);
  // The qualified name calls the version of the base class, even if the object's own class
  // overrides it.
  WKDaten->TZRWKDaten::DefineBahnLabelFields(layout);
  DefineClubLabelFields(layout);
}

void TZeitWertung::LoadLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, const TPlatz &platz,
                             const TTeilnQuelle &quelle, bool absolut)
{
  // If the entry cannot be loaded, the label gets nothing of what follows.
  if (!LoadLabelTeiln(label, wertung.Ergebnis.IdNr, Auftrag.Etappe, quelle, {.Absolut = absolut}))
    return;
  TFelder felder = AllgemeineLabelFelder(quelle);
  felder += TFelder{{fidDifferenz, RueckstandText(platz)}, {fidGesamtzeit, GesamtText(wertung)}};
  // A real place goes before the note for those who do not compete, who can have one when they
  // stand among the others. Anyone else without a place gets no such field.
  if (platz.Platz > 0 || wertung.Zeiten.AKKen)
    felder += {fidPlatz, platz.Platz > 0 ? QString::number(platz.Platz) : MLTranslate("AK_notclass")};
  // Adds to felder, so it must come before the list is handed over below.
  LoadLabelEtappe(label, quelle, Auftrag.Etappe, 0, felder);
  LoadLabelClub(label, quelle.Teiln.Value("ClubNr"), quelle.Club);
  ReplaceLabelFelder(label, felder);
}

void TZeitWertung::LoadLabelEtappe(TVNLabelPrintBase &label, const TTeilnQuelle &quelle, int etappe, int index,
                                   TFelder &felder) const
{
  // The name of the stage is told only in an event of several. The index goes to this field and to
  // the course alike; LoadLabel passes 0.
  if (WKDaten->IsMTWK())
    felder += {fidEtappe, WKDaten->EtappeName[etappe], index};
  // The courses are opened anew for the stage that was passed in, which need not be that of the
  // list. The table is local and goes with the end of the method.
  TTable bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[etappe]);
  OpenDBTable(bahnen);
  // A null course turns into 0 and loads nothing.
  if (const int bahnNr = NachEigenenBahnen.GruppeOf(quelle, etappe).toInt(); bahnNr > 0)
    LoadLabelBahn(label, bahnNr, bahnen, index);
}

// --- CSV

QString TZeitWertung::CSVLabel() const
{
  TCSVLine line;
  // The columns must keep the order in which CSVZeile writes them: course, place, then the
  // punches.
  line.Add(BahnCSVLabel()).Label("Platz");
  if (!Auftrag.MitSplits)
    return line;
  line.Label("Startstempel").Label("Zielstempel");
  // The pairs of control and punch are numbered from 1 to three times PostenJeSatz, however many
  // punches an entry has.
  for (int i = 1; i <= 3 * PostenJeSatz; ++i)
    line.Label("Posten", QString::number(i)).Label("Stempel", QString::number(i));
  return line;
}

QString TZeitWertung::CSVZeile(const TTeilnWertung &wertung, const TKatInfo &, const QString &platz,
                               const TTeilnQuelle &)
{
  TCSVLine line;
  line.Add(BahnCSV(wertung.BahnNr, Tabellen().BahnenDB)).Value(platz);
  // Refills the shared chip record for this entry; the text is taken from it at once, before the
  // next entry overwrites it.
  return Auftrag.MitSplits ? line.Add(SatzMitLaufzeiten(wertung.Ergebnis.IdNr).LoadExportCSV()) : line;
}

// Empty without a read-out.
TChipSatz &TZeitWertung::SatzMitLaufzeiten(int idNr)
{
  // The reference is to the one record of the evaluation, so the next call overwrites what it
  // shows. Whoever needs it longer has to copy it, as XMLSplits does.
  TChipSatz &satz = FAuswertung->Satz;
  satz.Clear();
  // Evaluate runs only if the entry was found, and the split times are calculated only if it
  // succeeds. Otherwise the record is cleared again, as a failed evaluation may have left
  // something in it.
  if (FTeiln->Locate("IdNr", idNr) && FAuswertung->Evaluate(*FTeiln, true))
    FAuswertung->CalcZwischenzeiten(*FTeiln);
  else
    satz.Clear(); // nobody knows which controls he has missed
  // Set after the last Clear, so that clearing cannot undo it.
  satz.ExcelFormat = AppCfg->ExcelFormat;
  return satz;
}

// --- IOF XML

// Its split times always show hours: each even format has its odd counterpart.
TChipSatz TZeitWertung::XMLSplits(int idNr)
{
  // A copy, so that the changed time format does not stay in the shared record.
  TChipSatz satz = SatzMitLaufzeiten(idNr);
  // Setting the lowest bit turns format 2 into 3 and leaves 3 as it is.
  satz.RptZeitFormat = TWKZeitFormat(Auftrag.ZeitFormat | 1);
  return satz;
}

QList<int> TZeitWertung::Mitglieder(const TTable &teiln)
{
  QList<int> idNummern;
  // Without a team there are no members. The test also keeps an empty number out of the filter
  // text below.
  if (teiln.IsNull("TeamIdNr"))
    return idNummern;
  TTable &mitglieder = Tabellen().RefTeilnDB;
  // The filter object has to live until the loop is done, hence the named variable.
  const TFilterScope team(mitglieder, "TeamIdNr=" + teiln.Str("TeamIdNr"));
  for (mitglieder.First(); !mitglieder.Eof(); mitglieder.Next())
    idNummern += mitglieder.Int("IdNr");
  return idNummern;
}

QString TZeitWertung::XMLTeiln(const TTeilnWertung &wertung, const TPlatz &platz, const TTeilnQuelle &quelle,
                               TExportTyp typ)
{
  const int idNr = wertung.Ergebnis.IdNr;
  const QString position = VarToIntStrZero(platz.Platz, false), rueckstand = Sekunden(platz.Rueckstand);
  // The two versions are built differently: here the text is put together piece by piece and
  // closed at the end, while version 3 starts from a template whose placeholders are filled.
  if (typ == TExportTyp::XML) {
    TXMLText xml;
    xml.Add(LoadExportXMLTeilnTag(idNr, Auftrag.Etappe, quelle).replace(XMLPosition, position));
    xml.Add(LoadExportXMLBahnLaenge(wertung.BahnNr, Tabellen().BahnenDB));
    if (Auftrag.MitSplits)
      xml.Add(XMLSplits(idNr).LoadExportXML().trimmed());
    xml.Add(XMLEndTag("Result"));
    xml.Add(XMLEndTag("PersonResult"));
    return xml.Text();
  }
  QString xml = LoadExportXMLV3TeilnTag(idNr, Auftrag.Etappe, quelle, Tabellen().BahnenDB);
  SetXMLPlatzhalter(xml, XMLPosition, position);
  // The element is written only if there is a time behind; otherwise the placeholder is replaced
  // by nothing, so that no empty element appears.
  SetXMLPlatzhalter(xml, XMLTimeBehind, rueckstand.isEmpty() ? rueckstand : XMLTag("TimeBehind", rueckstand));
  SetXMLPlatzhalter(xml, XMLScore, {});
  // Each member has a placeholder of his own. One without a chip gets an empty text, not the split
  // times of another.
  if (Auftrag.MitSplits)
    for (const int mitglied : Mitglieder(quelle.Teiln))
      SetXMLPlatzhalter(xml, XMLSplitTimeOf(mitglied),
                        IsChipDa(mitglied, Tabellen().ChipDB) ? XMLSplits(mitglied).LoadExportXMLV3() : QString());
  // Filled in either case, so that the placeholder does not end up in the export when no split
  // times are wanted.
  SetXMLPlatzhalter(xml, XMLSplitTime, Auftrag.MitSplits ? XMLSplits(idNr).LoadExportXMLV3() : QString());
  return xml;
}

QString TZeitWertung::XMLBahn(int bahnNr, int)
{
  // The time limit of the interface is left unnamed and plays no part here.
  return LoadExportXMLV3Bahn(bahnNr, 0, Tabellen().BahnenDB);
}
