/*
 * Names the ini files for windows and reports, and keeps the place of a window in a section called
 * after its object name. ReadFormPosition loads the stored rectangle, picks a screen or the parent
 * as the room, and lets BroughtIntoView correct it before the form is moved. WriteFormPosition
 * stores what a later read expects.
 */
#include "foundation/settings/FormIni.h"

#include "foundation/settings/AppCfg.h"
#include "platform/files/IniFile.h"
#include "platform/windows/ScreenRoom.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

namespace {
enum TWindowState { wsNormal, wsMinimized, wsMaximized };

struct TPlace {
  int Begin, Size;
};

// Less than a fifth of it shows.
bool IsOutOfSight(const TPlace &form, const TPlace &view)
{
  // Negative when the two lie apart, hence the 0 below. A form of 400 at 1850 in a view of 1920
  // shows 70, and 70 * 5 is less than 400, so it is out of sight.
  const int visible = std::min(form.Begin + form.Size, view.Begin + view.Size) - std::max(form.Begin, view.Begin);
  return std::max(visible, 0) * 5 < form.Size;
}

void BringIntoView(TPlace &form, const TPlace &view, const TPlace &usable, int border)
{
  if (!IsOutOfSight(form, view))
    return;
  form.Begin = usable.Begin + border;
  // With a room of 1000 and a border of 10, a size of 995 becomes 980. Without a border one pixel
  // is still taken off.
  if (form.Size + border > usable.Size)
    form.Size = usable.Size - std::max(2 * border, 1);
}

// The screen that shows most of the window, else the one it is on now.
QScreen *ScreenWithMostOf(const QWidget *form, const QRect &place)
{
  const auto shown = [&](const QScreen *screen) {
    const QRect part = screen->geometry() & place;
    return part.width() * part.height();
  };
  const QList<QScreen *> screens = QGuiApplication::screens();
  const auto most =
      std::max_element(screens.begin(), screens.end(), [&](QScreen *a, QScreen *b) { return shown(a) < shown(b); });
  // No shared area at all, or no screen in the list, leads to the form's present screen.
  return most != screens.end() && shown(*most) > 0 ? *most : form->screen();
}
} // namespace

QRect BroughtIntoView(const QRect &form, const QRect &view, const QRect &usable, int border)
{
  TPlace x{form.x(), form.width()}, y{form.y(), form.height()};
  const TPlace viewX{view.x(), view.width()}, viewY{view.y(), view.height()};
  const TPlace usableX{usable.x(), usable.width()}, usableY{usable.y(), usable.height()};
  // The axes are handled apart: a window lost to the right keeps its height and its place from the
  // top.
  BringIntoView(x, viewX, usableX, border);
  BringIntoView(y, viewY, usableY, border);
  return {x.Begin, y.Begin, x.Size, y.Size};
}

QString GetFormIniName(int aFormNr)
{
  // The number is padded to nine digits: 42 gives Form000000042.ini.
  return AppCfg->GetAppSettingsSubVerz("Cfg") + QString("Form%1.ini").arg(aFormNr, 9, 10, QChar('0'));
}

QString GetReportIniName(const QString &aReportId)
{
  return AppCfg->GetAppSettingsSubVerz("Cfg") + "Report" + aReportId + ".ini";
}

QString GetMLTranslatorIniName()
{
  return AppCfg->GetAppSettingsSubVerz("Cfg") + "MLTranslator.ini";
}

QString InsertIniNameSuffix(const QString &aFileName, const QString &aSuffix)
{
  const QString extension = ".ini";
  // The extension keeps its spelling, and a name without it comes back unchanged.
  return aFileName.endsWith(extension, Qt::CaseInsensitive)
             ? aFileName.chopped(extension.size()) + aSuffix + aFileName.right(extension.size())
             : aFileName;
}

void ReadFormPosition(QWidget *aForm, const QString &aIniFileName)
{
  constexpr int Border = 10;
  const TIniFile ini(aIniFileName);
  const auto read = [&](const char *key) { return ini.ReadInteger(aForm->objectName(), key, 0); };
  // A missing, zero or negative size falls back to the form's present one.
  const auto size = [&](const char *key, int designed) { return read(key) > 0 ? read(key) : designed; };
  QRect place(read("Left"), read("Top"), size("Width", aForm->width()), size("Height", aForm->height()));
  if (aForm->isWindow()) {
    const QScreen *screen = ScreenWithMostOf(aForm, place);
    place = BroughtIntoView(place, screen->geometry(), RoomForWindows(*screen), Border);
  } else {
    // The position of a child counts from its parent, so the parent's own rectangle is the room.
    place = BroughtIntoView(place, aForm->parentWidget()->rect(), aForm->parentWidget()->rect(), 0);
  }
  aForm->setWindowState(Qt::WindowNoState);
  aForm->resize(place.size());
  aForm->move(place.topLeft());
  if (aForm->isWindow())
    KeepOnScreen(*aForm);
}

void WriteFormPosition(const QWidget *aForm, const QString &aIniFileName)
{
  TIniFile ini(aIniFileName);
  const auto write = [&](const char *key, int value) { ini.WriteInteger(aForm->objectName(), key, value); };
  QRect place(aForm->pos(), aForm->size());
  // normalGeometry leaves out the frame, but move counts it, so the offset of the frame is added:
  // with 8 at the left, 100 becomes 92.
  if (aForm->isMaximized()) // the place to which it would go back
    place = aForm->normalGeometry().translated(aForm->pos() - aForm->geometry().topLeft());
  write("Left", place.x());
  write("Top", place.y());
  write("Width", place.width());
  write("Height", place.height());
  write("WindowState", aForm->isMinimized() ? wsMinimized : aForm->isMaximized() ? wsMaximized : wsNormal);
  ini.Save(); // the caller hears of a failure
}
