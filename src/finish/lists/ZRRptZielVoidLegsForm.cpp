#include "finish/lists/ZRRptZielVoidLegsForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/tables/Felder.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/text/FieldText.h"
#include "scoring/VoidedLegs.h"

static const TFormRegistration<TZRRptZielVoidLegsForm> Registration;

static TAuswahl VoidLegAuswahl()
{
  TAuswahl auswahl{"VoidLeg#", "IdNr"};
  auswahl.Columns = {{"IdNr", "Eingabereihenfolge", 120, {}, coNone, 1},
                     {"CodeNr1", "Posten 1", 75},
                     {"CodeNr2", "Posten 2", 75},
                     {"VoidedLimit", "Zeitlimit", 80, GridWKZeit(MMMSS)},
                     {"AllVoided", "Alle Kategorien", 110, GridCheck()}};
  const MLText kategorien[] = {"Kategorie 1", "Kategorie 2", "Kategorie 3", "Kategorie 4", "Kategorie 5"};
  for (int i = 0; i < 5; ++i) {
    const QString feld = "KatNr" + QString::number(i + 1);
    auswahl.Columns += TGridColumnDef{feld, kategorien[i], 90};
    auswahl.Texte[feld] = [feld](const TGridRecord &leg, TAuswahlDaten &daten) {
      return GetKatKurzStr(leg.Value(feld), daten.Table("Kat"));
    };
  }
  return auswahl;
}

void TZRRptZielVoidLegsForm::InitReport()
{
  HelpContext = 5120;
  UseListen({{5120001, "Teilstrecken annullieren"}});
  UseTable(VoidLegDB, Tabelle::VoidLeg);
  UseTable(KatDB, "Kat");
  UseAufruferEtappe();
  UseAuswahl(VoidLegAuswahl());
}

void TZRRptZielVoidLegsForm::LoadRecord(int idNr)
{
  if (!VoidLegDB.Locate("IdNr", idNr))
    return;
  const auto posten = [this](const QString &feld, int marke, const MLText &text) {
    return VoidLegDB.Int(feld) == marke ? MLTranslate(text) : VarToIntStrZero(VoidLegDB.Value(feld), false);
  };
  TZeile zeile = Zeile(1);
  zeile.Set(fidCodeNr, posten("CodeNr1", VoidedStart, "S_Startpunch"), 1)
      .Set(fidCodeNr, posten("CodeNr2", VoidedZiel, "Z_Finishpunch"), 2)
      .Set(fidChipNr2, TWKZeit(ZeitFeld(VoidLegDB, "VoidedLimit"), MMMSS).RptText())
      .Set(fidText, VoidLegDB.Bool("AllVoided") ? "X" : "");
  for (int i = 1; i <= 5 && !VoidLegDB.Bool("AllVoided") && VoidLegDB.Int("KatNr" + QString::number(i)) > 0; ++i)
    zeile.Set(fidKatLang, GetKatKurzStr(VoidLegDB.Value("KatNr" + QString::number(i)), KatDB), i);
  zeile.Write(idNr);
}

void TZRRptZielVoidLegsForm::DoAfterLoad()
{
  WriteLeer();
  ReportWriter.WriteLog(MLTranslate("Anzahl gewaehlte Teilstrecken:") + ' ' + spAuswahl->fld_Anz->text());
  WriteLeer();
}
