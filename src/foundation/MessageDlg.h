#pragma once
// Every message, error and question. Caption and text are native texts and are translated here. The owner may be null.

#include <QString>

class QWidget;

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

int ShowMessageDlg(QWidget *owner, TVNMsgDlgTyp kind, const QString &caption, const QString &text);

void MeldungDlg(QWidget *owner, const QString &caption, const QString &text);
void FehlerDlg(QWidget *owner, const QString &text);
[[noreturn]] void FehlerDlgAbort(QWidget *owner, const QString &text);
void FehlerDlgCaption(QWidget *owner, const QString &caption, const QString &text);
[[noreturn]] void FehlerDlgCaptionAbort(QWidget *owner, const QString &caption, const QString &text);
void DatenbankFehlerDlg(QWidget *owner, const QString &message, const QString &tableName);
void NetzwerkFehlerDlg(QWidget *owner, const QString &text);
bool FrageDlg(QWidget *owner, const QString &caption, const QString &text);
bool FrageNeinDlg(QWidget *owner, const QString &caption, const QString &text);
bool FrageIstOKDlg(QWidget *owner, const QString &caption, const QString &text);
int FrageAbbruchDlg(QWidget *owner, const QString &caption, const QString &text);
