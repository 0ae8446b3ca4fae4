#pragma once
#include "platform/tables/Table.h"

int GetStartbox(const TTable &kat, TTable &bahnen, int etappe); // its own, else that of its course, else 1

// The plan by which a class starts: its own, else that of its course.
int GetStartplanNr(const TTable &kat, int etappe);             // of a course as a negative number
TTable &GetStartplan(TTable &kat, TTable &bahnen, int etappe); // stands on the record with first start and interval
