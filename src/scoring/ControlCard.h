#pragma once
// What a station driver delivers: the cards that it has read, with times of the card's own clock.

#include "eventdb/event/UrWKDaten.h"

struct TStempelRec {
  int CodeNr = 0;
  int CodeTag = -1; // day of the week, 0 = Sunday; -1 = unknown
  int CodeZeit = KeineZeit;
  bool operator==(const TStempelRec &) const = default;
};

inline constexpr int MaxPosten = 200;

struct TBaseControlCard {
  int ChipNr = 0, StartNr = 0, LNr = 0;
  TArray1<TStempelRec, MaxPosten> Posten;
};

struct TSIControlCard : TBaseControlCard {
  int SCVersion = 5;         // the card's generation
  int SNrKarte = 0;          // its number, as ChipNr
  QString Nachname, Vorname; // of its owner, when it tells them
  QDateTime ProdDatum;
  int PostenZeiger = 0; // card 5: one past the last punch; later ones: how many there are
  TStempelRec ClearStempel, CHeckStempel, StartStempel, ZielStempel, LastpostenStempel;
};

struct TEmitControlCard : TBaseControlCard { // the first of Posten is the start; code 0 or 254 ends the list
  int emTyp = 0;                             // kind of the reading device
  QDateTime TimeStamp;                       // when the device read the card; null when it does not tell
};

// The trace of a station driver.
class IChipProtokoll
{
public:
  virtual ~IChipProtokoll() = default;
  virtual void WritetoProtokoll(const QString &line) = 0;
  bool Debugging = false; // its trace is shown
};
