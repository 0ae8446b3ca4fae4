/*
 * Reads punch cards that lie in a SportIdent station and fetches the memories of stations.
 * Received bytes are cut into frames and sorted by Handle: card frames drive a state machine
 * around FCard, which asks for one missing block after another until the decoded card is queued.
 * Answers to requests that are waited for collect in FAnswers instead, where TryAsk looks for
 * them. Both share one line, so card reading rests during such a request and AfterWaiting resumes
 * it. For memories the mode is set first, as it decides which station answers.
 */
#include "chipdrivers/SITreiber.h"

#include "chipdrivers/Bytes.h"
#include "foundation/messages/MessageDlg.h"

namespace {
constexpr char Direct = 'M', Remote = 'S';
constexpr int RemoteAnswerTime = 3000; // the coupling of two stations is weak
constexpr int MemoryStart = 0x100;
} // namespace

TSITreiber::TSITreiber(const TChipTreiberCfg &cfg)
    : TBaseChipTreiber(cfg)
{
  PresetComPort();
  OnSilence(FBlockTimeout, AnswerTime, [this] { AskAgain(true); });
}

// FInsertions is left alone, so a card queued before the reset cannot be taken for one inserted
// later.
void TSITreiber::Forget()
{
  FCard.reset();
  FBlockTimeout.stop();
  FCutter = {};
  FStation = {};
  FIsRemote = false;
}

void TSITreiber::Handle(const QList<TSIFrame> &frames)
{
  for (const TSIFrame &frame : frames) {
    switch (frame.Command) {
    case siCard5In:
    case siCard6In:
    case siCard8In:
      // In autosend the station sends the blocks by itself; ContinueCard then waits for them
      // instead of asking.
      BeginCard(SICardNumber(frame.Data, 1), FStation.CPCAutoSend);
      break;
    case siCardOut:
      DropCard("Der Chip wurde zu frueh herausgezogen. Bitte noch einmal einstecken.");
      break;
    case siCard5:
    case siCard6:
    case siCard8:
      HandleBlock(frame);
      break;
    case siPunch:
      HandlePunch(frame);
      break;
    case siNak:
    case siDamaged:
      if (IsWaiting())
        FAnswers += frame;
      else if (IsReadingCard())
        AskAgain(false);
      else if (frame.Command == siDamaged) // it may have told that the card is gone
        FCard.reset();
      break;
    case siMSMode:
    case siValues:
    case siBackup:
      // An answer that comes after its request was given up finds nobody waiting and is dropped.
      if (IsWaiting())
        FAnswers += frame;
      break;
    default:
      LogUnknown(char(frame.Command) + frame.Data);
    }
  }
}

void TSITreiber::HandlePunch(const TSIFrame &frame)
{
  constexpr int Size = 11;
  if (!ReceivingPunches || frame.Data.size() != Size)
    return;
  const TSIStationPunch punch = DecodeSentPunch(frame.Data);
  auto stempel = std::make_unique<TSIOnlineStempel>();
  stempel->opTyp = punch.ChipNr == 0 ? opOhneChip : opControl;
  stempel->CodeNr = frame.CodeNr;
  stempel->ChipNr = punch.ChipNr;
  // Without a day in the punch the computer's own is taken. Qt counts Monday as 1 to Sunday as 7,
  // so % 7 turns Sunday into 0.
  stempel->CodeTag = punch.CodeTag >= 0 ? punch.CodeTag : QDate::currentDate().dayOfWeek() % 7;
  stempel->CodeZeit = TWKZeit(KeineZeit, ReadSIACMsPunches ? SSMMSSHH : SSMMSS).RoundValue(punch.CodeZeit);
  QueuePunch(std::move(stempel));
}

// --- the card in the station

void TSITreiber::BeginCard(int chipNr, bool isSentUnasked)
{
  // The former card goes first, also in the modes that read no cards, so that no timeout asks for
  // its blocks again.
  FCard.reset();
  FBlockTimeout.stop();
  if (ReceivingPunches || AcceptsAnyMode)
    return;
  const TSICardKind *kind = TSICardKind::Of(chipNr);
  if (!kind)
    return ReportError(cfLesefehler, MLTranslate("Diese Art von Chip ist unbekannt") + ": " + QString::number(chipNr));
  FCard = {chipNr, ++FInsertions, kind, isSentUnasked};
  ContinueCard();
}

void TSITreiber::HandleBlock(const TSIFrame &frame)
{
  // The frame of a card 5 carries no block number and counts as block 0; the others put the number
  // before the data.
  const bool isNumbered = frame.Command != siCard5;
  const int number = isNumbered ? ByteAt(frame.Data, 0) : 0;
  const QByteArray block = frame.Data.mid(isNumbered);
  if (block.size() != SIBlockSize)
    return;
  if (number == 0) {
    const int chipNr = SICardNumberOfBlock(frame.Command, block);
    // Unasked blocks may come without an announcement, so block 0 can begin a card itself. A
    // second block 0 or another number then means a new insertion. For a card that is being asked,
    // a foreign number counts as a failed answer.
    if (!FCard || (FCard->IsSentUnasked && (FCard->Blocks.contains(0) || FCard->ChipNr != chipNr)))
      BeginCard(chipNr, true);
    if (IsReadingCard() && FCard->ChipNr != chipNr)
      return AskAgain(false);
  }
  // Block 0 must be there before the others, since WantedBlocks learns from it which punch blocks
  // are needed.
  if (!IsReadingCard() || FCard->Kind->Command != frame.Command || (number != 0 && !FCard->Blocks.contains(0)))
    return;
  FCard->Blocks[number] = block;
  ContinueCard();
}

QList<int> TSITreiber::WantedBlocks() const
{
  const TSICardKind &kind = *FCard->Kind;
  // Without '8' a card 6 needs block 0 at most. An empty list makes ContinueCard queue the card
  // with its number alone.
  if (kind.SCVersion == 6 && !SICard6BlockListe.contains('8'))
    return SICard6BlockListe.contains('0') ? QList<int>{0} : QList<int>();
  QList<int> blocks{0};
  if (kind.IsSIAC() && !FCard->IsSentUnasked)
    blocks += SIACClearBlock;
  // Until block 0 has come, this works on an empty array. The result does not matter yet, because
  // ContinueCard stops at the missing 0.
  return blocks + SIPunchBlocks(kind, FCard->Blocks.value(0));
}

void TSITreiber::ContinueCard()
{
  if (!IsReadingCard() || IsWaiting()) // a station answers one request at a time
    return;
  for (const int block : WantedBlocks()) {
    if (FCard->Blocks.contains(block))
      continue;
    // A block that is still being waited for is not asked for twice; a newly wanted one starts
    // with fresh counters.
    if (std::exchange(FCard->AskedBlock, block) == block && FBlockTimeout.isActive())
      return;
    FCard->Failures = FCard->Silences = 0;
    return FCard->IsSentUnasked ? FBlockTimeout.start() : AskForBlock(block);
  }
  // Dropping block 0 makes WantedBlocks want it again. If HandleBlock then finds another number,
  // it asks again until AskAgain gives the card up, so blocks of two cards are not queued as one.
  if (std::exchange(FCard->WasDisturbed, false)) { // its number shows whether it is still the same card
    FCard->Blocks.remove(0);
    return ContinueCard();
  }
  FBlockTimeout.stop();
  // The card stays in FCard for SetSignal, while IsReadingCard is false from here on and late
  // blocks are ignored.
  FCard->IsQueued = true;
  QueueCard({DecodeSICard(*FCard->Kind, FCard->ChipNr, FCard->Blocks), FCard->Insertion});
  if (FCard->Kind->MaxPunches == 0) {
    LogUnknown(FCard->Blocks.value(0));
    ReportError(cfLesefehler, MLTranslate("Von einer tCard koennen nur Nummer, Start und Ziel gelesen werden."));
  }
}

void TSITreiber::AskForBlock(int block)
{
  const int command = FCard->Kind->Command;
  Send(SIRequest(command, command == siCard5 ? QByteArray() : QByteArray(1, char(block))));
  FBlockTimeout.start();
}

void TSITreiber::AskAgain(bool wasSilent)
{
  if (!IsReadingCard() || IsWaiting())
    return;
  // Trouble with block 0 needs no later check, as that block brings the card number itself.
  FCard->WasDisturbed = FCard->AskedBlock > 0 && !FCard->IsSentUnasked;
  // A silence below the limit counts in both counters, a bad answer only in Failures. The station
  // is given up at silence number Tries, the card at failure number Tries + 1.
  if (wasSilent && ++FCard->Silences >= Tries)
    LoseStation();
  else if (++FCard->Failures > Tries)
    DropCard("Der Chip konnte nicht gelesen werden. Bitte noch einmal einstecken.");
  else
    AskForBlock(FCard->AskedBlock);
}

void TSITreiber::DropCard(const MLText &advice)
{
  // A card that is already queued is forgotten without a message, and SetSignal then stays quiet.
  if (IsReadingCard())
    ReportError(cfLesefehler, MLTranslate(advice));
  FCard.reset();
  FBlockTimeout.stop();
}

void TSITreiber::SetSignal(const TControlCard &card)
{
  DoIdle(); // the next runner may have come while the owner was busy, or be coming with a frame that has only begun
  // The signal would mislead if another card had taken the place of the stored one, and it must
  // not cut into a frame that is half received.
  if (FCard && FCard->Insertion == card.Insertion && !FCard->IsSentUnasked && FCutter.IsEmpty())
    Send(BytesOf({0xFF, 0x06}));
}

// --- requests that are waited for

std::optional<QByteArray> TSITreiber::TryAsk(int command, const QByteArray &data, int repeated, int size)
{
  // An empty array is still an answer: TrySetMode expects one repeated byte and nothing after it.
  // Failure is nullopt.
  std::optional<QByteArray> answer;
  const auto isAnswered = [&] {
    bool hasFailed = false;
    for (const TSIFrame &frame : std::as_const(FAnswers)) {
      // Command, repeated bytes and exact length must all fit, so a late answer about another
      // memory address is passed over.
      if (frame.Command == command && frame.Data.startsWith(data.left(repeated)) &&
          frame.Data.size() == repeated + size)
        answer = frame.Data.mid(repeated);
      // A refusal ends the waiting early, and the next try starts without sitting out the time.
      hasFailed |= frame.Command == siNak || frame.Command == siDamaged;
    }
    return answer || hasFailed;
  };
  for (int i = 0; i < Tries && !answer; ++i) {
    // Cleared before a try and not after it, so Greet can still see how the last one failed.
    FAnswers.clear();
    Send(SIRequest(command, data));
    WaitFor(isAnswered, FIsRemote ? RemoteAnswerTime : AnswerTime);
  }
  return answer;
}

QByteArray TSITreiber::Ask(int command, const QByteArray &data, int repeated, int size)
{
  const auto answer = TryAsk(command, data, repeated, size);
  if (!answer)
    Fail(MLTranslate("Das Geraet antwortet nicht."), cfKommunikation);
  return *answer;
}

bool TSITreiber::TrySetMode(char mode)
{
  // The mode request itself gets the short answer time, even when a coupled station was in use
  // until now.
  FIsRemote = false;
  const bool isSet = TryAsk(siMSMode, QByteArray(1, mode), 1, 0).has_value();
  FIsRemote = mode == Remote;
  return isSet;
}

void TSITreiber::SetMode(char mode)
{
  if (!TrySetMode(mode))
    Fail(MLTranslate("Das Geraet antwortet nicht."), cfKommunikation);
}

std::optional<TPostenDaten> TSITreiber::TryReadValues()
{
  // Silence is an ordinary result here: ReadPunchMemory takes it to mean that no control is
  // coupled.
  const auto values = TryAsk(siValues, BytesOf({0, SIBlockSize}), 1, SIBlockSize);
  return values ? std::optional(DecodePostenDaten(*values)) : std::nullopt;
}

TPostenDaten TSITreiber::ReadValues()
{
  return DecodePostenDaten(Ask(siValues, BytesOf({0, SIBlockSize}), 1, SIBlockSize));
}

void TSITreiber::FailMode(const TPostenDaten &station, const MLText &advice) const
{
  Fail(
      MLTranslate("Die Station %1 hat die Funktion '%2'.").arg(station.CodeNr).arg(GetStationModeText(station.ModeId)) +
      " " + MLTranslate(advice));
}

bool TSITreiber::Greet()
{
  const MLText oldProtocol = "Die Station muss auf das erweiterte Protokoll (Extended Protocol) umgestellt werden.";
  if (!TrySetMode(Direct)) {
    // A single refusal is reported as the old protocol; after silence or anything else the caller
    // gets false.
    if (FAnswers.size() == 1 && FAnswers.first().Command == siNak)
      Fail(MLTranslate(oldProtocol));
    return false;
  }
  FStation = ReadValues();
  if (AcceptsAnyMode)
    return true;
  if (!FStation.CPCExtended)
    Fail(MLTranslate(oldProtocol));
  if (!ReceivingPunches && FStation.ModeId != simAuslesen)
    FailMode(FStation, "Zum Einlesen der Chips braucht sie die Funktion 'SI-Karten lesen'.");
  return true;
}

void TSITreiber::CheckAutosend() const
{
  if (FStation.CPCAutoSend)
    MeldungDlg(Window(), "Lesegeraet", "Die Lesestation ist im Autosend-Modus.");
  else if (!FStation.CPCHandshake && FStation.ModeId == simAuslesen)
    MeldungDlg(Window(), "Lesegeraet",
               "In der Lesestation ist der Handshake ausgeschaltet. Pruefen Sie mit einem Chip, ob sie liest.");
}

void TSITreiber::ReadPostenDaten(TPostenDaten &daten)
{
  const TWaiting waiting(this);
  daten = ReadValues();
}

// --- memories

QByteArray TSITreiber::ReadMemory(const TPostenDaten &station, const TMemoryProgress &progress)
{
  // Clamped because end serves below as an offset from MemoryStart, which must not become
  // negative.
  const int end = std::clamp(station.MemoryEnd, MemoryStart, qMax(station.MemorySize, MemoryStart));
  const int ringEnd = station.IsOverflown ? qMax(station.MemorySize, end) : end;
  QByteArray memory;
  for (int at = MemoryStart; at < ringEnd; at += SIBlockSize) {
    if (!Progress(progress, at - MemoryStart, ringEnd - MemoryStart))
      Abort();
    // The address goes out high byte first, so 0x1280 becomes 00 12 80, and the answer must repeat
    // these three bytes.
    const quint32 address = at, count = qMin(SIBlockSize, ringEnd - at);
    memory += Ask(siBackup, BytesOf({address >> 16, address >> 8, address, count}), 3, int(count));
  }
  const int recordSize = station.ModeId == simAuslesen ? SIBlockSize : station.CPCExtended ? 8 : 6;
  // An incomplete record is cut off before the two parts change places, or it would shift the
  // records behind it. Of 100 bytes in records of 6, 96 remain.
  memory.chop(memory.size() % recordSize);
  // In a ring that has overflown the oldest record lies at end. With a size of 0x1000 and end at
  // 0x300, the bytes from 0x300 to 0xFFF come first, then 0x100 to 0x2FF. Without overflow the
  // first part is empty.
  return memory.mid(end - MemoryStart) + memory.left(end - MemoryStart);
}

TCardMemory TSITreiber::ReadCardMemory(const TMemoryProgress &progress)
{
  const TWaiting waiting(this);
  const TPostenDaten station = ReadValues();
  if (station.ModeId != simAuslesen)
    FailMode(station, "Ihr Speicher enthaelt keine Chips.");
  TCardMemory memory;
  for (const TSIControlCard &card : DecodeCardMemory(ReadMemory(station, progress), memory.Incomplete))
    memory.Cards += {card};
  return memory;
}

TPunchMemory TSITreiber::ReadPunches(const TPostenDaten &station, const TMemoryProgress &progress)
{
  if (station.ModeId == simAuslesen)
    FailMode(station, "Ihr Speicher enthaelt keine Stempel.");
  return {station, DecodePunchMemory(station, ReadMemory(station, progress))};
}

TPunchMemory TSITreiber::ReadPunchMemory(const TMemoryProgress &progress)
{
  const TWaiting waiting(this);
  // The driver may be gone when an exception arrives, so the handler asks this pointer before it
  // touches a member.
  const QPointer<TSITreiber> self(this);
  std::optional<TPunchMemory> memory;
  try {
    SetMode(Remote);
    if (const auto control = TryReadValues()) {
      memory = ReadPunches(*control, progress);
      // The number is compared once more after the transfer, since a control swapped meanwhile
      // would leave a mixture of two memories.
      if (ReadValues().Boardnumber != control->Boardnumber)
        Fail(MLTranslate("Die Station wurde waehrend des Lesens gewechselt."), cfLesefehler);
    }
  } catch (...) {
    // Where SetMode would fail on silence, TrySetMode returns false, so the first error is the one
    // passed on.
    if (self && IsPortOpen())
      TrySetMode(Direct);
    throw;
  }
  SetMode(Direct);
  if (memory)
    return *memory;
  if (FStation.ModeId == simAuslesen)
    Fail(MLTranslate("Legen Sie die eingeschaltete Station mit dem Koppelstab auf die Lesestation."));
  // FStation dates from Greet; the values are read anew because the end of the memory moves with
  // each punch.
  return ReadPunches(ReadValues(), progress);
}
