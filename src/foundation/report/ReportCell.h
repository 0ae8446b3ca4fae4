#pragma once

#include "platform/canvas/PageCanvas.h"

// Where a column stands on its line. Preview, printer, PDF and layout editor take it from here, so that a column ends
// at the same letter in all of them: the gap to the next column is taken off its right edge, and texts of different
// fonts share the baseline.
struct TCellPlace {
  double Left, Right, Baseline;
};

inline TCellPlace GetCellPlace(double lineLeft, double lineBottom, double lineDist, double xPos, double breite,
                               double gap)
{
  return {lineLeft + xPos, lineLeft + xPos + breite - gap, lineBottom - lineDist};
}

// Style codes at the start of the text are taken off; they add to the font unless ignoreStyle says that its own counts.
void DrawCell(TPageCanvas &canvas, const TCellPlace &place, const QString &text, const TFont &font, int format,
              TFontStyles style = {}, bool ignoreCodes = false);
