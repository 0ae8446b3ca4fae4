/*
 * Builds a window with a grid of clubs and a grid of addresses, and sets the rules for new,
 * changed and deleted records. Both grids share the same hooks, so each hook asks which view is
 * active before it applies a rule for clubs. BuildViews has to come first, because the checks
 * reach the columns through the views it creates.
 */
#include "ClubForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/grid/GridPick.h"

void TClubForm::BuildViews()
{
  setWindowTitle("Vereine");
  HelpContext = 2090;
  // This table has no grid of its own; it serves the check before a club is deleted.
  UseTable(TeilnDB, "Teiln");
  UseTable(AdressDB, "Adress");
  UseTable(WorkDB, "Club");

  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Caption = "Vereine",
      .Table = &WorkDB,
      .Columns =
          {
              // field        caption          width  cell                                     options   sorted
              {"ClubNr", "Nr", 60, GridInteger(1, 999999), coKeep},
              {"Ort", "", 180, {}, coKeep, 1},
              {"Abk", "", 80, {}, coNone, 2},
              {"Nat", "", 50, {}, coFilter},
              {"ClubOrt", "Club_Location", 120, {}, coHidden},
              {"AdressIdNr1", "Club_Address1", 160, GridLookup(&AdressDB, "IdNr", "Name")},
          },
      .NoDataText = "Keine Vereine gefunden",
      .DeleteConfirm = "Verein wirklich loeschen?",
  });
  tvWorkGridDB->Column("Ort")->SortPartner = tvWorkGridDB->Column("Abk");
  AddGroup("- keine -", nullptr);
  AddGroup("Nat", tvWorkGridDB->Column("Nat"));

  tvAdressDB = AddView({
      .Name = "tvAdressDB",
      .Caption = "Adressen",
      .Table = &AdressDB,
      .Columns = {{"Name", "Nachname", 140, {}, coKeep, 1}, {"Vorname", "", 110}, {"EMail", "", 200}, {"Tel", "", 110}},
      .NoDataText = "Keine Adressen gefunden",
      .UseAutoIncIdNr = true,
  });
}

void TClubForm::DoNewRecord()
{
  WKDaten->InitRec(*ActiveTable());
  // A club needs a number from here, whereas the address view has its own numbering switched on by
  // UseAutoIncIdNr.
  if (ActiveView() == tvWorkGridDB)
    WorkDB.Set("ClubNr", GetNextClubNr(WorkDB));
}

void TClubForm::EingabePruefen()
{
  if (ActiveView() == tvWorkGridDB)
    PruefeClub();
  else
    CheckSpalteEingabe(tvAdressDB->Column("Name"));
}

void TClubForm::PruefeClub()
{
  CheckSpalteEingabe(tvWorkGridDB->Column("ClubNr"));
  CheckSpalteEingabe(tvWorkGridDB->Column("Ort"));
  // Stops when the number or the place has failed, so that the comparison with other records works
  // on usable values.
  AbortOnFehler();
  if (!IsFieldValueUnique(WorkDB, "ClubNr"))
    AddSpaltenFehler(tvWorkGridDB->Column("ClubNr"), "Club-Nr. schon vorhanden");
  if (!IsClubFieldUnique(WorkDB, WorkDB.Str("Ort"), WorkDB.Str("Abk")))
    AddSpaltenFehler(tvWorkGridDB->Column("Ort"), "Verein schon vorhanden");
}

// Runners refer to their club by ClubNr, so deleting a club still in use would leave them with a
// number that leads nowhere. Addresses are not checked here.
void TClubForm::DoBeforeDelete()
{
  if (ActiveView() == tvWorkGridDB && TeilnDB.Locate("ClubNr", WorkDB.Int("ClubNr")))
    FehlerDlgAbort(this, "Verein wird noch verwendet");
}
