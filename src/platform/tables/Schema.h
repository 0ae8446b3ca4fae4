#pragma once
// How a table's definition is kept in its file.

#include "platform/tables/TableDef.h"

QString DefToText(const TTableDef &def);
TTableDef DefFromText(const QString &name, const QString &text); // throws EDatabaseError when it is none
QByteArray CreateFileSql(); // the tables that every file has, and a stamp that only its copies share
QString CreateTableSql(const TTableDef &def);
