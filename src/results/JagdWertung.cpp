// The result of the chasing start: who crosses the line first has won, since each has started as far behind the leader
// as he was after the stages before. So times count from the first start of the class.

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/report/FeldKatalog.h"
#include "foundation/text/FieldText.h"
#include "results/ZeitWertung.h"

namespace {

// What a runner is compared with, whether the others are back or not.
struct TJagdKlasse {
  int ErsterStart = KeineZeit;
  QHash<int, int> Startfolge, Tagesplatz; // by entry; the latter of the last stage alone
};

// Werten turns the stage result of the base into the time since the first start of the class, and
// ErgebnisFelder adds start order and stage place. Both take the figures of the class from
// KlasseOf, which reads its entries once and keeps the figures until Close, so later changes do
// not show before.
class TJagdWertung : public TZeitWertung
{
public:
  TErgEigenheiten Eigenheiten() const override
  {
    TErgEigenheiten eigenheiten = TZeitWertung::Eigenheiten();
    eigenheiten.MitLaufzeiten = eigenheiten.MitXML2 = false;
    return eigenheiten;
  }
  void Close() override
  {
    FKlassen.clear();
    TZeitWertung::Close();
  }

  TTeilnWertung Werten(const TTable &teiln) override
  {
    TTeilnWertung wertung = TZeitWertung::Werten(teiln);
    TErgebnis &ergebnis = wertung.Ergebnis;
    // Stays null for who is neither back nor over the time limit; then the rank value of the base
    // is left as it is.
    wertung.Gesamt = TWKZeit();
    const bool istDa = ergebnis.ncKen == ncOK && ergebnis.Zeit < ZeitMarken;
    const bool istVerfolger = wertung.Zeiten.Start < ZeitMarken && !IstNotstart(teiln);
    // A finisher without a start time or with the common start keeps his own running time, marked
    // ncZeitUeberschritten. Another who is back gets his finish minus the first start: starting 5
    // minutes after the first and running 40 makes 45.
    if (ergebnis.ncKen == ncZeitUeberschritten || (istDa && !istVerfolger))
      wertung.Gesamt = TWKZeit(ergebnis.Zeit, ncZeitUeberschritten);
    else if (istDa)
      wertung.Gesamt =
          TWKZeit(WKZeitSub(WKZeitAdd(ergebnis.Zeit, wertung.Zeiten.Start), KlasseOf(teiln.Int("KatNr")).ErsterStart));
    if (!wertung.Gesamt.IsNull())
      SetRangwert(ergebnis, wertung.Gesamt);
    return wertung;
  }

  TFelder ErgebnisFelder(const TTeilnWertung &wertung, const TKatInfo &kat, const TPlatz &platz) override
  {
    // The reference leads into FKlassen and may break when another class is inserted, so it must
    // not be kept.
    const TJagdKlasse &klasse = KlasseOf(kat.KatNr);
    const int idNr = wertung.Ergebnis.IdNr;
    return TZeitWertung::ErgebnisFelder(wertung, kat, platz) +
           TFelder{{fidEtappeStartzeit,
                    TWKZeit(WKZeitSub(wertung.Zeiten.Start, klasse.ErsterStart), Auftrag.ZeitFormat).RptDiffText()},
                   {fidEtappePlatz, VarToIntStrZero(klasse.Startfolge.value(idNr), false), 1},
                   {fidEtappeZeit, ErgText(wertung.Zeiten, kat)},
                   {fidEtappePlatz,
                    wertung.Zeiten.AKKen ? MLTranslate("AK_notclass")
                                         : VarToIntStrZero(klasse.Tagesplatz.value(idNr), false),
                    2}};
  }

  TFelder BahnKopf(const QVariant &, const TKatInfo &, const QString &) override { return {}; }

private:
  bool IstNotstart(const TTable &teiln) const
  {
    return ZeitFeld(teiln, Feld::OrgStart[Auftrag.Etappe]) == OrgStartGemeinsam;
  }

  const TJagdKlasse &KlasseOf(int katNr)
  {
    if (const auto known = FKlassen.constFind(katNr); known != FKlassen.constEnd())
      return *known;
    TJagdKlasse klasse;
    QList<TErgebnis> ergebnisse;
    QList<std::pair<int, int>> starts; // and whose they are
    TTable teiln = WKDaten->CreateWKTable("Teiln");
    teiln.SetFilter("KatNr=" + QString::number(katNr));
    teiln.SetFiltered(true);
    for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next()) {
      if (!ZaehltInKat(teiln, Tabellen().TeamDB))
        continue;
      // Calls the base by name: the override here would ask KlasseOf for this same class, which is
      // not in FKlassen yet, and never come back.
      const TTeilnWertung wertung = TZeitWertung::Werten(teiln);
      ergebnisse += wertung.Ergebnis;
      if (wertung.Zeiten.Start >= ZeitMarken)
        continue;
      starts += {wertung.Zeiten.Start, wertung.Ergebnis.IdNr};
      // Who has the common start gets a number in Startfolge but does not set ErsterStart.
      if (!IstNotstart(teiln))
        klasse.ErsterStart = qMin(klasse.ErsterStart, wertung.Zeiten.Start);
    }
    // Sorts by start and then by IdNr. Equal starts still get numbers of their own: starts at 0, 2
    // and 2 minutes give 1, 2 and 3.
    std::ranges::sort(starts);
    for (const auto &[start, idNr] : std::as_const(starts))
      klasse.Startfolge.insert(idNr, int(klasse.Startfolge.size()) + 1);
    // For an annulled stage or an unknown class Tagesplatz stays empty, and value then gives 0 as
    // the place.
    if (Tabellen().KatDB.Locate("KatNr", katNr) && Tabellen().KatDB.Bool(Feld::EtOK[Auftrag.Etappe]))
      for (const TRangZeile &zeile : Rangieren(ergebnisse, {.MitUnplatzierten = false}).Zeilen)
        klasse.Tagesplatz.insert(zeile.IdNr, zeile.Platz);
    return *FKlassen.insert(katNr, klasse);
  }

  QHash<int, TJagdKlasse> FKlassen;
};

} // namespace

std::unique_ptr<IWertung> NachJagdstart(TErgUmfang)
{
  return std::make_unique<TJagdWertung>();
}
