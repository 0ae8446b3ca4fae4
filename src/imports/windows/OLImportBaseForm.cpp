/*
 * Builds the dialog that collects the settings of an import, checks them and stores them.
 * BuildControls makes the settings handler first, then the groups for file and format, and last
 * those of the derived dialog. Groups of choices register an entry in FEintraege, a pair of
 * functions: one stores the choice, the other gives its line for the protocol. On OK,
 * EingabePruefen tests the input, and DoOK goes through the entries twice, first for the lines and
 * then for the stores.
 */
#include "imports/windows/OLImportBaseForm.h"

#include "eventdb/event/UrWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/settings/FormIni.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/TextFile.h"
#include "shell/forms/VNFileForm.h"

#include <QFileInfo>

void TOLImportBaseForm::BuildControls(TBuild &page)
{
  // This has to come first: Wahl and Schalter read the stored choices from the handler's file
  // while they build.
  ImportHandler.emplace(GetReportIniName(FormArgument.toString()));
  ImportHandler->ReadFromIni();

  page.Panel("gb_Datei", "Datei").Add(VN(fld_Dateiname));
  fld_Dateiname->SetRightButton("DateiAuswaehlen", "Datei auswaehlen");
  fld_Dateiname->setMinimumWidth(420);
  Connect(fld_Dateiname, &TVNCustomEdit::RightButtonClick, this, [this] {
    QString name = DequoteStr(fld_Dateiname->text(), '"');
    if (SelectFile(this, name, {Endung()}, true, false))
      fld_Dateiname->setText(name);
  });
  TBuild format = page.Panel("gb_Dateiformat", "Dateiformat");
  format.Add(VN(rb_XML), "XML IOF-Standard");
  format.Add(VN(rb_CSV), CSVCaption());
  TBuild csv = format.Indented();
  csv.Container()->setVisible(MitTrennzeichen());
  CSVFormat.Build(csv);
  BuildFormat(csv);
  BuildWeitereFormate(format);
  // There is no store function, since DoOK saves the format itself. The text is put together only
  // when DoOK asks for it, so it shows the final choice.
  Eintrag({}, [this, group = format.Container()] {
    QStringList zeile;
    if (!group->isVisible()) // there is nothing to choose
      return QString();
    for (const auto *button : group->findChildren<TVNRadioButton *>())
      if (button->isChecked())
        zeile += button->text();
    if (IsCSV() && MitTrennzeichen())
      zeile += CSVFormat.Text();
    return zeile.join(" / ");
  });
  BuildWahl(page);
}

void TOLImportBaseForm::DoInit()
{
  // Without XML the CSV button is checked whatever was stored, so the choice does not rest on a
  // hidden button.
  rb_XML->setVisible(MitXML());
  (MitXML() && ImportHandler->ImportTyp == TExportTyp::XML ? rb_XML : rb_CSV)->setChecked(true);
  // The buttons were set before this connection, so the first update has to be called by hand.
  // Watching rb_XML is enough for a change between XML and CSV, but not between two other formats.
  Connect(rb_XML, &QAbstractButton::toggled, this, &TOLImportBaseForm::UpdateImportTyp);
  UpdateImportTyp();
}

void TOLImportBaseForm::UpdateImportTyp()
{
  CSVFormat.SetEnabled(IsCSV() && MitTrennzeichen());
  // Only an empty field or the untouched suggestion is replaced. If a.xml was suggested and still
  // stands there, a change to CSV puts in the CSV name; if the user has typed b.xml, it stays.
  if (!fld_Dateiname->text().isEmpty() && fld_Dateiname->text() != FVorschlag)
    return; // a file that was chosen before its format
  const QString name = Dateiname();
  FVorschlag = name.isEmpty() ? AppCfg->aktDatenVerz : name;
  fld_Dateiname->setText(FVorschlag);
}

TBuild TOLImportBaseForm::Wahl(TBuild &page, const char *name, const MLText &caption, const QString &key,
                               const QList<TMoeglich> &moeglich, const QString &standard)
{
  auto *box = page.Add<TVNGroupbox>(name, caption);
  TBuild group(box);
  const QString stored = TIniFile(ImportHandler->IniFilename).ReadString("Import", key);
  // A stored value counts only if it is one of the choices. With the choices "3" and "0" and the
  // standard "0", a stored "3" checks the first button, while a stored "7" fits none and the
  // second is checked.
  const bool isStored = std::ranges::any_of(moeglich, [&](const TMoeglich &eine) { return eine.Wert == stored; });
  QList<std::pair<TVNRadioButton *, QString>> buttons;
  for (const TMoeglich &eine : moeglich) {
    buttons.emplaceBack(group.Add<TVNRadioButton>(eine.Name, eine.Caption), eine.Wert);
    if (eine.Wert == stored || (eine.Wert == standard && !isStored))
      buttons.last().first->setChecked(true);
  }
  // Holds a copy of the list, because it is called long after Wahl has returned. One button must
  // be checked by then, so the standard has to be a value from the list.
  const auto chosen = [buttons] {
    return *std::ranges::find_if(buttons, [](const auto &button) { return button.first->isChecked(); });
  };
  // A hidden group gives no line but still stores its value. isVisible is also false when a parent
  // is hidden, so the lines must be fetched while the dialog is on screen.
  Eintrag([this, key, chosen] { Store(key, chosen().second); },
          [box, chosen] { return box->isVisible() ? box->Caption() + ": " + chosen().first->text() : QString(); });
  return group;
}

TVNCheckbox *TOLImportBaseForm::Schalter(TBuild &group, const char *name, const MLText &caption, const QString &key,
                                         bool standard)
{
  auto *box = group.Add<TVNCheckbox>(name, caption);
  box->setChecked(TIniFile(ImportHandler->IniFilename).ReadBool("Import", key, standard));
  Eintrag([this, key, box] { Store(key, box->isChecked() ? "1" : "0"); },
          [box] {
            return box->isVisible() ? box->text() + ": " + MLTranslate(box->isChecked() ? "Ja" : "Nein") : QString();
          });
  return box;
}

QList<TMoeglich> TOLImportBaseForm::TeilnAktionen()
{
  // The value is stored, not the position: buttons can change places, but a value must keep its
  // meaning.
  return {{"rb_TeilnAddUpdate", "Hinzufuegen und aendern", "3"},
          {"rb_TeilnNeu", "Loeschen und neu erzeugen", "0"},
          {"rb_TeilnAddAlle", "Alle neu hinzufuegen", "4"},
          {"rb_TeilnUpdate", "Nur vorhandene aendern", "1"},
          {"rb_TeilnAdd", "Nur neue hinzufuegen", "2"}};
}

TBuild TOLImportBaseForm::ClubWahl(TBuild &page, const QString &standard)
{
  return Wahl(page, "gb_Club", "Vereine", "ClubNew",
              {{"rb_ClubUse", "Vorhandene benutzen", "0"}, {"rb_ClubNeu", "Loeschen und neu erzeugen", "1"}}, standard);
}

void TOLImportBaseForm::BuildKatWahl(TBuild &page, const QString &standardAktion)
{
  Wahl(page, "gb_Kat", "Kategorien", "Action",
       {{"rb_KatAddUpdate", "Hinzufuegen und aendern", "3"},
        {"rb_KatNeu", "Loeschen und neu erzeugen", "0"},
        {"rb_KatUpdate", "Nur vorhandene aendern", "1"}},
       standardAktion);
  Wahl(page, "gb_KatIdent", "Kategorien identifizieren mit", "IdentField",
       {{"rb_IdentKatNr", "Kategorien-Nr.", "KatNr"}, {"rb_IdentKatKurz", "Kurzbezeichnung", "KatKurz"}}, "KatNr");
}

void TOLImportBaseForm::BuildClubWahl(TBuild &page, const QString &standardAktion)
{
  // Uses the same keys "Action" and "IdentField" as BuildKatWahl, so a dialog can have only one of
  // the two; the later store would overwrite the earlier. ClubWahl has its own key and can stand
  // beside either.
  Wahl(page, "gb_Club", "Vereine", "Action",
       {{"rb_ClubAddUpdate", "Hinzufuegen und aendern", "3"},
        {"rb_ClubNeu", "Loeschen und neu erzeugen", "0"},
        {"rb_ClubUpdate", "Nur vorhandene aendern", "1"}},
       standardAktion);
  Wahl(page, "gb_ClubIdent", "Vereine identifizieren mit", "IdentField",
       {{"rb_IdentClubNr", "Club-Nr.", "ClubNr"}, {"rb_IdentOrtAbk", "Ort+Abk", "OrtAbk"}}, "ClubNr");
}

void TOLImportBaseForm::Store(const QString &key, const QString &wert) const
{
  TIniFile ini(ImportHandler->IniFilename);
  ini.WriteString("Import", key, wert);
  ini.Save();
}

void TOLImportBaseForm::Eintrag(const std::function<void()> &store, const std::function<QString()> &zeile)
{
  FEintraege += {store, zeile};
}

void TOLImportBaseForm::EingabePruefen()
{
  CheckFeldEingabe(fld_Dateiname);
  if (CSVFormat.fld_CSVDelimiterChar->isEnabled())
    CheckFeldEingabe(CSVFormat.fld_CSVDelimiterChar);
  // The checks build on each other: CheckFormat reads the file, so errors from the fields and from
  // CheckDatei must have stopped the dialog before.
  AbortOnFehler();
  CheckDatei();
  AbortOnFehler();
  if (IsCSV())
    CheckFormat();
}

void TOLImportBaseForm::CheckDatei()
{
  // The completed name goes back into the field, so that DoOK stores the very name that was
  // checked.
  fld_Dateiname->setText(TypedFile(fld_Dateiname->text(), FVorschlag));
  const QFileInfo file(fld_Dateiname->text());
  if (file.isDir())
    AddFeldFehler(fld_Dateiname, "Geben Sie bitte einen Dateinamen an!");
  else if (!QFileInfo(file.path()).isDir())
    AddFeldFehler(fld_Dateiname, "Ordner nicht gefunden");
  else if (!file.exists())
    AddFeldFehler(fld_Dateiname, "Datei nicht gefunden");
}

bool TOLImportBaseForm::IstFormat(const QString &layout) const
{
  return layout == Daten()->App + CSVId();
}

// A spreadsheet may have put the name of the layout into quotes.
void TOLImportBaseForm::CheckFormat()
{
  if (!MitTrennzeichen())
    return;
  constexpr int shown = 30;
  QString line;
  try {
    // value(0) gives an empty string for a file without lines, where an index would reach past the
    // end.
    line = ReadLines(fld_Dateiname->text()).value(0);
  } catch (const EFileError &error) {
    FehlerDlgAbort(this, MLTranslate("Datei konnte nicht geoeffnet werden:") + " " + error.Message);
  }
  int position = 1;
  if (!IstFormat(GetCSVField(line, position, CSVFormat.Delimiter(), GetCSVQuote())))
    FehlerDlgAbort(this, MLTranslate("Falsches Format der Import-Datei") + ":\r\n" + line.left(shown) + "...");
}

void TOLImportBaseForm::DoOK()
{
  ImportHandler->ImportTyp = IsXML() ? TExportTyp::XML : TExportTyp::CSV;
  // Dateiname() returns a reference, so this writes the name of the chosen format only and leaves
  // the names of the other formats alone.
  Dateiname() = fld_Dateiname->text();
  if (IsCSV() && MitTrennzeichen())
    CSVFormat.Store();
  ImportHandler->ImportOptions.clear();
  for (const TEintrag &eintrag : FEintraege)
    ImportHandler->ImportOptions += eintrag.Zeile();
  ImportHandler->WriteToIni();
  // Entries registered with {} only speak for the protocol and have nothing to store.
  for (const TEintrag &eintrag : FEintraege)
    if (eintrag.Store)
      eintrag.Store();
  AppCfg->WriteAppCfg();
}
