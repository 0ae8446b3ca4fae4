/*
 * Builds the report line of one runner for the lists about cards, with points or with times
 * depending on Art. DoBeforeLoad creates the matching evaluator and empties the stored course
 * fields, so it has to run before TeilnZeile.
 */
#include "finish/lists/ZielChipsForm.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/Zeitlimit.h"
#include "results/ScoreFelder.h"

void TZielChipsForm::InitReport()
{
  TZielReportForm::InitReport();
  HelpContext = 5070;
}

TAuswahl TZielChipsForm::ChipAuswahl() const
{
  TAuswahl auswahl = ZielAuswahl();
  if (Art == OhnePunkte)
    auswahl.Filter += " AND KatNr<>" + QString::number(ReserveKatNr);
  return auswahl;
}

void TZielChipsForm::DoBeforeLoad()
{
  const bool isAbsolut = fld_ZeitAbs->WKZeitAbs();
  if (Art == MitPunkten)
    Auswertung = std::make_unique<TScoreAuswertung>(FormEtappe, ZeitFormat(), isAbsolut);
  else
    Auswertung = std::make_unique<TZeitAuswertung>(FormEtappe, ZeitFormat(), isAbsolut);
  FBahnFelder.clear();
}

TZeile TZielChipsForm::TeilnZeile()
{
  if (Art == MitPunkten)
    return PersonZeile().Add(PunkteFelder());
  Auswertung->Evaluate(TeilnDB);
  const QVariant bahnNr = GetTeilnBahnNr(TeilnDB, KatDB, FormEtappe);
  // A reference into the hash, so the fields filled below serve the next runner on the same course
  // too. PunkteFelder uses the class number as key instead; the two cannot mix, as Art is
  // constant.
  TFelder &bahn = FBahnFelder[bahnNr.toInt()];
  if (bahn.isEmpty())
    bahn = BahnFelder(bahnNr, BahnenDB);
  return PersonZeile().Add(ZeitgutFelder(Auswertung->ErgZeiten, ZeitFormat())).Add(bahn);
}

TFelder TZielChipsForm::PunkteFelder()
{
  const TTeilnWertung wertung = Werten(Score(), TeilnDB, false);
  TFelder felder = ScoreFelder(wertung, true, ZeitFormat());
  felder += TFelder{{fidStartzeit, UhrzeitText(wertung.Zeiten.Start)}, {fidZielzeit, UhrzeitText(wertung.Zeiten.Ziel)}};
  // Without a class there is neither course nor time limit, so the line ends with points and
  // times.
  if (!KatDB.Locate("KatNr", TeilnDB.Value("KatNr")))
    return felder;
  TFelder &bahn = FBahnFelder[KatDB.Int("KatNr")];
  if (bahn.isEmpty())
    bahn = ScoreBahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB, Auswertung->Tabellen.PosbesDB);
  return felder + bahn + TFelder{{fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat())}};
}

void TZielChipsForm::WriteKeineChips()
{
  if (ReportWriter.CountzTypRecords(ztList + 1) == 0)
    WriteAbsatz(" - " + MLTranslate("Keine Chips gefunden") + " - ");
}
