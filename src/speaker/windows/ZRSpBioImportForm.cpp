/*
 * Connects the import of biographies to the import framework: the dialog collects what happens to
 * existing ones and by which field entries are identified, and the list form creates the
 * TBiografieImport that carries it out.
 */
#include "speaker/windows/ZRSpBioImportForm.h"

#include "speaker/BiografieImport.h"

// Both forms are registered while these static objects are constructed, so no explicit call is
// needed.
static const TFormRegistration<TZRSpBioImportForm> DialogRegistration;
static const TFormRegistration<TZRRptSpBioImportForm> ListRegistration;

void TZRSpBioImportForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Biografien importieren");
  HelpContext = 6090;
  Wahl(page, "gb_Teiln", "Biografien", "Action",
       {{"rb_TeilnAddUpdate", "Hinzufuegen und aendern", "3"}, {"rb_TeilnNeu", "Loeschen und neu erzeugen", "0"}}, "3");
  Wahl(page, "gb_TeilnIdent", "Teilnehmer identifizieren mit", "IdentField",
       {{"rb_IdentDBIdNr", "Datenbank Id", "DBIdNr"},
        {"rb_IdentName", "Name", "Name"},
        {"rb_IdentStartNr", "Startnummer", "StartNr"},
        {"rb_IdentChipNr", "Chip", "ChipNr"}},
       "StartNr");
}

QString TZRSpBioImportForm::CSVId() const
{
  return BiografieCSVId;
}

std::unique_ptr<TImport> TZRRptSpBioImportForm::CreateImport(TImportProtokoll &protokoll)
{
  CheckBiografien(); // who was entered since has no note yet
  return std::make_unique<TBiografieImport>(*Daten(), *ImportHandler, protokoll);
}
