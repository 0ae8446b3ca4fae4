/*
 * Shows the program's message boxes and questions. All of them end in ShowMessageDlgUntil, which
 * first looks for a reason not to open a dialog: messages are being collected, the user is not to
 * be disturbed, or a script has the answer. The other functions choose the kind, caption and beep,
 * and some reduce the result to yes or no.
 */
#include "foundation/messages/MessageDlg.h"

#include "foundation/messages/VNMessageDlgForm.h"
#include "foundation/text/MLTranslate.h"
#include "platform/windows/Abort.h"
#include "platform/windows/Feedback.h"
#include "platform/windows/MessageScript.h"
#include "platform/windows/QuietMessages.h"
#include "platform/windows/Undisturbed.h"

#include <QPointer>

int ShowMessageDlg(QWidget *owner, TVNMsgDlgTyp kind, const QString &caption, const QString &text)
{
  return ShowMessageDlgUntil({}, owner, kind, caption, text);
}

int ShowMessageDlgUntil(const std::function<bool()> &isOver, QWidget *owner, TVNMsgDlgTyp kind, const QString &caption,
                        const QString &text)
{
  // Comes first, so that nothing is shown or put off while texts are collected. The answer is
  // mrCancel, which FrageDlg, for example, returns as false.
  if (TQuietMessages::Current) {
    TQuietMessages::Current->Texts += MLTranslate(text);
    return mrCancel;
  }
  // Only kinds that need no decision can wait; a question has to return its answer now.
  if (IsUndisturbed() && (kind == TVNMsgDlgTyp::mdtFehler || kind == TVNMsgDlgTyp::mdtMeldung)) {
    // Runs after this function has returned, hence the copies, and the owner as a QPointer that
    // turns null if the window is deleted meanwhile.
    WhenUndisturbedEnds([=, owner = QPointer(owner)] {
      // An empty function must not be called, so it is tested first. A message that is over by now
      // is dropped.
      if (!isOver || !isOver())
        ShowMessageDlgUntil(isOver, owner, kind, caption, text);
    });
    return mrOk;
  }
  if (const auto answer = AnswerFromScript(MLTranslate(caption), MLTranslate(text)))
    return *answer;
  const QPointer<TVNMessageDlgForm> dialog = new TVNMessageDlgForm(owner); // its owner may close meanwhile
  dialog->SetMessage(kind, caption, text);
  const int result = dialog->ShowModal(isOver);
  // If the owner was deleted while the dialog was open, the dialog went with it and the pointer is
  // null.
  if (dialog)
    dialog->deleteLater();
  return result;
}

void MeldungDlg(QWidget *owner, const QString &caption, const QString &text)
{
  ShowMessageDlg(owner, TVNMsgDlgTyp::mdtMeldung, caption, text);
}

void FehlerDlg(QWidget *owner, const QString &text)
{
  FehlerDlgCaption(owner, "Fehler", text);
}

void FehlerDlgAbort(QWidget *owner, const QString &text)
{
  FehlerDlg(owner, text);
  // Reached even when the message was put off or only collected, so the operation ends in those
  // cases too.
  Abort();
}

void FehlerDlgCaption(QWidget *owner, const QString &caption, const QString &text)
{
  Beep();
  ShowMessageDlg(owner, TVNMsgDlgTyp::mdtFehler, caption, text);
}

void FehlerDlgCaptionAbort(QWidget *owner, const QString &caption, const QString &text)
{
  FehlerDlgCaption(owner, caption, text);
  Abort();
}

void DatenbankFehlerDlg(QWidget *owner, const MLText &message, const QString &tableName)
{
  QString text = MLTranslate(message);
  // Compares the message as it was passed, not its translation, so the match doesn't depend on the
  // user's language.
  if (message.compare(u"Eine Datenmenge, die nur zum Lesen ist, kann nicht geändert werden", Qt::CaseInsensitive) == 0)
    text = MLTranslate("Unzureichende Zugriffsrechte auf Programmdaten");
  if (!tableName.isEmpty())
    text += "\r\n" + MLTranslate("Datei") + ": " + tableName;
  ShowMessageDlg(owner, TVNMsgDlgTyp::mdtFehler, "Datenbank-Fehler", text);
}

void NetzwerkFehlerDlg(QWidget *owner, const QString &text)
{
  MeldungDlg(owner, "Netzwerk-Fehler (WinSock)", text);
}

bool FrageDlg(QWidget *owner, const QString &caption, const QString &text)
{
  Beep();
  // Every result other than mrYes counts as no, also the one for a closed or suppressed dialog.
  return ShowMessageDlg(owner, TVNMsgDlgTyp::mdtFrage, caption, text) == mrYes;
}

bool FrageNeinDlg(QWidget *owner, const QString &caption, const QString &text)
{
  return ShowMessageDlg(owner, TVNMsgDlgTyp::mdtFrageNein, caption, text) == mrYes;
}

bool FrageIstOKDlg(QWidget *owner, const QString &caption, const QString &text)
{
  return ShowMessageDlg(owner, TVNMsgDlgTyp::mdtFrageIstOK, caption, text) == mrOk;
}

int FrageAbbruchDlg(QWidget *owner, const QString &caption, const QString &text)
{
  // Hands on the result itself, as a bool could not tell "no" from a cancelled question.
  return ShowMessageDlg(owner, TVNMsgDlgTyp::mdtFrageAbbruch, caption, text);
}
