#pragma once
// What stands where on SportIdent cards and in the memory of stations.

#include "scoring/ControlCard.h"

#include <QMap>

inline constexpr int SIBlockSize = 128, SIACClearBlock = 3;

using TSIBlocks = QMap<int, QByteArray>; // by their number

struct TSICardKind {
  int First, Last; // its numbers
  int SCVersion;
  int Command;    // that asks for a block
  int MaxPunches; // that can be read
  int FirstPunch; // counted from the start of block 0
  int OwnerEnd;   // of the owner's data in block 0

  bool IsSIAC() const { return First == 8'000'000; }
  static const TSICardKind *Of(int chipNr); // null: the layout is unknown
};

int SICardNumber(const QByteArray &bytes, qsizetype at); // of three bytes
int SICardNumberOfBlock(int command, const QByteArray &block0);
QList<int> SIPunchBlocks(const TSICardKind &kind, const QByteArray &block0); // those in use beside block 0, in order
// With the punches of the blocks that are there. Without any block it has only its number.
TSIControlCard DecodeSICard(const TSICardKind &kind, int chipNr, const TSIBlocks &blocks);

// --- stations

enum TSIMode {
  simSIACWartung = 1,
  simPosten = 2,
  simStart = 3,
  simZiel = 4,
  simAuslesen = 5,
  simLoeschen = 6,
  simLoeschenStart = 7,
  simPruefen = 10,
  simStartTrigger = 12, // at a line with a beam
  simZielTrigger = 13,
  simSIACRadio = 17,
  simSRRDongle = 20,
  simBeaconStart = 51,
  simBeaconZiel = 52
};

struct TPostenDaten {
  int Boardnumber = 0, BoardVersion = 0; // serial number; generation, the 8 of BSF8
  QString SoftVersion;
  QDate ProdDate, BattDatum;
  int ModeId = 0, CodeNr = 0;
  bool CPCExtended = false, CPCAutoSend = false, CPCHandshake = false;
  int MemorySize = 0, MemoryEnd = 0;
  bool IsOverflown = false; // the memory is a ring, with the oldest record at its end
};

struct TSIStationPunch {
  int ChipNr = 0, CodeTag = -1, CodeZeit = KeineZeit;
  QDate Datum = {}; // invalid: the station does not tell it
  bool operator==(const TSIStationPunch &) const = default;
};

TPostenDaten DecodePostenDaten(const QByteArray &values); // the 128 system values
TSIStationPunch DecodeSentPunch(const QByteArray &data);
QList<TSIStationPunch> DecodePunchMemory(const TPostenDaten &station, const QByteArray &memory);
QList<TSIControlCard> DecodeCardMemory(const QByteArray &memory, int &incomplete);
