/*
 * Lists runners whose check punch lies outside the tolerated span before their start time, and
 * counts them. DoBeforeLoad reads the punches of the stations and makes sure that both limits have
 * a value. LoadRecord compares them for each runner, and DoAfterLoad writes the count.
 */
#include "finish/lists/RptZielChipsPruefStempelForm.h"

static constexpr int StdMinDiff = 0, StdMaxDiff = 2 * ZeitMinute;

void TRptZielChipsPruefStempelForm::InitReport()
{
  TZielChipsForm::InitReport();
  UseListen({{5070003, "Pruefstempel ueberpruefen"}});
  UseAuswahl(ChipAuswahl());
  gb_Settings->SetCaption(MLText("Pruefstempel"));
}

void TRptZielChipsPruefStempelForm::BuildSettings(TBuild &panel)
{
  TBuild toleranz = panel.Panel("gb_Toleranz", "Toleranz");
  toleranz
      .Add<TVNLabel>("lbl_Toleranz", "Geben Sie an, wie lange der Pruefstempel vor der Startzeit liegen darf (MMM:SS).")
      ->setWordWrap(true);
  toleranz.Add(VN(fld_MinDiff), "Mindestens")->SetWKZeitFormat(MMMSS);
  toleranz.Add(VN(fld_MaxDiff), "Hoechstens")->SetWKZeitFormat(MMMSS);
  Optionen.Add(fld_MinDiff, "Tolerance", "Min", StdMinDiff);
  Optionen.Add(fld_MaxDiff, "Tolerance", "Max", StdMaxDiff);
}

void TRptZielChipsPruefStempelForm::DoBeforeLoad()
{
  TZielChipsForm::DoBeforeLoad();
  FStempel = TStationsStempel(FormEtappe);
  Anz = 0;
  // An emptied field falls back to its default, so the heading and the comparison use the same
  // limits.
  if (fld_MinDiff->IsNull())
    fld_MinDiff->SetWert(StdMinDiff);
  if (fld_MaxDiff->IsNull())
    fld_MaxDiff->SetWert(StdMaxDiff);
  WriteLeer();
  ReportWriter.WriteLog(Fett + MLTranslate("Minimale Differenz") + ": " + fld_MinDiff->text());
  ReportWriter.WriteLog(Fett + MLTranslate("Maximale Differenz") + ": " + fld_MaxDiff->text());
  WriteLeer();
}

void TRptZielChipsPruefStempelForm::LoadRecord(int idNr)
{
  if (!LocateGelesen(idNr) || ZeitOf(Feld::Start) == KeineZeit)
    return;
  TZeile zeile = TeilnZeile();
  // Without a check punch on the card the runner is left out below, even if a station has one.
  const int aufChip = ChipTeilnRpt().CHeckStempel.CodeZeit;
  const int inStation = ChipTeilnRpt().adjustCheckPunch( // whose date may be wrong
      FStempel.Stationen.value(TeilnDB.Int(Feld::ChipNr[FormEtappe])).ErsterCheck);
  // The station's time takes precedence over the card's. With the default limits of 0 and 2
  // minutes and a start at 10:00:00, a check at 9:57:30 is listed, as is one at 10:00:10, where
  // the difference is negative. Exactly 2 minutes still passes.
  const int check = inStation != KeineZeit ? inStation : aufChip, vorStart = ZeitOf(Feld::Start) - check;
  if (aufChip == KeineZeit || (vorStart >= fld_MinDiff->Wert() && vorStart <= fld_MaxDiff->Wert()))
    return;
  // The # marks a time that came from the station.
  zeile.Set(fidCheckStempel, UhrzeitText(check) + (inStation != KeineZeit ? "#" : "")).Write(idNr);
  ++Anz;
}

void TRptZielChipsPruefStempelForm::DoAfterLoad()
{
  WriteAbsatz(MLTranslate("+++ Anzahl Chips:") + ' ' + QString::number(Anz));
}
