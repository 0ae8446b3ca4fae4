// The course check: which punch belongs to which control, and what is missing. A punch matched to the ordered part gets
// its position from 1, one of the free part FreiePNr and more.
#include "scoring/ChipSatz.h"

namespace {

constexpr int AufgabeLuecke = 5; // so many missing controls in a row mean that the runner gave up

bool HasPosition(const TTeilnStempel &stempel)
{
  return stempel.PNr > 0 && stempel.PNr < FreiePNr;
}

QList<int> RepeatedCodes(const QList<int> &posten)
{
  QList<int> repeated;
  for (const int code : posten)
    if (posten.count(code) > 1 && !repeated.contains(code))
      repeated += code;
  return repeated;
}

} // namespace

bool TChipSatz::Matches(int orgCodeNr, int codeNr) const
{
  return codeNr == orgCodeNr || IsReservePosten(orgCodeNr, codeNr);
}

QVarLengthArray<int, 8> TChipSatz::GueltigeCodes(int orgCodeNr, const TZuteilung &zuteilung) const
{
  QVarLengthArray<int, 8> codes;
  for (int index = -1, reserve; (reserve = FindNextReserveCode(orgCodeNr, index)) != -1;)
    codes += reserve;
  if (codes.isEmpty() || !HiddenCodeMode)
    codes += orgCodeNr;
  codes.removeIf([&](int code) { return zuteilung.value(code, orgCodeNr) != orgCodeNr; });
  return codes;
}

TChipSatz::TZuteilung TChipSatz::TeileCodesZu(const QList<int> &posten, const TTeilnStempelList &stempel) const
{
  const auto postenOf = [&](int code) {
    QList<int> moeglich;
    for (const int nr : posten)
      if (Matches(nr, code) && !moeglich.contains(nr) && GueltigeCodes(nr).contains(code))
        moeglich += nr;
    return moeglich;
  };
  const auto stehtFuerMehrere = [&](const TReservePosten &paar) {
    const int code = paar.ResCodeNr;
    const bool mayBe = posten.contains(code) || std::ranges::count(ReservePosten, code, &TReservePosten::ResCodeNr) > 1;
    return mayBe && postenOf(code).size() > 1; // nearly never, and every evaluation asks
  };
  if (std::ranges::none_of(ReservePosten, stehtFuerMehrere))
    return {};
  TZuteilung zuteilung;
  QList<int> nurReserve;
  for (const TTeilnStempel &punch : stempel) {
    const int code = punch.CodeNr;
    const QList<int> moeglich = postenOf(code);
    // The station of its own control, unless that one stands where this should.
    const auto vertauscht = std::ranges::find_if(
        moeglich, [&](int nr) { return nr != code && moeglich.contains(code) && IsReservePosten(code, nr); });
    if (vertauscht != moeglich.end())
      zuteilung[code] = *vertauscht;
    else if (moeglich.size() == 1 || moeglich.contains(code))
      zuteilung[code] = moeglich.contains(code) ? code : moeglich.first();
    else if (!moeglich.isEmpty() && !nurReserve.contains(code))
      nurReserve += code;
  }
  for (const int code : std::as_const(nurReserve)) {
    const QList<int> moeglich = postenOf(code), besucht = zuteilung.values();
    const auto frei = std::ranges::find_if(moeglich, [&](int nr) { return !besucht.contains(nr); });
    zuteilung[code] = frei != moeglich.end() ? *frei : moeglich.first();
  }
  return zuteilung;
}

bool TChipSatz::CheckCode()
{
  IsFehlstempel = false;
  if (Sollposten.isEmpty() && ScoreSollposten.isEmpty())
    return true;
  if (Stempel.isEmpty()) {
    IsFehlstempel = true;
    return false;
  }
  Stempel.ClearPNr();
  if (IsMixedCC())
    CheckCodeScore();
  if (IsTeamCC())
    IsFehlstempel = false;

  // A control is searched behind the one found before. Those that stand on the course more than once come afterwards,
  // when the others tell where each of their punches belongs.
  const QList<int> repeated = ChipOptions.IsNoCodeChecking ? QList<int>() : RepeatedCodes(Sollposten);
  auto next = Stempel.begin();
  for (int k = 1; k <= Sollposten.size() && next != Stempel.end(); ++k) {
    const int code = Sollposten[k - 1];
    if (repeated.contains(code))
      continue;
    const auto codes = GueltigeCodes(code);
    const auto found =
        std::find_if(next, Stempel.end(), [&](const TTeilnStempel &stempel) { return codes.contains(stempel.CodeNr); });
    if (found == Stempel.end())
      continue;
    found->PNr = k;
    next = found + 1;
  }
  for (const int code : repeated)
    for (int k = 1; k <= Sollposten.size(); ++k)
      if (Sollposten[k - 1] == code)
        PlaceRepeated(code, k);

  int expected = 1;
  for (const TTeilnStempel &stempel : std::as_const(Stempel))
    expected += stempel.PNr == expected;
  IsFehlstempel = !ChipOptions.IsNoCodeChecking && (IsFehlstempel || expected != Sollposten.size() + 1);
  return !IsFehlstempel;
}

// Finds the punch for position k of a control that the course has several times.
void TChipSatz::PlaceRepeated(int code, int k)
{
  const auto isFree = [&](const TTeilnStempel &stempel) { return stempel.PNr == 0 && Matches(code, stempel.CodeNr); };
  if (k > 1 && k == Sollposten.size() - 1) { // as late as possible
    for (auto stempel = Stempel.rbegin(); stempel != Stempel.rend(); ++stempel) {
      if (stempel->PNr > 0 && stempel->PNr < k)
        return;
      if (isFree(*stempel)) {
        stempel->PNr = k;
        return;
      }
    }
    return;
  }
  for (auto stempel = Stempel.begin(); stempel != Stempel.end(); ++stempel) {
    if (stempel->PNr > k)
      return;
    if (!isFree(*stempel))
      continue;
    const auto following =
        std::find_if(stempel, Stempel.end(), [](const TTeilnStempel &later) { return later.PNr > 0; });
    if (k == 1 || following == Stempel.end() || following->PNr > k) {
      stempel->PNr = k;
      return;
    }
  }
}

bool TChipSatz::CheckCodeScore()
{
  const TZuteilung zuteilung = TeileCodesZu(ScoreSollposten, Stempel);
  for (int i = 0; i < ScoreSollposten.size(); ++i) {
    const auto codes = GueltigeCodes(ScoreSollposten[i], zuteilung);
    for (TTeilnStempel &stempel : Stempel)
      if (codes.contains(stempel.CodeNr))
        stempel.PNr = FreiePNr + i;
  }
  IsFehlstempel = false;
  for (int i = 0; i < ScoreSollposten.size() && !IsTeamCC(); ++i)
    IsFehlstempel |= !HasPNr(FreiePNr + i);
  return !IsFehlstempel;
}

bool TChipSatz::CheckCodeOffen()
{
  QSet<int> missing; // the last control is not asked for
  for (int k = 1; k < Sollposten.size(); ++k)
    missing += k;
  for (TTeilnStempel &stempel : Stempel) {
    for (int k = 1; k <= Sollposten.size() && stempel.PNr < 1; ++k)
      if (Matches(Sollposten[k - 1], stempel.CodeNr))
        stempel.PNr = k;
    missing.remove(stempel.PNr);
  }
  IsFehlstempel = !missing.isEmpty();
  return !IsFehlstempel;
}

bool TChipSatz::CheckCodeNachTyp()
{
  constexpr int freieAufteilung = 12;
  return CheckCode() || (CCTyp == freieAufteilung && CheckCodeOffen());
}

int TChipSatz::StatusNachCheck() const
{
  return !IsFehlstempel ? ncOK : IsFehlAufg() ? ncAufgegeben : ncFehlstempel;
}

bool TChipSatz::IsGestempelt(int orgCodeNr) const
{
  const auto codes = GueltigeCodes(orgCodeNr, TeileCodesZu(ScoreSollposten, Stempel));
  return std::ranges::any_of(Stempel, [&](const TTeilnStempel &stempel) { return codes.contains(stempel.CodeNr); });
}

bool TChipSatz::IsFehlAufg() const
{
  if (!IsFehlstempel)
    return false;
  if (Stempel.isEmpty())
    return true;
  int withoutTime = 0, before = 0, last = 0;
  for (const TTeilnStempel &stempel : Stempel) {
    const int position = HasPosition(stempel) ? stempel.PNr : 0;
    withoutTime = position > 0 && stempel.CodeZeit >= KeineZeit ? withoutTime + 1 : 0;
    if (withoutTime >= AufgabeLuecke || (before > 0 && position > 0 && qAbs(position - before) >= AufgabeLuecke))
      return true;
    before = position;
    if (position > 0)
      last = position;
  }
  return last > 0 && Sollposten.size() - last >= AufgabeLuecke;
}

// --- missing controls

void TChipSatz::InsertFehlendeCodes()
{
  AddFehlendeCodes(Sollposten);
  if (IsMixedCC() && !IsTeamCC())
    AddFehlendeCodes(ScoreSollposten);
}

void TChipSatz::AddFehlendeCodes(const QList<int> &posten)
{
  for (const int code : posten)
    if (std::none_of(Stempel.begin(), Stempel.end(),
                     [&](const TTeilnStempel &stempel) { return stempel.PNr > 0 && Matches(code, stempel.CodeNr); }))
      FehlendeStempel.Add(0, code, KeineZeit);
}

void TChipSatz::IncludeFehlendeCodes()
{
  for (int k = 1; k <= Sollposten.size(); ++k) {
    const int code = Sollposten[k - 1];
    const auto isPunched = [&](const TTeilnStempel &stempel) {
      return stempel.PNr == k && Matches(code, stempel.CodeNr);
    };
    if (std::any_of(Stempel.begin(), Stempel.end(), isPunched))
      continue;
    const auto following =
        CCTyp == 12 ? Stempel.end() : std::find_if(Stempel.begin(), Stempel.end(), [&](const TTeilnStempel &stempel) {
          return (stempel.PNr > k && HasPosition(stempel)) || (IsEmit() && stempel.CodeNr == EmitLastCode);
        });
    Stempel.insert(following, {k, code, KeineZeit, true});
  }
  if (IsMixedCC() && !IsTeamCC())
    AddFehlendeCodes(ScoreSollposten);
}

void TChipSatz::RemoveFehlendeCodes()
{
  FehlendeStempel.clear();
  Stempel.RemoveFehlende();
}
