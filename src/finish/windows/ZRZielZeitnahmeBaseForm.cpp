/*
 * Records times at the start or the finish: punches and bare times from a station are stored
 * through FLog, shown in the grid and passed on to a receiver. TakePunch and NeueZeit hand their
 * work to Speichern, which stores first and only then updates the window and calls Senden. If
 * storing in the event fails, FLog switches to a separate emergency log, whose times
 * btn_NotfallEndeClick later brings into the event. FLog lives from DoAfterCreate to
 * DoBeforeClose, so several handlers test it before use.
 */
#include "finish/windows/ZRZielZeitnahmeBaseForm.h"

#include "chipdrivers/EmitTreiber.h"
#include "chipdrivers/SITreiber.h"
#include "chipreading/windows/LetzterChipPanel.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "finish/windows/StartNrListe.h"
#include "foundation/controls/Style.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/controls/VNWKZeitEdit.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/windows/Feedback.h"
#include "scoring/VoidedLegs.h"

// Record 17 of the emergency log is sent as 1000000017, and Gesendet gets 17 back with the
// modulus. The sum still fits a 32-bit int, which ends at 2147483647.
static constexpr int EmergencyIds = 1'000'000'000; // so that the sender tells the records of the two logs apart

TZRZielZeitnahmeBaseForm::TZRZielZeitnahmeBaseForm(QWidget *owner)
    : TBaseWorkForm(owner)
{
  constexpr int BlinkMs = 750;
  FBlinkTimer.setInterval(BlinkMs);
  Connect(&FBlinkTimer, &QTimer::timeout, this, [this] {
    FIsBlinkOn = !FIsBlinkOn;
    SetLabelColors(lbl_Notfall, FIsBlinkOn ? QColor(Qt::red) : VNColor::Error, FIsBlinkOn ? Qt::white : Qt::black);
  });
  constexpr int NachholMs = 10'000;
  FNachholen.setObjectName("NachholTimer");
  FNachholen.setInterval(NachholMs);
  Connect(&FNachholen, &QTimer::timeout, this, &TZRZielZeitnahmeBaseForm::SendeNachgeholte);
  Sendung.Sender.OnOpen = [] {}; // what was missed is sent again by hand
  // Both results go to Gesendet, with the numbers under which the records were handed to the
  // sender.
  Sendung.Sender.OnSent = [this](const QList<int> &idNrs) { Gesendet(idNrs, true); };
  Sendung.Sender.OnFailed = [this](const QList<int> &idNrs) { Gesendet(idNrs, false); };
}

// --- the window

void TZRZielZeitnahmeBaseForm::BuildCommands(TBuild &menu)
{
  for (TVNMenuItem *item : {miInsert, miDelete})
    item->hide();
  Station.BuildMenu(menu);
  // Station.BuildMenu has to come first, since the device panels are added to the submenu it
  // provides.
  TBuild geraet(Station.smChipSystem);
  BuildGeraet(geraet);
  TVNMenuItem *miTransfer;
  TVNSubMenu *smTransfer;
  TBuild sendung = menu.SubMenu(VN(miTransfer), VN(smTransfer), "Weiterleiten", "Online-Transfer (extern)")
                       .Panel("gb_Transfer", "Online-Transfer (extern)");
  Sendung.Build(sendung, "- Nicht verwendet -");
}

void TZRZielZeitnahmeBaseForm::BuildViews()
{
  resize(1280, 680);
  SetFormEtappe(WKDaten->aktEtappe);
  UseTable(WorkDB, Tabelle::FinishLog);
  UseTable(TeilnDB, "Teiln");
  UseTable(KatDB, "Kat");
  UseTable(ClubDB, "Club");
  BuildNotfall();
  BuildListe();
  BuildEingabe();
  spWorkLeft->show();
}

void TZRZielZeitnahmeBaseForm::BuildSettings(TBuild &panel)
{
  TBuild typ = panel.Panel("gb_Typ", "Zeitnahme");
  TBuild arten = typ.Row();
  arten.Add(VN(rb_ZTypStart), "Start", "", &TZRZielZeitnahmeBaseForm::ShowTypen);
  arten.Add(VN(rb_ZTypZiel), "Ziel", "", &TZRZielZeitnahmeBaseForm::ShowTypen);
  typ.Add(VN(fld_ShowAll), "Alle Zeiten zeigen", "", &TZRZielZeitnahmeBaseForm::ShowTypen);
  typ.Add(VN(fld_ScrollAuto), "Automatisch rollen")->setChecked(true);
  // The handler is already attached when SetValue puts in 100 below; Creating keeps it away from
  // the grid while the window is being built.
  typ.Add(VN(fld_FontSize), "Zoom", "Zoom in %", [this] {
    if (!Creating)
      tvWorkGridDB->SetZoom(fld_FontSize->Value());
  });
  fld_FontSize->SetRange(50, 200);
  fld_FontSize->SetValue(100);
  fld_FontSize->SetTyping(false);
  typ.Add(VN(fld_CalcZeitFormat), "Genauigkeit", "Zeitmessung Genauigkeit")->setEnabled(false);

  TBuild status = panel.Panel("gb_Status", "Status");
  status.Add(VN(fld_AnzZeiten), "Zeiten", "Anzahl Zeiten in der Warteschlange")->setReadOnly(true);
  status.Add(VN(fld_AnzStempel), "Stempels", "Anzahl Stempel in der Warteschlange")->setReadOnly(true);
  status.Add(VN(btn_StopCS), "Anhalten", "Automatische Zuordnung anhalten", [this] { SetAngehalten(true); });
  // Shares its place with btn_StopCS. It starts hidden because assignment is running at first, and
  // SetAngehalten swaps the two.
  status.Add(VN(btn_StartCS), "Start_Action", "Automatische Zuordnung neu starten", [this] { SetAngehalten(false); })
      ->hide();

  // These fields exist only with this kind of chip system. ZeigeStation uses them without a test,
  // so its callers have to make sure that they are there.
  if (WKDaten->ChipSystem != 0) {
    TBuild geraet = panel.Panel("gb_CSDevice", "Geraet");
    geraet.Add(VN(fld_IstCodeNr), "Code-Nr.")->setReadOnly(true);
    geraet.Add(VN(fld_IstMode), "Funktion")->setReadOnly(true);
    geraet.Add(VN(fld_IstAuto), "Autosend", "Status Autosend")->setReadOnly(true);
  }
  TBuild notfall = panel.Panel("gb_Notfall", "Notfall-Modus");
  notfall.Add(VN(btn_StartNotfallModus), "Start_Action", "Notfall-Modus starten bei Netzwerk-Unterbrechung",
              &TZRZielZeitnahmeBaseForm::btn_StartNotfallModusClick);
}

void TZRZielZeitnahmeBaseForm::BuildGeraet(TBuild &menu)
{
  // Only here are the Emit controls created. ReadSettings, WriteSettings and TakePunch test
  // rb_EmitFest for null to find out whether they exist, and ConnectStation does the same with
  // rb_emTyp250.
  if (WKDaten->ChipSystem == 0) {
    TBuild emitPosten = menu.Panel("gb_Emit", "Emit");
    emitPosten.Add(VN(rb_EmitFest), "Feste Codenr", "",
                   [this] { fld_EmitCodeNr->setEnabled(rb_EmitFest->isChecked()); });
    emitPosten.Beside(VN(fld_EmitCodeNr))->SetMaxLength(5);
    emitPosten.Add(VN(rb_EmitSamlingsbox), "Samlingsbox/Online Posten, ETS/ECB");
    TBuild typ = menu.Panel("gb_emTyp", "Emit-Geraet");
    typ.Add(VN(rb_emTyp250), "RS232 Posten (9p DSub)");
    typ.Add(VN(rb_emTypEmitag), "ETS/ECB");
    typ.Add(VN(rb_emTypOnline), "Online Posten (8p rund)");
  }
  TBuild geraet = menu.Panel("gb_Baud", "Geraet");
  Station.BuildBaudChoice(geraet);
}

// --- settings

void TZRZielZeitnahmeBaseForm::ReadSettings()
{
  TBaseWorkForm::ReadSettings();
  const TIniFile ini(FormIniDateiName);
  // Settings are kept under the object name, so windows with different names do not overwrite each
  // other's.
  const QString section = objectName();
  (ini.ReadBool(section, "DisplayFinish", true) ? rb_ZTypZiel : rb_ZTypStart)->setChecked(true);
  spStartNr->SetOpened(ini.ReadBool(section, "ShowStartNrPanel", true));
  // Without a stored width the default of -1 leaves the panel at the size it was built with.
  if (const int width = ini.ReadInteger(section, "StartNrPanelWidth", -1); width > 0)
    spStartNr->SetOpenedSize(width);
  if (rb_EmitFest) {
    const int codeNr = ini.ReadInteger(section, "EmitFixedCodeNo", 0), typ = ini.ReadInteger(section, "EmitDevice", 0);
    (ini.ReadBool(section, "EmitUseFixedCode", true) ? rb_EmitFest : rb_EmitSamlingsbox)->setChecked(true);
    // Both the default 0 and the -1 that WriteSettings stores for an empty field leave the field
    // empty, so an empty field survives closing and reopening.
    fld_EmitCodeNr->SetValue(codeNr > 0 ? QVariant(codeNr) : QVariant());
    (typ == emOnline ? rb_emTypOnline : typ == emText ? rb_emTypEmitag : rb_emTyp250)->setChecked(true);
  }
  Sendung.Read(FormIniDateiName);
}

void TZRZielZeitnahmeBaseForm::WriteSettings()
{
  TBaseWorkForm::WriteSettings();
  Sendung.Write(FormIniDateiName);
  TIniFile ini(FormIniDateiName);
  const QString section = objectName();
  ini.WriteBool(section, "DisplayFinish", rb_ZTypZiel->isChecked());
  ini.WriteBool(section, "ShowStartNrPanel", spStartNr->IsOpened());
  ini.WriteInteger(section, "StartNrPanelWidth", spStartNr->OpenedSize());
  if (rb_EmitFest) {
    ini.WriteBool(section, "EmitUseFixedCode", rb_EmitFest->isChecked());
    ini.WriteInteger(section, "EmitFixedCodeNo", fld_EmitCodeNr->IsNull() ? -1 : fld_EmitCodeNr->Value().toInt());
    ini.WriteInteger(section, "EmitDevice",
                     rb_emTypOnline->isChecked()   ? emOnline
                     : rb_emTypEmitag->isChecked() ? emText
                                                   : em250);
  }
  ini.Save();
}

// --- begin and end

void TZRZielZeitnahmeBaseForm::DoAfterCreate()
{
  CheckEtappeFeld();
  // The log below is opened for this one stage and is not reopened for another, so the stage must
  // not change while the window is open. UpdateMenuExtra locks the field again on each menu
  // update.
  fld_Etappe->setEnabled(false);
  // Must exist before Station.Open, because a punch can arrive as soon as the station is connected
  // and is stored through it.
  FLog.emplace(FormEtappe);
  ShowTypen();
  // The buttons are null without Emit. A change of device type stops the station, and the new type
  // takes effect in the next ConnectStation.
  for (TVNRadioButton *typ : {rb_emTyp250, rb_emTypEmitag, rb_emTypOnline})
    if (typ)
      Connect(typ, &TVNRadioButton::Changed, this, [this] { Station.Stop(); });
  Station.Open({.OnPunch = [this](const TBaseOnlineStempel &stempel) { TakePunch(stempel); },
                .OnQueue = [this] { ShowAnzahlen(); },
                .Connect = [this] { ConnectStation(); },
                .OnChanged =
                    [this] {
                      // A station that is no longer ready is cleared from the display, which also
                      // frees the choice between start and finish. The test of fld_IstMode leaves
                      // out windows without the device fields.
                      if (fld_IstMode && !Station.IsReady())
                        ZeigeStation(nullptr);
                      WriteCaption();
                    },
                .OnSettings = [this] { UpdateForm(); },
                .OffersAllDevices = true,
                .StartsByItself = true});
  UpdateWKZeitSpalte();
}

void TZRZielZeitnahmeBaseForm::DoAfterVisible()
{
  tvWorkGridDB->FocusRow(tvWorkGridDB->RowCount() - 1);
  FocusStartNr();
  ShowAnzahlen();
  Sendung.Start();
  FNachholen.start();
  if (HasVoidedLegs(FormEtappe))
    MeldungDlg(this, FormCaption, "Bei der Zeitnahme koennen keine annullierten Teilstrecken berechnet werden.");
  Station.AfterVisible();
}

void TZRZielZeitnahmeBaseForm::DoCloseQuery(bool &canClose)
{
  // If the base class already refuses, no question is asked.
  TBaseWorkForm::DoCloseQuery(canClose);
  if (!canClose)
    return;
  Beep(TBeep::Warning);
  // Closing takes the same value as canClose, so a "no" sets it back. The text about the emergency
  // log appears only if that mode is on and its log holds times.
  canClose = Closing =
      FrageNeinDlg(this, FormCaption,
                   FLog->IsNotfall() && FLog->AnzNotfall() > 0
                       ? MLText("Es gibt Zeiten, die nur in der Notfall-Log-Datei stehen.\\\\n"
                                "Lesen Sie diese spaeter mit Netzwerk-Update ein.\\\\nTrotzdem schliessen?")
                       : MLText("Wollen Sie wirklich die Zeitnahme beenden?"));
}

void TZRZielZeitnahmeBaseForm::DoBeforeClose()
{
  // The order matters. The timers stop first so that nothing new is sent. Then Pause(false)
  // releases what the stations held back, which still needs FLog and the sender. Only after that
  // are the stations and the sender closed, and FLog goes last.
  FBlinkTimer.stop();
  FNachholen.stop();
  Pause(false); // what has waited is stored
  for (TChipStation *station : Stationen())
    station->Close();
  Sendung.Sender.Close();
  TBaseWorkForm::DoBeforeClose();
  FLog.reset();
}

void TZRZielZeitnahmeBaseForm::WriteCaption()
{
  const QString device = Station.DeviceName();
  setWindowTitle(device.isEmpty() ? FormCaption : FormCaption + " - " + device);
  UpdateFensterItem();
}

// --- showing

int TZRZielZeitnahmeBaseForm::Nullzeit() const
{
  return WKDaten->GetAktNullzeit(FormEtappe);
}

void TZRZielZeitnahmeBaseForm::ShowTypen()
{
  // The radio buttons call this while the window is being built; DoAfterCreate calls it again when
  // all is in place.
  if (Creating)
    return;
  // The filter text is set even if all times are shown; fld_ShowAll only decides whether it
  // applies.
  WorkDB.SetFilter("ZTyp=" + QString::number(ZTyp()));
  WorkDB.SetFiltered(!fld_ShowAll->isChecked());
  if (WorkDB.Active())
    WorkDB.Refresh();
}

void TZRZielZeitnahmeBaseForm::UpdateForm()
{
  // FLog is tested because an update can come before DoAfterCreate has made it. In the emergency
  // mode only the log in the grid is reread.
  if (FLog && FLog->IsNotfall()) { // the event may be out of reach
    WorkDB.Refresh();
    return;
  }
  TBaseWorkForm::UpdateForm();
  UpdateWKZeitSpalte();
  WriteCaption();
}

void TZRZielZeitnahmeBaseForm::UpdateMenuExtra()
{
  // Corrections wait until the row being edited is posted or cancelled.
  for (TVNButton *button : std::as_const(FKorrekturen))
    button->setEnabled(!FGeaendert);
  btn_StartNotfallModus->setEnabled(!FGeaendert && !(FLog && FLog->IsNotfall()));
  fld_Etappe->setEnabled(false);
}

void TZRZielZeitnahmeBaseForm::UpdateWKZeitSpalte()
{
  TBaseWorkForm::UpdateWKZeitSpalte();
  // The field for typed times has to follow format and zero time of the column, or the same time
  // would read differently in the two places. Speichern later compares its zero time to notice a
  // change.
  fld_Manuellzeit->SetWKZeitFormat(fld_ZeitFormat->WKZeitFormat());
  fld_Manuellzeit->SetWKZeitAbs(fld_ZeitAbs->WKZeitAbs());
  fld_Manuellzeit->SetWKNullzeit(Nullzeit());
  fld_CalcZeitFormat->SetWKZeitFormat(WKDaten->EtappeChipOptions[FormEtappe].WKCalcZeitFormat);
}

void TZRZielZeitnahmeBaseForm::ShowAnzahlen()
{
  int zeiten = 0, stempel = 0;
  // Adds up the queues of all stations. A field turns to the error colour as soon as one time or
  // punch is waiting.
  for (const TChipStation *station : Stationen()) {
    const TChipStation::TWartende wartende = station->Wartende();
    zeiten += wartende.Zeiten;
    stempel += wartende.Stempel;
  }
  for (const auto &[field, count] : {std::pair{fld_AnzZeiten, zeiten}, {fld_AnzStempel, stempel}}) {
    field->SetValue(count);
    field->SetReadOnlyColor(count > 0 ? QColor(TGridView::Style().ErrorFill) : QColor(Qt::white), 255);
  }
}

void TZRZielZeitnahmeBaseForm::WriteLetzteZeit(int zeit)
{
  WriteHint(MLTranslate("Letzte aufgezeichnete Zeit:") + ' ' +
            TWKZeit(zeit, fld_ZeitFormat->WKZeitFormat(), Nullzeit(), fld_ZeitAbs->WKZeitAbs()).RptText());
}

// --- what arrives

// It is stored before anything else happens: in the event or, when that fails, in the emergency log.
void TZRZielZeitnahmeBaseForm::Speichern(const std::function<TZeitFolge()> &schritt)
{
  TZeitFolge folge;
  // The step can run twice, first for the event and after a database error again for the emergency
  // log. It must therefore go through FLog each time and not hold on to a table.
  try {
    folge = schritt();
  } catch (const EDatabaseError &error) {
    RunDBStep(
        [&] {
          // In the emergency mode there is no second place to store, so the error being handled is
          // thrown on for RunDBStep to deal with. The bare throw works because this still runs
          // inside the catch block.
          if (FLog->IsNotfall())
            throw;
          // Switches FLog to the emergency log, so the same step stores there on the second try.
          StartNotfall(error.Message);
          folge = schritt();
        },
        "FinishLog");
  }
  // It is stored: what fails now must not make it come again.
  RunGuarded([&] {
    // Database errors in this block must arrive as exceptions, or the catch below would not see
    // them. Showing and sending may fail without losing the time.
    const TThrowDBErrors throwing;
    if (fld_Manuellzeit->WKNullzeit() != Nullzeit()) // another computer has changed it
      UpdateWKZeitSpalte();
    try {
      UpdateNotfall();
      if (fld_ScrollAuto->isChecked() && !IsInListe())
        FocusZeit(folge.IdNr);
      Senden(folge);
    } catch (const EDatabaseError &) { // the next time begins the emergency mode
    }
  });
}

// Who corrects a time keeps his row while others arrive.
bool TZRZielZeitnahmeBaseForm::IsInListe() const
{
  // An open cell editor is a child of the grid and counts as being in it. With no focus widget
  // isAncestorOf returns false.
  const QWidget *focus = focusWidget();
  return FGeaendert || focus == tvWorkGridDB || tvWorkGridDB->isAncestorOf(focus);
}

void TZRZielZeitnahmeBaseForm::FocusZeit(int idNr)
{
  if (const int row = tvWorkGridDB->FindRow("IdNr", idNr); row >= 0)
    tvWorkGridDB->FocusRow(row);
}

void TZRZielZeitnahmeBaseForm::NeueZeit(TNeueZeit neu)
{
  // A negative number means that none was given, and the first one in the list is taken. It is
  // fixed before storing, so a second try in the emergency log uses the same number.
  if (neu.StartNr < 0)
    neu.StartNr = fld_AssignStartnr->First();
  Speichern([&] { return FLog->AddZeit(neu); });
  WriteLetzteZeit(neu.Zeit);
  // Removed only after storing: if Speichern throws, the number stays in the list.
  fld_AssignStartnr->Remove(neu.StartNr);
}

void TZRZielZeitnahmeBaseForm::TakePunch(const TBaseOnlineStempel &stempel)
{
  // Codes from ZeitMarken upwards are marks and not times of day, so nothing is stored for them.
  if (stempel.CodeZeit >= ZeitMarken)
    return;
  // Not null only for punches from an Emit device; the steps below use it to tell the two systems
  // apart.
  const auto *karte = dynamic_cast<const TEmitOnlineStempel *>(&stempel);
  // An impulse without a card has no owner, so it becomes a bare time and NeueZeit looks for the
  // start number. Emit times are converted with the zero time alone, while for the others the log
  // works from day and time.
  if (stempel.opTyp == opOhneChip)
    return NeueZeit({.Zeit = karte ? ZeitNachNullzeit(stempel.CodeZeit, Nullzeit())
                                   : FLog->Stempelzeit(stempel.CodeTag, stempel.CodeZeit),
                     .ZTyp = ZTyp(),
                     .Flags = zrGeraet});
  // An Emit card that repeats directly is stored once: of 500, 500, 501, 500 the second is dropped
  // and the fourth is stored again.
  if (karte && stempel.ChipNr > 0 && FLetzteKarte == stempel.ChipNr)
    return;
  // The log takes one type for both systems. Only the common base part is copied, and an Emit
  // punch gets -1 as its day.
  TSIOnlineStempel punch;
  static_cast<TBaseOnlineStempel &>(punch) = stempel;
  if (karte)
    punch.CodeTag = -1;
  // The fixed number replaces the one in the punch; an empty field gives 0.
  if (rb_EmitFest && rb_EmitFest->isChecked())
    punch.CodeNr = fld_EmitCodeNr->Value().toInt();
  Speichern([&] { return FLog->AddStempel(punch, ZTyp()); });
  // Noted only after storing, so a card whose storing threw is accepted when it comes again.
  FLetzteKarte = stempel.ChipNr;
}

void TZRZielZeitnahmeBaseForm::Pause(bool on)
{
  for (TChipStation *station : Stationen())
    station->Pause(on);
}

void TZRZielZeitnahmeBaseForm::SetAngehalten(bool angehalten)
{
  btn_StartCS->setVisible(angehalten);
  btn_StopCS->setVisible(!angehalten);
  Pause(angehalten);
}

// --- sending

void TZRZielZeitnahmeBaseForm::Senden(const TZeitFolge &folge)
{
  if (Sendung.Host().isEmpty())
    return;
  // Taken once for the whole sequence, so all its records go out under the numbers of the log that
  // is in use now.
  const int offset = FLog->IsNotfall() ? EmergencyIds : 0;
  const auto gesendet = [&](int idNr) {
    TTable &log = FLog->Log();
    // Reports false for a record that is gone or may not be sent, which leads to the warning tone
    // at the end.
    if (!log.Locate("IdNr", idNr) || !FLog->IsSendbar(log, TeilnDB))
      return false;
    Sendung.Sender.Send(offset + idNr, FLog->SendeRec(log));
    return true;
  };
  // Under the number of the record: the same time is sent anew when its runner gets it back.
  for (const TZeitFolge::TVerlust &verlust : folge.Verloren)
    Sendung.Sender.Send(offset + verlust.IdNr, FLog->SendeRec(verlust));
  // IsSendbar below reads the runners, so changes from other computers are fetched first. In the
  // emergency mode the event may be out of reach, and the runners already loaded have to do.
  if (!FLog->IsNotfall())
    TeilnDB.Refresh();
  bool isGesendet = false;
  // The operator |= makes the call for each record; with || the sending would stop after the first
  // success.
  for (const int idNr : folge.Zugeordnet)
    isGesendet |= gesendet(idNr);
  if (!isGesendet && folge.Verloren.isEmpty()) // a time that the receiver does not get
    Beep(TBeep::Warning);
}

void TZRZielZeitnahmeBaseForm::SendeNachgeholte()
{
  // The timer may fire before the log exists. In the emergency mode nothing is fetched until the
  // event is in use again.
  if (!FLog || FLog->IsNotfall() || Sendung.Host().isEmpty())
    return;
  const TThrowDBErrors throwing;
  try {
    // Senden sounds a warning if it sends nothing, so calling it with an empty result would beep
    // every ten seconds.
    if (const TZeitFolge folge = FLog->NimmNachgeholte(); !folge.Zugeordnet.isEmpty())
      Senden(folge);
  } catch (const EDatabaseError &) { // they are still there the next time
  }
}

void TZRZielZeitnahmeBaseForm::Gesendet(const QList<int> &idNrs, bool gesendet)
{
  if (!FLog)
    return;
  QList<int> records;
  for (const int idNr : idNrs)
    if (idNr > 0 && (idNr > EmergencyIds) == FLog->IsNotfall())
      records += idNr % EmergencyIds;
  try {
    FLog->SetGesendet(records, gesendet);
  } catch (const EDatabaseError &) { // the receiver may get it again
  }
  if (!gesendet)
    Beep(TBeep::Warning);
}

// --- the station

TZRZielZeitnahmeBaseForm::TErlaubt TZRZielZeitnahmeBaseForm::ErlaubteStation() const
{
  return {simStartTrigger, simZielTrigger, "Hier sind nur SI-Stationen Start/Ziel mit Zeitgeber erlaubt!"};
}

void TZRZielZeitnahmeBaseForm::ConnectStation()
{
  auto *emitTreiber = dynamic_cast<TEmitTreiber *>(&Station.Treiber());
  // The panels were built for one chip system. If the driver belongs to the other, the Emit
  // buttons read below would be null or the wrong ones on screen.
  if (bool(emitTreiber) != bool(rb_emTyp250)) // changed by another computer while the window was built
    throw EStationError(MLTranslate("Der Wettkampf hat ein anderes Chip-System"));
  if (!emitTreiber)
    return ReadSIStation();
  // Forgets the last card, so the same card is accepted again after a new connection.
  FLetzteKarte = -1;
  FLog->IsEmitag = rb_emTypEmitag->isChecked();
  // The device type is set before connecting; whether the connected device fits is asked
  // afterwards.
  emitTreiber->SetLeseGeraet(rb_emTypOnline->isChecked() ? emOnline : rb_emTypEmitag->isChecked() ? emText : em250);
  emitTreiber->ConnectStation();
  if (!emitTreiber->EmitagCheckDeviceTyp())
    throw EStationError(MLTranslate("Hier koennen nur ETS oder ECB verwendet werden!"));
}

// Another station is only listened to: times can be typed all the same.
void TZRZielZeitnahmeBaseForm::ReadSIStation()
{
  // Clears the display first, so a failed connection leaves no data of an earlier station on
  // screen.
  ZeigeStation(nullptr);
  TPostenDaten daten;
  Station.Treiber().ConnectStation();
  Station.SITreiber()->ReadPostenDaten(daten);
  const TErlaubt erlaubt = ErlaubteStation();
  // The first reason that applies is shown: a reading station, then missing autosend, then a mode
  // that is neither start nor finish. An empty text means that the station is accepted.
  const MLText fehler = daten.ModeId == simAuslesen ? MLText("Lesestationen sind hier nicht erlaubt.")
                        : !daten.CPCAutoSend        ? MLText("Diese Station ist nicht im Autosend-Modus.")
                        : daten.ModeId != erlaubt.StartModus && daten.ModeId != erlaubt.ZielModus ? erlaubt.Meldung
                                                                                                  : MLText();
  if (fehler.isEmpty())
    return ZeigeStation(&daten);
  // Reached only with a refused station. ZeigeStation(nullptr) above has left start and finish
  // selectable, which typed times need.
  Station.Treiber().Listen();
  fld_IstMode->setText(MLTranslate("Nur manuelle Eingabe moeglich"));
  fld_IstMode->SetReadOnlyColor(QColor(0xFFDE80), 255);
  FehlerDlg(this, fehler);
}

void TZRZielZeitnahmeBaseForm::ZeigeStation(const TPostenDaten *daten)
{
  fld_IstCodeNr->setText(daten && daten->CodeNr > 0 ? QString::number(daten->CodeNr) : QString());
  fld_IstMode->setText(daten ? GetStationModeText(daten->ModeId) : QString());
  fld_IstMode->SetReadOnlyColor(Qt::white, 255);
  fld_IstAuto->setText(daten ? MLTranslate("AS_On") : QString());
  // The mode of the station decides between start and finish, and the buttons are locked below.
  // With null the last choice stays and can be changed.
  if (daten)
    (daten->ModeId == ErlaubteStation().StartModus ? rb_ZTypStart : rb_ZTypZiel)->setChecked(true);
  for (TVNRadioButton *typ : {rb_ZTypStart, rb_ZTypZiel})
    typ->setEnabled(!daten); // the station knows where it stands
}

// --- the emergency mode

void TZRZielZeitnahmeBaseForm::BuildNotfall()
{
  TBuild row = TBuild(TopPanel).Row();
  row.Add(VN(lbl_Notfall));
  row.Add(VN(btn_NotfallEnde), "Notfall-Modus beenden",
          "Die Zeiten aus der Notfall-Log-Datei in den Wettkampf einlesen",
          &TZRZielZeitnahmeBaseForm::btn_NotfallEndeClick);
  SetLargeFont(lbl_Notfall, 18);
  SetLabelColors(lbl_Notfall, VNColor::Error);
  lbl_Notfall->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

void TZRZielZeitnahmeBaseForm::btn_StartNotfallModusClick()
{
  TTable log;
  RunDBStep([&] { WKDaten->CheckNotfallFinishLogDB(FormEtappe, log); });
  OpenDBTable(log);
  // Judges only the record under the cursor, so the old times have to stand at the front of the
  // log. With two times from before the day of the stage followed by one from that day, the loop
  // below deletes two and stops at the third.
  const auto isAlt = [&] { return !log.Eof() && log.Date("ChipLesezeit") < WKDaten->EtappeNzDatum[FormEtappe]; };
  if (isAlt() && FrageDlg(this, "Notfall-Modus Logdatei",
                          "In der Notfall-Logdatei sind noch Zeiten von frueheren Wettkaempfen gespeichert.\\\\n"
                          "Sollen diese geloescht werden?")) {
    const TWaitCursor waiting;
    RunDBStep([&] {
      for (log.First(); isAlt();)
        log.Delete();
    });
  }
  StartNotfall({});
}

void TZRZielZeitnahmeBaseForm::StartNotfall(const QString &grund)
{
  // Switched before the two calls below, because ShowLog binds the grid to the current log and
  // UpdateNotfall asks for the mode.
  FLog->StartNotfall();
  ShowLog();
  UpdateNotfall();
  FocusStartNr(); // not on the button that ends it
  // The reason is empty when the mode is started with the button. An error text is reduced to one
  // line for the hint.
  if (!grund.isEmpty()) {
    Beep(TBeep::Warning);
    WriteHint(grund.simplified());
  }
}

// What fails again stays in the emergency log, and the mode goes on.
void TZRZielZeitnahmeBaseForm::btn_NotfallEndeClick()
{
  const TWaitCursor waiting;
  QList<TZeitFolge> folgen;
  RunDBStep([&] { folgen = FLog->EndeNotfall(); });
  ShowLog();
  UpdateNotfall();
  UpdateForm();
  // Sending waits until the log has switched, since Senden chooses log and number range by the
  // mode that holds then. The grid is already bound to that log.
  for (const TZeitFolge &folge : folgen)
    Senden(folge);
  FocusStartNr();
}

void TZRZielZeitnahmeBaseForm::UpdateNotfall()
{
  TopPanel->setVisible(FLog->IsNotfall());
  // The running timer shows which mode the window displayed last. The menu is thus updated only
  // when the mode changes, although this method runs after each stored time.
  if (FLog->IsNotfall() != FBlinkTimer.isActive()) {
    FLog->IsNotfall() ? FBlinkTimer.start() : FBlinkTimer.stop();
    UpdateMenu();
  }
  lbl_Notfall->setText(QString("%1 [%2]").arg(MLTranslate("Notfall-Modus aktiv")).arg(FLog->AnzNotfall()));
  lbl_Notfall->setToolTip(JoinPath(FLog->Log().Folder(), FLog->Log().TableName() + ".DAT"));
}

void TZRZielZeitnahmeBaseForm::ShowLog()
{
  // An open edit belongs to the table being left and is given up before WorkDB is bound to the
  // other log.
  if (FGeaendert)
    DoCancel();
  WorkDB.Bind(FLog->Log().Folder(), FLog->Log().TableName());
  ShowTypen();
  OpenDBTable(WorkDB);
  // The newest times stand at the end, as in DoAfterVisible.
  tvWorkGridDB->FocusRow(tvWorkGridDB->RowCount() - 1);
}
