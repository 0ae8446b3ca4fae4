/*
 * Installs one handler for internal errors, which also calls the optional function after its
 * message, and one for other errors, which shows just the message.
 */
#include "foundation/messages/ErrorDisplay.h"

#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Abort.h"

void ShowErrorsInDialogs(void (*afterInternalError)())
{
  SetErrorDisplay(
      [afterInternalError](const QString &message) {
        FehlerDlgCaption(nullptr, "Interner Fehler", message);
        if (afterInternalError)
          afterInternalError();
      },
      [](const QString &message) { FehlerDlg(nullptr, message); });
}
