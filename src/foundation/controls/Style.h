#pragma once
// The one look of the program: palette, font and the states of a control. InstallHouseStyle gives it to every widget,
// also Qt's own, so no window paints colours of its own.

#include <QColor>
#include <QFont>

// The states of a control, for what is painted by hand.
enum class TCtrlState { Normal, Hot, Pressed, Focused, Disabled };

namespace VNColor {
constexpr QColor Rgb(int rgb)
{
  return QColor(rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
}
inline constexpr QColor Glyph = Rgb(0x466275), Normal = Rgb(0xD4E6F3), Hot = Rgb(0xFFE483), Pressed = Rgb(0xBFD9ED),
                        Frame = Rgb(0xA2C7E4), FocusFrame = Rgb(0x73A6CF), HotFrame = Rgb(0xE7C146),
                        Disabled = Rgb(0xD5D5DE), Light = Rgb(0xF4F8FB), Slide = Rgb(0xF8FAFC),
                        DisabledTrack = Rgb(0xF4F4F4), Caption = Rgb(0xD2E9FF), Progress = Rgb(0x33E033),
                        Text = Rgb(0x000000), DisabledText = Rgb(0x808080), Error = Rgb(0xFFDDDD), Hint = Rgb(0xFFFFCE);
} // namespace VNColor

QColor GetStateFillColor(TCtrlState state);
QColor GetStateFrameColor(TCtrlState state);
QColor Darker(const QColor &color, int percent);  // each channel lower by that part of itself
QColor Lighter(const QColor &color, int percent); // each channel higher by that part of its distance to 255

// Once at start, before the first window. With the desktop's font instead of the house font when the user chose it.
void InstallHouseStyle(bool useWindowsFont = false);
// For what may run without the program's start: installs the style unless it is there.
void EnsureHouseStyle();

int GetAppFontHeight();              // -11 or, with the desktop's font, -12
QFont GetAppFont(bool bold = false); // the font that every control has by itself
