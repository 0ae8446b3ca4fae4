#include "imports/Import.h"

#include "foundation/exchange/XMLImport.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/IniFile.h"

// With the empty one behind a delimiter at the end.
static QStringList CSVZellen(const QString &line)
{
  const QChar delimiter = GetCSVDelimiter();
  QStringList zellen;
  for (int position = 1; position <= line.size();)
    zellen += GetCSVField(line, position, delimiter, GetCSVQuote());
  if (line.endsWith(delimiter) && !zellen.last().endsWith(delimiter))
    zellen += "";
  return zellen;
}

void TImport::ReadText(const QString &text)
{
  const QStringList lines = SplitCSVLines(text);
  // What is missing there would empty the fields of the last record.
  if (Wahl.HasCSVHeader && !text.isEmpty() && !text.endsWith('\n') && !text.endsWith('\r') &&
      CSVZellen(lines.last()).size() < CSVZellen(lines.first()).size())
    throw EImportFehler{"Die Datei endet mitten in einer Zeile."};
  if (Wahl.HasCSVHeader && !lines.isEmpty())
    ReadHeader(lines.first());
  for (const QString &line : lines.mid(Wahl.HasCSVHeader))
    ReadLine(line);
}

void CheckSpalten(const QString &header, const QString &unsere)
{
  const QStringList datei = CSVZellen(header).mid(1), erwartet = CSVZellen(unsere);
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
