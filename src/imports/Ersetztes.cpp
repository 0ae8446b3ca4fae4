#include "imports/Ersetztes.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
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
    {"AKKen#", "AK_notclass"},
    {"IstStartgeld", "Startgeld", true},
    {"Bezahlt", "Bezahlt"},
    {"Name", "Name"},
    {"Vorname", "Vorname"},
    {"Jgg", "Jahrgang"},
    {"StartNr", "Startnummer"},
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

static QString WertText(const TUrWKDaten &daten, const QString &feld, const QVariant &wert)
{
  if (feld == "KatNr") {
    TWKCursor kat(daten, "Kat");
    return GetKatKurzStr(wert, kat);
  }
  if (feld == "ClubNr") {
    TWKCursor clubs(daten, "Club");
    return GetClubStr(wert, clubs, true);
  }
  if (feld == "TeamIdNr") {
    const TWKCursor team(daten, "Team", {{"IdNr", "=", wert}});
    return team.IsEmpty() ? wert.toString() : team.Str("Name"); // it goes with its last member
  }
  if (feld.startsWith("Start") && feld != "StartNr")
    return TWKZeit(wert.toInt(), SSMMSS, WKDaten->GetAktNullzeit(feld.right(1).toInt()), true).RptText();
  if (feld == "IstStartgeld")
    return VarToCurrStrEx(wert, true, false);
  return wert.typeId() == QMetaType::Bool ? VarToBoolX(wert) : wert.toString();
}

TErsetztes::TErsetztes()
{
  for (const auto &[feld, titel, istGruppe] : Spalten)
    FTitel.push_back({MLTranslate("Geaendert") + ": " + MLTranslate(titel), istGruppe, {}});
}

void TErsetztes::Merke(const TUrWKDaten &daten, const TWKCursor &teiln)
{
  for (size_t i = 0; i < std::size(Spalten); ++i)
    for (int etappe = 1; etappe <= (QLatin1StringView(Spalten[i].Feld).endsWith('#') ? WKDaten->IstEtappenAnz : 1);
         ++etappe) {
      const QString feld = QString(Spalten[i].Feld).replace('#', QString::number(etappe));
      const QVariant bisher = teiln.OldValue(feld), neu = teiln.Value(feld);
      if (neu.isNull() && feld.startsWith("ChipNr")) // the error list names who still needs it
        continue;
      if (!bisher.isNull() && bisher != neu && bisher.toString() != Unbekannt)
        Merke(FTitel[i].Text, WertText(daten, feld, bisher), WertText(daten, feld, neu),
              GetLayoutName(teiln, 1).trimmed());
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
      protokoll.Eintraege(titel.Text, zeilen);
  }
}
