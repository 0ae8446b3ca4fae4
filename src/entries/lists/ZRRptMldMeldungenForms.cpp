/*
 * Sets up the entry lists by class, by club and for single runners, and registers each with its
 * variant for all stages. The lines come from the shared base form; the lists differ in grouping,
 * selection and export. The list of single runners can also export the chip numbers of a stage:
 * ExportChips sets FIsChipExport and sends the job through the normal output, where the two CSV
 * methods ask that flag to choose between the chip columns and the usual ones.
 */
#include "entries/lists/ZRRptMldMeldungenForms.h"

#include "entries/lists/AdressAuswahl.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/export/ChipNrExport.h"
#include "eventdb/export/OLExport.h"
#include "foundation/controls/Menus.h"
#include "foundation/settings/AppCfg.h"
#include "platform/grid/GridView.h"

#include <QScopedValueRollback>

static const TFormRegistration<TZRRptMldMeldungenKategorienForm, TZRRptMldMeldungenKategorienMTForm,
                               TZRRptMldMeldungenClubsForm, TZRRptMldMeldungenClubsMTForm,
                               TZRRptMldMeldungenTeilnehmerForm, TZRRptMldMeldungenTeilnehmerMTForm>
    Registration;

// --- by class

void TZRRptMldMeldungenKategorienForm::InitReport()
{
  TZRRptMldMeldungenBaseForm::InitReport();
  UseListen({{2010004, "Meldungen nach Kategorien", "", mlMitTeams, TeilnLabelId}});
  UseGruppen(NachKategorien, {"Verein", "ClubNr"});
  UseXMLExport("EntryList");
}

// --- by club

void TZRRptMldMeldungenClubsForm::InitReport()
{
  TZRRptMldMeldungenBaseForm::InitReport();
  UseListen({{2010003, "Meldungen nach Vereinen", "", mlMitTeams, TeilnLabelId}});
  UseGruppen(NachVereinen, {"Kategorie", "KatNr"});
  UseXMLExport("EntryList");
  ReportWriter.AllowXML = true;
  UseEMails(2010203);
}

// Only version 2.0.3 has the entries inside their clubs.
void TZRRptMldMeldungenClubsForm::DoBeforeExportXML()
{
  // An empty header leaves the entries without a club element around them, as XML3 needs it.
  xmlxtHeader = ReportWriter.ExportTyp == TExportTyp::XML3 ? "" : "ClubEntry";
}

QString TZRRptMldMeldungenClubsForm::LoadExportXMLGroup(int clubNr)
{
  return LoadExportXMLClub(clubNr, ClubDB, AdressDB, xmlListenTyp);
}

// --- one by one

void TZRRptMldMeldungenTeilnehmerForm::InitReport()
{
  TZRRptMldMeldungenBaseForm::InitReport();
  UseListen({{2010005, "Meldungen - Teilnehmer einzeln", "", mlMitTeams, TeilnLabelId}});
  TeamCaption = "Meldungen - Mannschaften einzeln";
  UseEinzelAuswahl();
  UseXMLExport("EntryList");
}

// Call it after UseListen, since Ist asks for the mode of the list. A list without mlMitTeams
// drops the Accept filter. AddNurAdressen comes last because it works on the selection that
// UseAuswahl has set up.
void TZRRptMldMeldungenTeilnehmerForm::UseEinzelAuswahl()
{
  TAuswahl auswahl = EinzelAuswahl();
  if (!Ist(mlMitTeams))
    auswahl.Accept = {};
  AddAdressen(auswahl);
  UseAuswahl(auswahl);
  AddNurAdressen(*spAuswahl);
}

// The selection has no members of teams, so it could not tell who of them rents a chip.
void TZRRptMldMeldungenTeilnehmerForm::DoAfterCreate()
{
  fld_Rented->setEnabled(!HatTeams());
}

TZeile TZRRptMldMeldungenTeilnehmerForm::TeilnZeile(int lfdNr)
{
  TZeile zeile = TZRRptMldMeldungenBaseForm::TeilnZeile(lfdNr);
  zeile.Add(AdressFelder(TeilnDB.Value("AdressIdNr"), AdressDB, NameLayout()));
  return zeile;
}

// --- the cards of the stage, which an import reads again

void TZRRptMldMeldungenTeilnehmerForm::BuildCommands(TBuild &menu)
{
  constexpr int scoreAppId = 3;
  TZRRptMldMeldungenBaseForm::BuildCommands(menu);
  // This application keeps the export item as it is, without a submenu.
  if (AppCfg->AppId == scoreAppId)
    return;
  auto *smExport = new TVNSubMenu(this);
  smExport->setObjectName("smExport");
  miExport->SetSubMenu(smExport);
  TBuild items = TBuild(smExport).Panel("gb_Export", "Exportieren");
  items.Item("miExportStandardFormat", "Standard", "", "", [this] { RunOutput(agExport, true); });
  items.Item("miExportBckChips", "Zusatz-Chips", "", "", [this] { ExportChips(); });
}

// The export runs with changed settings: chip columns, CSV as the type and both XML formats off.
// The rollbacks put the old values back at the end of the scope, also after an exception, so that
// the next standard export is not taken for one of chips. RunOutput must therefore be done with
// them when it returns.
void TZRRptMldMeldungenTeilnehmerForm::ExportChips()
{
  const QScopedValueRollback<bool> chips(FIsChipExport, true), ohneXML(ReportWriter.AllowXML, false),
      ohneXML3(ReportWriter.AllowXML3, false);
  const QScopedValueRollback<TExportTyp> csv(ReportWriter.ExportTyp, TExportTyp::CSV);
  RunOutput(agExport, true);
}

QString TZRRptMldMeldungenTeilnehmerForm::LoadExportCSVLabel()
{
  if (!FIsChipExport)
    return TZRRptMldMeldungenBaseForm::LoadExportCSVLabel();
  TCSVColumns csv;
  TChipNrSatz satz;
  // Header and lines both go through ChipNrColumns, which keeps their columns in step. The empty
  // record serves just to name them.
  ChipNrColumns(csv, satz);
  return Daten()->InitCSVLabel("0031_V12") + csv.Line;
}

QString TZRRptMldMeldungenTeilnehmerForm::LoadExportCSVLine(int idNr)
{
  // Outside a chip export the test ends before TeilnDB is touched, and the base form makes the
  // line. In a chip export an unknown runner gives an empty text.
  if (!FIsChipExport || !TeilnDB.Locate("IdNr", idNr))
    return FIsChipExport ? QString() : TZRRptMldMeldungenBaseForm::LoadExportCSVLine(idNr);
  // A number of 0 or less means no chip and leaves the cell empty, while 7654 is written as it
  // stands.
  const auto nummer = [this](const QString &feld) { return TeilnDB.Int(feld) > 0 ? TeilnDB.Str(feld) : QString(); };
  TCSVColumns csv(TCSVColumns::Write);
  // The values are assigned by position, so their order has to follow the members of TChipNrSatz.
  TChipNrSatz satz{TeilnDB.Str("IOFIdNr"),
                   TeilnDB.Str("DBIdNr"),
                   TeilnDB.Str("Name"),
                   TeilnDB.Str("Vorname"),
                   nummer(Feld::ChipNr[FormEtappe]),
                   nummer(Feld::ChipNrBck[FormEtappe])};
  ChipNrColumns(csv, satz);
  return Daten()->InitCSVLine() + csv.Line;
}
