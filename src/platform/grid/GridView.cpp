/*
 * Keeps rows, places and focus of a grid in step with its source and columns, and leaves editing,
 * selection, keys, mouse and marks to helper objects. Most changes set flags and call Schedule,
 * which queues a single Sync for the next event. Refresh works off the flags in the order rows,
 * focus, places; getters such as Rows and FocusedRow call it too, so they answer correctly before
 * Sync has run. Sync then does what is left: it scrolls, reports the new focus, places the editor
 * and repaints.
 */
#include "platform/grid/GridView.h"

#include "platform/grid/GridEditing.h"
#include "platform/grid/GridFilterList.h"
#include "platform/grid/GridFilterRow.h"
#include "platform/grid/GridKeys.h"
#include "platform/grid/GridMarks.h"
#include "platform/grid/GridMouse.h"
#include "platform/grid/GridPainter.h"
#include "platform/grid/GridRows.h"
#include "platform/grid/GridSelection.h"
#include "platform/grid/GridTable.h"
#include "platform/windows/Abort.h"

#include <QApplication>
#include <QScrollBar>

namespace {
TGridStyle CurrentStyle;
// Shared by all views, like the style. While it is null, texts are shown untranslated.
QString (*Translate)(const QString &text) = nullptr;
} // namespace

// --- a row for callbacks

QVariant TGridRecord::Value(const TColumnRef &column) const
{
  if (FRecord < 0)
    return {};
  const TGridColumn *found = FRows.FindColumn(column);
  // A name without a column is still looked up as a field of the source, so callbacks can read
  // fields that are not shown.
  return found ? FRows.Value(FRecord, *found) : FRows.Source().FieldValue(FRecord, column.Name.toString());
}

QString TGridRecord::Text(const TColumnRef &column) const
{
  const TGridColumn *found = FRows.FindColumn(column);
  return found ? FRows.Text(FRecord, *found) : Value(column).toString();
}

qint64 TGridRecord::Id() const
{
  // 0 means no record; RowOf turns it back into -1.
  return FRecord < 0 ? 0 : FRows.Source().Id(FRecord);
}

bool TGridRecord::IsNew() const
{
  return FRecord == FRows.Source().Count();
}

// --- the view

TGridView::TGridView(const QString &name, QWidget *parent)
    : QAbstractScrollArea(parent),
      FRows(std::make_unique<TGridRows>(FColumns)),
      FGeometry(std::make_unique<TGridGeometry>(*this)),
      FSelection(std::make_unique<TGridSelection>(*this, *FRows)),
      FEditing(std::make_unique<TGridEditing>(*this, *FRows)),
      FFilterLine(std::make_unique<TGridFilterRow>(*this)),
      FKeys(std::make_unique<TGridKeys>(*this, *FRows, *FEditing)),
      FMouse(std::make_unique<TGridMouse>(*this, *FGeometry)),
      FMarks(std::make_unique<TGridMarks>(*this))
{
  setObjectName(name);
  setFrameShape(QFrame::NoFrame);
  setFocusPolicy(Qt::StrongFocus);
  setAttribute(Qt::WA_InputMethodEnabled);
  viewport()->setMouseTracking(true);
  // Qt does not clear the background then, so painting has to cover the whole viewport.
  viewport()->setAttribute(Qt::WA_OpaquePaintEvent);
  // The size at 100 %, from which SetZoom calculates.
  FFontSize = fontInfo().pixelSize();
  // The rows already have a source, but one that comes through SetSource also gets the callbacks.
  SetSource(std::make_unique<TOwnRows>());
}

TGridView::~TGridView() = default;

void TGridView::SetSource(std::unique_ptr<TGridSource> source)
{
  // The open cell belongs to the old source and has to be closed while that still exists.
  CancelCell();
  source->OnChange = [this](TSourceChange change) { SourceChanged(change); };
  source->OnUpdateRecord = [this] { StoreCell(); };
  // Columns are bound first, because FRows->SetSource builds at once and reads values through
  // them.
  for (TGridColumn *column : FColumns)
    source->BindColumn(*column);
  FRows->SetSource(std::move(source));
  ColumnsChanged(ccRows);
}

void TGridView::SetStyle(const TGridStyle &style)
{
  CurrentStyle = style;
}

const TGridStyle &TGridView::Style()
{
  return CurrentStyle;
}

void TGridView::SetTranslator(QString (*translate)(const QString &text))
{
  Translate = translate;
}

QString TGridView::Translated(const MLText &text)
{
  return Translate && !text.isEmpty() ? Translate(text) : text;
}

void TGridView::SetTable(TTable *table, const QString &keyField)
{
  FSelection->KeyField = keyField;
  if (table)
    SetSource(std::make_unique<TTableRows>(*table, true));
  else
    SetSource(std::make_unique<TOwnRows>());
}

void TGridView::SetListTable(TTable *table)
{
  SetSource(std::make_unique<TTableRows>(*table, false));
}

TTable *TGridView::Table() const
{
  return FRows->Source().Table();
}

// --- keeping rows, places and focus in step with what was changed

TGridRows &TGridView::Rows() const
{
  Refresh();
  return *FRows;
}

const TGridGeometry &TGridView::Geometry() const
{
  Refresh();
  return *FGeometry;
}

void TGridView::ColumnsChanged(TColumnsChange change)
{
  FPlacesInvalid = true;
  if (change == ccRows)
    FRowsInvalid = true;
  Schedule();
}

void TGridView::Schedule()
{
  // One queued Sync serves any number of changes. Between BeginUpdate and EndUpdate none is
  // queued; EndUpdate does it.
  if (FScheduled || FUpdates > 0)
    return;
  FScheduled = true;
  // With the view as context, Qt drops the queued call if the view is destroyed before.
  QMetaObject::invokeMethod(
      this, [this] { RunGuarded([this] { Sync(); }); }, Qt::QueuedConnection);
}

void TGridView::Refresh() const
{
  // The flags are taken before the work, so a callback that asks the view for rows meanwhile does
  // not start it again.
  const bool rows = std::exchange(FRowsInvalid, false), places = std::exchange(FPlacesInvalid, false);
  // Has to be asked before Build, while the old lines still hold. Sync follows the row only if it
  // was in view, so a user who scrolled away is not pulled back.
  if (rows && std::exchange(FKeepInView, false))
    FFollow = FFollow || IsInView(FFocusedRow);
  if (rows)
    FRows->Build();
  // The exchange stands first so that the flag is cleared even when the rows were built anyway.
  if (std::exchange(FFocusInvalid, false) || rows)
    FindFocus();
  if (places)
    FGeometry->Update();
  if (rows || places)
    UpdateScrollBars();
}

void TGridView::Sync()
{
  FScheduled = false;
  // Here the sorting put off by Resort takes place. The exchange comes first so that the flag is
  // cleared in any case.
  FRowsInvalid = std::exchange(FResort, false) || FRowsInvalid;
  Refresh();
  const bool recordsChanged = std::exchange(FRecordsChanged, false);
  if (recordsChanged)
    FindLostFocus();
  if (!FFocusedColumn || !FFocusedColumn->Visible()) { // nobody types into a hidden column
    CancelCell();
    SetFocusedColumn(nullptr);
    FKeys->MoveColumn(1);
  }
  if (std::exchange(FFollow, false)) {
    if (recordsChanged && FFocusedRow >= 0 && FRows->LineOf(FFocusedRow) < 0) // its new value belongs to a closed group
      OpenGroupOf(FFocusedRow);
    ScrollToRow(FFocusedRow);
  }
  ReportFocus();
  FEditing->CheckRecord();
  FEditing->Place();
  if (recordsChanged)
    FEditing->Reload(); // another computer may have changed the value
  FFilterLine->Place();
  FMarks->Place();
  viewport()->update();
}

void TGridView::UpdateScrollBars() const
{
  const int lines = FRows->LineCount(), visible = FGeometry->VisibleLines();
  // The last value shows the last full page: 100 lines with 20 visible give 0 to 80.
  verticalScrollBar()->setRange(0, std::max(0, lines - visible));
  verticalScrollBar()->setPageStep(visible);
  const int room = std::max(0, viewport()->width() - FGeometry->Left());
  horizontalScrollBar()->setRange(0, std::max(0, FGeometry->ContentWidth() - room));
  horizontalScrollBar()->setPageStep(room);
  horizontalScrollBar()->setSingleStep(20);
}

// The focus stays with its record; where the source has a cursor, it is there.
void TGridView::FindFocus() const
{
  const TGridSource &source = FRows->Source();
  int row = FRows->RowOf(source.HasCursor() ? source.Current() : source.IndexOf(FFocusedId));
  // Without a cursor the focus passes from a vanished record to a row near its old place, clamped
  // to the rows that are left.
  if (row < 0 && !source.HasCursor() && FRows->Count() > 0)
    row = FKeys->FocusableRow(std::clamp(FFocusedRow, 0, FRows->Count() - 1));
  // Notes where the focus was lost. Further searches without result leave the note alone, as
  // FFocusedRow is -1 by then.
  if (row >= 0 || FFocusedRow >= 0)
    FLostRow = row < 0 ? FFocusedRow : -1;
  FFocusedRow = row;
  FFocusedId = row < 0 ? 0 : source.Id(FRows->RecordOf(row));
}

// A record that the filter hides now must not stay in use: a key would delete what nobody sees.
void TGridView::FindLostFocus()
{
  // Takes the row now at the old place, or the last one: lost at row 7 with 5 rows left, it tries
  // row 4. While a record is in edit the focus is not moved.
  if (FFocusedRow < 0 && FLostRow >= 0 && FRows->Count() > 0 && isVisible() && !IsRecordChanged())
    FocusRow(std::min(FLostRow, FRows->Count() - 1));
}

void TGridView::ReportFocus()
{
  // Compares ids and not row numbers, so a record that sorting moves elsewhere is not reported as
  // a new focus.
  if (FReportedId == FFocusedId)
    return;
  // The new id is stored before the signal, so a slot that comes back here does not report it
  // twice. The old row is -1 if its record is no longer shown.
  const int oldRow = RowOf(std::exchange(FReportedId, FFocusedId));
  if (FFocusedRow >= 0)
    ScrollToRow(FFocusedRow);
  viewport()->update();
  emit FocusedRowChanged(oldRow, FFocusedRow);
}

void TGridView::SourceChanged(TSourceChange change)
{
  ++FDataVersion;
  FKeepInView = true;
  FRecordsChanged = FRecordsChanged || change != TSourceChange::Cursor;
  switch (change) {
  case TSourceChange::Fields:
    FEditing->Close();
    // Field numbers and editors depend on the table's fields, which may be different after
    // opening.
    for (TGridColumn *column : FColumns)
      FRows->Source().BindColumn(*column);
    FRowsInvalid = true;
    break;
  case TSourceChange::Records:
    FRowsInvalid = true;
    break;
  case TSourceChange::State:
    if (!FRows->Source().IsEditing())
      FEditing->Close();
    else if (FRows->Source().IsInserting() && FRows->Group)
      FRows->Source().TakeFromLast(*FRows->Group); // the group in which it was begun; the window may say otherwise
    // The record in edit is shown even against the filter, so the rows change when editing begins
    // or ends.
    FRowsInvalid = true;
    break;
  case TSourceChange::Cursor:
    FFocusInvalid = true; // a walk through the table costs nothing here
    break;
  case TSourceChange::Field:
    // The rows stay as they are: a record does not jump to another place while it is being typed
    // into.
    FEditing->Reload();
    break;
  }
  Schedule();
}

void TGridView::BeginUpdate()
{
  // Calls may be nested; each needs its EndUpdate, and only the last one paints and schedules
  // again.
  ++FUpdates;
  viewport()->setUpdatesEnabled(false);
}

void TGridView::EndUpdate()
{
  if (--FUpdates > 0)
    return;
  viewport()->setUpdatesEnabled(true);
  FRowsInvalid = std::exchange(FResort, false) || FRowsInvalid;
  Schedule();
}

// --- rows

int TGridView::RowCount() const
{
  return Rows().Count();
}

TGridRecord TGridView::Record(int row) const
{
  // Braces evaluate from left to right, so Rows() has refreshed the order before RecordOf reads
  // it.
  return {Rows(), FRows->RecordOf(row)};
}

QVariant TGridView::Value(int row, const TColumnRef &column) const
{
  return Record(row).Value(column);
}

QString TGridView::Text(int row, const TColumnRef &column) const
{
  return Record(row).Text(column);
}

qint64 TGridView::RowId(int row) const
{
  return row < 0 || row >= RowCount() ? 0 : Record(row).Id();
}

int TGridView::RowOf(qint64 id) const
{
  return id == 0 ? -1 : Rows().RowOf(FRows->Source().IndexOf(id));
}

int TGridView::FindRow(const TColumnRef &column, const QVariant &value) const
{
  // Texts match whatever their case; other values have to be equal as variants.
  const bool isText = value.typeId() == QMetaType::QString;
  for (int row = 0; row < RowCount(); ++row) {
    const QVariant other = Value(row, column);
    if (isText ? other.toString().compare(value.toString(), Qt::CaseInsensitive) == 0 : other == value)
      return row;
  }
  return -1;
}

// Rows of its own stay where they are put until the next event: a loop that fills the view finds them again.
int TGridView::AppendRow(const QVariantList &values)
{
  const int row = FRows->Count();
  InsertRow(row, values);
  return row;
}

void TGridView::InsertRow(int row, const QVariantList &values)
{
  // Works only on rows of its own; with a table as source this cast would be wrong. The same holds
  // for DeleteRow and ClearRows.
  auto &own = static_cast<TOwnRows &>(FRows->Source());
  // The new record takes the number of the one now shown at this row. With the order {2, 0, 1},
  // inserting at row 1 makes it record 0 and the order {3, 0, 1, 2}.
  const int record = row < FRows->Count() ? FRows->RecordOf(row) : own.Count();
  own.Insert(record, values);
  FRows->Insert(row, record);
  // The focused record moved down by one; its id is unchanged.
  if (FFocusedRow >= row)
    ++FFocusedRow;
  if (FFocusedRow < 0)
    FindFocus();
  Resort();
}

void TGridView::DeleteRow(int row)
{
  CancelCell();
  // Number and selection key have to be read while the row still exists.
  const int record = FRows->RecordOf(row);
  FSelection->Set(row, false);
  static_cast<TOwnRows &>(FRows->Source()).Remove(record);
  FRows->Remove(row, record);
  if (FFocusedRow > row)
    --FFocusedRow;
  // If the focused row itself was deleted, this gives the focus to a row near its place.
  FindFocus();
  Resort();
}

void TGridView::ClearRows()
{
  CancelCell();
  static_cast<TOwnRows &>(FRows->Source()).Clear();
  FSelection->Clear();
  // Built at once, since FOrder would otherwise name records that are gone.
  FRows->Build();
  FindFocus();
  Resort();
}

void TGridView::SetValue(int row, const TColumnRef &column, const QVariant &value)
{
  FRows->Source().SetValue(FRows->RecordOf(row), *Column(column), value);
  Resort();
}

void TGridView::Resort()
{
  // Not FRowsInvalid, which the next getter would act on: the row numbers a caller holds would
  // change in the middle of its loop.
  FResort = true;
  Schedule();
}

// --- focus

int TGridView::FocusedRow() const
{
  Refresh();
  return FFocusedRow;
}

void TGridView::FocusRow(int row)
{
  // Taken before LeaveRecord, which may post the old record and so change the order. The row is
  // then looked up again by this id and given up if it is gone.
  const qint64 id = RowId(row);
  if (row < 0 || row >= RowCount() || row == FFocusedRow || (OnCanFocusRow && !OnCanFocusRow(Record(row))))
    return;
  LeaveRecord();
  row = RowOf(id);
  if (row < 0)
    return;
  // The source moves first; if it refuses with an exception, the view keeps its old focus.
  FRows->Source().GoTo(FRows->RecordOf(row));
  FFocusedRow = row;
  FFocusedId = id;
  if (!FFocusedColumn)
    FKeys->MoveColumn(1);
  ReportFocus();
}

void TGridView::FocusColumn(const TColumnRef &column)
{
  FocusCell(FocusedRow(), column);
}

void TGridView::FocusCell(int row, const TColumnRef &column)
{
  TGridColumn *target = Column(column);
  // The row changes even if the column then turns out not to take the focus.
  FocusRow(row);
  if (!target || target == FFocusedColumn || target->HasOption(coNoFocus) || !target->Visible())
    return;
  // What was typed is stored while the old column still has the focus.
  StoreCell();
  FEditing->Close();
  SetFocusedColumn(target);
  ShowColumn(target);
}

void TGridView::SetFocusedColumn(TGridColumn *column)
{
  TGridColumn *old = std::exchange(FFocusedColumn, column);
  viewport()->update();
  if (old != column)
    emit FocusedColumnChanged(old, column);
}

int TGridView::TopRow() const
{
  // The scroll bar counts lines, so headers of groups are skipped until a row follows; -1 if none
  // does.
  const int top = verticalScrollBar()->value(), lines = Rows().LineCount();
  for (int line = top; line < lines; ++line)
    if (FRows->GroupAt(line) < 0)
      return FRows->RowAt(line);
  return -1;
}

void TGridView::SetTopRow(int row)
{
  Refresh();
  // A row in a closed group has no line, and the view then goes to the top.
  verticalScrollBar()->setValue(std::max(0, FRows->LineOf(row)));
}

int TGridView::VisibleRowCount() const
{
  return Geometry().VisibleLines();
}

void TGridView::CentreRow(int row)
{
  SetTopRow(std::max(0, row - VisibleRowCount() / 2));
}

bool TGridView::IsInView(int row) const
{
  // Uses FRows as it stands, because Refresh asks this before building. A row in a closed group
  // gives a negative line and is not in view.
  const int line = FRows->LineOf(row) - verticalScrollBar()->value();
  return line >= 0 && line < FGeometry->VisibleLines();
}

void TGridView::ScrollToRow(int row)
{
  const int line = Rows().LineOf(row), top = verticalScrollBar()->value(), visible = VisibleRowCount();
  if (line < 0)
    return;
  if (line < top)
    verticalScrollBar()->setValue(line);
  else if (line >= top + visible)
    verticalScrollBar()->setValue(line - visible + 1);
}

void TGridView::ShowColumn(const TGridColumn *column)
{
  const TGridGeometry::TPlace *place = Geometry().PlaceOf(column);
  if (!place)
    return;
  QScrollBar *bar = horizontalScrollBar();
  // A column wider than the page is shown from its left edge: at 100, 300 wide, in a page of 200,
  // the bar goes to 100 and not to 200.
  if (place->X < bar->value())
    bar->setValue(place->X);
  else if (place->X + place->Width > bar->value() + bar->pageStep())
    bar->setValue(std::min(place->X, place->X + place->Width - bar->pageStep()));
}

void TGridView::ShowFocusedCell()
{
  const int row = FocusedRow();
  // The group has to be open first, as ScrollToRow does nothing for a row without a line.
  if (row >= 0 && FRows->LineOf(row) < 0)
    OpenGroupOf(row);
  ScrollToRow(row);
  ShowColumn(FFocusedColumn);
}

bool TGridView::HasInputFocus() const
{
  const QWidget *focus = QApplication::focusWidget();
  return windowType() == Qt::ToolTip || (focus && (focus == this || isAncestorOf(focus))); // or drops down from a cell
}

bool TGridView::IsPressed(const TGridColumn *column) const
{
  return FMouse->PressedHeader() == column;
}

// --- selection

void TGridView::SetMultiSelect(bool on)
{
  FSelection->Multi = on;
  viewport()->update();
}

bool TGridView::MultiSelect() const
{
  return FSelection->Multi;
}

bool TGridView::IsSelected(int row) const
{
  return FSelection->Contains(row);
}

void TGridView::SelectAll()
{
  SelectWhere([](const TGridRecord &) { return true; });
}

void TGridView::SelectNone()
{
  SelectWhere([](const TGridRecord &) { return false; });
}

void TGridView::SelectWhere(const std::function<bool(const TGridRecord &record)> &test)
{
  // The selection works on the rows directly, so they have to be up to date first.
  Refresh();
  FSelection->SetWhere(test);
  viewport()->update();
  emit SelectionChanged();
}

int TGridView::SelectedCount() const
{
  return FSelection->Count();
}

void TGridView::ForgetGoneRows()
{
  Refresh();
  FSelection->KeepShown();
}

QList<int> TGridView::SelectedRows() const
{
  Refresh();
  return FSelection->Rows();
}

void TGridView::SelectBy(Qt::KeyboardModifiers pressed, bool byArrow)
{
  FSelection->Apply(SelectionModifiers(pressed), byArrow);
  viewport()->update();
  emit SelectionChanged();
}

// --- editing

bool TGridView::CanEdit(const TGridColumn *column) const
{
  return FEditing->CanEdit(column);
}

TGridCellEdit *TGridView::CellEdit() const
{
  return FEditing->Edit();
}

void TGridView::EditCell()
{
  FEditing->Open();
}

void TGridView::StoreCell()
{
  FEditing->Store();
}

void TGridView::CancelCell()
{
  FEditing->Close();
}

void TGridView::LeaveRecord()
{
  FEditing->LeaveRecord();
}

void TGridView::ToggleCheckBox()
{
  FEditing->ToggleCheckBox();
}

bool TGridView::IsRecordChanged() const
{
  // True as soon as editing has begun, even if no value is different yet. Rows of its own are not
  // edited this way and give false.
  return FRows->Source().IsEditing();
}

// --- marks

void TGridView::AddMark(TGridColumn *column, const QString &text)
{
  FMarks->Add(column, text, false);
}

void TGridView::AddNote(TGridColumn *column, const QString &text)
{
  FMarks->Clear(true);
  FMarks->Add(column, text, true);
}

void TGridView::ClearMarks()
{
  FMarks->Clear(false);
}

QRect TGridView::CellRect(int row, const TGridColumn *column, bool clipped) const
{
  const TGridGeometry::TPlace *place = Geometry().PlaceOf(column);
  const int line = FRows->LineOf(row);
  if (!place || line < 0)
    return {};
  const QRect cell = FGeometry->Cell(line, *place);
  // With clipped, a cell wholly outside this area gives an empty rectangle; one that is partly
  // visible is returned whole.
  const QRect rows(FGeometry->Left(), FGeometry->RowsTop(), viewport()->width(), viewport()->height());
  return !clipped || rows.intersects(cell) ? cell : QRect();
}

// --- look

void TGridView::SetNoData(const TGridNoData &text)
{
  FNoData = text;
  FNoData.Text = Translated(text.Text);
  viewport()->update();
}

void TGridView::SetIndicatorWidth(int width)
{
  FIndicatorWidth = width;
  ColumnsChanged(ccPlaces);
}

void TGridView::SetRowHeightFactor(double factor)
{
  FRowHeightFactor = factor;
  ColumnsChanged(ccPlaces);
}

void TGridView::SetZoom(int percent)
{
  FZoom = percent;
  QFont scaled = font();
  // Calculated from the original size, so repeated zooming adds no rounding errors: 12 pixels at
  // 125 % give 15. Qt needs a pixel size of at least 1.
  scaled.setPixelSize(std::max(1, qRound(FFontSize * percent / 100.0)));
  setFont(scaled);
  ColumnsChanged(ccPlaces);
}

void TGridView::SetGridLines(bool on)
{
  FGridLines = on;
  viewport()->update();
}

void TGridView::SetShowHeader(bool on)
{
  FShowHeader = on;
  ColumnsChanged(ccPlaces);
}

QSize TGridView::SizeForRows(int most) const
{
  // An empty view still gets the height of one row, and most must be at least 1. With 30 rows and
  // most = 8 there is room for 8 rows and the scroll bar.
  const int rows = std::clamp(RowCount(), 1, most);
  const int bar = RowCount() > most ? verticalScrollBar()->sizeHint().width() : 0;
  const int frame = 2 * frameWidth();
  return {Geometry().Left() + Geometry().ContentWidth() + bar + frame,
          Geometry().RowsTop() + rows * Geometry().RowHeight() + frame};
}

TGridView::THit TGridView::HitTest(const QPoint &point) const
{
  return Geometry().HitTest(point);
}
