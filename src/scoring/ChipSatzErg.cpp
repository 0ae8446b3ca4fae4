// From a checked read-out to run times, split times and the best times of a course.
#include "scoring/ChipSatz.h"
#include "scoring/VoidedLegs.h"

void TChipSatz::CalcErgStempel()
{
  const auto fill = [](int &zeit, int punch, int otherwise) {
    if (zeit > ZeitMarken)
      zeit = punch < KeineZeit ? punch : otherwise;
  };
  fill(STart, StartStempel.CodeZeit, 0);
  fill(Ziel, ZielStempel.CodeZeit, KeineZeit);
  RoundStartZiel();
  CheckEmit99(true);
  if (!Sollposten.isEmpty() || (IsMixedCC() && !ScoreSollposten.isEmpty())) {
    FehlendeStempel.clear();
    if (IsMixedCC())
      SortFreeCourse();
    else
      SortByCourse();
  }
  RechneLaufzeiten();
  rechneTeilzeiten();
}

// Leaves one entry for each control of an ordered course. The other punches are listed with the position behind which
// they were made, but not those that only repeat a control.
void TChipSatz::SortByCourse()
{
  constexpr int beforeFirst = 255, noCode = 9999;
  TTeilnStempelList course;
  for (int k = 1; k <= Sollposten.size(); ++k)
    course.Add(k, Sollposten[k - 1], KeineZeit);
  int lastPNr = beforeFirst, lastCode = noCode;
  for (const TTeilnStempel &stempel : std::as_const(Stempel)) {
    if (stempel.PNr > 0) {
      const int code = Sollposten[stempel.PNr - 1];
      FehlendeStempel.removeIf(
          [&](const TTeilnStempel &extra) { return extra.PNr == lastPNr && Matches(code, extra.CodeNr); });
      lastPNr = stempel.PNr;
      lastCode = lastPNr == Sollposten.size() ? 0 : code;
      course[lastPNr - 1].CodeZeit = stempel.CodeZeit;
    } else if (stempel.CodeNr != 0 && !Matches(lastCode, stempel.CodeNr) && !IsZeitCode(stempel.CodeNr)) {
      FehlendeStempel.Add(lastPNr, stempel.CodeNr, stempel.CodeZeit);
    }
  }
  Stempel = course;
}

// Leaves the matched punches in their order and puts the missing controls among them.
void TChipSatz::SortFreeCourse()
{
  for (int i = int(Stempel.size()) - 1; i >= 0; --i) {
    const TTeilnStempel stempel = Stempel[i];
    if (stempel.PNr != 0)
      continue;
    if (!IsZeitCode(stempel.CodeNr))
      FehlendeStempel.Add(0, stempel.CodeNr, stempel.CodeZeit);
    Stempel.removeAt(i);
  }
  if (IsTeamCC())
    return;
  TTeilnStempelList complete;
  int expected = 1;
  const auto addMissing = [&](int before) {
    for (; expected < before; ++expected)
      complete.Add(expected, Sollposten[expected - 1], KeineZeit);
  };
  for (const TTeilnStempel &stempel : std::as_const(Stempel)) {
    if (stempel.PNr < FreiePNr && stempel.PNr >= expected) {
      addMissing(stempel.PNr);
      ++expected;
    }
    complete += stempel;
  }
  addMissing(int(Sollposten.size()) + 1);
  for (int i = 0; i < ScoreSollposten.size(); ++i)
    if (!HasPNr(FreiePNr + i))
      complete.Add(FreiePNr + i, ScoreSollposten[i], KeineZeit);
  Stempel = complete;
}

void TChipSatz::RechneLaufzeiten()
{
  if (STart > ZeitMarken)
    STart = StartStempel.CodeZeit < KeineZeit ? StartStempel.CodeZeit : 0;
  if (Ziel > ZeitMarken)
    Ziel = ZielStempel.CodeZeit;
  const TStartZiel run = GetIstStartZiel();
  STart = run.Start;
  Ziel = run.Ziel;
  RoundStartZiel();
  CalcLaufzeiten();
}

// Counts every time from the start, which becomes 0.
void TChipSatz::CalcLaufzeiten()
{
  for (TTeilnStempel &stempel : Stempel) {
    stempel.CodeZeit = GetLaufZeit(stempel.CodeZeit);
    if (stempel.CodeZeit == KeineZeit)
      stempel.CodeZeit = FehlenderPosten;
  }
  for (TTeilnStempel &stempel : FehlendeStempel)
    stempel.CodeZeit = GetLaufZeit(stempel.CodeZeit);
  Ziel = GetLaufZeit(Ziel);
  STart = 0;
  FHasLaufzeiten = true;
}

int TChipSatz::GetLaufZeit(int absZeit) const
{
  if (absZeit > ZeitMarken)
    return absZeit;
  const int zeit = WKZeitSub(IsChip5() && absZeit < STart ? absZeit + ZeitTag / 2 : absZeit, STart);
  return zeit < 0 ? ZeitOhneWert : zeit;
}

void TChipSatz::rechneTeilzeiten()
{
  TeilZeiten.clear();
  int before = 0;
  const auto add = [&](int codeNr, int zeit) {
    const int leg = WKZeitSub(zeit, before);
    TeilZeiten.Add(0, codeNr, leg < 0 || leg > ZeitMarken ? KeineZeit : leg);
    if (zeit <= ZeitMarken)
      before = zeit;
  };
  for (const TTeilnStempel &stempel : std::as_const(Stempel))
    add(stempel.CodeNr, stempel.CodeZeit);
  add(0, Ziel);
}

// --- voided legs

int TChipSatz::GetVoidedTime(const TVoidedLegsList &voidedLegs, int katNr)
{
  if (katNr <= 0)
    return 0;
  for (const TVoidedLeg &leg : voidedLegs) {
    if (!leg.AppliesTo(katNr))
      continue;
    if (leg.CodeNr1 == VoidedStart) {
      if (!TeilZeiten.isEmpty() && TeilZeiten[0].CodeNr == leg.CodeNr2)
        TeilZeiten[0].PNr = 1;
      continue;
    }
    const int to = leg.CodeNr2 == VoidedZiel ? 0 : leg.CodeNr2;
    for (int i = 1; i < TeilZeiten.size(); ++i)
      if (TeilZeiten[i].CodeNr == to && TeilZeiten[i - 1].CodeNr == leg.CodeNr1) {
        TeilZeiten[i].PNr = 1;
        if (leg.VoidedLimit < KeineZeit)
          TeilZeiten[i].CodeZeit = qMin(TeilZeiten[i].CodeZeit, leg.VoidedLimit);
      }
  }
  int sum = 0;
  for (const TTeilnStempel &teilZeit : std::as_const(TeilZeiten)) {
    if (teilZeit.PNr != 1)
      continue;
    if (teilZeit.CodeZeit > ZeitMarken)
      return 0;
    sum += teilZeit.CodeZeit;
  }
  return sum;
}
