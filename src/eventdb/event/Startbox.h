#pragma once
#include "platform/tables/Table.h"

int GetStartbox(const TTable &kat, TTable &bahnen, int etappe); // its own, else that of its course, else 1
