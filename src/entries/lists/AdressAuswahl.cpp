/*
 * Adds the address columns to a selection of runners and a button that picks those who have an
 * address. Both start from the address number in the row.
 */
#include "entries/lists/AdressAuswahl.h"

#include "foundation/controls/Build.h"
#include "foundation/controls/Buttons.h"
#include "platform/grid/GridView.h"
#include "reports/list/AuswahlPanel.h"

void AddAdressen(TAuswahl &auswahl)
{
  // The address number is hidden but has to be a column: the three texts and the button read it.
  auswahl.Columns += TGridColumns{
      {"PLZ", "PLZ", 60, {}, coUnbound},
      {"Ort", "Ort", 120, {}, coUnbound},
      {"Strasse", "Strasse", 140, {}, coUnbound},
      {"AdressIdNr", "Adresse", 60, {}, coHidden},
  };
  for (const QString field : {"PLZ", "Ort", "Strasse"})
    auswahl.Texte[field] = [field](const TGridRecord &teiln, TAuswahlDaten &daten) {
      // Looked up for each text; an address that is not found leaves the cell empty.
      TTable &adress = daten.Table("Adress");
      return adress.Locate("IdNr", teiln.Value("AdressIdNr")) ? adress.Str(field) : QString();
    };
}

void AddNurAdressen(TAuswahlPanel &panel)
{
  TBuild(panel.AuswahlMenu)
      .Add<TVNButton>("btn_SelectAdressen", "Nur Adressen", "Nur die Teilnehmer mit Adressen auswaehlen", [&panel] {
        panel.SelectWhere([](const TGridRecord &teiln) { return teiln.Int("AdressIdNr") > 0; });
      });
}
