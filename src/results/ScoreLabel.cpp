/*
 * Declares the fields of a score label and fills them for one entry. LoadScoreLabel loads entry
 * and club into the label, gathers all other texts in one field list and hands that over at the
 * end. ScoreLabelFelder adapts the fields of the result lists to labels. The tables of the source
 * are moved on the way, so callers must not count on their old position.
 */
#include "results/ScoreLabel.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"
#include "eventdb/export/OLExport.h"
#include "eventdb/tables/Felder.h"
#include "foundation/report/VNLabelPrintBase.h"
#include "results/ErgebnisLabel.h"
#include "scoring/ScoreAuswertung.h"

void DefineScoreLabelFields(TVNLabelLayout &layout)
{
  // What LoadScoreLabel fills in by id needs its definition here or in one of the calls below.
  for (const int feldId :
       {fidDatum, fidUhrzeit, fidPlatz, fidZielzeit, fidZeit, fidGutschrift, fidZuschlag, fidKommentar,
        fidScoreErgebnis, fidPunkte, fidScoreStrafe, fidXtraPunkte, fidXtraPunkteText, fidZeitlimit})
    layout.InsertFeldDef(FindFeldInfo(feldId)->Caption, feldId);
  layout.InsertFeldDef("Wohnort", fidAdrOrt);
  DefineTeilnLabelFields(layout, false);
  WKDaten->DefineBahnLabelFields(layout);
  DefineClubLabelFields(layout);
}

QString ScorePostenText(int bahnNr, TTable &bahnen, TTable &posbes)
{
  return GetBahnPostenStr(bahnNr, bahnen) + "  " + QString::number(GetBahnScoreMax(bahnNr, bahnen, posbes)) + ' ' +
         MLTranslate("Score_Punkte_Short");
}

// A label also shows a penalty of 0, and in place of a team's comment whether all were read.
static TFelder ScoreLabelFelder(const TTeilnWertung &wertung, TWKZeitFormat format)
{
  TFelder felder = ScoreFelder(wertung, true, format);
  // Only fields that ScoreFelder has supplied are changed. A non-starter has none for penalty and
  // extra points and so gets no 0 either.
  for (TFeldWert &feld : felder)
    if ((feld.FeldId == fidScoreStrafe || feld.FeldId == fidXtraPunkte) && feld.Text.isEmpty())
      feld.Text = "0";
    else if (feld.FeldId == fidKommentar && wertung.IsTeam)
      feld.Text = wertung.TeamKomplett ? MLTranslate("Mannschaft komplett ausgelesen")
                                       : MLTranslate("!!! Mannschaft nicht komplett !!!");
  return felder;
}

void LoadScoreLabel(TVNLabelPrintBase &label, const TTeilnWertung &wertung, int platz, const TTeilnQuelle &quelle,
                    TEtappenTabellen &tabellen, bool absolut)
{
  const int etappe = tabellen.Etappe;
  const TTable &teiln = quelle.Teiln;
  // Comes first, because club and class are looked up below through the record of quelle.Teiln.
  if (!LoadLabelTeiln(label, wertung.Ergebnis.IdNr, etappe, quelle, {.Absolut = absolut}))
    return;
  LoadLabelClub(label, teiln.Value("ClubNr"), quelle.Club);

  TFelder felder = ScoreLabelFelder(wertung, quelle.ZeitFormat) + AllgemeineLabelFelder(quelle);
  // Place 3 gives "3". Without a place the field is set only for those who do not compete; for
  // others it is left out.
  if (platz > 0 || wertung.Zeiten.AKKen)
    felder += {fidPlatz, platz > 0 ? QString::number(platz) : MLTranslate("AK_notclass")};
  // Moves the class table to the class of the entry. If it is not found, time limit and course are
  // both left out.
  if (TTable &kat = quelle.Kat; kat.Locate("KatNr", teiln.Value("KatNr"))) {
    felder += {fidZeitlimit, ZeitlimitText(kat, etappe, quelle.ZeitFormat)};
    // The text of the controls is added only if the course could be loaded.
    if (const int bahnNr = kat.Int(Feld::BahnNr[etappe]); LoadLabelBahn(label, bahnNr, tabellen.BahnenDB))
      felder += {fidBahnPosten, ScorePostenText(bahnNr, tabellen.BahnenDB, tabellen.PosbesDB)};
  }
  ReplaceLabelFelder(label, felder);
}
