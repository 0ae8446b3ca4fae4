#include "entries/windows/OLMoveKatForm.h"

#include "eventdb/event/OLWKDaten.h"

void TOLMoveKatForm::BuildControls(TBuild &page)
{
  setWindowTitle("Kategorien zusammenlegen");
  UseTable(KatDB, "Kat");
  page.Add<TVNLabel>("lbl_Text", "Verschieben Sie die Teilnehmer aus der ersten in die zweite Kategorie");
  page.Add(VN(fld_KatVon), "von");
  page.Add(VN(fld_KatNach), "nach");
}

void TOLMoveKatForm::DoInit()
{
  QStringList namen;
  KatDB.SetIndexName("KatKurz");
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (KatDB.Int("KatNr") != ReserveKatNr)
      namen += KatDB.Str("KatKurz");
  for (TVNCombobox *liste : {fld_KatVon, fld_KatNach}) {
    liste->addItems(namen);
    liste->setCurrentIndex(-1);
    liste->ClearsUnknown = true;
  }
}

void TOLMoveKatForm::EingabePruefen()
{
  CheckFeldEingabe(fld_KatVon);
  CheckFeldEingabe(fld_KatNach);
  AbortOnFehler();
  if (fld_KatVon->currentIndex() == fld_KatNach->currentIndex())
    FehlerDlgAbort(this, "Die beiden Kategorien muessen unterschiedlich sein.");
}

void TOLMoveKatForm::DoOK()
{
  FormTables.Refresh();
  KatNrVon = KatNrOf(*fld_KatVon);
  KatNrNAch = KatNrOf(*fld_KatNach);
}

int TOLMoveKatForm::KatNrOf(const TVNCombobox &liste)
{
  if (!KatDB.Locate("KatKurz", liste.currentText(), loCaseInsensitive)) {
    DatenbankFehlerDlg(this, "Datenbank inkonsistent", KatDB.TableName());
    Abort();
  }
  return KatDB.Int("KatNr");
}
