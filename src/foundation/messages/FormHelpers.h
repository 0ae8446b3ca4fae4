#pragma once
// What all windows need: their place on the screen, the dimmed window below a dialog, a selection that survives.

#include "foundation/text/MLTranslate.h"

#include <QPointer>
#include <memory>

class QAbstractButton;
class QLineEdit;
class QWidget;
class TFormMessage;

// The one main window; null before it exists.
QWidget *MainForm();
void SetMainForm(QWidget *form);
QWidget *OwnerOrActive(QWidget *owner); // for null the active window or the last one, else the main window

void CenterFormOnOwner(QWidget *form);                // its parent window, else the main window, else the screen
void CenterFormOnMonitor(QWidget *form, int monitor); // below 0: the monitor of the main window

class TDimLayer
{
public:
  explicit TDimLayer(QWidget *layer);
  ~TDimLayer();
  Q_DISABLE_COPY(TDimLayer)

private:
  QPointer<QWidget> FLayer;
};

// Dims a control or window as long as the result lives; null for one that is not visible.
//     const auto layer = ShowDimLayer(owner);
std::unique_ptr<TDimLayer> ShowDimLayer(QWidget *control, bool dark = false);

void CopyFormIcon(const QAbstractButton *source, QWidget *form); // a dialog carries the picture of its button

void ShowNotImplemented(const MLText &caption, bool beta);
