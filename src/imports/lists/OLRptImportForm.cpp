/*
 * One form class serves seven imports, told apart only by their report id. The id is looked up
 * twice in the same table: InitReport takes caption, help context and the exclusive flag from the
 * row, and CreateImport later calls the row's function to make the import. A second table pairs
 * each id with a form name, so a new import needs a row in both.
 */
#include "imports/lists/OLRptImportForm.h"

#include "imports/ChipNrImport.h"
#include "imports/ClubImport.h"
#include "imports/KatImport.h"
#include "imports/PirilaeImport.h"
#include "imports/RanglisteImport.h"
#include "imports/TeilnehmerImport.h"

namespace {

template <class T>
std::unique_ptr<TImport> Neu(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
{
  return std::make_unique<T>(daten, wahl, protokoll);
}

struct TImportListe {
  int ReportId;
  MLText Caption;
  int HelpContext;
  // The instances of Neu<T> share this signature, so a plain pointer can hold each of them; the
  // step from T to TImport happens inside Neu.
  std::unique_ptr<TImport> (*Neu)(const TUrWKDaten &, const TImportHandler &, TImportProtokoll &);
  bool NeedsExclusive = true;
};

const TImportListe ImportListen[] = {
    {2010015, "Meldungen importieren", 2140, Neu<TMeldungenImport>},
    {2060001, "Rangliste importieren", 2160, Neu<TRanglisteImport>},
    {2180001, "Meldungen importieren - Finnland (Pirilae)", 2180, Neu<TPirilaeImport>},
    {2220001, "Chipnummern importieren", 2220, Neu<TChipNrImport>, false}, // they come in while cards are read
    {7020001, "Kategorien importieren", 7020, Neu<TKatImport>},
    {7030001, "Vereine importieren", 7030, Neu<TClubImport>},
    {7040001, "Teilnehmer importieren", 7040, Neu<TTeilnehmerImport>},
};

const TImportListe &ListeOf(int reportId)
{
  // Expects an id that has a row, as each id in Variants does.
  return *std::ranges::find(ImportListen, reportId, &TImportListe::ReportId);
}

const TFormVariant Variants[] = {
    FormVariant<TOLRptImportForm, 2010015>("TZRRptMldImportForm"),
    FormVariant<TOLRptImportForm, 2060001>("TZRRptMldImportRanglisteForm"),
    FormVariant<TOLRptImportForm, 2180001>("TZRRptMldImportFinForm"),
    FormVariant<TOLRptImportForm, 2220001>("TZRRptMldImportChipnrForm"),
    FormVariant<TOLRptImportForm, 7020001>("TZRRptImportKategorienForm"),
    FormVariant<TOLRptImportForm, 7030001>("TZRRptImportClubsForm"),
    FormVariant<TOLRptImportForm, 7040001>("TZRRptImportTeilnehmerForm"),
};

} // namespace

void TOLRptImportForm::InitReport()
{
  const TImportListe &liste = ListeOf(FReportId);
  UseImport(liste.ReportId, liste.Caption, liste.HelpContext);
  // UseImport does not take this flag, so it is set beside it; only row 2220001 turns it off.
  NeedsExclusive = liste.NeedsExclusive;
}

std::unique_ptr<TImport> TOLRptImportForm::CreateImport(TImportProtokoll &protokoll)
{
  return ListeOf(FReportId).Neu(*Daten(), *ImportHandler, protokoll);
}
