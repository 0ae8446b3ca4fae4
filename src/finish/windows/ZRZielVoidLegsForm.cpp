/*
 * Edits the legs between two controls whose time is voided, for all classes or for up to five, and
 * has the run times recalculated. Legs are entered row by row in the grid, where EingabePruefen
 * checks them, or created and removed for a whole control number through ChangeLegs. The run times
 * do not follow each edit: they are recalculated on the menu command, on a change of stage and on
 * closing.
 */
#include "finish/windows/ZRZielVoidLegsForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/Teilstrecken.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/grid/GridPick.h"
#include "platform/windows/Feedback.h"
#include "scoring/VoidedLegs.h"

#include <QLayout>

static const TFormRegistration<TZRZielVoidLegsForm> Registration;

void TZRZielVoidLegsForm::BuildCommands(TBuild &menu)
{
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht Annullierte Teilstrecken", "",
            [this] { OpenReport(5120001); });
  menu.Item(VN(miCheckZeiten), "Laufzeiten", "Laufzeiten neu berechnen", "",
            [this] { WKDaten->CheckEtappeStempelZeiten(FormEtappe); });
}

void TZRZielVoidLegsForm::BuildViews()
{
  setWindowTitle("Teilstrecken annullieren");
  resize(1000, 460);
  HelpContext = 5120;
  miFormate->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  EtappeDerZeiten = FormEtappe;
  UseTable(PosbesDB, Tabelle::PosBes);
  UseTable(KatDB, "Kat");
  UseTable(WorkDB, Tabelle::VoidLeg);
  TGridColumns columns{
      {"IdNr", "Eingabereihenfolge", 120, {}, coNoFocus, 1},
      {"CodeNr1", "Posten 1", 70, GridInteger(4), coKeep},
      {"CodeNr2", "Posten 2", 70, GridInteger(4), coKeep},
      {"VoidedLimit", "Zeitlimit [MMM:SS]", 120, GridWKZeit(MMMSS)},
      {"AllVoided", "Alle Kategorien", 100, GridCheck()},
  };
  const TGridColumns liste{{"KatNr", "Nr", 45}, {"KatKurz", "Kategorie", 100, {}, coNone, 1}};
  const MLText kategorien[] = {"Kategorie 1", "Kategorie 2", "Kategorie 3", "Kategorie 4", "Kategorie 5"};
  // Builds the columns KatNr1 to KatNr5. PackKategorien walks the same five fields, so both loops
  // have to change together.
  for (int i = 0; i < 5; ++i)
    columns += TGridColumnDef{"KatNr" + QString::number(i + 1), kategorien[i], 85,
                              GridLookup(&KatDB, "KatNr", "KatKurz", liste)};
  tvWorkGridDB = AddView({.Name = "tvWorkGridDB",
                          .Table = &WorkDB,
                          .Columns = columns,
                          .NoDataText = "Keine annullierten Teilstrecken definiert",
                          .DeleteConfirm = "Diese Teilstrecke wirklich loeschen?",
                          .UseAutoIncIdNr = true});

  TBuild row = TBuild(TopPanel).Panel("gb_VoidedLegs", "Teilstrecken erzeugen/loeschen").Row();
  row.Add(VN(fld_CodeNr), "Codenummer")->setMaximumWidth(80);
  row.Add(VN(btn_CreateVoidedLegs), "Erzeugen", "Teilstrecken mit dieser Codenr erzeugen/korrigieren",
          [this] { ChangeLegs(ErzeugeTeilstrecken); });
  row.Add(VN(btn_DeleteVoidedLegs), "LoeschenRem", "Teilstrecken mit dieser Codenr loeschen", [this] {
    // Called only for its check: a wrong number ends the command before the question appears.
    // ChangeLegs reads the number again.
    CodeNr(); // is it right?
    if (FrageDlg(this, windowTitle(), "Alle Teilstrecken mit dieser Codenummer werden geloescht."))
      ChangeLegs(LoescheTeilstrecken);
  });
  row.Stretch();
  TopPanel->layout()->setContentsMargins(6, 4, 6, 4);
  TopPanel->show();
}

void TZRZielVoidLegsForm::DoNewRecord()
{
  WKDaten->InitVoidLegRec(WorkDB);
}

// The first legs come from the button.
void TZRZielVoidLegsForm::UpdateMenuExtra()
{
  const bool hasLegs = !FGeaendert && WorkDB.Active() && WorkDB.RecordCount() > 0;
  miInsert->setEnabled(hasLegs);
  miDelete->setEnabled(hasLegs);
  btn_CreateVoidedLegs->setEnabled(!FGeaendert);
  btn_DeleteVoidedLegs->setEnabled(!FGeaendert);
}

// --- a leg

void TZRZielVoidLegsForm::EingabePruefen()
{
  // The checks run in stages, and each AbortOnFehler stops if errors have been collected. Two
  // empty numbers are thus reported together, and the lookups below work only with numbers that
  // were entered.
  TGridColumn *von = tvWorkGridDB->Column("CodeNr1"), *nach = tvWorkGridDB->Column("CodeNr2");
  CheckSpalteEingabe(von);
  CheckSpalteEingabe(nach);
  AbortOnFehler();
  OpenDBTable(PosbesDB); // with what another computer has added
  const int codeNr1 = WorkDB.Int("CodeNr1"), codeNr2 = WorkDB.Int("CodeNr2");
  // Start and finish are not looked up in the control table. The start is accepted only as the
  // first point of a leg and the finish only as the second.
  if (codeNr1 != VoidedStart && !PosbesDB.Locate("CodeNr", codeNr1))
    AddSpaltenFehler(von, "Code-Nr. unbekannt");
  if (codeNr2 != VoidedZiel && !PosbesDB.Locate("CodeNr", codeNr2))
    AddSpaltenFehler(nach, "Code-Nr. unbekannt");
  AbortOnFehler();
  if (codeNr1 == codeNr2)
    AddSpaltenFehler(nach, "Es muessen zwei unterschiedliche Posten sein.");
  AbortOnFehler();
  // Comes before the check of KatNr1: if only KatNr3 was filled, its class moves to KatNr1 and the
  // leg is accepted. After packing, an empty KatNr1 means that no class was given.
  PackKategorien();
  if (!WorkDB.Bool("AllVoided"))
    CheckSpalteEingabe(tvWorkGridDB->Column("KatNr1"));
}

// The first empty one ends the list.
void TZRZielVoidLegsForm::PackKategorien()
{
  // Reads all five before writing any. The classes 4, empty, 9, empty, empty become 4, 9 and three
  // empty fields, because value() beyond the end yields an invalid QVariant. With AllVoided set
  // the list stays empty and all five are cleared.
  QVariantList kategorien;
  for (int i = 1; i <= 5; ++i)
    if (const QVariant katNr = WorkDB.Value("KatNr" + QString::number(i)); !katNr.isNull() && !WorkDB.Bool("AllVoided"))
      kategorien += katNr;
  for (int i = 1; i <= 5; ++i)
    WorkDB.Set("KatNr" + QString::number(i), kategorien.value(i - 1));
}

// --- all legs of a control

int TZRZielVoidLegsForm::CodeNr()
{
  ClearFehler();
  if (fld_CodeNr->IsNull())
    AddFeldFehler(fld_CodeNr, "Geben Sie eine Codenummer ein!");
  else if (OpenDBTable(PosbesDB); !PosbesDB.Locate("CodeNr", fld_CodeNr->Value()))
    AddFeldFehler(fld_CodeNr, "Code-Nr. unbekannt");
  TFeldPruefung::AbortOnFehler();
  return fld_CodeNr->Value().toInt();
}

void TZRZielVoidLegsForm::ChangeLegs(void (*change)(int codeNr, int etappe))
{
  // Stands before the guard, so a wrong number leaves without reloading the grid. Once the change
  // has begun, the grid is reloaded even if it fails.
  const int codeNr = CodeNr();
  const TWaitCursor waiting;
  const auto showAll = qScopeGuard([this] {
    UpdateForm();
    UpdateMenu();
  });
  RunDBStep([&] { change(codeNr, FormEtappe); }, WorkDB.TableName());
}

// --- the run times follow

void TZRZielVoidLegsForm::DoEtappeChange()
{
  // FormEtappe may already hold the new stage here, so the stage left behind is taken from
  // EtappeDerZeiten.
  WKDaten->CheckEtappeStempelZeiten(EtappeDerZeiten);
  EtappeDerZeiten = FormEtappe;
  TBaseWorkForm::DoEtappeChange();
}

void TZRZielVoidLegsForm::DoBeforeClose()
{
  // Covers the edits made since the last change of stage, whose run times would otherwise stay as
  // they were.
  WKDaten->CheckEtappeStempelZeiten(FormEtappe);
  TBaseWorkForm::DoBeforeClose();
}
