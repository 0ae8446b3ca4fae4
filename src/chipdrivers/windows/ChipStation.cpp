#include "chipdrivers/windows/ChipStation.h"

#include "chipdrivers/EmitTreiber.h"
#include "chipdrivers/SITreiber.h"
#include "eventdb/event/TolvaWKDaten.h"
#include "foundation/controls/Choice.h"
#include "foundation/controls/VNCombobox.h"
#include "foundation/messages/VNMessageDlgForm.h"
#include "foundation/settings/AppCfg.h"
#include "platform/windows/Feedback.h"
#include "shell/forms/FormCore.h"

#include <QAbstractItemView>

namespace {
constexpr int WatchInterval = 700;
constexpr int StartTries = 3; // a device that has just come may not be ours yet

void Call(const std::function<void()> &handler)
{
  if (handler)
    handler();
}
} // namespace

TChipStation::TChipStation(QWidget *window, const int &etappe)
    : TFormMessageReceiver<QObject>(window),
      FWindow(window),
      FEtappe(etappe)
{
  // Not Connect, which takes every argument: a queued call does not bring the signal's private one.
  const auto watch = [this] { RunGuarded([this] { WatchDevices(); }); };
  connect(&FWatch, &QTimer::timeout, this, watch, Qt::QueuedConnection);
}

TSITreiber *TChipStation::SITreiber() const
{
  return dynamic_cast<TSITreiber *>(FTreiber.get());
}

// --- controls

void TChipStation::BuildMenu(TBuild &menu)
{
  TBuild items =
      menu.SubMenu(VN(miChipSystem), VN(smChipSystem), "Chip-System", "Chip-System\\\\nStarten, Einstellungen")
          .Panel("gb_ChipSystem", "Chip-System");
  items.Item(VN(miCSCfg), "Einstellungen", "Einstellungen fuer das Chip-System", "", [this] { EditSettings(); });
  items.Item(VN(miCSRestart), "Starten", "Lesegeraet starten", "", [this] { Start(); });
  items.Item("hd_CSDevice", "Lesegeraet", "Eigenschaften der angeschlossenen Geraete", "",
             [this] { FTreiber->ShowDeviceInfo(); });
  BuildDeviceChoice(items);
}

void TChipStation::BuildDeviceChoice(TBuild &panel)
{
  constexpr int Letters = 32;
  panel.Add(VN(fld_CSDevice), "", "Lesegeraet");
  fld_CSDevice->setMinimumContentsLength(Letters);
  fld_CSDevice->setPlaceholderText(MLTranslate("Kein Chip-Geraet angeschlossen"));
  Connect(fld_CSDevice, &TVNCombobox::DropDown, this, [this] { UpdateChipDevices(); }); // one may be free by now
  Connect(fld_CSDevice, &QComboBox::activated, this, [this](int index) { ChooseDevice(index); });
}

static const QList<int> BaudRates{1200, 2400, 4800, 9600, 19200, 38400, 115200};
static constexpr int StdBaudRate = 38400;

void TChipStation::BuildBaudChoice(TBuild &panel)
{
  panel.Add(VN(fld_CSUseBaudManuell), "Baudrate manuell",
            "Stellen Sie hier die Baudrate manuell ein, falls sie nicht automatisch ermittelt werden kann.",
            [this] { BaudChanged(); });
  panel.Beside(VN(fld_CSBaud), "", "Baudrate des Geraets");
  for (const int rate : BaudRates)
    fld_CSBaud->addItem(QString::number(rate));
  Connect(fld_CSBaud, &QComboBox::activated, this, [this] { BaudChanged(); });
}

void TChipStation::ShowBaud()
{
  if (!fld_CSBaud)
    return;
  const QSignalBlocker filling(fld_CSUseBaudManuell);
  const int rate = FTreiber->aktDeviceBR;
  fld_CSUseBaudManuell->setChecked(rate > 0);
  fld_CSBaud->setCurrentIndex(int(BaudRates.indexOf(BaudRates.contains(rate) ? rate : StdBaudRate)));
  fld_CSBaud->setEnabled(rate > 0);
}

void TChipStation::BaudChanged()
{
  if (!FTreiber || FTreiber->IsWaiting())
    return;
  FTreiber->aktDeviceBR = fld_CSUseBaudManuell->isChecked() ? BaudRates[fld_CSBaud->currentIndex()] : -1;
  ShowBaud();
  StartDevice();
}

void TChipStation::BuildLed()
{
  FHint = FWindow->findChild<QLabel *>("stf_Hint");
  if (!FHint)
    return;
  TBuild status(FHint->parentWidget());
  status.Stretch();
  status.Add<TVNMenuSeparator>("sep_CSLed");
  status.Add(VN(CSLed), "", "", [this] { Start(); });
}

// --- begin and end

void TChipStation::Open(const TChipStationCfg &cfg)
{
  FCfg = cfg;
  BuildLed();
  const TChipTreiberCfg treiber{.Owner = this,
                                .IniDateiName = dynamic_cast<TFormCore &>(*FWindow).GetIniDateiName(),
                                .OwnerName = QString(FWindow->metaObject()->className()).mid(1),
                                .IsTiming = cfg.IsZeitnahme,
                                .Led = CSLed,
                                .emTyp = AppCfg->emitLeseGeraet};
  if (WKDaten->ChipSystem == 0 || cfg.IsZeitnahme)
    FTreiber = std::make_unique<TEmitTreiber>(treiber);
  else
    FTreiber = std::make_unique<TSITreiber>(treiber);
  FTreiber->KeepQuiet = true;
  FTreiber->ReceivingPunches = cfg.OnPunches || cfg.OnPunch;
  ShowBaud();
  UpdateChipDevices();
  FWatch.start(WatchInterval);
}

void TChipStation::AfterVisible()
{
  WKDaten->CheckChipOptions(miCSCfg, FEtappe, true);
  if (FCfg.StartsByItself)
    Start();
}

void TChipStation::Close()
{
  if (!FTreiber)
    return;
  FWatch.stop();
  Stop();
  FTreiber->ControlcardListe.clear(); // none of them was acknowledged
  FTreiber->WriteToIni();
}

// --- starting

QString TChipStation::TryStart()
{
  QString error;
  FTreiber->ClosePort();
  if (auto *emitTreiber = dynamic_cast<TEmitTreiber *>(FTreiber.get()))
    emitTreiber->SetLeseGeraet(AppCfg->emitLeseGeraet);
  try {
    FCfg.Connect ? FCfg.Connect() : FTreiber->ConnectStation();
    CSActive = true;
    FTriesLeft = 0;
    WriteHint({});
  } catch (const EStationError &failure) {
    error = QString::fromUtf8(failure.what());
    FTreiber->ClosePort();
  }
  Call(FCfg.OnChanged);
  return error;
}

bool TChipStation::Start()
{
  if (FTreiber->IsWaiting())
    return false;
  UpdateChipDevices();
  return StartDevice();
}

bool TChipStation::StartDevice()
{
  FIsStopped = false;
  FTriesLeft = 0;
  HideSubMenus(FWindow);
  if (const QString error = TryStart(); !error.isEmpty()) {
    ShowError(error);
    // It may come at once, and nobody but runners may be there to click the message away.
    ShowMessageDlgUntil([self = QPointer(this)] { return !self || self->FTreiber->IsPortOpen(); }, FWindow,
                        TVNMsgDlgTyp::mdtFehler, "Fehler", error);
    return false;
  }
  if (SITreiber() && !SITreiber()->AcceptsAnyMode && !SITreiber()->ReceivingPunches)
    SITreiber()->CheckAutosend();
  return true;
}

void TChipStation::Stop()
{
  FIsStopped = true;
  FTreiber->ClosePort();
}

void TChipStation::EditSettings()
{
  const bool wasOpen = FTreiber->IsPortOpen(), wasStopped = FIsStopped;
  const QPointer<TChipStation> self(this);
  Stop(); // no card is evaluated by settings that are about to change
  RunGuarded([this] { WKDaten->EditChipOptions(FWindow, miCSCfg, FEtappe, true, true); });
  if (!self)
    return;
  FIsStopped = wasStopped;
  RunGuarded([this] { Call(FCfg.OnSettings); });
  if (wasOpen || FCfg.StartsByItself)
    Start();
}

// --- devices

void TChipStation::UpdateChipDevices()
{
  FSeenDevices = ListSerialDevices();
  QStringList items;
  const int index = FTreiber->UpdateDeviceList(items, !FCfg.OffersAllDevices);
  if (!fld_CSDevice)
    return;
  fld_CSDevice->clear();
  fld_CSDevice->addItems(items);
  fld_CSDevice->setCurrentIndex(index);
}

void TChipStation::ChooseDevice(int index)
{
  if (FTreiber->IsWaiting())
    return UpdateChipDevices();
  FTreiber->UpdateaktDevice(index);
  if (FCfg.OnCard || FTreiber->ReceivingPunches)
    StartDevice();
}

void TChipStation::WatchDevices()
{
  if (!FWatch.isActive() || FTreiber->IsWaiting())
    return;
  if (ListSerialDevices() != FSeenDevices) {
    const bool wasOpen = FTreiber->IsPortOpen();
    UpdateChipDevices();
    if (wasOpen && !FTreiber->IsPortOpen())
      ShowError(MLTranslate("Die Verbindung ist unterbrochen. Pruefen Sie das Kabel."));
    FTriesLeft = StartTries;
    Call(FCfg.OnChanged);
  }
  // No other port stands in for a pulled cable: it would stay, and any port passes for a 250 reader.
  const bool isWanted = !FIsStopped && (CSActive || FCfg.StartsByItself) && !FTreiber->IsDevicePassedOver();
  if (!isWanted || FTreiber->IsPortOpen() || FTriesLeft == 0 || DeviceName().isEmpty())
    return;
  const bool isLastTry = --FTriesLeft == 0;
  if (const QString error = TryStart(); !error.isEmpty() && isLastTry)
    ShowError(error);
}

// --- what the driver tells

void TChipStation::HandleFormMessage(TFormMessage &message)
{
  if (message.Msg == TFormMsg::CardsQueued) {
    if (FCfg.OnPunch)
      TakeEachPunch();
    else
      FCfg.OnPunches ? TakePunches() : TakeCards();
  } else if (message.Msg == TFormMsg::DriverError) {
    if (!FTreiber->IsPortOpen())
      FTriesLeft = StartTries;
    RunGuarded([this] { ShowError(FTreiber->LastErrorText); });
  }
}

void TChipStation::TakeCards()
{
  if (std::exchange(FIsTakingCards, true))
    return;
  const QPointer<TChipStation> self(this);
  for (QList<TControlCard> &cards = FTreiber->ControlcardListe; !cards.isEmpty();) {
    const TControlCard card = FCfg.TakesEveryCard ? cards.takeFirst() : std::exchange(cards, {}).last();
    WriteHint({});
    FTreiber->ShowLED(ChipLSBusy);
    const bool isDone = !FCfg.OnCard || RunGuarded([&, onCard = FCfg.OnCard] { onCard(card); });
    if (!self)
      return;
    if (!isDone && !FCfg.TakesEveryCard) // the user is still at the last one
      cards.clear();
    FTreiber->ShowLED(ChipLSReady);
  }
  FIsTakingCards = false;
}

void TChipStation::TakePunches()
{
  const TStempelListe punches = std::exchange(FTreiber->PunchListe.LockList(), {});
  FTreiber->PunchListe.UnlockList();
  if (punches.empty())
    return;
  WriteHint({});
  RunGuarded([&] { FCfg.OnPunches(punches); });
}

void TChipStation::TakeEachPunch()
{
  if (std::exchange(FIsTakingCards, true))
    return;
  const QPointer<TChipStation> self(this);
  TBAseOnlineStempelList &queue = FTreiber->PunchListe;
  for (bool isDone = true; isDone && !FIsPaused && queue.GetCount() > 0;) {
    const TBaseOnlineStempel &punch = *queue.LockList().front(); // more may come behind it
    queue.UnlockList();
    isDone = RunGuarded([&] { FCfg.OnPunch(punch); });
    if (!self)
      return;
    if (isDone) {
      queue.ClearTempList(queue.LockList(), 1);
      queue.UnlockList();
    }
  }
  FIsTakingCards = false;
  Call(FCfg.OnQueue);
}

void TChipStation::Pause(bool on)
{
  FIsPaused = on;
  if (FTreiber)
    TakeEachPunch();
}

TChipStation::TWartende TChipStation::Wartende() const
{
  TWartende wartende;
  if (!FTreiber)
    return wartende;
  for (const auto &punch : FTreiber->PunchListe.LockList())
    ++(punch->opTyp == opOhneChip ? wartende.Zeiten : wartende.Stempel);
  FTreiber->PunchListe.UnlockList();
  return wartende;
}

void TChipStation::ShowError(const QString &text)
{
  Beep(TBeep::Error);
  WriteHint(text.simplified() + "  " + QTime::currentTime().toString("HH:mm:ss"));
  if (FCfg.OnError)
    FCfg.OnError(text);
}

void TChipStation::WriteHint(const QString &text)
{
  if (FHint && (!text.isEmpty() || FHint->text() == FHintText)) // what the window wrote there is its own
    FHint->setText(text);
  FHintText = text;
}
