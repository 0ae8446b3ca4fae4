/*
 * Turns the gaps after the earlier stages into start times and stores them. SetzeJagdstart leads:
 * it reads the plan with JagdplanOf, collects the runners in a TJagdfeld, has BerechneJagdstart
 * compute the times without any table, and stores them in one batch. Its refusals all come before
 * the first store, so that order has to stay.
 */
#include "startlists/Jagdstart.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "platform/tables/Folder.h"
#include "scoring/MtPunkte.h"

QList<TJagdstart> BerechneJagdstart(const TJagdplan &plan, QList<TJaeger> laeufer)
{
  // Who has no total has the gap KeineZeit and sorts to the end, beyond any planned Laenge. At
  // equal gaps vacant places come after runners.
  std::ranges::stable_sort(laeufer, {}, [](const TJaeger &l) { return std::pair(l.Rueckstand, l.IstVakant); });
  QList<TJagdstart> starts;
  int letzter = plan.StartZ1;
  bool istNotstart = false;
  for (const TJaeger &l : std::as_const(laeufer)) {
    if (!istNotstart && l.Rueckstand > plan.Laenge) {
      istNotstart = true;
      // The next full minute after the pause: a last start at 10:30 and a pause of one minute give
      // 11:30, so 12:00; exactly 12:00 would give 12:01. The interval is taken off because it is
      // added again below.
      const int naechsteMinute = ((letzter + plan.Notstart) / ZeitMinute + 1) * ZeitMinute;
      letzter = (plan.IstFest ? plan.Notstart : naechsteMinute) - plan.Intervall;
    }
    letzter = istNotstart ? letzter + plan.Intervall : plan.StartZ1 + l.Rueckstand;
    starts += {l.IdNr, letzter, istNotstart};
  }
  return starts;
}

TJagdplan JagdplanOf(const TTable &gruppe, int etappe)
{
  TJagdplan plan{.StartZ1 = ZeitFeld(gruppe, "JagdStartZ1"),
                 .Laenge = ZeitFeld(gruppe, "JagdStartZL"),
                 .IstFest = WKDaten->StlNQStartZ1 > 0};
  // Without a time in the field the default of a minute stays, except with a fixed start: there
  // KeineZeit must come through for IstNotstartFalsch to see it.
  if (const int notstart = ZeitFeld(gruppe, Feld::StartZ1[etappe]); notstart < KeineZeit || plan.IstFest)
    plan.Notstart = notstart;
  if (const int intervall = ZeitFeld(gruppe, Feld::StartInt[etappe]); intervall < KeineZeit)
    plan.Intervall = intervall;
  return plan;
}

namespace {

// Add puts FTeiln on a runner, and the private methods read that record; FRefTeiln searches the
// team so that FTeiln keeps its place.
class TJagdfeld
{
public:
  explicit TJagdfeld(const TMtPunkteListe *punkte)
      : FPunkte(punkte)
  {
  }

  bool Add(int idNr) // false: he is back, or somebody of his team
  {
    if (!FTeiln.Locate("IdNr", idNr))
      return true;
    if (HatZielzeit())
      return false;
    if (!FTeiln.Bool(Feld::MldKen[FEtappe]))
      FAbgemeldet += idNr;
    else
      FLaeufer += {idNr, FPunkte ? PunkteAlsZeit() : Gesamtzeit(), IsVakant(FTeiln)};
    return true;
  }

  QList<TJaeger> Laeufer() const
  {
    double best = OhneTotal;
    for (const TLaeufer &l : FLaeufer)
      best = std::min(best, l.Total);
    QList<TJaeger> laeufer;
    // Totals of 360000 and 361500 give gaps of 0 and 1500 before MtpRunden. OhneTotal is tested
    // first, as so large a number does not fit into an int.
    for (const TLaeufer &l : FLaeufer)
      laeufer +=
          {l.IdNr, l.Total == OhneTotal ? KeineZeit : int(MtpRunden(WKDaten->MtpCfg, l.Total - best, 0)), l.IstVakant};
    return laeufer;
  }

  void Store(const QList<TJagdstart> &starts)
  {
    for (const int idNr : std::as_const(FAbgemeldet))
      StoreStart(idNr, KeineZeit, KeineZeit);
    for (const TJagdstart &start : starts)
      StoreStart(start.IdNr, start.Start, start.IstNotstart ? OrgStartGemeinsam : KeineZeit);
  }

private:
  bool HatZielzeit()
  {
    if (ZeitFeld(FTeiln, Feld::Ziel[FEtappe]) != KeineZeit)
      return true;
    if (FTeiln.IsNull("TeamIdNr"))
      return false;
    const TFilterScope team(FRefTeiln, "TeamIdNr=" + FTeiln.Str("TeamIdNr"));
    for (FRefTeiln.First(); !FRefTeiln.Eof(); FRefTeiln.Next())
      if (ZeitFeld(FRefTeiln, Feld::Ziel[FEtappe]) != KeineZeit)
        return true;
    return false;
  }

  double Gesamtzeit()
  {
    if (!FKat.Locate("KatNr", FTeiln.Value("KatNr")))
      return OhneTotal;
    const TWKZeit zeit = WKDaten->CalcGesamtErgZeiten(FEtappe - 1, FKat, FTeiln, FRefTeiln, FTeam, SSMMSS).ErgZeit;
    return zeit.ncKen == ncOK && zeit.Wert < ZeitMarken ? zeit.Wert : OhneTotal;
  }
  double PunkteAlsZeit() const
  {
    const auto punkte = FPunkte->Laeufer.constFind(FTeiln.Int("IdNr"));
    if (punkte == FPunkte->Laeufer.constEnd() || punkte->ncKen != ncOK || !punkte->HatGueltige)
      return OhneTotal;
    // More points must count as less time, hence the minus. At 10 seconds per point, 50 and 48
    // points become -50000 and -48000, a gap of 20 seconds.
    return -punkte->GesamtPunkte * FPunkte->SekundenJePunkt.value(FTeiln.Int("KatNr")) * 100;
  }

  void StoreStart(int idNr, int start, int orgStart)
  {
    if (FTeiln.Locate("IdNr", idNr))
      StoreTeamStart(FTeiln, FRefTeiln, FEtappe, start, orgStart);
  }

  static constexpr double OhneTotal = std::numeric_limits<double>::max();
  struct TLaeufer {
    int IdNr;
    double Total; // in hundredths of a second, the less the better
    bool IstVakant;
  };

  const int FEtappe = WKDaten->IstEtappenAnz;
  const TMtPunkteListe *FPunkte;
  TWKCursor FTeiln{"Teiln"}, FRefTeiln{"Teiln"}, FTeam{"Team"}, FKat{"Kat"};
  QList<TLaeufer> FLaeufer;
  QList<int> FAbgemeldet;
};

} // namespace

TJagdStand SetzeJagdstart(const TPlanArt &art, int nr, const QList<int> &idNrs, const TMtPunkteListe *punkte)
{
  TBatch batch(WKDaten->aktWKVerz);
  const int etappe = WKDaten->IstEtappenAnz;
  TWKCursor gruppe = art.Open(etappe);
  if (!gruppe.Locate(art.Nr, nr))
    return jsOhnePlan;
  const TJagdplan plan = JagdplanOf(gruppe, etappe);
  if (!plan.IstGeplant())
    return jsOhnePlan;
  if (plan.IstNotstartFalsch())
    return jsNotstartFalsch;
  TJagdfeld feld(punkte);
  for (const int idNr : idNrs)
    if (!feld.Add(idNr))
      return jsHatZielzeit;
  const QList<TJagdstart> starts = BerechneJagdstart(plan, feld.Laeufer());
  // Also needed when starts is empty: those who are not entered lose their old start here, so
  // jsNiemand is committed as well.
  feld.Store(starts);
  batch.Commit();
  return starts.isEmpty() ? jsNiemand : jsOK;
}
