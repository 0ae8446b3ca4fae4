#include "courses/windows/TolvaBahnKategorienForm.h"

#include "courses/Bahnen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/grid/GridPick.h"

static const TFormRegistration<TTolvaBahnKategorienForm> Registration;

void TTolvaBahnKategorienForm::BuildCommands(TBuild &menu)
{
  TZRBahnKategorienForm::BuildCommands(menu);
  const TZuordnung regel{"Regel auf mehrere Kategorien zuordnen",
                         "- Markieren Sie mehrere Kategorien",
                         "- Waehlen Sie bei der letzten Kategorie die Regel und geben Sie das Zeitlimit ein",
                         {"ZeitLimit#", "ScoRegel#"}};
  menu.Item(VN(miAutoAssignRegel), "Regel zuordnen", regel.Caption, "", [this, regel] { StartAssign(regel); });
}

void TTolvaBahnKategorienForm::BuildViews()
{
  UseTable(RegelDB, Tabelle::ScoRegel);
  TZRBahnKategorienForm::BuildViews();
  tvWorkGridDB->RemoveColumn(tvWorkGridDB->Column("BahnIndividuell#"));
  const TGridColumns liste{{"IdNr", "Nr", 45}, {"Name", "Bezeichnung", 170, {}, coNone, 1}};
  tvWorkGridDB->AddColumns({
      {"ZeitLimit#", "Zeitlimit", 140, GridZeitlimit(), coKeep},
      {"ScoRegel#", "Regel", 170, GridLookup(&RegelDB, "IdNr", "Name", liste), coKeep},
  });
  miFormate->show();
  gb_NameLayout->hide();
  fld_ZeitAbs->hide();
}

void TTolvaBahnKategorienForm::ReadSettings()
{
  TZRBahnKategorienForm::ReadSettings();
  fld_ZeitAbs->SetWKZeitAbs(false);
}

// The limit is a duration: it has nothing to do with the zero time, and is never negative.
void TTolvaBahnKategorienForm::UpdateWKZeitSpalte()
{
  TGridColumn *spalte = tvWorkGridDB->Column("ZeitLimit#");
  spalte->EditorAs<TVNDXWKZeitEditProperties>()->SetFormat(fld_ZeitFormat->WKZeitFormat(), false, 0);
  spalte->SetCaption(MLTranslate("Zeitlimit") + " (" + fld_ZeitFormat->currentText() + ")"); // 1:00 is one minute
  tvWorkGridDB->viewport()->update();
}

void TTolvaBahnKategorienForm::UpdateForm()
{
  TZRBahnKategorienForm::UpdateForm();
  CheckVollst();
}

void TTolvaBahnKategorienForm::UpdateMenuExtra()
{
  TZRBahnKategorienForm::UpdateMenuExtra();
  miAutoAssignRegel->setEnabled(!AutoAssigning() && !FGeaendert);
}

void TTolvaBahnKategorienForm::EingabePruefen()
{
  const QStringList required = AutoAssigning() ? QStringList{AutoSpalten.last()} // a rule may be given without a limit
                                               : QStringList{"BahnNr#", "ZeitLimit#", "ScoRegel#"};
  for (const QString &name : required)
    CheckSpalteEingabe(tvWorkGridDB->Column(name));
}

void TTolvaBahnKategorienForm::WriteWithPost()
{
  FLimits = WKDaten->GetZeitlimits(FormEtappe);
  TZRBahnKategorienForm::WriteWithPost();
}

void TTolvaBahnKategorienForm::WorkDBAfterPost(TTable &table)
{
  TZRBahnKategorienForm::WorkDBAfterPost(table);
  const QString neueDauer = WKDaten->FolgeZeitlimits(FormEtappe, FLimits);
  if (neueDauer.isEmpty())
    return;
  WKDaten->CheckEtappeStempelZeiten(FormEtappe);
  MeldungDlg(this, windowTitle(), neueDauer);
}

void TTolvaBahnKategorienForm::btn_AutoAssignOKClick()
{
  TZRBahnKategorienForm::btn_AutoAssignOKClick();
  CheckVollst();
}

void TTolvaBahnKategorienForm::CheckVollst()
{
  if (!SindKategorienVollstaendig(FormEtappe))
    MeldungDlg(this, windowTitle(), "Bei einige Kategorien sind die Angaben nicht vollstaendig.");
}
