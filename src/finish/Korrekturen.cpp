#include "finish/Korrekturen.h"

#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "eventdb/tables/Felder.h"
#include "platform/tables/Folder.h"
#include "scoring/Korrektur.h"
#include "scoring/ScoreAuswertung.h"
#include "scoring/ZeitAuswertung.h"

#include <QScopeGuard>

namespace {

// A punch for a control that is counted. Any real time would move with the card's clock and the zero time.
TTeilnStempel Gewertet(int codeNr, const TChipSatz &satz, int pNr = 0)
{
  if (satz.Stempel.size() >= MaxGespeicherteStempel)
    throw EDatabaseError(MLTranslate("Der Chip hat keinen Platz fuer einen weiteren Stempel."));
  const auto codes = satz.GueltigeCodes(codeNr);
  const auto gilt = [&](int code) { // its own may count for another one
    return codes.contains(code) &&
           satz.TeileCodesZu(satz.Sollposten + satz.ScoreSollposten, {{0, code}}).value(code, codeNr) == codeNr;
  };
  const auto reserve = std::ranges::find_if(codes, gilt);
  return {pNr, gilt(codeNr) || reserve == codes.end() ? codeNr : *reserve, KeineZeit};
}

bool IsInFront(const TTeilnStempel &stempel, int pNr)
{
  return stempel.PNr > 0 && stempel.PNr < qMin(pNr, FreiePNr);
}

// Where a punch belongs that has this place on the course: behind those in front of it. What an emit card has punched
// at its reading stays the last.
auto StelleFuer(int pNr, const TChipSatz &satz)
{
  auto stelle = satz.Stempel.end();
  while (stelle != satz.Stempel.begin() && !IsInFront(*std::prev(stelle), pNr))
    --stelle;
  return std::find_if(stelle, satz.Stempel.end(), [&](const TTeilnStempel &stempel) {
    return stempel.PNr > pNr || (satz.IsEmit() && stempel.CodeNr == EmitLastCode);
  });
}

} // namespace

bool PostenWerten(int codeNr, const TTable &teiln, TScoreAuswertung &auswertung)
{
  const TThrowDBErrors throwing;
  TEtappenTabellen &tabellen = auswertung.Tabellen;
  TScoreChipSatz satz(auswertung.Satz, teiln.Int("IdNr"));
  if (!LeseChip(satz, teiln, tabellen) || satz.Stempel.isEmpty() || !satz.Sollposten.contains(codeNr))
    return false;
  const TTeilnStempel stempel = Gewertet(codeNr, satz);
  if (satz.GetCodeNrIndex(stempel.CodeNr) >= 0)
    return false;
  satz.Stempel += stempel;
  satz.WriteToDBOrThrow(tabellen.ChipDB, false);
  return true;
}

bool PostenAufBahnWerten(int codeNr, TTable &teiln, TZeitAuswertung &auswertung)
{
  const TThrowDBErrors throwing;
  TEtappenTabellen &tabellen = auswertung.Tabellen;
  TChipSatz satz(auswertung.Satz, teiln.Int("IdNr"));
  if (!LeseChip(satz, teiln, tabellen) || satz.Stempel.isEmpty() || satz.CheckCode())
    return false;
  const qsizetype bisher = satz.Stempel.size();
  for (int pNr = 1; pNr <= satz.Sollposten.size(); ++pNr)
    if (satz.Sollposten[pNr - 1] == codeNr && !satz.HasPNr(pNr))
      satz.Stempel.insert(StelleFuer(pNr, satz), Gewertet(codeNr, satz, pNr));
  if (!satz.CheckCode() && !satz.IsTeamCC() && satz.ScoreSollposten.contains(codeNr) && !satz.IsGestempelt(codeNr))
    satz.Stempel.insert(StelleFuer(INT_MAX, satz), Gewertet(codeNr, satz));
  if (satz.Stempel.size() == bisher)
    return false;
  satz.CheckCode();
  satz.WriteToDBOrThrow(tabellen.ChipDB, false, [&] {
    const int ncKen = teiln.Int(Feld::NCKen[tabellen.Etappe]);
    if (!satz.IsTeamCC() && (ncKen == ncOK || ncKen == ncFehlstempel || ncKen == ncAufgegeben))
      SetWertung(teiln, tabellen.Etappe, satz.StatusNachCheck());
  });
  return true;
}

void StoreZielUndWertung(int idNr, int etappe, std::optional<int> ziel, int ncKen,
                         const std::function<void(TTable &teiln)> &alsoStore)
{
  const TThrowDBErrors throwing;
  TTable teiln = WKDaten->CreateWKTable("Teiln");
  TBatch batch(teiln.Folder());
  OpenDBTable(teiln);
  if (!teiln.Locate("IdNr", idNr))
    throw EDatabaseError(MLTranslate("Startnummer unbekannt"));
  TEtappenTabellen tabellen(etappe);
  teiln.Edit();
  if (ziel)
    teiln.Set(Feld::Ziel[etappe], *ziel);
  teiln.Set(Feld::NCKen[etappe], ncKen);
  WriteKorrektur(teiln, tabellen);
  if (alsoStore)
    alsoStore(teiln);
  teiln.Post();
  batch.Commit();
}
