/*
 * Holds the application font and the choice behind it, and derives state colours and shades.
 * InstallHouseStyle stores the choice first, because the font lookup and GetAppFont read it, then
 * hands style, palette, font and grid defaults out. GetAppFont copies the stored font, so it gives
 * the chosen one only after that.
 */
#include "foundation/controls/Style.h"

#include "foundation/controls/HouseStyle.h"
#include "foundation/text/LocaleFormats.h"
#include "foundation/text/MLTranslate.h"
#include "platform/canvas/Font.h"
#include "platform/grid/GridView.h"

#include <QApplication>
#include <QFontDatabase>

namespace {
QFont AppFont;
bool UseWindowsFont = false;

// Moves each channel by percent of its distance to target and keeps alpha. At 25 percent, 200
// becomes 150 towards 0 and 214 towards 255; more than 100 counts as 100.
QColor Scaled(const QColor &color, int percent, int target)
{
  const auto channel = [=](int value) { return value + qRound((target - value) * std::min(percent, 100) / 100.0); };
  return QColor(channel(color.red()), channel(color.green()), channel(color.blue()), color.alpha());
}

QFont FindAppFont()
{
  QFont font = QFontDatabase::systemFont(QFontDatabase::GeneralFont);
  if (!UseWindowsFont)
    font = QFont(InstalledFontFamily("Tahoma"));
  // The height is negative, but setPixelSize needs a positive number.
  font.setPixelSize(-GetAppFontHeight());
  return font;
}
} // namespace

QColor GetStateFillColor(TCtrlState state)
{
  // Indexed by TCtrlState, so the order must match the enum.
  static constexpr QColor colors[] = {VNColor::Normal, VNColor::Hot, VNColor::Pressed, VNColor::Frame,
                                      VNColor::Disabled};
  return colors[int(state)];
}

QColor GetStateFrameColor(TCtrlState state)
{
  static constexpr QColor colors[] = {VNColor::Frame, VNColor::HotFrame, VNColor::FocusFrame, VNColor::FocusFrame,
                                      VNColor::Disabled};
  return colors[int(state)];
}

QColor Darker(const QColor &color, int percent)
{
  return Scaled(color, percent, 0);
}

QColor Lighter(const QColor &color, int percent)
{
  return Scaled(color, percent, 255);
}

void InstallHouseStyle(bool useWindowsFont)
{
  UseWindowsFont = useWindowsFont;
  AppFont = FindAppFont();
  QApplication::setStyle(new THouseStyle);
  // The palette comes from the style installed just before.
  QApplication::setPalette(QApplication::style()->standardPalette());
  QApplication::setFont(AppFont);
  TGridView::SetTranslator(MLTranslate);
  TGridView::SetStyle({.ErrorFill = VNColor::Error,
                       .ErrorText = VNColor::Text,
                       .BoldFamily = GetAppFont(true).family(),
                       .DateFormat = LocaleFormats().ShortDate});
}

void EnsureHouseStyle()
{
  if (!qobject_cast<THouseStyle *>(QApplication::style()))
    InstallHouseStyle(UseWindowsFont);
}

int GetAppFontHeight()
{
  return UseWindowsFont ? -12 : -11;
}

QFont GetAppFont(bool bold)
{
  QFont font = AppFont;
  if (bold && !UseWindowsFont) // the free Tahoma has no bold letters worth the name
    font.setFamily(InstalledFontFamily("Arial"));
  font.setBold(bold);
  return font;
}
