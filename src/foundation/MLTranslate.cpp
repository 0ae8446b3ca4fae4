#include "foundation/MLTranslate.h"

QString MLTranslate(const MLText &text)
{
  return QString(text).replace("\\\\n", "\r\n");
}

QString MLTranslatePair(const MLText &text, const MLText &hint)
{
  return MLTranslate(text) + (hint.isEmpty() ? QString() : " (" + MLTranslate(hint) + ")");
}

void MLTranslateForm(QWidget *) {}
