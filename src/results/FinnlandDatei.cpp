/*
 * Builds a line of fixed columns from an entry: number 6, name 23, club 8, class 10 and result 6
 * characters.
 */
#include "results/FinnlandDatei.h"

#include "foundation/text/Allgemein.h"
#include "scoring/Rangfolge.h"

QString FinnlandZeile(const TFinnlandSatz &satz)
{
  constexpr int Ziffern = 6;
  const auto ergebnis = [&]() -> QString {
    switch (satz.Ergebnis.ncKen) {
    case ncOK:
      return StripFileNameChars(satz.Ergebnis.RptText()).rightJustified(Ziffern, '0');
    case ncNichtAngetreten:
    case ncNichtAngetretenZuletzt:
      return "EIL";
    case ncAufgegeben:
      return "KES";
    default:
      return "HYL";
    }
  };
  // Name, club and class are cut at their width, whereas a result longer than six characters would
  // lengthen the line. DBIdNr 1234 becomes 001234.
  return satz.DBIdNr.left(Ziffern).rightJustified(Ziffern, '0') + satz.Name.leftJustified(23, ' ', true) +
         satz.Verein.leftJustified(8, ' ', true) + satz.Kategorie.leftJustified(10, ' ', true) +
         ergebnis().leftJustified(Ziffern);
}
