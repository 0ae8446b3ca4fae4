/*
 * Lets the user tick the classes whose result of one stage is annulled and stores the changes
 * together. DoInit fills the list box and FKlassen in the same order, and DoOK relies on this when
 * it matches them by row.
 */
#include "finish/windows/ZRErgAnullierenForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNListbox.h"
#include "platform/tables/Folder.h"

static const TFormRegistration<TZRErgAnullierenForm> Registration;

void TZRErgAnullierenForm::BuildControls(TBuild &page)
{
  setWindowTitle("Kategorien annullieren");
  HelpContext = 5510;
  AllowResize = true;
  SetFormEtappe(FormArgument.isValid() ? FormArgument.toInt() : WKDaten->aktEtappe);
  UseTable(KatDB, "Kat");
  page.Add(VN(fld_EtappeName));
  page.Add(VN(fld_KatKurz))->setMinimumSize(280, 240);
}

void TZRErgAnullierenForm::DoInit()
{
  fld_EtappeName->SetCaption(' ' + (WKDaten->IsMTWK()
                                        ? MLTranslate("E_Stage") + strEt + ": " + WKDaten->EtappeName[FormEtappe]
                                        : WKDaten->Bez));
  KatDB.SetIndexName("KatKurz");
  for (KatDB.First(); !KatDB.Eof(); KatDB.Next())
    if (KatDB.Int("KatNr") != ReserveKatNr) {
      const bool etOK = KatDB.Bool(Feld::EtOK[FormEtappe]);
      // A tick means annulled, the opposite of the stored field, so the value is turned round here
      // and again in DoOK.
      fld_KatKurz->AddCheckItem(KatDB.Str("KatKurz"), !etOK);
      FKlassen += {KatDB.Int("KatNr"), etOK};
    }
  fld_KatKurz->setCurrentRow(0);
}

// What another computer has annulled meanwhile stays.
void TZRErgAnullierenForm::DoOK()
{
  RunDBStep([this] {
    TBatch batch(WKDaten->aktWKVerz);
    KatDB.Refresh();
    for (int row = 0; row < FKlassen.size(); ++row) {
      const auto [katNr, warOK] = FKlassen[row];
      const bool etOK = !fld_KatKurz->IsChecked(row);
      // Only a tick that the user has changed is written. A class that was deleted since the
      // dialog opened is passed over.
      if (etOK == warOK || !KatDB.Locate("KatNr", katNr))
        continue;
      KatDB.Edit();
      KatDB.Set(Feld::EtOK[FormEtappe], etOK);
      KatDB.Post();
    }
    batch.Commit();
  });
}
