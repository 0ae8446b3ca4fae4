#include "foundation/text/MLTranslate.h"

#include "foundation/text/MLTranslator.h"

#include <QWidget>

QString MLTranslate(const MLText &text)
{
  const TMLTranslator *translator = TMLTranslator::Current();
  return translator ? translator->TranslateText(text) : text;
}

QString MLTranslatePair(const MLText &text, const MLText &hint)
{
  return MLTranslate(text) + (hint.isEmpty() ? QString() : " (" + MLTranslate(hint) + ")");
}

void MLTranslateForm(QWidget *form)
{
  if (const TMLTranslator *translator = TMLTranslator::Current())
    translator->TranslateForm(form);
}
