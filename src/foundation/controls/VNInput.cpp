/*
 * Tells typing from commands by the text a key event carries, so Backspace, whose text is a
 * control character, does not count.
 */
#include "foundation/controls/VNInput.h"

bool IsTypedText(const QKeyEvent &event)
{
  const auto modifiers = event.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
  const bool plain = !modifiers || modifiers == (Qt::ControlModifier | Qt::AltModifier); // both = AltGr
  return plain && !event.text().isEmpty() && event.text().at(0).isPrint();
}
