/*
 * Lists the punches in Stempel99 of the evaluated cards, after a summary by control. LoadReport
 * goes through the runners once and collects items and counts, then writes both parts from these.
 * The second part moves TeilnDB again by Locate, which is why the items keep the IdNr.
 */
#include "finish/lists/RptZielChipsEmit99Form.h"

namespace {

struct TEmit99ListeItem {
  int CodeNr, CodeZeit, IdNr;
  // Compares in the order of the fields: by control, then time, then runner. The sort and the
  // grouping below rely on CodeNr being first.
  auto operator<=>(const TEmit99ListeItem &) const = default;
};
} // namespace

void TRptZielChipsEmit99Form::InitReport()
{
  TZielChipsForm::InitReport();
  UseListen({{5070007, "Emit Code 99"}});
}

void TRptZielChipsEmit99Form::LoadReport()
{
  QList<TEmit99ListeItem> items;
  QMap<int, int> anzahl99;
  QHash<int, int> anzahlAlle;
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next()) {
    if (!Auswertung->Evaluate(TeilnDB))
      continue;
    for (const TTeilnStempel &stempel : std::as_const(ChipTeilnRpt().Stempel))
      ++anzahlAlle[stempel.CodeNr];
    for (const TTeilnStempel &stempel : std::as_const(ChipTeilnRpt().Stempel99)) {
      items += {stempel.CodeNr, stempel.CodeZeit, TeilnDB.Int("IdNr")};
      ++anzahl99[stempel.CodeNr];
    }
  }
  WriteLeer();
  // Also guards items.first() below, which needs an entry.
  if (items.isEmpty())
    return WriteUeberschrift("Keine Code 99 aufgetreten");

  LoadZusammenfassung(anzahl99, anzahlAlle);
  WriteUeberschrift("Liste der Code 99 Stempel");
  std::sort(items.begin(), items.end());
  // Starting with the first code avoids a blank line before the first group. Codes 31, 31, 45 give
  // one blank line, before 45.
  int codeDavor = items.first().CodeNr;
  for (const auto &[codeNr, zeit, idNr] : std::as_const(items)) {
    if (std::exchange(codeDavor, codeNr) != codeNr)
      WriteLeer();
    if (TeilnDB.Locate("IdNr", idNr))
      TeilnZeile().Set(fidStempelCode, codeNr).Set(fidStempel, UhrzeitText(zeit)).Write(idNr);
  }
}

void TRptZielChipsEmit99Form::LoadZusammenfassung(const QMap<int, int> &anzahl99, const QHash<int, int> &anzahlAlle)
{
  WriteUeberschrift("Zusammenfassung nach Codenummern");
  Zeile(2)
      .Set(fidCodeNr, Kursiv + MLTranslate("Posten"))
      .Set(fidAnzahl, Kursiv + MLTranslate("Code 99"))
      .Set(fidSumme, Kursiv + MLTranslate("Gesamt"))
      .Write();
  // The QMap gives the controls in ascending order. A control that occurs only in Stempel99 shows
  // 0 as its total.
  for (const int codeNr : anzahl99.keys())
    Zeile(2).Set(fidCodeNr, codeNr).Set(fidAnzahl, anzahl99[codeNr]).Set(fidSumme, anzahlAlle[codeNr]).Write();
  WriteLeer(3);
}
