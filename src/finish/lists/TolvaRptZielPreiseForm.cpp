#include "finish/lists/TolvaRptZielPreiseForm.h"

#include "entries/Meldungen.h"
#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TTolvaRptZielPreiseForm> Registration;

void TTolvaRptZielPreiseForm::InitReport()
{
  TZRRptZielPreiseForm::InitReport();
  UseTable(PosbesDB, Tabelle::PosBes);
  UseTable(ChipDB, Tabelle::Chip);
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

int TTolvaRptZielPreiseForm::ScoreMax()
{
  const QVariant bahnNr = KatDB.Value(Feld::BahnNr[FormEtappe]);
  return bahnNr.isNull() ? 0 : GetBahnScoreMax(bahnNr.toInt(), BahnenDB, PosbesDB);
}

// A team has a time as soon as its first member is in, but its score only with the last card.
bool TTolvaRptZielPreiseForm::FehltMitglied()
{
  bool fehlt = false;
  ForMitglieder([&] {
    const TTable &mitglied = RefTeilnDB;
    fehlt |= mitglied.Bool(Feld::MldKen[FormEtappe]) && mitglied.Int(Feld::ChipNr[FormEtappe]) > 0 &&
             mitglied.Int(Feld::NCKen[FormEtappe]) == ncOK && ZeitFeld(mitglied, Feld::Ziel[FormEtappe]) == KeineZeit &&
             !IsChipDa(mitglied.Int("IdNr"), ChipDB);
  });
  return fehlt;
}

void TTolvaRptZielPreiseForm::AddBewerber(TKlasse &klasse)
{
  const TTeilnWertung wertung = Werten(*FAuswertung, TeilnDB, false);
  const TErgZeiten &zeiten = wertung.Zeiten;
  const int idNr = TeilnDB.Int("IdNr");
  const bool isOK = zeiten.ErgZeit.ncKen == ncOK;
  const bool isFertig = !isOK || (zeiten.ErgZeit.Wert != KeineZeit && !FehltMitglied());
  ++klasse.Gemeldet;
  klasse.Fertig += isFertig;
  if (zeiten.AKKen || !isOK || IsVakant(TeilnDB))
    return;
  if (isFertig)
    klasse.Bewerber.ImZiel += klasse.DoResult ? wertung.Ergebnis : TErgebnis{{idNr}};
  else if (HatGestartet(zeiten))
    klasse.Bewerber.Unterwegs += TErgebnis{{idNr, KeineZeit, ncOK, qMax(ScoreMax() + qMin(wertung.ScoreStrafe, 0), 0)}};
}

TPreisListe TTolvaRptZielPreiseForm::Verteilen(const TKlasse &klasse) const
{
  return PreiseNachPunkten(klasse.Bewerber, klasse.Preise);
}

// --- lines

TFelder TTolvaRptZielPreiseForm::KopfFelder()
{
  TFelder bahn = BahnFelder(KatDB.Value(Feld::BahnNr[FormEtappe]), BahnenDB);
  for (TFeldWert &feld : bahn)
    if (feld.FeldId == fidBahnPosten)
      feld.Text += "  " + QString::number(ScoreMax()) + ' ' + MLTranslate("Score_Punkte_Short");
  return TZRRptZielPreiseForm::KopfFelder() + bahn +
         TFelder{{fidZeitlimit, ZeitText(ZeitFeld(KatDB, Feld::ZeitLimit[FormEtappe]))}};
}

TFelder TTolvaRptZielPreiseForm::ErgebnisFelder(const TKlasse &klasse, const TPreisZeile &zeile)
{
  if (zeile.Platz == 0)
    return {};
  return ScoreFelder(Werten(*FAuswertung, TeilnDB, false), klasse.DoResult, ZeitFormat());
}
