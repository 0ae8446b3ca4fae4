/*
 * Imports the speaker's notes from a file, one line per runner. Import finds the entry by the
 * field that the user chose and writes into the note that it already has; it never creates one.
 */
#include "speaker/BiografieImport.h"

void TBiografieImport::DeleteOldData()
{
  // The notes are emptied but not deleted, because Import refuses an entry without a record.
  TWKCursor &memo = Cursor("SpMemo");
  for (memo.First(); !memo.Eof(); memo.Next()) {
    memo.Edit();
    memo.Set("Text", KeineBiografie);
    memo.Post();
  }
}

bool TBiografieImport::AcceptLine(const TBiografieSatz &satz)
{
  // After the old notes were emptied, a line without a text has nothing to change.
  return !LoeschtDaten() || BiografieText(satz.Text) != KeineBiografie;
}

void TBiografieImport::Import(TBiografieSatz &satz)
{
  const QString ident = Wahl.ImportIdentField;
  const TTeilnIdent &feld = FindeIdent(ident);
  // Set up with the first line and then kept for the whole file.
  if (!FSuche)
    FSuche.emplace(Cursor("Teiln"), feld, 1);
  const std::optional<int> idNr = FSuche->Finde(ident == "ChipNr"   ? QStringList{satz.ChipNr}
                                                : ident == "DBIdNr" ? QStringList{satz.DBIdNr}
                                                : ident == "Name"   ? QStringList{satz.NachName, satz.Vorname}
                                                                    : QStringList{satz.StartNr});
  if (!idNr)
    throw EImportFehler{feld.Unbekannt};
  TWKCursor &memo = Cursor("SpMemo");
  if (!memo.Locate("IdNr", *idNr))
    throw EImportFehler{"Biografie wurde nicht importiert"};
  const QString text = BiografieText(satz.Text), alt = memo.Str("Text");
  // Measured after "#" has become a line break of two characters: "a#b" counts as 4.
  if (text.size() > MaxBiografie)
    throw EImportFehler{"Die Biografie ist laenger als 255 Zeichen"};
  // The VIP mark stays as it is then, too.
  if (text == KeineBiografie && alt == KeineBiografie)
    return;
  memo.Edit();
  memo.Set("Text", text);
  memo.Set("SpVIP", satz.VIP.compare("X", Qt::CaseInsensitive) == 0);
  memo.Post();
  // Counted by the text from before the change: new if there was none.
  ++(alt == KeineBiografie ? Zahlen.Neu : Zahlen.Geaendert);
}
