/*
 * Takes punches from a client, writes them to the punch log and hands them to a sender until they
 * are confirmed. AddStempel queues them in FWartende, StoreStempel moves them into FLog in batches
 * and passes them on, and Gesendet marks them in the log once confirmed. When the connection
 * opens, SendeFehlende sends again what the log still holds as unsent. FFehlende is counted up
 * while storing and replaced by a count from the log after confirmations. Punches of another log
 * file share the sender, but are kept in FAndere and travel under negative numbers.
 */
#include "speaker/windows/OLSpMonOnlineClientBaseForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/windows/Feedback.h"
#include "scoring/ChipSatz.h"
#include "scoring/Funkposten.h"
#include "shell/forms/VNFileForm.h"
#include "speaker/windows/OLPunchResendForm.h"

#include <QLayout>

namespace {
constexpr int NochmalsMs = 2000, ZaehlenMs = 100;
constexpr qsizetype AufEinmal = 100;

int AndereNr(int idNr) // the sender tells the punches of another log by negative numbers; it maps both ways
{
  // 5 becomes -6, and -6 becomes 5 again; 0 becomes -1, so numbers from 0 up always end below
  // zero.
  return -1 - idNr;
}
} // namespace

TOLSpMonOnlineClientBaseForm::TOLSpMonOnlineClientBaseForm(QWidget *owner)
    : TEtappenLog(owner)
{
  FNochmals.setSingleShot(true);
  Connect(&FNochmals, &QTimer::timeout, this, [this] { StoreStempel(); });
  FZaehlen.setSingleShot(true);
  FZaehlen.setInterval(ZaehlenMs);
  Connect(&FZaehlen, &QTimer::timeout, this, [this] { CountPunchLog(); });
  Sendung.Sender.OnOpen = [this] { SendeFehlende(); };
  Sendung.Sender.OnSent = [this](const QList<int> &idNrs) { Gesendet(idNrs); };
  Sendung.Sender.OnFailed = [this](const QList<int> &) { NichtGesendet(); };
}

void SetAnzeige(TVNCustomEdit *field, int letters)
{
  field->setReadOnly(true);
  field->setFixedWidth(field->fontMetrics().averageCharWidth() * letters + field->fontMetrics().height());
}

// --- begin and end

void TOLSpMonOnlineClientBaseForm::InitReport()
{
  UseEtappe();
  UseEtappenLog();
  UseTable(SpKatDB, Tabelle::SpKat);
  gb_ZeitFormat->show();

  FCounterRow = TBuild(TopPanel).Row().Container();
  FCounterRow->layout()->setContentsMargins(6, 4, 6, 4);
  TBuild row = CounterRow();
  row.Add(VN(fld_Punches), "Gespeichert", "Anzahl Stempel in der Log-Datei");
  row.Add(VN(fld_Nottransferred), "Nicht gesendet", "Anzahl nicht gesendete Stempel");
  for (TVNIntegerEdit *field : {fld_Punches, fld_Nottransferred})
    SetAnzeige(field);
  TopPanel->show();
}

TBuild TOLSpMonOnlineClientBaseForm::CounterRow()
{
  return TBuild(FCounterRow);
}

void TOLSpMonOnlineClientBaseForm::BuildCommands(TBuild &menu)
{
  TBuild log = menu.SubMenu(VN(miPunchLogDB), VN(smLogDatei), "Log-Datei").Panel("gb_LogDatei", "Log-Datei");
  log.Item(VN(miPunchLogDBClear), "Loeschen", "Log-Datei loeschen", "",
           &TOLSpMonOnlineClientBaseForm::miPunchLogDBClearClick);
  log.Item(VN(miPunchLogDBSend), "Erneut senden", "Log-Datei erneut senden", "",
           &TOLSpMonOnlineClientBaseForm::miPunchLogDBSendClick);
  log.Item(VN(miPunchLogDBSendExt), "Erneut senden (andere Log-Datei)", "Andere Log-Datei senden", "",
           &TOLSpMonOnlineClientBaseForm::miPunchLogDBSendExtClick);
}

void TOLSpMonOnlineClientBaseForm::BuildSettings(TBuild &panel)
{
  TBuild server = panel.Panel("gb_Server", "Transfer (Online-Server)");
  Sendung.Build(server, "- Bitte auswaehlen -");
}

void TOLSpMonOnlineClientBaseForm::ReadSettings()
{
  TEtappenLog::ReadSettings();
  Sendung.Read(FormIniDateiName);
}

void TOLSpMonOnlineClientBaseForm::WriteSettings()
{
  TEtappenLog::WriteSettings();
  Sendung.Write(FormIniDateiName);
}

void TOLSpMonOnlineClientBaseForm::DoAfterCreate()
{
  CounterRow().Stretch();
  FLog.Open(FormEtappe);
}

void TOLSpMonOnlineClientBaseForm::DoAfterVisible()
{
  Sendung.Start();
  PrepareClient(); // may ask something
}

void TOLSpMonOnlineClientBaseForm::DoCloseQuery(bool &canClose)
{
  TEtappenLog::DoCloseQuery(canClose);
  if (!canClose)
    return;
  // Waiting punches exist only in memory, so they get another try at the log before the user is
  // asked.
  StoreStempel();
  Beep(TBeep::Warning);
  canClose = FrageNeinDlg(this, FormCaption, "Wollen Sie wirklich den Online-Monitor schliessen?");
}

void TOLSpMonOnlineClientBaseForm::DoBeforeClose()
{
  // The timers and the sender are stopped first, because their callbacks use the logs that are
  // closed after them.
  FNochmals.stop();
  FZaehlen.stop();
  Sendung.Sender.Close();
  FLog.Close();
  FAndererLog.Close();
}

// --- a punch

bool TOLSpMonOnlineClientBaseForm::AddStempel(const QList<TOnlineStempelRec> &stempel)
{
  // A punch whose CodeZeit is ZeitOhneWert or above is dropped. StoreStempel runs even if nothing
  // was added, and then tries again what is still waiting.
  for (const TOnlineStempelRec &rec : stempel)
    if (rec.CodeZeit < ZeitOhneWert)
      FWartende += rec;
  return StoreStempel();
}

bool TOLSpMonOnlineClientBaseForm::StoreStempel()
{
  while (!FWartende.isEmpty()) {
    QList<TLogStempel> stored;
    try {
      // At most 100 go in one call: 250 waiting punches are stored as 100, 100 and 50.
      stored = FLog.Add(FWartende.first(std::min(AufEinmal, FWartende.size())));
    } catch (const std::exception &) {
      // FGemeldet counts the waiting punches already shown with this error, so repeated failures
      // do not list them again. If 3 are reported and 2 more arrive, the next failure writes only
      // those 2.
      for (; FGemeldet < FWartende.size(); ++FGemeldet)
        WriteStempelLog(FWartende[FGemeldet], MLTranslate("Datenbank-Fehler") + ": " + FLog.DateiName());
      FNochmals.start(NochmalsMs);
      return false;
    }
    FWartende.remove(0, stored.size());
    FGemeldet = std::max<qsizetype>(0, FGemeldet - stored.size());
    // Without a connection older ones wait in the log; they go first, as soon as there is one.
    const bool isNaechster = Sendung.Sender.IsOpen() || FFehlende == 0;
    // Counted up only after isNaechster is set; the other way round, a first batch without a
    // connection would find FFehlende above 0 and not be handed to the sender.
    FFehlende += int(stored.size());
    for (const TLogStempel &stempel : std::as_const(stored)) {
      WriteStempelLog(stempel.Rec, FIsGestoert ? MLTranslate("Fehler beim Senden") : QString());
      if (isNaechster)
        Sendung.Sender.Send(stempel.IdNr, stempel.Rec);
    }
    Sendung.Sender.Open();
  }
  ShowAnzahl();
  return true;
}

int TOLSpMonOnlineClientBaseForm::GetOpTypForCode(int codeNr)
{
  return GetOpTypOfCode(codeNr, FormEtappe, SpKatDB);
}

void TOLSpMonOnlineClientBaseForm::WriteStempelLog(const TOnlineStempelRec &rec, const QString &meldung)
{
  const int zeit = TChipSatz{TChipSatzCfg(FormEtappe)}.GetWKZeitsc6(rec.CodeTag, rec.CodeZeit);
  TZeile zeile = Zeile(1);
  zeile.Set(fidStempel, UhrzeitText(zeit)).Set(fidOpTyp, GetOpTypText(rec.opTyp)).Set(fidCodeNr, rec.CodeNr);
  // The reading time is the moment at which the line is written, so a punch that is sent again
  // shows the time of the resend.
  zeile.Set(fidLesezeit, QTime::currentTime().toString("HH:mm:ss")).Set(fidChipNr, rec.ChipNr);
  if (!meldung.isEmpty()) {
    zeile.Set(fidText, Auffaellig + meldung);
    Beep(TBeep::Error);
  }
  zeile.WriteOnline();
}

// --- the queue

void TOLSpMonOnlineClientBaseForm::SendeFehlende()
{
  FIsGestoert = false;
  const QList<TLogStempel> fehlende = FLog.Read({}, 0);
  for (const TLogStempel &stempel : fehlende)
    Sendung.Sender.Send(stempel.IdNr, stempel.Rec);
  for (const auto &[idNr, rec] : FAndere.asKeyValueRange())
    Sendung.Sender.Send(AndereNr(idNr), rec);
  if (const qsizetype count = fehlende.size() + FAndere.size())
    WriteMeldung(MLTranslate("Nicht gesendete Stempel werden gesendet") + ": " + QString::number(count), false);
}

void TOLSpMonOnlineClientBaseForm::Gesendet(const QList<int> &idNrs)
{
  QList<int> eigene, andere;
  // Positive numbers belong to the own log. A negative one counts only while FAndere still holds
  // it, so a second confirmation of the same punch has no effect.
  for (const int idNr : idNrs)
    if (idNr > 0)
      eigene += idNr;
    else if (FAndere.remove(AndereNr(idNr)))
      andere += AndereNr(idNr);
  try {
    FLog.SetGesendet(eigene);
    FAndererLog.SetGesendet(andere);
  } catch (const EDatabaseError &error) { // they go again some time, and the server knows them
    WriteMeldung(QString::fromUtf8(error.what()).simplified(), true);
  }
  // A running timer is not restarted, or a steady stream of confirmations would keep postponing
  // the count. Several within 100 ms lead to one count.
  if (!FZaehlen.isActive())
    FZaehlen.start();
}

void TOLSpMonOnlineClientBaseForm::NichtGesendet()
{
  // exchange sets the flag and yields its old value, so of a series of failures only the first is
  // written, until SendeFehlende resets the flag.
  if (!Closing && !std::exchange(FIsGestoert, true))
    WriteMeldung(MLTranslate("Fehler beim Senden"), true);
}

void TOLSpMonOnlineClientBaseForm::CountPunchLog()
{
  FFehlende = FLog.AnzahlFehlende();
  ShowAnzahl();
}

void TOLSpMonOnlineClientBaseForm::ShowAnzahl()
{
  fld_Punches->SetValue(FLog.Anzahl());
  fld_Nottransferred->SetValue(FFehlende);
}

// --- the log file

void TOLSpMonOnlineClientBaseForm::miPunchLogDBClearClick()
{
  const QString text = MLTranslate("Anzahl Stempel in der lokalen Log-Datei:") + ' ' + QString::number(FLog.Anzahl()) +
                       "\\\\n" + MLTranslate("Die Stempel werden jetzt geloescht.");
  if (FrageDlg(this, "Stempel Log-Datei", text))
    FLog.Clear();
  CountPunchLog();
}

void TOLSpMonOnlineClientBaseForm::miPunchLogDBSendClick()
{
  const auto filter = TOLPunchResendForm::Execute(this);
  if (!filter)
    return;
  const QList<TLogStempel> gewaehlte = FLog.Read(*filter, WKDaten->GetAktNullzeit(FormEtappe));
  QList<int> idNrs;
  for (const TLogStempel &stempel : gewaehlte)
    idNrs += stempel.IdNr;
  // Marked as unsent before they are handed over: if sending fails, SendeFehlende finds them in
  // the log.
  FLog.SetGesendet(idNrs, false);
  CountPunchLog();
  for (const TLogStempel &stempel : gewaehlte) {
    WriteStempelLog(stempel.Rec);
    Sendung.Sender.Send(stempel.IdNr, stempel.Rec);
  }
}

void TOLSpMonOnlineClientBaseForm::miPunchLogDBSendExtClick()
{
  QString fileName = FLog.DateiName();
  if (SelectFile(this, fileName, {".DAT"}, true, false))
    SendeAndereLogDatei(fileName);
}

void TOLSpMonOnlineClientBaseForm::SendeAndereLogDatei(const QString &fileName)
{
  // A separate log object for the test, so that FAndererLog and its punches still on their way
  // stay untouched if the user cancels the selection.
  TPunchLog log;
  if (!log.OpenAndere(fileName))
    FehlerDlgAbort(this, "Das ist keine passende Log-Datei!");
  const auto filter = TOLPunchResendForm::Execute(this);
  if (!filter)
    return;
  FAndere.clear();
  FAndererLog.OpenAndere(fileName);
  for (const TLogStempel &stempel : FAndererLog.Read(*filter, WKDaten->GetAktNullzeit(FormEtappe))) {
    WriteStempelLog(stempel.Rec);
    // Entered before sending, because Gesendet looks the number up here and ignores it otherwise.
    FAndere[stempel.IdNr] = stempel.Rec;
    Sendung.Sender.Send(AndereNr(stempel.IdNr), stempel.Rec);
  }
}
