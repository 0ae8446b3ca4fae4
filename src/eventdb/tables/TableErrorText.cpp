/*
 * Maps the error codes of the table engine to messages for the user. A code without an entry gives
 * an empty text, which tells ShowTableError to show the number and the message of the engine
 * instead.
 */
#include "eventdb/tables/TableErrorText.h"

#include "platform/tables/TableError.h"

namespace {

struct TErrorText {
  int Code;
  MLText Text;
};
// The order of the entries does not matter as long as a code occurs once, because the search stops
// at the first match. A new code without an entry still reaches the user, but without a text of
// its own.
const TErrorText ErrorTexts[] = {
    {ETableError::RecordChanged,
     "Daten wurden im Netzwerk geaendert.\\\\nBitte Aktualisieren druecken und nochmal versuchen."},
    {ETableError::Corrupt, "Datei korrupt, bitte reparieren"},
    {ETableError::ForeignJournal,
     "Die Daten bringen eine unfertige Aenderung mit, die andere Dateien veraendern wuerde.\\\\n"
     "Sie wird nicht ausgefuehrt. Reparieren Sie die Daten, bevor Sie sie oeffnen."},
    {ETableError::DiskFull, "Platten-Speicher zu klein"},
    {ETableError::KeyExists, "Indexfehler"},
    {ETableError::Locked, "Datei von anderem Benutzer gesperrt"},
    {ETableError::ExclusiveNeeded, "Fuer diese Aufgabe wird exclusiver Zugriff auf die Daten benoetigt.\\\\n"
                                   "Beenden Sie alle anderen Programme, die auf diesen Wettkampf zugreifen."},
    {ETableError::Busy, "Zugriffskonflikt"},
    {ETableError::NoTable, "Datei nicht gefunden"},
    {ETableError::NoMemory, "Zuwenig RAM-Speicher"},
    {ETableError::NoFolder, "Laufwerk nicht bereit"},
    {ETableError::UnknownLocale, "Diese Datenbank-Sortierordnung ist auf diesem Rechner nicht verfuegbar."},
};

} // namespace

MLText TableErrorText(int code)
{
  // Compares the Code member of the entries one after the other.
  const auto *found = std::ranges::find(ErrorTexts, code, &TErrorText::Code);
  return found == std::end(ErrorTexts) ? QString() : found->Text;
}
