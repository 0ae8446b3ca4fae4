#pragma once
// Which windows are in the middle of their own code while other events run: in ProcessMessages, behind a dialog,
// waiting for a station. Such a window must not close, or that code would go on in a window that is gone.

#include <QList>
#include <QPointer>

class QWidget;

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
  friend void DeleteAfterWork(QWidget &part);
  const QPointer<QObject> FReceiver;
  const int FLevel;
  TDelivery *const FOuter;
  QList<QPointer<QObject>> FToDelete;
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

// For a part of a window that may be in the middle of its own code: deleteLater would not wait for that when an event
// loop runs inside, say behind a message.
void DeleteAfterWork(QWidget &part);
