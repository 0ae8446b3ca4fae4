/*
 * Takes punches that arrive from the stations or are entered by hand and stores them as times of a
 * runner at a place on his course. A punch first finds its entry in TeilnDB, then its place, and
 * is then stored, changed, deleted or recognised as a repetition in SpPunchDB; where the stage
 * takes its official times from punches, the start or finish of the entry follows. The helpers
 * work on the current records of both tables, so the order of lookups matters. Writing runs in
 * batches, and an error leaves before the commit.
 */
#include "speaker/StempelAblage.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "platform/tables/Folder.h"
#include "scoring/ChipSatz.h"
#include "scoring/EtappenTabellen.h"
#include "scoring/VoidedLegs.h"

static constexpr int GleicherBesuch = 1000, GleicherStempel = 100; // times that lie closer together

static bool IsOffiziell(int opTyp, const TOffizielleZeiten &offiziell)
{
  return opTyp == opFinish ? offiziell.Ziel : opTyp == opStart && offiziell.Start;
}

TOffizielleZeiten OffizielleFunkzeiten(int etappe)
{
  const TChipOptions &options = WKDaten->EtappeChipOptions[etappe];
  return {options.PunchStartzeit && options.StartpostenTyp == 1, options.PunchZielzeit && options.ZielpostenTyp == 1};
}

TStempelAblage::TStempelAblage(int etappe)
    : FEtappe(etappe)
{
  const std::pair<TTable &, QString> tables[] = {
      {TeilnDB, "Teiln"}, {SpKatDB, Tabelle::SpKat[etappe]}, {SpPunchDB, Tabelle::SpPunch[etappe]}};
  for (const auto &[table, name] : tables) {
    table.SetTableName(name);
    WKDaten->LinkDB(table);
    OpenDBTable(table);
  }
  // OrdneNeu walks from the first control punch of a runner until the runner or the type changes,
  // and relies on this order.
  SpPunchDB.SetIndexName("TeilnIdNr");
}

// The key of a punch is not unique in its table, so a punch is looked up and stored in one batch.
template <class TSchritt> auto TStempelAblage::InBatch(const TSchritt &schritt)
{
  const TThrowDBErrors throwing;
  TBatch batch(SpPunchDB.Folder());
  for (TTable *table : {&TeilnDB, &SpKatDB, &SpPunchDB})
    OpenDBTable(*table);
  try {
    // The step has to return a value, even if nobody uses it. Leaving it early still commits what
    // was written so far; only an exception skips the commit.
    const auto result = schritt();
    batch.Commit();
    return result;
  } catch (...) {
    TeilnDB.Cancel();
    SpPunchDB.Cancel();
    throw;
  }
}

// --- finding

// Also by his second card; some emit runners have another one in a free field.
bool TStempelAblage::LocateChip(int chipNr)
{
  // A hit in the ChipNrBck field counts only if the entry has a ChipNr too. On success TeilnDB
  // stands on the runner, where SetTeiln, ZeitOf and Einordnen then read.
  const QString chip = Feld::ChipNr[FEtappe];
  return chipNr > 0 && ((TeilnDB.Locate(Feld::ChipNrBck[FEtappe], chipNr) && !TeilnDB.IsNull(chip)) ||
                        TeilnDB.Locate(chip, chipNr) || (WKDaten->ChipSystem == 0 && TeilnDB.Locate("Num2", chipNr)));
}

int TStempelAblage::ZeitOf(const TEtappeName &feld) const
{
  return ZeitFeld(TeilnDB, feld[FEtappe]);
}

void TStempelAblage::SetTeiln(TAblage &stempel)
{
  const QString chip = Feld::ChipNr[FEtappe];
  stempel.TeilnIdNr = TeilnDB.Int("IdNr");
  // The punch takes on the card number of the entry, so one made with a second card is stored
  // under the first; -1 means the entry has none.
  stempel.ChipNr = TeilnDB.IsNull(chip) ? -1 : TeilnDB.Int(chip);
}

bool TStempelAblage::Locate(const TAblage &stempel)
{
  return SpPunchDB.Locate("TeilnIdNr;opTyp;CodeNr;PNr",
                          QVariantList{stempel.TeilnIdNr, stempel.opTyp, stempel.CodeNr, stempel.PNr});
}

int TStempelAblage::GespeicherteZeit(const TAblage &stempel)
{
  // A copy of the official finish counts as no time here, so that a real punch can still replace
  // it. A time found leaves SpPunchDB on its record, which callers use.
  return Locate(stempel) && !IsKopie() ? ZeitFeld(SpPunchDB, "WKZeit") : KeineZeit;
}

bool TStempelAblage::IsKopie() const
{
  return SpPunchDB.Int("ChipNr") == FunkKopie;
}

// The place on the course: a control may be visited several times.
void TStempelAblage::Einordnen(TAblage &stempel)
{
  if (stempel.opTyp != opControl) {
    stempel.PNr = stempel.opTyp == opFinish ? FunkZiel : 0;
    return;
  }
  const QList<TFunkposten> posten = GetFunkposten(TeilnDB.Int("KatNr"), SpKatDB);
  const QList<int> positionen = GetPositionen(stempel.CodeNr, posten);
  stempel.PNr = FindPNr(stempel, positionen);
  SchiebeSpaetere(stempel, positionen);
  if (posten.isEmpty())
    stempel.Meldung = "Keine Funkposten definiert fuer diese Kategorie";
  else if (positionen.isEmpty())
    stempel.Meldung = "Die Codenr. ist nicht als Funkposten definiert.";
}

// The first visit without a time or with about the same, else the last one. Without a time: the last that has one.
int TStempelAblage::FindPNr(TAblage stempel, const QList<int> &positionen)
{
  // Say a code stands at places 3 and 7, and place 3 holds 50000. A punch at 50400 is the same
  // visit and gets 3, one at 90000 gets 7 while that is free. If both are taken by other visits,
  // it is 7 again. With no place for the code the result is 0.
  const bool hasZeit = stempel.WKZeit < ZeitMarken;
  int letzte = 0;
  for (const int pNr : positionen) {
    stempel.PNr = pNr;
    const int zeit = GespeicherteZeit(stempel);
    if (hasZeit && (zeit >= ZeitMarken || qAbs(zeit - stempel.WKZeit) < GleicherBesuch))
      return pNr;
    if (hasZeit || zeit < ZeitMarken)
      letzte = pNr;
  }
  return letzte;
}

void TStempelAblage::SetPNr(int pNr)
{
  SpPunchDB.Edit();
  SpPunchDB.Set("PNr", pNr);
  SpPunchDB.Post();
}

// Who was moved to another class has times at the places of his old course.
void TStempelAblage::OrdneNeu()
{
  const QList<TFunkposten> posten = GetFunkposten(TeilnDB.Int("KatNr"), SpKatDB);
  const int teilnIdNr = TeilnDB.Int("IdNr");
  // Collected first and moved afterwards, since moving changes the very records the loop walks
  // through.
  QList<TAblage> falsche;
  if (SpPunchDB.Locate("TeilnIdNr;opTyp", QVariantList{teilnIdNr, int(opControl)}))
    for (; !SpPunchDB.Eof() && SpPunchDB.Int("TeilnIdNr") == teilnIdNr && SpPunchDB.Int("opTyp") == opControl;
         SpPunchDB.Next()) {
      const TAblage stempel{.TeilnIdNr = teilnIdNr,
                            .IdNr = SpPunchDB.Int("IdNr"),
                            .CodeNr = SpPunchDB.Int("CodeNr"),
                            .PNr = SpPunchDB.Int("PNr"),
                            .WKZeit = ZeitFeld(SpPunchDB, "WKZeit")};
      const QList<int> positionen = GetPositionen(stempel.CodeNr, posten);
      if (stempel.PNr > 0 && stempel.WKZeit < ZeitMarken && !positionen.isEmpty() && !positionen.contains(stempel.PNr))
        falsche += stempel;
    }
  for (TAblage &stempel : falsche) {
    Einordnen(stempel);
    // Two punches must not share a key: a place that has a time is left alone, and an empty record
    // there is deleted.
    if (GespeicherteZeit(stempel) < ZeitMarken)
      continue;
    if (Locate(stempel)) // without a time
      SpPunchDB.Delete();
    if (SpPunchDB.Locate("IdNr", stempel.IdNr))
      SetPNr(stempel.PNr);
  }
}

// An earlier visit may arrive after a later one, which then moves on to the free place.
void TStempelAblage::SchiebeSpaetere(TAblage &stempel, const QList<int> &positionen)
{
  if (stempel.WKZeit >= ZeitMarken || GespeicherteZeit(stempel) < ZeitMarken)
    return;
  // With places 3 and 7 and 90000 stored at 3, a punch at 50000 is first given 7. The stored time
  // is later, so it moves to 7, and the new punch gets 3. The loop stops at the first visit that
  // is earlier or has no time.
  for (qsizetype i = positionen.indexOf(stempel.PNr); i > 0; --i) {
    // leer is looked up under the free place before PNr steps back; an empty record there swaps
    // places with the visit that moves.
    const int leer = Locate(stempel) ? SpPunchDB.Int("IdNr") : 0, frei = std::exchange(stempel.PNr, positionen[i - 1]);
    if (const int zeit = GespeicherteZeit(stempel); zeit >= ZeitMarken || zeit < stempel.WKZeit) {
      stempel.PNr = frei;
      return;
    }
    // SpPunchDB stands on the later visit, where GespeicherteZeit found it.
    SetPNr(frei);
    if (leer > 0 && SpPunchDB.Locate("IdNr", leer))
      SetPNr(stempel.PNr);
  }
}

// A control that a runner punches twice, or a punch that is sent again.
bool TStempelAblage::IsWiederholt(const TAblage &stempel)
{
  // If 50000 is stored for a control, 50060 is a repetition and the old time stays, while 50400
  // belongs to the same visit but replaces it. A start or finish must match exactly. A punch
  // without a time is a repetition when there is no time to clear.
  const int zeit = GespeicherteZeit(stempel);
  if (stempel.WKZeit >= ZeitMarken)
    return zeit >= ZeitMarken;
  return zeit == stempel.WKZeit || (stempel.PNr > 0 && stempel.opTyp == opControl && zeit < ZeitMarken &&
                                    qAbs(zeit - stempel.WKZeit) < GleicherStempel);
}

// --- official times

// Why a punch that came by itself must not give the official time.
MLText TStempelAblage::PruefeOffiziell(const TAblage &stempel, int zeit) const
{
  const bool isZiel = stempel.opTyp == opFinish;
  const int start = isZiel ? ZeitOf(Feld::Start) : zeit, ziel = isZiel ? zeit : ZeitOf(Feld::Ziel);
  if (start < ZeitMarken && ziel <= start)
    return "Zielzeit frueher als Startzeit";
  const int alt = ZeitOf(Feld::Ziel);
  if (isZiel && WKDaten->ChipSystem == 0 && zeit < ZeitMarken && alt < ZeitMarken && alt != zeit)
    return "Der Wettkaempfer hat bereits eine Zielzeit. Diese wird nicht ueberschrieben.";
  return {};
}

static const TEtappeName &OffiziellesFeld(const TAblage &stempel)
{
  return stempel.opTyp == opFinish ? Feld::Ziel : Feld::Start;
}

bool TStempelAblage::HatOffizielle(const TAblage &stempel) const
{
  return ZeitOf(OffiziellesFeld(stempel)) < ZeitMarken;
}

void TStempelAblage::SetOffiziell(TAblage &stempel, int zeit)
{
  const TEtappeName &feld = OffiziellesFeld(stempel);
  const int alt = ZeitOf(feld);
  if (alt == zeit)
    return;
  // From here AltZeit is the former official time, no longer that of the punch which Store left
  // there.
  stempel.AltZeit = alt;
  TEtappenTabellen tabellen(FEtappe);
  TChipSatz satz{TChipSatzCfg(FEtappe)};
  TVoidedLegsList voidedLegs;
  voidedLegs.ReadfromDB(FEtappe);
  TeilnDB.Edit();
  TeilnDB.Set(feld[FEtappe], zeit);
  TZRWKDaten::CalcLaufZeit(TeilnDB, tabellen, satz, voidedLegs);
  TeilnDB.Post();
}

// --- storing

void TStempelAblage::Store(TAblage &stempel, bool bleibtHier)
{
  const bool isDa = Locate(stempel);
  stempel.Folge = isDa ? TAblage::Geaendert : TAblage::Neu;
  if (isDa) {
    stempel.AltZeit = ZeitFeld(SpPunchDB, "WKZeit");
    stempel.WarGesendet = SpPunchDB.Bool("TransOK");
    SpPunchDB.Edit();
  } else {
    SpPunchDB.Append();
    WKDaten->InitSpPunchRec(SpPunchDB);
    SpPunchDB.Set("TeilnIdNr", stempel.TeilnIdNr);
    SpPunchDB.Set("opTyp", stempel.opTyp);
    SpPunchDB.Set("CodeNr", stempel.CodeNr);
    SpPunchDB.Set("PNr", stempel.PNr);
  }
  // A changed time loses its sent mark, unless the punch is to stay here and both conditions hold,
  // so it is sent again.
  SpPunchDB.Set("TransOK", bleibtHier && stempel.IsFuerEmpfaenger());
  SpPunchDB.Set("WKZeit", stempel.WKZeit);
  SpPunchDB.Set("ChipNr", stempel.ChipNr);
  SpPunchDB.Post();
  stempel.IdNr = SpPunchDB.Int("IdNr");
}

bool TStempelAblage::Delete(TAblage &stempel)
{
  // Punches of a control that is not on the course have the place 0 and are not deleted.
  if ((stempel.opTyp == opControl && stempel.PNr == 0) || !Locate(stempel))
    return false;
  stempel.AltZeit = ZeitFeld(SpPunchDB, "WKZeit");
  stempel.IdNr = SpPunchDB.Int("IdNr");
  stempel.Folge = TAblage::Geloescht;
  SpPunchDB.Delete();
  return true;
}

QList<TAblage> TStempelAblage::Empfangen(const QList<TOnlineStempelRec> &stempel, const TOffizielleZeiten &offiziell,
                                         bool bleibenHier)
{
  return InBatch([&] {
    WKDaten->ReadWKCfg(); // another computer may have changed the zero time
    QList<TAblage> ablagen;
    for (const TOnlineStempelRec &rec : stempel)
      ablagen += Ablegen(rec, offiziell, bleibenHier);
    return ablagen;
  });
}

TAblage TStempelAblage::Ablegen(const TOnlineStempelRec &rec, const TOffizielleZeiten &offiziell, bool bleibtHier)
{
  TAblage stempel{.opTyp = rec.opTyp, .CodeNr = rec.CodeNr, .ChipNr = rec.ChipNr};
  if (rec.CodeZeit >= ZeitOhneWert)
    return stempel;
  if (!LocateChip(rec.ChipNr)) {
    stempel.Meldung = "Chip nicht gefunden";
    return stempel;
  }
  const TChipSatz uhr{TChipSatzCfg(FEtappe)};
  SetTeiln(stempel);
  stempel.WKZeit = uhr.GetWKZeitsc6(rec.CodeTag, rec.CodeZeit);
  if (stempel.opTyp == opControl && ZeitOf(Feld::Start) < ZeitMarken && stempel.WKZeit < ZeitOf(Feld::Start))
    stempel.WKZeit += ZeitTag; // after midnight

  const bool isOffiziell = IsOffiziell(stempel.opTyp, offiziell);
  // The punch keeps its full time; the official one is rounded to the format of the event.
  const int zeit = uhr.GetWKZeitsc6(rec.CodeTag, TWKZeit(rec.CodeZeit, uhr.CalcZeitFormat).RoundValue(rec.CodeZeit));
  if (isOffiziell)
    stempel.Meldung = PruefeOffiziell(stempel, zeit);
  // A message so far means that nothing is stored. Those that Einordnen sets later do not stop it:
  // the punch of an undefined control is kept with place 0.
  if (!stempel.Meldung.isEmpty())
    return stempel;
  // Has to come before Einordnen, or times from the old course would stand in the wrong places
  // when a free one is sought.
  OrdneNeu();
  Einordnen(stempel);
  bool istBekannt = false;
  if (IsWiederholt(stempel)) {
    stempel.Folge = TAblage::Unveraendert;
    istBekannt = Locate(stempel);
    stempel.WarGesendet = istBekannt && SpPunchDB.Bool("TransOK");
  } else
    Store(stempel, bleibtHier);
  // A punch that is known already still sets the official time if the entry has none.
  if (isOffiziell && !(istBekannt && HatOffizielle(stempel))) // sent again, it undoes no correction
    SetOffiziell(stempel, zeit);
  return stempel;
}

TAblage TStempelAblage::Eintragen(int teilnIdNr, int codeNr, int zeit, const TOffizielleZeiten &offiziell)
{
  // The zero time is taken before ReadWKCfg may change it. Entered as 0:30 with a zero time of
  // 10:00, which is now 9:00, the time becomes 1:30, still 10:30 by the clock.
  const int nullzeit = WKDaten->EtappeNullZeit[FEtappe];
  return InBatch([&] {
    WKDaten->ReadWKCfg();
    const int wkZeit = zeit < ZeitMarken ? zeit + nullzeit - WKDaten->EtappeNullZeit[FEtappe] : zeit;
    TAblage stempel{.CodeNr = codeNr,
                    .WKZeit = TWKZeit(wkZeit, TChipSatzCfg(FEtappe).CalcZeitFormat).RoundValue(wkZeit)};
    if (!TeilnDB.Locate("IdNr", teilnIdNr)) {
      stempel.Meldung = "Startnummer unbekannt";
      return stempel;
    }
    SetTeiln(stempel);
    stempel.opTyp = GetOpTypOfCode(codeNr, FEtappe, SpKatDB);
    OrdneNeu();
    Einordnen(stempel);
    // An existing finish is no obstacle here, unlike in PruefeOffiziell: a time entered by hand
    // may replace it.
    if (stempel.opTyp == opFinish && IsOffiziell(opFinish, offiziell) && stempel.WKZeit < ZeitMarken &&
        ZeitOf(Feld::Start) < ZeitMarken && stempel.WKZeit <= ZeitOf(Feld::Start))
      stempel.Meldung = "Zielzeit frueher als Startzeit";
    // Here the messages of Einordnen count too, so a control code that is no radio control of the
    // class stores nothing.
    if (!stempel.Meldung.isEmpty())
      return stempel;
    // A start, a finish and their like have one time, whichever station it came from.
    if (stempel.opTyp != opControl &&
        SpPunchDB.Locate("TeilnIdNr;opTyp", QVariantList{stempel.TeilnIdNr, stempel.opTyp})) {
      // With the code and place of the stored record, Store finds and changes it instead of adding
      // a second.
      stempel.CodeNr = SpPunchDB.Int("CodeNr");
      stempel.PNr = SpPunchDB.Int("PNr");
    }
    if (stempel.WKZeit < ZeitMarken)
      Store(stempel);
    else if (!Delete(stempel)) {
      stempel.Folge = TAblage::NichtsDa;
      stempel.Meldung = "Kein Funkstempel mehr zu loeschen";
      return stempel;
    }
    // After a deletion WKZeit is no time, which clears the official one as well.
    if (IsOffiziell(stempel.opTyp, offiziell))
      SetOffiziell(stempel, stempel.WKZeit);
    return stempel;
  });
}

TAblage TStempelAblage::Ergaenzen(int teilnIdNr, int opTyp, const TFunkposten &posten, int zeit, int chipNr,
                                  const TOffizielleZeiten &offiziell)
{
  return InBatch([&] {
    TAblage stempel{
        .TeilnIdNr = teilnIdNr, .opTyp = opTyp, .CodeNr = FunkZiel, .PNr = FunkZiel, .ChipNr = chipNr, .WKZeit = zeit};
    if (opTyp == opFinish && posten.CodeNr != FunkZiel && Locate(stempel)) // the real one takes its place
      SpPunchDB.Delete();
    stempel.CodeNr = posten.CodeNr;
    stempel.PNr = opTyp == opControl ? posten.PNr : opTyp == opFinish ? FunkZiel : 0;
    // Only gaps are filled: a time that is there stays, whatever the new one is, and the official
    // time is not touched either.
    if (GespeicherteZeit(stempel) < ZeitMarken) {
      stempel.Folge = TAblage::Unveraendert;
      return stempel;
    }
    Store(stempel);
    const int gerundet = TWKZeit(zeit, TChipSatzCfg(FEtappe).CalcZeitFormat).RoundValue(zeit);
    if (IsOffiziell(opTyp, offiziell) && TeilnDB.Locate("IdNr", teilnIdNr) && !HatOffizielle(stempel) &&
        PruefeOffiziell(stempel, gerundet).isEmpty())
      SetOffiziell(stempel, gerundet);
    return stempel;
  });
}

void TStempelAblage::SetGesendet(int idNr, int wkZeit)
{
  InBatch([&] {
    // If the time was changed after sending, the confirmation is for the old one and the punch
    // stays unsent.
    if (!SpPunchDB.Locate("IdNr", idNr) || ZeitFeld(SpPunchDB, "WKZeit") != wkZeit)
      return false;
    SpPunchDB.Edit();
    SpPunchDB.Set("TransOK", true);
    SpPunchDB.Post();
    return true;
  });
}

// --- corrections of the speaker

bool TStempelAblage::Loeschen(int teilnIdNr, const TFunkposten &posten)
{
  return InBatch([&] {
    TAblage stempel{.TeilnIdNr = teilnIdNr, .CodeNr = posten.CodeNr, .PNr = posten.PNr};
    return Delete(stempel);
  });
}

bool TStempelAblage::Verschieben(int teilnIdNr, const TFunkposten &von, const TFunkposten &nach)
{
  return InBatch([&] {
    TAblage stempel{.TeilnIdNr = teilnIdNr, .CodeNr = von.CodeNr, .PNr = von.PNr};
    const int zeit = GespeicherteZeit(stempel);
    if (zeit >= ZeitMarken)
      return false;
    stempel.ChipNr = SpPunchDB.Int("ChipNr");
    // The old place keeps its record and is stored before stempel is given the time; a time
    // already at the new place is overwritten.
    Store(stempel);
    stempel.CodeNr = nach.CodeNr;
    stempel.PNr = nach.PNr;
    stempel.WKZeit = zeit;
    Store(stempel);
    return true;
  });
}

void TStempelAblage::KopiereZielzeiten(int ab)
{
  // Moves TeilnDB to the runner of the copy. A copy is outdated when he is gone or his official
  // finish is another time or none.
  const auto isVeraltet = [this] {
    return !TeilnDB.Locate("IdNr", SpPunchDB.Value("TeilnIdNr")) || ZeitOf(Feld::Ziel) != ZeitFeld(SpPunchDB, "WKZeit");
  };
  QList<int> neue, alte;
  {
    const TFilterScope kopien(SpPunchDB, "ChipNr=" + QString::number(FunkKopie));
    for (SpPunchDB.First(); !SpPunchDB.Eof(); SpPunchDB.Next())
      if (isVeraltet())
        alte += SpPunchDB.Int("IdNr");
  }
  for (TeilnDB.First(); !TeilnDB.Eof(); TeilnDB.Next())
    if (const int ziel = ZeitOf(Feld::Ziel); ziel < ZeitMarken && ziel >= ab && TeilnDB.Int("KatNr") != ReserveKatNr)
      if (GetFunkZielzeit(TeilnDB.Int("IdNr"), SpPunchDB, ziel) >= ZeitMarken)
        neue += TeilnDB.Int("IdNr");
  // The search runs without a batch, and none is opened when there is nothing to do. Inside it
  // each number is checked again, since the tables may have changed in between.
  if (neue.isEmpty() && alte.isEmpty())
    return;
  InBatch([&] {
    for (const int idNr : std::as_const(alte))
      if (SpPunchDB.Locate("IdNr", idNr) && IsKopie() && isVeraltet())
        SpPunchDB.Delete();
    for (const int idNr : std::as_const(neue)) {
      if (!TeilnDB.Locate("IdNr", idNr) || ZeitOf(Feld::Ziel) >= ZeitMarken ||
          GetFunkZielzeit(idNr, SpPunchDB, ZeitOf(Feld::Ziel)) < ZeitMarken)
        continue;
      TAblage stempel{.TeilnIdNr = idNr, .opTyp = opFinish, .CodeNr = FunkZiel, .PNr = FunkZiel, .ChipNr = FunkKopie};
      stempel.WKZeit = ZeitOf(Feld::Ziel);
      Store(stempel);
      SpPunchDB.Edit();
      SpPunchDB.Set("TransOK", true); // it goes to no receiver
      SpPunchDB.Post();
    }
    return true;
  });
}
