#include "entries/Meldungen.h"

#include "entries/Startgeld.h"
#include "entries/WKCursor.h"
#include "eventdb/event/Besitz.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/Korrektur.h"
#include "scoring/ZeitenDerLinie.h"

static QList<int> EtappenMitTabellen()
{
  return GetEtappenMitTabellen(WKDaten->aktWKVerz);
}

bool HatZusatzChip(const QVariant &startNr)
{
  const TWKCursor chips("Teiln",
                        {{"StartNr", "=", startNr}, {"KatNr", "=", ReserveKatNr}, {"ClubNr", "=", BckChipClubNr}});
  return !startNr.isNull() && !chips.IsEmpty();
}

void NummeriereZusatzChips(const QHash<int, int> &nummern)
{
  for (TWKCursor chips("Teiln", {{"KatNr", "=", ReserveKatNr}, {"ClubNr", "=", BckChipClubNr}}); !chips.Eof();
       chips.Next())
    if (const int alt = chips.Int("StartNr"), neu = nummern.value(alt, alt); neu != alt)
      chips.Change({{"StartNr", neu}});
}

// --- classes

static constexpr int Altersende = 9999;

static int AlterBis(const TTable &kat)
{
  constexpr int AlleAlter = 99; // which is typed where there is no limit
  return kat.IsNull("AlterBis") || kat.Int("AlterBis") >= AlleAlter ? Altersende : kat.Int("AlterBis");
}

int GetKatNrByAlter(const QVariant &jgg, const QVariant &maennlich, TTable &kat, int jahr)
{
  const int alter = jahr - jgg.toInt();
  if (jgg.isNull() || maennlich.isNull() || !IsInRange(alter, 1, 149))
    return -1;
  int senior = -1, besteVon = 0, junior = -1, besteBis = Altersende;
  for (kat.First(); !kat.Eof(); kat.Next()) {
    const int von = VarToInt(kat.Value("AlterVon")), bis = AlterBis(kat);
    if (kat.Int("KatNr") == ReserveKatNr || kat.IsNull("Maennlich") || kat.Bool("Maennlich") != maennlich.toBool() ||
        !IsInRange(alter, von, bis))
      continue;
    if (von > besteVon)
      std::tie(senior, besteVon) = std::pair(kat.Int("KatNr"), von);
    if (bis < besteBis)
      std::tie(junior, besteBis) = std::pair(kat.Int("KatNr"), bis);
  }
  return junior > 0 ? junior : senior;
}

int GetKatNrFuer(const QVariant &bisher, const QVariant &jgg, const QVariant &maennlich, TTable &kat, int jahr)
{
  if (const int nachAlter = GetKatNrByAlter(jgg, maennlich, kat, jahr); nachAlter > 0)
    return nachAlter;
  const auto passt = [&](bool mitAlter) {
    const bool mitAllen = kat.IsNull("Maennlich") || maennlich.isNull();
    return kat.Int("KatNr") != ReserveKatNr && (mitAllen || kat.Bool("Maennlich") == maennlich.toBool()) &&
           (!mitAlter || jgg.isNull() || IsInRange(jahr - jgg.toInt(), VarToInt(kat.Value("AlterVon")), AlterBis(kat)));
  };
  for (const bool mitAlter : {true, false}) {
    if (kat.Locate("KatNr", bisher) && passt(mitAlter))
      return VarToInt(bisher);
    QList<int> seine, gemischte;
    for (kat.First(); !kat.Eof(); kat.Next())
      if (passt(mitAlter))
        (kat.IsNull("Maennlich") ? gemischte : seine) += kat.Int("KatNr");
    if (const QList<int> &wahl = seine.isEmpty() ? gemischte : seine; !wahl.isEmpty())
      return bisher.isNull() && wahl.size() > 1 ? -1 : wahl.first();
  }
  return -1;
}

int CountKatTeiln(int katNr, int etappe)
{
  return TWKCursor("Teiln", {{"KatNr", "=", katNr}, {Feld::MldKen[etappe], "=", true}}).RecordCount();
}

QHash<int, int> CalcKatAnz(TTable &teiln, TTable &team, int etappe)
{
  QHash<int, int> anz;
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (teiln.Bool(Feld::MldKen[etappe]) && !IsVakant(teiln) && IsTeamLeaderOrEinzel(teiln, team))
      ++anz[teiln.Int("KatNr")];
  return anz;
}

TKatFuellung GetKatFuellung(int anz, int max)
{
  if (max < 0)
    return TKatFuellung::OhneLimit;
  const int reserve = max >= 20 ? 5 : max >= 8 ? 3 : 2;
  return anz > max ? TKatFuellung::Zuviel : anz > max - reserve ? TKatFuellung::Knapp : TKatFuellung::Frei;
}

TEliteAnz CountElite(const TTable &kat)
{
  const QVariant katNr = kat.Value("KatNr"), ersatz = kat.Value("Num3");
  return {TWKCursor("Teiln", {{"KatNr", "=", katNr}, {"ClubNr", "<>", VakantClubNr}}).RecordCount(),
          ersatz.isNull() ? 0 : TWKCursor("Teiln", {{"KatNr", "=", ersatz}, {"MldKatNr", "=", katNr}}).RecordCount()};
}

void CheckStartNachKat(int vonKatNr, int nachKatNr)
{
  TWKCursor kat("Kat");
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) {
    if (StempeltStart(vonKatNr, kat, etappe) == StempeltStart(nachKatNr, kat, etappe))
      continue;
    QList<int> idNummern;
    for (TWKCursor teiln("Teiln", {{"KatNr", "=", nachKatNr}}); !teiln.Eof(); teiln.Next())
      idNummern += teiln.Int("IdNr");
    WKDaten->CheckStempelZeiten(etappe, idNummern);
  }
}

// The classes of a voided leg stand at its beginning. One that was voided for this class only ends with it.
static void FolgeVoidLegs(int etappe, const QVariant &alt, const QVariant &neu)
{
  constexpr int MaxKats = 5;
  TWKCursor legs(Tabelle::VoidLeg[etappe]);
  for (legs.First(); !legs.Eof();) {
    QVariantList kats;
    for (int i = 1; i <= MaxKats; ++i)
      kats += legs.Value("KatNr" + QString::number(i));
    const qsizetype stelle = kats.indexOf(alt);
    if (stelle < 0) {
      legs.Next();
      continue;
    }
    if (neu.isNull())
      kats.removeAt(stelle);
    else
      kats[stelle] = neu;
    if (!legs.Bool("AllVoided") && kats.count(QVariant()) == kats.size()) {
      legs.Delete();
      continue;
    }
    TDefaults werte;
    for (int i = 1; i <= MaxKats; ++i)
      werte += {"KatNr" + QString::number(i), kats.value(i - 1)};
    legs.Change(werte);
    legs.Next();
  }
}

void FolgeKatNr(const QVariant &alt, const QVariant &neu)
{
  for (TWKCursor teiln("Teiln", {{"MldKatNr", "=", alt}}); !teiln.Eof(); teiln.Next())
    teiln.Change({{"MldKatNr", neu.isNull() ? teiln.Value("KatNr") : neu}});
  TWKCursor("Kat", {{"Num3", "=", alt}, {"KatNr", "<>", alt}}).ChangeAll({{"Num3", neu}});
  for (const int etappe : EtappenMitTabellen()) {
    TWKCursor funkposten(Tabelle::SpKat[etappe], {{"KatNr", "=", alt}});
    neu.isNull() ? funkposten.DeleteAll() : void(funkposten.ChangeAll({{"KatNr", neu}}));
    FolgeVoidLegs(etappe, alt, neu);
  }
}

// The vacant places of one class are those of another then. A class that does not say how many keeps those that it has.
static void MoveVakantplaetze(int vonKatNr, int nachKatNr)
{
  const QHash<int, int> vorhanden = ZaehleVakantplaetze();
  TWKCursor von("Kat", {{"KatNr", "=", vonKatNr}}), nach("Kat", {{"KatNr", "=", nachKatNr}});
  if (vonKatNr == nachKatNr || (von.IsNull("Vakant") && nach.IsNull("Vakant")))
    return;
  const auto anz = [&](const TTable &kat) {
    return kat.IsNull("Vakant") ? vorhanden.value(kat.Int("KatNr")) : std::max(0, kat.Int("Vakant"));
  };
  nach.Change({{"Vakant", anz(von) + anz(nach)}});
  von.ChangeAll({{"Vakant", 0}});
}

bool TNeuerStart::Betrifft(const TTable &teiln) const
{
  const int start = ZeitFeld(teiln, Feld::Start[Etappe]);
  const bool hatEigenen = Bisher < KeineZeit && start != Bisher, // that was agreed with him
      auchImZiel = Einzeln && !WKDaten->IsMTWK();                // the next stage has its own answer
  return start < KeineZeit && start != Neu && (Einzeln || !hatEigenen) &&
         (auchImZiel || ZeitFeld(teiln, Feld::Ziel[Etappe]) >= KeineZeit);
}

QList<TNeuerStart> GetNeueStarts(int vonKatNr, int nachKatNr, bool einzeln)
{
  QList<TNeuerStart> starts;
  TWKCursor kat("Kat");
  for (int etappe = 1; etappe <= WKDaten->IstEtappenAnz; ++etappe) {
    TNeuerStart start{.Etappe = etappe,
                      .Bisher = WKDaten->CalcMassenstart(etappe, vonKatNr, kat),
                      .Neu = WKDaten->CalcMassenstart(etappe, nachKatNr, kat),
                      .Einzeln = einzeln};
    if (start.Neu >= KeineZeit || start.Bisher == start.Neu || StempeltStart(nachKatNr, kat, etappe))
      continue;
    TWKCursor alle("Teiln"), teiln("Teiln", {{"KatNr", "=", vonKatNr}});
    if (WKDaten->GetMassenstart(etappe, vonKatNr, alle, kat) >= KeineZeit) // put off by hand
      start.Bisher = KeineZeit;
    while (!teiln.Eof() && !start.Betrifft(teiln))
      teiln.Next();
    if (!teiln.Eof())
      starts += start;
  }
  return starts;
}

int MoveKat(int vonKatNr, int nachKatNr, const QList<TNeuerStart> &starts)
{
  TBatch batch(WKDaten->aktWKVerz);
  if (!TWKCursor("Kat").Locate("KatNr", nachKatNr)) // deleted while the user was asked
    throw EDatabaseError(MLTranslate("Kategorie unbekannt"));
  MoveVakantplaetze(vonKatNr, nachKatNr);
  for (const TNeuerStart &start : starts)
    for (TWKCursor teiln("Teiln", {{"KatNr", "=", vonKatNr}}); !teiln.Eof(); teiln.Next())
      if (start.Betrifft(teiln)) {
        teiln.Edit();
        SetStart(teiln, start.Etappe, start.Neu);
        teiln.Post();
      }
  const int anz = TWKCursor("Teiln", {{"KatNr", "=", vonKatNr}}).ChangeAll({{"KatNr", nachKatNr}});
  TWKCursor("Team", {{"KatNr", "=", vonKatNr}}).ChangeAll({{"KatNr", nachKatNr}});
  CheckStartNachKat(vonKatNr, nachKatNr);
  batch.Commit();
  return anz;
}

void WriteStart(TTable &teiln, int etappe)
{
  const QString feld = Feld::Start[etappe];
  const int start = ZeitFeld(teiln, feld), zeit = ZeitFeld(teiln, Feld::Zeit[etappe]);
  const TWKCursor auslesung(Tabelle::Chip[etappe], {{"IdNr", "=", VarToInt(teiln.OldValue("IdNr"))}});
  if (!auslesung.IsEmpty() || ZeitFeld(teiln, Feld::Ziel[etappe]) < KeineZeit) {
    TEtappenTabellen tabellen(etappe);
    return WriteKorrektur(teiln, tabellen);
  }
  SetStart(teiln, etappe, start);
  const QVariant alt = teiln.OldValue(feld);
  if (!alt.isNull() && alt.toInt() < KeineZeit && zeit < KeineZeit) // a time without a finish
    teiln.Set(Feld::Zeit[etappe], WKZeitAdd(zeit, WKZeitSub(alt.toInt(), start)));
}

bool StempeltStart(const QVariant &katNr, TTable &kat, int etappe)
{
  constexpr int VomChip = 0;
  const TChipOptions &options = WKDaten->EtappeChipOptions[etappe];
  return options.PunchStartzeit && (options.StartpostenTyp != VomChip ||
                                    (kat.Locate("KatNr", katNr) && kat.Bool(Feld::EmitStartpunchKat[etappe])));
}

// --- teams

namespace {
QList<TFilterTerm> AndereImTeam(int teamIdNr, int idNr)
{
  return {{"TeamIdNr", "=", teamIdNr}, {"IdNr", "<>", idNr}};
}
} // namespace

static void FolgeStart(TTable &partner, const TTable &teiln)
{
  for (const int etappe : EtappenMitTabellen()) {
    const QString start = Feld::Start[etappe];
    if (!IsFeldGeaendert(teiln, start) || partner.Value(start) != teiln.OldValue(start))
      continue;
    partner.Set(start, teiln.Value(start));
    HoleZielNach(partner, etappe);
    WriteStart(partner, etappe);
  }
}

void MoveTeamToKat(int teamIdNr, const TTable &teiln)
{
  const TDefaults kat = GetWerte(teiln, {"KatNr"});
  TWKCursor katDB("Kat");
  for (TWKCursor partner("Teiln", AndereImTeam(teamIdNr, teiln.Int("IdNr"))); !partner.Eof(); partner.Next()) {
    const auto regel = FindStartgeldRegel(partner, katDB);
    partner.Edit();
    SetWerte(partner, kat);
    FolgeStart(partner, teiln);
    if (regel)
      partner.Set("IstStartgeld", CalcStartgeld(*regel, partner, katDB));
    partner.Post();
  }
  TWKCursor("Team", {{"IdNr", "=", teamIdNr}}).ChangeAll(kat);
}

TDefaults GetTeamStart(const TTable &teiln, int etappe)
{
  const QStringList gemeinsam{Feld::Start[etappe], "StartNr"};
  TWKCursor andere("Teiln", AndereImTeam(teiln.Int("TeamIdNr"), teiln.Int("IdNr")));
  const TDefaults start = andere.IsEmpty() ? TDefaults() : GetWerte(andere, gemeinsam);
  for (; !andere.Eof(); andere.Next())
    if (GetWerte(andere, gemeinsam) != start)
      return {};
  return start;
}

void JoinTeam(TTable &teiln, int etappe)
{
  TWKCursor refTeiln("Teiln"), team("Team"), andere("Teiln", AndereImTeam(teiln.Int("TeamIdNr"), teiln.Int("IdNr")));
  if (andere.IsEmpty() || WKDaten->CalcErgZeiten(false, teiln, refTeiln, team, etappe).ErgZeit.Wert < ZeitMarken)
    return;
  if (teiln.Int("EntryIdNr") <= 0 && andere.Int("EntryIdNr") > 0)
    teiln.Set("EntryIdNr", andere.Value("EntryIdNr"));
  if (const TDefaults start = GetTeamStart(teiln, etappe); !start.isEmpty()) {
    SetWerte(teiln, start);
    SetStart(teiln, etappe, ZeitFeld(teiln, Feld::Start[etappe]));
  }
}

bool TeiltStartNr(const TTable &teiln, int teamIdNr)
{
  const QVariant startNr = teiln.Value("StartNr");
  const QList<TFilterTerm> mitSeiner{{"StartNr", "=", startNr}};
  return !startNr.isNull() && !TWKCursor("Teiln", AndereImTeam(teamIdNr, teiln.Int("IdNr")) + mitSeiner).IsEmpty();
}

// What the leader holds for his team goes to another one. Of two entries in edit each keeps what was typed just now: it
// is meant for him. One that is not in edit is about to be deleted.
static void UebergebeWertung(TTable &von, TTable &an)
{
  for (const auto &[feld, leer] : GetLeer(bsWertung)) {
    if (!IsFeldGeaendert(an, feld))
      an.Set(feld, von.OldValue(feld));
    if (von.IsEditing() && !IsFeldGeaendert(von, feld))
      von.Set(feld, leer);
  }
  for (TTable *teiln : {&von, &an})
    for (const int etappe : EtappenMitTabellen())
      if (ZeitFeld(*teiln, Feld::Ziel[etappe]) < KeineZeit &&
          (IsFeldGeaendert(*teiln, Feld::GutZeit[etappe]) || IsFeldGeaendert(*teiln, Feld::StrafZeit[etappe]))) {
        TEtappenTabellen tabellen(etappe);
        WriteKorrektur(*teiln, tabellen); // they are part of the run time
      }
}

void LeadTeam(TTable &teiln)
{
  TWKCursor team("Team", {{"IdNr", "=", teiln.Value("TeamIdNr")}});
  if (team.IsEmpty() || team.Int("LeaderIdNr") == teiln.Int("IdNr"))
    return;
  if (TWKCursor bisher("Teiln", {{"IdNr", "=", team.Value("LeaderIdNr")}}); !bisher.IsEmpty()) {
    bisher.Edit();
    UebergebeWertung(bisher, teiln);
    bisher.Post();
  }
  team.Change({{"LeaderIdNr", teiln.Value("IdNr")}});
}

void LeaveTeam(TTable &teiln, int teamIdNr)
{
  TWKCursor team("Team", {{"IdNr", "=", teamIdNr}}), andere("Teiln", AndereImTeam(teamIdNr, teiln.Int("IdNr")));
  if (andere.IsEmpty())
    return team.DeleteAll();
  if (teiln.IsEditing() && andere.Locate("EntryIdNr", teiln.Value("EntryIdNr")))
    teiln.Clear("EntryIdNr");
  if (team.IsEmpty() || team.Int("LeaderIdNr") != teiln.Int("IdNr"))
    return;
  andere.First();
  andere.Edit();
  UebergebeWertung(teiln, andere);
  andere.Post();
  team.Change({{"LeaderIdNr", andere.Value("IdNr")}});
}

// --- addresses

int StoreAdresse(const TUrWKDaten &daten, const QVariant &idNr, const TDefaults &werte)
{
  TWKCursor adress(daten, "Adress");
  if (idNr.isNull() || !adress.Locate("IdNr", idNr))
    return adress.Add(werte);
  adress.Change(werte);
  return idNr.toInt();
}

void DeleteAdresse(const TUrWKDaten &daten, const QVariant &idNr)
{
  if (!idNr.isNull())
    TWKCursor(daten, "Adress", {{"IdNr", "=", idNr}}).DeleteAll();
}

// --- cards

bool HatChipSatz(int idNr)
{
  return std::ranges::any_of(EtappenMitTabellen(),
                             [idNr](int etappe) { return TWKCursor(Tabelle::Chip[etappe]).Locate("IdNr", idNr); });
}

namespace {
bool HatErgebnis(const TTable &teiln, int etappe)
{
  return ZeitFeld(teiln, Feld::Ziel[etappe]) != KeineZeit || teiln.Int(Feld::NCKen[etappe]) != ncOK;
}
} // namespace

void CopyChipNummern(int etappe, bool ueberschreiben)
{
  TBatch batch(WKDaten->aktWKVerz);
  TWKCursor teiln("Teiln", {{Feld::ChipNr[etappe], "<>", {}}, {Feld::MldKen[etappe], "=", true}});
  for (; !teiln.Eof(); teiln.Next()) {
    TDefaults chips;
    for (int spaeter = etappe + 1; spaeter <= WKDaten->IstEtappenAnz; ++spaeter)
      if (teiln.Bool(Feld::MldKen[spaeter]) &&
          (teiln.IsNull(Feld::ChipNr[spaeter]) || (ueberschreiben && !HatErgebnis(teiln, spaeter))))
        chips += {Feld::ChipNr[spaeter], teiln.Value(Feld::ChipNr[etappe])};
    teiln.Change(chips);
  }
  batch.Commit();
}

// --- ending an entry

void DeleteAlleTeilnDaten()
{
  for (const auto &[tabelle, feld, besitz] : GetTeilnTabellen(WKDaten->aktWKVerz))
    TWKCursor(tabelle).DeleteAll();
}

static void DeletePersonendaten(const TTable &teiln)
{
  const QVariant idNr = teiln.OldValue("IdNr");                                            // the next entry may get it
  if (teiln.OldValue("KatNr") != ReserveKatNr && teiln.OldValue("ClubNr") != VakantClubNr) // else they wait for theirs
    for (const int etappe : EtappenMitTabellen())
      LoeseZeitenDerLinie(idNr.toInt(), etappe);
  DeleteAdresse(*WKDaten, teiln.OldValue("AdressIdNr"));
  for (const auto &[tabelle, feld, besitz] : GetTeilnTabellen(WKDaten->aktWKVerz))
    TWKCursor(tabelle, {{feld, "=", idNr}}).DeleteAll();
}

void DeleteTeilnDaten(TTable &teiln)
{
  DeletePersonendaten(teiln);
  if (teiln.Int("TeamIdNr") > 0)
    LeaveTeam(teiln, teiln.Int("TeamIdNr"));
}

void LeereFuerAnderen(TTable &teiln)
{
  const int team = VarToInt(teiln.OldValue("TeamIdNr")), idNr = teiln.Int("IdNr");
  const bool leitetTeam = !TWKCursor("Team", {{"IdNr", "=", team}, {"LeaderIdNr", "=", idNr}}).IsEmpty();
  SetWerte(teiln, GetLeer(bsPerson | bsLauf | bsKarte | (leitetTeam ? 0 : bsWertung)));
  if (!TWKCursor("Teiln", AndereImTeam(team, idNr)).Locate("EntryIdNr", teiln.Value("EntryIdNr")))
    teiln.Clear("EntryIdNr");
}

void DeleteAuslesung(TTable &teiln, int etappe)
{
  TEtappenTabellen tabellen(etappe);
  TChipSatz auslesung(TChipSatzCfg(etappe), teiln.Int("IdNr"));
  const bool isRead = auslesung.ReadFromDB(tabellen.ChipDB);
  TWKCursor(Tabelle::Chip[etappe], {{"IdNr", "=", teiln.Value("IdNr")}}).DeleteAll();
  if (isRead)
    ClearChipZeiten(teiln, auslesung, tabellen);
}

void DeleteVorgaenger(TTable &teiln)
{
  for (const int etappe : EtappenMitTabellen())
    DeleteAuslesung(teiln, etappe);           // the drawn start holds again,
  SetWerte(teiln, GetLeer(bsLauf | bsKarte)); // but no finish of his
  DeletePersonendaten(teiln);
}

bool CanResetToVakant(const TTable &teiln)
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    if (HatErgebnis(teiln, etappe))
      return false;
  return true;
}

void CheckVakantClub()
{
  if (TWKCursor club("Club"); !club.Locate("ClubNr", VakantClubNr))
    club.Add({{"ClubNr", VakantClubNr}, {"Ort", MLTranslate("Vakant")}});
}

QHash<int, int> ZaehleVakantplaetze()
{
  QHash<int, int> anz;
  for (TWKCursor teiln("Teiln", {{"ClubNr", "=", VakantClubNr}}); !teiln.Eof(); teiln.Next())
    ++anz[teiln.Int("KatNr")];
  return anz;
}

static bool IsLoeschbar(const TTable &vakant)
{
  return CanResetToVakant(vakant) && !HatChipSatz(vakant.Int("IdNr")); // nobody has run on it
}

static bool IsAbweichend(const TTable &kat, int vorhanden)
{
  const int fehlend = std::max(0, kat.Int("Vakant")) - vorhanden;
  if (fehlend >= 0)
    return fehlend > 0;
  TWKCursor vakante("Teiln", {{"KatNr", "=", kat.Value("KatNr")}, {"ClubNr", "=", VakantClubNr}});
  while (!vakante.Eof() && !IsLoeschbar(vakante))
    vakante.Next();
  return !vakante.Eof();
}

TVakantStand PruefeVakantplaetze()
{
  TVakantStand stand;
  const QHash<int, int> anz = ZaehleVakantplaetze();
  for (TWKCursor kat("Kat", {{"KatNr", "<>", ReserveKatNr}}); !kat.Eof(); kat.Next())
    if (kat.IsNull("Vakant"))
      stand.OhneAngabe = true;
    else
      stand.Abweichend = stand.Abweichend || IsAbweichend(kat, anz.value(kat.Int("KatNr")));
  return stand;
}

void PlaneVakant(const QVariant &katNr, int mehr)
{
  if (TWKCursor kat("Kat"); kat.Locate("KatNr", katNr) && !kat.IsNull("Vakant"))
    kat.Change({{"Vakant", std::max(0, kat.Int("Vakant") + mehr)}});
}

static int LoescheVakante(const QVariant &katNr, int anz)
{
  int geloescht = 0;
  for (TWKCursor teiln("Teiln", {{"KatNr", "=", katNr}, {"ClubNr", "=", VakantClubNr}});
       !teiln.Eof() && geloescht < anz; teiln.Next())
    if (IsLoeschbar(teiln)) {
      DeleteTeilnDaten(teiln);
      teiln.Delete();
      ++geloescht;
    }
  return geloescht;
}

TVakantAnz GleicheVakantplaetzeAb(const QVariant &katNr)
{
  TVakantAnz anz;
  TBatch batch(WKDaten->aktWKVerz);
  const QHash<int, int> vorhanden = ZaehleVakantplaetze();
  for (TWKCursor kat("Kat", {{"KatNr", "<>", ReserveKatNr}}); !kat.Eof(); kat.Next()) {
    if (kat.IsNull("Vakant") || (!katNr.isNull() && kat.Value("KatNr") != katNr))
      continue;
    const QVariant nr = kat.Value("KatNr");
    const int fehlend = std::max(0, kat.Int("Vakant")) - vorhanden.value(nr.toInt());
    anz.Geloescht += LoescheVakante(nr, -fehlend);
    if (fehlend > 0)
      CheckVakantClub();
    TDefaults vakant{{"KatNr", nr}, {"MldKatNr", nr}, {"ClubNr", VakantClubNr}, {"Name", MLTranslate("Vakant")}};
    if (!kat.IsNull("Maennlich"))
      vakant += {"Maennlich", kat.Value("Maennlich")};
    for (int i = 0; i < fehlend; ++i)
      TWKCursor("Teiln").Add(vakant);
    anz.Neu += std::max(0, fehlend);
  }
  batch.Commit();
  return anz;
}

bool ResetToVakant(int idNr, const TDefaults &gezeigt)
{
  TBatch batch(WKDaten->aktWKVerz);
  TWKCursor teiln("Teiln");
  if (!teiln.Locate("IdNr", idNr) || !CanResetToVakant(teiln) ||
      !std::ranges::all_of(gezeigt, [&](const auto &wert) { return teiln.Value(wert.first) == wert.second; }))
    return false;
  CheckVakantClub();
  const bool warVakant = IsVakant(teiln);
  const int team = teiln.Int("TeamIdNr");
  const bool bleibtTeam = team > 0 && !TWKCursor("Teiln", AndereImTeam(team, idNr)).IsEmpty();
  TDefaults vakant = GetLeer(bsPerson | bsErgebnis | bsTeam) + RepeatDefaults(MaxEtappen, {{"MldKen#", true}}) +
                     TDefaults{{"ClubNr", VakantClubNr}, {"Name", MLTranslate("Vakant")}};
  if (bleibtTeam)
    vakant += GetLeer(TeiltStartNr(teiln, team) ? bsStart | bsNummer : bsStart);
  teiln.Edit();
  DeleteVorgaenger(teiln);
  if (team > 0)
    LeaveTeam(teiln, team);
  SetWerte(teiln, vakant);
  teiln.Post();
  if (!bleibtTeam && !warVakant)
    PlaneVakant(teiln.Value("KatNr"), 1);
  batch.Commit();
  return true;
}
