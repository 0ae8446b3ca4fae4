/*
 * Puts one runner at a time on a scoreboard through a driver library and mirrors the same values
 * in the window. Choosing a control, a start number, Enter or a double click leads to ShowLaeufer,
 * which computes the picture, sends its fixed parts and starts a timer of one second; ShowZeiten
 * then sends what changes until the runner has arrived. Live holds the data and Tafel computes on
 * it, so BuildViews creates them before anything else uses them. Calls through Zeige reach the
 * driver only while this window's board is active; direct calls of AnzeigeTreiber go out
 * regardless.
 */
#include "speaker/windows/ZRSpDisplayForm.h"

#include "eventdb/event/TolvaWKDaten.h"
#include "eventdb/tables/DBTable.h"
#include "foundation/controls/Buttons.h"
#include "foundation/controls/VNGridEdits.h"
#include "foundation/controls/VNNumberEdits.h"
#include "foundation/messages/MessageDlg.h"
#include "foundation/settings/AppCfg.h"
#include "foundation/text/Allgemein.h"
#include "platform/files/FileError.h"
#include "platform/files/IniFile.h"
#include "platform/files/Paths.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/VNFileForm.h"
#include "shell/forms/VNVerzForm.h"
#include "speaker/AnzeigeTreiber.h"
#include "speaker/windows/LiveSpalten.h"

#include <QFile>
#include <QKeyEvent>
#include <QLayout>
#include <QShortcut>

static const TFormRegistration<TZRSpDisplayForm> Registration;
static const QString TreiberSection = "DisplayDriver";

TZRSpDisplayForm::TZRSpDisplayForm(QWidget *owner)
    : TBaseWorkForm(owner)
{
  // Counted from construction to destruction, so a window that finds 1 in DoAfterVisible is the
  // only one open.
  ++FOffene;
}

TZRSpDisplayForm::~TZRSpDisplayForm()
{
  --FOffene;
}

// --- controls

void TZRSpDisplayForm::BuildViews()
{
  setWindowTitle("Anzeigetafel");
  resize(1300, 700);
  HelpContext = 6100;
  for (QWidget *item : std::initializer_list<QWidget *>{miInsert, miDelete, miPost, miCancel, mpSuchen})
    item->hide();
  // The stage must be set before Live is built for it. UpdateMenuExtra keeps the stage field
  // disabled, so Live stays valid as long as the window is open.
  SetFormEtappe(WKDaten->aktEtappe);
  Live.emplace(FormEtappe);
  Tafel.emplace(*Live);
  // The order of these columns is the order of the values that FillTeilnehmer appends. IdNr is
  // hidden, but ShowLaeufer reads it to learn whom the focused row stands for.
  TGridColumns columns{{"IdNr", "", 60, {}, coHidden | coNotOffered}};
  columns += PersonSpalten();
  columns += {{"Start", "Start", 75, GridWKZeit()},
              {"Ziel", "Ziel", 75, GridWKZeit()},
              {"Zeit", "Zeit", 75, GridWKZeit()},
              {"NCKen", "Wert.", 55}};
  tvWorkGridDB = AddView({.Name = "tvKat", .Columns = columns, .NoDataText = "Keine Teilnehmer in dieser Kategorie"});
  tvWorkGridDB->SetReadOnly(true);
  tvWorkGridDB->OnDrawCell = [](TGridCellLook &cell) {
    if ((cell.Column.Name() == "NCKen" || cell.Column.Name() == "Zeit") && cell.Record.Int("NCKen") != ncOK)
      cell.Fill = QColor(255, 221, 221);
  };
  // The row holds the plain number; the text is made from it in the format chosen at that moment.
  tvWorkGridDB->Column("Zeit")->OnGetText = [this](const TGridRecord &teiln) {
    return TWKZeit(teiln.Int("Zeit"), fld_ZeitFormat->WKZeitFormat()).RptText();
  };
  // Sorted as text, "10:00" would come before "9:59".
  tvWorkGridDB->Column("Zeit")->SetSortsByText(false);
  tvWorkGridDB->Column("NCKen")->OnGetText = [](const TGridRecord &teiln) {
    return TWKZeit(KeineZeit, teiln.Int("NCKen")).RptNCText();
  };
  Connect(tvWorkGridDB, &TGridView::CellDoubleClicked, this, &TZRSpDisplayForm::ShowLaeufer);
  BuildTop();
  BuildTafel();
  // F6 is missing here because it arrives through FocusNextPart. Each lambda keeps its own copy of
  // punkt, since the list is gone after the loop.
  for (const auto &[key, punkt] :
       {std::pair{Qt::Key_F7, TAnzeigetafel::ErsterPosten}, {Qt::Key_F8, TAnzeigetafel::Ziel}})
    Connect(new QShortcut(key, this), &QShortcut::activated, this, [this, punkt = punkt] { ChoosePunkt(punkt); });
  TVTimer.setInterval(1000);
  ClockTimer.setInterval(1000);
  // A database error ends only this tick and leaves the timer running. ShowZeiten gets false
  // because ShowLaeufer has already started an external clock; with true, the start would be sent
  // again each second.
  Connect(&TVTimer, &QTimer::timeout, this, [this] {
    const TThrowDBErrors throwing;
    try {
      Live->Refresh();
      ShowZeiten(false);
    } catch (const EDatabaseError &error) { // the next second tries again
      WriteHint(error.Message.simplified());
    }
  });
  Connect(&ClockTimer, &QTimer::timeout, this, &TZRSpDisplayForm::ShowUhrzeit);
}

void TZRSpDisplayForm::BuildTop()
{
  TBuild top = TBuild(TopPanel).Row();
  top.Container()->layout()->setContentsMargins(6, 4, 6, 4);
  // Changes signalled during creation are ignored; DoAfterVisible calls UpdateForm for the first
  // fill.
  const auto reload = [this] {
    if (Creating)
      return;
    UpdateForm();
    fld_SuchStartNr->setFocus();
  };
  top.Add(VN(fld_AuswKat), "", "Kategorie, die angezeigt werden soll", reload);
  top.Add(VN(fld_Posten), "", "F6: Start  F7: Posten  F8: Ziel", [this] {
    if (!Creating) {
      ShowLaeufer();
      WriteCaption();
    }
  });
  top.Add(VN(fld_SuchStartNr), "Startnummer", "Schnellsuche: Startnummer <Enter>");
  fld_SuchStartNr->setMaximumWidth(80);
  fld_SuchStartNr->installEventFilter(this);
  top.Add(VN(btn_TVShowTime), "Anzeigen", "Zeit des markierten Laeufers anzeigen <Doppelklick, Enter>",
          &TZRSpDisplayForm::ShowLaeufer);
  top.Add(VN(btn_TVStopTime), "Anhalten", "Zeit auf Anzeigetafel anhalten", &TZRSpDisplayForm::StopZeit);
  top.Stretch();
  TopPanel->show();
}

// Builds one row of seven read-only fields. The name goes into the middle of the field names:
// "Next" gives fld_NextPlatz, an empty name fld_Platz. The order of felder must stay that of the
// texts in ShowZeile, which fills the fields by index.
TZRSpDisplayForm::TZeile TZRSpDisplayForm::BuildZeile(TBuild &panel, const char *name, const MLText &caption)
{
  static constexpr std::pair<const char *, int> felder[] = {{"Platz", 40}, {"StartNr", 50}, {"Zeit", 80}, {"Diff", 80},
                                                            {"Name", 260}, {"Club", 220},   {"Nat", 50}};
  TBuild row = panel.Row();
  TZeile zeile;
  for (size_t i = 0; i < zeile.size(); ++i) {
    zeile[i] = row.Add<TVNTextEdit>(QByteArray("fld_").append(name).append(felder[i].first).constData(),
                                    i == 0 ? caption : MLText());
    zeile[i]->setReadOnly(true);
    zeile[i]->setFixedWidth(felder[i].second);
  }
  // Only the first field has a caption; the common minimum width lets the fields of the three rows
  // stand below each other.
  LabelOf(zeile[0])->setMinimumWidth(170);
  row.Stretch();
  return zeile;
}

void TZRSpDisplayForm::BuildTafel()
{
  TBuild tafel = TBuild(BottomPanel).Panel("gb_TV", "Anzeigetafel");
  TBuild kopf = tafel.Row();
  kopf.Add(VN(StatusLED));
  kopf.Add(VN(fld_Kat), "Kategorie");
  kopf.Add(VN(fld_Clock), "Uhrzeit");
  kopf.Add(VN(btn_TVActivate), "Aktivieren", "Anzeigetafel aktivieren", &TZRSpDisplayForm::Activate);
  kopf.Add(VN(btn_TVRestart), "Zuruecksetzen", "Anzeige loeschen/zuruecksetzen", &TZRSpDisplayForm::Deactivate);
  kopf.Add(VN(btn_ShowClockTime), "Uhrzeit", "Uhrzeit auf Anzeigetafel anzeigen", [this] {
    // An external clock gets its start once and then runs by itself; otherwise ShowUhrzeit sends
    // the text each second. The field in the window runs in both cases, even if the board is not
    // active.
    ClockTimer.start();
    if (fld_ClockExtern->isChecked())
      Zeige("StartClockTime", QTime::currentTime().toString("H:mm:ss"));
    ShowUhrzeit();
  });
  kopf.Add(VN(btn_StopClockTime), "LoeschenRem", "Uhrzeit auf Anzeigetafel loeschen", [this] {
    ClockTimer.stop();
    fld_Clock->clear();
    AnzeigeTreiber().Call("ClearClock");
  });
  kopf.Add(VN(fld_ClockExtern), "Externe Uhr", "Schalten Sie das EIN, falls die Anzeigetafel eine eigene Uhr hat");
  kopf.Stretch();
  FAktuell = BuildZeile(tafel, "", "Aktueller Laeufer");
  FNaechster = BuildZeile(tafel, "Next", "Naechster zu schlagender Laeufer");
  FFuehrender = BuildZeile(tafel, "Leader", "Fuehrender Laeufer");

  TBuild listen = tafel.Row();
  // The returned lambda keeps only the pointer, so call must be given string literals, which live
  // as long as the program.
  const auto call = [](const char *name) { return [name] { AnzeigeTreiber().Call(name); }; };
  listen.Add(VN(btn_ShowList), "Liste", "Passende Liste anzeigen", &TZRSpDisplayForm::ShowListe);
  listen.Add(VN(btn_ClearList), "LoeschenRem", "Liste loeschen",
             [this] { AnzeigeTreiber().Call("ClearList", Tafel->Punkt); });
  listen.Add(VN(btn_ListUp), "Zurueck", "Liste nach oben blaettern", call("ListPgUp"));
  listen.Add(VN(btn_ListDown), "Weiter", "Liste nach unten blaettern", call("ListPgDn"));
  listen.Add(VN(fld_CSVVerz), "Ordner", "Ausgabe-Ordner fuer Listen");
  listen.Add(VN(fld_DisplayDLLFilename), "Treiber", "Externe DLL fuer die Anzeigetafel");
  for (TVNTextEdit *field : {fld_Kat, fld_Clock, fld_CSVVerz, fld_DisplayDLLFilename})
    field->setReadOnly(true);
  fld_CSVVerz->SetRightButton("Ordner", "Ordner auswaehlen");
  fld_DisplayDLLFilename->SetRightButton("Datei", "DLL-Datei auswaehlen");
  Connect(fld_CSVVerz, &TVNTextEdit::RightButtonClick, this, [this] {
    QString folder = fld_CSVVerz->text();
    if (SelectVerz(this, folder))
      fld_CSVVerz->setText(folder);
  });
  Connect(fld_DisplayDLLFilename, &TVNTextEdit::RightButtonClick, this, &TZRSpDisplayForm::ChooseTreiber);
  BottomPanel->show();
}

void TZRSpDisplayForm::WriteCaption()
{
  setWindowTitle(FormCaption + " - " + fld_AuswKat->currentText() + ' ' + fld_Posten->currentText());
  UpdateFensterItem();
}

void TZRSpDisplayForm::UpdateWKZeitSpalte()
{
  for (const char *spalte : {"Start", "Ziel"})
    SetWKZeitSpalteFormat(tvWorkGridDB->Column(spalte));
}

// --- begin and end

void TZRSpDisplayForm::ReadSettings()
{
  TBaseWorkForm::ReadSettings();
  const TIniFile ini(FormIniDateiName);
  const QString own = metaObject()->className();
  FillKatCombo(*fld_AuswKat, Live->KatDB);
  // The class is stored by its name. If that is no longer in the list, findText gives -1 and the
  // first class is taken.
  fld_AuswKat->setCurrentIndex(qMax(0, fld_AuswKat->findText(ini.ReadString(own, "DisplayClass"))));
  Tafel->KatNr = fld_AuswKat->currentData().toInt();
  FillPosten();
  // The list may be shorter than when the index was stored: 5 with four entries becomes 3. The
  // inner qMax keeps the upper bound from falling to -1 when the list is empty.
  fld_Posten->setCurrentIndex(
      std::clamp(ini.ReadInteger(own, "DisplayControl", 0), 0, qMax(0, fld_Posten->count() - 1)));
  fld_CSVVerz->setText(ini.ReadString(TreiberSection, "OutputFolder", AppCfg->GetAutoBackupVerz()));
  fld_DisplayDLLFilename->setText(
      ini.ReadString(TreiberSection, "DisplayDLL", JoinPath(AppCfg->GetAppMiscVerz(), "ZRDisplay.so")));
}

void TZRSpDisplayForm::WriteSettings()
{
  TBaseWorkForm::WriteSettings();
  TIniFile ini(FormIniDateiName);
  ini.WriteString(metaObject()->className(), "DisplayClass", fld_AuswKat->currentText());
  ini.WriteInteger(metaObject()->className(), "DisplayControl", fld_Posten->currentIndex());
  // The other windows hold what was stored when they opened; writing it back could undo a newer
  // choice made in the first one.
  if (IsFirstDisplay) {
    ini.WriteString(TreiberSection, "OutputFolder", fld_CSVVerz->text());
    ini.WriteString(TreiberSection, "DisplayDLL", fld_DisplayDLLFilename->text());
  }
  ini.Save();
}

void TZRSpDisplayForm::DoAfterCreate()
{
  CheckEtappeFeld();
  // IsGezeigt judges the row on which TeilnDB stands. No filter on the class is set here, so one
  // runner to show in whatever class is enough to open the window.
  for (Live->TeilnDB.First(); !Live->TeilnDB.Eof(); Live->TeilnDB.Next())
    if (Tafel->IsGezeigt())
      return;
  FehlerDlgAbort(this, "Keine Teilnehmer eingegeben");
}

void TZRSpDisplayForm::DoAfterVisible()
{
  TBaseWorkForm::DoAfterVisible();
  // 2 marks a board that is not active, as in Deactivate; Activate sets 0.
  StatusLED->SetLedStatus(2);
  UpdateWKZeitSpalte();
  UpdateForm();
  fld_CSVVerz->setText(ExistingFolderOrWarn(this, fld_CSVVerz->text()));
  // Decided once: a window opened later does not change it. Only the first window may choose the
  // folder and the driver, and it alone loads the library; the others just announce themselves
  // with InitDevice.
  IsFirstDisplay = FOffene == 1;
  fld_CSVVerz->setEnabled(IsFirstDisplay);
  fld_DisplayDLLFilename->setEnabled(IsFirstDisplay);
  if (IsFirstDisplay)
    LoadTreiber();
  else
    AnzeigeTreiber().Call("InitDevice");
}

void TZRSpDisplayForm::DoBeforeClose()
{
  // The timers must stop before Live is closed, since a tick would refresh tables that are no
  // longer open.
  TVTimer.stop();
  ClockTimer.stop();
  AnzeigeTreiber().Call("CloseDevice");
  Live->Close();
  TBaseWorkForm::DoBeforeClose();
}

void TZRSpDisplayForm::ChooseTreiber()
{
  QString fileName = fld_DisplayDLLFilename->text();
  // Choosing the same file again does not load it a second time.
  if (!SelectFile(this, fileName, {".so"}, true, false) || fileName == fld_DisplayDLLFilename->text())
    return;
  fld_DisplayDLLFilename->setText(fileName);
  LoadTreiber();
}

void TZRSpDisplayForm::LoadTreiber()
{
  const QString fileName = fld_DisplayDLLFilename->text();
  // InitDevice follows only a successful Load. If the file is missing, the user is told and no
  // loading is tried.
  if (!QFile::exists(fileName))
    FehlerDlg(this, MLTranslate("Datei nicht gefunden") + ": \r\n" + fileName);
  else if (AnzeigeTreiber().Load(this, fileName))
    AnzeigeTreiber().Call("InitDevice");
}

// --- the class

void TZRSpDisplayForm::UpdateForm()
{
  if (Creating || Closing)
    return;
  const TWaitCursor waiting;
  TBaseWorkForm::UpdateForm();
  // Fresh data come first, then the class, because Tafel->KatNr must be right before the controls
  // are listed and the grid is filtered. ClearTafel at the end means that nobody is followed after
  // a reload.
  Live->Refresh();
  FillKatCombo(*fld_AuswKat, Live->KatDB);
  Tafel->KatNr = fld_AuswKat->currentData().toInt();
  fld_Kat->setText(fld_AuswKat->currentText());
  FillPosten();
  FillTeilnehmer();
  WriteCaption();
  ClearTafel();
}

void TZRSpDisplayForm::FillPosten()
{
  // Clearing and refilling would signal a change of the index, and the handler from BuildTop would
  // put a runner on the board.
  const QSignalBlocker filling(fld_Posten);
  const int punkt = fld_Posten->currentIndex();
  fld_Posten->clear();
  fld_Posten->addItems(Tafel->Punkte());
  // The chosen position is kept if the new list still has it; otherwise the first entry is taken.
  // Position 4 in a list of three becomes 0, and so does -1 from an empty one.
  fld_Posten->setCurrentIndex(punkt < fld_Posten->count() ? qMax(0, punkt) : 0);
}

void TZRSpDisplayForm::FillTeilnehmer()
{
  const TGridUpdate update(tvWorkGridDB);
  tvWorkGridDB->ClearRows();
  TTable &teiln = Live->TeilnDB;
  // The filter holds only until the end of this method, so that later uses of TeilnDB see the
  // other classes again.
  const TFilterScope kat(teiln, "KatNr=" + QString::number(Tafel->KatNr));
  for (teiln.First(); !teiln.Eof(); teiln.Next())
    if (Tafel->IsGezeigt()) {
      // Stand and PersonWerte read the current row of TeilnDB. Their values must follow the
      // columns of BuildViews: IdNr, the person, Start, Ziel, Zeit, NCKen.
      const TLiveStand stand = Live->Stand();
      tvWorkGridDB->AppendRow(QVariantList{stand.IdNr} + PersonWerte(*Live, fld_NameLayout->NameLayout()) +
                              QVariantList{stand.Start, stand.Ziel, stand.Zeit, stand.ncKen});
    }
}

void TZRSpDisplayForm::ChoosePunkt(int punkt)
{
  // A class may have no control at this position; the key then does nothing.
  if (punkt >= fld_Posten->count())
    return;
  fld_Posten->setFocus();
  // Setting the index that is already chosen signals no change, so the runner is shown directly.
  // Otherwise the handler of fld_Posten does it.
  if (punkt == fld_Posten->currentIndex())
    ShowLaeufer();
  else
    fld_Posten->setCurrentIndex(punkt);
}

void TZRSpDisplayForm::SucheStartNr()
{
  // The number stays selected, so that the next one typed replaces it.
  fld_SuchStartNr->selectAll();
  // An empty field or 0 ends silently; only a real number without a row gives the message.
  const int startNr = fld_SuchStartNr->Value().toInt(), row = tvWorkGridDB->FindRow("StartNr", startNr);
  if (startNr > 0 && row < 0)
    FehlerDlg(this, "Startnummer unbekannt");
  if (startNr <= 0 || row < 0)
    return;
  // ShowLaeufer takes the focused row, so the focus must move first.
  tvWorkGridDB->FocusRow(row);
  ShowLaeufer();
}

bool TZRSpDisplayForm::eventFilter(QObject *watched, QEvent *event)
{
  if (watched == fld_SuchStartNr && event->type() == QEvent::KeyPress)
    if (const int key = static_cast<QKeyEvent *>(event)->key(); key == Qt::Key_Return || key == Qt::Key_Enter) {
      RunGuarded([this] { SucheStartNr(); });
      // The key counts as handled here and does not reach the field.
      return true;
    }
  return TBaseWorkForm::eventFilter(watched, event);
}

bool TZRSpDisplayForm::tvWorkGridDBEditKeyDown(const QKeyEvent &key)
{
  if (key.key() != Qt::Key_Return && key.key() != Qt::Key_Enter)
    return TBaseWorkForm::tvWorkGridDBEditKeyDown(key);
  ShowLaeufer();
  return true;
}

// --- the board

template <class... T> void TZRSpDisplayForm::Zeige(const char *name, const T &...werte) const
{
  // Callers can update the window and the board in one go without asking for the state; while the
  // board is not active, the call is dropped.
  if (BoardActive)
    AnzeigeTreiber().Call(name, werte...);
}

void TZRSpDisplayForm::ShowZeile(const TZeile &felder, const TAnzeigeLaeufer &l)
{
  // Same order as in BuildZeile. ClearTafel passes an empty TAnzeigeLaeufer to blank a row.
  const QString texte[] = {l.Platz, l.StartNr, l.Zeit, l.Diff, l.Name, l.Club, l.Nat};
  for (size_t i = 0; i < felder.size(); ++i)
    felder[i]->setText(texte[i]);
}

void TZRSpDisplayForm::ClearTafel()
{
  TVTimer.stop();
  MarkierteIdNr = 0;
  for (const TZeile &zeile : {FAktuell, FNaechster, FFuehrender})
    ShowZeile(zeile, {});
  Zeige("ClearDisplay", Tafel->Punkt);
}

void TZRSpDisplayForm::Activate()
{
  Tafel->Punkt = fld_Posten->currentIndex();
  // Called directly, because BoardActive is still false and Zeige would drop it. The flag must be
  // set before ShowLaeufer, or nothing of the runner would get to the board.
  AnzeigeTreiber().Call("DrawDisplay", Tafel->Punkt);
  BoardActive = true;
  StatusLED->SetLedStatus(0);
  ShowLaeufer();
}

void TZRSpDisplayForm::Deactivate()
{
  ClearTafel();
  BoardActive = false;
  StatusLED->SetLedStatus(2);
  // Clears the board even if it was not active, a case in which Zeige in ClearTafel sends nothing.
  AnzeigeTreiber().Call("ClearDisplay", Tafel->Punkt);
}

void TZRSpDisplayForm::StopZeit()
{
  // Without a runner ShowZeiten returns at once, so the last time stays as it is, in the window
  // and on the board.
  MarkierteIdNr = 0;
  TVTimer.stop();
  Zeige("StopRunnerTime");
}

void TZRSpDisplayForm::ShowLaeufer()
{
  const int row = tvWorkGridDB->FocusedRow();
  if (row < 0) {
    Beep();
    return;
  }
  // Whoever was shown before is let go first: both the timer and a time running on the board stop.
  TVTimer.stop();
  Zeige("StopRunnerTime");
  // Bild works with these three settings, so they are taken over from the fields before it is
  // called.
  Tafel->Punkt = fld_Posten->currentIndex();
  Tafel->ZeitFormat = fld_ZeitFormat->WKZeitFormat();
  Tafel->NameLayout = fld_NameLayout->NameLayout();
  MarkierteIdNr = tvWorkGridDB->Value(row, "IdNr").toInt();
  RunDBStep([this] {
    Live->Refresh();
    // FBild already holds the present leader when ShowZeiten compares, so he is not sent twice.
    FBild = Tafel->Bild(MarkierteIdNr, QDateTime::currentDateTime());
  });
  const QString posten = (Tafel->Punkt >= TAnzeigetafel::ErsterPosten ? MLTranslate("Posten") + ' ' : QString()) +
                         fld_Posten->currentText();
  const TAnzeigeLaeufer &er = FBild.Aktuell, &erster = FBild.Fuehrender;
  Zeige("ShowDescription", fld_Kat->text(), QString(), posten, Tafel->Punkt);
  ShowZeile(FFuehrender, erster);
  // The leader is sent here even for the start, where ShowZeiten leaves him out. Without a place
  // there is nobody to send.
  if (!erster.Platz.isEmpty())
    Zeige("ShowLeadingRunner", erster.Platz, erster.StartNr, erster.Zeit, erster.Diff, erster.Name, erster.Club,
          erster.Nat);
  // Removes the place of the runner before; the new one gets his only on arrival.
  Zeige("ShowRunnerPlace", QString());
  Zeige("ShowRunner", er.StartNr, er.Name, er.Club, er.Nat);
  ShowZeiten(fld_ClockExtern->isChecked());
  // The windows share one board. The others stop their timers, so that they do not write their
  // runner over this one each second.
  for (QWidget *window : QApplication::topLevelWidgets())
    if (window != this && qobject_cast<TZRSpDisplayForm *>(window))
      SendFormMessage(window, TFormMsg::StopFollowing, 0, this);
  // ShowZeiten has set MarkierteIdNr to 0 if the runner had already arrived; his result is final
  // and needs no timer.
  if (MarkierteIdNr > 0)
    TVTimer.start();
  FocusGrid();
}

void TZRSpDisplayForm::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::StopFollowing)
    TVTimer.stop();
  else
    TBaseWorkForm::HandleFormMessage(message);
}

void TZRSpDisplayForm::ShowZeiten(bool startClock)
{
  if (MarkierteIdNr <= 0)
    return;
  // This must be a copy: FBild is overwritten next, and a reference would compare the leader with
  // himself.
  const TAnzeigeLaeufer vorher = FBild.Fuehrender;
  FBild = Tafel->Bild(MarkierteIdNr, QDateTime::currentDateTime());
  const TAnzeigeLaeufer &er = FBild.Aktuell, &naechster = FBild.Naechster, &erster = FBild.Fuehrender;
  ShowZeile(FAktuell, er);
  ShowZeile(FNaechster, naechster);
  ShowZeile(FFuehrender, erster);
  // Without an external clock the time is sent at each tick. With one, a runner under way gets
  // StartRunnerTime once, when ShowLaeufer passes true; the ticks pass false and send no time
  // until he arrives, when the clock is stopped and the final time is shown.
  const bool hasUhr = fld_ClockExtern->isChecked();
  if (!FBild.IsAmStart && !(erster == vorher))
    Zeige("ShowLeadingRunner", erster.Platz, erster.StartNr, erster.Zeit, erster.Diff, erster.Name, erster.Club,
          erster.Nat);
  if (FBild.IsAngekommen && hasUhr)
    Zeige("StopRunnerTime");
  if (!FBild.IsAmStart)
    Zeige("ShowNexttoBeatRunner", naechster.Platz, naechster.StartNr, naechster.Zeit, naechster.Diff, naechster.Name,
          naechster.Club, naechster.Nat);
  // Arrival ends the following: place, time and difference are sent one last time, and later ticks
  // have nobody to show.
  if (FBild.IsAngekommen) {
    MarkierteIdNr = 0;
    TVTimer.stop();
    Zeige("ShowRunnerPlace", er.Platz);
    Zeige("ShowRunnerTime", er.Zeit, er.Diff);
  } else if (!hasUhr || (FBild.IsAmStart && er.Zeit.isEmpty()))
    Zeige("ShowRunnerTime", er.Zeit, er.Diff);
  else if (startClock && !FBild.IsAmStart)
    Zeige("StartRunnerTime", er.Zeit, er.Diff, int(fld_ZeitFormat->WKZeitFormat()));
}

void TZRSpDisplayForm::ShowUhrzeit()
{
  const QString text = QTime::currentTime().toString("H:mm:ss");
  fld_Clock->setText(text);
  // An external clock was started by the button and needs no text each second.
  if (!fld_ClockExtern->isChecked())
    Zeige("ShowClockTime", text);
}

void TZRSpDisplayForm::ShowListe()
{
  Tafel->Punkt = fld_Posten->currentIndex();
  Tafel->ZeitFormat = fld_ZeitFormat->WKZeitFormat();
  Tafel->NameLayout = fld_NameLayout->NameLayout();
  QString name = fld_Kat->text() + '_' + fld_Posten->currentText() + '_' + GetTimeStamp() + ".csv";
  // These characters are not allowed in Windows file names, and a class may contain them: "D/H 12"
  // becomes "D_H 12".
  name.replace(QRegularExpression("[/\\\\:*?\"<>|]"), "_");
  const QString fileName = JoinPath(fld_CSVVerz->text(), name);
  RunDBStep([&] {
    Live->Refresh();
    // The three bytes in front are the mark by which readers recognise UTF-8, so that umlauts in
    // names survive.
    WriteFileAtomic(fileName, "\xEF\xBB\xBF" + Tafel->Liste().toUtf8());
  });
  // The file is complete before the driver hears of it. Both calls go out directly, so a list can
  // be shown while the board is not active for runners.
  AnzeigeTreiber().Call("ClearList", Tafel->Punkt);
  AnzeigeTreiber().Call("ShowList", fileName, Tafel->Punkt);
}
