/*
 * Looks for pictures in the folder of their layout file and finds out which cannot be drawn.
 */
#include "foundation/report/LayoutPictures.h"
#include "foundation/text/MLTranslate.h"
#include "platform/canvas/PageCanvas.h"

#include <QDir>

QString FindLayoutPicture(const QString &name, const QString &layoutFileName)
{
  // An absolute name ignores the folder, so full paths pass through unchanged.
  const QFileInfo file(QFileInfo(layoutFileName).dir(), name);
  return file.isFile() ? file.absoluteFilePath() : name;
}

bool IsPictureMissing(const TGrafikFeld &picture)
{
  return !picture.IsEmitLabel && !picture.Dateiname.isEmpty() && GetPictureSize(picture.Dateiname).isEmpty();
}

QString MissingPicturesText(const QStringList &fileNames)
{
  return MLTranslate("Bilddatei nicht gefunden") + ":\n" + fileNames.join('\n');
}
