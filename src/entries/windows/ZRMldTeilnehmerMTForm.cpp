#include "entries/windows/ZRMldTeilnehmerMTForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNGridEdits.h"
#include "platform/windows/Feedback.h"

static const TFormRegistration<TZRMldTeilnehmerMTForm> Registration;

void TZRMldTeilnehmerMTForm::BuildCommands(TBuild &menu)
{
  TZRMldTeilnehmerForm::BuildCommands(menu);
  TBuild(miMoveKat->parentWidget())
      .Item("miMldMtChipsKopieren", "Chipnummern", "Chipnummern kopieren", "",
            &TZRMldTeilnehmerMTForm::miMldMtChipsKopierenClick);
}

void TZRMldTeilnehmerMTForm::NewTeilnRecord()
{
  TZRMldTeilnehmerForm::NewTeilnRecord();
  if (fld_MldEOD->isChecked())
    MeldeNurFuerEtappe();
}

// Only the courses belong to one stage.
void TZRMldTeilnehmerMTForm::DoEtappeChange()
{
  tvWorkGridDB->Column("BahnNr1")->SetField(Feld::BahnNr[FormEtappe]);
  Listen.Bahnen.SetTableName(Tabelle::Bahnen[FormEtappe]);
  OpenDBTable(Listen.Bahnen);
}

void TZRMldTeilnehmerMTForm::UpdateWKZeitSpalte()
{
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) {
    auto *zeit = Spalte(Feld::Start[etappe])->EditorAs<TVNDXWKZeitEditProperties>();
    zeit->SetFormat(fld_ZeitFormat->WKZeitFormat(), fld_ZeitAbs->WKZeitAbs(), WKDaten->GetAktNullzeit(etappe));
    zeit->NegativErlaubt = true;
  }
  tvWorkGridDB->viewport()->update();
}

void TZRMldTeilnehmerMTForm::miMldMtChipsKopierenClick()
{
  const bool ueberschreiben =
      FrageDlg(this, "Chips kopieren", "Sollen Aenderungen der Chipnummern auch eingetragen werden?");
  const TWaitCursor waiting;
  RunDBStep([&] { CopyChipNummern(FormEtappe, ueberschreiben); });
  UpdateForm();
}
