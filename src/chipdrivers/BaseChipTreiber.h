#pragma once
// What the drivers for SportIdent and emit share: the port and its device, the queues, errors, the status light.
// Windows have their driver from TChipStation.
//
// A driver queues a complete card and is silent. The beep tells the runner that he may go, so only the owner gives it,
// by SetSignal, when the card is stored.
//
// A call that waits for the station lets events run. It ends with the silent abort when the driver is gone or its port
// was closed meanwhile, or when another call is waiting already.

#include "chipdrivers/OnlineStempel.h"
#include "chipdrivers/SerialDevices.h"
#include "platform/windows/Abort.h"
#include "scoring/ControlCard.h"

#include <QPointer>
#include <QSerialPort>
#include <QTimer>
#include <variant>

class TChipSatz;
class TVNCSLed;

enum TChipLEDSTatus { ChipLSReady, ChipLSClosed, ChipLSBusy, ChipLSReceive, ChipLSPoll };
enum TChipFehler { cfLesefehler = 1, cfKommunikation = 2, cfBefehlUnbekannt = 3, cfNichtBereit = 4, cfUhr = 5 };

// A card of either system.
struct TControlCard {
  std::variant<TSIControlCard, TEmitControlCard> Card;
  int Insertion = 0; // which time that a card was put into this station; 0 = from a memory

  const TSIControlCard *SI() const { return std::get_if<TSIControlCard>(&Card); }
  const TEmitControlCard *Emit() const { return std::get_if<TEmitControlCard>(&Card); }
  int ChipNr() const { return SI() ? SI()->ChipNr : Emit()->ChipNr; }
  void ReadInto(TChipSatz &satz) const;
};

struct TCardMemory {
  QList<TControlCard> Cards; // the oldest first
  int Incomplete = 0;        // what made no whole card: tell the user
};

// Told how far the reading of a memory is; total 0 = unknown. False cancels it, with the silent abort.
using TMemoryProgress = std::function<bool(int done, int total)>;

// The station does not do what was asked of it. The message is translated.
class EStationError : public EUserError
{
public:
  explicit EStationError(const QString &message)
      : FMessage(message.toUtf8())
  {
  }
  const char *what() const noexcept override { return FMessage.constData(); }

private:
  QByteArray FMessage;
};

inline constexpr int Tries = 3, AnswerTime = 1000; // for each question to a station

struct TChipTreiberCfg {
  QObject *Owner = nullptr; // gets TFormMsg::CardsQueued, DriverError and DriverProgress
  QString IniDateiName;
  QString OwnerName;     // the section of the settings is this and "_ChipSystem" or "_TimeTaking"
  bool IsTiming = false; // its punches are TTimeOnlineStempel
  TVNCSLed *Led = nullptr;
  int emTyp = 0;
};

class TBaseChipTreiber : public QObject, public IChipProtokoll
{
  Q_OBJECT
public:
  ~TBaseChipTreiber() override;

  QList<TControlCard> ControlcardListe; // the owner takes them out
  TBAseOnlineStempelList PunchListe;
  bool ReceivingPunches = false; // punches are queued instead of cards
  bool KeepQuiet = false;        // errors are posted to the owner instead of shown
  int LastErrorCode = 0;
  QString LastErrorText; // with the device's name, and what to do
  QString aktDeviceName; // empty = there is none
  int aktDeviceBR = -1;  // -1 = automatic

  // --- devices
  // The texts for a list; answers the index of the current device, -1 when there is none. That is the one last chosen,
  // under whatever name it has now, else the first that is free.
  int UpdateDeviceList(QStringList &items, bool sportIdentUsbOnly = false);
  void UpdateaktDevice(int index); // the user has chosen this one of the list
  int FindFreeDevice(int start);   // makes it the current one; -1 = none
  bool IsDevicePassedOver() const { return FPassedOver.contains(FDevice); }
  void ShowDeviceInfo() const;
  void WriteToIni() const;

  // --- the port
  void PresetComPort(); // aktDeviceBR, or the rate of the chip system
  void SetBaudRate(int rate) { FPort.setBaudRate(rate); }
  void OpenPort(); // throws EStationError
  void ClosePort();
  bool IsPortOpen() const { return FPort.isOpen(); }
  bool IsWaiting() const { return FIsWaiting; } // a call waits for the station
  void DoIdle();                                // handles what has arrived, now

  // --- the station
  void ConnectStation(); // opens the port and makes sure that the station can do its work; throws EStationError
  void Listen();         // says nothing to the station and hears what it sends by itself; throws EStationError
  // Acknowledges the card, when it still lies in the station.
  virtual void SetSignal(const TControlCard &card) = 0;
  // All cards that the connected station remembers; none of them is queued. Throws EStationError.
  virtual TCardMemory ReadCardMemory(const TMemoryProgress &progress) = 0;

  void SetStatusbarLED(TVNCSLed *led);
  void ShowLED(TChipLEDSTatus status);
  QString GetChipFehlerText(int code, const QString &befehl = {}) const;
  void WritetoProtokoll(const QString &line) override; // QT_LOGGING_RULES=station.debug=true shows it

signals:
  void Activity(); // something that a waiting call may wait for

protected:
  explicit TBaseChipTreiber(const TChipTreiberCfg &cfg);

  virtual QList<int> BaudRates() const = 0; // in the order in which they are tried
  virtual QSerialPort::StopBits StopBits() const { return QSerialPort::OneStop; }
  virtual bool Greet() = 0; // false: no answer at this rate
  virtual void Receive(const QByteArray &bytes) = 0;
  virtual void Pause() = 0;  // no byte for half a second: what is unfinished stays so
  virtual void Forget() = 0; // the port was closed
  virtual void AfterWaiting() {}
  virtual bool HasUsbStations() const { return false; } // that can be told from other devices

  // For the time of a call that waits.
  class TWaiting
  {
  public:
    explicit TWaiting(TBaseChipTreiber *treiber);
    ~TWaiting();
    Q_DISABLE_COPY(TWaiting)

  private:
    const QPointer<TBaseChipTreiber> FTreiber;
  };
  bool WaitFor(const std::function<bool()> &condition, int milliseconds);
  bool Progress(const TMemoryProgress &progress, int done, int total);
  // A timer for "nothing has come". What came while the program was busy is handled first, and may stop or restart it.
  void OnSilence(QTimer &timer, int milliseconds, const std::function<void()> &handler);

  void Send(const QByteArray &bytes);
  void QueueCard(const TControlCard &card);
  void QueuePunch(std::unique_ptr<TBaseOnlineStempel> stempel);
  void PostProgress(int count);
  void ReportError(int code, const QString &advice = {});
  void LoseStation();
  [[noreturn]] void Fail(const QString &advice = {}, int code = cfNichtBereit) const;
  void LogUnknown(const QByteArray &bytes) const; // for a user to send in
  QWidget *Window() const;

private:
  void ReadPort();
  void PortError(QSerialPort::SerialPortError error);
  void Remember();
  void SetDevice(int index);
  TPortAccess AccessOf(const TSerialDevice &device) const;
  QString ErrorText(int code, const QString &advice) const;
  QString Section() const;

  const TChipTreiberCfg FCfg;
  QSerialPort FPort;
  QTimer FPause;
  QPointer<TVNCSLed> FLed;
  TChipLEDSTatus FLedStatus = ChipLSClosed;
  QList<TSerialDevice> FDevices; // as last listed
  TSerialDevice FDevice, FChosen;
  QList<TSerialDevice> FPassedOver; // those that were there too when it was chosen
  bool FIsListening = false, FIsWaiting = false, FIsLost = false, FIsShowingError = false;
};
