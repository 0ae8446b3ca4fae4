#include "eventdb/event/TeilnHelpers.h"

#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"

#include <QRegularExpression>

namespace {

// The leader of the entry's team; nothing when there is no such team. A list shows what it can when a table fails.
std::optional<int> FindLeader(const TTable &teiln, TTable &team)
{
  try {
    if (team.Locate("IdNr", teiln.Value("TeamIdNr")))
      return VarToInt(team.Value("LeaderIdNr"));
  } catch (const EDatabaseError &) {
  }
  return {};
}

QString TeamFilter(const TTable &teiln)
{
  return "TeamIdNr=" + teiln.Str("TeamIdNr");
}

} // namespace

bool IsVakant(const TTable &teiln)
{
  return !teiln.IsNull("ClubNr") && teiln.Int("ClubNr") == VakantClubNr;
}

bool IsTeamLeaderOrEinzel(const TTable &teiln, TTable &team)
{
  return teiln.IsNull("TeamIdNr") || IsTeamLeader(teiln, team);
}

bool IsTeamLeader(const TTable &teiln, TTable &team)
{
  return !teiln.IsNull("TeamIdNr") && FindLeader(teiln, team) == teiln.Int("IdNr");
}

bool IsTeamMember(const TTable &teiln, TTable &team)
{
  if (teiln.IsNull("TeamIdNr"))
    return false;
  const std::optional<int> leader = FindLeader(teiln, team);
  return leader && leader != teiln.Int("IdNr");
}

int GetTeamLeaderIdNr(const TTable &teiln, TTable &team)
{
  const int idNr = teiln.Int("IdNr");
  return teiln.IsNull("TeamIdNr") ? idNr : FindLeader(teiln, team).value_or(idNr);
}

QString GetTeamName(int teamIdNr, TTable &team)
{
  if (teamIdNr < 0)
    return {};
  return team.Locate("IdNr", teamIdNr) ? team.Str("Name") : "???";
}

QString GetTeilnTeamName(const TTable &teiln, TTable &team)
{
  return teiln.IsNull("TeamIdNr") ? QString() : GetTeamName(teiln.Int("TeamIdNr"), team);
}

QString GetTeamNamesStr(const TTable &teiln, TTable &refTeiln, int nameLayout)
{
  QStringList names{GetLayoutName(teiln, nameLayout)};
  if (teiln.IsNull("TeamIdNr"))
    return names.first();
  const TFilterScope members(refTeiln, TeamFilter(teiln));
  for (refTeiln.First(); !refTeiln.Eof(); refTeiln.Next())
    if (refTeiln.Int("IdNr") != teiln.Int("IdNr"))
      names += GetLayoutName(refTeiln, nameLayout);
  return names.join(" / ");
}

int GetTeilnNCKen(const TTable &teiln, int etappe, TTable &refTeiln, TTable &team)
{
  const int eigene = teiln.Int(Feld::NCKen[etappe]);
  const bool hatTeam = eigene == ncOK && IsTeamMember(teiln, team);
  return hatTeam && refTeiln.Locate("IdNr", GetTeamLeaderIdNr(teiln, team)) ? refTeiln.Int(Feld::NCKen[etappe])
                                                                            : eigene;
}

void SetTeamFilter(const TTable &teiln, TTable &refTeiln)
{
  refTeiln.SetFilter(teiln.IsNull("TeamIdNr") ? "TeamIdNr= -5" : TeamFilter(teiln));
  refTeiln.First();
}

void SetTeamNCKen(int ncKen, int etappe, const TTable &teiln, TTable &refTeiln)
{
  if (teiln.IsNull("TeamIdNr"))
    return;
  const int teamIdNr = teiln.Int("TeamIdNr");
  SetTeamFilter(teiln, refTeiln);
  TBatch batch(refTeiln.Folder());
  for (; !refTeiln.Eof(); refTeiln.Next()) {
    if (refTeiln.IsNull("TeamIdNr") || refTeiln.Int("TeamIdNr") != teamIdNr)
      continue; // the caller's filter is off
    refTeiln.Edit();
    refTeiln.Set(Feld::NCKen[etappe], ncKen);
    refTeiln.Post();
  }
  batch.Commit();
}

void SetStart(TTable &teiln, int etappe, int start, std::optional<int> orgStart)
{
  teiln.Set(Feld::Start[etappe], start);
  teiln.Set(Feld::OrgStart[etappe], orgStart.value_or(start));
}

int GetOrgStart(const TTable &teiln, int etappe)
{
  const int start = ZeitFeld(teiln, Feld::OrgStart[etappe]);
  return start == OrgStartGemeinsam ? KeineZeit : start;
}

void StoreTeamStart(TTable &teiln, TTable &refTeiln, int etappe, int start, std::optional<int> orgStart)
{
  const auto store = [&](TTable &table) {
    table.Edit();
    SetStart(table, etappe, start, orgStart);
    table.Post();
  };
  store(teiln);
  if (teiln.IsNull("TeamIdNr"))
    return;
  const TFilterScope team(refTeiln, TeamFilter(teiln));
  for (refTeiln.First(); !refTeiln.Eof(); refTeiln.Next())
    if (refTeiln.Int("IdNr") != teiln.Int("IdNr"))
      store(refTeiln);
}

QString GetTeilnNat(const TTable &teiln, const TTable &club)
{
  const QString nat = teiln.Str("Nat");
  return nat.isEmpty() && !teiln.IsNull("ClubNr") ? club.Str("Nat") : nat;
}

QString GetNLStartNrStr(const TTable &teiln, int etappe)
{
  if (teiln.IsNull(Feld::NLStartNr[etappe]))
    return {};
  const QString letters = teiln.Str(Feld::NLText[etappe]);
  return (letters.isEmpty() ? QString() : letters + " ") + teiln.Str(Feld::NLStartNr[etappe]);
}

void SetNLStartNr(TTable &teiln, int etappe, const QString &text)
{
  static const QRegularExpression digits("[0-9]*$");
  const int letters = int(digits.match(text).capturedStart());
  bool isNumber = false;
  const int number = text.mid(letters).toInt(&isNumber);
  teiln.Set(Feld::NLText[etappe], text.left(letters).trimmed());
  teiln.Set(Feld::NLStartNr[etappe], isNumber ? QVariant(number) : QVariant());
}
