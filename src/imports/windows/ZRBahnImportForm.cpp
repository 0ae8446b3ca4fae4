/*
 * Extends the import dialog by two text formats, OCAD and Condes, each with a remembered file
 * name. ImportTyp is only set to XML or CSV, so the exact format is stored beside it under
 * "Format", and DoInit reads it back to check the right button. Dateiname chooses among four
 * names, through which the base class suggests and saves the right file.
 */
#include "imports/windows/ZRBahnImportForm.h"

#include "foundation/messages/MessageDlg.h"
#include "platform/files/IniFile.h"

static const TFormRegistration<TZRBahnImportForm> BahnImportRegistration;

TBahnFormat TZRBahnImportForm::Format() const
{
  return IsXML() ? bfXML : rb_Condes->isChecked() ? bfCondes : rb_OCAD->isChecked() ? bfOCAD : bfCSV;
}

QString &TZRBahnImportForm::Dateiname()
{
  // The two extra buttons are asked first, since the base class takes whatever is not XML for CSV.
  return rb_Condes->isChecked() ? CondesTxtFilename
         : rb_OCAD->isChecked() ? OCADTxtFilename
                                : TOLImportBaseForm::Dateiname();
}

void TZRBahnImportForm::BuildWeitereFormate(TBuild &format)
{
  format.Add(VN(rb_OCAD), "OCAD Export-Datei (Text)");
  format.Add(VN(rb_Condes), "Condes Export-Datei (Text)");
  // Runs after DoOK has assigned Dateiname(), so both names are current. The line is empty because
  // the entry of the format group already names the checked button.
  Eintrag(
      [this] {
        Store("Format", QString::number(Format()));
        Store("CondesTxtFile", CondesTxtFilename);
        Store("OCADTxtFile", OCADTxtFilename);
      },
      [] { return QString(); });
}

void TZRBahnImportForm::DoInit()
{
  const TIniFile ini(ImportHandler->IniFilename);
  const int format = ini.ReadInteger("Import", "Format", bfXML);
  CondesTxtFilename = ini.ReadString("Import", "CondesTxtFile");
  OCADTxtFilename = ini.ReadString("Import", "OCADTxtFile");
  // The base class picks its button by this type, so it is set before the call.
  ImportHandler->ImportTyp = format == bfXML ? TExportTyp::XML : TExportTyp::CSV;
  TOLImportBaseForm::DoInit();
  // rb_XML, the only button connected so far, does not toggle between CSV, OCAD and Condes.
  for (TVNRadioButton *button : {rb_Condes, rb_OCAD})
    Connect(button, &QAbstractButton::toggled, this, &TZRBahnImportForm::UpdateImportTyp);
  // Done after connecting, so that the toggle updates the file name. For bfOCAD the base class
  // first checks CSV and suggests its file; that text is still the untouched suggestion, so
  // OCADTxtFilename replaces it.
  if (format == bfCondes || format == bfOCAD)
    (format == bfCondes ? rb_Condes : rb_OCAD)->setChecked(true);
}

void TZRBahnImportForm::BuildWahl(TBuild &page)
{
  setWindowTitle("Bahnen importieren");
  HelpContext = 3100;
  TBuild bahnen = page.Row();
  Wahl(bahnen, "gb_Bahnen", "Bahnen", "Action",
       {{"rb_BahnNeu", "Loeschen und neu erzeugen", "0"},
        {"rb_BahnAddUpdate", "Hinzufuegen und aendern", "3"},
        {"rb_BahnAdd", "Alle neu hinzufuegen", "2"},
        {"rb_BahnUpdate", "Nur vorhandene aendern", "1"}},
       "0");
  Wahl(bahnen, "gb_BahnIdent", "Bahnen identifizieren mit", "IdentField",
       {{"rb_IdentBahnNr", "Bahn-Nr.", "BahnNr"}, {"rb_IdentBez", "Bezeichnung", "Bez"}}, "BahnNr");
  Wahl(page, "gb_Posten", "Postens", "ControlsNew",
       {{"rb_PostenNeu", "Loeschen und neu erzeugen", "1"}, {"rb_PostenUse", "Vorhandene benutzen", "0"}}, "1");
}

void TZRBahnImportForm::EingabePruefen()
{
  // Found by the name given in BuildWahl; the two must change together.
  const auto *neu = findChild<TVNRadioButton *>("rb_BahnNeu");
  if (neu->isChecked() &&
      !FrageDlg(this, neu->text(),
                "Alle vorhandenen Zuordnungen von Bahnen zu Kategorien oder Teilnehmern werden geloescht."))
    Abort();
  TOLImportBaseForm::EingabePruefen();
}
