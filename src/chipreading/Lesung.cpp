#include "chipreading/Lesung.h"

#include "chipreading/Zuordnung.h"
#include "courses/Bahnen.h"
#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/Merkzettel.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/Allgemein.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreAuswertung.h"

#include <set>

namespace {

const MLText SIACNotiz = "*** SIAC mit zu vielen fehlerhaften Stempeln wurde automatisch angepasst";

// --- comparing two readings of a card

// As the card's clock shows it, without the day, which a stored read-out may have lost.
int KartenZeit(const TChipSatz &satz, int zeit)
{
  return satz.IsEmit()    ? satz.GetAbsStempelZeitEmit(zeit)
         : satz.IsChip5() ? satz.GetAbsStempelZeit(zeit)
                          : satz.GetAbsStempelZeitsc6(zeit).Zeit;
}

std::vector<std::pair<int, int>> SortedStempel(const TChipSatz &satz)
{
  std::vector<std::pair<int, int>> sorted;
  TChipSatz valid(satz);
  valid.RemoveInvalidCodes(); // they are not stored
  for (const TTeilnStempel &stempel : std::as_const(valid.Stempel))
    if (!satz.IsEmit() || stempel.CodeNr != EmitLastCode) // each reading adds one
      sorted.emplace_back(stempel.CodeNr, KartenZeit(satz, stempel.CodeZeit));
  std::sort(sorted.begin(), sorted.end());
  return sorted;
}

// A card without any punch does not tell whose it is.
bool IsLeer(const TChipSatz &satz)
{
  return SortedStempel(satz).empty() &&
         (satz.IsEmit() || (satz.StartStempel.CodeZeit >= KeineZeit && satz.ZielStempel.CodeZeit >= KeineZeit));
}

// Has "ganz" all the punches of "teil", and at least one? A start or finish that was set by hand stands for the card's,
// when something else shows that both are one run.
bool HasAllStempel(const TChipSatz &ganz, const TChipSatz &teil)
{
  const auto alle = SortedStempel(ganz), einige = SortedStempel(teil);
  const auto isSame = [&](TStempelRec TChipSatz::*stempel) {
    const int zeit = (teil.*stempel).CodeZeit;
    return zeit < KeineZeit && KartenZeit(teil, zeit) == KartenZeit(ganz, (ganz.*stempel).CodeZeit);
  };
  const bool isOneRun =
      !einige.empty() || (!teil.IsEmit() && (isSame(&TChipSatz::StartStempel) || isSame(&TChipSatz::ZielStempel)));
  const auto has = [&](TStempelRec TChipSatz::*stempel) {
    return (teil.*stempel).CodeZeit >= KeineZeit || isSame(stempel) ||
           (ganz.ManuellZeit.IsValid() && (ganz.*stempel).CodeZeit < KeineZeit);
  };
  return isOneRun && std::includes(alle.begin(), alle.end(), einige.begin(), einige.end()) &&
         (teil.IsEmit() || (has(&TChipSatz::StartStempel) && has(&TChipSatz::ZielStempel)));
}

qsizetype CountPosten(const TChipSatz &satz)
{
  return std::ranges::count_if(satz.Stempel, [&](const TTeilnStempel &stempel) { return satz.IsPosten(stempel); });
}

// A card of SportIdent keeps its finish until another one is punched.
qsizetype CountNachZiel(const TChipSatz &satz)
{
  return std::ranges::count_if(satz.Stempel, [&](const TTeilnStempel &stempel) {
    return stempel.CodeZeit < ZeitMarken && stempel.CodeZeit > satz.ZielStempel.CodeZeit;
  });
}

// By how many seconds the reader's clock was changed since the first reading: the card's own has gone on. On another
// day it may have begun anew.
qint64 UhrVerstellt(const TChipSatz &neu, const TChipSatz &alt)
{
  constexpr int MostSeconds = 60, Laeuft = 17 * ZeitStunde; // later it may stand still
  const auto isSicher = [](const TChipSatz &satz) { return satz.LastPostenStempel.CodeZeit < Laeuft; };
  const bool isLetzteLesung = !neu.Stempel.isEmpty() && neu.Stempel.last().CodeZeit == neu.LastPostenStempel.CodeZeit;
  if (!neu.IsEmit() || !isSicher(neu) || !isSicher(alt) || !isLetzteLesung || alt.ManuellZeit.IsValid() ||
      neu.LeseZeit.Date != alt.LeseZeit.Date)
    return 0;
  const qint64 seither = alt.LeseZeit.DateTime().secsTo(neu.LeseZeit.DateTime());
  const qint64 diff = seither - (neu.LastPostenStempel.CodeZeit - alt.LastPostenStempel.CodeZeit) / 100;
  return qAbs(diff) > MostSeconds ? diff : 0;
}

// --- the way of one card into the event

QString VorWettkampfText(const TChipSatz &satz)
{
  return MLTranslate("Vor diesem Wettkampf gelaufen") + ": " + satz.LetzterStempel(true).toString("dd.MM. HH:mm");
}

// Was no card read before its finish, as where a computer goes by the time of another zone?
bool IsUhrRichtig(TTable &chip)
{
  constexpr int Genau = 10 * ZeitMinute, Zonen = 3 * ZeitStunde;
  bool isRichtig = false;
  const TFilterScope gelesene(chip, "TbNr=1");
  for (chip.First(); !chip.Eof(); chip.Next()) {
    const TMoment gelesen = chip.Moment("ChipLesezeit");
    const int ziel = chip.Int("ChipZiel"), voraus = ziel - gelesen.Time.msecsSinceStartOfDay() / 10;
    const bool isHeute = !chip.IsNull("ChipZielTag") && chip.Int("ChipZielTag") == gelesen.Date.dayOfWeek() % 7;
    if (ziel >= KeineZeit || !isHeute) // a card 5 does not know the day
      continue;
    if (voraus > Genau && voraus < Zonen)
      return false;
    isRichtig = true;
  }
  return isRichtig;
}

// When the run ended, if that was before the event began; else invalid.
QDateTime EndeVorWettkampf(const TChipSatz &satz, TAuswertung &auswertung)
{
  const bool isUhrRichtig =
      satz.LetzterStempel() != satz.LetzterStempel(true) && IsUhrRichtig(auswertung.Tabellen.ChipDB);
  return satz.IsVorWettkampf(isUhrRichtig) ? satz.LetzterStempel(isUhrRichtig) : QDateTime();
}

// When the user lets such a run count, a clock or the date of the event is wrong, and those from then on count, too.
QDateTime ZaehltAb(TAuswertung &auswertung)
{
  constexpr int Schlange = 3600; // who was read first need not be the first who came back
  QDateTime ab = QDate(9999, 1, 1).startOfDay(Qt::UTC);
  TEtappenTabellen &tabellen = auswertung.Tabellen;
  for (const int idNr : GetMitMerk(mkVorWettkampf, tabellen.Etappe)) {
    TChipSatz satz(auswertung.ChipSatz(), idNr);
    if (tabellen.RefTeilnDB.Locate("IdNr", idNr) && tabellen.RefTeilnDB.Int("KatNr") != ReserveKatNr &&
        satz.ReadFromDB(tabellen.ChipDB))
      if (const QDateTime ende = EndeVorWettkampf(satz, auswertung); ende.isValid())
        ab = qMin(ab, ende.addSecs(-Schlange));
  }
  return ab;
}

class TAblauf
{
public:
  explicit TAblauf(int etappe)
      : FEtappe(etappe),
        FZuordnung(etappe),
        FSatz(TChipSatzCfg(etappe))
  {
  }

  // The entry that has this reading; -1: the event does not have it.
  int Finden(const TKarte &karte)
  {
    FSatz = karte.Satz(FEtappe);
    FSatz.CheckSIACStatus(false);
    return Finden();
  }
  int Finden()
  {
    FLaeufer = GetKartenBesitzer(FSatz.ChipNr, FEtappe, FZuordnung.TeilnDB);
    FindBisherige();
    const bool isLeer = IsLeer(FSatz);
    const auto identisch = std::ranges::find_if(
        FBisherige, [&](const TChipSatz &alt) { return isLeer ? IsLeereVon(alt) : HasAllStempel(alt, FSatz); });
    return identisch == FBisherige.end() ? -1 : identisch->IdNr;
  }

  // The run was over before the event began, and nobody has let it count.
  bool IsVorWettkampf(const TChipSatz &satz)
  {
    const QDateTime ende = EndeVorWettkampf(satz, FZuordnung.Auswertung);
    if (ende.isValid() && !FZaehltAb)
      FZaehltAb = ZaehltAb(FZuordnung.Auswertung);
    return ende.isValid() && ende < *FZaehltAb;
  }

  TLesung Run(const TKarte &karte)
  {
    const int identisch = Finden(karte);
    FLesung.Karte = std::make_shared<TKarte>(karte);
    FLesung.ChipNr = FSatz.ChipNr;
    FLesung.LeseZeit = FSatz.LeseZeit.DateTime();
    FIsVorWettkampf = IsVorWettkampf(identisch > 0 ? *FZuordnung.Auslesung(identisch) : FSatz);
    if (identisch > 0) {
      Weiter(identisch);
      if (!karte.IsFromLog)
        PruefeUhr(*std::ranges::find(FBisherige, identisch, &TChipSatz::IdNr));
    } else {
      const int idNr = Ablegen();
      FLesung.IsNeu = true;
      NoteSIAC(idNr);
      Weiter(idNr);
    }
    FZuordnung.Commit();
    return FLesung;
  }

  void HoleVorWettkampf(const QList<int> &reserven)
  {
    for (const int idNr : reserven) {
      const auto satz = FZuordnung.Auslesung(idNr);
      if (!satz || !IsReserve(*satz) || IsVorWettkampf(*satz))
        continue;
      FLesung = {};
      FSatz = *satz;
      Finden();
      Weiter(idNr);
    }
    FZuordnung.Commit();
  }

private:
  // The stored read-outs of this number, those of reserve entries last. A card that was never cleared has the runs of
  // all who had it, so the one with the fewest punches comes first.
  void FindBisherige()
  {
    FBisherige.clear();
    TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[FEtappe]);
    chip.SetIndexName("ChipNr");
    OpenDBTable(chip);
    for (bool more = chip.FindNearest(FSatz.ChipNr); more && !chip.Eof() && chip.Int("ChipNr") == FSatz.ChipNr;
         chip.Next())
      if (chip.Int("TbNr") == 1 && FZuordnung.TeilnDB.Locate("IdNr", chip.Int("IdNr")))
        FBisherige.push_back(WieGelesen(*FZuordnung.Auslesung(chip.Int("IdNr")), FEtappe));
    std::ranges::stable_sort(FBisherige, {},
                             [this](const TChipSatz &alt) { return std::pair(IsReserve(alt), alt.Stempel.size()); });
  }

  int Eindeutig() const { return FLaeufer.size() == 1 ? FLaeufer[0] : -1; }
  bool IsReserve(const TChipSatz &alt) { return IsReserveTeiln(FZuordnung.Teiln(alt.IdNr)); }
  int LaeuferVon(const TChipSatz &alt)
  {
    return IsZusatzChip(FZuordnung.Teiln(alt.IdNr)) ? LaeuferOfZusatzChip(alt.IdNr) : alt.IdNr;
  }

  // A card that comes back empty may be that of the next one who has it: whose number it is now, one of several who is
  // still to come, or somebody who is not entered with it. Else it is read once more, or was tried out before the run
  // that is stored.
  bool IsLeereVon(const TChipSatz &alt)
  {
    if (IsReserve(alt))
      return IsLeer(alt);
    const int seine = LaeuferVon(alt);
    const bool isVorher = FSatz.LeseZeit.DateTime() <= alt.LeseZeit.DateTime();
    if (!FLaeufer.contains(seine))
      return isVorher;
    return FLaeufer.size() == 1 || ((isVorher || IsLeer(alt)) && std::ranges::all_of(FLaeufer, [&](int einer) {
                                      return einer == seine || FZuordnung.Auslesung(einer);
                                    }));
  }

  // The same run with more punches. Who only went back for the finish has no new control; new ones may be those of the
  // next one who ran with the card, when it was not cleared. Who was at the finish has ended his run.
  bool IsFortsetzungVon(const TChipSatz &alt)
  {
    const bool warImZiel = alt.HatZiel() && (alt.IsEmit() || CountNachZiel(FSatz) > CountNachZiel(alt));
    if (warImZiel || (!IsLeer(alt) && !HasAllStempel(FSatz, alt)))
      return false;
    if (!IsLeer(alt) && CountPosten(FSatz) == CountPosten(alt))
      return true;
    const bool isUnbekannt = FLaeufer.isEmpty() && IsReserve(alt) && CountPosten(alt) == 0;
    return isUnbekannt || FLaeufer == QList{LaeuferVon(alt)};
  }

  // Stores a card that the event does not have yet; answers the entry.
  int Ablegen()
  {
    if (FIsVorWettkampf)
      return FZuordnung.NeueReserve(FSatz);
    const auto bisher = std::ranges::find_if(
        FBisherige, [this](const TChipSatz &alt) { return !alt.ManuellZeit.IsValid() && IsFortsetzungVon(alt); });
    int idNr = bisher == FBisherige.end() ? -1 : bisher->IdNr;
    if (idNr < 0 && Eindeutig() > 0 && !FZuordnung.Auslesung(Eindeutig()))
      idNr = Eindeutig();
    if (idNr < 0)
      return FZuordnung.NeueReserve(FSatz);
    FZuordnung.Speichern(FSatz, idNr);
    return idNr;
  }

  void NoteSIAC(int idNr)
  {
    if (!FSatz.SIACMultiFixed)
      return;
    const QString notiz = MLTranslate(SIACNotiz), field = Feld::NCKommentar[FEtappe];
    FLesung.Hinweise += notiz;
    TTable &teiln = FZuordnung.Teiln(idNr);
    if (notiz.startsWith(teiln.Str(field))) { // a comment of the organiser stays
      teiln.Edit();
      teiln.Set(field, notiz);
      teiln.Post();
    }
  }

  // The times stay those of the first reading. When the card has the start, too, the run time is right all the same.
  void PruefeUhr(const TChipSatz &alt)
  {
    if (FZuordnung.Auswertung.ChipSatz().UseStartStempelKat)
      return;
    if (const qint64 sekunden = UhrVerstellt(FSatz, alt); sekunden != 0 && FLesung.Ablage == TLesung::Gefunden)
      FLesung.Fehler +=
          MLTranslate("Beim ersten Einlesen ging die Uhr um %1 s anders: Stimmt sie jetzt, loeschen Sie die "
                      "Chip-Daten in \"Chips auswerten\" und lesen den Chip noch einmal ein")
              .arg(qAbs(sekunden));
  }

  // The card is stored with this entry.
  void Weiter(int idNr)
  {
    const TTable &teiln = FZuordnung.Teiln(idNr);
    if (IsReserveTeiln(teiln))
      AusReserve(idNr);
    else if (!IsZusatzChip(teiln))
      Fertig(idNr);
    else if (const int laeufer = LaeuferOfZusatzChip(idNr); laeufer < 0)
      Abgelegt(idNr);
    else if (FLesung.IsNeu && FZuordnung.Auslesung(laeufer))
      Mischen(idNr, laeufer);
    else
      Fertig(laeufer);
  }

  void AusReserve(int reserve)
  {
    const int laeufer = Eindeutig();
    if (FIsVorWettkampf) {
      FLesung.LaeuferIdNr = laeufer;
      Merke(mkVorWettkampf, FEtappe, reserve, {TMerk()});
      const bool istDa = laeufer > 0 && FZuordnung.Auslesung(laeufer); // with today's run
      return Fragen(reserve, istDa ? TLesung::KeineFrage : TLesung::VorWettkampf, VorWettkampfText(FSatz));
    }
    Merke(mkVorWettkampf, FEtappe, reserve, {}); // else it would say that the user lets the run count
    if (FLaeufer.isEmpty())
      return Fragen(reserve, TLesung::Unbekannt, "Chip nicht gefunden");
    if (laeufer < 0)
      return Fragen(reserve, TLesung::Mehrdeutig, "Chipnummer nicht eindeutig");
    const auto bisher = FZuordnung.Auslesung(laeufer);
    // It has counted until the date was corrected.
    if (bisher && bisher->ChipNr == FSatz.ChipNr && IsVorWettkampf(*bisher)) {
      FZuordnung.Tauschen(reserve, laeufer);
      Merke(mkVorWettkampf, FEtappe, reserve, {TMerk()});
      FLesung.IsNeu = true;
      return Fertig(laeufer);
    }
    const bool hasAuslesung = bisher.has_value();
    const bool wasRead = std::any_of(FBisherige.begin(), FBisherige.end(), [this](const TChipSatz &alt) {
      return !IsReserveTeiln(FZuordnung.Teiln(alt.IdNr));
    });
    if (hasAuslesung && wasRead) {
      FLesung.LaeuferIdNr = laeufer;
      return Fragen(reserve, TLesung::Anders, "Chip wurde schon mit anderen Stempeln gelesen");
    }
    FLesung.IsNeu = true;
    if (hasAuslesung)
      return Mischen(reserve, laeufer);
    FZuordnung.Zuordnen(reserve, laeufer);
    Fertig(laeufer);
  }

  // Its number may be that of somebody else by now. Where older versions have merged it, its own entry has his name.
  int LaeuferOfZusatzChip(int idNr)
  {
    const auto gemischt = TGemischterChip::Lies(FEtappe, idNr);
    if (gemischt && FZuordnung.TeilnDB.Locate("IdNr", gemischt->Laeufer))
      return gemischt->Laeufer;
    if (Eindeutig() > 0)
      return Eindeutig();
    TTable &teiln = FZuordnung.Teiln(idNr);
    const QVariantList values{teiln.Value("Name"), teiln.Value("Vorname"), teiln.Value("StartNr")};
    const TFilterScope laeufer(teiln, "KatNr<>" + QString::number(ReserveKatNr));
    return teiln.Locate("Name;Vorname;StartNr", values) ? teiln.Int("IdNr") : -1;
  }

  void Mischen(int zusatz, int laeufer)
  {
    FLesung.Hinweise += GemischtText(FZuordnung.Mischen(zusatz, laeufer));
    Fertig(laeufer);
  }

  void Fragen(int reserve, TLesung::TFrage frage, const MLText &fehler)
  {
    FLesung.IdNr = reserve;
    FLesung.Ablage = TLesung::Reserve;
    FLesung.Frage = frage;
    FLesung.Fehler += MLTranslate(fehler);
    for (const int laeufer : std::as_const(FLaeufer)) // he may have gone when the question is answered
      FLesung.IsLeihchip |= FZuordnung.Teiln(laeufer).Bool("MietChip");
  }

  void Abgelegt(int idNr)
  {
    FLesung.IdNr = idNr;
    FLesung.Ablage = FLesung.IsNeu ? TLesung::Gespeichert : TLesung::Gefunden;
    if (!FLesung.IsNeu)
      FLesung.Hinweise.prepend(MLTranslate("Gefunden"));
  }

  void Fertig(int laeufer)
  {
    Abgelegt(laeufer);
    BeurteileLaeufer(FLesung, FZuordnung, laeufer);
  }

  const int FEtappe;
  TZuordnung FZuordnung;
  TChipSatz FSatz;     // by the settings that FZuordnung has read
  QList<int> FLaeufer; // who have the card's number
  std::vector<TChipSatz> FBisherige;
  std::optional<QDateTime> FZaehltAb;
  bool FIsVorWettkampf = false;
  TLesung FLesung;
};

struct TMitlaeufer {
  bool SindGelesen = true;
  QStringList Unterwegs;
  QStringList OhneZiel;        // read, but the team would be ranked without their finish
  QStringList NichtAngetreten; // the team has no result with them
};

TMitlaeufer FindMitlaeufer(const TTable &teiln, TEtappenTabellen &tabellen)
{
  TMitlaeufer andere;
  if (teiln.IsNull("TeamIdNr"))
    return andere;
  TTable &members = tabellen.RefTeilnDB;
  const TFilterScope team(members, "TeamIdNr=" + teiln.Str("TeamIdNr"));
  for (members.First(); !members.Eof(); members.Next())
    if (!tabellen.ChipDB.Locate("IdNr", members.Int("IdNr"))) {
      andere.SindGelesen = false;
      if (members.Int(Feld::NCKen[tabellen.Etappe]) == ncNichtAngetreten)
        andere.NichtAngetreten += GetLayoutName(members, 0);
      if (!HatZielOderWertung(members, tabellen.Etappe) && members.Int(Feld::NCKen[tabellen.Etappe]) == ncOK)
        andere.Unterwegs += GetLayoutName(members, 0);
    } else if (members.Int("IdNr") != teiln.Int("IdNr") && members.Int(Feld::NCKen[tabellen.Etappe]) == ncOK &&
               ZeitFeld(members, Feld::Ziel[tabellen.Etappe]) >= KeineZeit)
      andere.OhneZiel += GetLayoutName(members, 0);
  return andere;
}

// What keeps everybody in his class from getting a result. The class table then stands on it.
QStringList FehltDerKategorie(const TTable &teiln, TAuswertung &auswertung)
{
  TEtappenTabellen &tabellen = auswertung.Tabellen;
  const TTable &kat = tabellen.KatDB;
  const QVariant bahnNr = GetTeilnBahnNr(teiln, tabellen.KatDB, tabellen.Etappe);
  if (!kat.Bool("KatDoResult"))
    return {};
  const auto *score = dynamic_cast<TScoreAuswertung *>(&auswertung);
  QStringList fehlt;
  if (bahnNr.isNull())
    fehlt += MLTranslate("Bahn");
  else if (score && std::ranges::none_of(score->Satz.SollPunkte, [](int punkte) { return punkte > 0; }))
    fehlt += MLTranslate("Posten mit Punkten");
  if (score && ZeitFeld(kat, Feld::ZeitLimit[tabellen.Etappe]) >= KeineZeit)
    fehlt += MLTranslate("Zeitlimit");
  if (score && !tabellen.ScoRegelDB.Locate("IdNr", kat.Value(Feld::ScoRegel[tabellen.Etappe])))
    fehlt += MLTranslate("Regel");
  return fehlt;
}

// The controls that he has missed, where each of them counts.
QString FehlendePosten(TChipSatz satz)
{
  satz.InsertFehlendeCodes();
  QStringList codes;
  for (int i = 0; i < satz.FehlendeStempel.size(); ++i)
    codes += satz.FehlCodeNrStr(i);
  return satz.IsFehlstempel ? MLTranslate("Fehlende Posten") + ": " + codes.join(", ") : QString();
}

// Why he has none, though he was at controls that are worth some.
QString WarumOhnePunkte(TScoreAuswertung &auswertung)
{
  const TScoreChipSatz &satz = auswertung.Satz;
  const TWKZeit &zeit = auswertung.ErgZeiten.ErgZeit;
  if (satz.ScoreErgebnis > 0 || !satz.TeamKomplett || zeit.ncKen != ncOK || zeit.Wert >= KeineZeit)
    return {};
  if (satz.ScorePunkte > 0)
    return MLTranslate("Keine Punkte uebrig: %1 min gelaufen, Zeitlimit %2 min")
        .arg(zeit.Wert / ZeitMinute)
        .arg(satz.Zeitlimit / ZeitMinute);
  const auto isAufBahn = [&](const TTeilnStempel &stempel) { return satz.Sollposten.contains(stempel.CodeNr); };
  if (satz.IsTeam() && std::ranges::any_of(satz.Stempel, isAufBahn))
    return MLTranslate("Keine Punkte: kein Posten zaehlt fuer die ganze Mannschaft");
  TTable &posten = auswertung.Tabellen.PosbesDB;
  const bool isAndereBahn = std::ranges::any_of(satz.Stempel, [&](const TTeilnStempel &stempel) {
    return !isAufBahn(stempel) && posten.Locate("CodeNr", stempel.CodeNr) && posten.Int("Score") > 0;
  });
  return isAndereBahn ? MLTranslate("Keine Punkte: seine Posten stehen nicht auf der Bahn") : QString();
}

// Where he was, but nobody gets points: the control was added after the courses had got theirs, or its number was
// mistyped. One that is worth 0 is meant so.
QString PostenOhneBahn(const TChipSatz &satz, TEtappenTabellen &tabellen)
{
  std::set<int> codes;
  for (const TTeilnStempel &stempel : satz.Stempel)
    if (satz.IsPosten(stempel))
      codes.insert(satz.GetOriginalCode(stempel.CodeNr));
  for (const int code : satz.Sollposten)
    codes.erase(code);
  TTable &posten = tabellen.PosbesDB;
  QSet<int> &aufBahnen = tabellen.PostenAufBahnen;
  if (!codes.empty() && aufBahnen.isEmpty())
    aufBahnen = CodesAllerBahnen(tabellen.Etappe);
  QStringList ohneBahn;
  for (const int code : codes)
    if (!aufBahnen.contains(code) && (!posten.Locate("CodeNr", code) || posten.Int("Score") > 0))
      ohneBahn += QString::number(code);
  return ohneBahn.isEmpty() ? QString()
                            : MLTranslate("Posten auf keiner Bahn, zaehlen nicht") + ": " + ohneBahn.join(", ");
}

// Do more of the others say yes (1) than no (-1)? 0 says nothing.
bool SindMehrheit(TTable &andere, const QString &filter, const std::function<int()> &stimme)
{
  constexpr int Genug = 20;
  int mehr = 0;
  const TFilterScope scope(andere, filter);
  for (andere.First(); !andere.Eof() && qAbs(mehr) < Genug; andere.Next())
    mehr += stimme();
  return mehr > 0;
}

// A card that was not cleared keeps the finish when today's was forgotten. If that of most others has another day than
// their controls, too, its station has a wrong date.
bool IsZielVonFrueher(TAuswertung &auswertung)
{
  const TChipSatz &satz = auswertung.ChipSatz();
  TTable &chip = auswertung.Tabellen.ChipDB;
  return satz.IsZielVonAnderemTag() && SindMehrheit(chip, QString("(TbNr=1) and (IdNr<>%1)").arg(satz.IdNr), [&chip] {
           if (chip.Int("ChipZiel") >= KeineZeit || chip.IsNull("ChipStempelTag1"))
             return 0;
           return chip.Int("ChipZielTag") == chip.Int("ChipStempelTag1") ? 1 : -1;
         });
}

// An emit card that was set to zero long before the zero time was not at the start. If most others were, too, the zero
// time is wrong.
bool IsStartVonFrueher(TAuswertung &auswertung, int start)
{
  constexpr int Frueh = -ZeitStunde;
  const TChipSatz &satz = auswertung.ChipSatz();
  TTable &teiln = auswertung.Tabellen.RefTeilnDB;
  return satz.IsEmit() && start < Frueh && SindMehrheit(teiln, QString("IdNr<>%1").arg(satz.IdNr), [&] {
           const int anderer = ZeitFeld(teiln, Feld::Start[auswertung.Tabellen.Etappe]);
           return anderer >= KeineZeit ? 0 : anderer < Frueh ? -1 : 1;
         });
}

// By how many seconds the run has ended behind its reading. A card knows the day of the week only, and when it is tried
// out before a weekly training, it has the run of last week. On a card 5 a start of 9 hours ago could also be still to
// come.
qint64 EndeNachLesung(const TChipSatz &satz, int ziel)
{
  const QDateTime gelesen(satz.LeseZeit.Date, satz.LeseZeit.Time, Qt::UTC),
      ende = qMin(satz.LetzterStempel(), TWKZeit(ziel, SSMMSS, satz.Nullzeit, true).GetDateTime(satz.NzDatum));
  return satz.LeseZeit.Date >= satz.NzDatum && !satz.ManuellZeit.IsValid() && ende.isValid() ? gelesen.secsTo(ende) : 0;
}

// A start that is not punched goes by the watch at the start, a punched finish by its station.
QString UhrenText(qint64 voraus, bool isStartGestempelt)
{
  constexpr int Genau = 2 * 60, LetzteWoche = 15 * 60;
  return voraus > LetzteWoche ? MLTranslate("Spaeter gestempelt als eingelesen: Ist der Lauf von letzter Woche?")
         : voraus > Genau && !isStartGestempelt ? MLTranslate("Geht die Uhr im Ziel vor?")
                                                : QString();
}

QString WarumOhneErgebnis(TAuswertung &auswertung)
{
  auto *score = dynamic_cast<TScoreAuswertung *>(&auswertung);
  return score ? WarumOhnePunkte(*score) : FehlendePosten(auswertung.ChipSatz());
}

void Beurteile(TLesung &lesung, TAuswertung &auswertung, const TTable &teiln)
{
  lesung.IdNr = teiln.Int("IdNr");
  lesung.IsLeihchip = teiln.Bool("MietChip");
  const TStartZiel lauf = auswertung.Lauf(teiln);
  const TChipSatz &satz = auswertung.ChipSatz();
  if (const QDateTime ende = EndeVorWettkampf(satz, auswertung); ende.isValid() && ende < ZaehltAb(auswertung))
    lesung.Fehler += VorWettkampfText(satz);
  const bool isStartVomChip = satz.UseStartStempelKat && !satz.IsStartGetippt();
  if (lauf.Start >= KeineZeit || (isStartVomChip && (satz.AndererBis > 0 || IsStartVonFrueher(auswertung, lauf.Start))))
    lesung.Fehler += MLTranslate("Startzeit fehlt");
  if (lauf.Ziel >= KeineZeit)
    lesung.Fehler += MLTranslate("Zielstempel fehlt");
  else if (IsZielVonFrueher(auswertung))
    lesung.Fehler += MLTranslate("Zielstempel von einem anderen Tag");
  const bool isLaufBekannt = lauf.Start < KeineZeit && lauf.Ziel < KeineZeit;
  if (const auto outside = isLaufBekannt ? satz.Ausserhalb(lauf).count(true) : 0; outside > 0)
    lesung.Fehler += MLTranslate("Stempel vor dem Start oder nach dem Ziel") + ": " + QString::number(outside);
  if (satz.IsVoll())
    lesung.Fehler += MLTranslate("Der Chip war voll: Stempel koennen fehlen");
  const bool isStartGestempelt = satz.UseStartStempelKat && satz.StartStempel.CodeZeit < KeineZeit;
  lesung.Hinweise += UhrenText(EndeNachLesung(satz, lauf.Ziel), isStartGestempelt);
  const auto [sindGelesen, unterwegs, ohneZiel, nichtAngetreten] = FindMitlaeufer(teiln, auswertung.Tabellen);
  if (!ohneZiel.isEmpty())
    lesung.Fehler += MLTranslate("Zielstempel fehlt") + ": " + ohneZiel.join(", ");
  if (!nichtAngetreten.isEmpty())
    lesung.Fehler += MLTranslate("Nicht angetreten") + ": " + nichtAngetreten.join(", ");
  if (WKDaten->IsTeamWK() && teiln.IsNull("TeamIdNr"))
    lesung.Fehler += MLTranslate("ohne Mannschaft");
  lesung.HasErgebnis = sindGelesen;
  if (!unterwegs.isEmpty())
    lesung.Hinweise += MLTranslate("Noch unterwegs") + ": " + unterwegs.join(", ");
  if (const QStringList fehlt = FehltDerKategorie(teiln, auswertung); !fehlt.isEmpty())
    lesung.Fehler += MLTranslate("Der Kategorie fehlt") + ": " + fehlt.join(", ");
  else if (auswertung.Tabellen.KatDB.Bool("KatDoResult")) {
    lesung.OhneErgebnis = WarumOhneErgebnis(auswertung);
    if (WKDaten->IsScoreWK() && lesung.Fehler.isEmpty()) // else they may be of another event
      lesung.Hinweise += PostenOhneBahn(satz, auswertung.Tabellen);
  }
}

} // namespace

QString TLesung::Bemerkung() const
{
  QStringList texte = Fehler + QStringList(OhneErgebnis) + Hinweise;
  texte.removeAll(QString());
  return texte.join("; ");
}

TLesung SpeichereKarte(const TKarte &karte, int etappe)
{
  return TAblauf(etappe).Run(karte);
}

void HoleVorWettkampf(int etappe)
{
  if (const QList<int> reserven = GetMitMerk(mkVorWettkampf, etappe); !reserven.isEmpty())
    TAblauf(etappe).HoleVorWettkampf(reserven);
}

QList<bool> SindVorWettkampf(const QList<TKarte> &karten, int etappe)
{
  QList<bool> vorher;
  if (!karten.isEmpty())
    for (TAblauf ablauf(etappe); const TKarte &karte : karten)
      vorher += ablauf.IsVorWettkampf(karte.Satz(etappe));
  return vorher;
}

int CountNichtImWettkampf(const QList<TKarte> &karten, int etappe)
{
  if (karten.isEmpty())
    return 0;
  TAblauf ablauf(etappe);
  return int(std::ranges::count_if(karten, [&](const TKarte &karte) {
    return ablauf.Finden(karte) <= 0 && !ablauf.IsVorWettkampf(karte.Satz(etappe));
  }));
}

void BeurteileLaeufer(TLesung &lesung, TZuordnung &zuordnung, int idNr)
{
  const TTable &teiln = zuordnung.Teiln(idNr);
  zuordnung.Auswertung.Evaluate(teiln);
  Beurteile(lesung, zuordnung.Auswertung, teiln);
}

std::optional<TLesung> GespeicherteLesung(const TTable &teiln, TAuswertung &auswertung)
{
  if (IsZusatzChip(teiln) || !auswertung.Evaluate(teiln))
    return {};
  TLesung lesung;
  lesung.ChipNr = auswertung.ChipSatz().ChipNr;
  lesung.LeseZeit = auswertung.ChipSatz().LeseZeit.DateTime();
  lesung.IdNr = teiln.Int("IdNr");
  lesung.Ablage = IsReserveTeiln(teiln) ? TLesung::Reserve : TLesung::Gespeichert;
  if (lesung.Ablage == TLesung::Reserve)
    lesung.Fehler += GetGemerkt(mkVorWettkampf, auswertung.Tabellen.Etappe, lesung.IdNr).isEmpty()
                         ? MLTranslate("Chip noch nicht zugeordnet")
                         : VorWettkampfText(auswertung.ChipSatz());
  else
    Beurteile(lesung, auswertung, teiln);
  return lesung;
}

QString GemischtText(const QStringList &genommen)
{
  return genommen.isEmpty() ? MLTranslate("Zweiter Chip, nichts ergaenzt")
                            : MLTranslate("Vom zweiten Chip ergaenzt") + ": " + genommen.join(", ");
}
