// Punches that are not of this run.
#include "scoring/ChipSatz.h"

// A card 5 does not know the day. In a long event the punches of an earlier run seem to be the beginning of this one,
// and it ends half a day or more after the card was read.
int TChipSatz::CountVomLetztenLauf(TStartZiel lauf) const
{
  const int gelesen = TWKZeit(LeseZeit.DateTime(), SSMMSS, NzDatum, Nullzeit).Wert;
  const auto istSpaeter = [gelesen](int ziel) { return ziel > gelesen + ZeitStunde; }; // no clock is exact
  if (!IsChip5() || gelesen >= KeineZeit || gelesen < lauf.Start || lauf.Ziel >= KeineZeit || !istSpaeter(lauf.Ziel))
    return 0;
  TChipSatz satz(*this);
  for (int count = 1; !satz.Stempel.isEmpty(); ++count) {
    satz.Stempel.removeFirst();
    TChipSatz rest(satz);
    rest.SetStartZiel(lauf.Start, KeineZeit);
    if (!istSpaeter(rest.GetIstStartZiel().Ziel))
      return count;
  }
  return 0;
}

// An emit card counts for 18 hours from when it was set to zero. Behind them all its punches have one time, also the
// one of its reading.
int TChipSatz::StehendeUhr() const
{
  const auto gelesen = std::find_if(Stempel.rbegin(), Stempel.rend(),
                                    [](const TTeilnStempel &stempel) { return stempel.CodeNr == EmitLastCode; });
  if (!IsEmit() || gelesen == Stempel.rend())
    return KeineZeit;
  const auto zugleich = std::ranges::count_if(Stempel, [&](const TTeilnStempel &stempel) {
    return IsPosten(stempel) && stempel.CodeZeit == gelesen->CodeZeit;
  });
  return zugleich > 1 ? gelesen->CodeZeit : KeineZeit;
}

// Who never sets his card to zero brings it full one day. Then it does not even have its own reading.
bool TChipSatz::IsVoll() const
{
  constexpr int Platz = 49; // emiTags have more
  return IsEmit() && Stempel.size() == Platz;
}

bool TChipSatz::IsZielVonAnderemTag() const
{
  const auto letzter = std::find_if(Stempel.rbegin(), Stempel.rend(),
                                    [](const TTeilnStempel &stempel) { return stempel.CodeZeit < ZeitMarken; });
  if (IsEmit() || IsChip5() || !HatZiel() || ManuellZeit.IsValid() || letzter == Stempel.rend())
    return false;
  const TStempelRec posten = ToKarte(*letzter), ziel = ToKarte(ZielStempel);
  return qMin(Spanne(posten, ziel), Spanne(ziel, posten)) > ZeitTag / 2;
}

QList<int> TChipSatz::Zwischenlesungen() const
{
  QList<int> lesungen, seitPosten;
  for (const TTeilnStempel &stempel : Stempel)
    if (IsEmit() && stempel.CodeNr == EmitLastCode)
      seitPosten += ToKarte(stempel).CodeZeit;
    else if (IsPosten(stempel))
      lesungen += std::exchange(seitPosten, {});
  return lesungen;
}

// SportIdent cards know the day of the week at most. At a weekly training, punches that were not cleared seem to be of
// this run, but then the times go back. At a single control they do so when its clock is wrong, also when it was
// punched several times.
static int CountVonLetzterWoche(const TTeilnStempelList &stempel)
{
  constexpr int Spiel = 5 * ZeitMinute; // between the clocks of the controls
  QList<int> besuche;
  for (int i = 0; i < stempel.size(); ++i)
    if (i == 0 || stempel[i].CodeNr != stempel[i - 1].CodeNr ||
        qAbs(stempel[i].CodeZeit - stempel[i - 1].CodeZeit) > Spiel)
      besuche += i;
  const auto zeit = [&](int nr) { return stempel[besuche[nr]].CodeZeit; };
  int count = 0;
  for (int i = 2; i + 1 < besuche.size(); ++i)
    if (zeit(i - 1) < ZeitMarken && zeit(i) < zeit(i - 1) - Spiel && zeit(i) < zeit(i - 2) && zeit(i + 1) < zeit(i - 1))
      count = besuche[i];
  return count;
}

QList<bool> TChipSatz::Ausserhalb(TStartZiel lauf) const
{
  const TWKZeit format(KeineZeit, CalcZeitFormat); // start and finish are as exact as the stage counts
  const int vorher = IsEmit() ? 0 : qMax(CountVomLetztenLauf(lauf), CountVonLetzterWoche(Stempel)),
            stehend = StehendeUhr();
  // A punched start and finish have the day of the stations, which need not be that of the event.
  const bool kenntTag = (UseStartStempelKat && StartStempel.CodeZeit < KeineZeit) || ZielStempel.CodeZeit < KeineZeit ||
                        LeseZeit.Date == NzDatum;
  const bool hasTage = kenntTag && !IsEmit() && !IsChip5() && lauf.Start < KeineZeit && lauf.Ziel < KeineZeit;
  const auto aufKarte = [this](const TStempelRec &punch, int zeit) {
    return ToKarte(punch.CodeZeit < KeineZeit ? punch : TStempelRec{0, -1, zeit});
  };
  const TStempelRec start = aufKarte(UseStartStempelKat ? StartStempel : TStempelRec(), lauf.Start),
                    ziel = aufKarte(ZielStempel, lauf.Ziel + ZeitMinute);
  const auto isAusserhalb = [&](const TTeilnStempel &stempel) {
    const int zeit = format.RoundValue(stempel.CodeZeit);
    return (lauf.Start < KeineZeit && zeit < lauf.Start) || zeit > lauf.Ziel || stempel.CodeZeit == stehend ||
           (AndererBis > 0 && ToKarte(stempel).CodeZeit <= AndererBis) ||
           (hasTage && stempel.Tag >= 0 && Spanne(ToKarte(stempel), ziel) > Spanne(start, ziel));
  };
  QList<bool> ausserhalb;
  for (const TTeilnStempel &stempel : Stempel)
    ausserhalb +=
        stempel.CodeZeit < ZeitMarken && IsPosten(stempel) && (ausserhalb.size() < vorher || isAusserhalb(stempel));
  // Another run lies before or behind this one. A single control in between has a wrong clock.
  for (int i = 0, davor = -1; !IsEmit() && i < Stempel.size(); ++i)
    if (!ausserhalb[i]) {
      if (davor >= 0 && Stempel[davor + 1].CodeNr == Stempel[i - 1].CodeNr &&
          Stempel[davor].CodeZeit <= Stempel[i].CodeZeit)
        std::fill(ausserhalb.begin() + davor, ausserhalb.begin() + i, false);
      davor = i;
    }
  return ausserhalb;
}
