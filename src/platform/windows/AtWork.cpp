/*
 * Tracks which objects are handling events by a chain of TDelivery objects per thread, from
 * Innermost outwards. Each notes the level at which it began. A nested event loop or a
 * TLetEventsRun raises Level(), which tells deliveries that let other events in from the one
 * running now.
 */
#include "platform/windows/AtWork.h"

#include <QThread>
#include <QWidget>

namespace {
thread_local TDelivery *Innermost = nullptr;
thread_local int RunsWithoutLoop = 0;

int Level()
{
  return QThread::currentThread()->loopLevel() + RunsWithoutLoop;
}

bool IsPartOf(const QObject *object, const QObject *window)
{
  return object && (object == window || IsPartOf(object->parent(), window));
}
} // namespace

TDelivery::TDelivery(QObject *receiver)
    : FReceiver(receiver),
      FLevel(Level()),
      FOuter(std::exchange(Innermost, this))
{
}

TDelivery::~TDelivery()
{
  Innermost = FOuter;
  for (const QPointer<QObject> &object : FToDelete)
    if (object)
      object->deleteLater();
}

TLetEventsRun::TLetEventsRun()
{
  ++RunsWithoutLoop;
}

TLetEventsRun::~TLetEventsRun()
{
  --RunsWithoutLoop;
}

QObject *ReceiverAtWork()
{
  for (const TDelivery *delivery = Innermost; delivery; delivery = delivery->FOuter)
    if (delivery->FReceiver)
      return delivery->FReceiver;
  return nullptr;
}

bool IsAtWork(const QObject *window)
{
  // A delivery begun at level 1 counts once ProcessMessages has raised the level to 2; one begun
  // at 2 does not yet.
  for (const TDelivery *delivery = Innermost; delivery; delivery = delivery->FOuter)
    if (delivery->FLevel < Level() && IsPartOf(delivery->FReceiver, window))
      return true;
  return false;
}

void DeleteAfterWork(QWidget &part)
{
  TDelivery *first = nullptr;
  // Goes on to the outermost match, as the window's code further out still runs when an inner
  // delivery ends.
  for (TDelivery *delivery = Innermost; delivery; delivery = delivery->FOuter)
    if (IsPartOf(delivery->FReceiver, part.window()))
      first = delivery;
  if (first)
    first->FToDelete += &part;
  else
    part.deleteLater();
}
