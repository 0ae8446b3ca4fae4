#include "platform/grid/GridFilterList.h"

#include "platform/grid/GridRows.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Collation.h"
#include "platform/windows/Abort.h"

namespace {

// What the column shows now, in its order, also in rows that it hides itself.
QStringList DistinctTexts(const TGridRows &rows, const TGridColumn &column)
{
  const TCollation &collation = *TCollation::Find(rows.Source().Locale());
  std::map<std::string, QString> texts; // by their place in the order
  for (int record = 0; record < rows.Source().Count(); ++record)
    if (const QString text = rows.Text(record, column); !text.isEmpty())
      texts.emplace(collation.Key(text), text);
  QStringList sorted;
  for (const auto &[key, text] : texts)
    sorted += text;
  return sorted;
}

} // namespace

TGridFilterList::TGridFilterList(TGridView &view, TGridColumn &column)
    : QListWidget(&view),
      FView(view),
      FColumn(column)
{
  setWindowFlags(Qt::Popup);
  setAttribute(Qt::WA_DeleteOnClose);
  setFont(view.font());
  QStringList ticked;
  for (const TGridFilterTerm &term : view.Filter())
    if (term.Column == &column && term.ByText)
      for (const QVariant &value : term.Values)
        ticked += value.toString();
  for (const QString &text : DistinctTexts(view.Rows(), column)) {
    auto *item = new QListWidgetItem(text, this);
    item->setFlags(item->flags() | Qt::ItemIsUserCheckable);
    item->setCheckState(ticked.contains(text) ? Qt::Checked : Qt::Unchecked);
  }
  Connect(this, &QListWidget::itemChanged, this, [this] { Apply(); });
}

QStringList TGridFilterList::Texts() const
{
  QStringList texts;
  for (int row = 0; row < count(); ++row)
    texts += item(row)->text();
  return texts;
}

QStringList TGridFilterList::Ticked() const
{
  QStringList texts;
  for (int row = 0; row < count(); ++row)
    if (item(row)->checkState() == Qt::Checked)
      texts += item(row)->text();
  return texts;
}

bool TGridFilterList::Toggle(const QString &text)
{
  const QList<QListWidgetItem *> found = findItems(text, Qt::MatchExactly);
  if (found.isEmpty())
    return false;
  setCurrentItem(found[0]);
  found[0]->setCheckState(found[0]->checkState() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
  return true;
}

void TGridFilterList::Apply()
{
  QVariantList values;
  for (const QString &text : Ticked())
    values += text;
  if (values.isEmpty())
    FView.SetColumnFilter(&FColumn, {});
  else
    FView.SetColumnFilter(&FColumn, TGridFilterTerm{&FColumn, TGridOperator::InList, values, true});
}
