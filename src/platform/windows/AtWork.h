#pragma once
// Which windows are in the middle of their own code while other events run: in ProcessMessages, behind a dialog,
// waiting for a station. Such a window must not close, or that code would go on in a window that is gone.

#include <QPointer>

// For the application: as long as it delivers an event.
class TDelivery
{
public:
  explicit TDelivery(QObject *receiver);
  ~TDelivery();
  Q_DISABLE_COPY(TDelivery)

private:
  friend bool IsAtWork(const QObject *window);
  friend QObject *ReceiverAtWork();
  const QPointer<QObject> FReceiver;
  const int FLevel;
  const TDelivery *const FOuter;
};

// For a scope in which events run without an event loop.
class TLetEventsRun
{
public:
  TLetEventsRun();
  ~TLetEventsRun();
  Q_DISABLE_COPY(TLetEventsRun)
};

// To whom the event goes that the program handles now; null outside of one.
QObject *ReceiverAtWork();

// Has the window, or anything in it, let the present event in? It is not at work for the event that it handles itself.
bool IsAtWork(const QObject *window);
