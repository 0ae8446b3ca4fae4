#include "scoreresults/ScoreLabel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/tables/Felder.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/FieldText.h"
#include "reports/list/Zeile.h"
#include "scoring/ScoreAuswertung.h"

void DefineScoreLabelFields(TVNLabelLayout &layout)
{
  layout.AllowEmitLabel = WKDaten->ChipSystem == 0;
  for (const int feldId :
       {fidDatum, fidUhrzeit, fidWohnort, fidPlatz, fidZielzeit, fidZeit, fidGutschrift, fidZuschlag, fidKommentar,
        fidScoreErgebnis, fidPunkte, fidScoreStrafe, fidXtraPunkte, fidXtraPunkteText, fidZeitlimit})
    layout.InsertFeldDef(FindFeldInfo(feldId)->Caption, feldId);
  DefineTeilnLabelFields(layout, false);
  WKDaten->DefineBahnLabelFields(layout);
  DefineClubLabelFields(layout);
}

static TFelder ErgebnisFelder(const TScoreAuswertung &auswertung, int platz, TWKZeitFormat format)
{
  const TScoreChipSatz &satz = auswertung.Satz;
  const TWKZeit &zeit = auswertung.ErgZeiten.ErgZeit;
  TFelder felder{{fidZeit, TWKZeit(zeit.Wert, format).RptText()},
                 {fidScoreErgebnis, zeit.ncKen == ncOK ? QString::number(satz.ScoreErgebnis) : zeit.RptNCText()}};
  if (zeit.ncKen != ncNichtAngetreten)
    felder += TFelder{{fidPunkte, QString::number(satz.ScorePunkte)},
                      {fidScoreStrafe, VarToIntStrNullAsZero(satz.ScoreStrafe, true, true, true)},
                      {fidXtraPunkte, VarToIntStrNullAsZero(satz.XtraPunkteManuell, true, true, true)},
                      {fidXtraPunkteText, satz.XtraPunkteText}};
  if (satz.IsTeam())
    felder += {fidKommentar, satz.TeamKomplett ? MLTranslate("Mannschaft komplett ausgelesen")
                                               : MLTranslate("!!! Mannschaft nicht komplett !!!")};
  if (platz > 0)
    felder += {fidPlatz, QString::number(platz)};
  else if (auswertung.ErgZeiten.AKKen)
    felder += {fidPlatz, MLTranslate("AK_notclass")};
  return felder;
}

static void LoadKatLabel(TVNLabelPrintBase &label, const TTable &kat, TEtappenTabellen &tabellen, TWKZeitFormat format)
{
  const int bahnNr = kat.Int(Feld::BahnNr[tabellen.Etappe]);
  if (bahnNr > 0 && LoadLabelBahn(label, bahnNr, tabellen.BahnenDB))
    label.WriteFeld(GetBahnPostenStr(bahnNr, tabellen.BahnenDB) + "  " +
                        QString::number(GetBahnScoreMax(bahnNr, tabellen.BahnenDB, tabellen.PosbesDB)) + ' ' +
                        MLTranslate("Score_Punkte_Short"),
                    fidBahnPosten);
  label.WriteFeld(TWKZeit(ZeitFeld(kat, Feld::ZeitLimit[tabellen.Etappe]), format).RptText(), fidZeitlimit);
}

bool LoadScoreLabel(TVNLabelPrintBase &label, int idNr, int platz, const TTeilnQuelle &quelle,
                    TScoreAuswertung &auswertung, bool absolut)
{
  const auto replace = [&](const TFelder &felder) {
    for (const TFeldWert &feld : felder) {
      label.DeleteFields(feld.FeldId);
      label.WriteFeld(feld.Text, feld.FeldId);
    }
  };
  replace({{LabelFeldWettkampf, WKDaten->Bez},
           {fidDatum, VarToDateStr(QDate::currentDate())},
           {fidUhrzeit, GetTimeText()}});
  const TTable &teiln = quelle.Teiln;
  if (!LoadLabelTeiln(label, idNr, auswertung.Tabellen.Etappe, quelle, {.Absolut = absolut}))
    return false;
  if (!teiln.IsNull("AdressIdNr") && quelle.Adress.Locate("IdNr", teiln.Value("AdressIdNr")))
    label.WriteFeld(quelle.Adress.Str("Ort"), fidWohnort);
  auswertung.Evaluate(teiln, true);
  replace(ErgebnisFelder(auswertung, platz, quelle.ZeitFormat));
  LoadLabelClub(label, teiln.Value("ClubNr"), quelle.Club);
  if (quelle.Kat.Locate("KatNr", teiln.Value("KatNr")))
    LoadKatLabel(label, quelle.Kat, auswertung.Tabellen, quelle.ZeitFormat);
  return true;
}
