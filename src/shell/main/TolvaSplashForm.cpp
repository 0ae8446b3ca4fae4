/*
 * Paints a small start window and hides it as soon as another top-level window is shown, be it the
 * main window or a message, which it would otherwise cover.
 */
#include "shell/main/TolvaSplashForm.h"

#include "foundation/controls/Pictures.h"
#include "foundation/messages/FormHelpers.h"
#include "platform/windows/Feedback.h"
#include "shell/settings/ProgramInfo.h"

#include <QApplication>
#include <QPainter>

TTolvaSplashForm::TTolvaSplashForm(int monitor)
    : QWidget(nullptr, Qt::SplashScreen | Qt::WindowStaysOnTopHint)
{
  setFixedSize(391, 144);
  CenterFormOnMonitor(this, monitor);
  show();
  // Lets the splash be painted now, because the event loop is not yet running while the main
  // window is built.
  ProcessMessages();
  // Installed after show(), or the splash's own Show event would hide it at once.
  qApp->installEventFilter(this);
}

void TTolvaSplashForm::paintEvent(QPaintEvent *)
{
  QPainter painter(this);
  painter.fillRect(rect(), QColor(208, 231, 208));
  GetPicture("Programm").paint(&painter, 70, 36, 64, 64);
  painter.drawText(rect().adjusted(0, 0, -8, -6), Qt::AlignRight | Qt::AlignBottom, NoticeText);
  QFont name = font();
  name.setBold(true);
  name.setPixelSize(32);
  painter.setFont(name);
  painter.setPen(Qt::darkBlue);
  painter.drawText(QRect(150, 36, 230, 64), Qt::AlignVCenter, QCoreApplication::applicationName());
}

bool TTolvaSplashForm::eventFilter(QObject *watched, QEvent *event)
{
  if (event->type() == QEvent::Show && watched->isWidgetType() && static_cast<QWidget *>(watched)->isWindow()) {
    qApp->removeEventFilter(this);
    hide();
  }
  // The filter only watches; every event goes on to its receiver.
  return false;
}
