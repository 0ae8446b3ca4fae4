#pragma once
// Texts as glyphs with their outlines, for a document that takes its fonts along. Qt chooses the fonts and places the
// glyphs, as it does on the screen; what it has told once is kept. Lengths are thousandths of the font's size, y grows
// upward from the baseline.

#include "platform/canvas/Font.h"

#include <QList>
#include <QPainterPath>
#include <QPoint>

struct TTypeface {
  QString Name;
  int Ascent, Descent;
};

struct TGlyph {
  const TTypeface *Typeface;
  QPainterPath Outline;
  int Advance;
  QString Text; // what it stands for; empty when that cannot be told
};

struct TGlyphLine {
  struct TPlaced {
    const TGlyph *Glyph; // it lasts as long as the program
    QPoint At;
  };
  QList<TPlaced> Glyphs; // from left to right
  double Width = 0;
};

TGlyphLine ToGlyphs(const TFont &font, const QString &text);
