#pragma once
// The dialog before every import: file, format, and groups of choices. Each group knows what is stored for each of its
// choices and writes its own line of the protocol:
//
//     void TOrtImportForm::BuildWahl(TBuild &page)
//     {
//       setWindowTitle("Orte importieren");
//       HelpContext = 7020;
//       Wahl(page, "gb_Ort", "Orte", "Action", // its key in the section "Import" of the settings file
//            {{"rb_OrtAddUpdate", "Hinzufuegen und aendern", "3"}, {"rb_OrtNeu", "Loeschen und neu erzeugen", "0"}},
//            "0");
//     }
//
// OK opens the list of the same report id, which runs the import (OLRptImportBaseForm.h).

#include "foundation/exchange/ImportHandler.h"
#include "shell/forms/BaseDlgForm.h"
#include "shell/forms/CSVFormatFelder.h"

struct TMoeglich {
  const char *Name;
  MLText Caption;
  QString Wert;
};

class TOLImportBaseForm : public TBaseDlgForm
{
  Q_OBJECT
public:
  using TBaseDlgForm::TBaseDlgForm;

protected:
  virtual void BuildWahl(TBuild &page) = 0;
  virtual QString CSVId() const { return {}; } // of the layout that the first line of a CSV file must name
  virtual bool IstFormat(const QString &layout) const;
  virtual bool MitXML() const { return true; }
  // A format with characters of its own, whose header names no layout.
  virtual bool MitTrennzeichen() const { return true; }
  virtual MLText CSVCaption() const { return "Spalten mit Trennzeichen (CSV)"; }
  virtual void BuildFormat(TBuild & /*csv*/) {}            // beside the delimiters
  virtual void BuildWeitereFormate(TBuild & /*format*/) {} // radio buttons; their files are for Dateiname
  virtual QString &Dateiname() { return IsXML() ? ImportHandler->XMLFilename : ImportHandler->CSVFilename; }
  virtual QString Endung() const { return IsXML() ? ".xml" : IsCSV() ? ".csv" : ".*"; } // of the files offered
  virtual void UpdateImportTyp();                                                       // another format was chosen

  // The standard holds when the settings file has none of them.
  TBuild Wahl(TBuild &page, const char *name, const MLText &caption, const QString &key,
              const QList<TMoeglich> &moeglich, const QString &standard);
  // What becomes of runners and clubs, in all imports of entries.
  static QList<TMoeglich> TeilnAktionen();
  TBuild ClubWahl(TBuild &page, const QString &standard = "1"); // "0": the clubs that are there
  // What becomes of classes or clubs, when they are what is imported.
  void BuildKatWahl(TBuild &page, const QString &standardAktion);
  void BuildClubWahl(TBuild &page, const QString &standardAktion);
  TVNCheckbox *Schalter(TBuild &group, const char *name, const MLText &caption, const QString &key, bool standard);
  // Anything else that a dialog stores; "zeile" gives its line of the protocol, or none.
  void Eintrag(const std::function<void()> &store, const std::function<QString()> &zeile);
  void Store(const QString &key, const QString &wert) const; // where the import finds it

  void BuildControls(TBuild &page) override;
  void DoInit() override;
  void EingabePruefen() override;
  void DoOK() override;

  bool IsXML() const { return rb_XML->isChecked(); }
  bool IsCSV() const { return rb_CSV->isChecked(); }
  std::optional<TImportHandler> ImportHandler;
  TVNTextEdit *fld_Dateiname;
  TVNRadioButton *rb_XML, *rb_CSV;
  TCSVFormatFelder CSVFormat;

  virtual void CheckFormat(); // of a CSV file

private:
  void CheckDatei();

  struct TEintrag {
    std::function<void()> Store;
    std::function<QString()> Zeile;
  };
  QList<TEintrag> FEintraege;
  QString FVorschlag; // the last file of the chosen format
};
