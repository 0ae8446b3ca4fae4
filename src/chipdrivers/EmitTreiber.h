#pragma once
// emit devices: the 250 reader, the MTR, and those that send text. Nothing here sets or erases a device.

#include "chipdrivers/BaseChipTreiber.h"
#include "chipdrivers/EmitMessages.h"

#include <map>

class TEmitTreiber : public TBaseChipTreiber
{
public:
  explicit TEmitTreiber(const TChipTreiberCfg &cfg);

  int emTyp = em250;           // changed by SetLeseGeraet
  bool IsRadioControl = false; // a card that is read counts as a punch, as with ReceivingPunches
  bool ShowProgress = false;   // TFormMsg::DriverProgress tells how many messages ReadEmitagBAckup has got

  static const QList<MLText> &LeseGeraete();         // their names, by number
  void SetLeseGeraet(int typ);                       // closes the port
  bool EmitagCheckDeviceTyp() const;                 // false: the device that sends text is neither an ETS nor an ECB
  void SetSignal(const TControlCard &card) override; // the computer beeps
  TCardMemory ReadCardMemory(const TMemoryProgress &progress) override;
  void ReadEmitagBAckup(); // the device sends its memory again, which is queued like anything new
  bool IsReadingEmitagBAckup() const { return FMemorySilence.isActive(); }

private:
  QList<int> BaudRates() const override;
  QSerialPort::StopBits StopBits() const override
  {
    return emTyp == em250 ? QSerialPort::TwoStop : QSerialPort::OneStop;
  }
  bool Greet() override;
  void Receive(const QByteArray &bytes) override;
  void Pause() override;
  void Forget() override;

  void Handle(const TEmitMessage &message);
  void HandleCard(const TEmitMessage &message);
  void HandleDamaged(const TEmitMessage &message);
  void HandleStatus(const TEmitMessage &message);
  void HandlePunch(const TEmitMessage &message);
  void CountPackage(const TEmitMessage &message);
  void AskForMissing();
  void ReportMissedCard();
  bool IsRepeated(int chipNr);
  bool IsFromMemory(const TEmitMessage &message) const;
  bool IsLive(const TEmitMessage &message) const;
  void CheckUhr(const QDateTime &uhr);
  bool IsFalschesGeraet() const;
  QString FalschesGeraetText() const;
  void SendCommand(const QByteArray &command);
  void SendPackageCommand(const QByteArray &command, quint32 package);
  bool AskStatus();

  QByteArray FBytes;
  qsizetype FUnverstanden = 0; // bytes since the port was opened, while nothing in them was a message
  std::optional<TEmitMessage> FStatus;
  int FInsertions = 0;
  // The 250 reader repeats its message while the card lies on it.
  int FCardOnReader = 0;
  bool FIsCardMissed = false; // a card has begun and was not read
  bool FIsUhrGemeldet = false;
  QTimer FReaderSilence;
  // An MTR numbers its messages, so what was missed can be asked for.
  QString FMTR;
  quint32 FLastPackage = 0, FMemoryUpTo = 0;
  std::map<quint32, int> FMissing; // how often each was asked for
  QTimer FMissingSilence;
  // While the memory comes.
  std::optional<TCardMemory> FMemory;
  QTimer FMemorySilence;
  int FMemoryCount = 0;
};
