/*
 * Puts one error policy around the table engine. A failed open or step goes to ShowTableError or
 * ShowDatabaseError, which show a dialog or, while ThrowingScopes is above zero, throw the error
 * on. After the dialog OpenDBTable and RunDBStep leave through Abort, so the code behind them runs
 * only on success, while CloseDBTable reports a failure by its result. The helpers that bind,
 * copy, empty and number tables build on these, and those that rebind or empty a table close it
 * first.
 */
#include "eventdb/tables/DBTable.h"

#include "eventdb/tables/TableErrorText.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/WKZeit.h"
#include "platform/grid/GridView.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"

int DBLocaleId = 0;

namespace {

// A count and not a flag, so that scopes can nest: with two open, the end of the inner one leaves
// 1 and errors are still thrown.
int ThrowingScopes = 0;

// Another table on the same records, so that the cursor of the given one stays where it is.
class TSecondCursor : public TTable
{
public:
  explicit TSecondCursor(const TTable &table)
  {
    CopyTableSettings(table, *this);
    OpenDBTable(*this);
  }
};

// The record in edit may hold the value, any other one may not.
bool HasOtherRecord(const TTable &table, const QString &field, const QVariant &value, qint64 ownRowId)
{
  TSecondCursor other(table);
  // Hides the record with ownRowId, so a match can only be another record. The filter belongs to
  // the second cursor, not to the table of the caller.
  other.OnFilterRecord = [ownRowId](TTable &record) { return record.RowId() != ownRowId; };
  other.SetFiltered(true);
  return other.Locate(field, value, loCaseInsensitive);
}

std::optional<double> ReadCurrency(QString text)
{
  text = DequoteStr(text, '"');
  const QChar separator = LocaleFormats().DecimalSeparator;
  // Either separator is accepted, but only the first foreign one is replaced. With ',' as the
  // separator "12.5" becomes "12,5" and reads as 12.5.
  const int foreign = text.indexOf(separator == '.' ? ',' : '.');
  if (foreign >= 0)
    text[foreign] = separator;
  bool ok = false;
  const double value = LocaleFormats().Locale.toDouble(text, &ok);
  // Rounds to four decimals: 12.34567 becomes 123457 / 10000 = 12.3457. Unreadable text gives
  // nullopt, which a caller can tell from a real 0.
  return ok ? std::optional(std::round(value * 10000) / 10000) : std::nullopt;
}

} // namespace

void OpenDBTable(TTable &table)
{
  try {
    if (table.Active())
      table.Refresh();
    else
      table.Open();
  } catch (const ETableError &error) {
    // In a throwing scope this call throws, so Abort is not reached. The handlers below do not
    // catch what this one throws.
    ShowTableError(nullptr, error, table.TableName());
    Abort();
  } catch (const EDatabaseError &) {
    if (ThrowingScopes > 0)
      throw;
    DatenbankFehlerDlg(nullptr,
                       "Datenbank ist nicht lesbar.\\\\n"
                       "Die Datenstruktur entspricht nicht der aktuellen Software-Version.",
                       table.TableName());
    Abort();
  }
}

bool CloseDBTable(TTable &table)
{
  try {
    table.Close();
    return true;
  } catch (const ETableError &error) {
    // ShowTableError would throw in a throwing scope, so the count is asked first and the failure
    // is then told by the result alone.
    if (ThrowingScopes == 0)
      ShowTableError(nullptr, error, table.TableName());
  } catch (...) {
  }
  return false;
}

void StopDBEngine()
{
  CloseDataFolder({});
}

TThrowDBErrors::TThrowDBErrors()
{
  ++ThrowingScopes;
}

TThrowDBErrors::~TThrowDBErrors()
{
  --ThrowingScopes;
}

void ShowTableError(QWidget *owner, const ETableError &error, const QString &tableName)
{
  if (ThrowingScopes > 0)
    throw error;
  // The table named by the engine wins; the name from the caller is only the fallback.
  const QString name = error.TableName.isEmpty() ? tableName : error.TableName;
  if (const MLText text = TableErrorText(error.Code); !text.isEmpty())
    return DatenbankFehlerDlg(owner, text, name);
  DatenbankFehlerDlg(owner, MLTranslate("Fehlercode") + " " + QString::number(error.Code) + "\n" + error.Message, name);
}

void ShowDatabaseError(const EDatabaseError &error, const QString &tableName)
{
  if (const auto *engineError = dynamic_cast<const ETableError *>(&error))
    ShowTableError(nullptr, *engineError, tableName);
  else if (ThrowingScopes > 0)
    throw error;
  else
    DatenbankFehlerDlg(nullptr, error.Message, tableName);
}

void RunDBStep(const std::function<void()> &step, const QString &tableName)
{
  try {
    step();
  } catch (const EDatabaseError &error) {
    ShowDatabaseError(error, tableName);
    Abort();
  }
}

void HandleDataSetError(TTable &table, const EDatabaseError &error, TErrorAction &action)
{
  const auto *engineError = dynamic_cast<const ETableError *>(&error);
  // Any other database error leaves the action as the caller passed it.
  if (!engineError)
    return;
  if (engineError->Code == ETableError::RecordChanged) {
    // A successful refresh makes a second try worthwhile. If the refresh itself reports
    // RecordChanged, the record is gone and a retry would be pointless. Other failures fall
    // through, and the first error is the one shown.
    try {
      table.Refresh();
      action = TErrorAction::Retry;
      return;
    } catch (const ETableError &again) {
      if (again.Code == ETableError::RecordChanged && ThrowingScopes == 0) { // it is gone
        FehlerDlg(nullptr, "Dieser Eintrag wurde inzwischen an einem anderen Computer geloescht.");
        action = TErrorAction::Abort;
        return;
      }
    } catch (const EDatabaseError &) {
    }
  }
  ShowTableError(nullptr, *engineError, table.TableName());
  action = TErrorAction::Abort;
}

void LinkTableToFolder(TTable &table, const QString &folder)
{
  // The table stays closed afterwards, so the caller has to open it in its new folder.
  CloseDBTable(table);
  table.SetFolder(folder);
  table.SetIndexName({});
  table.SetExclusive(false);
}

void CopyTableSettings(const TTable &source, TTable &dest)
{
  CloseDBTable(dest);
  dest.Bind(source.Folder(), source.TableName());
  dest.SetIndexName(source.IndexName());
  dest.SetExclusive(source.Exclusive());
}

void EmptyTableExclusive(TTable &table, bool wasLocked)
{
  bool empty = false;
  try {
    if (wasLocked)
      table.Unlock();
    CloseDBTable(table);
    EmptyTable(table.Folder(), table.TableName());
    empty = true;
  } catch (const EDatabaseError &) {
    DatenbankFehlerDlg(nullptr, TableErrorText(ETableError::ExclusiveNeeded), table.TableName());
  }
  // Reopening and locking come before Abort, so that the caller finds the table in its former
  // state even when emptying has failed.
  OpenDBTable(table);
  if (wasLocked)
    table.Lock();
  if (!empty)
    Abort();
}

bool SameTableStructure(const TTable &a, const TTable &b)
{
  return std::all_of(a.Def().Fields.begin(), a.Def().Fields.end(), [&](const TFieldDef &field) {
    return b.HasField(field.Name) && b.FieldDef(field.Name).Type == field.Type;
  });
}

void CopyFieldsByName(const TTable &source, TTable &dest)
{
  const auto &fields = source.Def().Fields;
  // Fields that dest lacks are skipped. Nothing here calls Edit or Post, so that is left to the
  // caller.
  for (int i = 0; i < fields.size(); ++i)
    if (const int index = dest.FieldIndex(fields[i].Name); index >= 0)
      dest.Set(index, source.Value(i));
}

void EditRecords(const QString &folder, const QString &tableName, const std::function<void(TTable &)> &change)
{
  TTable table(folder, tableName);
  for (table.Open(); !table.Eof(); table.Next()) {
    table.Edit();
    change(table);
    table.Post();
  }
}

int GetNextIdNr(TTable &table, const QString &field, int minimum)
{
  int number = minimum;
  // A failure leaves through RunDBStep, so the minimum is not returned in place of a number.
  RunDBStep([&] { number = NextNumber(table.Folder(), table.TableName(), field, minimum); }, table.TableName());
  return number;
}

void SetNewIdNr(TTable &table)
{
  if (table.State() != TTableState::Insert)
    return;
  try {
    // Field 0 gets the number, so the number field has to be the first one of the table.
    table.NumberOnPost(0);
  } catch (const ETableError &error) {
    ShowTableError(nullptr, error, table.TableName());
  }
}

bool IsFieldValueUnique(TTable &table, const QString &field)
{
  return !HasOtherRecord(table, field, table.Value(field), table.RowId());
}

bool SearchInGrid(TGridView &view, const QString &text, bool fromStart, int sortedColumn)
{
  if (view.RowCount() > 0 && view.SortedColumns().isEmpty())
    Beep();
  return view.Search(text, fromStart, sortedColumn);
}

void SetFieldFromIntText(TTable &table, const QString &field, const QString &text)
{
  table.Set(field, text.isEmpty() ? QVariant() : QVariant(TextToInt(text, true)));
}

void SetFieldFromCurrText(TTable &table, const QString &field, const QString &text, bool zeroWhenNull)
{
  const std::optional<double> value = text.isEmpty() ? std::nullopt : ReadCurrency(text);
  // Unreadable text counts like an empty one: Null, or 0 with zeroWhenNull.
  table.Set(field, value || zeroWhenNull ? QVariant(value.value_or(0)) : QVariant());
}

double CurrTextToFloat(const QString &text)
{
  return ReadCurrency(text).value_or(0);
}

void EmptyMemTable(TTable &table)
{
  CloseDBTable(table); // which empties one of BindList
  if (TableExists(MemoryFolder, table.TableName()))
    EmptyTable(MemoryFolder, table.TableName());
  OpenDBTable(table);
}
