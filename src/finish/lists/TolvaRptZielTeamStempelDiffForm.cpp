#include "finish/lists/TolvaRptZielTeamStempelDiffForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TTolvaRptZielTeamStempelDiffForm> Registration;

void TTolvaRptZielTeamStempelDiffForm::InitReport()
{
  TZielChipsForm::InitReport();
  HelpContext = 5060;
  UseListen({{5290001, "Team-Stempels"}});

  TAuswahl auswahl = ZielAuswahl();
  auswahl.Columns = {{"IdNr", "Eingabereihenfolge", 120}, {"StartNr", "Startnr", 70, {}, coNone, 1},
                     {"TeamIdNr", "Mannschaft", 150},     {"Name", "Namen", 300},
                     {"KatNr", "Kategorie", 75},          {"ClubNr", "Verein", 160}};
  auswahl.NameCols.clear();
  auswahl.Accept = [](const TTable &teiln, TAuswahlDaten &daten) { return IsTeamLeader(teiln, daten.Table("Team")); };
  auswahl.Texte["Name"] = [this](const TGridRecord &leader, TAuswahlDaten &daten) {
    TTable &teiln = daten.Table("Teiln");
    TTable members = daten.Daten->CreateWKTable("Teiln");
    members.Open();
    return teiln.Locate("IdNr", leader.Value("IdNr")) ? GetTeamNamesStr(teiln, members, NameLayout()) : QString();
  };
  UseAuswahl(auswahl);
  Connect(fld_NameLayout, &TVNCombobox::Changed, this, [this] {
    if (!Creating)
      spAuswahl->Refresh();
  });
}

void TTolvaRptZielTeamStempelDiffForm::DoBeforeLoad()
{
  TZielChipsForm::DoBeforeLoad();
  FehlerGefunden = false;
  WriteAbsatz(Fett + MLTranslate("Maximale Stempel-Differenz") + ": " + ZeitText(WKDaten->MAxTeamStempelDiff));
}

void TTolvaRptZielTeamStempelDiffForm::LoadRecord(int idNr)
{
  if (!LocateGelesen(idNr))
    return;
  TZeile team = TeilnZeile();
  const TScoreChipSatz &satz = Score().Satz;
  std::vector<TZeile> posten;
  for (int i = 0; i < satz.StempelDiff.size(); ++i)
    if (const TTeilnStempel &diff = satz.StempelDiff[i]; diff.CodeZeit > satz.MAxTeamStempelDiff)
      posten.push_back(Zeile(2)
                           .Set(fidCodeNr, diff.CodeNr)
                           .Set(fidStartzeit, UhrzeitText(satz.StempelDiff1S[i].CodeZeit))
                           .Set(fidZielzeit, UhrzeitText(satz.StempelDiffLS[i].CodeZeit))
                           .Set(fidDifferenz, ZeitText(diff.CodeZeit)));
  if (posten.empty())
    return;
  FehlerGefunden = true;
  ReportWriter.WriteCondFF(int(posten.size()) + 1);
  team.Set(fidName, GetTeamNamesStr(TeilnDB, RefTeilnDB, NameLayout())).Write(idNr);
  for (const TZeile &zeile : posten)
    zeile.Write();
  WriteLeer();
}

void TTolvaRptZielTeamStempelDiffForm::DoAfterLoad()
{
  if (FehlerGefunden)
    return;
  ReportWriter.WriteLog(Fett + ("***** " + MLTranslate("Keine Fehler")));
  WriteLeer();
}
