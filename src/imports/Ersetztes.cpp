#include "imports/Ersetztes.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "imports/ImportFelder.h"
#include "imports/StammAnlage.h"

// In the order of the protocol. "#" stands for the stage. Ranking points are not here, since each list has new ones.
static constexpr struct {
  const char *Feld, *Titel;
  bool IstGruppe = false; // a renamed club is another one for all its runners
} Spalten[] = {
    {"KatNr", "Kategorie"},
    {"ClubNr", "Verein", true},
    {"TeamIdNr", "Mannschaft"},
    {"ChipNr#", "Chipnummer"},
    {"Start#", "Startzeit"},
    {"Ziel#", "Zielzeit"},
    {"Zeit#", "Zeit"}, // also for a penalty
    {"NCKen#", "Wertung"},
    {"MldKen#", "Gemeldet"},
    {"AKKen#", "AK_notclass"},
    {"IstStartgeld", "Startgeld", true},
    {"Bezahlt", "Bezahlt"},
    {"Name", "Name"},
    {"Vorname", "Vorname"},
    {"Jgg", "Jahrgang"},
    {"GebDatum", "Geburtsdatum"},
    {"Maennlich", "Geschlecht"},
    {"Nat", "Nation"},
    {"StartNr", "Startnummer"},
    {"StBlock#", "Startblock"},
    {"DBIdNr", "Datenbank Id"},
    {"IOFIdNr", "IOF Id"},
    {"MietChip", "Leihchip"},
    {"Num1", "Num1"},
    {"Num2", "Num2"},
    {"Num3", "Num3"},
    {"Text1", "Text1"},
    {"Text2", "Text2"},
    {"Text3", "Text3"},
};

static QString WertText(const QString &feld, int etappe, const QVariant &wert)
{
  if (feld == "KatNr") {
    TWKCursor kat("Kat");
    return GetKatKurzStr(wert, kat);
  }
  if (feld == "ClubNr") {
    TWKCursor clubs("Club");
    return GetClubStr(wert, clubs, true);
  }
  if (feld == "TeamIdNr") {
    const TWKCursor team("Team", {{"IdNr", "=", wert}});
    return team.IsEmpty() ? QString() : team.Str("Name");
  }
  if (feld == "Maennlich")
    return VarToSexLetter(wert);
  if (feld.startsWith("NCKen"))
    return wert == ncOK ? QString() : TWKZeit(KeineZeit, wert.toInt()).RptNCText();
  if (etappe > 0 && (feld.startsWith("Start") || feld.startsWith("Ziel")))
    return TWKZeit(wert.toInt(), SSMMSS, WKDaten->GetAktNullzeit(etappe), true).RptText();
  if (feld.startsWith("Zeit"))
    return TWKZeit(wert.toInt(), SSMMSS).RptText();
  if (feld == "IstStartgeld")
    return VarToCurrStrEx(wert, true, false);
  if (feld == "GebDatum")
    return DateToDotStr(wert.toDate());
  return wert.typeId() == QMetaType::Bool ? VarToBoolX(wert) : wert.toString();
}

// He is not back: his number is how the stations know him.
static bool BrauchtKarte(const TTable &teiln, int etappe)
{
  return teiln.Int(Feld::NCKen[etappe]) == ncOK &&
         !TWKCursor(Tabelle::Chip[etappe]).Locate("IdNr", teiln.Value("IdNr"));
}

// Then he had a result, also without a status.
static bool WarImZiel(const TTable &teiln, int etappe)
{
  const QVariant ziel = teiln.OldValue(Feld::Ziel[etappe]);
  return !ziel.isNull() && ziel.toInt() < KeineZeit;
}

TErsetztes::TErsetztes()
{
  for (TWKCursor teams("Team"); !teams.Eof(); teams.Next())
    FTeams[teams.Int("IdNr")] = teams.Str("Name");
  for (const auto &[feld, titel, istGruppe] : Spalten) {
    FTitel.push_back({MLTranslate("Geaendert") + ": " + MLTranslate(titel), istGruppe, {}});
    const QString name = feld;
    for (int etappe = 1; etappe <= (name.endsWith('#') ? WKDaten->IstEtappenAnz : 1); ++etappe)
      FSpalten.push_back(
          {QString(name).replace('#', QString::number(etappe)), name.endsWith('#') ? etappe : 0, FTitel.last().Text});
  }
}

void TErsetztes::Merke(const TWKCursor &teiln)
{
  for (const auto &[feld, etappe, titel] : FSpalten) {
    const QVariant bisher = teiln.OldValue(feld), neu = teiln.Value(feld);
    if (bisher.isNull() || bisher == neu || bisher.toString() == Unbekannt)
      continue;
    QString alt = feld == "TeamIdNr" ? FTeams.value(bisher.toInt()) : WertText(feld, etappe, bisher);
    if (alt.isEmpty() && (feld.startsWith("NCKen") || feld.startsWith("AKKen")) && WarImZiel(teiln, etappe))
      alt = "-";
    QString jetzt = WertText(feld, etappe, neu);
    if (feld == "TeamIdNr" && jetzt == alt) // two schools have a "Team 1"
      jetzt += " " + neu.toString();
    if (!neu.isNull() || !feld.startsWith("ChipNr") || BrauchtKarte(teiln, etappe))
      Merke(titel, alt, jetzt, GetLayoutName(teiln, 1).trimmed());
  }
}

void TErsetztes::Merke(const MLText &titel, const QString &bisher, const QString &neu, const QString &laeufer)
{
  if (bisher.isEmpty() || MeintDasselbe(bisher, neu))
    return;
  const QString text = MLTranslate(titel), werte = bisher + " -> " + (neu.isEmpty() ? "-" : neu);
  auto einer = std::ranges::find(FTitel, text, &TTitel::Text);
  if (einer == FTitel.end())
    einer = FTitel.insert(einer, {.Text = text});
  einer->Laeufer[werte] += laeufer;
}

void TErsetztes::Schreibe(TImportProtokoll &protokoll) const
{
  constexpr int hoechstens = 3;
  for (const TTitel &titel : FTitel) {
    QStringList zeilen;
    for (const auto &[werte, laeufer] : titel.Laeufer.asKeyValueRange())
      if (titel.IstGruppe && laeufer.size() > hoechstens)
        zeilen += werte + ": " + QString::number(laeufer.size());
      else
        for (const QString &einer : laeufer)
          zeilen += werte + ": " + einer;
    if (!zeilen.isEmpty())
      protokoll.Eintraege(titel.Text, zeilen, int(zeilen.size()));
  }
}
