#pragma once
// "Startplatz" in the menu of a selection whose rows have a class: the user takes those of the start places that he
// ticks.
//
//     TStartplatzWahl Startplaetze;  // a member of the list
//     Startplaetze.Build(spAuswahl); // in InitReport, behind UseAuswahl
//     Startplaetze.Fill(FormEtappe); // when it is created, and for another stage

#include "reports/list/AuswahlPanel.h"

class TStartplatzWahl
{
public:
  void Build(TAuswahlPanel *auswahl, const MLText &caption = "Startplatz");
  void Fill(int etappe); // all places are chosen
  void Select();         // the rows of the chosen places
  bool IsAlle() const { return fld_KatStartplatz->IsChecked(0); }
  bool IsGewaehlt(const TGridRecord &row) const;
  QString Text() const { return fld_KatStartplatz->GetDisplayText(); }

  TVNCheckCombobox *fld_KatStartplatz = nullptr;

private:
  TAuswahlPanel *FAuswahl = nullptr;
  QHash<int, QString> FStartplaetze; // by class
};
