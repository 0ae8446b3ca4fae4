/*
 * Offers the program's message boxes as plain functions. A caller names the kind or picks a
 * function of its own, and gets the answer as a bool or, where there are more than two, as an int
 * from TVNModalResult.
 */
#pragma once
// Every message, error and question. Caption and text are native texts and are translated here. The owner may be null.

#include "foundation/text/MLTranslate.h"

class QWidget;

// The order counts: SetMessage uses the value as an index into Kinds in VNMessageDlgForm.cpp, so a
// new kind needs its row at the same place.
enum class TVNMsgDlgTyp {
  mdtFehler,
  mdtMeldung,
  mdtFrage,
  mdtFrageNein,
  mdtFrageIstOK,
  mdtFrageAbbruch,
  mdtFrageAbbruchAlle
};

enum TVNModalResult { mrNone = 0, mrOk = 1, mrCancel = 2, mrYes = 6, mrNo = 7, mrAll = 12 };

int ShowMessageDlg(QWidget *owner, TVNMsgDlgTyp kind, const MLText &caption, const MLText &text);

void MeldungDlg(QWidget *owner, const MLText &caption, const MLText &text);
void FehlerDlg(QWidget *owner, const MLText &text);
[[noreturn]] void FehlerDlgAbort(QWidget *owner, const MLText &text);
void FehlerDlgCaption(QWidget *owner, const MLText &caption, const MLText &text);
[[noreturn]] void FehlerDlgCaptionAbort(QWidget *owner, const MLText &caption, const MLText &text);
void DatenbankFehlerDlg(QWidget *owner, const MLText &message, const QString &tableName);
void NetzwerkFehlerDlg(QWidget *owner, const MLText &text);
bool FrageDlg(QWidget *owner, const MLText &caption, const MLText &text);
bool FrageNeinDlg(QWidget *owner, const MLText &caption, const MLText &text);
bool FrageIstOKDlg(QWidget *owner, const MLText &caption, const MLText &text);
int FrageAbbruchDlg(QWidget *owner, const MLText &caption, const MLText &text);
