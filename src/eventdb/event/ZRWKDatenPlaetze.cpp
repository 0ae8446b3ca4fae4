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

  // Calls for each single entry and team leader of the class on which the table stands; false when it has no entries.
  bool ForEachTeiln(const TTable &kat, const std::function<void()> &visit)
  {
    const TFilterScope klasse(Teiln, "KatNr=" + kat.Str("KatNr"));
    for (Teiln.First(); !Teiln.Eof(); Teiln.Next())
      if (IsTeamLeaderOrEinzel(Teiln, Team))
        visit();
    return Teiln.RecordCount() > 0;
  }

  // Sorts the results and writes their places and, when there is a field for it, the time behind the best. Equal times
  // share a place and the next ones are skipped. From the first result on that is not ranked nobody has a place.
  void WritePlaetze(TWKZeitListe &liste, bool mitWertung, const QString &platzFeld, const QString &diffFeld = {})
  {
    liste.SortList();
    int platz = 0;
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

// The results of the entry on which the table stands, for the stages up to this one.
void AddErgebnisse(TEtappenListen &listen, int letzteEtappe, const TZRWKDaten &wk, TRangliste &rang)
{
  for (int etappe = 1; etappe <= letzteEtappe; ++etappe) {
    const TErgZeiten erg = wk.CalcErgZeiten(true, rang.Teiln, rang.RefTeiln, rang.Team, etappe);
    const bool ausserKonkurrenz = erg.AKKen && erg.ErgZeit.Wert != KeineZeit;
    listen[etappe].AddObject(rang.Teiln.Int("IdNr"), erg.ErgZeit.Wert,
                             ausserKonkurrenz ? ncAusserKonkurrenz : erg.ErgZeit.ncKen);
  }
}

} // namespace

void TZRWKDaten::RechneTagesErgebnisse(TTable &kat, const TTable &teiln, int etappe, TTable &platzMem) const
{
  TRangliste rang(*this, teiln, platzMem);
  for (kat.First(); !kat.Eof(); kat.Next()) {
    TEtappenListen listen;
    rang.ForEachTeiln(kat, [&] { AddErgebnisse(listen, etappe, *this, rang); });
    for (int s = 1; s <= etappe; ++s)
      rang.WritePlaetze(listen[s], kat.Bool(Feld::EtOK[s]), Feld::Pl[s], Feld::Diff[s]);
  }
}

void TZRWKDaten::RechneTagesErgebnisseBahnen(TTable &bahnen, TTable &kat, const TTable &teiln, int etappe,
                                             TTable &platzMem) const
{
  if (etappe <= 0)
    return;
  TRangliste rang(*this, teiln, platzMem);
  const TFilterScope ersteTeile(bahnen, "TbNr=1");
  for (bahnen.First(); !bahnen.Eof(); bahnen.Next()) {
    TEtappenListen listen;
    TArray1<bool, MaxEtappen> mitWertung(true); // as the last class with entries has it
    for (kat.First(); !kat.Eof(); kat.Next())
      if (!kat.IsNull(Feld::BahnNr[etappe]) && kat.Int(Feld::BahnNr[etappe]) == bahnen.Int("BahnNr") &&
          rang.ForEachTeiln(kat, [&] { AddErgebnisse(listen, etappe, *this, rang); }))
        for (int s = 1; s <= etappe; ++s)
          mitWertung[s] = kat.Bool(Feld::EtOK[s]);
    for (int s = 1; s <= etappe; ++s)
      rang.WritePlaetze(listen[s], mitWertung[s], Feld::Pl[s]);
  }
}

void TZRWKDaten::RechneGesamtErgebnis(TTable &kat, const TTable &teiln, int etappe, TTable &platzMem) const
{
  if (etappe <= 0)
    return;
  TRangliste rang(*this, teiln, platzMem);
  for (kat.First(); !kat.Eof(); kat.Next()) {
    TWKZeitListe liste;
    rang.ForEachTeiln(kat, [&] {
      const TWKZeit zeit = CalcGesamtErgZeiten(etappe, kat, rang.Teiln, rang.RefTeiln, rang.Team, SSMMSS).ErgZeit;
      liste.AddObject(rang.Teiln.Int("IdNr"), zeit.Wert, zeit.ncKen);
    });
    rang.WritePlaetze(liste, true, "GesPl");
  }
}

TErgZeiten TZRWKDaten::CalcGesamtErgZeiten(int etappenAnz, const TTable &kat, const TTable &teiln, TTable &refTeiln,
                                           TTable &team, TWKZeitFormat zeitFormat) const
{
  int summe = 0, ncKen = ncOK, mitErgebnis = 0, nichtGestartet = 0;
  for (int etappe = 1; etappe <= etappenAnz; ++etappe) {
    const TErgZeiten erg = CalcErgZeiten(true, teiln, refTeiln, team, etappe);
    const TWKZeit &zeit = erg.ErgZeit;
    mitErgebnis += !zeit.IsNull();
    nichtGestartet += zeit.ncKen == ncNichtAngetreten;
    if (ncKen > ncOK || !kat.Bool(Feld::EtOK[etappe]))
      continue;
    if (erg.AKKen)
      ncKen = ncAusserKonkurrenz;
    else if (zeit.ncKen > ncOK)
      ncKen = zeit.ncKen;
    else if (zeit.Wert <= 0)
      ncKen = ncZeitUeberschritten;
    else if (zeit.Wert < KeineZeit)
      summe = WKZeitAdd(summe, zeit.Wert);
  }

  TErgZeiten gesamt;
  gesamt.ErgZeit.WKZeitFormat = zeitFormat;
  if (mitErgebnis == 0)
    return gesamt;
  if (mitErgebnis == nichtGestartet)
    gesamt.ErgZeit.ncKen = ncNichtAngetreten;
  else if (mitErgebnis < etappenAnz)
    gesamt.ErgZeit.ncKen = ncNichtAlleGueltig + etappenAnz - mitErgebnis;
  else if (ncKen > ncOK)
    gesamt.ErgZeit.ncKen = ncNichtAlleGueltig;
  else
    gesamt.ErgZeit.Wert = summe > 0 ? summe : KeineZeit; // of a class whose stages were all annulled
  return gesamt;
}

TTableDef TZRWKDaten::PlatzMemDef()
{
  const TFields fields = TFields{{"IdNr"}} + Repeat(MaxEtappen, {{"Pl#"}}) + Repeat(MaxEtappen, {{"Diff#"}});
  return {"PlatzMem", fields + TFields{{"GesPl"}}, {{"", "IdNr", true}}};
}
