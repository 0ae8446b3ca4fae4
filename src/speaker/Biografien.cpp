/*
 * Reads and writes the speaker's notes in the table SpMemo and converts them between their stored
 * form and a single line. CheckBiografien brings the table into line with the entries, while
 * StoreBiografie changes one note and creates it if need be. A note without text is stored as
 * KeineBiografie, not as an empty field.
 */
#include "speaker/Biografien.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"

QString BiografieZeile(QString text)
{
  // The pair goes first; otherwise "\r\n" would leave a stray "\r" before the "#".
  return text.replace("\r\n", "#").replace('\n', '#');
}

QString BiografieText(QString zeile)
{
  // A "#" that was part of the text itself also comes back as a line break.
  return zeile.isEmpty() ? KeineBiografie : zeile.replace('#', "\r\n");
}

QString GetBiografie(const QVariant &idNr, TTable &spMemo)
{
  return spMemo.Locate("IdNr", idNr) ? spMemo.Str("Text") : QString();
}

bool IsBiografieDa(const QVariant &idNr, TTable &spMemo)
{
  // GetBiografie has to come first, as it puts the table on the record whose SpVIP is read.
  return GetBiografie(idNr, spMemo) != KeineBiografie || spMemo.Bool("SpVIP");
}

// Leaves the new record open, so that the caller can set more fields; he has to post it.
static void AppendBiografie(TTable &spMemo, int idNr)
{
  spMemo.Append();
  WKDaten->InitSpMemoRec(spMemo);
  spMemo.Set("IdNr", idNr);
  spMemo.Set("Text", KeineBiografie);
}

void CheckBiografien()
{
  const TThrowDBErrors throwing;
  TTable spMemo = WKDaten->CreateWKTable("SpMemo"), teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(spMemo, teiln);
  TBatch batch(spMemo.Folder());
  // Delete itself moves on to the following record, so Next is called only for one that stays.
  for (spMemo.First(); !spMemo.Eof();)
    if (teiln.Locate("IdNr", spMemo.Value("IdNr")))
      spMemo.Next();
    else
      spMemo.Delete();
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (!spMemo.Locate("IdNr", teiln.Value("IdNr"))) {
      AppendBiografie(spMemo, teiln.Int("IdNr"));
      spMemo.Post();
    }
  batch.Commit();
}

// Changes the note or appends one, all within one batch. The entry is looked up first, since it
// may have been deleted on another computer meanwhile.
void StoreBiografie(int idNr, const QString &text, bool isVIP)
{
  const TThrowDBErrors throwing;
  TTable spMemo = WKDaten->CreateWKTable("SpMemo"), teiln = WKDaten->CreateWKTable("Teiln");
  TBatch batch(spMemo.Folder());
  const TOpenDBTables open(spMemo, teiln);
  if (!teiln.Locate("IdNr", idNr)) // the next runner would get it
    throw ETableError(ETableError::RecordChanged, "Teiln", {});
  if (spMemo.Locate("IdNr", idNr))
    spMemo.Edit();
  else
    AppendBiografie(spMemo, idNr);
  spMemo.Set("Text", text.isEmpty() ? KeineBiografie : text);
  spMemo.Set("SpVIP", isVIP);
  spMemo.Post();
  batch.Commit();
}

void BiografieColumns(TCSVColumns &csv, TBiografieSatz &satz)
{
  csv.PlainColumn("Stnr", satz.StartNr).PlainColumn("Chipnr", satz.ChipNr);
  csv.TextColumn("Datenbank Id", satz.DBIdNr).TextColumn("IOF Id", satz.IOFIdNr);
  csv.TextColumn("Nachname", satz.NachName).TextColumn("Vorname", satz.Vorname);
  csv.TextColumn("Text", satz.Text).PlainColumn("VIP", satz.VIP);
}
