#include "finish/StartVerschiebung.h"

#include "courses/Startorte.h"
#include "eventdb/event/Startbox.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/PostenHelpers.h"
#include "finish/Verbleib.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/VoidedLegs.h"
#include "scoring/ZeitenDerLinie.h"

#include <set>

namespace {

class TStartVerschieber
{
public:
  explicit TStartVerschieber(const TStartVerschiebung &verschiebung)
      : V(verschiebung),
        FTabellen(V.Etappe),
        FSatz(TChipSatzCfg(V.Etappe)),
        FTeilnDB(WKDaten->CreateWKTable("Teiln"))
  {
    FVoidedLegs.ReadfromDB(V.Etappe);
    OpenDBTable(FTeilnDB);
    LeseGestartete();
  }

  QList<TVerschobenerStart> Run()
  {
    QList<TVerschobenerStart> verschoben;
    for (const TStart &start : FindStarts())
      if (FTeilnDB.Locate("IdNr", start.IdNr))
        if (const auto neu = Verschiebe())
          verschoben += *neu;
    VerschiebePlan();
    return verschoben;
  }

  int BleibenImZiel()
  {
    FindStarts();
    return FImZiel;
  }

private:
  struct TStart {
    int Zeit, Startbox, StartNr, IdNr;
    auto operator<=>(const TStart &) const = default;
  };

  // Who was timed by radio or at the line has started, and keeps that time.
  void LeseGestartete()
  {
    const TWKZeit format(KeineZeit, FSatz.CalcZeitFormat);
    TTable funk = WKDaten->CreateWKTable(Tabelle::SpPunch[V.Etappe]);
    for (OpenDBTable(funk); !funk.Eof(); funk.Next())
      if (funk.Int("opTyp") == opStart)
        FGestartet.insert({funk.Int("TeilnIdNr"), format.RoundValue(ZeitFeld(funk, "WKZeit"))});
    for (const auto &[idNr, zeiten] : ZeitenDerLinie(V.Etappe).asKeyValueRange())
      for (const TLinienZeit &zeit : zeiten)
        if (zeit.ZTyp == opStart)
          FGestartet.insert({idNr, format.RoundValue(zeit.Zeit)});
  }
  bool IsGestartet(int start) const { return FGestartet.contains({FTeilnDB.Int("IdNr"), start}); }

  QList<TStart> FindStarts()
  {
    QList<TStart> starts;
    for (FTeilnDB.First(); !FTeilnDB.Eof(); FTeilnDB.Next()) {
      const int zeit = ZeitFeld(FTeilnDB, Feld::Start[V.Etappe]);
      if (!FTeilnDB.Bool(Feld::MldKen[V.Etappe]) || zeit >= KeineZeit || zeit < V.Ab || IsGestartet(zeit))
        continue;
      TTable &kat = FTabellen.KatDB;
      const bool hasKat = kat.Locate("KatNr", FTeilnDB.Value("KatNr"));
      if (hasKat && !V.IsGewaehlt(kat, FTabellen.BahnenDB))
        continue;
      if (!V.AuchImZiel && IsImZiel())
        FImZiel += FTeilnDB.Int(Feld::NCKen[V.Etappe]) != ncNichtAngetreten && !IsStartGestempelt();
      else
        starts += {zeit, hasKat ? GetStartbox(kat, FTabellen.BahnenDB, V.Etappe) : 1, FTeilnDB.Int("StartNr"),
                   FTeilnDB.Int("IdNr")};
    }
    std::ranges::sort(starts);
    return starts;
  }

  bool IsImZiel()
  {
    return FTeilnDB.Int(Feld::NCKen[V.Etappe]) != ncOK || ZeitFeld(FTeilnDB, Feld::Ziel[V.Etappe]) != KeineZeit ||
           (IsChipDa(FTeilnDB.Int("IdNr"), FTabellen.ChipDB) && HatPosten(FTabellen.ChipDB));
  }

  // Whose punched start counts keeps it anyway.
  bool IsStartGestempelt()
  {
    return FSatz.ChipOptions.StartpunchValid(V.Etappe, FTeilnDB, FTabellen.KatDB) &&
           IsChipDa(FTeilnDB.Int("IdNr"), FTabellen.ChipDB) && ZeitFeld(FTabellen.ChipDB, "ChipStart") < KeineZeit;
  }

  void VerschiebePlan()
  {
    const QString feld = Feld::StartZ1[V.Etappe];
    TTable kat = WKDaten->CreateWKTable("Kat"), bahnen = WKDaten->CreateWKTable(Tabelle::Bahnen[V.Etappe]);
    OpenDBTable(bahnen);
    std::set<int> verschoben; // several classes may start by the plan of one course
    for (OpenDBTable(kat); !kat.Eof(); kat.Next()) {
      const int planNr = GetStartplanNr(kat, V.Etappe);
      TTable &plan = GetStartplan(kat, bahnen, V.Etappe);
      const int erster = ZeitFeld(plan, feld);
      if (erster < V.Ab || erster >= KeineZeit || !WKDaten->IsErsterStartUhrzeit(plan, V.Etappe) ||
          !V.IsGewaehlt(kat, FTabellen.BahnenDB) || !verschoben.insert(planNr).second)
        continue;
      plan.Edit();
      plan.Set(feld, WKZeitAdd(erster, V.Um));
      plan.Post();
    }
  }

  // The steps that follow a read card give the entry its times. Nothing when his start was punched.
  std::optional<TVerschobenerStart> Verschiebe()
  {
    const QString feld = Feld::Start[V.Etappe];
    const int vorher = ZeitFeld(FTeilnDB, feld), geplant = ZeitFeld(FTeilnDB, Feld::OrgStart[V.Etappe]);
    TVerschobenerStart start{.IdNr = FTeilnDB.Int("IdNr"), .IsZeitNeu = IsImZiel()};
    FTeilnDB.Edit();
    SetStart(FTeilnDB, V.Etappe, WKZeitAdd(vorher, V.Um),
             geplant == KeineZeit || geplant == OrgStartGemeinsam ? geplant : WKZeitAdd(geplant, V.Um));
    if (start.IsZeitNeu) {
      FSatz.IdNr = start.IdNr;
      if (FSatz.ReadFromDB(FTabellen.ChipDB)) {
        TZRWKDaten::SetStartZielOfChip(FTeilnDB, FTabellen, FSatz);
        if (V.Um != 0 && ZeitFeld(FTeilnDB, feld) == vorher) {
          FTeilnDB.Cancel();
          return {};
        }
        start.IsStempelFehler = !FSatz.Stempel.isEmpty() && FSatz.Stempel.first().CodeZeit <= ZeitFeld(FTeilnDB, feld);
      }
      start.IsZeitFehler = TZRWKDaten::CalcLaufZeit(FTeilnDB, FTabellen, FSatz, FVoidedLegs) <= 0;
      if (start.IsZeitFehler)
        FTeilnDB.Set(Feld::Zeit[V.Etappe], KeineZeit);
    }
    FTeilnDB.Post();
    return start;
  }

  const TStartVerschiebung &V;
  TEtappenTabellen FTabellen;
  TChipSatz FSatz;
  TVoidedLegsList FVoidedLegs;
  TTable FTeilnDB;
  std::set<std::pair<int, int>> FGestartet; // entry and time
  int FImZiel = 0;                          // who would move if he were not back
};

} // namespace

QList<TVerschobenerStart> VerschiebeStarts(const TStartVerschiebung &verschiebung)
{
  const TThrowDBErrors throwing;
  TBatch batch(WKDaten->aktWKVerz);
  const QList<TVerschobenerStart> verschoben = TStartVerschieber(verschiebung).Run();
  batch.Commit();
  return verschoben;
}

int BleibenImZiel(const TStartVerschiebung &verschiebung)
{
  return TStartVerschieber(verschiebung).BleibenImZiel();
}
