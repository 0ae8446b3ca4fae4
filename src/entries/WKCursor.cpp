/*
 * Opens a table of an event with an optional filter and writes records from lists of field names
 * and values. The values go through SetWerte, which needs a record in edit, so each writing method
 * opens the record first and posts it afterwards.
 */
#include "entries/WKCursor.h"

#include "eventdb/event/TolvaWKDaten.h"

TWKCursor::TWKCursor(const QString &tableName, const QList<TFilterTerm> &terms)
    : TWKCursor(*WKDaten, tableName, terms)
{
}

TWKCursor::TWKCursor(const TUrWKDaten &daten, const QString &tableName, const QList<TFilterTerm> &terms)
    : TTable(daten.aktWKVerz, daten.NameOf(tableName)),
      Daten(daten)
{
  SetFilterTerms(terms);
  SetFiltered(!terms.isEmpty());
  Open();
}

int TWKCursor::Add(const TDefaults &werte)
{
  Append();
  Daten.InitRec(*this);
  SetWerte(*this, werte);
  // Field 0 is the number of the record. It is final only after Post, so it is read there.
  if (IsNull(0))
    NumberOnPost(0);
  Post();
  return Int(0);
}

void TWKCursor::Change(const TDefaults &werte)
{
  Edit();
  SetWerte(*this, werte);
  Post();
}

int TWKCursor::ChangeAll(const TDefaults &werte)
{
  // Counted first, as the new values may take records out of the filter.
  const int count = RecordCount();
  for (First(); !Eof(); Next())
    Change(werte);
  return count;
}

void TWKCursor::DeleteAll()
{
  for (First(); !Eof(); Next())
    Delete();
}

void SetWerte(TTable &table, const TDefaults &werte)
{
  for (const auto &[field, value] : werte)
    table.Set(field, value);
}

TDefaults GetWerte(const TTable &table, const QStringList &fields)
{
  TDefaults werte;
  for (const QString &field : fields)
    werte += {field, table.Value(field)};
  return werte;
}
