#include "imports/TeilnehmerImport.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"
#include "platform/files/IniFile.h"
#include "scoring/Korrektur.h"

static constexpr TMeldeSatz::TJeEtappe<QString> TZRTeilnExport::*TeilnZeiten[] = {
    &TZRTeilnExport::Start, &TZRTeilnExport::Ziel, &TZRTeilnExport::Zeit, &TZRTeilnExport::GutZeit,
    &TZRTeilnExport::StrafZeit};

TTeilnehmerImport::TTeilnehmerImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
    : TTeilnImport(daten, wahl, protokoll),
      FZeitFormat(TWKZeitFormat(TIniFile(wahl.IniFilename).ReadInteger("Import", "TimeFormat", SSMMSS)))
{
}

int TTeilnehmerImport::KatNr(const QString &text, const QString &kurz, const QString &lang,
                             const TIstUmbenannt &istUmbenannt)
{
  const int nr = KatNrOderNeu(Cursor("Kat"), text, kurz, lang, istUmbenannt, Kats, UmbenannteKats);
  NenneAnderen(Vergleich.Kat(Cursor("Kat"), kurz, lang));
  return nr;
}

TTeilnImport::TKlassen TTeilnehmerImport::FindeKat(const TMeldeSatz &satz)
{
  if (TextToInt(satz.KatNr) < 1) {
    ++Kats.Fehler;
    throw EImportFehler{"Kategoriennummer fehlt"};
  }
  const int katNr = KatNr(satz.KatNr, satz.KatKurz, satz.KatLang, Vergleich.IstKatUmbenannt(*this, Saetze, satz));
  return {katNr, TextToInt(satz.MldKatNr) < 1 ? QVariant() : KatNr(satz.MldKatNr, satz.MldKatKurz, satz.MldKatLang, [] {
            return true;
          })};
}

QVariant TTeilnehmerImport::FindeClub(const TMeldeSatz &satz)
{
  const QVariant nr = ClubNrOderNeu(Cursor("Club"), satz.Club, Vergleich.IstClubUmbenannt(*this, Saetze, satz), FClubs,
                                    UmbenannteClubs);
  NenneAnderen(Vergleich.Club(Cursor("Club"), satz.Club));
  return nr;
}

std::optional<int> TTeilnehmerImport::Zeit(const QString &text) const
{
  TWKZeit zeit(KeineZeit, FZeitFormat);
  return text.isEmpty() || zeit.StrToZeit(text) ? std::optional(zeit.Wert) : std::nullopt;
}

void TTeilnehmerImport::Pruefe(const TMeldeSatz &satz)
{
  for (const auto zeiten : TeilnZeiten)
    for (const QString &text : satz.*zeiten)
      if (!Zeit(text)) {
        ++FZeitFehler;
        throw EImportFehler{"Zeitformat fehlerhaft"};
      }
}

// Then the file comes from a copy of this event that did not have his card or his typed finish.
bool TTeilnehmerImport::IstNurHierGelesen(const TWKCursor &teiln, const TMeldeSatz &satz, int etappe)
{
  return satz.Ziel[etappe].isEmpty() && teiln.State() == TTableState::Edit && etappe <= WKDaten->IstEtappenAnz &&
         (ZeitFeld(teiln, Feld::Ziel[etappe]) < KeineZeit ||
          Cursor(Tabelle::Chip[etappe]).Locate("IdNr", teiln.Value("IdNr")));
}

void TTeilnehmerImport::SpeichereWeitere(TWKCursor &teiln, const TMeldeSatz &satz)
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe) {
    if (satz.NCKen[etappe].isNull()) // a stage that the file does not have
      continue;
    const bool nurHier = IstNurHierGelesen(teiln, satz, etappe);
    // A file may have whole seconds only, and does not tell a punched start from a drawn one.
    const auto istAnders = [&](const QString &feld, const QString &text) {
      return !(nurHier && text.isEmpty()) && Zeit(TWKZeit(ZeitFeld(teiln, feld), FZeitFormat).RptText()) != Zeit(text);
    };
    if (istAnders(Feld::Start[etappe], satz.Start[etappe]))
      SetStart(teiln, etappe, *Zeit(satz.Start[etappe]));
    const std::pair<QString, QString> zeiten[] = {{Feld::Ziel[etappe], satz.Ziel[etappe]},
                                                  {Feld::Zeit[etappe], satz.Zeit[etappe]},
                                                  {Feld::GutZeit[etappe], satz.GutZeit[etappe]},
                                                  {Feld::StrafZeit[etappe], satz.StrafZeit[etappe]}};
    for (const auto &[feld, text] : zeiten)
      if (istAnders(feld, text))
        teiln.Set(feld, *Zeit(text));
    if (const int ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
        nurHier && ziel < KeineZeit && IsFeldGeaendert(teiln, Feld::Start[etappe])) // his time, if he has no card
      teiln.Set(Feld::Zeit[etappe],
                TZRWKDaten::MitGutStrafzeit(WKZeitSub(ziel, ZeitFeld(teiln, Feld::Start[etappe])), teiln, etappe));
    if (nurHier)
      FNurHier[etappe] += teiln.Int("IdNr");
    const int ncKen = TextToInt(satz.NCKen[etappe], true);
    if (nurHier && (ncKen == ncOK || ncKen == ncNichtAngetreten))
      continue;
    teiln.Set(Feld::NCKen[etappe], ncKen);
    SpeichereWert(teiln, Feld::NCKommentar[etappe], "" + satz.ncKommentar[etappe], TImportArt::Text);
  }
}

void TTeilnehmerImport::AfterImport()
{
  TTeilnImport::AfterImport();
  for (const auto &[etappe, idNummern] : FNurHier) // their start may be another one now
    WKDaten->CheckStempelZeiten(etappe, idNummern);
}

void TTeilnehmerImport::WriteSummary()
{
  constexpr int keine = TImportZahlen::Keine;
  Protokoll.Anzahl("Zeitformat fehlerhaft", {keine, keine, FZeitFehler});
  Protokoll.Anzahl("Teilnehmer-Adressen", Adressen);
  Protokoll.Leer();
  Protokoll.Spalten("Eingefuegt", "Anz_Gefunden", "Fehlers");
  Protokoll.Anzahl("Vereine", FClubs);
  Protokoll.Anzahl("Kategorien und Melde-Kategorien", Kats);
  Protokoll.Anzahl("Mannschaften", Teams->Zahlen);
}
