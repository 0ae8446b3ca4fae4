/*
 * Writes the results of single runners or teams that the user picks, each with the place reached
 * in the whole class and not among those picked.
 */
#include "results/lists/RptErgTeilnehmerForm.h"

#include "eventdb/event/TolvaWKDaten.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgTeilnehmerForm, NachPunkten>("TTolvaRptErgTeilnehmerForm"),
    FormVariant<TRptErgTeilnehmerForm, NachZeit>("TZRRptErgTeilnehmerForm"),
    FormVariant<TRptErgTeilnehmerForm, NachZeit, AlleEtappen>("TZRRptErgTeilnehmerMTForm"),
};

static const TListen Einzeln = {
    {5500031, "Ergebnis - Teilnehmer einzeln", "Ergebnis"},
    {5500032, "Zwischenzeiten - Teilnehmer einzeln", "Zwischenzeiten Ergebnis", elSplits},
};
static const TListen Teams = {
    {5500031, "Ergebnis - Mannschaften einzeln", "Ergebnis", elMitTeams},
    {5500032, "Zwischenzeiten - Mannschaften einzeln", "Zwischenzeiten Ergebnis", elMitTeams | elSplits},
};

void TRptErgTeilnehmerForm::InitReport()
{
  TRptErgBaseForm::InitReport();
  UseErgListen(WKDaten->IsTeamWK() ? Teams : Einzeln);
  TAuswahl auswahl = TeilnAuswahl();
  // Takes the time column out of the selection and empties ZeitSpalte in the same step, so that it
  // does not name a column that is gone.
  auswahl.RemoveColumn(std::exchange(auswahl.ZeitSpalte, {}));
  UseAuswahl(auswahl);
}

void TRptErgTeilnehmerForm::LoadRecord(int idNr)
{
  // Locate has to come first, since NimmtTeil judges the current record. Whoever is unknown, does
  // not take part or has no result gets no line.
  if (TeilnDB.Locate("IdNr", idNr) && NimmtTeil() && WertungOf(idNr).Ergebnis.HatErgebnis())
    LoadTeiln(idNr, KatPlatz(idNr));
}
