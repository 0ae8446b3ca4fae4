#pragma once
// SportIdent stations. Nothing here sets, erases or switches off a station.

#include "chipdrivers/BaseChipTreiber.h"
#include "chipdrivers/SICards.h"
#include "chipdrivers/SIFrames.h"

struct TPunchMemory {
  TPostenDaten Station;
  QList<TSIStationPunch> Punches; // the oldest first
};

class TSITreiber : public TBaseChipTreiber
{
public:
  explicit TSITreiber(const TChipTreiberCfg &cfg);

  QString SICard6BlockListe = "8"; // of a card 6: "8" all of it, "0" number and owner, "" only the number
  bool ReadSIACMsPunches = true;   // punches keep their fractions of a second
  bool AcceptsAnyMode = false;     // the connected station need not read cards; nor need it with ReceivingPunches

  void SetSignal(const TControlCard &card) override;
  void CheckAutosend() const; // warns, also without handshake: such a station beeps before the card is stored

  // These throw EStationError.
  void ReadPostenDaten(TPostenDaten &daten);
  TCardMemory ReadCardMemory(const TMemoryProgress &progress) override;
  // Of the control that lies on the connected station; without one, of the connected one when that is a control.
  TPunchMemory ReadPunchMemory(const TMemoryProgress &progress);

private:
  QList<int> BaudRates() const override { return {38400, 4800}; }
  bool HasUsbStations() const override { return true; }
  bool Greet() override;
  void Receive(const QByteArray &bytes) override { Handle(FCutter.Add(bytes)); }
  void Pause() override { Handle(FCutter.Finish()); }
  void Forget() override;
  void AfterWaiting() override { ContinueCard(); }
  void Handle(const QList<TSIFrame> &frames);
  void HandlePunch(const TSIFrame &frame);

  // --- requests that are waited for. An answer begins with the bytes that it repeats of its request.
  std::optional<QByteArray> TryAsk(int command, const QByteArray &data, int repeated, int size);
  QByteArray Ask(int command, const QByteArray &data, int repeated, int size);
  bool TrySetMode(char mode);
  void SetMode(char mode);
  std::optional<TPostenDaten> TryReadValues();
  TPostenDaten ReadValues();
  QByteArray ReadMemory(const TPostenDaten &station, const TMemoryProgress &progress);
  TPunchMemory ReadPunches(const TPostenDaten &station, const TMemoryProgress &progress);
  [[noreturn]] void FailMode(const TPostenDaten &station, const MLText &advice) const;

  // --- the card in the station
  void BeginCard(int chipNr, bool isSentUnasked);
  void HandleBlock(const TSIFrame &frame);
  QList<int> WantedBlocks() const;
  void ContinueCard();
  void AskForBlock(int block);
  void AskAgain(bool wasSilent);
  void DropCard(const MLText &advice);
  bool IsReadingCard() const { return FCard && !FCard->IsQueued; }

  struct TCardInStation {
    int ChipNr, Insertion;
    const TSICardKind *Kind;
    bool IsSentUnasked, IsQueued = false;
    TSIBlocks Blocks;
    int AskedBlock = -1, Failures = 0, Silences = 0;
    bool WasDisturbed = false; // so another card may lie in the station by now
  };
  std::optional<TCardInStation> FCard;
  int FInsertions = 0;
  QTimer FBlockTimeout;
  TSIFrameCutter FCutter;
  QList<TSIFrame> FAnswers; // since the last request that is waited for
  TPostenDaten FStation;    // the connected one
  bool FIsRemote = false;
};
