#pragma once
// Changes of the plan of the start. Each is one batch: all of it or nothing. Nothing is asked or shown here, errors are
// thrown, and what other computers have stored meanwhile is respected. "#" in the name of a field stands for the stage.

#include "startlists/Startplan.h"

// Of one class or course. What is only offered is stored where it has nothing yet.
void SetzePlan(const TPlanArt &art, int etappe, int nr, const TDefaults &werte, const TDefaults &angebot = {});
// As by dragging: it keeps its interval and vacant places; where it has none it gets the usual ones. Start place 0 = as
// it is.
void SetzeInBox(const TPlanArt &art, int etappe, int nr, int box, int start, int startplatz = 0);
void EntfernePlan(const TPlanArt &art, int etappe, int nr);             // it is to be planned anew
void VerschiebeBox(const TPlanArt &art, int etappe, int von, int nach); // those between make room
// One class after the other in each box, from the zero time on, each in the rhythm that it has; those that never meet
// start side by side, as on even and odd minutes. Mass starts stay.
void PackeBoxen(const TPlanArt &art, int etappe);

bool HatPlan(const TPlanArt &art, int etappe);
bool KopierePlan(const TPlanArt &art, int von, int nach); // false: the other stage lacks some of the courses

int VakantVorgabe(int anz); // for a class with so many runners
int VakantVorgabe(int anz, int vorgabe, int einheit);

// --- time blocks: a first start is its offset within its interval, or of a mass start within the block
int Blockversatz(int startZ1, int startInt);
bool BrauchtBlockversatz(const TPlanArt &art, int etappe); // some first starts are none yet
void SetzeBlockversatz(const TPlanArt &art, int etappe);
