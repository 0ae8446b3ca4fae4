#pragma once
// The export library: a shared library of the user's that gets every exported file, once it is complete. Layouts say
// that it is used; which one it is, only this computer's settings say (AppCfg->ExportDLL).
//
//     extern "C" void ExecuteExportFile(const char *fileName);

#include <QString>

class QWidget;

bool LoadExportDLL(QWidget *owner, const QString &library); // one that lacks the function is named in a message
// A library that cannot be loaded shows its message and aborts; what goes wrong inside it is its own affair.
void ExecuteExportDLL(QWidget *owner, const QString &library, const QString &fileName);
