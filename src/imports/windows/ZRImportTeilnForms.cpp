/*
 * Two dialogs that import runners, on a common base with a switch for one-day files. The switch
 * decides which layout id the CSV check expects, and it can be changed only if IsMTWK() holds and
 * the format is not XML. The entries dialog adds settings for late entries and the use of the
 * archive, and saves the event's settings before the base class saves its own. The competitors
 * dialog adds a choice for categories and the time format.
 */
#include "imports/windows/ZRImportTeilnForms.h"

#include "eventdb/archive/ArchivDaten.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/files/IniFile.h"

static const TFormRegistration<TZRMldImportForm> MeldungenRegistration;
static const TFormRegistration<TZRImportTeilnehmerForm> TeilnehmerRegistration;

static constexpr int MeldungenHelp = 2140;

// --- both

void TZRImportTeilnBaseForm::BuildFormat(TBuild &csv)
{
  fld_ZRFormat = Schalter(csv, "fld_ZRFormat", "Export-Datei eines Eintages-OLs", "SingleDay", !WKDaten->IsMTWK());
  // The stored value may be off, so without IsMTWK() the switch is forced on, and CSVId gives
  // "0001_V12". UpdateImportTyp keeps it disabled from then on.
  if (!WKDaten->IsMTWK())
    fld_ZRFormat->setChecked(true);
  Eintrag({}, [this] {
    return WKDaten->IsMTWK() && !IsXML() && fld_ZRFormat->isChecked()
               ? MLTranslate("E_Stage") + " " + QString::number(WKDaten->aktEtappe)
               : QString();
  });
}

void TZRImportTeilnBaseForm::UpdateImportTyp()
{
  TOLImportBaseForm::UpdateImportTyp();
  fld_ZRFormat->setEnabled(WKDaten->IsMTWK() && !IsXML());
}

QString TZRImportTeilnBaseForm::CSVId() const
{
  return fld_ZRFormat->isChecked() ? "0001_V12" : "0002_V12";
}

void TZRImportTeilnBaseForm::BuildTeilnWahl(TBuild &page)
{
  Wahl(page, "gb_Teiln", "Teilnehmers", "Action", TeilnAktionen(), "0");
  Wahl(page, "gb_TeilnIdent", "Teilnehmer identifizieren mit", "IdentField",
       {{"rb_IdentDBIdNr", "Datenbank Id", "DBIdNr"},
        {"rb_IdentName", "Name", "Name"},
        {"rb_IdentStartNr", "Startnummer", "StartNr"},
        {"rb_IdentChipNr", "Chip", "ChipNr"},
        {"rb_IdentEntryIdNr", "Melde Id", "EntryIdNr"}},
       "DBIdNr");
}

// --- entries

void TZRMldImportForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Meldungen importieren");
  HelpContext = MeldungenHelp;
  TBuild teiln = page.Row();
  BuildTeilnWahl(teiln);
  TBuild rest = page.Row();
  BuildNachmeldungen(rest.Panel("gb_NAchmeldungen", "Nachmeldungen"));
  TBuild clubs = ClubWahl(rest, "0");
  fld_MldMitArchiv = Schalter(clubs, "fld_MldMitArchiv", "Aus dem Archiv einfuegen", "UseArchive", false);
  TBuild archiv = clubs.Indented();
  fld_UseArchivClubNr = Schalter(archiv, "fld_UseArchivClubNr", "Club-Nr. uebernehmen", "UseArchiveClubNo", true);
  // Covers later clicks only; the first state comes from UpdateImportTyp, which the base DoInit
  // calls.
  Connect(fld_MldMitArchiv, &TVNCheckbox::Changed, this,
          [this] { fld_UseArchivClubNr->setEnabled(fld_MldMitArchiv->isChecked()); });
  Eintrag({}, [] { return MLTranslate("Kategorien") + ": " + MLTranslate("Vorhandene benutzen"); });
}

void TZRMldImportForm::BuildNachmeldungen(TBuild group)
{
  group.Add(VN(fld_MldLateDatum), "Meldungen ab (leer = alle)");
  group.Add(VN(fld_MldCalcStart), "Startzeit berechnen");
  TBuild start = group.Indented();
  start.Add(VN(rb_MldCalcStartVorn), "Vorne");
  start.Beside(VN(rb_MldCalcStartHinten), "Hinten");
  group.Add(VN(fld_MldUseStgAdd), "Startgeld-Zuschlag addieren");
  TBuild betrag = group.Indented();
  betrag.Add(VN(fld_StgAdd))->setMaximumWidth(80);
  betrag.Beside(VN(fld_StgAddUnit))->addItems({"%", LocaleFormats().CurrencySymbol});
  Link(fld_MldCalcStart, AppCfg->MldCalcStart);
  Link(fld_MldUseStgAdd, AppCfg->MldUseStgAdd);
  Link(rb_MldCalcStartVorn, AppCfg->MldCalcStartVorn);
  Link(fld_StgAdd, WKDaten->StgAdd);
  Link(fld_StgAddUnit, WKDaten->StgAddUnit);
  Link(fld_MldLateDatum, WKDaten->MldLateDatum);
  // Only the button for "Vorne" is linked, so its counterpart is checked by hand when the setting
  // is off.
  rb_MldCalcStartHinten->setChecked(!AppCfg->MldCalcStartVorn);
  // The group is found by its object name, so the spelling must match the one in BuildWahl,
  // capital A included.
  Eintrag({},
          [this] { return findChild<QWidget *>("gb_NAchmeldungen")->isHidden() ? QString() : NachmeldungenZeile(); });
}

QString TZRMldImportForm::NachmeldungenZeile() const
{
  const QString datum = fld_MldLateDatum->text();
  QStringList teile{MLTranslate("Nachmeldungen")};
  // The date is named only for XML and only when a start time or a surcharge is to be worked out.
  // With XML, no date, the start time at the front and no surcharge, the untranslated line is
  // "Nachmeldungen, Meldungen ab (leer = alle): Alle, Startzeit berechnen: Vorne,
  // Startgeld-Zuschlag addieren: Nein".
  if (IsXML() && (fld_MldCalcStart->isChecked() || fld_MldUseStgAdd->isChecked()))
    teile += MLTranslate("Meldungen ab (leer = alle)") + ": " + (datum.isEmpty() ? MLTranslate("Alle") : datum);
  teile += fld_MldCalcStart->text() + ": " +
           (fld_MldCalcStart->isChecked()
                ? (rb_MldCalcStartVorn->isChecked() ? rb_MldCalcStartVorn : rb_MldCalcStartHinten)->text()
                : MLTranslate("Nein"));
  if (!fld_MldUseStgAdd->isHidden())
    teile += fld_MldUseStgAdd->text() + ": " +
             (fld_MldUseStgAdd->isChecked() ? fld_StgAdd->text() + fld_StgAddUnit->currentText() : MLTranslate("Nein"));
  return teile.join(", ");
}

void TZRMldImportForm::UpdateImportTyp()
{
  TZRImportTeilnBaseForm::UpdateImportTyp();
  fld_MldLateDatum->setEnabled(IsXML());
  fld_UseArchivClubNr->setEnabled(fld_MldMitArchiv->isChecked());
}

void TZRMldImportForm::EingabePruefen()
{
  TZRImportTeilnBaseForm::EingabePruefen();
  // The archive comes last, so a wrong file is reported before the archive is opened, and it is
  // not needed at all without the switch.
  if (fld_MldMitArchiv->isChecked())
    CheckArchiv();
}

void TZRMldImportForm::CheckArchiv()
{
  if (AppCfg->LAstArchivVerz.isEmpty())
    FehlerDlgAbort(this, "Kein Archiv ausgewaehlt");
  OpenWKDaten<TArchivDaten>(AppCfg->LAstArchivVerz);
}

void TZRMldImportForm::DoOK()
{
  // Surcharge, unit and late date are linked to WKDaten, not to AppCfg, which is what the base
  // class writes, so the event is saved here.
  WKDaten->WriteWKCfg(MeldungenHelp);
  TZRImportTeilnBaseForm::DoOK();
}

// --- competitors

void TZRImportTeilnehmerForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Teilnehmer importieren");
  HelpContext = 7040;
  TBuild teiln = page.Row();
  BuildTeilnWahl(teiln);
  TBuild stamm = page.Row();
  // Takes the default "1", so clubs are deleted and created anew unless another choice is stored;
  // the entries dialog passes "0".
  ClubWahl(stamm);
  Wahl(stamm, "gb_Kat", "Kategorien", "ClassNew",
       {{"rb_KatUse", "Vorhandene benutzen", "0"}, {"rb_KatNeu", "Loeschen und neu erzeugen", "1"}}, "1");
  stamm.Panel("gb_ZeitFormat", "Zeitformat").Add(VN(fld_ZeitFormat));
  // The stored number is the position in the list, taken from currentIndex and read back as a
  // TWKZeitFormat, so the order of the list and the values of the type must agree. SSMMSS holds
  // when no number is stored.
  fld_ZeitFormat->SetWKZeitFormat(
      TWKZeitFormat(TIniFile(ImportHandler->IniFilename).ReadInteger("Import", "TimeFormat", SSMMSS)));
  Eintrag([this] { Store("TimeFormat", QString::number(fld_ZeitFormat->currentIndex())); },
          [this] { return MLTranslate("Zeitformat") + ": " + fld_ZeitFormat->currentText(); });
}
