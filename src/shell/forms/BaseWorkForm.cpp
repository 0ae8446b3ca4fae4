#include "shell/forms/BaseWorkForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/TableErrorText.h"
#include "foundation/controls/InputControl.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNInput.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "platform/grid/GridCellEdit.h"
#include "platform/grid/GridPick.h"
#include "platform/windows/Feedback.h"

#include <QShortcut>

namespace {
constexpr int IndicatorWidth = 14;

// Runs the second step in every case.
void RunBoth(const std::function<void()> &step, const std::function<void()> &always)
{
  try {
    step();
  } catch (...) {
    always();
    throw;
  }
  always();
}

QVariantList StoredValues(const TTable &table)
{
  QVariantList values;
  for (int field = 0; field < table.FieldCount(); ++field)
    values += table.OldValue(field);
  return values;
}

QWidget *FirstControl(QWidget *part)
{
  for (QWidget *control : part->findChildren<QWidget *>())
    if (control->isVisible() && control->isEnabled() && (control->focusPolicy() & Qt::TabFocus))
      return control;
  return part; // a closed slider opens by a key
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
    if (FTable)
      FTable->RemoveLink(this);
  }
  void StateChanged() override { FForm.WorkSrcStateChange(*FTable); }
  void LeaveRecord() override { FForm.WorkSrcUpdateData(); }
  void TableGone() override { FTable = nullptr; }

private:
  TBaseWorkForm &FForm;
  TTable *FTable;
};

// A click on what is grey while the record is changed. Buttons would keep it to themselves.
class TBaseWorkForm::TGreyClicks : public QObject
{
public:
  explicit TGreyClicks(TBaseWorkForm &form)
      : QObject(&form),
        FForm(form)
  {
    qApp->installEventFilter(this);
  }

private:
  bool eventFilter(QObject *watched, QEvent *event) override
  {
    const auto *widget = event->type() == QEvent::MouseButtonPress ? qobject_cast<QWidget *>(watched) : nullptr;
    return widget && !widget->isEnabled() && FForm.isAncestorOf(widget) && !RunGuarded([this] { FForm.WillWeiter(); });
  }

  TBaseWorkForm &FForm;
};

TBaseWorkForm::TBaseWorkForm(QWidget *owner)
    : TWorkGridForm(owner)
{
}

TBaseWorkForm::~TBaseWorkForm() = default;

// --- creating

void TBaseWorkForm::Init()
{
  RunCreation([this] {
    BuildFrame();
    ConnectMenu();
    BuildViews();
    DoBeforeInit();
    FOrgHelpContext = HelpContext;
    FormIniDateiName = GetIniDateiName();
    SaveOrgLayout();
    ReadSettings();
    InitStatusLine();
    TranslateWindow();
    ReadFormPosition(this, FormIniDateiName); // as large as its texts need it
    FormCaption = windowTitle();
    WorkGridFocusedViewChanged();
    RereadWKCfg();
    Links.Show();
    DoBeforeLinkDatabase();
    LinkDatabase();
    OpenDatabase();
    Creating = false;
    DoAfterCreate();
    for (const TGridView *view : WorkGrid->Views())
      view->CheckFields();
  });
  UpdateMenu();
}

void TBaseWorkForm::LinkDatabase()
{
  TWindowForm::LinkDatabase();
  for (TGridView *view : WorkGrid->Views())
    LinkEtappenSpalten(*view, FormEtappe);
}

void TBaseWorkForm::ConnectMenu()
{
  Connect(miRefresh, &QAbstractButton::clicked, this, &TBaseWorkForm::miRefreshClick);
  Connect(miInsert, &QAbstractButton::clicked, this, &TBaseWorkForm::DoInsert);
  Connect(miDelete, &QAbstractButton::clicked, this, &TBaseWorkForm::DoDelete);
  Connect(miPost, &QAbstractButton::clicked, this, &TBaseWorkForm::miPostClick);
  Connect(miCancel, &QAbstractButton::clicked, this, &TBaseWorkForm::miCancelClick);
  SetDiscardsInput(miCancel);
  new TGreyClicks(*this);
  Connect(new QShortcut(Qt::CTRL | Qt::Key_Tab, this), &QShortcut::activated, this, [this] { StepTab(1); });
  Connect(new QShortcut(Qt::CTRL | Qt::SHIFT | Qt::Key_Tab, this), &QShortcut::activated, this,
          [this] { StepTab(-1); });
  Connect(new QShortcut(Qt::Key_F6, this), &QShortcut::activated, this, [this] { FocusNextPart(); });
}

TGridView *TBaseWorkForm::AddView(const TWorkView &view)
{
  TGridView *grid = WorkGrid->AddView(view.Name, view.Caption);
  FViews += view;
  grid->AddColumns(view.Columns);
  grid->SetNoDataText(view.NoDataText);
  grid->SetFilterPrefix("Die Tabellenansicht ist gefiltert:");
  grid->SetIndicatorWidth(IndicatorWidth);
  grid->SetAppending(true);
  grid->OnKeyDown = [this](const QKeyEvent &key) { return GiltAnderemSatz(key) || tvWorkGridDBEditKeyDown(key); };
  const auto comeBack = [this] { FWillWeiter = false; };
  Connect(grid, &TGridView::EditChanged, this, comeBack);
  Connect(grid, &TGridView::FocusedColumnChanged, this, comeBack);
  Connect(grid, &TGridView::ValueChanged, this, [this] { GridFehlerAnz = 0; }); // it is to be checked anew
  Connect(grid, &TGridView::FilterListOpened, this, [this] { PostFormMessage(this, TFormMsg::GridFilter); });
  if (view.Table) {
    const auto isKnown = [&](const TWorkView &other) { return &other != &FViews.back() && other.Table == view.Table; };
    if (std::ranges::none_of(FViews, isKnown)) // two views may show the same records
      ConnectTable(*view.Table);
    grid->SetTable(view.Table);
  }
  WorkTabs->addTab(WorkGrid->Caption(grid));
  WorkTabs->setVisible(FViews.size() > 1);
  if (FViews.size() == 1) {
    Connect(WorkTabs, &TVNWorkTab::Changed, this, &TBaseWorkForm::ShowTab);
    Connect(WorkGrid, &TGrid::ActiveViewChanged, this, &TBaseWorkForm::WorkGridFocusedViewChanged);
  }
  return grid;
}

void TBaseWorkForm::ConnectTable(TTable &table)
{
  FSources.push_back(std::make_unique<TWorkSource>(*this, table));
  table.BeforeEdit = [this, &table] { WorkDBBeforeEdit(table); };
  table.BeforeInsert = [this, &table] { WorkDBBeforeInsert(table); };
  table.OnNewRecord = [this, &table] { WorkDBNewRecord(table); };
  table.BeforePost = [this, &table] { WorkDBBeforePost(table); };
  table.WithPost = [this] {
    PruefeNullzeit();
    PruefeDaneben();
    WriteWithPost();
    AbortOnFehler();
    PruefeGewaehltes();
  };
  table.WithDelete = [this] { WriteWithDelete(); };
  table.AfterPost = [this, &table] { WorkDBAfterPost(table); };
  table.AfterCancel = [this, &table] { WorkDBAfterCancel(table); };
  table.BeforeDelete = [this, &table] { WorkDBBeforeDelete(table); };
  table.AfterDelete = [this, &table] { WorkDBAfterDelete(table); };
  const auto handle = [&table](const EDatabaseError &error, TErrorAction &action) {
    HandleDataSetError(table, error, action);
  };
  table.OnEditError = handle;
  table.OnDeleteError = [this, handle, &table](const EDatabaseError &error, TErrorAction &action) {
    handle(error, action);
    if (action == TErrorAction::Retry) // it is another record than the one that he has agreed to delete
      AskForDeleting(table);
  };
  table.OnPostError = [this, handle, &table](const EDatabaseError &error, TErrorAction &action) {
    RunBoth([&] { handle(error, action); }, [this] { UpdateMenu(); });
    if (action == TErrorAction::Abort && table.State() == TTableState::Edit && table.Position() < 0)
      table.Cancel(); // the record is gone; nobody can go on editing it
    if (action == TErrorAction::Retry)
      CheckFremdeAenderung(table);
  };
}

void TBaseWorkForm::UpdateForm()
{
  RereadWKCfg();
  Links.Show(true);
  FinishEtappe();
  FormTables.Refresh();
  UpdateWKZeitSpalte(); // the zero time may be another one
}

// --- showing and closing

void TBaseWorkForm::RestoreLayout()
{
  TWorkGridForm::RestoreLayout();
  if (!FGeaendert)
    ActiveView()->FocusRow(0);
}

void TBaseWorkForm::DoCloseQuery(bool &canClose)
{
  Closing = true;
  canClose = !DoingAfterVisible && CheckGeaendert();
  if (canClose) {
    HelpContext = FOrgHelpContext;
    return;
  }
  Closing = false;
  FocusForm();
}

// --- the changed state

void TBaseWorkForm::SetGeaendert(bool geaendert)
{
  if (FGeaendert == geaendert)
    return;
  FGeaendert = geaendert;
  const bool inserting = geaendert && ActiveTable() && ActiveTable()->State() == TTableState::Insert;
  WriteGeaendert(!geaendert ? "" : inserting ? "Einfuegen" : "Geaendert");
  miCancel->setToolTip(MLTranslate(inserting ? "Einfuegemodus beenden" : "Alten Inhalt wiederherstellen"));
}

bool TBaseWorkForm::CheckGeaendert()
{
  if (!FGeaendert)
    return true;
  PostPressed = false;
  TGridColumn *column = ActiveView()->FocusedColumn();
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
  for (int tab = 0; tab < WorkTabs->count(); ++tab)
    if (const bool visible = !FGeaendert || tab == active; visible != WorkTabs->isTabVisible(tab)) {
      WorkTabs->setTabVisible(tab, visible); // when nothing changes, Qt forgets to lay out what changed before
      WorkTabs->updateGeometry();
    }
}

void TBaseWorkForm::FocusGrid()
{
  WorkGrid->setFocus();
}

void TBaseWorkForm::FocusNextPart()
{
  if (!CheckActiveInput(this))
    return;
  QList<TVNSlidePanel *> sliders = findChildren<TVNSlidePanel *>();
  sliders.removeIf([](const TVNSlidePanel *slider) { return !slider->isVisible() || !slider->isEnabled(); });
  if (sliders.isEmpty()) // there are only the settings
    WillWeiter();
  std::ranges::stable_sort(sliders, std::greater(), [this](const QWidget *slider) { // the settings come last
    return slider->mapTo(this, QPoint()).x();
  });
  const auto current =
      std::ranges::find_if(sliders, [this](auto *slider) { return slider->isAncestorOf(focusWidget()); });
  if (const auto next = current == sliders.end() ? sliders.begin() : current + 1; next != sliders.end())
    FirstControl(*next)->setFocus(Qt::TabFocusReason);
  else
    FocusGrid();
}

// --- views

void TBaseWorkForm::StepTab(int step)
{
  if (!WorkTabs->isVisible())
    return;
  WillWeiter();
  if (!CheckGeaendert())
    return;
  WorkTabs->setCurrentIndex((WorkTabs->currentIndex() + step + WorkTabs->count()) % WorkTabs->count());
  FocusGrid();
}

void TBaseWorkForm::ShowTab()
{
  TGridView *view = WorkGrid->Views().value(WorkTabs->currentIndex(), WorkGrid->Views()[0]);
  if (WorkTabsCanChangePage())
    RunGuarded([&] { WorkGrid->SetActiveView(view); });
  const QSignalBlocker following(WorkTabs);
  WorkTabs->setCurrentIndex(static_cast<int>(WorkGrid->Views().indexOf(ActiveView())));
  FocusGrid(); // the next keys are not for the search
}

void TBaseWorkForm::WorkGridFocusedViewChanged()
{
  const TWorkView view = FViews.value(WorkGrid->Views().indexOf(ActiveView()));
  HelpContext = view.HelpContext > 0 ? view.HelpContext : FOrgHelpContext;
  txDeleteConfirm = MLTranslate(view.DeleteConfirm);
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
  ActiveView()->FocusRow(std::min(row, ActiveView()->RowCount() - 1)); // the next one as shown
}

void TBaseWorkForm::DoInsert()
{
  if (!ActiveTable())
    return;
  FocusGrid(); // a setting that has the keys is disabled now
  ActiveTable()->Append();
}

void TBaseWorkForm::DoCancel()
{
  if (ActiveTable())
    ActiveTable()->Cancel();
}

void TBaseWorkForm::miPostClick()
{
  PostPressed = true;
  const auto done = qScopeGuard([this] { PostPressed = false; });
  DoPost();
}

void TBaseWorkForm::miCancelClick()
{
  ClearFehler();
  DoCancel();
  UpdateMenu();
}

void TBaseWorkForm::OpenReport(int reportId)
{
  LastWorkForm = this;
  WKDaten->LastWorkFormEtappe = FormEtappe;
  SendFormMessage(MainForm(), TFormMsg::OpenReport, reportId, this);
}

void TBaseWorkForm::miRefreshClick()
{
  const TWaitCursor waiting;
  CheckSliderSizes();
  UpdateForm();
}

bool TBaseWorkForm::HasEingaben() const
{
  const TGridCellEdit *cell = ActiveView()->CellEdit();
  return FGeaendert && (!ActiveTable() || ActiveTable()->Modified() || (cell && cell->isModified()));
}

// To something that has to wait for this record: else he would type the next one over it.
void TBaseWorkForm::WillWeiter()
{
  if (!HasEingaben())
    return;
  ActiveView()->LeaveRecord();
  if (!CheckGeaendert()) { // a view without a table
    FWillWeiter = true;
    Abort();
  }
}

// Is it typed for the record to which he wanted to go? He is told again that this one is not stored.
bool TBaseWorkForm::GiltAnderemSatz(const QKeyEvent &key)
{
  const bool changes = IsTypedText(key) || key.key() == Qt::Key_Delete || key.matches(QKeySequence::Paste);
  return FWillWeiter && changes && !CheckGeaendert();
}

bool TBaseWorkForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  const TGridCellEdit *cell = ActiveView()->CellEdit();
  if (key.key() == Qt::Key_Escape && cell && cell->isModified() && !cell->Input().Valid)
    return false; // the grid takes back the refused text alone, and the rest of the record stays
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
      {Qt::Key_F5, Qt::NoModifier, miRefresh, &TBaseWorkForm::miRefreshClick, false, true},
  };
  for (const TKey &each : keys)
    if (key.key() == each.Key && (key.modifiers() & ~Qt::KeypadModifier) == each.Modifiers) {
      if (key.isAutoRepeat()) // held a little too long: it must not store, or cancel, the next record
        return true;
      const bool possible = !each.Item->isHidden() && each.Item->isEnabled() && FGeaendert == each.WhenChanged;
      if (possible)
        (this->*each.Command)();
      else if (each.Swallowed)
        WillWeiter();
      return possible || each.Swallowed;
    }
  return false;
}

// --- the life of a record

void TBaseWorkForm::WorkSrcStateChange(TTable &table)
{
  if (Creating)
    return;
  if (table.State() == TTableState::Edit)
    FGesehen = GeseheneWerte(table);
  FGesehenDaneben.clear();
  const bool wasGeaendert = FGeaendert;
  SetGeaendert(table.IsEditing());
  if (!FGeaendert)
    ClearFehler();
  if (FGeaendert != wasGeaendert)
    UpdateMenu();
}

// Where he types he sees what the cell held before, and not what another computer has stored there since.
QVariantList TBaseWorkForm::GeseheneWerte(const TTable &table) const
{
  QVariantList values = StoredValues(table);
  const TGridCellEdit *cell = ActiveTable() == &table ? ActiveView()->CellEdit() : nullptr;
  if (cell && cell->isModified())
    if (const int field = ActiveView()->FocusedColumn()->FieldIndex(); field >= 0)
      values[field] = cell->OldValue();
  return values;
}

// Only what the user asked for is written: he confirms a change, or takes it back. A post by code is as good.
void TBaseWorkForm::WorkSrcUpdateData()
{
  if (PostPressed || CheckGeaendert())
    return;
  if (GridFehlerAnz == 0) {     // else he puts right what was refused
    ActiveView()->CancelCell(); // its text is in the record
    FWillWeiter = true;
  }
  Abort();
}

void TBaseWorkForm::AfterPruefen()
{
  if (DlgFehlerAnz == 0) // else the user is at the field that was marked
    FocusGrid();
}

void TBaseWorkForm::WorkDBBeforePost(TTable &table)
{
  ClearFehler();
  WasInsert = table.State() == TTableState::Insert;
  CheckEditFelder();
  RunBoth([this] { EingabePruefen(); }, [this] { AfterPruefen(); });
  AbortOnFehler();
  CheckFremdeAenderung(table);
  const auto isNumbered = [&](const TWorkView &view) { return view.Table == &table && view.UseAutoIncIdNr; };
  if (WasInsert && (UseAutoIncIdNr || std::ranges::any_of(FViews, isNumbered)))
    SetNewIdNr(table);
}

// What another computer has stored in the columns since they held these values; empty = nothing.
QString TBaseWorkForm::FremdeWerte(const TTable &table, const QVariantList &gesehen) const
{
  if (ActiveTable() != &table)
    return {};
  const QVariantList stored = StoredValues(table);
  const int row = ActiveView()->FocusedRow();
  QString lines;
  for (const TGridColumn *column : ActiveView()->Columns())
    if (const int field = column->FieldIndex(); field >= 0 && stored[field] != gesehen.value(field, stored[field]))
      lines +=
          column->ChooserCaption() + ": " +
          (column->OnGetText && stored[field] == table.Value(field) ? ActiveView()->Text(row, column)
                                                                    : column->Editor().DisplayText(stored[field])) +
          "\r\n";
  return lines;
}

// A time of day is stored as one after the zero time, which another computer may have changed since it was shown here.
void TBaseWorkForm::PruefeNullzeit()
{
  const TTable &table = *ActiveTable();
  for (const TGridColumn *column : ActiveView()->Columns()) {
    const auto *zeit = column->EditorAs<TVNDXWKZeitEditProperties>();
    const int field = column->FieldIndex();
    if (!zeit || !zeit->WKZeitAbs || field < 0 || table.Value(field) == table.OldValue(field))
      continue;
    const QChar ende = column->Field().back();
    const int etappe = ende.isDigit() && !column->Field().startsWith("Jagd") ? ende.digitValue() : FormEtappe;
    TTable wkCfg = WKDaten->CreateWKTable("WKCfg");
    wkCfg.Open();
    if (wkCfg.Int("WKNullzeit" + QString::number(etappe)) != zeit->WKNullzeit)
      FehlerDlgAbort(this, TableErrorText(ETableError::RecordChanged));
  }
}

// Beside the record, too, nothing goes that has come since he was asked.
void TBaseWorkForm::PruefeDaneben()
{
  if (const QString daneben = FremdesDaneben(); !daneben.isEmpty() && daneben != FGesehenDaneben)
    throw ETableError(ETableError::RecordChanged, ActiveTable()->TableName(),
                      TableErrorText(ETableError::RecordChanged));
}

// What was chosen from a list may have been deleted at another computer since.
void TBaseWorkForm::PruefeGewaehltes()
{
  for (TGridColumn *column : ActiveView()->Columns()) {
    const auto *editor = column->EditorAs<TGridLookupEditor>();
    if (const int field = column->FieldIndex(); editor && field >= 0 && !ActiveTable()->IsNull(field) &&
                                                ActiveTable()->Value(field) != ActiveTable()->OldValue(field) &&
                                                !editor->IsStored(ActiveTable()->Value(field)))
      AddSpaltenFehler(column, editor->Unbekannt);
  }
  AbortOnFehler();
}

static QString Inzwischen(const QString &fremd)
{
  return MLTranslate("An einem anderen Computer wurde inzwischen eingetragen:") + "\r\n" + fremd;
}

void TBaseWorkForm::FrageUeberschreiben(const QString &fremd)
{
  if (!FrageNeinDlg(this, windowTitle(), Inzwischen(fremd) + MLTranslate("Trotzdem speichern?")))
    Abort();
}

// What two computers change in different fields of a record is put together, and the second one is told of it. In the
// same field he decides.
void TBaseWorkForm::CheckFremdeAenderung(TTable &table)
{
  const QString imSatz = table.State() == TTableState::Edit ? FremdeWerte(table, FGesehen) : QString();
  const QString daneben = FremdesDaneben();
  const bool isNeuDaneben = !daneben.isEmpty() && daneben != FGesehenDaneben;
  if (imSatz.isEmpty() && !isNeuDaneben)
    return;
  const QVariantList stored = StoredValues(table);
  const bool overwrites = isNeuDaneben || std::ranges::any_of(ActiveView()->Columns(), [&](const TGridColumn *column) {
                            const int field = column->FieldIndex();
                            return field >= 0 && stored[field] != FGesehen.value(field, stored[field]) &&
                                   stored[field] != table.Value(field);
                          });
  if (overwrites)
    FrageUeberschreiben(imSatz + daneben);
  else
    MeldungDlg(this, windowTitle(), Inzwischen(imSatz) + MLTranslate("Das bleibt neben Ihrer Aenderung erhalten."));
  FGesehen = stored;
  FGesehenDaneben = daneben;
}

void TBaseWorkForm::WorkDBAfterPost(TTable &table)
{
  Closing = false;
  WasInsert &= std::exchange(PostPressed, false);
  WriteHint({});
  table.Refresh();
  if (WasInsert)
    table.Append(); // the next one
  else
    UpdateMenu();
}

void TBaseWorkForm::WorkDBAfterCancel(TTable &)
{
  ClearFehler();
  SetGeaendert(false);
  Closing = PostPressed = WasInsert = false;
  UpdateMenu();
}

void TBaseWorkForm::WorkDBBeforeDelete(TTable &table)
{
  ClearFehler();
  if (miDelete->isHidden() || !miDelete->isEnabled() || !CheckGeaendert())
    Abort();
  AskForDeleting(table);
}

// He is asked about the record as it is now, and again when another computer changes it while he thinks about this or
// about what the window asks.
void TBaseWorkForm::AskForDeleting(TTable &table)
{
  const qint64 id = table.RowId();
  QVariantList gesehen = StoredValues(table);
  const auto fremdes = [&] {
    table.Refresh();
    if (table.RowId() != id) // somebody else has deleted it
      Abort();
    return FremdeWerte(table, gesehen);
  };
  QString fremd = fremdes();
  do {
    do {
      if (!(fremd.isEmpty() ? FrageDlg(this, windowTitle(), txDeleteConfirm)
                            : FrageNeinDlg(this, windowTitle(), Inzwischen(fremd) + txDeleteConfirm)))
        Abort();
      gesehen = StoredValues(table);
      fremd = fremdes();
    } while (!fremd.isEmpty());
    RunBoth([this] { DoBeforeDelete(); }, [this] { AfterPruefen(); });
    fremd = fremdes();
  } while (!fremd.isEmpty());
}

void TBaseWorkForm::WorkDBBeforeInsert(TTable &)
{
  try {
    ClearFehler();
    if (!WasInsert && (miInsert->isHidden() || !miInsert->isEnabled()))
      Abort();
    if (!CheckGeaendert())
      Abort();
    DoBeforeInsert();
  } catch (...) {
    WasInsert = false;
    throw;
  }
}

void TBaseWorkForm::WorkDBNewRecord(TTable &table)
{
  try {
    DoNewRecord();
  } catch (const EDatabaseError &error) {
    table.Cancel();
    ShowDatabaseError(error);
    Abort();
  } catch (...) {
    table.Cancel();
    throw;
  }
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
  if (!FirstFehlerSpalte)
    FirstFehlerSpalte = column;
}

void TBaseWorkForm::CheckSpalteEingabe(TGridColumn *column)
{
  if (!column)
    throw std::logic_error("CheckSpalteEingabe without a column");
  const QVariant value = column->FieldIndex() >= 0 ? ActiveTable()->Value(column->FieldIndex())
                                                   : ActiveView()->Value(ActiveView()->FocusedRow(), column);
  const bool isTime = column->EditorAs<TVNDXWKZeitEditProperties>();
  if (isTime ? !value.isValid() || value.toInt() >= KeineZeit : value.toString().isEmpty())
    AddSpaltenFehler(column, "Eingabe fehlt");
}

void TBaseWorkForm::ClearFehler()
{
  GridFehlerAnz = 0;
  FWillWeiter = false;
  FirstFehlerSpalte = nullptr;
  for (TGridView *view : WorkGrid->Views())
    view->ClearMarks();
  TFeldPruefung::ClearFehler();
}

void TBaseWorkForm::AbortOnFehler()
{
  if (GridFehlerAnz == 0)
    return TFeldPruefung::AbortOnFehler();
  FocusGrid();
  RunGuarded([this] { ActiveView()->FocusColumn(FirstFehlerSpalte); });
  ActiveView()->ShowFocusedCell();
  Beep(TBeep::Error);
  Abort();
}
