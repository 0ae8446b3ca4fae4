/*
 * Turns the list by class into a window for a screen, driven by Live instead of the automatic
 * printing. Several windows can be open at once, and each takes an ini file name that no other one
 * holds, so that their settings stay apart.
 */
#include "results/lists/RptErgLiveKategorienForm.h"

#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/FormIni.h"

static const TFormVariant Registration[] = {
    FormVariant<TRptErgLiveKategorienForm, NachPunkten>("TTolvaRptErgLiveKategorienForm"),
    FormVariant<TRptErgLiveKategorienForm, NachZeit>("TZRRptErgLiveKategorienForm"),
};

void TRptErgLiveKategorienForm::InitReport()
{
  TRptErgKategorienForm::InitReport();
  // Has to follow the call above, which sets the lists of the parent.
  UseErgListen({{5530001, "Live-Ergebnisse", "", elVorlaeufig}});
  HelpContext = 5530;
}

// Each screen has its own classes. The first one that is free is that of the next window.
QString TRptErgLiveKategorienForm::GetIniDateiName() const
{
  const QString first = TRptErgKategorienForm::GetIniDateiName();
  const auto others =
      MainForm() ? MainForm()->findChildren<TRptErgLiveKategorienForm *>() : QList<TRptErgLiveKategorienForm *>();
  QString own = first;
  const auto isTaken = [&](const auto *form) { return form != this && form->FormIniDateiName == own; };
  // If the plain name and the one with "_2" are taken, the next window gets "_3".
  for (int nr = 2; std::ranges::any_of(others, isTaken); ++nr)
    own = InsertIniNameSuffix(first, '_' + QString::number(nr));
  return own;
}

void TRptErgLiveKategorienForm::DoDestroy()
{
  // Gives the name free at once, as the form may still be found among the children of the main
  // form.
  FormIniDateiName.clear();
  Live.Closed();
}

void TRptErgLiveKategorienForm::BuildSettings(TBuild &panel)
{
  // The parent's version is not called, so fld_AutoGeaendert stays null and classes are written
  // whether they changed or not.
  AddWieviele(panel, "pro Kategorie");
  Live.Build(panel);
}
