/*
 * Lets the user assign courses to single participants, showing only those whose category has
 * individual courses. BuildViews sets the row filter and the columns and hands them to the shared
 * assignment form; SetTexte then turns the stored numbers of category, club and team into names.
 * It has to run after BuildZuordnung because it looks up the finished columns.
 */
#include "courses/windows/ZRBahnTeilnehmerForm.h"

#include "courses/Bahnen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/text/Allgemein.h"

#include <QLayout>

static const TFormRegistration<TZRBahnTeilnehmerForm> Registration;

void TZRBahnTeilnehmerForm::BuildViews()
{
  setWindowTitle("Zuordnung Teilnehmer - Bahn");
  resize(1080, 560);
  HelpContext = 3090;
  gb_NameLayout->hide();
  UseTable(KatDB, "Kat");
  // A second access to the categories, so the lookups of the row filter do not move KatDB, which
  // serves the displayed names.
  UseTable(FilterKatDB, "Kat");
  UseTable(ClubDB, "Club");
  UseTable(TeamDB, "Team");
  WorkDB.OnFilterRecord = [this](TTable &teiln) {
    // No participant passes until the categories are open, as the test cannot be made without
    // them.
    return FilterKatDB.Active() && HatIndividuelleBahn(teiln, FilterKatDB, FormEtappe);
  };

  constexpr int Hidden = coReadOnly | coHidden;
  TGridColumns columns{
      {"IdNr", "Eingabereihenfolge", 120, {}, coReadOnly},
      {"StartNr", "Startnr", 65, {}, coReadOnly},
      {"ChipNr#", "Chipnr", 80, {}, coReadOnly},
      {"Name", "Nachname", 130, {}, coReadOnly},
      {"Vorname", "Vorname", 110, {}, coReadOnly},
      {"KatNr", "Kategorie", 90, GridText(), coReadOnly},
      {"ClubNr", "Verein", 190, GridText(), coReadOnly},
      {"Start#", "Start", 80, GridWKZeit(), Hidden},
      BahnSpalte(),
      {"Rang", "Rang", 60, {}, Hidden},
      {"RangPunkte", "Ranglistenpunkte", 110, {}, Hidden},
      {"RangIOF", "IOF Rang", 70, {}, Hidden},
      {"RangPunkteIOF", "IOF Ranglistenpunkte", 130, {}, Hidden},
  };
  for (const char *name : {"Num1", "Num2", "Num3", "Text1", "Text2", "Text3"})
    columns += TGridColumnDef{name, {}, 80, {}, Hidden};
  // Added after the loop so that the team stands behind the free fields.
  columns += TGridColumns{{"TeamIdNr", "Mannschaft", 140, GridText(), Hidden}};
  BuildZuordnung("Teiln", columns, "Keine Teilnehmer gefunden");
  // Ties the first name to the sorting by surname.
  tvWorkGridDB->Column("Name")->SortPartner = tvWorkGridDB->Column("Vorname");
  SetTexte();

  TBuild(TopPanel).Add<TVNLabel>(
      "lbl_TopPanel",
      "Beachte: In dieser Tabelle werden nur die Teilnehmer der Kategorien mit individuellen Bahnen gezeigt.");
  TopPanel->layout()->setContentsMargins(6, 4, 6, 4);
  TopPanel->show();
}

void TZRBahnTeilnehmerForm::SetTexte()
{
  const auto show = [this](const char *field, std::function<QString(const QVariant &)> text) {
    // The handler outlives this call, so it copies the field name and the text function instead of
    // referring to them.
    tvWorkGridDB->Column(field)->OnGetText = [=](const TGridRecord &teiln) { return text(teiln.Value(field)); };
    // Sorting follows the shown name and not the number: club 10 \"Adler\" comes before club 2
    // \"Waldau\".
    tvWorkGridDB->Column(field)->SetSortsByText(true);
  };
  show("KatNr", [this](const QVariant &nr) { return GetKatKurzStr(nr, KatDB); });
  show("ClubNr", [this](const QVariant &nr) { return GetClubStr(nr, ClubDB, false); });
  show("TeamIdNr", [this](const QVariant &nr) { return GetTeamName(VarToInt(nr), TeamDB); });
}

TBahnZuordnungForm::TZuordnung TZRBahnTeilnehmerForm::BahnZuordnung() const
{
  return TZuordnung{"Bahn auf mehrere Teilnehmer zuordnen",
                    "- Markieren Sie mehrere Teilnehmer",
                    "- Waehlen Sie beim letzten Teilnehmer die Bahn",
                    {"BahnNr#"}};
}
