#pragma once
// Where the classes start: the start places, each with its start boxes.

#include "platform/tables/Table.h"

#include <QMap>

int GetStartbox(const TTable &kat, TTable &bahnen, int etappe); // its own, else that of its course, else 1
QStringList Startplaetze(int etappe);                           // of all classes; texts, so 10 comes before 2
QMap<int, QStringList> Startboxen(int etappe);                  // those in use, with the short names of their classes
