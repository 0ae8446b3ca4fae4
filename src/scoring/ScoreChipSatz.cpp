#include "scoring/ScoreChipSatz.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/text/Allgemein.h"
#include "scoring/EtappenTabellen.h"

#include <QStringBuilder>
#include <span>

void TScoreChipSatz::Clear()
{
  TChipSatz::Clear();
  static_cast<TScoreSoll &>(*this) = {};
  static_cast<TScoreWertung &>(*this) = {};
}

// --- the course and its points

void TScoreChipSatz::CalcSollPosten(const TTable &teiln, TEtappenTabellen &tabellen)
{
  RunDBStep([&] {
    ClearSollPosten();
    static_cast<TScoreSoll &>(*this) = {};
    TTable &kat = tabellen.KatDB;
    const QString bahnNr = Feld::BahnNr[tabellen.Etappe];
    if (kat.Locate("KatNr", teiln.Value("KatNr")) && !kat.IsNull(bahnNr))
      BerechneSollPunkte(kat.Int(bahnNr), tabellen);
    AddReservePosten(tabellen);
  });
}

// The class table stands on the class.
void TScoreChipSatz::BerechneSollPunkte(int bahnNr, TEtappenTabellen &tabellen)
{
  TTable &bahnen = tabellen.BahnenDB, &kat = tabellen.KatDB, &regeln = tabellen.ScoRegelDB;
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return;
  BahnBez = bahnen.Str("Bez");
  CCTyp = 1;
  Sollposten = ReadZRBahnPostenFromDB(bahnNr, bahnen);
  for (const int code : std::as_const(Sollposten))
    SollPunkte += tabellen.PosbesDB.Locate("CodeNr", code) ? tabellen.PosbesDB.Int("Score") : 0;

  if (kat.IsNull(Feld::ZeitLimit[tabellen.Etappe]))
    return;
  Zeitlimit = kat.Int(Feld::ZeitLimit[tabellen.Etappe]);
  if (!regeln.Locate("IdNr", kat.Value(Feld::ScoRegel[tabellen.Etappe])))
    return;
  TeamStempelDiffStrafe = regeln.Int("TeamStempelDiffStrafe");
  for (int i = 1; i <= 5; ++i)
    Gut[i] = regeln.Int("Gut" + QString::number(i));
  for (int i = 1; i <= 30; ++i)
    Strafe[i] = regeln.Int("Strafe" + QString::number(i));
  const int alle = std::accumulate(SollPunkte.begin(), SollPunkte.end(), 0);
  GutPunkteLimit = regeln.Bool("GutPunkteNeedAll") ? alle : qMin(regeln.Int("GutPunkteLimit"), alle);
}

int GetBahnScoreMax(int bahnNr, TTable &bahnen, TTable &posbes)
{
  int max = 0;
  for (const int code : TChipSatz::ReadZRBahnPostenFromDB(bahnNr, bahnen))
    if (posbes.Locate("CodeNr", code))
      max += qMax(posbes.Int("Score"), 0);
  return max;
}

bool TScoreChipSatz::CheckCode()
{
  IsFehlstempel = false;
  Stempel.ClearPNr();
  if (SollPunkte.size() != Sollposten.size())
    return true;
  const TZuteilung zuteilung = TeileCodesZu(Sollposten, Stempel);
  const std::span stempel(Stempel.data(), Stempel.size());
  for (int i = 0; i < Sollposten.size(); ++i) {
    auto first = stempel.end();
    for (const int code : GueltigeCodes(Sollposten.at(i), zuteilung))
      first = std::ranges::find(stempel.begin(), first, code, &TTeilnStempel::CodeNr);
    if (first != stempel.end())
      first->PNr = SollPunkte.at(i);
  }
  return true;
}

QString TScoreChipSatz::MergeStempel(const TChipSatz &satz)
{
  QString filled = TChipSatz::MergeStempel(satz);
  for (const int code : NotVisited()) {
    const auto zaehltDort = [&](const TTeilnStempel &stempel) { // a code may stand for several controls
      TTeilnStempelList beide = Stempel;
      beide += stempel;
      return TeileCodesZu(Sollposten, beide).value(stempel.CodeNr, code) == code;
    };
    const auto other = std::find_if(satz.Stempel.begin(), satz.Stempel.end(), [&](const TTeilnStempel &stempel) {
      return stempel.PNr > 0 && stempel.CodeZeit < KeineZeit && Matches(code, stempel.CodeNr) && zaehltDort(stempel);
    });
    if (other == satz.Stempel.end() || !NotVisited().contains(code)) // a course may have it twice
      continue;
    const auto later = std::find_if(Stempel.begin(), Stempel.end(), [&](const TTeilnStempel &stempel) {
      return stempel.CodeZeit > other->CodeZeit && stempel.CodeZeit < KeineZeit;
    });
    Stempel.insert(later, *other);
    filled += QString(" %1(%2)").arg(other->PNr).arg(other->CodeNr);
  }
  return filled;
}

// --- teams

void TScoreChipSatz::CheckCodeTeam(int teamIdNr, const TErgZeiten &zeiten, TEtappenTabellen &tabellen)
{
  TeamIdNr = teamIdNr;
  TeamKomplett = true;
  for (TTeilnStempelList *list : {&FehlendeStempelTeam, &StempelDiff, &StempelDiff1S, &StempelDiffLS})
    list->clear();
  if (!IsTeam())
    return;
  const std::vector<TChipSatz> members = ReadMembers(zeiten, tabellen);
  const TZuteilung meine = TeileCodesZu(Sollposten, Stempel);
  for (const TChipSatz &member : members) {
    if (member.Stempel.isEmpty()) {
      Stempel.ClearPNr();
      return;
    }
    const TZuteilung seine = TeileCodesZu(Sollposten, member.Stempel);
    const auto warAuchDort = [this](int codeNr, const TZuteilung &hier, const TChipSatz &satz, const TZuteilung &dort) {
      return hier.contains(codeNr) ? dort.values().contains(hier[codeNr]) : IsPunchedIn(satz, codeNr);
    };
    for (TTeilnStempel &stempel : Stempel)
      if (!warAuchDort(stempel.CodeNr, meine, member, seine))
        stempel.PNr = 0;
    for (const TTeilnStempel &stempel : member.Stempel)
      if (!warAuchDort(stempel.CodeNr, seine, *this, meine))
        FehlendeStempelTeam.Add(0, stempel.CodeNr, stempel.CodeZeit);
  }
  if (MAxTeamStempelDiff < KeineZeit)
    CalcStempelDiff(members, zeiten.Start);
}

// The read-outs of the other members, their punches placed as those of this one.
std::vector<TChipSatz> TScoreChipSatz::ReadMembers(const TErgZeiten &zeiten, TEtappenTabellen &tabellen)
{
  std::vector<TChipSatz> members;
  TTable &teiln = tabellen.RefTeilnDB;
  const TFilterScope team(teiln, "TeamIdNr=" + QString::number(TeamIdNr));
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    // Somebody whose card was only tried out before the start is still to come.
    const auto isBack = [&](const TChipSatz &satz) {
      return (!satz.Stempel.isEmpty() && satz.Stempel[0].CodeNr != EmitLastCode) ||
             HatZielOderWertung(teiln, tabellen.Etappe);
    };
    if (teiln.Int("IdNr") == IdNr) {
      TeamKomplett &= isBack(*this);
      continue;
    }
    TChipSatz &member = members.emplace_back(*this, teiln.Int("IdNr"));
    TeamKomplett &= member.ReadFromDB(tabellen.ChipDB) && isBack(member);
    member.UseStartStempelKat = UseStartStempelKat;
    member.SetStartZiel(zeiten.Start, zeiten.Ziel);
  }
  return members;
}

// Did the other read-out visit the control of this code, by any of its codes?
bool TScoreChipSatz::IsPunchedIn(const TChipSatz &satz, int codeNr) const
{
  if (satz.GetCodeNrIndex(codeNr) >= 0)
    return true;
  const int original = GetOriginalCode(codeNr);
  if (HiddenCodeMode && codeNr == original)
    return false;
  if (!HiddenCodeMode && satz.GetCodeNrIndex(original) >= 0)
    return true;
  for (int index = -1, reserve; (reserve = FindNextReserveCode(original, index)) != -1;)
    if (satz.GetCodeNrIndex(reserve) >= 0)
      return true;
  return false;
}

// When somebody was at a control first. The punches of an earlier run, on a card that was not cleared, do not tell when
// he was there in this one.
static int ErsteZeit(const TChipSatz &satz, int codeNr, int start)
{
  std::optional<int> zuvor;
  for (const TTeilnStempel &stempel : satz.Stempel)
    if (stempel.CodeNr == codeNr) {
      if (start >= KeineZeit || stempel.CodeZeit >= start)
        return stempel.CodeZeit;
      zuvor = zuvor.value_or(stempel.CodeZeit);
    }
  return zuvor.value_or(KeineZeit);
}

// How far apart the team was at each control. It counts only for members who punched the same code, and not for a
// punch without a real time, such as that of a control that the organiser has counted.
void TScoreChipSatz::CalcStempelDiff(const std::vector<TChipSatz> &members, int start)
{
  QList<const TChipSatz *> team{this};
  for (const TChipSatz &member : members)
    team += &member;
  std::ranges::stable_partition(team, [](const TChipSatz *satz) { return !satz->IsChip5(); });
  for (TTeilnStempel &stempel : Stempel) {
    if (stempel.PNr <= 0)
      continue;
    QList<int> zeiten;
    for (const TChipSatz *satz : std::as_const(team))
      if (const int zeit = ErsteZeit(*satz, stempel.CodeNr, start); zeit != 0 && zeit < ZeitMarken)
        zeiten += zeiten.isEmpty() ? zeit : satz->MitPartner(zeiten.first(), zeit);
    if (zeiten.isEmpty())
      continue;
    const auto [first, last] = std::ranges::minmax(zeiten);
    const int diff = WKZeitSub(last, first);
    if (diff > MAxTeamStempelDiff)
      stempel.PNr = 0;
    StempelDiff.Add(0, stempel.CodeNr, diff);
    StempelDiff1S.Add(0, stempel.CodeNr, first);
    StempelDiffLS.Add(0, stempel.CodeNr, last);
  }
}

// --- points

namespace {

// The points for a time that reaches over one or more steps, each so much per time unit. A step without an end takes
// the rest. Nothing is returned when a step that takes all points is reached.
template <int N>
std::optional<int> SumSteps(int zeit, const TArray1<int, N> &enden, const TArray1<int, N> &punkte, bool isStrafe)
{
  const int unit = WKDaten->ZeitrasterUnit;
  int sum = 0, from = 0;
  for (int i = 1; i <= N; ++i) {
    if (isStrafe && punkte[i] == AllePunkte)
      return {};
    const bool isLast = enden[i] >= zeit || enden[i] >= KeineZeit;
    if (isStrafe && isLast && zeit >= ZeitMarken && punkte[i] > 0) // no start: it goes on without end
      return {};
    const int part = (isLast ? zeit : enden[i]) - from;
    const bool isStarted = isStrafe && isLast && part % unit > 0; // a penalty counts the unit that has begun
    sum += (part / unit + isStarted) * punkte[i];
    if (isLast)
      break;
    from = enden[i];
  }
  return sum;
}

} // namespace

void TScoreChipSatz::CalcScorepunkte(const TErgZeiten &zeiten)
{
  XtraPunkteManuell = zeiten.XtraPunkte;
  XtraPunkteText = zeiten.XtraPunkteText;
  ScoreStart = zeiten.Start;
  ScoreZiel = zeiten.Ziel;
  ScorePunkte = ScoreStrafe = 0;
  for (const TTeilnStempel &stempel : std::as_const(Stempel))
    ScorePunkte += qMax(stempel.PNr, 0);
  if (Stempel.isEmpty() || ScoreZiel >= KeineZeit) {
    ScoreErgebnis = XtraPunkteManuell;
    return;
  }

  int laufzeit = WKZeitSub(ScoreZiel, ScoreStart);
  if (zeiten.Strafzeit < KeineZeit)
    laufzeit = WKZeitAdd(laufzeit, zeiten.Strafzeit);
  if (zeiten.Gutzeit < KeineZeit)
    laufzeit = WKZeitSub(laufzeit, zeiten.Gutzeit);
  if (Zeitlimit < ZeitMarken) {
    if (laufzeit > Zeitlimit)
      ScoreStrafe = -SumSteps(WKZeitSub(laufzeit, Zeitlimit), WKDaten->StrafZeiten, Strafe, true).value_or(ScorePunkte);
    else if (TeamKomplett && laufzeit > 0 && ScorePunkte >= GutPunkteLimit)
      ScoreStrafe = *SumSteps(WKZeitSub(Zeitlimit, laufzeit), WKDaten->GutZeiten, Gut, false);
  }
  for (const TTeilnStempel &diff : std::as_const(StempelDiff))
    if (diff.CodeZeit > MAxTeamStempelDiff)
      ScoreStrafe -= qMax(TeamStempelDiffStrafe, 0);
  ScoreErgebnis = qMax(ScorePunkte + ScoreStrafe + XtraPunkteManuell, 0);
}

// --- for lists and slips

void TScoreChipSatz::CalcErgStempel()
{
  CheckEmit99(true);
  if (!Sollposten.isEmpty()) {
    FehlendeStempel.clear();
    for (const TTeilnStempel &stempel : std::as_const(Stempel))
      if (stempel.PNr <= 0 && !IsZeitCode(stempel.CodeNr))
        FehlendeStempel.Add(0, stempel.CodeNr, stempel.CodeZeit);
    Stempel.removeIf([](const TTeilnStempel &stempel) { return stempel.PNr <= 0; });
  }
  RechneLaufzeiten();
  rechneTeilzeiten();
}

void TScoreChipSatz::RechneLaufzeiten()
{
  STart = ScoreStart;
  Ziel = ScoreZiel;
  CalcLaufzeiten();
}

QList<int> TScoreChipSatz::NotVisited() const
{
  QList<int> codes;
  const TZuteilung zuteilung = TeileCodesZu(Sollposten, Stempel);
  for (int i = 0; i < Sollposten.size(); ++i) {
    const int code = Sollposten[i];
    const bool hasPunkte = SollPunkte.value(i) > 0; // then only a punch that got them counts
    const auto gueltig = GueltigeCodes(code, zuteilung);
    if (std::ranges::none_of(Stempel, [&](const TTeilnStempel &stempel) {
          const bool isGueltig = std::ranges::find(gueltig, stempel.CodeNr) != gueltig.end(),
                     isEigener = stempel.CodeNr == code && zuteilung.value(code, code) == code;
          return hasPunkte ? stempel.PNr > 0 && (isGueltig || isEigener) : isGueltig;
        }))
      codes += code;
  }
  return codes;
}

void TScoreChipSatz::InsertFehlendeCodes()
{
  for (const int code : NotVisited())
    FehlendeStempel.Add(-1, code, KeineZeit);
}

void TScoreChipSatz::IncludeFehlendeCodes()
{
  for (const int code : NotVisited())
    Stempel += {-1, code, KeineZeit, true};
}

QString TScoreChipSatz::CodeNrStrScore(int index) const
{
  if (index >= Stempel.size())
    return {};
  const TTeilnStempel &stempel = Stempel[index];
  const QString code = QString::number(HiddenCodeMode ? GetOriginalCode(stempel.CodeNr) : stempel.CodeNr);
  return stempel.PNr > 0 ? QString(code % u'(' % QString::number(stempel.PNr) % u')') : code;
}

QString TScoreChipSatz::LoadExportCSV() const
{
  QStringList fields{StempelZeitStr(STart), StempelZeitStr(Ziel)};
  for (int i = 0; i < Stempel.size(); ++i)
    fields += {CodeNrStr(i), QString::number(Stempel[i].PNr), CodeZeitStr(i)};
  for (int i = 0; i < FehlendeStempel.size(); ++i)
    fields += {FehlCodeNrStr(i), QString(), FehlZeitStr(i)};
  return CSVFields(fields);
}
