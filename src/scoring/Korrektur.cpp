#include "scoring/Korrektur.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/VoidedLegs.h"

namespace {
constexpr int TypedChipVersion = 8; // whose clock knows the day

void BeginAuslesung(TChipSatz &satz, TTable &teiln, int etappe)
{
  satz.ChipVersion = TypedChipVersion;
  satz.ChipNr = teiln.Int(Feld::ChipNr[etappe]);
  satz.LeseZeit = QDateTime::currentDateTime();
  const QString status = Feld::NCKen[etappe];
  if (!IsFeldGeaendert(teiln, status) && (teiln.Int(status) == ncNichtAngetreten || teiln.Int(status) == ncFehlstempel))
    teiln.Set(status, ncOK);
}

} // namespace

bool IsFeldGeaendert(const TTable &table, const QString &field)
{
  return table.Value(field) != table.OldValue(field);
}

TTeilnStempelList MitNeuenStempeln(TTeilnStempelList stempel, const TTeilnStempelList &neue)
{
  for (const TTeilnStempel &neu : neue) {
    const auto spaeter = std::ranges::find_if(stempel, [&](const TTeilnStempel &other) {
      return other.CodeZeit < KeineZeit && other.CodeZeit > neu.CodeZeit;
    });
    stempel.insert(spaeter, neu);
  }
  return stempel;
}

void WriteKorrektur(TTable &teiln, TEtappenTabellen &tabellen, const TTeilnStempelList *stempel)
{
  const int etappe = tabellen.Etappe;
  TChipSatz satz(TChipSatzCfg(etappe), teiln.Int("IdNr"));
  const bool isRead = satz.ReadFromDB(tabellen.ChipDB), isTyped = !isRead && stempel && !stempel->isEmpty();
  if (isTyped)
    BeginAuslesung(satz, teiln, etappe);
  // A start that counts by the punch is corrected in the read-out, and goes with it.
  const bool isPunched = (isRead || isTyped) && satz.ChipOptions.StartpunchValid(etappe, teiln, tabellen.KatDB);
  if (IsFeldGeaendert(teiln, Feld::Start[etappe]) && !isPunched)
    SetStart(teiln, etappe, ZeitFeld(teiln, Feld::Start[etappe]));
  const bool isStartNeu = IsFeldGeaendert(teiln, Feld::Start[etappe]),
             isZielNeu = IsFeldGeaendert(teiln, Feld::Ziel[etappe]);
  if (isTyped || (isRead && (stempel || isStartNeu || isZielNeu))) {
    if (stempel)
      satz.Stempel = *stempel;
    if (isStartNeu && isPunched)
      satz.StartStempel = {TStempelRec::VonHand, -1, ZeitFeld(teiln, Feld::Start[etappe])};
    if (isZielNeu)
      satz.ZielStempel.CodeZeit = ZeitFeld(teiln, Feld::Ziel[etappe]);
    satz.ManuellZeit = QDateTime::currentDateTime();
    satz.WriteToDBOrThrow(tabellen.ChipDB, false);
  }
  // The finish of a card follows its start: a wrong one may have moved it to another day.
  if (isRead && isStartNeu && !isZielNeu && ZeitFeld(teiln, Feld::Start[etappe]) < KeineZeit)
    TZRWKDaten::SetStartZielOfChip(teiln, tabellen, satz);
  TVoidedLegsList voidedLegs;
  voidedLegs.ReadfromDB(etappe);
  TZRWKDaten::CalcLaufZeit(teiln, tabellen, satz, voidedLegs);
}
