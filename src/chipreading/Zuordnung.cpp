#include "chipreading/Zuordnung.h"

#include "entries/Meldungen.h"
#include "entries/Startgeld.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "scoring/Korrektur.h"

namespace {

// Another computer was faster.
[[noreturn]] void ThrowChanged()
{
  throw EDatabaseError(
      MLTranslate("Daten wurden im Netzwerk geaendert.\\\\nBitte Aktualisieren druecken und nochmal versuchen."));
}

bool TakeMissing(TStempelRec &stempel, const TStempelRec &other)
{
  if (stempel.CodeZeit < KeineZeit || other.CodeZeit >= KeineZeit)
    return false;
  stempel = other;
  return true;
}

} // namespace

bool IsReserveTeiln(const TTable &teiln)
{
  return teiln.Int("KatNr") == ReserveKatNr && !IsZusatzChip(teiln);
}

QList<int> GetKartenBesitzer(int chipNr, int etappe, TTable &teiln)
{
  QList<int> besitzer;
  for (const QString &field : {Feld::ChipNr[etappe], Feld::ChipNrBck[etappe]}) {
    const TFilterScope mitNummer(teiln, field + "=" + QString::number(chipNr));
    for (teiln.First(); !teiln.Eof() && chipNr > 0; teiln.Next())
      if (teiln.Int("KatNr") != ReserveKatNr)
        besitzer += teiln.Int("IdNr");
    if (!besitzer.isEmpty())
      break;
  }
  return besitzer;
}

TZuordnung::TFrischeBatch::TFrischeBatch()
    : TBatch(WKDaten->aktWKVerz)
{
  WKDaten->ReadWKCfg();
}

TZuordnung::TZuordnung(int etappe)
    : FAuswertung(AuswertungDesWettkampfs(etappe)),
      Etappe(etappe),
      Auswertung(*FAuswertung),
      TeilnDB(WKDaten->aktWKVerz, "Teiln")
{
  OpenDBTable(TeilnDB);
}

TTable &TZuordnung::Teiln(int idNr)
{
  if (!TeilnDB.Locate("IdNr", idNr))
    ThrowChanged();
  return TeilnDB;
}

std::optional<TChipSatz> TZuordnung::Auslesung(int idNr)
{
  TChipSatz satz(Auswertung.ChipSatz(), idNr);
  return satz.ReadFromDB(Auswertung.Tabellen.ChipDB) ? std::optional(satz) : std::nullopt;
}

TChipSatz TZuordnung::Gespeichert(int idNr)
{
  const auto satz = Auslesung(idNr);
  if (!satz)
    ThrowChanged();
  return *satz;
}

void TZuordnung::Speichern(const TChipSatz &satz, int idNr)
{
  TTable &teiln = Teiln(idNr);
  const QString erste = Feld::ChipNr[Etappe], zweite = Feld::ChipNrBck[Etappe], status = Feld::NCKen[Etappe];
  teiln.Edit();
  if (satz.ChipNr > 0 && satz.ChipNr != teiln.Int(erste)) {
    if (satz.ChipNr == teiln.Int(zweite))
      teiln.Set(zweite, teiln.Value(erste));
    teiln.Set(erste, satz.ChipNr);
  }
  if (teiln.Int(status) == ncNichtAngetreten || teiln.Int(status) == ncFehlstempel)
    teiln.Set(status, ncOK);
  if (satz.HatZiel() && ZeitFeld(teiln, Feld::Ziel[Etappe]) < KeineZeit)
    if (const auto bisher = Auslesung(idNr); !bisher || !bisher->HatZiel())
      BehalteZiel(teiln, Etappe); // the card may be that of another runner
  teiln.Modified() ? teiln.Post() : teiln.Cancel();
  Auswertung.ChipSatz().Clone(satz);
  Auswertung.StoreSatzOrThrow(teiln);
  if (!WKDaten->IsScoreWK() && CodeKontrolle(teiln, Auswertung))
    Auswertung.Evaluate(teiln);
}

int TZuordnung::NeueReserve(const TChipSatz &satz)
{
  WKDaten->CreateReserveTeiln(TeilnDB, Etappe);
  const int idNr = TeilnDB.Int("IdNr");
  Speichern(satz, idNr);
  return idNr;
}

// Leaves the entry with the times that it had without its card.
TZuordnung::TGenommen TZuordnung::Wegnehmen(int idNr)
{
  const TGenommen auslesung{Gespeichert(idNr), GetGemerkt(mkStempel, Etappe, idNr)};
  TTable &teiln = Teiln(idNr), &chip = Auswertung.Tabellen.ChipDB;
  while (chip.Locate("IdNr", idNr))
    chip.Delete();
  teiln.Edit();
  ClearChipZeiten(teiln, auslesung.Satz, Auswertung.Tabellen);
  teiln.Post();
  return auslesung;
}

void TZuordnung::Geben(const TGenommen &auslesung, int idNr)
{
  Speichern(auslesung.Satz, idNr);
  Merke(mkStempel, Etappe, idNr, auslesung.Karte);
}

void TZuordnung::LoescheReserve(int idNr)
{
  if (Teiln(idNr).Int("KatNr") != ReserveKatNr || HatChipSatz(idNr))
    return;
  DeleteTeilnDaten(TeilnDB);
  TeilnDB.Delete();
}

void TZuordnung::Loeschen(int von)
{
  Wegnehmen(von);
  LoescheReserve(von);
}

void TZuordnung::Zuordnen(int von, int an)
{
  if (Auslesung(an))
    ThrowChanged();
  const QString kommentar = Feld::NCKommentar[Etappe];
  const QString notiz = IsReserveTeiln(Teiln(von)) ? TeilnDB.Str(kommentar) : QString();
  const TGenommen auslesung = Wegnehmen(von);
  LoescheReserve(von);
  Geben(auslesung, an);
  if (!notiz.isEmpty() && TeilnDB.IsNull(kommentar)) {
    TeilnDB.Edit();
    TeilnDB.Set(kommentar, notiz);
    TeilnDB.Post();
  }
}

void TZuordnung::Tauschen(int von, int an)
{
  const TGenommen neu = Wegnehmen(von), alt = Wegnehmen(an);
  Geben(alt, von);
  Geben(neu, an);
}

// Against the course of the runner, without his team.
std::unique_ptr<TChipSatz> TZuordnung::Geprueft(int idNr, int laeufer)
{
  TEtappenTabellen &tabellen = Auswertung.Tabellen;
  auto satz = Auswertung.NeuerSatz(idNr);
  if (!satz->ReadFromDB(tabellen.ChipDB))
    ThrowChanged();
  const TTable &teiln = Teiln(laeufer);
  satz->CalcSollPosten(teiln, tabellen);
  satz->UseStartStempelKat = satz->ChipOptions.StartpunchValid(Etappe, teiln, tabellen.KatDB);
  satz->SetStartZiel(ZeitFeld(teiln, Feld::Start[Etappe]), ZeitFeld(teiln, Feld::Ziel[Etappe]));
  satz->CheckCode();
  return satz;
}

QStringList TZuordnung::Mischen(int von, int an)
{
  if (Teiln(von).Int("KatNr") != ReserveKatNr) { // a runner must not become an additional chip
    const TGenommen auslesung = Wegnehmen(von);
    von = NeueReserve(auslesung.Satz);
    Merke(mkStempel, Etappe, von, auslesung.Karte);
  }
  const auto eigener = Geprueft(an, an), zweiter = Geprueft(von, an);
  TChipSatz &satz = *eigener;
  const TChipSatz &zusatz = *zweiter;
  QStringList genommen;
  for (const TTeilnStempel &stempel : zusatz.Stempel)
    if (satz.GetCodeNrIndex(stempel.CodeNr) < 0)
      genommen += QString::number(stempel.CodeNr);
  const bool takesStart = TakeMissing(satz.StartStempel, zusatz.StartStempel);
  const bool takesZiel = TakeMissing(satz.ZielStempel, zusatz.ZielStempel);
  if (takesZiel && satz.HatZiel())
    BehalteZiel(Teiln(an), Etappe);

  TTable club = WKDaten->CreateWKTable("Club");
  OpenDBTable(club);
  TZRWKDaten::DoMergeChips(true, satz, zusatz, Etappe, TeilnDB, Auswertung.Tabellen.ChipDB, club);
  Speichern(Gespeichert(an), an); // for his times

  genommen.removeIf([&](const QString &code) { return satz.GetCodeNrIndex(code.toInt()) < 0; });
  genommen.removeDuplicates();
  if (takesStart)
    genommen.prepend(MLTranslate("Start"));
  if (takesZiel)
    genommen += MLTranslate("Ziel");
  return genommen;
}

void TZuordnung::Anmelden(int reserve, const TAnmeldung &anmeldung)
{
  TTable &teiln = Teiln(reserve);
  const bool hatClub = anmeldung.ClubNr.isNull() || TWKCursor("Club").Locate("ClubNr", anmeldung.ClubNr);
  if (!IsReserveTeiln(teiln) || !hatClub || !TWKCursor("Kat").Locate("KatNr", anmeldung.KatNr))
    ThrowChanged();
  teiln.Edit();
  teiln.Set("Name", anmeldung.Name);
  teiln.Set("Vorname", anmeldung.Vorname);
  teiln.Set("ClubNr", anmeldung.ClubNr);
  teiln.Set("KatNr", anmeldung.KatNr);
  teiln.Set("MldKatNr", anmeldung.KatNr);
  teiln.Set("IstStartgeld", CalcStartgeld({}, teiln, Auswertung.Tabellen.KatDB));
  teiln.Post();
  Speichern(Gespeichert(reserve), reserve); // the class tells whether his start punch counts
}
