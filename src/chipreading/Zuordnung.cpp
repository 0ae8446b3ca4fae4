#include "chipreading/Zuordnung.h"

#include "entries/Meldungen.h"
#include "entries/Startgeld.h"
#include "entries/WKCursor.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "scoring/Korrektur.h"

namespace {

bool TakeMissing(TStempelRec &stempel, const TStempelRec &other)
{
  if (stempel.CodeZeit < KeineZeit || other.CodeZeit >= KeineZeit)
    return false;
  stempel = other;
  return true;
}

// The runner has his own number back when the card goes, unless another one was typed since.
void BehalteChipNr(const TTable &teiln, int etappe, int neueNr)
{
  const int idNr = teiln.Int("IdNr"), bisher = teiln.Int(Feld::ChipNr[etappe]);
  const auto ersetzt = TErsetzterChip::Lies(etappe, idNr);
  TErsetzterChip{ersetzt && ersetzt->Anderer == bisher ? ersetzt->Eigener : bisher, neueNr}.Merke(etappe, idNr);
}

void NimmEigeneChipNr(TTable &teiln, int etappe)
{
  const QString chipNr = Feld::ChipNr[etappe];
  const auto ersetzt = TErsetzterChip::Lies(etappe, teiln.Int("IdNr"));
  if (ersetzt && ersetzt->Anderer == teiln.Int(chipNr))
    teiln.Set(chipNr, ersetzt->Eigener > 0 ? QVariant(ersetzt->Eigener) : QVariant());
  if (const QString zweite = Feld::ChipNrBck[etappe]; teiln.Int(zweite) == teiln.Int(chipNr))
    teiln.Clear(zweite);
  Merke(mkChipNr, etappe, teiln.Int("IdNr"), {});
}

// A card 5 and a newer one may tell half a day apart.
bool IstZeit(int a, int b, bool isHalberTag)
{
  return a == b || (isHalberTag && a < KeineZeit && b < KeineZeit && (a - b) % (ZeitTag / 2) == 0);
}

bool HatStempel(const TChipSatz &satz, const TTeilnStempel &stempel, bool isHalberTag = false)
{
  return std::ranges::any_of(satz.Stempel, [&](const TTeilnStempel &each) {
    return each.CodeNr == stempel.CodeNr && IstZeit(each.CodeZeit, stempel.CodeZeit, isHalberTag);
  });
}

} // namespace

void ThrowChanged()
{
  throw EDatabaseError(
      MLTranslate("Daten wurden im Netzwerk geaendert.\\\\nBitte Aktualisieren druecken und nochmal versuchen."));
}

TKennung Kennung(const TChipSatz &satz)
{
  return {satz.ChipNr, satz.WorkCount, satz.LeseZeit};
}

QHash<int, TKennung> GetKennungen(TTable &chip)
{
  QHash<int, TKennung> kennungen;
  for (chip.First(); !chip.Eof(); chip.Next())
    if (chip.Int("TbNr") == 1)
      kennungen[chip.Int("IdNr")] = {chip.Int("ChipNr"), chip.Int("ChipCnt"), chip.Moment("ChipLesezeit")};
  return kennungen;
}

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

void TZuordnung::PruefeGesehen(int idNr, const TKennung &gesehen)
{
  const auto satz = Auslesung(idNr);
  if ((satz ? Kennung(*satz) : TKennung()) != gesehen)
    ThrowChanged();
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
    else if (teiln.Int("KatNr") != ReserveKatNr)
      BehalteChipNr(teiln, Etappe, satz.ChipNr);
    teiln.Set(erste, satz.ChipNr);
  }
  if (teiln.Int(status) == ncNichtAngetreten || teiln.Int(status) == ncFehlstempel)
    teiln.Set(status, ncOK);
  if (satz.HatZiel() && ZeitFeld(teiln, Feld::Ziel[Etappe]) < KeineZeit)
    if (const auto bisher = Auslesung(idNr); !bisher || !bisher->HatZiel())
      BehalteZiel(teiln, Etappe); // the card may be that of another runner
  teiln.Modified() ? teiln.Post() : teiln.Cancel();
  Auswertung.ChipSatz().Clone(satz);
  Auswertung.StoreSatz(teiln);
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
  const TGenommen auslesung{Gespeichert(idNr), GetGemerkt(mkStempel, Etappe, idNr),
                            GetGemerkt(mkVorWettkampf, Etappe, idNr)};
  TTable &teiln = Teiln(idNr), &chip = Auswertung.Tabellen.ChipDB;
  while (chip.Locate("IdNr", idNr))
    chip.Delete();
  teiln.Edit();
  ClearChipZeiten(teiln, auslesung.Satz, Auswertung.Tabellen);
  NimmEigeneChipNr(teiln, Etappe);
  teiln.Post();
  return auslesung;
}

void TZuordnung::Geben(const TGenommen &auslesung, int idNr)
{
  Speichern(auslesung.Satz, idNr);
  Merke(mkStempel, Etappe, idNr, auslesung.Karte);
  Merke(mkVorWettkampf, Etappe, idNr, auslesung.VorWettkampf);
}

// The read-out has only the punches of its own card then, and an additional card is one that waits for its runner.
// Answers the additional cards of the runner.
QList<int> TZuordnung::Trennen(int idNr)
{
  if (Teiln(idNr).Int("KatNr") == ReserveKatNr) {
    if (IsZusatzChip(TeilnDB))
      TrenneZusatz(idNr);
    return {};
  }
  QList<int> zusatzChips;
  for (TWKCursor zusatz("Teiln", {{"KatNr", "=", ReserveKatNr}, {"ClubNr", "=", BckChipClubNr}}); !zusatz.Eof();
       zusatz.Next())
    if (const auto gemischt = TGemischterChip::Lies(Etappe, zusatz.Int("IdNr"));
        gemischt && gemischt->Laeufer == idNr && Auslesung(zusatz.Int("IdNr")))
      zusatzChips += zusatz.Int("IdNr");
  for (const int zusatz : std::as_const(zusatzChips))
    TrenneZusatz(zusatz);
  return zusatzChips;
}

void TZuordnung::TrenneZusatz(int zusatz)
{
  const auto gemischt = TGemischterChip::Lies(Etappe, zusatz);
  const TChipSatz karte = Gespeichert(zusatz);
  Merke(mkGemischt, Etappe, zusatz, {});
  TTable &teiln = Teiln(zusatz);
  teiln.Edit();
  ::SetWerte(teiln, {{"Name", MLTranslate("Reserve")},
                     {"Vorname", {}},
                     {"ClubNr", {}},
                     {"StartNr", {}},
                     {Feld::MergeText[Etappe], {}}});
  teiln.Post();
  if (!gemischt || !Auslesung(gemischt->Laeufer) || !TeilnDB.Locate("IdNr", gemischt->Laeufer))
    return;

  QStringList zeilen = TeilnDB.Str(Feld::MergeText[Etappe]).split("\r\n", Qt::SkipEmptyParts);
  zeilen.removeIf([&](const QString &zeile) { return zeile.contains(" " + QString::number(karte.ChipNr) + ":"); });
  const QString zweite = Feld::ChipNrBck[Etappe];
  int zweiteNr = TeilnDB.Int(zweite);
  if (zweiteNr == karte.ChipNr)
    zweiteNr = gemischt->ZweiteNr; // which may have been the same
  TGenommen auslesung = Wegnehmen(gemischt->Laeufer);
  TChipSatz &satz = auslesung.Satz;
  const bool halb = satz.IsChip5() != karte.IsChip5();
  const auto istGenommen = [&](int code) { return gemischt->Codes.contains(code); };
  satz.Stempel.removeIf(
      [&](const TTeilnStempel &stempel) { return istGenommen(stempel.CodeNr) && HatStempel(karte, stempel, halb); });
  if (istGenommen(TGemischterChip::StartCode) && IstZeit(satz.StartStempel.CodeZeit, karte.StartStempel.CodeZeit, halb))
    satz.StartStempel = {};
  if (istGenommen(TGemischterChip::ZielCode) && IstZeit(satz.ZielStempel.CodeZeit, karte.ZielStempel.CodeZeit, halb))
    satz.ZielStempel = {};
  const QList<TStempelRec> stempel = karte.KartenStempel();
  auslesung.Karte.removeIf([&](const TMerk &merk) {
    return istGenommen(merk.Nr) && std::ranges::any_of(stempel, [&](const TStempelRec &each) {
             return each.CodeNr == merk.Nr && IstZeit(each.CodeZeit, merk.Zeit, halb);
           });
  });
  Geben(auslesung, gemischt->Laeufer);
  Teiln(gemischt->Laeufer).Edit();
  TeilnDB.Set(zweite, zweiteNr > 0 ? QVariant(zweiteNr) : QVariant());
  TeilnDB.Set(Feld::MergeText[Etappe], zeilen.isEmpty() ? QVariant() : zeilen.join("\r\n"));
  TeilnDB.Post();
}

void TZuordnung::Verbinden(int idNr, const QList<int> &zusatzChips)
{
  for (const int zusatz : zusatzChips)
    if (Auslesung(idNr))
      Mischen(zusatz, idNr);
    else
      Zuordnen(zusatz, idNr);
}

TZuordnung::TGenommen TZuordnung::Abgeben(int idNr)
{
  const QList<int> zusatzChips = Trennen(idNr);
  const TGenommen auslesung = Wegnehmen(idNr);
  Verbinden(idNr, zusatzChips);
  if (Teiln(idNr).Int("KatNr") == ReserveKatNr && !HatChipSatz(idNr)) {
    DeleteTeilnDaten(TeilnDB);
    TeilnDB.Delete();
  }
  return auslesung;
}

void TZuordnung::Loeschen(int von)
{
  Abgeben(von);
  const QString zweite = Feld::ChipNrBck[Etappe];
  const auto ersetzt = TErsetzterChip::Lies(Etappe, von);
  if (!ersetzt || ersetzt->Eigener <= 0 || !Auslesung(von) || !Teiln(von).IsNull(zweite))
    return;
  TeilnDB.Edit(); // his second card counts now, and the first one may be read again
  TeilnDB.Set(zweite, ersetzt->Eigener);
  TeilnDB.Post();
}

void TZuordnung::Zuordnen(int von, int an)
{
  if (Auslesung(an))
    ThrowChanged();
  const QString kommentar = Feld::NCKommentar[Etappe];
  const QString notiz = IsReserveTeiln(Teiln(von)) ? TeilnDB.Str(kommentar) : QString();
  Geben(Abgeben(von), an);
  if (!notiz.isEmpty() && TeilnDB.IsNull(kommentar)) {
    TeilnDB.Edit();
    TeilnDB.Set(kommentar, notiz);
    TeilnDB.Post();
  }
}

void TZuordnung::Tauschen(int von, int an)
{
  const QList<int> vonZusatz = Trennen(von), anZusatz = Trennen(an);
  const TGenommen neu = Wegnehmen(von), alt = Wegnehmen(an);
  Geben(alt, von);
  Geben(neu, an);
  if (Teiln(von).Int("KatNr") == ReserveKatNr) // only the new punches count; the other cards wait with it
    return;
  Verbinden(von, vonZusatz);
  Verbinden(an, anZusatz);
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
  auto gemischt = TGemischterChip::Lies(Etappe, von);
  if (Teiln(von).Int("KatNr") != ReserveKatNr) { // a runner must not become an additional chip
    const TGenommen auslesung = Abgeben(von);
    von = NeueReserve(auslesung.Satz);
    Merke(mkStempel, Etappe, von, auslesung.Karte);
  } else if (gemischt && gemischt->Laeufer != an) {
    Trennen(von);
    gemischt.reset();
  }
  const QList<TStempelRec> bisher = Gespeichert(an).KartenStempel();
  const auto eigener = Geprueft(an, an), zweiter = Geprueft(von, an);
  TChipSatz &satz = *eigener;
  const TChipSatz &zusatz = *zweiter;
  const TChipSatz vorher(satz);
  if (!gemischt)
    gemischt = TGemischterChip{an, Teiln(an).Int(Feld::ChipNrBck[Etappe]), {}};
  const bool takesStart = TakeMissing(satz.StartStempel, zusatz.StartStempel);
  const bool takesZiel = TakeMissing(satz.ZielStempel, zusatz.ZielStempel);
  if (takesZiel && satz.HatZiel())
    BehalteZiel(Teiln(an), Etappe);

  TTable club = WKDaten->CreateWKTable("Club");
  OpenDBTable(club);
  TZRWKDaten::DoMergeChips(true, satz, zusatz, Etappe, TeilnDB, Auswertung.Tabellen.ChipDB, club);
  const TChipSatz gemischterSatz = Gespeichert(an);
  ErgaenzeGelesene(gemischterSatz, bisher, Etappe);
  Speichern(gemischterSatz, an); // for his times

  QStringList genommen;
  const auto note = [&](int code, const QString &text) {
    gemischt->Codes += code;
    genommen += text;
  };
  if (takesStart)
    note(TGemischterChip::StartCode, MLTranslate("Start"));
  for (const TTeilnStempel &stempel : zusatz.Stempel)
    if (stempel.CodeZeit < KeineZeit && HatStempel(satz, stempel) && !HatStempel(vorher, stempel))
      note(stempel.CodeNr, QString::number(stempel.CodeNr));
  if (takesZiel)
    note(TGemischterChip::ZielCode, MLTranslate("Ziel"));
  gemischt->Merke(Etappe, von);
  genommen.removeDuplicates();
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
  teiln.Set("Maennlich", anmeldung.Maennlich);
  teiln.Set("IstStartgeld", CalcStartgeld({}, teiln, Auswertung.Tabellen.KatDB));
  teiln.Post();
  Speichern(Gespeichert(reserve), reserve); // the class tells whether his start punch counts
}
