/*
 * Shows the selected clubs as a list, as labels and as a CSV export. List and labels both place
 * ClubDB on the club by its ClubNr and then walk the same ChosenSlots, so they give the same
 * addresses in the same order. A club number that is not found writes nothing there. The CSV line
 * hands both tables to the export function and does not look at the checkboxes.
 */
#include "entries/lists/ZRRptMldClubsForm.h"

#include "entries/lists/ClubAdressen.h"
#include "eventdb/event/UrWKDaten.h"
#include "eventdb/export/OLExport.h"

static const TFormRegistration<TZRRptMldClubsForm> Registration;

QList<TLabelFeldDef> ClubDetailLabelFelder()
{
  return {{"Club_Num1", fidNum1}, {"Club_Num2", fidNum2}, {"Club_Text1", fidText1}, {"Club_Text2", fidText2}};
}

void TZRRptMldClubsForm::InitReport()
{
  HelpContext = 2200;
  UseListen({{2010002, "Vereine", "", 0, 2010002}});
  UseAuswahl(ClubAuswahl());
  UseTable(ClubDB, "Club");
  UseTable(AdressDB, "Adress");
  UseCSVExport();
}

void TZRRptMldClubsForm::BuildSettings(TBuild &panel)
{
  TBuild adressen = panel.Panel("gb_Adressen", "Adressen mit ausgeben");
  for (int slot = 1; slot <= ClubAdressen; ++slot) {
    const QString number = QString::number(slot);
    // The boxes are appended in slot order, so the box of slot n stands at index n - 1.
    // ChosenSlots relies on this.
    fld_ShowAdresse += adressen.Add<TVNCheckbox>(qPrintable("fld_ShowAdresse" + number), ClubAdresseCaption(slot));
    Optionen.Add(fld_ShowAdresse.last(), {}, "Adr" + number, slot == 1);
  }
}

// Slot numbers count from 1: with the first and third box checked the result is 1, 3.
QList<int> TZRRptMldClubsForm::ChosenSlots() const
{
  QList<int> chosen;
  for (int slot = 1; slot <= fld_ShowAdresse.size(); ++slot)
    if (fld_ShowAdresse[slot - 1]->isChecked())
      chosen += slot;
  return chosen;
}

void TZRRptMldClubsForm::SetListTitel()
{
  TBaseReportForm::SetListTitel();
  ReportWriter.HTMLColorZeile[1] = true;
}

void TZRRptMldClubsForm::LoadRecord(int clubNr)
{
  if (!ClubDB.Locate("ClubNr", clubNr))
    return;
  Zeile(1).Add(ClubFelder(ClubDB)).Add(ClubDetailFelder(ClubDB)).Write(clubNr);
  for (const int slot : ChosenSlots()) {
    const int adressNr = ClubAdressNr(ClubDB, slot);
    TZeile adresse = Zeile(2).Add(AdressFelder(adressNr, AdressDB, NameLayout()));
    // A chosen slot without an address still gets its line, with IdNrNone as the key in place of
    // an address number.
    adresse.Set(fidAdressTyp, ClubAdresseName(slot)).Write(adressNr > 0 ? adressNr : IdNrNone);
  }
}

void TZRRptMldClubsForm::DefineLabelFields()
{
  LabelLayout.DefListe += ClubDetailLabelFelder();
  OfferLabelFelder({fidAdressTyp});
  DefineClubLabelFields(LabelLayout);
  DefineAdressLabelFields(LabelLayout);
}

void TZRRptMldClubsForm::LoadLabelPrint(int clubNr)
{
  if (!ClubDB.Locate("ClubNr", clubNr))
    return;
  WriteLabelFelder(ClubFelder(ClubDB) + ClubDetailFelder(ClubDB));
  // Counts the chosen slots, not the slot numbers: with slots 1 and 3 chosen, the address of slot
  // 3 goes to index 2.
  int index = 0;
  for (const int slot : ChosenSlots()) {
    WriteLabelFelder({{fidAdressTyp, ClubAdresseName(slot), ++index}});
    LoadLabelAdress(*LabelPrintout, ClubAdressNr(ClubDB, slot), AdressDB, NameLayout(), index);
  }
}

QString TZRRptMldClubsForm::LoadExportCSVLabel()
{
  return Daten()->InitCSVLabel(CSVId) + LoadExportCSVLabelClub(true);
}

QString TZRRptMldClubsForm::LoadExportCSVLine(int clubNr)
{
  return TUrWKDaten::InitCSVLine() + LoadExportCSVClub(clubNr, ClubDB, &AdressDB);
}
