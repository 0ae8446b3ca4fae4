/*
 * Applies a correction to the selected runners and keeps a protocol of it. The derived forms
 * supply the opening text in Beginn and the change itself in Korrigiere. DoBeforeLoad prepares a
 * run, LoadSelectedRecords corrects in short batches and then writes the lines, and DoAfterReport
 * tells the main form. FKorrigiert carries the numbers of the corrected runners from the batches
 * to the lines.
 */
#include "finish/lists/ZielChipsKorrekturForm.h"

#include "chipreading/windows/OLChipInsCodeForm.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/Korrekturen.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/tables/Folder.h"
#include "platform/windows/Feedback.h"
#include "scoring/Korrektur.h"

#include <QDeadlineTimer>
#include <thread>

using namespace std::chrono_literals;

void TZielChipsKorrekturForm::UseKorrektur(const TListe &liste, const TAuswahl &auswahl, const MLText &hint)
{
  UseListen({liste});
  UseAuswahl(auswahl);
  UseLogWindow();
  IsWorkReport = true;
  ReportMainTable = nullptr; // nothing is asked before the first run but what it needs

  UseAufruferEtappe();
  const MLText caption = "Wiederholen_Rep";
  miRefresh->setText(caption);
  miRefresh->setToolTip(hint);
  // Progressbar is created here, and each run uses it, so InitReport of a derived form has to call
  // this method.
  TBuild(ReportStatusLine).Add(VN(Progressbar))->setValue(0);
  ReportStatusLine->show();
}

void TZielChipsKorrekturForm::DoBeforeLoad()
{
  TZielChipsForm::DoBeforeLoad();
  FKorrigiert.clear();
  // The extra step shows that the run has begun: with 20 runners the range is 0 to 21 and the bar
  // starts at 1.
  Progressbar->setRange(0, tvReportAuswahl->SelectedCount() + 1);
  Progressbar->setValue(1);
  WriteAbsatz(Fett + ("+++++ " + Beginn()));
}

// The lines come last: a team has the points only when all its cards have the control.
void TZielChipsKorrekturForm::LoadSelectedRecords()
{
  // After the user has given up, FKorrigiert is still empty from DoBeforeLoad, so just the closing
  // message is written.
  if (!IsAbgebrochen)
    KorrigiereAlle();
  for (const int idNr : std::as_const(FKorrigiert))
    if (TeilnDB.Locate("IdNr", idNr))
      TeilnZeile().Write(idNr);
  WriteAbsatz(IsAbgebrochen
                  ? MLTranslate("+++ Aktion abgebrochen")
                  : MLTranslate("+++ Anzahl korrigierte Teilnehmer:") + ' ' + QString::number(FKorrigiert.size()));
}

// One by one they would wait for the disk each time. In one change they would keep other computers from storing cards,
// which look every few milliseconds whether they may.
void TZielChipsKorrekturForm::KorrigiereAlle()
{
  QList<int> teiln;
  for (const QVariant &key : spAuswahl->SelectedKeys())
    teiln += key.toInt();
  while (!teiln.isEmpty()) {
    KorrigiereEinige(teiln);
    // With 20 runners and 12 left the bar stands at 21 - 12 = 9, which is the eight done plus the
    // first step.
    Progressbar->setValue(Progressbar->maximum() - int(teiln.size()));
    ProcessMessages();
    // No batch is open at this point, so other computers get a chance to write before the next one
    // starts.
    std::this_thread::sleep_for(10ms);
  }
}

// Takes away those that it has tried.
void TZielChipsKorrekturForm::KorrigiereEinige(QList<int> &teiln)
{
  // Declared first so that it lasts for the whole method, including the commit and the lookups in
  // melde.
  const TThrowDBErrors throwing;
  const QDeadlineTimer moment(100ms);
  // Kept apart from FKorrigiert until the commit has succeeded, so that the report does not list
  // changes that were not stored.
  QList<int> korrigiert;
  QStringList fehler; // the log lets events run, so it is written behind the change
  const auto melde = [&](int idNr, const EDatabaseError &error) {
    fehler += Fett + ("*** " + MLTranslate("Nicht korrigiert")) + ": " +
              (TeilnDB.Locate("IdNr", idNr) ? GetLayoutName(TeilnDB, NameLayout()) : QString()) + " - " +
              error.Message.simplified();
  };
  try {
    TBatch batch(TeilnDB.Folder());
    do {
      const int idNr = teiln.takeFirst();
      // An error with one runner is noted here and the batch goes on with the next one.
      try {
        if (TeilnDB.Locate("IdNr", idNr) && Korrigiere())
          korrigiert += idNr;
      } catch (const EDatabaseError &error) {
        melde(idNr, error);
      }
    } while (!teiln.isEmpty() && !moment.hasExpired());
    batch.Commit();
    FKorrigiert += korrigiert;
  } catch (const EDatabaseError &error) {
    // One runner is taken away even if the batch could not be opened, otherwise KorrigiereAlle
    // would loop forever. With five left and each batch refused, five calls report one runner
    // each.
    if (korrigiert.isEmpty() && !teiln.isEmpty()) // not even begun
      korrigiert += teiln.takeFirst();
    // When the commit fails, the runners that seemed corrected are reported as not corrected.
    for (const int idNr : std::as_const(korrigiert))
      melde(idNr, error);
  }
  for (const QString &text : std::as_const(fehler))
    ReportWriter.WriteLog(text);
}

void TZielChipsKorrekturForm::DoAfterReport()
{
  TZielChipsForm::DoAfterReport();
  ReportWriter.WriteLog(" ", true); // the view follows
  Progressbar->setValue(Progressbar->maximum());
  // The message goes out after every run that was not given up, even if no runner was changed.
  if (!IsAbgebrochen && MainForm())
    PostFormMessage(MainForm(), TFormMsg::ReadoutsChanged);
}

// --- a control that counts for all

void TRptZielChipsPostenWertenForm::InitReport()
{
  TZielChipsForm::InitReport();
  UseKorrektur({5070006, "Posten werten"}, ChipAuswahl(), "Weiteren Posten werten oder wiederholen");
}

// Asks for the control before the report is built. A number of 0 or less means that the user gave
// up; the report still runs, to log that. IsAbgebrochen is set anew each time, so an earlier
// refusal does not block a repeat.
bool TRptZielChipsPostenWertenForm::CreateReport()
{
  const QString wem = MLTranslate("Teilnehmer") + ": " + QString::number(tvReportAuswahl->SelectedCount());
  InsCodeNr = CreateDlg<TOLChipInsCodeForm>(this)->GetInsCodeNr(wem, true);
  IsAbgebrochen = InsCodeNr <= 0;
  return TZielChipsKorrekturForm::CreateReport();
}

QString TRptZielChipsPostenWertenForm::Beginn() const
{
  QString text = MLTranslate("Start Posten werten:") + ' ' + LongTimeText();
  if (!IsAbgebrochen)
    text += "  " + MLTranslate("Posten") + ' ' + QString::number(InsCodeNr);
  // Reads the tables of Auswertung, so Beginn may be called only after the base DoBeforeLoad has
  // created it. A control 45 with a score of 10 is shown as "45(10)".
  if (TTable &posten = Auswertung->Tabellen.PosbesDB; Art == MitPunkten && posten.Locate("CodeNr", InsCodeNr))
    text += '(' + posten.Str("Score") + ')';
  return text;
}

void TRptZielChipsPostenWertenForm::DoBeforeLoad()
{
  TZielChipsKorrekturForm::DoBeforeLoad();
  // The warning below concerns only team events of this kind without points, where the controls
  // that the team shares out are not inserted.
  if (Art == MitPunkten || !WKDaten->IsTeamAuftWK())
    return;
  ReportWriter.WriteLog(Fett + ("***** " + MLTranslate("Wettkampf-Typ") + ' ' + WKDaten->GetWKArtText(WKDaten->WKArt)));
  ReportWriter.WriteLog(MLTranslate("Aufteilposten werden nicht eingefuegt!"));
  ReportWriter.WriteLog(MLTranslate("Bitte die Wertung (Codekontrolle) manuell ueberpruefen."));
  WriteLeer();
}

bool TRptZielChipsPostenWertenForm::Korrigiere()
{
  // Score and Zeiten cast without a check, so the choice must follow Art just as the creation of
  // Auswertung does.
  return Art == MitPunkten ? PostenWerten(InsCodeNr, TeilnDB, Score())
                           : PostenAufBahnWerten(InsCodeNr, TeilnDB, Zeiten());
}

// --- the check of all read-outs

void TZRRptZielChipsCodeKontrolleForm::InitReport()
{
  TZielChipsForm::InitReport();
  TAuswahl auswahl = ChipAuswahl();
  if (WKDaten->IsTeamAuftWK()) // teams that share out a course are checked together
    auswahl.Accept = [](const TTable &teiln, TAuswahlDaten &daten) {
      return IsTeamLeaderOrEinzel(teiln, daten.Table("Team"));
    };
  UseKorrektur({5070005, "Code-Kontrolle"}, auswahl, "Code-Kontrolle erneut ausfuehren");
}

QString TZRRptZielChipsCodeKontrolleForm::Beginn() const
{
  return MLTranslate("Start Code-Kontrolle:") + ' ' + LongTimeText();
}

bool TZRRptZielChipsCodeKontrolleForm::Korrigiere()
{
  // Zeiten fits here because the constructor fixes Art to OhnePunkte.
  return CodeKontrolle(TeilnDB, Zeiten());
}
