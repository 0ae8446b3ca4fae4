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

QList<TRptErgBaseForm::TSplitTeil> TRptErgBaseForm::SplitZeilen(const TSplitBlock &block) const
{
  qsizetype zellen = 0;
  for (const TSplitZeile &reihe : block)
    zellen = std::max(zellen, reihe.size());
  QList<TSplitTeil> zeilen;
  for (qsizetype first = 0; RptAnzStempelSpalten > 0 && first < zellen; first += RptAnzStempelSpalten)
    for (const TSplitZeile &reihe : block) {
      const TSplitTeil rest = TSplitTeil(reihe).subspan(std::min(first, reihe.size()));
      zeilen += rest.first(std::min(rest.size(), size_t(RptAnzStempelSpalten)));
    }
  return zeilen;
}

void TRptErgBaseForm::AddSplits(TZeile &zeile, TSplitTeil zellen) const
{
  const bool mitPlaetzen = Ist(elPostenPlaetze) || Ist(elFunkzeiten);
  for (int index = 0; const TSplitZelle &zelle : zellen) {
    zeile.Set(fidStempel, zelle.Text, ++index);
    if (mitPlaetzen && !zelle.Platz.isEmpty())
      zeile.Set(fidZwischenPlatz, zelle.Platz, index).Set(fidZwischenRueckstand, zelle.Rueckstand, index);
  }
}

TZeile TRptErgBaseForm::SplitZeile(int aznr, TSplitTeil zellen)
{
  TZeile zeile = Zeile(aznr);
  AddSplits(zeile, zellen);
  return zeile;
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
  QList<TSplitTeil> zeilen = SplitZeilen(splits);
  TZeile zeile = TeilnZeile(azTeiln, idNr, platz);
  QStringList namen; // of the lines below
  if (aznr == azTeiln) {
    if (!zeilen.isEmpty())
      AddSplits(zeile, zeilen.takeFirst());
    const QString kat = GetKatLangStr(TeilnDB.Value("KatNr"), KatDB), team = GetTeilnTeamName(TeilnDB, RefTeamDB);
    namen = {IsGruppiertNach(NachVereinen) ? kat
             : team.isEmpty()              ? GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true)
                                           : team};
    if (!HatGruppierung())
      namen += kat;
  }
  zeile.Write(idNr);
  for (const TSplitTeil teil : std::as_const(zeilen)) {
    TZeile weitere = SplitZeile(aznr, teil);
    if (!namen.isEmpty() && !Ist(elFunkzeiten)) // radio times have columns for them
      weitere.Set(fidName, namen.takeFirst());
    weitere.Write();
  }
  if (Ist(elPostenPlaetze))
    WriteLeer();
}

void TRptErgBaseForm::LoadMitgliederMitSplits()
{
  const auto load = [this] {
    const TSplitBlock splits = Wertung->SplitsOfMitglied(RefTeilnDB.Int("IdNr"));
    QList<TSplitTeil> zeilen = SplitZeilen(splits);
    TZeile zeile = Zeile(azTeiln).Add(MitgliedFelder(RefTeilnDB, FormEtappe, NameLayout()));
    if (!zeilen.isEmpty())
      AddSplits(zeile, zeilen.takeFirst());
    zeile.Write();
    for (const TSplitTeil teil : std::as_const(zeilen))
      SplitZeile(azTeiln, teil).Write();
  };
  ForMitglieder(load);
  if (TeilnDB.IsNull("TeamIdNr") && RefTeilnDB.Locate("IdNr", TeilnDB.Value("IdNr"))) // a team by himself
    load();
  for (const QString &fehler : Wertung->TeamFehler(TeilnDB))
    Zeile(azMitglied).Set(fidMeldung, fehler).Write();
  WriteLeer();
}
