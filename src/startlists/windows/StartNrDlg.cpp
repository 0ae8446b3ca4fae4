#include "startlists/windows/StartNrDlg.h"

#include "foundation/text/Allgemein.h"

namespace {
constexpr int MaxZiffern = 5, MaxBuchstaben = 5; // of the fields in the table
constexpr int MaxStartNr = 99999;

template <class TForm> std::optional<TStartNrWahl> AskWahl(QWidget *owner, const TStartNrWahl &wahl)
{
  const auto dialog = CreateDlg<TForm>(owner, wahl);
  return dialog->ShowModal() == mrOk ? std::optional(dialog->Wahl) : std::nullopt;
}

void FocusText(QLineEdit *field)
{
  field->setFocus();
  field->selectAll();
}
} // namespace

std::optional<TStartNrWahl> AskStartNrWahl(QWidget *owner, const TStartNrWahl &wahl)
{
  return AskWahl<TZRStlStartNrDlgForm>(owner, wahl);
}

std::optional<TStartNrWahl> AskXStartNrWahl(QWidget *owner, const TStartNrWahl &wahl)
{
  return AskWahl<TZRStlXStartNrDlgForm>(owner, wahl);
}

TZRStlStartNrDlgForm::TZRStlStartNrDlgForm(QWidget *owner, const TStartNrWahl &wahl)
    : TBaseDlgForm(owner),
      Wahl(wahl)
{
}

void TZRStlStartNrDlgForm::BuildControls(TBuild &page)
{
  setWindowTitle("Startnummern vergeben");
  BuildNummer(page);
}

void TZRStlStartNrDlgForm::BuildNummer(TBuild &page)
{
  page.Add(VN(fld_Startnr1), "1. Startnummer");
  fld_Startnr1->SetMaxLength(MaxZiffern);
  fld_Startnr1->SetValue(std::max(1, Wahl.Nr));
  page.Add(VN(rb_StartNrUp), "aufsteigend");
  page.Add(VN(rb_StartNrDown), "absteigend");
  (Wahl.Aufsteigend ? rb_StartNrUp : rb_StartNrDown)->setChecked(true);
}

void TZRStlStartNrDlgForm::DoAfterShow()
{
  TBaseDlgForm::DoAfterShow();
  FocusText(fld_Startnr1);
}

void TZRStlStartNrDlgForm::EingabePruefen()
{
  CheckFeldEingabe(fld_Startnr1);
  if (!fld_Startnr1->IsNull() && !fld_Startnr1->CheckBereich(1, MaxStartNr))
    AddFeldFehler(fld_Startnr1, GetRangeText(1, MaxStartNr));
}

void TZRStlStartNrDlgForm::DoOK()
{
  Wahl.Nr = fld_Startnr1->Value().toInt();
  Wahl.Aufsteigend = rb_StartNrUp->isChecked();
}

void TZRStlXStartNrDlgForm::BuildControls(TBuild &page)
{
  setWindowTitle("X-Startnummern vergeben");
  page.Add(VN(fld_NlText), "Text (optional)");
  fld_NlText->SetMaxLength(MaxBuchstaben);
  fld_NlText->setText(Wahl.Text);
  BuildNummer(page);
  page.Add(VN(cb_TopN), "Nur die ersten", "", [this] { fld_TopN->setEnabled(cb_TopN->isChecked()); });
  page.Beside(VN(fld_TopN));
  fld_TopN->SetMaxLength(MaxZiffern);
  fld_TopN->SetValue(Wahl.NurDieErsten > 0 ? QVariant(Wahl.NurDieErsten) : QVariant());
  cb_TopN->setChecked(Wahl.NurDieErsten > 0);
  fld_TopN->setEnabled(cb_TopN->isChecked());
}

void TZRStlXStartNrDlgForm::DoAfterShow()
{
  TBaseDlgForm::DoAfterShow();
  FocusText(fld_NlText);
}

void TZRStlXStartNrDlgForm::EingabePruefen()
{
  TZRStlStartNrDlgForm::EingabePruefen();
  if (fld_TopN->isEnabled())
    CheckFeldEingabe(fld_TopN);
}

void TZRStlXStartNrDlgForm::DoOK()
{
  TZRStlStartNrDlgForm::DoOK();
  Wahl.Text = fld_NlText->text();
  Wahl.NurDieErsten = cb_TopN->isChecked() ? fld_TopN->Value().toInt() : -1;
}
