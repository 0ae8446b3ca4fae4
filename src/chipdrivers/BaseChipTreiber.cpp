/*
 * Drives a chip station on a serial port: it finds the device, opens the port and passes the bytes
 * that arrive to Receive. They come in through ReadPort, called by the port's signal or by DoIdle
 * while a call waits. Cards and punches are queued, and the owner learns of them by a posted
 * message. ConnectStation holds a TWaiting, which admits one waiting call at a time, and WaitFor
 * runs an event loop that Activity wakes. FIsLost tells a broken connection from a port closed on
 * purpose.
 */
#include "chipdrivers/BaseChipTreiber.h"

#include "foundation/controls/Buttons.h"
#include "foundation/messages/MessageDlg.h"
#include "platform/files/IniFile.h"
#include "platform/windows/FormMessages.h"
#include "scoring/ChipSatz.h"

#include <QDeadlineTimer>
#include <QEventLoop>
#include <QLoggingCategory>
#include <QThread>
#include <poll.h>

namespace {
Q_LOGGING_CATEGORY(Trace, "station", QtInfoMsg)

constexpr int PauseTime = 500, MomentMs = 10, MomentTries = 30;

QString ListText(const TSerialDevice &device, TPortAccess access)
{
  QString text = device.Name;
  if (!device.Description.isEmpty())
    text += " - " + device.Description;
  return access == TPortAccess::Free ? text : text + " (" + MLTranslate(PortAccessText(access)) + ")";
}

template <class TCondition> int IndexOf(const QList<TSerialDevice> &devices, TCondition condition)
{
  const auto found = std::find_if(devices.begin(), devices.end(), condition);
  return found == devices.end() ? -1 : int(found - devices.begin());
}

// With no events asked for, poll reports only hang-up, error or an invalid handle, and the zero
// timeout makes it return at once. A port in order gives 0.
bool IsHungUp(const QSerialPort &port)
{
  pollfd state{port.handle(), 0, 0};
  return poll(&state, 1, 0) > 0;
}

MLText LedHint(TChipLEDSTatus status)
{
  switch (status) {
  case ChipLSReady:
    return "Lesegeraet ist bereit";
  case ChipLSClosed:
    return "Lesegeraet ist nicht verbunden. Ein Klick startet es.";
  case ChipLSReceive:
    return "Nur Empfang moeglich";
  default:
    return "Lesegeraet arbeitet";
  }
}
} // namespace

void TControlCard::ReadInto(TChipSatz &satz) const
{
  if (SI())
    satz.ReadFromSIKarte(*SI());
  else
    satz.ReadFromECard(*Emit());
}

TBaseChipTreiber::TBaseChipTreiber(const TChipTreiberCfg &cfg)
    : FCfg(cfg)
{
  Debugging = Trace().isDebugEnabled();
  if (!cfg.IniDateiName.isEmpty()) {
    const TIniFile ini(cfg.IniDateiName);
    FChosen.Name = ini.ReadString(Section(), "Port");
    FChosen.Identity = ini.ReadString(Section(), "Device");
    aktDeviceBR = ini.ReadInteger(Section(), "Baudrate", -1);
  }
  SetStatusbarLED(cfg.Led);
  Connect(&FPort, &QSerialPort::readyRead, this, [this] { ReadPort(); });
  Connect(&FPort, &QSerialPort::errorOccurred, this, &TBaseChipTreiber::PortError);
  OnSilence(FPause, PauseTime, [this] {
    Pause();
    emit Activity();
  });
}

// FPort is a member and is destroyed after this body; by then its signals must no longer reach an
// object that is half gone.
TBaseChipTreiber::~TBaseChipTreiber()
{
  FPort.disconnect(this);
}

QString TBaseChipTreiber::Section() const
{
  return FCfg.OwnerName + (FCfg.IsTiming ? "_TimeTaking" : "_ChipSystem");
}

void TBaseChipTreiber::WriteToIni() const
{
  TIniFile ini(FCfg.IniDateiName);
  ini.WriteString(Section(), "Port", FChosen.Name);
  ini.WriteString(Section(), "Device", FChosen.Identity);
  ini.WriteInteger(Section(), "Baudrate", aktDeviceBR);
}

QWidget *TBaseChipTreiber::Window() const
{
  QObject *owner = FCfg.Owner;
  while (owner && !owner->isWidgetType())
    owner = owner->parent();
  return static_cast<QWidget *>(owner);
}

// --- devices

TPortAccess TBaseChipTreiber::AccessOf(const TSerialDevice &device) const
{
  return IsPortOpen() && device == FDevice ? TPortAccess::Free : ProbePort(device);
}

// Picks the device in steps: the one in use, the chosen identity, the chosen name, one that has
// come since, any free one, and last the first in the list even if it is taken. The steps between
// the first and the last take free devices only. An empty list gives -1, and SetDevice then clears
// the device.
int TBaseChipTreiber::UpdateDeviceList(QStringList &items, bool sportIdentUsbOnly)
{
  FDevices = ListSerialDevices();
  if (sportIdentUsbOnly && HasUsbStations())
    FDevices.removeIf([](const TSerialDevice &device) { return !device.IsSportIdent; });
  items.clear();
  for (const TSerialDevice &device : std::as_const(FDevices))
    items += ListText(device, AccessOf(device));

  const auto firstFree = [this](const auto &condition) {
    return IndexOf(FDevices,
                   [&](const auto &device) { return condition(device) && AccessOf(device) == TPortAccess::Free; });
  };
  const auto hasName = [this](const TSerialDevice &device) { return device.Name == FChosen.Name; };
  int index = IsPortOpen() ? int(FDevices.indexOf(FDevice)) : -1; // a station at work stays
  if (index < 0 && !FChosen.Identity.isEmpty())
    index = firstFree([this](const TSerialDevice &device) { return device.Identity == FChosen.Identity; });
  if (index < 0)
    index = firstFree(hasName);
  if (index < 0 && !FPassedOver.isEmpty()) // without a serial number, it is the one that has come since
    index = firstFree([this](const TSerialDevice &device) { return !FPassedOver.contains(device); });
  if (index < 0)
    index = FindFreeDevice(IndexOf(FDevices, hasName));
  if (index < 0 && !FDevices.isEmpty())
    index = 0;
  SetDevice(index);
  return index;
}

// Goes round the list once from start. With four devices and start 2 it tries 2, 3, 0, 1; a start
// of -1 counts as 0, and an empty list never reaches the division.
int TBaseChipTreiber::FindFreeDevice(int start)
{
  for (int i = 0; i < FDevices.size(); ++i)
    if (const int index = (qMax(start, 0) + i) % int(FDevices.size()); AccessOf(FDevices[index]) == TPortAccess::Free) {
      SetDevice(index);
      return index;
    }
  return -1;
}

// An index outside the list, such as -1, gives an empty device from value(). A change of device
// closes the port first, because the open port belongs to the old one.
void TBaseChipTreiber::SetDevice(int index)
{
  if (FDevices.value(index) != FDevice && IsPortOpen())
    ClosePort();
  FDevice = FDevices.value(index);
  aktDeviceName = FDevice.Name;
}

void TBaseChipTreiber::UpdateaktDevice(int index)
{
  SetDevice(index);
  Remember();
}

// Keeps the other devices present at this moment in FPassedOver. With A and B there and A chosen,
// it holds B; if later only B and C are there, UpdateDeviceList can take C for the station that
// was plugged in anew.
void TBaseChipTreiber::Remember()
{
  if (FDevice.Name.isEmpty())
    return;
  FChosen = FDevice;
  FPassedOver = FDevices;
  FPassedOver.removeAll(FDevice);
}

void TBaseChipTreiber::ShowDeviceInfo() const
{
  QStringList lines;
  for (const TSerialDevice &device : FDevices) {
    const TPortAccess access = AccessOf(device);
    QStringList parts{ListText(device, access), device.Location, device.Identity,
                      MLTranslate(PortAccessAdvice(access))};
    parts.removeAll(QString());
    lines += parts.join('\n');
  }
  MeldungDlg(Window(), "Lesegeraet",
             lines.isEmpty() ? MLTranslate("Kein Chip-Geraet angeschlossen") : lines.join("\n\n"));
}

// --- the port

void TBaseChipTreiber::PresetComPort()
{
  SetBaudRate(aktDeviceBR > 0 ? aktDeviceBR : BaudRates().first());
}

// A refused permission is tried up to 30 times with 10 ms between, about 0.3 seconds in all; other
// errors fail at once.
void TBaseChipTreiber::OpenPort()
{
  if (IsPortOpen())
    return;
  if (FDevice.Location.isEmpty())
    throw EStationError(MLTranslate("Kein Chip-Geraet angeschlossen") + ".\n" +
                        MLTranslate("Stecken Sie das USB-Kabel der Station an diesen Computer."));
  FPort.setPortName(FDevice.Location);
  FPort.setStopBits(StopBits());
  // Another window or program that looks which devices are free has it for a moment.
  for (int tries = MomentTries; !FPort.open(QIODevice::ReadWrite); QThread::msleep(MomentMs))
    if (FPort.error() != QSerialPort::PermissionError || --tries == 0)
      Fail(MLTranslate(PortAccessAdvice(ProbePort(FDevice))));
  FPort.clear();
  FIsLost = false;
}

// Also runs through when the port is already closed, to reset the state and the LED. FIsLost is
// left alone, because WaitFor, woken by Activity, reads it to choose between Abort and an error
// message.
void TBaseChipTreiber::ClosePort()
{
  if (IsPortOpen())
    FPort.close();
  FIsListening = false;
  FPause.stop();
  Forget();
  ShowLED(ChipLSClosed);
  emit Activity();
}

void TBaseChipTreiber::PortError(QSerialPort::SerialPortError error)
{
  const bool isBroken =
      error == QSerialPort::ResourceError || error == QSerialPort::ReadError || error == QSerialPort::WriteError;
  if (!isBroken || !IsPortOpen())
    return;
  // Qt also takes it for an error, and stops listening, when DoIdle has taken the bytes that the event loop had seen.
  if (error != QSerialPort::WriteError && !IsHungUp(FPort)) {
    FPort.peek(1); // makes it listen again
    return;
  }
  // One failure can raise several errors; only the first queues the call. The test inside is
  // needed because OpenPort may have cleared FIsLost before it runs.
  if (std::exchange(FIsLost, true))
    return;
  QTimer::singleShot(0, this, Guarded([this] { // not while the port is at work
                       if (FIsLost && IsPortOpen())
                         LoseStation();
                     }));
}

void TBaseChipTreiber::LoseStation()
{
  // Has to be set before ClosePort, whose Activity wakes a waiting call.
  FIsLost = true;
  ClosePort();
  if (!FIsWaiting) // else that call tells
    ReportError(cfKommunikation, MLTranslate("Die Verbindung ist unterbrochen. Pruefen Sie das Kabel."));
}

void TBaseChipTreiber::Send(const QByteArray &bytes)
{
  if (!IsPortOpen())
    return;
  if (Debugging)
    WritetoProtokoll("> " + QString::fromLatin1(bytes.toHex(' ')));
  FPort.write(bytes);
  FPort.flush(); // now, whatever the owner does next
}

void TBaseChipTreiber::ReadPort()
{
  if (!IsPortOpen() || FPort.bytesAvailable() == 0)
    return;
  const QByteArray bytes = FPort.readAll();
  if (Debugging)
    WritetoProtokoll("< " + QString::fromLatin1(bytes.toHex(' ')));
  // Started before Receive, so that a ClosePort from in there can still stop it.
  FPause.start();
  Receive(bytes);
  emit Activity();
}

void TBaseChipTreiber::DoIdle()
{
  if (IsPortOpen())
    FPort.waitForReadyRead(0);
  ReadPort();
}

// --- waiting

TBaseChipTreiber::TWaiting::TWaiting(TBaseChipTreiber *treiber)
    : FTreiber(treiber)
{
  // Two waits at once could take each other's answers. Abort leaves before this object is
  // complete, so its destructor does not run and the flag of the first wait stays set.
  if (std::exchange(treiber->FIsWaiting, true))
    Abort();
  treiber->ShowLED(ChipLSBusy);
}

TBaseChipTreiber::TWaiting::~TWaiting()
{
  if (!FTreiber)
    return;
  FTreiber->FIsWaiting = false;
  FTreiber->ShowLED(ChipLSReady);
  FTreiber->AfterWaiting();
}

// True as soon as the condition holds, false when the time is up. The port is read and the
// condition tested before the deadline, so even 0 ms gives one try. The driver may be deleted
// while the event loop runs, so self is tested before a member is touched again.
bool TBaseChipTreiber::WaitFor(const std::function<bool()> &condition, int milliseconds)
{
  const QPointer<TBaseChipTreiber> self(this);
  QEventLoop loop;
  QTimer timeout;
  timeout.setSingleShot(true);
  connect(&timeout, &QTimer::timeout, &loop, &QEventLoop::quit);
  connect(this, &TBaseChipTreiber::Activity, &loop, &QEventLoop::quit);
  connect(this, &QObject::destroyed, &loop, &QEventLoop::quit);
  for (const QDeadlineTimer deadline(milliseconds);;) {
    if (!self || (!IsPortOpen() && !FIsLost))
      Abort();
    if (!IsPortOpen())
      Fail(MLTranslate("Die Verbindung ist unterbrochen. Pruefen Sie das Kabel."), cfKommunikation);
    DoIdle();
    if (condition())
      return true;
    if (deadline.hasExpired())
      return false;
    timeout.start(int(deadline.remainingTime()));
    if (loop.exec() < 0) // the program ends
      Abort();
  }
}

// The callback may delete the driver, so its result is held in a local and self is tested before
// returning. An empty callback counts as going on.
bool TBaseChipTreiber::Progress(const TMemoryProgress &progress, int done, int total)
{
  const QPointer<TBaseChipTreiber> self(this);
  const bool goesOn = !progress || progress(done, total);
  if (!self)
    Abort();
  return goesOn;
}

// The timer is captured by reference and has to live as long as its connection. When the time is
// up the port is asked once more, since bytes may have waited while the event loop was busy; only
// real silence calls the handler.
void TBaseChipTreiber::OnSilence(QTimer &timer, int milliseconds, const std::function<void()> &handler)
{
  timer.setInterval(milliseconds);
  timer.setSingleShot(true);
  Connect(&timer, &QTimer::timeout, this, [this, &timer, handler] {
    timer.start(); // runs on when something has come, unless that stops it
    if (IsPortOpen() && FPort.waitForReadyRead(0))
      return;
    timer.stop();
    handler();
  });
}

// --- the station

void TBaseChipTreiber::ConnectStation()
{
  const TWaiting waiting(this);
  OpenPort();
  // Shown again because ShowLED turns the busy state into closed while the port is not open, as it
  // may have been in TWaiting.
  ShowLED(ChipLSBusy);
  try {
    const QList<int> rates = aktDeviceBR > 0 ? QList<int>{aktDeviceBR} : BaudRates();
    const auto answers = [this](int rate) {
      SetBaudRate(rate);
      return Greet();
    };
    // none_of stops at the first rate that gets an answer, so the port keeps that rate.
    if (std::none_of(rates.begin(), rates.end(), answers))
      Fail(MLTranslate("Das Geraet antwortet nicht."));
  } catch (const EStationError &) {
    ClosePort();
    throw;
  }
  Remember();
}

void TBaseChipTreiber::Listen()
{
  ClosePort();
  PresetComPort();
  OpenPort();
  // ClosePort clears this flag, so it is set after that call, and before ShowLED, which depends on
  // it.
  FIsListening = true;
  ShowLED(ChipLSReceive);
  Remember();
}

void TBaseChipTreiber::QueueCard(const TControlCard &card)
{
  ControlcardListe += card;
  PostFormMessage(FCfg.Owner, TFormMsg::CardsQueued, 0, this);
}

void TBaseChipTreiber::QueuePunch(std::unique_ptr<TBaseOnlineStempel> stempel)
{
  if (FCfg.IsTiming) {
    auto time = std::make_unique<TTimeOnlineStempel>();
    // The assignment through the base type copies just the common part; what a derived punch holds
    // beyond it is dropped.
    static_cast<TBaseOnlineStempel &>(*time) = *stempel;
    stempel = std::move(time);
  }
  PunchListe.Add(std::move(stempel));
  PostFormMessage(FCfg.Owner, TFormMsg::CardsQueued, FCfg.IsTiming, this);
}

void TBaseChipTreiber::PostProgress(int count)
{
  PostFormMessage(FCfg.Owner, TFormMsg::DriverProgress, count, this);
}

// --- what the user is told

void TBaseChipTreiber::SetStatusbarLED(TVNCSLed *led)
{
  FLed = led;
  ShowLED(FLedStatus);
}

void TBaseChipTreiber::ShowLED(TChipLEDSTatus status)
{
  // It never promises what the port cannot keep.
  FLedStatus = !IsPortOpen() ? ChipLSClosed : status == ChipLSReady && FIsListening ? ChipLSReceive : status;
  if (!FLed)
    return;
  FLed->SetLedStatus(FLedStatus);
  FLed->setToolTip(MLTranslate(LedHint(FLedStatus)));
}

QString TBaseChipTreiber::GetChipFehlerText(int code, const QString &befehl) const
{
  const QString text = code == cfLesefehler        ? MLTranslate("Lesefehler")
                       : code == cfKommunikation   ? MLTranslate("Kommunikationsfehler")
                       : code == cfBefehlUnbekannt ? MLTranslate("Befehl unbekannt") + ": " + befehl
                       : code == cfNichtBereit     ? MLTranslate("nicht bereit")
                       : code == cfUhr             ? MLTranslate("Die Uhr geht anders als die des Computers")
                                                   : MLTranslate("Allgemeiner Fehler, Code:") + QString::number(code);
  return aktDeviceName + ": " + text;
}

QString TBaseChipTreiber::ErrorText(int code, const QString &advice) const
{
  return GetChipFehlerText(code) + (advice.isEmpty() ? QString() : ".\n" + advice);
}

void TBaseChipTreiber::Fail(const QString &advice, int code) const
{
  throw EStationError(ErrorText(code, advice));
}

void TBaseChipTreiber::ReportError(int code, const QString &advice)
{
  LastErrorCode = code;
  LastErrorText = ErrorText(code, advice);
  if (KeepQuiet)
    return PostFormMessage(FCfg.Owner, TFormMsg::DriverError, code, this);
  // While a dialog is pending or open, later errors only replace the code and text. The text is
  // read when the dialog opens, so of several errors before that the last one is shown.
  if (std::exchange(FIsShowingError, true))
    return;
  // Later: the port delivers nothing while its own handler runs.
  QTimer::singleShot(0, this, Guarded([self = QPointer<TBaseChipTreiber>(this)] {
                       FehlerDlg(self->Window(), QString(self->LastErrorText));
                       // The driver may be gone by the time the dialog is closed.
                       if (self)
                         self->FIsShowingError = false;
                     }));
}

void TBaseChipTreiber::WritetoProtokoll(const QString &line)
{
  qCDebug(Trace).noquote() << aktDeviceName << line;
}

void TBaseChipTreiber::LogUnknown(const QByteArray &bytes) const
{
  qCInfo(Trace).noquote() << aktDeviceName << "not understood:" << bytes.toHex(' ');
}
