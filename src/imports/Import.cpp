#include "imports/Import.h"

#include "foundation/exchange/XMLImport.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/IniFile.h"

void TImport::ReadText(const QString &text)
{
  const QStringList lines = SplitCSVLines(text);
  for (const QString &line : lines.mid(Wahl.HasCSVHeader))
    ReadLine(line);
}

std::unique_ptr<TXMLImport> TImport::CreateXMLImport()
{
  return nullptr;
}

bool TImport::Option(const QString &key, bool standard) const
{
  return TIniFile(Wahl.IniFilename).ReadBool("Import", key, standard);
}

TWKCursor &TImport::Cursor(const QString &name)
{
  return FTabellen.try_emplace(name, Daten, name).first->second;
}

void TImport::CancelSatz()
{
  for (auto &[name, cursor] : FTabellen)
    cursor.Cancel();
}
