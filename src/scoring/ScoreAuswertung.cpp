#include "scoring/ScoreAuswertung.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/Felder.h"
#include "scoring/VoidedLegs.h"

#include <QScopeGuard>

static bool IsVakant(const TTable &teiln)
{
  return !teiln.IsNull("ClubNr") && teiln.Int("ClubNr") == 0;
}

bool ZaehltInKat(const TTable &teiln, TTable &team)
{
  return !IsVakant(teiln) && teiln.Int("KatNr") != ReserveKatNr && IsTeamLeaderOrEinzel(teiln, team);
}

TScoreAuswertung::TScoreAuswertung(int etappe, TWKZeitFormat rptZeitFormat, bool rptZeitAbsolut)
    : Satz(TChipSatzCfg(etappe, rptZeitFormat, rptZeitAbsolut)),
      Tabellen(etappe)
{
}

bool TScoreAuswertung::Evaluate(const TTable &teiln, bool withMember)
{
  Satz.IdNr = teiln.Int("IdNr");
  const bool isRead = Satz.ReadFromDB(Tabellen.ChipDB) ||
                      (withMember && !teiln.IsNull("TeamIdNr") && ReadMember(teiln.Int("TeamIdNr")));
  Satz.CheckEmit99(false);
  Auswerten(teiln);
  return isRead;
}

TErgebnis TScoreAuswertung::Ergebnis(const TTable &teiln)
{
  const bool isRead = Evaluate(teiln, true);
  const TWKZeit zeit = RangZeit(ErgZeiten);
  return {{teiln.Int("IdNr"), zeit.Wert, zeit.ncKen, Satz.ScoreErgebnis, Satz.TeamKomplett || !isRead},
          teiln.Bool(Feld::MldKen[Tabellen.Etappe]) && !IsVakant(teiln)};
}

void TScoreAuswertung::EvaluateSatz(const TTable &teiln)
{
  Satz.IdNr = teiln.Int("IdNr");
  Auswerten(teiln);
}

bool TScoreAuswertung::StoreSatz(TTable &teiln)
{
  Satz.IdNr = teiln.Int("IdNr");
  return Satz.WriteToDB(Tabellen.ChipDB, false, [&] { WriteZeiten(teiln); }) && Evaluate(teiln);
}

void TScoreAuswertung::StoreSatzOrThrow(TTable &teiln)
{
  Satz.IdNr = teiln.Int("IdNr");
  Satz.WriteToDBOrThrow(Tabellen.ChipDB, false, [&] {
    WriteZeiten(teiln);
    Evaluate(teiln); // inside, so that no error is thrown for a read-out that was stored
  });
}

void TScoreAuswertung::WriteZeiten(TTable &teiln)
{
  TVoidedLegsList voidedLegs;
  voidedLegs.ReadfromDB(Tabellen.Etappe);
  TChipSatz satz(Satz);
  const auto endEdit = qScopeGuard([&] { teiln.Cancel(); });
  teiln.Edit();
  TZRWKDaten::SetStartZielOfChip(teiln, Tabellen, satz);
  TZRWKDaten::CalcLaufZeit(teiln, Tabellen, satz, voidedLegs);
  teiln.Post();
}

bool TScoreAuswertung::ReadMember(int teamIdNr)
{
  TTable &members = Tabellen.RefTeilnDB;
  const TFilterScope team(members, "TeamIdNr=" + QString::number(teamIdNr));
  for (members.First(); !members.Eof(); members.Next()) {
    Satz.IdNr = members.Int("IdNr");
    if (Satz.ReadFromDB(Tabellen.ChipDB))
      return true;
  }
  return false;
}

void TScoreAuswertung::Auswerten(const TTable &teiln)
{
  const int etappe = Tabellen.Etappe;
  Satz.RemoveFehlendeCodes(); // of an evaluation before
  ErgZeiten = WKDaten->CalcErgZeiten(true, teiln, Tabellen.RefTeilnDB, Tabellen.TeamDB, etappe);
  CalcSoll(teiln);
  Satz.UseStartStempelKat = Satz.ChipOptions.StartpunchValid(etappe, teiln, Tabellen.KatDB);
  Satz.SetStartZiel(ErgZeiten.Start, ErgZeiten.Ziel);
  Satz.CheckCode();
  Satz.CheckCodeTeam(teiln.IsNull("TeamIdNr") ? -1 : teiln.Int("TeamIdNr"), ErgZeiten, Tabellen);
  Satz.CalcScorepunkte(ErgZeiten);
}

// A list evaluates many entries of one class.
void TScoreAuswertung::CalcSoll(const TTable &teiln)
{
  const int katNr = teiln.Int("KatNr");
  if (const auto known = FSoll.constFind(katNr); known != FSoll.constEnd()) {
    static_cast<TChipSoll &>(Satz) = known->Posten;
    static_cast<TScoreSoll &>(Satz) = known->Punkte;
    return;
  }
  Satz.CalcSollPosten(teiln, Tabellen);
  FSoll.insert(katNr, {Satz, Satz});
}
