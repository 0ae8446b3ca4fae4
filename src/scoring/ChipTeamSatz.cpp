#include "scoring/ChipTeamSatz.h"

#include "eventdb/tables/Felder.h"
#include "foundation/text/MLTranslate.h"
#include "scoring/EtappenTabellen.h"

void TChipTeamSatz::ReadTeam(const TTable &teiln, TEtappenTabellen &tabellen)
{
  TChipSatz bahn(FCfg);
  bahn.CalcSollPosten(teiln, tabellen);
  FSoll = bahn;
  FMitglieder.clear();
  TTable &mitglieder = tabellen.RefTeilnDB;
  const QString schluessel = teiln.IsNull("TeamIdNr") ? "IdNr" : "TeamIdNr"; // who has no team is one by himself
  const TFilterScope team(mitglieder, schluessel + "=" + teiln.Str(schluessel));
  for (mitglieder.First(); !mitglieder.Eof(); mitglieder.Next()) {
    TChipSatz satz(FCfg, mitglieder.Int("IdNr"));
    satz.ReadFromDB(tabellen.ChipDB);
    static_cast<TChipSoll &>(satz) = FSoll;
    const int chipNr = mitglieder.Int(Feld::ChipNr[tabellen.Etappe]);
    FMitglieder.push_back({satz, chipNr > 0 ? chipNr : satz.ChipNr});
  }
}

void TChipTeamSatz::CheckCodeTeam()
{
  const bool hatBahn = !FSoll.Sollposten.isEmpty() || !FSoll.ScoreSollposten.isEmpty();
  PflichtFehler = false;
  for (TMitglied &mitglied : FMitglieder) {
    mitglied.IsFehler = hatBahn && (mitglied.Satz.Stempel.isEmpty() || !mitglied.Satz.CheckCodeNachTyp());
    PflichtFehler |= mitglied.IsFehler;
  }
  FFehlendeAufteilposten.clear();
  if (!FCfg.ChipOptions.IsNoCodeChecking)
    std::ranges::copy_if(FSoll.ScoreSollposten, std::back_inserter(FFehlendeAufteilposten), [this](int code) {
      return std::ranges::none_of(FMitglieder, [code](const TMitglied &m) { return m.Satz.IsGestempelt(code); });
    });
  AufteilFehler = !FFehlendeAufteilposten.isEmpty();
}

static QString TeamFehlerText(const QString &fehler, const QStringList &namen)
{
  return "+++ " + fehler + ": " + namen.join("; ");
}

QString TChipTeamSatz::PflichtFehlerStr() const
{
  QStringList chips;
  for (const TMitglied &mitglied : FMitglieder)
    if (mitglied.IsFehler)
      chips += mitglied.ChipNr > 0 ? QString::number(mitglied.ChipNr) : "---";
  return TeamFehlerText(MLTranslate("Pflichtposten fehlen") + ", " + MLTranslate("Chips"), chips);
}

QString TChipTeamSatz::AufteilFehlerStr() const
{
  QStringList codes;
  for (const int code : FFehlendeAufteilposten)
    codes += QString::number(code);
  return TeamFehlerText(MLTranslate("Aufteilposten fehlen"), codes);
}
