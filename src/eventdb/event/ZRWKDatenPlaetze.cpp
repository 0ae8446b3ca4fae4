// Places in classes and courses, and over all stages.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/ZRWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"

namespace {

// Ranks entries for a list, with cursors of its own.
class TRangliste
{
public:
  TRangliste(const TZRWKDaten &wk, const TTable &teiln, TTable &platzMem)
      : RefTeiln(wk.aktWKVerz, "Teiln"),
        Team(wk.aktWKVerz, "Team"),
        FPlatzMem(platzMem)
  {
    CopyTableSettings(teiln, Teiln);
    Teiln.OnFilterRecord = teiln.OnFilterRecord;
    for (TTable *table : {&Teiln, &RefTeiln, &Team})
      OpenDBTable(*table);
  }

  TTable Teiln, RefTeiln, Team;

  // Calls for each single entry and team leader of the class on which the table stands.
  void ForEachTeiln(const TTable &kat, const std::function<void()> &visit)
  {
    const TFilterScope klasse(Teiln, "KatNr=" + kat.Str("KatNr"));
    for (Teiln.First(); !Teiln.Eof(); Teiln.Next())
      if (IsTeamLeaderOrEinzel(Teiln, Team))
        visit();
  }

  // Sorts the results and writes their places and, when there is a field for it, the time behind the best. Equal times
  // share a place and the next ones are skipped. From the first result on that is not ranked nobody has a place.
  void WritePlaetze(TWKZeitListe &liste, const QString &platzFeld, const QString &diffFeld = {})
  {
    liste.SortList();
    int platz = 0;
    bool mitWertung = true;
    for (int i = 0; i < liste.size(); ++i) {
      const TWKZeitItem &item = liste[i];
      mitWertung = mitWertung && item.ncKen <= ncOK && item.Wert < ZeitMarken;
      if (!mitWertung)
        platz = 0;
      else if (i == 0 || item.Wert != liste[i - 1].Wert)
        platz = i + 1;
      if (FPlatzMem.Locate("IdNr", item.IdNr)) {
        FPlatzMem.Edit();
      } else {
        FPlatzMem.Append();
        FPlatzMem.Set("IdNr", item.IdNr);
      }
      FPlatzMem.Set(platzFeld, platz > 0 ? QVariant(platz) : QVariant());
      if (!diffFeld.isEmpty())
        FPlatzMem.Set(diffFeld, platz > 0 ? WKZeitSub(item.Wert, liste.first().Wert) : KeineZeit);
      FPlatzMem.Post();
    }
  }

private:
  TTable &FPlatzMem;
};

using TEtappenListen = TArray1<TWKZeitListe, MaxEtappen>;

// The results of the entry on which the table stands, for the stages up to this one. Nobody has a place in one that
// does not count for his class, or in a class that is not ranked.
void AddErgebnisse(TEtappenListen &listen, int letzteEtappe, const TZRWKDaten &wk, TRangliste &rang, const TTable &kat)
{
  for (int etappe = 1; etappe <= letzteEtappe; ++etappe) {
    const TErgZeiten erg = wk.CalcErgZeiten(true, rang.Teiln, rang.RefTeiln, rang.Team, etappe, TErgRegeln::NachZeit);
    const TWKZeit zeit = RangZeit(erg);
    listen[etappe].AddObject(rang.Teiln.Int("IdNr"), zeit.Wert,
                             kat.Bool("KatDoResult") && kat.Bool(Feld::EtOK[etappe]) ? zeit.ncKen : ncAusserKonkurrenz);
  }
}

} // namespace

void TZRWKDaten::RechneTagesErgebnisse(TTable &kat, const TTable &teiln, int etappe, TTable &platzMem) const
{
  TRangliste rang(*this, teiln, platzMem);
  for (kat.First(); !kat.Eof(); kat.Next()) {
    TEtappenListen listen;
    rang.ForEachTeiln(kat, [&] { AddErgebnisse(listen, etappe, *this, rang, kat); });
    for (int s = 1; s <= etappe; ++s)
      rang.WritePlaetze(listen[s], Feld::Pl[s], Feld::Diff[s]);
  }
}

void TZRWKDaten::RechneTagesErgebnisseBahnen(TTable &bahnen, TTable &kat, const TTable &teiln, int etappe,
                                             TTable &platzMem) const
{
  if (etappe <= 0)
    return;
  TRangliste rang(*this, teiln, platzMem);
  QHash<int, TEtappenListen> listen;
  for (kat.First(); !kat.Eof(); kat.Next())
    rang.ForEachTeiln(kat, [&] {
      if (const QVariant bahnNr = GetTeilnBahnNr(rang.Teiln, kat, etappe); !bahnNr.isNull())
        AddErgebnisse(listen[bahnNr.toInt()], etappe, *this, rang, kat);
    });
  const TFilterScope ersteTeile(bahnen, "TbNr=1");
  for (bahnen.First(); !bahnen.Eof(); bahnen.Next())
    for (int s = 1; s <= etappe; ++s)
      rang.WritePlaetze(listen[bahnen.Int("BahnNr")][s], Feld::Pl[s]);
}

TErgZeiten TZRWKDaten::CalcGesamtErgZeiten(int etappenAnz, const TTable &kat, const TTable &teiln, TTable &refTeiln,
                                           TTable &team, TWKZeitFormat zeitFormat) const
{
  QList<TErgZeiten> etappen;
  for (int etappe = 1; etappe <= etappenAnz; ++etappe)
    etappen += CalcErgZeiten(true, teiln, refTeiln, team, etappe, TErgRegeln::NachZeit);
  TErgZeiten gesamt;
  gesamt.ErgZeit = GesamtErgZeit(etappen, kat);
  gesamt.ErgZeit.WKZeitFormat = zeitFormat;
  return gesamt;
}

TWKZeit TZRWKDaten::GesamtErgZeit(const QList<TErgZeiten> &etappen, const TTable &kat)
{
  int summe = 0, gezaehlt = 0, gueltig = 0, mitErgebnis = 0, nichtGestartet = 0, ohneWertung = 0;
  for (int etappe = 1; etappe <= etappen.size(); ++etappe) {
    const TErgZeiten &erg = etappen[etappe - 1];
    const TWKZeit &zeit = erg.ErgZeit;
    if (!kat.Bool(Feld::EtOK[etappe])) {
      ohneWertung += !zeit.IsNull();
      continue;
    }
    ++gezaehlt;
    mitErgebnis += !zeit.IsNull();
    nichtGestartet += zeit.ncKen == ncNichtAngetreten;
    if (!erg.AKKen && zeit.ncKen <= ncOK && zeit.Wert > 0 && zeit.Wert < ZeitMarken) {
      ++gueltig;
      summe = WKZeitAdd(summe, zeit.Wert);
    }
  }
  if (mitErgebnis == 0) // in a class whose stages were all annulled nobody has a total
    return gezaehlt == 0 && ohneWertung > 0 ? TWKZeit(KeineZeit, ncNichtAlleGueltig) : TWKZeit();
  if (mitErgebnis == nichtGestartet)
    return TWKZeit(KeineZeit, ncNichtAngetreten);
  if (gueltig < gezaehlt)
    return TWKZeit(KeineZeit, ncNichtAlleGueltig + gezaehlt - mitErgebnis);
  return TWKZeit(summe);
}

TTableDef TZRWKDaten::PlatzMemDef()
{
  const TFields fields = TFields{{"IdNr"}} + Repeat(MaxEtappen, {{"Pl#"}}) + Repeat(MaxEtappen, {{"Diff#"}});
  return {"PlatzMem", fields, {{"", "IdNr", true}}};
}
