/*
 * Supplies what the finish lists have in common: the selection of runners, the line of a person
 * and the log paragraphs. ZielAuswahl adapts the general selection of entries, and PersonZeile
 * reads the entry on which TeilnDB stands, so callers have to locate it first.
 */
#include "finish/lists/ZielReportForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNGridEdits.h"
#include "scoring/ChipSatz.h"

TAuswahl ZielAuswahl()
{
  TAuswahl auswahl = TeilnAuswahl();
  auswahl.Columns = {
      {"IdNr", "Eingabereihenfolge", 120},
      {"StartNr", "Startnr", 70, {}, coNone, 1},
      {"ChipNr#", "Chipnr", 75},
      {"Name", "Nachname", 110},
      {"Vorname", "Vorname", 90},
      {"KatNr", "Kategorie", 75},
      {"ClubNr", "Verein", 140},
      {"Start#", "Start", 70, GridWKZeit()},
      {"Ziel#", "Ziel", 70, GridWKZeit()},
      {"NCKen#", "Wert.", 60},
      {"BahnNr#", "Bahn", 90},
      {"TeamIdNr", "Mannschaft", 120},
  };
  // Filter and Accept of the general selection are replaced, not extended, so none of its own
  // conditions remain and members of a team appear one by one.
  auswahl.Filter = "MldKen#=true";
  auswahl.Accept = {};
  auswahl.Texte["NCKen#"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    return TWKZeit(KeineZeit, teiln.Int(Feld::NCKen[daten.Etappe])).RptNCText();
  };
  auswahl.Texte["BahnNr#"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    // The course is worked out from the entry and its class, so the text can differ from what the
    // entry alone holds.
    return BahnBez(GetTeilnBahnNr(teiln, daten.Table("Kat"), daten.Etappe), daten);
  };
  return auswahl;
}

QString BahnBez(const QVariant &bahnNr, TAuswahlDaten &daten)
{
  TTable &bahnen = daten.Table("Bahnen#");
  // A course number that is null or unknown is not an error; the cell then says that the class has
  // no course.
  return bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1})
             ? bahnen.Str("Bez")
             : MLTranslate("- Keine Bahn definiert fuer diese Kategorie -");
}

void TZielReportForm::InitReport()
{
  TTeilnReportForm::InitReport();
  UseTable(ChipDB, Tabelle::Chip);
}

void TZielReportForm::UpdateWKZeitSpalte()
{
  for (TGridColumn *column : tvReportAuswahl->Columns())
    SetWKZeitSpalteFormat(column);
}

void TZielReportForm::DoEtappeChange()
{
  tvReportAuswahl->AllSelected = true; // another stage has other runners
  TTeilnReportForm::DoEtappeChange();
}

TZeile TZielReportForm::PersonZeile()
{
  // Start, finish and time are read from TeilnDB itself, whatever table Quelle returns.
  return Zeile(1)
      .Add(TeilnFelder(Quelle(), FormEtappe))
      .Add(PersonFelder(TeilnDB, FormEtappe))
      .Set(fidStartzeit, UhrzeitText(ZeitOf(Feld::Start)))
      .Set(fidZielzeit, UhrzeitText(ZeitOf(Feld::Ziel)))
      .Set(fidZeit, ZeitOderWertung(ZeitOf(Feld::Zeit), NCKen()));
}

bool TZielReportForm::LocateGelesen(int idNr)
{
  // The read-out is looked up only if the entry exists. On success TeilnDB stands on the entry, so
  // the caller can go on with PersonZeile.
  return TeilnDB.Locate("IdNr", idNr) && IsChipDa(idNr, ChipDB);
}

void TZielReportForm::WriteAbsatz(const QString &text)
{
  WriteLeer();
  ReportWriter.WriteLog(text);
  WriteLeer();
}

void TZielReportForm::WriteUeberschrift(const MLText &text)
{
  ReportWriter.WriteCondFF(4);
  Kopf().Set(fidText, MLTranslate(text)).Write();
  WriteLeer();
}
