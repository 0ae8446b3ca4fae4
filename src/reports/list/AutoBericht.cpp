/*
 * Repeats a report at intervals: a turn refreshes the list, runs the ticked outputs and sets the
 * time of the next. The start button and Restart switch the mode on through SetRunning, which lets
 * the outputs show their dialogs unless FNurExport is set, and call RunAutoReport at once. Later
 * turns come from Takt through RunUnattended, which turns those dialogs off first. RunAutoReport
 * is the frame of a turn and RunSteps its work, inside the form's RunBusy. FMessages collects what
 * went wrong for the status line.
 */
#include "reports/list/AutoBericht.h"

#include "foundation/messages/MessageDlg.h"
#include "foundation/text/LocaleFormats.h"

namespace {
constexpr char Section[] = "Automatic";
constexpr int DefaultInterval = 5 * ZeitMinute, ShortInterval = 1000;

struct TAktion {
  TAusgabeArt Art;
  const char *Name, *Key;
  MLText Caption, Hint;
};

// RunAktion takes a row by Aktionen[art], so the rows must stand in the order of the TAusgabeArt
// values.
const TAktion Aktionen[AusgabeArten] = {
    {agDrucker, "fld_AutoDrucken", "Print", "Drucken", "Automatischer Bericht: Drucken"},
    {agPdf, "fld_AutoPdf", "PDF", "PDF", "Automatischer Bericht: PDF-Datei"},
    {agLabel, "fld_AutoLabel", "Labels", "Etiketten", "Automatischer Bericht: Etiketten drucken"},
    {agLabelPdf, "fld_AutoLabelPdf", "PDFLabel", "Etiketten PDF", "Automatischer Bericht: Etiketten in PDF-Datei"},
    {agPublish, "fld_AutoPublish", "Publish", "Publizieren", "Automatischer Bericht: Publizieren"},
    {agExport, "fld_AutoExport", "Export", "Exportieren", "Automatischer Bericht: Export"},
};
} // namespace

TAutoBericht::TAutoBericht(TBaseReportForm &form)
    : Takt(form),
      Form(form)
{
  Takt.OnBottom = [this] { RunUnattended(); };
  Takt.OnDue = [this] {
    // While the preview rolls, a due turn is left to OnBottom, so the list is shown to its end
    // before it is rebuilt.
    if (!Takt.IsRolling())
      RunUnattended();
  };
  ClockTimer.setInterval(1000);
  Connect(&ClockTimer, &QTimer::timeout, &form, [this] { Form.stf_Geaendert->setText(LongTimeText()); });
}

TBuild TAutoBericht::Build(TBuild &panel)
{
  TBuild group = panel.Panel("gb_Automatik", "Automatischer Bericht");
  group.Add<TVNLabel>("lbl_AutoIntervall", "Aktualisierungs-Intervall");
  TBuild row = group.Row();
  row.Add(VN(fld_AutoIntervall), "", "Format: SS:MM:SS")->setFixedWidth(70);
  row.Add(VN(btn_AutoStart), "Start_Action", "Automatische Aktualisierung starten", [this] { btn_AutoStartClick(); });
  row.Add(VN(btn_AutoStop), "Anhalten", "Automatische Aktualisierung anhalten", [this] { SetRunning(false); })->hide();
  Form.Optionen.AddNumber(
      Section, "Interval", DefaultInterval,
      [this](int wert) { fld_AutoIntervall->SetWert(wert > 0 ? wert : DefaultInterval); },
      [this] { return fld_AutoIntervall->Wert(); });

  TBuild aktionen = group.Panel("gb_AutoAktionen", "Automatische Aktionen");
  for (const TAktion &aktion : Aktionen) {
    // The lambda may hold a reference to the row, since the table lives as long as the program.
    auto *box =
        aktionen.Add<TVNCheckbox>(aktion.Name, aktion.Caption, "", [this, &aktion] { AktionChange(aktion.Art); });
    // IsTicked passes over a hidden box, so a stored tick for an output without a menu item on
    // show has no effect.
    if (Form.MenuItemOf(aktion.Art)->isHidden())
      box->hide();
    Form.Optionen.Add(box, Section, aktion.Key, aktion.Art == agDrucker);
    FAktionen[aktion.Art] = box;
  }
  Form.Optionen.Add(aktionen.Add(VN(fld_AutoScroll), "Automatisch rollen"), Section, "Scroll", false);

  for (const char *layouts : {"fld_LayoutNamen", "fld_LabelLayoutNamen"}) // each layout has a printer of its own
    Connect(Form.findChild<TVNCombobox *>(layouts), &TVNCombobox::Changed, &Form, [this] { Restart(); });

  Form.findChild<QWidget *>("gb_AutoAktionen")->setVisible(!FNurExport);
  Form.ReportStatusLine->show();
  Form.stf_Hint->SetEllipsis(ekEnd);
  return group;
}

// --- start and stop

void TAutoBericht::btn_AutoStartClick()
{
  Form.ClearFehler();
  btn_AutoStart->setFocus();
  Form.CheckEditFelder();
  if (fld_AutoIntervall->IsNull())
    FehlerDlgAbort(&Form, "Bitte geben Sie ein Intervall fuer die Automatik ein!");
  // The value is in hundredths of a second: 900 is 9 seconds and needs a confirmation, 1000 does
  // not.
  if (fld_AutoIntervall->Wert() < ShortInterval &&
      !FrageNeinDlg(&Form, "Automatischer Bericht",
                    "Das Intervall ist kuerzer als 10 Sekunden.\\\\nBitte bestaetigen!"))
    return;
  // An exception from OnTurn leaves the mode switched off, as SetRunning has not run yet.
  OnTurn(true);
  SetRunning(true);
  RunAutoReport();
}

void TAutoBericht::Restart()
{
  if (!Form.IsAutoReport)
    return;
  SetRunning(true);
  RunAutoReport();
}

void TAutoBericht::SetRunning(bool running)
{
  Form.IsAutoReport = running;
  for (TAusgabe &ausgabe : Form.Ausgabe)
    ausgabe.ShowDialog = !FNurExport;
  btn_AutoStart->setVisible(!running);
  btn_AutoStop->setVisible(running);
  fld_AutoIntervall->setEnabled(!running);
  Form.stf_Hint->clear();
  Form.stf_Geaendert->clear();
  Takt.Stop();
  if (running)
    ClockTimer.start();
  else
    ClockTimer.stop();
}

// Its dialog comes now, and not at the next turn, when the user has gone.
void TAutoBericht::AktionChange(TAusgabeArt art)
{
  if (!Form.IsAutoReport || Form.IsBusy() || !IsTicked(art) || !Form.Ausgabe[art].ShowDialog)
    return;
  Form.RunBusy([&] { RunAktion(art); });
  ShowStatus();
}

// --- a turn

void TAutoBericht::RunUnattended()
{
  for (const TAktion &aktion : Aktionen)
    if (IsTicked(aktion.Art))
      Form.Ausgabe[aktion.Art].ShowDialog = false;
  RunAutoReport();
}

void TAutoBericht::RunAutoReport()
{
  if (!Form.IsAutoReport || Form.IsBusy())
    return;
  // Neither timer may fire into the running turn. StartInterval sets the clock again once the
  // steps are over, so the interval counts from the end of a turn.
  Takt.Stop();
  FMessages.clear();
  Form.RunBusy([this] { RunSteps(); });
  if (StopsAfterFailure && !FMessages.isEmpty()) {
    // SetRunning clears the status line, so the messages are written after it.
    SetRunning(false);
    Form.stf_Hint->setText(FMessages.join("  |  "));
    return;
  }
  ErgAutoZeit = QTime::currentTime().addSecs(fld_AutoIntervall->Wert() / 100);
  Takt.StartInterval(fld_AutoIntervall->Wert());
  if (fld_AutoScroll->isChecked())
    Takt.StartRolling();
  ShowStatus();
}

void TAutoBericht::RunSteps()
{
  OnTurn(false);
  Form.WriteHint("Automatischer Bericht: Aktualisieren");
  const bool isBuilt = FNurExport || Form.DoRefresh(); // an export builds the list itself
  NoteMessage("Aktualisieren", isBuilt);
  if (!isBuilt) // half a list must not replace a whole one
    return;
  bool isDelivered = true;
  // Each ticked output gets its run, even after another has failed. Only a failure of agDrucker or
  // agLabel holds back OnDelivered; a failure of the others is just noted.
  for (const TAktion &aktion : Aktionen)
    if (IsTicked(aktion.Art) && !RunAktion(aktion.Art) && (aktion.Art == agDrucker || aktion.Art == agLabel))
      isDelivered = false;
  if (!isDelivered)
    return;
  Form.RunBusy(OnDelivered, true);
  NoteMessage("Automatischer Bericht", true);
}

bool TAutoBericht::RunAktion(TAusgabeArt art)
{
  const bool isAsked = Form.Ausgabe[art].ShowDialog;
  Form.WriteHint(Aktionen[art].Hint);
  // Text left from an earlier step would otherwise be noted for this one.
  Form.LastMessage.clear();
  const bool isDone = Form.RunOutput(art);
  NoteMessage(Aktionen[art].Caption, isDone);
  // An output that fails while its dialog was on is unticked and stays out of later turns; without
  // the dialog it keeps its tick and is tried again.
  if (!isDone && isAsked)
    FAktionen[art]->setChecked(false);
  return isDone;
}

bool TAutoBericht::IsTicked(TAusgabeArt art) const
{
  // isHidden asks about the box itself; isVisible would also be false while a parent panel is
  // closed, and no output would run.
  return FNurExport ? art == agExport : FAktionen[art]->isChecked() && !FAktionen[art]->isHidden();
}

void TAutoBericht::NoteMessage(const MLText &step, bool isDone)
{
  if (!isDone || !Form.LastMessage.isEmpty())
    FMessages +=
        MLTranslate(step) + ": " + (Form.LastMessage.isEmpty() ? MLTranslate("Abgebrochen") : Form.LastMessage);
}

void TAutoBericht::ShowStatus()
{
  const QString next = MLTranslate("Naechste automatische Aktualisierung") + ": " + LongTimeText(ErgAutoZeit);
  Form.stf_Hint->setText((QStringList(next) + FMessages).join("  |  "));
  Form.stf_Hint->setToolTip(FMessages.join('\n'));
}
