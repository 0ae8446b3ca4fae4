/*
 * Keeps pairs of an original control and its substitute for one stage. EingabePruefen goes from
 * strict to mild: missing input, an unknown original or two equal numbers stop the save, a
 * substitute found in the normal net needs a confirmation, and repeated numbers only bring a
 * warning.
 */
#include "courses/windows/ZRBahnPosReservForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/messages/MessageDlg.h"

static const TFormRegistration<TZRBahnPosReservForm> Registration;

void TZRBahnPosReservForm::BuildViews()
{
  setWindowTitle("Ersatzposten");
  resize(760, 420);
  HelpContext = 5110;
  miFormate->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(PosbesDB, Tabelle::PosBes);
  UseTable(WorkDB, Tabelle::PosReserv);
  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Table = &WorkDB,
      .Columns =
          {
              {"IdNr", "Eingabereihenfolge", 130, {}, coNoFocus, 1},
              {"CodeNr", "Original-Codenr", 130, GridInteger(4), coKeep},
              {"ReserveCodeNr", "Ersatz-Codenr", 130, GridInteger(4), coKeep},
          },
      .NoDataText = "Keine Posten gefunden",
      .DeleteConfirm = "Posten wirklich loeschen?",
      .UseAutoIncIdNr = true,
  });
}

void TZRBahnPosReservForm::EingabePruefen()
{
  TGridColumn *original = tvWorkGridDB->Column("CodeNr"), *ersatz = tvWorkGridDB->Column("ReserveCodeNr");
  CheckSpalteEingabe(original);
  CheckSpalteEingabe(ersatz);
  AbortOnFehler();

  OpenDBTable(PosbesDB); // with what another computer has added
  const int codeNr = WorkDB.Int("CodeNr"), reserveCodeNr = WorkDB.Int("ReserveCodeNr");
  // The original is tested first, so a pair such as 31 and 31 is reported as equal only if 31
  // exists.
  if (!PosbesDB.Locate("CodeNr", codeNr))
    AddSpaltenFehler(original, "Code-Nr. unbekannt");
  else if (codeNr == reserveCodeNr)
    AddSpaltenFehler(ersatz, "Die Codenummern muessen unterschiedlich sein.");
  AbortOnFehler();

  // Finding the substitute is the unusual case here; unless the question is confirmed, Abort ends
  // the save.
  if (PosbesDB.Locate("CodeNr", reserveCodeNr) &&
      !FrageNeinDlg(this, windowTitle(),
                    "Ersatzposten sollten nicht im normalen Postennetz definiert sein.\\\\nTrotzdem speichern?"))
    Abort();
  // Each column is tested by itself: 31 with 201 and 202 repeats the original, 31 and 32 both with
  // 201 repeat the substitute.
  if (!IsFieldValueUnique(WorkDB, "CodeNr") || !IsFieldValueUnique(WorkDB, "ReserveCodeNr"))
    MeldungDlg(this, "Warnung",
               "Einige Posten haben mehrere Ersatzposten bzw. der gleiche Ersatzposten wird mehrfach verwendet.");
}
