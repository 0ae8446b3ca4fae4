/*
 * Maintains the rows of radio controls for a stage. A single row is edited in the grid and checked
 * by EingabePruefen; the buttons create or delete many rows at once through Change, which reloads
 * the view afterwards. The two ways exclude each other: while a row is being changed, the buttons
 * are disabled. Leaving a stage or closing the window first calls SaveEmitZielCodes, which relies
 * on altFormEtappe still naming the stage that was shown.
 */
#include "speaker/windows/ZRSpFunkpostenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"
#include "speaker/FunkpostenAnlage.h"
#include "speaker/lists/FunkpostenSpalten.h"

#include <QKeyEvent>
#include <QLayout>

static const TFormRegistration<TZRSpFunkpostenForm> Registration;
// The entries of fld_OpTyp are added in this order, and btn_CreateopTypClick uses their index to
// get back to the type. The last one, opFinish, is preselected.
static constexpr TOpTyp SpezialTypen[] = {opStart, opClear, opCheck, opFinish};

void TZRSpFunkpostenForm::BuildCommands(TBuild &menu)
{
  menu.Item(VN(miRptUebersicht), "Uebersicht", "Uebersicht Funkposten", "", [this] { OpenReport(6030001); });
}

void TZRSpFunkpostenForm::BuildViews()
{
  setWindowTitle("Funkpostens");
  resize(1000, 520);
  HelpContext = 6030;
  miFormate->hide();
  altFormEtappe = WKDaten->aktEtappe;
  SetFormEtappe(altFormEtappe);
  UseTable(WorkDB, Tabelle::SpKat);
  UseTable(BahnenDB, Tabelle::Bahnen);
  UseTable(PosbesDB, Tabelle::PosBes);
  UseTable(KatDB, "Kat");
  tvWorkGridDB = AddView({.Name = "tvWorkGridDB",
                          .Table = &WorkDB,
                          .Columns = FunkpostenSpalten(),
                          .NoDataText = "Keine Funkposten definiert",
                          .DeleteConfirm = "Funkposten wirklich loeschen?",
                          .UseAutoIncIdNr = true});
  // These columns show texts that are looked up in the classes and courses. The lambda copies
  // spalte, because the loop variable is gone when the grid asks for a text.
  for (const QString &spalte : FunkpostenTexte)
    tvWorkGridDB->Column(spalte)->OnGetText = [this, spalte](const TGridRecord &posten) {
      return FunkpostenText(posten, spalte, KatDB, BahnenDB, FormEtappe);
    };
  tvWorkGridDB->Column("KatNr")->SortPartner = tvWorkGridDB->Column("PNr");

  TBuild top = TBuild(TopPanel).Row();
  TBuild posten = top.Panel("gb_Funkposten", "Funkposten erzeugen/loeschen").Row();
  posten.Add(VN(fld_CodeNr), "Codenummer")->SetMaxLength(4);
  fld_CodeNr->setMaximumWidth(80);
  fld_CodeNr->installEventFilter(this);
  posten.Add(VN(btn_CreateFunkposten), "Erzeugen", "Funkposten mit dieser Codenr erzeugen/korrigieren",
             &TZRSpFunkpostenForm::btn_CreateFunkpostenClick);
  posten.Add(VN(btn_DeleteFunkposten), "LoeschenRem", "Funkposten mit dieser Codenr loeschen",
             &TZRSpFunkpostenForm::btn_DeleteFunkpostenClick);
  TBuild spezial = top.Panel("gb_FunkSpezial", "Spezialfunktionen").Row();
  spezial.Add(VN(fld_OpTyp), "", "Funktion");
  spezial.Add(VN(btn_CreateopTyp), "Erzeugen", "Funkposten mit dieser Funktion erzeugen",
              &TZRSpFunkpostenForm::btn_CreateopTypClick);
  top.Stretch();
  for (const TOpTyp opTyp : SpezialTypen)
    fld_OpTyp->addItem(GetOpTypText(opTyp));
  fld_OpTyp->setCurrentIndex(fld_OpTyp->count() - 1);
  TopPanel->layout()->setContentsMargins(6, 4, 6, 4);
  TopPanel->show();
}

bool TZRSpFunkpostenForm::eventFilter(QObject *watched, QEvent *event)
{
  if (watched == fld_CodeNr && event->type() == QEvent::KeyPress)
    if (const int key = static_cast<QKeyEvent *>(event)->key(); key == Qt::Key_Return || key == Qt::Key_Enter) {
      // click() does nothing on a disabled button, so Enter has no effect while a row is being
      // changed.
      btn_CreateFunkposten->click();
      return true;
    }
  return TBaseWorkForm::eventFilter(watched, event);
}

// --- a row

void TZRSpFunkpostenForm::DoNewRecord()
{
  WKDaten->InitSpKatRec(WorkDB);
  // Set after the defaults, so that the class noted in DoBeforeInsert is the one that stays.
  WorkDB.Set("KatNr", neuKatNr);
}

// The first rows come from the buttons, since a new one belongs to the class of another.
void TZRSpFunkpostenForm::UpdateMenuExtra()
{
  const bool hasPosten = !FGeaendert && WorkDB.Active() && WorkDB.RecordCount() > 0;
  miInsert->setEnabled(hasPosten);
  miDelete->setEnabled(hasPosten);
  for (TVNButton *button : {btn_CreateFunkposten, btn_DeleteFunkposten, btn_CreateopTyp})
    button->setEnabled(!FGeaendert);
}

void TZRSpFunkpostenForm::EingabePruefen()
{
  CheckSpalteEingabe(tvWorkGridDB->Column("PNr"));
  CheckSpalteEingabe(tvWorkGridDB->Column("CodeNr"));
  // PruefeFunkposten looks at the row as a whole and is reached only when both numbers have passed
  // their own check.
  AbortOnFehler();
  if (const TPostenFehler fehler = PruefeFunkposten(WorkDB, FormEtappe); !fehler.Text.isEmpty())
    AddSpaltenFehler(tvWorkGridDB->Column(fehler.Spalte), fehler.Text);
}

// --- all rows of a control

int TZRSpFunkpostenForm::CodeNr(bool withZiel)
{
  // Gives the typed code number, or stops the caller with an error at the field if it is empty or
  // unknown. With withZiel, FunkZiel passes although it need not be in PosbesDB; deleting allows
  // this, creating does not.
  ClearFehler();
  const int codeNr = fld_CodeNr->Value().toInt();
  if (fld_CodeNr->IsNull())
    AddFeldFehler(fld_CodeNr, "Geben Sie eine Codenummer ein!");
  else if (OpenDBTable(PosbesDB); !(withZiel && codeNr == FunkZiel) && !PosbesDB.Locate("CodeNr", codeNr))
    AddFeldFehler(fld_CodeNr, "Code-Nr. unbekannt");
  TFeldPruefung::AbortOnFehler();
  return codeNr;
}

void TZRSpFunkpostenForm::Change(const std::function<void()> &change)
{
  const TWaitCursor waiting;
  // The guard also runs when the change fails with an exception, so the grid shows what is really
  // stored. Being declared after the wait cursor, it runs before that ends.
  const auto showAll = qScopeGuard([this] {
    UpdateForm();
    UpdateMenu();
  });
  RunDBStep(change, WorkDB.TableName());
}

void TZRSpFunkpostenForm::btn_CreateFunkpostenClick()
{
  // Checked before Change, so that a wrong number touches nothing.
  const int codeNr = CodeNr(false);
  Change([&] { ErzeugeFunkposten(codeNr, FormEtappe); });
}

void TZRSpFunkpostenForm::btn_DeleteFunkpostenClick()
{
  const int codeNr = CodeNr(true);
  if (FrageDlg(this, windowTitle(), "Alle Funkposten mit dieser Codenummer werden geloescht."))
    Change([&] { LoescheFunkposten(codeNr, FormEtappe); });
}

void TZRSpFunkpostenForm::btn_CreateopTypClick()
{
  const int index = fld_OpTyp->currentIndex();
  TSpezialposten neu;
  // Without a selection the index is -1, and a finish is created.
  Change([&] { neu = ErzeugeSpezialposten(index < 0 ? opFinish : SpezialTypen[index], FormEtappe); });
  // If the code was free, the new row is complete. Otherwise the user is taken to it, in edit mode
  // and with an error at the code, to enter another one. Locate finds it because Change has
  // already reloaded the table.
  if (neu.IsCodeFrei || !WorkDB.Locate("IdNr", neu.IdNr))
    return;
  Beep();
  tvWorkGridDB->setFocus();
  tvWorkGridDB->FocusColumn("CodeNr");
  WorkDB.Edit();
  AddSpaltenFehler(tvWorkGridDB->Column("CodeNr"), "Code-Nr. schon vorhanden");
}

// --- the settings of the stage follow

void TZRSpFunkpostenForm::SaveEmitZielCodes()
{
  // exchange hands over the stage shown so far and notes the new one in the same step. Changing
  // from 1 to 2 stores the codes of 1; closing after that stores those of 2.
  RunSaving([this] { StoreEmitZielCodes(std::exchange(altFormEtappe, FormEtappe), HelpContext); });
}

void TZRSpFunkpostenForm::DoEtappeChange()
{
  SaveEmitZielCodes();
  TBaseWorkForm::DoEtappeChange();
}

void TZRSpFunkpostenForm::DoBeforeClose()
{
  SaveEmitZielCodes();
  TBaseWorkForm::DoBeforeClose();
}
