/*
 * Turns the progress of a request into texts and bar positions, and carries the user's wish to
 * stop back to the transfer. The transfer calls Show repeatedly, and its false answer ends the
 * request. A close of the calling window is held back as a cancel and made up for in the
 * destructor, so the object must live until the request is over.
 */
#include "shell/transfer/HttpProgress.h"

#include "foundation/controls/Panels.h"
#include "foundation/controls/Style.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/net/Transfer.h"
#include "shell/transfer/VNHttp.h"

#include <QEvent>

namespace {
void SetBar(TVNProgressbar &bar, qint64 done, qint64 total, const QString &text)
{
  bar.setRange(0, int(total));
  bar.setValue(int(done));
  bar.SetStatusText(text);
}
} // namespace

THttpProgress::THttpProgress(QWidget *form, const THttpCall &call)
    : Servername(call.Servername),
      FWindow(form ? form->window() : nullptr),
      Progressbar(call.Progressbar)
{
  if (FWindow)
    FWindow->installEventFilter(this);
  if (Progressbar)
    Progressbar->SetProgressColor(VNColor::Progress);
  if (call.UseWarteBox) {
    WarteBox = new TWartebox(form, {}, call.Title);
    WarteBox->OfferCancel();
  }
  // The first text is written before the wait box appears, so that it does not open empty.
  Show({});
  if (WarteBox)
    WarteBox->Show();
}

THttpProgress::~THttpProgress()
{
  delete WarteBox;
  // Queued, so that the window closes from the event loop and not while the caller that made the
  // request is still running in it.
  if (FCloseWanted && FWindow)
    QMetaObject::invokeMethod(FWindow, &QWidget::close, Qt::QueuedConnection);
}

bool THttpProgress::eventFilter(QObject *, QEvent *event)
{
  if (event->type() != QEvent::Close)
    return false;
  // The window never sees this event: it is refused here and remembered. The next Show then
  // answers false.
  FCancelled = FCloseWanted = true;
  event->ignore();
  return true;
}

bool THttpProgress::Show(const TTransferProgress &progress)
{
  // Once set, the wish stays, even if the wait box is asked again later.
  FCancelled = FCancelled || (WarteBox && WarteBox->IsCancelled());
  if (FCancelled)
    return false;
  // The order follows a request backwards: received data outranks sent data. With 500 of 2000
  // bytes sent it shows sending; at 2000 of 2000 it waits for the answer.
  if (progress.Received > 0)
    ShowStep(MLTranslate("HTTP Empfange Daten von"), progress.Received, progress.ToReceive);
  else if (progress.Sent > 0 && progress.Sent != progress.ToSend)
    ShowStep(MLTranslate("HTTP Sende Daten an"), progress.Sent, progress.ToSend);
  else
    ShowStep(MLTranslate("HTTP Warte auf"));
  return true;
}

void THttpProgress::ShowStep(const QString &step, qint64 done, qint64 total)
{
  const QString label = step + " " + Servername;
  // 500 of 2000 gives "500/2000", 500 of an unknown total gives "500", and nothing done yet gives
  // no figure.
  const QString figure = total > 0 ? QString("%1/%2").arg(done).arg(total) : done > 0 ? QString::number(done) : "";
  if (Progressbar)
    SetBar(*Progressbar, done, total, (label + " " + figure).trimmed());
  if (!WarteBox)
    return;
  SetBar(*WarteBox->pb_Status, done, total, figure);
  // Show runs often, but the label of the wait box is written just when the step changes.
  if (std::exchange(FStep, step) != step)
    WarteBox->WriteLabel(label);
}

void THttpProgress::ShowResult(int result)
{
  if (!Progressbar)
    return;
  // Negative results are HTTP statuses: -404 shows as ": 404: " and its text.
  const QString outcome = result == hrOK ? " " + MLTranslate("OK")
                          : result > 0   ? ": " + MLTranslate("HTTP Keine Verbindung")
                                         : QString(": %1: ").arg(-result) + GetHttpFehlerText(result);
  SetBar(*Progressbar, 3, 3, LongTimeText() + " " + Servername + outcome);
  Progressbar->SetProgressColor(result == hrOK ? VNColor::Rgb(0xDDFFDD) : Lighter(Qt::red, 30));
}
