#include "foundation/text/MLTranslate.h"

#include "foundation/text/MLTranslator.h"

#include <QWidget>

QString MLTranslate(const MLText &text)
{
  const TMLTranslator *translator = TMLTranslator::Current();
  return translator ? translator->TranslateText(text) : text;
}

void MLTranslateForm(QWidget *form)
{
  if (const TMLTranslator *translator = TMLTranslator::Current())
    translator->TranslateForm(form);
}
