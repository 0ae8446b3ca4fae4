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
      fld_KatKurz->AddCheckItem(KatDB.Str("KatKurz"), !KatDB.Bool(Feld::EtOK[FormEtappe]));
      FKatNr += KatDB.Int("KatNr");
    }
  fld_KatKurz->setCurrentRow(0);
}

void TZRErgAnullierenForm::DoOK()
{
  RunDBStep([this] {
    TBatch batch(WKDaten->aktWKVerz);
    KatDB.Refresh();
    for (int row = 0; row < FKatNr.size(); ++row) {
      const bool etOK = !fld_KatKurz->IsChecked(row);
      if (!KatDB.Locate("KatNr", FKatNr[row]) || KatDB.Bool(Feld::EtOK[FormEtappe]) == etOK)
        continue;
      KatDB.Edit();
      KatDB.Set(Feld::EtOK[FormEtappe], etOK);
      KatDB.Post();
    }
    batch.Commit();
  });
}
