#include "entries/lists/ZRRptMldMeldungenForms.h"

#include "entries/lists/AdressAuswahl.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/export/OLExport.h"
#include "platform/grid/GridView.h"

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
