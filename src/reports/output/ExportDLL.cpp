#include "reports/output/ExportDLL.h"

#include "foundation/messages/MessageDlg.h"

#include <QFile>
#include <QFileInfo>
#include <QLibrary>

namespace {
constexpr char EntryPoint[] = "ExecuteExportFile";
using TExecute = void (*)(const char *fileName);

// It stays loaded until the program ends.
TExecute Resolve(QWidget *owner, const QString &fileName)
{
  QLibrary library(fileName);
  if (QFileInfo(fileName).isRelative() || !library.load()) // a bare name would be searched for all over the system
    return nullptr;
  if (const QFunctionPointer function = library.resolve(EntryPoint))
    return reinterpret_cast<TExecute>(function);
  library.unload();
  FehlerDlg(owner, fileName + "\r\n" + MLTranslate("Fehlende Funktionen in dieser DLL:") + "\r\n* " + EntryPoint);
  return nullptr;
}
} // namespace

bool LoadExportDLL(QWidget *owner, const QString &library)
{
  return Resolve(owner, library);
}

void ExecuteExportDLL(QWidget *owner, const QString &library, const QString &fileName)
{
  if (library.isEmpty()) // the layout comes from elsewhere
    FehlerDlgAbort(owner, "Auf diesem Computer ist keine DLL fuer Exporte ausgewaehlt.\\\\n"
                          "Das Layout verlangt eine. Waehlen Sie Ihre eigene im Dialog fuer den Export.");
  const TExecute execute = Resolve(owner, library);
  if (!execute)
    FehlerDlgAbort(owner, MLTranslate("DLL konnte nicht geladen werden") + "\r\n" + library);
  try {
    execute(QFile::encodeName(fileName).constData());
  } catch (...) { // the file is there all the same
  }
}
