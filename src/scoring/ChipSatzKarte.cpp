// Cards and their clocks: reading a card, and placing its punches on the right day or half day.
#include "eventdb/event/TolvaWKDaten.h"
#include "scoring/ChipSatz.h"

namespace {

constexpr int HalberTag = ZeitTag / 2; // the clock of card 5
constexpr int Woche = 7 * ZeitTag;     // that of the later cards
constexpr int LangerWettkampf = 12;    // of so many hours or more

// What a clock shows that begins anew after so long, also for a time before its first beginning.
int Umlauf(int zeit, int dauer)
{
  return (zeit % dauer + dauer) % dauer;
}

bool HasTime(int zeit)
{
  return zeit < KeineZeit;
}

} // namespace

// --- the clocks

int TChipSatz::GetWKZeit(int absZeit) const
{
  if (absZeit > ZeitMarken)
    return absZeit;
  const int nullzeit = Nullzeit % HalberTag;
  return WKZeitSub(absZeit < nullzeit ? absZeit + HalberTag : absZeit, nullzeit);
}

int TChipSatz::GetAbsStempelZeit(int relZeit) const
{
  if (!HasTime(relZeit))
    return relZeit;
  const int zeit = WKZeitAdd(relZeit, Nullzeit % HalberTag) % HalberTag;
  return zeit < 0 ? zeit + HalberTag : zeit;
}

int TChipSatz::CalcWKZeitsc6(int nullzeitTag, int nullzeit, int absTag, int absZeit, int wkDauerSI)
{
  if (!HasTime(absZeit))
    return absZeit;
  absTag %= 7; // read-outs that were stored before may count on behind the Saturday
  int zeit = absZeit + qMax(absTag, 0) * ZeitTag;
  if (nullzeitTag >= 0) {
    zeit -= nullzeit + nullzeitTag * ZeitTag;
    if (zeit < 0 && nullzeitTag != absTag)
      zeit += Woche;
  }
  if (wkDauerSI < LangerWettkampf)
    zeit %= ZeitTag;
  else if (zeit >= Woche - HalberTag && nullzeitTag >= 0) // the evening before a zero time of midnight
    zeit -= Woche;
  return zeit > ZeitMarken ? -1 : zeit;
}

int TChipSatz::NullzeitTag() const
{
  return NzDatum.dayOfWeek() % 7;
}

int TChipSatz::GetWKZeitsc6(int absTag, int absZeit) const
{
  return CalcWKZeitsc6(NullzeitTag(), Nullzeit, absTag, absZeit, ChipOptions.WKDauerSI);
}

TChipSatz::TTagZeit TChipSatz::GetAbsStempelZeitsc6(int relZeit) const
{
  if (!HasTime(relZeit))
    return {-1, relZeit};
  int zeit = relZeit + NullzeitTag() * ZeitTag + Nullzeit;
  if (zeit < 0) // on the Saturday before
    zeit += Woche;
  return {zeit / ZeitTag % 7, zeit % ZeitTag};
}

// An emit card counts from when it was last started. Its last punch was made when it was read, which ties its clock to
// the day. The check punch shows whether the times are still those of the card: then it equals the last punch.

int TChipSatz::EmitLeseZeit() const
{
  return TWKZeit(LeseZeit.Time, SSMMSS, Nullzeit).Wert;
}

int TChipSatz::GetWKZeitEmit(int absZeit) const
{
  const int last = LastPostenStempel.CodeZeit;
  if (absZeit > ZeitMarken || !HasTime(last) || CHeckStempel.CodeZeit != last)
    return absZeit;
  return WKZeitAdd(WKZeitSub(EmitLeseZeit(), last) + EmitTageVorher() * ZeitTag, absZeit);
}

// How many days before its reading the card seems to have been started too early. The time of the clock alone tells
// enough, unless that is long before the zero time: then it was set to zero when it was handed out, or never since the
// run before, or it was read on a later day. Only this asks for the dates, since that of an event may be wrong.
int TChipSatz::EmitTageVorher() const
{
  constexpr int MostDays = 7;
  if (WKZeitSub(EmitLeseZeit(), LastPostenStempel.CodeZeit) >= -ZeitStunde) // a little in a mass start
    return 0;
  const bool isVorNullzeit = LeseZeit.Time.msecsSinceStartOfDay() / 10 < Nullzeit;
  const qint64 tage = NzDatum.daysTo(LeseZeit.Date) - isVorNullzeit;
  return tage >= 0 && tage <= MostDays ? int(tage) : 1;
}

int TChipSatz::GetAbsStempelZeitEmit(int relZeit) const
{
  const int last = LastPostenStempel.CodeZeit;
  if (!HasTime(relZeit) || CHeckStempel.CodeZeit == last)
    return relZeit;
  return WKZeitSub(WKZeitAdd(last, WKZeitSub(relZeit, EmitLeseZeit())), EmitTageVorher() * ZeitTag);
}

TStempelRec TChipSatz::FromKarte(TStempelRec stempel) const
{
  stempel.CodeZeit = IsEmit()    ? GetWKZeitEmit(stempel.CodeZeit)
                     : IsChip5() ? GetWKZeit(stempel.CodeZeit)
                                 : GetWKZeitsc6(stempel.CodeTag, stempel.CodeZeit);
  return stempel;
}

TStempelRec TChipSatz::ToKarte(TStempelRec stempel) const
{
  if (IsEmit())
    stempel.CodeZeit = GetAbsStempelZeitEmit(stempel.CodeZeit);
  else if (IsChip5())
    stempel.CodeZeit = GetAbsStempelZeit(stempel.CodeZeit);
  else {
    const TTagZeit karte = GetAbsStempelZeitsc6(stempel.CodeZeit);
    // A short event does not look at the card's day. It is kept for the case that the event turns out to be a long one.
    if (stempel.CodeTag < 0 || karte.Tag < 0 || ChipOptions.WKDauerSI >= LangerWettkampf)
      stempel.CodeTag = karte.Tag;
    stempel.CodeZeit = karte.Zeit;
  }
  return stempel;
}

void TChipSatz::AddStempel(const TStempelRec &karte)
{
  Stempel += {0, karte.CodeNr, FromKarte(karte).CodeZeit, false, qint8(karte.CodeTag)};
}

void TChipSatz::SpecialsFromKarte()
{
  for (TStempelRec *stempel : {&ClearStempel, &StartStempel, &ZielStempel})
    *stempel = FromKarte(*stempel);
  if (!IsEmit())
    LastPostenStempel = FromKarte(LastPostenStempel);
  CHeckStempel = FromKarte(CHeckStempel); // the last one: see above
}

int TChipSatz::Spanne(const TStempelRec &von, const TStempelRec &bis) const
{
  const auto uhr = [](const TStempelRec &stempel) { return qMax(stempel.CodeTag, 0) * ZeitTag + stempel.CodeZeit; };
  return Umlauf(uhr(bis) - uhr(von), IsChip5() ? HalberTag : Woche);
}

// The card knows the day of the week, a card 5 half a day, and an emit card how long ago it was; its reading tells the
// rest. One station may have a wrong date, so the punch that is nearest to the reading counts.
QDateTime TChipSatz::LetzterStempel(bool isUhrRichtig) const
{
  const bool hasTage = !IsEmit() && !IsChip5(), isDatumVerloren = LeseZeit.Date < NzDatum.addMonths(-1);
  if ((isDatumVerloren && !hasTage) || (IsEmit() && !HasTime(LastPostenStempel.CodeZeit)))
    return {};
  const TMoment gelesen = isDatumVerloren ? TMoment(NzDatum.addDays(1), QTime(12, 0)) : LeseZeit;
  const int zeitzonen = isUhrRichtig ? 10 * ZeitMinute : 3 * ZeitStunde, spiel = hasTage ? HalberTag : zeitzonen;
  const TStempelRec jetzt{0, gelesen.Date.dayOfWeek() % 7, gelesen.Time.msecsSinceStartOfDay() / 10 + spiel};
  int seither = KeineZeit;
  for (const TStempelRec &stempel : KartenStempel() + QList{ToKarte(StartStempel), ToKarte(ZielStempel)}) {
    const bool isNurGelesen = IsEmit() && (stempel.CodeNr == EmitLastCode || stempel.CodeZeit == 0); // or set to zero
    if (HasTime(stempel.CodeZeit) && !isNurGelesen)
      seither =
          qMin(seither, IsEmit() ? LastPostenStempel.CodeZeit - stempel.CodeZeit : Spanne(stempel, jetzt) - spiel);
  }
  return HasTime(seither) ? QDateTime(gelesen.Date, gelesen.Time, Qt::UTC).addMSecs(-10 * qint64(seither))
                          : QDateTime();
}

// Some start early, and stations may go by winter time.
bool TChipSatz::IsVorWettkampf(bool isUhrRichtig) const
{
  constexpr int Vorher = 3600;
  const QDateTime nullzeit = TWKZeit(0, SSMMSS, Nullzeit, true).GetDateTime(NzDatum),
                  letzter = LetzterStempel(isUhrRichtig);
  return nullzeit.isValid() && letzter.isValid() && letzter.addSecs(Vorher) <= nullzeit;
}

// --- reading a card

void TChipSatz::ReadFromSIKarte(const TSIControlCard &karte)
{
  Clear();
  ChipVersion = karte.SCVersion;
  StartNr = karte.StartNr;
  ChipNr = karte.SNrKarte;
  LeseZeit = QDateTime::currentDateTime();
  IdNr = -1;
  CHeckStempel = karte.CHeckStempel;
  StartStempel = karte.StartStempel;
  ZielStempel = karte.ZielStempel;
  if (!IsChip5()) {
    ProdDatum = karte.ProdDatum;
    ClearStempel = karte.ClearStempel;
    LastPostenStempel = karte.LastpostenStempel;
  }
  SpecialsFromKarte();
  const int count = std::clamp(IsChip5() ? karte.PostenZeiger - 1 : karte.PostenZeiger, 0, MaxPosten);
  for (int i = 1; i <= count; ++i)
    AddStempel(karte.Posten[i]);
}

void TChipSatz::ReadFromECard(const TEmitControlCard &karte)
{
  constexpr int lastPosten = 192, endCode = 254;
  Clear();
  ChipVersion = EmitChip;
  StartNr = karte.StartNr;
  ChipNr = karte.ChipNr;
  IdNr = -1;
  LeseZeit = karte.TimeStamp.isValid() ? karte.TimeStamp : QDateTime::currentDateTime();
  if (karte.TimeStamp.isValid() && (karte.emTyp == 2 || karte.emTyp == 3)) { // its clock runs from the zero time
    TWKZeit zeit(karte.TimeStamp.time(), SSMMSS, 0);
    zeit.Wert = WKZeitAdd(zeit.Wert, Nullzeit);
    LeseZeit = QDateTime(karte.TimeStamp.date(), zeit.GetTime());
  }
  ProdDatum = LeseZeit;
  StartStempel = {karte.Posten[1].CodeNr, -1, karte.Posten[1].CodeZeit};

  bool isNextFirst = true; // of the readings behind a run: each of them leaves a 250
  QList<int> lesungen;
  for (int i = 2; i <= lastPosten; ++i) {
    const auto [code, tag, zeit] = karte.Posten[i];
    if (code == 0 || code == endCode)
      break;
    if (code != EmitLastCode) {
      isNextFirst = true;
    } else if (zeit == KeineZeit || zeit <= 0) {
      continue;
    } else {
      if (std::exchange(isNextFirst, false))
        lesungen.clear();
      lesungen += zeit;
    }
    Stempel.Add(0, code, zeit);
  }
  if (!lesungen.isEmpty()) // LeseZeit is that of the last one; but when a card lies about, its clock begins anew
    LastPostenStempel = {EmitLastCode, -1, std::ranges::is_sorted(lesungen) ? lesungen.last() : lesungen.first()};
  CHeckStempel = LastPostenStempel;
  FindEmitZiel();
}

void TChipSatz::CheckSIACStatus(bool allowFull)
{
  constexpr int full = 64, enough = 62;
  const auto isTooLarge = [&] { return SIAC64Only && Stempel.size() > full; };
  SIACMulti = SIACMultiFixed = false;
  SIAC64Only = !allowFull;
  SIACTooLarge64 = isTooLarge();
  if (!IsSIACChip())
    return;

  int longest = 0, longRuns = 0, run = 0;
  for (int i = 0; i < Stempel.size(); ++i) {
    run = i > 0 && Stempel[i].CodeNr == Stempel[i - 1].CodeNr ? run + 1 : 1;
    longest = qMax(longest, run);
    longRuns += run == 3;
  }
  SIACMulti = longest > 2 && longRuns > 3;
  if (!SIACTooLarge64 || !SIACMulti)
    return;
  for (int i = 1; i < Stempel.size() && Stempel.size() > enough;)
    if (Stempel[i].CodeNr == Stempel[i - 1].CodeNr)
      Stempel.removeAt(i);
    else
      ++i;
  SIACMultiFixed = true;
  SIACTooLarge64 = isTooLarge();
}

// The reader itself may be the finish: then its first reading counts, and behind a finish control none.
bool TChipSatz::FindEmitZiel()
{
  bool isFound = false;
  int vorher = 0;
  for (const TTeilnStempel &stempel : std::as_const(Stempel)) {
    const bool isNurGelesen = stempel.CodeNr == EmitLastCode && ChipOptions.IsEmitZielCode(vorher);
    vorher = stempel.CodeNr;
    if (!ChipOptions.IsEmitZielCode(stempel.CodeNr) || isNurGelesen)
      continue;
    ZielStempel.CodeNr = stempel.CodeNr;
    ZielStempel.CodeZeit = stempel.CodeZeit;
    isFound = true;
  }
  return isFound;
}

bool TChipSatz::CheckEmitZielStempel()
{
  return ChipOptions.EmitZielCodesDa() && !ChipOptions.IsEmitZielCode(ZielStempel.CodeNr) && FindEmitZiel();
}

void TChipSatz::CheckEmit99(bool doDelete)
{
  constexpr int atOnce = 300;
  Stempel99.clear();
  if (!IsEmit())
    return;
  for (int i = int(Stempel.size()) - 1; i > 0; --i) {
    const TTeilnStempel before = Stempel[i - 1];
    const int abstand = WKZeitSub(Stempel[i].CodeZeit, before.CodeZeit);
    if (Stempel[i].CodeNr != EmitBestaetigung || abstand < 0 || abstand > atOnce)
      continue;
    Stempel99.Add(0, before.CodeNr, before.CodeZeit);
    if (doDelete)
      Stempel.removeAt(i);
  }
}

// --- start and finish

void TChipSatz::SetStartZiel(int start, int ziel)
{
  const bool isStartPunched = UseStartStempelKat && HasTime(StartStempel.CodeZeit);
  const bool isZielPunched =
      ChipOptions.PunchZielzeit && ChipOptions.ZielpostenTyp == 0 && HasTime(ZielStempel.CodeZeit) && !IsZielOhneUhr();
  StartFaktor = FZielFaktor = 0;
  if (IsEmit()) {
    STart = isStartPunched ? GetWKZeitEmit(StartStempel.CodeZeit) : start;
    Ziel = isZielPunched ? GetWKZeitEmit(ZielStempel.CodeZeit) : AmZielTag(STart, ziel);
  } else if (IsChip5()) {
    if (isStartPunched)
      start = InHalbemTag(start, isZielPunched ? KeineZeit : ziel);
    if (!isZielPunched)
      ziel = AmZielTag(start, ziel);
    STart = start;
    if (HasTime(start)) {
      StartFaktor = qMax(0, start / HalberTag);
      STart -= StartFaktor * HalberTag;
    } else if (HasTime(ziel)) {
      StartFaktor = ziel / HalberTag;
    }
    Ziel = ziel;
    if (HasTime(ziel)) {
      FZielFaktor = ziel / HalberTag;
      Ziel = ziel % HalberTag;
    }
    if (isZielPunched)
      Ziel = ZielStempel.CodeZeit % HalberTag;
  } else {
    STart = start;
    if (isStartPunched)
      STart = StartStempel.CodeZeit = AmTagVon(start, StartStempel.CodeZeit);
    Ziel = AmZielTag(STart, ziel);
    if (isZielPunched)
      Ziel = ZielStempel.CodeZeit = NachMitternacht(ZielStempel.CodeZeit);
  }
  AdjustPunches();
  RoundStartZiel();
}

// In an event under 12 hours only the time of day of the later cards counts, so that a wrong date does no harm. A night
// that begins more than 12 hours after the zero time passes its end: then the start tells the day.

int TChipSatz::AmTagVon(int start, int punch) const
{
  if (ChipOptions.WKDauerSI >= LangerWettkampf || !HasTime(start))
    return punch;
  while (start - punch > HalberTag && (start >= ZeitTag || punch < -HalberTag))
    punch += ZeitTag;
  return punch;
}

int TChipSatz::NachMitternacht(int ziel) const
{
  if (ChipOptions.WKDauerSI >= LangerWettkampf || !HasTime(STart))
    return ziel;
  int later = ziel;
  while (later < STart)
    later += ZeitTag;
  return later - STart < HalberTag ? later : ziel;
}

// A clock time that was typed does not tell its day. In a short event the start does, in a long one the last control.
int TChipSatz::AmZielTag(int start, int ziel) const
{
  if (!HasTime(start) || !HasTime(ziel))
    return ziel;
  const bool isDauerBekannt = WKDaten->ChipSystem != 0; // emit does not ask for it
  if (isDauerBekannt && ChipOptions.WKDauerSI < LangerWettkampf) {
    const int lauf = Umlauf(ziel - start, ZeitTag);
    return lauf < HalberTag ? start + lauf : ziel;
  }
  const int fehlt = start + (isDauerBekannt ? LaufBisLetztenPosten(start) : 0) - ziel;
  return fehlt > HalberTag && fehlt < ZeitTag + HalberTag ? ziel + ZeitTag : ziel;
}

int TChipSatz::LaufBisLetztenPosten(int start) const
{
  int letzter = start;
  for (const TTeilnStempel &stempel : Stempel)
    if (stempel.CodeZeit <= ZeitMarken && (IsChip5() || stempel.CodeZeit > start))
      letzter = IsChip5() ? NachUhr5(letzter, stempel.CodeZeit) : stempel.CodeZeit;
  return letzter - start;
}

// When the clock of card 5 next shows this time. A badly set one may show it a little before.
int TChipSatz::NachUhr5(int vorher, int zeit)
{
  constexpr int longestLeg = 23 * ZeitStunde / 2;
  const int leg = Umlauf(zeit - vorher, HalberTag);
  return vorher + (leg < longestLeg ? leg : leg - HalberTag);
}

// A rest of half a day is lost on card 5. A partner who was there with him tells which half it was.
int TChipSatz::MitPartner(int partner, int zeit) const
{
  if (!IsChip5() || ChipOptions.WKDauerSI < LangerWettkampf)
    return zeit;
  constexpr int Viertel = HalberTag / 2;
  return partner + Umlauf(zeit - partner + Viertel, HalberTag) - Viertel;
}

// The punched start of card 5 lies in that half of the day in which it was drawn, or which leads to a typed finish.
int TChipSatz::InHalbemTag(int start, int getipptesZiel) const
{
  constexpr int knapp = 10 * ZeitMinute; // before the clock of the card begins anew, or behind it
  const int punch = Umlauf(StartStempel.CodeZeit, HalberTag);
  if (!HasTime(start) && HasTime(getipptesZiel)) {
    const int letzter = ChipOptions.WKDauerSI >= LangerWettkampf ? LaufBisLetztenPosten(punch) : 0;
    const int lauf = letzter > 0 ? NachUhr5(letzter, getipptesZiel - punch) : Umlauf(getipptesZiel - punch, HalberTag);
    const int zeit = getipptesZiel - lauf;
    return zeit < -ZeitStunde ? zeit + ZeitTag : zeit;
  }
  const int gezogen = HasTime(start) ? start : 0;
  int zeit = punch + gezogen / HalberTag * HalberTag;
  while (gezogen < 0 && zeit - gezogen > HalberTag / 2) // drawn before the zero time, punched perhaps behind it
    zeit -= HalberTag;
  if (zeit - gezogen > HalberTag - knapp)
    zeit -= HalberTag;
  else if (gezogen - zeit > HalberTag - knapp)
    zeit += HalberTag;
  return HasTime(getipptesZiel) && zeit >= getipptesZiel ? zeit - HalberTag : zeit; // nobody starts after his finish
}

// A full emit card has no room for the punch that ties its clock to the day. Then only its start says when it finished.
bool TChipSatz::IsZielOhneUhr() const
{
  constexpr int full = 49; // behind the start
  const bool isStartPunched = UseStartStempelKat && HasTime(StartStempel.CodeZeit);
  return IsEmit() && !HasTime(LastPostenStempel.CodeZeit) && Stempel.size() >= full && !isStartPunched;
}

void TChipSatz::RoundStartZiel()
{
  const TWKZeit format(KeineZeit, CalcZeitFormat);
  STart = format.RoundValue(STart);
  Ziel = format.RoundValue(Ziel);
}

void TChipSatz::AdjustPunches()
{
  if (IsEmit()) {
    StartStempel.CodeZeit = GetWKZeitEmit(StartStempel.CodeZeit);
    ZielStempel.CodeZeit = GetWKZeitEmit(ZielStempel.CodeZeit);
    for (TTeilnStempel &stempel : Stempel)
      stempel.CodeZeit = GetWKZeitEmit(stempel.CodeZeit);
    CHeckStempel.CodeZeit = GetWKZeitEmit(CHeckStempel.CodeZeit);
    return;
  }
  StartStempel.CodeZeit = adjustCheckPunch(StartStempel.CodeZeit);
  ZielStempel.CodeZeit = adjustPunch(ZielStempel.CodeZeit);
  CHeckStempel.CodeZeit = adjustCheckPunch(CHeckStempel.CodeZeit);
  if (!IsChip5()) {
    ClearStempel.CodeZeit = adjustCheckPunch(ClearStempel.CodeZeit);
    LastPostenStempel.CodeZeit = adjustPunch(LastPostenStempel.CodeZeit);
  }
  for (TTeilnStempel &stempel : Stempel)
    stempel.CodeZeit = adjustPunch(stempel.CodeZeit);
  if (IsChip5() && ChipOptions.WKDauerSI >= LangerWettkampf)
    AdjustLongRun();
}

// A run of 12 hours or more passes the start of the card's clock again and again: each punch comes after the one before
// it.
void TChipSatz::AdjustLongRun()
{
  int before = StartStempel.CodeZeit;
  if (!HasTime(before) && HasTime(STart)) // typed or drawn
    before = StartFaktor * HalberTag + STart;
  for (TTeilnStempel &stempel : Stempel)
    if (stempel.CodeZeit <= ZeitMarken) {
      if (HasTime(before))
        stempel.CodeZeit = NachUhr5(before, stempel.CodeZeit);
      before = stempel.CodeZeit;
    }
  if (HasTime(before) && ZielStempel.CodeZeit < before)
    ZielStempel.CodeZeit = NachUhr5(before, ZielStempel.CodeZeit);
}

int TChipSatz::adjustPunch(int codeZeit) const
{
  if (!HasTime(codeZeit) || !HasTime(STart) || IsEmit())
    return codeZeit;
  if (!IsChip5()) {
    const int later = codeZeit < STart ? codeZeit + ZeitTag : codeZeit;
    return later <= Ziel ? later : codeZeit;
  }
  const int zeit = BehindStart(codeZeit);
  const qint64 zielFaktor = Ziel < STart ? StartFaktor + 1 : StartFaktor;
  return zeit > zielFaktor * HalberTag + Ziel && zeit > HalberTag ? zeit - HalberTag : zeit;
}

int TChipSatz::adjustCheckPunch(int codeZeit) const
{
  constexpr int longest = 6 * ZeitStunde; // from the check to the start
  if (!HasTime(codeZeit) || IsEmit())
    return codeZeit;
  if (!IsChip5() && HasTime(STart) && STart >= ZeitTag && codeZeit < STart - HalberTag)
    return codeZeit + ZeitTag;
  if (!IsChip5())
    return HasTime(STart) && codeZeit > STart + longest ? codeZeit - ZeitTag : codeZeit;
  if (!HasTime(STart))
    return codeZeit % HalberTag;
  const int zeit = BehindStart(codeZeit);
  return zeit > StartFaktor * HalberTag + STart + longest ? zeit - HalberTag : zeit;
}

int TChipSatz::BehindStart(int codeZeit) const
{
  const int start = StartFaktor * HalberTag + STart;
  return start + Umlauf(codeZeit - start, HalberTag);
}

TStartZiel TChipSatz::GetIstStartZiel()
{
  int start = STart, ziel = Ziel;
  if (IsChip5()) {
    if (HasTime(start))
      start += StartFaktor * HalberTag;
    if (HasTime(ziel))
      ziel += FZielFaktor * HalberTag;
  }
  // A punch at a station holds, one at a radio control only fills a gap.
  const auto counts = [](int postenTyp, int punch, int given) {
    return postenTyp == 0 ? HasTime(punch) : postenTyp == 1 && given == KeineZeit && punch != KeineZeit;
  };
  if (ChipOptions.PunchZielzeit && !IsZielOhneUhr() && counts(ChipOptions.ZielpostenTyp, ZielStempel.CodeZeit, ziel))
    ziel = ZielStempel.CodeZeit;
  if (ChipOptions.PunchStartzeit && (ChipOptions.StartpostenTyp != 0 || UseStartStempelKat) &&
      counts(ChipOptions.StartpostenTyp, StartStempel.CodeZeit, start))
    start = StartStempel.CodeZeit;
  RoundStartZiel();
  return {start, ziel};
}
