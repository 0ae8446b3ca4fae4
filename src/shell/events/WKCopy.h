#pragma once
// Copies the data of one event into another.

#include "foundation/text/MLTranslate.h"

#include <QStringList>
#include <functional>

class TZRWKDaten;

struct TCopyOptions {
  bool Alles = true; // all files and logs; else the settings and what is chosen here
  bool Club = false, Kat = false, Bahnen = false, Teiln = false;
  bool KatClearStl = false, BahnenClearStl = false; // the organisation of the start list
  bool ClearStartZ = false, ClearZiel = false, ClearStartnr = false;
  bool InNeuen = false; // the event was made for this copy

  bool MitZeiten() const { return Alles || (Teiln && !ClearStartZ); } // which need their date and zero time
  bool MitZahlungen() const { return Teiln && !ClearStartZ && !ClearZiel && !ClearStartnr; }
};
// An open event keeps its settings, its stages among them, unless it gets entries, or classes before it has any.
bool BringtEinstellungen(const TCopyOptions &options, const TZRWKDaten &target);

using TCopyProgress = std::function<void(const MLText &text, int step, int stepCount)>;

// Answers the numbers that entries and classes of the target still have, though nothing has them any more or another
// one, as lines for the user. The target gets the name and reads its settings anew. Its tables change as a whole or not
// at all; a failure throws.
QStringList CopyWK(const TZRWKDaten &source, TZRWKDaten &target, const QString &bez, TCopyOptions options,
                   const TCopyProgress &progress = {});
