// The results of the score event: times of entries and teams, places by class and by course.
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/exchange/XMLText.h"
#include "platform/tables/Folder.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ScoreZeitListe.h"

namespace {

// Ranks groups of classes at one stage.
class TPlatzRechner
{
public:
  TPlatzRechner(int etappe, const TTable &teiln, TTable &plaetze)
      : FEtappe(etappe),
        FAuswertung(etappe),
        FPlaetze(plaetze)
  {
    CopyTableSettings(teiln, FTeiln);
    FTeiln.SetIndexName("KatNr");
    FTeiln.OnFilterRecord = teiln.OnFilterRecord;
    FTeiln.SetFiltered(true);
    OpenDBTable(FTeiln);
  }

  void AddKat(const TTable &kat)
  {
    const bool isValid = kat.Bool(Feld::EtOK[FEtappe]);
    FTeiln.SetFilter("KatNr=" + kat.Str("KatNr"));
    for (FTeiln.First(); !FTeiln.Eof(); FTeiln.Next()) {
      if (FTeiln.Int(Feld::NCKen[FEtappe]) == ncFehlstempel)
        FFehlstempel += FTeiln.RowId();
      AddTeiln(isValid);
    }
  }

  void WritePlaetze()
  {
    FListe.SortList();
    const QList<int> places = FListe.CalcPlaetze();
    for (int i = 0; i < FListe.size(); ++i) {
      if (FPlaetze.Locate("IdNr", FListe[i].IdNr)) {
        FPlaetze.Edit();
      } else {
        FPlaetze.Append();
        FPlaetze.Set("IdNr", FListe[i].IdNr);
      }
      FPlaetze.Set(Feld::Pl[FEtappe], places[i] > 0 ? QVariant(places[i]) : QVariant());
      FPlaetze.Post();
    }
    FListe.clear();
  }

  // In a score event nobody fails by a missing punch.
  void ResetFehlstempel()
  {
    if (FFehlstempel.isEmpty())
      return;
    FTeiln.SetFiltered(false);
    TBatch batch(FTeiln.Folder());
    for (const qint64 rowId : std::as_const(FFehlstempel))
      if (FTeiln.GotoRowId(rowId)) {
        FTeiln.Edit();
        FTeiln.Set(Feld::NCKen[FEtappe], ncOK);
        FTeiln.Post();
      }
    batch.Commit();
  }

private:
  void AddTeiln(bool isValid)
  {
    const int idNr = FTeiln.Int("IdNr");
    TEtappenTabellen &tabellen = FAuswertung.Tabellen;
    if (!isValid || !IsTeamLeaderOrEinzel(FTeiln, tabellen.TeamDB) || !IsChipDa(idNr, tabellen.ChipDB)) {
      FListe.AddObject(idNr, KeineZeit, ncAusserKonkurrenz, 0);
      return;
    }
    FAuswertung.Evaluate(FTeiln);
    const TErgZeiten &erg = FAuswertung.ErgZeiten;
    const int ncKen = erg.ErgZeit.ncKen == ncFehlstempel ? ncOK : erg.ErgZeit.ncKen;
    FListe.AddObject(idNr, erg.ErgZeit.Wert, erg.AKKen ? ncAusserKonkurrenz : ncKen, FAuswertung.Satz.ScoreErgebnis);
  }

  const int FEtappe;
  TScoreAuswertung FAuswertung;
  TTable FTeiln;
  TTable &FPlaetze;
  TScoreZeitListe FListe;
  QList<qint64> FFehlstempel;
};

} // namespace

TErgZeiten TTolvaWKDaten::CalcErgZeiten(bool nameIsTeam, const TTable &teiln, TTable &refTeiln, TTable &team,
                                        int etappe) const
{
  TErgZeiten erg = TZRWKDaten::CalcErgZeiten(nameIsTeam, teiln, refTeiln, team, etappe);
  const bool isTeam = nameIsTeam && !teiln.IsNull("TeamIdNr");
  if (isTeam && erg.TeamVoidOK) // the whole time counts
    erg.ErgZeit.Wert = WKZeitAdd(erg.ErgZeit.Wert, erg.TeamVoidzeit);
  erg.TeamVoidzeit = KeineZeit;
  erg.TeamVoidOK = true;
  const QVariantList leader{GetTeamLeaderIdNr(teiln, team), teiln.Value("TeamIdNr")};
  if (!isTeam || refTeiln.Locate("IdNr;TeamIdNr", leader)) {
    const TTable &wertung = isTeam ? refTeiln : teiln;
    erg.XtraPunkte = wertung.Int(Feld::XtraPunkte[etappe]);
    erg.XtraPunkteText = wertung.Str(Feld::XtraPunkteText[etappe]);
  }
  return erg;
}

void TTolvaWKDaten::RechneTagesErgebnisse(TTable &kat, const TTable &teiln, int lastEtappe, TTable &plaetze) const
{
  for (int etappe = 1; etappe <= lastEtappe; ++etappe) {
    TPlatzRechner rechner(etappe, teiln, plaetze);
    for (kat.First(); !kat.Eof(); kat.Next()) {
      rechner.AddKat(kat);
      rechner.WritePlaetze();
    }
    rechner.ResetFehlstempel();
  }
}

void TTolvaWKDaten::RechneTagesErgebnisseBahnen(TTable &bahnen, TTable &kat, const TTable &teiln, int lastEtappe,
                                                TTable &plaetze) const
{
  for (int etappe = 1; etappe <= lastEtappe; ++etappe) {
    TPlatzRechner rechner(etappe, teiln, plaetze);
    for (bahnen.First(); !bahnen.Eof(); bahnen.Next()) {
      if (bahnen.Int("TbNr") > 1) // the rest of a long course
        continue;
      for (kat.First(); !kat.Eof(); kat.Next())
        if (!kat.IsNull(Feld::BahnNr[etappe]) && kat.Int(Feld::BahnNr[etappe]) == bahnen.Int("BahnNr"))
          rechner.AddKat(kat);
      rechner.WritePlaetze();
    }
    rechner.ResetFehlstempel();
  }
}

QString TTolvaWKDaten::LoadExportXMLV3Bahn(int bahnNr, int etappe, TTable &posbes, TTable &bahnen, int zeitlimit) const
{
  if (!bahnen.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1}))
    return {};
  const QString bez = bahnen.Str("Bez");
  const TPostenAnz anzahl = GetPostenAnz(bahnNr, bahnen);
  TXMLAttributes attributes;
  if (etappe > 0)
    attributes += {"raceNumber", QString::number(etappe)};
  TXMLText xml;
  xml.Element("Course", attributes, [&] {
    xml.Tag("Id", QString::number(bahnNr));
    xml.Tag("Name", bez);
    if (zeitlimit < KeineZeit)
      xml.Tag("Length", QString::number(zeitlimit / ZeitMinute));
    xml.Tag("Climb", QString::number(GetBahnScoreMax(bahnNr, bahnen, posbes)));
    xml.Tag("NumberOfControls", QString::number(anzahl.Posten + anzahl.Aufteilung));
  });
  return xml.Text();
}
