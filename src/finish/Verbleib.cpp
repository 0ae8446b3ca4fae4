#include "finish/Verbleib.h"

#include "entries/Meldungen.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "scoring/ChipSatz.h"

#include <QSet>

namespace {

// A place that was given away on the day may have kept the club of the vacant ones.
bool IsFreierPlatz(const TTable &teiln, int etappe)
{
  const QString name = (teiln.Str("Vorname") + teiln.Str("Name")).trimmed();
  const bool hasName = !QStringList{"", "Vakant", MLTranslate("Vakant")}.contains(name, Qt::CaseInsensitive);
  return IsVakant(teiln) && !hasName && teiln.Int(Feld::ChipNr[etappe]) <= 0;
}

bool IsGemeldet(const TTable &teiln, int etappe)
{
  return teiln.Bool(Feld::MldKen[etappe]) && teiln.Int("KatNr") != ReserveKatNr && !IsFreierPlatz(teiln, etappe);
}

TVerbleibArt ArtOf(const TTable &teiln, int etappe, bool isRead, bool hasStarted)
{
  const bool hasZeit = ZeitFeld(teiln, Feld::Zeit[etappe]) != KeineZeit;
  const int ncKen = teiln.Int(Feld::NCKen[etappe]);
  if (!IsGemeldet(teiln, etappe) || ncKen == ncNichtAngetreten)
    return hasStarted && !isRead && ZeitFeld(teiln, Feld::Ziel[etappe]) == KeineZeit ? vbFehlt : vbErledigt;
  if (!hasZeit && ncKen == ncOK)
    return isRead ? vbOhneZielzeit : vbFehlt;
  const bool needsNoChip = hasZeit && !teiln.IsNull("TeamIdNr") && teiln.IsNull(Feld::ChipNr[etappe]);
  return isRead || needsNoChip ? vbErledigt : vbOhneChip;
}

// A card without a control may have been read before its run, to try it out.
bool HatPosten(const TTable &chip)
{
  const int ersterCode = chip.Int("ChipStempelP1");
  return ersterCode > 0 && ersterCode != EmitLastCode;
}

bool HatZielOderWertung(const TTable &teiln, int etappe)
{
  return ZeitFeld(teiln, Feld::Ziel[etappe]) != KeineZeit || teiln.Int(Feld::NCKen[etappe]) > ncNichtAngetreten;
}

} // namespace

TVerbleib FindVerbleib(int etappe, const TStationsStempel &stempel)
{
  TTable teiln = WKDaten->CreateWKTable("Teiln"), chip = WKDaten->CreateWKTable(Tabelle::Chip[etappe]);
  QSet<int> gelesen;
  for (OpenDBTable(chip); !chip.Eof(); chip.Next())
    if (HatPosten(chip))
      gelesen += chip.Int("ChipNr");
  QSet<int> vergeben; // cards whose last start is that of an entry

  TVerbleib verbleib;
  for (OpenDBTable(teiln); !teiln.Eof(); teiln.Next()) {
    const int idNr = teiln.Int("IdNr"), ziel = ZeitFeld(teiln, Feld::Ziel[etappe]);
    const int chips[] = {teiln.Int(Feld::ChipNr[etappe]), teiln.Int(Feld::ChipNrBck[etappe])};
    bool hasStarted = stempel.FunkStartZiel(idNr).IsGestartet;
    for (const int chipNr : chips)
      hasStarted |= stempel.Stationen.value(chipNr).IsGestartet && !gelesen.contains(chipNr); // else it was lent
    const bool isRead = IsChipDa(idNr, chip) && (HatPosten(chip) || HatZielOderWertung(teiln, etappe));
    const TVerbleibArt art = ArtOf(teiln, etappe, isRead, hasStarted);
    verbleib.Teiln[idNr] = {teiln.Int("KatNr"), IsGemeldet(teiln, etappe), art, hasStarted};

    const bool hasRun = art != vbErledigt || isRead || ziel != KeineZeit;
    for (const int chipNr : chips)
      if (hasRun && !stempel.Stationen.value(chipNr).IsGestartetNach(ziel))
        vergeben += chipNr;
  }
  for (auto karte = stempel.Stationen.begin(); karte != stempel.Stationen.end(); ++karte)
    if (karte->IsGestartet && !vergeben.contains(karte.key()))
      verbleib.FremdeChips[karte.key()] = karte->StartFuer(KeineZeit);
  return verbleib;
}
