#pragma once
// Where the classes start: the start places, each with its start boxes.

#include "eventdb/event/Startbox.h"

#include <QMap>

QStringList Startplaetze(int etappe);          // of all classes; texts, so 10 comes before 2
QMap<int, QStringList> Startboxen(int etappe); // those in use, with the short names of their classes
