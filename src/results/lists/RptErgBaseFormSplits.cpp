// Split times: below the line of each entry, or beginning in it.

#include "results/lists/RptErgBaseForm.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"

bool TRptErgBaseForm::BeginSplits(const QList<int> &teiln, int katNr, const QVariant &bahnNr)
{
  if (Ist(elSplits))
    FSplitKopf = Wertung->BeginGruppe(teiln, katNr, IsTeamReport ? QVariant() : bahnNr);
  return !Ist(elFunkzeiten) || !FSplitKopf.isEmpty();
}

int TRptErgBaseForm::SplitRows(qsizetype punches) const
{
  constexpr int RowsOfEach = 3;
  return RptAnzStempelSpalten > 0 ? (int(punches) / RptAnzStempelSpalten + 1) * RowsOfEach : 0;
}

QList<TFelder> TRptErgBaseForm::SplitZeilen(const TSplitBlock &block) const
{
  const bool mitPlaetzen = Ist(elPostenPlaetze) || Ist(elFunkzeiten);
  qsizetype zellen = 0;
  for (const TSplitZeile &reihe : block)
    zellen = std::max(zellen, reihe.size());
  QList<TFelder> zeilen;
  for (qsizetype first = 0; RptAnzStempelSpalten > 0 && first < zellen; first += RptAnzStempelSpalten)
    for (const TSplitZeile &reihe : block) {
      TFelder felder;
      felder.reserve((mitPlaetzen ? 3 : 1) * RptAnzStempelSpalten);
      for (qsizetype i = first; i < std::min(reihe.size(), first + RptAnzStempelSpalten); ++i) {
        const TSplitZelle &zelle = reihe[i];
        const int index = int(i - first) + 1;
        felder += {fidStempel, zelle.Text, index};
        if (mitPlaetzen && !zelle.Platz.isEmpty()) {
          felder += {fidZwischenPlatz, zelle.Platz, index};
          felder += {fidZwischenRueckstand, zelle.Rueckstand, index};
        }
      }
      zeilen += felder;
    }
  return zeilen;
}

void TRptErgBaseForm::LoadTeilnMitSplits(int idNr, const TPlatz &platz)
{
  const TSplitBlock splits = Wertung->Splits(WertungOf(idNr), platz);
  const int aznr = Wertung->SplitsAZNr();
  if (IsTeamReport) {
    ReportWriter.WriteCondFF(1 + 3 * CountMitglieder());
    TeilnZeile(azZweite, idNr, platz).Write(idNr);
    return LoadMitgliederMitSplits();
  }
  ReportWriter.WriteCondFF(1 + SplitRows((splits.isEmpty() ? 0 : splits[0].size()) - 1));
  QList<TFelder> zeilen = SplitZeilen(splits);
  TZeile zeile = TeilnZeile(azTeiln, idNr, platz);
  QStringList namen; // of the lines below
  if (aznr == azTeiln) {
    if (!zeilen.isEmpty())
      zeile.Add(zeilen.takeFirst());
    const QString kat = GetKatLangStr(TeilnDB.Value("KatNr"), KatDB), team = GetTeilnTeamName(TeilnDB, RefTeamDB);
    namen = {IsGruppiertNach(NachVereinen) ? kat
             : team.isEmpty()              ? GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)
                                           : team};
    if (!HatGruppierung())
      namen += kat;
  }
  zeile.Write(idNr);
  for (const TFelder &felder : std::as_const(zeilen)) {
    TZeile weitere = Zeile(aznr);
    if (!namen.isEmpty() && !Ist(elFunkzeiten)) // radio times have columns for them
      weitere.Set(fidName, namen.takeFirst());
    weitere.Add(felder).Write();
  }
  if (Ist(elPostenPlaetze))
    WriteLeer();
}

void TRptErgBaseForm::LoadMitgliederMitSplits()
{
  const auto load = [this] {
    QList<TFelder> zeilen = SplitZeilen(Wertung->SplitsOfMitglied(RefTeilnDB.Int("IdNr")));
    TZeile zeile = Zeile(azTeiln).Add(MitgliedFelder(RefTeilnDB, FormEtappe, NameLayout()));
    if (!zeilen.isEmpty())
      zeile.Add(zeilen.takeFirst());
    zeile.Write();
    for (const TFelder &felder : std::as_const(zeilen))
      Zeile(azTeiln).Add(felder).Write();
  };
  ForMitglieder(load);
  if (TeilnDB.IsNull("TeamIdNr") && RefTeilnDB.Locate("IdNr", TeilnDB.Value("IdNr"))) // a team by himself
    load();
  for (const QString &fehler : Wertung->TeamFehler(TeilnDB))
    Zeile(azMitglied).Set(fidMeldung, fehler).Write();
  WriteLeer();
}
