#pragma once
// Messages between windows. A window receives them by overriding HandleFormMessage of TFormMessageReceiver, or by
// QObject::event for the event type FormMessageType().

#include <QEvent>
#include <QPointer>
#include <QWidget>

enum class TFormMsg {
  GridFilter = 4,         // the header filter of a grid was opened
  OpenReport = 5,         // main window: open the list with the report id in WParam
  AfterVisible = 8,       // the window is on the screen
  EMailReport = 9,        // main window: send the list of the sender by e-mail
  ReadoutsChanged = 10,   // stored read-outs were corrected
  StationDialog = 11,     // the station dialog reports to its owner
  PrizeListDone = 15,     // the prize check list was closed
  CloseSubMenus = 16,     // hide every open sub-menu
  CourseChanged = 19,     // a course was changed in another window
  OpenRadioControls = 20, // main window: open the radio controls per class
  StopFollowing = 21,     // live windows stop following the newest record
  LiveWindowGone = 22,    // a live result window was closed
  KeepIcon = 23,          // the title icon was set explicitly
  LabelFieldsMisfit = 24, // label fields did not fit, WParam tells how many
  DriverError = 96,       // a station driver reports an error
  DriverProgress = 97,    // a station driver reports progress
  CardsQueued = 98,       // cards or punches wait in the driver's queue
};

class TFormMessage : public QEvent
{
public:
  TFormMessage(TFormMsg msg, qint64 wParam, QObject *sender);
  const TFormMsg Msg;
  const qint64 WParam;
  const QPointer<QObject> Sender;
  qint64 Result = 0;
};

QEvent::Type FormMessageType();

// Waits until the receiver has handled it; an abort in the handler reaches the caller. Returns the message's Result.
qint64 SendFormMessage(QObject *receiver, TFormMsg msg, qint64 wParam = 0, QObject *sender = nullptr);
// Handled when the receiver's event loop comes to it; nothing happens when the receiver is gone by then.
void PostFormMessage(QObject *receiver, TFormMsg msg, qint64 wParam = 0, QObject *sender = nullptr);

// Mixed into a window class to receive messages with little code.
template <class TBase> class TFormMessageReceiver : public TBase
{
public:
  using TBase::TBase;

protected:
  virtual void HandleFormMessage(TFormMessage &) {}
  bool event(QEvent *event) override
  {
    if (event->type() != FormMessageType())
      return TBase::event(event);
    HandleFormMessage(*static_cast<TFormMessage *>(event));
    return true;
  }
};
