#include "startlists/Startplan.h"

#include "courses/Bahnen.h"
#include "entries/Meldungen.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"

const TPlanArt PlanKategorien{"Kat", "KatNr", "KatKurz", {{"KatNr", "<>", ReserveKatNr}}};
const TPlanArt PlanBahnen{"Bahnen#", "BahnNr", "Bez", {{"TbNr", "=", 1}}, true};

namespace {
constexpr int BlockEnde = 2 * ZeitStunde; // beyond it the starts of time blocks only repeat themselves
constexpr int MaxBlockStarts = 7200;      // whatever interval was typed

// Vacant places are entries, so they count too.
QHash<int, int> CalcBahnAnz(TTable &teiln, TTable &team, int etappe)
{
  QHash<int, int> anz;
  for (TWKCursor kat("Kat"); !teiln.Eof(); teiln.Next())
    if (teiln.Bool(Feld::MldKen[etappe]) && teiln.Int("KatNr") != ReserveKatNr && IsTeamLeaderOrEinzel(teiln, team))
      if (const QVariant bahnNr = GetTeilnBahnNr(teiln, kat, etappe); !bahnNr.isNull())
        ++anz[bahnNr.toInt()];
  return anz;
}
} // namespace

TWKCursor TPlanArt::Open(int etappe) const
{
  return TWKCursor(QString(Tabelle).replace('#', QString::number(etappe)), Nur);
}

int TPlanGruppe::Versatz() const
{
  return StartInt == 0 ? StartZ1 : StartZ1 % StartInt;
}

MLText FehlendeBahnen(int etappe)
{
  TWKCursor kat("Kat", {{"KatNr", "<>", ReserveKatNr}});
  for (; !kat.Eof(); kat.Next())
    if (!kat.Bool(Feld::BahnIndividuell[etappe]) && kat.IsNull(Feld::BahnNr[etappe]))
      return "Einigen Kategorien ist noch keine Bahn zugeordnet.";
  for (TWKCursor teiln("Teiln", {{Feld::MldKen[etappe], "=", true}, {Feld::BahnNr[etappe], "=", {}}}); !teiln.Eof();
       teiln.Next())
    if (kat.Locate("KatNr", teiln.Value("KatNr")) && kat.Bool(Feld::BahnIndividuell[etappe]))
      return "Einige Teilnehmer haben noch keine Bahn zugeordnet bekommen.";
  return {};
}

TStartplan::TStartplan(const TPlanArt &art, int etappe)
    : Art(art),
      Etappe(etappe),
      Zeitbloecke(WKDaten->StlOrgZeitBlock)
{
  TWKCursor teiln("Teiln"), team("Team");
  const QHash<int, int> anz = art.IstBahn ? CalcBahnAnz(teiln, team, etappe) : CalcKatAnz(teiln, team, etappe),
                        vakante = art.IstBahn ? QHash<int, int>() : ZaehleVakantplaetze();
  for (TWKCursor satz = art.Open(etappe); !satz.Eof(); satz.Next()) {
    TPlanGruppe gruppe{satz.Int(art.Nr), satz.Str(art.Name), satz.Int(Feld::Startbox[etappe])};
    gruppe.Startplatz = art.IstBahn ? 0 : satz.Int(Feld::StartPlatz[etappe]);
    gruppe.StartZ1 = std::min(ZeitFeld(satz, Feld::StartZ1[etappe]), KeineZeit);
    gruppe.StartInt = std::min(ZeitFeld(satz, Feld::StartInt[etappe]), KeineZeit);
    gruppe.Anz = anz.value(gruppe.Nr);
    gruppe.Vakant = satz.Value("Vakant");
    if (gruppe.Vakant.isNull() && vakante.contains(gruppe.Nr)) // somebody has withdrawn
      gruppe.Vakant = vakante[gruppe.Nr];
    gruppe.IstJagdstart = WKDaten->IsJagdstart(satz, etappe);
    Gruppen += gruppe;
  }
}

const TPlanGruppe *TStartplan::Find(int nr) const
{
  const auto gruppe = std::ranges::find(Gruppen, nr, &TPlanGruppe::Nr);
  return gruppe == Gruppen.end() ? nullptr : &*gruppe;
}

QList<int> TStartplan::Starts(const TPlanGruppe &gruppe) const
{
  if (gruppe.StartZ1 >= KeineZeit || gruppe.StartInt >= KeineZeit)
    return {};
  QList<int> starts{gruppe.StartZ1};
  const int schritt = gruppe.IstMassenstart() && Zeitbloecke ? WKDaten->StlOrgZeitBlockLaenge : gruppe.StartInt;
  if (schritt <= 0 || schritt >= KeineZeit)
    return starts;
  const int anz = Zeitbloecke ? MaxBlockStarts : gruppe.Plaetze();
  while (starts.size() < anz && starts.last() + schritt < (Zeitbloecke ? BlockEnde + 1 : KeineZeit))
    starts += starts.last() + schritt;
  return starts;
}

int TStartplan::LetzterStart(const TPlanGruppe &gruppe) const
{
  if (gruppe.IstLeer() || gruppe.StartZ1 >= KeineZeit || gruppe.StartInt >= KeineZeit)
    return gruppe.StartZ1;
  return Zeitbloecke
             ? KeineZeit
             : int(std::min<qint64>(KeineZeit, gruppe.StartZ1 + (gruppe.Plaetze() - 1) * qint64(gruppe.StartInt)));
}

QList<TStartplan::TKollision> TStartplan::Kollisionen(const TOrt &ort) const
{
  std::vector<std::tuple<int, int, int>> starts; // place, time, index of the class
  for (int i = 0; i < Gruppen.size(); ++i)
    if (const int seiner = Gruppen[i].IstMassenstart() || Gruppen[i].IstLeer() ? 0 : ort(Gruppen[i]); seiner > 0)
      for (const int start : Starts(Gruppen[i]))
        starts.emplace_back(seiner, start, i);
  std::ranges::sort(starts);
  QList<TKollision> kollisionen;
  for (size_t i = 1; i < starts.size(); ++i) {
    const auto &[vorOrt, vorStart, vorher] = starts[i - 1];
    const auto &[seiner, start, gruppe] = starts[i];
    if (seiner != vorOrt || start != vorStart)
      continue;
    if (kollisionen.isEmpty() || kollisionen.last().Ort != seiner || kollisionen.last().Start != start)
      kollisionen += TKollision{seiner, start, {Gruppen[vorher].Name}};
    kollisionen.last().Namen += Gruppen[gruppe].Name;
  }
  return kollisionen;
}

QMap<int, QList<int>> TStartplan::Startplaetze() const
{
  QMap<int, QList<int>> boxen;
  for (const TPlanGruppe &gruppe : Gruppen)
    if (gruppe.IstGeplant() && gruppe.Startplatz > 0 && !boxen[gruppe.Box].contains(gruppe.Startplatz))
      boxen[gruppe.Box] += gruppe.Startplatz;
  for (QList<int> &plaetze : boxen)
    std::ranges::sort(plaetze);
  return boxen;
}

bool TStartplan::IstInOrdnung() const
{
  return std::ranges::all_of(Gruppen, [](const TPlanGruppe &gruppe) { return gruppe.StartZ1 < KeineZeit; }) &&
         Kollisionen().isEmpty();
}
