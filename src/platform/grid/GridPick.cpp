/*
 * Supplies what drops down from a cell, and the translation between stored values and shown texts
 * for fixed lists. A drop-down marks an entry through Select, SelectPrefix or MoveBy, calls
 * OnPicked on a click, and hands out the choice through Selected. Fixed lists and records of
 * another table share one class based on a grid view; dates use a calendar instead.
 */
#include "platform/grid/GridPick.h"

#include "platform/grid/GridView.h"
#include "platform/tables/Table.h"

#include <QCalendarWidget>
#include <QDate>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

constexpr int MaxListRows = 12;

// A list of rows; the value of an entry is that of its first column.
class TRowsDropDown : public TGridDropDown
{
public:
  TRowsDropDown(TGridView *view, const QString &valueColumn, const QString &textColumn)
      : FView(view),
        FValueColumn(valueColumn),
        FTextColumn(textColumn)
  {
    view->SetReadOnly(true);
    view->setFrameShape(QFrame::Box);
    FClick = QObject::connect(view, &TGridView::CellClicked, view, [this] { OnPicked(); });
  }
  ~TRowsDropDown() override
  {
    // The view may be gone already: TItemsDropDown destroys its own view before this destructor
    // runs. A view that lives on must lose the click handler, which holds a pointer to this
    // object, and its parent, which would delete it as a child.
    if (!FView)
      return;
    QObject::disconnect(FClick);
    FView->hide();
    FView->setParent(nullptr, FView->windowFlags()); // the list outlives the cell
  }

  QWidget *Widget() override { return FView; }
  void Select(const QVariant &value) override { FocusRow(FView->FindRow(FValueColumn, value)); }
  bool SelectPrefix(const QString &text) override
  {
    int found = -1;
    for (int row = 0; row < FView->RowCount(); ++row) {
      const QString entry = FView->Text(row, FTextColumn);
      const bool isWhole = entry.compare(text, Qt::CaseInsensitive) == 0; // "H21", wherever "H21A" stands in the list
      // The first entry with the prefix is kept, but a whole match further down replaces it and
      // ends the search. Without a match the focus stays where it was.
      if (isWhole || (found < 0 && entry.startsWith(text, Qt::CaseInsensitive)))
        found = row;
      if (isWhole)
        break;
    }
    FocusRow(found);
    return found >= 0;
  }
  // The lower limit comes first, so an empty list gives -1, which FocusRow ignores. With 5 rows
  // and row 3 focused, +10 leads to 4 and -10 to 0.
  void MoveBy(int entries) override { FocusRow(qMin(qMax(FView->FocusedRow() + entries, 0), FView->RowCount() - 1)); }
  // No result means that nothing is chosen; a result holding an invalid value is a choice all the
  // same.
  std::optional<QVariant> Selected() const override
  {
    const int row = FView->FocusedRow();
    return row < 0 ? std::nullopt : std::optional(FView->Value(row, FValueColumn));
  }
  QSize Size(int cellWidth) const override { return FView->SizeForRows(MaxListRows).expandedTo(QSize(cellWidth, 0)); }

protected:
  void FocusRow(int row)
  {
    if (row >= 0)
      FView->FocusRow(row);
  }

  QPointer<TGridView> FView;

private:
  QString FValueColumn, FTextColumn;
  QMetaObject::Connection FClick;
};

// A fixed list is made anew each time.
class TItemsDropDown : public TRowsDropDown
{
public:
  explicit TItemsDropDown(const QList<TGridItem> &items)
      : TItemsDropDown(std::make_unique<TGridView>("items"), items)
  {
  }

private:
  // The base class is built before FOwned and needs the view, so the view arrives as a parameter
  // and is moved into the member only afterwards.
  TItemsDropDown(std::unique_ptr<TGridView> view, const QList<TGridItem> &items)
      : TRowsDropDown(view.get(), "Value", "Text"),
        FOwned(std::move(view))
  {
    FOwned->SetShowHeader(false);
    FOwned->AddColumns({{"Text", {}, 100}, {"Value", {}, 0, {}, coHidden}});
    // Captures a copy of the items, because the handler runs long after the constructor's argument
    // may be gone.
    FOwned->OnDrawCell = [items](TGridCellLook &cell) {
      for (const TGridItem &item : items)
        if (item.Value == cell.Record.Value("Value"))
          cell.Picture = item.Picture;
    };
    for (const TGridItem &item : items)
      FOwned->AppendRow({TGridView::Translated(item.Text), item.Value});
    FOwned->FitColumns();
  }
  std::unique_ptr<TGridView> FOwned;
};

// A calendar, and below it a button for no date.
class TCalendarDropDown : public TGridDropDown
{
public:
  TCalendarDropDown()
  {
    FCalendar->setLocale(TGridView::Style().Calendar);
    FCalendar->setGridVisible(false);
    FCalendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    FCalendar->setDateEditEnabled(false); // dates are typed into the field; this editor leaks when it is closed
    auto *clear = new QPushButton(TGridView::Translated("LoeschenDel"), FPanel.get());
    // A click on the button leaves the keyboard focus where it is.
    clear->setFocusPolicy(Qt::NoFocus);
    auto *layout = new QVBoxLayout(FPanel.get());
    layout->setContentsMargins(1, 1, 1, 1);
    layout->addWidget(FCalendar);
    layout->addWidget(clear);
    QObject::connect(FCalendar, &QCalendarWidget::clicked, FPanel.get(), [this] { OnPicked(); });
    QObject::connect(clear, &QPushButton::clicked, FPanel.get(), [this] {
      // Must be set before OnPicked, since Selected() looks at it to return an invalid value
      // instead of the marked date.
      FCleared = true;
      OnPicked();
    });
  }
  QWidget *Widget() override { return FPanel.get(); }
  void Select(const QVariant &value) override
  {
    FCleared = false;
    // A cell without a valid date opens the calendar at today.
    FCalendar->setSelectedDate(value.toDate().isValid() ? value.toDate() : QDate::currentDate());
  }
  void MoveBy(int days) override { FCalendar->setSelectedDate(FCalendar->selectedDate().addDays(days)); }
  std::optional<QVariant> Selected() const override { return FCleared ? QVariant() : FCalendar->selectedDate(); }
  QSize Size(int) const override { return FPanel->sizeHint(); }

private:
  // Has to stand before FCalendar, whose initializer uses it as parent; the panel also deletes the
  // calendar.
  std::unique_ptr<QFrame> FPanel = std::make_unique<QFrame>();
  QCalendarWidget *FCalendar = new QCalendarWidget(FPanel.get());
  bool FCleared = false;
};

} // namespace

std::unique_ptr<TGridDropDown> TGridDateEditor::CreateDropDown()
{
  return std::make_unique<TCalendarDropDown>();
}

// --- a fixed list

QString TGridListEditor::DisplayText(const QVariant &value) const
{
  // A value that is not in the list is shown as its own text, not hidden.
  const auto item = std::ranges::find(Items, value, &TGridItem::Value);
  return item != Items.end() ? TGridView::Translated(item->Text) : value.toString();
}

QIcon TGridListEditor::Picture(const QVariant &value) const
{
  const auto item = std::ranges::find(Items, value, &TGridItem::Value);
  return item != Items.end() ? item->Picture : QIcon();
}

// Case and outer blanks of the input do not matter. The items come before the test for an empty
// input, so that an item with an empty text can still deliver its value.
TGridInput TGridListEditor::TextToValue(const QString &text) const
{
  for (const TGridItem &item : Items)
    if (TGridView::Translated(item.Text).compare(text.trimmed(), Qt::CaseInsensitive) == 0)
      return {true, item.Value, {}};
  if (text.trimmed().isEmpty())
    return {};
  return {false, {}, TGridView::Translated("Ungueltige Eingabe")};
}

std::unique_ptr<TGridDropDown> TGridListEditor::CreateDropDown()
{
  return std::make_unique<TItemsDropDown>(Items);
}

std::unique_ptr<TGridEditor> TGridListEditor::FilterEditor() const
{
  auto editor = std::make_unique<TGridListEditor>();
  editor->Items = Items;
  return editor;
}

TGridEditorFactory GridList(const QList<TGridItem> &items)
{
  // The items are copied into the factory, which can therefore be used after the caller's list is
  // gone.
  return GridCell<TGridListEditor>([=](auto &editor) { editor.Items = items; });
}

// --- the records of another table

// What another computer has added can be chosen too.
std::unique_ptr<TGridDropDown> TGridLookupEditor::CreateDropDown()
{
  try {
    FList->Table()->Refresh();
  } catch (const EDatabaseError &) { // the network is away: the list is as it was
  }
  // The editor keeps the list and the drop-down only borrows it, so columns and filter survive
  // closing.
  return std::make_unique<TRowsDropDown>(FList.get(), FKeyField, FTextColumn);
}
