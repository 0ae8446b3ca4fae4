#include "startlists/Startfeld.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"

#include <QRandomGenerator>

namespace {
constexpr int OhneBahn = 0;

int WertOder(const TTable &table, const TFieldRef &field, int sonst)
{
  return table.IsNull(field) ? sonst : table.Int(field);
}

QHash<int, int> ClubBloecke(int etappe)
{
  QHash<int, int> bloecke;
  for (TWKCursor club("Club"); !club.Eof(); club.Next())
    bloecke.insert(club.Int("ClubNr"), club.Int(Feld::StBlock[etappe]));
  return bloecke;
}

TStartraster GeplantesRaster(const TStartplan &plan, const TPlanGruppe &gruppe)
{
  return {.StartZ1 = gruppe.StartZ1,
          .StartInt = gruppe.StartInt,
          .Plaetze = gruppe.Anz + gruppe.Vakant.toInt(),
          .IstJagdstart = gruppe.IstJagdstart,
          .BlockAnz = WKDaten->StlOrgZeitBlockAnz,
          .BlockLaenge = WKDaten->StlOrgZeitBlockLaenge,
          .Zeitbloecke = plan.Zeitbloecke};
}

TStarter ReadStarter(const TTable &teiln, int etappe, const QHash<int, int> &clubBloecke)
{
  TStarter starter;
  starter.IdNr = teiln.Int("IdNr");
  starter.KatNr = teiln.Int("KatNr");
  starter.ClubNr = WertOder(teiln, "ClubNr", -1);
  starter.Gemeldet = teiln.Bool(Feld::MldKen[etappe]);
  starter.Start = std::min(ZeitFeld(teiln, Feld::Start[etappe]), KeineZeit);
  starter.Ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
  starter.StBlock = WertOder(teiln, Feld::StBlock[etappe], -1);
  starter.Zeitblock = std::max(0, starter.StBlock > 0 ? starter.StBlock : clubBloecke.value(starter.ClubNr));
  starter.StartNr = teiln.Int("StartNr");
  starter.XStartNr = teiln.Int(Feld::NLStartNr[etappe]);
  starter.Rang = WertOder(teiln, "Rang", -1);
  starter.RangIOF = WertOder(teiln, "RangIOF", -1);
  starter.RangPunkte = teiln.Float("RangPunkte");
  starter.RangPunkteIOF = teiln.Float("RangPunkteIOF");
  return starter;
}
} // namespace

TStartfeld::TStartfeld(const TPlanArt &art, int etappe)
    : Plan(art, etappe)
{
  const QHash<int, int> bloecke = Plan.Zeitbloecke ? ClubBloecke(etappe) : QHash<int, int>();
  QHash<int, int> ziele; // by team: of the others
  TWKCursor team("Team"), kat("Kat");
  for (TWKCursor teiln("Teiln", {{"KatNr", "<>", ReserveKatNr}}); !teiln.Eof(); teiln.Next()) {
    if (!IsTeamLeaderOrEinzel(teiln, team)) {
      if (const int ziel = ZeitFeld(teiln, Feld::Ziel[etappe]); ziel != KeineZeit)
        ziele.insert(GetTeamLeaderIdNr(teiln, team), ziel);
      continue;
    }
    const int nr = art.IstBahn ? GetTeilnBahnNr(teiln, kat, etappe).toInt() : teiln.Int("KatNr");
    Starter[art.IstBahn && !Plan.Find(nr) ? OhneBahn : nr] += ReadStarter(teiln, etappe, bloecke);
  }
  if (!ziele.isEmpty())
    for (TStarterListe &liste : Starter)
      for (TStarter &each : liste)
        if (each.Ziel == KeineZeit)
          each.Ziel = ziele.value(each.IdNr, KeineZeit);
  if (!art.IstBahn)
    return;
  QHash<int, int> vakante; // by class
  for (const TStarterListe &liste : std::as_const(Starter))
    for (const TStarter &each : liste)
      if (each.Gemeldet && each.IstVakant())
        ++vakante[each.KatNr];
  for (kat.First(); !kat.Eof(); kat.Next())
    if (!kat.Bool(Feld::BahnIndividuell[etappe]) && vakante.value(kat.Int("KatNr")) != kat.Int("Vakant"))
      FVakantFalsch += kat.Int(Feld::BahnNr[etappe]);
}

TStartraster TStartfeld::Raster(const TPlanGruppe &gruppe) const
{
  TStartraster raster = GeplantesRaster(Plan, gruppe);
  if (gruppe.Vakant.isNull() && !Plan.Art.IstBahn) // it keeps those that it has
    raster.Plaetze += int(std::ranges::count_if(
        Starter.value(gruppe.Nr), [](const TStarter &each) { return each.Gemeldet && each.IstVakant(); }));
  return raster;
}

TStartreihe TStartfeld::Reihe(const TPlanGruppe &gruppe) const
{
  TStartreihe reihe = BildeReihe(Starter.value(gruppe.Nr), Raster(gruppe));
  if (reihe.Status == StlKatOK && FVakantFalsch.contains(gruppe.Nr))
    reihe.Status = StlVakantFalsch;
  return reihe;
}

bool TStartfeld::IstAusgelost(int nr) const
{
  for (auto liste = Starter.cbegin(); liste != Starter.cend(); ++liste)
    if ((nr == 0 || nr == liste.key()) && std::ranges::any_of(*liste, &TStarter::HatStart))
      return true;
  return false;
}

bool TStartfeld::HatZielzeit() const
{
  return std::ranges::any_of(Starter,
                             [](const TStarterListe &liste) { return std::ranges::any_of(liste, &TStarter::HatZiel); });
}

// --- start times

namespace {
using TAenderung = std::function<void(TStarterListe &, const TStartraster &, TStartErgebnis &)>;

void VergissKatPlaene(const TStartAuftrag &auftrag)
{
  const QMap<int, QString> kats = KatsMitPlan(auftrag);
  for (TWKCursor kat("Kat"); !kat.Eof(); kat.Next())
    if (kats.contains(kat.Int("KatNr")))
      kat.Change({{Feld::Startbox[auftrag.Etappe], QVariant()},
                  {Feld::StartZ1[auftrag.Etappe], KeineZeit},
                  {Feld::StartInt[auftrag.Etappe], KeineZeit}});
}

// Changes each class or course of the order that the draw can serve, as long as nobody of them has finished. By course
// its classes start by one plan from then on.
void AendereStarts(const TStartAuftrag &auftrag, const TAenderung &aendere, TStartErgebnis &ergebnis)
{
  TStartfeld feld(auftrag.Art, auftrag.Etappe);
  QHash<int, int> starts;
  for (const TPlanGruppe &gruppe : feld.Plan.Gruppen) {
    TStarterListe &starter = feld.Starter[gruppe.Nr];
    const TStartraster raster = feld.Raster(gruppe);
    if (!auftrag.Gilt(gruppe.Nr) || starter.isEmpty() || !raster.IstLosbar())
      continue;
    ergebnis.HatZielzeiten |= std::ranges::any_of(starter, &TStarter::HatZiel);
    aendere(starter, raster, ergebnis);
    for (const TStarter &each : std::as_const(starter))
      starts.insert(each.IdNr, each.Start);
  }
  ergebnis.HatZielzeiten = ergebnis.HatZielzeiten || !SetzeStartzeiten(auftrag.Etappe, starts);
  VergissKatPlaene(auftrag);
}

TStartErgebnis InEinemZug(const std::function<void(TStartErgebnis &ergebnis)> &schritte)
{
  TStartErgebnis ergebnis;
  TBatch batch(WKDaten->aktWKVerz);
  schritte(ergebnis);
  if (!ergebnis.HatZielzeiten)
    batch.Commit();
  return ergebnis;
}

// Classes with runners for whom the plan has no start.
QStringList OhneStart(const TStartAuftrag &auftrag, const TStartplan &plan)
{
  QStringList namen;
  for (const TPlanGruppe &gruppe : plan.Gruppen)
    if (auftrag.Gilt(gruppe.Nr) && !gruppe.IstJagdstart && !gruppe.IstLeer() &&
        !GeplantesRaster(plan, gruppe).IstLosbar())
      namen += gruppe.Name;
  return namen;
}

// A class gets as many vacant places as it plans. By course they are entries already.
TVakantAnz PassePlaetzeAn(const TStartAuftrag &auftrag, const TStartplan &plan)
{
  TVakantAnz summe;
  for (const TPlanGruppe &gruppe : plan.Gruppen)
    if (!auftrag.Art.IstBahn && auftrag.Gilt(gruppe.Nr) && GeplantesRaster(plan, gruppe).IstLosbar()) {
      const TVakantAnz anz = GleicheVakantplaetzeAb(gruppe.Nr);
      summe.Neu += anz.Neu;
      summe.Geloescht += anz.Geloescht;
    }
  return summe;
}

void Addiere(TTrennung &summe, const TTrennung &trennung)
{
  summe.Getrennt += trennung.Getrennt;
  summe.Geblieben += trennung.Geblieben;
}
} // namespace

QMap<int, QString> KatsMitPlan(const TStartAuftrag &auftrag)
{
  QMap<int, QString> kats;
  if (!auftrag.Art.IstBahn)
    return kats;
  const TStartplan bahnen(auftrag.Art, auftrag.Etappe);
  TWKCursor satz("Kat");
  for (const TPlanGruppe &kat : TStartplan(PlanKategorien, auftrag.Etappe).Gruppen) {
    const bool hatPlan = kat.Box > 0 || kat.StartZ1 < KeineZeit || kat.StartInt < KeineZeit;
    if (!hatPlan || !satz.Locate("KatNr", kat.Nr))
      continue;
    const TPlanGruppe *bahn = bahnen.Find(satz.Int(Feld::BahnNr[auftrag.Etappe]));
    if (bahn && auftrag.Gilt(bahn->Nr) && GeplantesRaster(bahnen, *bahn).IstLosbar())
      kats.insert(kat.Nr, kat.Name);
  }
  return kats;
}

TStartErgebnis LoseStartzeiten(const TStartAuftrag &auftrag, const TLosRegeln &regeln, const TTrennWahl &wahl,
                               QRandomGenerator &zufall)
{
  return InEinemZug([&](TStartErgebnis &ergebnis) {
    const TStartplan plan(auftrag.Art, auftrag.Etappe);
    ergebnis.OhneStart = OhneStart(auftrag, plan);
    ergebnis.Vakant = PassePlaetzeAn(auftrag, plan);
    const auto lose = [&](TStarterListe &starter, const TStartraster &raster, TStartErgebnis &) {
      Lose(starter, raster, regeln, zufall);
      if (wahl.Trennen)
        Addiere(ergebnis.Trennung, TrenneSoWeitMoeglich(starter, raster, wahl.Vorwaerts));
    };
    AendereStarts(auftrag, lose, ergebnis);
  });
}

TStartErgebnis VerschiebeStartzeiten(const TStartAuftrag &auftrag)
{
  return InEinemZug([&](TStartErgebnis &ergebnis) {
    ergebnis.OhneStart = OhneStart(auftrag, TStartplan(auftrag.Art, auftrag.Etappe));
    const auto verschiebe = [](TStarterListe &starter, const TStartraster &raster, TStartErgebnis &) {
      Verschiebe(starter, raster);
    };
    AendereStarts(auftrag, verschiebe, ergebnis);
  });
}

TStartErgebnis TrenneVereine(const TStartAuftrag &auftrag, bool vorwaerts)
{
  return InEinemZug([&](TStartErgebnis &ergebnis) {
    const auto trenne = [&](TStarterListe &starter, const TStartraster &raster, TStartErgebnis &) {
      Addiere(ergebnis.Trennung, Trenne(starter, raster, vorwaerts));
    };
    AendereStarts(auftrag, trenne, ergebnis);
  });
}

bool SetzeStartzeiten(int etappe, const QHash<int, int> &starts)
{
  TBatch batch(WKDaten->aktWKVerz);
  TWKCursor team("Team");
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next()) {
    const auto start = starts.constFind(GetTeamLeaderIdNr(teiln, team));
    if (start == starts.constEnd() ||
        (ZeitFeld(teiln, Feld::Start[etappe]) == *start && ZeitFeld(teiln, Feld::OrgStart[etappe]) == *start))
      continue;
    if (ZeitFeld(teiln, Feld::Ziel[etappe]) != KeineZeit)
      return false;
    teiln.Edit();
    SetStart(teiln, etappe, *start);
    teiln.Post();
  }
  batch.Commit();
  return true;
}

// --- start numbers

namespace {
// By the entry of the leader or single runner.
void SetzeNummern(const QHash<int, int> &nummern)
{
  QHash<int, int> umgezogen; // by old number, for the additional cards
  TWKCursor team("Team"), teiln("Teiln");
  for (; !teiln.Eof(); teiln.Next())
    if (const auto nr = nummern.constFind(GetTeamLeaderIdNr(teiln, team)); nr != nummern.constEnd()) {
      if (!teiln.IsNull("StartNr") && !umgezogen.contains(teiln.Int("StartNr")))
        umgezogen.insert(teiln.Int("StartNr"), *nr);
      if (teiln.IsNull("StartNr") || teiln.Int("StartNr") != *nr)
        teiln.Change({{"StartNr", *nr}});
    }
  NummeriereZusatzChips(umgezogen);
}

void MerkeErsteNummer(const TStartAuftrag &auftrag, const QHash<int, int> &erste)
{
  for (TWKCursor satz = auftrag.Art.Open(auftrag.Etappe); !satz.Eof(); satz.Next())
    if (const auto nr = erste.constFind(satz.Int(auftrag.Art.Nr)); nr != erste.constEnd())
      satz.Change({{"StartNr1", *nr}});
}
} // namespace

int NummeriereStarter(const TStartAuftrag &auftrag, int nr, bool aufsteigend)
{
  TBatch batch(WKDaten->aktWKVerz);
  TStartfeld feld(auftrag.Art, auftrag.Etappe);
  QHash<int, int> nummern, erste;
  const auto nummeriere = [&](TStarterListe &starter, bool istMassenstart) {
    nr = Nummeriere(starter, nr, aufsteigend, istMassenstart);
    for (const TStarter &each : std::as_const(starter))
      nummern.insert(each.IdNr, each.StartNr);
  };
  for (const TPlanGruppe &gruppe : feld.Plan.Gruppen)
    if (auftrag.Gilt(gruppe.Nr)) {
      erste.insert(gruppe.Nr, nr);
      nummeriere(feld.Starter[gruppe.Nr], gruppe.IstMassenstart());
    }
  if (auftrag.Nr == 0)
    nummeriere(feld.Starter[OhneBahn], false);
  MerkeErsteNummer(auftrag, erste);
  SetzeNummern(nummern);
  batch.Commit();
  return nr;
}

int NummeriereFolge(const TStartAuftrag &auftrag, int nr, QList<int> idNrs)
{
  TBatch batch(WKDaten->aktWKVerz);
  for (const TStarter &each : TStartfeld(auftrag.Art, auftrag.Etappe).Starter.value(auftrag.Nr))
    if (each.Gemeldet && !idNrs.contains(each.IdNr))
      idNrs += each.IdNr;
  MerkeErsteNummer(auftrag, {{auftrag.Nr, nr}});
  QHash<int, int> nummern;
  for (const int idNr : std::as_const(idNrs))
    nummern.insert(idNr, nr++);
  SetzeNummern(nummern);
  batch.Commit();
  return nr;
}

int NummeriereVereine(int nr)
{
  constexpr int OhneClub = INT_MAX - 1, Zuletzt = INT_MAX;
  TBatch batch(WKDaten->aktWKVerz);
  std::vector<std::pair<int, int>> folge; // club and entry
  TWKCursor team("Team");
  for (TWKCursor teiln("Teiln", {{"KatNr", "<>", ReserveKatNr}}); !teiln.Eof(); teiln.Next())
    if (IsTeamLeaderOrEinzel(teiln, team))
      folge.emplace_back(IsVakant(teiln) ? Zuletzt : WertOder(teiln, "ClubNr", OhneClub), teiln.Int("IdNr"));
  std::ranges::sort(folge);
  QHash<int, int> nummern;
  for (const auto &[club, idNr] : folge)
    nummern.insert(idNr, nr++);
  SetzeNummern(nummern);
  batch.Commit();
  return nr;
}

int GetErsteStartNr(const TStartAuftrag &auftrag)
{
  TWKCursor satz = auftrag.Art.Open(auftrag.Etappe);
  return satz.Locate(auftrag.Art.Nr, auftrag.Nr) ? std::max(0, satz.Int("StartNr1")) : 0;
}

bool SindNummernEindeutig(int von, int bis)
{
  int anz = 0;
  TWKCursor team("Team");
  for (TWKCursor teiln("Teiln", {{"StartNr", ">=", von}, {"StartNr", "<", bis}, {"KatNr", "<>", ReserveKatNr}});
       !teiln.Eof(); teiln.Next())
    anz += IsTeamLeaderOrEinzel(teiln, team);
  return anz == bis - von;
}

void SetzeXStartNr(int etappe, const QString &text, const QHash<int, std::optional<int>> &nummern)
{
  TBatch batch(WKDaten->aktWKVerz);
  for (TWKCursor teiln("Teiln"); !teiln.Eof(); teiln.Next())
    if (const auto nr = nummern.constFind(teiln.Int("IdNr")); nr != nummern.constEnd())
      teiln.Change({{Feld::NLText[etappe], *nr ? QVariant(text) : QVariant()},
                    {Feld::NLStartNr[etappe], *nr ? QVariant(**nr) : QVariant()}});
  batch.Commit();
}
