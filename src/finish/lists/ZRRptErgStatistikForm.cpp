#include "finish/lists/ZRRptErgStatistikForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "finish/Statistik.h"

static const TFormRegistration<TZRRptErgStatistikForm, TZRRptErgStatistikMTForm> Registration;

namespace {
struct TStatistikZeile {
  MLText Caption;
  std::function<int(const TStatistik &)> Anzahl;
  bool MitGesamt = false;
};

const TStatistikZeile Zeilen[] = {
    {"Gemeldet", &TStatistik::Gemeldet, true},
    {"Nicht erfasst", &TStatistik::NichtErfasst},
    {"Nicht angetreten", &TStatistik::NichtAngetreten},
    {"Am Start", &TStatistik::AmStart, true},
    {"Aufgegeben", &TStatistik::Aufgegeben},
    {"Im Ziel", &TStatistik::ImZiel, true},
    {"Fehlstempel_Anzahl", &TStatistik::Fehlstempel},
    {"Disqualifiziert", &TStatistik::Disqualifiziert},
    {"Zeitueberschreitung", &TStatistik::Zeitueberschreitung},
};
} // namespace

void TZRRptErgStatistikForm::InitReport()
{
  HelpContext = 5500;
  UseListen({{5500040, "Statistik"}});
  UseEtappe();
  UseTable(TeilnDB, "Teiln");
  UseTable(ChipDB, Tabelle::Chip);
  miFormate->hide();
}

void TZRRptErgStatistikForm::LoadReport()
{
  const TStatistik statistik = ZaehleEtappe(TeilnDB, FormEtappe, &ChipDB);
  WriteLeer(2);
  for (const TStatistikZeile &zeile : Zeilen) {
    Zeile(1).Set(fidText, MLTranslate(zeile.Caption)).Set(fidAnzahl, zeile.Anzahl(statistik)).Write();
    WriteLeer();
  }
}

// --- all stages

void TZRRptErgStatistikMTForm::InitReport()
{
  TZRRptErgStatistikForm::InitReport();
  IsSpecialFormat = true;
  EtappenSpalten = {{fidAnzahl, "E_Stage", true}};
}

void TZRRptErgStatistikMTForm::UpdateColumnHeaders()
{
  for (int etappe = 1; etappe <= MaxEtappen; ++etappe)
    if (ReportWriter.IsDefaultHeader(1, fidAnzahl, etappe))
      ReportWriter.UpdateRptColumnHeader(1, MLTranslate("E_Stage") + ' ' + QString::number(etappe), fidAnzahl, etappe);
}

void TZRRptErgStatistikMTForm::LoadReport()
{
  QList<TStatistik> etappen;
  for (int etappe = 1; etappe <= FormEtappe; ++etappe)
    etappen += ZaehleEtappe(TeilnDB, etappe);
  const TStatistik gesamt = ZaehleGesamt(TeilnDB, FormEtappe);
  WriteLeer(2);
  for (const TStatistikZeile &zeile : Zeilen) {
    TZeile line = Zeile(1).Set(fidText, MLTranslate(zeile.Caption));
    for (int i = 0; i < etappen.size(); ++i)
      line.Set(fidAnzahl, zeile.Anzahl(etappen[i]), i + 1);
    if (zeile.MitGesamt)
      line.Set(fidSumme, zeile.Anzahl(gesamt));
    line.Write();
    WriteLeer();
  }
  WriteLeer();
}
