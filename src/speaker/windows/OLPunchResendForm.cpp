/*
 * Asks which stored punches are to be sent again and returns the choice as a filter. Execute
 * creates the dialog, runs it modally and copies FFilter out after OK; DoOK fills that filter from
 * the fields. The start number field exists only if the caller asked for it, which the constructor
 * must know before BuildControls runs.
 */
#include "speaker/windows/OLPunchResendForm.h"

#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"

TOLPunchResendForm::TOLPunchResendForm(QWidget *owner, bool withStartNr)
    : TBaseDlgForm(owner),
      FWithStartNr(withStartNr)
{
}

std::optional<TStempelFilter> TOLPunchResendForm::Execute(QWidget *owner, bool withStartNr)
{
  const auto dialog = CreateDlg<TOLPunchResendForm>(owner, withStartNr);
  return dialog->ShowModal() == mrOk ? std::optional(dialog->FFilter) : std::nullopt;
}

void TOLPunchResendForm::BuildControls(TBuild &page)
{
  setWindowTitle("Stempel neu senden");
  HelpContext = 6040;
  TBuild stempel = page.Panel("gb_Stempel", "Stempel");
  stempel.Add(VN(fld_Fehlende), "Nur nicht gesendete Stempel")->setChecked(true);
  stempel.Add(VN(fld_Auswahl), "Stempel auswaehlen (Feld leer->Alle)");
  TBuild auswahl = stempel.Indented();
  auswahl.Add(VN(fld_StempelVon), "Zeit von");
  auswahl.Beside(VN(fld_StempelBis), "bis");
  for (TVNWKZeitEdit *zeit : {fld_StempelVon, fld_StempelBis}) {
    zeit->SetWKZeitAbs(true);
    zeit->SetWKNullzeit(0);
    zeit->SetMaxLength(11);
  }
  auswahl.Add(VN(fld_CodeNr), "Code-Nr.");
  auswahl.Add(VN(fld_ChipNr), "Chipnr");
  if (FWithStartNr)
    auswahl.Add(VN(fld_StartNr), "Startnr");
  // Must follow the last Add, because findChildren sees only the edits that exist by now.
  for (QWidget *field : auswahl.Container()->findChildren<TVNCustomEdit *>())
    field->installEventFilter(this);
}

// Who goes into a field wants to choose.
bool TOLPunchResendForm::eventFilter(QObject *watched, QEvent *event)
{
  if (event->type() == QEvent::FocusIn)
    fld_Auswahl->setChecked(true);
  return TBaseDlgForm::eventFilter(watched, event);
}

void TOLPunchResendForm::DoOK()
{
  // An empty field and one that was never created both become -1, so fld_StartNr may be null here.
  const auto number = [](const TVNIntegerEdit *field) {
    return !field || field->IsNull() ? -1 : field->Value().toInt();
  };
  // Filled by position: the order must match the members of TStempelFilter.
  FFilter = {fld_Fehlende->isChecked(), fld_StempelVon->Wert(), fld_StempelBis->Wert(),
             number(fld_CodeNr),        number(fld_ChipNr),     number(fld_StartNr)};
}
