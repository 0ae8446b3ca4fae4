#include "platform/tables/SharedTable.h"

#include "platform/tables/DataFile.h"
#include "platform/tables/Schema.h"

#include <QScopeGuard>

TSharedTable::TSharedTable(TDataFile &file, qint64 id, const QString &name, const TTableDef &def, int localeId)
    : File(file),
      Id(id),
      Name(name),
      Store(def, localeId)
{
  for (int i = 0; i < Store.Layout.Count(); ++i)
    if (Store.Layout.Field(i).Type == TFieldType::AutoInc)
      FAutoField = i;
  if (!File.IsMemory())
    Connect();
}

void TSharedTable::Connect()
{
  const QString table = Quoted(Store.Layout.Def.Name);
  const QString values = QString("INTO %1 VALUES(?%2)").arg(table, QString(",?").repeated(Store.Layout.Count()));
  FAdd = File.Db().Prepare("INSERT " + values, Name);
  FChange = File.Db().Prepare("REPLACE " + values, Name);
  if (FAutoField >= 0) {
    FReadNumber = File.Db().Prepare("SELECT LastNumber FROM _tables WHERE Id=?", Name);
    FWriteNumber = File.Db().Prepare("UPDATE _tables SET LastNumber=? WHERE Id=?", Name);
  }
  FDelete = File.Db().Prepare(QString("DELETE FROM %1 WHERE _id=?").arg(table), Name);
  FReadOne = File.Db().Prepare(QString("SELECT * FROM %1 WHERE _id=?").arg(table), Name);
  FReadAll = File.Db().Prepare(QString("SELECT * FROM %1 WHERE _id>? ORDER BY _id").arg(table), Name);
}

void TSharedTable::Disconnect()
{
  for (TStatement *statement : {&FAdd, &FChange, &FReadNumber, &FWriteNumber, &FDelete, &FReadOne, &FReadAll})
    *statement = {};
}

// --- reading

void TSharedTable::Read(const TStatement &statement, TCells &cells)
{
  for (int i = 0; i < Store.Layout.Count(); ++i) {
    TCell &cell = cells[i];
    const int column = i + 1;
    if (statement.IsNull(column))
      cell = {};
    else if (Store.Layout.Field(i).Type == TFieldType::Text)
      cell = Store.Texts.Cell(statement.Str(column));
    else if (Store.Layout.Field(i).Type == TFieldType::Float)
      cell.Float = statement.Float(column);
    else
      cell.Int = statement.Int(column);
  }
}

void TSharedTable::StartLoading()
{
  FIsLoading = true;
  FLoaded = 0;
  FGone.clear();
  Store.ForEach([this](TRow row) { FGone.insert(Store.Id(row)); });
}

bool TSharedTable::Load(const QDeadlineTimer &portion)
{
  if (!FIsLoading)
    return true;
  Changed();
  const auto endReading = qScopeGuard([this] { FReadAll.Reset(); });
  TCells cells(Store.Layout.Count());
  for (FReadAll.With(FLoaded); FReadAll.Step();) {
    FLoaded = FReadAll.Int(0);
    FGone.remove(FLoaded);
    Read(FReadAll, cells);
    if (const TRow row = Store.Find(FLoaded); !row)
      Store.Add(FLoaded, cells.data());
    else if (!std::equal(cells.begin(), cells.end(), Store.Cells(row)))
      Store.Change(row, cells.data());
    if (portion.hasExpired())
      return false;
  }
  for (const qint64 id : std::exchange(FGone, {}))
    if (const TRow row = Store.Find(id))
      Store.Remove(row);
  FIsLoading = false;
  return true;
}

void TSharedTable::TakeOver(qint64 id)
{
  const TRow row = Store.Find(id);
  TCells cells(Store.Layout.Count());
  if (FReadOne.With(id).Step()) {
    Read(FReadOne, cells);
    FReadOne.Reset();
    if (row)
      Store.Change(row, cells.data());
    else
      Store.Add(id, cells.data());
  } else if (row)
    Store.Remove(row);
  Changed();
}

// --- writing

void TSharedTable::Write(TStatement &statement, qint64 id, const TCell *cells) const
{
  statement.With(id);
  for (int i = 0; i < Store.Layout.Count(); ++i) {
    if (cells[i].IsNull())
      statement.BindNull(i + 2);
    else if (Store.Layout.Field(i).Type == TFieldType::Text)
      statement.Bind(i + 2, cells[i].Text->Text);
    else if (Store.Layout.Field(i).Type == TFieldType::Float)
      statement.Bind(i + 2, cells[i].Float);
    else
      statement.Bind(i + 2, cells[i].Int);
  }
  statement.Run();
}

void TSharedTable::WriteCopy(TConnection &copy) const
{
  const TTableDef &def = Store.Layout.Def;
  copy.Run(CreateTableSql(def).toUtf8().constData());
  const QString values = QString(",?").repeated(Store.Layout.Count());
  TStatement add = copy.Prepare("INSERT INTO " + Quoted(def.Name) + " VALUES(?" + values + ')');
  Store.ForEach([&](TRow row) { Write(add, Store.Id(row), Store.Cells(row)); });
}

TRow TSharedTable::Add(TCells cells)
{
  CheckUnlocked();
  GiveNumber(cells);
  CheckKeys(cells, {});
  qint64 id = 0;
  File.WriteOut([&] {
    id = File.LogChange(Id);
    if (!File.IsMemory())
      Write(FAdd, id, cells.data());
  });
  const TRow row = Store.Add(id, cells.data());
  File.OnUndo([table = shared_from_this(), id] { table->Store.Remove(table->Store.Find(id)); });
  Changed();
  return row;
}

void TSharedTable::Change(TRow row, const TCells &cells)
{
  CheckUnlocked();
  CheckKeys(cells, row);
  const qint64 id = Store.Id(row);
  File.WriteOut([&] {
    File.LogChange(Id, id);
    if (!File.IsMemory())
      Write(FChange, id, cells.data());
  });
  const TCell *old = Store.Cells(row);
  File.OnUndo([table = shared_from_this(), id, old = TCells(old, old + cells.size())] {
    table->Store.Change(table->Store.Find(id), old.data());
  });
  Store.Change(row, cells.data());
  Changed();
}

void TSharedTable::Remove(TRow row)
{
  CheckUnlocked();
  const qint64 id = Store.Id(row);
  File.WriteOut([&] {
    File.LogChange(Id, id);
    if (!File.IsMemory())
      FDelete.With(id).Run();
  });
  const TCell *old = Store.Cells(row);
  File.OnUndo([table = shared_from_this(), id, old = TCells(old, old + Store.Layout.Count())] {
    table->Store.Add(id, old.data());
  });
  Store.Remove(row);
  Changed();
}

void TSharedTable::Changed()
{
  File.TellLater(shared_from_this());
}

// The number last given is kept, so that the one of a deleted record does not come again.
void TSharedTable::GiveNumber(TCells &cells)
{
  if (FAutoField < 0)
    return;
  TCell &number = cells[FAutoField];
  if (!File.IsMemory() && FReadNumber.With(Id).Step()) {
    FLastNumber = FReadNumber.Int(0);
    FReadNumber.Reset();
  }
  const qint64 last = std::max<qint64>(FLastNumber, HighestValue(FAutoField));
  if (number.IsNull())
    number.Int = last + 1;
  FLastNumber = std::max(last, number.Int);
  if (!File.IsMemory())
    File.WriteOut([this] { FWriteNumber.With(FLastNumber, Id).Run(); });
}

int TSharedTable::HighestValue(int field)
{
  if (TIndex *index = Store.IndexOn(field)) {
    const TSharedRows rows = index->Rows();
    const TCell *last = rows->empty() ? nullptr : Store.Cells(rows->back().Row);
    return last && !last[field].IsNull() ? int(last[field].Int) : 0;
  }
  qint64 highest = 0;
  Store.ForEach([&](TRow row) {
    const TCell cell = Store.Cells(row)[field];
    if (!cell.IsNull())
      highest = std::max(highest, cell.Int);
  });
  return int(highest);
}

// After the greatest number of all it is that one again, which a key then refuses.
int TSharedTable::NextValue(int field, int minimum)
{
  return std::max(std::min(HighestValue(field), std::numeric_limits<int>::max() - 1) + 1, minimum);
}

void TSharedTable::CheckKeys(const TCells &cells, TRow except)
{
  for (const auto &index : Store.Indexes()) {
    const bool isUnique = index->Def.Unique || index->Def.Name.isEmpty();
    const std::vector<int> &fields = index->Fields;
    if (!isUnique || fields.empty())
      continue;
    if (except && std::all_of(fields.begin(), fields.end(),
                              [&](int field) { return cells[field] == Store.Cells(except)[field]; }))
      continue;
    TCells key;
    for (int field : fields)
      key.push_back(cells[field]);
    if (std::all_of(key.begin(), key.end(), [](TCell cell) { return cell.IsNull(); }))
      continue; // only wholly empty keys may repeat
    const TSharedRows rows = index->Rows();
    const auto [first, last] = index->Range(*rows, key.data(), key.size());
    for (size_t i = first; i < last; ++i) {
      const TCell *other = Store.Cells((*rows)[i].Row);
      const bool isSame = index->Def.CaseInsensitive || std::all_of(fields.begin(), fields.end(), [&](int field) {
                            return cells[field] == other[field];
                          });
      if (isSame && (*rows)[i].Row != except)
        throw ETableError(ETableError::KeyExists, Name,
                          QString("Schluessel %1 schon vorhanden").arg(index->Def.Fields));
    }
  }
}

// --- locks

TExclusiveUse::TExclusiveUse(TDataFile &file, const QString &table)
    : FTable(file.OpenTable(table, true))
{
}

void TSharedTable::Open(bool exclusive)
{
  if (FExclusive)
    throw ETableError(ETableError::Locked, Name, "Die Tabelle ist exklusiv geoeffnet");
  const bool isFree = exclusive    ? FOpen == 0 && File.Take(Name, TFileLocks::Open, TFileLocks::Exclusive)
                      : FOpen == 0 ? File.Take(Name, TFileLocks::Open, TFileLocks::Shared)
                                   : true;
  if (!isFree)
    throw ETableError(exclusive ? ETableError::ExclusiveNeeded : ETableError::Locked, Name,
                      exclusive ? "Die Tabelle ist auch anderswo geoeffnet"
                                : "Die Tabelle ist anderswo exklusiv geoeffnet");
  FExclusive = exclusive;
  ++FOpen;
}

void TSharedTable::Close()
{
  FExclusive = false;
  if (--FOpen == 0)
    File.Take(Name, TFileLocks::Open, TFileLocks::None);
}

void TSharedTable::Lock()
{
  if (FLocks == 0) {
    if (!File.Take(Name, TFileLocks::Write, TFileLocks::Exclusive))
      throw ETableError(ETableError::Locked, Name, "Die Tabelle ist anderswo gesperrt");
    try {
      File.Write([] {}); // whoever was writing has finished after this
    } catch (...) {
      File.Take(Name, TFileLocks::Write, TFileLocks::None);
      throw;
    }
  }
  ++FLocks;
}

void TSharedTable::Unlock()
{
  if (FLocks > 0 && --FLocks == 0)
    File.Take(Name, TFileLocks::Write, TFileLocks::None);
}

void TSharedTable::CheckUnlocked()
{
  if (FLocks > 0 || FCheckedIn == File.Transaction() || File.IsMemory())
    return;
  if (!File.Locks().IsFree(Name, TFileLocks::Write))
    throw ETableError(ETableError::Locked, Name, "Die Tabelle ist anderswo gesperrt");
  FCheckedIn = File.Transaction();
}
