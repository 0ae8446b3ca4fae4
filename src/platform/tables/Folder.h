#pragma once
// Data folders: one SQLite file "WKCfg.Dat" holds all tables of an event or archive folder; its presence marks the
// folder as a data folder. In any other folder each table is a file of its own, "<name>.DAT".

#include "platform/tables/TableDef.h"

#include <QStringList>
#include <functional>
#include <memory>

// --- tables without opening them
bool IsDataFolder(const QString &folder);     // creates nothing
void CreateDataFolder(const QString &folder); // makes the folder and its empty file; an existing one stays
QStringList TableNames(const QString &folder);
bool TableExists(const QString &folder, const QString &table);
void CreateTable(const QString &folder, const TTableDef &def,
                 int localeId = 0); // over an existing one: its data is gone
void DeleteTable(const QString &folder, const QString &table);
void EmptyTable(const QString &folder, const QString &table); // needs exclusive access
TTableDef ReadTableDef(const QString &folder, const QString &table);
int ReadTableLocale(const QString &folder, const QString &table);
// Reads the tables of a data folder that are opened next. Over a network all together take a fraction of the time.
// While it goes on it tells how many are left.
void LoadTables(const QString &folder, const QStringList &tables, const std::function<void(int left)> &tell);
// Copies the table with its data, over an existing one.
void CopyTable(const QString &folder, const QString &table, const QString &newFolder, const QString &newTable);
// Gives the table another layout in one transaction. Records are kept by field name; init fills the fields that are
// new.
void RebuildTable(const QString &folder, const TTableDef &def, int localeId = 0,
                  const std::function<void(class TTable &)> &init = {});
// Can nobody else, neither a cursor of this program nor another computer, have it open?
bool CanOpenExclusive(const QString &folder, const QString &table);

// --- whole folders
// Journals, lock files and unfinished copies. They stay beside the data files, belong into no backup and are taken
// from none; whoever deletes a data file deletes them too.
bool IsEngineFile(const QString &name);
// A consistent copy of all tables, also while others work in the folder.
void CopyDataFolder(const QString &folder, const QString &newFolder);
// Ends every connection of this program to the folder, so that its files may be replaced or deleted, and takes back
// what a killed program has left half written. Tables that were open are closed. An empty folder name means all
// folders.
void CloseDataFolder(const QString &folder);
// Checks the files. What can still be read of a damaged one moves to a new file, the damaged one stays beside it as
// "<name>.defekt". The answer lists what was found; empty = sound. Needs exclusive access.
QStringList RepairDataFolder(const QString &folder);
// The same for a table that is a file of its own, before it is used. One of which nothing can be read makes way for a
// new one.
void RepairIfDamaged(const QString &folder, const QString &table);

// --- text order
struct TTableLocale {
  int Id;
  QString Name;
};
QList<TTableLocale> TableLocales();
bool IsLocaleAvailable(int id);
int SystemTableLocale(); // for new tables; 0 when the user's language needs no order of its own
// Compares texts as the indexes do, the same on every computer: umlauts and accents count as their letters and decide
// only between otherwise equal texts, so "Muller" stands beside "Müller" but is not the same; case never counts.
int CompareTexts(const QString &a, const QString &b, int localeId = 0);

// Several changes as one: all tables of the folder go back to their former state unless Commit is reached. Nobody else
// writes meanwhile, so ask the user before, not inside. Batches may lie inside each other: one that ends without Commit
// takes back its own changes only, and what the others committed lasts with the outermost one.
//     TBatch batch(folder);
//     DeleteRecords(...);
//     batch.Commit();
class TBatch
{
public:
  explicit TBatch(const QString &folder);
  ~TBatch();
  Q_DISABLE_COPY(TBatch)
  void Commit();

private:
  std::unique_ptr<class TBatchImpl> d;
};

// Highest value + 1, at least the minimum, over all records; empty field name = first field. Only inside a batch is it
// sure that no other computer takes the same number; for a single new record use TTable::NumberOnPost.
int NextNumber(const QString &folder, const QString &table, const QString &field, int minimum);
