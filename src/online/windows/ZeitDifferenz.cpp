/*
 * Shows a signed time difference as a sign box and a time field, and splits the input back into
 * the two settings.
 */
#include "online/windows/ZeitDifferenz.h"

#include "foundation/settings/AppCfg.h"

static constexpr char Minus[] = "-";

void TZeitDifferenz::Build(TBuild &row)
{
  row.Add(VN(fld_TimeShiftVorz), "Eventor Zeitdifferenz korrigieren")->addItems({"+", Minus});
  row.Beside(VN(fld_TimeShift))->SetWKZeitFormat(SSMM);
  row.Beside<TVNLabel>("lbl_TimeShift", "[SS:MM]");
  fld_TimeShiftVorz->setCurrentText(FStunden < 0 || FMinuten < 0 ? Minus : "+");
  fld_TimeShift->SetWert(qAbs(FStunden) * ZeitStunde + qAbs(FMinuten) * ZeitMinute);
}

MLText TZeitDifferenz::Fehler() const
{
  if (fld_TimeShift->IsNull())
    return "Eingabe fehlt";
  return fld_TimeShift->Wert() > 12 * ZeitStunde ? MLText("Maximale Zeitdifferenz: 12:00 Std.") : MLText();
}

void TZeitDifferenz::Store() const
{
  // Both parts carry the sign: minus with 00:30 gives 0 hours and -30 minutes, and Build still
  // finds the minus in the minutes. A null input is caught only by Fehler, so ask that first.
  const int vorzeichen = fld_TimeShiftVorz->currentText() == Minus ? -1 : 1, wert = fld_TimeShift->Wert();
  FStunden = vorzeichen * (wert / ZeitStunde);
  FMinuten = vorzeichen * (wert % ZeitStunde / ZeitMinute);
  AppCfg->WriteAppCfgEventor();
}
