#include "imports/Import.h"

#include "foundation/exchange/XMLImport.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"

void TImport::ReadText(const QString &text)
{
  const QStringList lines = SplitCSVLines(text);
  if (Wahl.HasCSVHeader && !lines.isEmpty())
    ReadHeader(lines.first());
  for (const QString &line : lines.mid(Wahl.HasCSVHeader))
    ReadLine(line);
}

void CheckSpalten(const QString &header, const QString &unsere)
{
  const auto zellen = [](const QString &line, int position) {
    QStringList alle;
    while (position <= line.size())
      alle += GetCSVField(line, position, GetCSVDelimiter(), GetCSVQuote());
    return alle;
  };
  const QStringList datei = zellen(header, 1).mid(1), erwartet = zellen(unsere, 1);
  for (qsizetype i = 0; i < erwartet.size(); ++i) // programs may name theirs as they like
    if (const qsizetype stelle = datei.indexOf(erwartet[i]);
        stelle >= 0 && stelle != i && !erwartet[i].isEmpty() && erwartet.indexOf(erwartet[i]) == i)
      throw EImportFehler{MLTranslate("Die Spalten der Datei stehen nicht an ihrem Platz") + ": " + erwartet[i]};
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
