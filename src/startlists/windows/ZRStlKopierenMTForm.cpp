#include "startlists/windows/ZRStlKopierenMTForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNSpinEdit.h"

TZRStlKopierenMTForm::TZRStlKopierenMTForm(QWidget *owner, int ziel)
    : TBaseDlgForm(owner),
      FZiel(ziel)
{
}

void TZRStlKopierenMTForm::BuildControls(TBuild &page)
{
  setWindowTitle("Startlisten-Organisation kopieren");
  page.Add(VN(fld_QuellEtappe), "Von Etappe (Quelle)");
  page.Add(VN(fld_ZielEtappe), "In die aktuelle Etappe (Ziel)");
  fld_QuellEtappe->SetRange(1, std::max(1, WKDaten->IstEtappenAnz - WKDaten->MitJagdstart));
  fld_QuellEtappe->SetValue(1);
  fld_ZielEtappe->SetRange(1, MaxEtappen);
  fld_ZielEtappe->SetValue(FZiel);
  fld_ZielEtappe->setReadOnly(true);
}

int TZRStlKopierenMTForm::Quelle() const
{
  return fld_QuellEtappe->Value();
}

void TZRStlKopierenMTForm::EingabePruefen()
{
  CheckFeldEingabe(fld_QuellEtappe);
  AbortOnFehler();
  if (Quelle() == FZiel)
    AddFeldFehler(fld_QuellEtappe, "Es muessen zwei unterschiedliche Etappen sein.");
}

int AskQuellEtappe(QWidget *owner, int ziel)
{
  const auto dialog = CreateDlg<TZRStlKopierenMTForm>(owner, ziel);
  return dialog->ShowModal() == mrOk ? dialog->Quelle() : 0;
}
