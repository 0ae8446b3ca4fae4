#include "imports/ImportLauf.h"

#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/TableErrorText.h"
#include "foundation/exchange/XMLImport.h"
#include "foundation/exchange/XMLScanner.h"
#include "foundation/messages/Wartebox.h"
#include "foundation/settings/SystemHelpers.h"
#include "imports/Import.h"
#include "platform/files/FileError.h"
#include "platform/files/TextFile.h"
#include "platform/tables/Folder.h"

#include <QElapsedTimer>
#include <QFile>
#include <QScopeGuard>

namespace {

void ReadXML(TImport &import)
{
  constexpr int jeZeile = 8;
  TImportProtokoll &protokoll = import.Protokoll;
  protokoll.Titel("Scannen der XML-Datei");
  const auto reader = import.CreateXMLImport();
  TVNXmlScanner scanner;
  scanner.LoadFromFile(import.Datei());
  if (!scanner.Execute(*reader))
    throw EImportFehler{"Fehlerhafte oder falsche XML-Datei"};
  protokoll.Log("+++ " + MLTranslate("Keine Fehler"));
  if (!reader->TagList.isEmpty())
    protokoll.Log("--- " + MLTranslate("Diese XML-Tags wurden ignoriert:"));
  for (qsizetype i = 0; i < reader->TagList.size(); i += jeZeile)
    protokoll.Log(reader->TagList.mid(i, jeZeile).join(' '));
}

void ReadText(TImport &import)
{
  QString text = ReadTextFile(import.Datei());
  if (IsUTF8File(import.Datei())) {
    QStringList lines = text.split('\n');
    std::ranges::transform(lines, lines.begin(), DecodeUTF8Again);
    text = lines.join('\n');
  }
  import.ReadText(text);
}

void ReadDatei(TImport &import)
{
  if (!QFile::exists(import.Datei()))
    throw EImportFehler{"Datei nicht gefunden"};
  import.IsXML() ? ReadXML(import) : ReadText(import);
}

// A record that cannot be stored is refused; a full disk or a lost folder ends the run.
void ImportSatz(TImport &import, int nr)
{
  const auto refuse = [&](const MLText &meldung) {
    import.CancelSatz();
    ++import.Zahlen.Fehler;
    import.Protokoll.Zeile(import.Zeile(nr), import.FehlerMarke() + MLTranslate(meldung));
  };
  try {
    TBatch satz(import.Daten.aktWKVerz);
    import.ImportSatz(nr);
    satz.Commit();
  } catch (const EImportFehler &fehler) {
    refuse(fehler.Meldung);
  } catch (const ETableError &fehler) {
    if (fehler.Code != ETableError::KeyExists)
      throw;
    refuse(TableErrorText(fehler.Code));
  } catch (const EDatabaseError &fehler) { // a value that its field cannot hold
    refuse(fehler.Message);
  }
}

void Store(TImport &import, TWartebox &box)
{
  TBatch batch(import.Daten.aktWKVerz);
  const TThrowDBErrors throwing;
  if (import.LoeschtDaten()) {
    box.WriteStatus("Import: Loesche alte Daten ...");
    import.DeleteOldData();
  }
  import.BeforeImport();
  box.InitBar(1, import.Anzahl());
  for (int nr = 0; nr < import.Anzahl(); ++nr) {
    ImportSatz(import, nr);
    box.StepStatus(true);
  }
  import.AfterImport();
  if (import.LiestDatei() && import.LoeschtDaten() && import.Zahlen.Neu + import.Zahlen.Geaendert == 0)
    throw EImportFehler{"Die Datei enthaelt nichts, was die alten Daten ersetzen koennte."};
  batch.Commit();
}

void WriteErgebnis(TImport &import, const QElapsedTimer &zeit)
{
  TImportProtokoll &protokoll = import.Protokoll;
  protokoll.Titel("Ergebnis");
  protokoll.Log(MLTranslate("Anzahl Import-Zeilen") + ": " + QString::number(import.Anzahl()));
  protokoll.Log(MLTranslate("Zeit") + ": " + QTime(0, 0).addMSecs(int(zeit.elapsed())).toString("hh:mm:ss,zzz"));
  protokoll.Leer();
  const bool nurNeue = import.Wahl.ImportAction == iaNurNeue || import.Wahl.ImportAction == iaAlleNeu;
  protokoll.Spalten("Eingefuegt", nurNeue ? "Anz_Gefunden" : "Geaendert", "Fehlers");
  protokoll.Anzahl(import.Name(), import.Zahlen);
  import.WriteSummary();
  protokoll.Titel("Warnungen");
  import.WriteWarnings();
}

// Why the import ended, in the user's words; a fault of the program goes on to the caller.
QString Run(TImport &import, TWartebox &box)
{
  try {
    if (import.LiestDatei())
      ReadDatei(import);
    import.Protokoll.Titel(import.FehlerTitel());
    Store(import, box);
    return {};
  } catch (const TAbort &) {
    return MLTranslate("Abbruch");
  } catch (const EImportFehler &fehler) {
    return MLTranslate(fehler.Meldung);
  } catch (const EFileError &fehler) {
    return fehler.Message;
  } catch (const ETableError &fehler) {
    const MLText text = TableErrorText(fehler.Code);
    return (text.isEmpty() ? fehler.Message : MLTranslate(text)) + " " + fehler.TableName;
  }
}

} // namespace

bool RunImport(TImport &import, TWartebox &box)
{
  QElapsedTimer zeit;
  zeit.start();
  TImportProtokoll &protokoll = import.Protokoll;
  auto unfinished = qScopeGuard([&] {
    protokoll.Titel("Import wurde abgebrochen");
    protokoll.Log("*** " + MLTranslate("Es wurde nichts veraendert."));
  });
  if (const QString grund = Run(import, box); !grund.isEmpty()) {
    protokoll.Leer();
    protokoll.Log("+++ " + MLTranslate("Fehler") + ": " + grund);
    return false;
  }
  unfinished.dismiss();
  WriteErgebnis(import, zeit);
  return true;
}
