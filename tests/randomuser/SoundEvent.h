#pragma once
// What holds in the tables of an event at any moment, whoever works there and however his program ends. It is asked of
// the file itself, since the program's own functions would take part in its mistakes.

#include <QStringList>

QStringList UnsoundIn(const QString &folder); // a line for each fault, with the first records that have it
