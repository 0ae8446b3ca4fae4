#pragma once
// Pictures by name. A control gets the picture of its object name by itself when the list in Pictures.cpp has a line
// that fits the name; a window that needs another one gives it with setIcon(GetPicture("Ordner")).

#include <QIcon>

QIcon GetPicture(const QString &name); // an empty icon for a name that no line fits
QStringList MissingPictures();         // the files of the list that are not installed
