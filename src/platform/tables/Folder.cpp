/*
 * Creates, replaces, copies and rebuilds whole tables through the TDataFile that holds them.
 * Creating, emptying and copying share ReplaceTable, which drops an existing table and makes the
 * new one in a single write under exclusive use. RebuildTable moves the records itself inside a
 * TBatch, whose destructor takes back what Commit did not confirm.
 */
#include "platform/tables/Folder.h"

#include "platform/files/Paths.h"
#include "platform/tables/DataFile.h"
#include "platform/tables/Table.h"
#include "platform/windows/Undisturbed.h"

#include <QFileInfo>
#include <optional>

bool IsDataFolder(const QString &folder)
{
  return !folder.isEmpty() && IsReachable(folder) && bool(FileIdentity(JoinPath(folder, "WKCfg.Dat")));
}

void CreateDataFolder(const QString &folder)
{
  TDataFile::Create(folder, "WKCfg");
}

bool TableExists(const QString &folder, const QString &table)
{
  try {
    return TDataFile::Of(folder, table)->HasTable(table);
  } catch (const ETableError &error) {
    // Only absence is an answer. A damaged file must still throw, since RepairIfDamaged learns of
    // the damage through this call.
    if (error.Code == ETableError::NoTable || error.Code == ETableError::NoFolder)
      return false;
    throw;
  }
}

namespace {
// Runs the change while nobody else has the table open.
void ChangeExclusively(const QString &folder, const QString &table, const std::function<void(TDataFile &)> &change)
{
  const auto file = TDataFile::Of(folder, table);
  // Taken before the write and, being declared outside it, released only after it has ended.
  const TExclusiveUse use(*file, table);
  file->Write([&] { change(*file); });
}

// In place of an existing table of that name.
void ReplaceTable(const QString &folder, const TTableDef &def, int localeId,
                  const std::function<void(TSharedTable &)> &fill)
{
  const auto create = [&](TDataFile &file) {
    const TSharedTablePtr table = file.CreateTable(def, localeId);
    if (fill)
      fill(*table);
  };
  const auto file = TDataFile::Create(folder, def.Name);
  if (!file->HasTable(def.Name))
    return file->Write([&] { create(*file); });
  ChangeExclusively(folder, def.Name, [&](TDataFile &file) {
    file.DropTable(def.Name);
    create(file);
  });
}
} // namespace

void CreateTable(const QString &folder, const TTableDef &def, int localeId)
{
  ReplaceTable(folder, def, localeId, {});
}

void DeleteTable(const QString &folder, const QString &table)
{
  const auto file = TDataFile::Of(folder, table);
  ChangeExclusively(folder, table, [&](TDataFile &) { file->DropTable(table); });
  // Comes after the exclusive use has ended, as the file itself may go away here.
  file->RemoveIfEmpty();
}

void EmptyTable(const QString &folder, const QString &table)
{
  const auto [def, localeId] = TDataFile::Of(folder, table)->ReadDef(table);
  ReplaceTable(folder, def, localeId, {});
}

namespace {
void CopyRecords(const TStore &from, TSharedTable &to)
{
  for (const TIndexEntry &entry : from.NaturalRows()) {
    const TCell *cells = from.Cells(entry.Row);
    TCells copied(cells, cells + from.Layout.Count());
    // A text cell points to a text kept by its own store, so the target's Texts must supply a new
    // cell; the other types are copied as they are.
    for (int i = 0; i < from.Layout.Count(); ++i)
      if (from.Layout.Field(i).Type == TFieldType::Text && !cells[i].IsNull())
        copied[i] = to.Store.Texts.Cell(cells[i].Text->Text);
    to.Add(copied);
  }
}
} // namespace

void CopyTable(const QString &folder, const QString &table, const QString &newFolder, const QString &newTable)
{
  const TSharedTablePtr source = TDataFile::Of(folder, table)->Table(table);
  TTableDef def = source->Store.Layout.Def;
  def.Name = newTable;
  ReplaceTable(newFolder, def, source->Store.LocaleId, [&](TSharedTable &copy) { CopyRecords(source->Store, copy); });
}

void RebuildTable(const QString &folder, const TTableDef &def, int localeId, const std::function<void(TTable &)> &init)
{
  const auto file = TDataFile::Of(folder, def.Name);
  // The order counts: this holds the old store, which is read after its table is dropped, and it
  // outlives the batch, so a failure is taken back while the table is still locked.
  const TExclusiveUse old(*file, def.Name);
  TTable table(folder, def.Name);
  table.SetExclusive(true); // the lock is the same one
  TBatch batch(folder);
  file->DropTable(def.Name);
  file->CreateTable(def, localeId);
  table.Open();
  const TStore &store = old->Store;
  for (const TIndexEntry &entry : store.NaturalRows()) {
    // init runs before the old values are set, so a kept field wins over it. From A;B to B;C, A is
    // dropped, B is copied and C keeps what init gave it.
    table.Append();
    if (init)
      init(table);
    for (int i = 0; i < store.Layout.Count(); ++i)
      if (const TFieldDef &field = store.Layout.Field(i); table.HasField(field.Name))
        table.Set(field.Name, ToVariant(field, store.Cells(entry.Row)[i]));
    table.Post();
  }
  batch.Commit();
}

TTableDef ReadTableDef(const QString &folder, const QString &table)
{
  return TDataFile::Of(folder, table)->ReadDef(table).first;
}

int ReadTableLocale(const QString &folder, const QString &table)
{
  return TDataFile::Of(folder, table)->ReadDef(table).second;
}

void LoadTables(const QString &folder, const QStringList &tables, const std::function<void(int left)> &tell)
{
  TDataFile::Of(folder, "WKCfg")->Load(tables, tell);
}

int NextNumber(const QString &folder, const QString &table, const QString &field, int minimum)
{
  const TSharedTablePtr shared = TDataFile::Of(folder, table)->Table(table);
  const int index = field.isEmpty() ? 0 : shared->Store.Layout.IndexesOf(field)[0];
  return shared->NextValue(index, minimum);
}

// Takes the lock and gives it back on return, so the answer may be outdated by the time it is
// used.
bool CanOpenExclusive(const QString &folder, const QString &table)
{
  try {
    TExclusiveUse use(*TDataFile::Of(folder, table), table);
    return true;
  } catch (const EDatabaseError &) {
    return false;
  }
}

void CloseDataFolder(const QString &folder)
{
  TDataFile::Forget(folder);
}

class TBatchImpl
{
public:
  const QString Folder;
  bool IsOpen = true;
  std::optional<TUndisturbed> Undisturbed;
};

TBatch::TBatch(const QString &folder)
    : d(std::make_unique<TBatchImpl>(folder))
{
  // If this throws, the destructor does not run, so no batch is ended that never began.
  TDataFile::BeginBatch(folder);
  d->Undisturbed.emplace();
}

TBatch::~TBatch()
{
  if (d->IsOpen)
    TDataFile::EndBatch(d->Folder, false);
}

void TBatch::Commit()
{
  // The flag falls first: should EndBatch throw, the destructor does not end the batch again, and
  // a second Commit ends nothing.
  if (std::exchange(d->IsOpen, false))
    TDataFile::EndBatch(d->Folder, true);
  d->Undisturbed.reset();
}
