/*
 * Edits a cell that stores a key by showing the text that belongs to it, taken from a list view
 * over another table. DisplayText goes from key to text through a hash of all records; TextToValue
 * goes from text to key through the rows the list shows now. Copies of an editor share the list.
 */
#include "platform/grid/GridPick.h"
#include "platform/grid/GridRows.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Table.h"

TGridLookupEditor::TGridLookupEditor(TTable *table, const QString &keyField, const QString &textColumn,
                                     const TGridColumns &columns)
    : FList(std::make_shared<TGridView>("list")),
      FKeyField(keyField),
      FTextColumn(textColumn)
{
  FList->setWindowFlags(Qt::ToolTip | Qt::FramelessWindowHint);
  FList->AddColumns(columns.isEmpty() ? TGridColumns{{textColumn, {}, 160, {}, coNone, 1}} : columns);
  FList->SetShowHeader(columns.size() > 1);
  FList->SetListTable(table);
}

TGridLookupEditor::~TGridLookupEditor() = default;

// The list may be filtered to what can be chosen now; the texts are those of all records.
const QHash<QString, QString> &TGridLookupEditor::Texts() const
{
  // Notes the new version and compares the old one in one step, so the hash is rebuilt only after
  // the data changed.
  if (std::exchange(FVersion, FList->FDataVersion) == FList->FDataVersion)
    return FTexts;
  FTexts.clear();
  const TGridRows &rows = *FList->FRows;
  for (int record = 0; record < rows.Source().Count(); ++record) {
    const TGridRecord each(rows, record);
    FTexts.insert(each.Str(FKeyField), each.Text(FTextColumn));
  }
  return FTexts;
}

QString TGridLookupEditor::DisplayText(const QVariant &value) const
{
  if (!value.isValid())
    return {};
  const QString key = value.toString();
  const auto text = Texts().constFind(key);
  return text != Texts().constEnd() ? *text : "??? " + key;
}

TGridInput TGridLookupEditor::TextToValue(const QString &text) const
{
  if (text.trimmed().isEmpty())
    return {};
  // Case does not matter, and of several equal texts the first row wins.
  for (int row = 0; row < FList->RowCount(); ++row)
    if (FList->Text(row, FTextColumn).compare(text.trimmed(), Qt::CaseInsensitive) == 0)
      return {true, FList->Value(row, FKeyField), {}};
  return {false, {}, TGridView::Translated(Unbekannt)};
}

bool TGridLookupEditor::IsStored(const QVariant &value) const
{
  // A table object of its own, so the search does not move the one of the list.
  TTable stored(FList->Table()->Folder(), FList->Table()->TableName());
  stored.Open();
  return stored.Locate(FKeyField, value);
}

std::unique_ptr<TGridEditor> TGridLookupEditor::FilterEditor() const
{
  return std::make_unique<TGridLookupEditor>(*this);
}

TGridEditorFactory GridLookup(TTable *table, const QString &keyField, const QString &textColumn,
                              const TGridColumns &columns)
{
  // Captures copies of the names and columns but just the pointer to the table, which must still
  // exist when an editor is made.
  return [=] { return std::make_unique<TGridLookupEditor>(table, keyField, textColumn, columns); };
}
