#pragma once
// The group that tells to which event of an online service the open one is linked, the same in all windows.

#include "foundation/controls/Build.h"
#include "online/WebWK.h"

void BuildWebWK(TBuild &page, const TWebDienst &dienst);
void ShowWebWK(const QWidget &form, const TWebDienst &dienst, const TWebWK &wk);
QWidget *FindWebWKFeld(const QWidget &form, const TWebDienst &dienst, const QString &feld); // "IdNr", "Bez" ...

// Which installation of Eventor, and whether it is its test system; nothing for other services.
void BuildServer(TBuild &page, const TWebDienst &dienst, const TWebWK &wk);
