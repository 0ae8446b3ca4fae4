#include "finish/Verbleib.h"

#include "entries/Meldungen.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "scoring/ChipSatz.h"
#include "scoring/ZeitenDerLinie.h"

#include <QSet>

namespace {

// A place that was given away on the day may have kept the club of the vacant ones.
bool IsFreierPlatz(const TTable &teiln, int etappe)
{
  const QString name = (teiln.Str("Vorname") + teiln.Str("Name")).trimmed();
  const bool hasName = !QStringList{"", "Vakant", MLTranslate("Vakant")}.contains(name, Qt::CaseInsensitive);
  return IsVakant(teiln) && !hasName && teiln.Int(Feld::ChipNr[etappe]) <= 0;
}

bool IsPerson(const TTable &teiln, int etappe)
{
  return teiln.Int("KatNr") != ReserveKatNr && !IsFreierPlatz(teiln, etappe);
}

bool IsGemeldet(const TTable &teiln, int etappe)
{
  return teiln.Bool(Feld::MldKen[etappe]) && IsPerson(teiln, etappe);
}

TVerbleibArt ArtOf(const TTable &teiln, int etappe, bool isRead, bool hasStarted)
{
  const bool hasZeit = ZeitFeld(teiln, Feld::Zeit[etappe]) != KeineZeit;
  const int ncKen = teiln.Int(Feld::NCKen[etappe]);
  if (!IsGemeldet(teiln, etappe) || ncKen == ncNichtAngetreten)
    return hasStarted && !isRead && ZeitFeld(teiln, Feld::Ziel[etappe]) == KeineZeit ? vbFehlt : vbErledigt;
  if (!hasZeit && ncKen == ncOK)
    return isRead ? vbOhneZielzeit : vbFehlt;
  if (isRead && ncKen == ncOK && ZeitFeld(teiln, Feld::Ziel[etappe]) <= ZeitFeld(teiln, Feld::Start[etappe]))
    return vbOhneZielzeit; // perhaps an old run on a card that was tried out before the start
  const bool needsNoChip = hasZeit && !teiln.IsNull("TeamIdNr") && teiln.IsNull(Feld::ChipNr[etappe]);
  return isRead || needsNoChip ? vbErledigt : vbOhneChip;
}

struct TSpuren {
  bool HatGestempelt = false, HatSpur = false;

  void Add(const TSpuren &other)
  {
    HatGestempelt |= other.HatGestempelt;
    HatSpur |= other.HatSpur;
  }
};

// What an entry has left behind, or for one without a card its team.
class TSpurenSuche
{
public:
  TSpurenSuche(int etappe, const TStationsStempel &stempel, int startArten)
      : Etappe(etappe),
        Stempel(stempel),
        StartArten(startArten),
        ChipDB(WKDaten->CreateWKTable(Tabelle::Chip[etappe])),
        Linie(ZeitenDerLinie(etappe, "ZTyp=" + QString::number(opStart)))
  {
    for (OpenDBTable(ChipDB); !ChipDB.Eof(); ChipDB.Next())
      if (HatPosten(ChipDB))
        Gelesen.insert(ChipDB.Int("ChipNr"), ChipDB.Int("IdNr"));
  }

  std::array<int, 2> Chips(const TTable &teiln) const
  {
    return {teiln.Int(Feld::ChipNr[Etappe]), teiln.Int(Feld::ChipNrBck[Etappe])};
  }
  void AddTeam(const TTable &teiln)
  {
    if (!teiln.IsNull("TeamIdNr"))
      Teams[teiln.Int("TeamIdNr")].Add(Eigene(teiln));
  }
  TSpuren OfTeam(const TTable &teiln) const
  {
    return teiln.IsNull("TeamIdNr") ? TSpuren() : Teams.value(teiln.Int("TeamIdNr"));
  }
  TSpuren Find(const TTable &teiln)
  {
    TSpuren spuren = Eigene(teiln);
    const auto [chipNr, zweiteNr] = Chips(teiln);
    if (chipNr <= 0 && zweiteNr <= 0)
      spuren.Add(OfTeam(teiln));
    return spuren;
  }
  // A station whose clock was ahead seems to have seen him after his finish. His card has the same times as its memory.
  bool IstVomLetztenLauf(int idNr, const TStartZielStempel &station)
  {
    constexpr int HalberTag = ZeitTag / 2, Sekunde = 100; // the clock of card 5; no card has hundredths
    const auto istGleich = [](int inStation, int aufKarte) {
      return inStation == KeineZeit ||
             (aufKarte != KeineZeit && qAbs(std::remainder(inStation - aufKarte, HalberTag)) < Sekunde);
    };
    TChipSatz satz(TChipSatzCfg(Etappe), idNr);
    return satz.ReadFromDB(ChipDB) && istGleich(station.Start, satz.StartStempel.CodeZeit) &&
           istGleich(station.Check, satz.CHeckStempel.CodeZeit);
  }

  const int Etappe;
  const TStationsStempel &Stempel;
  const int StartArten;
  TTable ChipDB;

private:
  TSpuren Eigene(const TTable &teiln)
  {
    const int idNr = teiln.Int("IdNr");
    const bool hasStarted =
        Stempel.FunkStartZiel(idNr).Arten & StartArten || (StartArten & StempelArt(opStart) && Linie.contains(idNr));
    TSpuren spuren{hasStarted, hasStarted || IsChipDa(idNr, ChipDB) ||
                                   ZeitFeld(teiln, Feld::Ziel[Etappe]) != KeineZeit ||
                                   ZeitFeld(teiln, Feld::Zeit[Etappe]) != KeineZeit};
    for (const int chipNr : Chips(teiln))
      if (const auto station = Stempel.Stationen.value(chipNr);
          station.Arten & StartArten && !IstVomVorigen(idNr, chipNr, station))
        spuren.Add({!Gelesen.contains(chipNr), true}); // one that was read for somebody else was lent
    return spuren;
  }

  // A list has handed the card on to the next heat, and it has not started since the run of the one before.
  bool IstVomVorigen(int idNr, int chipNr, const TStartZielStempel &station)
  {
    const auto hatteIhn = [&](int anderer) {
      return anderer != idNr && IstVomLetztenLauf(anderer, station) &&
             !std::ranges::count(Chips(TWKCursor("Teiln", {{"IdNr", "=", anderer}})), chipNr);
    };
    return (station.Start != KeineZeit || station.Check != KeineZeit) &&
           std::ranges::any_of(Gelesen.values(chipNr), hatteIhn);
  }

  const QHash<int, QList<TLinienZeit>> Linie; // who was timed at the start
  QMultiHash<int, int> Gelesen;               // by card: the entries
  QHash<int, TSpuren> Teams;
};

} // namespace

bool HatPosten(const TTable &chip)
{
  const int ersterCode = chip.Int("ChipStempelP1");
  return ersterCode > 0 && ersterCode != EmitLastCode;
}

TVerbleib FindVerbleib(int etappe, const TStationsStempel &stempel, int startArten)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  TSpurenSuche suche(etappe, stempel, startArten);
  for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next())
    suche.AddTeam(teiln);
  QSet<int> vergeben; // cards whose last start is that of an entry

  TVerbleib verbleib;
  for (teiln.First(); !teiln.Eof(); teiln.Next()) {
    const int idNr = teiln.Int("IdNr"), ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
    const auto [hasStarted, hatSpur] = suche.Find(teiln);
    const bool isRead = IsChipDa(idNr, suche.ChipDB) && (HatPosten(suche.ChipDB) || HatZielOderWertung(teiln, etappe));
    const TVerbleibArt art = ArtOf(teiln, etappe, isRead, hasStarted);
    verbleib.Teiln[idNr] = {teiln.Int("KatNr"),
                            IsPerson(teiln, etappe),
                            IsGemeldet(teiln, etappe),
                            art,
                            hasStarted,
                            hatSpur,
                            hatSpur || suche.OfTeam(teiln).HatSpur};

    const bool hasRun = art != vbErledigt || isRead || ziel != KeineZeit;
    const auto [chipNr1, chipNr2] = suche.Chips(teiln);
    // The card that was read may be another's now.
    for (const int chipNr : {chipNr1, chipNr2, isRead ? suche.ChipDB.Int("ChipNr") : 0})
      if (const TStartZielStempel station = stempel.Stationen.value(chipNr);
          hasRun && (!station.IsGestartetNach(ziel) || suche.IstVomLetztenLauf(idNr, station)))
        vergeben += chipNr;
  }
  for (auto karte = stempel.Stationen.begin(); karte != stempel.Stationen.end(); ++karte)
    if (karte->Arten & startArten && !vergeben.contains(karte.key()))
      verbleib.FremdeChips[karte.key()] = karte->StartFuer(KeineZeit);
  return verbleib;
}
