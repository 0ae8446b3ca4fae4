#include "entries/windows/OLMldStgCfgForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "shell/events/WKQuestions.h"

static const TFormRegistration<TOLMldStgCfgForm> Registration;

namespace {
constexpr int NrWidth = 12, NameWidth = 260, PreisWidth = 90, NameLength = 60, PreisLength = 9;

TBuild AddZeile(TBuild &box, const QString &nr = {})
{
  TBuild zeile = box.Row();
  zeile.Add<TVNLabel>("", nr)->setFixedWidth(NrWidth);
  return zeile;
}
} // namespace

void TOLMldStgCfgForm::BuildControls(TBuild &page)
{
  setWindowTitle("Einstellungen zur Startgeldabrechnung");
  HelpContext = 2060;
  RereadWKCfg();
  TBuild box = page.Panel("gb_Sondergebuehren", "Sondergebuehren");
  TBuild kopf = AddZeile(box);
  kopf.Add<TVNLabel>("lbl_Bezeichnung", "Bezeichnung")->setFixedWidth(NameWidth);
  kopf.Add<TVNLabel>("lbl_Betrag", "Betrag_Price");

  TBuild miete = AddZeile(box);
  miete.Add<TVNLabel>("lbl_MietChip", "Leihgebuehr fuer Chips")->setFixedWidth(NameWidth);
  AddPreis(miete, "fld_MietChipPreis", WKDaten->MIetChipPreis);
  for (int nr = 1; QString & name : WKDaten->SondergeldName) {
    const QString suffix = QString::number(nr), control = "fld_SGName" + suffix;
    TBuild zeile = AddZeile(box, suffix);
    auto *edit = zeile.Add<TVNTextEdit>(qPrintable(control));
    edit->SetMaxLength(NameLength);
    edit->setFixedWidth(NameWidth);
    Link(edit, name);
    FFelder += edit;
    AddPreis(zeile, "fld_SGPreis" + suffix, WKDaten->SondergeldPreis[nr++]);
  }
}

void TOLMldStgCfgForm::AddPreis(TBuild &zeile, const QString &name, double &preis)
{
  auto *edit = zeile.Add<TVNCurrencyEdit>(qPrintable(name));
  edit->SetMaxLength(PreisLength);
  edit->SetShowCurrency(true);
  edit->SetNegativErlaubt(true);
  edit->setFixedWidth(PreisWidth);
  Link(edit, preis);
  FFelder += edit;
}

void TOLMldStgCfgForm::EingabePruefen()
{
  ConfirmServerChange(this, AppCfg->aktDatenVerz);
  for (QWidget *feld : std::as_const(FFelder))
    CheckFeldEingabe(feld);
}

void TOLMldStgCfgForm::DoOK()
{
  WKDaten->WriteWKCfg(HelpContext);
}
