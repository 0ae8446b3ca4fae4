#include "finish/lists/ZielChipsKorrekturForm.h"

#include "chipreading/windows/OLChipInsCodeForm.h"
#include "eventdb/event/TeilnHelpers.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "finish/Korrekturen.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/text/Allgemein.h"
#include "foundation/text/LocaleFormats.h"
#include "platform/windows/Feedback.h"
#include "scoring/Korrektur.h"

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
  TBuild(ReportStatusLine).Add(VN(Progressbar))->setValue(0);
  ReportStatusLine->show();
}

void TZielChipsKorrekturForm::DoBeforeLoad()
{
  TZielChipsForm::DoBeforeLoad();
  FKorrigiert.clear();
  Progressbar->setRange(0, tvReportAuswahl->SelectedCount() + 1);
  Progressbar->setValue(1);
  WriteAbsatz(Fett + ("+++++ " + Beginn()));
}

// The lines come last: a team has the points only when all its cards have the control.
void TZielChipsKorrekturForm::LoadSelectedRecords()
{
  if (!IsAbgebrochen)
    TZielChipsForm::LoadSelectedRecords();
  for (const int idNr : std::as_const(FKorrigiert))
    if (TeilnDB.Locate("IdNr", idNr))
      TeilnZeile().Write(idNr);
  WriteAbsatz(IsAbgebrochen
                  ? MLTranslate("+++ Aktion abgebrochen")
                  : MLTranslate("+++ Anzahl korrigierte Teilnehmer:") + ' ' + QString::number(FKorrigiert.size()));
}

void TZielChipsKorrekturForm::LoadRecord(int idNr)
{
  Progressbar->setValue(Progressbar->value() + 1);
  ProcessMessages();
  if (!TeilnDB.Locate("IdNr", idNr))
    return;
  try {
    if (Korrigiere())
      FKorrigiert += idNr;
  } catch (const EDatabaseError &error) {
    ReportWriter.WriteLog(Fett + ("*** " + MLTranslate("Nicht korrigiert")) + ": " +
                          GetLayoutName(TeilnDB, NameLayout()) + " - " + error.Message.simplified());
  }
}

void TZielChipsKorrekturForm::DoAfterReport()
{
  TZielChipsForm::DoAfterReport();
  ReportWriter.WriteLog(" ", true); // the view follows
  Progressbar->setValue(Progressbar->maximum());
  if (!IsAbgebrochen && MainForm())
    PostFormMessage(MainForm(), TFormMsg::ReadoutsChanged);
}

// --- a control that counts for all

void TRptZielChipsPostenWertenForm::InitReport()
{
  TZielChipsForm::InitReport();
  UseKorrektur({5070006, "Posten werten"}, ChipAuswahl(), "Weiteren Posten werten oder wiederholen");
}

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
  if (TTable &posten = Auswertung->Tabellen.PosbesDB; Art == MitPunkten && posten.Locate("CodeNr", InsCodeNr))
    text += '(' + posten.Str("Score") + ')';
  return text;
}

void TRptZielChipsPostenWertenForm::DoBeforeLoad()
{
  TZielChipsKorrekturForm::DoBeforeLoad();
  if (Art == MitPunkten || !WKDaten->IsTeamAuftWK())
    return;
  ReportWriter.WriteLog(Fett + ("***** " + MLTranslate("Wettkampf-Typ") + ' ' + WKDaten->GetWKArtText(WKDaten->WKArt)));
  ReportWriter.WriteLog(MLTranslate("Aufteilposten werden nicht eingefuegt!"));
  ReportWriter.WriteLog(MLTranslate("Bitte die Wertung (Codekontrolle) manuell ueberpruefen."));
  WriteLeer();
}

bool TRptZielChipsPostenWertenForm::Korrigiere()
{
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
  return CodeKontrolle(TeilnDB, Zeiten());
}
