/*
 * Shows the type that the focused class links to through KatTyp1, lets its name be changed, or
 * takes the name of a new one. Write either adds a type and links the class to it or renames the
 * existing type, which then shows for every class linked to it.
 */
#include "entries/windows/KatTypPanel.h"

#include "entries/WKCursor.h"

TKatTypPanel::TKatTypPanel(QWidget *parent)
    : TDetailPanel(parent)
{
  TBuild page = BuildPage();
  page.Add(VN(btn_KatTypNeu), "Neuer Kategorientyp", "Einen neuen Kategorientyp anlegen");
  TBuild typ = page.Panel("gb_KatTyp", "Cat_type");
  typ.Add(VN(fld_KatTypIdNr), "Nr")->setReadOnly(true);
  fld_KatTypName = AddEdit(typ, FTyp, "fld_KatTypName", "Name", "Bezeichnung");
  FTyp.SetZiel("KatTyp", [this] { return fld_KatTypIdNr->Value(); });
}

void TKatTypPanel::Fill()
{
  SetCaption(HasSatz() ? Satz->Str("KatLang") : MLTranslate("Kategorie"));
  TWKCursor typ(*Daten, "KatTyp");
  const bool found = typ.Locate("IdNr", Satz->Value("KatTyp1"));
  fld_KatTypIdNr->SetValue(found ? typ.Value("IdNr") : QVariant());
  FTyp.Show(typ, found);
  fld_KatTypName->setEnabled(found);
  fld_KatTypName->setPlaceholderText({});
  btn_KatTypNeu->setEnabled(true);
  FNeu = false;
}

void TKatTypPanel::BeginNeu()
{
  // The link is cleared before Reload so that Fill no longer finds the old type. Reload resets the
  // change mark, and Fill resets FNeu and disables the name, so all of these are set again
  // afterwards.
  Satz->Edit();
  Satz->Clear("KatTyp1");
  Reload();
  BeginEdit();
  FNeu = true;
  fld_KatTypName->setEnabled(true);
  fld_KatTypName->setPlaceholderText(MLTranslate("Geben Sie eine Bezeichnung ein!"));
  fld_KatTypName->setFocus();
  btn_KatTypNeu->setEnabled(false);
}

QList<TFeldFehler> TKatTypPanel::Pruefen() const
{
  // Also catches a new type for which nothing was typed, because BeginNeu has already marked the
  // panel as changed.
  if (IsGeaendert() && FTyp.IsLeer())
    return {TFeldFehler{fld_KatTypName, "Eingabe fehlt"}};
  return {};
}

void TKatTypPanel::Write()
{
  if (!IsGeaendert())
    return;
  if (FNeu)
    Satz->Set("KatTyp1", TWKCursor(*Daten, "KatTyp").Add(FTyp.Werte()));
  else
    TWKCursor(*Daten, "KatTyp", {{"IdNr", "=", fld_KatTypIdNr->Value()}}).ChangeAll(FTyp.Werte());
}
