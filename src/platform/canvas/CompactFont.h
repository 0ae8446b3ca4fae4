#pragma once
// Glyphs as a font file in the Compact Font Format, which every PDF reader and printer takes.

#include "platform/canvas/Glyphs.h"

#include <QByteArray>

// The glyphs, at least one, are numbered from 1.
QByteArray ToCompactFont(const QByteArray &name, const QList<const TGlyph *> &glyphs);
QRect BoundsOf(const QList<const TGlyph *> &glyphs);
