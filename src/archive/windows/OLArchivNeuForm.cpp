/*
 * Asks for the folder, title and date of a new archive and then creates it. EingabePruefen turns
 * the fields into the full path in NeuArchivVerz, which DoOK uses as it stands, so the check has
 * to run before it. Until the user types a folder name, the folder follows the title.
 */
#include "archive/windows/OLArchivNeuForm.h"

#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/SystemHelpers.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "shell/events/DatenArt.h"
#include "shell/events/WKQuestions.h"

static const TFormRegistration<TOLArchivNeuForm> Registration;

void TOLArchivNeuForm::BuildControls(TBuild &page)
{
  constexpr int NameWidth = 380;
  setWindowTitle("Neues Archiv anlegen");
  HelpContext = 8050;
  TBuild archiv = page.Panel("gb_Archiv", "Archiv");
  archiv.Add(VN(fld_aktArchivDatenVerz), "Stamm-Ordner")->setReadOnly(true);
  archiv.Add(VN(fld_aktArchivVerz), "Archiv-Ordner");
  // textEdited comes only from typing, not from setText, so filling in the folder from the title
  // below leaves the flag alone.
  Connect(fld_aktArchivVerz, &QLineEdit::textEdited, this, [this] { IsVerzEdited = true; });
  archiv.Add(VN(fld_WKBez), "Bezeichnung", "", [this] {
    if (!IsVerzEdited)
      fld_aktArchivVerz->setText(MakeShortFileName(fld_WKBez->text()));
  });
  fld_WKBez->SetMaxLength(60);
  fld_WKBez->setMinimumWidth(NameWidth);
  archiv.Add(VN(fld_nzDatum), "Datum");
}

void TOLArchivNeuForm::DoInit()
{
  fld_aktArchivDatenVerz->setText(AppCfg->aktArchivDatenVerz);
  fld_WKBez->setText(MLTranslate("Neues Archiv"));
  fld_nzDatum->SetDate(QDate::currentDate());
}

void TOLArchivNeuForm::DoAfterShow()
{
  fld_aktArchivDatenVerz->ShowTextRight();
  fld_WKBez->setFocus();
  fld_WKBez->selectAll();
}

void TOLArchivNeuForm::EingabePruefen()
{
  // The shortened name goes back into the field first, so that the checks and the path below use
  // the text the user sees.
  fld_aktArchivVerz->setText(MakeShortFileName(fld_aktArchivVerz->text()));
  CheckFeldEingabe(fld_aktArchivVerz);
  CheckFeldEingabe(fld_WKBez);
  // An empty date goes to the ordinary field check; only text that is no valid date gets this
  // message.
  if (!fld_nzDatum->text().isEmpty() && !fld_nzDatum->IsValid())
    AddFeldFehler(fld_nzDatum, "Datum fehlerhaft");
  else
    CheckFeldEingabe(fld_nzDatum);
  if (fld_aktArchivVerz->text().endsWith("_R")) // marks the log folders of events on a server
    AddFeldFehler(fld_aktArchivVerz, "Dieser Name ist nicht erlaubt fuer Wettkampf-Ordner");
  AbortOnFehler();
  NeuArchivVerz = JoinPath(AppCfg->aktArchivDatenVerz, fld_aktArchivVerz->text());
  ConfirmServerChange(this, NeuArchivVerz);
  ConfirmOverwrite(this, NeuArchivVerz, TDatenArt::Archiv);
}

void TOLArchivNeuForm::DoOK()
{
  DBLocaleId = SystemTableLocale();
  TArchivDaten archiv;
  // The archive has to be created before Open, and title and date are set on the opened one just
  // before WriteWKCfg.
  archiv.CreateNeuesArchiv(NeuArchivVerz);
  archiv.Open(NeuArchivVerz);
  archiv.Bez = fld_WKBez->text();
  archiv.NzDatum = fld_nzDatum->Date().startOfDay();
  archiv.WriteWKCfg();
  TTable katTyp = archiv.CreateWKTable("KatTyp");
  OpenDBTable(katTyp);
  TArchivDaten::InitArKatTypDB(katTyp);
  TDatenArt(TDatenArt::Archiv).MakeCurrent(NeuArchivVerz);
}
