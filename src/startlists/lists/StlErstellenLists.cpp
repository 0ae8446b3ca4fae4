#include "startlists/lists/StlErstellenLists.h"

#include "eventdb/event/OLLookups.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"

static const TFormRegistration<TZRRptStlErstellenKatPruefenForm> KatAuslosung;
static const TFormRegistration<TZRRptStlErstellenBahnPruefenForm> BahnAuslosung;

namespace {
// Those who start one after the other, and have a start.
TStarterListe NachStart(const TStartfeld &feld, const TPlanGruppe &gruppe)
{
  TStarterListe starter = feld.Starter.value(gruppe.Nr);
  starter.removeIf([](const TStarter &each) { return !each.HatStart(); });
  std::ranges::stable_sort(starter, {}, &TStarter::Start);
  return starter;
}

bool HatIntervall(const TPlanGruppe &gruppe)
{
  return gruppe.StartZ1 < KeineZeit && gruppe.StartInt < KeineZeit && !gruppe.IstMassenstart();
}

TStarterListe Alle(const TStartfeld &feld)
{
  TStarterListe alle;
  for (const TStarterListe &liste : feld.Starter)
    alle += liste;
  std::ranges::sort(alle, {}, [](const TStarter &each) { return std::pair(each.StartNr, each.IdNr); });
  return alle;
}
} // namespace

void TZRRptStlErstellenKatPruefenForm::InitReport()
{
  UsePlan(IstBahn() ? TListe{4080001, "Startlisten-Auslosung pruefen - Bahnen"}
                    : TListe{4070001, "Startlisten-Auslosung pruefen"});
  HelpContext = IstBahn() ? 4080 : 4070;
  UseTable(TeilnDB, "Teiln");
  UseTable(RefTeilnDB, "Teiln");
  UseTable(TeamDB, "Team");
  UseTable(ClubDB, "Club");
}

void TZRRptStlErstellenKatPruefenForm::LoadReport()
{
  const TStartfeld feld(Art(), FormEtappe);
  const bool hatNummern = std::ranges::any_of(Alle(feld), [](const TStarter &each) { return each.StartNr > 0; });
  MLText nichts = "+++ keine Fehler";
  const auto pruefe = [&](const MLText &titel, int aznr, const std::function<void()> &suche) {
    Abschnitt(titel, nichts, [&] {
      Spalten(aznr).Write();
      WriteLeer();
      suche();
    });
  };
  WriteLeer();
  WriteTyp();
  WriteLeer();
  pruefe("Teilnehmer ohne Startnummer oder Startzeit", StarterZeile, [&] { PruefeVollstaendig(feld); });
  pruefe("Ueberschneidung von Startzeiten", PruefZeile, [&] { PruefeUeberschneidung(feld); });
  pruefe("Startzeiten, die nicht in die Startlisten-Organisation passen", PruefZeile, [&] { PruefePlan(feld); });
  if (!hatNummern)
    nichts = "+++ noch keine Startnummern";
  pruefe("Doppelte oder fehlende Startnummern", StarterZeile, [&] { PruefeNummern(feld); });
  const MLText modus = !WKDaten->StlStartNrKat ? "nach Vereinen" : IstBahn() ? "nach Bahnen" : "nach Kategorien";
  Kopf().Set(fidText, MLTranslate("Modus der Startnummern-Vergabe:") + "  " + MLTranslate(modus)).Write();
  WriteLeer();
  if (WKDaten->StlStartNrKat && !WKDaten->IsMTWK())
    pruefe(IstBahn() ? MLText("Bahnen mit fehlerhaften Startnummern")
                     : MLText("Kategorien mit fehlerhaften Startnummern"),
           GruppeZeile, [&] { PruefeFolge(feld, &TStarter::StartNr, true); });
  nichts = "+++ keine Fehler";
  pruefe(IstBahn() ? MLText("Bahnen mit fehlerhaften X-Startnummern")
                   : MLText("Kategorien mit fehlerhaften X-Startnummern"),
         GruppeZeile, [&] { PruefeFolge(feld, &TStarter::XStartNr, false); });
  pruefe("Hintereinander startende Teilnehmer des gleichen Vereins", PruefZeile, [&] { PruefeVereine(feld); });
}

// --- lines

TZeile TZRRptStlErstellenKatPruefenForm::Spalten(int aznr)
{
  TZeile zeile = Zeile(aznr);
  zeile.Set(IstBahn() ? fidBahn : fidKatLang, MLTranslate(IstBahn() ? MLText("Bahn") : MLText("Kategorie")));
  if (aznr == GruppeZeile)
    return zeile;
  if (IstBahn())
    zeile.Set(fidKatKurz, MLTranslate(aznr == StarterZeile ? MLText("Kat") : MLText("Kategorie")));
  if (aznr == PruefZeile)
    zeile.Set(fidStartbox, MLTranslate("Box"));
  return zeile.Set(fidVerein, MLTranslate("Verein"))
      .Set(fidMannschaft, MLTranslate("Mannschaft"))
      .Set(fidStartNr, MLTranslate("Stnr"))
      .Set(fidStartzeit, MLTranslate("Start"))
      .Set(fidName, MLTranslate("Name"));
}

TZeile TZRRptStlErstellenKatPruefenForm::Starter(int aznr, int idNr, int schluessel)
{
  TZeile zeile = Zeile(aznr);
  if (!TeilnDB.Locate("IdNr", idNr))
    return zeile;
  if (IstBahn()) {
    const QVariant bahnNr = GetTeilnBahnNr(TeilnDB, KatDB, FormEtappe);
    const bool hatBahn = !bahnNr.isNull() && BahnenDB.Locate("BahnNr;TbNr", QVariantList{bahnNr, 1});
    zeile.Set(fidBahn, hatBahn ? BahnenDB.Str("Bez") : "???")
        .Set(fidKatKurz, GetKatKurzStr(TeilnDB.Value("KatNr"), KatDB));
  } else {
    zeile.Set(fidKatLang, GetKatLangStr(TeilnDB.Value("KatNr"), KatDB));
  }
  if (schluessel > 0)
    zeile.Set(fidStartbox, schluessel);
  return zeile.Set(fidVerein, GetClubStr(TeilnDB.Value("ClubNr"), ClubDB, true))
      .Set(fidMannschaft, GetTeilnTeamName(TeilnDB, TeamDB))
      .Set(fidStartNr, TeilnDB.Str("StartNr"))
      .Set(fidStartzeit, UhrzeitText(ZeitFeld(TeilnDB, Feld::Start[FormEtappe])))
      .Set(fidName, GetTeamNamesStr(TeilnDB, RefTeilnDB, fld_NameLayout->NameLayout()));
}

void TZRRptStlErstellenKatPruefenForm::WriteStarter(int idNr, int schluessel)
{
  ++FGefunden;
  Starter(PruefZeile, idNr, schluessel).Write(idNr);
}

void TZRRptStlErstellenKatPruefenForm::WriteGruppe(const TPlanGruppe &gruppe)
{
  ++FGefunden;
  Zeile(GruppeZeile)
      .Set(IstBahn() ? fidBahn : fidKatLang, IstBahn() ? gruppe.Name : GetKatLangStr(gruppe.Nr, KatDB))
      .Write();
}

// --- sections

void TZRRptStlErstellenKatPruefenForm::PruefeVollstaendig(const TStartfeld &feld)
{
  constexpr int Gezeigt = 10;
  for (const TStarter &each : Alle(feld))
    if (((each.Gemeldet && !each.HatStart()) || each.StartNr == 0) && ++FGefunden <= Gezeigt)
      Starter(StarterZeile, each.IdNr).Write(each.IdNr);
  if (FGefunden > Gezeigt)
    ReportWriter.WriteLog("     .....>>.....>>.....>>..... + " + QString::number(FGefunden - Gezeigt));
}

void TZRRptStlErstellenKatPruefenForm::PruefeUeberschneidung(const TStartfeld &feld)
{
  QList<TPruefSatz> saetze;
  for (const TPlanGruppe &gruppe : feld.Plan.Gruppen)
    if (HatIntervall(gruppe))
      for (const TStarter &each : feld.Starter.value(gruppe.Nr))
        if (each.Gemeldet && each.HatStart())
          saetze += {gruppe.Box, each.Start, each.IdNr};
  for (const TPruefSatz &satz : Doppelte(saetze))
    WriteStarter(satz.IdNr, satz.Schluessel);
}

void TZRRptStlErstellenKatPruefenForm::PruefePlan(const TStartfeld &feld)
{
  for (const TPlanGruppe &gruppe : feld.Plan.Gruppen)
    if (const TStartraster raster = feld.Raster(gruppe); raster.HatStart())
      for (const TStarter &each : NachStart(feld, gruppe))
        if (!raster.Passt(each.Start))
          WriteStarter(each.IdNr, gruppe.Box);
}

void TZRRptStlErstellenKatPruefenForm::PruefeNummern(const TStartfeld &feld)
{
  const TStarterListe alle = Alle(feld);
  int gezeigt = -1;
  for (int i = 1; i < alle.size(); ++i) {
    const TStarter &vorher = alle[i - 1], &each = alle[i];
    if (vorher.StartNr <= 0 || each.StartNr <= 0)
      continue;
    if (each.StartNr == vorher.StartNr) {
      if (gezeigt != vorher.IdNr)
        Starter(StarterZeile, vorher.IdNr).Write();
      Starter(StarterZeile, each.IdNr).Write();
      gezeigt = each.IdNr;
      ++FGefunden;
    } else if (each.StartNr > vorher.StartNr + 1) {
      Zeile(StarterZeile)
          .Set(fidName,
               QString("%1 - %2: ").arg(vorher.StartNr + 1).arg(each.StartNr - 1) + MLTranslate("Startnummern fehlen"))
          .Write();
      ++FGefunden;
    }
  }
}

void TZRRptStlErstellenKatPruefenForm::PruefeFolge(const TStartfeld &feld, int TStarter::*nummer, bool alleOderKeiner)
{
  for (const TPlanGruppe &gruppe : feld.Plan.Gruppen) {
    if (!HatIntervall(gruppe))
      continue;
    QList<TPruefSatz> saetze;
    const TStarterListe starter = NachStart(feld, gruppe);
    for (const TStarter &each : starter)
      if (each.*nummer > 0)
        saetze += {each.*nummer, each.Start, each.IdNr};
    const bool fehlenEinige = alleOderKeiner && !saetze.isEmpty() && saetze.size() < starter.size();
    if (fehlenEinige || !IstGeordnet(saetze))
      WriteGruppe(gruppe);
  }
}

void TZRRptStlErstellenKatPruefenForm::PruefeVereine(const TStartfeld &feld)
{
  for (const TPlanGruppe &gruppe : feld.Plan.Gruppen) {
    if (!HatIntervall(gruppe))
      continue;
    const TStarterListe starter = NachStart(feld, gruppe);
    for (int i = 1; i < starter.size(); ++i) {
      if (starter[i].ClubNr <= 0 || starter[i].ClubNr != starter[i - 1].ClubNr)
        continue;
      ReportWriter.WriteCondFF(2);
      WriteStarter(starter[i - 1].IdNr, 0);
      WriteStarter(starter[i].IdNr, 0);
      WriteLeer();
    }
  }
}
