#include "finish/Zeitnahme.h"

#include "chipdrivers/OnlineStempel.h"
#include "entries/Meldungen.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Waiting.h"
#include "scoring/ChipSatz.h"
#include "scoring/Korrektur.h"

#include <QSysInfo>

using namespace std::chrono_literals;

namespace {
constexpr auto LongestWaitAtLine = 5s; // the times themselves are taken before
constexpr int FunkZielCode = 999;      // what receivers know as the finish
// Where a record of the emergency log keeps its zero time, in minutes: older versions refuse a log with a new field,
// and have nothing in this one.
const QString NotfallNullzeitFeld = "LNr";

const TEtappeName &ZeitFeldOf(int zTyp)
{
  return zTyp == opStart ? Feld::Start : Feld::Ziel;
}
} // namespace

int ZeitNachNullzeit(int uhrzeit, int nullzeit)
{
  const int zeit = uhrzeit - nullzeit;
  return zeit < -ZeitStunde ? zeit + ZeitTag : zeit;
}

struct TZeitLog::TPerson {
  QVariant StartNr, ChipNr, Stempel, StempelTag, CodeNr;
};

TZeitLog::TZeitLog(int etappe)
    : FEtappe(etappe)
{
  FLog.SetTableName(Tabelle::FinishLog[etappe]);
  FTeiln.SetTableName("Teiln");
  for (TTable *table : {&FLog, &FTeiln}) {
    WKDaten->LinkDB(*table);
    OpenDBTable(*table);
  }
  FTabellen.emplace(etappe);
}

template <class TSchritt> TZeitFolge TZeitLog::InBatch(const TSchritt &schritt)
{
  const TThrowDBErrors throwing;
  const TWaitLimit limit(LongestWaitAtLine);
  FFolge = {};
  TBatch batch(FLog.Folder());
  const int nullzeit = WKDaten->EtappeNullZeit[FEtappe];
  if (!FIsNotfall)
    WKDaten->ReadWKCfg();
  const int jetzt = WKDaten->EtappeNullZeit[FEtappe];
  FNullzeitUm = FIsNotfall ? jetzt - FNotfallNullzeit : nullzeit - jetzt;
  OpenDBTable(FLog);
  if (!FIsNotfall)
    OpenDBTable(FTeiln);
  try {
    schritt();
    batch.Commit();
  } catch (...) {
    FLog.Cancel();
    FTeiln.Cancel();
    throw;
  }
  FAnzNotfall += FIsNotfall && FFolge.IsNeu;
  return FFolge;
}

// --- whose time it is

// The log has hundredths, the runner what the stage counts.
static int Gerundet(int zeit, int etappe)
{
  return TWKZeit(zeit, WKDaten->EtappeChipOptions[etappe].WKCalcZeitFormat).RoundValue(zeit);
}

bool TZeitLog::HatZeit(int zeit, int zTyp, const TTable &teiln) const
{
  return zeit < KeineZeit && Gerundet(zeit, FEtappe) == ZeitFeld(teiln, ZeitFeldOf(zTyp)[FEtappe]);
}

// What is wrong with the record; the entry table then stands on its runner.
int TZeitLog::Pruefe(const TTable &record)
{
  if (!LocateTeiln(record, FTeiln))
    return record.Int("StartNr") > 0 ? zfStartNr : record.Int("ChipNr") > 0 ? zfChip : zfOffen;
  const int zeit = ZeitFeld(record, "Zeit");
  if (zeit >= KeineZeit)
    return zfOffen;
  if (record.Int("ZTyp") == opStart)
    return ZeitFeld(FTeiln, Feld::Ziel[FEtappe]) > Gerundet(zeit, FEtappe) ? zfKeiner : zfStartNachZiel;
  return Gerundet(zeit, FEtappe) > ZeitFeld(FTeiln, Feld::Start[FEtappe]) ? zfKeiner : zfZielVorStart;
}

void TZeitLog::Zuordnen()
{
  const int fehler = Pruefe(FLog);
  FLog.Set("FCode", fehler);
  if (fehler == zfStartNr || fehler == zfChip || !HatPerson(FLog))
    return;
  FLog.Set("StartNr", FTeiln.Value("StartNr"));
  if (const QVariant chipNr = FTeiln.Value(Feld::ChipNr[FEtappe]); !chipNr.isNull())
    FLog.Set("ChipNr", chipNr);
  if (fehler == zfKeiner)
    SetTeilnZeit(FLog.Int("ZTyp"), Gerundet(FLog.Int("Zeit"), FEtappe));
}

// A timed start is kept beside the one typed or drawn before, which holds again without it.
void TZeitLog::SetTeilnZeit(int zTyp, int zeit)
{
  if (FIsNotfall)
    return;
  const QString orgStart = Feld::OrgStart[FEtappe];
  const QVariant vorher = FTeiln.Value(orgStart);
  if (zTyp == opStart && zeit >= KeineZeit)
    zeit = GetOrgStart(FTeiln, FEtappe);
  if (zTyp != opStart && zeit >= KeineZeit)
    zeit = NimmFrueheresZiel(FTeiln, FEtappe);
  else if (zTyp != opStart && zeit != ZeitFeld(FTeiln, Feld::Ziel[FEtappe]))
    BehalteZiel(FTeiln, FEtappe, GestempeltesZiel());
  FTeiln.Edit();
  FTeiln.Set(ZeitFeldOf(zTyp)[FEtappe], zeit);
  TEtappenTabellen tabellen(FEtappe);
  WriteKorrektur(FTeiln, tabellen);
  FTeiln.Set(orgStart, vorher);
  FTeiln.Post();
}

// The card that has brought the finish of the entry; 0 = none.
int TZeitLog::GestempeltesZiel()
{
  TEtappenTabellen tabellen(FEtappe);
  TChipSatz satz(TChipSatzCfg(FEtappe), FTeiln.Int("IdNr"));
  return satz.ReadFromDB(tabellen.ChipDB) && satz.HatZiel() ? satz.ChipNr : 0;
}

void TZeitLog::NimmZeit()
{
  if (!LocateTeiln(FLog, FTeiln))
    return;
  const int zTyp = FLog.Int("ZTyp");
  if (!HatZeit(FLog, FTeiln)) {
    if (zTyp != opStart && !FIsNotfall)
      VergissZiel(FTeiln, FEtappe, Gerundet(ZeitFeld(FLog, "Zeit"), FEtappe));
    return;
  }
  SetTeilnZeit(zTyp, KeineZeit);
  if (const int chipNr = FTeiln.Int(Feld::ChipNr[FEtappe]); chipNr > 0)
    FFolge.Verloren +=
        {FLog.Int("IdNr"), chipNr, zTyp, zTyp == opStart ? KeineZeit : ZeitFeld(FTeiln, Feld::Ziel[FEtappe])};
}

// Whoever has lost his time, or has got a start only now, gets what else the log has for him.
void TZeitLog::PruefeAndere(const QVariant &startNr)
{
  if (startNr.toInt() <= 0)
    return;
  const int changed = FFolge.IdNr;
  const TFilterScope sameNr(FLog, "StartNr=" + startNr.toString());
  for (FLog.First(); !FLog.Eof(); FLog.Next()) {
    if (FLog.Int("IdNr") == changed)
      continue;
    const int fehler = Pruefe(FLog);
    const bool fehlt =
        !FIsNotfall && fehler == zfKeiner && ZeitFeld(FTeiln, ZeitFeldOf(FLog.Int("ZTyp"))[FEtappe]) >= KeineZeit;
    if (fehler == FLog.Int("FCode") && !fehlt)
      continue;
    FLog.Edit();
    FLog.Set("FCode", fehler);
    if (fehlt)
      Zuordnen();
    PostUndMelden();
  }
}

void TZeitLog::PostUndMelden()
{
  FLog.Post();
  if (FLog.Int("FCode") == zfKeiner)
    FFolge.Zugeordnet += FLog.Int("IdNr");
}

// --- what arrives

void TZeitLog::Append(int zTyp)
{
  FLog.Append();
  WKDaten->InitFinishLogRec(FLog);
  FLog.Set("ZTyp", zTyp);
  FLog.Set("FCode", zfOffen);
  if (FIsNotfall)
    FLog.Set(NotfallNullzeitFeld, FNotfallNullzeit / ZeitMinute);
  FFolge.IsNeu = true;
}

// The log has the first card of each runner. His others must not take the time of the next one.
int TZeitLog::EigeneKarte(int chipNr)
{
  const int eigene = LocateTeilnDerLinie(0, chipNr, FEtappe, FTeiln, IsEmitag) ? FTeiln.Int(Feld::ChipNr[FEtappe]) : 0;
  return eigene > 0 ? eigene : chipNr;
}

// The card has punched before its runner broke the beam: the one with this number, else the first that still waits.
bool TZeitLog::LocateStartOhneZeit(int startNr)
{
  if (startNr > 0)
    return FLog.Locate("StartNr;ZTyp", QVariantList{startNr, int(opStart)}) && ZeitFeld(FLog, "Zeit") >= KeineZeit &&
           ZeitFeld(FLog, "ChipStempel") < KeineZeit;
  int found = 0;
  for (FLog.Last(); !FLog.Bof(); FLog.Prior()) {
    if (FLog.Int("ZTyp") != opStart)
      continue;
    if (ZeitFeld(FLog, "Zeit") < KeineZeit)
      break;
    if (FLog.Int("ChipNr") > 0)
      found = FLog.Int("IdNr");
  }
  return found != 0 && FLog.Locate("IdNr", found);
}

// Of the finish times since the last one that has somebody, the earliest. Others may be starting meanwhile.
bool TZeitLog::LocateZeitOhneTeiln()
{
  int found = 0;
  for (FLog.Last(); !FLog.Bof(); FLog.Prior()) {
    if (FLog.Int("ZTyp") == opStart)
      continue;
    if (HatPerson(FLog) || FLog.Int("ChipCnt") & zrVerlassen)
      break;
    if (ZeitFeld(FLog, "Zeit") < KeineZeit)
      found = FLog.Int("IdNr");
  }
  return found != 0 && FLog.Locate("IdNr", found);
}

TZeitFolge TZeitLog::AddZeit(const TNeueZeit &neu)
{
  if (neu.Zeit >= KeineZeit)
    return {};
  return InBatch([&] {
    if (neu.ZTyp == opStart && LocateStartOhneZeit(neu.StartNr))
      FLog.Edit();
    else
      Append(neu.ZTyp);
    FLog.Set("Zeit", neu.Zeit + FNullzeitUm);
    FLog.Set("ChipLesezeit", neu.Aufgezeichnet);
    FLog.Set("ChipCnt", FLog.Int("ChipCnt") | neu.Flags | (neu.StartNr > 0 ? zrMitStartNr : 0));
    if (neu.StartNr > 0)
      FLog.Set("StartNr", neu.StartNr);
    Zuordnen();
    PostUndMelden();
    FFolge.IdNr = FLog.Int("IdNr");
    PruefeAndere(FLog.Value("StartNr"));
  });
}

TZeitFolge TZeitLog::AddStempel(const TBaseOnlineStempel &stempel, int zTyp)
{
  if (stempel.CodeZeit >= ZeitMarken)
    return {};
  return InBatch([&] {
    const bool isWiederholt =
        stempel.ChipNr > 0 && FLog.Locate("ChipNr;ZTyp", QVariantList{EigeneKarte(stempel.ChipNr), zTyp});
    const bool hatZeit = !isWiederholt && zTyp != opStart && LocateZeitOhneTeiln();
    if (isWiederholt || hatZeit)
      FLog.Edit();
    else
      Append(zTyp);
    FLog.Set("ChipStempel", stempel.CodeZeit);
    FLog.Set("ChipStempelTag", stempel.CodeTag);
    FLog.Set("CodeNr", stempel.CodeNr);
    if (!isWiederholt) {
      FLog.Set("ChipNr", stempel.ChipNr > 0 ? QVariant(stempel.ChipNr) : QVariant());
      FLog.Set(hatZeit ? "ChipManzeit" : "ChipLesezeit", QDateTime::currentDateTime());
      if (hatZeit)
        FLog.Set("ChipCnt", (FLog.Int("ChipCnt") | zrMitStempel) & ~zrGesendet);
      Zuordnen();
    }
    PostUndMelden();
    FFolge.IdNr = FLog.Int("IdNr");
    PruefeAndere(FLog.Value("StartNr"));
  });
}

// --- corrections

TZeitLog::TPerson TZeitLog::PersonOf() const
{
  return {FLog.Value("StartNr"), FLog.Value("ChipNr"), FLog.Value("ChipStempel"), FLog.Value("ChipStempelTag"),
          FLog.Value("CodeNr")};
}

void TZeitLog::SetPerson(const TPerson &person)
{
  FLog.Edit();
  FLog.Set("ChipManzeit", QDateTime::currentDateTime());
  FLog.Set("ChipCnt", (FLog.Int("ChipCnt") | zrVonHand) & ~(zrGesendet | zrVerlassen));
  FLog.Set("StartNr", person.StartNr);
  FLog.Set("ChipNr", person.ChipNr);
  FLog.Set("ChipStempel", person.Stempel.isNull() ? KeineZeit : person.Stempel);
  FLog.Set("ChipStempelTag", person.StempelTag);
  FLog.Set("CodeNr", person.CodeNr);
  Zuordnen();
  PostUndMelden();
}

TZeitFolge TZeitLog::Aendern(int idNr, const QVariant &startNr, int zTyp)
{
  return InBatch([&] {
    if (!FLog.Locate("IdNr", idNr))
      return;
    const QVariant vorher = FLog.Value("StartNr");
    NimmZeit();
    FLog.Edit();
    FLog.Set("ZTyp", zTyp);
    TPerson person = PersonOf();
    person.StartNr = startNr.toInt() > 0 ? startNr : QVariant();
    if (startNr.toInt() <= 0 || startNr != vorher)
      person.ChipNr = QVariant();
    SetPerson(person);
    FFolge.IdNr = idNr;
    PruefeAndere(vorher);
    if (startNr != vorher)
      PruefeAndere(startNr);
  });
}

TZeitFolge TZeitLog::Verschieben(int idNr, int nachIdNr)
{
  return InBatch([&] {
    if (!FLog.Locate("IdNr", nachIdNr) || !FLog.Locate("IdNr", idNr))
      return;
    NimmZeit();
    const TPerson person = PersonOf();
    if (ZeitFeld(FLog, "Zeit") < KeineZeit)
      SetPerson({});
    else
      FLog.Delete(); // it was the punch alone
    FLog.Locate("IdNr", nachIdNr);
    SetPerson(person);
    FFolge.IdNr = nachIdNr;
    PruefeAndere(person.StartNr);
  });
}

TZeitFolge TZeitLog::Tauschen(int idNr, int mitIdNr)
{
  return InBatch([&] {
    std::array<TPerson, 2> personen;
    const std::array records{idNr, mitIdNr};
    if (!std::ranges::all_of(records, [&](int nr) { return FLog.Locate("IdNr", nr); }))
      return;
    for (int i = 0; i < 2; ++i) {
      FLog.Locate("IdNr", records[i]);
      personen[i] = PersonOf();
      NimmZeit();
    }
    for (int i = 0; i < 2; ++i) {
      FLog.Locate("IdNr", records[i]);
      SetPerson(personen[1 - i]);
    }
    FFolge.IdNr = mitIdNr;
    for (const TPerson &person : personen)
      PruefeAndere(person.StartNr);
  });
}

TZeitFolge TZeitLog::Loesen(int idNr)
{
  return InBatch([&] {
    if (!FLog.Locate("IdNr", idNr) || !HatPerson(FLog) || ZeitFeld(FLog, "Zeit") >= KeineZeit)
      return;
    const QVariant startNr = FLog.Value("StartNr");
    NimmZeit();
    SetPerson({});
    FFolge.IdNr = idNr;
    PruefeAndere(startNr);
  });
}

bool TZeitLog::Loeschen(int idNr)
{
  bool isGeloescht = false;
  InBatch([&] {
    const bool isFrei = FLog.Locate("IdNr", idNr) &&
                        (ZeitFeld(FLog, "Zeit") >= KeineZeit || (FLog.IsNull("StartNr") && FLog.IsNull("ChipNr")));
    if (isFrei)
      FLog.Delete();
    isGeloescht = isFrei;
  });
  return isGeloescht;
}

void TZeitLog::SetGesendet(const QList<int> &idNrs, bool gesendet)
{
  InBatch([&] {
    for (const int idNr : idNrs)
      if (FLog.Locate("IdNr", idNr)) {
        const int flags = FLog.Int("ChipCnt");
        FLog.Edit();
        FLog.Set("ChipCnt", gesendet ? flags | zrGesendet : flags & ~zrGesendet);
        FLog.Post();
      }
  });
}

TZeitFolge TZeitLog::NimmNachgeholte()
{
  const auto locate = [this] {
    for (FLog.First(); !FLog.Eof(); FLog.Next())
      if (FLog.Int("ChipCnt") & zrNachgeholt)
        return true;
    return false;
  };
  FLog.Refresh();
  if (!locate())
    return {};
  return InBatch([&] {
    while (locate()) {
      FLog.Edit();
      FLog.Set("ChipCnt", FLog.Int("ChipCnt") & ~zrNachgeholt);
      PostUndMelden();
    }
  });
}

// --- the other log

int TZeitLog::ZeitAus(const TTable &anderesLog) const
{
  const int zeit = ZeitFeld(anderesLog, "Zeit"), minute = WKDaten->EtappeNullZeit[FEtappe] / ZeitMinute;
  return zeit >= KeineZeit || anderesLog.IsNull(NotfallNullzeitFeld)
             ? zeit
             : zeit + (anderesLog.Int(NotfallNullzeitFeld) - minute) * ZeitMinute;
}

TZeitFolge TZeitLog::Uebernehmen(const TTable &anderesLog)
{
  const bool istDatiert = !anderesLog.IsNull("ChipLesezeit"), hatZeit = ZeitFeld(anderesLog, "Zeit") < KeineZeit;
  const int zTyp = anderesLog.Int("ZTyp");
  const QStringList gleich = QStringList{"Zeit", "ZTyp", "ChipLesezeit"} +
                             (istDatiert ? QStringList() : QStringList{"StartNr", "ChipNr", "ChipStempel", "CodeNr"});
  return InBatch([&] {
    const int zeit = ZeitAus(anderesLog);
    QVariantList werte;
    for (const QString &field : gleich)
      werte += field == "Zeit" ? zeit : anderesLog.Value(field);
    const int chipNr = anderesLog.Int("ChipNr"), startNr = anderesLog.Int("StartNr");
    const bool istNurStempel = !hatZeit && chipNr > 0 && FLog.Locate("ChipNr;ZTyp", QVariantList{chipNr, zTyp});
    const bool istDa = istNurStempel || FLog.Locate(gleich.join(';'), werte);
    // What was done last holds: here, or there with a time that has waited here.
    const auto zuletzt = [](const TTable &log) { return log.DateTime("ChipManzeit").toMSecsSinceEpoch(); }; // or 0
    if (istNurStempel || (istDa && zuletzt(anderesLog) <= zuletzt(FLog))) {
      FFolge.IdNr = FLog.Int("IdNr");
      return;
    }
    const QVariant vorher = istDa ? FLog.Value("StartNr") : QVariant();
    if (istDa)
      NimmZeit();
    if (istDa || (zTyp == opStart && hatZeit && startNr > 0 && LocateStartOhneZeit(startNr)))
      FLog.Edit();
    else
      Append(zTyp);
    for (const TFieldDef &field : anderesLog.Def().Fields)
      if (field.Name != "IdNr" && field.Name != NotfallNullzeitFeld && FLog.HasField(field.Name))
        FLog.Set(field.Name, anderesLog.Value(field.Name));
    FLog.Set("Zeit", zeit);
    Zuordnen();
    PostUndMelden();
    FFolge.IdNr = FLog.Int("IdNr");
    PruefeAndere(vorher);
    PruefeAndere(FLog.Value("StartNr"));
  });
}

void TZeitLog::StartNotfall()
{
  if (FIsNotfall)
    return;
  TTable notfall;
  WKDaten->CheckNotfallFinishLogDB(FEtappe, notfall);
  OpenDBTable(notfall);
  FNotfallNullzeit = WKDaten->EtappeNullZeit[FEtappe];
  if (!FNotfallNach) {
    notfall.Last();
    const int vorher = notfall.Int("IdNr");
    if (FLog.Active()) // else the event's table is gone, and the times that come matter more
      KopiereWartende(notfall);
    FNotfallNach = vorher;
  }
  FLog.Close();
  FLog.Bind(notfall.Folder(), notfall.TableName());
  FLog.OnFilterRecord = [this](const TTable &log) { return log.Int("IdNr") > *FNotfallNach; };
  FLog.SetFiltered(true);
  OpenDBTable(FLog);
  FIsNotfall = true;
}

// The records behind the last start and the last finish that have a runner and his time.
void TZeitLog::KopiereWartende(TTable &notfall)
{
  QList<int> wartende;
  QSet<int> fertig; // start or finish
  for (FLog.Last(); !FLog.Bof(); FLog.Prior()) {
    const int zTyp = FLog.Int("ZTyp");
    if (HatPerson(FLog) && ZeitFeld(FLog, "Zeit") < KeineZeit)
      fertig += zTyp;
    else if (!fertig.contains(zTyp))
      wartende.prepend(FLog.Int("IdNr"));
  }
  TBatch batch(notfall.Folder());
  for (const int idNr : std::as_const(wartende)) {
    FLog.Locate("IdNr", idNr);
    notfall.Append();
    for (const TFieldDef &field : FLog.Def().Fields)
      if (field.Name != "IdNr")
        notfall.Set(field.Name, FLog.Value(field.Name));
    notfall.Set(NotfallNullzeitFeld, FNotfallNullzeit / ZeitMinute);
    notfall.Post();
  }
  batch.Commit();
}

QList<TZeitFolge> TZeitLog::EndeNotfall()
{
  TTable notfall;
  WKDaten->CheckNotfallFinishLogDB(FEtappe, notfall);
  notfall.SetFilter("IdNr>" + QString::number(FNotfallNach.value_or(0)));
  notfall.SetFiltered(true);
  OpenDBTable(notfall);
  FLog.Close();
  FLog.OnFilterRecord = {};
  FLog.SetFiltered(false);
  FLog.Bind(WKDaten->aktWKVerz, Tabelle::FinishLog[FEtappe]);
  FIsNotfall = false;
  QList<TZeitFolge> folgen;
  try {
    for (notfall.First(); !notfall.Eof(); notfall.Next())
      folgen += Uebernehmen(notfall);
  } catch (...) {
    StartNotfall();
    throw;
  }
  FNotfallNach.reset();
  FAnzNotfall = 0;
  return folgen;
}

// --- sending

static int StempelzeitDerEtappe(int etappe, const QVariant &tag, const QVariant &stempel)
{
  if (stempel.isNull() || stempel.toInt() >= KeineZeit)
    return KeineZeit;
  if (tag.isNull() || tag.toInt() < 0)
    return ZeitNachNullzeit(stempel.toInt(), WKDaten->EtappeNullZeit[etappe]);
  return TChipSatz(TChipSatzCfg(etappe), 0).GetWKZeitsc6(tag.toInt(), stempel.toInt());
}

int TZeitLog::Stempelzeit(const QVariant &tag, const QVariant &stempel) const
{
  return StempelzeitDerEtappe(FEtappe, tag, stempel);
}

// Where the cards count the days, the clock does so too.
int UhrzeitDerEtappe(int etappe, const QDateTime &wann)
{
  const bool hasTage = WKDaten->EtappeChipOptions[etappe].WKDauerSI > 0;
  return StempelzeitDerEtappe(etappe, hasTage ? QVariant(wann.date().dayOfWeek() % 7) : QVariant(),
                              wann.time().msecsSinceStartOfDay() / 10);
}

TOnlineStempelRec TZeitLog::SendeRec(const TZeitFolge::TVerlust &verlust) const
{
  TOnlineStempelRec rec;
  rec.ClientName = QSysInfo::machineHostName();
  rec.opTyp = verlust.ZTyp == opStart ? opStart : opFinish;
  rec.CodeNr = verlust.ZTyp == opStart ? 1 : FunkZielCode;
  rec.ChipNr = verlust.ChipNr;
  rec.CodeTag = 0;
  rec.CodeZeit =
      verlust.Zeit >= KeineZeit ? verlust.Zeit : (verlust.Zeit + WKDaten->EtappeNullZeit[FEtappe] + ZeitTag) % ZeitTag;
  return rec;
}

TOnlineStempelRec TZeitLog::SendeRec(const TTable &record) const
{
  const int chipNr = record.IsNull("ChipNr") ? -1 : record.Int("ChipNr");
  TOnlineStempelRec rec = SendeRec({record.Int("IdNr"), chipNr, record.Int("ZTyp"), ZeitFeld(record, "Zeit")});
  rec.CodeTag = record.Int("ChipStempelTag");
  return rec;
}
