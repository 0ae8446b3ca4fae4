/*
 * Runs a transfer of punches from read cards for one stage, by button or again and again by timer.
 * RunAbgleich is the single path for both: it takes over a newly typed start time, calls
 * UebernehmeChipStempel with Wahl, writes one report line and puts the limit for the next run into
 * the field. Wahl therefore carries the progress from run to run, while GezeigteZeit tells a value
 * set by the form from one typed by the user. IsAuto decides at the end of a run whether Takt is
 * started again.
 */
#include "speaker/windows/ZRSpPunchUpdateForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/windows/Feedback.h"
#include "speaker/Abgleich.h"

#include <QLayout>

static const TFormRegistration<TZRSpPunchUpdateForm> Registration;

TZRSpPunchUpdateForm::TZRSpPunchUpdateForm(QWidget *owner)
    : TBaseReportForm(owner)
{
  Takt.OnDue = [this] { RunAbgleich(); };
}

void TZRSpPunchUpdateForm::InitReport()
{
  HelpContext = 6060;
  UseListen({{6060001, "Online-Stempel Abgleich"}});
  UseLogWindow();
  IsWorkReport = true;
  miRefresh->hide();
  UseEtappe();
  // The zero time of the start field is set once below for FormEtappe, so the stage must not
  // change while the form is open.
  fld_Etappe->setEnabled(false);
  ReportStatusLine->show();

  TBuild row = TBuild(TopPanel).Row();
  row.Container()->layout()->setContentsMargins(6, 6, 6, 6);
  row.Add(VN(fld_UpdateChipsZeitVon), "Chips ab", "Bearbeitungszeit des 1. Chips (SS:MM:SS, leer=alle)");
  row.Add(VN(fld_UpdateChipsIntervall), "Update-Intervall", "Update-Intervall fuer Automatik (MMM:SS)");
  row.Add(VN(btn_StartUpdate), "Start_Action", "Abgleich starten", &TZRSpPunchUpdateForm::RunAbgleich);
  row.Add(VN(btn_StartAuto), "Automatisch", "Automatischen Abgleich starten",
          &TZRSpPunchUpdateForm::btn_StartAutoClick);
  row.Add(VN(btn_StopAuto), "Anhalten", "Automatischen Abgleich anhalten", &TZRSpPunchUpdateForm::btn_StopAutoClick);
  row.Stretch();
  TopPanel->show();
  fld_UpdateChipsZeitVon->SetWKZeitFormat(SSMMSS);
  fld_UpdateChipsZeitVon->SetWKNullzeit(WKDaten->GetAktNullzeit(FormEtappe));
  fld_UpdateChipsZeitVon->SetWKZeitAbs(true);
  fld_UpdateChipsIntervall->SetWKZeitFormat(MMMSS);
  // The getter calls TakeGetippt first, so a time that was typed but not yet used in a run is
  // stored as well. What is stored is GetippteZeit, not the limit that a run has written into the
  // field.
  Optionen.AddNumber(
      "Update", "ChipsStartTime", KeineZeit, [this](int zeit) { fld_UpdateChipsZeitVon->SetWert(zeit); },
      [this] {
        TakeGetippt();
        return GetippteZeit;
      });
  Optionen.Add(fld_UpdateChipsIntervall, "Update", "Interval", 30 * ZeitMinute);
}

void TZRSpPunchUpdateForm::DoAfterVisible()
{
  ReportWriter.WriteLog(" ", true);
  EnableButtons();
}

void TZRSpPunchUpdateForm::EnableButtons()
{
  btn_StartUpdate->setEnabled(!IsAuto);
  btn_StartAuto->setEnabled(!IsAuto);
  btn_StopAuto->setEnabled(IsAuto);
  fld_UpdateChipsIntervall->setEnabled(!IsAuto);
}

void TZRSpPunchUpdateForm::btn_StartAutoClick()
{
  // The interval is checked before IsAuto is set; afterwards the field is locked and RunAbgleich
  // reads it again after each automatic run.
  ClearFehler();
  CheckFeldEingabe(fld_UpdateChipsIntervall);
  AbortOnFehler();
  IsAuto = true;
  EnableButtons();
  RunAbgleich();
}

void TZRSpPunchUpdateForm::btn_StopAutoClick()
{
  IsAuto = false;
  Takt.Stop();
  EnableButtons();
  WriteHint("");
}

// A time shortly before the zero time belongs to the day before, so all cards count.
void TZRSpPunchUpdateForm::TakeGetippt()
{
  constexpr int fastEinTag = 20 * ZeitStunde;
  const int zeit = fld_UpdateChipsZeitVon->IsNull() ? KeineZeit : fld_UpdateChipsZeitVon->Wert();
  // An unchanged field leaves Wahl alone, so the next run goes on from the limit reached. Taking
  // the shown value again would throw that progress away.
  if (zeit == GezeigteZeit)
    return;
  GezeigteZeit = GetippteZeit = zeit;
  const bool isVorher = zeit > fastEinTag && WKDaten->EtappeChipOptions[FormEtappe].WKDauerSI == 0;
  Wahl.Grenze = Wahl.Ab = isVorher ? QDateTime()
                                   : TWKZeit(zeit, SSMMSS, WKDaten->GetAktNullzeit(FormEtappe), true)
                                         .GetDateTime(WKDaten->EtappeNzDatum[FormEtappe]);
}

void TZRSpPunchUpdateForm::RunAbgleich()
{
  TakeGetippt();
  const MLText art = IsAuto ? "Automatischer Abgleich" : "Manueller Abgleich";
  const int nullzeit = WKDaten->GetAktNullzeit(FormEtappe);
  const auto wkZeitOf = [&](const QDateTime &moment) { return TWKZeit(moment.time(), SSMMSS, nullzeit); };
  QElapsedTimer dauer;
  dauer.start();
  try {
    const TWaitCursor waiting;
    // Kept before the call, because Wahl.Ab is read again below as the limit of the next run,
    // while the report line needs the start of this one.
    const QDateTime ab = Wahl.Ab;
    const TAbgleich abgleich = UebernehmeChipStempel(FormEtappe, Wahl);
    Zeile(1)
        .Set(fidLesezeit, LongTimeText())
        .Set(fidText, MLTranslate(art))
        .Set(fidChipNr, abgleich.AnzChips)
        .Set(fidStartzeit, wkZeitOf(ab).RptText())
        .Set(fidZielzeit, wkZeitOf(abgleich.Letzte).RptText())
        .Set(fidZeit, QTime::fromMSecsSinceStartOfDay(int(dauer.elapsed())).toString("mm:ss,zzz"))
        .Set(fidAnzahl, QString("%1/%2").arg(abgleich.AnzStempel).arg(abgleich.AnzNeu))
        .WriteOnline();
    // Field and GezeigteZeit are set together, so TakeGetippt does not take this value for user
    // input. GetippteZeit stays as it was.
    GezeigteZeit = Wahl.Ab.isValid() ? wkZeitOf(Wahl.Ab).Wert : KeineZeit;
    fld_UpdateChipsZeitVon->SetWert(GezeigteZeit);
  } catch (const EDatabaseError &error) { // the next run begins at the same card
    ReportWriter.WriteLog(LongTimeText() + " *** " + MLTranslate(art) + ": " + error.Message.simplified(), true);
    Beep();
  }
  if (!IsAuto)
    return;
  // Reached after a database error too, so one failed run does not end the automatic mode.
  const int intervall = fld_UpdateChipsIntervall->Wert();
  Takt.StartInterval(intervall);
  // Intervals count hundredths of a second, hence the factor 10 to milliseconds: one minute is
  // 6000, giving 60000 ms.
  WriteHint(MLTranslate("Naechster automatischer Abgleich") + ": " +
            LongTimeText(QTime::currentTime().addMSecs(10 * intervall)));
}
