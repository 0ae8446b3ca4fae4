#include "finish/lists/TolvaRptZielChipsPostenWertenForm.h"

#include "chipreading/windows/OLChipInsCodeForm.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "finish/Korrekturen.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/windows/Feedback.h"

static const TFormRegistration<TTolvaRptZielChipsPostenWertenForm> Registration;

void TTolvaRptZielChipsPostenWertenForm::InitReport()
{
  TTolvaRptZielChipsBaseForm::InitReport();
  UseListen({{5070006, "Posten werten"}});
  UseAuswahl(ZielAuswahl());
  UseLogWindow();
  IsWorkReport = true;
  ReportMainTable = nullptr; // the question for the control is enough

  UseAufruferEtappe();
  const MLText caption = "Wiederholen_Rep", hint = "Weiteren Posten werten oder wiederholen";
  miRefresh->setText(caption);
  miRefresh->setToolTip(hint);
  TBuild(ReportStatusLine).Add(VN(Progressbar))->setValue(0);
  ReportStatusLine->show();
}

bool TTolvaRptZielChipsPostenWertenForm::CreateReport()
{
  InsCodeNr = CreateDlg<TOLChipInsCodeForm>(this)->GetInsCodeNr();
  FKorrigiert.clear();
  return TTolvaRptZielChipsBaseForm::CreateReport();
}

void TTolvaRptZielChipsPostenWertenForm::DoBeforeLoad()
{
  TTolvaRptZielChipsBaseForm::DoBeforeLoad();
  Progressbar->setRange(0, tvReportAuswahl->SelectedCount() + 1);
  Progressbar->setValue(1);
  QString text = "+++++ " + MLTranslate("Start Posten werten:") + ' ' + LongTimeText();
  if (InsCodeNr > 0)
    text += "  " + MLTranslate("Posten") + ' ' + QString::number(InsCodeNr);
  if (TTable &posten = Auswertung->Tabellen.PosbesDB; posten.Locate("CodeNr", InsCodeNr))
    text += '(' + posten.Str("Score") + ')';
  WriteAbsatz(Fett + text);
}

// The lines come last: a team has the points only when all its cards have the control.
void TTolvaRptZielChipsPostenWertenForm::LoadSelectedRecords()
{
  if (InsCodeNr > 0)
    TTolvaRptZielChipsBaseForm::LoadSelectedRecords();
  for (const int idNr : std::as_const(FKorrigiert))
    if (TeilnDB.Locate("IdNr", idNr))
      TeilnZeile().Write(idNr);
  WriteAbsatz(InsCodeNr > 0
                  ? MLTranslate("+++ Anzahl korrigierte Teilnehmer:") + ' ' + QString::number(FKorrigiert.size())
                  : MLTranslate("+++ Aktion abgebrochen"));
}

void TTolvaRptZielChipsPostenWertenForm::LoadRecord(int idNr)
{
  Progressbar->setValue(Progressbar->value() + 1);
  ProcessMessages();
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  try {
    if (PostenWerten(InsCodeNr, TeilnDB, *Auswertung))
      FKorrigiert += idNr;
  } catch (const EDatabaseError &error) {
    ReportWriter.WriteLog(Fett + ("*** " + MLTranslate("Nicht korrigiert")) + ": " +
                          GetLayoutName(TeilnDB, NameLayout()) + " - " + error.Message.simplified());
  }
}

void TTolvaRptZielChipsPostenWertenForm::DoAfterReport()
{
  TTolvaRptZielChipsBaseForm::DoAfterReport();
  ReportWriter.WriteLog(" ", true); // the view follows
  Progressbar->setValue(Progressbar->maximum());
  if (InsCodeNr > 0 && MainForm())
    PostFormMessage(MainForm(), TFormMsg::ReadoutsChanged);
}
