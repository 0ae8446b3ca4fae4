#include "foundation/messages/ErrorDisplay.h"

#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Abort.h"

void ShowErrorsInDialogs()
{
  SetErrorDisplay([](const QString &message) { FehlerDlgCaption(nullptr, "Interner Fehler", message); },
                  [](const QString &message) { FehlerDlg(nullptr, message); });
}
