/*
 * Lets the user give the extra fields names of their own. The table Pages yields one tab per entry
 * and one text field per native name, and FFields keeps each name with its field. DoInit and DoOK
 * go through that list to load and store the names, so a new row in the table needs no further
 * code.
 */
#include "shell/settings/MLOverrideForm.h"

#include "foundation/controls/PageControl.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "foundation/text/MLTranslator.h"

static const TFormRegistration<TMLOverrideForm> Registration;

namespace {
struct TOverridePage {
  // The page's name for its control, while the texts name the fields: "Text1" becomes "fld_Text1".
  // They are also the keys for saving, so changing one loses the user's name for it.
  const char *Name;
  MLText Caption;
  QList<MLText> Texts;
};

const TOverridePage Pages[] = {
    {"tsTeilnehmer", "Teilnehmers", {"Text1", "Text2", "Text3", "Num1", "Num2", "Num3"}},
    {"tsWertung", "Wertung", {"nc_User1", "nc_User2", "nc_User3"}},
    {"tsKategorien", "Kategorien", {"Start_fee2"}},
    {"tsVereine",
     "Vereine",
     {"Club_Num1", "Club_Num2", "Club_Text1", "Club_Text2", "Club_Address1", "Club_Address2", "Club_Address3"}},
    {"tsAdressen", "Adressen", {"Address_Line2"}}};
} // namespace

void TMLOverrideForm::BuildControls(TBuild &page)
{
  setWindowTitle("Namen fuer Extrafelder");
  HelpContext = 10260;
  TBuild pager = page.Panel<TVNPageControl>("MLOPager");
  pager.Container()->setMinimumWidth(440);
  for (const TOverridePage &each : Pages) {
    TBuild tab = pager.Panel<TVNPage>(each.Name, each.Caption);
    for (const MLText &text : each.Texts)
      FFields += {text, tab.Add<TVNTextEdit>(qPrintable("fld_" + text), text)};
  }
}

// A field is called by its standard name, whatever the user made of it.
void TMLOverrideForm::DoInit()
{
  // A translator of its own gives the standard names, so the one in use, with the user's names,
  // stays as it is.
  TMLTranslator standard(nullptr);
  standard.SetLanguage(AppCfg->Sprache);
  const TMLTranslatorCfg overrides(GetMLTranslatorIniName());
  for (const auto &[native, field] : std::as_const(FFields)) {
    LabelOf(field)->setText(standard.TranslateText(native));
    // An empty field thus still shows the name that holds without an override.
    field->setPlaceholderText(standard.TranslateText(native));
    field->setText(overrides.Translate(native));
  }
}

void TMLOverrideForm::DoOK()
{
  TMLTranslatorCfg overrides(GetMLTranslatorIniName());
  // Every field is saved, also an empty one, so that a cleared name replaces the old one.
  for (const auto &[native, field] : std::as_const(FFields))
    overrides.SaveTranslation(native, field->text().trimmed());
}
