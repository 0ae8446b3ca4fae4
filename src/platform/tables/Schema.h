#pragma once
// How a table's definition is kept in its file.

#include "platform/tables/TableDef.h"

QString DefToText(const TTableDef &def);
TTableDef DefFromText(const QString &name, const QString &text); // throws EDatabaseError when it is none
class TConnection;

QByteArray CreateFileSql(); // the tables that every file has, and a stamp that only its copies share
QString CreateTableSql(const TTableDef &def);

// A file may come from elsewhere. One that is not built exactly as ours could drop or change records without a word, so
// these throw ETableError Corrupt; the repair builds it anew.
void CheckFileSchema(TConnection &file); // error Other for the format of a later version
void CheckTableSchema(TConnection &file, const TTableDef &def);
bool IsNewerFormat(TConnection &file);
