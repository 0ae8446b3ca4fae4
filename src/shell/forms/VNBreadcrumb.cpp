/*
 * Paints a folder path as a row of clickable names and signals when the folder changes. Painting
 * and clicks both ask Crumbs for the layout, so they agree on the places without storing them.
 * SetPath keeps the final slash, by which Crumbs recognises the last name.
 */
#include "shell/forms/VNBreadcrumb.h"

#include "foundation/controls/Pictures.h"
#include "foundation/controls/Style.h"
#include "platform/files/Paths.h"

#include <QDir>
#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr int Picture = 22, Inset = 3;
const QString Chevron = QStringLiteral("  \u203A");
} // namespace

TVNBreadcrumb::TVNBreadcrumb(QWidget *parent)
    : QWidget(parent)
{
  setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  setCursor(Qt::PointingHandCursor);
}

void TVNBreadcrumb::SetPath(const QString &folder)
{
  // Relative parts and doubled slashes are resolved first, so another spelling of the same folder
  // emits nothing.
  const QString path = WithSlash(QDir::cleanPath(QDir(folder).absolutePath()));
  if (std::exchange(FPath, path) == path)
    return;
  update();
  emit Changed();
}

QList<TVNBreadcrumb::TCrumb> TVNBreadcrumb::Crumbs() const
{
  QList<TCrumb> crumbs;
  QString path;
  int x = Picture;
  // Without its final slash, "/data/cup/" splits into "", "data" and "cup", with the paths "/",
  // "/data/" and "/data/cup/".
  for (const QString &name : FPath.chopped(FPath.isEmpty() ? 0 : 1).split('/')) {
    path += name + '/';
    const QString text = (name.isEmpty() ? "/" : name) + (path == FPath ? "" : Chevron);
    crumbs += {text, path, QRect(x, 0, fontMetrics().horizontalAdvance(text) + 2 * Inset, height())};
    x += crumbs.last().Place.width();
  }
  // Names leave from the left, and the others move up by the freed width, until the end fits. One
  // name stays even if it is too wide.
  while (crumbs.size() > 1 && crumbs.last().Place.right() >= width()) {
    const int freed = crumbs.takeFirst().Place.width();
    for (TCrumb &crumb : crumbs)
      crumb.Place.translate(-freed, 0);
  }
  return crumbs;
}

void TVNBreadcrumb::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  painter.setPen(VNColor::Frame);
  painter.setBrush(palette().base());
  painter.drawRect(rect().adjusted(0, 0, -1, -1));
  GetPicture("Ordner").paint(&painter, QRect(Inset, 0, Picture - 2 * Inset, height()));
  painter.setPen(VNColor::Text);
  for (const TCrumb &crumb : Crumbs())
    painter.drawText(crumb.Place, Qt::AlignCenter, crumb.Text);
}

void TVNBreadcrumb::mousePressEvent(QMouseEvent *event)
{
  // The loop runs over a list made before SetPath changes the path, and the places do not overlap,
  // so one click goes to one folder at most.
  for (const TCrumb &crumb : Crumbs())
    if (crumb.Place.contains(event->pos()))
      SetPath(crumb.Path);
}
