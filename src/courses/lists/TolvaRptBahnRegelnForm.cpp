#include "courses/lists/TolvaRptBahnRegelnForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/exchange/CSVLine.h"
#include "foundation/text/FieldText.h"

static const TFormRegistration<TTolvaRptBahnRegelnForm> Registration;

namespace {
constexpr int azGut = 2, azStrafe = 3;

QStringList Zeiten(const TZeitstufen &stufen)
{
  QStringList texts;
  for (int stufe = 1; stufe <= stufen.Anzahl(); ++stufe)
    texts += stufen.Text(stufe);
  return texts;
}
} // namespace

void TTolvaRptBahnRegelnForm::InitReport()
{
  UseBahnListe({3040001, "Regeln fuer Gutschriften/Strafen"},
               {"ScoRegel#", "IdNr", TGridColumns{{"IdNr", "Nr", 60, {}, coNone, 1}, {"Name", "Bezeichnung", 260}}});
  UseTable(RegelDB, Tabelle::ScoRegel);
  UseCSVExport();
  ColorRecords = true;
}

// The steps are named as the points are, so that one sees which of them are for being early.
void TTolvaRptBahnRegelnForm::DoBeforeLoad()
{
  Anz = 0;
  LoadReihe(azGut, fidScoreGutschrift, Zeiten(TZeitstufen::Gut()), {{fidText, MLTranslate("Gutschriften")}});
  LoadReihe(azStrafe, fidScoreStrafe, Zeiten(TZeitstufen::Strafe()), {{fidText, MLTranslate("Strafen")}});
  WriteLeer();
}

QStringList TTolvaRptBahnRegelnForm::Punkte(const TZeitstufen &stufen) const
{
  QStringList texts;
  for (int stufe = 1; stufe <= stufen.Anzahl(); ++stufe)
    texts += RegelDB.Str(stufen.Feld(stufe));
  return texts;
}

void TTolvaRptBahnRegelnForm::LoadRecord(int regelNr)
{
  if (!RegelDB.Locate("IdNr", regelNr))
    return;
  ++Anz;
  ReportWriter.WriteCondFF(4);
  Zeile(1)
      .Set(fidNr, VarToIntStrZero(regelNr, false))
      .Set(fidName, RegelDB.Str("Name"))
      .Set(fidGutAlle, VarToBoolStrEx(RegelDB.Value("GutPunkteNeedAll"), true))
      .Set(fidGutAb, VarToIntStrZero(RegelDB.Value("GutPunkteLimit"), false))
      .Set(fidDiffStrafe, VarToIntStrZero(RegelDB.Value("TeamStempelDiffStrafe"), false))
      .Write(regelNr);
  LoadReihe(azGut, fidScoreGutschrift, Punkte(TZeitstufen::Gut()), {{fidText, MLTranslate("Gutschriften")}});
  LoadReihe(azStrafe, fidScoreStrafe, Punkte(TZeitstufen::Strafe()), {{fidText, MLTranslate("Strafen")}});
  WriteLeer();
}

QString TTolvaRptBahnRegelnForm::LoadExportCSVLabel()
{
  TCSVLine line;
  line.Add(WKDaten->InitCSVLabel("0023")).Label("Nr").Label("Bezeichnung");
  for (int stufe = 1; stufe <= TZeitstufen::Gut().Max(); ++stufe)
    line.Label("Gutschrift", QString::number(stufe));
  for (int stufe = 1; stufe <= TZeitstufen::Strafe().Max(); ++stufe)
    line.Label("Strafe", QString::number(stufe));
  return line;
}

QString TTolvaRptBahnRegelnForm::LoadExportCSVLine(int regelNr)
{
  if (!RegelDB.Locate("IdNr", regelNr))
    return "???";
  TCSVLine line;
  line.Add(WKDaten->InitCSVLine()).Value(VarToIntStrZero(regelNr, false)).Text(RegelDB.Str("Name"));
  for (const TZeitstufen &stufen : {TZeitstufen::Gut(), TZeitstufen::Strafe()}) {
    for (const QString &punkte : Punkte(stufen))
      line.Value(punkte);
    line.Empty(stufen.Max() - stufen.Anzahl());
  }
  return line;
}
