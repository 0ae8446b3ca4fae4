/*
 * Shows the classes of a stage in a grid where the number of prizes and the time of the ceremony
 * are entered, and opens the report that checks them. The number in the Anz column is not stored
 * in the table: CalcKatAnz works it out for all classes and the column looks it up in KatAnzListe.
 */
#include "finish/windows/ZRZielPreiseForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/settings/AppCfg.h"

static const TFormRegistration<TZRZielPreiseForm> Registration;

void TZRZielPreiseForm::BuildCommands(TBuild &menu)
{
  miInsert->hide();
  miDelete->hide();
  menu.Separator();
  menu.Item(VN(miPruefen), "Pruefen", "Pruefung und Ergebnisliste fuer die Ehrung", "",
            &TZRZielPreiseForm::miPruefenClick);
}

void TZRZielPreiseForm::BuildViews()
{
  setWindowTitle("Siegerehrung");
  resize(760, 500);
  HelpContext = 5160;
  miFormate->hide();
  SetFormEtappe(WKDaten->aktEtappe);
  CheckEtappeFeld();
  UseTable(TeilnDB, "Teiln");
  UseTable(TeamDB, "Team");
  UseTable(WorkDB, "Kat");
  // The reserve class gets no prizes, so it is filtered out.
  WorkDB.SetFilter("KatNr<>" + QString::number(ReserveKatNr));
  WorkDB.SetFiltered(true);

  tvWorkGridDB = AddView({
      .Name = "tvWorkGridDB",
      .Table = &WorkDB,
      .Columns =
          {
              {"KatNr", "Nr", 55, {}, coReadOnly, 1},
              {"KatKurz", "Kurz", 100, {}, coReadOnly},
              {"KatLang", "Lang", 240, {}, coReadOnly},
              {"Anz", "Anz", 60, GridInteger(), coUnbound | coReadOnly | coNoSort},
              {"PreisAnz#", "Anz Preise", 90, GridInteger(0, 9999), coKeep},
              {"EhrungZeit#", "Ehrung Zeit", 100, GridTimeOfDay(), coKeep},
          },
      .NoDataText = "Keine Kategorien gefunden",
  });
  tvWorkGridDB->Column("Anz")->OnGetText = [this](const TGridRecord &kat) {
    // A class that is missing from the list shows 0.
    return QString::number(KatAnzListe.value(kat.Int("KatNr")));
  };
}

void TZRZielPreiseForm::OpenDatabase()
{
  TBaseWorkForm::OpenDatabase();
  // The count reads the runner and team tables, so it follows the base call that opens the
  // database.
  CalcKatAnz();
}

void TZRZielPreiseForm::CalcKatAnz()
{
  KatAnzListe = ::CalcKatAnz(TeilnDB, TeamDB, FormEtappe);
  // No record changes when the counts do, so the repaint has to be requested here.
  tvWorkGridDB->viewport()->update();
}

void TZRZielPreiseForm::UpdateForm()
{
  TBaseWorkForm::UpdateForm();
  CalcKatAnz();
}

void TZRZielPreiseForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg != TFormMsg::PrizeListDone)
    TBaseWorkForm::HandleFormMessage(message);
  else if (!FGeaendert) // what the user is typing stays
    UpdateForm();
}

void TZRZielPreiseForm::EingabePruefen()
{
  // The number of prizes is checked only once a ceremony time is entered; without one it may stay
  // open.
  if (!WorkDB.IsNull(Feld::EhrungZeit[FormEtappe]))
    CheckSpalteEingabe(tvWorkGridDB->Column("PreisAnz#"));
}

void TZRZielPreiseForm::miPruefenClick()
{
  constexpr int RptPreise = 5160001;
  // Set before the report is opened, so that the form is already known while it starts.
  AppCfg->HLAstZRZielPreiseForm = this;
  OpenReport(RptPreise);
}
