#pragma once
// One view of a grid: the records of a table, or rows of its own, in columns.
//
//     auto *view = grid->AddView("tvClubDB", "Vereine");
//     view->AddColumns(ClubColumns);       // see GridColumn.h
//     view->SetTable(&ClubDB);             // the cursor follows the focused row and the other way round
//
//     auto *steps = grid->AddView("tvZeitraster");
//     steps->AddColumns({{"Raster", "Raster", 60, GridInteger()}, {"Zeit", "Zeit", 90}});
//     steps->AppendRow({1, 30000});        // rows of its own
//
// Editing a table's record: the first change puts the table into edit state; leaving the cell checks the text; leaving
// the row posts the record through the table's events. Whatever is refused there keeps row, column and text as they
// are.
//
// Rows are numbered as they are shown, from 0 to RowCount()-1, a record being inserted last. The numbers change with
// sorting and filtering; RowId stays with a record.

#include "platform/grid/GridColumn.h"
#include "platform/grid/GridFilter.h"

#include <QAbstractScrollArea>
#include <QColor>
#include <QLocale>
#include <QPointer>
#include <optional>

class QHelpEvent;
class TGridCellEdit;
class TGridEditing;
class TGridFilterList;
class TGridFilterRow;
class TGridGeometry;
class TGridKeys;
class TGridMarks;
class TGridMouse;
class TGridRows;
class TGridSelection;
class TGridSource;
class TIniFile;
enum class TSourceChange;
class TTable;

// A row for callbacks, wherever it stands at the moment.
class TGridRecord
{
public:
  TGridRecord(const TGridRows &rows, int record)
      : FRows(rows),
        FRecord(record)
  {
  }
  QVariant Value(const TColumnRef &column) const; // an invalid QVariant is Null; a field without a column works too
  int Int(const TColumnRef &column) const { return Value(column).toInt(); }
  bool Bool(const TColumnRef &column) const { return Value(column).toBool(); }
  QString Str(const TColumnRef &column) const { return Value(column).toString(); }
  QString Text(const TColumnRef &column) const; // as shown
  qint64 Id() const;
  bool IsNew() const; // being inserted

private:
  const TGridRows &FRows;
  int FRecord;
};

// How a cell is about to be painted; a window changes what it wants otherwise.
struct TGridCellLook {
  const TGridRecord &Record;
  const TGridColumn &Column;
  QString Text;
  QIcon Picture;
  QColor Fill, TextColor; // invalid = as the style says
  Qt::Alignment Alignment;
  bool Bold = false, Italic = false;
  bool Enabled = true; // a check box that is shown but cannot be ticked
  bool Selected = false, Focused = false;
  QColor LineAbove, LineBelow; // marks the place where a dragged row would go
};

struct TGridHeaderLook {
  const TGridColumn &Column;
  QString Text;
  QColor TextColor;
  bool Pressed = false;
};

// The strip left of the first column; Row is -1 in the header.
struct TGridIndicatorLook {
  int Row;
  QString Text;
  QColor TextColor;
  bool Pressed = false;
};

// What the palette has no role for. The palette gives the rest: Button the headers, Highlight the selection, Mid the
// lines.
struct TGridStyle {
  QColor ErrorFill = 0xFFDDDD, ErrorText = Qt::black, FilterFill = 0xDDFFDD, UsedRow = 0xE4ECF2;
  QString BoldFamily; // for bold texts, where the view's font has no bold letters
  QString DateFormat; // empty = the short one of the computer's language
  QLocale Calendar;   // its names of days and months
};

enum class TGridPlace {
  Nowhere,
  Cell,
  Indicator,
  Group, // the header of a group
  Header,
  HeaderEdge,
  FilterButton,
  Band,
  BandEdge,
  FilterCell,
  OperatorButton,
  FilterBar,
};

struct TGridNoData { // shown when there are no rows
  MLText Text;
  QColor Color;
  bool Bold = false, Italic = false;
};

class TGridView : public QAbstractScrollArea
{
  Q_OBJECT

public:
  explicit TGridView(const QString &name, QWidget *parent = nullptr);
  ~TGridView() override;

  // Null = rows of its own. The key field tells records apart in the selection when the table is filled anew.
  void SetTable(TTable *table, const QString &keyField = {});
  // The records of a table whose cursor stays where it is: for lists to pick from.
  void SetListTable(TTable *table);
  TTable *Table() const;

  // --- columns
  void AddColumns(const TGridColumns &columns);
  TGridColumn *AddColumn(const TGridColumnDef &column);
  void RemoveColumn(TGridColumn *column);
  TGridColumn *Column(const TColumnRef &column) const;     // a name that the view lacks is a fault of the program
  TGridColumn *FindColumn(const TColumnRef &column) const; // null when there is none
  // A column that has no field in the open table, and is neither coUnbound nor computed, is a fault of the program.
  void CheckFields() const;
  const QList<TGridColumn *> &Columns() const { return FColumns; }
  QList<TGridColumn *> VisibleColumns() const;
  void MoveColumn(int from, int to); // indexes in Columns()
  // These columns stand in this order, in the places that they have together; all others stay.
  void ArrangeColumns(const QList<TGridColumn *> &columns);
  void FitColumns(); // as wide as their texts
  void FitColumn(TGridColumn *column);
  void SetColumnMoving(bool on) { FColumnMoving = on; } // by the user
  bool ColumnMoving() const { return FColumnMoving; }
  void SetBands(const QList<MLText> &captions);
  void SetBandCaption(int band, const QString &caption);
  QStringList Bands() const { return FBands; }
  int BandWidth(int band) const; // of the visible columns in its widest line
  void SetBandWidth(int band, int width);
  // The columns of the other band take line, order, width and visibility of those with the same caption.
  void CopyBandLayout(int from, int to);

  // --- rows; one that does not exist is empty
  int RowCount() const;
  QVariant Value(int row, const TColumnRef &column) const;
  QString Text(int row, const TColumnRef &column) const;
  TGridRecord Record(int row) const;
  qint64 RowId(int row) const;
  int RowOf(qint64 id) const;                                         // -1 when it is not shown
  int FindRow(const TColumnRef &column, const QVariant &value) const; // texts without regard to case; -1 = none

  // --- rows of its own; values in the order in which the columns were added
  int AppendRow(const QVariantList &values = {});
  void InsertRow(int row, const QVariantList &values = {});
  void DeleteRow(int row);
  void ClearRows();
  void SetValue(int row, const TColumnRef &column, const QVariant &value); // in a table's view: unbound columns only

  // --- focus. Leaving a row that is refused throws the silent abort.
  int FocusedRow() const; // -1 = none
  TGridColumn *FocusedColumn() const { return FFocusedColumn; }
  void FocusRow(int row);
  void FocusColumn(const TColumnRef &column);
  void FocusCell(int row, const TColumnRef &column);
  std::function<bool(const TGridRecord &record)> OnCanFocusRow;
  int TopRow() const;
  void SetTopRow(int row);
  int VisibleRowCount() const; // that fit into the view
  void CentreRow(int row);
  void ShowColumn(const TGridColumn *column); // scrolls it into the view
  void ShowFocusedCell();                     // and opens its group

  // --- selection: the focused row, or many rows
  void SetMultiSelect(bool on);
  bool MultiSelect() const;
  bool IsSelected(int row) const;
  void SelectAll();
  void SelectNone();
  void SelectWhere(const std::function<bool(const TGridRecord &record)> &test); // these and no others
  int SelectedCount() const;                                                    // also rows that are gone since
  void ForgetGoneRows();
  QList<int> SelectedRows() const; // in the order shown

  // --- order
  void SortBy(const TColumnRef &column, TGridSort order = TGridSort::Ascending, bool keepOthers = false);
  void ClearSorting();
  QList<TGridColumn *> SortedColumns() const; // the first sorted column first
  // The rows stay in the order of the table's index; a header click only sets the marks and tells SortingChanged.
  void SetTableOrder(bool on);
  void GroupBy(TGridColumn *column); // null = no groups
  TGridColumn *GroupColumn() const;

  // --- filter: all of the terms must hold
  void SetFilter(const QList<TGridFilterTerm> &terms);
  const QList<TGridFilterTerm> &Filter() const;
  void SetColumnFilter(TGridColumn *column, const std::optional<TGridFilterTerm> &term);
  void SetFilterRow(bool on); // a line below the headers to type values into
  bool FilterRow() const { return FFilterRow; }
  void EditFilter(TGridColumn *column);     // opens the cell of the filter row
  void ChooseOperator(TGridColumn *column); // its list of comparisons
  void OpenFilterList(TGridColumn *column);
  TGridFilterList *FilterList() const; // the open one

  // Focuses the next row whose text in the n-th sorted column begins so, and shows it in the middle.
  bool Search(const QString &text, bool fromStart, int sortedColumn = 0);

  // --- editing
  void SetReadOnly(bool on) { FReadOnly = on; }
  bool ReadOnly() const { return FReadOnly; }
  void SetAppending(bool on) { FAppending = on; } // Down in the last row begins a new record, not when held down
  bool Appending() const { return FAppending; }
  bool CanEdit(const TGridColumn *column) const; // in the focused row
  TGridCellEdit *CellEdit() const;               // the open editor
  void EditCell();                               // opens the editor of the focused cell
  void StoreCell();                              // takes the typed text over, or throws the silent abort and stays
  void CancelCell();                             // closes the editor and forgets its text
  void LeaveRecord();                            // stores the cell and posts the record
  void ToggleCheckBox();                         // of the focused cell
  bool IsRecordChanged() const;                  // the focused record is being changed or inserted
  std::function<bool(const TGridRecord &record, const TGridColumn &column)> OnCanEdit;
  // Asked for every key first, with and without an open cell editor; true = done.
  std::function<bool(QKeyEvent &key)> OnKeyDown;

  // --- marks with a text below cells of the focused record; they follow when the view scrolls
  void AddMark(TGridColumn *column, const QString &text);
  void AddNote(TGridColumn *column, const QString &text); // in place of the last one; gone with the next change
  void ClearMarks();
  // In the viewport; empty when it is scrolled away, unless clipped is off.
  QRect CellRect(int row, const TGridColumn *column, bool clipped = true) const;

  // --- the layout the user made: order, width, visibility and sorting of the columns; never grouping or filter
  void SaveLayout(TIniFile &ini, const QString &section) const;
  bool RestoreLayout(const TIniFile &ini, const QString &section); // false when there is none

  // --- look
  void SetNoData(const TGridNoData &text);
  void SetNoDataText(const MLText &text) { SetNoData({text}); }
  const TGridNoData &NoData() const { return FNoData; }
  void SetIndicatorWidth(int width);
  int IndicatorWidth() const { return FIndicatorWidth; }
  void SetRowHeightFactor(double factor); // of the usual height
  double RowHeightFactor() const { return FRowHeightFactor; }
  void SetZoom(int percent);
  int Zoom() const { return FZoom; }
  void SetGridLines(bool on);
  bool GridLines() const { return FGridLines; }
  void SetShowHeader(bool on);
  bool ShowHeader() const { return FShowHeader; }
  void SetFilterPrefix(const MLText &text) { FFilterPrefix = Translated(text); } // before what the view is filtered by
  QString FilterPrefix() const { return FFilterPrefix; }
  QSize SizeForRows(int most) const; // that shows all rows, or as many
  static void SetStyle(const TGridStyle &style);
  static const TGridStyle &Style();
  // Native texts pass through this.
  static void SetTranslator(QString (*translate)(const QString &text));
  static QString Translated(const MLText &text);
  std::function<void(TGridCellLook &cell)> OnDrawCell;
  std::function<void(TGridHeaderLook &header)> OnDrawHeader;
  std::function<void(TGridIndicatorLook &indicator)> OnDrawIndicator;

  // --- dragging rows, within the view or to another one. Without OnStartDrag nothing can be dragged.
  std::function<QString()> OnStartDrag; // the text shown beside the pointer; an abort refuses the drag
  std::function<bool(TGridView *source, int row, TGridColumn *column)> OnDragOver; // row -1 = below the last
  std::function<void(TGridView *source, int row, TGridColumn *column)> OnDragDrop;
  std::function<void()> OnEndDrag; // always comes

  // --- for many changes at once; see TGridUpdate
  void BeginUpdate();
  void EndUpdate();

  struct THit {
    TGridPlace Place = TGridPlace::Nowhere;
    int Row = -1, Group = -1, Band = -1;
    TGridColumn *Column = nullptr;
  };
  THit HitTest(const QPoint &point) const; // in the viewport

signals:
  void FocusedRowChanged(int oldRow, int row); // -1 = none
  void FocusedColumnChanged(TGridColumn *oldColumn, TGridColumn *column);
  void SelectionChanged();
  void ValueChanged(TGridColumn *column); // by the user, not by the program
  void EditChanged();                     // a cell editor was opened, changed or closed
  void SortingChanged();                  // by the user
  void FilterListOpened(TGridColumn *column);
  void ColumnMoved(TGridColumn *column, int from); // by the user; MoveColumn brings it back
  void ColumnResized(TGridColumn *column);         // by the user
  void BandResized(int band);                      // by the user
  void CellClicked(int row, TGridColumn *column);
  void CellDoubleClicked(int row, TGridColumn *column);

protected:
  // The modifiers by which a click or a key selects rows.
  virtual Qt::KeyboardModifiers SelectionModifiers(Qt::KeyboardModifiers pressed) const { return pressed; }
  virtual bool CanSelectBy(const TGridColumn *) const { return true; } // a click on this column selects

  bool event(QEvent *event) override;
  bool viewportEvent(QEvent *event) override;
  void paintEvent(QPaintEvent *event) override;
  void keyPressEvent(QKeyEvent *event) override;
  void inputMethodEvent(QInputMethodEvent *event) override;
  void resizeEvent(QResizeEvent *event) override;
  void changeEvent(QEvent *event) override;
  void focusInEvent(QFocusEvent *event) override;
  void focusOutEvent(QFocusEvent *event) override;
  void scrollContentsBy(int dx, int dy) override;

private:
  friend class TGridColumn;
  friend class TGridEditing;
  friend class TGridFilterList;
  friend class TGridFilterRow;
  friend class TGridGeometry;
  friend class TGridKeys;
  friend class TGridLookupEditor;
  friend class TGridMarks;
  friend class TGridMouse;
  friend class TGridPainter;

  // --- what was changed is brought up to date when it is asked for, at the latest before the next event
  enum TColumnsChange { ccPlaces, ccRows };
  void ColumnsChanged(TColumnsChange change);
  void SourceChanged(TSourceChange change);
  void Resort(); // rows of its own
  void Schedule();
  void Refresh() const;
  void Sync(); // also tells what changed
  TGridRows &Rows() const;
  const TGridGeometry &Geometry() const;
  void UpdateScrollBars() const;
  void SetSource(std::unique_ptr<TGridSource> source);

  void FindFocus() const;
  void ReportFocus();
  void FindLostFocus();
  void SetFocusedColumn(TGridColumn *column);
  bool IsInView(int row) const;
  void ScrollToRow(int row);
  bool HasInputFocus() const;
  bool IsPressed(const TGridColumn *column) const;

  void SelectBy(Qt::KeyboardModifiers pressed, bool byArrow);
  void SortByClick(TGridColumn *column, Qt::KeyboardModifiers pressed);
  void SetSort(TGridColumn *column, TGridSort order);
  void SortingIsSet();
  void SetGroupOpen(int group, bool open);
  void OpenGroupOf(int row);
  void ShowToolTip(const QHelpEvent &event);

  std::vector<std::unique_ptr<TGridColumn>> FOwned;
  QList<TGridColumn *> FColumns; // in their order
  int FNextSlot = 0;
  QStringList FBands;
  std::unique_ptr<TGridRows> FRows;
  std::unique_ptr<TGridGeometry> FGeometry;
  std::unique_ptr<TGridSelection> FSelection;
  std::unique_ptr<TGridEditing> FEditing;
  std::unique_ptr<TGridFilterRow> FFilterLine;
  std::unique_ptr<TGridKeys> FKeys;
  std::unique_ptr<TGridMouse> FMouse;
  std::unique_ptr<TGridMarks> FMarks;
  QPointer<TGridFilterList> FFilterList;

  mutable bool FRowsInvalid = false, FPlacesInvalid = true, FFocusInvalid = false;
  mutable bool FKeepInView = false, FFollow = false; // the focused row stays in view, wherever it goes
  bool FRecordsChanged = false;
  bool FScheduled = false, FResort = false;
  int FUpdates = 0, FDataVersion = 0;
  mutable int FFocusedRow = -1, FLostRow = -1; // where the focus was when its record went out of sight
  mutable qint64 FFocusedId = 0;               // 0 = none
  qint64 FReportedId = 0;
  TGridColumn *FFocusedColumn = nullptr;

  QString FFilterPrefix;
  bool FFilterRow = false, FTableOrder = false, FReadOnly = false, FAppending = false;
  bool FColumnMoving = true, FGridLines = true, FShowHeader = true;
  TGridNoData FNoData;
  int FIndicatorWidth = 0, FZoom = 100, FFontSize = 0;
  double FRowHeightFactor = 1;
};

// Holds back repainting and sorting for a scope.
class TGridUpdate
{
public:
  explicit TGridUpdate(TGridView *view)
      : FView(view)
  {
    view->BeginUpdate();
  }
  ~TGridUpdate() { FView->EndUpdate(); }
  Q_DISABLE_COPY(TGridUpdate)

private:
  TGridView *FView;
};
