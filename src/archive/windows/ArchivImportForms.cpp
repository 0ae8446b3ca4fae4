#include "archive/windows/ArchivImportForms.h"

#include "foundation/controls/VNNumberEdits.h"
#include "platform/files/IniFile.h"
#include "shell/events/OLWKSichernForm.h"

static const TFormRegistration<TOLArchivImportTeilnehmerForm, TOLArchivImportKategorienForm, TOLArchivImportClubsForm>
    Registration;

void TOLArchivImportTeilnehmerForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Teilnehmer in das Archiv importieren");
  HelpContext = 8100;
  TBuild teiln = page.Row();
  TBuild aktionen = Wahl(teiln, "gb_Teiln", "Teilnehmers", "Action", TeilnAktionen(), "3");
  Wahl(teiln, "gb_TeilnIdent", "Teilnehmer identifizieren mit", "IdentField",
       {{"rb_IdentDBIdNr", "Datenbank Id", "DBIdNr"},
        {"rb_IdentName", "Name", "Name"},
        {"rb_IdentChipNrEmit", "Chipnr Emit", "ChipNrEmit"},
        {"rb_IdentChipNr", "Chipnr SPORTIdent", "ChipNr"}},
       "DBIdNr");
  TBuild stamm = page.Row();
  const QList<QWidget *> gruppen{
      ClubWahl(stamm).Container(),
      Wahl(stamm, "gb_Kat", "Kategorien", "ClassNew",
           {{"rb_KatUse", "Vorhandene benutzen", "0"}, {"rb_KatNeu", "Loeschen und neu erzeugen", "1"}}, "1")
          .Container()};
  AddArchivBez(page);

  // They are deleted only together with all runners.
  auto *neu = aktionen.Container()->findChild<TVNRadioButton *>("rb_TeilnNeu");
  const auto enable = [this, gruppen, neu] {
    for (QWidget *gruppe : gruppen)
      gruppe->setEnabled(neu->isChecked());
    for (const char *name : {"rb_ClubUse", "rb_KatUse"})
      if (!neu->isChecked())
        findChild<TVNRadioButton *>(name)->setChecked(true);
  };
  Connect(neu, &QAbstractButton::toggled, this, enable);
  enable();
}

void TOLArchivImportKategorienForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Kategorien in das Archiv importieren");
  HelpContext = 8110;
  BuildKatWahl(page, "3");
  AddArchivBez(page);
}

void TOLArchivImportClubsForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Vereine in das Archiv importieren");
  HelpContext = 8120;
  BuildClubWahl(page, "3");
  TBuild grenze = page.Panel("gb_Grenze", "Einschraenkung des Imports");
  fld_DoMAxImportClubNr =
      Schalter(grenze, "fld_DoMAxImportClubNr", "Vereine nicht importieren mit Clubnummer ab", "DomaxImpClubNo", false);
  grenze.Beside(VN(fld_maxImportClubNr))
      ->SetValue(TIniFile(ImportHandler->IniFilename).ReadInteger("Import", "maxImpClubNo", 100000));
  fld_maxImportClubNr->setEnabled(fld_DoMAxImportClubNr->isChecked());
  Connect(fld_DoMAxImportClubNr, &TVNCheckbox::Changed, this,
          [this] { fld_maxImportClubNr->setEnabled(fld_DoMAxImportClubNr->isChecked()); });
  Eintrag([this] { Store("maxImpClubNo", fld_maxImportClubNr->text()); },
          [this] {
            return fld_DoMAxImportClubNr->isChecked()
                       ? fld_DoMAxImportClubNr->text() + " " + fld_maxImportClubNr->text()
                       : QString();
          });
  AddArchivBez(page);
}

void TOLArchivImportClubsForm::EingabePruefen()
{
  if (fld_DoMAxImportClubNr->isChecked())
    CheckFeldEingabe(fld_maxImportClubNr);
  AbortOnFehler();
  TArchivFenster::EingabePruefen();
}
