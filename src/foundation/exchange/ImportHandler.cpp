/*
 * Carries the choices of an import dialog to and from one settings file, in the sections "Import"
 * and "ImportOptions". Reading replaces every stored choice, with defaults for what is absent.
 */
#include "foundation/exchange/ImportHandler.h"

#include "platform/files/IniFile.h"

#include <QFile>

TImportHandler::TImportHandler(const QString &aIniFilename)
    : IniFilename(aIniFilename)
{
}

bool TImportHandler::ReadFromIni()
{
  // Asked of the file itself, as a missing one also yields values below, namely the defaults.
  const bool existed = QFile::exists(IniFilename);
  const TIniFile ini(IniFilename);
  const int typ = ini.ReadInteger("Import", "ImportType", 0);
  // A number below 0 or above XML3 becomes CSV, so a damaged setting can't produce an invalid
  // type.
  ImportTyp = typ >= 0 && typ <= int(TExportTyp::XML3) ? TExportTyp(typ) : TExportTyp::CSV;
  CSVFilename = ini.ReadString("Import", "CSV");
  XMLFilename = ini.ReadString("Import", "XML");
  ImportAction = ini.ReadInteger("Import", "Action", 0);
  ImportIdentField = ini.ReadString("Import", "IdentField");
  ImportOptions.clear();
  for (const QString &key : ini.Keys("ImportOptions"))
    if (const QString option = ini.ReadString("ImportOptions", key); !option.isEmpty())
      ImportOptions += option;
  return existed;
}

void TImportHandler::WriteToIni() const
{
  TIniFile ini(IniFilename);
  ini.WriteInteger("Import", "ImportType", int(ImportTyp));
  ini.WriteString("Import", "CSV", CSVFilename);
  ini.WriteString("Import", "XML", XMLFilename);
  ini.WriteInteger("Import", "Action", ImportAction);
  ini.WriteString("Import", "IdentField", ImportIdentField);
  // Without this a shorter list would leave old entries behind: after three options, writing one
  // replaces L0, but L1 and L2 would be read again.
  ini.EraseSection("ImportOptions");
  for (qsizetype i = 0; i < ImportOptions.size(); ++i)
    ini.WriteString("ImportOptions", QString("L%1").arg(i), ImportOptions[i]);
  ini.Save();
}
