#pragma once
// A cursor of one's own on a table of the open event, or of an archive, for the length of a function. It shows no
// message, so it may be used inside a batch; errors are thrown.
//
//     TWKCursor klasse("Teiln", {{"KatNr", "=", 5}});
//     klasse.ChangeAll({{"KatNr", 6}});

#include "eventdb/tables/WKTables.h"
#include "platform/tables/Table.h"

class TUrWKDaten;

class TWKCursor : public TTable
{
public:
  explicit TWKCursor(const QString &tableName, const QList<TFilterTerm> &terms = {});
  TWKCursor(const TUrWKDaten &daten, const QString &tableName, const QList<TFilterTerm> &terms = {});

  bool IsEmpty() const { return RecordCount() == 0; }
  int Add(const TDefaults &werte); // with the defaults of its table; answers its number, the next one unless given
  void Change(const TDefaults &werte);
  int ChangeAll(const TDefaults &werte); // answers how many
  void DeleteAll();

private:
  const TUrWKDaten &Daten;
};

void SetWerte(TTable &table, const TDefaults &werte); // in the record in edit
TDefaults GetWerte(const TTable &table, const QStringList &fields);
