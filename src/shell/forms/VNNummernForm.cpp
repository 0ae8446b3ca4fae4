#include "shell/forms/VNNummernForm.h"

#include "foundation/messages/FormHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/windows/Feedback.h"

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

// Runners are waiting: Enter is enough, and the window behind it, which shows their cards, stays readable.
class TChipNummernForm : public TVNNummernForm
{
public:
  using TVNNummernForm::TVNNummernForm;

protected:
  void BuildControls(TBuild &page) override
  {
    constexpr int WholeCaption = 460;
    TVNNummernForm::BuildControls(page);
    IsDarkLayer = false;
    page.Container()->setMinimumWidth(WholeCaption);
    Connect(findChild<QLineEdit *>("fld_Nummer"), &QLineEdit::returnPressed, this, [this] { btn_OK->click(); });
  }
};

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

int AskStartNrForChip(QWidget *owner, int preset, bool isAmbiguous, int chipNr)
{
  const MLText caption = isAmbiguous ? "Chipnummer nicht eindeutig" : "Chip nicht gefunden";
  const QString title = chipNr > 0 ? MLTranslate(caption) + ": " + QString::number(chipNr) : caption;
  Beep();
  return Ask(*CreateDlg<TChipNummernForm>(owner, preset, MLText("Geben Sie hier die Startnummer ein:"), title));
}
