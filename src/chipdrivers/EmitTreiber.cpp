#include "chipdrivers/EmitTreiber.h"

#include "chipdrivers/Bytes.h"
#include "platform/windows/Feedback.h"

namespace {
constexpr int SilenceTime = 2000;
}

TEmitTreiber::TEmitTreiber(const TChipTreiberCfg &cfg)
    : TBaseChipTreiber(cfg)
{
  SetLeseGeraet(cfg.emTyp);
  OnSilence(FReaderSilence, SilenceTime, [this] { FCardOnReader = 0; });
  OnSilence(FMemorySilence, SilenceTime, [this] { emit Activity(); });
  OnSilence(FMissingSilence, AnswerTime, [this] { AskForMissing(); });
}

void TEmitTreiber::SetLeseGeraet(int typ)
{
  ClosePort();
  emTyp = typ;
  PresetComPort();
}

const QList<MLText> &TEmitTreiber::LeseGeraete()
{
  static const QList<MLText> namen{"250-Leser",
                                   "MTR",
                                   "ETR (nicht unterstuetzt)",
                                   "RTR (nicht unterstuetzt)",
                                   "Online-Posten (nicht unterstuetzt)",
                                   "eScan, ECU, ETS, ECB"};
  return namen;
}

QList<int> TEmitTreiber::BaudRates() const
{
  return emTyp == emText ? QList<int>{115200, 9600} : QList<int>{9600};
}

void TEmitTreiber::Forget()
{
  FBytes.clear();
  FUnverstanden = 0;
  FStatus.reset();
  FCardOnReader = 0;
  FIsCardMissed = FIsUhrGemeldet = false;
  FMemorySilence.stop();
  FMissingSilence.stop();
}

// --- commands

void TEmitTreiber::SendCommand(const QByteArray &command)
{
  constexpr int BetweenBytes = 6;
  if (emTyp != emText)
    return Send(command);
  for (const char byte : QByteArray(command + "\r\n")) {
    Send(QByteArray(1, byte));
    WaitFor([] { return false; }, BetweenBytes);
  }
}

void TEmitTreiber::SendPackageCommand(const QByteArray &command, quint32 package)
{
  Send(command + BytesOf({package, package >> 8, package >> 16, package >> 24}));
}

bool TEmitTreiber::AskStatus()
{
  FStatus.reset();
  for (int i = 0; i < Tries && !FStatus; ++i) {
    SendCommand("/ST");
    WaitFor([this] { return FStatus.has_value(); }, AnswerTime);
  }
  return FStatus.has_value();
}

bool TEmitTreiber::Greet()
{
  if (emTyp != em250 && emTyp != emMTR && emTyp != emText)
    Fail(
        MLTranslate("Fuer ETR, RTR und Online-Posten ist kein Protokoll bekannt. Waehlen Sie ein anderes Lesegeraet."));
  return emTyp == em250 || AskStatus(); // the 250 reader only talks
}

bool TEmitTreiber::EmitagCheckDeviceTyp() const
{
  return emTyp != emText || (FStatus && (FStatus->Device.contains("ETS") || FStatus->Device.contains("ECB")));
}

void TEmitTreiber::SetSignal(const TControlCard &card)
{
  DoIdle();
  if (card.Insertion == FInsertions) // else the next runner would take it for his
    Beep();
}

// --- messages

void TEmitTreiber::Receive(const QByteArray &bytes)
{
  FBytes += bytes;
  if (FUnverstanden >= 0)
    FUnverstanden += bytes.size();
  for (const TEmitMessage &message : CutEmitMessages(emTyp, FBytes, false))
    Handle(message);
  if (!FMissing.empty())
    FMissingSilence.start();
}

void TEmitTreiber::Pause()
{
  for (const TEmitMessage &message : CutEmitMessages(emTyp, FBytes, true))
    Handle(message);
  if (IsFalschesGeraet() && !FIsCardMissed)
    ReportError(cfKommunikation, FalschesGeraetText());
  if (std::exchange(FIsCardMissed, false))
    ReportMissedCard();
}

bool TEmitTreiber::IsFalschesGeraet() const
{
  constexpr int noise = 10; // of a cable that is plugged in
  return FUnverstanden > noise;
}

QString TEmitTreiber::FalschesGeraetText() const
{
  return MLTranslate("Kein Chip wird gelesen: Das Geraet ist kein \"%1\". Waehlen Sie den "
                     "richtigen Typ unter Chip-System, Einstellungen.")
      .arg(MLTranslate(LeseGeraete().value(emTyp)));
}

void TEmitTreiber::ReportMissedCard()
{
  ReportError(cfLesefehler, MLTranslate("Der Chip konnte nicht gelesen werden. Bitte noch einmal auflegen."));
}

void TEmitTreiber::Handle(const TEmitMessage &message)
{
  if (message.Kind != TEmitMessage::Damaged)
    FUnverstanden = -1;
  if (message.Kind == TEmitMessage::Status)
    return HandleStatus(message);
  if (FMemorySilence.isActive()) {
    FMemorySilence.start();
    ++FMemoryCount;
    if (ShowProgress)
      PostProgress(FMemoryCount);
  }
  if (message.Kind == TEmitMessage::Card)
    HandleCard(message);
  else if (message.Kind == TEmitMessage::Damaged)
    HandleDamaged(message);
  else if (message.Kind == TEmitMessage::Unknown)
    LogUnknown(message.Text);
  else if (ReceivingPunches || IsRadioControl)
    HandlePunch(message);
}

void TEmitTreiber::HandleStatus(const TEmitMessage &message)
{
  FStatus = message;
  CheckUhr(message.Karte.TimeStamp);
  if (emTyp != emMTR)
    return;
  if (std::exchange(FMTR, message.Device) != message.Device || message.Package < FLastPackage) {
    FLastPackage = message.Package;
    FMemoryUpTo = 0;
    FMissing.clear();
  } else if (message.Package > FLastPackage) { // it has read cards while the cable was out
    SendPackageCommand("/SB", FLastPackage + 1);
  }
}

void TEmitTreiber::CountPackage(const TEmitMessage &message)
{
  constexpr quint32 WidestGap = 1000; // beyond that the MTR counts anew
  if (message.Device != FMTR)
    return;
  FMissing.erase(message.Package);
  if (message.Package <= FLastPackage)
    return;
  if (message.Package - FLastPackage <= WidestGap)
    while (++FLastPackage < message.Package)
      FMissing.try_emplace(FLastPackage);
  FLastPackage = message.Package;
}

void TEmitTreiber::AskForMissing()
{
  if (FMissing.empty())
    return;
  if (auto &[package, asked] = *FMissing.begin(); ++asked <= Tries) {
    SendPackageCommand("/GB", package);
  } else {
    FMissing.erase(FMissing.begin());
    ReportMissedCard();
  }
  FMissingSilence.start();
}

bool TEmitTreiber::IsRepeated(int chipNr)
{
  if (emTyp != em250 || chipNr != FCardOnReader)
    return false;
  FReaderSilence.start();
  return true;
}

bool TEmitTreiber::IsFromMemory(const TEmitMessage &message) const
{
  return emTyp == emMTR ? message.Package <= FMemoryUpTo : FMemory.has_value();
}

// Read just now, and not while the cable was out.
bool TEmitTreiber::IsLive(const TEmitMessage &message) const
{
  if (emTyp == emMTR)
    return message.Package > FLastPackage && FStatus && message.Package > FStatus->Package;
  return !FMemorySilence.isActive();
}

void TEmitTreiber::CheckUhr(const QDateTime &uhr)
{
  constexpr int MostSeconds = 60;
  if (!uhr.isValid() || qAbs(uhr.secsTo(QDateTime::currentDateTime())) <= MostSeconds ||
      std::exchange(FIsUhrGemeldet, true))
    return;
  ReportError(cfUhr, MLTranslate("Sie zeigt %1. Nach ihr gehen alle Zeiten der Chips: Stellen Sie sie nach der Uhr am "
                                 "Start.")
                         .arg(uhr.toString("dd.MM.yyyy HH:mm:ss")));
}

void TEmitTreiber::HandleCard(const TEmitMessage &message)
{
  FIsCardMissed = false;
  if (IsRepeated(message.Karte.ChipNr))
    return;
  if (IsLive(message))
    CheckUhr(message.Karte.TimeStamp);
  FCardOnReader = message.Karte.ChipNr;
  FReaderSilence.start();
  if (emTyp == emMTR)
    CountPackage(message);
  if (!IsFromMemory(message)) {
    if (ReceivingPunches || IsRadioControl)
      HandlePunch(message);
    else
      QueueCard({message.Karte, ++FInsertions});
  } else if (FMemory) { // an MTR cannot be stopped: after a cancel the rest goes nowhere
    FMemory->Cards += {message.Karte};
    if (emTyp == emMTR && message.Package == FMemoryUpTo)
      FMemorySilence.stop();
  }
}

void TEmitTreiber::HandleDamaged(const TEmitMessage &message)
{
  if (FMemory) {
    ++FMemory->Incomplete;
  } else if (emTyp == emMTR) {
    if (FMissing.empty()) // else it is rather one that was asked for
      FMissing.try_emplace(FLastPackage + 1);
    FMissingSilence.start();
  } else if (!IsRepeated(message.Karte.ChipNr)) {
    FIsCardMissed = true; // told at the next pause, unless the card comes whole before
  }
}

void TEmitTreiber::HandlePunch(const TEmitMessage &message)
{
  auto stempel = std::make_unique<TEmitOnlineStempel>();
  stempel->opTyp = message.Karte.ChipNr == 0 ? opOhneChip : opControl;
  stempel->CodeNr = message.CodeNr;
  stempel->ChipNr = message.Karte.ChipNr;
  stempel->Uhrzeit = message.Karte.TimeStamp.isValid() ? message.Karte.TimeStamp : QDateTime::currentDateTime();
  stempel->CodeZeit = stempel->Uhrzeit.time().msecsSinceStartOfDay() / 10;
  stempel->ProdWoche = message.ProdWoche;
  stempel->ProdJahr = message.ProdJahr;
  QueuePunch(std::move(stempel));
}

// --- memories

void TEmitTreiber::ReadEmitagBAckup()
{
  if (emTyp != emText)
    Fail(MLTranslate("Dieses Lesegeraet hat keinen Speicher."));
  const TWaiting waiting(this);
  FMemoryCount = 0;
  FMemorySilence.start();
  SendCommand("/QD");
}

TCardMemory TEmitTreiber::ReadCardMemory(const TMemoryProgress &progress)
{
  constexpr int Step = 100;
  const TWaiting waiting(this);
  if (emTyp == em250) {
    SendCommand("/ST"); // another device would answer
    WaitFor([this] { return IsFalschesGeraet(); }, AnswerTime);
    Fail(IsFalschesGeraet() ? FalschesGeraetText() : MLTranslate("Dieses Lesegeraet hat keinen Speicher."));
  }
  if (!AskStatus())
    Fail(MLTranslate("Das Geraet antwortet nicht."), cfKommunikation);
  if (emTyp == emMTR && FStatus->Package == 0)
    return {};
  const int total = int(FStatus->Stored);
  const auto ending = qScopeGuard([self = QPointer<TEmitTreiber>(this)] {
    if (self) {
      self->FMemory.reset();
      self->FMemorySilence.stop();
    }
  });
  FMemory.emplace();
  FMemoryCount = 0;
  FMemoryUpTo = FStatus->Package;
  FMemorySilence.start();
  SendCommand(emTyp == emMTR ? "/SA" : "/QD");
  while (!WaitFor([this] { return !FMemorySilence.isActive(); }, Step)) {
    if (Progress(progress, FMemoryCount, total))
      continue;
    if (emTyp == emText) {
      SendCommand("/QS");
      WaitFor([] { return false; }, AnswerTime); // what was on its way
    }
    Abort();
  }
  FMemory->Incomplete += qMax(0, total - FMemoryCount);
  return *FMemory;
}
