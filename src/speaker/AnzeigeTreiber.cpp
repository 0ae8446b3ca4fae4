/*
 * Loads the scoreboard's library, looks up its functions by name and converts texts for them; one
 * object serves the whole program.
 */
#include "speaker/AnzeigeTreiber.h"

#include "foundation/messages/MessageDlg.h"
#include "platform/files/CodePages.h"

#include <QFileInfo>
#include <QLibrary>

// Defined here because the header only declares QLibrary, and unique_ptr needs the complete type
// to delete it.
TAnzeigeTreiber::~TAnzeigeTreiber() = default;

bool TAnzeigeTreiber::Load(QWidget *owner, const QString &fileName)
{
  FLibrary = std::make_unique<QLibrary>(fileName);
  if (QFileInfo(fileName).isAbsolute() && FLibrary->load()) // a bare name would be searched for all over the system
    return true;
  // Without a library Resolve gives nullptr, and Call does nothing.
  FLibrary.reset();
  FehlerDlg(owner, MLTranslate("Treiber fuer das Anzeigegeraet nicht gefunden") + ": " + fileName);
  return false;
}

QByteArray TAnzeigeTreiber::Uebergabe(const QString &text)
{
  // Characters that the code page lacks become "?".
  return Windows1252().Encode(text, '?');
}

void (*TAnzeigeTreiber::Resolve(const char *name) const)()
{
  return FLibrary ? FLibrary->resolve(name) : nullptr;
}

TAnzeigeTreiber &AnzeigeTreiber()
{
  static TAnzeigeTreiber treiber;
  return treiber;
}
