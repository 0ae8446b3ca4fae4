#pragma once
// One table of a data file: its records in memory, shared by all cursors, and the way to change them in both places.

#include "platform/tables/Sqlite.h"
#include "platform/tables/Store.h"

#include <QDeadlineTimer>
#include <QSet>

class TDataFile;

class TSharedTable : public std::enable_shared_from_this<TSharedTable>
{
public:
  TSharedTable(TDataFile &file, qint64 id, const QString &name, const TTableDef &def, int localeId);
  TDataFile &File;
  const qint64 Id; // in the file's list of tables
  const QString Name;
  TStore Store;

  // --- changes, only inside TDataFile::Write; they throw before anything has changed
  TRow Add(TCells cells);
  void Change(TRow row, const TCells &cells);
  void Remove(TRow row);
  int HighestValue(int field); // 0 when no record has one
  int NextValue(int field, int minimum);

  // --- who has it open
  void Open(bool exclusive); // throws Locked or ExclusiveNeeded
  void Close();
  int OpenCount() const { return FOpen; }
  void Lock(); // others read but do not write; locks of this program's cursors are counted
  void Unlock();

  // --- reading from the file
  void Connect(); // to the file as it is open now
  void Disconnect();
  void StartLoading();
  bool Load(const QDeadlineTimer &portion); // all records since then; false when there are more
  void TakeOver(qint64 id);                 // a record that another computer changed, added or deleted
  void WriteCopy(TConnection &copy) const;

private:
  void Read(const TStatement &statement, TCells &cells);
  void Write(TStatement &statement, qint64 id, const TCell *cells) const;
  void GiveNumber(TCells &cells);
  void CheckUnlocked();
  void CheckKeys(const TCells &cells, TRow except);
  void Changed();

  TStatement FAdd, FChange, FDelete, FReadOne, FReadAll, FReadNumber, FWriteNumber;
  bool FIsLoading = false;
  qint64 FLoaded = 0; // the last record that was loaded
  QSet<qint64> FGone; // records in memory that have not been found in the file
  int FAutoField = -1, FOpen = 0, FLocks = 0;
  qint64 FLastNumber = 0; // of the AutoInc field
  bool FExclusive = false;
  quint64 FCheckedIn = 0; // the transaction that found the table unlocked
};
using TSharedTablePtr = std::shared_ptr<TSharedTable>;

// Holds a table open for itself alone.
class TExclusiveUse
{
public:
  TExclusiveUse(TDataFile &file, const QString &table);
  ~TExclusiveUse() { FTable->Close(); }
  Q_DISABLE_COPY(TExclusiveUse)
  TSharedTable *operator->() const { return FTable.get(); }

private:
  const TSharedTablePtr FTable;
};
