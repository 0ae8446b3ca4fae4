#pragma once
// The maker's server, which is only asked when the user wants it. Its name is the setting "UpdateHost". Whatever fails
// shows its message, leaves no file and aborts.

#include "foundation/text/MLTranslate.h"

class QWidget;

// What there is, as the text of an ini file:
//     [setup]                    the program
//     date=1.6.2027              day, month and year
//     version=12.2
//     url=/packages/tolvaro.deb  on this server, and beside it the signature: tolvaro.deb.sig
//     size=14 MB
//     [help1]                    the handbook of language 2, and so on
//     date, version, pdf (its address) and pdfsize
QString LoadUpdateInfo(QWidget *form);

// The file keeps its name; the answer is its path.
QString DownloadUpdateFile(QWidget *form, const MLText &title, const QString &address, const QString &folder);
