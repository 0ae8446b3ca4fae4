/*
 * Three import dialogs that adapt the base class: the ranking list has no choices of its own, the
 * chip numbers need a way to identify the runner, and the Pirilae entries add fixed archive
 * settings. The Pirilae dialog also replaces the format check and opens the last used archive
 * there.
 */
#include "imports/windows/ZRImportAndereForms.h"

#include "eventdb/archive/ArchivDaten.h"
#include "foundation/settings/AppCfg.h"
#include "platform/files/TextFile.h"

#include <QFile>

static const TFormRegistration<TZRMldImportRanglisteForm> RanglisteRegistration;
static const TFormRegistration<TZRMldImportChipnrForm> ChipnrRegistration;
static const TFormRegistration<TZRMldImportFinForm> FinRegistration;

void TZRMldImportRanglisteForm::BuildWahl(TBuild &)
{
  setWindowTitle("Rangliste importieren");
  HelpContext = 2160;
}

void TZRMldImportRanglisteForm::DoInit()
{
  // Without a settings file there is no earlier choice to respect. The type must be set before the
  // base class picks the button from it.
  if (!QFile::exists(ImportHandler->IniFilename)) // most lists are XML
    ImportHandler->ImportTyp = TExportTyp::XML;
  TOLImportBaseForm::DoInit();
}

void TZRMldImportChipnrForm::BuildFormat(TBuild &csv)
{
  Schalter(csv, "fld_OverwriteChipNr", "Existierende Chipnummern ueberschreiben", "OverwriteChipnr", true);
}

void TZRMldImportChipnrForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Chipnummern importieren");
  HelpContext = 2220;
  Wahl(page, "gb_TeilnIdent", "Teilnehmer identifizieren mit", "IdentField",
       {{"rb_IdentIOFIdNr", "IOF Id", "IOFIdNr"}, {"rb_IdentDBIdNr", "Datenbank Id", "DBIdNr"}}, "IOFIdNr");
}

// Clubs always come from the archive, with their numbers.
void TZRMldImportFinForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Meldungen importieren - Finnland (Pirilae)");
  HelpContext = 2180;
  TBuild teiln = page.Row();
  Wahl(teiln, "gb_Teiln", "Teilnehmers", "Action", TeilnAktionen(), "3");
  Wahl(teiln, "gb_TeilnIdent", "Teilnehmer identifizieren mit", "IdentField",
       {{"rb_IdentDBIdNr", "Datenbank Id", "DBIdNr"},
        {"rb_IdentName", "Name", "Name"},
        {"rb_IdentChipNr", "Chip", "ChipNr"}},
       "DBIdNr");
  ClubWahl(page);
  // These settings have no control: each OK writes "1" and adds a fixed line to the protocol. Key
  // and caption are copied, as the functions run after BuildWahl has returned.
  const auto immer = [this](const QString &key, const MLText &caption) {
    Eintrag([this, key] { Store(key, "1"); },
            [caption] { return MLTranslate("Vereine") + " - " + MLTranslate(caption) + ": " + MLTranslate("Ja"); });
  };
  immer("UseArchive", "Aus dem Archiv einfuegen");
  immer("UseArchiveClubNo", "Club-Nr. uebernehmen");
}

void TZRMldImportFinForm::CheckFormat()
{
  constexpr int looked = 5;
  // One "=" within the first five lines is enough. A shorter file is searched as far as it goes,
  // and an empty one is refused.
  if (ReadLines(fld_Dateiname->text()).mid(0, looked).filter("=").isEmpty())
    FehlerDlgAbort(this, "Falsches Format der Import-Datei");
  if (AppCfg->LAstArchivVerz.isEmpty())
    FehlerDlgAbort(this, "Kein Archiv ausgewaehlt");
  OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
}

void TZRMldImportFinForm::DoOK()
{
  // Set before the base call, which ends by writing AppCfg.
  AppCfg->MldCalcStart = false;
  AppCfg->MldCalcStartVorn = true;
  TOLImportBaseForm::DoOK();
}
