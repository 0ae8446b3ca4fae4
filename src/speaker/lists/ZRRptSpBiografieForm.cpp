/*
 * Lists the speaker's texts about the runners and exports them as CSV. The selection shows a
 * preview from the selection's own SpMemo table, while lines and exports read SpMemoDB. In both
 * places GetBiografie fetches the text and BiografieZeile makes it fit one line.
 */
#include "speaker/lists/ZRRptSpBiografieForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/text/FieldText.h"
#include "speaker/Biografien.h"

static const TFormRegistration<TZRRptSpBiografieForm> Registration;

void TZRRptSpBiografieForm::InitReport()
{
  TTeilnReportForm::InitReport();
  HelpContext = 6080;
  UseListen({{6080001, "Biografien"}});
  UseTable(SpMemoDB, "SpMemo");
  UseCSVExport();
  fld_Etappe->setEnabled(false);
  TAuswahl auswahl = TeilnAuswahl();
  auswahl.Accept = {}; // each member of a team has his own
  for (const char *spalte : {"Start#", "TeamIdNr"})
    auswahl.RemoveColumn(spalte);
  auswahl.ZeitSpalte.clear();
  auswahl.Columns += TGridColumnDef{"SpText", "Text", 300, {}, coUnbound};
  auswahl.Texte["SpText"] = [](const TGridRecord &teiln, TAuswahlDaten &daten) {
    const QString text = BiografieZeile(GetBiografie(teiln.Value("IdNr"), daten.Table("SpMemo")));
    return text.isEmpty() ? KeineBiografie : text;
  };
  UseAuswahl(auswahl);
}

void TZRRptSpBiografieForm::BuildSettings(TBuild &panel)
{
  panel.Add(VN(fld_NurEcht), "Nur bearbeitete Texte");
}

void TZRRptSpBiografieForm::LoadRecord(int idNr)
{
  // With the checkbox set, runners without an edited text are skipped; the others get a line even
  // when the text is empty.
  if (!TeilnDB.Locate("IdNr", idNr) || (fld_NurEcht->isChecked() && !IsBiografieDa(idNr, SpMemoDB)))
    return;
  const QString text = GetBiografie(idNr, SpMemoDB);
  Zeile(1)
      .Add(TeilnFelder(Quelle(), FormEtappe))
      .Add(PersonFelder(TeilnDB, FormEtappe))
      .Set(fidText, BiografieZeile(text))
      .Set(fidVIP, !text.isEmpty() && SpMemoDB.Bool("SpVIP") ? "X" : "")
      .Write(idNr);
}

QString TZRRptSpBiografieForm::LoadExportCSVLabel()
{
  TCSVColumns csv;
  // The empty record only serves BiografieColumns, which defines the columns for label and line
  // alike and so keeps their order the same.
  TBiografieSatz satz;
  BiografieColumns(csv, satz);
  return WKDaten->InitCSVLabel(BiografieCSVId) + csv.Line;
}

QString TZRRptSpBiografieForm::LoadExportCSVLine(int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    return "???";
  const QString text = GetBiografie(idNr, SpMemoDB);
  TBiografieSatz satz{VarToIntStrZero(TeilnDB.Value("StartNr"), false),
                      VarToIntStrZero(TeilnDB.Value("ChipNr1"), false),
                      TeilnDB.Str("DBIdNr"),
                      TeilnDB.Str("IOFIdNr"),
                      TeilnDB.Str("Name"),
                      TeilnDB.Str("Vorname"),
                      text.isEmpty() ? "???" : BiografieZeile(text),
                      !text.isEmpty() && SpMemoDB.Bool("SpVIP") ? "X" : ""};
  // In Write mode the same column definition puts out the values of satz.
  TCSVColumns csv(TCSVColumns::Write);
  BiografieColumns(csv, satz);
  return TUrWKDaten::InitCSVLine() + csv.Line;
}
