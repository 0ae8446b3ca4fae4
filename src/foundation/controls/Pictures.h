#pragma once
// Pictures by name. A control gets the picture of its object name by itself when Pictures.cpp has a line for it.

#include <QIcon>

// An empty icon for a name that has no line.
QIcon GetPicture(const QString &name);
