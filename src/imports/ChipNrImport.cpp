#include "imports/ChipNrImport.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "imports/ImportFelder.h"

TChipNrImport::TChipNrImport(const TUrWKDaten &daten, const TImportHandler &wahl, TImportProtokoll &protokoll)
    : TSatzImport(daten, wahl, protokoll),
      FUeberschreiben(Option("OverwriteChipnr", true))
{
}

void TChipNrImport::Speichere(TWKCursor &teiln, const QString &feld, const QString &nummer, TImportZahlen &zahlen) const
{
  const bool fehlte = teiln.IsNull(feld);
  zahlen.Neu += fehlte && !nummer.isEmpty();
  zahlen.Geaendert += !fehlte && FUeberschreiben;
  if (fehlte || FUeberschreiben)
    SpeichereWert(teiln, feld, nummer, TImportArt::Zahl);
  zahlen.Fehler += teiln.IsNull(feld);
}

void TChipNrImport::Import(TChipNrSatz &satz)
{
  TWKCursor &teiln = Cursor("Teiln");
  QStringList unlesbar;
  for (QString *nummer : {&satz.ChipNr, &satz.ChipNrBck})
    LiesWert(*nummer, TImportArt::Zahl, unlesbar);
  NenneUnlesbare(unlesbar);
  const bool nachDBId = Wahl.ImportIdentField == "DBIdNr";
  if (!FSuche)
    FSuche.emplace(teiln, FindeIdent(nachDBId ? "DBIdNr" : "IOFIdNr"), 1);
  const std::optional<int> idNr = FSuche->Finde({nachDBId ? satz.DBIdNr : satz.IOFIdNr});
  if (!idNr || !teiln.Locate("IdNr", *idNr))
    return;
  teiln.Edit();
  Speichere(teiln, Feld::ChipNr[WKDaten->aktEtappe], satz.ChipNr, FChips);
  Speichere(teiln, Feld::ChipNrBck[WKDaten->aktEtappe], satz.ChipNrBck, FZusatzChips);
  PostWennAnders(teiln);
  if (satz.ChipNrBck.isEmpty())
    Hinweis("Kein Zusatz-Chip angegeben");
  ++Zahlen.Geaendert;
}

void TChipNrImport::WriteSummary()
{
  Protokoll.Leer();
  Protokoll.Spalten("Eingefuegt", "Geaendert", "Keine");
  Protokoll.Anzahl("Chips", FChips);
  Protokoll.Anzahl("Zusatz-Chips", FZusatzChips);
}
