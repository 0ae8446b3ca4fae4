#include "foundation/controls/VNWKZeitEdit.h"

bool TVNWKZeitEdit::IsValidChar(QChar key)
{
  return (key >= '0' && key <= '9') || IsWKZeitSeparator(key) || (key == '-' && FNegativErlaubt);
}

bool TVNWKZeitEdit::TextToValue()
{
  TWKZeit zeit = FZeit;
  // Who only passes through keeps what the format does not show: the seconds, or the second day.
  const bool isTyped = isModified() || text() != FZeit.RptText();
  if ((isTyped && !zeit.CheckFormat(text())) || (zeit.Wert < 0 && !FNegativErlaubt && !FZeit.WKZeitAbs))
    return false;
  FZeit.Wert = zeit.Wert;
  return true;
}
