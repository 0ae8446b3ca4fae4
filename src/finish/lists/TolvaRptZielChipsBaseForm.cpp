#include "finish/lists/TolvaRptZielChipsBaseForm.h"

#include "results/ScoreFelder.h"

void TTolvaRptZielChipsBaseForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5070;
}

void TTolvaRptZielChipsBaseForm::DoBeforeLoad()
{
  Auswertung = std::make_unique<TScoreAuswertung>(FormEtappe, ZeitFormat(), fld_ZeitAbs->WKZeitAbs());
  FBahnFelder.clear();
}

TZeile TTolvaRptZielChipsBaseForm::TeilnZeile()
{
  const TTeilnWertung wertung = Werten(*Auswertung, TeilnDB, false);
  TZeile zeile = PersonZeile().Add(ScoreFelder(wertung, true, ZeitFormat()));
  zeile.Set(fidStartzeit, UhrzeitText(wertung.Zeiten.Start)).Set(fidZielzeit, UhrzeitText(wertung.Zeiten.Ziel));
  if (!KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return zeile;
  TFelder &bahn = FBahnFelder[KatDB.Int("KatNr")];
  if (bahn.isEmpty())
    bahn = ScoreBahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB, Auswertung->Tabellen.PosbesDB);
  return zeile.Add(bahn).Set(fidZeitlimit, ZeitText(ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe])));
}

void TTolvaRptZielChipsBaseForm::WriteKeineChips()
{
  if (ReportWriter.CountzTypRecords(ztList + 1) == 0)
    WriteAbsatz(" - " + MLTranslate("Keine Chips gefunden") + " - ");
}
