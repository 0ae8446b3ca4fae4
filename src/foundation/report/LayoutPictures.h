#pragma once
// The files of a layout's pictures. A layout names them by their full path, a copied one from its own folder on.

#include "foundation/report/GrafikFeld.h"

#include <QStringList>

QString FindLayoutPicture(const QString &name, const QString &layoutFileName); // the name itself if it is not there
bool IsPictureMissing(const TGrafikFeld &picture);                             // it names a file that cannot be drawn
QString MissingPicturesText(const QStringList &fileNames);
