#pragma once
// Fonts as reports, labels and settings name them. The same text is equally wide in the preview, on paper, in a PDF and
// in the layout editors, because each of them takes its font and its measures from here.
//
//     TFont font;                                   // ARIAL, 11 points
//     StrToFont("ARIAL,12,B,1,clBlack,0", font);
//     painter.setFont(ToQFont(font));
//     int gap = GetTextMetricsInfo(font, 254).AvgCharWidth; // in tenths of a millimetre

#include <QColor>
#include <QFlags>
#include <QString>

class QFont;

enum TFontStyle { fsBold = 1, fsItalic = 2, fsUnderline = 4, fsStrikeOut = 8 };
Q_DECLARE_FLAGS(TFontStyles, TFontStyle)
Q_DECLARE_OPERATORS_FOR_FLAGS(TFontStyles)

enum TTextFormat { tfLeft = 0, tfCenter = 1, tfRight = 2 }; // alignment, as layouts store it

struct TFont {
  QString Name = "ARIAL";
  int Size = 11; // points
  TFontStyles Style;
  int Pitch = 1; // 0 default, 1 variable, 2 fixed
  QColor Color = Qt::black;
  bool operator==(const TFont &) const = default;
};

TFont CreateDefaultFont();

// "ARIAL,11,BI,1,clBlack,0": name, size, style letters, pitch, colour, 0
QString FontToStr(const TFont &font);
void StrToFont(const QString &text, TFont &font); // what the text lacks or a bad value leaves the font as it is
QString FontStyleToStr(TFontStyles style);        // the letters B, I, U, S in this order
TFontStyles StrToFontStyle(const QString &text);
QString ColorToStr(const QColor &color); // "clRed", else "$00BBGGRR"
QColor StrToColor(const QString &text);  // invalid when it is no colour

// Takes the style codes 1 to 4 (bold, italic, underline, strike-out) and every other character below 8 off the start.
TFontStyles ExtractStyleCodes(QString &text);

// The family to use for a name. Arial and Tahoma may be missing; then a family of the same widths takes their place.
QString InstalledFontFamily(const QString &name);
QFont ToQFont(const TFont &font, double zoom = 1);

// Everything is measured once per face at this size in pixels; the rest is arithmetic.
constexpr int ReferenceFontSize = 1000;
const QFont &ReferenceFont(const TFont &font); // it lasts as long as the program

// Measures in whole units of the caller: 254 units per inch are tenths of a millimetre, 96 are screen pixels.
struct TTextMetrics {
  int AvgCharWidth = 0; // of the letters A-Z and a-z
  int Height = 0;       // above and below the baseline
  int ExternalLeading = 0;
  int Descent = 0;
  int PenWidth = 1; // a sixteenth of the height, at least 1
};
TTextMetrics GetTextMetricsInfo(const TFont &font, double unitsPerInch = 96);
double GetTextWidth(const TFont &font, const QString &text, double unitsPerInch = 96);
// How many letters at the beginning of the text have room. Letter by letter, so that long lists can ask for each cell.
qsizetype CountFitting(const TFont &font, const QString &text, double width, double unitsPerInch = 96);
