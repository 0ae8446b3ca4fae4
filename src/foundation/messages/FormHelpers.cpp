/*
 * Places windows, finds an owner for message boxes and dims what lies behind a dialog. The main
 * window is registered once through SetMainForm, which also starts to track the last active
 * window; OwnerOrActive and the centring functions build on that state.
 */
#include "foundation/messages/FormHelpers.h"

#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/FormMessages.h"
#include "platform/windows/ScreenRoom.h"

#include <QAbstractButton>
#include <QApplication>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QGuiApplication>
#include <QLineEdit>
#include <QPainter>
#include <QScreen>
#include <QTimer>

namespace {
// These become null by themselves when their window is deleted.
QPointer<QWidget> TheMainForm, LastActiveForm;

QScreen *ScreenOf(const QWidget *form)
{
  return form ? form->screen() : QGuiApplication::primaryScreen();
}

// Halves are cut.
void MoveToCenter(QWidget *form, const QRect &area)
{
  // With an area 1001 wide and a form 400 wide the offset is 300. A form larger than the area gets
  // a negative offset.
  form->move(area.x() + (area.width() - form->width()) / 2, area.y() + (area.height() - form->height()) / 2);
  KeepOnScreen(*form);
}

// Lies over the control as its child and follows its size.
class TLayerWidget : public QWidget
{
public:
  TLayerWidget(QWidget *control, int alpha)
      : QWidget(control),
        FColor(128, 128, 128, alpha)
  {
    // Qt doesn't resize a child along with its parent, so the layer has to watch the control's own
    // events.
    control->installEventFilter(this);
    setGeometry(control->rect());
    show();
    raise();
  }

protected:
  void paintEvent(QPaintEvent *) override { QPainter(this).fillRect(rect(), FColor); }
  bool eventFilter(QObject *control, QEvent *event) override
  {
    if (event->type() == QEvent::Resize)
      setGeometry(static_cast<QWidget *>(control)->rect());
    // The event is only observed; true would keep it from the control.
    return false;
  }

private:
  const QColor FColor;
};

// Centring puts a form that is taller than the main window above its top: with a top of 100 and
// heights of 400 and 600 it would start at 0, and is moved down to 100.
void KeepBelowMainMenu(QWidget *form, const QWidget *mainForm)
{
  form->move(form->x(), qMax(form->y(), mainForm->geometry().top()));
  KeepOnScreen(*form);
}
} // namespace

QWidget *MainForm()
{
  return TheMainForm;
}

void SetMainForm(QWidget *form)
{
  TheMainForm = form;
  // With the form as context the connection ends when the form is deleted.
  if (form)
    QObject::connect(qApp, &QApplication::focusChanged, form, [](QWidget *, QWidget *focus) {
      // Dialogs have another window type and modal windows are left out, so neither replaces the
      // remembered window. Focus is null when the application loses it, and the last window then
      // stays.
      if (focus && focus->window()->windowType() == Qt::Window && !focus->window()->isModal())
        LastActiveForm = focus->window();
    });
}

QWidget *OwnerOrActive(QWidget *owner)
{
  if (owner)
    return owner;
  if (QApplication::activeWindow())
    return QApplication::activeWindow();
  // None is active just after a dialog has closed. A box of the main window would bring that in front of the work.
  return LastActiveForm && LastActiveForm->isVisible() && !LastActiveForm->isMinimized() ? LastActiveForm : TheMainForm;
}

void CenterFormOnOwner(QWidget *form)
{
  // The parent may be a control inside a window, but the form is centred on the whole window.
  const QWidget *owner = form->parentWidget() ? form->parentWidget()->window() : nullptr;
  if (owner)
    MoveToCenter(form, owner->geometry());
  else if (MainForm() && MainForm() != form)
    MoveToCenter(form, MainForm()->geometry());
  else
    MoveToCenter(form, ScreenOf(form)->availableGeometry());
  if (owner && owner == MainForm())
    KeepBelowMainMenu(form, owner);
}

void CenterFormOnMonitor(QWidget *form, int monitor)
{
  // An index outside the list, negative or too high, gives null and so leads to the main window's
  // screen, or the primary one without a main window.
  const QScreen *screen = QGuiApplication::screens().value(monitor);
  const QRect room = RoomForWindows(screen ? *screen : *ScreenOf(MainForm()));
  // Shrunk before it is moved, since the centred position depends on the size.
  form->resize(form->size().boundedTo(room.size()));
  MoveToCenter(form, room);
}

TDimLayer::TDimLayer(QWidget *layer)
    : FLayer(layer)
{
}

TDimLayer::~TDimLayer()
{
  // The layer is a child of the dimmed control and may have been deleted along with it.
  if (!FLayer)
    return;
  // Hidden at once, because deleteLater waits for the event loop.
  FLayer->hide();
  FLayer->deleteLater();
}

std::unique_ptr<TDimLayer> ShowDimLayer(QWidget *control, bool dark)
{
  if (!control || !control->isVisible())
    return {};
  // The alpha is out of 255: 192 covers about three quarters, 96 a bit more than a third.
  return std::make_unique<TDimLayer>(new TLayerWidget(control, dark ? 192 : 96));
}

void CopyFormIcon(const QAbstractButton *source, QWidget *form)
{
  // A button without a picture leaves the form's icon as it is.
  if (!source || source->icon().isNull())
    return;
  form->setWindowIcon(source->icon());
  PostFormMessage(form, TFormMsg::KeepIcon);
}

void ShowNotImplemented(const MLText &caption, bool beta)
{
  MeldungDlg(nullptr, caption,
             beta ? "Dear Betatester!\\\\nThis function will be implemented until the first release."
                  : "Please keep patient!\\\\nThis function will be implemented soon after the first release.");
}
