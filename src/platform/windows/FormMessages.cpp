/*
 * Delivers a TFormMessage either at once, by a direct call of the receiver's event(), or later
 * through Qt's event queue.
 */
#include "platform/windows/FormMessages.h"

#include <QCoreApplication>

QEvent::Type FormMessageType()
{
  static const auto type = static_cast<QEvent::Type>(QEvent::registerEventType());
  return type;
}

TFormMessage::TFormMessage(TFormMsg msg, qint64 wParam, QObject *sender)
    : QEvent(FormMessageType()),
      Msg(msg),
      WParam(wParam),
      Sender(sender)
{
}

qint64 SendFormMessage(QObject *receiver, TFormMsg msg, qint64 wParam, QObject *sender)
{
  if (!receiver)
    return 0;
  TFormMessage message(msg, wParam, sender);
  receiver->event(&message); // not through notify, whose net would hold back the abort
  return message.Result;
}

void PostFormMessage(QObject *receiver, TFormMsg msg, qint64 wParam, QObject *sender)
{
  // Allocated on the heap because postEvent takes ownership of the event and deletes it after
  // delivery.
  if (receiver)
    QCoreApplication::postEvent(receiver, new TFormMessage(msg, wParam, sender));
}
