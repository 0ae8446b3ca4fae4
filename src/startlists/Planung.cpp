/*
 * Changes the planned boxes, first starts, intervals and vacant places of classes or courses in
 * their tables. ChangeOne and ChangeAll hold the batch and the cursor; a callback looks at the
 * current record and returns the fields to store, and OfEtappe puts the stage into their names.
 * PackeBoxen first works out its times in memory and then writes them in the same way.
 * Blockversatz and VakantVorgabe only calculate.
 */
#include "startlists/Planung.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "platform/tables/Folder.h"

#include <cmath>

namespace {
TDefaults OfEtappe(TDefaults werte, int etappe)
{
  for (auto &[feld, wert] : werte)
    feld.replace('#', QString::number(etappe));
  return werte;
}

// Runs over the records of all classes or courses; those for which there are values get them.
void ChangeAll(const TPlanArt &art, int etappe, const std::function<TDefaults(TTable &satz)> &werte)
{
  TBatch batch(WKDaten->aktWKVerz);
  for (TWKCursor satz = art.Open(etappe); !satz.Eof(); satz.Next())
    if (const TDefaults neu = OfEtappe(werte(satz), etappe); !neu.isEmpty())
      satz.Change(neu);
  batch.Commit();
}

// The callback gets the record just located, so its choices rest on what is stored now. An unknown
// number throws before anything is changed.
void ChangeOne(const TPlanArt &art, int etappe, int nr, const std::function<TDefaults(TTable &satz)> &werte)
{
  TBatch batch(WKDaten->aktWKVerz);
  TWKCursor satz = art.Open(etappe);
  if (!satz.Locate(art.Nr, nr)) // deleted at another computer
    throw EDatabaseError(MLTranslate(art.IstBahn ? MLText("Bahn unbekannt") : MLText("Kategorie unbekannt")));
  satz.Change(OfEtappe(werte(satz), etappe));
  batch.Commit();
}
} // namespace

void SetzePlan(const TPlanArt &art, int etappe, int nr, const TDefaults &werte, const TDefaults &angebot)
{
  ChangeOne(art, etappe, nr, [&](TTable &satz) {
    TDefaults alle = werte;
    for (const auto &wert : angebot)
      if (satz.IsNull(wert.first))
        alle.prepend(wert);
    return alle;
  });
}

void SetzeInBox(const TPlanArt &art, int etappe, int nr, int box, int start, int startplatz)
{
  const TStartplan plan(art, etappe);
  const TPlanGruppe *gruppe = plan.Find(nr);
  ChangeOne(art, etappe, nr, [&](TTable &satz) {
    // KeineZeit means that no interval is planned yet. The value has to be settled first, because
    // the offset within a time block depends on it.
    const int hat = ZeitFeld(satz, Feld::StartInt[etappe]), interval = hat < KeineZeit ? hat : WKDaten->StlDefStartInt;
    TDefaults werte{{"Startbox#", box},
                    {"StartZ1#", plan.Zeitbloecke ? Blockversatz(start, interval) : start},
                    {"StartInt#", interval}};
    if (art.IstBahn)
      werte += {"Vakant", QVariant()}; // they are entries
    else if (satz.IsNull("Vakant"))
      werte +=
          {"Vakant", gruppe && !gruppe->Vakant.isNull() ? gruppe->Vakant : VakantVorgabe(gruppe ? gruppe->Anz : 0)};
    if (startplatz > 0)
      werte += {"StartPlatz#", startplatz};
    return werte;
  });
}

void EntfernePlan(const TPlanArt &art, int etappe, int nr)
{
  TDefaults leer{{"Startbox#", {}}, {"StartZ1#", KeineZeit}, {"StartInt#", KeineZeit}};
  if (!art.IstBahn)
    leer += {"StartPlatz#", QVariant()};
  SetzePlan(art, etappe, nr, leer);
}

void VerschiebeBox(const TPlanArt &art, int etappe, int von, int nach)
{
  ChangeAll(art, etappe, [&](TTable &satz) -> TDefaults {
    const int box = satz.Int(Feld::Startbox[etappe]);
    // From 2 to 5, box 2 becomes 5 and 3, 4, 5 become 2, 3, 4; from 5 to 2, boxes 2, 3, 4 become
    // 3, 4, 5. Boxes outside that range keep their number and are not written.
    const int neu = box == von ? nach : nach <= box && box < von ? box + 1 : von < box && box <= nach ? box - 1 : box;
    return neu == box ? TDefaults() : TDefaults{{"Startbox#", neu}};
  });
}

namespace {
qint64 Ende(const TPlanGruppe &gruppe)
{
  // The end is exclusive: 10 places from 0 at interval 120 end at 1200, though the last start is
  // 1080. The product is taken in 64 bits, as it can exceed an int.
  return gruppe.StartZ1 + qint64(gruppe.Plaetze()) * gruppe.StartInt;
}

bool TreffenSich(const TPlanGruppe &eine, const TPlanGruppe &andere)
{
  for (qint64 start = eine.StartZ1; start < Ende(eine); start += eine.StartInt)
    if (start >= andere.StartZ1 && start < Ende(andere) && (start - andere.StartZ1) % andere.StartInt == 0)
      return true;
  return false;
}

// In the order of their first starts each goes to the front, behind those of its rhythm and whomever it would meet.
void Packe(QList<TPlanGruppe> &gruppen)
{
  std::ranges::sort(gruppen, {}, [](const TPlanGruppe &gruppe) { return std::pair(gruppe.StartZ1, gruppe.Nr); });
  for (auto gruppe = gruppen.begin(); gruppe != gruppen.end(); ++gruppe) {
    const int interval = gruppe->StartInt;
    gruppe->StartZ1 = gruppe->Versatz();
    // After a move the search begins again at the first group, since the new time may meet one
    // that was passed before. It comes to an end because a move only goes to a later time.
    for (auto vorige = gruppen.begin(); vorige != gruppe;) {
      // With the same offset a group has to wait for the end of the other; with different ones
      // only a start that both would really use is in the way.
      const bool istImWeg =
          vorige->Versatz() == gruppe->Versatz() ? gruppe->StartZ1 < Ende(*vorige) : TreffenSich(*gruppe, *vorige);
      // Rounds up in whole intervals so that the rhythm is kept: from 0 at interval 120, behind an
      // end of 300, (300 + 119) / 120 is 3 and the start 360. The interval must not be 0. A time
      // from KeineZeit on is refused below, and the group stays where it is.
      const qint64 dahinter = gruppe->StartZ1 + (Ende(*vorige) - gruppe->StartZ1 + interval - 1) / interval * interval;
      if (vorige->Box != gruppe->Box || !istImWeg || dahinter >= KeineZeit) {
        ++vorige;
      } else {
        gruppe->StartZ1 = int(dahinter);
        vorige = gruppen.begin();
      }
    }
  }
}
} // namespace

void PackeBoxen(const TPlanArt &art, int etappe)
{
  constexpr int MaxRunden = 10;
  int runde = 0;
  TBatch batch(WKDaten->aktWKVerz);
  QList<TPlanGruppe> gruppen = TStartplan(art, etappe).Gruppen;
  gruppen.removeIf([](const TPlanGruppe &gruppe) { return !gruppe.IstGeplant() || gruppe.IstMassenstart(); });
  QHash<int, int> starts, vorher;
  // Packe sorts by the starts of the round before, so new times can change the order and with it
  // the result. MaxRunden ends the loop if it never settles.
  do { // until another time would change nothing
    vorher = starts;
    Packe(gruppen);
    for (const TPlanGruppe &gruppe : std::as_const(gruppen))
      starts[gruppe.Nr] = gruppe.StartZ1;
  } while (starts != vorher && ++runde < MaxRunden);
  // Groups that were taken out above are not in starts and keep their time.
  ChangeAll(art, etappe, [&](TTable &satz) -> TDefaults {
    const auto neu = starts.constFind(satz.Int(art.Nr));
    return neu == starts.constEnd() || *neu == satz.Int(Feld::StartZ1[etappe]) ? TDefaults()
                                                                               : TDefaults{{"StartZ1#", *neu}};
  });
  batch.Commit();
}

bool HatPlan(const TPlanArt &art, int etappe)
{
  for (TWKCursor satz = art.Open(etappe); !satz.Eof(); satz.Next())
    if (ZeitFeld(satz, Feld::StartZ1[etappe]) < KeineZeit)
      return true;
  return false;
}

bool KopierePlan(const TPlanArt &art, int von, int nach)
{
  bool isVollstaendig = true;
  TWKCursor quelle = art.Open(von);
  ChangeAll(art, nach, [&](TTable &satz) -> TDefaults {
    // A record that the source stage lacks keeps its own plan; the others are still copied.
    if (!quelle.Locate(art.Nr, satz.Value(art.Nr))) {
      isVollstaendig = false;
      return {};
    }
    TDefaults werte{{"StartZ1#", quelle.Value(Feld::StartZ1[von])},
                    {"StartInt#", quelle.Value(Feld::StartInt[von])},
                    {"Startbox#", quelle.Value(Feld::Startbox[von])}};
    if (!art.IstBahn)
      werte += {"StartPlatz#", quelle.Value(Feld::StartPlatz[von])};
    return werte;
  });
  return isVollstaendig;
}

int VakantVorgabe(int anz)
{
  return VakantVorgabe(anz, WKDaten->StlDefVakant, WKDaten->StlDefVakantUnit);
}

int VakantVorgabe(int anz, int vorgabe, int einheit)
{
  constexpr int Anzahl = 1; // the setting is a number, else a percentage
  if (einheit == Anzahl || vorgabe <= 0)
    return std::max(0, vorgabe);
  // 10 percent of 37 is 3.7 and gives 4; 10 percent of 3 would round to 0 and is raised to 1.
  return std::max(1, int(std::nearbyint(anz * vorgabe / 100.0)));
}

// --- time blocks

int Blockversatz(int startZ1, int startInt)
{
  // At interval 60 a start of 36030 becomes 30; a mass start is reduced by the block length
  // instead. KeineZeit comes back as it is, and so does an offset, which lets BrauchtBlockversatz
  // compare before and after.
  const int raster = startInt == 0 ? WKDaten->StlOrgZeitBlockLaenge : startInt;
  return raster > 0 && startZ1 < KeineZeit ? startZ1 % raster : startZ1;
}

bool BrauchtBlockversatz(const TPlanArt &art, int etappe)
{
  for (TWKCursor satz = art.Open(etappe); !satz.Eof(); satz.Next())
    if (const int start = ZeitFeld(satz, Feld::StartZ1[etappe]);
        Blockversatz(start, ZeitFeld(satz, Feld::StartInt[etappe])) != start)
      return true;
  return false;
}

void SetzeBlockversatz(const TPlanArt &art, int etappe)
{
  // Running it again writes nothing, because an offset stays the same.
  ChangeAll(art, etappe, [&](TTable &satz) -> TDefaults {
    const int start = ZeitFeld(satz, Feld::StartZ1[etappe]),
              neu = Blockversatz(start, ZeitFeld(satz, Feld::StartInt[etappe]));
    return neu == start ? TDefaults() : TDefaults{{"StartZ1#", neu}};
  });
}
