/*
 * Runs a window that shows database tables in one or more grid views and lets the user edit one
 * record at a time. Init builds the views, links and opens the tables and only then clears
 * Creating, which until then keeps the menu and the state handling quiet. Commands from buttons
 * and keys act on the active table; the table answers through the handlers set in ConnectTable,
 * which check, refuse or complete the step. FGeaendert holds whether a change is pending, and
 * menu, tabs, keys and closing all depend on it. PostPressed tells a wanted post from one that
 * merely happens, and WasInsert keeps a series of insertions going.
 */
#include "shell/BaseWorkForm.h"

#include "eventdb/DBTable.h"
#include "eventdb/TolvaWKDaten.h"
#include "foundation/AppCfg.h"
#include "foundation/FormHelpers.h"
#include "foundation/FormIni.h"
#include "foundation/MessageDlg.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/VNGridEdits.h"
#include "platform/windows/Feedback.h"
#include "shell/FensterListe.h"

namespace {
constexpr int IndicatorWidth = 14;

void IgnoreErrors(const std::function<void()> &step)
{
  // Swallows every exception, a TAbort too.
  try {
    step();
  } catch (...) {
  }
}

// Runs the second step in every case.
void RunBoth(const std::function<void()> &step, const std::function<void()> &always)
{
  try {
    step();
  } catch (...) {
    // When this step throws as well, its exception takes the place of the first one.
    always();
    throw;
  }
  always();
}
} // namespace

// Follows the table of a view for the window.
class TBaseWorkForm::TWorkSource : public TTableLink
{
public:
  TWorkSource(TBaseWorkForm &form, TTable &table)
      : FForm(form),
        FTable(&table)
  {
    table.AddLink(this);
  }
  ~TWorkSource() override
  {
    // Null when the table went first; then there is nothing to leave.
    if (FTable)
      FTable->RemoveLink(this);
  }
  void StateChanged() override { FForm.WorkSrcStateChange(*FTable); }
  void UpdateRecord() override { FForm.WorkSrcUpdateData(); }
  void TableGone() override { FTable = nullptr; }

private:
  TBaseWorkForm &FForm;
  TTable *FTable;
};

TBaseWorkForm::TBaseWorkForm(QWidget *owner)
    : TWorkGridForm(owner)
{
}

// Stands here, where TWorkSource is complete, because the unique_ptrs in FSources have to delete
// it.
TBaseWorkForm::~TBaseWorkForm() = default;

// --- creating

void TBaseWorkForm::Init()
{
  const TWaitCursor waiting;
  HideSubMenus();
  try {
    BuildFrame();
    ConnectMenu();
    if (objectName().isEmpty())
      setObjectName(QString(metaObject()->className()).mid(1));
    BuildViews();
    DoBeforeInit();
    // DoBeforeInit may still set the help context. What holds now serves each view that brings
    // none of its own.
    FOrgHelpContext = HelpContext;
    FormIniDateiName = GetIniDateiName();
    // Has to come before ReadSettings, which may change the layout.
    SaveOrgLayout();
    ReadFormPosition(this, FormIniDateiName);
    ReadSettings();
    InitStatusLine();
    MLTranslateForm(this);
    TranslateTexts();
    // Taken after the translation, so it holds the text the user sees.
    FormCaption = windowTitle();
    WorkGridFocusedViewChanged();
    // Settings of the event that cannot be read do not keep the window from opening.
    IgnoreErrors([this] {
      if (Daten())
        Daten()->ReadWKCfg();
    });
    DoBeforeLinkDatabase();
    LinkDatabase();
    OpenDatabase();
    // Not before the tables are open: the state changes they report while opening are no changes
    // by the user.
    Creating = false;
    DoAfterCreate();
  } catch (const TAbort &) {
    throw;
  } catch (const std::exception &e) {
    qWarning("%s: %s", metaObject()->className(), e.what());
    FehlerDlgAbort(MainForm(), "Diese Funktion kann nicht aufgerufen werden, weil die dafuer benoetigten Daten "
                               "nicht vorhanden oder fehlerhaft sind.");
  }
  // The calls during creation returned at once, so the menu gets its first real state here.
  UpdateMenu();
}

void TBaseWorkForm::ConnectMenu()
{
  Connect(miRefresh, &QAbstractButton::clicked, this, &TBaseWorkForm::miRefreshClick);
  Connect(miInsert, &QAbstractButton::clicked, this, &TBaseWorkForm::DoInsert);
  Connect(miDelete, &QAbstractButton::clicked, this, &TBaseWorkForm::DoDelete);
  Connect(miPost, &QAbstractButton::clicked, this, &TBaseWorkForm::miPostClick);
  Connect(miCancel, &QAbstractButton::clicked, this, &TBaseWorkForm::miCancelClick);
  SetDiscardsInput(miCancel);
}

TGridView *TBaseWorkForm::AddView(const TWorkView &view)
{
  TGridView *grid = WorkGrid->AddView(view.Name, view.Caption);
  // FViews, the views of the grid and the tabs keep the same order; ShowTab and
  // WorkGridFocusedViewChanged go from one to the other by index.
  FViews += view;
  grid->AddColumns(view.Columns);
  grid->SetNoDataText(view.NoDataText);
  grid->SetFilterPrefix("Die Tabellenansicht ist gefiltert:");
  grid->SetIndicatorWidth(IndicatorWidth);
  grid->SetAppending(true);
  grid->OnKeyDown = [this](const QKeyEvent &key) { return tvWorkGridDBEditKeyDown(key); };
  Connect(grid, &TGridView::FilterListOpened, this, [this] { PostFormMessage(this, TFormMsg::GridFilter); });
  if (view.Table) {
    // The new view is in the list already and must not count as its own predecessor. A second
    // connection would report each change of the table twice.
    const auto isKnown = [&](const TWorkView &other) { return &other != &FViews.back() && other.Table == view.Table; };
    if (std::ranges::none_of(FViews, isKnown)) // two views may show the same records
      ConnectTable(*view.Table);
    grid->SetTable(view.Table);
  }
  WorkTabs->addTab(WorkGrid->Caption(grid));
  WorkTabs->setVisible(FViews.size() > 1);
  // Tabs and grid are shared by all views, so their signals are connected with the first view
  // alone.
  if (FViews.size() == 1) {
    Connect(WorkTabs, &TVNWorkTab::Changed, this, &TBaseWorkForm::ShowTab);
    Connect(WorkGrid, &TGrid::ActiveViewChanged, this, &TBaseWorkForm::WorkGridFocusedViewChanged);
  }
  return grid;
}

void TBaseWorkForm::ConnectTable(TTable &table)
{
  FSources.push_back(std::make_unique<TWorkSource>(*this, table));
  // Assigned, not added: a handler that the table had before for one of these events is replaced.
  table.BeforeEdit = [this, &table] { WorkDBBeforeEdit(table); };
  table.BeforeInsert = [this, &table] { WorkDBBeforeInsert(table); };
  table.OnNewRecord = [this, &table] { WorkDBNewRecord(table); };
  table.BeforePost = [this, &table] { WorkDBBeforePost(table); };
  table.AfterPost = [this, &table] { WorkDBAfterPost(table); };
  table.AfterCancel = [this, &table] { WorkDBAfterCancel(table); };
  table.BeforeDelete = [this, &table] { WorkDBBeforeDelete(table); };
  table.AfterDelete = [this, &table] { WorkDBAfterDelete(table); };
  const auto handle = [&table](const EDatabaseError &error, TErrorAction &action) {
    HandleDataSetError(table, error, action);
  };
  table.OnEditError = table.OnDeleteError = handle;
  table.OnPostError = [this, handle, &table](const EDatabaseError &error, TErrorAction &action) {
    // The menu is brought up to date even when the handling of the error ends in an exception.
    RunBoth([&] { handle(error, action); }, [this] { UpdateMenu(); });
    if (action == TErrorAction::Abort && table.State() == TTableState::Edit && table.Position() < 0)
      table.Cancel(); // the record is gone; nobody can go on editing it
  };
}

// --- tables

TUrWKDaten *TBaseWorkForm::Daten() const
{
  return WKDaten.get();
}

void TBaseWorkForm::UseTable(TTable &table, const QString &name, bool jeEtappe)
{
  FTables += {&table, name, jeEtappe};
}

void TBaseWorkForm::LinkDatabase()
{
  for (const TUsedTable &used : FTables) {
    // Tables with JeEtappe get strEt appended to their name, the others are the same for all
    // stages.
    used.Table->SetTableName(used.JeEtappe ? used.Name + strEt : used.Name);
    if (Daten())
      Daten()->LinkDB(*used.Table);
  }
}

void TBaseWorkForm::OpenDatabase()
{
  for (const TUsedTable &used : FTables)
    OpenDBTable(*used.Table);
}

void TBaseWorkForm::CloseDatabase()
{
  for (const TUsedTable &used : FTables)
    CloseDBTable(*used.Table);
}

void TBaseWorkForm::DoEtappeChange()
{
  // The tables are closed first, since linking sets their names again.
  CloseDatabase();
  LinkDatabase();
  OpenDatabase();
}

void TBaseWorkForm::UpdateForm()
{
  IgnoreErrors([this] {
    if (Daten())
      Daten()->ReadWKCfg();
  });
  // Guarded one by one, so a table that fails does not keep the others from being refreshed.
  for (const TUsedTable &used : FTables)
    IgnoreErrors([&] { used.Table->Refresh(); });
}

// --- showing and closing

void TBaseWorkForm::showEvent(QShowEvent *event)
{
  TWorkGridForm::showEvent(event);
  // The order matters: a spontaneous event returns before FWasShown is set, so the first real
  // showing still does the work below.
  if (event->spontaneous() || std::exchange(FWasShown, true))
    return;
  RunGuarded([this] {
    RestoreLayout();
    CheckSliderSizes();
    IgnoreErrors([this] { ActiveView()->FocusRow(0); });
    ArrangeControls();
    DoAfterShow();
    FocusGrid();
  });
}

void TBaseWorkForm::AfterVisible()
{
  // DoCloseQuery refuses to close while this is set, so the window cannot go away under
  // DoAfterVisible. RunBoth clears it after an exception too, or the window could never be closed.
  DoingAfterVisible = true;
  RunBoth([this] { DoAfterVisible(); }, [this] { DoingAfterVisible = false; });
}

void TBaseWorkForm::DoCloseQuery(bool &canClose)
{
  Closing = true;
  canClose = !DoingAfterVisible && CheckGeaendert();
  if (canClose)
    return;
  Closing = false;
  FocusForm();
}

void TBaseWorkForm::closeEvent(QCloseEvent *event)
{
  // Once closing was agreed to, a further close event does not ask again.
  if (FCanCloseQuery) {
    // Starts as false, so a query that fails leaves the window open.
    bool canClose = false;
    RunGuarded([&] { DoCloseQuery(canClose); });
    FCanCloseQuery = !canClose;
    if (!canClose) {
      event->ignore();
      return;
    }
  }
  const TWaitCursor waiting;
  IgnoreErrors([this] {
    // The views change HelpContext as they get the focus; the window's own value is put back
    // before anything is saved.
    HelpContext = FOrgHelpContext;
    DoBeforeClose();
    SaveLayout();
    WriteSettings();
    // Uses the name fixed in Init, so the position goes back to where it was read from, whatever
    // the help context has become since.
    WriteFormPosition(this, FormIniDateiName);
    AppCfg->WriteAppCfg();
    CloseDatabase();
  });
  if (IFensterListe *list = FensterListe())
    list->RemoveFensterFromItems(this, false);
  IgnoreErrors([this] { DoDestroy(); });
  event->accept();
}

IFensterListe *TBaseWorkForm::FensterListe() const
{
  // Only a window that belongs directly to the main form is in its list. The others get null,
  // which the callers test for.
  return parentWidget() && parentWidget() == MainForm() ? dynamic_cast<IFensterListe *>(MainForm()) : nullptr;
}

void TBaseWorkForm::UpdateFensterItem()
{
  if (IFensterListe *list = FensterListe())
    list->ChangeFensterItemCaption(this, false, windowTitle());
}

void TBaseWorkForm::changeEvent(QEvent *event)
{
  TWorkGridForm::changeEvent(event);
  if (IFensterListe *list = FensterListe(); list && event->type() == QEvent::WindowStateChange)
    list->ChangeFensterItemStatus(this, false, isMinimized());
}

void TBaseWorkForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::AfterVisible)
    AfterVisible();
  else
    TWorkGridForm::HandleFormMessage(message);
}

// --- the changed state

void TBaseWorkForm::SetGeaendert(bool geaendert)
{
  if (FGeaendert == geaendert)
    return;
  FGeaendert = geaendert;
  // Three states are told apart: no change gives an empty text, a new record "Einfuegen", a
  // changed one "Geaendert".
  const bool inserting = geaendert && ActiveTable() && ActiveTable()->State() == TTableState::Insert;
  WriteGeaendert(!geaendert ? "" : inserting ? "Einfuegen" : "Geaendert");
  miCancel->setToolTip(MLTranslate(inserting ? "Einfuegemodus beenden" : "Alten Inhalt wiederherstellen"));
}

bool TBaseWorkForm::CheckGeaendert()
{
  if (!FGeaendert)
    return true;
  // An earlier press must not count as consent to a later post.
  PostPressed = false;
  TGridColumn *column = ActiveView()->FocusedColumn();
  // Without a focused column the note goes to the first visible one; value(0) gives null when
  // there is none, and then only the sound remains.
  if (!column)
    column = ActiveView()->VisibleColumns().value(0);
  const bool inserting = ActiveTable() && ActiveTable()->State() == TTableState::Insert;
  ActiveView()->ShowFocusedCell();
  if (column)
    ActiveView()->AddNote(column,
                          MLTranslate(inserting ? "Bitte Aenderungen Speichern (Eingabe) oder Neueingabe beenden (Esc)!"
                                                : "Bitte Aenderungen Speichern (Eingabe) oder Zuruecksetzen (Esc)!"));
  FocusGrid();
  Beep(TBeep::Error);
  return false;
}

void TBaseWorkForm::UpdateMenu()
{
  if (Creating)
    return;
  Closing = false;
  // While a change is pending, only saving and taking back are possible; everything here would
  // leave the record or reload it.
  for (QWidget *control : std::initializer_list<QWidget *>{miRefresh, miInsert, miDelete, spWorkLeft, miFormate,
                                                           miAnsicht, miWorkGridColumns, miWorkGridLayout, fld_MT})
    control->setEnabled(!FGeaendert);
  for (QWidget *control : {miPost, miCancel})
    control->setEnabled(FGeaendert);
  fld_GroupBy->setEnabled(HasGroups());
  miSuchen->setEnabled(!FGeaendert && !ActiveView()->GroupColumn());
  UpdateMenuExtra();
  UpdateWorkTabs();
}

void TBaseWorkForm::UpdateWorkTabs()
{
  if (Creating)
    return;
  const int active = static_cast<int>(WorkGrid->Views().indexOf(ActiveView()));
  // The other tabs disappear during a change, so the user cannot leave the view with the open
  // record.
  for (int tab = 0; tab < WorkTabs->count(); ++tab)
    if (const bool visible = !FGeaendert || tab == active; visible != WorkTabs->isTabVisible(tab)) {
      WorkTabs->setTabVisible(tab, visible); // when nothing changes, Qt forgets to lay out what changed before
      WorkTabs->updateGeometry();
    }
}

void TBaseWorkForm::WriteHint(const MLText &text)
{
  stf_Hint->setText(MLTranslate(text));
  stf_Hint->repaint(); // also in the middle of long work
}

void TBaseWorkForm::WriteGeaendert(const MLText &text)
{
  stf_Geaendert->setText(MLTranslate(text));
}

void TBaseWorkForm::FocusGrid()
{
  WorkGrid->setFocus();
}

void TBaseWorkForm::FocusForm()
{
  if (Creating)
    return;
  raise();
  activateWindow();
  FocusGrid();
}

// --- views

void TBaseWorkForm::ShowTab()
{
  // An index outside the list, such as -1 for no tab, falls back to the first view.
  TGridView *view = WorkGrid->Views().value(WorkTabs->currentIndex(), WorkGrid->Views()[0]);
  if (WorkTabsCanChangePage())
    RunGuarded([&] { WorkGrid->SetActiveView(view); });
  // Sets the tab back to the view that is really active, in case the change was refused or failed.
  // Signals are blocked, or this would call ShowTab again.
  const QSignalBlocker following(WorkTabs);
  WorkTabs->setCurrentIndex(static_cast<int>(WorkGrid->Views().indexOf(ActiveView())));
}

void TBaseWorkForm::WorkGridFocusedViewChanged()
{
  // value() gives a default TWorkView when the view is not in the list.
  const TWorkView view = FViews.value(WorkGrid->Views().indexOf(ActiveView()));
  HelpContext = view.HelpContext > 0 ? view.HelpContext : FOrgHelpContext;
  txDeleteConfirm = MLTranslate(view.DeleteConfirm);
  UseAutoIncIdNr = view.UseAutoIncIdNr;
  UpdateMenu();
}

// --- commands

void TBaseWorkForm::DoPost()
{
  if (ActiveTable())
    ActiveTable()->Post();
}

void TBaseWorkForm::DoDelete()
{
  const int row = ActiveView()->FocusedRow();
  if (!ActiveTable() || row < 0)
    return;
  ActiveView()->ShowFocusedCell(); // the user sees what he is asked about
  ActiveTable()->Delete();
  // With five rows and the last one, 4, deleted, four remain and the focus goes to 3. After the
  // only row it is -1.
  ActiveView()->FocusRow(std::min(row, ActiveView()->RowCount() - 1)); // the next one as shown
}

void TBaseWorkForm::DoInsert()
{
  if (ActiveTable())
    ActiveTable()->Append();
}

void TBaseWorkForm::DoCancel()
{
  if (ActiveTable())
    ActiveTable()->Cancel();
}

void TBaseWorkForm::miPostClick()
{
  // Set before the post, because WorkSrcUpdateData asks for it while the post runs.
  PostPressed = true;
  DoPost();
}

void TBaseWorkForm::miCancelClick()
{
  ClearFehler();
  DoCancel();
  UpdateMenu();
}

void TBaseWorkForm::miRefreshClick()
{
  const TWaitCursor waiting;
  CheckSliderSizes();
  UpdateForm();
}

bool TBaseWorkForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  struct TKey {
    int Key;
    Qt::KeyboardModifiers Modifiers;
    TVNMenuItem *Item;
    void (TBaseWorkForm::*Command)();
    bool WhenChanged; // or only when nothing is
    bool Swallowed;   // also when the command is not possible now
  };
  const TKey keys[] = {
      {Qt::Key_Insert, Qt::NoModifier, miInsert, &TBaseWorkForm::DoInsert, false, true},
      {Qt::Key_Return, Qt::NoModifier, miPost, &TBaseWorkForm::miPostClick, true, false},
      {Qt::Key_Enter, Qt::NoModifier, miPost, &TBaseWorkForm::miPostClick, true, false},
      {Qt::Key_Escape, Qt::NoModifier, miCancel, &TBaseWorkForm::miCancelClick, true, false},
      {Qt::Key_Delete, Qt::ControlModifier, miDelete, &TBaseWorkForm::DoDelete, false, false},
      {Qt::Key_F5, Qt::NoModifier, miRefresh, &TBaseWorkForm::miRefreshClick, false, false},
  };
  // The keypad modifier is masked out, since Enter on the number pad carries it and would
  // otherwise match no row.
  for (const TKey &each : keys)
    if (key.key() == each.Key && (key.modifiers() & ~Qt::KeypadModifier) == each.Modifiers) {
      // Depends on the button, so whoever hides or disables an item takes away its key as well.
      const bool possible = !each.Item->isHidden() && each.Item->isEnabled() && FGeaendert == each.WhenChanged;
      if (possible)
        (this->*each.Command)();
      // A key that is not swallowed goes on to the grid: Return without a pending change does so,
      // while Insert stops here even when no insertion is possible.
      return possible || each.Swallowed;
    }
  return false;
}

// --- the life of a record

void TBaseWorkForm::WorkSrcStateChange(TTable &table)
{
  if (Creating)
    return;
  const bool wasGeaendert = FGeaendert;
  SetGeaendert(table.IsEditing());
  if (!FGeaendert)
    ClearFehler();
  // The menu is rebuilt only when the state turned, not at each report of the table.
  if (FGeaendert != wasGeaendert)
    UpdateMenu();
}

// Only what the user asked for is written: he confirms a change, or takes it back.
void TBaseWorkForm::WorkSrcUpdateData()
{
  // The exchange uses up the press, so one click allows one post. Without it, for instance when
  // the table wants to write because the user moves on, CheckGeaendert shows the note and the
  // write is aborted.
  if (!std::exchange(PostPressed, false) && !CheckGeaendert())
    Abort();
}

void TBaseWorkForm::AfterPruefen()
{
  FocusGrid();
}

void TBaseWorkForm::WorkDBBeforePost(TTable &table)
{
  ClearFehler();
  // Kept for WorkDBAfterPost, where the table is no longer in the insert state.
  WasInsert = table.State() == TTableState::Insert;
  CheckEditFelder();
  // The focus returns to the grid even when a check throws.
  RunBoth([this] { EingabePruefen(); }, [this] { AfterPruefen(); });
  AbortOnFehler();
  // Comes after the checks, so a refused record takes no new number.
  if (UseAutoIncIdNr && WasInsert)
    SetNewIdNr(table);
}

void TBaseWorkForm::WorkDBAfterPost(TTable &table)
{
  PostPressed = Closing = false;
  WriteHint({});
  table.Refresh();
  // Append comes back through WorkDBBeforeInsert with WasInsert still set, which lets it pass
  // there. The series goes on until the user cancels.
  if (WasInsert)
    table.Append(); // the next one
  else
    UpdateMenu();
}

void TBaseWorkForm::WorkDBAfterCancel(TTable &)
{
  ClearFehler();
  SetGeaendert(false);
  // Clearing WasInsert ends the series of insertions.
  Closing = PostPressed = WasInsert = false;
  UpdateMenu();
}

void TBaseWorkForm::WorkDBBeforeDelete(TTable &)
{
  ClearFehler();
  // The question comes last, so the user is asked only when the deletion is possible and no change
  // is pending.
  if (miDelete->isHidden() || !miDelete->isEnabled() || !CheckGeaendert() ||
      !FrageDlg(this, windowTitle(), txDeleteConfirm))
    Abort();
  RunBoth([this] { DoBeforeDelete(); }, [this] { AfterPruefen(); });
}

void TBaseWorkForm::WorkDBBeforeInsert(TTable &)
{
  try {
    ClearFehler();
    // In a series the button may still be disabled from the record just posted, so it is asked
    // only for the first insertion.
    if (!WasInsert && (miInsert->isHidden() || !miInsert->isEnabled()))
      Abort();
    if (!CheckGeaendert())
      Abort();
    DoBeforeInsert();
  } catch (...) {
    // A refused insertion also ends the series; the next one needs the button again.
    WasInsert = false;
    throw;
  }
}

void TBaseWorkForm::WorkDBNewRecord(TTable &table)
{
  try {
    DoNewRecord();
  } catch (const EDatabaseError &error) {
    // Takes the half-filled record back before the message appears, so no open insertion stays
    // behind it.
    table.Cancel();
    ShowDatabaseError(error);
    Abort();
  } catch (...) {
    table.Cancel();
    throw;
  }
  // The user starts in the first visible column that can take input.
  for (TGridColumn *column : ActiveView()->VisibleColumns())
    if (!column->HasOption(coNoFocus) && !column->HasOption(coReadOnly)) {
      ActiveView()->FocusColumn(column);
      break;
    }
}

// --- faults

void TBaseWorkForm::AddSpaltenFehler(TGridColumn *column, const MLText &text)
{
  ActiveView()->AddMark(column, MLTranslate(text));
  ++GridFehlerAnz;
  // Keeps the first fault alone; AbortOnFehler puts the focus there.
  if (!FirstFehlerSpalte)
    FirstFehlerSpalte = column;
}

void TBaseWorkForm::CheckSpalteEingabe(TGridColumn *column)
{
  // A column without a field of the table has its value only in the view.
  const QVariant value = column->FieldIndex() >= 0 ? ActiveTable()->Value(column->FieldIndex())
                                                   : ActiveView()->Value(ActiveView()->FocusedRow(), column);
  const bool isTime = column->EditorAs<TVNDXWKZeitEditProperties>();
  // A time is missing from KeineZeit upwards, so 0 counts as entered; any other value is missing
  // when its text is empty.
  if (isTime ? !value.isValid() || value.toInt() >= KeineZeit : value.toString().isEmpty())
    AddSpaltenFehler(column, "Eingabe fehlt");
}

void TBaseWorkForm::ClearFehler()
{
  GridFehlerAnz = 0;
  FirstFehlerSpalte = nullptr;
  // Clears all views, not just the active one, since marks may remain from before a change of tab.
  for (TGridView *view : WorkGrid->Views())
    view->ClearMarks();
  TFeldPruefung::ClearFehler();
}

void TBaseWorkForm::AbortOnFehler()
{
  // Without faults in the grid, the check of the single fields decides.
  if (GridFehlerAnz == 0)
    return TFeldPruefung::AbortOnFehler();
  FocusGrid();
  // Guarded, so that trouble with the focus does not prevent the Abort below, which stops the
  // post.
  RunGuarded([this] { ActiveView()->FocusColumn(FirstFehlerSpalte); });
  ActiveView()->ShowFocusedCell();
  Beep(TBeep::Error);
  Abort();
}
