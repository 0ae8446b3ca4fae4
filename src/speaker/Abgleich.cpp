/*
 * Finds punches that lie on the cards of a stage but are lacking among its stored radio punches,
 * and adds them. UebernehmeChipStempel picks the cards by the moment they were read, and
 * TChipLeser compares each with the radio controls of the runner's class and with the stations.
 * Everything is collected in memory first and then stored in batches through TStempelAblage.
 * TAbgleichWahl carries the state from one call to the next and is changed only at the very end,
 * so a call that throws leaves the selection as it was.
 */
#include "speaker/Abgleich.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "speaker/StempelAblage.h"

#include <QTimeZone>

namespace {

constexpr int SicherheitSek = 15;         // a card may have been stored a little later than it was read
constexpr qsizetype StempelJeBatch = 500; // so that nobody else waits for long

// A punch of a card that belongs to a radio control.
struct TChipStempel {
  // opTyp is opControl for a control of the course, otherwise the kind of station, which is also
  // its PNr.
  int IdNr, ChipNr, opTyp;
  TFunkposten Posten;
  int Zeit;
};

// Clock readings are compared as if they were UTC, because local time skips or repeats an hour
// when summer time begins or ends. An invalid moment stays invalid, which means "no limit" to the
// caller.
QDateTime Uhr(const TMoment &moment)
{
  return moment.IsValid() ? QDateTime(moment.Date, moment.Time, QTimeZone::utc()) : QDateTime();
}

class TChipLeser
{
public:
  explicit TChipLeser(int etappe)
      : FTabellen(etappe),
        FCfg(etappe)
  {
    TTable spKat = WKDaten->CreateWKTable(Tabelle::SpKat[etappe]);
    spKat.SetIndexName("KatNr");
    // Stations are stored with a KatNr of -1, so everything below 1 goes into list 0.
    for (OpenDBTable(spKat); !spKat.Eof(); spKat.Next())
      FPosten[qMax(0, spKat.Int("KatNr"))] += {spKat.Int("PNr"), spKat.Int("CodeNr")};
  }

  // Counts what is defined for this runner, whether or not his card has a punch there.
  int AnzPosten(const TTable &teiln) const { return int(FPosten.value(0).size() + FPosten.value(KatOf(teiln)).size()); }

  // Appends the punches of one entry's card that belong to a radio control; without a card in the
  // database nothing is added. The controls of the class get two passes: first by position on the
  // course, then by code alone among the punches that are left.
  void Lesen(const TTable &teiln, QList<TChipStempel> &stempel)
  {
    const int etappe = FTabellen.Etappe;
    TChipSatz satz(FCfg, teiln.Int("IdNr"));
    if (!satz.ReadFromDB(FTabellen.ChipDB))
      return;
    satz.CalcSollPosten(teiln, FTabellen);
    satz.SetStartZiel(ZeitFeld(teiln, Feld::Start[etappe]), ZeitFeld(teiln, Feld::Ziel[etappe]));
    satz.CheckCode();
    // Values from ZeitMarken on are marks instead of times, such as KeineZeit, and must not be
    // stored as a punch.
    const auto add = [&](int opTyp, const TFunkposten &posten, int zeit) {
      if (zeit < ZeitMarken)
        stempel += {satz.IdNr, satz.ChipNr, opTyp, posten, zeit};
    };
    // With finish stations 21 and 22, a card whose finish punch has code 22 gives a punch for the
    // second one only.
    for (const TFunkposten &station : FPosten.value(0)) // a station: its place is what it is for
      if (const TStempelRec *punch = SpezialStempel(satz, station.PNr); punch && punch->CodeNr == station.CodeNr)
        add(station.PNr, station, punch->CodeZeit);
    QList<TFunkposten> offene;
    for (const TFunkposten &posten : FPosten.value(KatOf(teiln))) {
      const auto punch = std::ranges::find(satz.Stempel, posten.PNr, &TTeilnStempel::PNr);
      // The code of a reserve control is accepted too, but the punch is then stored under the
      // control that it replaces.
      const bool istRichtig = punch != satz.Stempel.end() &&
                              (punch->CodeNr == posten.CodeNr || satz.IsReservePosten(posten.CodeNr, punch->CodeNr));
      if (istRichtig) {
        add(opControl, posten, punch->CodeZeit);
        // Each punch is used once. If a course visits 31 at two positions and the card has one
        // punch there, only one of the two gets it.
        satz.Stempel.erase(punch);
      } else
        offene += posten;
    }
    // In any order, or on another course since: the first one there that is left.
    for (const TFunkposten &posten : std::as_const(offene))
      if (const auto punch = std::ranges::find(satz.Stempel, posten.CodeNr, &TTeilnStempel::CodeNr);
          punch != satz.Stempel.end()) {
        add(opControl, posten, punch->CodeZeit);
        satz.Stempel.erase(punch);
      }
  }

private:
  // Never 0, because that key of FPosten holds the stations.
  static int KatOf(const TTable &teiln) { return qMax(1, teiln.Int("KatNr")); }

  // The pointer leads into satz and is valid only as long as that is; other kinds give nullptr.
  static const TStempelRec *SpezialStempel(const TChipSatz &satz, int opTyp)
  {
    switch (opTyp) {
    case opStart:
      return &satz.StartStempel;
    case opClear:
      return &satz.ClearStempel;
    case opCheck:
      return &satz.CHeckStempel;
    case opFinish:
      return &satz.ZielStempel;
    default:
      return nullptr;
    }
  }

  TEtappenTabellen FTabellen;
  const TChipSatzCfg FCfg;
  QHash<int, QList<TFunkposten>> FPosten; // by class, 0 = the stations
};

} // namespace

// Works in two phases, reading all selected cards and then storing, so that no batch is open
// during the slow part.
TAbgleich UebernehmeChipStempel(int etappe, TAbgleichWahl &wahl)
{
  const TThrowDBErrors throwing;
  WKDaten->ReadWKCfg(); // another computer may have changed the zero time
  TAbgleich abgleich{.Letzte = wahl.Ab};
  TTable chip = WKDaten->CreateWKTable(Tabelle::Chip[etappe]), teiln = WKDaten->CreateWKTable("Teiln");
  const TOpenDBTables open(chip, teiln);
  // With Ab at 10:00:00, cards from 09:59:45 on are looked at again. An invalid moment stays
  // invalid here and sets no limit.
  const QDateTime von = Uhr(wahl.Ab).addSecs(-SicherheitSek), grenze = Uhr(wahl.Grenze).addSecs(-SicherheitSek);
  // A copy, since wahl must keep its old state if something throws.
  QHash<int, QDateTime> gesehene = wahl.Gesehene;
  TChipLeser leser(etappe);
  QList<TChipStempel> stempel;
  for (; !chip.Eof(); chip.Next()) {
    if (chip.Int("TbNr") != 1 || chip.Int("ChipCnt") <= 0 || chip.Int("ChipNr") <= 0)
      continue;
    // A correction by hand after the read-out makes the card current again.
    const QDateTime gelesen = std::max(Uhr(chip.Moment("ChipLesezeit")), Uhr(chip.Moment("ChipManzeit")));
    const bool istNeu = gesehene.value(chip.Int("IdNr")) != gelesen;
    // If Ab is 10:00:00, a card read at 09:50:00 is passed over when that same moment was noted
    // for its entry, but taken when it was not. Grenze has no such exception.
    if ((grenze.isValid() && !(gelesen >= grenze)) || (von.isValid() && !(gelesen >= von) && !istNeu) ||
        !teiln.Locate("IdNr", chip.Int("IdNr")) || teiln.Int("KatNr") == ReserveKatNr)
      continue;
    // Noted only now: a card whose entry is missing or in the reserve class is taken up by a later
    // call, even if Ab has moved past it by then.
    gesehene[chip.Int("IdNr")] = gelesen;
    ++abgleich.AnzChips;
    abgleich.AnzStempel += leser.AnzPosten(teiln);
    // Letzte starts at wahl.Ab and only moves forward, whatever the order of the cards.
    if (gelesen.isValid() && !(abgleich.Letzte.isValid() && Uhr(abgleich.Letzte) >= gelesen))
      abgleich.Letzte = QDateTime(gelesen.date(), gelesen.time());
    leser.Lesen(teiln, stempel);
  }

  // The collected times count from this zero time.
  const int nullzeit = WKDaten->EtappeNullZeit[etappe];
  TStempelAblage ablage(etappe);
  for (qsizetype i = 0; i < stempel.size();) {
    // 1200 punches make batches of 500, 500 and 200. The zero time is read again in each, as it
    // may be changed between them.
    TBatch batch(WKDaten->aktWKVerz);
    WKDaten->ReadWKCfg();
    // If the zero time went from 10:00 to 09:00 meanwhile, um is one hour, and a punch 30 minutes
    // after the old one is stored as 90 minutes after the new one.
    const int um = nullzeit - WKDaten->EtappeNullZeit[etappe];
    for (const qsizetype end = qMin(stempel.size(), i + StempelJeBatch); i < end; ++i) {
      const TChipStempel &s = stempel[i];
      const TAblage::TFolge folge =
          ablage.Ergaenzen(s.IdNr, s.opTyp, s.Posten, s.Zeit + um, s.ChipNr, OffizielleFunkzeiten(etappe)).Folge;
      abgleich.AnzNeu += folge == TAblage::Neu || folge == TAblage::Geaendert;
    }
    batch.Commit();
  }
  // Reached only when every batch is committed.
  wahl.Gesehene = gesehene;
  wahl.Ab = abgleich.Letzte;
  return abgleich;
}
