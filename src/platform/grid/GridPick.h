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
  QString Text;   // native text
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
  std::unique_ptr<TGridDropDown> CreateDropDown() override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  QList<TGridItem> Items;
  bool ShowText = true; // false = only the picture
};

// The key of a record of another table, shown as one of its fields. The list that drops down is a view of its own:
// more columns, another order, a filter, a text when empty.
class TGridLookupEditor : public TGridEditor
{
public:
  TGridLookupEditor(TTable *table, const QString &keyField, const QString &textField);
  ~TGridLookupEditor() override;
  QString DisplayText(const QVariant &value) const override;
  bool SortsByText() const override { return true; }
  TGridInput TextToValue(const QString &text) const override;
  TGridButton Button() const override { return TGridButton::DropDown; }
  std::unique_ptr<TGridDropDown> CreateDropDown() override;
  std::unique_ptr<TGridEditor> FilterEditor() const override;

  TGridView *List() const { return FList.get(); }
  std::function<QString(TTable &record)> OnGetText; // another text than the field, for example "Lund, OK Lund"
  QString UnknownText = QStringLiteral("???");      // before the number that has no record

private:
  class TTexts;
  std::unique_ptr<TGridView> FList;
  std::unique_ptr<TTexts> FTexts;
  QString FKeyField, FTextField;
};

TGridEditorFactory GridList(const QList<TGridItem> &items);
// The columns of the list; none = the text field alone.
TGridEditorFactory GridLookup(TTable *table, const QString &keyField, const QString &textField,
                              const TGridColumns &columns = {});
