/*
 * Takes the punches that arrive over the network, stores them through FAblage and passes them on
 * to an external receiver if a host is set. Empfang hands each batch to Store, which saves it and
 * lets Melden log every punch, adjust the counters and forward it. Weiterleiten and IsUngesendet
 * work on the record on which SpPunchDB stands, so callers position that table first.
 * Acknowledgements come back through Gesendet, which marks the punches as sent and starts a
 * delayed recount. FAblage has to exist while receiver or sender can still call back.
 */
#include "speaker/windows/ZRSpMonOnlineServerForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNSpinEdit.h"
#include "foundation/messages/FormHelpers.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/text/Allgemein.h"
#include "platform/tables/Folder.h"
#include "platform/tables/Waiting.h"
#include "platform/windows/Feedback.h"
#include "scoring/ChipSatz.h"
#include "speaker/PunchLog.h"
#include "speaker/windows/OLPunchResendForm.h"
#include "speaker/windows/OLSpMonOnlineClientBaseForm.h"

#include <QLayout>
#include <QScopedValueRollback>

using namespace std::chrono_literals;

static const TFormRegistration<TZRSpMonOnlineServerForm> Registration;

// Delay between an acknowledgement and the recount, so that a burst of acknowledgements costs one
// pass over the punch table and not one for each.
static constexpr int NachzaehlenMs = 300;

TZRSpMonOnlineServerForm::TZRSpMonOnlineServerForm(QWidget *owner)
    : TEtappenLog(owner)
{
  Empfang.Empfaenger.OnLine = [this](const QString &text, bool isError) { WriteMeldung(text, isError); };
  Empfang.Empfaenger.OnStempel = [this](const QList<TOnlineStempelRec> &stempel) { return Store(stempel); };
  // Both port checks make the same test, whether Sendung goes to the receiving port. This one is
  // given the port, the next one reads it from the field.
  Empfang.IsPortFrei = [this](int port) { return !Sendung.GehtAn(port); };
  Sendung.IsPortFrei = [this] { return !Sendung.GehtAn(Empfang.fld_Port->Value()); };
  Sendung.Sender.OnOpen = [this] { SendeFehlende(); };
  Sendung.Sender.OnSent = [this](const QList<int> &idNrs) { Gesendet(idNrs); };
  FZaehlen.setSingleShot(true);
  Connect(&FZaehlen, &QTimer::timeout, this, [this] { CountSpPunches(); });
  // The exchange sets the flag and returns its old value, so only the first failure of a
  // disturbance is written. SendeFehlende clears the flag when the connection opens again. While
  // closing, nothing is written and the flag stays as it is.
  Sendung.Sender.OnFailed = [this](const QList<int> &) {
    if (!Closing && !std::exchange(FIsGestoert, true))
      WriteStempelMeldung(MLTranslate("Fehler beim Senden"));
  };
}

// --- begin and end

void TZRSpMonOnlineServerForm::InitReport()
{
  TEtappenLog::InitReport();
  UseEtappenLog();
  UseListen({{6050001, "Online-Monitor Server"}});
  HelpContext = 6050;
  UseTable(SpKatDB, Tabelle::SpKat);
  UseTable(SpPunchDB, Tabelle::SpPunch);
  gb_ZeitFormat->show();
  gb_NameLayout->show();

  TBuild row = TBuild(TopPanel).Row();
  row.Container()->layout()->setContentsMargins(6, 4, 6, 4);
  row.Add(VN(fld_SpPunches), "Gespeichert", "Anzahl Stempel gesamt");
  row.Add(VN(fld_NottransferredExt), "Nicht gesendet", "Anzahl nicht gesendete Stempel");
  row.Stretch();
  for (TVNIntegerEdit *field : {fld_SpPunches, fld_NottransferredExt})
    SetAnzeige(field);
  TopPanel->show();
}

void TZRSpMonOnlineServerForm::BuildCommands(TBuild &menu)
{
  menu.Item(VN(miSpPunchDBExtSend), "Erneut senden", "Stempel erneut senden", "",
            &TZRSpMonOnlineServerForm::miSpPunchDBExtSendClick);
}

void TZRSpMonOnlineServerForm::BuildSettings(TBuild &panel)
{
  TBuild server = panel.Panel("gb_Server", "Server");
  Empfang.Build(server);
  TBuild zeitnahme = panel.Panel("gb_Zeitnahme", "Zeitnahme");
  zeitnahme.Add(VN(fld_CalcZielzeit), "Zielstempel als offizielle Zielzeit");
  zeitnahme.Add(VN(fld_CalcStartzeit), "Startstempel als offizielle Startzeit");
  zeitnahme.Add<TVNButton>("btn_CSCfg", "Chip-System", "Die Einstellungen fuer die Zeitnahme aendern",
                           &TZRSpMonOnlineServerForm::btn_CSCfgClick);
  TBuild extern_ = panel.Panel("gb_ServerExt", "Online-Transfer (extern)");
  Sendung.Build(extern_, "- Nicht verwendet -");
}

void TZRSpMonOnlineServerForm::ReadSettings()
{
  TEtappenLog::ReadSettings();
  Empfang.Read(FormIniDateiName, "SpeakerServer", StempelPort);
  Sendung.Read(FormIniDateiName);
}

void TZRSpMonOnlineServerForm::WriteSettings()
{
  TEtappenLog::WriteSettings();
  Empfang.Write(FormIniDateiName);
  Sendung.Write(FormIniDateiName);
}

void TZRSpMonOnlineServerForm::LoadReport()
{
  RereadWKCfg();
  // Store and Gesendet use FAblage without a check, so it must be filled before Empfang and
  // Sendung are started.
  FAblage.emplace(FormEtappe);
  CountSpPunches();
}

void TZRSpMonOnlineServerForm::DoAfterVisible()
{
  // Store reads both check boxes for each batch, so they are set before the receiver starts and
  // the first punches can arrive.
  SetOffizielle();
  RunGuarded([this] { Empfang.Start(); });
  Sendung.Start();
  CheckStartZielFunkposten();
}

void TZRSpMonOnlineServerForm::DoCloseQuery(bool &canClose)
{
  // The base class may already refuse to close; then the user is not asked a second time.
  TEtappenLog::DoCloseQuery(canClose);
  if (!canClose)
    return;
  Beep(TBeep::Warning);
  canClose = FrageNeinDlg(this, FormCaption, "Wollen Sie wirklich den Online-Monitor schliessen?");
}

void TZRSpMonOnlineServerForm::DoBeforeClose()
{
  // Receiver and sender stop first because their callbacks use FAblage, which is therefore
  // released last.
  Empfang.Empfaenger.Stop();
  Sendung.Sender.Close();
  FZaehlen.stop();
  FAblage.reset();
}

// --- storing

qsizetype TZRSpMonOnlineServerForm::Store(const QList<TOnlineStempelRec> &stempel)
{
  const TOffizielleZeiten offiziell{fld_CalcStartzeit->isChecked(), fld_CalcZielzeit->isChecked()};
  QList<TAblage> ablagen;
  try {
    // Turns database errors into exceptions for this block, so that a failed write reaches the
    // handler below and the batch is not reported as stored.
    const TThrowDBErrors throwing;
    const TWaitLimit limit(500ms); // they come again
    ablagen = FAblage->Empfangen(stempel, offiziell, Sendung.Host().isEmpty());
  } catch (const std::exception &error) {
    // FGemeldet remembers how many punches of the waiting batch already have an error line. If 3
    // fail, 3 lines are written; if the next try brings 5 and fails too, only those at index 3 and
    // 4 are added.
    for (; FGemeldet < stempel.size(); ++FGemeldet)
      WriteStempelMeldung(QString::fromUtf8(error.what()).simplified(), stempel[FGemeldet]);
    return 0;
  }
  FGemeldet = 0;
  // Melden looks up runners and punches in these tables, so they must show what was just stored.
  TeilnDB.Refresh();
  SpPunchDB.Refresh();
  for (qsizetype i = 0; i < stempel.size(); ++i)
    Melden(stempel[i], ablagen[i]);
  ShowAnzahl();
  return stempel.size();
}

void TZRSpMonOnlineServerForm::Melden(const TOnlineStempelRec &rec, const TAblage &ablage)
{
  // Punches that changed nothing or carry no usable time leave no line and do not touch the
  // counters.
  if (ablage.Folge == TAblage::Unveraendert || rec.CodeZeit >= ZeitOhneWert)
    return;
  // Without a runner there is only a message line; the punch is neither added to the counters nor
  // forwarded here.
  if (ablage.TeilnIdNr == 0)
    return WriteStempelMeldung(MLTranslate(ablage.Meldung), rec);
  WriteTeilnLog(rec, ablage);
  if (!ablage.Meldung.isEmpty())
    WriteStempelMeldung(MLTranslate(ablage.Meldung));
  FAnzPunches += ablage.Folge == TAblage::Neu;
  // Locate also moves SpPunchDB to this punch, which Weiterleiten needs below.
  if (!ablage.IsFuerEmpfaenger() || !SpPunchDB.Locate("IdNr", ablage.IdNr))
    return;
  // A changed punch that had already been sent is missing again. A changed one that was not yet
  // sent is in the count already and must not be added twice.
  FFehlende += ablage.Folge == TAblage::Neu || ablage.WarGesendet;
  if (Sendung.Host().isEmpty() || Sendung.Sender.IsOpen())
    return Weiterleiten();
  // SendeFehlende clears FIsGestoert. The rollback restores the value afterwards, so that punches
  // arriving during a disturbance do not each cause another error line once their sending fails
  // later.
  const QScopedValueRollback<bool> bleibt(FIsGestoert);
  SendeFehlende(); // those before it go first
}

int TZRSpMonOnlineServerForm::ZeitOf(const TOnlineStempelRec &rec) const
{
  return TChipSatz{TChipSatzCfg(FormEtappe)}.GetWKZeitsc6(rec.CodeTag, rec.CodeZeit);
}

static TFelder StempelFelder(const TOnlineStempelRec &rec)
{
  return {{fidLesezeit, rec.ClientName + ' ' + QTime::currentTime().toString("HH:mm:ss")},
          {fidOpTyp, GetOpTypText(rec.opTyp)},
          {fidCodeNr, QString::number(rec.CodeNr)}};
}

void TZRSpMonOnlineServerForm::WriteTeilnLog(const TOnlineStempelRec &rec, const TAblage &ablage)
{
  if (!TeilnDB.Locate("IdNr", ablage.TeilnIdNr))
    return;
  const bool isStored = ablage.Folge != TAblage::Abgelehnt;
  // A rejected punch has no stored time, so its time is worked out from the record itself.
  const int start = ZeitFeld(TeilnDB, Feld::Start[FormEtappe]), zeit = isStored ? ablage.WKZeit : ZeitOf(rec);
  // Only control and finish punches get a running time, the difference to the start; others show
  // just the time of day.
  const bool isGelaufen = rec.opTyp == opControl || rec.opTyp == opFinish;
  const auto zeiten = [&](TZeile &zeile, int stempel) {
    zeile.Set(fidStempel, UhrzeitText(stempel));
    if (isGelaufen)
      zeile.Set(fidZeit, ZeitText(WKZeitSub(stempel, start)));
  };
  TZeile zeile = Zeile(1).Add(TeilnFelder(Quelle(), FormEtappe)).Add(PersonFelder(TeilnDB, FormEtappe));
  zeile.Add(StempelFelder(rec)).Set(fidStartzeit, UhrzeitText(start));
  if (isStored && ablage.opTyp == opControl)
    zeile.Set(fidCodeNr, GetPostenStr(ablage.PNr, ablage.CodeNr));
  zeiten(zeile, zeit);
  zeile.WriteOnline(ablage.TeilnIdNr);
  // The second line appears only when this punch replaced an earlier time, to show both below each
  // other.
  if (ablage.AltZeit == KeineZeit)
    return;
  const QString text = MLTranslate("*** alte Zwischenzeit:");
  TZeile alt = Zeile(1).Set(fidName, text).Set(fidNachname, text);
  zeiten(alt, ablage.AltZeit);
  alt.WriteOnline();
  Beep();
}

void TZRSpMonOnlineServerForm::WriteStempelMeldung(const QString &text)
{
  Zeile(2).Set(fidText, "*** " + QTime::currentTime().toString("HH:mm:ss") + ' ' + text).Write();
  ReportGrid->ScrollToEnd();
}

void TZRSpMonOnlineServerForm::WriteStempelMeldung(const QString &text, const TOnlineStempelRec &rec)
{
  // The text goes into both name fields, so it can be read whichever of the two columns is shown.
  TZeile zeile = Zeile(1).Add(StempelFelder(rec)).Set(fidName, Auffaellig + text).Set(fidNachname, Auffaellig + text);
  zeile.Set(fidStempel, UhrzeitText(ZeitOf(rec))).Set(fidChipNr, rec.ChipNr).WriteOnline();
}

// --- the external receiver

// Clear and check punches never go, and nor does by itself what is no radio control of the class.
bool TZRSpMonOnlineServerForm::IsUngesendet() const
{
  const int opTyp = SpPunchDB.Int("opTyp");
  // PNr matters for controls only; start and finish punches go whatever their PNr is.
  return !SpPunchDB.Bool("TransOK") && opTyp != opClear && opTyp != opCheck &&
         (opTyp != opControl || SpPunchDB.Int("PNr") > 0);
}

void TZRSpMonOnlineServerForm::Weiterleiten()
{
  if (Sendung.Host().isEmpty())
    return;
  const int zeit = ZeitFeld(SpPunchDB, "WKZeit");
  TOnlineStempelRecExt rec;
  rec.opTyp = quint8(SpPunchDB.Int("opTyp"));
  rec.CodeNr = quint16(SpPunchDB.Int("CodeNr"));
  rec.ChipNr = SpPunchDB.Int("ChipNr");
  // This moves TeilnDB but not SpPunchDB, over which the callers may be looping. An unknown runner
  // is sent with start number 0.
  rec.SetNummern(TeilnDB.Locate("IdNr", SpPunchDB.Int("TeilnIdNr")) ? qint16(TeilnDB.Int("StartNr")) : qint16(0), 0);
  // Stored times count from the zero time of the stage, the receiver gets the time of day. With
  // zero time 23:00, a time of 2:30 becomes 1:30; with zero time 0:10, a time of -0:15 becomes
  // 23:55, for which the extra day is added before the modulo. Values from ZeitMarken upwards are
  // marks, not times, and go unchanged.
  rec.CodeZeit = zeit < ZeitMarken ? (zeit + WKDaten->GetAktNullzeit(FormEtappe) + ZeitTag) % ZeitTag : zeit;
  // Kept until the acknowledgement, because the time in the table may change while the punch is on
  // its way.
  FUnterwegs[SpPunchDB.Int("IdNr")] = zeit;
  Sendung.Sender.Send(SpPunchDB.Int("IdNr"), rec);
}

void TZRSpMonOnlineServerForm::SendeFehlende()
{
  FIsGestoert = false;
  for (SpPunchDB.First(); !SpPunchDB.Eof(); SpPunchDB.Next())
    if (IsUngesendet())
      Weiterleiten();
}

void TZRSpMonOnlineServerForm::Gesendet(const QList<int> &idNrs)
{
  try {
    // All marks of one acknowledgement are committed together; after an error Commit is not
    // reached.
    TBatch batch(WKDaten->aktWKVerz);
    for (const int idNr : idNrs)
      FAblage->SetGesendet(idNr, FUnterwegs.take(idNr));
    batch.Commit();
  } catch (const EDatabaseError &error) { // they go again some time, and the receiver knows them
    WriteStempelMeldung(QString::fromUtf8(error.what()).simplified());
  }
  // A running timer is not restarted, otherwise a steady stream of acknowledgements would put off
  // the recount for ever.
  if (!FZaehlen.isActive())
    FZaehlen.start(NachzaehlenMs);
}

// Tests the current punch against the user's choice. Asking for the missing ones overrules the
// other criteria and, unlike IsUngesendet, includes controls without a PNr. A chip number in the
// filter goes before the one found by start number; 0 accepts every chip.
bool TZRSpMonOnlineServerForm::IsGewaehlt(const TStempelFilter &filter, int chipDerStartNr) const
{
  const int opTyp = SpPunchDB.Int("opTyp"), nullzeit = WKDaten->GetAktNullzeit(FormEtappe);
  if (opTyp == opClear || opTyp == opCheck)
    return false;
  if (filter.NurFehlende)
    return !SpPunchDB.Bool("TransOK");
  const int chipNr = filter.ChipNr > 0 ? filter.ChipNr : chipDerStartNr;
  return filter.NimmtZeit(ZeitFeld(SpPunchDB, "WKZeit") + nullzeit, nullzeit) &&
         (filter.CodeNr <= 0 || SpPunchDB.Int("CodeNr") == filter.CodeNr) &&
         (chipNr == 0 || SpPunchDB.Int("ChipNr") == chipNr);
}

void TZRSpMonOnlineServerForm::miSpPunchDBExtSendClick()
{
  if (Sendung.Host().isEmpty())
    return FehlerDlg(this, "Bitte definieren Sie den Empfaenger fuer den Transfer!");
  const auto filter = TOLPunchResendForm::Execute(this, true);
  if (!filter)
    return;
  // If a start number is given but has no runner or no chip, -1 is used, which matches no real
  // chip; leaving 0 would send the punches of everybody.
  int chip = 0; // any
  if (filter->StartNr > 0)
    chip = TeilnDB.Locate("StartNr", filter->StartNr) && !TeilnDB.IsNull(Feld::ChipNr[FormEtappe])
               ? TeilnDB.Int(Feld::ChipNr[FormEtappe])
               : -1;
  for (SpPunchDB.First(); !SpPunchDB.Eof(); SpPunchDB.Next())
    if (IsGewaehlt(*filter, chip))
      Weiterleiten();
}

// --- counters

void TZRSpMonOnlineServerForm::CountSpPunches()
{
  SpPunchDB.Refresh();
  FAnzPunches = SpPunchDB.RecordCount();
  FFehlende = 0;
  for (SpPunchDB.First(); !SpPunchDB.Eof(); SpPunchDB.Next())
    FFehlende += IsUngesendet();
  ShowAnzahl();
}

void TZRSpMonOnlineServerForm::ShowAnzahl()
{
  fld_SpPunches->SetValue(FAnzPunches);
  // FFehlende is corrected only by a recount, so what has arrived since is taken off here. The two
  // change at different moments: 2 missing and 3 arrived shows 0, not -1.
  fld_NottransferredExt->SetValue(Sendung.Host().isEmpty() ? 0 : std::max(0, FFehlende - Sendung.Sender.Angekommen()));
}

// --- official times

void TZRSpMonOnlineServerForm::SetOffizielle()
{
  const TOffizielleZeiten offiziell = OffizielleFunkzeiten(FormEtappe);
  fld_CalcStartzeit->setChecked(offiziell.Start);
  fld_CalcZielzeit->setChecked(offiziell.Ziel);
}

void TZRSpMonOnlineServerForm::btn_CSCfgClick()
{
  WKDaten->EditChipOptions(this, nullptr, FormEtappe, true, false);
  // The options may have changed, so the store is built anew before the check boxes and stations
  // are looked at again.
  FAblage.emplace(FormEtappe);
  SetOffizielle();
  CheckStartZielFunkposten();
}

void TZRSpMonOnlineServerForm::CheckStartZielFunkposten()
{
  // Among the entries without a class, PNr holds the punch type, which is why the lookup below
  // compares it with opStart or opFinish.
  const TFilterScope stationen(SpKatDB, "KatNr<=0");
  const auto fehlt = [this](const TVNCheckbox *box, int opTyp) {
    return box->isChecked() && !SpKatDB.Locate("PNr", opTyp);
  };
  const bool start = fehlt(fld_CalcStartzeit, opStart), ziel = fehlt(fld_CalcZielzeit, opFinish);
  if (!start && !ziel)
    return;
  FehlerDlg(this, start && ziel ? MLText("Keine Funkposten fuer Start und Ziel gefunden.")
                  : start       ? MLText("Keine Funkposten fuer den Start gefunden.")
                                : MLText("Keine Funkposten fuer das Ziel gefunden."));
  SendFormMessage(MainForm(), TFormMsg::OpenRadioControls);
}
