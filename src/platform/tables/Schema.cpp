#include "platform/tables/Schema.h"

#include "platform/tables/PageReader.h"
#include "platform/tables/Sqlite.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRandomGenerator>

namespace {
constexpr int FileFormat = 1;
const QByteArray TablesSql = "_tables(Id INTEGER PRIMARY KEY AUTOINCREMENT, Name TEXT UNIQUE COLLATE NOCASE,"
                             " Def TEXT, Locale INTEGER, LastNumber INTEGER)",
                 ChangesSql = "_changes(Number INTEGER PRIMARY KEY, TableId INTEGER, Record INTEGER)";

struct TTypeRow {
  TFieldType Type;
  const char *Name, *Sql;
};
constexpr TTypeRow Types[] = {
    {TFieldType::Text, "Text", "TEXT"},
    {TFieldType::Int16, "Int16", "INTEGER"},
    {TFieldType::Int32, "Int32", "INTEGER"},
    {TFieldType::AutoInc, "AutoInc", "INTEGER"},
    {TFieldType::Boolean, "Boolean", "INTEGER"},
    {TFieldType::Float, "Float", "REAL"},
    {TFieldType::Currency, "Currency", "INTEGER"},
    {TFieldType::Date, "Date", "INTEGER"},
    {TFieldType::Time, "Time", "INTEGER"},
    {TFieldType::DateTime, "DateTime", "INTEGER"},
};

const TTypeRow &RowOf(TFieldType type)
{
  return *std::find_if(std::begin(Types), std::end(Types), [&](const TTypeRow &row) { return row.Type == type; });
}

[[noreturn]] void FailForeign(const QString &table)
{
  throw ETableError(ETableError::Corrupt, table, table + ": fremder Aufbau der Datei");
}

void CheckCreatedBy(TConnection &file, const QString &table, const QString &sql)
{
  if (!file.Prepare("SELECT 1 FROM sqlite_schema WHERE sql=?").With(sql).Step())
    FailForeign(table);
}
} // namespace

QByteArray CreateFileSql()
{
  const int stamp = QRandomGenerator::global()->bounded(1, std::numeric_limits<int>::max());
  return "PRAGMA page_size=" + QByteArray::number(DataPageSize) + ";BEGIN IMMEDIATE;CREATE TABLE IF NOT EXISTS " +
         TablesSql + ";CREATE TABLE IF NOT EXISTS " + ChangesSql +
         ";PRAGMA user_version=" + QByteArray::number(FileFormat) +
         ";PRAGMA application_id=" + QByteArray::number(stamp) + ";COMMIT";
}

bool IsNewerFormat(TConnection &file)
{
  const qint64 format = file.Number("PRAGMA user_version");
  return format > FileFormat && format < FileFormat + 20; // beyond that it is damage
}

void CheckFileSchema(TConnection &file)
{
  if (file.Number("PRAGMA user_version") != FileFormat)
    throw ETableError(IsNewerFormat(file) ? ETableError::Other : ETableError::Corrupt, file.Name,
                      "Unbekanntes Dateiformat");
  CheckCreatedBy(file, file.Name, "CREATE TABLE " + TablesSql);
  CheckCreatedBy(file, file.Name, "CREATE TABLE " + ChangesSql);
  if (file.Number("SELECT count(*) FROM sqlite_schema WHERE type<>'table' AND sql IS NOT NULL") > 0)
    FailForeign(file.Name);
}

void CheckTableSchema(TConnection &file, const TTableDef &def)
{
  CheckCreatedBy(file, def.Name, CreateTableSql(def));
}

QString DefToText(const TTableDef &def)
{
  QJsonArray fields, indexes;
  for (const TFieldDef &field : def.Fields)
    fields.append(QJsonArray{field.Name, RowOf(field.Type).Name, field.Size});
  for (const TIndexDef &index : def.Indexes)
    indexes.append(QJsonArray{index.Name, index.Fields, index.Unique, index.CaseInsensitive});
  return QJsonDocument(QJsonObject{{"fields", fields}, {"indexes", indexes}}).toJson(QJsonDocument::Compact);
}

TTableDef DefFromText(const QString &name, const QString &text)
{
  const QJsonObject object = QJsonDocument::fromJson(text.toUtf8()).object();
  TTableDef def{name, {}, {}};
  for (const QJsonValue &field : object["fields"].toArray()) {
    const QString type = field[1].toString();
    const auto row =
        std::find_if(std::begin(Types), std::end(Types), [&](const TTypeRow &t) { return type == t.Name; });
    if (row == std::end(Types))
      throw ETableError(ETableError::Corrupt, name, "Unbekannter Feldtyp: " + type);
    def.Fields.append({field[0].toString(), row->Type, field[2].toInt()});
  }
  if (def.Fields.isEmpty())
    FailForeign(name);
  for (const QJsonValue &index : object["indexes"].toArray())
    def.Indexes.append({index[0].toString(), index[1].toString(), index[2].toBool(), index[3].toBool()});
  return def;
}

QString CreateTableSql(const TTableDef &def)
{
  QStringList columns{"_id INTEGER PRIMARY KEY"};
  for (const TFieldDef &field : def.Fields)
    columns.append(Quoted(field.Name) + ' ' + RowOf(field.Type).Sql);
  return QString("CREATE TABLE %1(%2)").arg(Quoted(def.Name), columns.join(','));
}
