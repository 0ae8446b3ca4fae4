#pragma once
// Work that nothing may come between and that waits for nobody: an open batch of changes, which shuts out all other
// computers and would take back what a timer stored meanwhile.
//
// While it lasts, ProcessMessages only paints and serves the progress box. Timers, sockets and posted messages between
// windows wait, clicks and keys for other windows are dropped, and errors and notes are shown afterwards. A question or
// an event loop inside it is a fault of the program: "Interner Fehler", which fails every test.

#include <QString>
#include <functional>

class QEvent;
class QObject;
class QWidget;

class TUndisturbed
{
public:
  TUndisturbed();
  ~TUndisturbed(); // the outermost one runs what has waited
  Q_DISABLE_COPY(TUndisturbed)
};

bool IsUndisturbed();
void WhenUndisturbedEnds(std::function<void()> step); // at once when there is no such work
void TakeInputWhileUndisturbed(QWidget &window);      // for progress boxes
void ReportDisturbance(const QString &what);
// Does this code run for an event that came in between, and not for the work itself?
bool IsDisturbing();

// For the application: delivers an event, holds it back or drops it.
bool DeliverUndisturbed(QObject *receiver, QEvent *event, const std::function<bool()> &deliver);
enum class TUserInput { ForProgressBox, Waits };
void ProcessMessagesUndisturbed(TUserInput input = TUserInput::ForProgressBox);
