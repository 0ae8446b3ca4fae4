/*
 * Works out the fee of an entry from its class and, the other way round, finds the rule that
 * explains a stored fee. The search runs the same calculation for each candidate, so a change to
 * the formula changes both. On the way the class table is moved to the class of the entry.
 */
#include "entries/Startgeld.h"

#include "eventdb/event/TolvaWKDaten.h"

#include <cmath>

namespace {

double Grundgebuehr(const TTable &teiln, const TTable &kat)
{
  int etappen = 0;
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
    etappen += teiln.Bool(Feld::MldKen[etappe]);
  // With 3 of 5 stages entered and a stage fee of 8 the result is 24; all 5, or no stage fee, give
  // the flat fee.
  const bool einzelne = WKDaten->IsMTWK() && etappen < WKDaten->IstEtappenAnz && kat.Float("StartgeldEt") > 0;
  return einzelne ? etappen * kat.Float("StartgeldEt") : kat.Float("Startgeld");
}

// To whole cents, halves to the even one. The first rounding makes an exact half of what binary numbers only come near.
double Prozent(double prozent, double betrag)
{
  // 2.5 per cent of 25 is 62.5 cents and gives 0.62; of 27 it is 67.5 and gives 0.68.
  constexpr double Fine = 1e6;
  return std::nearbyint(std::round(prozent * betrag * Fine) / Fine) / 100;
}

} // namespace

double CalcStartgeld(const TStartgeldRegel &regel, const TTable &teiln, TTable &kat)
{
  if (teiln.IsNull("KatNr") || !kat.Locate("KatNr", teiln.Value("KatNr")))
    return 0;
  const double gebuehr = regel.Startgeld2 ? kat.Float("Startgeld2") : Grundgebuehr(teiln, kat);
  return gebuehr + (regel.ZuschlagUnit == 1 ? regel.Zuschlag : Prozent(regel.Zuschlag, gebuehr));
}

std::optional<TStartgeldRegel> FindStartgeldRegel(const TTable &teiln, TTable &kat)
{
  // Amounts less than half a cent apart count as equal. The rule without surcharge comes first and
  // so wins when both give the same fee.
  constexpr double Cent = 0.01;
  if (!teiln.IsNull("IstStartgeld"))
    for (const TStartgeldRegel &regel :
         {TStartgeldRegel(), TStartgeldRegel{.Zuschlag = WKDaten->StgAdd, .ZuschlagUnit = WKDaten->StgAddUnit}})
      if (std::abs(CalcStartgeld(regel, teiln, kat) - teiln.Float("IstStartgeld")) < Cent / 2)
        return regel;
  return {};
}

double CalcBezEinzeln(int clubNr, TTable &teiln)
{
  const TFilterScope bezahlt(teiln, QString("(ClubNr=%1) and (Bezahlt=true)").arg(clubNr));
  double summe = 0;
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    summe += teiln.Float("IstStartgeld");
  return summe;
}
