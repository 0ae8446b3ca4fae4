/*
 * Gives runners in memory their start times and numbers and judges the result. Lose and Verschiebe
 * take pointers from NimmStarts, bring them into order and let VergebeStarts write the times.
 * Trenne needs a finished draw: it reads the row from BildeReihe and changes only who has which
 * time. Nummeriere goes by the starts and so has to run after the others. BildeReihe alters no
 * runner, it derives the status of the draw from runners and plan.
 */
#include "startlists/Auslosung.h"

#include <QHash>
#include <QRandomGenerator>
#include <QSet>
#include <algorithm>
#include <cmath>
#include <tuple>

namespace {
constexpr int MaxSlots = 7200; // whatever interval was typed
// Zuletzt is above Ungerankt, so in a falling sort vacant places wanted in front still come before
// the unranked.
constexpr int Zuletzt = 2147483647, Ungerankt = 2147483645;
using TFolge = QList<TStarter *>;

// A missing rank is -1 and comes first in a rising sort; the large key brings it to the front of a
// falling one too.
int RangKey(double rang, bool absteigend)
{
  return rang < 1 && absteigend ? Ungerankt : int(rang);
}

int VorsortierKey(const TStarter &starter, const TLosRegeln &regeln)
{
  switch (regeln.Vorsortierung) {
  case TLosRegeln::Ranglistenpunkte:
    return int(std::nearbyint(starter.RangPunkte * 1000));
  case TLosRegeln::IOFRanglistenpunkte:
    return int(std::nearbyint(starter.RangPunkteIOF * 1000));
  case TLosRegeln::Rang:
    return RangKey(starter.Rang, regeln.Absteigend);
  case TLosRegeln::IOFRang:
    return RangKey(starter.RangIOF, regeln.Absteigend);
  default:
    return starter.StBlock;
  }
}

int VakantKey(const TStarter &vakant, const TLosRegeln &regeln, int letzterBlock, QRandomGenerator &zufall)
{
  // The front is the low end of a rising sort and the high end of a falling one, so Absteigend
  // swaps the two keys. -2 lies below the -1 of a missing rank or block.
  if (regeln.Vakant != TLosRegeln::Auslosen)
    return (regeln.Vakant == TLosRegeln::Vorne) != regeln.Absteigend ? -2 : Zuletzt;
  if (const int key = VorsortierKey(vakant, regeln); key >= 1)
    return key;
  return letzterBlock < 1 ? -1 : zufall.bounded(letzterBlock);
}

int BlockKey(const TStarter &starter)
{
  return starter.Zeitblock > 0 ? starter.Zeitblock : Zuletzt;
}

// Within a block the first slot that is still free; who finds none starts behind all slots of the plan.
void VergebeInBloecken(const TFolge &folge, const TStartraster &raster)
{
  const int anz = raster.Slots();
  int hinten = anz, slot = 0;
  QSet<int> belegt;
  bool mitBlock = true;
  for (TStarter *starter : folge) {
    const int beginn = starter->Zeitblock > 0 ? (starter->Zeitblock - 1) * raster.BlockLaenge : 0;
    if (raster.IstMassenstart()) {
      starter->Start = raster.StartZ1 + beginn;
      continue;
    }
    if (std::exchange(mitBlock, starter->Zeitblock > 0) != mitBlock)
      slot = 0; // the others take what is left
    // Rounds up to the first slot that is not before the block: with blocks of 600, offset 30 and
    // interval 60, block 2 begins at 600, (600 - 30 + 59) / 60 is 10 and the start 630. Mass
    // starts are done above, as interval 0 cannot divide.
    slot = std::max(slot, (beginn - raster.StartZ1 + raster.StartInt - 1) / raster.StartInt);
    while (belegt.contains(slot))
      ++slot;
    const int seiner = slot < anz ? slot : hinten++;
    belegt += seiner;
    starter->Start = raster.StartZ1 + seiner * raster.StartInt;
  }
}

void VergebeStarts(const TFolge &folge, const TStartraster &raster)
{
  if (raster.Zeitbloecke)
    return VergebeInBloecken(folge, raster);
  int start = raster.StartZ1;
  for (TStarter *starter : folge)
    starter->Start = std::exchange(start, start + raster.StartInt);
}

// The pointers lead into the list itself, so it must not grow or shrink while they are in use. Who
// is left out is set to KeineZeit here, not merely skipped.
TFolge NimmStarts(TStarterListe &starter, bool nurMitStart)
{
  TFolge folge;
  for (TStarter &each : starter) {
    if (each.Gemeldet && (each.HatStart() || !nurMitStart))
      folge += &each;
    else
      each.Start = KeineZeit;
  }
  return folge;
}
} // namespace

// --- slots

int TStartraster::Slots() const
{
  // Three blocks of 600 with offset 30 and interval 60 give (1800 - 30) / 60 + 1 = 30 slots, the
  // last at 1770. With offset 0 there are 31, because the end 1800 still counts.
  return !Zeitbloecke || StartInt <= 0 ? Plaetze : (BlockAnz * BlockLaenge - StartZ1) / StartInt + 1;
}

bool TStartraster::Passt(int start) const
{
  const int schritt = IstMassenstart() && Zeitbloecke ? BlockLaenge : StartInt;
  return schritt > 0 ? start >= StartZ1 && (start - StartZ1) % schritt == 0 : start == StartZ1;
}

bool TStartraster::ImBlock(int block, int start) const
{
  return !Zeitbloecke || block <= 0 || start >= KeineZeit ||
         ((block - 1) * BlockLaenge <= start && start <= block * BlockLaenge);
}

// --- drawing

void Lose(TStarterListe &starter, const TStartraster &raster, const TLosRegeln &regeln, QRandomGenerator &zufall)
{
  int letzterBlock = -1;
  for (const TStarter &each : starter)
    letzterBlock = std::max(letzterBlock, each.StBlock);
  TFolge folge = NimmStarts(starter, false);
  // The keys are fixed before sorting: VakantKey draws at random, and a comparison that drew anew
  // would have no consistent order.
  QHash<const TStarter *, int> keys;
  for (const TStarter *each : std::as_const(folge))
    keys[each] = raster.Zeitbloecke  ? BlockKey(*each)
                 : each->IstVakant() ? VakantKey(*each, regeln, letzterBlock, zufall)
                                     : VorsortierKey(*each, regeln);
  // This is the draw itself: the stable sort keeps the shuffled order among equal keys, so chance
  // decides within a block or rank.
  std::ranges::shuffle(folge, zufall);
  const bool absteigend = regeln.Absteigend && !raster.Zeitbloecke;
  std::ranges::stable_sort(
      folge, [&](const TStarter *a, const TStarter *b) { return absteigend ? keys[a] > keys[b] : keys[a] < keys[b]; });
  VergebeStarts(folge, raster);
}

void Verschiebe(TStarterListe &starter, const TStartraster &raster)
{
  TFolge folge = NimmStarts(starter, true);
  std::ranges::stable_sort(folge, {}, [&](const TStarter *each) {
    return std::pair(raster.Zeitbloecke ? BlockKey(*each) : 0, each->Start);
  });
  VergebeStarts(folge, raster);
}

// --- club mates

namespace {
// Zeiten stays as it is while the runners in Reihe move along it; Run writes the new pairing back
// at the end. The runner list and the plan must outlive the object.
class TTrenner
{
public:
  TTrenner(TStarterListe &starter, const TStartraster &raster, bool vorwaerts)
      : Raster(raster)
  {
    for (const TStartplatz &platz : BildeReihe(starter, raster).Plaetze) {
      Zeiten += platz.Start;
      Reihe += platz.Index < 0 ? nullptr : &starter[platz.Index];
    }
    if (!vorwaerts) { // the same from the other end
      std::ranges::reverse(Zeiten);
      std::ranges::reverse(Reihe);
    }
  }

  TTrennung Run()
  {
    TTrennung anz;
    for (int i = 0; i + 1 < Reihe.size(); ++i)
      if (IstPaar(i))
        ++(TrennePaar(i) ? anz.Getrennt : anz.Geblieben);
    for (int i = 0; i < Reihe.size(); ++i)
      if (Reihe[i])
        Reihe[i]->Start = Zeiten[i];
    return anz;
  }

private:
  bool IstPaar(int i) const
  {
    return Reihe[i] && Reihe[i + 1] && Reihe[i]->ClubNr > 0 && Reihe[i]->ClubNr == Reihe[i + 1]->ClubNr;
  }
  // From one place to another without leaving his time block.
  bool DarfZiehen(int von, int nach) const
  {
    const TStarter *starter = Reihe[von];
    // An empty slot may go anywhere, and so may a runner who is outside his block already.
    return !starter || Raster.ImBlock(starter->Zeitblock, Zeiten[nach]) ||
           !Raster.ImBlock(starter->Zeitblock, Zeiten[von]);
  }
  bool TrennePaar(int i)
  {
    const int club = Reihe[i]->ClubNr;
    // Moving one from von to i + 1 pushes all between them one place back, so the search ends at
    // the first who may not take the next place. A A B C becomes A B A C. In A A A B the third A
    // is skipped and B comes forward, A B A A; the last two stay a pair.
    for (int von = i + 2; von < Reihe.size() && DarfZiehen(von - 1, von); ++von) {
      const TStarter *anderer = Reihe[von];
      if ((anderer && (anderer->IstVakant() || anderer->ClubNr == club)) || !DarfZiehen(von, i + 1))
        continue;
      Reihe.move(von, i + 1);
      return true;
    }
    return false;
  }

  const TStartraster &Raster;
  QList<int> Zeiten;
  TFolge Reihe; // null = an empty slot
};
} // namespace

TTrennung Trenne(TStarterListe &starter, const TStartraster &raster, bool vorwaerts)
{
  // Only a complete draw without finish times is touched. Otherwise nothing moves and both counts
  // are 0, as if there were no pairs.
  const TStlStatus status = BildeReihe(starter, raster).Status;
  if (raster.IstMassenstart() || (status != StlKatOK && status != StlManuell && status != StlZeitblockFalsch))
    return {};
  return TTrenner(starter, raster, vorwaerts).Run();
}

TTrennung TrenneSoWeitMoeglich(TStarterListe &starter, const TStartraster &raster, bool vorwaerts)
{
  const TTrennung hin = Trenne(starter, raster, vorwaerts);
  if (hin.Geblieben == 0)
    return hin;
  const TTrennung zurueck = Trenne(starter, raster, !vorwaerts);
  // Pairs left by the first pass are met again in the second, so only its remainder counts: {3, 2}
  // and then {1, 1} make {4, 1}.
  return {hin.Getrennt + zurueck.Getrennt, zurueck.Geblieben};
}

// --- numbers

int Nummeriere(TStarterListe &starter, int nr, bool aufsteigend, bool istMassenstart)
{
  TFolge folge;
  for (TStarter &each : starter)
    folge += &each;
  std::ranges::stable_sort(
      folge, {}, [&](const TStarter *each) { return std::pair(istMassenstart && each->IstVakant(), each->Start); });
  if (!aufsteigend)
    std::ranges::reverse(folge);
  for (TStarter *each : std::as_const(folge))
    each->StartNr = nr++;
  return nr;
}

// --- what has become of the draw

TStartreihe BildeReihe(const TStarterListe &starter, const TStartraster &raster)
{
  TStartreihe reihe;
  QSet<int> zeiten;
  bool hatZiel = false, istGelost = true, weicht = false;
  for (int i = 0; i < starter.size(); ++i) {
    const TStarter &each = starter[i];
    if (!each.Gemeldet)
      continue;
    reihe.Plaetze +=
        {each.Start, i, raster.HatStart() && each.HatStart(), raster.ImBlock(each.ErlaubterBlock(), each.Start)};
    hatZiel |= each.Ziel != KeineZeit;
    istGelost &= each.HatStart();
  }
  const int gemeldet = int(reihe.Plaetze.size());
  // Runners of a mass start share times, so the number decides, vacant places without one last.
  // Use it only before the empty slots come in, as their Index is -1.
  const auto nummer = [&](const TStartplatz &platz) {
    const TStarter &each = starter[platz.Index];
    return !raster.IstMassenstart() ? 0 : each.IstVakant() && each.StartNr == 0 ? Zuletzt : each.StartNr;
  };
  std::ranges::stable_sort(reihe.Plaetze, {},
                           [&](const TStartplatz &platz) { return std::pair(platz.Start, nummer(platz)); });
  const int letzter =
      raster.HatStart() ? raster.StartZ1 + (std::max(1, raster.Plaetze) - 1) * raster.StartInt : KeineZeit;
  for (TStartplatz &platz : reihe.Plaetze) {
    // zeiten grows during the loop, so of two runners with the same time the first stays right and
    // the second is marked.
    if (raster.HatStart() && !raster.Zeitbloecke)
      platz.StartOK = raster.Passt(platz.Start) && platz.Start <= letzter &&
                      (raster.IstMassenstart() || !zeiten.contains(platz.Start));
    zeiten += platz.Start;
    weicht |= raster.Zeitbloecke ? !platz.BlockOK : !platz.StartOK;
  }
  const int anz = !raster.IstMassenstart() ? raster.Slots() : raster.Zeitbloecke ? 0 : std::min(1, raster.Plaetze);
  if (raster.HatStart() && gemeldet > 0) {
    for (int slot = 0; slot < std::min(anz, MaxSlots); ++slot)
      if (const int start = raster.StartZ1 + slot * raster.StartInt; !zeiten.contains(start))
        reihe.Plaetze += TStartplatz{start};
    std::ranges::stable_sort(reihe.Plaetze, {}, &TStartplatz::Start);
    if (!raster.Zeitbloecke) { // vacant places that are planned but not there yet stand at the end
      // With 10 planned and 8 entered, two empty slots at the end are dropped. The loop stops at
      // the last runner, so a gap before him stays and makes the draw deviate.
      for (int fehlend = raster.Plaetze - gemeldet; fehlend > 0 && reihe.Plaetze.last().Index < 0; --fehlend)
        reihe.Plaetze.removeLast();
      weicht |= std::ranges::any_of(reihe.Plaetze, [](const TStartplatz &platz) { return platz.Index < 0; });
    }
  }
  reihe.Status = raster.IstJagdstart  ? StlJagdstart
                 : gemeldet == 0      ? StlLeer
                 : !raster.HatStart() ? StlOrgUnvollstaendig
                 : hatZiel            ? StlZielDa
                 : !istGelost         ? StlNichtGelost
                 : !weicht            ? StlKatOK
                 : raster.Zeitbloecke ? StlZeitblockFalsch
                                      : StlManuell;
  return reihe;
}

// --- checks

QList<TPruefSatz> Doppelte(QList<TPruefSatz> saetze)
{
  std::ranges::sort(saetze);
  QList<TPruefSatz> doppelte;
  for (int i = 1; i < saetze.size(); ++i) {
    const TPruefSatz &vorher = saetze[i - 1], &satz = saetze[i];
    if (std::tie(vorher.Schluessel, vorher.Start) != std::tie(satz.Schluessel, satz.Start))
      continue;
    // In a group of three the middle one is already the last of doppelte when it becomes vorher,
    // so it is not added twice.
    if (doppelte.isEmpty() || doppelte.last() != vorher)
      doppelte += vorher;
    doppelte += satz;
  }
  return doppelte;
}

bool IstGeordnet(QList<TPruefSatz> saetze)
{
  std::ranges::sort(saetze);
  // The first two starts set the direction, and equal ones fail in both. 10, 20, 15 begins rising
  // and fails at 20 >= 15.
  const bool steigt = saetze.size() < 2 || saetze[0].Start < saetze[1].Start;
  return std::ranges::adjacent_find(saetze, [&](const TPruefSatz &a, const TPruefSatz &b) {
           return steigt ? a.Start >= b.Start : b.Start >= a.Start;
         }) == saetze.end();
}
