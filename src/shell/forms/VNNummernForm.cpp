#include "shell/forms/VNNummernForm.h"

#include "foundation/messages/FormHelpers.h"
#include "foundation/text/Allgemein.h"

TVNNummernForm::TVNNummernForm(QWidget *owner, int preset, const MLText &label, const MLText &caption)
    : TBaseDlgForm(owner),
      minWert(preset == 0 ? 0 : 1),
      FPreset(preset),
      FLabel(label),
      FCaption(caption)
{
}

void TVNNummernForm::BuildControls(TBuild &page)
{
  setWindowTitle(FCaption);
  page.Add(VN(fld_Nummer), FLabel, "max. 99999!");
  if (FPreset >= 0)
    fld_Nummer->SetValue(FPreset);
}

int TVNNummernForm::Nummer() const
{
  return VarToInt(fld_Nummer->Value());
}

void TVNNummernForm::EingabePruefen()
{
  CheckFeldEingabe(fld_Nummer);
  AbortOnFehler();
  const int max = maxWert > 0 ? maxWert : INT_MAX;
  if (!fld_Nummer->CheckBereich(minWert, max))
    AddFeldFehler(fld_Nummer, GetRangeText(minWert, max));
}

namespace {

constexpr int MaxStartNr = 99999;

int Ask(TVNNummernForm &dialog)
{
  dialog.maxWert = MaxStartNr;
  return dialog.ShowModal() == mrOk ? dialog.Nummer() : -1;
}

} // namespace

int AskStartNr(QWidget *owner, const QAbstractButton *menuItem, int preset)
{
  const auto dialog =
      CreateDlg<TVNNummernForm>(owner, preset, MLText("Geben Sie die 1. Startnummer ein:"), MLText("1. Startnummer"));
  CopyFormIcon(menuItem, &*dialog);
  return Ask(*dialog);
}
