#include "shell/events/ZRSelectWKTypForm.h"

#include "foundation/messages/FormHelpers.h"

static const TFormRegistration<TZRSelectWKTypForm> Registration;

void TZRSelectWKTypForm::BuildControls(TBuild &page)
{
  setWindowTitle("Neuen Wettkampf anlegen");
  TBuild kind = page.Panel("gb_WKTyp", "Bitte waehlen Sie die Art des Wettkampfes");
  kind.Add<TVNRadioButton>("fld_AppIdOE", "Eintages-OL")->setChecked(true);
  kind.Add(VN(fld_AppIdMT), "Mehrtage-OL");
}

int SelectWKTyp(const QAbstractButton *menuItem)
{
  const auto dialog = CreateDlg<TZRSelectWKTypForm>(MainForm());
  CopyFormIcon(menuItem, &*dialog);
  return dialog->ShowModal() != mrOk ? -1 : dialog->fld_AppIdMT->isChecked() ? 2 : 0;
}
