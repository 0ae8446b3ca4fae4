#include "finish/lists/TolvaRptZielPreiseForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/event/Zeitlimit.h"

#include <algorithm>
#include <limits>

namespace {
const TFormRegistration<TTolvaRptZielPreiseForm> Registration;
constexpr int OhneChance = std::numeric_limits<int>::min() / 2; // fewer points than any winner has

TErgebnis Unterwegs(int idNr, int erreichbar)
{
  return {{idNr, KeineZeit, ncOK, erreichbar}};
}
} // namespace

void TTolvaRptZielPreiseForm::InitReport()
{
  TZRRptZielPreiseForm::InitReport();
  UseTable(PosbesDB, Tabelle::PosBes);
}

void TTolvaRptZielPreiseForm::BuildSettings(TBuild &panel)
{
  TZRRptZielPreiseForm::BuildSettings(panel);
  gb_Beginner->hide();
  fld_ShowGesamtzeit->hide();
}

void TTolvaRptZielPreiseForm::OpenDatabase()
{
  TZRRptZielPreiseForm::OpenDatabase();
  FAuswertung = std::make_unique<TScoreAuswertung>(FormEtappe, ZeitFormat());
}

void TTolvaRptZielPreiseForm::CloseDatabase()
{
  FAuswertung.reset();
  TZRRptZielPreiseForm::CloseDatabase();
}

// --- the ranking

void TTolvaRptZielPreiseForm::DoBeforeLoad()
{
  TZRRptZielPreiseForm::DoBeforeLoad();
  FFehlende = FindVerbleib(FormEtappe, TStationsStempel(FormEtappe)).Teiln;
  FFehlende.removeIf([](const auto &teiln) { return teiln.value().Art != vbFehlt; });
}

int TTolvaRptZielPreiseForm::ScoreMax()
{
  const QVariant bahnNr = KatDB.Value(Feld::BahnNr[FormEtappe]);
  return bahnNr.isNull() ? 0 : GetBahnScoreMax(bahnNr.toInt(), BahnenDB, PosbesDB);
}

// Those of the entry, or of its team, who are missing.
QList<TTeilnVerbleib> TTolvaRptZielPreiseForm::TakeFehlende()
{
  QList<TTeilnVerbleib> fehlende;
  const auto take = [&](const TTable &teiln) {
    if (FFehlende.contains(teiln.Int("IdNr")))
      fehlende += FFehlende.take(teiln.Int("IdNr"));
  };
  take(TeilnDB);
  ForMitglieder([&] { take(RefTeilnDB); });
  return fehlende;
}

// A team has a time as soon as its first member is in, but its score only with the last card.
void TTolvaRptZielPreiseForm::AddBewerber(TKlasse &klasse)
{
  const TTeilnWertung wertung = Werten(*FAuswertung, TeilnDB, false);
  const TErgZeiten &zeiten = wertung.Zeiten;
  const int idNr = TeilnDB.Int("IdNr");
  const QList<TTeilnVerbleib> fehlende = TakeFehlende();
  const bool hatGestartet =
      HatGestartet(zeiten) || zeiten.Ziel != KeineZeit || std::ranges::any_of(fehlende, &TTeilnVerbleib::HatGestempelt);
  const bool isDraussen = hatGestartet && !fehlende.isEmpty();
  const bool isOK = zeiten.ErgZeit.ncKen == ncOK;
  const bool isFertig = !isDraussen && (!isOK || zeiten.ErgZeit.Wert != KeineZeit);
  klasse.Gemeldet += !IsVakant(TeilnDB) || isFertig || isDraussen; // nobody waits for a vacant place
  klasse.Fertig += isFertig;
  if (zeiten.AKKen || !isOK || IsVakant(TeilnDB)) {
    if (isDraussen)
      klasse.Bewerber.Unterwegs += Unterwegs(idNr, OhneChance);
  } else if (isFertig) {
    klasse.Bewerber.ImZiel += klasse.DoResult ? wertung.Ergebnis : TErgebnis{{idNr}};
  } else if (hatGestartet) {
    klasse.Bewerber.Unterwegs += Unterwegs(idNr, qMax(ScoreMax() + qMin(wertung.ScoreStrafe, 0), 0));
  }
}

// Also with those for whom no entry of the ranking stands: they, or their leader, are not entered for the stage.
TPreisListe TTolvaRptZielPreiseForm::Verteilen(const TKlasse &klasse) const
{
  TBewerber bewerber = klasse.Bewerber;
  for (auto teiln = FFehlende.begin(); teiln != FFehlende.end(); ++teiln)
    if (teiln->KatNr == klasse.KatNr)
      bewerber.Unterwegs += Unterwegs(teiln.key(), OhneChance);
  return PreiseNachPunkten(bewerber, klasse.Preise);
}

// --- lines

TFelder TTolvaRptZielPreiseForm::KopfFelder()
{
  TFelder bahn = BahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB);
  for (TFeldWert &feld : bahn)
    if (feld.FeldId == fidBahnPosten)
      feld.Text += "  " + QString::number(ScoreMax()) + ' ' + MLTranslate("Score_Punkte_Short");
  return TZRRptZielPreiseForm::KopfFelder() + bahn +
         TFelder{{fidZeitlimit, ZeitlimitText(KatDB, FormEtappe, ZeitFormat())}};
}

TFelder TTolvaRptZielPreiseForm::ErgebnisFelder(const TKlasse &klasse, const TPreisZeile &zeile)
{
  if (zeile.Platz == 0)
    return {};
  return ScoreFelder(Werten(*FAuswertung, TeilnDB, false), klasse.DoResult, ZeitFormat());
}
