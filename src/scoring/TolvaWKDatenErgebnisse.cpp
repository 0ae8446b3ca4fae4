// What the score event works out from points: places by class and by course, and the most that a course is worth.
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "foundation/exchange/XMLText.h"
#include "scoring/ScoreAuswertung.h"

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
      FIdNummern += FTeiln.Int("IdNr");
      if (isValid && IsTeamLeaderOrEinzel(FTeiln, FAuswertung.Tabellen.TeamDB))
        FErgebnisse += FAuswertung.Ergebnis(FTeiln);
    }
  }

  void WritePlaetze()
  {
    QHash<int, QVariant> plaetze;
    for (const TRangZeile &zeile : Rangieren(std::exchange(FErgebnisse, {}), {.MitUnplatzierten = false}).Zeilen)
      plaetze.insert(zeile.IdNr, zeile.Platz);
    for (const int idNr : std::exchange(FIdNummern, {})) {
      if (FPlaetze.Locate("IdNr", idNr)) {
        FPlaetze.Edit();
      } else {
        FPlaetze.Append();
        FPlaetze.Set("IdNr", idNr);
      }
      FPlaetze.Set(Feld::Pl[FEtappe], plaetze.value(idNr));
      FPlaetze.Post();
    }
  }

private:
  const int FEtappe;
  TScoreAuswertung FAuswertung;
  TTable FTeiln;
  TTable &FPlaetze;
  QList<int> FIdNummern; // all of the group, also those that are not ranked
  QList<TErgebnis> FErgebnisse;
};

} // namespace

void TTolvaWKDaten::RechneTagesErgebnisse(TTable &kat, const TTable &teiln, int lastEtappe, TTable &plaetze) const
{
  for (int etappe = 1; etappe <= lastEtappe; ++etappe) {
    TPlatzRechner rechner(etappe, teiln, plaetze);
    for (kat.First(); !kat.Eof(); kat.Next()) {
      rechner.AddKat(kat);
      rechner.WritePlaetze();
    }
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
