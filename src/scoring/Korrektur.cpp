#include "scoring/Korrektur.h"

#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"
#include "scoring/Auswertung.h"
#include "scoring/ChipTeamSatz.h"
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

// An old card does not tell the half of the day in which its runner started. A typed finish does.
void SetStartVorZiel(TTable &teiln, TEtappenTabellen &tabellen, TChipSatz satz)
{
  const QString start = Feld::Start[tabellen.Etappe], ziel = Feld::Ziel[tabellen.Etappe];
  const int getippt = ZeitFeld(teiln, ziel);
  if (getippt >= KeineZeit || !satz.ReadFromDB(tabellen.ChipDB) || satz.StartStempel.CodeZeit >= KeineZeit)
    return;
  satz.ChipOptions.PunchZielzeit = true; // it stands on the card now
  satz.ChipOptions.ZielpostenTyp = 0;
  TZRWKDaten::SetStartZielOfChip(teiln, tabellen, satz);
  const int spaeter = getippt - ZeitFeld(teiln, ziel);
  teiln.Set(start, ZeitFeld(teiln, start) + spaeter - spaeter % (ZeitTag / 2));
  teiln.Set(ziel, getippt);
}

// Where time ranks, a missing control is a status.
void SetStatusNachCheck(TTable &teiln, TChipSatz satz, TEtappenTabellen &tabellen)
{
  const QString status = Feld::NCKen[tabellen.Etappe];
  satz.CalcSollPosten(teiln, tabellen);
  if (satz.IsTeamCC() || (teiln.Int(status) != ncOK && teiln.Int(status) != ncFehlstempel))
    return;
  satz.CheckCode();
  teiln.Set(status, satz.StatusNachCheck());
}

// So did the check of this card judge him, and nobody else.
bool IsStatusOfCheck(const TTable &teiln, TChipSatz satz, TEtappenTabellen &tabellen)
{
  const int status = teiln.Int(Feld::NCKen[tabellen.Etappe]);
  if (WKDaten->IsScoreWK() || (status != ncFehlstempel && status != ncAufgegeben))
    return false;
  satz.CalcSollPosten(teiln, tabellen);
  satz.CheckCode();
  return !satz.IsTeamCC() && (status == ncFehlstempel || satz.StatusNachCheck() == status);
}

bool IsGleich(const TStempelRec &a, const TStempelRec &b)
{
  return a.CodeNr == b.CodeNr && a.CodeZeit == b.CodeZeit; // a short event does not keep the day
}

void MerkeStempel(int idNr, int etappe, const QList<TStempelRec> &karte)
{
  QList<TMerk> merke;
  for (const auto &[code, tag, zeit] : karte)
    merke += {code, tag, zeit};
  Merke(mkStempel, etappe, idNr, merke);
}

void BehalteStempel(const TChipSatz &vorher, const TTeilnStempelList &neue, int etappe)
{
  TChipSatz danach(vorher);
  danach.Stempel = neue;
  const QList<TStempelRec> karte = vorher.KartenStempel(), jetzt = danach.KartenStempel();
  const auto bleibt = [&](const TStempelRec &stempel) {
    return std::ranges::count_if(jetzt, std::bind_front(IsGleich, stempel)) >=
           std::ranges::count_if(karte, std::bind_front(IsGleich, stempel));
  };
  if (std::ranges::all_of(karte, bleibt) || !GetGemerkt(mkStempel, etappe, vorher.IdNr).isEmpty())
    return;
  MerkeStempel(vorher.IdNr, etappe, karte);
}

} // namespace

bool IsFeldGeaendert(const TTable &table, const QString &field)
{
  return table.Value(field) != table.OldValue(field);
}

bool IsZielVorStart(const TTable &teiln, int ziel, int etappe)
{
  const int start = ZeitFeld(teiln, Feld::Start[etappe]);
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[etappe]);
  OpenDBTable(chip);
  TChipSatz satz(TChipSatzCfg(etappe), teiln.Int("IdNr"));
  satz.ReadFromDB(chip);
  return satz.AmZielTag(start, ziel) <= start;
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

TChipSatz WieGelesen(TChipSatz satz, int etappe)
{
  QList<TStempelRec> karte;
  if (satz.ManuellZeit.IsValid())
    for (const auto &[nr, tag, zeit] : GetGemerkt(mkStempel, etappe, satz.IdNr))
      karte += {nr, tag, zeit};
  if (!karte.isEmpty())
    satz.SetKartenStempel(karte);
  return satz;
}

void ErgaenzeGelesene(const TChipSatz &satz, const QList<TStempelRec> &bisher, int etappe)
{
  if (GetGemerkt(mkStempel, etappe, satz.IdNr).isEmpty())
    return;
  const QList<TStempelRec> jetzt = satz.KartenStempel();
  TTeilnStempelList neue;
  for (qsizetype i = 0; i < jetzt.size(); ++i)
    if (std::ranges::none_of(bisher, std::bind_front(IsGleich, jetzt[i])))
      neue += satz.Stempel[i];
  TChipSatz karte = WieGelesen(satz, etappe);
  karte.Stempel = MitNeuenStempeln(karte.Stempel, neue);
  MerkeStempel(satz.IdNr, etappe, karte.KartenStempel());
}

TTeilnStempelList MitEntfernten(const TChipSatz &satz, const TTable &teiln, TEtappenTabellen &tabellen)
{
  const int etappe = tabellen.Etappe;
  TTeilnStempelList stempel = satz.Stempel;
  TChipSatz karte(TChipSatzCfg(etappe), satz.IdNr);
  if (!satz.ManuellZeit.IsValid() || !karte.ReadFromDB(tabellen.ChipDB))
    return stempel;
  karte = WieGelesen(karte, etappe);
  const QList<TStempelRec> gelesen = karte.KartenStempel();
  QList<TStempelRec> jetzt = satz.KartenStempel();
  karte.UseStartStempelKat = satz.UseStartStempelKat;
  karte.SetStartZiel(ZeitFeld(teiln, Feld::Start[etappe]), ZeitFeld(teiln, Feld::Ziel[etappe]));
  qsizetype stelle = 0; // behind the punch before it on the card
  for (qsizetype i = 0; i < gelesen.size(); ++i) {
    const auto found = std::find_if(jetzt.begin() + stelle, jetzt.end(), std::bind_front(IsGleich, gelesen[i]));
    const auto anzahl = [code = gelesen[i].CodeNr](const QList<TStempelRec> &liste) {
      return std::ranges::count(liste, code, &TStempelRec::CodeNr);
    };
    if (found != jetzt.end()) {
      stelle = found - jetzt.begin() + 1;
    } else if (anzahl(jetzt) < anzahl(gelesen)) { // else only its time was typed
      TTeilnStempel entfernt = karte.Stempel[i];
      entfernt.IsFehlend = true;
      stempel.insert(stelle, entfernt);
      jetzt.insert(stelle++, gelesen[i]);
    }
  }
  return stempel;
}

void WriteKorrektur(TTable &teiln, TEtappenTabellen &tabellen, const TTeilnStempelList *stempel)
{
  const int etappe = tabellen.Etappe;
  TChipSatz satz(TChipSatzCfg(etappe), teiln.Int("IdNr"));
  const bool isRead = satz.ReadFromDB(tabellen.ChipDB), isTyped = !isRead && stempel && !stempel->isEmpty(),
             isStatusNeu = IsFeldGeaendert(teiln, Feld::NCKen[etappe]);
  if (isTyped)
    BeginAuslesung(satz, teiln, etappe);
  // A start that counts by the punch is corrected in the read-out, and goes with it.
  const bool isPunched = (isRead || isTyped) && satz.ChipOptions.StartpunchValid(etappe, teiln, tabellen.KatDB);
  if (IsFeldGeaendert(teiln, Feld::Start[etappe]) && !isPunched)
    SetStart(teiln, etappe, ZeitFeld(teiln, Feld::Start[etappe]));
  const bool isStartNeu = IsFeldGeaendert(teiln, Feld::Start[etappe]),
             isZielNeu = IsFeldGeaendert(teiln, Feld::Ziel[etappe]);
  if (stempel && isRead)
    BehalteStempel(satz, *stempel, etappe);
  if (stempel && (isRead || isTyped))
    satz.Stempel = *stempel;
  if (isZielNeu || (isStartNeu && !isRead))
    teiln.Set(Feld::Ziel[etappe],
              satz.AmZielTag(ZeitFeld(teiln, Feld::Start[etappe]), ZeitFeld(teiln, Feld::Ziel[etappe])));
  if (isTyped || (isRead && (stempel || isStartNeu || isZielNeu))) {
    if (isStartNeu && isPunched)
      satz.TippeStart(ZeitFeld(teiln, Feld::Start[etappe]));
    if (isZielNeu)
      satz.ZielStempel = {satz.ZielStempel.CodeNr, -1, ZeitFeld(teiln, Feld::Ziel[etappe])};
    satz.ManuellZeit = QDateTime::currentDateTime();
    satz.WriteToDBOrThrow(tabellen.ChipDB, false);
    if (stempel && !isStatusNeu && !WKDaten->IsScoreWK())
      SetStatusNachCheck(teiln, satz, tabellen);
  }
  // The finish of a card follows its start: a wrong one may have moved it to another day. On an old card it also
  // follows the controls, so one that is left from an earlier run had moved it by half a day.
  if (isRead && (isStartNeu || (stempel && satz.IsChip5())) && !isZielNeu &&
      ZeitFeld(teiln, Feld::Start[etappe]) < KeineZeit)
    TZRWKDaten::SetStartZielOfChip(teiln, tabellen, satz);
  if (isRead && isPunched && isZielNeu && !isStartNeu && satz.IsChip5())
    SetStartVorZiel(teiln, tabellen, satz);
  TVoidedLegsList voidedLegs;
  voidedLegs.ReadfromDB(etappe);
  TZRWKDaten::CalcLaufZeit(teiln, tabellen, satz, voidedLegs);
}

void BehalteZiel(const TTable &teiln, int etappe, int chipNr)
{
  const int idNr = teiln.Int("IdNr"), ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
  if (ziel < KeineZeit)
    Merke(mkZiel, etappe, idNr, GetGemerkt(mkZiel, etappe, idNr) + QList<TMerk>{{.Nr = chipNr, .Zeit = ziel}});
}

int NimmFrueheresZiel(const TTable &teiln, int etappe, int chipNr)
{
  const int idNr = teiln.Int("IdNr");
  QList<TMerk> ziele = GetGemerkt(mkZiel, etappe, idNr);
  ziele.removeIf([chipNr](const TMerk &ziel) { return chipNr > 0 && ziel.Nr == chipNr; });
  const int ziel = ziele.isEmpty() ? KeineZeit : ziele.takeLast().Zeit;
  Merke(mkZiel, etappe, idNr, ziele);
  return ziel;
}

void VergissZiel(const TTable &teiln, int etappe, int ziel)
{
  const int idNr = teiln.Int("IdNr");
  QList<TMerk> ziele = GetGemerkt(mkZiel, etappe, idNr);
  if (ziele.removeIf([ziel](const TMerk &merk) { return merk.Zeit == ziel; }) > 0)
    Merke(mkZiel, etappe, idNr, ziele);
}

void ClearChipZeiten(TTable &teiln, const TChipSatz &satz, TEtappenTabellen &tabellen)
{
  const int etappe = tabellen.Etappe;
  const QString start = Feld::Start[etappe], status = Feld::NCKen[etappe];
  if (!IsFeldGeaendert(teiln, status) && IsStatusOfCheck(teiln, satz, tabellen))
    teiln.Set(status, ncOK);
  const bool hatStart =
      satz.StartStempel.CodeZeit < KeineZeit && satz.ChipOptions.StartpunchValid(etappe, teiln, tabellen.KatDB);
  if (hatStart && !IsFeldGeaendert(teiln, start))
    teiln.Set(start, GetOrgStart(teiln, etappe));
  if (satz.HatZiel())
    teiln.Set(Feld::Ziel[etappe], NimmFrueheresZiel(teiln, etappe, satz.ChipNr));
  teiln.Clear(Feld::MergeText[etappe]);
  for (const TMerkArt art : {mkStempel, mkVorWettkampf})
    Merke(art, etappe, teiln.Int("IdNr"), {});
  if (!hatStart && !satz.HatZiel())
    return;
  TChipSatz ohneChip(TChipSatzCfg(etappe), teiln.Int("IdNr"));
  TVoidedLegsList voidedLegs;
  voidedLegs.ReadfromDB(etappe);
  TZRWKDaten::CalcLaufZeit(teiln, tabellen, ohneChip, voidedLegs);
}

bool LeseChip(TChipSatz &satz, const TTable &teiln, TEtappenTabellen &tabellen)
{
  if (!IsChipDa(satz.IdNr, tabellen.ChipDB) || !satz.ReadFromDB(tabellen.ChipDB))
    return false;
  satz.CalcSollPosten(teiln, tabellen);
  return !satz.Sollposten.isEmpty() || !satz.ScoreSollposten.isEmpty();
}

void SetWertung(TTable &teiln, int etappe, int ncKen)
{
  const auto endEdit = qScopeGuard([&] { teiln.Cancel(); });
  teiln.Edit();
  teiln.Set(Feld::NCKen[etappe], ncKen);
  teiln.Post();
}

bool CodeKontrolle(TTable &teiln, TAuswertung &auswertung)
{
  const TThrowDBErrors throwing;
  TEtappenTabellen &tabellen = auswertung.Tabellen;
  const int bisher = teiln.Int(Feld::NCKen[tabellen.Etappe]);
  TChipSatz satz(auswertung.ChipSatz(), teiln.Int("IdNr"));
  if ((bisher != ncOK && bisher != ncFehlstempel) || !LeseChip(satz, teiln, tabellen))
    return false;
  if (!satz.IsTeamCC()) {
    satz.CheckCode();
    if (satz.StatusNachCheck() == bisher)
      return false;
    SetWertung(teiln, tabellen.Etappe, satz.StatusNachCheck());
    return true;
  }
  TChipTeamSatz team(satz);
  team.ReadTeam(teiln, tabellen);
  team.CheckCodeTeam();
  const int ncKen = team.IsOK() ? ncOK : ncFehlstempel;
  if (ncKen == bisher)
    return false;
  TBatch batch(teiln.Folder());
  SetWertung(teiln, tabellen.Etappe, ncKen);
  SetTeamNCKen(ncKen, tabellen.Etappe, teiln, tabellen.RefTeilnDB);
  batch.Commit();
  return true;
}
