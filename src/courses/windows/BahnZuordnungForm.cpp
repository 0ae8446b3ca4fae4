#include "courses/windows/BahnZuordnungForm.h"

#include "courses/Bahnen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/grid/GridPick.h"

#include <QLayout>

// --- the window

void TBahnZuordnungForm::BuildCommands(TBuild &menu)
{
  miInsert->hide();
  miDelete->hide();
  menu.Item(VN(miAutoAssign), "Bahn zuordnen", BahnZuordnung().Caption, "", [this] { StartAssign(BahnZuordnung()); });
}

TGridColumnDef TBahnZuordnungForm::BahnSpalte()
{
  const TGridColumns liste{{"BahnNr", "Nr", 45}, {"Bez", "Bahn", 170, {}, coNone, 1}};
  return {"BahnNr#", "Bahn", 170, GridLookup(&BahnenDB, "BahnNr", "Bez", liste), coKeep};
}

void TBahnZuordnungForm::BuildZuordnung(const QString &tableName, const TGridColumns &columns, const MLText &noDataText)
{
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(BahnenDB, Tabelle::Bahnen);
  UseTable(ChipDB, Tabelle::Chip);
  UseTable(RefWorkDB, tableName);
  UseTable(WorkDB, tableName);
  tvWorkGridDB = AddView({.Name = "tvWorkGridDB", .Table = &WorkDB, .Columns = columns, .NoDataText = noDataText});
  tvWorkGridDB->SetAppending(false);
  WorkDB.OnPostError = [this, showError = WorkDB.OnPostError](const EDatabaseError &error, TErrorAction &action) {
    showError(error, action);
    if (AutoAssigning() && action != TErrorAction::Retry)
      FehlerDlg(this, "Die Zuordnung wurde in keine der markierten Zeilen kopiert.");
  };
  BuildHelpPanel();
}

void TBahnZuordnungForm::BuildHelpPanel()
{
  TBuild row = TBuild(BottomPanel).Panel(VN(gb_AutoAssign), BahnZuordnung().Caption).Row();
  TBuild lines = row.Column();
  lines.Add(VN(lbl_Markieren));
  lines.Add(VN(lbl_AutoAssign));
  lines.Add<TVNLabel>("lbl_Speichern", "- Speichern Sie die Aenderung");
  lines.Add<TVNLabel>("lbl_Hilfe", "Weitere Informationen zu dieser Funktion finden Sie in der Kontext-Hilfe.");
  row.Stretch();
  row.Add(VN(btn_AutoAssignOK), "Fertig!", "", [this] { btn_AutoAssignOKClick(); });
  BottomPanel->layout()->setContentsMargins(6, 6, 6, 6);
}

void TBahnZuordnungForm::OpenDatabase()
{
  BahnenDB.SetFilter("TbNr=1");
  BahnenDB.SetFiltered(true);
  WorkDB.SetFiltered(true);
  TBaseWorkForm::OpenDatabase();
  UpdateWKZeitSpalte();
}

void TBahnZuordnungForm::UpdateMenuExtra()
{
  miAutoAssign->setEnabled(!AutoAssigning() && !FGeaendert);
  btn_AutoAssignOK->setEnabled(AutoAssigning() && !FGeaendert);
}

void TBahnZuordnungForm::WarnWhenChipsDa()
{
  if (ChipDB.RecordCount() > 0)
    MeldungDlg(this, "Warnung", ChipsEingelesenText());
}

// --- one value for many rows

void TBahnZuordnungForm::StartAssign(const TZuordnung &zuordnung)
{
  gb_AutoAssign->SetCaption(MLTranslate(zuordnung.Caption));
  lbl_Markieren->setText(MLTranslate(zuordnung.Markieren));
  lbl_AutoAssign->setText(MLTranslate(zuordnung.Waehlen));
  BottomPanel->show();

  AutoSpalten = zuordnung.Spalten;
  tvWorkGridDB->CancelCell();
  tvWorkGridDB->FocusColumn(AutoSpalten.first());
  for (TGridColumn *column : tvWorkGridDB->Columns())
    if (!column->HasOption(coReadOnly) && !AutoSpalten.contains(column->Name())) {
      column->SetOption(coNoFocus, true);
      FGesperrt += column;
    }
  tvWorkGridDB->SetMultiSelect(true);
  tvWorkGridDB->SelectNone(); // the row that happens to have the focus is not meant
  UpdateMenu();
  FocusGrid();
}

void TBahnZuordnungForm::btn_AutoAssignOKClick()
{
  AutoSpalten.clear();
  for (TGridColumn *column : std::exchange(FGesperrt, {}))
    column->SetOption(coNoFocus, false);
  tvWorkGridDB->SetMultiSelect(false);
  FocusGrid();
  BottomPanel->hide();
  UpdateMenu();
}

void TBahnZuordnungForm::WriteWithPost()
{
  if (!AutoAssigning())
    return;
  const QString key = WorkDB.FieldDef(0).Name;
  QVariantList marked; // first, since rows may move when their records change
  for (const int row : tvWorkGridDB->SelectedRows())
    marked += tvWorkGridDB->Value(row, key);
  const auto endEdit = qScopeGuard([this] { RefWorkDB.Cancel(); });
  for (const QVariant &nr : std::as_const(marked))
    if (nr != WorkDB.Value(key) && RefWorkDB.Locate(key, nr)) {
      RefWorkDB.Edit();
      for (const QString &spalte : std::as_const(AutoSpalten)) {
        const QString field = tvWorkGridDB->Column(spalte)->Field();
        if (const QVariant wert = WorkDB.Value(field); wert != KeineZeit) // a limit that is not set is none to copy
          RefWorkDB.Set(field, wert);
      }
      RefWorkDB.Post();
    }
}

void TBahnZuordnungForm::WorkDBAfterPost(TTable &table)
{
  TBaseWorkForm::WorkDBAfterPost(table);
  if (AutoAssigning()) // the next round begins as the first one did
    tvWorkGridDB->SelectNone();
}
