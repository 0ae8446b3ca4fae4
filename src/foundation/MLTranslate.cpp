#include "foundation/MLTranslate.h"

QString MLTranslate(const QString &text)
{
  return QString(text).replace("\\\\n", "\r\n");
}
