/*
 * Describes an entry, a runner or a team, as grid columns with matching values, and fills the
 * selection of classes. Columns and values are tied by position alone: PersonSpalten gives 19
 * columns, PersonWerte 13 fixed values plus 6 from its loop, so a change to one needs the same
 * change at the same place in the other. PersonWerte reads the entry on which live.TeilnDB stands,
 * so the caller must place that cursor first.
 */
#include "speaker/windows/LiveSpalten.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/text/Allgemein.h"

TGridColumns PersonSpalten()
{
  // The enum in the header counts on this order as well: psClub = 3 is the fourth column.
  return {{"StartNr", "Stnr", 50, GridInteger()},
          {"XStartNr", "XStNr", 60, {}, coHidden},
          {"Name", "Name", 190, {}, coKeep},
          {"Club", "Verein", 170},
          {"Team", "Mannschaft", 150, {}, coHidden},
          {"Kat", "Kategorie", 75},
          {"Jgg", "Jgg", 50, GridInteger(), coHidden},
          {"Maennlich", "Geschlecht", 60, {}, coHidden},
          {"Rang", "Rang", 50, GridInteger(), coHidden},
          {"RangPunkte", "Ranglistenpunkte", 70, GridFloat(2), coHidden},
          {"ChipNr", "Chipnr", 75, GridInteger(), coHidden},
          {"BahnNr", "Bahnnr", 60, GridInteger(), coHidden},
          {"Bahn", "Bahn", 110, {}, coHidden},
          {"Num1", "Num1", 60, GridInteger(), coHidden},
          {"Num2", "Num2", 60, GridInteger(), coHidden},
          {"Num3", "Num3", 60, GridInteger(), coHidden},
          {"Text1", "Text1", 100, {}, coHidden},
          {"Text2", "Text2", 100, {}, coHidden},
          {"Text3", "Text3", 100, {}, coHidden}};
}

QVariantList PersonWerte(TLiveZeiten &live, int nameLayout)
{
  TTable &teiln = live.TeilnDB;
  const bool isTeam = !teiln.IsNull("TeamIdNr");
  const QVariant bahnNr = GetTeilnBahnNr(teiln, live.KatDB, live.Etappe);
  // Locate moves the cursor of BahnenDB, and Bez is read from there further down; without a hit
  // the name of the course stays empty.
  const bool hasBahn = live.BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1});
  QVariantList werte{teiln.Value("StartNr"),
                     GetNLStartNrStr(teiln, live.Etappe),
                     isTeam ? GetTeamNamesStr(teiln, live.RefTeilnDB, nameLayout) : GetLayoutName(teiln, nameLayout),
                     GetClubStr(teiln.Value("ClubNr"), live.ClubDB, true),
                     GetTeilnTeamName(teiln, live.TeamDB),
                     GetKatKurzStr(teiln.Value("KatNr"), live.KatDB),
                     teiln.Value("Jgg"),
                     MLTranslate(teiln.Bool("Maennlich") ? "M_Male" : "W_Female"),
                     teiln.Value("Rang"),
                     teiln.Value("RangPunkte"),
                     teiln.Value(Feld::ChipNr[live.Etappe]),
                     bahnNr.toInt() > 0 ? bahnNr : QVariant(),
                     hasBahn ? live.BahnenDB.Str("Bez") : QString()};
  for (const char *field : {"Num1", "Num2", "Num3", "Text1", "Text2", "Text3"})
    werte += teiln.Value(field);
  return werte;
}

void FillKatCombo(TVNCombobox &combo, TTable &kat)
{
  // Clearing and refilling would otherwise report changes of the selection to the listeners,
  // although the choice is restored at the end.
  const QSignalBlocker filling(&combo);
  const int katNr = combo.currentData().toInt();
  combo.clear();
  kat.SetIndexName("KatKurz");
  for (kat.First(); !kat.Eof(); kat.Next())
    if (kat.Int("KatNr") != ReserveKatNr)
      combo.addItem(kat.Str("KatKurz"), kat.Int("KatNr"));
  // findData gives -1 for a class that is gone, which becomes 0, the first entry.
  combo.setCurrentIndex(qMax(0, combo.findData(katNr)));
}
