#include "entries/Rechnung.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"

#include <cmath>

void TRechnung::AddTeiln(const TTable &teiln)
{
  if (IsVakant(teiln))
    return;
  const double startgeld = teiln.Float("IstStartgeld");
  const int chips = GetMietChipEtappenAnz(teiln);
  Startgeld += startgeld;
  MietChips += chips;
  if (teiln.Bool("Bezahlt"))
    Bezahlt += startgeld + chips * WKDaten->MIetChipPreis;
}

TRechnung &TRechnung::operator+=(const TRechnung &other)
{
  Startgeld += other.Startgeld;
  Bezahlt += other.Bezahlt;
  MietChips += other.MietChips;
  for (int nr = 1; nr <= Sondergelder; ++nr)
    SondergeldAnz[nr] += other.SondergeldAnz[nr];
  return *this;
}

double TRechnung::Miete() const
{
  return MietChips * WKDaten->MIetChipPreis;
}

double TRechnung::Sondergeld(int nr) const
{
  return SondergeldAnz[nr] * WKDaten->SondergeldPreis[nr];
}

double TRechnung::Extras() const
{
  double summe = Miete();
  for (int nr = 1; nr <= Sondergelder; ++nr)
    summe += Sondergeld(nr);
  return summe;
}

// Equal amounts that were added in another order differ by a trace, which would be printed as "-0,00".
double TRechnung::Offen() const
{
  constexpr double Trace = 1e-6;
  const double offen = Summe() - Bezahlt;
  return std::abs(offen) < Trace ? 0 : offen;
}

int GetMietChipEtappenAnz(const TTable &teiln)
{
  int chips = 0;
  if (teiln.Bool("MietChip"))
    for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe)
      chips += teiln.Bool(Feld::MldKen[etappe]);
  return chips;
}

TRechnung ClubRechnung(const TTable &club, TTable &teiln, int etappe)
{
  TRechnung rechnung;
  const TFilterScope ofClub(teiln, "ClubNr=" + club.Str("ClubNr"));
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (etappe == 0 || teiln.Bool(Feld::MldKen[etappe]))
      rechnung.AddTeiln(teiln);
  rechnung.Bezahlt += club.Float("SG1");
  for (int nr = 1; nr <= Sondergelder; ++nr)
    rechnung.SondergeldAnz[nr] = club.Int("SGAnz" + QString::number(nr));
  return rechnung;
}
