/*
 * Takes punches from a receiver, queues them for OResults and logs the outcome of each. The
 * constructor links the two ends: Empfang hands over batches, FGedaechtnis drops repeats,
 * FLiveStempel sends the rest and reports back, and LoadPunchLine then writes the line. The
 * receiver starts once the window is visible and stops before it closes.
 */
#include "online/lists/ZRRptOResultsUploadPunchesForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "online/windows/WebAnzeige.h"

static const TFormRegistration<TZRRptOResultsUploadPunchesForm> Registration;

TZRRptOResultsUploadPunchesForm::TZRRptOResultsUploadPunchesForm(QWidget *owner)
    : TEtappenLog(owner)
{
  Empfang.Empfaenger.OnLine = [this](const QString &text, bool isError) { WriteMeldung(text, isError); };
  // The size of the whole batch is returned, repeats included: a punch that is already known is
  // not queued again but still counts as received. The time format depends on the punch: SSMMSS at
  // a control, otherwise the calculation format of the stage.
  Empfang.Empfaenger.OnStempel = [this](const QList<TOnlineStempelRec> &stempel) {
    for (const TOnlineStempelRec &rec : stempel)
      if (FGedaechtnis.Merken(rec))
        FLiveStempel.Add(rec,
                         rec.opTyp == opControl ? SSMMSS : WKDaten->EtappeChipOptions[FormEtappe].WKCalcZeitFormat);
    ShowWartende();
    return stempel.size();
  };
  // Runs when the queue is done with a punch, so a line appears in the log after the attempt to
  // send it and not on receipt.
  FLiveStempel.OnGesendet = [this](const TOnlineStempelRec &rec, const QString &fehler) {
    ShowWartende();
    LoadPunchLine(rec, fehler);
  };
}

void TZRRptOResultsUploadPunchesForm::InitReport()
{
  TEtappenLog::InitReport();
  UseEtappenLog();
  UseListen({{83560001, "Online-Stempel senden"}});
  HelpContext = 83560;
  HideLabels();
  gb_ZeitFormat->show();
  const TWebDienst &dienst = GetWebDienst(TDienst::OResults);
  TBuild oben = TBuild(TopPanel).Row();
  BuildWebWK(oben, dienst);
  ShowWebWK(*this, dienst, ReadWebWK(dienst));
  TopPanel->show();
}

void TZRRptOResultsUploadPunchesForm::BuildSettings(TBuild &panel)
{
  TBuild server = panel.Panel("gb_Server", "Online-Transfer");
  Empfang.Build(server);
  server.Add(VN(fld_Nottransferred), "Nicht gesendet", "Anzahl nicht gesendete Stempel");
  fld_Nottransferred->setReadOnly(true);
  ShowWartende();
}

// Needs the field that BuildSettings creates. Punches cannot come earlier, because the receiver is
// started in DoAfterVisible.
void TZRRptOResultsUploadPunchesForm::ShowWartende()
{
  fld_Nottransferred->SetValue(FLiveStempel.Wartende());
}

void TZRRptOResultsUploadPunchesForm::ReadSettings()
{
  TEtappenLog::ReadSettings();
  Empfang.Read(FormIniDateiName, "Receiver", StempelPort);
}

void TZRRptOResultsUploadPunchesForm::WriteSettings()
{
  TEtappenLog::WriteSettings();
  Empfang.Write(FormIniDateiName);
}

void TZRRptOResultsUploadPunchesForm::DoCloseQuery(bool &canClose)
{
  // The base class may refuse first; then there is no question to ask.
  TEtappenLog::DoCloseQuery(canClose);
  if (!canClose)
    return;
  Beep(TBeep::Warning);
  QString frage = MLTranslate("Wollen Sie wirklich das Fenster schliessen?");
  if (const qsizetype anzahl = FLiveStempel.Wartende(); anzahl > 0)
    frage.prepend(MLTranslate("Nicht gesendete Stempel, die dabei verloren gehen") + ": " + QString::number(anzahl) +
                  "\r\n\r\n");
  // Closing gets the same answer as canClose, so a "no" leaves both false and the window goes on
  // working.
  canClose = Closing = FrageNeinDlg(this, FormCaption, frage);
}

void TZRRptOResultsUploadPunchesForm::DoBeforeClose()
{
  // The receiver stops first, so that no new punch reaches a window that is being closed.
  Empfang.Empfaenger.Stop();
  TEtappenLog::DoBeforeClose();
}

void TZRRptOResultsUploadPunchesForm::LoadPunchLine(const TOnlineStempelRec &rec, const QString &meldung)
{
  TZeile zeile = Zeile(1);
  // Stays -1 for a runner who is not found; the line is written all the same, with the chip number
  // and a note in place of the name.
  int idNr = -1;
  try {
    TeilnDB.Refresh();
  } catch (const EDatabaseError &) { // the folder is away; who was known before still is
  }
  if (rec.ChipNr > 0 && TeilnDB.Locate(Feld::ChipNr[FormEtappe], rec.ChipNr)) {
    idNr = TeilnDB.Int("IdNr");
    zeile.Add(TeilnFelder(Quelle(), FormEtappe)).Add(PersonFelder(TeilnDB, FormEtappe));
  } else {
    const QString unbekannt = MLTranslate("Chip nicht gefunden");
    zeile.Set(fidName, unbekannt).Set(fidNachname, unbekannt);
  }
  zeile.Set(fidLesezeit, rec.ClientName + ' ' + QTime::currentTime().toString("HH:mm:ss")).Set(fidChipNr, rec.ChipNr);
  zeile.Set(fidStempel, TWKZeit(rec.CodeZeit, ZeitFormat()).RptText()).Set(fidOpTyp, GetOpTypText(rec.opTyp));
  zeile.Set(fidCodeNr, rec.CodeNr > 0 ? QString::number(rec.CodeNr) : QString());
  zeile.Set(fidText, meldung.isEmpty() ? QString() : Auffaellig + meldung).WriteOnline(idNr);
}
