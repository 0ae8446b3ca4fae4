#pragma once
// Who is still in the forest. A search is begun or called off by this, so in doubt a person is missing: whatever an
// entry says, a punch that shows that its card has started counts for more.

#include "finish/StationsStempel.h"

enum TVerbleibArt {
  vbErledigt, // back with a card and a time, or never there
  vbFehlt,
  vbOhneZielzeit, // the card was read, but his time cannot be right
  vbOhneChip,     // has a time or a status
};

struct TTeilnVerbleib {
  int KatNr = 0;
  bool IsPerson = false;   // no vacant place and no reserve entry
  bool IsGemeldet = false; // a person, entered for the stage
  TVerbleibArt Art = vbErledigt;
  bool HatGestempelt = false; // says a station or a radio control
  // He may have started: a read-out, a time, or a punch of a card that is or was his. A runner without a card has what
  // the cards of his team have.
  bool HatSpur = false;
  bool HatTeamSpur = false; // he, or somebody of his team
};

struct TVerbleib {
  QMap<int, TTeilnVerbleib> Teiln; // all entries, by number
  QMap<int, int> FremdeChips;      // cards that have started, and when: of nobody, or again after their runner's finish
};

// The kinds of punches (StempelArt) that show that a card has started can be chosen.
TVerbleib FindVerbleib(int etappe, const TStationsStempel &stempel, int startArten = GiltAlsStart);

// Of a read-out. A card without a control may have been read before its run, to try it out.
bool HatPosten(const TTable &chip);
