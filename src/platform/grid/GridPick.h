#pragma once
// Cells whose value is picked from a list that drops down: a fixed list of values, or the records of another table.

#include "platform/grid/GridColumn.h"
#include "platform/grid/GridEditor.h"

#include <QHash>
#include <QPointer>

class TGridView;
class TTable;

struct TGridItem {
  QVariant Value; // invalid = the text for Null
  MLText Text;
  QIcon Picture;
};

// A stored value with its text, and with a picture where there is one.
class TGridListEditor : public TGridEditor
{
public:
  QString DisplayText(const QVariant &value) const override;
  QIcon Picture(const QVariant &value) const override;
  bool SortsByText() const override { return true; }
  TGridInput TextToValue(const QString &text) const override;
  TGridButton Button() const override { return TGridButton::DropDown; }
  bool CompletesText() const override { return true; }
  std::unique_ptr<TGridDropDown> CreateDropDown() override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  QList<TGridItem> Items;
  bool ShowText = true; // false = only the picture
};

// The key of a record of another table, shown as one of its texts. The list that drops down is a view of its own, which
// a window may give more columns, another order, a filter or a text when empty.
class TGridLookupEditor : public TGridEditor
{
public:
  TGridLookupEditor(TTable *table, const QString &keyField, const QString &textColumn, const TGridColumns &columns);
  ~TGridLookupEditor() override;
  QString DisplayText(const QVariant &value) const override;
  bool SortsByText() const override { return true; }
  TGridInput TextToValue(const QString &text) const override;
  TGridButton Button() const override { return TGridButton::DropDown; }
  bool CompletesText() const override { return true; }
  std::unique_ptr<TGridDropDown> CreateDropDown() override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  TGridView *List() const { return FList.get(); }
  bool IsStored(const QVariant &value) const; // now, whatever the list still shows
  MLText Unbekannt = "Ungueltige Eingabe";    // what a text is told that is not in the list

private:
  const QHash<QString, QString> &Texts() const;

  std::shared_ptr<TGridView> FList; // shared with the editor of a filter
  QString FKeyField, FTextColumn;
  mutable QHash<QString, QString> FTexts; // by the key
  mutable int FVersion = -1;              // of the records that they were taken from
};

TGridEditorFactory GridList(const QList<TGridItem> &items);
// The text column is one of the columns of the list; without any it is a field.
TGridEditorFactory GridLookup(TTable *table, const QString &keyField, const QString &textColumn,
                              const TGridColumns &columns = {});
