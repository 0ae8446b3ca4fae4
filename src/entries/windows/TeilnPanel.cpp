#include "entries/windows/TeilnPanel.h"

#include "entries/WKCursor.h"
#include "foundation/text/Allgemein.h"

#include <QScopedValueRollback>

TTeilnPanel::TTeilnPanel(QWidget *parent)
    : TDetailPanel(parent)
{
  TBuild page = BuildPage();
  TBuild buttons = page.Row();
  buttons.Add(VN(btn_TeamNeu), "Neue Mannschaft", "Eine neue Mannschaft anlegen");
  buttons.Stretch();
  buttons.Add(VN(btn_AdresseClose), "", "Adresse ausblenden")->setFocusPolicy(Qt::NoFocus);

  TBuild team = page.Panel(VN(gb_Team), "Mannschaft");
  team.Add(VN(fld_TeamIdNr), "Team-Id")->setReadOnly(true);
  fld_TeamName = AddEdit(team, FTeam, "fld_TeamName", "Name", "Name");

  TBuild adresse = page.Panel(VN(gb_Adresse), "Adresse");
  AddAdresse(adresse, FAdresse, "");
  FTeam.SetZiel("Team", [this] { return fld_TeamIdNr->Value(); });
  FAdresse.SetZiel("Adress", [this] { return Satz->Value("AdressIdNr"); });
}

void TTeilnPanel::HideTeam()
{
  FMitTeam = false;
  gb_Team->hide();
  btn_TeamNeu->hide();
}

void TTeilnPanel::Fill()
{
  SetCaption(GetLayoutName(*Satz, NameLayout()));
  ReloadAdresse();
  gb_Adresse->setEnabled(HasSatz());
  ReloadTeam();
}

void TTeilnPanel::ReloadAdresse()
{
  const QScopedValueRollback filling(FFilling, true);
  TWKCursor adress(*Daten, "Adress");
  FAdresse.Show(adress, adress.Locate("IdNr", Satz->Value("AdressIdNr")));
}

void TTeilnPanel::ReloadTeam()
{
  if (!FMitTeam)
    return;
  const QScopedValueRollback filling(FFilling, true);
  TWKCursor team("Team");
  const bool found = team.Locate("IdNr", Satz->Value("TeamIdNr"));
  fld_TeamIdNr->SetValue(found ? team.Value("IdNr") : QVariant());
  FTeam.Show(team, found);
  fld_TeamName->setEnabled(found);
  btn_TeamNeu->setEnabled(true);
  FTeamNeu = false;
}

void TTeilnPanel::TakeAdresse(const TTable *adress)
{
  if (!adress) {
    if (FAdresse.IsGenommen())
      ReloadAdresse();
    return;
  }
  if (!IsGeaendert())
    ReloadTeam();
  BeginEdit();
  FAdresse.Take(*adress);
}

void TTeilnPanel::BeginNeuesTeam()
{
  BeginEdit();
  Satz->Clear("TeamIdNr");
  ReloadTeam();
  FTeamNeu = true;
  fld_TeamName->setEnabled(true);
  fld_TeamName->setText(MLTranslate("Team") + " " + Satz->Str("Name"));
  fld_TeamName->selectAll();
  fld_TeamName->setFocus();
  btn_TeamNeu->setEnabled(false);
}

QString TTeilnPanel::NeuesTeam() const
{
  return IsGeaendert() && FTeamNeu ? fld_TeamName->text() : QString();
}

QList<TFeldFehler> TTeilnPanel::Pruefen() const
{
  if (IsGeaendert() && FTeam.Geaendert && FTeam.IsLeer())
    return {TFeldFehler{fld_TeamName, "Eingabe fehlt"}};
  return {};
}

void TTeilnPanel::Write()
{
  const TDefaults name = GetWerte(*Satz, {"Name", "Vorname"});
  if (IsGeaendert()) {
    if (FMitTeam)
      WriteTeam();
    WriteAdresse(FAdresse, *Satz, "AdressIdNr", name);
  }
  if (!isHidden())
    TWKCursor(*Daten, "Adress", {{"IdNr", "=", Satz->Value("AdressIdNr")}}).ChangeAll(name);
}

// It is the team that the panel shows, also when another computer has moved the runner to the next one meanwhile.
void TTeilnPanel::WriteTeam() const
{
  const QVariant gezeigt = fld_TeamIdNr->Value();
  const TDefaults kat = GetWerte(*Satz, {"KatNr"});
  if (FTeamNeu)
    Satz->Set("TeamIdNr", TWKCursor("Team").Add(FTeam.Werte() + kat + TDefaults{{"LeaderIdNr", Satz->Value("IdNr")}}));
  else if (FTeam.Geaendert)
    TWKCursor("Team", {{"IdNr", "=", gezeigt}})
        .ChangeAll(FTeam.Werte() + (gezeigt.toInt() == Satz->Int("TeamIdNr") ? kat : TDefaults()));
}
