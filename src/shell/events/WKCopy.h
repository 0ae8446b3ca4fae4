#pragma once
// Copies the data of one event into another.

#include "foundation/text/MLTranslate.h"

#include <functional>

class TZRWKDaten;

struct TCopyOptions {
  bool Alles = true; // all files and logs; else the settings and what is chosen here
  bool Club = false, Kat = false, Bahnen = false, Teiln = false;
  bool KatClearStl = false, BahnenClearStl = false; // the organisation of the start list
  bool ClearStartZ = false, ClearZiel = false, ClearStartnr = false;
  bool WithSpeaker = false; // the tables of speaker and finish timing, which only the family has windows for
};

using TCopyProgress = std::function<void(const MLText &text, int step, int stepCount)>;

// The target gets the name and reads its settings anew. Its tables change as a whole or not at all; a failure throws.
void CopyWK(const TZRWKDaten &source, TZRWKDaten &target, const QString &bez, TCopyOptions options,
            const TCopyProgress &progress = {});
