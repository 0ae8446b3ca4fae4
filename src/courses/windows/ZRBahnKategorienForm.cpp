/*
 * Lets the user assign courses to categories by giving the shared assignment form its columns,
 * filter and hint texts. The checks before a save only warn, so they never refuse the input.
 */
#include "courses/windows/ZRBahnKategorienForm.h"

#include "eventdb/event/OLWKDaten.h"
#include "foundation/messages/MessageDlg.h"

static const TFormRegistration<TZRBahnKategorienForm> Registration;

void TZRBahnKategorienForm::BuildViews()
{
  setWindowTitle("Zuordnung Kategorie - Bahn");
  resize(900, 560);
  HelpContext = 3070;
  miFormate->hide();
  // Keeps the reserve category out of the list, so no course can be given to it here.
  WorkDB.OnFilterRecord = [](TTable &kat) { return kat.Int("KatNr") != ReserveKatNr; };
  const TGridColumns columns{
      {"KatNr", "Nr", 55, {}, coReadOnly, 1},   {"KatKurz", "Kurz", 90, {}, coReadOnly},
      {"KatLang", "Lang", 220, {}, coReadOnly}, BahnSpalte(),
      {"BahnIndividuell#", "Ind. Bahnen", 110},
  };
  BuildZuordnung("Kat", columns, "Keine Kategorien gefunden");
}

TBahnZuordnungForm::TZuordnung TZRBahnKategorienForm::BahnZuordnung() const
{
  return TZuordnung{"Bahn auf mehrere Kategorien zuordnen",
                    "- Markieren Sie mehrere Kategorien",
                    "- Waehlen Sie bei der letzten Kategorie die Bahn",
                    {"BahnNr#"}};
}

void TZRBahnKategorienForm::EingabePruefen()
{
  // Both fields are chosen by stage. The warning needs the two together: individual courses
  // without a course number here are the normal case.
  if (WorkDB.Bool(Feld::BahnIndividuell[FormEtappe]) && !WorkDB.IsNull(Feld::BahnNr[FormEtappe]))
    MeldungDlg(this, "Warnung",
               "Diese Kategorie hat individuelle Bahnen.\\\\nDie hier gewaehlte Bahn wird nicht bewertet.");
  WarnWhenChipsDa();
}
