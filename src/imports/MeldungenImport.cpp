#include "imports/MeldungenImport.h"

#include "entries/Meldungen.h"
#include "entries/Startgeld.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "imports/ImportFelder.h"
#include "imports/MeldungenXML.h"

TMeldungenImport::TMeldungenImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll,
                                   bool clubsNachText1)
    : TTeilnImport(daten, wahl, protokoll),
      FClubs(*this, clubsNachText1)
{
}

std::unique_ptr<TXMLImport> TMeldungenImport::CreateXMLImport()
{
  return std::make_unique<TMeldungenXML>(Saetze);
}

TTeilnImport::TKlassen TMeldungenImport::FindeKat(const TMeldeSatz &satz)
{
  TWKCursor &kat = Cursor("Kat");
  const auto finde = [&](const QString &nr, const QString &kurz, const QString &lang,
                         const TIstUmbenannt &istUmbenannt) {
    if (!LocateKat(kat, nr, kurz, lang, istUmbenannt)) {
      ++Kats.Fehler;
      FUnbekannteKats += QStringList{nr, kurz, lang}.join(' ').simplified();
      throw EImportFehler{"Kategorie unbekannt"};
    }
    ++Kats.Geaendert;
    return kat.Int("KatNr");
  };
  const bool hatMldKat = TextToInt(satz.MldKatNr) > 0;
  const int mldKatNr = hatMldKat ? finde(satz.MldKatNr, satz.MldKatKurz, satz.MldKatLang, [] { return true; }) : 0,
            katNr = finde(satz.KatNr, satz.KatKurz, satz.KatLang, Vergleich.IstKatUmbenannt(*this, Saetze, satz, true));
  NenneAnderen(Vergleich.Kat(kat, satz.KatKurz, satz.KatLang));
  return {katNr, hatMldKat ? mldKatNr : katNr};
}

void TMeldungenImport::SpeichereWeitere(TWKCursor &teiln, const TMeldeSatz &satz)
{
  SpeichereStartgeld(teiln, satz);
  SpeichereStart(teiln, satz);
  if (EineEtappe)
    SpeichereBahn(teiln, satz);
}

static bool IstNachmeldung(const TMeldeSatz &satz)
{
  return !satz.MeldeZeit.isValid() || !WKDaten->MldLateDatum.isValid() ||
         satz.MeldeZeit.date() >= WKDaten->MldLateDatum.date();
}

static std::optional<TStartgeldRegel> FindBisherigeRegel(const TTable &teiln, TTable &kat)
{
  const TWKCursor bisher("Teiln", {{"IdNr", "=", teiln.Value("IdNr")}});
  return FindStartgeldRegel(bisher, kat);
}

// Also the second one, which youths may owe.
static bool IstStartgeldDerKat(const TTable &teiln, TTable &kat)
{
  const double zweites = CalcStartgeld({.Startgeld2 = true}, teiln, kat);
  return FindStartgeldRegel(teiln, kat) || (zweites > 0 && zweites == teiln.Float("IstStartgeld"));
}

// What a file leaves empty is computed for new entries, on a vacant place and for a new class; else what is stored
// stays.
void TMeldungenImport::SpeichereStartgeld(TWKCursor &teiln, const TMeldeSatz &satz)
{
  const bool istNeu = teiln.State() == TTableState::Insert || teiln.Value("KatNr") != teiln.OldValue("KatNr") ||
                      VarToInt(teiln.OldValue("ClubNr")) == VakantClubNr; // he gets the place
  const bool istUnveraendert = teiln.Value("IstStartgeld") == teiln.OldValue("IstStartgeld");
  // Who types another class into our own list leaves the fee of the former one in the line.
  if (!satz.IstStartgeld.isEmpty() &&
      (IsXML() || !istNeu || !istUnveraendert || !FindBisherigeRegel(teiln, Cursor("Kat")))) {
    if (teiln.State() == TTableState::Insert && !WKDaten->IsTeamWK() && !IstStartgeldDerKat(teiln, Cursor("Kat")))
      FAndereStartgelder[teiln.Int("TeamIdNr")] += TAnderesStartgeld{
          CalcStartgeld({}, teiln, Cursor("Kat")), teiln.Float("IstStartgeld"), GetLayoutName(teiln, 1).trimmed()};
    return;
  }
  if (!istNeu || (WKDaten->IsTeamWK() && teiln.State() != TTableState::Insert))
    return;
  if (WKDaten->IsTeamWK() || IsVakant(teiln)) // the fee may be that of the whole team
    return teiln.Clear("IstStartgeld");
  const bool mitZuschlag = AppCfg->MldUseStgAdd && IstNachmeldung(satz) && !WarRechtzeitig(teiln, satz);
  const TStartgeldRegel regel{.Zuschlag = mitZuschlag ? WKDaten->StgAdd : 0, .ZuschlagUnit = WKDaten->StgAddUnit};
  teiln.Set("IstStartgeld", CalcStartgeld(regel, teiln, Cursor("Kat")));
}

// Where no date tells it, the fee of the former class does.
bool TMeldungenImport::WarRechtzeitig(const TTable &teiln, const TMeldeSatz &satz)
{
  if (teiln.State() == TTableState::Insert || (satz.MeldeZeit.isValid() && WKDaten->MldLateDatum.isValid()))
    return false;
  const auto regel = FindBisherigeRegel(teiln, Cursor("Kat"));
  return regel && regel->Zuschlag == 0;
}

bool TMeldungenImport::BerechnetStart() const
{
  return AppCfg->MldCalcStart;
}

void TMeldungenImport::SpeichereStart(TWKCursor &teiln, const TMeldeSatz &satz)
{
  if (!BerechnetStart() || !IstNachmeldung(satz) || ZeitFeld(teiln, Feld::Start[Etappe]) != KeineZeit ||
      StempeltStart(teiln.Value("KatNr"), Cursor("Kat"), Etappe))
    return;
  TWKCursor andere("Teiln");
  int start = TZRWKDaten::CalcTeamStartzeit(teiln, andere, Etappe); // a team starts together
  if (start == KeineZeit)
    start = TZRWKDaten::CalcNextFreeStart(Etappe, teiln.Int("KatNr"), andere, Cursor("Kat"), AppCfg->MldCalcStartVorn);
  if (start == KeineZeit)
    Hinweis("Es konnte keine Startzeit berechnet werden.");
  else
    SetStart(teiln, Etappe, start);
}

void TMeldungenImport::AfterSatz(TWKCursor &teiln, const TMeldeSatz &satz)
{
  if (!satz.PartnerDBIdNr.isEmpty())
    FPartner.emplaceBack(teiln.Int("IdNr"), satz.PartnerDBIdNr);
}

// A service may be the only one who knows the fees. One member of a pair may owe those of both.
void TMeldungenImport::NenneAndereStartgelder()
{
  constexpr double Rundung = 0.005;
  for (const auto &[team, andere] : FAndereStartgelder.asKeyValueRange()) {
    double mehr = 0;
    for (const auto &[soll, ist, name] : andere)
      mehr += ist - soll;
    if (team <= 0 || qAbs(mehr) > Rundung)
      for (const auto &[soll, ist, name] : andere)
        Ersetztes.Merke("Startgeld anders als in der Kategorie", VarToCurrStrEx(soll, !IsXML(), false),
                        VarToCurrStrEx(ist, true, false), name);
  }
}

void TMeldungenImport::AfterImport()
{
  FClubs.NenneNeue();
  NenneAndereStartgelder();
  if (!FPartner.isEmpty()) {
    const TTeilnSuche personen(Cursor("Teiln"), {"DBIdNr"});
    for (const auto &[idNr, partner] : FPartner)
      VerbindePartner(idNr, partner, personen);
  }
  TTeilnImport::AfterImport();
  QStringList kats = FUnbekannteKats.values(); // a refused line is too long to show its class
  kats.removeAll("");
  kats.sort();
  if (kats.isEmpty())
    return;
  Protokoll.Leer();
  Protokoll.Eintraege("Kategorie unbekannt", kats);
}

// The partner leads.
void TMeldungenImport::VerbindePartner(int idNr, const QString &partnerDBIdNr, const TTeilnSuche &personen)
{
  TWKCursor &teiln = Cursor("Teiln"), partner("Teiln");
  const QList<int> gefunden = personen.Alle({partnerDBIdNr});
  teiln.Locate("IdNr", idNr);
  const auto refuse = [&](const MLText &meldung) {
    ++Teams->Zahlen.Fehler;
    Protokoll.Zeile(QStringList{QString::number(idNr), GetLayoutName(teiln, 1),
                                GetKatKurzStr(teiln.Value("KatNr"), Cursor("Kat")), partnerDBIdNr}
                        .join(';'),
                    meldung);
  };
  if (gefunden.size() != 1 || !partner.Locate("IdNr", gefunden.first()))
    return refuse("Team konnte nicht erzeugt werden");
  if (partner.Int("TeamIdNr") != teiln.Int("TeamIdNr") &&
      (Teams->IstUmgesetzt(partner) || Teams->IstUmgesetzt(teiln))) {
    Umgesetzte += GetLayoutName(teiln, 1).trimmed();
    return;
  }
  if (partner.Int("KatNr") != teiln.Int("KatNr"))
    return refuse("Team: Kategoriennr. falsch");
  int team = partner.Int("TeamIdNr") > 0 ? partner.Int("TeamIdNr") : teiln.Int("TeamIdNr");
  if (team <= 0) {
    team = Teams->Neues(0, teiln.Int("KatNr"), {});
    Cursor("Team").Change({{"Name", Cursor("Team").Str("Name") + " " + teiln.Str("Name")}});
  }
  JoinTeam(partner, team);
  JoinTeam(teiln, team);
}

void TMeldungenImport::WriteSummary()
{
  constexpr int keine = TImportZahlen::Keine;
  Protokoll.Anzahl("Teilnehmer-Adressen", Adressen);
  Protokoll.Leer();
  Protokoll.Spalten("Eingefuegt", "Anz_Gefunden", "Fehlers");
  Protokoll.Anzahl("Vereine", FClubs.Zahlen);
  Protokoll.Anzahl("Vereins-Adressen", FClubs.Adressen);
  Protokoll.Anzahl("Vereine aus dem Archiv", FClubs.AusArchiv);
  Protokoll.Anzahl("Mannschaften", Teams->Zahlen);
  Protokoll.Leer();
  Protokoll.Spalten({}, "Anz_Gefunden", "Fehlers");
  Protokoll.Anzahl("Kategorien und Melde-Kategorien", {keine, Kats.Geaendert, Kats.Fehler});
}

void TMeldungenImport::WriteWarnings()
{
  Protokoll.Anzahl("Vereine: Club-Nr. geaendert", FClubs.NeueNummern);
  int ohneStartgeld = 0;
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
    ohneStartgeld += teiln.IsNull("IstStartgeld") && !IsVakant(teiln);
  if (ohneStartgeld > 0)
    Protokoll.Anzahl("Teilnehmer: ohne Startgeld", ohneStartgeld);
  Protokoll.Leer();
  UmbenannteClubs += FClubs.Umbenannte;
  TTeilnImport::WriteWarnings();
}
