#include "finish/lists/ZRRptZielMaximalZeitPruefenForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/Maximalzeit.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"

static const TFormRegistration<TZRRptZielMaximalZeitPruefenForm> Registration;

void TZRRptZielMaximalZeitPruefenForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5280;
  UseListen({{5280001, "Teilnehmer ueber der Maximalzeit aus der Wertung nehmen"}});
  UseLogWindow();
  fld_MT->setEnabled(false);
  TBuild row = UseStartLeiste("Diese Funktion ueberprueft zuerst, ob Teilnehmer ueber der Maximalzeit liegen.\\\\n"
                              "Pruefen Sie unten die Einstellungen.\\\\n"
                              "Klicken Sie dann auf Start!");
  row.Add(VN(btn_Start), "Start_Action", "", &TZRRptZielMaximalZeitPruefenForm::btn_StartClick);
  row.Add(VN(fld_MaxPruefzeit), "Maximale Laufzeit")->setMaximumWidth(110);
  fld_MaxPruefzeit->SetWert(AppCfg->maxPruefzeit);
  row.Stretch();
}

void TZRRptZielMaximalZeitPruefenForm::btn_StartClick()
{
  ClearFehler();
  CheckFeldEingabe(fld_MaxPruefzeit);
  AbortOnFehler();
  AppCfg->maxPruefzeit = fld_MaxPruefzeit->Wert();
  AppCfg->WriteAppCfg();
  Gefunden.clear();
  if (!DoRefresh() || Gefunden.isEmpty())
    return;
  QString text;
  if (FrageDlg(this, windowTitle(),
               "Es wurden Teilnehmer gefunden, die die Maximalzeit ueberschritten haben.\\\\n"
               "Sollen diese jetzt disqualifiziert werden?")) {
    RunDBStep([this] { StoreUeberMaximalzeit(FormEtappe, AppCfg->maxPruefzeit, Gefunden); });
    text = MLTranslate("***** Diese Teilnehmer wurden wegen Ueberschreitens der Maximalzeit disqualifiziert. *****");
    if (MainForm())
      PostFormMessage(MainForm(), TFormMsg::ReadoutsChanged);
  } else {
    text = MLTranslate("##### Diese Teilnehmer wurden NOCH NICHT disqualifiziert. #####");
  }
  WriteAbsatz(Fett + text);
  ReportWriter.WriteLog(" ", true);
}

void TZRRptZielMaximalZeitPruefenForm::DoBeforeLoad()
{
  ReportWriter.WriteLog(Fett + MLTranslate("Maximale Laufzeit") + "   " + fld_MaxPruefzeit->text());
  WriteLeer();
}

void TZRRptZielMaximalZeitPruefenForm::LoadReport()
{
  Gefunden = FindUeberMaximalzeit(FormEtappe, AppCfg->maxPruefzeit);
  for (const int idNr : std::as_const(Gefunden))
    if (TeilnDB.Locate("IdNr", idNr))
      LoadTeiln(idNr);
  if (Gefunden.isEmpty())
    WriteAbsatz(Fett + MLTranslate("##### Keine Teilnehmer gefunden, die die Maximalzeit ueberschritten haben. #####"));
}

void TZRRptZielMaximalZeitPruefenForm::LoadTeiln(int idNr)
{
  TZeile zeile = PersonZeile();
  if (!TeilnDB.IsNull("TeamIdNr"))
    zeile.Set(fidName, GetTeamNamesStr(TeilnDB, RefTeilnDB, NameLayout()));
  const TErgZeiten erg = WKDaten->CalcErgZeiten(true, TeilnDB, RefTeilnDB, RefTeamDB, FormEtappe, TErgRegeln::NachZeit);
  zeile.Set(fidZeit, ZeitText(erg.ErgZeit.Wert)).Write(idNr);
}
