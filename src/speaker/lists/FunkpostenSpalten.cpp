/*
 * Describes the columns of the table of radio controls and supplies the text of those that are
 * looked up by class and course.
 */
#include "speaker/lists/FunkpostenSpalten.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/tables/Felder.h"
#include "eventdb/tables/PostenHelpers.h"
#include "platform/grid/GridView.h"

TGridColumns FunkpostenSpalten()
{
  // Columns with text have no field of their own; FunkpostenText fills them by name, so a new name
  // needs a branch there.
  constexpr int text = coUnbound | coReadOnly, fest = coHidden | coNotOffered;
  return {
      {"IdNr", "", 60, {}, fest},
      {"KatNr", "Katnr", 75, {}, coReadOnly, 1},
      {"KatKurz", "Kurz", 90, {}, text},
      {"KatLang", "Lang", 180, {}, text},
      {"PNr", "Posten-Nr.", 80, GridInteger(3), coKeep, 2},
      {"CodeNr", "Code-Nr.", 80, GridInteger(4), coKeep},
      {"Text", "", 180},
      {"Bahn", "Bahn", 160, {}, text},
  };
}

static QString FunkpostenBahn(const TGridRecord &posten, TTable &kat, TTable &bahnen, int etappe)
{
  // The order matters: the course number for this stage is read from the class just found. Both
  // tables are left at another record.
  const bool isDa = kat.Locate("KatNr", posten.Int("KatNr")) &&
                    bahnen.Locate("BahnNr;TbNr", QVariantList{kat.Value(Feld::BahnNr[etappe]), 1});
  return isDa ? bahnen.Str("Bez") : "???";
}

QString FunkpostenText(const TGridRecord &posten, const QString &spalte, TTable &kat, TTable &bahnen, int etappe)
{
  const int katNr = posten.Int("KatNr");
  if (katNr <= 0) // a special station has its function in place of a class
    return spalte.startsWith("Kat") && spalte != "KatNr" && posten.Int("PNr") >= 0 ? GetOpTypText(posten.Int("PNr"))
                                                                                   : QString();
  if (spalte == "KatNr")
    return QString::number(katNr);
  if (spalte == "Bahn")
    return FunkpostenBahn(posten, kat, bahnen, etappe);
  // Any other column name ends here and gets the long name.
  return spalte == "KatKurz" ? GetKatKurzStr(katNr, kat) : GetKatLangStr(katNr, kat);
}
