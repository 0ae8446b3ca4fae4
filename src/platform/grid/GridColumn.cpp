#include "platform/grid/GridColumn.h"

#include "platform/grid/GridView.h"

TGridColumn::TGridColumn(TGridView *view, const TGridColumnDef &def)
    : FView(view),
      FName(def.Name),
      FField(def.Name),
      FCaption(TGridView::Translated(def.Caption.isEmpty() ? def.Name : def.Caption)),
      FEditor(def.Editor ? def.Editor() : std::make_unique<TGridTextEditor>()),
      FWidth(def.Width),
      FBand(def.Band),
      FLine(def.Line),
      FOptions(def.Options),
      FOwnEditor(def.Editor != nullptr)
{
}

TGridColumn::~TGridColumn() = default;

void TGridColumn::SetField(const QString &field)
{
  FField = field;
  FView->ColumnsChanged(TGridView::ccRows);
}

void TGridColumn::SetCaption(const QString &caption)
{
  FCaption = caption;
  FView->ColumnsChanged(TGridView::ccPlaces);
}

QString TGridColumn::ChooserCaption() const
{
  return FCaption.simplified();
}

void TGridColumn::SetWidth(int width)
{
  FWidth = std::max(width, MinimumWidth);
  FView->ColumnsChanged(TGridView::ccPlaces);
}

void TGridColumn::SetVisible(bool visible)
{
  SetOption(coHidden, !visible);
}

void TGridColumn::SetLine(int line)
{
  FLine = line;
  FView->ColumnsChanged(TGridView::ccPlaces);
}

Qt::Alignment TGridColumn::Alignment() const
{
  return FAlignment.value_or(FEditor->Alignment());
}

void TGridColumn::SetAlignment(Qt::Alignment alignment)
{
  FAlignment = alignment;
  FView->ColumnsChanged(TGridView::ccPlaces);
}

int TGridColumn::Index() const
{
  return static_cast<int>(FView->Columns().indexOf(this));
}

void TGridColumn::SetOption(TGridColumnOption option, bool on)
{
  if (HasOption(option) == on)
    return;
  FOptions ^= option;
  FView->ColumnsChanged(option == coUnbound ? TGridView::ccRows : TGridView::ccPlaces);
}

bool TGridColumn::SortsByText() const
{
  return FSortsByText.value_or(FEditor->SortsByText());
}

void TGridColumn::SetSortsByText(bool byText)
{
  FSortsByText = byText;
  FView->ColumnsChanged(TGridView::ccRows);
}
